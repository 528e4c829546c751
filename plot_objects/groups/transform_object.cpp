// The class qvtransform: a group whose children are drawn through a 4-by-4 matrix. The axes applies the matrix when it
// draws them (axes/object_transforms.h).
#include "include/gateways.h"
#include "include/internal/plot_services.h"
#include "object_model/redraw.h"
#include "platform/geometry/matrix.h"
#include "plot_objects/common/plot_class.h"
#include "plot_objects/groups/group_behaviour.h"

using namespace qv;
using gui_objects::Matrix4x4d;

namespace {

constexpr int matrixSide = 4, matrixSize = matrixSide * matrixSide;

// ---- Properties ----

dqArray_tag* newPersistentArray(const Matrix4x4d& matrix) {
    dqArray_tag* array = dqCreateDoubleMatrix(matrixSide, matrixSide, 0);
    // The array outlives the call that makes it, as the factory value or inside GroupData, hence
    // the persistent scope.
    dqSetArrayScope(array, 0);
    // Both sides store the numbers column by column, so they are copied straight through without
    // transposing.
    std::copy_n(matrix.getPointer(), matrixSize, dqEditReals(array));
    return array;
}

int checkMatrix(dqArray_tag* value, GObject_tag* object, PropertyRecord* record, DefaultNode* list, const char* name,
                PropertyEnumTable* words) {
    // The size is tested before the type, so a 3-by-3 value gets the message about dimensions
    // whatever it contains.
    if (dqRows(value) != matrixSide || dqGetN(value) != matrixSide)
        dqErrorMsgIdAndTxt("ZEVRA:qv:qvtransform:BadMatrixDimensions", "Transform Transform must be a 4x4 matrix");
    return Matrix_to_numeric_set_check_fcn(value, object, record, list, name, words);
}

constexpr PropertyRow rows[] = {
    group::annotation,
    group::displayName,
    plot::eraseMode,
    group::hitTestArea,
    row<DataType::array>("Matrix", field<&GroupData::matrix>).check(checkMatrix).initialise([](PropertyRecord* record) {
        // An array cannot be made at compile time, so the default is filled in when the record is
        // set up. A default Matrix4x4d is the identity.
        record->factory = newPersistentArray(Matrix4x4d());
    }),
    group::selected,
    group::visible,
};
static_assert(namesAreUnique(rows));

// undraw runs while the old matrix is still in force, since that is where the children are on the
// screen. The limits and the redraw follow with the new one.
constexpr ListenerBinding listeners[] = {
    // property, before the change, after it
    {"EraseMode", eraseModeCheck, redraw},
    {"Matrix", undraw, group::refreshLimits},
    {"Matrix", nullptr, redraw},
    {"Selected", nullptr, group::selectChildren},
    {"Visible", undraw, group::refreshLimits},
    {"Visible", nullptr, redraw},
};

// ---- Methods ----

using MatrixEdit = Matrix4x4d(const Matrix4x4d&, const double* numbers);

// The new step is multiplied on the right, as in translate and scale, so it acts on the children's
// points before the existing matrix does. If m moves by 5 along x, a turn of 180 degrees about z
// takes (1, 0, 0) to (-1, 0, 0) and then to (4, 0, 0); the other order would give (-6, 0, 0).
Matrix4x4d rotate(const Matrix4x4d& m, const double* n) {
    try {
        return m * Matrix4x4d::createRotation(n[0], n[1], n[2], n[3]);  // degrees, then the axis
    } catch (const gui_objects::InvalidAxisException&) {
        // An axis that createRotation rejects leaves the matrix as it was, and the exception does
        // not reach the caller of the method.
        return m;
    }
}
Matrix4x4d translate(const Matrix4x4d& m, const double* n) {
    return m * Matrix4x4d::createTranslation(n[0], n[1], n[2]);
}
Matrix4x4d scale(const Matrix4x4d& m, const double* n) { return m * Matrix4x4d::createScale(n[0], n[1], n[2]); }
Matrix4x4d setIdentity(const Matrix4x4d&, const double*) { return {}; }

// Changes Matrix without a property event. The axes keeps its limits until its next pass, or until "update".
class MatrixMethod final : public group::GroupMethod {
public:
    MatrixMethod(const char* name, int numberCount, MatrixEdit* edit)
        : GroupMethod(name, numberCount), numberCount_(numberCount), edit_(edit) {}

    void invoke(QBMethodSignature*, int& nlhs, dqArray_tag**, int count, void** arguments) override {
        const ObjectRef object(objectIn(count, arguments));
        // objectIn also accepts a qvgroup; this lookup returns null for one, so the method then
        // does nothing.
        const double* values = object ? get_transform_matrix(object.get()) : nullptr;
        // A call that does not fit is ignored without an error. The count includes the object
        // itself, which is why the numbers start at argument 1.
        if (!values || nlhs > 0 || count != numberCount_ + 1) return;
        std::vector<double> numbers;
        for (int i = 1; i < count; ++i) numbers.push_back(*static_cast<const double*>(arguments[i]));
        // values points into the array that reset frees. The new array is complete before reset
        // runs, so the old numbers are read in time.
        groupDataOf(object.get())->matrix.reset(newPersistentArray(edit_(Matrix4x4d(values), numbers.data())));
        // The listeners of Matrix do not run here, so the limits and the redraw are taken care of
        // directly.
        compute_transformed_limits(object.get());
        GO_InvalObject(object.get());
        GO_RequestRedraw(object.get(), REDRAW_WITH_CHILDREN);
    }

private:
    const int numberCount_;
    MatrixEdit* const edit_;
};

// Each count must cover what the edit function reads: rotate uses n[0] to n[3] and so needs 4. A
// smaller count would let it read past the end of the numbers.
void setup_transform_class(QBClass* transforms) {
    group::addUpdateMethod(transforms);
    transforms->addMethod(new MatrixMethod("rotate", 4, rotate));
    transforms->addMethod(new MatrixMethod("translate", 3, translate));
    transforms->addMethod(new MatrixMethod("scale", 3, scale));
    transforms->addMethod(new MatrixMethod("setidentity", 0, setIdentity));
}

// ---- The class ----

constexpr DefaultParentFcn* transform_default_parent = plot::givenOrCurrentAxes;

const ClassDescriptor transformClass = {
    .name = "qvtransform",
    .id = &TRANSFORM_object,
    .rows = rows,
    .privateRecord = privateRecordOf<GroupData>(),
    .methods = group::methods,
    .listeners = listeners,
    .defaultParent = transform_default_parent,
    .hasQuietStart = true,
    .initialise = group::start,
    .setUp = setup_transform_class,
    .badPropertyId = "ZEVRA:qv:qvtransform:BadProperty",
};
const ClassRegistration registration(transformClass);

}  // namespace

// Returns null for other classes, for a transform that is being destroyed and for an array without
// exactly 16 elements. The pointer is borrowed from the object and is valid only until Matrix is
// replaced.
const double* get_transform_matrix(GObject_tag* object) {
    const GroupData* data = object->classId == TRANSFORM_object ? groupDataOf(object) : nullptr;
    return data && dqCount(data->matrix.get()) == matrixSize ? dqReals(data->matrix.get()) : nullptr;
}

void qvTransform(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    group::runCommand(TRANSFORM_object, transform_default_parent, nlhs, plhs, nrhs, prhs);
}
