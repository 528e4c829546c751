/*
 * Separates the Label of a menu into the shown text and the mnemonic, in one pass.
 */
#include "ui/menus/menu_label.h"

namespace qv::ui {

// "&Save && E&xit" gives the text "Save & Exit" and the mnemonic x.
MenuLabel parseMenuLabel(std::string_view label) {
    if (label == "&") return {" "};
    MenuLabel shown;
    for (size_t i = 0; i < label.size(); ++i) {
        const bool isLast = i + 1 == label.size();
        if (label[i] != '&')
            shown.text += label[i];
        else if (!isLast && label[i + 1] == '&')
            shown.text += label[++i];
        else
            shown.mnemonic = isLast ? noMnemonic : label[i + 1];
    }
    return shown;
}

}  // namespace qv::ui
