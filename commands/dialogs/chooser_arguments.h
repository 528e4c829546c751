// The arguments of the colour and font choosers: ([subject] [, title]).
#pragma once

#include <optional>
#include <string>

#include "object_model/gateways/gateways.h"

namespace qv {

// Sorts up to two arguments into a subject and a title by their class, and raises an error in the
// constructor if text comes before another argument or the second one is not text.
class ChooserArguments {
public:
    ChooserArguments(const char* command, int nlhs, int nrhs, dqArray_tag** prhs) {
        checkArgumentCounts({.maxInputs = 2}, nlhs, nrhs);
        const std::string prefix = std::string("ZEVRA:native_") + command;
        if (nrhs > 1 && dqIs(prhs[0], dqCHAR))
            dqErrorMsgIdAndTxt((prefix + ":TitleMustBeLastParam").c_str(),
                               "title must be the last parameter passed to %s", command);
        if (nrhs > 1 && !dqIs(prhs[1], dqCHAR))
            dqErrorMsgIdAndTxt((prefix + ":BadArguments").c_str(), "Second argument (dialog title) must be a string");
        // A lone text is thus a title without a subject, and a lone value of another class is a
        // subject without a title.
        if (nrhs > 0 && dqIs(prhs[nrhs - 1], dqCHAR)) title_ = textOf(prhs[nrhs - 1]);
        if (nrhs > 0 && !dqIs(prhs[0], dqCHAR)) subject_ = prhs[0];
    }
    dqArray_tag* subject() const { return subject_; }  // both null when not given
    const char* title() const { return title_ ? title_->c_str() : nullptr; }

private:
    dqArray_tag* subject_ = nullptr;
    std::optional<std::string> title_;
};

}  // namespace qv
