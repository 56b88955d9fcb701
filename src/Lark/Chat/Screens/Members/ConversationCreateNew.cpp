#include "Core/TaskUtils.h"
#include "Lark/Chat/Screens/ConversationViewBase.h"
#include "Lark/Chat/Screens/Members/ConversationUserElement.h"
#include "Lark/Chat/Services/ConversationMemberUtils.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Chat {

using namespace Stage;

// Whom to write to, or the way to a new group.
class ConversationCreateNew final : public Shell::ViewBase {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<ConversationCreateNew, ViewBase>({
            Field<&ConversationCreateNew::_list>(),
            Field<&ConversationCreateNew::_search>(),
            Field<&ConversationCreateNew::_groupRow>(),
            Field<&ConversationCreateNew::_userRow>(),
            Field<&ConversationCreateNew::_nobodyRow>(),
            Handler<&ConversationCreateNew::OnEvent_SearchChanged>(),
            Handler<&ConversationCreateNew::OnClick_CreateGroupConversation>(),
            Handler<&ConversationCreateNew::OnClick_Previous>(),
        });
        return table;
    }

private:
    void OnOpen(Shell::ViewContext const&, bool) override
    {
        if (BeginsAnew()) {
            _search->SetText("");
            _list->ScrollToStart();
        }
        RefreshUserList();
        _communityChanged =
            Social::CommunityAPI::OnUserCommunityChanged().Add([this](int64_t, auto const&) { RefreshUserList(); });
    }

    void OnClose(bool) override { _communityChanged.End(); }

    void OnEvent_SearchChanged()
    {
        RefreshUserList();
        _list->ScrollToStart();
    }
    void RefreshUserList()
    {
        Controls::RowList rows;
        rows.Add(_groupRow);
        auto const users = ConversationMemberUtils::FindCandidates(_search->Text());
        for (auto const& user : users) {
            rows.Add(_userRow, user, ConversationUserElement::Options{.OnClick = [this, id = user.Id] {
                TaskUtils::Forget(OpenConversation(id));
            }});
        }
        if (users.empty())
            rows.Add(_nobodyRow);
        _list->Show(std::move(rows));
    }

    Task<> OpenConversation(int64_t userId)
    {
        if (_opening.IsWaiting())
            co_return;
        auto const opened = co_await _opening.Only(Manager().OpenConversation(userId, /*clearRouteHistory=*/true));
        if (opened.HasError())
            ShowChatError(opened.Error(), "ConversationCreateNew::OpenConversation");
    }

    void OnClick_CreateGroupConversation() { Manager().Router.ConversationAddMember(""); }
    void OnClick_Previous() { Shell::Router::PreviousOrDefault(); }

    Handle<Controls::ItemList> _list;
    Handle<InputField> _search;
    Handle<Node> _groupRow;
    Handle<ConversationUserElement> _userRow;
    Handle<Node> _nobodyRow;

    Subscription _communityChanged;
    LatestLoad _opening{this};
};

static auto const Registered = ComponentType::Add<ConversationCreateNew>("ConversationCreateNew");

}
