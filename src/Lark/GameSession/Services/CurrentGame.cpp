#include "Lark/GameSession/Services/CurrentGame.h"

#include <algorithm>
#include <utility>

#include "Core/Format.h"
#include "Core/MainLoop.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Session.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Game/Model/Operations/GroupUtils.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/GameSession/Model/Spectating.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GamePermissions.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/GameSession/Services/GameSync.h"
#include "Lark/GameSession/Services/LostRound.h"
#include "Lark/GameSession/Services/RefusedEdit.h"
#include "Lark/GameSession/Services/RoundConfigStore.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/Overlays.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::GameSession {

using Game::EventLoadType;
using Game::GameEventPtr;
using Game::GameEventType;
using Shell::PopupManager;

namespace {

// A tournament gets its rounds, groups and players one after the other, and can't be scored before it has them.
bool AwaitsOrganizer(Game::GameEvent const& game, ErrorPtr const& error)
{
    return Game::TournamentUtils::IsAppTournament(&game)
        && (error == Error::InvalidRound() || error == Error::GameHasNoGroups() || error == Error::GameHasNoPlayers()
            || error == Error::GameHasNoTeams());
}

}

CurrentGame::CurrentGame(
    Api::ISession& session, GameSync& sync, RoundConfigStore& roundConfigs, GameAnalytics& analytics)
    : _session(session), _sync(sync), _roundConfigs(roundConfigs), _analytics(analytics)
{
    _answers += sync.OnResultsMerged.Add(
        [this](bool haveValuesChanged) { InvokeSyncEvents(haveValuesChanged ? Engine::Load : Engine::Keep); });
    _answers += sync.OnGameTakenOver.Add(
        [this](GameEventPtr const& game, FormerIds const& formerIds) { OnGameSynced(game, formerIds); });
    _answers += sync.OnSyncRefused.Add([this](ErrorPtr const& error) {
        _analytics.Error(error);
        if (Api::Connection::IsMissing(*error))
            TaskUtils::Forget(OfferToKeepScores());
        else
            TellOfRefusedEdit(*_game, error);
    });
    _answers += sync.OnGolferShutOut.Add([this] {
        bool const hasPlayed = _game->HasPlayer(_session.Data().UserId); // Else the golfer kept the scores of others.
        LeaveRound(hasPlayed ? LostRound::Removed : LostRound::Closed);
    });
}

bool CurrentGame::CanEdit() const
{
    return !IsSpectating || IsEditing || GamePermissions::IsAllowedToEditAppTournament(_game);
}

void CurrentGame::SetRoundId(int64_t roundId)
{
    int64_t const former = std::exchange(_roundId, roundId);
    if (roundId <= 0)
        return;
    if (former > 0)
        InvokeEvents(Engine::Load);
    else
        LoadEngine(); // It may still have another round of the game.
}

void CurrentGame::SetGroupId(int64_t groupId)
{
    int64_t const former = GroupId();
    _selectedGroupId.reset(); // The latest choice counts.
    _groupId = groupId;
    if (former == groupId)
        return;
    RememberKeptGroup();
    if (!_announcement)
        InvokeEvents(Engine::Keep);
}

void CurrentGame::SetSelectedGroup(int64_t groupId)
{
    _selectedGroupId = groupId != 0 && _game->GetGroupById(groupId) ? std::optional(groupId) : std::nullopt;
    RememberKeptGroup();
}

// ---- Making a game current ----

void CurrentGame::SetGame(GameEventPtr game, Game::EventRoundPtr round, Game::RoundGroupPtr group, bool invokeEvents)
{
    _analytics.SetGame(game, round, group);
    if (_game->Id() != game->Id())
        Leave();
    MakeCurrent(game);
    _roundId = round ? round->Id() : 0;
    _groupId = group ? group->Id() : 0;
    bool const isBackNine = round && round->HolesType() == Game::HolesType::Back9;
    Hole = group ? group->StartHole() : isBackNine ? 10 : 1;
    if (_game->Id() < 0)
        IsSpectating = false; // Whoever makes a game may edit it.
    Shell::RouteViewController::KeepGame();
    if (invokeEvents)
        InvokeEvents(Engine::Load);
}

void CurrentGame::Load(GameEventPtr game, std::optional<int64_t> roundId, LoadOptions const& options, GameIdType idType)
{
    _analytics.LoadGame(game, roundId, options.Spectate, options.RouteToGame);
    Leave();
    MakeCurrent(game);
    auto const type = _game->GetGameEventType();
    if (idType == GameIdType::Code && type == GameEventType::UserTournament)
        _roundId = 0; // The user chooses one.
    else
        _roundId = roundId.value_or(_game->Rounds.empty() ? 0 : _game->Rounds.front()->Id());
    // A golfer who plays in the round is in the own group, as a player, whoever or whatever has led here.
    auto const own = _game->GetGroupByUserId(_roundId, _session.Data().UserId);
    bool const spectates = options.Spectate && !own;
    auto const group = own || !options.PlayerId ? own : _game->GetGroupByUserId(_roundId, *options.PlayerId);
    auto const keptGroupId = group || spectates ? 0 : FindKeptGroup();
    _groupId = group ? group->Id() : keptGroupId;

    bool const isAppTournament = type == GameEventType::UserTournament || type == GameEventType::RedsVsBlue;
    if (_groupId != 0 || isAppTournament || _roundConfigs.Get(_roundId).IsSpectating) {
        if (_groupId == 0 && !spectates)
            _groupId = FindFirstGroup();
        RememberLoadType(idType);
        Hole = GameScoringUtils::GetFirstHoleWithoutScore(_game, Round(), Group());
        UpdateSpectateState(spectates);
    } else {
        // The user has been scoring this round without a place in it.
        IsSpectating = false;
        _groupId = FindFirstGroup();
        if (options.RouteToGame && type != GameEventType::Organization)
            Shell::Router::Next("/groupmanagement/wizard");
    }
    InvokeEvents(Engine::Load);
}

void CurrentGame::Clear()
{
    Game::GameEngineBridge::ClearCurrentGame();
    StoreSpectateState(/*isSpectating=*/true);
    Load(nullptr, {}, {}, GameIdType::Event);
    Shell::RouteViewController::KeepGame();
}

bool CurrentGame::ReturnTo(std::shared_ptr<OpenGame> const& former)
{
    auto const find = [this](Game::GameEvent const& game) {
        return _sync.Find(std::to_string(game.Id()), GameIdType::Event);
    };
    if (former == _open)
        return _game->Id() == 0 || find(*_game);
    auto const held = find(*former->Game);
    if (former->Game->Id() < 0 && !held)
        return false;
    Leave();
    _open = former;
    _roundId = former->RoundId;
    _groupId = former->GroupId;
    _selectedGroupId = former->SelectedGroupId;
    Hole = former->Hole;
    IsSpectating = former->IsSpectating;
    IsEditing = former->IsEditing;
    _loadType = former->LoadType;
    Watch(_sync.SetCurrent(held ? held->GetGame() : former->Game));
    if (_game->Id() != 0)
        FindRoundAndGroup(*former->Ids, /*isNewVersion=*/false);
    if (_game->Id() > 0)
        UpdateSpectateState(/*forceSpectate=*/IsSpectating);
    InvokeEvents(Engine::Load);
    if (_game->Id() > 0)
        TaskUtils::Forget(RefreshAfterReturn());
    return true;
}

Task<> CurrentGame::RefreshAfterReturn()
{
    _isReturning = true;
    co_await _sync.Hold(_game)->Refresh();
    _isReturning = false;
}

void CurrentGame::LeaveForgotten()
{
    bool const isHeld = _game->Id() == 0 || _sync.Find(std::to_string(_game->Id()), GameIdType::Event);
    if (!isHeld && Shell::Router::History().GetLatestEntry().IsGameView)
        GoHome();
}

void CurrentGame::Leave()
{
    *_open = {_game, _roundId, _groupId, _selectedGroupId, Hole, IsSpectating, IsEditing, _loadType, FormerIds(*_game)};
    _open = std::make_shared<OpenGame>();
}

void CurrentGame::MakeCurrent(GameEventPtr const& game)
{
    Watch(_sync.SetCurrent(game ? game : std::make_shared<Game::GameEvent>()));
    if (!game)
        _loadType.Reset();
    _selectedGroupId.reset();
    IsEditing = false;
}

void CurrentGame::Watch(GameEventPtr const& game)
{
    _game = game;
    _configVersion = _game->ConfigVersion;
    _game->EnsureEvents();
    _gameChanges = _game->PropertyChanged.Add([this](Game::GameChange change) { OnGamePropertyChanged(change); });
}

void CurrentGame::RememberKeptGroup()
{
    if (!Group() || _game->HasPlayerInRound(_session.Data().UserId, _roundId))
        return;
    auto config = _roundConfigs.Get(_roundId);
    config.KeptGroup = GroupId();
    _roundConfigs.Set(_roundId, config);
}

int64_t CurrentGame::FindKeptGroup() const
{
    auto const group = _game->GetGroupById(_roundConfigs.Get(_roundId).KeptGroup);
    return group && !group->IsDeleted() ? group->Id() : 0;
}

// The group in which those play by now who were in the removed one. Whoever keeps their scores goes on with them.
int64_t CurrentGame::FindSuccessor(FormerIds const& formerIds) const
{
    auto const countKept = [&](Game::RoundGroupPtr const& group) {
        return std::ranges::count_if(
            group->GetPlayers(), [&](auto const& player) { return formerIds.WasInGroup(_groupId, player.UserId); });
    };
    auto const groups = _game->GetGroups(_roundId);
    auto const next = std::ranges::max_element(groups, {}, countKept);
    return next != groups.end() && countKept(*next) > 0 ? (*next)->Id() : FindFirstGroup();
}

// One that still plays, if there is any: the others can only be watched.
int64_t CurrentGame::FindFirstGroup() const
{
    auto const groups = _game->GetGroups(_roundId);
    if (!Round() || groups.empty())
        return 0;
    auto const playing =
        std::ranges::find_if(groups, [](auto const& group) { return group->Status != Game::RoundGroupStatus::Closed; });
    return (playing != groups.end() ? *playing : groups.front())->Id();
}

// ---- Spectating ----

EventLoadType CurrentGame::LoadedBy() const
{
    return _loadType.EventId() == _game->Id() ? _loadType.Type() : EventLoadType::None;
}

// Loading the same game again keeps the first type.
void CurrentGame::RememberLoadType(GameIdType idType)
{
    if (_game->Id() == 0 || _loadType.EventId() == _game->Id())
        return;
    if (idType == GameIdType::Code)
        _loadType.Set(_game->Id(), _game->IsViewOnly ? EventLoadType::ViewCode : EventLoadType::JoinCode);
    else
        _loadType.Set(_game->Id(), idType == GameIdType::Round ? EventLoadType::RoundId : EventLoadType::EventId);
}

void CurrentGame::UpdateSpectateState(bool forceSpectate)
{
    Spectating const rules{.Game = *_game,
        .Round = Round(),
        .Group = _game->GetGroupById(_groupId),
        .UserId = _session.Data().UserId,
        .LoadedBy = LoadedBy(),
        .IsForced = forceSpectate};
    if (rules.IsOutsider())
        _groupId = 0;
    IsSpectating = rules.IsSpectator();
    StoreSpectateState(IsSpectating);
}

void CurrentGame::UpdateUserTournamentSpectateStateByLoadType()
{
    if (_game->GetGameEventType() == GameEventType::UserTournament)
        IsSpectating = LoadedBy() != EventLoadType::JoinCode;
}

void CurrentGame::StoreSpectateState(bool isSpectating)
{
    if (!Round())
        return;
    auto config = _roundConfigs.Get(_roundId);
    config.IsSpectating = isSpectating;
    _roundConfigs.Set(_roundId, config);
}

// ---- Changes ----

Task<> CurrentGame::OfferToKeepScores()
{
    using Texts::ScriptLocalization::Get;
    auto const gone = _game;
    auto const roundId = _roundId;
    auto const userId = _session.Data().UserId;
    bool const hasOwnScores =
        gone->GetGameEventType() == GameEventType::Single && Game::GroupUtils::KeepOwnScores(*gone, roundId, userId);
    bool const isOnlooker = IsSpectating || _isReturning
        || (Game::TournamentUtils::IsAppTournament(gone.get()) && !gone->HasPlayerInRound(userId, _roundId));
    if (!hasOwnScores && isOnlooker)
        co_return LeaveRound(LostRound::Deleted);
    if (!hasOwnScores) {
        PopupManager::Error(Get("RoundDeleted_Title"), Get("RoundDeleted_Text"));
        co_return;
    }
    bool const isWanted = co_await PopupManager::Confirm(
        Get("RoundDeleted_Title"), Get("RoundDeleted_Keep"), Get("RoundDeleted_KeepButton"), Get("Social_NotNow"));
    if (!isWanted)
        co_return;
    auto const kept = Game::GroupUtils::KeepOwnScores(*gone, roundId, userId);
    if (_game != gone) { // Its end has led home, or the golfer has gone on to another round.
        _sync.Forget(gone->Id());
        (void)co_await _sync.Hold(kept)->SendWholeGame(HoldBack::Never);
        co_return;
    }
    SetGame(kept, kept->Rounds.front(), kept->Groups.front(), /*invokeEvents=*/true);
    Hole = GameScoringUtils::GetFirstHoleWithoutScore(kept, Round(), Group());
    _sync.Forget(gone->Id());
    bool const isOver = kept->Groups.front()->Status == Game::RoundGroupStatus::Closed;
    if (!isOver)
        Shell::Overlays::LeaveFor("/enterscore/" + std::to_string(_roundId));
    co_await _sync.Hold(kept)->Send();
    if (!isOver || _game != kept)
        co_return;
    Shell::Router::History().Clear(/*keepLatest=*/false); // The way back would lead to the deleted round.
    Shell::Overlays::LeaveFor(Format::Text("/roundsummaryview/{0}/{1}", _roundId, userId));
}

void CurrentGame::OnGamePropertyChanged(Game::GameChange change)
{
    if (!CanEdit()) {
        PopupManager::Error("DEV ERROR",
            "Non-creator tried to change the game even though it's loaded in spectate mode.", /*devOnly=*/true);
        return;
    }
    TaskUtils::Forget(InvokeEventsNextFrame());
    if (_game->Id() == 0)
        return;
    auto const sender = _sync.Hold(_game);
    if (change != Game::GameChange::Results)
        return sender->OnEdited();
    _game->SetIsConfigured(true); // Whoever scores has left the set-up, whichever way.
    sender->OnResultsChanged();
}

void CurrentGame::OnGameSynced(GameEventPtr const& game, FormerIds const& formerIds)
{
    bool const isNewVersion = game->ConfigVersion != _configVersion;
    Watch(game);
    bool const hasGroup = FindRoundAndGroup(formerIds, isNewVersion);
    CheckIsScoringDisabled();
    UpdateSpectateState(/*forceSpectate=*/IsSpectating);
    InvokeSyncEvents(Engine::Load);
    auto const userId = _session.Data().UserId;
    bool const isRound = !Game::TournamentUtils::IsAppTournament(game.get()); // Their pages tell it themselves.
    if (isRound && formerIds.HadPlace(userId) && !game->HasPlayer(userId) && !game->IsCreator(userId)
        && _game == game) {
        bool const keepsScores = hasGroup && !game->GameCode.empty(); // Only those who may write get this code.
        keepsScores ? Tell(LostRound::Removed) : LeaveRound(LostRound::Removed);
    }
}

bool CurrentGame::FindRoundAndGroup(FormerIds const& formerIds, bool isNewVersion)
{
    auto const game = _game;
    if (auto const roundId = formerIds.FindRound(*game, _roundId); roundId != _roundId) {
        if (_roundId < 0)
            _roundConfigs.Set(roundId, _roundConfigs.Get(_roundId));
        _roundId = roundId;
    }
    auto const userId = _session.Data().UserId;
    bool const wasOwnGroup = formerIds.WasInGroup(GroupId(), userId);
    if (_groupId < 0)
        _groupId = formerIds.FindGroup(*game, _groupId);
    if (_selectedGroupId.value_or(0) < 0)
        SetSelectedGroup(formerIds.FindGroup(*game, *_selectedGroupId));

    // Another phone may have given the user a place or another one, taken it away, or deleted the group.
    auto const own = game->GetGroupByUserId(_roundId, userId);
    bool const isGone = Group() && Group()->IsDeleted();
    bool const hadPlace = formerIds.HadPlace(userId);
    if (isGone || (own && (wasOwnGroup || !hadPlace)))
        _selectedGroupId.reset();
    bool const isOrganization = isNewVersion && game->GetGameEventType() == GameEventType::Organization;
    bool const goesToOwn = own && (wasOwnGroup || !hadPlace || isGone || isOrganization);
    int64_t const next = goesToOwn ? own->Id() : isGone ? FindSuccessor(formerIds) : _groupId;
    auto const round = Round();
    bool const hasLostHole = round && !Game::HolesTypeExtensions::Includes(round->HolesType(), Hole);
    if (std::exchange(_groupId, next) != next || hasLostHole)
        Hole = GameScoringUtils::GetFirstHoleWithoutScore(game, Round(), Group());
    RememberKeptGroup(); // It has a real id now.
    return !isGone;
}

void CurrentGame::CheckIsScoringDisabled() const
{
    auto const round = Round();
    if (IsSpectating || _game->IsCompleted || !_game->IsReadOnly || !round || !round->GenericConfig.IsScoringDisabled)
        return;
    auto* const canvas = Shell::AppCanvas::Instance();
    if (!canvas || Shell::Router::History().GetLatestEntry().Uri.starts_with("/multiround/selectround"))
        return;
    PopupManager::Hide();
    canvas->OpenResourceToView("UI/Elements/TallisGameReloadOverlay");
}

// ---- Events ----

Task<> CurrentGame::InvokeEventsNextFrame()
{
    if (_announcement)
        co_return;
    auto const announcement = _announcement.emplace();
    co_await MainLoop::NextFrame();
    _announcement.reset();
    InvokeEvents(Engine::Load);
    announcement.SetCompleted();
}

Task<> CurrentGame::UntilAnnounced() const
{
    if (_announcement)
        co_await _announcement->GetTask();
}

void CurrentGame::InvokeEvents(Engine engine)
{
    auto const game = _game; // A listener may open another one.
    if (engine == Engine::Load)
        LoadEngine();
    OnGameChanged(game, Round(), Group());
}

void CurrentGame::LoadEngine()
{
    auto const course = _game->GetCourseByRoundId(RoundId());
    bool const awaitsScorecard = course && course->Holes.empty(); // Just chosen from the catalogue.
    if (auto const error = Game::GameEngineBridge::LoadGame(*_game, RoundId(), GroupId());
        error && _game->Id() != 0 && !awaitsScorecard && !AwaitsOrganizer(*_game, error)) {
        error->DebugLog("GameManager::InvokeEvents: ");
        _analytics.GameEngineLoadError(error);
    }
}

void CurrentGame::InvokeSyncEvents(Engine engine)
{
    auto const game = _game;
    InvokeEvents(engine);
    if (game == _game)
        OnGameSyncedToServer(game, Round(), Group());
}

}
