// Series: lines that know where their data came from. They are a dictionary class made at run time over the
// line class, in the package that the plot command looks in.
#include "host/host.h"
#include "platform/objects/dictionary.h"

namespace program {
namespace {

constexpr const char* packageName = "graph2d";

QBDataType* modeType() {
    static EnumStringType* type = [] {
        auto* made = new EnumStringType("SeriesDataMode");
        made->addValue("manual");  // 0, which a new series has
        made->addValue("auto");
        return made;
    }();
    return type;
}

void makeSeriesClass() {
    QBApplication* package = qbFindPackageOnPath(packageName);
    QBClass* line = QBApplication::getClassFromFullName("qv.line");
    if (!package || !line) dqErrorMsgIdAndTxt("ZEVRA:lineseries:NoLine", "There are no lines to make series of.");
    if (package->getClass("lineseries")) return;

    QBDataType* text = QBTypeRepository::getType("ZEVRA array");
    QBDataType* number = QBTypeRepository::getType("double");
    QBDataType* flag = QBTypeRepository::getType("int");
    const struct {
        const char* name;
        QBDataType* type;
        bool visible;
    } properties[] = {
        {"XDataSource", text, true},       {"YDataSource", text, true},           {"ZDataSource", text, true},
        {"XDataMode", modeType(), true},   {"XDataJitter", number, true},         {"ObeyXDataMode", flag, false},
        {"CodeGenColorMode", flag, false}, {"CodeGenLineStyleMode", flag, false}, {"CodeGenMarkerMode", flag, false},
    };
    auto* series = new QBDerivedClass("lineseries", line);
    for (const auto& each : properties) {
        auto* property = new QBPropInfoTemplate(each.name, each.type);
        property->setVisible(each.visible);
        series->addProperty(property);
    }
    package->addClass(series);
}

// lineseries('init') makes the class. lineseries('event', handles) tells a figure's plot manager, of which
// there is none.
void lineseries(int, dqArray_tag**, int nrhs, dqArray_tag** prhs) {
    if (nrhs < 1) dqErrMsg(StandardError::notEnoughInputs);
    if (text(prhs[0]) == "init") makeSeriesClass();
}

constexpr Command commands[] = {{"lineseries", lineseries}};

}  // namespace

void registerSeriesCommands() {
    QBApplicationManager::addApplication(new QBApplication(packageName));
    makeSeriesClass();  // a saved figure may name it before anything was plotted
    registerCommands(commands);
}

}  // namespace program
