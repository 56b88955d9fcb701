/*
 * Shows one golfer in a list row, with the buttons that fit the relationship to the signed-in
 * user. The SetUserData overloads reset the row, store the golfer and options, and let RefreshData
 * choose between a temporary, a blocked and a normal look. _legacyUser is the record the row
 * depends on; _user is set only when an Api::User was given, and is then preferred for type, club
 * and permissions. Most presses go through Change and then adjust the buttons by hand, while
 * removal and the submenu work on copies that may outlast the binding.
 */
#include "Lark/Social/Screens/UserElement.h"

#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Device/Haptics.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Model/UserPlayers.h"
#include "Lark/Api/UserExtensions.h"
#include "Lark/Api/UserObjectExtensions.h"
#include "Lark/Chat/Services/ConversationManager.h"
#include "Lark/Controls/Overlays/Menus/BottomMenuOverlay.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Social/Services/Relationships.h"
#include "Lark/Storage/MemoryCache.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Social {

using Api::UserObjectPtr;
using Api::UserType;
using Controls::ButtonListType;
using Handicaps::Handicap;
using Shell::PopupManager;
using Stage::SceneNodeExtensions::SetActiveIfNeeded;
using Texts::ScriptLocalization::Get;
using enum RelationshipAction;

namespace {

void Buzz() { Device::IHaptic::Get().SetHaptic(Device::HapticType::Light); }

bool IsBusiness(UserType type) { return type == UserType::Business || type == UserType::SpecialBusiness; }

// It takes the golfer with it: the row may show somebody else before it ends.
Task<> ConfirmAndSend(
    std::vector<RelationshipAction> actions, UserObjectPtr user, std::string source, Task<bool> question)
{
    bool const isConfirmed = co_await question;
    if (!isConfirmed)
        co_return;
    // Sent one at a time in the given order, and the first failure stops the rest. After a failed
    // Reject, a Remove that follows it is not sent.
    for (auto const action : actions) {
        auto const changed = co_await Relationships::Change(action, user, source);
        if (changed.HasError())
            co_return;
    }
}

// Takes the bare id instead of the row, since the submenu starts this without waiting for it.
Task<> StartConversation(int64_t userId)
{
    auto const opened =
        co_await Services::Need<Chat::ConversationManager>().OpenConversation(userId, /*clearRouteHistory=*/false);
    PopupManager::Error(opened.Error());
}

}

// Keeps the colour the label starts with, so that Reset can undo a SetColor made for an earlier
// golfer.
void UserElement::OnCreate() { _nameColor = _nameLabel->Color(); }

void UserElement::SetUserData(UserObjectPtr user, UserRowOptions options)
{
    // Has to come first: it also clears _user, which would otherwise still describe the previous
    // golfer beside the new _legacyUser.
    Reset();
    _legacyUser = std::move(user);
    _options = std::move(options);
    RefreshData();
}

void UserElement::SetUserData(Api::User user, UserRowOptions options)
{
    Reset();
    // Change and the blocked look work on this converted record, so the viewer's block is written
    // into its status. The move into _user comes after, because these lines still read the user.
    _legacyUser = Api::UserExtensions::ConvertToUserObject(user);
    if (user.Viewer.HasBlocked)
        _legacyUser->Status = Api::UserStatus::Blocked;
    _user = std::move(user);
    _options = std::move(options);
    RefreshData();
}

void UserElement::SetUserData(
    Game::Player const& player, std::optional<float> hcp, std::string teeboxName, UserRowOptions options)
{
    auto user = Api::ConvertToUser(player);
    // A handicap that was passed in wins; without one the player's own stays.
    user.Hcp = hcp.value_or(user.Hcp);
    SetUserData(std::move(user), std::move(options));
    // Set after the call above, whose Reset clears it. That call has already drawn the texts, so a
    // second refresh is needed to show the tee.
    _teebox = std::move(teeboxName);
    RefreshData();
}

void UserElement::Reset()
{
    // The wait for a running change is dropped, so that its answer does not alter the buttons of
    // the next golfer.
    _change.Cancel();
    HideAllButtons();
    _avatar->Clear();
    _teebox.clear();
    _legacyUser.reset();
    _user.reset();
    _followInstead = false;
    _organizerLabel->SetActive(false);
    SetFavoriteStar(false);
    SetColor(_nameColor);
}

void UserElement::RefreshData()
{
    HideAllButtons();
    // A row bound to a null user ends here, with its buttons hidden.
    if (!_legacyUser)
        return;
    if (_user)
        _avatar->Setup(&*_user);
    else
        _avatar->Setup(_legacyUser);
    _nameLabel->SetText(Texts::Outside(_legacyUser->FullName()));
    // The label needs an Api::User; a row bound to a UserObject does not show it, even if the
    // option is set.
    _organizerLabel->SetActive(_user && _options.ShowOrganizerLabel);
    _bottomDivider->SetActive(_options.ShowDivider);
    // Not each branch below fills this label, so the former club is wiped first.
    if (_clubText)
        _clubText->SetText("");
    // Tested before the block. A temporary golfer gets a handicap and none of the relationship
    // buttons.
    if (_legacyUser->IsTemporary) {
        _infoLabel->SetText("HCP " + Handicap::HcpToUserString(_legacyUser->Hcp, "N1"));
    } else if (_legacyUser->IsBlocked()) {
        SetAsBlockListCell();
    } else {
        SetRelationships();
        SetInfoTexts();
    }
    // Runs after all branches, so a label left empty, such as the info of a business, takes no
    // part in the row. The club label may be missing, hence the test.
    for (auto const label : {_infoLabel.Get(), _clubText.Get()}) {
        if (label)
            label->GetNode()->SetActive(!label->Text().empty());
    }
}

void UserElement::SetRelationships()
{
    auto const self = Shell::SignedInUser();
    // False in just one case: the golfer is ordinary and the signed-in user is a business. With
    // nobody signed in it is true.
    bool const mayAsk = GetUserType() != UserType::Ordinary || !self || !self->IsBusinessUser();
    ShowStartFollowingButton(
        _user ? CommunityAPI::IsFollowable(*_user) : CommunityAPI::IsFollowable(_legacyUser.get()));
    ShowBeFriendsButton(
        mayAsk && (_user ? CommunityAPI::IsFriendable(*_user) : CommunityAPI::IsFriendable(_legacyUser.get())),
        UserId());
    SetFavoriteStar(CommunityAPI::IsFavorite(UserId()));
    // The same request that brings up this mark hides the be-friends button above, so the two do
    // not show together here.
    ShowOkMarkButton(CommunityAPI::HasFriendRequest(UserId()));
}

void UserElement::SetInfoTexts()
{
    auto const number = Handicap::HcpToUserString(_legacyUser->Hcp, "N1");
    auto const hcp = "HCP " + number;
    auto const club = Text::IsBlank(HomeClub()) ? "" : Texts::Outside(HomeClub());
    // The first match wins. A business shows neither handicap nor club. With a club label, the
    // club goes there and the info reads "HCP n" or "HCP n | tee". Without that label it reads
    // "HCP n | club", and the playing handicap appears only if there is no club either.
    if (IsBusiness(GetUserType())) {
        _infoLabel->SetText("");
    } else if (_clubText) {
        _clubText->SetText(club);
        _infoLabel->SetText(Text::IsBlank(_teebox) ? hcp : hcp + " | " + Texts::Outside(_teebox));
    } else if (!club.empty()) {
        _infoLabel->SetText(hcp + " | " + club);
    } else if (auto const playing = _legacyUser->PlayingHandicap) {
        _infoLabel->SetText(
            Get("UserElement_1") + " " + number + " / " + Handicap::PlayingHcpToString(float(*playing)));
    } else {
        _infoLabel->SetText(hcp);
    }
}

UserType UserElement::GetUserType() const
{
    // A row without a golfer counts as ordinary.
    return _user ? _user->GetUserType() : _legacyUser ? _legacyUser->GetUserType() : UserType::Ordinary;
}

std::string UserElement::HomeClub() const
{
    // Needs a bound row: without _user it reads through _legacyUser untested.
    return _user ? HomeClubOf(*_user) : Api::UserObjectExtensions::GetHomeClubName(*_legacyUser);
}

std::string UserElement::HomeClubOf(Api::User const& user)
{
    // An empty name is returned as it is when the club id is below 1, since there is then nothing
    // to look up.
    if (auto name = Api::UserExtensions::GetHomeClubName(user); !name.empty() || user.HomeClub.Id < 1)
        return name;
    // Falls back on the course found under the club's id, for instance "42" for id 42, and on an
    // empty text if there is none.
    auto const course = Services::Need<Courses::CourseAPI>().GetByClubId(std::to_string(user.HomeClub.Id));
    return course ? course->ClubName : "";
}

void UserElement::ShowStartFollowingButton(bool show) { SetActiveIfNeeded(_startFollowContainer, show); }
void UserElement::ShowOkMarkButton(bool show) { SetActiveIfNeeded(_okMarkButton, show); }
void UserElement::SetFavoriteStar(bool isFavorite) { SetActiveIfNeeded(_favoriteStar, isFavorite); }
void UserElement::SetColor(Stage::Color color) { _nameLabel->SetColor(color); }

void UserElement::ShowBeFriendsButton(bool show, int64_t userId)
{
    // The caller's wish is not enough: a request already sent or an existing friendship keeps the
    // button hidden.
    SetActiveIfNeeded(
        _beFriendsContainer, show && !CommunityAPI::HasFriendRequest(userId) && !CommunityAPI::IsFriend(userId));
}

void UserElement::ShowPendingActionsButton(bool show)
{
    // False means answered, not just hidden, because it brings up the OK mark. HideAllButtons
    // therefore switches the container off itself instead of calling this.
    if (show)
        SetActiveIfNeeded(_beFriendsContainer, false);
    else
        ShowOkMarkButton(true);
    _pendingActionsContainer->SetActive(show);
}

void UserElement::ShowBlockButton(bool show)
{
    SetActiveIfNeeded(_blockButton, show);
    ShowBlockStatus();
}

void UserElement::ShowBlockStatus()
{
    // The caption names what a press will do, not the present state.
    if (_blockButtonText && _legacyUser)
        _blockButtonText->SetTerm(_legacyUser->IsBlocked() ? "Unblock" : "Block");
}

void UserElement::ShowRemoveButton(bool show)
{
    // A special business does not get this button, whatever the caller asks for.
    _removeButtonContainer->SetActive(show && GetUserType() != UserType::SpecialBusiness);
}

void UserElement::ShowSubmenu(SubmenuType type)
{
    // Kept because OnClick_OpenSubMenu builds its rows from it. None hides the button and makes
    // that click do nothing.
    _submenuType = type;
    _submenuButton->SetActive(type != SubmenuType::None);
}

void UserElement::SetFriendsAndFollowersButtons(bool showBeFriends, bool showFollow, bool followInstead)
{
    // Turns the be-friends button into one that sends Follow. It holds until the next call or
    // Reset.
    _followInstead = followInstead;
    ShowStartFollowingButton(showFollow);
    // Sets the container directly, past the request and friendship checks in ShowBeFriendsButton.
    SetActiveIfNeeded(_beFriendsContainer, showBeFriends);
}

void UserElement::HideAllButtons()
{
    for (auto const& node : {_removeButtonContainer, _startFollowContainer, _beFriendsContainer,
             _pendingActionsContainer, _okMarkButton, _blockButton, _sentText})
        SetActiveIfNeeded(node, false);
    // This forgets the submenu type as well, so after a RefreshData the submenu has to be chosen
    // again.
    ShowSubmenu(SubmenuType::None);
}

void UserElement::SetAsBlockListCell()
{
    HideAllButtons();
    _infoLabel->SetText("");
    _infoLabel->GetNode()->SetActive(false);
    // ProfileImageClicked stores a search term that isn't empty; with this cleared, a tap on a
    // blocked golfer stores none.
    _options.SearchTerm.clear();
    ShowBlockButton(true);
}

Task<ErrorPtr> UserElement::Change(RelationshipAction action)
{
    // Going through _change lets Reset drop the wait when the row is bound to somebody else. A
    // null error means success.
    auto const changed = co_await _change.Also(Relationships::Change(action, _legacyUser, _analyticsSource));
    co_return changed.Error();
}

Task<> UserElement::StartFollowButtonPressed()
{
    auto const error = co_await Change(Follow);
    // The button goes after a success and comes back after a failure.
    ShowStartFollowingButton(bool(error));
}

Task<> UserElement::BeFriendsButtonPressed()
{
    if (!_legacyUser) {
        PopupManager::Error(Get("UserElement_Error"));
        Analytics::Log("Error_Popups_OffCourse", {{"event_action", "UserElement_BeFriendsButton"}});
        co_return;
    }
    // In follow mode the same button sends no friend request, so none is logged.
    if (!_followInstead)
        Analytics::Log("SendFriendRequestButton", {{"source", _analyticsSource}});
    Buzz();
    auto const error = co_await Change(_followInstead ? Follow : Request);
    if (error)
        co_return;
    // Reached only on success. The flag is passed on unchanged, since this call would otherwise
    // overwrite it.
    SetFriendsAndFollowersButtons(/*showBeFriends=*/false, /*showFollow=*/false, _followInstead);
    ShowOkMarkButton(true);
    SetActiveIfNeeded(_sentText, true);
}

Task<> UserElement::AcceptFollowerButtonPressed()
{
    // Without a request from this golfer there is nothing to accept, and AnswerRequest reports an
    // error instead.
    bool const hasAsked = _legacyUser && _legacyUser->HasRequestedMyFriendship;
    return AnswerRequest(hasAsked ? std::optional(Accept) : std::nullopt);
}

Task<> UserElement::RejectFollowerButtonPressed()
{
    // Their request is rejected, one's own is cancelled. If both exist, theirs is dealt with and
    // the own one stays.
    if (_legacyUser && _legacyUser->HasRequestedMyFriendship)
        return AnswerRequest(Reject);
    return AnswerRequest(_legacyUser && _legacyUser->HasFriendRequest ? std::optional(Cancel) : std::nullopt);
}

Task<> UserElement::AnswerRequest(std::optional<RelationshipAction> action)
{
    if (!_legacyUser)
        co_return;
    Buzz();
    // A row without a golfer has already returned silently; a golfer without a matching request
    // gets the error popup.
    if (!action) {
        PopupManager::Error(Error::UnknownError());
        Analytics::LogError(Error::UnknownError());
        co_return;
    }
    auto const error = co_await Change(*action);
    // After a failure the pending buttons stay, so the user can try again.
    if (!error)
        ShowPendingActionsButton(false);
}

Task<> UserElement::OnClick_ChangeBlockStatus()
{
    if (!_legacyUser)
        co_return;
    Buzz();
    (void)co_await Change(_legacyUser->IsBlocked() ? Unblock : Block);
    // Runs after a failure too, and reads the caption from the golfer's status anew.
    ShowBlockStatus();
}

Task<> UserElement::RemoveButtonPressed()
{
    // The list flags decide what removing means, so a row in none of the three lists does nothing.
    if (!_legacyUser || !(IsFriendsList || IsFollowersList || IsFollowingList))
        co_return;
    // In the friends list a plain friend gives {Remove}. In the following list, somebody who also
    // follows back gives {Unfollow, Block}, and otherwise just {Unfollow}. The followers list
    // gives {Block}.
    std::vector<RelationshipAction> actions;
    if (IsFriendsList && _legacyUser->HasRequestedMyFriendship)
        actions.push_back(Reject);
    if (IsFriendsList && _legacyUser->HasFriendRequest)
        actions.push_back(Cancel);
    if (IsFriendsList && CommunityAPI::IsFriend(UserId()))
        actions.push_back(Remove);
    if (IsFollowingList && CommunityAPI::IsFollowed(UserId()))
        actions.push_back(Unfollow);
    if (IsFollowersList || (IsFollowingList && CommunityAPI::IsFollower(UserId())))
        actions.push_back(Block);
    // A request not yet answered has its own wording, so it is tested before the general text of
    // the friends list.
    auto const text = IsFriendsList && _legacyUser->HasFriendRequest ? Get("RemoveFriendRequest_ConfirmationText")
        : IsFriendsList                                              ? Get("RemoveFriend_ConfirmationText")
        : IsFollowersList                                            ? Get("RemoveFollower_ConfirmationText")
                                                                     : Get("RemoveFollowing_ConfirmationText");
    // The question may stay open while the row is bound anew, so this gets the golfer and source
    // as arguments and bypasses Change, whose wait Reset drops.
    TaskUtils::Forget(
        ConfirmAndSend(actions, _legacyUser, _analyticsSource, PopupManager::Confirm(Get("Confirm"), text)));
}

void UserElement::OnClick_OpenSubMenu()
{
    if (!_legacyUser || _submenuType == SubmenuType::None)
        return;
    Buzz();
    // The menu's rows may be tapped when this row already shows another golfer, so they capture
    // these copies and not the fields.
    auto const user = _legacyUser;
    auto const source = _analyticsSource;
    std::vector<Controls::ButtonListButtonConfig> rows;
    // A type for which the helper gives no row is left out of the menu.
    auto const offer = [&rows](ButtonListType type, auto action) {
        if (auto row = Controls::ButtonListHelper::Get(type, [action](bool) { action(); }))
            rows.push_back(std::move(*row));
    };
    auto const offerChange = [&](ButtonListType type, RelationshipAction action) {
        offer(type, [=] { TaskUtils::Forget(Relationships::Change(action, user, source)); });
    };

    // A friend gets the favourite switch, a follower not yet asked can be asked. A follower
    // already asked falls through to Cancel, as does a sent request, while a followee gets none of
    // these.
    if (_submenuType == SubmenuType::Friend) {
        if (CommunityAPI::IsFavorite(UserId()))
            offerChange(ButtonListType::RemoveFavorite, Unfavorite);
        else
            offerChange(ButtonListType::Favorite, Favorite);
    } else if (_submenuType == SubmenuType::Follower && !CommunityAPI::HasFriendRequest(UserId())) {
        offerChange(ButtonListType::SendFriendRequest, Request);
    } else if (_submenuType != SubmenuType::Followee) {
        offerChange(ButtonListType::CancelFriendRequest, Cancel);
    }
    // For a sent request, Cancel stays the only row.
    if (_submenuType != SubmenuType::SentFriendRequest) {
        offer(ButtonListType::StartConversation, [user] { TaskUtils::Forget(StartConversation(user->UserId)); });
        // A friend that is a business is the one case here without the report row.
        if (_submenuType != SubmenuType::Friend || !IsBusiness(GetUserType()))
            offer(ButtonListType::ReportAccount,
                [user] { Shell::Router::Next("/issuereport/" + std::to_string(user->UserId) + "/User"); });
        // Blocking a friend asks for confirmation first; in the other menus the tap sends it at
        // once.
        if (_submenuType == SubmenuType::Friend) {
            offer(ButtonListType::Block, [=] {
                TaskUtils::Forget(ConfirmAndSend({Block}, user, source,
                    PopupManager::Confirm(Get("BlockAccount"), Get("BlockAccount_Confirmation_Description"),
                        Get("Block"), Get("Cancel"))));
            });
        } else {
            offerChange(ButtonListType::Block, Block);
        }
    }
    if (_submenuType == SubmenuType::Followee)
        offerChange(ButtonListType::RemoveFollow, Unfollow);
    Controls::BottomMenuOverlay::Open("", /*showCloseButton=*/false, rows);
}

void UserElement::ProfileImageClicked()
{
    if (IsProfileClickDisabled || !_legacyUser)
        return;
    Buzz();
    // Stored before the test for one's own row, so a tap on oneself remembers the search too.
    if (!_options.SearchTerm.empty())
        Storage::MemoryCache::Set("lastUserSearchTerm", _options.SearchTerm);
    if (UserId() == Shell::SignedInUserId())
        return;
    // Deleted is tested before temporary, so a golfer who is both gets the deleted text. Neither
    // kind leads to a profile.
    if (_user ? _user->IsInactive : _legacyUser->IsDeleted())
        TaskUtils::Forget(PopupManager::Ok(Get("Popup_DeletedUser_Title"), Get("Popup_DeletedUser_Content")));
    else if (_legacyUser->IsTemporary)
        TaskUtils::Forget(PopupManager::Ok(Get("Popup_TempPlayer_Title"), Get("Popup_TempPlayer_Content")));
    else
        Shell::Router::Next("/profile/" + std::to_string(UserId()));
}

MemberTable const& UserElement::Members()
{
    // A template may lack the fields marked Optional, which is why _clubText and _blockButtonText
    // are tested before use.
    static auto const table = MemberTable::Of<UserElement>({
        Field<&UserElement::_avatar>(),
        Field<&UserElement::_nameLabel>(),
        Field<&UserElement::_infoLabel>(),
        Field<&UserElement::_clubText>().Optional(),
        Field<&UserElement::_organizerLabel>(),
        Field<&UserElement::_favoriteStar>().Optional(),
        Field<&UserElement::_removeButtonContainer>(),
        Field<&UserElement::_startFollowContainer>().Optional(),
        Field<&UserElement::_beFriendsContainer>().Optional(),
        Field<&UserElement::_pendingActionsContainer>(),
        Field<&UserElement::_okMarkButton>().Optional(),
        Field<&UserElement::_sentText>().Optional(),
        Field<&UserElement::_submenuButton>(),
        Field<&UserElement::_blockButton>().Optional(),
        Field<&UserElement::_blockButtonText>().Optional(),
        Field<&UserElement::_bottomDivider>(),
        Field<&UserElement::_analyticsSource>(),
        Handler<&UserElement::ProfileImageClicked>(),
        Handler<&UserElement::StartFollowButtonPressed>(),
        Handler<&UserElement::BeFriendsButtonPressed>(),
        Handler<&UserElement::AcceptFollowerButtonPressed>(),
        Handler<&UserElement::RejectFollowerButtonPressed>(),
        Handler<&UserElement::OnClick_ChangeBlockStatus>(),
        Handler<&UserElement::RemoveButtonPressed>(),
        Handler<&UserElement::OnClick_OpenSubMenu>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<UserElement>("UserElement");

}
