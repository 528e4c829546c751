// What qvgroup and qvtransform share. Both hold other plot objects and draw nothing themselves; they pass Visible and
// Selected down, and are hit through their children.
#pragma once

#include "object_model/object_class.h"
#include "plot_objects/common/shared_property_rows.h"

struct GroupData {
    bool hitTestArea = false;
    ArrayPtr matrix;  // null for a qvgroup
    TextPtr displayName;
    qv::plot::AnnotationSlot annotation{"off"};
};
// Returns null once the object is being destroyed.
inline GroupData* groupDataOf(const GObject_tag* group) { return static_cast<GroupData*>(group->privateData); }

PropertyRecord::RawSet group_set_visible;
bool group_ok_to_render(GObject_tag*, int warns);
bool group_object_in_rect(GObject_tag*, const zkrect*);

namespace qv::group {

inline constexpr PropertyRow annotation = plot::annotation<&GroupData::annotation>,
                             displayName = plot::displayName<&GroupData::displayName>,
                             hitTestArea = row<DataType::enumeration>("HitTestArea", field<&GroupData::hitTestArea>)
                                               .values(onOffTable),
                             selected = row<DataType::enumeration>("Selected", field<&GObject_tag::selected>)
                                            .values(onOffTable)
                                            .access(canSet | isCopied | abortsSet | isObserved | convertsInternally)
                                            .status(overridesCommon),
                             visible = row<DataType::enumeration>("Visible", field<&GObject_tag::visible>)
                                           .set(group_set_visible)
                                           .values(onOffTable)
                                           .factory(true)
                                           .status(overridesCommon);

inline constexpr GObjectMethodTable methods = {
    .transform = [](GObject_tag*, int, DepthSortEntry*) -> TransformedData* { return nullptr; },
    .destroy = [](GObject_tag*) {},  // the private record owns everything
    .objectInRect = group_object_in_rect,
    .render = [](GObject_tag*, int, TransformedData*, void*) { return 0; },
    .zBufferRenderer = [](GObject_tag*, TransformedData*, RenderBuffer*) { return 0; },
    .okToRender = group_ok_to_render,
    .getSubobjPoly = [](GObject_tag*, int, TransformedData*) -> DepthSortPolygon* { return nullptr; }};

Reaction selectChildren, refreshLimits;
void start(GObject_tag*);         // the last step of both creators
void updateLimits(GObject_tag*);  // updates the group's limits, then those of its axes

// A method of the dictionary class that takes the object and some numbers.
class GroupMethod : public QBMethodInfo {
protected:
    GroupMethod(const char* name, int numberCount);
    static GObject_tag* objectIn(int count, void** arguments);  // null if there is no live one
};
void addUpdateMethod(QBClass*);

void runCommand(int classId, DefaultParentFcn*, int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);

}  // namespace qv::group
