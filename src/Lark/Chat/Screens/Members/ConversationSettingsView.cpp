#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Api/UserExtensions.h"
#include "Lark/Chat/Screens/ConversationIcon.h"
#include "Lark/Chat/Screens/ConversationViewBase.h"
#include "Lark/Chat/Screens/GameConversationButton.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Shell/DeviceManager.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"

namespace Lark::Chat {

using namespace Stage;
using Texts::ScriptLocalization::Get;

// A conversation's name and picture, its media and members, muting, and the ways out.
class ConversationSettingsView final : public ConversationViewBase {
public:
    static MemberTable const& Members();

private:
    void OnLoadingStarted(ConversationPtr const&) override { _state->ShowLoading(); }
    void OnOpen(ConversationPtr const& conversation, bool) override { OnConversationUpdated(conversation); }
    void OnConversationUpdated(ConversationPtr const& conversation) override;

    Task<> Mute(bool isMuted);
    Task<> Rename(std::string title);
    Task<> DeleteOrLeaveActiveConversation(bool leave);

    void OnToggleMute(bool isMuted) { TaskUtils::Forget(Mute(isMuted)); }
    void NameEntered(std::string title) { TaskUtils::Forget(Rename(std::move(title))); }
    Task<> OnClick_DeleteConversation() { return DeleteOrLeaveActiveConversation(/*leave=*/false); }
    Task<> OnClick_LeaveConversation() { return DeleteOrLeaveActiveConversation(/*leave=*/true); }
    void OnClick_ShowMembers() { Manager().Router.ConversationMembers(Manager().ActiveConversation()->Id); }
    void OnClick_ShowMedia() { Manager().Router.ConversationMedia(Manager().ActiveConversation()->Id); }

    Handle<Controls::PageState> _state;
    Handle<Node> _groupElements; // The picture and the name.
    Handle<ConversationIcon> _icon;
    Handle<Node> _changeIconMark;
    Handle<InputField> _groupNameTextElement;
    Handle<Toggle> _muteConversationElement;
    Handle<Node> _groupMembersElement;
    Handle<Label> _groupMembersCount;
    Handle<Node> _mediaButton;
    Handle<Label> _mediaCount;
    Handle<Node> _deleteConversationElement;
    Handle<Node> _deleteGroupElement;
    Handle<Node> _leaveGroupElement;
};

void ConversationSettingsView::OnConversationUpdated(ConversationPtr const& conversation)
{
    bool const isGroup = conversation->Type == ConversationTypes::Group;
    bool const isAdmin = conversation->Viewer.IsAdmin;
    _state->ShowContent();
    _mediaButton->SetActive(conversation->MediaCount > 0);
    _mediaCount->SetText(Format::Text("{0} ({1})", Get("Media"), conversation->MediaCount));
    _muteConversationElement->SetIsOnWithoutNotify(conversation->Viewer.IsConversationMuted);
    _deleteConversationElement->SetActive(!isGroup);
    _deleteGroupElement->SetActive(isGroup && isAdmin);
    _leaveGroupElement->SetActive(isGroup);
    _groupMembersElement->SetActive(isGroup);
    _groupMembersCount->SetText(Format::Text("{0} ({1})", Get("ConversationMemberCount"), conversation->MemberCount));

    _groupElements->SetActive(isGroup);
    _icon->Setup(conversation);
    _changeIconMark->SetActive(isAdmin);
    _groupNameTextElement->SetInteractable(isAdmin);
    if (!_groupNameTextElement->IsSelected())
        _groupNameTextElement->SetText(conversation->Title);
}

Task<> ConversationSettingsView::Mute(bool isMuted)
{
    Services::Need<Shell::DeviceManager>().SetHaptic(Device::HapticType::Light);
    auto const id = Manager().ActiveConversation()->Id;
    auto viewer = Manager().ActiveConversation()->Viewer;
    viewer.IsConversationMuted = isMuted;
    auto const me = Shell::SignedInUser();
    auto const stored = co_await Manager().AddOrModifyMember(me
            ? std::make_shared<ConversationMember>(Api::UserExtensions::ConvertToUser(*me), id, viewer)
            : std::make_shared<ConversationMember>(id, viewer));
    if (stored.HasError())
        ShowChatError(stored.Error(), "ConversationSettingsView::OnToggleMute");
    if (!Manager().IsActiveConversation(id))
        co_return;

    viewer = Manager().ActiveConversation()->Viewer;
    if (!stored.HasError())
        viewer.IsConversationMuted = isMuted;
    Manager().InjectViewerToActiveConversation(viewer);
    _muteConversationElement->SetIsOnWithoutNotify(viewer.IsConversationMuted);
}

Task<> ConversationSettingsView::Rename(std::string title)
{
    auto const conversation = Manager().ActiveConversation();
    auto const former = conversation->Title;
    if (Text::IsBlank(title) || title == former || conversation->Id.empty()) {
        _groupNameTextElement->SetText(former);
        co_return;
    }
    conversation->Title = title;
    auto const stored = co_await Manager().SyncActiveConversation();
    if (!stored.HasError())
        co_return;
    conversation->Title = former;
    ShowChatError(stored.Error(), "ConversationSettingsView::NameEntered");
    if (Manager().IsActiveConversation(conversation->Id))
        OnConversationUpdated(Manager().ActiveConversation());
}

Task<> ConversationSettingsView::DeleteOrLeaveActiveConversation(bool leave)
{
    auto const id = Manager().ActiveConversation()->Id;
    auto const isConfirmed = leave
        ? Shell::PopupManager::Confirm(Get("PopupLeaveChatGroupHeader"), Get("PopupLeaveChatGroupText"))
        : Shell::PopupManager::Confirm(Get("ConversationsDeleteHeader"), Get("ConversationsDeleteText"));
    if (!co_await isConfirmed || !Manager().IsActiveConversation(id))
        co_return;

    ExpectToLeave(true);
    auto const error = co_await Manager().DeleteOrLeaveActiveConversation(leave);
    ExpectToLeave(false);
    auto const openId = Manager().ActiveConversation()->Id;
    bool const isHere = ShouldUpdate() && (openId.empty() || openId == id); // Not at the settings of another one.
    bool const hasEnded = isHere && openId.empty(); // An event has told so.
    if (error && !hasEnded) {
        ShowChatError(error, "ConversationSettingsView:DeleteOrLeaveActiveConversation");
        co_return;
    }
    GameConversationButton::MarkDeleted(*GameSession::GameManager::Current(), id);
    if (isHere)
        Manager().Router.Conversations(/*clearHistory=*/true);
}

MemberTable const& ConversationSettingsView::Members()
{
    using View = ConversationSettingsView;
    static auto const table = MemberTable::Of<View, ConversationViewBase>({
        Field<&View::_state>(),
        Field<&View::_groupElements>(),
        Field<&View::_icon>(),
        Field<&View::_changeIconMark>(),
        Field<&View::_groupNameTextElement>(),
        Field<&View::_muteConversationElement>(),
        Field<&View::_groupMembersElement>(),
        Field<&View::_groupMembersCount>(),
        Field<&View::_mediaButton>(),
        Field<&View::_mediaCount>(),
        Field<&View::_deleteConversationElement>(),
        Field<&View::_deleteGroupElement>(),
        Field<&View::_leaveGroupElement>(),
        Handler<&View::OnToggleMute>(),
        Handler<&View::NameEntered>(),
        Handler<&View::OnClick_DeleteConversation>(),
        Handler<&View::OnClick_LeaveConversation>(),
        Handler<&View::OnClick_ShowMembers>(),
        Handler<&View::OnClick_ShowMedia>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ConversationSettingsView>("ConversationSettingsView");

}
