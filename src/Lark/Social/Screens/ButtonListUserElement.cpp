#include "Lark/Social/Screens/ButtonListUserElement.h"

#include "Core/TaskUtils.h"
#include "Lark/Chat/Services/ConversationManager.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Social/Services/Relationships.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Social {

using namespace Stage;
using Shell::PopupManager;
using Social::RelationshipAction;

void ButtonListUserElement::Setup(Api::User user, std::function<void()> onViewChange, std::string const& reaction)
{
    _change.Cancel();
    _user = std::move(user);
    _onViewChangeAction = std::move(onViewChange);
    _profileOpenBlocked = false;
    _text->SetText(_user.Id == 0 ? "" : Texts::Outside(_user.FullName()));
    _avatar->Setup(&_user);
    _reactionImage->GetNode()->Parent()->SetActive(!reaction.empty());
    _reactionImage->SetText(reaction);
    ShowAction();
}

void ButtonListUserElement::ShowAction()
{
    bool const isFriend = _user.Viewer.IsFriend;
    bool const isFriendable = !isFriend && Social::CommunityAPI::IsFriendable(_user);
    bool const isFollowable = !isFriend && !isFriendable && Social::CommunityAPI::IsFollowable(_user);
    SceneNodeExtensions::SetActiveIfNeeded(_messageButton, isFriend);
    SceneNodeExtensions::SetActiveIfNeeded(_friendRequestButton, isFriendable);
    SceneNodeExtensions::SetActiveIfNeeded(_followButton, isFollowable);
    SceneNodeExtensions::SetActiveIfNeeded(_requestSentSceneNode, false);
    auto const color = isFollowable ? _followColor : _friendRequestColor;
    _loadingIcon->SetColor(color);
    _requestCheckMark->SetColor(color);
}

bool ButtonListUserElement::IsOther() const { return _user.Id != 0 && _user.Id != Shell::SignedInUserId(); }

void ButtonListUserElement::ChangeView()
{
    if (auto const action = _onViewChangeAction)
        action();
}

void ButtonListUserElement::OnClick_Profile()
{
    if (_profileOpenBlocked || !IsOther())
        return;
    Handle<ButtonListUserElement> const self(this);
    Shell::Router::Next("/profile/" + std::to_string(_user.Id));
    if (self)
        ChangeView();
}

void ButtonListUserElement::OnClick_SendFriendRequest()
{
    if (IsOther())
        TaskUtils::Forget(ChangeRelationship(RelationshipAction::Request));
}

void ButtonListUserElement::OnClick_FollowUser()
{
    if (IsOther())
        TaskUtils::Forget(ChangeRelationship(RelationshipAction::Follow));
}

Task<> ButtonListUserElement::ChangeRelationship(RelationshipAction action)
{
    auto const showRequest = [this](bool isUnderWay) {
        _profileOpenBlocked = isUnderWay;
        _loadingIcon->GetNode()->Parent()->SetActive(isUnderWay);
        _requestCheckMark->GetNode()->SetActive(!isUnderWay);
    };
    SceneNodeExtensions::SetActiveIfNeeded(_friendRequestButton, false);
    SceneNodeExtensions::SetActiveIfNeeded(_followButton, false);
    SceneNodeExtensions::SetActiveIfNeeded(_requestSentSceneNode, true);
    showRequest(/*isUnderWay=*/true);
    auto const changed = co_await _change.Only(Relationships::Change(action, _user.Id, "BottomMenuReactionsOverlay"));
    showRequest(/*isUnderWay=*/false);
    if (changed.HasError())
        ShowAction();
}

Task<> ButtonListUserElement::OnClick_OpenChat()
{
    auto& conversations = Services::Need<Chat::ConversationManager>();
    if (_user.Id == 0) {
        PopupManager::Error(Error::InvalidParameters());
        co_return;
    }
    auto const conversation = co_await conversations.OpenConversation(_user.Id, /*clearRouteHistory=*/false);
    if (conversation.HasError()) {
        conversations.Analytics.LogError(conversations.ActiveConversation(), conversation.Error(),
            {{"position", "BottomMenuReactionsOverlay::OpenConversation"}});
        PopupManager::Error(conversation.Error());
        co_return;
    }
    ChangeView();
}

MemberTable const& ButtonListUserElement::Members()
{
    static auto const table = MemberTable::Of<ButtonListUserElement>({
        Field<&ButtonListUserElement::_text>(),
        Field<&ButtonListUserElement::_avatar>(),
        Field<&ButtonListUserElement::_reactionImage>(),
        Field<&ButtonListUserElement::_friendRequestButton>(),
        Field<&ButtonListUserElement::_followButton>(),
        Field<&ButtonListUserElement::_messageButton>(),
        Field<&ButtonListUserElement::_requestSentSceneNode>(),
        Field<&ButtonListUserElement::_loadingIcon>(),
        Field<&ButtonListUserElement::_requestCheckMark>(),
        Field<&ButtonListUserElement::_friendRequestColor>(),
        Field<&ButtonListUserElement::_followColor>(),
        Handler<&ButtonListUserElement::OnClick_Profile>(),
        Handler<&ButtonListUserElement::OnClick_SendFriendRequest>(),
        Handler<&ButtonListUserElement::OnClick_FollowUser>(),
        Handler<&ButtonListUserElement::OnClick_OpenChat>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<ButtonListUserElement>("ButtonListUserElement");

}
