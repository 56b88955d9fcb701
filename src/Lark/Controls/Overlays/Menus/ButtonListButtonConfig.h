#pragma once

#include <functional>
#include <optional>
#include <string>

#include "Core/Record.h"
#include "Stage/Color.h"

namespace Lark::Controls {

// The kinds of rows in a menu.
enum class ButtonType {
    Regular,
    Toggle,
    BigButton,
    Statistics,
    TextElement,
    Confirm,
    Spacer,
    ChatUser,
    ArrowButton,
    LightToggle,
    RegularNoAutoClose, // Leaves the menu open.
    Disabled,
    Radio,
};
EnumNames const& NamesOf(ButtonType);

// One row of a menu.
struct ButtonListButtonConfig {
    ButtonType Type = ButtonType::Regular;
    std::string Term;
    std::string Sprite; // Name of an icon; may be empty.
    std::optional<Stage::Color> SpriteColor;
    bool Selected = false; // A toggle is on; other rows have a tick.
    std::string InfoKey;   // Popup behind the info button of a toggle.
    std::function<void(bool)> OnClickCallback; // Gets true, or the state of a toggle.
    std::optional<Stage::Color> FontColor;

    static MemberTable const& Members();
};

// The rows that many menus share. Their texts, icons and colours are in resources/ButtonListButtons.json.
enum class ButtonListType {
    ViewAvatarImage = 0,
    ViewCoverPhoto = 1,
    UpdateAvatarImage = 2,
    UpdateCoverPhoto = 3,
    RemovePicture = 4,
    Favorite = 5,
    RemoveFavorite = 6,
    StartConversation = 7,
    RemoveFriend = 8,
    ReportAccount = 9,
    Block = 10,
    SharePost = 11,
    ReportPost = 12,
    DeletePost = 13,
    CancelFriendRequest = 14,
    SendFriendRequest = 15,
    RemoveFollow = 16,
    ChatReply = 19,
    ChatCopy = 20,
    ChatEdit = 21,
    ChatDelete = 22,
    ChatShare = 23,
    ChatUser = 24,
    RandomizeTeams = 25,
    RemoveAllTeams = 26,
    HideFullTeams = 27,
    HideFullGroups = 28,
    AdjustGroupSize = 29,
    RemoveAllGroups = 30,
    LeaveTournament = 31,
    Follow = 32,
    UnblockAccount = 33,
    RejectFriendRequest = 34,
    Support = 35,
    AcceptFriendRequest = 36,
    ChoosePicFromCameraRoll = 37,
    TakePicture = 38,
    ScoresAndStats = 39,
    GameSettings = 40,
    DeleteRound = 41,
    ScoresAndStatsDisabled = 42,
    GameSettingsDisabled = 43,
    DeleteRoundDisabled = 44,
    EditCourseReview = 45,
    DeleteCourseReview = 46,
    TakeVideo = 47,
};
EnumNames const& NamesOf(ButtonListType);

namespace ButtonListHelper {

// Nullopt when there is no such row.
std::optional<ButtonListButtonConfig> Get(
    ButtonListType type, std::function<void(bool)> callback, bool isSelected = false);

}

}
