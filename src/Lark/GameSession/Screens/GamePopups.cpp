#include "Lark/GameSession/Screens/GamePopups.h"

#include <algorithm>

#include <fmt/format.h>

#include "Core/Log.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/Connection.h"
#include "Lark/Base/Happenings.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/GameSession/Model/ScoringUnits.h"
#include "Lark/GameSession/Screens/GameBottomBar.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/GameSession/Services/LostRound.h"
#include "Lark/GameSession/Services/MatchPlayResolver.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Play/Screens/Rounds/MinimizedGameWidget.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/WhilePageIsOpen.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::GameSession::GamePopups {

using Handicaps::WHSService;
using Shell::PopupManager;
using Shell::Router;
namespace ScriptLocalization = Texts::ScriptLocalization;

namespace {

constexpr char Confirm[] = "Confirm";
constexpr char LinkAccount[] = "LinkAccount";
constexpr char SaveAndLeave[] = "SaveAndLeave";
constexpr char HandicapPrompt[] = "UI/Views/WHSEndGameVerify";

GameService& Games() { return Services::Need<GameService>(); }

void Report(ErrorPtr const& error, std::string_view logPrefix)
{
    if (!error)
        return;
    error->DebugLog(logPrefix);
    Games().Analytics.Error(error);
}

bool HasHandicapCardToSend()
{
    using enum Handicaps::WHSRoundStatus;
    auto const status = Handicaps::WHSGameUtils::GetStatusInRound(
        GameManager::Current(), Shell::SignedInUserId(), GameManager::CurrentRoundId());
    return status != NONE && status != RETURNED;
}

bool IsTooShortForHandicap()
{
    return HasHandicapCardToSend()
        && !Handicaps::WHSGameUtils::HasEnoughHoles(
            GameManager::Current(), Shell::SignedInUserId(), GameManager::CurrentRoundId());
}

Task<> CheckCompetitionHcp()
{
    auto const error = co_await Shell::WhilePageIsOpen(TryCheckCompetitionHcp(GameManager::Current()));
    Report(error, "GamePopups::TryCheckCompetitionHcp: ");
}

Task<> LeaveConfirmed()
{
    // The home page leads to the golfer's own group, not to one whose scores they keep for others.
    if (auto const group = GameManager::CurrentGroup(); group && !group->HasPlayer(Shell::SignedInUserId()))
        Play::MinimizedGameWidget::RefreshSavedGame();
    ExitOptions const options{.RouteToLandingPage = true};
    auto const error = co_await GameManager::Exit(options);
    if (error)
        error->DebugLog("GamePopups::TryLeaveGame: ");
}

Task<bool> AskToEndCompleteRound()
{
    using ScriptLocalization::Get;
    auto const game = GameManager::Current();
    auto const isUnplayed = [](auto const& score) { return score->Unplayed != Game::UnplayedHole::No; };
    bool hasUnplayed = false;
    if (auto const group = GameManager::CurrentGroup()) {
        for (auto const id : GetScoringUnits(*game, *group))
            hasUnplayed |= std::ranges::any_of(game->GetHoleScoresByUserId(group->RoundId(), id), isUnplayed);
    }
    return PopupManager::Confirm(Get(hasUnplayed ? "MatchPlayTieScript_5" : "EndGamePopup_Title"),
        Get("EndGamePopup_Text"), Get("EndRound"), Get("Back"), /*isFullscreen=*/true);
}

Task<> EndCompleteRound()
{
    if (!co_await AskToEndCompleteRound())
        co_return;
    // Meanwhile a partner may have chosen more holes, or taken a score back.
    bool const isComplete =
        GameScoringUtils::IsHoleScoresEnteredForGroup(GameManager::Current(), GameManager::CurrentGroupId());
    co_await (isComplete ? EndConfirmed() : TryEndGame());
}

enum class Ending { Ordinary, WithHandicapCard, NotYet };

// A round that counts for the handicap ends as an ordinary one only if the user says so. Until it has ended, it counts.
Task<Ending> ChooseEnding()
{
    using ScriptLocalization::Get;
    using enum Shell::UIPopupButtonStyle;
    auto& handicaps = Services::Need<WHSService>();
    bool const isTooShort = IsTooShortForHandicap();
    if (!HasHandicapCardToSend())
        co_return Ending::Ordinary;
    if (!isTooShort && handicaps.Manager.IsLoggedIn())
        co_return Ending::WithHandicapCard;

    bool const canLink = !isTooShort && Handicaps::HasActiveProvider();
    std::string const terms = isTooShort ? "HCPRequirement" : canLink ? "HCPUnlinked" : "HCPWithoutFederation";
    Shell::UIPopupPreset popup;
    popup.HeadlineText = Get(terms + "_Title");
    popup.ContentText = Get(terms + "_Text");
    popup.Buttons = {{Confirm, Get("TurnOffAndEndRound"), canLink ? Secondary : Primary},
        {PopupManager::CancelId, Get("ContinuePlaying"), Cancel}};
    if (canLink)
        popup.Buttons.insert(popup.Buttons.begin(), {LinkAccount, Get("Popup_HCPAccountNotLinked_OK")});
    auto const answer = co_await PopupManager::Show(std::move(popup));
    if (answer == LinkAccount) {
        handicaps.OpenProviderLogin(WHSService::RoutingIdentifierScorecard); // Leads back to the card.
        co_return Ending::NotYet;
    }
    if (answer != Confirm) {
        if (auto const bar = GameBottomBar::Current())
            bar->OnClick_OpenScoring();
        co_return Ending::NotYet;
    }
    co_return Ending::Ordinary;
}

// The last step, once everything is answered.
void OpenFinalCard(Ending ending)
{
    bool const isFromSettings = Router::History().GetLatestEntry().Uri.starts_with("/settings/");
    auto const eventName = isFromSettings ? "LarkGameSettingsEndGameButton" : "LarkScoreCardEndGameButton";
    auto const game = GameManager::Current();
    auto const round = GameManager::CurrentRound();
    auto& analytics = Games().Analytics;

    if (ending == Ending::WithHandicapCard && Router::Next("/handicap/sendscorecard")) {
        analytics.Log(game, eventName);
        return;
    }
    if (round && round->CourseId() != 0 && Shell::SignedInUser()) {
        Router::Next(fmt::format("/scorecard/{}/{}/true/false", Shell::SignedInUserId(), round->Id()));
    } else {
        auto const error = Error::GameConfigurationFailed();
        PopupManager::Error(ScriptLocalization::FormatTitle(error),
            ScriptLocalization::Get("EndGame_InvalidData", "Error. Please try again later."));
        analytics.Error(game, round, error);
        Router::Default();
    }
    analytics.Log(game, round, eventName);
}

// "Jonas (3), Amina (1)": who lacks how many holes.
std::string ListMissing(GroupRound const& round)
{
    using namespace Game::GameLocalizationExtensions;
    std::string list;
    for (auto const& [id, count] : round.CountMissing()) {
        auto const members = GetMemberNames(*round.Event, round.Round->Id(), id);
        auto const name = Texts::Outside(members.empty() ? GetFirstName(*round.Event, id) : members);
        list += fmt::format("{}{} ({})", list.empty() ? "" : ", ", name, count);
    }
    return list;
}

Task<> CloseMatchPlayGame(GroupRound group)
{
    auto const holes = GameManager::CurrentRound()->HolesType();
    auto const popup = PopupManager::Show("CloseMatchplay", {ListMissing(group)});
    auto const answer = co_await popup;
    if (answer == SaveAndLeave)
        co_return co_await LeaveConfirmed();
    bool const sharesHoles = answer == "DistributePoints";
    if (!sharesHoles && answer != "LeavePoints")
        co_return;
    bool const isTooShort = IsTooShortForHandicap();
    if (isTooShort && co_await ChooseEnding() == Ending::NotYet)
        co_return;
    auto const round = GameManager::CurrentRound();
    if (sharesHoles && round && round->HolesType() != holes)
        co_return co_await TryEndGame(); // A partner has chosen more holes, which weren't meant.
    if (sharesHoles)
        Games().MatchPlay.FillHoleScores(GameManager::Current(), GameManager::CurrentRoundId());
    if (isTooShort)
        OpenFinalCard(Ending::Ordinary);
    else
        co_await EndConfirmed();
}

// The others may still be playing, or entering what they have played.
Task<> EndForGroup(GroupRound round)
{
    using ScriptLocalization::Get;
    auto const board = Game::GameEngineBridge::GetLeaderboard(/*primary=*/true);
    bool const hasPoints = board && std::ranges::any_of(board->Players, &Game::Scorecard::UsePoints);
    auto const popup = PopupManager::Show("EndGamePartialRoundWithOthers",
        {ListMissing(round), hasPoints ? Get("EndGame_PickedUp", "", Get("ScoreKeys_PickedUp")) : ""});
    auto const answer = co_await popup;
    if (answer == SaveAndLeave)
        co_await LeaveConfirmed();
    else if (answer == Confirm)
        co_await EndConfirmed();
}

}

Task<> WatchRound(int64_t roundId, std::optional<int64_t> playerId)
{
    auto const error =
        co_await GameManager::OpenGame(std::to_string(roundId), GameIdType::Round, playerId, /*spectate=*/true);
    if (!error)
        co_return;
    if (!Api::Connection::IsMissing(*error))
        co_return PopupManager::Error(error);
    Tell(LostRound::Closed);
    Happenings::Report(Happening::Round); // Whoever has offered the round didn't know.
}

Task<> TryEndGame()
{
    if (GameManager::Current()->Id() == 0) {
        Log::Error("GamePopups::TryEndGame: Game not found");
        Router::Default();
        co_return;
    }
    if (GameScoringUtils::IsHoleScoresEnteredForGroup(GameManager::Current(), GameManager::CurrentGroupId()))
        co_return co_await EndCompleteRound();

    co_await CheckCompetitionHcp();
    auto const round = GameManager::CurrentRound();
    if (!round) {
        Log::Error("GamePopups::TryEndGame: Round not found");
        Router::Default();
        co_return;
    }
    bool const isMatchPlay = Game::GameFormatSettings::IsMatchPlayFormat({round->PrimaryGame()});
    auto const group = GameScoringUtils::GetGroupRound(GameManager::Current(), round, GameManager::CurrentGroup());
    if (isMatchPlay && Games().MatchPlay.HasOpenMatches())
        co_return co_await CloseMatchPlayGame(group);
    if (group.IsValid() && !group.IsClosed() && group.Group->GetPlayers().size() >= 2)
        co_return co_await EndForGroup(group);
    auto const ending = co_await ChooseEnding();
    if (ending == Ending::WithHandicapCard) {
        Shell::AppCanvas::Instance()->OpenResourceToView(HandicapPrompt, /*ignoreStatusBarAndSafeArea=*/true);
    } else if (ending == Ending::Ordinary) {
        auto const popup = PopupManager::Show("EndGamePartialRound");
        if (co_await popup == Confirm)
            OpenFinalCard(Ending::Ordinary);
    }
}

Task<> EndConfirmed()
{
    co_await CheckCompetitionHcp();
    auto const ending = co_await ChooseEnding();
    if (ending != Ending::NotYet)
        OpenFinalCard(ending);
}

Task<> SwitchOffHandicap()
{
    if (!HasHandicapCardToSend())
        co_return;
    auto const error = co_await Services::Need<WHSService>().Rounds.ToggleHandicapRound(
        GameManager::Current(), /*enabled=*/false, GameManager::CurrentRoundId());
    Report(error, "GamePopups::SwitchOffHandicap: ");
}

Task<> TryLeaveGame()
{
    auto const popup = PopupManager::Show("LeaveGameConfirmation");
    auto const answer = co_await popup;
    if (answer == Confirm)
        co_await LeaveConfirmed();
}

void HideResultsInfo() { TaskUtils::Forget(PopupManager::Show("HideResultsDuringPlay")); }

Task<ErrorPtr> TryCheckCompetitionHcp(Game::GameEventPtr game)
{
    auto& handicaps = Services::Need<WHSService>();
    auto const roundId = GameManager::CurrentRoundId();
    if (!game || handicaps.GameUtils.IsOwnHCPRound(game, roundId) || !game->Competition.ForceHandicapRound
        || !game->Competition.IsJoined(Shell::SignedInUserId()))
        co_return nullptr;
    co_return co_await handicaps.Rounds.ToggleHandicapRound(game, /*enabled=*/true, roundId);
}

}
