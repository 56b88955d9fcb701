/*
 * Loads the standing of a Red-vs-Blue event and shows it with a fold-out row for each round. Setup
 * from a game event fetches the parent event in LoadEvent and then joins the path that Setup from
 * a super event takes directly: LoadResults gets the results and fills the versus element and the
 * rows. Both requests go through _load, which Clear cancels. _shownEventId tells whose standing is
 * on screen, so a reload of the same event can leave it there until new results arrive. Errors end
 * in Fail.
 */
#include "Lark/RedVsBlue/Screens/Standing/RvBScoringWidget.h"

#include "Core/TaskUtils.h"
#include "Lark/Controls/Layout/DropMenuComponent.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/RedVsBlue/Screens/Standing/RvBLeaderboardVersusElement.h"
#include "Lark/RedVsBlue/Screens/Standing/RvBScoringWidgetRoundElement.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Texts/FailureText.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::RedVsBlue {

using GameSession::GameService;

namespace {

constexpr char ErrorSource[] = "RvBScoringWidget::Setup";

Shell::GameLeaderboardStyle const& Style() { return Shell::ColorManager::GetGameLeaderboardStyle(nullptr); }

}

void RvBScoringWidget::OnCreate()
{
    // Folding changes the widget's height, so the list around it has to be fitted again.
    _folding = _dropMenuComponent->OnLayoutChanged.Add([this] { OnLayoutChanged(); });
}

void RvBScoringWidget::Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round)
{
    // A reload of the event on screen keeps its standing; another event, or a missing round,
    // empties the widget first.
    if (!round || game->Parent.Id != _shownEventId)
        Clear();
    if (round)
        TaskUtils::Forget(LoadEvent(game->Parent, round->Id()));
}

void RvBScoringWidget::Setup(Game::SuperGameEventPtr const& superGame)
{
    _notice->GetNode()->SetActive(false);
    // The names appear at once, before any results are there. An event without children stops
    // here, as no request is started for it.
    if (superGame->Id() != _shownEventId || superGame->Children.empty()) {
        Clear();
        _teamVersusElement->Setup(*superGame, {}, /*roundId=*/0, Style());
    }
    if (!superGame->Children.empty())
        TaskUtils::Forget(LoadResults(superGame, /*roundId=*/0));
}

void RvBScoringWidget::Clear()
{
    // Cancelled first, so that a load under way doesn't fill the widget again after it was
    // emptied.
    _load.Cancel();
    _shownEventId = 0;
    _teamVersusElement->Clear();
    _dropMenuComponent->ResetState();
    Stage::PoolingSystem::ReleaseChildren(_dropMenuContentParent.Get());
}

Task<> RvBScoringWidget::LoadEvent(Game::RelatedGame parent, int64_t roundId)
{
    auto const event =
        co_await _load.Only(Services::Need<GameService>().RvBService.LoadSuperEvent(parent.Id, parent.ConfigVersion));
    if (event.HasError())
        Fail(event.Error());
    else
        TaskUtils::Forget(LoadResults(event.Value(), roundId));
}

Task<> RvBScoringWidget::LoadResults(Game::SuperGameEventPtr superGame, int64_t roundId)
{
    // Fewer than two teams count as a configuration error, and no results are requested.
    if (superGame->SuperTeams.size() < 2)
        co_return Fail(Error::GameConfigurationFailed());
    auto const results =
        co_await _load.Only(Services::Need<GameService>().RvBService.GetSuperEventResults(superGame->Id()));
    if (results.HasError())
        co_return Fail(results.Error());
    // Invalid results are reported but still shown, with dashes for the total scores.
    if (!results.Value().IsValid())
        Tournaments::EventScreens::Report(Error::GameConfigurationFailed(), ErrorSource);

    // Set only once results are here: after a failed first load it is still 0, so the next Setup
    // for that event clears the widget again.
    _shownEventId = superGame->Id();
    _notice->GetNode()->SetActive(false);
    _teamVersusElement->Setup(*superGame, results.Value(), roundId, Style());
    // The old rows go back to the pool first; otherwise a reload of three rounds would leave six
    // rows.
    Stage::PoolingSystem::ReleaseChildren(_dropMenuContentParent.Get());
    int number = 0;
    for (auto const& round : results.Value().RoundResults) {
        Stage::PoolingExtensions::AddChildren(_dropMenuContentParent.Get(), _roundElement->GetNode())
            ->GetComponent<RvBScoringWidgetRoundElement>()
            ->Setup(round, ++number, Style(), superGame->GetSuperGameRoundFormatId(round.RoundId));
    }
    _dropMenuComponent->ForceRebuildContent();
}

// The names and the last standing stay.
void RvBScoringWidget::Fail(ErrorPtr const& error)
{
    Tournaments::EventScreens::Report(error, ErrorSource);
    _notice->SetText(Texts::Explain(error, Texts::FailedThing::Page).Title);
    _notice->GetNode()->SetActive(true);
    // The notice takes up room as well, so the list is refitted here too.
    OnLayoutChanged();
}

void RvBScoringWidget::OnLayoutChanged()
{
    if (auto const list = GetNode()->GetComponentInParent<Controls::ListScrollRect>())
        list->Refit(/*forceRebuild=*/true);
}

MemberTable const& RvBScoringWidget::Members()
{
    static auto const table = MemberTable::Of<RvBScoringWidget>({
        Field<&RvBScoringWidget::_teamVersusElement>(),
        Field<&RvBScoringWidget::_roundElement>(),
        Field<&RvBScoringWidget::_notice>(),
        Field<&RvBScoringWidget::_dropMenuComponent>(),
        Field<&RvBScoringWidget::_dropMenuContentParent>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RvBScoringWidget>("RvBScoringWidget");

}
