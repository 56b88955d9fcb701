#include "Core/TaskUtils.h"
#include "Lark/Chat/Screens/ConversationViewBase.h"
#include "Lark/Chat/Screens/Members/ConversationUserElement.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Chat {

using namespace Stage;
using Texts::ScriptLocalization::Get;

// Who is in a group. In the edit mode an admin appoints other admins and removes members.
class ConversationsMembersView final : public ConversationViewBase {
public:
    static MemberTable const& Members();

private:
    void OnLoadingStarted(ConversationPtr const&) override;
    void OnOpen(ConversationPtr const&, bool) override { RefreshUI(); }
    void OnConversationUpdated(ConversationPtr const&) override { RefreshUI(); }

    void RefreshUI();
    void AddRows(Controls::RowList& rows, ConversationManager::MemberList const& members);
    Task<> SetAdminStatus(ConversationMemberPtr member, bool isAdmin);
    Task<> AskToRemoveMember(ConversationMemberPtr member);

    void Reload();
    void OnClick_Edit();
    void RouteToAddMemberView() { Manager().Router.ConversationAddMember(Manager().ActiveConversation()->Id); }

    Handle<Controls::ItemList> _list;
    Handle<ConversationUserElement> _userElement;
    Handle<Node> _addUserElement;
    Handle<Node> _editButton;
    Handle<Node> _doneButton;

    bool _hasAdminPrivileges = false;
    bool _editing = false;
};

void ConversationsMembersView::OnLoadingStarted(ConversationPtr const&)
{
    _editing = false;
    _editButton->SetActive(false);
    _doneButton->SetActive(false);
    _list->ShowLoading();
}

void ConversationsMembersView::RefreshUI()
{
    _hasAdminPrivileges = Manager().ActiveConversation()->Viewer.IsAdmin;
    _editing &= _hasAdminPrivileges;
    _editButton->SetActive(_hasAdminPrivileges && !_editing);
    _doneButton->SetActive(_editing);
    _list->ShowPages(Manager().Members(), [this](auto& rows, auto const& members) { AddRows(rows, members); });
}

void ConversationsMembersView::AddRows(Controls::RowList& rows, ConversationManager::MemberList const& members)
{
    if (_hasAdminPrivileges && !_editing)
        rows.Add(_addUserElement);
    for (auto const& member : members) {
        ConversationUserElement::Options options{.IsAdmin = member->IsAdmin};
        if (_editing && member->Id != Shell::SignedInUserId()) {
            options.OnAdminToggled = [this, member](bool is) { TaskUtils::Forget(SetAdminStatus(member, is)); };
            options.OnRemove = [this, member] { TaskUtils::Forget(AskToRemoveMember(member)); };
        }
        rows.Add(_userElement, Api::User(*member), options);
    }
}

// Both change a copy, which takes the member's place once the server has agreed.

Task<> ConversationsMembersView::SetAdminStatus(ConversationMemberPtr member, bool isAdmin)
{
    auto const changed = std::make_shared<ConversationMember>(*member);
    changed->IsAdmin = isAdmin;
    auto const stored = co_await Manager().AddOrModifyMember(changed);
    if (stored.HasError()) {
        ShowChatError(stored.Error(), "ConversationsMembersView::SetAdminStatus:115");
        _list->UpdateRows();
    }
}

Task<> ConversationsMembersView::AskToRemoveMember(ConversationMemberPtr member)
{
    if (!co_await Shell::PopupManager::Confirm(Get("RemoveMember_Title"), Get("RemoveMember_Text")))
        co_return;
    auto const removed = std::make_shared<ConversationMember>(*member);
    removed->IsDeleted = true;
    auto const stored = co_await Manager().AddOrModifyMember(removed);
    if (stored.HasError())
        ShowChatError(stored.Error(), "ConversationsMembersView::RemoveMember:148");
}

void ConversationsMembersView::Reload()
{
    TaskUtils::Forget(Manager().Members()->TryAgain());
    RefreshUI();
}

void ConversationsMembersView::OnClick_Edit()
{
    _editing = !_editing;
    RefreshUI();
}

MemberTable const& ConversationsMembersView::Members()
{
    using View = ConversationsMembersView;
    static auto const table = MemberTable::Of<View, ConversationViewBase>({
        Field<&View::_list>(),
        Field<&View::_userElement>(),
        Field<&View::_addUserElement>(),
        Field<&View::_editButton>(),
        Field<&View::_doneButton>(),
        Handler<&View::Reload>(),
        Handler<&View::OnClick_Edit>(),
        Handler<&View::RouteToAddMemberView>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ConversationsMembersView>("ConversationsMembersView");

}
