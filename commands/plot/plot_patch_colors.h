// The colour matrix of a group of polygons: a value for each polygon or for each vertex, or three planes of them for
// true colours.
#pragma once

#include "commands/plot/plot_arguments.h"
#include "object_model/object_ref.h"

namespace qv::commands {

class ColorMatrix {
public:
    explicit ColorMatrix(const PlotGroup&);  // raises an error if the group's colours do not fit its data

    // Both set FaceColor and CData.
    void giveColumnTo(const ObjectRef& patch, int polygon) const;
    void giveAllTo(const ObjectRef& patch) const;

private:
    void checkSize(int vertices, int polygons);
    void setFaceColor(const ObjectRef& patch) const;

    dqArray_tag* values_;
    int rows_, columns_, planes_;
};

}  // namespace qv::commands
