// What the two movie players share: arguments, the bitmaps of a movie, and the loop that shows them on time.
// The players themselves, which check and load their formats, are struct_player.cpp and matrix_player.cpp.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "commands/movie/movie_matrix.h"
#include "object_model/object_ref.h"
#include "platform/window/window.h"

namespace qv::movie {

GObject_tag* currentAxes();  // of the current figure; both are created when there are none
bool isFigureOrAxes(const GObject_tag*);

// movie([handle,] movie [, order [, rate [, offset]]]); null for what is not given
struct MovieArguments {
    MovieArguments(bool hasHandle, int nlhs, int nrhs, dqArray_tag** prhs);  // checks the counts
    dqArray_tag *handle, *movie, *order, *rate, *offset;
};
bool startsWithHandle(int nrhs, dqArray_tag** prhs);

struct PlayList {
    double repetitions = 1;   // negative: each one goes forward and back; a fraction counts as a whole one
    std::vector<int> frames;  // from 0
};
struct OrderRules {  // where the players differ
    const char *badCountId, *badFrameId;
    bool floorsFrames;  // frame 3.5 of 3 is the third
};
// These raise an error for an invalid order, rate or offset.
void checkOrder(const dqArray_tag* order, const OrderRules&);
PlayList readPlayList(const dqArray_tag* order, int frameCount, const OrderRules&);
double periodOf(const dqArray_tag* rate);  // seconds
zkrect readOffset(dqArray_tag* offset);    // left: pixels to the right; top: pixels up

struct Anchor {  // the lower left corner of every frame, in window pixels
    int left, bottom;
};
Anchor anchorOf(GObject_tag* figureOrAxes, const zkrect& offset);

struct FrameBitmap {
    std::shared_ptr<WinSysBitData> bitmap;  // null until it is made
    FrameSize size;
};
FrameBitmap ownBitmap(WinSysBitData*, FrameSize);
// Colours come from a table of the movie's own: a change of the figure's table would repaint the figure.
FrameBitmap indexedBitmap(WinRec*, std::span<const uint32_t> indices, FrameSize, std::span<const double> colormap);

// A player shows one movie at a time. Its bitmaps are freed when the movie ends or the figure is deleted.
struct Player {
    bool playing = false;
    std::vector<FrameBitmap> frames;
    void release(GObject_tag* figure);
};

struct FigureGone {};  // thrown by a Showing

// One movie in one figure. Interrupts are deferred meanwhile, except in allowInterrupt.
class Showing {
public:
    // release is the player's own; it is also the figure's destroy callback until the end of the scope.
    Showing(Player&, void (*release)(GObject_tag*), GObject_tag* figure, int frameCount, Anchor);
    ~Showing();
    Showing(const Showing&) = delete;

    GObject_tag* figure() const;  // these two throw FigureGone
    WinRec* window() const;
    void handleEvents() const;  // throws FigureGone if a callback has deleted the figure
    void allowInterrupt() const;
    void blit(int frame) const;
    void play(const PlayList&, double period);

private:
    void showMovieFrame(int frame, double period);

    const bool interruptible_ = utIsInterruptEnabled();
    const utInterruptMode deferred_{0};
    Player& player_;
    void (*release_)(GObject_tag*);
    ObjectRef figure_;
    Anchor anchor_;
    double due_ = 0;  // of the next frame, in seconds of the steady clock
};

}  // namespace qv::movie
