/*
 * Lists the signed-in user's ongoing rounds, first those already known and then the fetched ones.
 * OnOpen subscribes to removals, shows the known rounds or a loading state, and starts Fetch; a
 * removal, a round happening or Reload runs Fetch again. ShowCached and Fetch both hand their
 * rounds to SetRounds, which turns them into rows. The removal subscription lasts from OnOpen to
 * OnClose, while the reload after a happening is registered in OnCreate.
 */
#include "Core/TaskUtils.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Play/Screens/Rounds/OpenRoundCard.h"
#include "Lark/Results/Services/RoundsOnDevice.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/LatestLoad.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Play {

using Shell::Router;

// The golfer's ongoing rounds, and the ways to another one.
class OpenRoundsView final : public Shell::ViewBase {
public:
    static MemberTable const& Members();

private:
    using Rounds = Results::UserGameAPI::Rounds;

    static Results::UserGameAPI& GamesAPI() { return Services::Need<Results::UserRoundsService>().GamesAPI; }

    void OnCreate() override;
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnClose(bool /*isRoutingBack*/) override { _removed.End(); }

    void ShowCached();
    Task<> Fetch(bool forceRefresh);
    void SetRounds(Rounds const& rounds);
    void Reload() { TaskUtils::Forget(Fetch(/*forceRefresh=*/true)); }
    void OnClick_OpenPlayGolfView() { Router::Next("/playgolfmenu"); }
    void OnClick_Back() { Router::PreviousOrDefault(); }

    Handle<Controls::ItemList> _list;
    Handle<OpenRoundCard> _openGameElement;
    Subscription _removed;
    Stage::LatestLoad _load{this};
};

void OpenRoundsView::OnCreate()
{
    ViewBase::OnCreate();
    ReloadAfter({Happening::Round}, [this] { TaskUtils::Forget(Fetch(/*forceRefresh=*/false)); });
}

void OpenRoundsView::OnOpen(Shell::ViewContext const& /*context*/, bool /*isPrevious*/)
{
    // Subscribing comes before the first fetch, so a removal during that fetch is heard as well.
    // The event's id is not needed, because the whole list is built anew.
    _removed = GamesAPI().OnEventRemoved.Add([this](int64_t) { TaskUtils::Forget(Fetch(/*forceRefresh=*/false)); });
    ShowCached();
    _list->ScrollToStart();
    TaskUtils::Forget(Fetch(/*forceRefresh=*/false));
}

void OpenRoundsView::ShowCached()
{
    // A known list that is empty still counts as known and goes to SetRounds; the loading state is
    // for when there is no list at all.
    if (auto const rounds = GamesAPI().OngoingRoundsNoFetch(Shell::SignedInUserId()))
        SetRounds(*rounds);
    else
        _list->ShowLoading();
}

Task<> OpenRoundsView::Fetch(bool forceRefresh)
{
    auto const userId = Shell::SignedInUserId();
    // Taken before the wait and passed on with the result, so that CompleteRounds has both the
    // earlier rounds and the outcome of the fetch, error included.
    auto const known = GamesAPI().OngoingRoundsNoFetch(userId).value_or(Rounds());
    auto const fetched = co_await _load.Only(GamesAPI().OngoingRounds(userId, forceRefresh));
    auto const rounds = Results::CompleteRounds(fetched, known, userId);
    // The error is shown just when there is nothing to list. If the fetch fails but CompleteRounds
    // still yields two rounds, those two are shown.
    if (fetched.HasError() && rounds.empty())
        _list->ShowFailed(fetched.Error());
    else
        SetRounds(rounds);
}

void OpenRoundsView::SetRounds(Rounds const& rounds)
{
    Controls::RowList rows;
    for (auto const& round : rounds) {
        // OpenRoundCard::Setup reads the round without a check, so a null entry must not become a
        // row. The values after the element are in the order of that method's parameters.
        if (round)
            rows.Add(_openGameElement, round, Shell::SignedInUserId(), "OpenRoundsView");
    }
    _list->Show(std::move(rows));
}

MemberTable const& OpenRoundsView::Members()
{
    static auto const table = MemberTable::Of<OpenRoundsView, ViewBase>({
        Field<&OpenRoundsView::_list>(),
        Field<&OpenRoundsView::_openGameElement>(),
        Handler<&OpenRoundsView::Reload>(),
        Handler<&OpenRoundsView::OnClick_OpenPlayGolfView>(),
        Handler<&OpenRoundsView::OnClick_Back>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<OpenRoundsView>("OpenRoundsView");

}
