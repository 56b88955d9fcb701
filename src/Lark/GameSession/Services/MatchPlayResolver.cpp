#include "Lark/GameSession/Services/MatchPlayResolver.h"

#include <algorithm>
#include <set>

#include "Core/TaskUtils.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Game/Model/Operations/GroupUtils.h"
#include "Lark/Game/Model/Operations/HoleLookups.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/GameSession/Model/ScoringUnits.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/Prompts/PopupPresets.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::GameSession {

using namespace Game;
using Shell::PopupManager;
using Shell::UIPopupButtonStyle;
namespace ScriptLocalization = Texts::ScriptLocalization;

namespace {

using Matches = std::vector<MatchplayDataPtr>;

constexpr char IdPlayer1[] = "Player1";
constexpr char IdPlayer2[] = "Player2";
constexpr char IdTie[] = "Tie";
constexpr char IdYes[] = "Yes";
constexpr char IdNo[] = "No";
constexpr char EndMatchplayPresetId[] = "EndMatchplay";
constexpr char Conceded[] = "conc."; // In place of a match's score.
constexpr int WinnerStrokes = 18;
constexpr int NoStrokes = -1;
constexpr size_t MaxMatchesInGroup = 2;
constexpr int LastHole = 18;

Matches GetAllMatches()
{
    auto const leaderboard = GameEngineBridge::GetLeaderboard(/*primary=*/true);
    return leaderboard ? leaderboard->MatchUps : Matches();
}

Matches OfGroup(Matches matches, GameEvent const& game, RoundGroup const& group)
{
    std::set<int64_t> ids;
    for (auto const& player : group.Players)
        ids.insert(player.UserId);
    for (auto const& team : game.GetTeamsByGroupId(group.Id()))
        ids.insert(team->Id);
    std::erase_if(matches, [&](auto const& match) { return !match->HasAnyPlayer(ids); });
    matches.resize(std::min(matches.size(), MaxMatchesInGroup));
    return matches;
}

// Whether the scorer has named the winner before the holes did.
bool IsGivenUp(GameEvent const& game, MatchplayData const& match)
{
    return match.WinScore == Conceded && HasNamedWinner(game, GameManager::CurrentRoundId(), match);
}

// Those of the current group that nobody has won on the holes yet.
Matches GetOpenMatches(GameEvent const& game)
{
    auto const group = GameManager::CurrentGroup();
    auto matches = group ? OfGroup(GetAllMatches(), game, *group) : Matches();
    std::erase_if(matches, [&](auto const& match) { return match->IsEnded && !IsGivenUp(game, *match); });
    return matches;
}

MatchPlayWinner GetCurrentLeader(MatchplayData const& match, int lastHole)
{
    auto const hole = match.GetHole(lastHole);
    return hole ? hole->Leader : MatchPlayWinner::Tied;
}

bool HasNeededAllHoles(MatchplayData const& match)
{
    return std::ranges::none_of(match.Card.Holes, [](auto const& hole) { return hole.Standing.empty(); });
}

bool HasEndedEarly(MatchplayDataPtr const& match) // On the holes.
{
    return match->IsEnded && match->WinScore != Conceded && !HasNeededAllHoles(*match);
}

std::optional<int> GetDecidingHole(MatchplayData const& match)
{
    auto const hole = std::ranges::find(match.Card.Holes, match.WinScore, &MatchplayHole::Standing);
    return match.IsEnded && hole != match.Card.Holes.end() ? std::optional(hole->HoleNumber) : std::nullopt;
}

// Those that the current group had still to play when the match was decided.
std::set<int> GetUnneededHoles(MatchplayData const& match)
{
    int const startHole = GameManager::CurrentGroup()->StartHole();
    auto const getPlace = [&](int hole) { return (hole - startHole + LastHole) % LastHole; };
    auto const decidingHole = GetDecidingHole(match);
    std::set<int> holes;
    for (auto const& hole : match.Card.Holes) {
        if (decidingHole && getPlace(hole.HoleNumber) > getPlace(*decidingHole))
            holes.insert(hole.HoleNumber);
    }
    return holes;
}

// What has become of it while a question was open. Nullptr if the current group doesn't play it any more.
MatchplayDataPtr GetLatest(GameEvent const& game, MatchplayData const& match)
{
    auto const group = GameManager::CurrentGroup();
    auto const matches = group ? OfGroup(GetAllMatches(), game, *group) : Matches();
    auto const latest = std::ranges::find(matches, match.LeftPlayerId, &MatchplayData::LeftPlayerId);
    return latest == matches.end() ? nullptr : *latest;
}

// Those who enter scores for the matches.
std::vector<int64_t> GetUnits(GameEvent const& game, RoundGroup const& group, Matches const& matches)
{
    auto ids = GetScoringUnits(game, group);
    if (!GameFormatSettings::IsTeamGame({game.GetRoundById(group.RoundId())->PrimaryGame()})) {
        std::erase_if(ids, [&](int64_t id) {
            return std::ranges::none_of(matches, [id](auto const& match) { return match->HasPlayer(id); });
        });
    }
    return ids;
}

HoleScores GetUnplayed(GameEvent const& game, RoundGroup const& group, std::vector<int64_t> const& ids)
{
    HoleScores unplayed;
    for (auto const id : ids) {
        std::ranges::copy_if(game.GetHoleScoresByUserId(group.RoundId(), id), std::back_inserter(unplayed),
            [](auto const& score) { return score->Unplayed != UnplayedHole::No; });
    }
    return unplayed;
}

// Whether the group has gone on scoring after a match that has ended early, or has stopped there. Then some phone was
// answered.
bool IsAnswered(GameEvent const& game, RoundGroup const& group, MatchplayDataPtr const& match)
{
    auto const unneeded = GetUnneededHoles(*match);
    return std::ranges::any_of(GetUnits(game, group, {match}), [&](int64_t id) {
        return std::ranges::any_of(game.GetHoleScoresByUserId(group.RoundId(), id),
            [&](auto const& score) { return unneeded.contains(score->HoleNumber); });
    });
}

std::string NameOf(GameEventPtr const& game, int64_t id)
{
    return Texts::Outside(GameLocalizationExtensions::GetPlayerName(game.get(), id, {}));
}

// The id of the button. Empty if a partner has settled the question, which closes it. Nullopt if it was dismissed, or the
// user has left the game meanwhile.
Task<std::optional<std::string>> Ask(GameEventPtr game, Shell::UIPopupPreset popup, std::function<bool()> isDue)
{
    if (auto const look = Shell::PopupPresets::Find(EndMatchplayPresetId)) {
        popup.Image = look->Image;
        popup.ImageRGBA = look->ImageRGBA;
    }
    auto const watch = GameManager::OnGameChanged().Add([&](auto const&...) {
        if (game == GameManager::Current() && !isDue())
            PopupManager::Hide();
    });
    auto const answer = co_await PopupManager::Show(std::move(popup));
    if (game != GameManager::Current())
        co_return std::nullopt;
    if (!isDue())
        co_return std::string();
    co_return answer == PopupManager::CancelId ? std::nullopt : std::optional(answer);
}

}

void MatchPlayResolver::Resolve(GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group,
    int currentHole, bool forceResolve, Callback callback)
{
    if (!game || !round || !group)
        return;
    if (!callback)
        callback = [](bool) {};
    if (forceResolve || group->Id() != _currentGroupId || round->HolesType() != _currentHoles)
        SetUnresolved();
    _currentGroupId = group->Id();
    _currentHoles = round->HolesType();
    if (game->IsCompleted || _isResolving)
        return callback(true);

    auto const all = GetAllMatches();
    auto matches = OfGroup(all, *game, *group);
    for (auto const& match : matches) {
        if (match->IsEnded)
            continue;
        _resolvedRoundId = -1; // It may have ended before, until somebody corrected a score.
        _answeredMatches.erase(match->LeftPlayerId);
    }
    if (IsRoundResolved(round->Id()) || std::ranges::none_of(all, &MatchplayData::IsEnded))
        return callback(true);
    if (matches.empty())
        return;

    if (GameScoringUtils::IsHoleScoresEnteredForGroup(game, group->Id())) {
        auto const lastHole = GroupUtils::GetLastHoleForGroup(*game, group);
        std::erase_if(matches, [&](auto const& match) {
            bool const isNamed = match->Winner != MatchPlayWinner::Tied; // Perhaps on a partner's phone.
            return GetCurrentLeader(*match, lastHole) != MatchPlayWinner::Tied || (isNamed && !forceResolve);
        });
        _resolvedRoundId = round->Id();
        TaskUtils::Forget(ResolveEndOfGame(game, std::move(matches), std::move(callback)));
    } else if (std::ranges::any_of(all, HasEndedEarly)
        && std::ranges::any_of(matches, [&](auto const& match) { return GetDecidingHole(*match) == currentHole; })) {
        TaskUtils::Forget(ResolveMidgame(game, std::move(matches), round->Id(), std::move(callback)));
    }
}

bool MatchPlayResolver::HasOpenMatches(GameEvent const& game) const { return !GetOpenMatches(game).empty(); }

bool MatchPlayResolver::AreMatchesOver(GameEvent const& game) const
{
    auto const group = GameManager::CurrentGroup();
    auto const matches = group ? OfGroup(GetAllMatches(), game, *group) : Matches();
    return !matches.empty() && std::ranges::all_of(matches, &MatchplayData::IsEnded);
}

void MatchPlayResolver::SetUnresolved()
{
    _resolvedRoundId = -1;
    _isResolving = false;
    _answeredMatches.clear();
}

Task<> MatchPlayResolver::ResolveEndOfGame(GameEventPtr game, Matches tied, Callback callback)
{
    _isResolving = true;
    for (auto const& match : tied) {
        auto const isDue = [game, match] { // Until a partner has answered, or there are holes to play again.
            auto const latest = GetLatest(*game, *match);
            return latest && HasNeededAllHoles(*latest) && latest->Winner == match->Winner;
        };
        if (!co_await AskForWinner(game, match, ScriptLocalization::Get("MatchPlayTieScript_1"),
                ScriptLocalization::Get("MatchPlay_Tie"), isDue))
            co_return;
    }
    _isResolving = false;
    callback(false);
}

Task<> MatchPlayResolver::ResolveMidgame(GameEventPtr game, Matches matches, int64_t roundId, Callback callback)
{
    auto const groupSize = matches.size();
    auto const isDue = [game](MatchplayDataPtr const& match) {
        auto const group = GameManager::CurrentGroup();
        return match && group && HasEndedEarly(match) && !IsAnswered(*game, *group, match);
    };
    std::erase_if(
        matches, [&](auto const& match) { return !isDue(match) || _answeredMatches.contains(match->LeftPlayerId); });
    if (matches.empty())
        co_return;
    if (groupSize == 1)
        _resolvedRoundId = roundId;

    _isResolving = true;
    bool goesOn = false;
    for (auto const& match : matches) {
        auto const answer =
            co_await AskToGoOn(game, match, [game, match, isDue] { return isDue(GetLatest(*game, *match)); });
        if (!answer)
            co_return;
        auto const latest = GetLatest(*game, *match);
        if (!latest || !HasEndedEarly(latest)) { // Meanwhile a partner has corrected a score, or added holes.
            _resolvedRoundId = -1;
            continue;
        }
        goesOn |= *answer == IdYes;
        if (*answer == IdNo) // The group's other match may still be going on.
            FillHoleScores(game, roundId, {latest});
        if (!answer->empty())
            AddMatchplayResult(game, *match, MatchPlayWinner::Tied);
        _answeredMatches.insert(match->LeftPlayerId);
        if (_answeredMatches.size() == groupSize)
            _resolvedRoundId = roundId;
    }
    _isResolving = false;
    callback(goesOn);
}

Task<std::optional<MatchPlayWinner>> MatchPlayResolver::AskForWinner(
    GameEventPtr game, MatchplayDataPtr match, std::string headline, std::string noWinner, std::function<bool()> isDue)
{
    Shell::UIPopupPreset popup;
    popup.HeadlineText = std::move(headline);
    popup.ContentText = ScriptLocalization::Get("MatchPlayTieScript_2");
    popup.Buttons.push_back({IdPlayer1, NameOf(game, match->LeftPlayerId)});
    if (!noWinner.empty())
        popup.Buttons.push_back({IdTie, std::move(noWinner), UIPopupButtonStyle::PrimaryLight});
    popup.Buttons.push_back({IdPlayer2, NameOf(game, match->RightPlayerId)});
    auto const answer = co_await Ask(game, std::move(popup), std::move(isDue));
    if (!answer)
        co_return std::nullopt;
    if (answer->empty()) {
        auto const latest = GetLatest(*game, *match);
        co_return latest ? latest->Winner : MatchPlayWinner::Tied;
    }
    auto const winner = answer == IdTie ? MatchPlayWinner::Tied
        : answer == IdPlayer1           ? MatchPlayWinner::Left
                                        : MatchPlayWinner::Right;
    AddMatchplayResult(game, *match, winner);
    co_return winner;
}

Task<bool> MatchPlayResolver::AskForWinners(GameEventPtr game)
{
    auto const matches = GetOpenMatches(*game);
    auto const goesOn = matches.size() > 1 ? ScriptLocalization::Get("MatchPlayTieScript_3") : std::string();
    bool haveWinners = true;
    for (auto const& match : matches) {
        auto const isDue = [game, match] { // Until a partner has ended the match.
            auto const latest = GetLatest(*game, *match);
            bool const isSameAnswer = latest && match->IsEnded && latest->Winner == match->Winner; // To be put right.
            return latest && (!latest->IsEnded || isSameAnswer);
        };
        auto const winner =
            co_await AskForWinner(game, match, ScriptLocalization::Get("Popup_CloseMatchplay_GiveUp"), goesOn, isDue);
        if (!winner)
            co_return false;
        haveWinners &= *winner != MatchPlayWinner::Tied;
    }
    co_return haveWinners;
}

void MatchPlayResolver::TakeBackWinners(GameEventPtr const& game, int hole)
{
    for (auto const& match : GetOpenMatches(*game)) {
        auto const played = match->GetHole(hole);
        if (match->IsEnded && played && !played->Standing.empty())
            AddMatchplayResult(game, *match, MatchPlayWinner::Tied);
    }
}

Task<std::optional<std::string>> MatchPlayResolver::AskToGoOn(
    GameEventPtr game, MatchplayDataPtr match, std::function<bool()> isDue)
{
    Shell::UIPopupPreset popup;
    popup.HeadlineText = ScriptLocalization::Get("MatchPlayTieScript_5");
    popup.ContentText = ScriptLocalization::Get(
        "MatchPlayTieScript_6", "{0} {1}", NameOf(game, match->LeftPlayerId), NameOf(game, match->RightPlayerId));
    popup.Buttons = {{IdYes, ScriptLocalization::Get("MatchPlayTieScript_3")},
        {IdNo, ScriptLocalization::Get("MatchPlayTieScript_4"), UIPopupButtonStyle::Cancel}};
    return Ask(std::move(game), std::move(popup), std::move(isDue));
}

void MatchPlayResolver::AddMatchplayResult(GameEventPtr const& game, MatchplayData const& match, MatchPlayWinner winner)
{
    if (winner == MatchPlayWinner::Tied && !HasNamedWinner(*game, GameManager::CurrentRoundId(), match))
        return; // Sent late, it would take back a winner whom a partner has named meanwhile.
    auto const add = [&](int64_t id, MatchPlayWinner side) {
        auto const strokes = winner == side ? WinnerStrokes : NoStrokes;
        TryAddHoleScore(game, GameManager::CurrentRoundId(), id, HoleScore::MatchPlayEndHole, strokes);
    };
    add(match.LeftPlayerId, MatchPlayWinner::Left);
    add(match.RightPlayerId, MatchPlayWinner::Right);
}

void MatchPlayResolver::FillHoleScores(GameEventPtr const& game, int64_t roundId)
{
    auto const group = GameManager::CurrentGroup();
    auto matches = game && group ? OfGroup(GetAllMatches(), *game, *group) : Matches();
    std::erase_if(
        matches, [](auto const& match) { return match->WinScore == Conceded; }); // The holes would outweigh that.
    if (!matches.empty())
        FillHoleScores(game, roundId, matches);
}

void MatchPlayResolver::FillHoleScores(GameEventPtr const& game, int64_t roundId, Matches const& matches)
{
    auto const round = game->GetRoundById(roundId);
    auto const group = GameManager::CurrentGroup();
    if (!round || !group)
        return;
    for (auto const& match : matches) {
        auto const unneeded = GetUnneededHoles(*match);
        auto const hasCounted = [&](int number) { // Without the ball of somebody's partner.
            auto const hole = match->GetHole(number);
            return hole && !hole->Standing.empty();
        };
        for (auto const id : GetUnits(*game, *group, {match})) {
            for (auto const hole : GetHolesWithoutScore(*game, *round, id)) {
                if (!hasCounted(hole))
                    TryAddHoleScore(game, roundId, id, hole, /*strokes=*/0,
                        unneeded.contains(hole) ? UnplayedHole::Decided : UnplayedHole::Shared);
            }
        }
    }
}

bool MatchPlayResolver::FreeNeededHoles(GameEventPtr const& game)
{
    auto const group = GameManager::CurrentGroup();
    auto const round = group ? game->GetRoundById(group->RoundId()) : nullptr;
    if (!round || game->IsCompleted)
        return false;
    if (!GameFormatSettings::IsMatchPlayFormat({round->PrimaryGame()})) {
        auto const unplayed = GetUnplayed(*game, *group, GetScoringUnits(*game, *group));
        if (!unplayed.empty())
            FreeHoles(game, unplayed);
        return !unplayed.empty();
    }
    bool hasReopened = false;
    for (auto const& match : OfGroup(GetAllMatches(), *game, *group)) {
        auto const isNeeded = [&](HoleScorePtr const& score) {
            auto const hole = match->GetHole(score->HoleNumber);
            return score->Unplayed == UnplayedHole::Decided && hole && !hole->Standing.empty();
        };
        auto const unplayed = GetUnplayed(*game, *group, GetUnits(*game, *group, {match}));
        if (std::ranges::none_of(unplayed, isNeeded))
            continue;
        FreeHoles(game, unplayed);
        _answeredMatches.erase(match->LeftPlayerId);
        hasReopened = true;
    }
    return hasReopened;
}

void MatchPlayResolver::FreeHolesOf(GameEventPtr const& game, int64_t playerId)
{
    auto const group = GameManager::CurrentGroup();
    auto const matches = group && !game->IsCompleted ? OfGroup(GetAllMatches(), *game, *group) : Matches();
    for (auto const& match : matches) {
        if (auto const ids = GetUnits(*game, *group, {match}); std::ranges::count(ids, playerId) > 0)
            FreeHoles(game, GetUnplayed(*game, *group, ids));
    }
}

void MatchPlayResolver::FreeHoles(GameEventPtr const& game, HoleScores const& unplayed)
{
    for (auto const& score : unplayed) // Still marked, as a partner may have played them meanwhile.
        TryAddHoleScore(game, score->RoundId, score->UserId, score->HoleNumber, NoStrokes, score->Unplayed);
    _resolvedRoundId = -1;
    _isResolving = false;
}

void MatchPlayResolver::TryAddHoleScore(
    GameEventPtr const& game, int64_t roundId, int64_t playerId, int hole, int strokes, UnplayedHole unplayed)
{
    auto const score = std::make_shared<HoleScore>();
    score->RoundId = roundId;
    score->UserId = playerId;
    score->HoleNumber = hole;
    score->Strokes = strokes;
    score->Unplayed = unplayed;
    _gameAnalytics.TrySendGameStartAnalytics(game, score);
    game->TryAddHoleScore(score, /*ignoreEvents=*/false);
}

}
