// The order in which the painter's renderer draws the faces, lines, markers and labels of an axes. A sweep over the
// screen's columns finds the primitives that overlap, polygon_depth.cpp decides which of a pair is drawn first, and a
// search through these pairs gives the order. Nothing is ever split: of a cycle, the pair that spoils the fewest pixels
// is left out.
#include <algorithm>
#include <cmath>
#include <memory>
#include <new>
#include <vector>

#include "include/internal/painters_records.h"
#include "object_model/object_class.h"
#include "platform/core/core.h"
#include "platform/core/saturate.h"
#include "render/painters/draw_order.h"
#include "render/painters/row_index.h"

namespace {

struct FreePolygon {
    void operator()(DepthSortPolygon* polygon) const { freeDepthSortPolygon(polygon); }
};
using PolygonPtr = std::unique_ptr<DepthSortPolygon, FreePolygon>;

class PrimitiveOrder {
public:
    PrimitiveOrder(const DepthSortEntry* given, int count, const ObjList* objects, int projection)
        : count_(count),
          objects_(objects),
          projection_(projection),
          freeCount_(int(std::count_if(given, given + count, [this](const auto& e) { return isOrderFree(e); }))),
          outlines_(count),
          farthest_(count),
          middles_(count),
          isLine_(count),
          drawnBefore_(count) {
        sortByColumn(given);
    }

    std::vector<DepthSortEntry> find() {
        for (int i = 0; i < count_; ++i) {
            if (utHandlePendingInterrupt()) throw Tavrin::System::InterruptException();
            if (fetched_ == i) fetchNext();
            if (outlines_[i]) compareWithLater(i, *outlines_[i]);
            outlines_[i].reset();  // nothing before i is compared again
        }
        const auto harm = [this](int i, int j) { return harmBetween(i, j); };
        std::vector<int> order = qv::painters::DrawOrder(std::move(drawnBefore_), harm).find(preferredOrder());
        if (areLinesTangled()) sortLinesByDepth(order);
        std::vector<DepthSortEntry> sorted;
        sorted.reserve(count_);
        for (int i : order) sorted.push_back(entries_[i]);
        return sorted;
    }

private:
    // The sweep goes from right to left.
    void sortByColumn(const DepthSortEntry* given) {
        struct Column {
            double last;
            int object, place;
        };
        std::vector<Column> columns(count_);
        for (int i = 0; i < count_; ++i) columns[i] = {given[i].sortKey, given[i].objectIndex, i};
        std::sort(columns.begin(), columns.end(), [](const Column& a, const Column& b) {
            return a.last != b.last ? a.last > b.last : a.object > b.object;
        });
        entries_.reserve(count_);
        byObject_.resize(count_);
        for (const Column& column : columns) {
            byObject_[column.place] = static_cast<int>(entries_.size());
            entries_.push_back(given[column.place]);
        }
    }

    bool isOrderFree(const DepthSortEntry& entry) const { return objects_[entry.objectIndex].isOrderFree; }

    const DepthSortPolygon* fetch(int i) {
        const ObjList& owner = objects_[entries_[i].objectIndex];
        PolygonPtr outline(GO_GetSubobjPoly(owner.object, entries_[i].subobject, owner.transformedData));
        if (outline) findPolygonShape(*outline, projection_);
        if (outline && !outline->invalid) outlines_[i] = std::move(outline);
        return outlines_[i].get();
    }

    void fetchNext() {
        const int i = fetched_++;
        const DepthSortPolygon* outline = fetch(i);
        if (!outline) return;
        // The pieces of a line stay in their order.
        if (outline->width == 0 && std::isfinite(outline->maxZ)) farthest_[i] = outline->maxZ;
        isLine_[i] = outline->width > 0;
        if (isLine_[i]) middles_[i] = (outline->minZ + outline->maxZ) / 2;
        (isOrderFree(entries_[i]) ? freeRows_ : isLine_[i] ? lineRows_ : rows_).add(i, *outline, entries_[i].sortKey);
    }

    // Entries are sorted by their last column, so the first one a whole column to the left of i needs no look yet.
    void compareWithLater(int i, const DepthSortPolygon& a) {
        while (fetched_ < count_ && a.minX < entries_[fetched_].sortKey + 1) fetchNext();
        std::vector<int>& before = drawnBefore_[i];
        const auto known = static_cast<std::ptrdiff_t>(before.size());
        const auto compare = [&](int j) {
            linePairs_ += isLine_[i] && isLine_[j];
            orderPair(i, a, j, *outlines_[j]);
        };
        rows_.visitLater(i, a, compare);
        if (!isLine_[i] || !areLinesTangled()) {
            lineRows_.visitLater(i, a, compare);
            if (freeCount_ > 0 && !isOrderFree(entries_[i])) freeRows_.visitLater(i, a, compare);
        }
        // The order decides where a cycle is broken.
        std::sort(before.begin() + known, before.end());
    }

    void orderPair(int i, const DepthSortPolygon& a, int j, const DepthSortPolygon& b) {
        if (a.count == 1 && b.count == 1 && entries_[i].objectIndex == entries_[j].objectIndex) return;
        int order = comparePolygonDepth(&a, &b);
        if (order == 0) return;
        if (order == 2) order = isFirstInPlane(entries_[i], entries_[j]) ? 1 : -1;
        drawnBefore_[order > 0 ? j : i].push_back(order > 0 ? i : j);
    }

    // Comparing lines that all cross each other takes quadratic time, and nobody can follow them. After this many pairs
    // the lines of the picture are sorted by their depth instead.
    bool areLinesTangled() const {
        constexpr std::ptrdiff_t fewPairs = 2'000'000, pairsOfEach = 100;
        return linePairs_ > fewPairs + pairsOfEach * count_;
    }

    // As in flat drawing: the last object first, and of one object the first piece.
    static bool isFirstInPlane(const DepthSortEntry& a, const DepthSortEntry& b) {
        return a.objectIndex != b.objectIndex ? a.objectIndex > b.objectIndex : a.subobject < b.subobject;
    }

    // The order wherever no pair asks for another one: that of flat drawing, but the farthest piece of an object first.
    std::vector<int> preferredOrder() {
        std::vector<int> order;
        order.reserve(count_);
        for (auto end = byObject_.end(); end != byObject_.begin();) {
            auto first = end - 1;
            const int object = entries_[*first].objectIndex;
            while (first != byObject_.begin() && entries_[first[-1]].objectIndex == object) --first;
            std::sort(first, end, [this](int i, int j) {
                return farthest_[i] != farthest_[j] ? farthest_[i] > farthest_[j]
                                                    : entries_[i].subobject < entries_[j].subobject;
            });
            order.insert(order.end(), first, end);
            end = first;
        }
        // Then the lines follow each other, except those behind a face.
        if (areLinesTangled()) std::ranges::stable_partition(order, [this](int i) { return !isLine_[i]; });
        return order;
    }

    // Each stays between the same faces.
    void sortLinesByDepth(std::vector<int>& order) const {
        const auto isLine = [this](int i) { return isLine_[i] != 0; };
        for (auto first = order.begin(); first != order.end();) {
            const auto last = std::find_if_not(first, order.end(), isLine);
            std::ranges::stable_sort(first, last, std::greater(), [this](int i) { return middles_[i]; });
            first = std::find_if(last, order.end(), isLine);
        }
    }

    // Pieces of one line may cross each other in any order, as they have one colour.
    double harmBetween(int i, int j) {
        if (isLine_[i] && isLine_[j] && entries_[i].objectIndex == entries_[j].objectIndex) return 0;
        for (int k : {i, j})
            if (!outlines_[k]) fetch(k);
        return pixelsAtStake(*outlines_[i], *outlines_[j]);
    }

    int count_;
    const ObjList* objects_;
    int projection_;
    int freeCount_;                        // entries of the object whose ObjList::isOrderFree is set
    std::vector<DepthSortEntry> entries_;  // those with the last columns first
    std::vector<int> byObject_;            // places in entries_, in the order of the objects
    std::vector<PolygonPtr> outlines_;     // of what is compared now, and later of what is part of a cycle
    std::vector<double> farthest_;         // depth of each face, and of each marker without a line
    std::vector<double> middles_;          // depth of each piece of a line
    std::vector<uint8_t> isLine_;          // for each, whether it is a piece of a line
    int fetched_ = 0;
    qv::painters::RowIndex rows_, lineRows_, freeRows_;  // lines apart from the rest
    std::ptrdiff_t linePairs_ = 0;                       // compared so far
    std::vector<std::vector<int>> drawnBefore_;          // for each entry, those to draw before it
};

}  // namespace

void sortPaintersPrimitives(DepthSortEntry* entries, int count, ObjList* objects, int projection) {
    if (count <= 0) return;
    try {
        const std::vector<DepthSortEntry> order = PrimitiveOrder(entries, count, objects, projection).find();
        std::copy(order.begin(), order.end(), entries);
    } catch (const std::bad_alloc&) {
        dqErrorMsgIdAndTxt("ZEVRA:qv:clip:PainterOutOfMemory", "Out of Memory in Painter's rendering - try ZBuffer");
    }
}
