#include "Core/TaskUtils.h"
#include "Lark/Chat/Screens/ConversationIcon.h"
#include "Lark/Chat/Screens/ConversationViewBase.h"
#include "Lark/Chat/Model/MessageFormatter.h"
#include "Lark/Chat/Services/ConversationMemberUtils.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/GameSession/Screens/GameBottomBar.h"
#include "Lark/Notifications/Screens/CountBadges.h"
#include "Lark/Play/Screens/Rounds/MinimizedGameWidget.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <algorithm>

namespace Lark::Chat {

using namespace Stage;

namespace {

// Those in which something was said, and groups; the latest first.
std::vector<ConversationPtr> ToShow(std::vector<ConversationPtr> conversations)
{
    std::erase_if(conversations, [](ConversationPtr const& conversation) {
        auto const& last = conversation->LastMessage;
        return !last || last->Type == MessageTypes::SystemDelete
            || (last->Type == MessageTypes::SystemStart && conversation->Type != ConversationTypes::Group);
    });
    std::ranges::stable_sort(
        conversations, std::greater(), [](auto const& one) { return one->LastMessage->CreatedAt; });
    return conversations;
}

std::string PreviewOf(Conversation const& conversation)
{
    auto const& message = conversation.LastMessage;
    if (ConversationMemberUtils::IsBlocked(message->Sender.Id))
        return Texts::ScriptLocalization::Get("MessageBlocked");
    return MessageFormatter::Format(
        message.get(), {.IncludeFirstName = true, .IncludeType = true, .ConversationType = conversation.Type});
}

}

class ConversationElement final : public Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<ConversationElement>({
            Field<&ConversationElement::_icon>(),
            Field<&ConversationElement::_name>(),
            Field<&ConversationElement::_lastMessage>(),
            Field<&ConversationElement::_badge>(),
            Handler<&ConversationElement::OnClick_OpenConversation>(),
        });
        return table;
    }

    void Setup(ConversationPtr const& conversation)
    {
        auto const unread = conversation->Viewer.IsConversationMuted ? 0 : conversation->UnreadCount();
        _conversation = conversation;
        _icon->Setup(conversation);
        _name->SetText(Texts::Outside(conversation->Title));
        _lastMessage->SetText((unread > 0 ? "<b>" : "") + PreviewOf(*conversation));
        _lastMessage->SetColor(Shell::ColorManager::GetColor(unread > 0 ? "INK_DEFAULT" : "CV_TEXT_GRAY"));
        _badge->SetInAppNotificationCount(unread);
    }

private:
    void OnClick_OpenConversation() { Manager().OpenConversation(_conversation, /*clearRouteHistory=*/false); }

    Handle<ConversationIcon> _icon;
    Handle<Label> _name;
    Handle<Label> _lastMessage;
    Handle<Notifications::UINewMessagesBadge> _badge;

    ConversationPtr _conversation;
};

// The golfer's conversations: a page of its own, and a tab of a round.
class Conversations final : public Shell::ViewBase {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<Conversations, ViewBase>({
            Field<&Conversations::_list>(),
            Field<&Conversations::_rowTemplate>(),
            Handler<&Conversations::Refresh>(),
            Handler<&Conversations::OnClick_New>(),
            Handler<&Conversations::OnClick_Previous>(),
            Handler<&Conversations::OnClick_Minimize>(),
        });
        return table;
    }

private:
    void OnOpen(Shell::ViewContext const&, bool) override
    {
        if (auto const bar = GameSession::GameBottomBar::Current())
            bar->SetTabAsSelected(GameSession::GameBaseTabs::Conversations);
        _updated = Manager().OnConversationsUpdated.Add([this](auto const&) { Show(); });
        _list->ScrollToStart();
        if (!Manager().Conversations().empty())
            return Show();
        _list->ShowLoading();
        Refresh();
    }

    void OnClose(bool) override { _updated.End(); }

    void Refresh() { TaskUtils::Forget(TrySyncConversations()); }

    Task<> TrySyncConversations()
    {
        auto const synced = co_await _load.Only(Manager().SyncConversations());
        if (!synced.HasError())
            co_return;
        Manager().Analytics.LogError(nullptr, synced.Error(), {{"position", "Conversations::TrySyncConversations:56"}});
        _list->ShowFailed(synced.Error());
    }

    void Show()
    {
        auto const content = ToShow(Manager().Conversations());
        Manager().Analytics.ConversationViewContent(content);
        Controls::RowList rows;
        for (auto const& conversation : content)
            rows.Add(_rowTemplate, conversation);
        _list->Show(std::move(rows));
    }

    void OnClick_New() { Shell::Router::Next("/conversations/create"); }
    void OnClick_Previous() { Shell::Router::PreviousOrDefault(); }
    Task<> OnClick_Minimize() { return Play::MinimizedGameWidget::MinimizeGame(); }

    Handle<Controls::ItemList> _list;
    Handle<ConversationElement> _rowTemplate;

    Subscription _updated;
    LatestLoad _load{this};
};

static auto const RegisteredRow = ComponentType::Add<ConversationElement>("ConversationElement");
static auto const Registered = ComponentType::Add<Conversations>("Conversations");

}
