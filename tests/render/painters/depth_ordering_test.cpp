#include <gtest/gtest.h>

#include <algorithm>

#include "include/internal/painters_records.h"
#include "platform/core/core.h"
#include "tests/render/object_stand_in.h"

namespace {

using Outline = std::vector<Real_point3>;

Outline square(double left, double top, double size, double z) {
    return {{left, top, z}, {left + size, top, z}, {left + size, top + size, z}, {left, top + size, z}};
}

// Sorts as an axes does: by the largest column. Faces are numbered from 0 in the order given.
std::vector<DepthSortEntry> drawingOrder(const std::vector<Outline>& outlines) {
    ObjectStandIn object;
    object.outlines = outlines;
    std::vector<DepthSortEntry> entries;
    for (const Outline& outline : outlines) {
        double key = noPixel;
        for (const Real_point3& p : outline) key = std::max(key, p.x);
        entries.push_back({0, key, static_cast<int32_t>(entries.size())});
    }
    std::stable_sort(entries.begin(), entries.end(), [](auto& a, auto& b) { return a.sortKey > b.sortKey; });
    ObjList list = {object.object(), nullptr};
    sortPaintersPrimitives(entries.data(), static_cast<int>(entries.size()), &list);
    return entries;
}

std::string order(const std::vector<Outline>& outlines) {
    std::string text;
    for (const DepthSortEntry& entry : drawingOrder(outlines)) text += static_cast<char>('0' + entry.subobject);
    return text;
}

TEST(DepthOrdering, DrawsWhatIsHiddenFirst) {
    const struct {
        const char* name;
        std::vector<Outline> outlines;
        const char* order;
    } cases[] = {
        {"nothing", {}, ""},
        {"apart: by column", {square(0, 0, 5, 1), square(20, 0, 5, 9), square(10, 0, 5, 5)}, "120"},
        {"side by side", {square(0, 0, 10, 1), square(10, 0, 10, 9)}, "10"},
        {"above each other", {square(0, 0, 10, 9), square(5, 20, 10, 1)}, "10"},
        {"overlapping, right one behind", {square(0, 0, 10, 1), square(5, 5, 10, 9)}, "10"},
        {"overlapping, right one in front", {square(0, 0, 10, 9), square(5, 5, 10, 1)}, "01"},
        {"overlapping at one depth: right one in front", {square(0, 0, 10, 5), square(5, 5, 10, 5)}, "01"},
        {"small one in front of a large one", {square(0, 0, 20, 9), square(5, 5, 5, 1)}, "01"},
        {"small one behind a large one", {square(0, 0, 20, 1), square(5, 5, 5, 9)}, "10"},
        {"small one on a large one", {square(0, 0, 20, 5), square(5, 5, 5, 5)}, "01"},
        {"line before a face", {square(0, 0, 20, 5), {{5, 5, 1}, {9, 9, 1}}}, "01"},
        {"line behind a face", {square(0, 0, 20, 5), {{5, 5, 9}, {9, 9, 9}}}, "10"},
        {"line behind the border of a face", {square(0, 0, 20, 5), {{5, 20, 9}, {9, 20, 9}}}, "10"},
        {"line behind a corner", {{{10, 0, 5}, {20, 10, 5}, {10, 20, 5}, {0, 10, 5}}, {{-4, 10, 9}, {6, 10, 9}}}, "10"},
        {"apart, but painted over the same pixels",
         {{{11, 11.5, 1}, {3, 9.5, 1}, {11.5, 6.5, 1}}, {{6.5, 1.5, 9}, {2.5, 7, 9}, {10, 7, 9}}},
         "10"},
        {"coincident points", {{{5, 5, 1}}, {{5, 5, 9}}, {{5, 5, 4}}}, "120"},
        {"points apart", {{{5, 5, 1}}, {{5, 6, 9}}, {{6, 5, 4}}}, "201"},
        {"without a place", {square(0, 0, 10, 1), {{noPixel, 5, 9}, {9, 5, 9}, {15, 9, 9}}, {}}, "102"},
    };
    for (const auto& c : cases) EXPECT_EQ(order(c.outlines), c.order) << c.name;
}

TEST(DepthOrdering, OrdersALineOfOneColourOnlyAgainstOthers) {
    ObjectStandIn line, face;
    line.outlines = {{{0, 8, 1}, {30, 22, 1}}, {{0, 30, 9}, {29, 0, 9}}, {{12, 12, 2}, {14, 18, 2}}};
    face.outlines = {square(10, 10, 10, 5)};
    ObjList objects[] = {{line.object(), nullptr, true}, {face.object(), nullptr}};
    const auto sorted = [&](std::vector<DepthSortEntry> entries) {
        sortPaintersPrimitives(entries.data(), static_cast<int>(entries.size()), objects);
        std::string text;
        for (const DepthSortEntry& entry : entries) text += entry.objectIndex ? 'F' : char('0' + entry.subobject);
        return text;
    };
    EXPECT_EQ(sorted({{0, 30, 0}, {0, 29, 1}}), "01");
    EXPECT_EQ(sorted({{0, 30, 0}, {0, 29, 1}, {1, 20, 0}, {0, 14, 2}}), "1F02");
}

TEST(DepthOrdering, BreaksACycleOnce) {
    // Three long bars, each with one end over the next.
    const std::vector<Outline> bars = {
        {{0, 0, 1}, {30, 0, 9}, {30, 4, 9}, {0, 4, 1}},
        {{26, -5, 1}, {30, -5, 1}, {18, 30, 9}, {14, 30, 9}},
        {{0, -5, 9}, {4, -5, 9}, {20, 30, 1}, {16, 30, 1}},
    };
    EXPECT_EQ(order(bars), "120");  // 0 should come before 1
}

TEST(DepthOrdering, FollowsChainsOfAnyLength) {
    constexpr int count = 100000;
    std::vector<Outline> scales;
    for (int i = 0; i < count; ++i)
        scales.push_back(square(10 * (count - i), i % 2 * 5, 15, i));  // each hides the next
    const auto entries = drawingOrder(scales);
    for (int i = 0; i < count; ++i) ASSERT_EQ(entries[i].subobject, count - 1 - i);
}

TEST(DepthOrdering, CanBeInterrupted) {
    utSetInterruptPending(1);
    EXPECT_THROW(order({square(0, 0, 10, 1), square(5, 5, 10, 9)}), Tavrin::System::InterruptException);
    utSetInterruptPending(0);
}

}  // namespace
