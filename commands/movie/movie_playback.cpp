/*
 * Sends the movie command to one of two players and holds what both need. A player reads its
 * arguments with the functions here, then creates a Showing, which marks the player as busy and
 * ties its bitmaps to the figure. play shows the listed frames, and showMovieFrame draws each one,
 * runs callbacks and waits until the next is due. A callback may delete the figure at any such
 * point, so the figure is looked up again before use, and FigureGone ends the movie. The
 * destructor releases the bitmaps and the callback however the movie ends.
 */
#include "commands/movie/movie_playback.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <numeric>

#include "commands/full_doubles.h"
#include "include/axes.h"
#include "include/figures.h"
#include "include/internal/root_services.h"
#include "object_model/gateways/gateways.h"
#include "object_model/startup/library_startup.h"
#include "object_model/values/owned_values.h"
#include "platform/core/format_text.h"
#include "platform/window/display_link.h"
#include "platform/window/drawing/clip_kept.h"

namespace qv::movie {
namespace {

constexpr int mostArguments = 4;  // after the handle

double secondsNow() {
    // The steady clock is not affected when the system time is set, so a movie neither stalls nor
    // jumps.
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

[[noreturn]] void refuseOrder(const char* identifier) {
    dqErrorMsgIdAndTxt(identifier, "Repetition count and frame order list must be numeric, with finite values");
}

void qvMovie(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    checkArgumentCounts({.minInputs = 1, .maxInputs = mostArguments + 1}, nlhs, nrhs);
    // startsWithHandle serves as the index of the movie, 0 or 1. It is true only with more than
    // one argument, so prhs[1] then exists. A double array is taken as the matrix format, and
    // anything else goes to the struct player.
    const bool isMatrix = dqIs(prhs[startsWithHandle(nrhs, prhs)], dqDOUBLE);
    (isMatrix ? qvMovieOld : qvMovieNew)(nlhs, plhs, nrhs, prhs);
}
const GatewaySlot slot("movie", qvMovie);

}  // namespace

GObject_tag* currentAxes() { return get_figure_CurrentAxis(currentFigureForCommand()); }

bool isFigureOrAxes(const GObject_tag* object) {
    return object && (object->classId == FIGURE_object || object->classId == AXES_object);
}

bool startsWithHandle(int nrhs, dqArray_tag** prhs) {
    return nrhs > 1 && (dqIs(prhs[0], dqDOUBLE) || isHandleObject(prhs[0])) && dqCount(prhs[0]) == 1;
}

MovieArguments::MovieArguments(bool hasHandle, int nlhs, int nrhs, dqArray_tag** prhs) {
    checkArgumentCounts({.minInputs = 1 + hasHandle, .maxInputs = mostArguments + hasHandle}, nlhs, nrhs);
    handle = hasHandle ? prhs[0] : nullptr;
    int next = hasHandle;
    // Fills the members in the order of the command line. The count check guarantees a movie;
    // those after it become null when the arguments run out.
    for (dqArray_tag** argument : {&movie, &order, &rate, &offset}) *argument = next < nrhs ? prhs[next++] : nullptr;
}

void checkOrder(const dqArray_tag* order, const OrderRules& rules) {
    if (!dqIs(order, dqDOUBLE) || dqDimCount(order) != 2) refuseOrder(rules.badCountId);
}

// The first number is the repetition count and the rest are frames from 1: [2 1 3] gives 2
// repetitions of frames 0 and 2. An order that holds nothing leaves one repetition.
PlayList readPlayList(const dqArray_tag* order, int frameCount, const OrderRules& rules) {
    PlayList list;
    if (!dqHoldsNothing(order)) {
        const FullDoubles numbers(order);
        list.repetitions = numbers[0];
        if (!std::isfinite(list.repetitions)) refuseOrder(rules.badCountId);
        for (double number : numbers.subspan(1)) {
            // Written as a negated condition so that a NaN is refused as well. With floorsFrames,
            // 3.5 of 3 frames passes and becomes index 2; without it, 3.5 is refused, though 2.5
            // still truncates to index 1.
            if (!(number >= 1 && (rules.floorsFrames ? std::floor(number) : number) <= frameCount))
                dqErrorMsgIdAndTxt(rules.badFrameId,
                                   "Invalid index (%g) in frame order specification.\n"
                                   "Numbers must be between 1 and number of frames (%d)",
                                   core::withoutSignOfNan(number), frameCount);
            list.frames.push_back(static_cast<int>(number) - 1);
        }
    }
    // Also reached when only a repetition count was given: all frames are then played in order.
    if (list.frames.empty()) {
        list.frames.resize(frameCount);
        std::iota(list.frames.begin(), list.frames.end(), 0);
    }
    return list;
}

double periodOf(const dqArray_tag* rate) {
    const double framesPerSecond = FullDoubles(rate).front();
    // The negated comparison catches NaN along with zero and negative rates. An infinite rate
    // would give a period of 0.
    if (!(framesPerSecond > 0) || std::isinf(framesPerSecond))
        dqErrorMsgIdAndTxt("ZEVRA:movie:BadFPS3", "Invalid FPS specification");
    return 1 / framesPerSecond;
}

zkrect readOffset(dqArray_tag* offset) {
    if (!offset) return {};
    if (dqCount(offset) != 4) dqErrorMsgIdAndTxt("ZEVRA:movie:BadRECT", "Invalid RECT specification");
    // The temporary pointer owns the rectangle until the end of this statement, so it is freed
    // with utFree only after withinReach has read it.
    return withinReach(*std::unique_ptr<zkrect, Releaser<utFree>>(Matrix_to_Rect(offset)));
}

Anchor anchorOf(GObject_tag* target, const zkrect& offset) {
    zkrect box = {};
    if (target->classId == AXES_object)
        box = *get_axis_smallbounds(target);
    else if (WinRec* window = gf_window(target))
        wm_GetDrawableRect(window, &box);
    // Window coordinates grow downwards, so an upward offset is subtracted: a bottom of 400 and an
    // offset of 10 give 390. A figure without a window leaves the box at zero.
    return {box.left + offset.left, box.bottom - offset.top};
}

FrameBitmap ownBitmap(WinSysBitData* bitmap, FrameSize size) {
    if (!bitmap) dqErrorMsgIdAndTxt("ZEVRA:Movie:CantCreateFrame", "Could not create movie frame");
    // Shared ownership lets several frames use one bitmap, as when a corrupt frame repeats its
    // neighbour. The deleter passes no window, so it does not depend on one that may be gone by
    // then.
    return {{bitmap, [](WinSysBitData* done) { wm_FreeWinSysBitData(nullptr, done); }}, size};
}

FrameBitmap indexedBitmap(WinRec* window, std::span<const uint32_t> indices, FrameSize size,
                          std::span<const double> colormap) {
    const std::unique_ptr<Colortable_tag, Releaser<destroy_ColortablePtr>> table(create_ColortablePtr());
    set_ColortablePtr_colormap_data(table.get(), colormap.data(), static_cast<int>(colormap.size() / 3));
    return ownBitmap(wm_CreateWinSysBitData(window, indices.data(), size.width, size.height, table.get()), size);
}

// Runs as the figure's destroy callback and again from the destructor of Showing, so it must bear
// being called twice. It leaves playing alone.
void Player::release(GObject_tag* figure) {
    if (figure) sgo_DestroyCallback(figure, nullptr);
    frames.clear();
}

Showing::Showing(Player& player, void (*release)(GObject_tag*), GObject_tag* figure, int frameCount, Anchor anchor)
    : player_(player), release_(release), figure_(figure), anchor_(anchor) {
    // Makes room for null bitmaps, which the player's loader then fills by index.
    player.frames.resize(frameCount);
    player.playing = true;
    if (figure) sgo_DestroyCallback(figure, release);
}

Showing::~Showing() {
    // Uses record() and not figure(), which would throw from a destructor when the figure is gone.
    release_(figure_.record());
    // Not cleared when the figure is deleted: the callback that deletes it could start a movie while this one unwinds.
    player_.playing = false;
}

GObject_tag* Showing::figure() const {
    // A figure without a window counts as gone, even if the object itself can still be found.
    if (!gf_window(figure_.get())) throw FigureGone();
    return figure_.get();
}
WinRec* Showing::window() const { return gf_window(figure()); }

void Showing::handleEvents() const {
    ws_ProcessPendingEvents(0);
    figure();
}

void Showing::allowInterrupt() const {
    // interruptible_ is declared before deferred_, so it holds the setting from before interrupts
    // were deferred. If they were off already, they stay off here too.
    if (!interruptible_) return;
    const utInterruptMode allowed(1);
    utLongjmpIfInterruptPending();
}

void Showing::blit(int frame) const {
    WinRec* target = window();
    const auto& [bitmap, size] = player_.frames[frame];
    // Frames hang from their lower left corner, so a different height moves the top edge: a bottom
    // of 300 and a height of 200 give a top of 100. The sums are made in double and saturated,
    // because an anchor near the limits of int would overflow.
    const zkrect place = {saturate<int>(double(anchor_.bottom) - size.height), anchor_.left, anchor_.bottom,
                          saturate<int>(double(anchor_.left) + size.width)};
    {
        const ClipKept clip(target);
        wm_SetClipRegion(target, nullptr);
        wm_WinSysBitBlit(target, &place, bitmap.get());
    }
    wm_Flush(target);
}

// Draws one frame and waits until the next is due. With a period of 0.05 and a frame due at 10.00,
// the next is due at 10.05. If a callback lasts until 10.30, that moves to 10.25, so the next
// frame comes at once but the missed ones are not rushed through.
void Showing::showMovieFrame(int frame, double period) {
    blit(frame);
    handleEvents();
    // After a slow callback the movie continues at its rate, and does not try to catch up.
    due_ = std::max(due_ + period, secondsNow() - period);
    // Meanwhile the windows stay drawn, but input waits for the next frame.
    constexpr double longestWait = 0.1;  // seconds until an interrupt is seen
    // The remaining time is computed afresh on each turn, so a wait that ends early does no harm.
    // Rounding up to whole milliseconds keeps a rest of 0.0004 seconds from becoming a wait of 0.
    for (double rest; (rest = due_ - secondsNow()) > 0 && !utIsInterruptPending();)
        collectDisplayEvents(static_cast<int>(std::ceil(std::min(rest, longestWait) * 1000)));
    allowInterrupt();
}

void Showing::play(const PlayList& list, double period) {
    due_ = secondsNow();
    // The count stays a double, since repetitions may exceed the range of int. 2.5 gives three
    // rounds and 0 gives none. An empty list ends at once and does not spin through the
    // repetitions.
    for (double done = 0; done < std::abs(list.repetitions) && !list.frames.empty(); ++done) {
        for (int frame : list.frames) showMovieFrame(frame, period);
        // The way back starts with the last frame again: three frames with -1 are shown as 0 1 2 2
        // 1 0.
        if (list.repetitions < 0)
            for (auto frame = list.frames.rbegin(); frame != list.frames.rend(); ++frame)
                showMovieFrame(*frame, period);
    }
}

}  // namespace qv::movie
