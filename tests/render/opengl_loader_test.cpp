// Each way through the loader, in a process of its own: the host program finds the platform library in a scratch
// folder, and so looks for the plug-ins there.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "tests/platform/window/virtual_display.h"

namespace {

namespace fs = std::filesystem;

VirtualDisplay server;
// The link names the running test program. Dropping the file name and then its folder leads to the
// build folder.
const fs::path build = fs::read_symlink("/proc/self/exe").parent_path().parent_path();
constexpr char fake[] = "libfake_plugin.so", withoutEntry[] = "libempty_plugin.so", notALibrary[] = "CMakeCache.txt";

// Describes what the host program will find. The answer is handed to the fake plug-in as
// FAKE_ANSWER, and the environment is pasted into the shell command as further assignments, so
// both must be valid shell words.
struct Installation {
    const char *hardware = nullptr, *software = nullptr;  // files of the build folder; null: missing
    std::string answer = "64";
    std::string environment = "";
};

// Returns what the script prints, warnings included. A working plug-in lies in its working folder, and on the search
// path.
std::string run(const Installation& installed, const std::string& script) {
    // The process number keeps tests that run at the same time apart. The folder must be gone
    // before the next run in this process, as create_symlink throws if the name is taken.
    const fs::path scratch = fs::path(testing::TempDir()) / ("loader" + std::to_string(getpid()));
    fs::create_directories(scratch / "lib");
    fs::create_symlink(build / "libzkplatform.so", scratch / "lib/libzkplatform.so");
    fs::create_symlink(build / "data", scratch / "lib/data");
    // Bait: the cases with no plug-in beside the platform library still expect a failure, so the
    // loader must not pick up this one.
    fs::create_symlink(build / fake, scratch / "oglrast.so");
    if (installed.hardware) fs::create_symlink(build / installed.hardware, scratch / "lib/oglrast.so");
    if (installed.software) fs::create_symlink(build / installed.software, scratch / "lib/oglrast_mesa.so");
    std::ofstream(scratch / "script.q") << script;
    // The paths reach the shell as quoted variables, so spaces in them do no harm.
    setenv("SCRATCH", scratch.c_str(), 1);
    setenv("PROGRAM", (build / "zevra").c_str(), 1);
    // On a display the figures are Java frames, which leave blocks behind.
    const std::string command =
        "cd \"$SCRATCH\" && LSAN_OPTIONS=\"$LSAN_OPTIONS:print_suppressions=0\" "
        "ASAN_OPTIONS=${DISPLAY:+detect_leaks=0} LD_LIBRARY_PATH=lib:. FAKE_ANSWER=" +
        installed.answer + " " + installed.environment + " \"$PROGRAM\" script.q 2>&1";
    std::string printed;
    FILE* output = popen(command.c_str(), "r");
    // An int, because EOF has to differ from each of the 256 byte values.
    for (int c; (c = fgetc(output)) != EOF;) printed += static_cast<char>(c);
    EXPECT_EQ(pclose(output), 0) << printed;
    fs::remove_all(scratch);
    return printed;
}

// Status 1 loads silently apart from warnings; 2 also prints the steps.
const std::string load = "feature('OpenGLLoadStatus', 1);\n", loadVerbosely = "feature('OpenGLLoadStatus', 2);\n";
// The number of renderer names shows whether OpenGL is on offer: four if so, three if the mode is
// 0.
const std::string report =
    "names = set(figure('Visible', 'off'), 'Renderer');\n"
    "show(sprintf('loaded %d, software %d, mode %d, %d names', feature('OpenGLLoadStatus'), "
    "feature('UseMesaSoftwareOpenGL'), feature('OpenGLMode'), max(size(names))))\n";
const std::string noLibrary = "warning: qv:OpenGL: Could not access OpenGL library\n",
                  incorrect = "warning: qv:OpenGL: OpenGL appears to be installed incorrectly.\n",
                  notAvailable =
                      "warning: ZEVRA:qv:ndm_figure:OpenGLNotAvailable: OpenGL not available. Using ZBuffer\n";

bool contains(const std::string& text, const std::string& part) { return text.find(part) != std::string::npos; }

// Loaded and usable are two things: with a bad answer from the probe the status is 1, but the mode
// drops to 0 and OpenGL leaves the list of renderers. If the hardware build cannot be loaded, the
// software flag is set and stays set even when that build fails as well. With DISPLAY empty
// nothing is tried, and there is no warning.
TEST(OpenGLLoader, PublishesWhatTheProbeFound) {
    ASSERT_TRUE(server.running()) << "Xvfb is needed for these tests";
    const std::string unusable = "loaded 1, software 0, mode 0, 3 names\n";
    const struct {
        Installation installed;
        std::string printed;
    } cases[] = {
        {{fake}, "loaded 1, software 0, mode 2, 4 names\n"},
        {{fake, fake, "64", "DISPLAY="}, "loaded 0, software 0, mode 0, 3 names\n"},
        {{}, noLibrary + "loaded 0, software 1, mode 0, 3 names\n"},
        {{notALibrary, withoutEntry}, noLibrary + "loaded 0, software 1, mode 0, 3 names\n"},
        {{withoutEntry, fake, "0"}, "loaded 1, software 1, mode 2, 4 names\n"},  // the second try is not checked
        {{fake, fake, "no_switch"}, noLibrary + unusable},
        {{fake, fake, "error"}, "warning: qv:OpenGL: Error occurred while loading OpenGL\n" + unusable},
        {{fake, fake, "nothing"}, incorrect + unusable},
        {{fake, fake, "no_field"}, incorrect + unusable},
        {{fake, fake, "empty"}, incorrect + unusable},
        {{fake, fake, "text"}, incorrect + unusable},
        {{fake, fake, "1"}, incorrect + unusable},
    };
    // The difference of the pointers is the index of the case.
    for (const auto& c : cases) EXPECT_EQ(run(c.installed, load + report), c.printed) << "case " << &c - cases;
}

// An unusable library still counts as loaded, so two requests give one warning. If no file could
// be loaded, each request tries again and warns again. After the switch back to the hardware build
// the third one succeeds, and the mode of 1 set before the failures is kept.
TEST(OpenGLLoader, ProbesAgainOnlyIfNothingWasLoaded) {
    EXPECT_EQ(run({fake, fake, "1"}, load + load), incorrect);
    const std::string failThenLoad = "feature('OpenGLMode', 1); feature('UseMesaSoftwareOpenGL', 1);\n" + load + load +
                                     "feature('UseMesaSoftwareOpenGL', 0);\n" + load;
    EXPECT_EQ(run({"oglrast.so"}, failThenLoad + report + "show(get(figure('Renderer', 'OpenGL'), 'Renderer'))"),
              noLibrary + noLibrary + "loaded 1, software 0, mode 1, 4 names\nOpenGL\n");
}

// Neither plotting nor 0, an empty value or a text loads anything, yet OpenGL is offered as long
// as nothing has been probed. NaN does count as a request to load. After that, 0 gives a warning
// and the status remains 1.
TEST(OpenGLLoader, LoadsOnlyWhenAskedAndNeverUnloads) {
    EXPECT_EQ(run({fake},
                  "plot(1:3); drawnow; feature('OpenGLLoadStatus', 0); feature('OpenGLLoadStatus', []);\n"
                  "feature('OpenGLLoadStatus', 'on');\n" +
                      report),
              "loaded 0, software 0, mode 2, 4 names\n");
    EXPECT_EQ(run({fake}, "feature('OpenGLLoadStatus', NaN); show(feature('OpenGLLoadStatus', 0))"),
              "warning: ZEVRA:qv:OpenGL: You cannot unload the OpenGL Libraries\nans = 1\n");
}

// A transparent surface alone falls back silently; the warning appears once OpenGL is asked for by
// name. In both cases the Renderer property ends up as what is really used.
TEST(OpenGLLoader, FallsBackToTheZBufferWithoutAContext) {
    EXPECT_EQ(run({nullptr, fake, "0"},
                  "f = figure; surface('FaceAlpha', 0.5); drawnow; show(get(f, 'Renderer'))\n"
                  "set(f, 'Renderer', 'OpenGL'); drawnow; show(get(f, 'Renderer'))"),
              "zbuffer\n" + notAvailable + "zbuffer\n");
}

TEST(OpenGLLoader, ReportsEachStepOnRequest) {
    const std::string printed = run({nullptr, withoutEntry}, loadVerbosely);
    // Only parts are compared here, as the text between them comes from the system's dynamic
    // linker and names paths. The second run below is compared as a whole.
    for (const char* part :
         {"Attempting to load oglrast.so...\n", "Unable to load the OpenGL renderer due to the following error\n",
          "\nTried loading oglrast shared object from: oglrast.so\n",
          "Attempting to load oglrast.so...failed\n"
          "Switching to Software OpenGL Rendering.\n",
          "Registration symbol for oglrast not found. \n"})
        EXPECT_TRUE(contains(printed, part)) << part << " in " << printed;
    EXPECT_EQ(
        run({fake, fake, "1"}, loadVerbosely),
        "Attempting to load oglrast.so...\nAttempting to load oglrast.so...done\nCannot set feature OpenGLVerbose.\n"
        "warning: ZEVRA:qv:opengl: OpenGL Context created, but MaxTextureSize is 1.\nDisabling OpenGL.\n" +
            incorrect);
}

TEST(OpenGLLoader, TakesTheSoftwareBuildWithoutGLX) {
    // A copy, since the pointer from getenv may no longer hold once the environment changes.
    const std::string withGLX = getenv("DISPLAY");
    const VirtualDisplay plain("GLX");
    const std::string printed = run({fake, fake}, loadVerbosely);
    // Put back before the check, so that later tests run on the server with GLX again.
    setenv("DISPLAY", withGLX.c_str(), 1);
    EXPECT_TRUE(
        printed.starts_with("Extension GLX does not exist.\nSwitching to Software OpenGL Rendering.\n"
                            "Attempting to load oglrast_mesa.so...\n"))
        << printed;
}

}  // namespace
