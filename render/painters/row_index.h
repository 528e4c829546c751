// The index of the sweep in depth_ordering.cpp.
#pragma once

#include <algorithm>
#include <cmath>
#include <vector>

#include "include/internal/painters_records.h"

namespace qv::painters {

// Finds the later entries that overlap a given one on the screen. They are kept by their rows, in a band that is halved
// when it grows long, and so are its halves: a whole surface may lie within one row of pixels.
class RowIndex {
public:
    // Entries come in their order, the last columns first.
    void add(int entry, const DepthSortPolygon& p, double lastColumn) {
        overhang_ = std::max(overhang_, p.maxX - lastColumn);
        const Item item = {entry, lastColumn, p.maxX, p.minY, p.maxY};
        size_t place = 0;
        while (bands_[place].upperHalf > 0 && placeInHalf(bands_[place], item) > 0)
            place = placeInHalf(bands_[place], item);
        Band& band = bands_[place];
        band.items.push_back(item);
        if (band.upperHalf == 0 && band.items.size() > band.longest) shorten(place);
    }

    // Calls visit for those after the given entry.
    template <class Visit>
    void visitLater(int entry, const DepthSortPolygon& p, Visit visit) {
        present_ = entry;
        visitBand(0, p, visit);
    }

private:
    struct Item {
        int entry;
        double lastColumn, right, top, bottom;
    };
    struct Band {
        std::vector<Item> items;  // those that fit into neither half
        size_t done = 0, longest = 64;
        double middle = 0;
        size_t upperHalf = 0;  // in bands_, before the lower one; 0 while the band is whole
    };

    // Returns 0 for what lies across the middle.
    static size_t placeInHalf(const Band& band, const Item& item) {
        return item.bottom <= band.middle ? band.upperHalf : item.top >= band.middle ? band.upperHalf + 1 : 0;
    }

    void shorten(size_t place) {
        std::vector<Item> items = std::move(bands_[place].items);
        std::erase_if(items, [this](const Item& item) { return item.entry <= present_; });
        bands_[place].items.clear();
        bands_[place].done = 0;
        std::vector<double> middles;
        for (const Item& item : items)
            if (const double middle = (item.top + item.bottom) / 2; std::isfinite(middle)) middles.push_back(middle);
        const auto median = middles.begin() + std::ssize(middles) / 2;
        std::nth_element(middles.begin(), median, middles.end());
        Band trial;
        trial.middle = middles.empty() ? 0 : *median;
        trial.upperHalf = bands_.size();
        // Halving helps only if no part keeps nearly all, as it would of entries without height in one place.
        const auto isSmallPart = [&](size_t part) {
            return std::ranges::count(items, part, [&](auto& item) { return placeInHalf(trial, item); }) <
                   0.75 * double(items.size());
        };
        if (items.size() > bands_[place].longest / 2 && isSmallPart(0) && isSmallPart(trial.upperHalf) &&
            isSmallPart(trial.upperHalf + 1)) {
            bands_[place].middle = trial.middle;
            bands_[place].upperHalf = trial.upperHalf;
            bands_.resize(bands_.size() + 2);
        }
        for (const Item& item : items) {
            const size_t half = bands_[place].upperHalf > 0 ? placeInHalf(bands_[place], item) : 0;
            bands_[half > 0 ? half : place].items.push_back(item);
        }
        bands_[place].longest = std::max(bands_[place].longest, 2 * bands_[place].items.size());
    }

    template <class Visit>
    void visitBand(size_t place, const DepthSortPolygon& p, Visit visit) {
        Band& band = bands_[place];
        while (band.done < band.items.size() && band.items[band.done].entry <= present_) ++band.done;
        for (size_t i = band.done; i < band.items.size(); ++i) {
            const Item& item = band.items[i];
            if (!(p.minX < item.lastColumn + overhang_)) break;
            if (p.minX < item.right && item.top < p.maxY && p.minY < item.bottom) visit(item.entry);
        }
        if (band.upperHalf == 0) return;
        if (p.minY < band.middle) visitBand(band.upperHalf, p, visit);
        if (p.maxY > band.middle) visitBand(band.upperHalf + 1, p, visit);
    }

    std::vector<Band> bands_{1};
    double overhang_ = 0;  // how far an entry reaches beyond its last column
    int present_ = -1;
};

}  // namespace qv::painters
