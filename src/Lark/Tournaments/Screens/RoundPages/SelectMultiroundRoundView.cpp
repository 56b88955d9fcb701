/*
 * Lists the rounds of an event and sends the user on to the right screen for the one chosen. A
 * tournament's rounds come straight from the loaded game, while a Red-vs-Blue event keeps its
 * rounds as child games, so these are first loaded through the parent event. A choice makes the
 * round current and settles whether the user watches or plays before any routing, because the
 * group lookup and the choice of route depend on both. The list and a chosen child are loaded
 * through the same _load.
 */
#include "Core/TaskUtils.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/GameSession/Screens/GameView.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Setup/Screens/Competitions/TallisNotices.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Lark/Tournaments/Screens/RoundPages/SelectMultiroundRoundElement.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

using namespace GameSession;
using Choice = SelectMultiroundRoundElement::Choice;
using Game::EventRoundPtr;
using Game::GameEventPtr;
using Shell::Router;
using Texts::ScriptLocalization::Get;
namespace TournamentUtils = Game::TournamentUtils;

// Asks which round of the current tournament or Red-vs-Blue event the user wants to play or watch.
class SelectMultiroundRoundView final : public GameSession::GameView {
public:
    static MemberTable const& Members();

private:
    // Looked up at each use, so nothing is held between calls.
    static GameService& Games() { return Services::Need<GameService>(); }

    using GameView::OnOpen;
    // The round and group passed in are ignored, as choosing them is the purpose of this view. The
    // using declaration above keeps the base class's other overloads from being hidden by this
    // one.
    void OnOpen(Shell::ViewContext const&, bool isPrevious, GameEventPtr const& game, EventRoundPtr const&,
        Game::RoundGroupPtr const&) override;
    // The rows hold finished strings, so they are rebuilt in the new language; for Red-vs-Blue
    // this loads the event again.
    void OnLanguageChanged() override { Populate(); }

    void Populate();
    void ShowRounds();
    Task<> ShowChildren();
    void MultiroundSelected(int64_t roundId);
    bool OpenOrganiserRound(EventRoundPtr const& round);
    Task<> ChildSelected(int64_t gameId);
    static void SelectOwnGroup();
    // A view-only game counts as spectating, whatever GameManager says.
    bool IsSpectating() const { return GameManager::IsSpectating() || _game->IsViewOnly; }
    void OnClick_Previous();

    Handle<Controls::ItemList> _list;
    Handle<SelectMultiroundRoundElement> _roundElement;

    GameEventPtr _game;
    Stage::LatestLoad _load{this};
};

void SelectMultiroundRoundView::OnOpen(Shell::ViewContext const&, bool isPrevious, GameEventPtr const& game,
    EventRoundPtr const&, Game::RoundGroupPtr const&)
{
    // Coming back keeps the game, its rows and the current round, which saves another load. A
    // first opening has no game yet and so always fills the list.
    bool const keepsRows = isPrevious && _game;
    if (!keepsRows) {
        _game = game;
        GameManager::SetCurrentRoundId(0);
    }
    GameManager::UpdateUserTournamentSpectateStateByLoadType();
    if (!keepsRows)
        Populate();
}

void SelectMultiroundRoundView::Populate()
{
    _list->ShowLoading();
    // A language change can arrive before the first opening, when there is no game; the list then
    // just shows that it is loading.
    if (_game && _game->GetGameEventType() == Game::GameEventType::RedsVsBlue)
        TaskUtils::Forget(ShowChildren());
    else if (_game)
        ShowRounds();
}

void SelectMultiroundRoundView::ShowRounds()
{
    auto const& rounds = _game->Rounds;
    Controls::RowList rows;
    // The name is left empty for a single round, and the row then hides its label. The handler
    // captures the id rather than the round and looks it up again on selection.
    for (auto const& round : rounds) {
        auto const course = _game->GetCourseByRoundId(round->Id());
        rows.Add(_roundElement,
            Choice{.RoundName =
                       rounds.size() > 1 ? Game::GameLocalizationExtensions::GetRoundDisplayName(*_game, round) : "",
                .GameName = _game->Name(),
                .CourseName = course ? course->Name : "",
                .ClubName = course ? course->ClubName : "",
                .StartTime = Game::GameTimeUtils::GetAdjustedTimeForRound(*_game, round),
                .OnSelected = [this, id = round->Id()] { MultiroundSelected(id); }});
    }
    _list->Show(std::move(rows));
}

Task<> SelectMultiroundRoundView::ShowChildren()
{
    // The game may be the event itself or one of its children. A child 12 with parent 7 loads 7;
    // event 7, whose parent id is 0, loads 7 as well.
    int64_t const eventId = _game->Parent.Id == 0 ? _game->Id() : _game->Parent.Id;
    auto const event = co_await _load.Only(Games().RvBService.LoadSuperEvent(eventId, /*configVersion=*/0));
    if (event.HasError()) {
        EventScreens::Report(event.Error(), "SelectMultiroundRoundView::OnOpen");
        co_return _list->ShowFailed(event.Error());
    }

    // Refers into the loaded result, which the coroutine keeps alive until the rows are built.
    auto const& children = event.Value()->Children;
    Controls::RowList rows;
    for (auto const& child : children) {
        // A child without rounds still gets a row, filled from a default round.
        auto const round = child.Rounds.empty() ? Game::RelatedRound() : child.Rounds.front();
        rows.Add(_roundElement,
            Choice{.RoundName = children.size() > 1 ? Get("Round_Number", "ROUND {0}", round.Order) : "",
                .GameName = child.Name,
                .CourseName = round.Course.Name,
                .ClubName = round.Course.ClubName,
                .StartTime = Game::GameTimeUtils::GetAdjustedTimeForRound(round),
                .OnSelected = [this, id = child.Id] { TaskUtils::Forget(ChildSelected(id)); }});
    }
    _list->Show(std::move(rows));
}

void SelectMultiroundRoundView::MultiroundSelected(int64_t roundId)
{
    // The round may have gone from the game since its row was built; the choice is then ignored.
    auto const round = _game->GetRoundById(roundId);
    if (!round)
        return;
    bool const isOrganisers = TournamentUtils::IsBusinessTournament(_game.get());
    if (GameManager::Current()->GetRoundById(roundId)) {
        // Must be worked out before the current round is changed, or the comparison would always
        // hold. In an organiser's tournament, going from round 3 to round 4 ends spectating, while
        // choosing 3 again keeps it; other events keep it either way.
        bool const keepsSpectating = !isOrganisers || GameManager::CurrentRoundId() == roundId;
        GameManager::SetCurrentRoundId(roundId);
        // The previous group belonged to the round selected before.
        GameManager::SetCurrentGroupId(0);
        GameManager::UpdateSpectateState(keepsSpectating && IsSpectating());
    }

    if (TournamentUtils::IsUserTournament(_game.get()) && !IsSpectating()) {
        // Relies on the current round set above, in which it looks for the user's group.
        SelectOwnGroup();
        Games().Routing.RouteToMultiroundGroupSelect(roundId);
    } else if (isOrganisers && OpenOrganiserRound(round)) {
        return;
    } else if (IsSpectating()) {
        Games().Routing.RouteToLeaderboards(roundId);
        Games().Analytics.Log("Spectate", {{"Round", roundId}, {"User", Shell::SignedInUserId()}});
    } else if (!TournamentUtils::IsTournament(_game.get())) {
        Games().Analytics.TrackJoinGame(_game, round);
        Router::Next("/groupmanagement/wizard");
    }
}

// False for one who watches a round that is open.
bool SelectMultiroundRoundView::OpenOrganiserRound(EventRoundPtr const& round)
{
    // Players are handled first, even while spectating, and the join is logged only when the
    // callback runs.
    if (_game->HasPlayer(Shell::SignedInUserId())) {
        Setup::TallisGameStateNotification::Open(
            _game, round, [](GameEventPtr const& game, EventRoundPtr const& joined) {
                Games().Analytics.TrackJoinGame(game, joined);
            });
    } else if (!IsSpectating() || !round->IsConfigured) {
        // Reached by those who do not play: anyone not spectating goes to the groups, and so does
        // a spectator if the round is not configured yet.
        Games().Routing.RouteToMultiroundGroupSelect(round->Id());
    } else if (round->GenericConfig.IsScoringDisabled) {
        // Still counts as handled, so the caller does not go on to the leaderboards.
        Shell::PopupManager::Error(Get("Popup_ScoringDisabled"));
    } else {
        // Only a spectator gets this far, so the caller's next branch opens the leaderboards.
        return false;
    }
    return true;
}

Task<> SelectMultiroundRoundView::ChildSelected(int64_t gameId)
{
    Shell::LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
    // Read from the listed game before the wait and used again after it.
    bool const onlyWatches = _game->IsViewOnly;
    auto const game = co_await _load.Only(GameManager::LoadById(
        std::to_string(gameId), GameIdType::Event, {.Spectate = onlyWatches, .RouteToGame = true}));
    if (game.HasError())
        co_return EventScreens::ShowAndReport(game.Error(), "SelectMultiroundRoundView::OnRoundSelected");

    // Done only after a successful load, so a failure leaves the current group alone.
    GameManager::SetCurrentGroupId(0);
    bool const isPlayer = game.Value()->HasPlayer(Shell::SignedInUserId());
    // Someone who is not in the game but may do more than view stops spectating, and so reaches
    // the group selection instead of the leaderboards.
    if (!isPlayer && !onlyWatches && GameManager::IsSpectating())
        GameManager::UpdateSpectateState(/*forceSpectate=*/false);
    // Asked again, because the step above may have changed the answer.
    if (GameManager::IsSpectating()) {
        Games().Routing.RouteToLeaderboards();
        Games().Analytics.Log("Spectate");
    } else {
        SelectOwnGroup();
        Games().Routing.RouteToRvBGroupSelect();
    }
}

void SelectMultiroundRoundView::SelectOwnGroup()
{
    auto const group = GameManager::Current()->GetGroupByUserId(GameManager::CurrentRoundId(), Shell::SignedInUserId());
    // Without a group the current one stays as it is, so callers clear it beforehand where an old
    // one must not remain.
    if (group)
        GameManager::SetCurrentGroupId(group->Id());
}

void SelectMultiroundRoundView::OnClick_Previous()
{
    EventScreens::LeaveEvent();
    Router::PreviousOrDefault();
}

MemberTable const& SelectMultiroundRoundView::Members()
{
    // GameView is named as the base, and Populate is listed as a handler although it is also
    // called directly.
    static auto const table = MemberTable::Of<SelectMultiroundRoundView, GameView>({
        Field<&SelectMultiroundRoundView::_list>(),
        Field<&SelectMultiroundRoundView::_roundElement>(),
        Handler<&SelectMultiroundRoundView::Populate>(),
        Handler<&SelectMultiroundRoundView::OnClick_Previous>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<SelectMultiroundRoundView>("SelectMultiroundRoundView");

}
