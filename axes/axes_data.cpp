// Construction and release of the private record of an axes.
#include "axes/axes_data.h"

#include "axes/axis_render_data.h"

AxesData::AxesData() = default;
AxesData::~AxesData() = default;

void releaseAxesData(AxesData* data) {
    if (--data->holders == 0) delete data;
}

void destroy_ColorList(ColorList* list) {
    if (!list) return;
    for (int i = list->count; i-- > 0;) destroy_ColorPtr(list->colors[i]);
    utFree(list->colors);
    utFree(list);
}
