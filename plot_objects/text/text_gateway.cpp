// The command text: text(x, y, string), text(x, y, z, string), text(x, y, string, 'sc'), each followed by
// property settings, or property settings alone. Vectors of coordinates make a text for each point.
#include <algorithm>
#include <deque>
#include <vector>

#include "bridges/dictionary_bridge.h"
#include "include/gateways.h"
#include "object_model/gateways/gateways.h"
#include "object_model/listeners/callbacks.h"
#include "object_model/object_creation.h"
#include "object_model/object_deletion.h"
#include "object_model/redraw.h"
#include "plot_objects/text/text_object.h"

using namespace qv;

namespace {

struct Arguments {
    int count;
    dqArray_tag** first;
    dqArray_tag* operator[](int i) const { return first[i]; }
    Arguments from(int i) const { return {count - i, first + i}; }
};

// Counts the leading numbers and the string after them. Returns 0 if there are only property settings.
int positionalCount(const Arguments& given) {
    int numbers = 0;
    while (numbers < given.count && dqIs(given[numbers], dqDOUBLE)) ++numbers;
    return numbers > 0 && numbers < given.count ? numbers + 1 : numbers;
}

bool asksForScreenCoordinates(const Arguments& settings) {
    return settings.count > 0 && dqIs(settings[0], dqCHAR) && textOf(settings[0]) == "sc";
}

// The position and string of each text, read from the positional arguments.
class PlacedStrings {
public:
    PlacedStrings(const Arguments& given, bool onScreen)
        : x_(Matrix_to_NReals(given[0])),
          y_(Matrix_to_NReals(given[1])),
          z_(given.count == 4 ? Matrix_to_NReals(given[2]) : nullptr),
          onScreen_(onScreen) {
        const dqArray_tag* string = given[given.count - 1];
        if (!dqIs(string, dqCHAR) && !dqIs(string, dqCELL))
            dqErrorMsgIdAndTxt("ZEVRA:qv:text:StringExpectedAfterNumerics",
                               "String argument expected after 2 or 3 numeric arguments");
        if (x_->count != y_->count)
            dqErrorMsgIdAndTxt("ZEVRA:qv:text:XAndYMustBeSameLength", "X and Y must be the same length");
        if (z_ && z_->count != x_->count)
            dqErrorMsgIdAndTxt("ZEVRA:qv:text:XAndYAndZMustBeSameLength", "X, Y, and Z must be the same length");
        readStrings(string);
    }

    int count() const { return x_->count; }
    void applyTo(GObject_tag* text, int i) const {
        set_text_position(text, {x_->data[i], y_->data[i], z_ ? z_->data[i] : 0});
        if (onScreen_)  // changes the units without converting the numbers
            textDataOf(text)->position = UnitPos(textDataOf(text)->position.rect, UNITS_NORMALIZED);
        if (count() == 1)
            set_text_string(text, strings_);
        else
            set_text_string_cstr(text, strings_.getStringAt(std::min(i, strings_.getCount() - 1)));
    }

private:
    void readStrings(const dqArray_tag* string) {
        strings_ = NStrings(string);
        const int points = count();
        if (points > 0 && strings_.getCount() == 0) strings_.append("");
        if (points > 1 && strings_.getCount() == 1) strings_.applyDelimiter('|');
        if (points != 1 && strings_.getCount() != points && strings_.getCount() != 1)
            dqErrorMsgIdAndTxt("ZEVRA:qv:text:MissingCoordinates",
                               "Each string specified must have a corresponding set of coordinates");
    }

    NumbersPtr x_, y_, z_;  // no z: 0 everywhere
    const bool onScreen_;
    NStrings strings_;
};

void drawNow(const ObjectRef& text) {
    redrawAtOnce(text.get());
    if (text) update_text_font_reference(text.get());
}

dqArray_tag* columnOf(const std::vector<double>& handles) {
    const HandleList list = {static_cast<int>(handles.size()), const_cast<double*>(handles.data())};
    return handleListToArray(&list);
}

void createTexts(int count, const PlacedStrings* placed, const Arguments& settings, dqArray_tag** result) {
    std::deque<UnfinishedObject> made;
    std::vector<GObject_tag*> texts;
    std::vector<double> handles;
    for (int i = 0; i < count; ++i) {
        texts.push_back(made.emplace_back(create_text_object()).get());
        handles.push_back(texts.back()->handle);
    }
    struct Places {
        const PlacedStrings* given;
        const std::vector<double>& handles;
        size_t next = 0;
    } places = {placed, handles};
    const auto place = [](GObject_tag* text, void* context) {  // called in order; deleted texts are skipped
        auto& [given, handles, next] = *static_cast<Places*>(context);
        while (handles[next] != text->handle) ++next;
        given->applyTo(text, static_cast<int>(next));
    };
    if (count > 0)
        goApplyCreationArgs(texts.data(), count, settings.count, settings.first, text_default_parent, nullptr,
                            placed ? +place : nullptr, &places);
    if (result) *result = columnOf(handles);
    for (const UnfinishedObject& text : made) {  // a CreateFcn may delete the later ones
        drawNow(text.ref());
        if (text.get()) goRunCreateFcn(text.get());
    }
}

}  // namespace

void qvText(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    runCreationGateway(TEXT_object, {.maxOutputs = INT32_MAX}, nlhs, nrhs, prhs, [&] {
        const Arguments given = {nrhs, prhs};
        const int positional = positionalCount(given);
        Arguments settings = given.from(positional);
        const bool onScreen = positional > 0 && asksForScreenCoordinates(settings);
        if (onScreen) settings = settings.from(1);
        dqArray_tag** handles = nlhs > 0 ? plhs : nullptr;
        if (positional == 0) return createTexts(1, nullptr, settings, handles);

        if (nlhs > 1) dqErrMsg(StandardError::tooManyOutputs);
        if (positional > 4) dqErrMsg(StandardError::tooManyInputs);
        if (positional < 3) dqErrMsg(StandardError::notEnoughInputs);
        const PlacedStrings placed({positional, prhs}, onScreen);
        createTexts(placed.count(), &placed, settings, handles);
    });
}
