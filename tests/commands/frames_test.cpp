// getframe, im2frame, frame2im, and movies of frame structs. Old movies need a display: matrix_movie_test.cpp.
#include <bit>
#include <chrono>

#include "platform/window/window.h"
#include "tests/commands/command_test.h"

namespace {

using Frames = CommandTest;

// Has im2frame make frames in the older format, a column of doubles, from the indices in x. The
// feature outlasts the fixture, so the destructor must switch it back for the tests that follow.
struct MatrixFrames : CommandTest {
    MatrixFrames() { it.run("feature('NewMovieFormat', 0); x = [1 2 3; 4 1 2];"); }
    ~MatrixFrames() override { it.run("feature('NewMovieFormat', 1);"); }
};

// Three frames of 3 by 2 pixels, whose red is 1, 2 and 3 of 255.
struct Movie : CommandTest {
    // The halves show that colours are cut and not rounded: 1.5 / 255 gives a red of 1, and 2.5 /
    // 255 gives 2. The second frame points to the second row of its colormap, and the third has no
    // colormap but colours in its pixels.
    Movie() {
        it.run(
            "drawnow; m = im2frame(ones(2, 3), [1.5 0 0] / 255); m(2) = im2frame(2 * ones(2, 3), [0 0 0; 2.5 0 0] / "
            "255);"
            "rgb = uint8(zeros(2, 3, 3)); rgb(:, :, 1) = 3; m(3) = im2frame(rgb);");
    }
    // Runs a script each time that the movie handles events.
    HostError play(const std::string& command, const std::string& atEachPump) {
        // Static because the event's callback captures nothing and could not reach a local
        // variable.
        static std::string script;
        // Made at the first call and used again by the later ones. The callback can name the event
        // that it belongs to because the variable is static and is set before anything is posted.
        static const int event = ws_CreateUserEvent([](intptr_t) {
            if (script.empty()) return;
            // Posted before the script runs, so that the next round of events finds one waiting
            // whatever the script does.
            ws_PostUserEvent(event, 0);
            inEvalCmd(script.c_str(), 0);
        });
        script = atEachPump;
        ws_PostUserEvent(event, 0);
        const HostError error = it.errorOf(command);
        // Ends the chain: the drawnow below handles the event that is still queued, and its
        // callback now returns without posting another. Left in the queue with a script, it would
        // go on into later tests.
        script.clear();
        it.run("drawnow");
        return error;
    }
};

}  // namespace

TEST_F(Frames, CaptureAFigureAnAxesOrAPart) {
    it.run(
        "set(f, 'Visible', 'off'); a = axes('Units', 'pixels', 'Position', [11 11 20 10], 'Color', 'r', 'XTick', [], "
        "'YTick', []);"
        "whole = getframe(f); box = getframe; part = capturescreen(f, [-1 15 20 1]); cut = getframe(f, [-1e6 1 1e6 + 3 "
        "1]);");
    // The axes of 20 by 10 pixels is captured as 21 by 11. The part begins at x = -1, so its
    // columns 1 and 5 lie at -1 and 3, left of the axes, and are blue, while column 20 lies at 18
    // in the red axes. The cut asks for over a million columns and gets 101, so a rectangle is
    // clipped before its pixels are fetched.
    expectValues({
        {"{size(whole.cdata) class(whole.cdata) size(whole.colormap) get(f, 'Visible')}",
         "{[40 60 3] 'uint8' [0 0] 'on'}"},
        {"size(box.cdata)", "[11 21 3]"},
        {"double(reshape(part.cdata(1, [1 5 20], :), 3, 3))", "[0 0 255; 0 0 255; 255 0 0]"},
        {"size(cut.cdata)", "[1 101 3]"},
        {"feature('CaptureScreenCount')", "1"},
    });
    // The last two scripts post a key whose callback deletes the object while getframe handles
    // events, so the handle must be checked again after that. The script that deletes the figure
    // has to be last, since the others use f.
    expectErrors(
        "ZEVRA:capturescreen:",
        {
            {"getframe(0)", "BadObject"},
            {"getframe(f, [1 1 0.5 10])", "WidthAndHeightMustBeAtLeast1"},
            {"getframe(f, [1 1 NaN 10])", "WidthAndHeightMustBeAtLeast1"},
            {"getframe(f, [1e300 1 5 5])", "RectangleMustBeAtLeastPartiallyOnScreen"},
            {"set(f, 'KeyPressFcn', 'delete(a)'); post(f, 'key', 'a'); getframe(a)", "BadObject"},
            {"set(f, 'KeyPressFcn', 'delete(f)'); post(f, 'key', 'a'); getframe(f)", "FigureDestroyedDuringGetFrame"},
        });
}

TEST_F(Frames, ComeFromImagesAndGoBack) {
    // Doubles count from 1 and are cut, and the stored bytes count from 0: 2.9 becomes index 2 and
    // then byte 1. Colours are scaled by 255 and cut, so 0.999 gives 254.745 and then 254.
    it.run(
        "[indices, map] = frame2im(im2frame([1 2.9], [0 0 0; 1 1 1])); [rgb, none] = frame2im(im2frame(reshape([0 "
        "0.999 1], 1, 1, 3)));");
    expectValues({{"{double(indices) map double(rgb(:)) size(none)}", "{[0 1] [0 0 0; 1 1 1] [0; 254; 255] [0 0]}"}});
    // An index is first held against the range of 1 to 256 and later against its own colormap. So
    // 257 fails the first check even with 256 rows, while 2 passes it and fails the second with
    // one row. A struct must have cdata before colormap.
    expectErrors("ZEVRA:", {
                               {"im2frame(0.5, [0 0 0])", "im2frame:CDataValuesMustBeLegalColormapIndices"},
                               {"im2frame(257, zeros(256, 3))", "im2frame:CDataValuesMustBeLegalColormapIndices"},
                               {"im2frame(2 * ones(1, 1, 3))", "im2frame:CDataValuesMustBeBetween0And1"},
                               {"im2frame('a')", "im2frame:ExpectedMatrixTypeDoubleOrUint8"},
                               {"im2frame(uint8(0))", "movie:ColormapMustBeNonEmpty"},
                               {"im2frame(ones(1, 1, 2))", "movie:BadFrameDimensions"},
                               {"im2frame(ones(1, 1, 3, 2))", "movie:CDataMustHave2Or3Dimensions"},
                               {"im2frame(1, single([0 0 0]))", "movie:ColormapMustBeDoubleArray"},
                               {"im2frame(1, zeros(257, 3))", "movie:ColormapCannotHaveMoreThan256Colors"},
                               {"im2frame(1, [0 0])", "movie:ColormapMustHave3Columns"},
                               {"im2frame(1, [0 0 NaN])", "movie:ColormapValuesMustBeFinite"},
                               {"im2frame(1, [0 0 2])", "movie:ColormapValuesOutOfRange"},
                               {"im2frame(2, [0 0 0])", "movie:BadColormapIndices"},
                               {"frame2im(struct('cdata', 1))", "movie:WrongNumberOfFields"},
                               {"frame2im(struct('colormap', 1, 'cdata', 1))", "movie:WrongFieldNamesOrOrder"},
                               {"frame2im(struct('cdata', 1, 'colormap', 1))", "movie:CDataTypeMustBeUint8Array"},
                               {"m = im2frame(1, [0 0 0]); m(2) = m; frame2im(m)", "frame2im:ExpectedSingleFrame"},
                           });
}

TEST_F(MatrixFrames, HoldIndicesOrColors) {
    // Here frame2im gets a second colormap of two rows. The frame's own four colours are put
    // behind them, so each index grows by 2, and 1 becomes 3.
    it.run(
        "plain = im2frame(x); [shifted, map] = frame2im(im2frame(x, [0.25 0 0.125; 0 0 0; 0 0 0; 1 0 0.5]), "
        "uint8(ones(2, 3)));");
    // The column begins with the width 3, the height 2 and 0 for no colours of its own. Without
    // such colours the indices are spread over the colormap that is given: four rows leave them as
    // they are, and with eight rows index i becomes 2i - 1, so 4 becomes 7.
    expectValues({
        {"[size(plain) transpose(plain(1:3))]", "[389 1 3 2 0]"},
        {"{frame2im(plain, zeros(4, 3)) frame2im(plain, zeros(8, 3))}", "{[1 2 3; 4 1 2] [1 3 5; 7 1 3]}"},
        {"{shifted map([2 3 6], :)}", "{[3 4 5; 6 3 4] [1 1 1; 0.25 0 0.125; 1 0 0.5]}"},
    });
    // The stored order is fixed: the first pixel takes the highest byte of its word.
    EXPECT_EQ(std::bit_cast<uint64_t>(dqReals(it.array("plain"))[388]), 0x0001020300010000u);
    // The fourth element packs two counts of 32 bits into the bits of a double, here 4 in the
    // upper half and 0 in the lower.
    EXPECT_EQ(std::bit_cast<uint64_t>(dqReals(it.array("plain"))[3]), uint64_t{4} << 32);
}

TEST_F(MatrixFrames, AreChecked) {
    // The sizes -2 and -3 have the product 6, which fits the length of the column, so the signs
    // have to be checked on their own.
    expectErrors("ZEVRA:", {
                               {"im2frame(uint8(1))", "im2frame:ImageMatrixMustBeDoublePrecision2D"},
                               {"im2frame(NaN)", "im2frame:ImageMatrixElementOutsideColormapRange"},
                               {"frame2im(zeros(387, 1))", "frame2im:qvFrame2imOld:BadMatrix1"},
                               {"frame2im(ones(389, 1))", "frame2im:qvFrame2imOld:BadMatrix2"},
                               {"frame2im([-2; -3; zeros(387, 1)])", "frame2im:qvFrame2imOld:BadMatrix3"},
                               {"frame2im([im2frame(x) im2frame(x)])", "frame2im:ExpectedSingleFrame"},
                               {"frame2im(im2frame(x), [0 0])", "frame2im:ColormapMustHave3Columns"},
                               {"frame2im(im2frame(x), [0 0 NaN])", "frame2im:ColormapElementOutOfRange"},
                               {"frame2im(im2frame(x), [0 0 1.5])", "frame2im:ColormapElementOutOfRange"},
                               {"frame2im(im2frame(x), [0 -1 0])", "frame2im:ColormapElementOutOfRange"},
                           });
    dqArray_tag* column = it.call("im2frame", {it.array("x")});
    dqEditReals(column)[3] = std::bit_cast<double>(uint64_t{0x8000000080000001});  // the counts add up to 1 in 32 bits
    it.call("frame2im", {column}, 0);
    // A damaged frame ends in a warning that gives its number and not in an error.
    EXPECT_EQ(it.takeWarnings(),
              (std::vector<HostError>{{"ZEVRA:frame2im:SkippingCorruptedFrame", "Skipping corrupted movie frame #1"}}));
}

TEST_F(Movie, ShowsFramesInTheirOrder) {
    // The first number is the repeat count, cut to a whole number, and the rest is the playlist:
    // [2.9 3 1 3] plays frames 3, 1 and 3 twice. A negative count plays forwards and then
    // backwards.
    const struct {
        const char *order, *seen;
    } cases[] = {{"[]", "[1 2 3]"}, {"[2.9 3 1 3]", "[3 1 3 3 1 3]"}, {"-1", "[1 2 3 3 2 1]"}};
    // Row 39 is the last of the figure's 40, so this is the lower left pixel, where the movie is
    // drawn. The shift by 16 leaves its red, which is the number of the frame.
    inRegisterFunction("redatcorner", [](int, dqArray_tag** plhs, int, dqArray_tag**) {
        plhs[0] = dqMakeDouble(wm_ReadPixel(openWindows().back(), 0, 39) >> 16);
    });
    for (const auto& [order, seen] : cases) {
        it.run("seen = [];");
        // The script also starts the same movie from within the movie, and the order must hold all
        // the same. The first value is sampled before a frame is up, hence seen(2:end).
        EXPECT_EQ(play(std::string("movie(f, m, ") + order + ", 1000)", "seen = [seen redatcorner]; movie(f, m)"),
                  HostError{});
        EXPECT_EQ(it.value("seen(2:end)"), seen) << order;
    }
}

TEST_F(Movie, LeavesItsLastFrameWhereItWasPut) {
    it.run("before = get(f, 'Colormap'); movie(f, m, [1 2], 1000, [1 1 0 0])");
    // The part covers the lowest four rows. The offset of [1 1] leaves one column free on the left
    // and one row below, and 0x020000 is the second frame, the only one in the playlist.
    EXPECT_EQ(it.pixels("f").part(0, 36, 5, 4).drawnWith({{0xff, '.'}, {0x020000, '#'}}),
              ".....\n.###.\n.###.\n.....\n");
    EXPECT_EQ(it.value("same(before, get(f, 'Colormap'))"), it.value("true"));
}

TEST_F(Movie, KeepsItsRate) {
    const auto start = std::chrono::steady_clock::now();
    it.run("movie(f, m, 2, 60)");
    // Two rounds of three frames at 60 per second take 100 ms, so the last frame has to be held
    // for its time too. There is no upper limit, as a busy machine may be slower.
    EXPECT_GE(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(99));
}

TEST_F(Movie, EndsWithItsFigure) {
    // The count would keep the movie going practically for ever. It has to stop without an error
    // once the third round of events has deleted its figure.
    EXPECT_EQ(play("n = 0; movie(f, m, 1e300, 1000)", "n = n + 1; if n == 3, delete(f); end"), HostError{});
    it.run("f = figure; movie(f, m, 1, 1000)");
    // The new figure shows the last frame, whose 3 by 2 pixels have a red of 3.
    EXPECT_EQ(it.pixels("f").count(0x030000), 6);
}

TEST_F(Movie, RefusesBadArguments) {
    // The playlist entry 3.5 is refused for this movie of three frames and not cut to 3, although
    // a fractional repeat count is cut.
    expectErrors("ZEVRA:movie:", {
                                     {"movie(0, m)", "HandleMustBeFigureOrAxes"},
                                     {"movie({})", "ExpectedStructure"},
                                     {"movie(m, 'a')", "ExpectedNumericFinite"},
                                     {"movie(m, NaN)", "ExpectedNumericFinite"},
                                     {"movie(m, [1 NaN])", "BadFrameOrderIndex2"},
                                     {"movie(m, [1 3.5])", "BadFrameOrderIndex2"},
                                     {"movie(m, 1, 'a')", "ExpectedDoubleScalar"},
                                     {"movie(m, 1, 0)", "BadFPS3"},
                                     {"movie(m, 1, 1, 1)", "BadRECT"},
                                 });
    // The count is cut to 0, which gives a warning and plays nothing.
    it.run("movie(m, 0.5)");
    EXPECT_EQ(it.takeWarnings(),
              (std::vector<HostError>{{"ZEVRA:Movie:ZeroRepetitions", "Movie requested to play 0 times"}}));
}
