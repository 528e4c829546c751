#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "include/internal/painters_records.h"
#include "include/property_values.h"
#include "platform/core/core.h"
#include "tests/render/object_stand_in.h"

namespace {

using Outline = std::vector<Real_point3>;

Outline square(double left, double top, double size, double z) {
    return {{left, top, z}, {left + size, top, z}, {left + size, top + size, z}, {left, top + size, z}};
}

// Faces are numbered from 0 in the order given.
std::vector<DepthSortEntry> drawingOrder(const std::vector<Outline>& outlines, int projection) {
    ObjectStandIn object;
    object.outlines = outlines;
    object.markerReach = 4;
    std::vector<DepthSortEntry> entries;
    for (const Outline& outline : outlines) {
        // An outline without corners keeps this value as its key.
        double key = noPixel;
        for (const Real_point3& p : outline) key = std::max(key, p.x);
        // A single point is a marker and covers pixels beyond its centre, so its reach is added to
        // the key: one at column 22 has the key 26.
        entries.push_back({0, key + (outline.size() == 1 ? object.markerReach : 0), int32_t(entries.size())});
    }
    ObjList list = {object.object(), nullptr};
    sortPaintersPrimitives(entries.data(), static_cast<int>(entries.size()), &list, projection);
    return entries;
}

// Writes one character for each entry, the first drawn on the left. The numbers read as digits for
// up to ten outlines only.
std::string order(const std::vector<Outline>& outlines, int projection = PROJECTION_ORTHOGRAPHIC) {
    std::string text;
    for (const DepthSortEntry& entry : drawingOrder(outlines, projection))
        text += static_cast<char>('0' + entry.subobject);
    return text;
}

// Otherwise each face of a surface that covers a few pixels would need an order with all others.
TEST(DepthOrdering, ComparesTinyFacesOnlyWhereTheyOverlap) {
    // Builds two tiny faces, the second one further right by size and gap and 1000 deeper. The
    // result is 0 if they need no order and -1 if the first one is nearer.
    const auto compareWithNeighbour = [](double size, double gap, double tilt) {
        DepthSortPolygon* faces[2];
        for (int k = 0; k < 2; ++k) {
            DepthSortPolygon& face = *(faces[k] = newTransformedPoints(4));
            for (int i = 0; i < 4; ++i) {
                face.x[i] = k * (size + gap) + (i == 1 || i == 2 ? size : 0);
                // With a tilt of 0 all corners have the same height, and the face shrinks to a
                // line.
                face.y[i] = i > 1 ? tilt * size : 0;
                face.z[i] = 1000 * k + i / 2 * 10;
            }
            // The shape has to be found after the corners are set and before the comparison.
            findPolygonShape(face, PROJECTION_ORTHOGRAPHIC);
        }
        const int order = comparePolygonDepth(faces[0], faces[1]);
        for (DepthSortPolygon* face : faces) freeDepthSortPolygon(face);
        return order;
    };
    EXPECT_EQ(compareWithNeighbour(1e-4, 0, 1), 0);
    EXPECT_EQ(compareWithNeighbour(1e-4, 1e-3, 0), 0) << "seen from the edge";
    // The gap is negative: the second face starts in the middle of the first, so they share half
    // their width and the depth counts.
    EXPECT_EQ(compareWithNeighbour(1e-4, -5e-5, 1), -1);
}

// The expected text starts with what is farthest: depths 1, 9 and 5 give 120. At equal depth the
// later outline is drawn last. The steep face reaches depth 99 but is at most about 34 deep where
// the square of depth 50 lies, so it comes second. Outlines with no corner, or with one that has
// no pixel, must stay in the list as well.
TEST(DepthOrdering, DrawsWhatIsHiddenFirst) {
    const struct {
        const char* name;
        std::vector<Outline> outlines;
        const char* order;
    } cases[] = {
        {"nothing", {}, ""},
        {"apart: the farthest first", {square(0, 0, 5, 1), square(20, 0, 5, 9), square(10, 0, 5, 5)}, "120"},
        {"side by side", {square(0, 0, 10, 1), square(10, 0, 10, 9)}, "10"},
        {"above each other", {square(0, 0, 10, 9), square(5, 20, 10, 1)}, "01"},
        {"overlapping, right one behind", {square(0, 0, 10, 1), square(5, 5, 10, 9)}, "10"},
        {"overlapping, right one in front", {square(0, 0, 10, 9), square(5, 5, 10, 1)}, "01"},
        {"overlapping at one depth: the later one in front", {square(5, 5, 10, 5), square(0, 0, 10, 5)}, "01"},
        {"small one in front of a large one", {square(0, 0, 20, 9), square(5, 5, 5, 1)}, "01"},
        {"small one behind a large one", {square(0, 0, 20, 1), square(5, 5, 5, 9)}, "10"},
        {"overlapping, with the same corners left and right",
         {{{0, 5, 5}, {10, 0, 1}, {20, 5, 5}}, {{0, 5, 5}, {10, -5, 9}, {20, 5, 5}}},
         "10"},
        {"steep one that ends far behind, but covers the other",
         {{{0, 0, 1}, {9, 0, 99}, {9, 9, 99}, {0, 9, 1}}, square(-5, 2, 8, 50)},
         "10"},
        {"notch around another one",
         {{{0, 0, 1}, {20, 0, 1}, {20, 20, 1}, {15, 20, 1}, {15, 5, 1}, {5, 5, 1}, {5, 20, 1}, {0, 20, 1}},
          square(6, 6, 8, 5),
          square(3, 8, 5, 9)},
         "210"},
        {"corner given twice", {{{0, 0, 1}, {10, 0, 1}, {10, 10, 1}, {10, 10, 1}}, square(5, 1, 9, 9)}, "10"},
        {"star drawn in one stroke",
         {{{10, 0, 5}, {16, 18, 5}, {0, 7, 5}, {20, 7, 5}, {4, 18, 5}}, square(8, 1, 3, 1)},
         "01"},
        {"line before a face", {square(0, 0, 20, 5), {{5, 5, 1}, {9, 9, 1}}}, "01"},
        {"line behind a face", {square(0, 0, 20, 5), {{5, 5, 9}, {9, 9, 9}}}, "10"},
        {"line on a face", {square(0, 0, 20, 5), {{5, 5, 5}, {9, 9, 5}}}, "01"},
        {"line behind the border of a face", {square(0, 0, 20, 5), {{5, 20, 9}, {9, 20, 9}}}, "10"},
        {"line behind a corner", {{{10, 0, 5}, {20, 10, 5}, {10, 20, 5}, {0, 10, 5}}, {{-4, 10, 9}, {6, 10, 9}}}, "10"},
        {"lines that cross", {{{0, 0, 1}, {9, 9, 1}}, {{0, 9, 5}, {9, 0, 5}}}, "10"},
        {"lines along each other", {{{0, 0, 1}, {9, 0, 1}}, {{5, 0, 5}, {20, 0, 5}}}, "10"},
        {"apart, but painted over the same pixels",
         {{{11, 11.5, 1}, {3, 9.5, 1}, {11.5, 6.5, 1}}, {{6.5, 1.5, 9}, {2.5, 7, 9}, {10, 7, 9}}},
         "10"},
        {"marker before a face, and one behind it", {{{5, 5, 1}}, square(0, 0, 20, 5), {{15, 5, 9}}}, "210"},
        {"marker beside a face that it reaches over", {square(0, 0, 20, 5), {{22, 5, 9}}, {{-2, 5, 1}}}, "102"},
        {"markers: the farthest first", {{{5, 5, 1}}, {{5, 5, 9}}, {{6, 5, 4}}}, "120"},
        {"without a place", {{{noPixel, 5, 9}, {9, 5, 9}, {15, 9, 9}}, {}, square(0, 0, 10, 1)}, "201"},
    };
    for (const auto& c : cases) EXPECT_EQ(order(c.outlines), c.order) << c.name;
}

TEST(DepthOrdering, SeesThatMidwayIsNearerUnderPerspective) {
    // Under perspective 1/z is what changes evenly across the picture. Midway the face is at 2 /
    // (1/1e8 + 1/2e8), or 1.33e8, in front of the line at 1.4e8. The plain mean, 1.5e8, would put
    // it behind.
    constexpr double near = 1e8, far = 2e8, between = 1.4e8;  // the face is at 1.33e8 there
    const std::vector<Outline> outlines = {{{0, 0, near}, {10, 0, far}, {10, 10, far}, {0, 10, near}},
                                           {{5, 2, between}, {5, 8, between}}};
    EXPECT_EQ(order(outlines, PROJECTION_ORTHOGRAPHIC), "01");
    EXPECT_EQ(order(outlines, PROJECTION_PERSPECTIVE), "10");
}

// Between objects the rule for equal depths is the reverse of that within one: the first object in
// the list is drawn last. The third face, which is nearer but far to the right, must not change
// this.
TEST(DepthOrdering, PutsTheFirstObjectOnTopWithinAPlane) {
    ObjectStandIn first, second;
    first.outlines = {square(0, 0, 10, 5)};
    second.outlines = {square(5, 5, 10, 5), square(40, 0, 10, 1)};
    // The third field marks the first object as a line of a single colour.
    ObjList objects[] = {{first.object(), nullptr}, {second.object(), nullptr}};
    std::vector<DepthSortEntry> entries = {{0, 10, 0}, {1, 15, 0}, {1, 50, 1}};
    sortPaintersPrimitives(entries.data(), 3, objects, PROJECTION_ORTHOGRAPHIC);
    EXPECT_EQ(entries.back().objectIndex, 0);
}

TEST(DepthOrdering, OrdersALineOfOneColourOnlyAgainstOthers) {
    ObjectStandIn line, face;
    line.outlines = {{{0, 8, 1}, {30, 22, 1}}, {{0, 30, 9}, {29, 0, 9}}, {{12, 12, 2}, {14, 18, 2}}};
    face.outlines = {square(10, 10, 10, 5)};
    ObjList objects[] = {{line.object(), nullptr, true}, {face.object(), nullptr}};
    const auto sorted = [&](std::vector<DepthSortEntry> entries) {
        sortPaintersPrimitives(entries.data(), static_cast<int>(entries.size()), objects, PROJECTION_ORTHOGRAPHIC);
        std::string text;
        for (const DepthSortEntry& entry : entries) text += entry.objectIndex ? 'F' : char('0' + entry.subobject);
        return text;
    };
    // The two pieces cross, and piece 1 is the deeper one, but as they have the same colour their
    // order makes no difference and stays as given.
    EXPECT_EQ(sorted({{0, 30, 0}, {0, 29, 1}}), "01");
    // The face at depth 5 separates them: piece 1 at depth 9 has to come before it, pieces 0 and 2
    // at depths 1 and 2 after it.
    EXPECT_EQ(sorted({{0, 30, 0}, {0, 29, 1}, {0, 14, 2}, {1, 20, 0}}), "1F02");
}

// The last column of a line's piece includes the marker at its end, which belongs to the next piece.
TEST(DepthOrdering, ComparesFacesAcrossALineWithLargeMarkers) {
    ObjectStandIn object;
    object.outlines = {
        {{0, 0, 1}, {9, 0, 99}, {9, 9, 99}, {0, 9, 1}}, square(-5, 2, 8, 50), {{-20, 50, 1}, {-5, 50, 1}}};
    // The piece of the line ends at column -5, but its key is 5 because of the marker, which puts
    // it between the faces with keys 9 and 3. The faces must still be compared with each other
    // across it: the square is behind the steep face and has to come first.
    std::vector<DepthSortEntry> entries = {{0, 9, 0}, {0, 5, 2}, {0, 3, 1}};
    ObjList list = {object.object(), nullptr};
    sortPaintersPrimitives(entries.data(), 3, &list, PROJECTION_ORTHOGRAPHIC);
    EXPECT_EQ(entries[0].subobject, 1);
}

// Bar 0 belongs before 1, 1 before 2 and 2 before 0, which no order can satisfy. The expected one
// gives up a single relation and keeps the other two.
TEST(DepthOrdering, BreaksACycleOnce) {
    // Three long bars, each with one end over the next.
    const std::vector<Outline> bars = {
        {{0, 0, 1}, {30, 0, 9}, {30, 4, 9}, {0, 4, 1}},
        {{26, -5, 1}, {30, -5, 1}, {18, 30, 9}, {14, 30, 9}},
        {{0, -5, 9}, {4, -5, 9}, {20, 30, 1}, {16, 30, 1}},
    };
    EXPECT_EQ(order(bars), "120");  // 0 should come before 1
}

// Another cycle. At column 2 the first face is at 2.6, so the marker at 2.8 is behind it. With a
// reach of 4 the marker also touches the second face, which begins at column 5 and, at depth 3,
// lies behind it. The test insists on the relation between the faces, so that one with the marker
// has to give way.
TEST(DepthOrdering, ShowsTooMuchOfAMarkerRatherThanAHiddenFace) {
    // The second face hides part of the first. The marker is behind the first, but reaches over the second.
    const std::vector<Outline> outlines = {
        {{0, 0, 1}, {10, 0, 9}, {10, 10, 9}, {0, 10, 1}}, square(5, 0, 10, 3), {{2, 5, 2.8}}};
    const std::string found = order(outlines);
    EXPECT_LT(found.find('0'), found.find('1')) << found;
}

TEST(DepthOrdering, FollowsChainsOfAnyLength) {
    constexpr int count = 100000;
    std::vector<Outline> shingles;
    for (int i = 0; i < count; ++i) {  // each hides the next, which is nearer at its own far end
        // Neighbours overlap by 5 columns. Where shingle 1 begins, at depth 100, shingle 0 has
        // already come forward to about 50 and hides it. Each one therefore has to wait for the
        // next, in a single chain through all 100000.
        const double x = 10 * i, top = 100 - i * 1e-4, bottom = top - 75;
        shingles.push_back({{x, 0, top}, {x + 15, 0, bottom}, {x + 15, 10, bottom}, {x, 10, top}});
    }
    const auto entries = drawingOrder(shingles, PROJECTION_ORTHOGRAPHIC);
    // ASSERT stops at the first wrong entry instead of reporting up to 100000 of them.
    for (int i = 0; i < count; ++i) ASSERT_EQ(entries[i].subobject, count - 1 - i);
}

// So many that not all pairs are compared.
TEST(DepthOrdering, HidesTangledLinesBehindAFace) {
    constexpr int count = 2200;
    std::vector<Outline> outlines;
    for (int i = 0; i < count; ++i) {  // all through one point, each at a depth of its own
        // 7 and 2200 have no common factor, so the depths are all different and jump about from
        // line to line.
        const double x = std::cos(i), y = std::sin(i), z = 10 * (i * 7 % count);
        outlines.push_back({{100 * x, 100 * y, z}, {-100 * x, -100 * y, z}});
    }
    // Depth 11005 lies between two lines, at 11000 and 11010, so the face is never level with one.
    outlines.push_back(square(-50, -50, 100, 5 * count + 5));
    // One corner is enough, as each outline has the same depth throughout.
    const auto depthOf = [&](const DepthSortEntry& entry) { return outlines[entry.subobject][0].z; };
    EXPECT_TRUE(std::ranges::is_sorted(drawingOrder(outlines, PROJECTION_ORTHOGRAPHIC), std::greater(), depthOf));
}

// So many corners that not all are looked at.
TEST(DepthOrdering, TellsWhichOfTwoCurvesIsMostlyInFront) {
    // The outlines have five lobes and nearly cover each other, so their borders alone do not tell
    // which is in front.
    constexpr int count = 1000;
    Outline level, tilted;
    for (int i = 0; i < count; ++i) {
        const double angle = 6.283185307 * i / count, radius = 100 + 30 * std::sin(5 * angle);
        const double x = radius * std::cos(angle), y = radius * std::sin(angle);
        level.push_back({x, y, 0});
        // At the first corner x is 100 and the depth -70, in front of the level curve at 0. For x
        // below 30 it is behind, which holds for more than half of the corners.
        tilted.push_back({0.9 * x, 0.9 * y, 30 - x});  // in front only at the first and last corners
    }
    EXPECT_EQ(order({level, tilted}), "10");
    // Both ways round, so that the place in the list cannot produce the right answer by chance.
    EXPECT_EQ(order({tilted, level}), "01");
}

// The pending interrupt must end the sort with an exception. EXPECT lets the test go on after a
// failure, so the flag is cleared in any case and does not stop the sorts of later tests.
TEST(DepthOrdering, CanBeInterrupted) {
    utSetInterruptPending(1);
    EXPECT_THROW(order({square(0, 0, 10, 1), square(5, 5, 10, 9)}), Tavrin::System::InterruptException);
    utSetInterruptPending(0);
}

}  // namespace
