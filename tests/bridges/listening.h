// Listeners that run a function, and a log of what they noted.
#pragma once

#include <functional>
#include <string>
#include <utility>

#include "platform/objects/dictionary.h"

inline std::string& notes() {
    static std::string log;
    return log;
}
inline void note(const std::string& what) { notes() += (notes().empty() ? "" : ", ") + what; }
inline std::string takeNotes() { return std::exchange(notes(), ""); }

class FunctionListener : public QBListener {
public:
    explicit FunctionListener(std::function<void(QBEvent&)> react) : react_(std::move(react)) {}
    bool eventFired(QBEvent* e) override {
        const auto react = react_;  // it may delete this listener
        react(*e);
        return true;
    }

private:
    std::function<void(QBEvent&)> react_;
};
