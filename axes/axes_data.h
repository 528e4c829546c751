// The private record of an axes: its property values, and the lighting records of the current drawing.
// Computed values (pixels, ticks, matrices) are in axis_render_data.h.
#pragma once

#include <memory>
#include <vector>

#include "include/internal/axes_services.h"
#include "include/render_records.h"
#include "include/value_types.h"
#include "object_model/graphics_object.h"
#include "object_model/properties/rows.h"
#include "object_model/values/units.h"
#include "platform/window/text/fonts.h"

// The index of the arrays below, and the values of every argument called `axis`. Only limits have the last two.
enum AxesDimension { DIM_X, DIM_Y, DIM_Z, DIM_COLOR, DIM_ALPHA };
constexpr int axisCount = 3, limitCount = 5;

enum class ViewSource { view, xform };  // the property that was set last

using ColorPtr = std::unique_ptr<Color_tag, qv::Releaser<destroy_ColorPtr>>;

// A LineType and a marker for each entry.
struct LineStyleList {
    NStrings strings;
    std::vector<int> styles, markers;
};
void destroy_ColorList(ColorList*);  // null ignored

struct AxesData {
    GObject_tag* labelChildren[axisLabelCount] = {};  // each is created on first use

    UnitPos position{{0.13, 0.11, 0.775, 0.815}, UNITS_NORMALIZED};
    UnitPos outerPosition{{0, 0, 1, 1}, UNITS_NORMALIZED};
    int activePositionProperty = ACTIVE_OUTER_POSITION;
    RelativeUnitPos looseInset{{0.13, 0.11, 0.095, 0.075}, UNITS_NORMALIZED};  // left, bottom, right, top
    RelativeUnitPos tightInset;

    std::unique_ptr<double[], qv::Releaser<utFree>> xform;  // the last matrix set; null when none
    double view[2] = {0, 90};                               // azimuth, elevation in degrees
    ViewSource viewSource = ViewSource::view;
    int dimension = 2;           // 2 or 3, follows the view
    double aspectRatio[2] = {};  // computed whenever it is read
    Real_point3 dataAspectRatio{1, 1, 1}, plotBoxAspectRatio{1, 1, 1};
    int dataAspectRatioMode = MODE_AUTO, plotBoxAspectRatioMode = MODE_AUTO;

    ColorPtr color;  // null: none
    ColorPtr ambientLightColor;
    ColorPtr axisColors[axisCount];
    std::unique_ptr<ColorList, qv::Releaser<destroy_ColorList>> colorOrder;
    std::unique_ptr<LineStyleList> lineStyleOrder;

    std::vector<RenderLight> lights;  // renderLights points into this
    RenderLightList renderLights = {};
    RenderViewInfo renderView = {};
    RenderMaterial renderMaterial = {};
    int lightCount = 0;  // visible lights below the axes

    int nextPlot = NEXT_REPLACE;
    bool warnedOfNegativeData = false;     // since the last picture
    double tickLength[2] = {0.01, 0.025};  // in a flat and in a 3-D view
    int gridLineStyle = LINE_DOT, minorGridLineStyle = LINE_DOT;
    double lineWidth = 0.5;  // points
    dqFont font, expFont;    // expFont is for exponents
    int drawMode = DRAWING_NORMAL;
    int layer = LAYER_BOTTOM;
    int box = 0;
    int tickDir = TICKS_IN, tickDirMode = MODE_AUTO;

    int scale[axisCount] = {};      // an AxisScale each
    int direction[axisCount] = {};  // an AxisDirection each
    int tickMode[axisCount] = {MODE_AUTO, MODE_AUTO, MODE_AUTO},
        tickLabelMode[axisCount] = {MODE_AUTO, MODE_AUTO, MODE_AUTO};
    int minorTick[axisCount] = {}, grid[axisCount] = {}, minorGrid[axisCount] = {};
    int limitMode[limitCount] = {MODE_AUTO, MODE_AUTO, MODE_AUTO, MODE_AUTO, MODE_AUTO};
    double limits[limitCount][2] = {{0, 1}, {0, 1}, {0, 1}, {0, 1}, {0, 1}};
    uint8_t limitsChanged = 0;  // a bit for each AxesDimension, from the pre-set to the post-set event

    double currentPoint[6] = {};  // x front, x back, y front, y back, z front, z back
    int warpToFill = 1, warpToFillMode = MODE_AUTO;
    int contentsVisible = 1;
    int xAxisLocation = X_AXIS_BOTTOM;
    int yAxisLocation = Y_AXIS_LEFT;

    Real_point3 cameraTarget = {}, cameraPosition = {};
    Real_point3 cameraUpVector = {};  // negated along reversed axes
    double cameraViewAngle = 30;      // degrees
    int cameraPositionMode = MODE_AUTO, cameraTargetMode = MODE_AUTO, cameraUpVectorMode = MODE_AUTO,
        cameraViewAngleMode = MODE_AUTO;
    int projection = PROJECTION_ORTHOGRAPHIC;

    std::unique_ptr<AxisRenderData> renderData;

    int holders = 1;  // the axes, and each AxesDataHold

    AxesData();
    ~AxesData();
};
void releaseAxesData(AxesData*);

inline AxesData& axesDataOf(const GObject_tag* axes) { return *static_cast<AxesData*>(axes->privateData); }

// Keeps the record and its render data alive until the end of the scope, since a listener may delete the axes.
class AxesDataHold {
public:
    explicit AxesDataHold(const GObject_tag* axes) : data_(&axesDataOf(axes)) { ++data_->holders; }
    ~AxesDataHold() { releaseAxesData(data_); }
    AxesDataHold(const AxesDataHold&) = delete;
    AxesData* operator->() const { return data_; }
    AxesData& operator*() const { return *data_; }

private:
    AxesData* data_;
};
