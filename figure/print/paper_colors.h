// The colours of a figure on white paper, for InvertHardcopy. The figure's background becomes white, and the lines and
// texts that lie directly on it get a colour that is seen there. Faces, images, and what lies on them stay as they are.
#pragma once

#include <vector>

#include "figure/window/native_record.h"
#include "include/internal/print_services.h"

namespace qv {

// Changes the colours in the objects' own records, for every renderer alike, until the end of the scope. The figure
// must have been laid out for the page.
class PaperColors {
public:
    explicit PaperColors(GObject_tag* figure);
    ~PaperColors();
    PaperColors(const PaperColors&) = delete;

private:
    PaperColors(GObject_tag* figure, const Color_tag& background);

    struct Change {
        ObjectRef owner;
        Color_tag *color, onScreen, onPaper;
    };
    using Panel = std::optional<Color_tag>;  // its colour; none: paper
    struct Ground;

    Color_tag seenOnPaper(const Color_tag&) const;
    Color_tag seenOn(const Panel&, const Color_tag&) const;
    void change(GObject_tag* owner, Color_tag*, const Color_tag& onPaper);
    bool keepsGround(const DrawnColors&, const Ground& behind) const;
    bool isPaper(GObject_tag*, const DrawnColors&, const Ground& behind);
    void adaptChildren(GObject_tag* parent, Ground&);
    void adaptAxes(GObject_tag*, const DrawnColors&, const Ground& behind);
    void adaptLines(GObject_tag*, const DrawnColors&, Ground&);

    ObjectRef figure_;
    Color_tag background_;  // of the figure on the screen
    ColorPtr figureColor_;  // the figure's own entry, while a white one takes its place
    std::vector<Change> changes_;
    std::vector<ObjectRef> textsWithColors_;  // in their markup
    std::vector<ObjectRef> axesWithFace_;     // their tick labels have colours of their own meanwhile
};

}  // namespace qv
