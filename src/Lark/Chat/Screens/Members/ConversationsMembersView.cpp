#include "Core/TaskUtils.h"
#include "Lark/Chat/Screens/ConversationViewBase.h"
#include "Lark/Chat/Screens/Members/ConversationUserElement.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Chat {

using namespace Stage;
using Texts::ScriptLocalization::Get;

// Who is in a group. In the edit mode an admin appoints other admins and removes members. For a group that is being made
// it lists who has been picked, and leads on to the name.
class ConversationsMembersView final : public ConversationViewBase {
public:
    static MemberTable const& Members();

private:
    void OnLoadingStarted(ConversationPtr const&) override;
    void OnOpen(ConversationPtr const& conversation, bool isPrevious) override;
    void OnConversationUpdated(ConversationPtr const&) override { RefreshUI(); }

    void RefreshUI();
    void AddRows(Controls::RowList& rows, ConversationManager::MemberList const& members);
    Task<> SetAdminStatus(ConversationMemberPtr member, bool isAdmin);
    Task<> AskToRemoveMember(ConversationMemberPtr member);

    void Reload();
    void OnClick_Edit();
    void OnClick_Next() { Manager().Router.ConversationGroupSettings(); }
    void RouteToAddMemberView() { Manager().Router.ConversationAddMember(Manager().ActiveConversation()->Id); }

    Handle<Controls::ItemList> _list;
    Handle<ConversationUserElement> _userElement;
    Handle<Node> _addUserElement;
    Handle<Node> _editButton;
    Handle<Node> _doneButton;
    Handle<Node> _foot;
    Handle<Button> _nextButton;

    bool _hasAdminPrivileges = false;
    bool _editing = false;
    bool _isNewGroup = false;
};

void ConversationsMembersView::OnLoadingStarted(ConversationPtr const&)
{
    _editing = false;
    _editButton->SetActive(false);
    _doneButton->SetActive(false);
    _foot->SetActive(false);
    _list->ShowLoading();
}

void ConversationsMembersView::OnOpen(ConversationPtr const& conversation, bool /*isPrevious*/)
{
    _isNewGroup = ViewContext().GetParamOrDefault("id").empty();
    if (_isNewGroup && !conversation->Id.empty())
        return RouteToPrevious();
    _foot->SetActive(_isNewGroup);
    if (_isNewGroup)
        WhileOpen += Manager().OnMembersUpdated.Add([this](auto const&) { RefreshUI(); });
    RefreshUI();
}

void ConversationsMembersView::RefreshUI()
{
    _hasAdminPrivileges = Manager().ActiveConversation()->Viewer.IsAdmin;
    auto const& pager = Manager().Members();
    auto const picked = _isNewGroup && pager ? pager->Data() : ConversationManager::MemberList();
    bool const canEdit = _isNewGroup ? !picked.empty() : _hasAdminPrivileges;
    _editing &= canEdit;
    _editButton->SetActive(canEdit && !_editing);
    _doneButton->SetActive(_editing);
    if (!_isNewGroup)
        return _list->ShowPages(pager, [this](auto& rows, auto const& members) { AddRows(rows, members); });

    ShowNextStep(*_nextButton, int(picked.size()));
    Controls::RowList rows;
    AddRows(rows, picked);
    _list->Show(std::move(rows));
}

void ConversationsMembersView::AddRows(Controls::RowList& rows, ConversationManager::MemberList const& members)
{
    if (_hasAdminPrivileges && !_editing)
        rows.Add(_addUserElement);
    for (auto const& member : members) {
        ConversationUserElement::Options options{.IsAdmin = member->IsAdmin};
        if (_editing && member->Id != Shell::SignedInUserId()) {
            if (!_isNewGroup) // Its maker is its only admin at first.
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
        Field<&View::_foot>(),
        Field<&View::_nextButton>(),
        Handler<&View::Reload>(),
        Handler<&View::OnClick_Edit>(),
        Handler<&View::OnClick_Next>(),
        Handler<&View::RouteToAddMemberView>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ConversationsMembersView>("ConversationsMembersView");

}
