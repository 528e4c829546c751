/*
 * Runs scripts in the real program for the tests and turns what comes of them into values that can
 * be compared. The first call of host() starts the program, and the environment at the bottom of
 * the anonymous namespace ends it after the last test. Scripts pass through runQuietly(), which
 * catches their output and errors, and expressions are read back through a script variable.
 * Warnings and events gather in two lists until a test takes them.
 */
#include "tests/support/test_host.h"

#include <algorithm>
#include <cmath>
#include <ostream>

#include "host/host.h"
#include "host/windows_of_figures.h"
#include "include/graphics_objects.h"
#include "platform/objects/dictionary.h"

namespace {

// The list is left allocated on purpose: a warning that comes while the process is ending still
// finds it.
std::vector<HostError>& warnings() {
    static auto& all = *new std::vector<HostError>;
    return all;
}

std::vector<std::string>& events() {
    static auto& all = *new std::vector<std::string>;
    return all;
}

class EventNotes : public QBListener {
    bool eventFired(QBEvent* event) override {
        // Sets of properties are noted as "set Name", other events by their own name.
        const auto* set = dynamic_cast<const QBPropertySetEvent*>(event);
        events().push_back(set ? std::string("set ") + set->getPropInfo()->getName() : event->getInfo()->getName());
        return true;
    }
};

// The machine's display is never used. Tests that need one start their own, some of them before main.
[[gnu::constructor(101)]] void hideDisplay() { unsetenv("DISPLAY"); }

bool started = false;

// Ends the host while everything still works, so that leaks show.
class EndOfTests : public testing::Environment {
    // A run whose tests did not call host() has nothing to end, so requestExit() is then skipped.
    void TearDown() override { EXPECT_TRUE(!started || program::requestExit()); }
};
// Registered before main. The test framework owns the environment and deletes it.
const testing::Environment* const endOfTests = testing::AddGlobalTestEnvironment(new EndOfTests);

}  // namespace

TestHost& host() {
    static TestHost& only = *new TestHost;
    if (!started) {
        // Set before the start, so that a start which throws is not tried again by the next test.
        started = true;
        program::start();
        // Hooked in after the start, so warnings given during the start are not in the list.
        dqSetWarningHook([](const char* identifier, const char* text) { warnings().push_back({identifier, text}); });
    }
    return only;
}

std::ostream& operator<<(std::ostream& out, const HostError& error) {
    // An error with both fields empty stands for success, which is what run() compares with.
    return out << (error == HostError{} ? "no error" : error.identifier + ": " + error.text);
}

HostError TestHost::runQuietly(const std::string& script, std::string* printed) {
    std::string unused;
    utSetConsoleSink(printed ? printed : &unused);
    HostError result;
    try {
        // The inner block hands whatever was thrown to dqThrowHostError(), and the outer one sorts
        // what comes out of that into a HostError.
        try {
            dqCallFrame frame;
            inRunText(script.c_str(), "test");
        } catch (...) {
            dqThrowHostError();
        }
    } catch (const Tavrin::QException& error) {
        result = {error.identifier(), error.what()};
    } catch (const std::exception& error) {
        result = {"", error.what()};
    }
    // The sink points to a string of the caller or of this function, so it must be taken back
    // before that string is gone.
    utSetConsoleSink(nullptr);
    return result;
}

void TestHost::run(const std::string& script) { EXPECT_EQ(runQuietly(script, nullptr), HostError{}) << script; }
HostError TestHost::errorOf(const std::string& script) { return runQuietly(script, nullptr); }

std::string TestHost::printed(const std::string& script) {
    std::string text;
    EXPECT_EQ(runQuietly(script, &text), HostError{}) << script;
    return text;
}

dqArray_tag* TestHost::array(const std::string& expression) {
    // Emptied first, so that an expression that fails does not return the value of the call
    // before.
    inSetVariable("valueOfTest", nullptr);
    run("valueOfTest = " + expression + ";");
    return inGetVariable("valueOfTest");
}

std::string TestHost::value(const std::string& expression) {
    dqCallFrame frame;
    std::string text;
    // Without a result the text stays empty. The failure itself has already been reported by
    // run().
    if (const dqArray_tag* result = array(expression)) ioPrintCellArray(result, &text);
    return text;
}

double TestHost::number(const std::string& expression) {
    dqCallFrame frame;
    return dqFirstValue(array(expression));
}

dqArray_tag* TestHost::call(const char* name, std::initializer_list<dqArray_tag*> arguments, int outputs) {
    return program::call(name, arguments, outputs);
}

void TestHost::watch(const std::string& object) {
    // One listener serves all watched objects, so their events stand in one list in the order they
    // fired, without saying whose they are.
    static EventNotes& notes = *new EventNotes;
    auto* record = static_cast<GObject_tag*>(handle2pointer(number(object)));
    QBInterface* interface = record ? ggo_qbi(record) : nullptr;
    if (!interface) throw std::runtime_error("no such object: " + object);
    // Listens to the events of the object's class, then to those of its life and family, then to
    // the setting of every property of the class.
    for (QBEventInfo* event : interface->getDatabaseClass()->getEvents())
        interface->addListener(interface, event, &notes);
    for (QBEventInfo* event : {QBInterface::objectBeingDestroyedEvent(), QBInterface::objectChildAddedEvent(),
                               QBInterface::objectChildRemovedEvent(), QBInterface::objectParentChangedEvent()})
        interface->addListener(interface, event, &notes);
    for (QBPropInfo* property : interface->getDatabaseClass()->getProperties())
        interface->addListener(property, QBPropInfo::propertyPostSetEvent(), &notes);
}
// Taking also empties the list, so the next call returns only what has happened since.
std::vector<std::string> TestHost::takeEvents() { return std::exchange(events(), {}); }

HostPicture TestHost::pixels(const std::string& figure) {
    dqCallFrame frame;
    program::Picture picture = program::pictureOfFigure(array(figure));
    return {picture.width, picture.height, std::move(picture.pixels)};
}

std::vector<HostError> TestHost::takeWarnings() { return std::exchange(warnings(), {}); }

uint32_t HostPicture::at(int x, int y) const {
    // Checked by hand because a wrong x would still hit a pixel: in a picture 4 wide, x = 4 in row
    // 0 is the first pixel of row 1.
    if (x < 0 || y < 0 || x >= width || y >= height) throw std::out_of_range("outside the picture");
    return pixels[size_t(y) * width + x];
}

int HostPicture::count(uint32_t color) const { return int(std::count(pixels.begin(), pixels.end(), color)); }

// A part that reaches over the edge throws, as each pixel is fetched through at().
HostPicture HostPicture::part(int x, int y, int partWidth, int partHeight) const {
    HostPicture result{partWidth, partHeight, {}};
    for (int row = 0; row < partHeight; ++row)
        for (int column = 0; column < partWidth; ++column) result.pixels.push_back(at(x + column, y + row));
    return result;
}

std::string HostPicture::drawnWith(std::initializer_list<std::pair<uint32_t, char>> characters) const {
    std::string text;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            // The first pair with the colour wins, and a colour that is not listed becomes a
            // question mark. Each row ends with a line break, the last one too.
            auto found = std::find_if(characters.begin(), characters.end(),
                                      [&](const auto& pair) { return pair.first == at(x, y); });
            text += found == characters.end() ? '?' : found->second;
        }
        text += '\n';
    }
    return text;
}
