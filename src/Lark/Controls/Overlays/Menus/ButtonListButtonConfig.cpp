/*
 * Supplies ready-made menu rows from a JSON catalogue that is read once, on first use. Get looks
 * up a row by its kind and returns a copy completed with the caller's callback and selection. The
 * member tables name the fields of a catalogue entry and of a row, and the name tables pair the
 * enumerators with their texts.
 */
#include "Lark/Controls/Overlays/Menus/ButtonListButtonConfig.h"

#include <algorithm>
#include <vector>

#include "Core/EnumNames.h"
#include "Core/IOUtils.h"
#include "Core/Json.h"
#include "Core/Log.h"
#include "Core/MemberTable.h"
#include "Stage/Resources.h"
#include "Stage/Templates/TextForms.h"

namespace Lark::Controls {

namespace {

// One catalogue entry. Its own Type is the key that Get searches for, while the Type inside Base
// is a ButtonType and decides how the row looks.
struct ButtonListButtonBase {
    ButtonListType Type{};
    ButtonListButtonConfig Base;

    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<ButtonListButtonBase>({
            Field<&ButtonListButtonBase::Type>(),
            Field<&ButtonListButtonBase::Base>(),
        });
        return table;
    }
};

std::vector<ButtonListButtonBase> const& Catalogue()
{
    // A static initialised by a lambda: the first call reads the file, later ones return the same
    // list, so changes to the file show only after a restart.
    static auto const bases = [] {
        auto result = Json::Read<std::vector<ButtonListButtonBase>>(
            Stage::Resources::Read(Stage::Resources::Find("ButtonListButtons.json")));
        if (result.HasError())
            result.Error()->DebugLog("ButtonListHelper");
        // A failed read is logged and leaves an empty list for the rest of the run, so Get then
        // returns nullopt for every kind.
        return result.HasError() ? std::vector<ButtonListButtonBase>() : result.Value();
    }();
    return bases;
}

}

std::optional<ButtonListButtonConfig> ButtonListHelper::Get(
    ButtonListType type, std::function<void(bool)> callback, bool isSelected)
{
    // Compares the Type of the entries in order, so the first of two entries with the same kind
    // wins.
    auto const base = std::ranges::find(Catalogue(), type, &ButtonListButtonBase::Type);
    if (base == Catalogue().end())
        return std::nullopt;
    // A copy, because the catalogue is shared and constant while callback and selection belong to
    // one menu.
    auto button = base->Base;
    button.OnClickCallback = std::move(callback);
    button.Selected = isSelected;
    return button;
}

MemberTable const& ButtonListButtonConfig::Members()
{
    // Selected and OnClickCallback aren't listed, as they depend on the moment and are set in
    // code.
    static auto const table = MemberTable::Of<ButtonListButtonConfig>({
        Field<&ButtonListButtonConfig::Type>(),
        Field<&ButtonListButtonConfig::Term>(),
        Field<&ButtonListButtonConfig::Sprite>(),
        Field<&ButtonListButtonConfig::SpriteColor>(),
        Field<&ButtonListButtonConfig::InfoKey>(),
        Field<&ButtonListButtonConfig::FontColor>(),
    });
    return table;
}

// The parameter has no name because it only selects the overload; its value isn't used.
EnumNames const& NamesOf(ButtonType)
{
    using enum ButtonType;
    static EnumNames const names{{"Regular", Regular}, {"Toggle", Toggle}, {"BigButton", BigButton},
        {"Statistics", Statistics}, {"TextElement", TextElement}, {"Confirm", Confirm}, {"Spacer", Spacer},
        {"ChatUser", ChatUser}, {"ArrowButton", ArrowButton}, {"LightToggle", LightToggle},
        {"RegularNoAutoClose", RegularNoAutoClose}, {"Disabled", Disabled}, {"Radio", Radio}};
    return names;
}

EnumNames const& NamesOf(ButtonListType)
{
    using enum ButtonListType;
    // Pairs names with enumerators and doesn't rely on position: the values jump from
    // RemoveFollow, 16, to ChatReply, 19, so ChatReply stands at index 17 here. A new enumerator
    // needs its own entry.
    static EnumNames const names{{"ViewAvatarImage", ViewAvatarImage}, {"ViewCoverPhoto", ViewCoverPhoto},
        {"UpdateAvatarImage", UpdateAvatarImage}, {"UpdateCoverPhoto", UpdateCoverPhoto},
        {"RemovePicture", RemovePicture}, {"Favorite", Favorite}, {"RemoveFavorite", RemoveFavorite},
        {"StartConversation", StartConversation}, {"RemoveFriend", RemoveFriend}, {"ReportAccount", ReportAccount},
        {"Block", Block}, {"SharePost", SharePost}, {"ReportPost", ReportPost}, {"DeletePost", DeletePost},
        {"CancelFriendRequest", CancelFriendRequest}, {"SendFriendRequest", SendFriendRequest},
        {"RemoveFollow", RemoveFollow}, {"ChatReply", ChatReply}, {"ChatCopy", ChatCopy}, {"ChatEdit", ChatEdit},
        {"ChatDelete", ChatDelete}, {"ChatShare", ChatShare}, {"ChatUser", ChatUser},
        {"RandomizeTeams", RandomizeTeams}, {"RemoveAllTeams", RemoveAllTeams}, {"HideFullTeams", HideFullTeams},
        {"HideFullGroups", HideFullGroups}, {"AdjustGroupSize", AdjustGroupSize}, {"RemoveAllGroups", RemoveAllGroups},
        {"LeaveTournament", LeaveTournament}, {"Follow", Follow}, {"UnblockAccount", UnblockAccount},
        {"RejectFriendRequest", RejectFriendRequest}, {"Support", Support},
        {"AcceptFriendRequest", AcceptFriendRequest}, {"ChoosePicFromCameraRoll", ChoosePicFromCameraRoll},
        {"TakePicture", TakePicture}, {"ScoresAndStats", ScoresAndStats}, {"GameSettings", GameSettings},
        {"DeleteRound", DeleteRound}, {"ScoresAndStatsDisabled", ScoresAndStatsDisabled},
        {"GameSettingsDisabled", GameSettingsDisabled}, {"DeleteRoundDisabled", DeleteRoundDisabled},
        {"EditCourseReview", EditCourseReview}, {"DeleteCourseReview", DeleteCourseReview}, {"TakeVideo", TakeVideo}};
    return names;
}

}
