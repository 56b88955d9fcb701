#include "Lark/Tournaments/Screens/EventScreens.h"

#include "Core/Format.h"
#include "Lark/Api/Connection.h"
#include "Lark/Game/Model/EventRound.h"
#include "Lark/Game/Model/Wording/GameFormatLocalizer.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/GameSession/Services/LostRound.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/WhilePageIsOpen.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Tournaments::EventScreens {

using Shell::Router;

void Report(ErrorPtr const& error, std::string_view source)
{
    if (!error)
        return;
    error->DebugLog(std::string(source) + ": ");
    Services::Need<GameSession::GameService>().Analytics.Error(error, {{"source", std::string(source)}});
}

void ShowAndReport(ErrorPtr const& error, std::string_view source)
{
    Report(error, source);
    Shell::PopupManager::Error(error);
}

bool NeedRound(Game::EventRoundPtr const& round, std::string_view source)
{
    if (round)
        return true;
    Router::PreviousOrDefault();
    ShowAndReport(Error::InvalidRound(), source);
    return false;
}

bool IsDeleted(ErrorPtr const& error) { return error && Api::Connection::IsMissing(*error); }

void ShowRefreshFailure(ErrorPtr const& error, std::string_view source)
{
    if (!IsDeleted(error))
        return ShowAndReport(error, source);
    Report(error, source);
    LeaveRound(GameSession::LostRound::Deleted);
}

Task<> RefreshGame(std::string source)
{
    Shell::LoadingIndicator::Scope const loading;
    auto const error = co_await Shell::WhilePageIsOpen(GameSession::GameManager::ForceRefreshCurrentGame());
    bool const hasLeft = GameSession::GameManager::Current()->Id() == 0; // Those who only watch are told, and led home.
    if (!hasLeft)
        ShowRefreshFailure(error, source);
}

void GoBack()
{
    if (!Router::History().GetPreviousEntry().IsGameView)
        LeaveEvent();
    Router::PreviousOrDefault();
}

void LeaveEvent()
{
    Services::Need<GameSession::GameService>().RvBService.Clear();
    GameSession::GameManager::Clear();
}

std::string NameOf(Game::GameEvent const& game, Game::EventRoundPtr const& round)
{
    return Texts::Outside(
        game.Parent.Name.empty() ? Game::GameLocalizationExtensions::GetDisplayName(game, round) : game.Parent.Name);
}

std::string RoundTitle(int64_t order)
{
    auto const word = Texts::ScriptLocalization::Get("Round");
    return order < 1 ? word : Format::Text("{0} {1}", word, order);
}

std::string CourseAndClub(std::string const& course, std::string const& club)
{
    return Texts::Outside(club.empty() || club == course ? course : course + ", " + club);
}

std::string HolesTitle(Game::EventRound const& round)
{
    using enum Game::HolesType;
    auto const holes = round.HolesType();
    return Texts::ScriptLocalization::Get(holes == Front9 ? "Front9" : holes == Back9 ? "Back9" : "Full18");
}

std::string FormatTitle(int64_t formatId)
{
    Game::GameFormatLocalizer const texts;
    bool const isSingles = formatId == Game::GameFormat::MatchPlayIndividual;
    return isSingles ? texts.GetTournamentTitle(formatId) : texts.GetFullTitle(formatId);
}

}
