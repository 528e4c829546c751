// Names of properties, defaults and factory values, whole and abbreviated.
#include "include/property_access.h"
#include "object_model/properties/class_property_map.h"
#include "tests/object_model/test_classes.h"

namespace {

// What a name finds in a map of the given rows and the common ones: the record's name, "ambiguous" or "none".
class NameMap {
public:
    // The map is built from the member rows_ and not from the parameter, which is empty after the
    // move.
    explicit NameMap(std::vector<PropertyRecord> rows) : rows_(std::move(rows)) {
        objectHost();
        map_.reset(qv::buildClassPropertyMap(rows_));
    }
    std::string find(const char* name) const {
        PropertyRecord* record = nullptr;
        qv::Match match = qv::classMapLookup(*map_, name, &record);
        if (match != qv::Match::found) return match == qv::Match::none ? "none" : "ambiguous";
        // A record knows its own place in the map. Whenever a name is found, this checks that the
        // number leads back to the same record.
        EXPECT_EQ(map_->records[static_cast<size_t>(record->mapIndex)], record);
        return record->name;
    }
    const qv::ClassPropertyMap& map() const { return *map_; }

private:
    // Declared before map_, so the rows are destroyed after the map that was built from them.
    std::vector<PropertyRecord> rows_;
    std::unique_ptr<qv::ClassPropertyMap> map_;
};
PropertyRecord named(const char* name, int status = qv::normal) {
    PropertyRecord record;
    record.name = name;
    record.status = status;
    return record;
}

}  // namespace

TEST(PropertyNames, AreFoundWholeInAnyCaseAndAbbreviated) {
    // Two of the rows are marked hidden and obsolete; the common rows add further names, among
    // them XLimInclude, YLimInclude and DeleteFcn.
    NameMap names({named("XLim"), named("XLimMode"), named("XData"), named("XDisplay", qv::hidden), named("Color"),
                   named("ColorMode"), named("Colormap"), named("Dithermap", qv::obsolete), named("DockControls"),
                   named("AVeryLongNameOfAPropertyIndeed")});
    // A whole name wins over longer ones, so "XLim" is not ambiguous despite XLimMode. "Colorm"
    // still fits ColorMode and Colormap, and one more letter decides. "YLim" reaches the hidden
    // YLimInclude because no visible name begins that way. Text longer than a name finds nothing,
    // and blanks are not skipped. In the long name a wrong last letter must still be noticed. The
    // byte 0xC9 is the letter I, 0x49, with its top bit set, and must not pass for it.
    const struct {
        const char *text, *found;
    } cases[] = {
        {"XLim", "XLim"},
        {"xlim", "XLim"},
        {"XLIMMODE", "XLimMode"},
        {"XLimM", "XLimMode"},
        {"xlimi", "XLimInclude"},
        {"XLi", "XLim"},  // the hidden XLimInclude does not count, and XLimMode is the property's Mode
        {"Color", "Color"},
        {"Colo", "ambiguous"},  // three visible names
        {"Colorm", "ambiguous"},
        {"ColorMa", "Colormap"},
        {"XD", "XData"},
        {"XDi", "XDisplay"},  // hidden names are found when nothing else matches
        {"d", "ambiguous"},
        {"Di", "Dithermap"},
        {"Do", "DockControls"},
        {"", "ambiguous"},
        {"XLimModes", "none"},
        {"YLim", "YLimInclude"},
        {"Q", "none"},
        {"X Lim", "none"},
        {"averylongnameofapropertyindeed", "AVeryLongNameOfAPropertyIndeed"},
        {"AVeryLongNameOfAPropertyIndee", "AVeryLongNameOfAPropertyIndeed"},
        {"AVeryLongNameOfAPropertyIndeeX", "none"},
        {"X\x0clim", "none"},
        {"xl\xc9m", "none"},
    };
    for (const auto& c : cases) EXPECT_EQ(names.find(c.text), c.found) << "for " << c.text;
}

TEST(PropertyNames, ClassRowsWinOverCommonRows) {
    // Visible and Tag exist among the common rows too. Tag is marked as overriding and Visible is
    // not, yet the class row has to win for both.
    NameMap names({named("Visible"), named("Tag", qv::overridesCommon), named("tag2"), named("Tag2")});
    for (const char* name : {"Visible", "Tag", "UserData"}) {
        PropertyRecord* record = nullptr;
        ASSERT_EQ(qv::classMapLookup(names.map(), name, &record), qv::Match::found);
        const std::vector<PropertyRecord>& common = names.map().common;
        // The address tells where the record came from: inside the vector of common rows or
        // outside it. UserData, which the class does not define, is the one expected inside.
        bool isCommon = record >= common.data() && record < common.data() + common.size();
        EXPECT_EQ(isCommon, record->name == std::string("UserData")) << name;
    }
    // Visible and Tag take the places of common rows and add nothing to the 29; tag2 and Tag2 add
    // one each, which makes 31.
    EXPECT_EQ(names.map().records.size(), 29u + 2);  // names that differ in case stay apart
}

TEST(PropertyNames, OfDefaultsAndFactoryValues) {
    TestHost& it = objectHost();
    it.run("b = testbox; p = testplain; m = testitem('Parent', b); set(b, 'DefaultTestitemWidth', 3);");
    // Case and abbreviation are treated in the property part of a default's name as in a plain
    // name.
    EXPECT_EQ(it.value("get(b, 'defaulttestitemwidth')"), "3");
    EXPECT_EQ(it.value("get(b, 'DefaultTestitemWid')"), "3");
    EXPECT_EQ(it.value("get(0, 'FactoryTestitemWidth')"), "1");
    // Equal because the one default that b holds is for testitem; a default for a second class
    // would appear in the right-hand struct alone.
    EXPECT_EQ(it.value("get(b, 'DefaultTestitem')"), it.value("get(b, 'Default')"));
    // A wrong property is reported with the class it was looked up in, so 'DefaultTestitemNothing'
    // gives testitem and 'Nothing'. 'S' fits Style and Selected, among others. When no class can
    // be recognised, the message quotes what follows 'Default'. A testbox accepts no defaults for
    // its own class, and factory values are refused on b because it is not the root.
    const struct {
        const char *script, *id, *text;
    } cases[] = {
        {"get(b, 'Nothing')", "ZEVRA:qv:propswch:FindObjFailed", "Invalid testbox property: 'Nothing'."},
        {"get(b, 'S')", "ZEVRA:qv:propswch:FindObjFailed", "Ambiguous testbox property: 'S'."},
        {"get(b, 'DefaultTestitemNothing')", "ZEVRA:qv:propswch:FindObjFailed",
         "Invalid testitem property: 'Nothing'."},
        {"get(b, 'DefaultTestboxWidth')", "ZEVRA:qv:propswch:FindObjFailed",
         "Invalid default property for testbox property: 'DefaultTestboxWidth'."},
        {"get(b, 'DefaultNobodyWidth')", "ZEVRA:qv:settings:CannotResolveObjectType",
         "Can't resolve object type in default property 'NobodyWidth'"},
        {"get(b, 'FactoryTestitemWidth')", "ZEVRA:qv:settings:CanOnlyQueryOnRoot",
         "Factory properties can only be queried on root object"},
    };
    for (const auto& c : cases) EXPECT_EQ(it.errorOf(c.script), (HostError{c.id, c.text})) << c.script;
    // The item m goes with its parent b; p has no such parent and needs a delete of its own.
    it.run("delete(b); delete(p)");
}

TEST(ClientPropertyMap, NumbersPropertiesAsTheClientLikes) {
    objectHost();
    EXPECT_EQ(newPropertyMap("no class of this name"), nullptr);
    static PropertyMap_tag* const map = newPropertyMap("testbox");  // never freed
    // Names and numbers belong together by position. "Nothing" is unknown and "S" ambiguous, so
    // neither 40 nor 41 may enter the map.
    const char* names[] = {"Width", "Nothing", "Tag", "S", "Style"};
    const int ids[] = {3, 40, 0, 41, -1};
    EXPECT_EQ(addPropertiesToPropertyMap(map, 5, names, ids), -1);  // the last one's negative number
    // The length is the highest accepted number plus one. Width with 3 gives 4, and the refused 40
    // and 41 do not stretch it.
    EXPECT_EQ(propertyMapLength(map), 4);
    EXPECT_EQ(propertyMapClass(map), utGetClassNum("testbox"));
    int width = propertyMapClientToIndex(map, 3);
    EXPECT_EQ(propertyMapIndexToClient(map, width), 3);
    // The number 1 lies within the length but was given to no property; 4 lies just beyond the
    // end.
    for (int id : {-1, 1, 4, 40, 41}) EXPECT_EQ(propertyMapClientToIndex(map, id), -1) << id;
    // The result is the property's index in its class, so the abbreviation "Wid" gives the same
    // one as Width did.
    EXPECT_EQ(addPropertyToPropertyMap(map, "Wid", 7), width);
    EXPECT_EQ(addPropertyToPropertyMap(map, "S", 8), -1);
    // The accepted 7 stretches the map to 8. The 8 offered with the ambiguous "S" was refused, or
    // the length would be 9.
    EXPECT_EQ(propertyMapLength(map), 8);
}
