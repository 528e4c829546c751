// Plays a movie in the older format, a matrix with a column for each frame.
#include <algorithm>

#include "commands/movie/movie_playback.h"
#include "include/figures.h"
#include "include/gateways.h"
#include "include/internal/root_services.h"
#include "include/value_conversions.h"
#include "platform/window/x11/toolkit.h"

namespace qv::movie {
namespace {

constexpr double defaultPeriod = 0.05;
constexpr OrderRules orderRules = {"ZEVRA:movie:BadRepeatCount1", "ZEVRA:movie:BadFrameOrderIndex1", true};

// The destroy callback receives nothing but the figure, so the player must be reachable from a
// plain function such as releaseMovieOld.
Player player;
void releaseMovieOld(GObject_tag* figure) { player.release(figure); }

PlayList readOrder(const dqArray_tag* order, int frameCount) {
    if (order) checkOrder(order, orderRules);
    if (dqHasImaginary(order)) dqErrorMsgIdAndTxt("ZEVRA:movie:BadRepeatCount2", "Invalid repeat count specification");
    // The numbers must lie in one row, so a column such as [2; 1; 3] is refused although
    // readPlayList could walk through it.
    if (dqRows(order) > 1) dqErrorMsgIdAndTxt("ZEVRA:movie:BadPlaylist", "Invalid playlist specification");
    return readPlayList(order, frameCount, orderRules);
}

double readPeriod(const dqArray_tag* rate) {
    if (!rate) return defaultPeriod;
    // Tested before the count, because a single character such as '5' also has one element and
    // would pass as a number.
    if (dqIs(rate, dqCHAR)) dqErrorMsgIdAndTxt("ZEVRA:movie:BadFPS1", "Invalid FPS specification");
    if (dqCount(rate) != 1) dqErrorMsgIdAndTxt("ZEVRA:movie:BadFPS2", "Invalid FPS specification");
    return periodOf(rate);
}

// Without a handle the movie goes to the current axes, and the root stands for the current figure.
// What was chosen is checked as well as what was given, so the result is not null.
GObject_tag* targetOf(GObject_tag* given) {
    GObject_tag* target = !given ? currentAxes() : given->classId == ROOT_object ? currentFigureForCommand() : given;
    if (!isFigureOrAxes(target))
        dqErrorMsgIdAndTxt("ZEVRA:movie:BadHandle", "A valid figure or axes object handle must be specified");
    return target;
}

// Turns bytes into rows of a combined colormap, the figure's colours followed by the embedded
// ones. The table and the colormap must use the same row count, or embedded colours would shift.
// The figure's colours are read again for each frame, so a change made by a callback during
// loading shows in later frames.
FrameBitmap bitmapOf(const MatrixFrame& frame, FrameSize size, const Showing& showing) {
    const Colortable_tag* colors = figure_get_ColortablePtr(showing.figure());
    const size_t rows = get_ColortablePtr_colormap_length(colors);
    const auto table = frame.indexTable(rows);
    std::vector<uint32_t> indices(size_t(size.width) * size.height);
    for (size_t i = 0; i < indices.size(); ++i) indices[i] = table[frame.pixel(i)];
    return indexedBitmap(showing.window(), indices, size,
                         frame.colormapAfter({rows ? colors->map : nullptr, 3 * rows}));
}

// Shows each frame once as it is loaded. A corrupt frame repeats the one before it, or else the first good one.
void loadFrames(const Showing& showing, const dqArray_tag* movie, FrameSize size) {
    FrameBitmap last = {};
    for (int column = 0; column < dqGetN(movie); ++column) {
        showing.allowInterrupt();
        const MatrixFrame frame(movie, column);
        if (frame.isCorrupt()) {
            dqWarningMsgIdAndTxt("ZEVRA:movie:SkippingCorruptedFrame", "Skipping corrupted movie frame #%d",
                                 column + 1);
            player.frames[column] = last;
            continue;
        }
        // Until a good frame is found, the ones before it hold null bitmaps, so the first good one
        // fills them too. If columns 0 and 1 are corrupt and 2 is good, 0 to 2 all share its
        // bitmap. Afterwards only the current column is written.
        const int first = last.bitmap ? column : 0;
        last = bitmapOf(frame, size, showing);
        std::fill(player.frames.begin() + first, player.frames.begin() + column + 1, last);
        // A callback run here may delete the figure, which clears player.frames. The exception
        // thrown then leaves the loop before the list is indexed again.
        showing.handleEvents();
        showing.blit(column);
    }
    if (!last.bitmap) dqErrorMsgIdAndTxt("ZEVRA:movie:NoValidFrames", "There are no valid frames in this movie");
}

// Reads and checks the arguments before the Showing is made, so an invalid one raises its error
// while the player's frames and the figure's destroy callback are still untouched.
void playMatrix(const MovieArguments& arguments) {
    GObject_tag* given = arguments.handle ? Matrix_to_GObject(arguments.handle) : nullptr;
    if (arguments.handle && !given)
        dqErrorMsgIdAndTxt("ZEVRA:movie:BadHandle", "A valid figure, or axes object handle must be specified");
    if (dqHoldsNothing(arguments.movie))
        dqErrorMsgIdAndTxt("ZEVRA:movie:MustBeValidMovieMatrix", "Argument must be a valid movie matrix from GETFRAME");
    const int frameCount = dqGetN(arguments.movie);
    const PlayList list = readOrder(arguments.order, frameCount);
    const double period = readPeriod(arguments.rate);
    zkrect offset = readOffset(arguments.offset);
    GObject_tag* target = targetOf(given);
    // The anchor subtracts offset.top from the bottom edge, so an offset of 0 becomes -1 and moves
    // the bottom from 400 to 401.
    if (target->classId == FIGURE_object) --offset.top;  // in this format a figure's movie starts one row lower
    const ObjectRef figure(get_parent_figure(target));
    const Anchor anchor = anchorOf(target, offset);
    const FrameSize size = checkMovieMatrix(arguments.movie, "ZEVRA:movie:qvMovieOld:");

    Showing showing(player, releaseMovieOld, figure.get(), frameCount, anchor);
    try {
        set_root_CurrentFigure(get_root_object(), showing.figure());
        // Called only for its check: it throws FigureGone if the figure has no window after
        // becoming the current one.
        showing.figure();
        loadFrames(showing, arguments.movie, size);
        showing.play(list, period);
    } catch (FigureGone) {
        // A figure deleted during the movie ends the command like an interrupt. The Showing lives
        // outside the try block, so its destructor runs as this exception leaves the function.
        throw Tavrin::System::InterruptException();
    }
}

}  // namespace
}  // namespace qv::movie

void qvMovieOld(int nlhs, dqArray_tag**, int nrhs, dqArray_tag** prhs) {
    using namespace qv::movie;
    // Returns without an error when there is no display, or when a callback calls this again
    // during a movie: both calls would share the one player and its frames.
    if (!ZJR_x_available() || !ZJR_x_connected() || player.playing) return;
    // One element is enough to recognise a handle, since a valid movie matrix has at least 388
    // rows.
    playMatrix(MovieArguments(nrhs > 0 && dqCount(prhs[0]) == 1, nlhs, nrhs, prhs));
    utLongjmpIfInterruptPending();
}
