#include "plot_objects/common/annotation.h"

#include "bridges/annotation_classes.h"
#include "platform/objects/dictionary/handle_values.h"

namespace qv::plot {

dqArray_tag* AnnotationSlot::get() {
    if (!handle_) {
        const QBInterfaceRef made([this] {
            QBInterface* annotation = newAnnotation(iconDisplayStyle_);
            QBInterfaceRef hold(annotation);
            qbiReleaseReference(annotation);  // newAnnotation returns it with one reference
            return hold;
        }());
        dqArray_tag* handle = qbdtConvertToZevra(QBInterfaceType::getType(), made.get());
        handle_.reset(dqCreateSharedCopyNotOnArrayList(handle));
        dqReleaseArray(handle);
    }
    return handle_.get();
}

AnnotationSlot::~AnnotationSlot() {
    if (handle_) qbiDestroy(handleAt(handle_.get(), 0));
}

}  // namespace qv::plot
