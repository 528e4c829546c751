// Series: lines that record where their data came from. They are a dictionary subclass of the line class, made at run
// time in the package that the plot command looks in.
#include <numeric>
#include <vector>

#include "host/host.h"
#include "include/dictionary_objects.h"
#include "include/property_access.h"
#include "include/value_types.h"
#include "platform/objects/dictionary.h"
#include "platform/objects/dictionary/handle_values.h"

namespace program {
namespace {

constexpr const char* packageName = "graph2d";

enum DataMode { manual, automatic };

QBDataType* modeType() {
    static EnumStringType* type = [] {
        auto* made = new EnumStringType("SeriesDataMode");
        made->addValue("manual");  // in the order of DataMode
        made->addValue("auto");
        return made;
    }();
    return type;
}

// Returns 0 for a deleted series.
int intProperty(QBInterface* series, const char* name) {
    if (!series->getObject()) return 0;
    QBPropInfo* property = series->getProperty(name);
    void* value = qbiGet(series, property, /*internal=*/1, nullptr);
    const int result = value ? *static_cast<int*>(value) : 0;
    qbiRelease(series, property, value, /*internal=*/1);
    return result;
}

bool hasAutomaticX(QBInterface* series) {
    return intProperty(series, "XDataMode") == automatic && intProperty(series, "ObeyXDataMode");
}

int lengthOf(double series, const char* name) {
    auto* values = static_cast<NReals*>(hGetPointer(series, name));
    const int length = values ? values->count : 0;
    hReleasePointer(series, name, values);
    return length;
}

void countXData(double series) {
    std::vector<double> numbers(lengthOf(series, "YData"));
    std::iota(numbers.begin(), numbers.end(), 1);
    NReals values = {static_cast<int>(numbers.size()), numbers.data()};
    hSetPointer(series, "XData", &values);
}

bool countsFromOne(const NReals* values) {
    for (int i = 0; values && i < values->count; ++i)
        if (values->data[i] != i + 1) return false;
    return true;
}

// While XDataMode is auto, XData is 1, 2, 3 and so on, as long as YData. Any other XData makes the mode manual.
class XDataModeListener final : public QBListener {
public:
    bool eventFired(QBEvent* fired) override {
        const auto& event = static_cast<QBPropertySetEvent&>(*fired);
        QBInterface* series = event.getSource();
        if (!hasAutomaticX(series)) return true;
        const double handle = qvConvertQBInterfaceToHandle(series);
        const std::string_view name = event.getPropInfo()->getName();
        if (name == "XData") {
            int mode = manual;
            if (!countsFromOne(static_cast<const NReals*>(event.getNewValue())))
                qbiSet(series, series->getProperty("XDataMode"), &mode, /*internal=*/1, nullptr);
        } else if (name == "XDataMode" || lengthOf(handle, "XData") != lengthOf(handle, "YData")) {
            countXData(handle);
        }
        return true;
    }
};

// copyobj copies only the properties of a line. Then it calls this method with the copy and the handle of the source.
class PostCopyMethod final : public QBMethodInfo {
public:
    explicit PostCopyMethod(std::vector<QBPropInfo*> properties) : properties_(std::move(properties)) {
        setName("postcopyobj");
        auto* signature = new QBMethodSignature;
        signature->addArgument(QBInterfaceType::getType());
        signature->addArgument("dqArray");
        addSignature(signature);
    }

    void invoke(QBMethodSignature*, int&, dqArray_tag**, int, void** arguments) override {
        const double handle = firstNumber(static_cast<dqArray_tag*>(arguments[1]));
        if (number("ishandle", {dqMakeDouble(handle)}) == 0) return;  // the copy's CreateFcn has deleted the source
        const QBInterfaceRef copy(static_cast<QBInterface*>(arguments[0])), source(interfaceOfNumber(handle));
        for (QBPropInfo* property : properties_)
            if (copy.isAlive() && source.isAlive())
                setFromArray(copy.get(), property, getProperty(handle, property->getName()),
                             QBDatabaseClient::getInternalClient());
    }

private:
    std::vector<QBPropInfo*> properties_;
};

void makeSeriesClass() {
    QBApplication* package = qbFindPackageOnPath(packageName);
    QBClass* line = QBApplication::getClassFromFullName("qv.line");
    if (!package || !line) dqErrorMsgIdAndTxt("ZEVRA:lineseries:NoLine", "There are no lines to make series of.");
    if (package->getClass("lineseries")) return;

    QBDataType* text = QBTypeRepository::getType("ZEVRA array");
    QBDataType* number = QBTypeRepository::getType("double");
    QBDataType* flag = QBTypeRepository::getType("int");
    const int on = 1;
    const struct {
        const char* name;
        QBDataType* type;
        bool visible;
        const int* initial = nullptr;
    } properties[] = {
        {"XDataSource", text, true},       {"YDataSource", text, true},           {"ZDataSource", text, true},
        {"XDataMode", modeType(), true},   {"XDataJitter", number, true},         {"ObeyXDataMode", flag, false, &on},
        {"CodeGenColorMode", flag, false}, {"CodeGenLineStyleMode", flag, false}, {"CodeGenMarkerMode", flag, false},
    };
    auto* series = new QBDerivedClass("lineseries", line);
    std::vector<QBPropInfo*> own;
    for (const auto& each : properties) {
        auto* property = new QBPropInfoTemplate(each.name, each.type, each.initial);
        property->setVisible(each.visible);
        series->addProperty(own.emplace_back(property));
    }
    series->addMethod(new PostCopyMethod(std::move(own)));
    static auto& listener = *new XDataModeListener;
    for (const char* name : {"XData", "YData", "XDataMode"})
        series->addListener(series->getProperty(name), QBPropInfo::propertyPostSetEvent(), &listener);
    package->addClass(series);
}

// lineseries('init') makes the class. lineseries('event', handles) would notify a figure's plot manager, but
// this host has none.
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
