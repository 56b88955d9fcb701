/*
 * Fills a popup with a title, a text and a button label, and leaves the handling of the answer to
 * PopupWindow. Callers go through Open, which fetches the popup and calls Setup.
 */
#pragma once

#include <string>

#include "Lark/Shell/Overlays/PopupWindow.h"

namespace Lark::Stage {

class Label;
class ScrollView;

}

namespace Lark::Shell {

// Shows a message with one button.
class OkPopup : public PopupWindow {
public:
    static MemberTable const& Members();

    // Without a text on the button it says OK.
    static void Open(std::string const& title, std::string const& text, std::string const& okButtonText = {},
        std::function<void(bool)> onClick = {});

    void Setup(std::string const& title, std::string const& text, std::string const& okButtonText,
        std::function<void(bool)> onClick);
    void OnClick_Confirm(bool isConfirmed);

private:
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _content;
    Handle<Stage::Label> _okButtonText;
    // Hidden by Setup when the message has no text.
    Handle<Stage::ScrollView> _descriptionScrollRect;
};

}
