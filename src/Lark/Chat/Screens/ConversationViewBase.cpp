#include "Lark/Chat/Screens/ConversationViewBase.h"

#include "Core/MainLoop.h"
#include "Core/MemberTable.h"
#include "Core/TaskUtils.h"
#include "Lark/Controls/Lists/FailedPage.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Text/Label.h"

namespace Lark::Chat {

using Texts::ScriptLocalization::Get;

void ShowNextStep(Stage::Button& button, int memberCount)
{
    bool const areEnough = memberCount >= ConversationManager::MinMemberCount;
    button.SetInteractable(areEnough);
    button.GetNode()->FindDeep("Label")->GetComponent<Stage::Label>()->SetTerm(
        areEnough ? "Next" : "ConversationAddMembers_TooFew");
}

namespace {

// What comes into the active conversation counts as read, and gets no banner.
Task<> LeaveUnlessStillShown()
{
    co_await MainLoop::NextFrame(); // The next view is open by then.
    if (!dynamic_cast<ConversationViewBase*>(Shell::RouteViewController::CurrentView()))
        Manager().ClearActiveConversation();
}

}

void ConversationViewBase::OnOpen(Shell::ViewContext const& context, bool isPrevious)
{
    WhileOpen.Clear();
    _opening.Cancel();
    _isLeaving = false;
    TaskUtils::Forget(Open(context.GetParamOrDefault("id"), isPrevious));
}

Task<> ConversationViewBase::Open(std::string id, bool isPrevious)
{
    auto& manager = Manager();
    bool const isActive = id.empty() || manager.IsActiveConversation(id);
    OnLoadingStarted(isActive ? manager.ActiveConversation() : manager.Find(id));
    if (!isActive) {
        auto const opened = co_await _opening.Only(manager.ChangeActiveConversation(id, /*force=*/true));
        if (!manager.IsActiveConversation(id)) {
            auto const error = opened.HasError() ? opened.Error() : Error::ActiveConversationInvalid();
            manager.Analytics.LogError(
                manager.ActiveConversation(), error, {{"position", "ConversationViewBase::Open"}});
            co_return Controls::FailedPage::Cover(*this, error);
        }
    }
    WhileOpen += manager.OnActiveConversationUpdated.Add(
        [this, id](ConversationPtr const& conversation) { OnUpdated(conversation, id); });
    OnOpen(manager.ActiveConversation(), isPrevious && isActive);
}

void ConversationViewBase::OnUpdated(ConversationPtr const& conversation, std::string const& id)
{
    if (id.empty() || conversation->Id == id)
        return OnConversationUpdated(conversation);
    if (_isLeaving || Shell::SignedInUserId() == 0)
        return;
    Manager().Router.Conversations(/*clearHistory=*/true);
    TaskUtils::Forget(
        Shell::PopupManager::Ok(Get("ConversationRemovedFromGroupTitle"), Get("ConversationRemovedFromGroupContent")));
}

void ConversationViewBase::OnClose(bool /*isRoutingBack*/)
{
    WhileOpen.Clear();
    OnClose();
    TaskUtils::Forget(LeaveUnlessStillShown());
}

void ConversationViewBase::RouteToPrevious() { Shell::Router::PreviousOrDefault(); }

MemberTable const& ConversationViewBase::Members()
{
    static auto const table = MemberTable::Of<ConversationViewBase, ViewBase>(
        {Handler<&ConversationViewBase::RouteToPrevious>("OnClick_Previous")});
    return table;
}

}
