// The marks in the Label of a menu: "&&" shows an ampersand, the last single one marks the next character as the
// mnemonic, and all single ones are removed.
#pragma once

#include <string>
#include <string_view>

namespace qv::ui {

constexpr char noMnemonic = ' ';

struct MenuLabel {
    std::string text;
    char mnemonic = noMnemonic;
};
MenuLabel parseMenuLabel(std::string_view label);

}  // namespace qv::ui
