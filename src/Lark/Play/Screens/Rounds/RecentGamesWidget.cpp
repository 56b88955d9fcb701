/*
 * Shows up to three rounds on a profile and leads to the full list. ShowProfile goes through
 * Setup, which clears the old state, decides whether the widget may show at all, puts up the
 * rounds already known and then replaces them with fetched ones. ShowRounds does the filling both
 * times, and its last result decides whether the widget stays visible.
 */
#include "Lark/Play/Screens/Rounds/RecentGamesWidget.h"

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/Pager.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Results/Screens/PlayedGameElement.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Play {

using namespace Results;
using namespace Stage;

Task<> RecentGamesWidget::Setup(Api::UserObjectPtr profile, bool isPublic, std::function<void()> updateAction)
{
    // Stops a load for the profile shown before, whose rounds could otherwise land under the new
    // one.
    Reset();
    _userId = profile ? profile->UserId : 0;
    _updateAction = std::move(updateAction);
    GetNode()->SetActive(profile && isPublic && !profile->IsBusinessUser());
    // Reads back the flag set just above: without a profile, or with one that may not be shown,
    // nothing is loaded.
    if (!GetNode()->IsSelfActive())
        co_return;

    auto& lists = Services::Need<UserRoundsService>().ListsAPI;
    // The result is ignored on purpose at this point: with no known round the widget stays up with
    // its skeleton until the fetch is done.
    ShowRounds(lists.GetPagerDataNoFetch(RoundPagerType::All, _userId));
    auto const pager = lists.GetPager(RoundPagerType::All, _userId, /*forceRefresh=*/true);
    co_await _load.Only(pager->Next());
    // Now an empty result hides the whole widget, skeleton included.
    GetNode()->SetActive(ShowRounds(pager->Data()));
}

void RecentGamesWidget::ShowProfile(Controls::ShownProfile const& profile)
{
    TaskUtils::Forget(Setup(profile.User, profile.IsPublic, /*updateAction=*/{}));
}

void RecentGamesWidget::Reset()
{
    _load.Cancel();
    PoolingSystem::ReleaseChildren(_recentGames.Get());
}

bool RecentGamesWidget::ShowRounds(std::vector<LegacyRoundPtr> const& rounds)
{
    constexpr std::size_t MaxCards = 3;
    PoolingSystem::ReleaseChildren(_recentGames.Get());
    for (auto const& round : rounds) {
        // A round that lies ahead is passed over unless it is completed. The limit counts cards,
        // not rounds looked at: if the first two of five lie ahead, the other three can still get
        // cards. This relies on the release above having emptied the node.
        if (round && (round->GameCompleted || round->StartTime <= ServerTime::Time())
            && _recentGames->Children().size() < MaxCards)
            PoolingExtensions::AddChildren(_recentGames.Get(), _playedGameElement.Get())
                ->GetComponent<PlayedGameElement>()
                ->SetData(round, _userId);
    }
    bool const hasCards = !_recentGames->Children().empty();
    _skeleton->SetActive(!hasCards);
    // One Setup can bring two calls, for the known rounds and again for the fetched ones.
    if (hasCards && _updateAction)
        _updateAction();
    return hasCards;
}

void RecentGamesWidget::OnClick_PlayedRounds()
{
    Shell::Router::Next(Format::Text("/profile/{0}/playedrounds/all", _userId));
}

MemberTable const& RecentGamesWidget::Members()
{
    static auto const table = MemberTable::Of<RecentGamesWidget>({
        Field<&RecentGamesWidget::_recentGames>(),
        Field<&RecentGamesWidget::_playedGameElement>(),
        Field<&RecentGamesWidget::_skeleton>(),
        Handler<&RecentGamesWidget::OnClick_PlayedRounds>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RecentGamesWidget>("RecentGamesWidget");

}
