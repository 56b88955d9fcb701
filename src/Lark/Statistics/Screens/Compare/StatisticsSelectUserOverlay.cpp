#include "Lark/Statistics/Screens/Compare/StatisticsSelectUserOverlay.h"

#include "Core/Folding.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Play/Screens/EditScores/SelectPlayerElement.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

#include <cstdint>

namespace Lark::Statistics {

using namespace Stage;
using Shell::Router;

void StatisticsSelectUserOverlay::Open(std::function<void(Api::UserObjectPtr const&)> onPlayerSelected)
{
    auto const overlay = Take<StatisticsSelectUserOverlay>("UI/Statistics/Compare/SelectUser");
    overlay->_onPlayerSelected = std::move(onPlayerSelected);
    overlay->_community = {};
    overlay->SlideIn();
    overlay->_search->SetText("");
    overlay->_list->ShowLoading();
    TaskUtils::Forget(overlay->FetchFriends());
}

Task<> StatisticsSelectUserOverlay::FetchFriends()
{
    auto const community =
        co_await _load.Only(Social::CommunityAPI::UserCommunityByID(Shell::SignedInUserId(), /*forceRefresh=*/true));
    if (community.HasError())
        co_return _list->ShowFailed(community.Error());
    _community = community.Value();
    FilterList();
}

void StatisticsSelectUserOverlay::FilterList()
{
    if (!_community)
        return;
    Controls::RowList rows;
    auto const add = [&](Api::UserObjectPtr const& user) {
        rows.AddWith(_playerElement, [this, user](Play::SelectPlayerElement& row) {
            row.Setup(*user, [this, user](int64_t) { PlayerSelected(user); });
        });
    };
    if (auto const user = Shell::SignedInUser())
        add(user);
    bool hasFriends = false;
    for (auto const& user : *_community) {
        if (!user->IsFriend || Text::IsBlank(user->FullName()))
            continue;
        hasFriends = true;
        if (Text::IsFoundBy(user->FullName(), _search->Text()))
            add(user);
    }
    if (!hasFriends)
        rows.Add(_addFriendsElement);
    _list->Show(std::move(rows));
    _list->ScrollToStart();
}

void StatisticsSelectUserOverlay::PlayerSelected(Api::UserObjectPtr const& user)
{
    _onPlayerSelected(user);
    Close();
}

void StatisticsSelectUserOverlay::OnClick_AddFriends()
{
    PoolingSystem::Release(this);
    Router::Next("/findusers");
}

MemberTable const& StatisticsSelectUserOverlay::Members()
{
    static auto const table = MemberTable::Of<StatisticsSelectUserOverlay, SheetOverlay>({
        Field<&StatisticsSelectUserOverlay::_list>(),
        Field<&StatisticsSelectUserOverlay::_search>(),
        Field<&StatisticsSelectUserOverlay::_playerElement>(),
        Field<&StatisticsSelectUserOverlay::_addFriendsElement>(),
        Handler<&StatisticsSelectUserOverlay::FetchFriends>(),
        Handler<&StatisticsSelectUserOverlay::FilterList>(),
        Handler<&StatisticsSelectUserOverlay::OnClick_AddFriends>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatisticsSelectUserOverlay>("StatisticsSelectUserOverlay");

}
