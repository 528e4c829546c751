// Plays a movie of frame structs.
#include <algorithm>

#include "commands/full_doubles.h"
#include "commands/movie/movie_playback.h"
#include "include/figures.h"
#include "include/gateways.h"
#include "include/value_conversions.h"

namespace qv::movie {
namespace {

constexpr double defaultPeriod = 1.0 / 12;
constexpr OrderRules orderRules = {"ZEVRA:movie:ExpectedNumericFinite", "ZEVRA:movie:BadFrameOrderIndex2", false};

// State that lasts between commands. releaseMovieNew is a plain function because it is passed as a
// callback with only the figure as argument, so it has to find the player here.
Player player;
void releaseMovieNew(GObject_tag* figure) { player.release(figure); }

// The colours of all indexed frames together, as 0xRRGGBB.
class Palette {
public:
    // For each row of the colormap, its entry.
    std::vector<uint8_t> add(const dqArray_tag* colormap) {
        const FullDoubles map(colormap);
        const size_t rows = map.size() / 3;
        // The product is truncated, not rounded: 0.5 * 255 = 127.5 becomes 127, and so does 0.499.
        // Colours that differ by less than one step therefore share an entry.
        const auto byte = [&](size_t i) { return static_cast<uint32_t>(map[i] * 255); };
        std::vector<uint8_t> entries(rows);
        for (size_t row = 0; row < rows; ++row)
            entries[row] = entryFor(byte(row) << 16 | byte(rows + row) << 8 | byte(2 * rows + row));
        return entries;
    }

    // The host's column order: all reds, then all greens, then all blues. The entries 0xFF0000 and
    // 0x0000FF give 1, 0, 0, 0, 0, 1.
    std::vector<double> colormap() const {
        std::vector<double> map;
        for (int shift : {16, 8, 0})
            for (uint32_t color : colors_) map.push_back((color >> shift & 255) / 255.0);
        return map;
    }

private:
    // Reuses an equal colour, appends a new one while there is room, and after that settles for
    // the entry with the smallest distance, the first one on a tie. Entries are returned in a
    // byte, so mostColors must not exceed 256.
    uint8_t entryFor(uint32_t color) {
        if (const auto same = std::ranges::find(colors_, color); same != colors_.end()) return same - colors_.begin();
        if (colors_.size() < mostColors) {
            colors_.push_back(color);
            return colors_.size() - 1;
        }
        const auto distance = [=](uint32_t entry) {
            const uint32_t different = entry ^ color;
            return (different >> 16) + (different >> 8 & 255) + (different & 255);
        };
        return std::ranges::min_element(colors_, {}, distance) - colors_.begin();
    }

    std::vector<uint32_t> colors_;
};

FrameSize sizeOf(const dqArray_tag* cdata) { return {dqDims(cdata)[1], dqDims(cdata)[0]}; }

// Row by row; valueAt is given the address of a pixel in the first plane.
template <class ValueAt>
std::vector<uint32_t> pixelsOf(const dqArray_tag* cdata, ValueAt valueAt) {
    const auto* bytes = static_cast<const uint8_t*>(dqElements(cdata));
    const size_t width = sizeOf(cdata).width, height = sizeOf(cdata).height;
    std::vector<uint32_t> pixels(width * height);
    constexpr size_t band = 16;  // columns that are transposed together, so that both sides stay in the cache
    for (size_t first = 0; first < width && height > 0; first += band)
        for (size_t y = 0; y < height; ++y)
            for (size_t x = first; x < std::min(first + band, width); ++x)
                pixels[y * width + x] = valueAt(bytes + x * height + y);
    return pixels;
}

FrameBitmap trueColorBitmap(WinRec* window, const dqArray_tag* cdata) {
    _TrueColorPixelInfo_tag info = {};  // the window of a figure with UseQV2 on leaves it as it is
    wm_GetTrueColorPixelInfo(window, &info);
    // Scales a byte to the range of a channel and moves it to its bits. With maximum 31 and shift
    // 11, 128 becomes 15.56, is cut to 15 and is stored as 30720. A maximum of 0 makes the divisor
    // infinite and each entry 0, so an info that was left untouched gives black pixels.
    const auto channelTable = [](int maximum, int shift) {
        std::array<uint32_t, 256> table;
        for (int value = 0; value < 256; ++value)
            table[value] = static_cast<uint32_t>(value / (255.0 / maximum)) << shift;
        return table;
    };
    const auto& [redMax, greenMax, blueMax, redShift, greenShift, blueShift] = info;
    const auto red = channelTable(redMax, redShift), green = channelTable(greenMax, greenShift),
               blue = channelTable(blueMax, blueShift);
    // The three channels follow each other as whole planes, so the green and blue of a pixel lie
    // one and two planes behind its red.
    const size_t plane = dqCount(cdata) / 3;
    const auto pixels =
        pixelsOf(cdata, [&](const uint8_t* at) { return red[at[0]] | green[at[plane]] | blue[at[2 * plane]]; });
    const FrameSize size = sizeOf(cdata);
    const zkrect rect = {0, 0, size.height, size.width};
    return ownBitmap(wm_CreateWinSysBitData32(window, &rect, pixels.data(), false), size);
}

// An entry of the palette never changes, so each frame can be made as soon as its own colours are in.
void loadFrames(const Showing& showing, const dqArray_tag* movie, const PlayList& list) {
    Palette palette;
    for (int frame : list.frames) {
        WinRec* window = showing.window();
        FrameBitmap& made = player.frames[frame];
        // A play list may name a frame more than once. For the frames 0, 1, 0 the third pass finds
        // the bitmap of the first.
        if (made.bitmap) continue;
        const dqArray_tag* cdata = dqFieldAt(movie, frame, "cdata");
        if (!isIndexed(cdata)) {
            made = trueColorBitmap(window, cdata);
            continue;
        }
        const std::vector<uint8_t> entries = palette.add(dqFieldAt(movie, frame, "colormap"));
        // The colormap passed here holds only the colours added so far. Later frames just append
        // to it, so the entries in these pixels mean the same colours in the longer maps of later
        // frames.
        made = indexedBitmap(window, pixelsOf(cdata, [&](const uint8_t* at) { return entries[*at]; }), sizeOf(cdata),
                             palette.colormap());
    }
}

double readPeriod(const dqArray_tag* rate) {
    if (dqHoldsNothing(rate)) return defaultPeriod;
    if (!dqIs(rate, dqDOUBLE) || dqCount(rate) != 1)
        dqErrorMsgIdAndTxt("ZEVRA:movie:ExpectedDoubleScalar",
                           "Frames Per Second must be specified with a double scalar");
    return periodOf(rate);
}

// All arguments are checked before Showing is constructed, so an invalid call raises its error
// before the player is touched.
void playStructs(const MovieArguments& arguments) {
    GObject_tag* target = arguments.handle ? Matrix_to_GObject(arguments.handle) : currentAxes();
    if (!isFigureOrAxes(target))
        dqErrorMsgIdAndTxt("ZEVRA:movie:HandleMustBeFigureOrAxes", "Object handle must be a figure or an axes");
    const ObjectRef figure(get_parent_figure(target));
    if (!wm_IsWindowTrueColor(gf_window(figure.get())))
        dqErrorMsgIdAndTxt("ZEVRA:Movie:MustBeTrueColor", "Movie only supports True Color visuals.");
    const int frameCount = validateMovieStruct(arguments.movie);
    const Anchor anchor = anchorOf(target, readOffset(arguments.offset));
    const double period = readPeriod(arguments.rate);
    if (arguments.order) checkOrder(arguments.order, orderRules);
    PlayList list = readPlayList(arguments.order, frameCount, orderRules);
    // Fractions are dropped towards zero: 2.7 plays twice, while 0.5 and -0.5 both become zero and
    // end in the warning. A negative count keeps its sign.
    list.repetitions = std::trunc(list.repetitions);
    if (list.repetitions == 0)
        return dqWarningMsgIdAndTxt("ZEVRA:Movie:ZeroRepetitions", "Movie requested to play 0 times");

    // Declared outside the try block, so it still exists while FigureGone is caught and is
    // destroyed when the function returns.
    Showing showing(player, releaseMovieNew, figure.get(), frameCount, anchor);
    try {
        showing.handleEvents();  // a repaint that is still pending would wipe the first frame
        loadFrames(showing, arguments.movie, list);
        showing.play(list, period);
    } catch (FigureGone) {
        // Closing the figure is a way to stop the movie.
    }
}

}  // namespace
}  // namespace qv::movie

void qvMovieNew(int nlhs, dqArray_tag**, int nrhs, dqArray_tag** prhs) {
    using namespace qv::movie;
    // Handling events during a movie can run user code that calls this command again. Such a
    // nested call returns silently, because both would share the one player.
    if (player.playing) return;
    playStructs(MovieArguments(startsWithHandle(nrhs, prhs), nlhs, nrhs, prhs));
    // Comes after playStructs has returned and the temporary MovieArguments is gone, so leaving
    // from here on an interrupt skips none of their destructors.
    utLongjmpIfInterruptPending();
}
