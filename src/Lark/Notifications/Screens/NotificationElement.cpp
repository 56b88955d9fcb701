/*
 * Shows one notification as a row and carries out what its buttons and links offer. SetPostData
 * fills the row and can be called again with another notification, so handlers that wait for the
 * server keep the pointer they began with and check afterwards what the row shows. _isRunning
 * holds off a second answer to a friend request while the first is sent and animated, and _change
 * is that animation. Through _onLayoutChanged the row reports that its layout has changed or that
 * it should be discarded.
 */
#include "Lark/Notifications/Screens/NotificationElement.h"

#include "Core/TaskUtils.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Connection.h"
#include "Lark/Base/TimeService.h"
#include "Lark/Chat/Services/ConversationManager.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/GameSession/Services/LostRound.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Navigation/DeeplinkManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Model/Reactions.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Layout/Layout.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Notifications {

using namespace Stage;
using Social::RelationshipAction;
namespace CommunityAPI = Social::CommunityAPI;
namespace GameManager = GameSession::GameManager;
namespace TargetType = InAppNotificationTargetType;

namespace {

// Serves both as the event's name and as the source of logged errors.
constexpr char ChangesRelationship[] = "NotificationElement_SetRelationshipStatus";

void LogError(char const* action, ErrorPtr const& error, char const* reason = "")
{
    error->DebugLog("NotificationElement: ");
    Analytics::LogError(error, {{"source", action}, {"reason", reason}});
}

auto ChangeRelationship(RelationshipAction action, Api::UserObjectPtr const& sender)
{
    return CommunityAPI::ChangeRelationship(
        action, Shell::SignedInUserId(), sender, /*viaQR=*/false, /*silent=*/false, "NotificationElement");
}

std::string ShowTime(int64_t unixSeconds)
{
    // Converted to the device's time zone before it is formatted.
    auto const time = DateTime::FromUnixSeconds(double(unixSeconds));
    return Texts::Globalization::ToLocalizedDate(TimezoneUtils::ToZone(time, TimezoneUtils::DeviceZone()), "g");
}

void ShowPicture(Media::MediaCacheImage* picture, std::string const& url)
{
    // Without an address the picture is cleared as well as hidden, so that a refilled row doesn't
    // keep the previous one.
    picture->GetNode()->SetActive(!url.empty());
    if (url.empty())
        picture->Clear();
    else
        picture->SetImage(url);
}

Task<Result<Game::GameEventPtr>> LoadGame(InAppNotification const& notification)
{
    // This is no coroutine: the notification is read before the task is returned, so the reference
    // needn't outlive the call.
    GameSession::LoadOptions options{.Spectate = true};
    if (notification.Sender)
        options.PlayerId = notification.Sender->UserId;
    return GameManager::LoadById(std::to_string(notification.Round.Id), GameSession::GameIdType::Round, options);
}

// Else it tells the golfer why not.
bool MayWatch(Result<Game::GameEventPtr> const& game)
{
    using Shell::PopupManager;
    using Texts::ScriptLocalization::Get;
    constexpr char Source[] = "NotificationElement_OnClick_OpenDeeplink";
    auto& analytics = Services::Need<GameSession::GameService>().Analytics;
    // Covers a failed load and one that succeeded without a game; the latter is reported as
    // InvalidGame.
    if (!game.Value()) {
        auto const error = game.HasError() ? game.Error() : Error::InvalidGame();
        if (Api::Connection::IsMissing(*error))
            Tell(GameSession::LostRound::Deleted);
        else if (Api::Connection::IsForbidden(*error))
            PopupManager::Error(Get("NotificationPrivateGameError"));
        else
            PopupManager::Error(error);
        analytics.Error(error, {{"source", Source}, {"event_action", "GameManager_LoadGame"}});
        return false;
    }
    // A private game may be watched only by somebody who plays in it.
    if (!game.Value()->IsPrivate() || game.Value()->GetPlayer(Shell::SignedInUserId()))
        return true;
    PopupManager::Error(Get("NotificationPrivateGameError"));
    analytics.Error(Error::NoPermissions(), {{"source", Source}});
    // The game has been loaded by now, so a refusal has to clear it again.
    GameManager::Clear();
    return false;
}

}

void NotificationElement::SetPostData(InAppNotificationPtr data, LayoutChanged onLayoutChanged)
{
    _data = std::move(data);
    _onLayoutChanged = std::move(onLayoutChanged);
    // An animation left from the previous notification would go on changing the row, so it ends
    // before the new content is shown.
    _change.Kill();
    _isRunning = false;
    GetNode()->SetActive(true);
    _followButton->SetActive(false);

    Api::UserObject const* sender = nullptr;
    auto const community = CommunityAPI::SessionUserCommunity();
    // Only these two types can show the friendship buttons. For others sender stays null and both
    // groups are hidden.
    if (_data->Sender && community
        && (_data->TargetType == TargetType::Friends || _data->TargetType == TargetType::Profile)) {
        // The relationship flags are read from the user's community, matched by id, and not from
        // the sender in the notification.
        for (auto const& user : *community) {
            if (user->UserId == _data->Sender->UserId)
                sender = user.get();
        }
    }
    ShowButtons(sender && sender->HasRequestedMyFriendship, sender && (sender->IsFriend || sender->HasFriendRequest));
    ShowText();
    auto const& course = _data->Round.CourseName;
    // The course follows after a bar, and the bar is left out with it.
    _date->SetText(ShowTime(_data->Timestamp) + (course.empty() ? "" : " | " + course));
    ShowReaction();
    ShowPicture(_shoutOut.Get(), _data->ShoutOutIcon);
    ShowPicture(_preview.Get(), _data->Preview);
    SetColor(_data->IsNew);
    _avatar->Setup(_data->Sender);
    // Comes last, when the texts and the visible parts that decide the layout are set.
    Layout::Rebuild(GetNode());
}

// Call it after SetPostData, which hides the button.
void NotificationElement::OfferToFollow() { _followButton->SetActive(true); }

void NotificationElement::ShowText()
{
    auto const sender = _data->Sender;
    std::string text;
    // For user 42 the link is "user:42". OnPointerClick relies on this link to tell a tap on the
    // name from one on the rest.
    if (sender)
        text = "<color=#39a84e><b><link=\"user:" + std::to_string(sender->UserId) + "\">"
            + Texts::Outside(sender->FullName()) + "</link></b></color>";
    // Once the sender is a friend, the suffix replaces the body and the round's name. That is how
    // ShowAccepted gets its new text from the same method.
    if (sender && _data->TargetType == TargetType::Friends && CommunityAPI::IsFriend(sender->UserId))
        text += Texts::ScriptLocalization::Get("Notification_AcceptedFriendRequest_Suffix");
    else
        text += " " + Texts::Outside(_data->Body) + " <b>" + Texts::Outside(_data->Round.Name) + "</b>";
    _text->SetText(text);
    // A fade that was cut short may have left the text half transparent.
    _text->SetAlpha(1);
}

void NotificationElement::ShowReaction()
{
    // A like has its own picture; other reactions are shown as emoji text, and one without an
    // emoji shows nothing.
    bool const isLike = _data->Reaction == Social::ReactionTypes::Like;
    auto const emoji = isLike ? "" : Social::ReactionTypes::EmojiOf(_data->Reaction);
    _like->SetActive(isLike);
    _reaction->GetNode()->SetActive(!emoji.empty());
    _reaction->SetText(emoji);
}

void NotificationElement::ShowButtons(bool isRequest, bool isAccepted, float scale)
{
    // An open request takes precedence, so the two groups are never visible together.
    _requestButtons->SetActive(isRequest);
    _acceptedButtons->SetActive(isAccepted && !isRequest);
    // The scale goes to the buttons inside both groups, hidden or not.
    for (auto const group : {_requestButtons.Get(), _acceptedButtons.Get()}) {
        for (auto const& button : group->Children())
            button->SetLocalScale(scale);
    }
}

void NotificationElement::SetColor(bool isNew)
{
    // The record is shared, so the change also reaches others that hold it. Without data only the
    // look changes.
    if (_data)
        _data->IsNew = isNew; // The row may be filled again.
    _background->SetColor(Shell::ColorManager::GetColor(isNew ? "NOTIFICATION_UNREAD" : "NOTIFICATION_READ"));
    _separator->SetActive(!isNew);
    _newMark->SetActive(isNew);
}

void NotificationElement::OnDisable()
{
    // Both are reset, so that a row disabled in mid-animation accepts an answer when it is used
    // again.
    _change.Kill();
    _isRunning = false;
}

void NotificationElement::OnPointerClick(PointerEvent& event)
{
    // A link under the pointer leads to the sender's profile, and a tap anywhere else follows the
    // notification's deeplink.
    if (_text->LinkAt(event.Position).empty())
        TaskUtils::Forget(OnClick_OpenDeeplink());
    else
        OnClick_OpenSenderProfile();
}

Task<> NotificationElement::OnClick_OpenDeeplink()
{
    SetColor(false);
    // Holds the notification while the game loads, even if the row is refilled meanwhile.
    auto const data = _data;
    // A second tap during loading ends here.
    if (!data || _opening.IsWaiting())
        co_return;
    // A notification about a round follows its link only after the game has loaded and may be
    // watched. With round id 0 the link is followed directly.
    if (data->Round.IsValid()) {
        // Lives until the end of this block, so the early return ends it too.
        Shell::LoadingIndicator::Scope const loading;
        auto const game = co_await _opening.Only(LoadGame(*data));
        if (!MayWatch(game))
            co_return;
    }
    Analytics::Log("NotificationElement_OpenDeeplink", {{"deeplink", data->Deeplink}});
    Services::Need<Shell::DeeplinkManager>().OnDeeplink(data->Deeplink);
}

void NotificationElement::OnClick_OpenSenderProfile()
{
    SetColor(false);
    // The user's own name leads nowhere; sender 42 leads to "/profile/42".
    if (!_data || !_data->Sender || _data->Sender->UserId == Shell::SignedInUserId())
        return;
    auto const senderId = _data->Sender->UserId;
    Analytics::Log("NotificationElement_OpenSenderProfile", {{"target_user_id", senderId}});
    Shell::Router::Next("/profile/" + std::to_string(senderId));
}

Task<> NotificationElement::OnClick_AcceptFriendRequest() { return SetRelationshipStatus(RelationshipAction::Accept); }

Task<> NotificationElement::OnClick_DenyFriendRequest() { return SetRelationshipStatus(RelationshipAction::Reject); }

Task<> NotificationElement::OnClick_SendMessage()
{
    SetColor(false);
    if (!_data || !_data->Sender)
        co_return;
    // Copied before the wait, after which the row may hold another notification.
    auto const senderId = _data->Sender->UserId;
    Analytics::Log("NotificationElement_OpenConversation", {{"target_user_id", senderId}});
    auto const opened =
        co_await Services::Need<Chat::ConversationManager>().OpenConversation(senderId, /*clearRouteHistory=*/true);
    if (!opened.HasError())
        co_return;
    LogError("NotificationElement_OnClick_SendMessage", opened.Error());
    Shell::PopupManager::Error(opened.Error());
}

Task<> NotificationElement::OnClick_StartFollow()
{
    constexpr char Source[] = "NotificationElement_OnClick_StartFollow";
    SetColor(false);
    // Hidden at once, so that it can't be tapped again while the request runs. Only a failure
    // brings it back.
    _followButton->SetActive(false);
    auto const data = _data;
    if (!data || !data->HasContent() || !data->Sender) {
        LogError(Source, Error::InvalidParameters(), "No content");
        co_return;
    }
    Analytics::Log("NotificationElement_StartFollow", {{"target_user_id", data->Sender->UserId}});
    auto const changed = co_await ChangeRelationship(RelationshipAction::Follow, data->Sender);
    if (!changed.HasError())
        co_return;
    LogError(Source, changed.Error());
    // Compares the pointers: a row refilled in the meantime keeps the button state that it was
    // given.
    if (_data == data)
        OfferToFollow();
}

Task<> NotificationElement::SetRelationshipStatus(RelationshipAction action)
{
    SetColor(false);
    auto const data = _data;
    // Kept along with the data, because refilling the row replaces the callback too.
    auto const onLayoutChanged = _onLayoutChanged;
    if (!data || !data->HasContent()) {
        LogError(ChangesRelationship, Error::InvalidParameters(), "No content");
        co_return;
    }
    if (!data->Sender || data->Sender->UserId == 0) {
        LogError(ChangesRelationship, Error::InvalidParameters(), "Invalid sender");
        co_return;
    }
    // Stays set from the request until its animation is over, so a quick second tap on either
    // answer is logged and dropped.
    if (_isRunning) {
        LogError(ChangesRelationship, Error::DuplicateAction());
        co_return;
    }
    Analytics::Log(ChangesRelationship, {{"target_user_id", data->Sender->UserId}, {"action", EnumText(action)}});
    // Set before the wait, as another tap can come during it.
    _isRunning = true;
    auto const changed = co_await ChangeRelationship(action, data->Sender);
    // The row may show another one by now, or the same one as it was fetched again.
    bool const isShown = _data->InAppNotificationId == data->InAppNotificationId && IsActiveAndEnabled();
    if (changed.HasError()) {
        LogError(ChangesRelationship, changed.Error());
        Shell::PopupManager::Error(changed.Error());
        // Released only if the row still shows this notification. Otherwise the flag may belong to
        // a request of the one shown now, and keeps its value.
        _isRunning = _isRunning && !isShown;
    } else if (isShown && action == RelationshipAction::Accept) {
        ShowAccepted();
    } else if (isShown) {
        SlideAway();
    } else if (action == RelationshipAction::Reject) {
        // The row has moved on or is disabled, so there is nothing to animate, but the rejected
        // notification still has to go. An accepted one needs nothing more here.
        onLayoutChanged(/*discard=*/true);
    }
}

// The buttons shrink and come back as others, and the text fades into the new one.
void NotificationElement::ShowAccepted()
{
    // Runs evenly from 1 to 0; the first half removes the old state and the second brings in the
    // new one.
    _change = Tweens::Value(1, 0, _acceptFriendRequestAnimationTime,
        [this](float left) {
            // At 0.8 the request buttons have scale 0.8. At 0.5 the others take over at 0.5, and
            // at 0.2 they have reached 0.8.
            bool const isAccepted = left <= 0.5f;
            float const strength = isAccepted ? 1 - left : left;
            ShowButtons(!isAccepted, isAccepted, strength);
            // ShowText sets the alpha to 1, so the fade has to be applied after it.
            if (isAccepted)
                ShowText();
            _text->SetAlpha(strength);
            // Reported at every step, so that the list can follow while the row changes.
            _onLayoutChanged(/*discard=*/false);
        })
                  ->SetEase(Ease::Linear)
                  ->SetOwner(this)
                  ->OnComplete([this] { _isRunning = false; });
}

void NotificationElement::SlideAway()
{
    // Content 400 wide moves to -440, a tenth more than its own width.
    _change = Tweens::AnchoredX(_content.Get(), -1.1f * _content->Width(), _denyFriendRequestAnimationTime)
                  ->OnComplete([this] {
                      // Cleared before the callback, in which the row may already be filled anew.
                      _isRunning = false;
                      auto const onLayoutChanged = _onLayoutChanged; // The row goes back to the pool in it.
                      onLayoutChanged(/*discard=*/true);
                  });
}

MemberTable const& NotificationElement::Members()
{
    using Element = NotificationElement;
    // OnClick_OpenDeeplink isn't listed: OnPointerClick calls it directly.
    static auto const table = MemberTable::Of<Element>({
        Field<&Element::_background>(),
        Field<&Element::_separator>(),
        Field<&Element::_newMark>(),
        Field<&Element::_content>(),
        Field<&Element::_avatar>(),
        Field<&Element::_text>(),
        Field<&Element::_date>(),
        Field<&Element::_like>(),
        Field<&Element::_reaction>(),
        Field<&Element::_shoutOut>(),
        Field<&Element::_preview>(),
        Field<&Element::_followButton>(),
        Field<&Element::_requestButtons>(),
        Field<&Element::_acceptedButtons>(),
        Field<&Element::_acceptFriendRequestAnimationTime>(),
        Field<&Element::_denyFriendRequestAnimationTime>(),
        Handler<&Element::OnClick_OpenSenderProfile>(),
        Handler<&Element::OnClick_AcceptFriendRequest>(),
        Handler<&Element::OnClick_DenyFriendRequest>(),
        Handler<&Element::OnClick_SendMessage>(),
        Handler<&Element::OnClick_StartFollow>(),
    });
    return table;
}

// Registers the row during static initialization, under the name given here.
static ComponentType const Registered = ComponentType::Add<NotificationElement>("NotificationElement");

}
