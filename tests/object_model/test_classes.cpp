/*
 * Defines three classes of objects for the tests and the host commands that create them. Static
 * registration objects hand the class descriptors to the library during static initialization,
 * while the commands are added at the first call of objectHost. A command runs create, which
 * passes its class number and the fallback parent to runCreationCommand. Two of the classes share
 * one table of rows that ties each property to a field of TestData. Since objectOf goes through
 * objectHost, a test may begin with either.
 */
#include "tests/object_model/test_classes.h"

#include "include/internal/root_services.h"
#include "object_model/gateways/gateways.h"
#include "object_model/object_creation.h"
#include "object_model/properties/set_checks.h"
#include "object_model/values/conversion.h"

using namespace qv;

// The descriptors hold the addresses of these numbers, and create reads them only when a command
// runs, so it sees the values of that moment.
int TESTBOX_object = -1, TESTITEM_object = -1, TESTPLAIN_object = -1;

// Each pointer has its own release function, so a new pointer field needs a line here. Only
// free_NReals is guarded against null; the others may be given a field that was never set.
TestData::~TestData() {
    utFree(label);
    destroy_ColorPtr(color);
    dqReleaseArray(data);
    if (points) free_NReals(points);
    DestroyQCallback(changedFcn);
}

namespace {

// The first number of an entry is what ends up in TestData::style.
constexpr PropertyEnumEntry styleEntries[] = {
    {"solid", 0, 0, nullptr, nullptr}, {"dashed", 1, 0, nullptr, nullptr}, {"dots", 2, 2, nullptr, nullptr}};
constexpr PropertyEnumTable styleTable = enumTable(styleEntries);

// Both classes use these rows, so a change here reaches testbox and testitem alike. A factory
// value stands apart from the initializer in the struct: Width is 0 there and 1.0 here.
constexpr PropertyRow rows[] = {
    row<DataType::real>("Width", field<&TestData::width>).factory(1.0).check(Matrix_to_positive_Real_set_check_fcn),
    row<DataType::enumeration>("Style", field<&TestData::style>).values(styleTable),
    row<DataType::integer>("Count", field<&TestData::count>),
    row<DataType::string>("Label", field<&TestData::label>).factory(static_cast<const void*>("none")),
    row<DataType::color>("Color", field<&TestData::color>),
    row<DataType::array>("Data", field<&TestData::data>),
    row<DataType::realVector>("Points", field<&TestData::points>),
    row<DataType::limits>("Limits", field<&TestData::limits>).factory(static_cast<const void*>(&unitLimits)),
    row<DataType::enumeration>("LimitsMode", field<&TestData::limitsMode>).values(modeTable).factory(1),
    row<DataType::callback>("ChangedFcn", field<&TestData::changedFcn>),
    row<DataType::integer>("Secret", field<&TestData::secret>).status(hidden),
    row<DataType::integer>("Old", field<&TestData::old>)
        .status(obsolete)
        .warning("Test:Old", "The %s property %s is obsolete."),
};
// Two rows with the same name stop the build.
static_assert(namesAreUnique(rows));

GObject_tag* givenOrRoot(GObject_tag* candidate) { return candidate ? candidate : get_root_object(); }

// The least a class can offer. destroy has nothing to do because the destructor of TestData frees
// the fields, and the other two answer false whatever they are asked.
constexpr GObjectMethodTable methods = {
    .destroy = [](GObject_tag*) {},
    .objectInRect = [](GObject_tag*, const zkrect*) { return false; },
    .okToRender = [](GObject_tag*, int) { return false; },
};

const ClassDescriptor boxClass = {.name = "testbox",
                                  .id = &TESTBOX_object,
                                  .rows = rows,
                                  .privateRecord = privateRecordOf<TestData>(),
                                  .methods = methods,
                                  .defaultParent = givenOrRoot};
const ClassDescriptor itemClass = {.name = "testitem",
                                   .id = &TESTITEM_object,
                                   .rows = rows,
                                   .privateRecord = privateRecordOf<TestData>(),
                                   .methods = methods,
                                   .defaultParent = givenOrRoot};
// Without a private record or a default parent of its own. The command still finds a parent,
// because create passes givenOrRoot itself.
const ClassDescriptor plainClass = {.name = "testplain", .id = &TESTPLAIN_object, .rows = {}, .methods = methods};
// Must stay below the descriptors: objects in one source file are constructed from top to bottom,
// and these take the descriptors as arguments.
const ClassRegistration registrations[] = {ClassRegistration(boxClass), ClassRegistration(itemClass),
                                           ClassRegistration(plainClass)};

// The address of the class number is a template argument, so each class gets a plain function with
// the signature of a gateway and needs no captured state.
template <int* Class>
void create(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    runGateway({}, nlhs, nrhs, [&] { runCreationCommand({*Class, givenOrRoot}, nlhs, plhs, nrhs, prhs); });
}

}  // namespace

TestHost& objectHost() {
    TestHost& it = host();
    // "testbox" stands for all three commands, so a new one belongs inside this block, where it is
    // registered once.
    if (!inIsFunction("testbox")) {
        inRegisterFunction("testbox", create<&TESTBOX_object>);
        inRegisterFunction("testitem", create<&TESTITEM_object>);
        inRegisterFunction("testplain", create<&TESTPLAIN_object>);
    }
    return it;
}

GObject_tag* objectOf(const std::string& expression) {
    return static_cast<GObject_tag*>(handle2pointer(objectHost().number(expression)));
}
