#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Core/Error.h"
#include "Core/Task.h"
#include "Lark/Api/Model/User.h"
#include "Lark/Social/Model/CommunityList.h"
#include "Stage/Color.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Game {
class Player;
}

namespace Lark::Media {
class UserAvatar;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Social {

struct UserRowOptions {
    std::string SearchTerm; // Kept for the search screen when the profile is opened.
    bool ShowDivider = true;
    bool ShowOrganizerLabel = false;
};

// A golfer in any list of people, with the buttons that change the relationship: resources/Controls/UserRow.xml. A list
// fills it with SetUserData and may then choose other buttons. Lists learn of changes from CommunityAPI.
class UserElement : public Stage::Component {
public:
    enum class SubmenuType { None = 0, Friend = 1, Follower = 2, Followee = 3, SentFriendRequest = 4 };

    static MemberTable const& Members();

    static std::string HomeClubOf(Api::User const& user); // From the catalogue if the record has only its id.

    // Filling leaves these as they are. The kind of list decides what the remove button does.
    bool IsProfileClickDisabled = false;
    bool IsFriendsList = false;
    bool IsFollowersList = false;
    bool IsFollowingList = false;

    void SetUserData(Api::UserObjectPtr user, UserRowOptions options = {});
    void SetUserData(Api::User user, UserRowOptions options = {});
    void SetUserData(
        Game::Player const& player, std::optional<float> hcp, std::string teeboxName, UserRowOptions options = {});
    void RefreshData(); // From the cached community. Forgets which buttons the list has chosen.
    void Reset();
    int64_t UserId() const { return _legacyUser ? _legacyUser->UserId : 0; }

    void ShowStartFollowingButton(bool show);
    void ShowBeFriendsButton(bool show, int64_t userId); // Never for a friend, or for somebody who has been asked.
    void ShowPendingActionsButton(bool show); // Hiding them shows the check mark.
    void ShowOkMarkButton(bool show);
    void ShowBlockButton(bool show);
    void ShowRemoveButton(bool show);
    void ShowSubmenu(SubmenuType type);
    void SetFriendsAndFollowersButtons(bool showBeFriends, bool showFollow, bool followInstead);
    void SetFavoriteStar(bool isFavorite);
    void SetColor(Stage::Color color); // Of the name, until the next filling.

protected:
    void OnCreate() override;

private:
    void ProfileImageClicked();
    Task<> StartFollowButtonPressed();
    Task<> BeFriendsButtonPressed();
    Task<> AcceptFollowerButtonPressed();
    Task<> RejectFollowerButtonPressed();
    Task<> OnClick_ChangeBlockStatus();
    Task<> RemoveButtonPressed();
    void OnClick_OpenSubMenu();

    void SetRelationships();
    void SetInfoTexts();
    void SetAsBlockListCell();
    void HideAllButtons();
    void ShowBlockStatus();
    Api::UserType GetUserType() const;
    std::string HomeClub() const;
    Task<ErrorPtr> Change(RelationshipAction action);
    Task<> AnswerRequest(std::optional<RelationshipAction> action);

    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Label> _nameLabel;
    Handle<Stage::Label> _infoLabel;
    Handle<Stage::Label> _clubText; // A template with it shows the club here and not beside the handicap.
    Handle<Stage::Node> _organizerLabel;
    Handle<Stage::Node> _favoriteStar;
    Handle<Stage::Node> _removeButtonContainer;
    Handle<Stage::Node> _startFollowContainer;
    Handle<Stage::Node> _beFriendsContainer;
    Handle<Stage::Node> _pendingActionsContainer;
    Handle<Stage::Node> _okMarkButton;
    Handle<Stage::Node> _sentText;
    Handle<Stage::Node> _submenuButton;
    Handle<Stage::Node> _blockButton;
    Handle<Stage::Label> _blockButtonText;
    Handle<Stage::Node> _bottomDivider;
    std::string _analyticsSource = "UserElement";

    Api::UserObjectPtr _legacyUser; // Always set while the row is filled.
    std::optional<Api::User> _user; // If it was filled from the short record.
    std::string _teebox;
    UserRowOptions _options;
    bool _followInstead = false;
    SubmenuType _submenuType = SubmenuType::None;
    Stage::Color _nameColor;
    Stage::LatestLoad _change{this, Stage::LatestLoad::Until::Released};
};

}
