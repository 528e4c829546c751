// Movies in the older format, which play only on a display.
#include <bit>

#include "tests/support/on_screen.h"

// Plays two frames of 2 by 2 pixels in the older matrix format and reads back the pixels where
// they land. The first frame takes red and green from the figure's colormap, and the second brings
// a blue of its own. The format is switched only while the frames are made, since movie goes by
// the data that it gets. Damaged columns are made by writing into the matrix behind the script's
// back.
struct MatrixMovie : OnScreen {
    void SetUp() override {
        OnScreen::SetUp();
        it.run(
            "feature('NewMovieFormat', 0); set(f, 'Colormap', [1 0 0; 0 1 0]);"
            "m = [im2frame([1 2; 2 2]) im2frame(ones(2, 2), [0 0 1])]; feature('NewMovieFormat', 1); drawnow");
        it.takeWarnings();
    }
    std::string corner() {
        return it.pixels("f").part(0, 297, 2, 2).drawnWith({{0xff0000, 'r'}, {0xff00, 'g'}, {0xff, 'b'}});
    }
    void corrupt(int column) {
        dqArray_tag* movie = it.array("m");
        // The fourth element of a column holds its colour counts, and these bits put 300 into the
        // lower half.
        dqEditReals(movie)[column * dqRows(movie) + 3] = std::bit_cast<double>(uint64_t{300});
        inSetVariable("m", movie);
    }
};

TEST_F(MatrixMovie, ShowsTheColormapAndItsOwnColors) {
    // After the repeat count the playlist is 2 and then 1, so the first frame is the one left to
    // see.
    it.run("movie(f, m, [1 2 1], 1000, [0 2 0 0])");
    EXPECT_EQ(corner(), "rg\ngg\n");
    // Half a repetition still plays in this format: the corner changes to the second frame.
    it.run("movie(0, m, 0.5, 1000, [0 2 0 0])");
    EXPECT_EQ(corner(), "bb\nbb\n");
}

TEST_F(MatrixMovie, SkipsCorruptFrames) {
    corrupt(0);
    it.run("movie(f, m, [1 1], 1000, [0 2 0 0])");
    EXPECT_EQ(corner(), "bb\nbb\n");
    EXPECT_EQ(it.takeWarnings(),
              (std::vector<HostError>{{"ZEVRA:movie:SkippingCorruptedFrame", "Skipping corrupted movie frame #1"}}));
    // With both columns damaged there is nothing left to play, and the warning gives way to an
    // error.
    corrupt(1);
    EXPECT_EQ(it.errorOf("movie(f, m)").identifier, "ZEVRA:movie:NoValidFrames");
}

TEST_F(MatrixMovie, RefusesBadArguments) {
    // A playlist must be a row, and 3 is beyond the two frames of m.
    const char* cases[][2] = {
        {"movie([])", "MustBeValidMovieMatrix"},   {"movie(m, 'a')", "BadRepeatCount1"},
        {"movie(m, Inf)", "BadRepeatCount1"},      {"movie(m, complex(1, 1))", "BadRepeatCount2"},
        {"movie(m, [1; 1])", "BadPlaylist"},       {"movie(m, [1 3])", "BadFrameOrderIndex1"},
        {"movie(m, 1, 'a')", "BadFPS1"},           {"movie(m, 1, [])", "BadFPS2"},
        {"movie(m, 1, NaN)", "BadFPS3"},           {"movie(line, m)", "BadHandle"},
        {"movie([1 2])", "qvMovieOld:BadMatrix1"},
    };
    for (const auto& [script, identifier] : cases)
        EXPECT_EQ(it.errorOf(script).identifier, std::string("ZEVRA:movie:") + identifier) << script;
}
