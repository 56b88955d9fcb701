#pragma once

#include "Core/Record.h"
#include "Stage/Color.h"
#include "Stage/Geometry.h"

namespace Lark::Shell {

enum class UIPopupButtonStyle {
    Primary = 0,
    Secondary = 1,
    Cancel = 2,
    CancelTopRight = 3,
    CancelBlack = 4,
    PrimaryLight = 5
};
EnumNames const& NamesOf(UIPopupButtonStyle);

enum class UIPopupPosition { Default = 0, Centered = 1 };
EnumNames const& NamesOf(UIPopupPosition);

struct UIPopupButton {
    std::string Id; // The answer.
    std::string Label;
    UIPopupButtonStyle Style = UIPopupButtonStyle::Primary;

    static MemberTable const& Members();
};

// A popup as data. In resources/Popups.json all texts are terms; {0} in the content stands for an argument.
struct UIPopupPreset {
    std::string Id;
    std::string HeadlineText;
    std::string ContentText;
    std::string AndroidHeadlineOverride; // These replace the texts on Android, unless they are empty.
    std::string AndroidContentOverride;
    std::vector<UIPopupButton> Buttons;
    std::string Image; // Above the headline; a name in resources/pictures.
    Stage::Vec2 PopupImageSizeOverride{-1, -1};
    Stage::Color ImageRGBA;
    // Those of the template unless given.
    std::optional<Stage::Color> BackGroundRGBA;
    std::optional<Stage::Color> TitleRGBA;
    std::optional<Stage::Color> TextRGBA;
    std::optional<Stage::Color> SecondaryBackGroundRGBA; // Of secondary buttons.
    std::optional<Stage::Color> CancelTextRGBA;
    UIPopupPosition PopupPosition = UIPopupPosition::Default; // The places are in the template.
    float Dimmer = 0.6f; // How dark it gets behind the popup.

    static MemberTable const& Members();
};

}
