// The properties that every graphics object has, in the order in which listings show them. They are the properties
// of the dictionary class "GObject"; a class may replace one by a row of its own with the same name.
#include "bridges/dictionary_bridge.h"
#include "object_model/object_class.h"
#include "object_model/object_deletion.h"
#include "object_model/properties/engine.h"
#include "object_model/properties/set_checks.h"

namespace qv {
namespace {

constexpr PropertyEnumEntry busyActionEntries[] = {{"queue", BUSY_QUEUE, 0, nullptr, nullptr},
                                                   {"cancel", BUSY_CANCEL, 0, nullptr, nullptr}};
constexpr PropertyEnumTable busyActionTable = enumTable(busyActionEntries);
constexpr PropertyEnumEntry handleVisibilityEntries[] = {{"on", HANDLE_VISIBLE, 0, nullptr, nullptr},
                                                         {"callback", HANDLE_VISIBLE_IN_CALLBACK, 0, nullptr, nullptr},
                                                         {"off", HANDLE_HIDDEN, 0, nullptr, nullptr}};
constexpr PropertyEnumTable handleVisibilityTable = enumTable(handleVisibilityEntries);

PropertyValue isBeingDeleted(GObject_tag* object, const PropertyRecord*) {
    return int(qbdIsObjectBeingDeleted(object));
}
PropertyValue parentHandle(GObject_tag* object, const PropertyRecord*) { return goGetParentHandle(object); }
PropertyValue classIdOf(GObject_tag* object, const PropertyRecord*) { return object->classId; }
PropertyValue contextMenu(GObject_tag* object, const PropertyRecord*) { return ggo_UIContextMenu(object); }
PropertyValue applicationData(GObject_tag* object, const PropertyRecord*) { return ggo_ApplicationData(object); }
PropertyValue behavior(GObject_tag* object, const PropertyRecord*) { return ggo_Behavior(object); }

template <auto Set>
void setNumber(GObject_tag* object, PropertyValue value, PropertyRecord*) {
    Set(object, value.asInt());
}
template <auto Set>
void setArray(GObject_tag* object, PropertyValue value, PropertyRecord*) {
    Set(object, value.as<dqArray_tag>());
}

void emptyStructAsFactoryValue(PropertyRecord* record) { record->factory = emptyStruct(); }
void classNamesAsValues(PropertyRecord* record) { record->enumTable = utGetQRVClassesEnumStrs(); }

template <auto Member>
constexpr PropertyRow onOff(const char* name) {
    return row<DataType::enumeration>(name, field<Member>).values(onOffTable).factory(1);
}
template <auto Set>
constexpr PropertyRow limitInclude(const char* name, PropertyRecord::RawGet* get) {
    return row<DataType::enumeration>(name).get(get).set(setNumber<Set>).values(onOffTable).factory(1).status(hidden);
}
template <int Dimension>
PropertyValue limitIncluded(GObject_tag* object, const PropertyRecord*) {
    return int(object->limitIncludes[Dimension]);
}

constexpr PropertyRow commonPropertyRows[] = {
    row<DataType::enumeration>("BeingDeleted").get(isBeingDeleted).values(onOffTable).readOnly(),
    row<DataType::rectangle>("PixelBounds", field<&GObject_tag::pixelBounds>).readOnly().status(hidden),
    row<DataType::callback>("ButtonDownFcn", field<&GObject_tag::buttonDownFcn>),
    row<DataType::realVector>("Children")
        .get(goGetChildrenIncludingSceneViewer)
        .set(goSetChildrenOrder)
        .convert(HandleList_get_convert_fcn)
        .check(Matrix_to_Children_set_check_fcn)
        .access(canSet),
    onOff<&GObject_tag::clipping>("Clipping"),
    row<DataType::callback>("CreateFcn", field<&GObject_tag::createFcn>),
    row<DataType::callback>("DeleteFcn", field<&GObject_tag::deleteFcn>),
    row<DataType::enumeration>("BusyAction", field<&GObject_tag::busyAction>).values(busyActionTable),
    row<DataType::enumeration>("HandleVisibility", field<&GObject_tag::handleVisibility>).values(handleVisibilityTable),
    row<DataType::string>("HelpTopicKey", field<&GObject_tag::helpTopicKey>).status(hidden),
    onOff<&GObject_tag::hitTest>("HitTest"),
    onOff<&GObject_tag::interruptible>("Interruptible").values(onOffYesNoTable),
    row<DataType::handle>("Parent")
        .get(parentHandle)
        .set(goReparentByHandle)
        .check(Matrix_to_Parent_set_check_fcn)
        .access(canSet | abortsSet | readOnlyAccess),
    onOff<&GObject_tag::selected>("Selected")
        .factory(0)
        .access(canSet | isCopied | abortsSet | isObserved | convertsInternally),
    onOff<&GObject_tag::selectionHighlight>("SelectionHighlight").set(goSetSelectionHighlight).values(onOffYesNoTable),
    onOff<&GObject_tag::serializable>("Serializable").status(hidden),
    row<DataType::string>("Tag", field<&GObject_tag::tag>),
    row<DataType::enumeration>("Type")
        .get(classIdOf)
        .initialise(classNamesAsValues)
        .access(isCopied | abortsSet | isObserved | convertsInternally),
    row<DataType::contextMenu>("UIContextMenu", field<&GObject_tag::uiContextMenu>)
        .get(contextMenu)
        .check(Matrix_to_UIContextMenu_set_check_fcn)
        .access(allAccess & ~(canDefault | factoryAtCreation | canReset | isSaved)),
    row<DataType::array>("UserData", field<&GObject_tag::userData>)
        .set(setArray<sgo_UserData>)
        .convert(UserData_get_convert_fcn),
    row<DataType::array>("ApplicationData")
        .get(applicationData)
        .set(setArray<sgo_ApplicationData>)
        .convert(UserData_get_convert_fcn)
        .initialise(emptyStructAsFactoryValue)
        .access(allAccess & ~(canDefault | canReset))
        .status(hidden),
    row<DataType::array>("Behavior")
        .get(behavior)
        .set(setArray<sgo_Behavior>)
        .convert(UserData_get_convert_fcn)
        .initialise(emptyStructAsFactoryValue)
        .access(allAccess & ~isSaved)
        .status(hidden),
    onOff<&GObject_tag::visible>("Visible"),
    limitInclude<sgo_xliminclude>("XLimInclude", limitIncluded<0>),
    limitInclude<sgo_yliminclude>("YLimInclude", limitIncluded<1>),
    limitInclude<sgo_zliminclude>("ZLimInclude", limitIncluded<2>),
    limitInclude<sgo_climinclude>("CLimInclude", limitIncluded<3>),
    limitInclude<sgo_aliminclude>("ALimInclude", limitIncluded<4>),
    onOff<&GObject_tag::includeRenderer>("IncludeRenderer").status(hidden),
};
static_assert(namesAreUnique(commonPropertyRows));

}  // namespace

std::span<PropertyRecord> goGetCommonPropertyList() {
    static auto& records = *[] {
        auto* made = new std::vector<PropertyRecord>;
        for (const PropertyRow& row : commonPropertyRows) {
            made->push_back(row.record);
            if (auto* initialise = std::exchange(made->back().initialiser, nullptr)) initialise(&made->back());
        }
        return made;
    }();
    return records;
}

}  // namespace qv
