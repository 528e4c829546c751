// Children are drawn whole as long as each lies before or behind the others, and piece by piece otherwise.
#include "axes/drawing/children_painter.h"

#include <unordered_map>

#include "include/internal/plot_services.h"
#include "object_model/redraw.h"

namespace qv::axes {

// Sets the clip region for an object. Returns false if nothing of the object would show.
bool ChildrenPainter::useClipOf(GObject_tag* object) {
    const ClipRegion* region = object->clipping ? &plotBox_ : repainted();
    if (!region || region != clip_) {
        wm_SetClipRegion(window_, region);
        clip_ = region;
        if (region) clipBox_ = region->box();
    }
    const zkrect bounds = drawnBounds(object);
    if (!region || (!region->empty() && guiSectRect(&bounds, &clipBox_))) return true;
    const ClipRegion* around = repainted();
    return object->clipping && guiSectRect(&bounds, &data_.plotBoxRect) && (!around || around->meets(bounds)) &&
           hasMarkers(object);
}

bool ChildrenPainter::drawObjListBackToFront(const std::vector<DrawnChild>& children) {
    bool isInterrupted = false;
    for (auto child = children.rbegin(); child != children.rend() && !isInterrupted; ++child) {
        if (utIsInterruptPending()) return false;
        if (!child->object()) continue;
        if (isGroup(child->object())) {
            GO_RequestRedraw(child->object(), REDRAW_DONE);
            continue;
        }
        const ObjectTransform transform(data_, child->matrix);
        const TransformedPtr transformed(GO_GetTransformedData(child->object(), wholeObject, nullptr));
        if (!child->object()) continue;
        if (useClipOf(child->object())) GO_DrawObject(child->object(), wholeObject, transformed.get(), passThrough_);
        isInterrupted = utIsInterruptPending();
        GO_RequestRedraw(child->object(), REDRAW_DONE);
    }
    return !isInterrupted;
}

// Every primitive of every child, in one list.
struct ChildrenPainter::Faces {
    std::vector<DrawnChild> children;
    std::vector<ObjList> objects;             // one for each child, like `transformed` and `places`
    std::vector<TransformedPtr> transformed;  // owns what the objects point at
    std::unordered_map<const GObject_tag*, int> places;
    std::vector<DepthSortEntry> entries;
    bool isInterrupted = false;

    explicit Faces(const std::vector<DrawnChild>& drawable) : children(drawable), transformed(drawable.size()) {
        for (const DrawnChild& child : children) {
            places.emplace(child.object(), static_cast<int>(objects.size()));
            objects.push_back({child.object(), nullptr});
        }
    }
    ~Faces() {
        for (const DrawnChild& child : children)
            if (GObject_tag* object = child.object()) GO_RequestRedraw(object, REDRAW_DONE);
    }
    Faces(const Faces&) = delete;

    void add(int place) {
        transformed[place] = transformFaces(objects[place].object, place, entries);
        objects[place].transformedData = transformed[place].get();
    }
    void sort() {
        std::erase_if(entries, [this](const DepthSortEntry& e) { return !children[e.objectIndex].object(); });
        // Sorting segments that all cross each other takes quadratic time. It is skipped only for a line that makes up
        // most of the scene: among several lines that gains little, and changes which one shows where two touch. With
        // nothing else in the scene, there is nothing to sort.
        for (size_t i = 0; i < objects.size(); ++i) {
            GObject_tag* object = children[i].object();
            objects[i].isOrderFree = object && object->classId == LINE_object && transformed[i] &&
                                     object->primitiveCount > 0.75 * double(entries.size()) && lineHasOneColor(object);
            if (objects[i].isOrderFree && size_t(object->primitiveCount) == entries.size()) return;
        }
        sortFaces(entries, objects.data());
    }
    // Returns the number of entries if all pieces of a line follow each other from here on, and 0 otherwise.
    size_t wholeLineAt(size_t first) const {
        const int place = entries[first].objectIndex;
        const GObject_tag* object = children[place].object();
        if (!object || object->classId != LINE_object) return 0;
        size_t end = first;
        while (end < entries.size() && entries[end].objectIndex == place && entries[end].subobject == int(end - first))
            ++end;
        return end - first == static_cast<size_t>(object->primitiveCount) ? end - first : 0;
    }
};

void ChildrenPainter::fillDepthSortEntries(GObject_tag* parent, Faces& faces) {
    if (utIsInterruptPending()) {
        faces.isInterrupted = true;
        return;
    }
    for (const ObjectRef& child : childrenOf(parent)) {
        if (!child) continue;
        if (isGroup(child.get())) {
            const ObjectTransform transform(data_, child.get());
            fillDepthSortEntries(child.get(), faces);
        } else if (auto place = faces.places.find(child.get()); place != faces.places.end()) {
            faces.add(place->second);
        }
    }
}

bool ChildrenPainter::drawFaceSorted(const std::vector<DrawnChild>& children) {
    Faces faces(children);
    fillDepthSortEntries(data_.axes, faces);
    if (faces.isInterrupted) return false;
    faces.sort();
    for (size_t i = 0; i < faces.entries.size(); ++i) {
        if (utIsInterruptPending()) return false;
        const DepthSortEntry& face = faces.entries[i];
        GObject_tag* object = faces.children[face.objectIndex].object();
        if (!object) continue;
        // A line that nothing comes between keeps its joins and dashes.
        const size_t pieces = faces.wholeLineAt(i);
        if (useClipOf(object))
            GO_DrawObject(object, pieces > 0 ? wholeObject : face.subobject,
                          faces.objects[face.objectIndex].transformedData, passThrough_);
        i += pieces > 0 ? pieces - 1 : 0;
    }
    return true;
}

}  // namespace qv::axes
