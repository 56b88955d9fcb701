#include "Core/TaskUtils.h"
#include "Lark/Chat/Screens/ConversationViewBase.h"
#include "Lark/Chat/Screens/Members/ConversationUserElement.h"
#include "Lark/Chat/Screens/Members/GroupMembersWidget.h"
#include "Lark/Chat/Services/ConversationMemberUtils.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"

#include <algorithm>
#include <ranges>

namespace Lark::Chat {

using namespace Stage;
using Pick = ConversationUserElement::Pick;
using Texts::ScriptLocalization::Get;

// Picks the first members of a new group, or more for one that there is.
class ConversationAddMembers final : public ConversationViewBase {
public:
    static MemberTable const& Members();

private:
    static constexpr int MaxAddableMemberAmount = 10; // At a time, to a group that there is.

    void OnLoadingStarted(ConversationPtr const&) override { _list->ShowLoading(); }
    void OnOpen(ConversationPtr const& conversation, bool isPrevious) override;
    void OnConversationUpdated(ConversationPtr const& conversation) override;

    Task<> LoadCommunity();
    void OnEvent_SearchChanged()
    {
        RefreshUserList();
        _list->ScrollToStart();
    }
    void RefreshUserList();
    void RefreshMembersView();
    Pick PickOf(int64_t userId) const;
    int PickedCount() const { return int(_addedMembers.size()); }
    bool IsCurrentGroupFull() const;
    bool IsSelectionCapReached() const { return !_isNewGroup && PickedCount() >= MaxAddableMemberAmount; }

    void OnClick_User(Api::User const& user);
    Task<> OnClick_Done();

    Handle<Controls::ItemList> _list;
    Handle<InputField> _search;
    Handle<ConversationUserElement> _userRow;
    Handle<GroupMembersWidget> _pickedStrip;
    Handle<Label> _pickedCount;
    Handle<Label> _notice;
    Handle<Button> _doneButton;
    Handle<Button> _nextButton;

    bool _isNewGroup = false;
    std::vector<Api::User> _addedMembers; // In the order of picking.
    LatestLoad _load{this};
    LatestLoad _saving{this};
};

void ConversationAddMembers::OnOpen(ConversationPtr const& conversation, bool /*isPrevious*/)
{
    _isNewGroup = ViewContext().GetParamOrDefault("id").empty();
    if (BeginsAnew()) {
        _addedMembers.clear();
        if (auto const& picked = Manager().Members(); picked && conversation->Id.empty()) {
            for (auto const& member : picked->Data() | std::views::reverse)
                _addedMembers.push_back(*member);
        }
        _search->SetTextWithoutNotify("");
    }
    _nextButton->GetNode()->SetActive(_isNewGroup);
    _doneButton->GetNode()->SetActive(!_isNewGroup);
    WhileOpen += Manager().OnMembersUpdated.Add([this](auto const&) { RefreshMembersView(); });
    WhileOpen +=
        Social::CommunityAPI::OnUserCommunityChanged().Add([this](int64_t, auto const&) { RefreshUserList(); });
    RefreshMembersView();
    TaskUtils::Forget(LoadCommunity());
    OnConversationUpdated(conversation);
}

void ConversationAddMembers::OnConversationUpdated(ConversationPtr const& conversation)
{
    if (_isNewGroup || conversation->Viewer.IsAdmin)
        return;
    RouteToPrevious();
    ShowChatError(Error::ConversationMissingAdminPermissions(), "ConversationAddMembers::OnOpen:60");
}

Task<> ConversationAddMembers::LoadCommunity()
{
    auto const community = co_await _load.Only(Social::CommunityAPI::UserCommunityByID(Shell::SignedInUserId()));
    if (!community.HasError()) // Else those that are known stay.
        RefreshUserList();
}

void ConversationAddMembers::RefreshUserList()
{
    Controls::RowList rows;
    for (auto const& user : ConversationMemberUtils::FindCandidates(_search->Text())) {
        rows.Add(_userRow, user,
            ConversationUserElement::Options{
                .OnClick = [this, user] { OnClick_User(user); }, .Picking = PickOf(user.Id)});
    }
    _list->Show(std::move(rows));
}

// The references name all members, also those whose page hasn't been fetched.
Pick ConversationAddMembers::PickOf(int64_t userId) const
{
    if (!_isNewGroup
        && std::ranges::count(Manager().ActiveConversation()->MemberRefs, userId, &ConversationMemberRef::Id))
        return Pick::Locked;
    return std::ranges::count(_addedMembers, userId, &Api::User::Id) ? Pick::Picked : Pick::Open;
}

bool ConversationAddMembers::IsCurrentGroupFull() const
{
    int const members = _isNewGroup ? 1 : Manager().ActiveConversation()->MemberCount;
    return members + PickedCount() >= ConversationManager::MaximumGroupSize;
}

void ConversationAddMembers::RefreshMembersView()
{
    // Another admin may have added somebody meanwhile, and given them rights.
    std::erase_if(_addedMembers, [this](Api::User const& user) { return PickOf(user.Id) == Pick::Locked; });
    _pickedCount->SetText(Get("NumberSelected", "{0} selected", PickedCount()));
    ShowNextStep(*_nextButton, PickedCount());
    _doneButton->SetInteractable(PickedCount() > 0);
    _pickedStrip->Setup(_addedMembers, [this](Api::User const& user) { OnClick_User(user); });
    _notice->GetNode()->SetActive(IsSelectionCapReached() || IsCurrentGroupFull());
    _notice->SetText(Get(
        IsSelectionCapReached() ? "ConversationAddMembers_MaxSelectionReached" : "ConversationAddMembers_GroupFull"));
    RefreshUserList();
}

void ConversationAddMembers::OnClick_User(Api::User const& user)
{
    auto const pick = PickOf(user.Id);
    if (pick == Pick::Picked)
        std::erase_if(_addedMembers, [id = user.Id](Api::User const& picked) { return picked.Id == id; });
    else if (pick == Pick::Open && !IsCurrentGroupFull() && !IsSelectionCapReached())
        _addedMembers.push_back(user);
    RefreshMembersView();
}

Task<> ConversationAddMembers::OnClick_Done()
{
    auto& manager = Manager();
    ConversationManager::MemberList members;
    for (auto const& user : _addedMembers)
        members.push_back(
            std::make_shared<ConversationMember>(user, _isNewGroup ? "" : manager.ActiveConversation()->Id));

    Shell::LoadingIndicator::Scope const loading({.PreventInput = true});
    auto const added =
        co_await _saving.Only(_isNewGroup ? manager.BeginGroup(members) : manager.AddOrModifyMembers(members));
    if (added.HasError())
        ShowChatError(added.Error(), "ConversationAddMembers::OnClick_Done:171");
    else if (_isNewGroup)
        manager.Router.ConversationGroupSettings();
    else
        RouteToPrevious();
}

MemberTable const& ConversationAddMembers::Members()
{
    using View = ConversationAddMembers;
    static auto const table = MemberTable::Of<View, ConversationViewBase>({
        Field<&View::_list>(),
        Field<&View::_search>(),
        Field<&View::_userRow>(),
        Field<&View::_pickedStrip>(),
        Field<&View::_pickedCount>(),
        Field<&View::_notice>(),
        Field<&View::_doneButton>(),
        Field<&View::_nextButton>(),
        Handler<&View::OnEvent_SearchChanged>(),
        Handler<&View::OnClick_Done>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ConversationAddMembers>("ConversationAddMembers");

}
