// The marks in the Label of a menu: "&&" shows an ampersand, the last single one stands before the mnemonic, and other
// single ones vanish.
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
