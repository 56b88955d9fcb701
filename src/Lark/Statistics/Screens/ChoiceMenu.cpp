/*
 * Collects rows for a bottom menu and opens it with them.
 */
#include "Lark/Statistics/Screens/ChoiceMenu.h"

#include "Lark/Controls/Overlays/Menus/BottomMenuOverlay.h"

namespace Lark::Statistics {

void ChoiceMenu::Add(std::string text, bool isSelected, std::function<void()> choose)
{
    _rows.push_back({.Type = Controls::ButtonType::Statistics,
        .Term = std::move(text),
        .Selected = isSelected,
        .OnClickCallback = [owner = _owner, choose = std::move(choose)](bool) {
            // Tested at the tap, not when the row is added. The callback has its own handle and
            // function, so it doesn't need the ChoiceMenu any more.
            if (owner)
                choose();
        }});
}

void ChoiceMenu::Open() const { Controls::BottomMenuOverlay::Open(/*title=*/{}, /*showCloseButton=*/false, _rows); }

}
