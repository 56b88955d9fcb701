/*
 * Removes rounds from a user's history, and makes names and counts for it. DeleteRound gets the
 * kind of deletion from RoundHistory, and Remove asks the question that fits it. The RoundRemoval
 * that comes back decides whether GamesAPI hides one round or deletes the game. Questions and
 * requests take time, so Remove checks after each wait that the same user is still there.
 */
#include "Lark/Results/Services/UserRoundsService.h"

#include <algorithm>

#include "Core/StringExtensions.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Base/TimeService.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Storage/AppData.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Results {

using Shell::PopupManager;
using Texts::ScriptLocalization::Get;

namespace {

using RoundHistory::Deletion;
using Answer = Task<std::optional<RoundRemoval>>;

// The coroutine has its own copy of the pointer, which keeps the round alive while the question is
// open.
Answer AskToRemove(LegacyRoundPtr round, Deletion deletion)
{
    char const* const text = deletion == Deletion::FromHistory     ? "RemoveRoundOverlay_PlayedContent"
        : round->HcpRoundStatus != Handicaps::WHSRoundStatus::NONE ? "RemoveRoundOverlay_HCPContent"
                                                                   : "RemoveRoundOverlay_Content";
    bool const isConfirmed = co_await PopupManager::Confirm(round->Name.empty() ? "-" : Texts::Outside(round->Name),
        Get(text), Get("PlayedGameElementScript_3"), Get("PlayedGameElementScript_4"));
    if (!isConfirmed)
        co_return std::nullopt;
    bool const isOfEvent = RoundHistory::GetEventId(*round) != 0; // Leaving that would give up its other rounds too.
    // A HiddenRoundId other than 0 sends Remove to HideRound. With 0 it deletes the whole game.
    co_return RoundRemoval{.EventId = round->EventId, .HiddenRoundId = isOfEvent ? round->RoundId : 0};
}

Answer AskToLeaveEvent(int64_t eventId)
{
    auto const choice = co_await PopupManager::Show("LeaveTournament");
    // Any answer but "delete" counts as a cancellation.
    co_return choice == "delete" ? std::optional(RoundRemoval{eventId}) : std::nullopt;
}

// This is no coroutine: it hands on the task of the question that it picks, so its references are
// used only during the call.
Answer Ask(LegacyRoundPtr const& round, Deletion deletion, UserRoundsService::Question const& askCreator)
{
    if (deletion == Deletion::LeavesEvent)
        return AskToLeaveEvent(RoundHistory::GetEventId(*round));
    return deletion == Deletion::ForAllOrHandedOn ? askCreator(round) : AskToRemove(round, deletion);
}

std::string NameOfDay(DateTime day)
{
    return Texts::ScriptLocalization::Get("NewGame_Name", "Game {0}", Texts::Globalization::ToLocalizedDate(day, "d"));
}

// 3 for "Game 1/5/2026 (3)", 0 for a name without a number in brackets at its end.
int GetSuffixNumber(std::string const& name)
{
    // Without a space rfind gives npos, and npos + 1 is 0, so the whole name is looked at.
    auto suffix = name.substr(name.rfind(' ') + 1);
    if (!suffix.starts_with('('))
        return 0;
    // Takes the brackets off: "(3)" becomes "3".
    std::erase_if(suffix, [](char letter) { return (letter < '0' || letter > '9') && letter != '.'; });
    return StringExtensions::AsInt(suffix);
}

}

UserRoundsService::UserRoundsService(
    Api::ISession& session, GameSession::GameService& gameService, Question askCreator, EventDeletion deleteEvent)
    : GamesAPI(session, gameService, Services::Need<Storage::AppData>()),
      ListsAPI(session),
      StatsAPI(session),
      _session(session),
      _games(gameService),
      _askCreator(std::move(askCreator)),
      _deleteEvent(std::move(deleteEvent))
{
}

Task<> UserRoundsService::DeleteRound(
    LegacyRoundPtr legacyRound, std::function<void()> onDelete, std::function<void()> onCancel, std::string tempSource)
{
    // Holds copies of both callbacks, because _deleteEvent receives it too and may call it later.
    auto const tell = [onDelete, onCancel](bool isDeleted) {
        if (auto const& callback = isDeleted ? onDelete : onCancel)
            callback();
    };
    if (!legacyRound) {
        HandleError(Error::InvalidRound());
        co_return tell(false);
    }
    auto const deletion = RoundHistory::GetDeletion(*legacyRound, _session.Data().UserId);
    if (deletion == Deletion::Refused) {
        (void)PopupManager::Ok(Get("Popup_CannotRemoveTallisGame_Title"), Get("Popup_CannotRemoveTallisGame_Text"));
        co_return;
    }
    // From here _deleteEvent has the question, the deletion and the callback in its hands, and the
    // steps below are left out.
    if (deletion == Deletion::OfOwnEvent)
        co_return co_await _deleteEvent(legacyRound, tell);
    bool const isRemoved = co_await Remove(legacyRound, deletion, tempSource);
    tell(isRemoved);
    if (isRemoved)
        _games.Current.LeaveForgotten(); // A link may have opened the round behind the question.
}

// Gives false for a cancelled question, a failed request and a change of user alike, so
// DeleteRound calls onCancel for all three.
Task<bool> UserRoundsService::Remove(LegacyRoundPtr round, RoundHistory::Deletion deletion, std::string source)
{
    auto const user = _user.Hold();
    auto const removal = co_await Ask(round, deletion, _askCreator);
    // If the user has changed during the question, the answer must not delete anything under the
    // new account.
    if (!removal || !user.IsCurrent())
        co_return false;
    // Begins after the answer, so that it covers the request and not the question.
    Shell::LoadingIndicator::Scope const loading;
    auto const error =
        co_await (removal->HiddenRoundId != 0 ? GamesAPI.HideRound(removal->EventId, removal->HiddenRoundId)
                                              : DeleteGame(removal->EventId, removal->IsForAll, removal->NewCreatorId));
    // The result belongs to an earlier user, so it is neither shown nor logged.
    if (!user.IsCurrent())
        co_return false;
    if (error) {
        HandleError(error);
        co_return false;
    }
    // The ids differ when the answer named the event around the round instead of the round's own
    // game, as AskToLeaveEvent can.
    _games.Analytics.Log(
        removal->EventId == round->EventId ? "RoundDeleted" : "SuperGameDeleted", {{"event_action", source}});
    co_return true;
}

Task<ErrorPtr> UserRoundsService::DeleteGame(int64_t eventId, bool deleteForAll, int64_t newCreatorId)
{
    return GamesAPI.DeleteGame(eventId, deleteForAll, newCreatorId);
}

std::string UserRoundsService::GenerateNameForGame(DateTime day, std::optional<int64_t> gameId)
{
    auto const base = NameOfDay(day);
    // 0 means that the plain name is still free.
    int64_t next = 0;
    auto const avoid = [&](int64_t otherId, std::string const& name) {
        // A taken plain name has the suffix number 0, which makes next 2. If "Game 1/5/2026 (3)"
        // exists as well, next becomes 4, and gaps below it aren't filled. An empty gameId differs
        // from every id, so then no round is skipped; with one, a game doesn't stand in the way of
        // its own name. The sum has 64 bits, so the largest int can't overflow it.
        if (otherId != gameId && name.find(base) != std::string::npos)
            next = std::max<int64_t>({next, 2, GetSuffixNumber(name) + int64_t(1)});
    };
    // Looks only at what is loaded, so making a name never waits for the server.
    for (auto const& round : ListsAPI.GetPagerDataNoFetch(RoundPagerType::All, _session.Data().UserId)) {
        if (round)
            avoid(round->EventId, round->Name);
    }
    for (auto const& local : _games.LocalEventStore.GetLocalGames()) { // The lists lack what was made offline.
        if (local->Game->IsConfigured())
            avoid(local->Game->Id(), local->Game->Name());
    }
    return next == 0 ? base : base + Format::Text(" ({0})", next);
}

bool UserRoundsService::IsGeneratedName(std::string const& name, DateTime day)
{
    auto const base = NameOfDay(day);
    // Builds the name again from its number and compares all of it. "Game 1/5/2026 (3)" passes,
    // but "Game 1/5/2026 (03)" fails, and so does one with more text before the bracket.
    return name == base || (name.starts_with(base) && name == base + Format::Text(" ({0})", GetSuffixNumber(name)));
}

Task<Shell::RateAppManager::RoundCounts> UserRoundsService::GetRoundCounts(int64_t userId)
{
    auto const stats = co_await StatsAPI.UserGameStats(userId);
    // A failure goes to the debug log without a popup, and the caller gets default counts.
    if (stats.HasError()) {
        stats.Error()->DebugLog("UserRoundsService");
        co_return {};
    }
    co_return {.Total = stats.Value().TotalRoundsPlayed,
        .ThisYear = stats.Value().GetSeason(ServerTime::ThisYear()).TotalRoundsPlayed};
}

// Dereferences the error, so it must not be null.
void UserRoundsService::HandleError(ErrorPtr const& error)
{
    error->DebugLog("UserRoundsService:");
    _games.Analytics.Error(error);
    PopupManager::Error(error);
}

}
