// Starts the library: messages, event loop, switches, and the root with every class.
#include "object_model/startup/library_startup.h"

#include "bridges/class_objects/wrapper.h"
#include "include/internal/java_beans.h"
#include "include/internal/print_services.h"
#include "include/internal/root_services.h"

namespace {

// Stays 1 unless chooseVersion accepts another version.
int graphicsVersion = 1;

constexpr short facility = 48;
// The keys, identifiers and texts are parallel arrays: key 4 belongs to QV_FigFileOptArgMustBeAll
// and "The optional argument must be 'all'". The catalogue takes its count from the keys alone, so
// a new message needs an entry at the same place in all three.
constexpr utMessageKey messageKeys[] = {{1, facility}, {2, facility}, {3, facility}, {4, facility}, {5, facility},
                                        {6, facility}, {7, facility}, {8, facility}, {9, facility}};
constexpr const char* messageIdentifiers[] = {"QV_OutOfMemory",
                                              "QV_InvalidObjectHandle",
                                              "QV_InvalidParentHandle",
                                              "QV_FigFileOptArgMustBeAll",
                                              "QV_FigFileOptArgMustBeConvertOrAll",
                                              "QV_FigFileUnrelatedObjectHandles",
                                              "QV_FigFileInvalidStruct",
                                              "QV_FigFileParentStructSizeMismatch",
                                              "QV_FigFileArgMustBeArrayOfParents"};
constexpr const char* messageTexts[] = {"Out of memory. Type HELP MEMORY for your options",
                                        "Invalid graphics object handle",
                                        "Invalid parent handle",
                                        "The optional argument must be 'all'",
                                        "The optional arguments must be 'convert' and/or 'all'",
                                        "Handles must belong to unrelated objects",
                                        "Invalid structure format for graphical object",
                                        "Size of parent array must agree with size of structure array",
                                        "Second argument must be an array of parent handles"};
constexpr utMessageCatalogue messages = {std::size(messageKeys), facility,    messageKeys, messageIdentifiers,
                                         messageTexts,           "Plexiview", {}};

// An invalid version only causes a warning. The version and the conversion setting stay as they
// were, and the start goes on.
void chooseVersion(int version) {
    if (version != 1 && version != 2) {
        dqWarningMsgIdAndTxt("ZEVRA:invalidQVVersion",
                             "An invalid Plexiview version (%d) was specified. The valid versions are 1 and 2",
                             version);
        return;
    }
    // The UseQV2 switch changes this same setting, so whichever acts last decides, while
    // graphicsVersion changes only here.
    setQflvzoDoubleConversion(version == 2);
    graphicsVersion = version;
}

}  // namespace

int qvGetVersion() { return graphicsVersion; }
// A constant, independent of the version chosen at the start.
int qvGetDefaultVersion() { return 1; }

void qvInitialize(int version) {
    // Comes before all registrations, so if it raises an error, none of the steps below has been
    // done.
    refuseSecondRoot();
    utAddMessageCatalogue(&messages);
    // Gives the callback service the two functions with which it creates and posts events in the
    // window system's event loop.
    mtInitializeCallbackServiceFromEventLoop(ws_CreateUserEvent, ws_PostUserEvent);
    qv::registerFeatureSwitches();
    chooseVersion(version);
    // Needs the steps above: the switches are registered and the version is settled before any
    // object exists.
    GObject_tag* root = createRootObject();
    qv::registerShutdownParticipant();
    registerJavaObjectConverter();
    registerFigurePrintProxies();
    // Comes last because it works on the finished root.
    qbiActivate(root->qbi);
}
