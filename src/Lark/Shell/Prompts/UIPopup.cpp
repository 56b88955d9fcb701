/*
 * Describes popups to the code that reads them as data. Two lists name the values of the enums,
 * and two tables match the members of a button and of a preset with their keys. Fields marked
 * AsText go by those names instead of numbers. PopupPresets reads its list through these tables,
 * so the keys here and in Popups.json must agree.
 */
#include "Lark/Shell/Prompts/UIPopup.h"

#include "Core/EnumNames.h"
#include "Core/MemberTable.h"
#include "Stage/Templates/TextForms.h"

namespace Lark::Shell {

// The argument only selects the overload; its value isn't used.
EnumNames const& NamesOf(UIPopupButtonStyle)
{
    using Style = UIPopupButtonStyle;
    // A new style needs an entry here as well, or data can't name it.
    static EnumNames const names{{"Primary", Style::Primary}, {"Secondary", Style::Secondary},
        {"Cancel", Style::Cancel}, {"CancelTopRight", Style::CancelTopRight}, {"CancelBlack", Style::CancelBlack},
        {"PrimaryLight", Style::PrimaryLight}};
    return names;
}

EnumNames const& NamesOf(UIPopupPosition)
{
    static EnumNames const names{{"Default", UIPopupPosition::Default}, {"Centered", UIPopupPosition::Centered}};
    return names;
}

MemberTable const& UIPopupButton::Members()
{
    static auto const table = MemberTable::Of<UIPopupButton>({
        Field<&UIPopupButton::Id>("id"),
        Field<&UIPopupButton::Label>("label"),
        Field<&UIPopupButton::Style>("style").AsText(),
    });
    return table;
}

MemberTable const& UIPopupPreset::Members()
{
    // A member can be renamed freely, but not its key, which is what the data uses.
    static auto const table = MemberTable::Of<UIPopupPreset>({
        Field<&UIPopupPreset::Id>("id"),
        Field<&UIPopupPreset::HeadlineText>("headlineText"),
        Field<&UIPopupPreset::ContentText>("contentText"),
        Field<&UIPopupPreset::AndroidHeadlineOverride>("androidHeadlineOverride"),
        Field<&UIPopupPreset::AndroidContentOverride>("androidContentOverride"),
        Field<&UIPopupPreset::Buttons>("buttons"),
        Field<&UIPopupPreset::Image>("image"),
        Field<&UIPopupPreset::PopupImageSizeOverride>("popupImageSizeOverride"),
        Field<&UIPopupPreset::ImageRGBA>("imageRGBA"),
        Field<&UIPopupPreset::BackGroundRGBA>("backGroundRGBA"),
        Field<&UIPopupPreset::TitleRGBA>("titleRGBA"),
        Field<&UIPopupPreset::TextRGBA>("textRGBA"),
        Field<&UIPopupPreset::SecondaryBackGroundRGBA>("secondaryBackGroundRGBA"),
        Field<&UIPopupPreset::CancelTextRGBA>("cancelTextRGBA"),
        Field<&UIPopupPreset::PopupPosition>("popupPosition").AsText(),
        Field<&UIPopupPreset::Dimmer>("dimmer"),
    });
    return table;
}

}
