/*
 * Puts the open questions of match play to the scorer in popups, and writes answers, filled holes
 * and freed holes into the game as hole scores. Resolve takes one due question after the other
 * from Next, and Ask hands each to the popup that fits its kind. A partner may change the game
 * while a popup is open, so matches are looked up again by their left player after a wait. The
 * scores written here pass through TryAddHoleScore.
 */
#include "Lark/GameSession/Services/MatchPlayResolver.h"

#include <algorithm>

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

constexpr char IdPlayer1[] = "Player1";
constexpr char IdPlayer2[] = "Player2";
constexpr char IdTie[] = "Tie";
constexpr char IdYes[] = "Yes";
constexpr char IdNo[] = "No";
constexpr char EndMatchplayPresetId[] = "EndMatchplay";
// AddMatchplayResult takes a stored result above 0 strokes for a win, so WinnerStrokes has to stay
// positive and NoStrokes must not become so.
constexpr int WinnerStrokes = 18;
constexpr int NoStrokes = -1;

GroupRound CurrentRound()
{
    return GameScoringUtils::GetGroupRound(
        GameManager::Current(), GameManager::CurrentRound(), GameManager::CurrentGroup());
}

// An invalid round counts as one without matches, which spares the callers a check of their own.
Matches CurrentMatches()
{
    auto const round = CurrentRound();
    return round.IsValid() ? round.GroupMatches() : Matches();
}

// What has become of it while a question was open. Nullptr if the current group doesn't play it any more.
MatchplayDataPtr GetLatest(int64_t leftPlayerId)
{
    auto const matches = CurrentMatches();
    auto const latest = std::ranges::find(matches, leftPlayerId, &MatchplayData::LeftPlayerId);
    return latest == matches.end() ? nullptr : *latest;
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

std::string NameOf(GameEventPtr const& game, int64_t id)
{
    using namespace GameLocalizationExtensions;
    // A side with member names is shown by these, and one without by its player name.
    auto const members = GetMemberNames(*game, GameManager::CurrentRoundId(), id);
    return Texts::Outside(members.empty() ? GetPlayerName(game.get(), id, {}) : members);
}

// The id of the button. Empty if a partner has settled the question, which closes it. Nullopt if it was dismissed, or the
// user has left the game meanwhile.
Task<std::optional<std::string>> ShowQuestion(
    GameEventPtr game, Shell::UIPopupPreset popup, std::function<bool()> isDue)
{
    // Only the picture comes from the preset. If there is no such preset, the question is asked
    // all the same.
    if (auto const look = Shell::PopupPresets::Find(EndMatchplayPresetId)) {
        popup.Image = look->Image;
        popup.ImageRGBA = look->ImageRGBA;
    }
    // Runs while the popup is open, and hides it once a partner's change has settled the question.
    // The references hold because the parameters live in the coroutine's frame, longer than this
    // subscription.
    auto const watch = GameManager::OnGameChanged().Add([&](auto const&...) {
        if (game == GameManager::Current() && !isDue())
            PopupManager::Hide();
    });
    auto const answer = co_await PopupManager::Show(std::move(popup));
    // Has to come before isDue, which looks at the current game and would judge the wrong round if
    // another one has been opened.
    if (game != GameManager::Current())
        co_return std::nullopt;
    // Checked before the button, too: if the scorer taps just as a partner's answer comes in, the
    // tap is dropped and the partner's result stands.
    if (!isDue())
        co_return std::string();
    co_return answer == PopupManager::CancelId ? std::nullopt : std::optional(answer);
}

}

RoundQuestion MatchPlayResolver::Next() const { return GameSession::Next(CurrentRound(), _asked); }

void MatchPlayResolver::NoteAsked(RoundQuestion question) { _asked.Unanswered.push_back(std::move(question)); }

void MatchPlayResolver::OnGameChanged() { _asked.KeepDue(CurrentRound()); }

Task<bool> MatchPlayResolver::Resolve()
{
    // Next is called anew each time, since Ask has noted the last question and its answer may have
    // made another one due.
    for (auto question = Next(); question.IsAboutMatch(); question = Next()) {
        if (!co_await Ask(question))
            co_return false;
    }
    // The loop also ends if a question is merely waiting in another call's popup. Ask lists it as
    // unanswered before the popup opens, so this call returns false then.
    co_return std::ranges::none_of(_asked.Unanswered, &RoundQuestion::IsAboutMatch);
}

// False if it was dismissed.
Task<bool> MatchPlayResolver::Ask(RoundQuestion question)
{
    auto const match = GetLatest(question.Match);
    if (!match)
        co_return true; // It has gone during the question before.
    // AskAgainWhoHasWon can repeat a question that was answered before. It counts as unanswered
    // again until its popup has brought a result.
    std::erase(_asked.Answered, question);
    NoteAsked(question);
    auto const isAnswered =
        co_await (question.What == RoundQuestion::Kind::PlayOn ? AskToGoOn(GameManager::Current(), match, question)
                                                               : AskWhoHasWon(GameManager::Current(), match));
    // If the question has left the list during the wait, it isn't put among the answered ones
    // either.
    if (isAnswered && std::erase(_asked.Unanswered, question) > 0)
        _asked.Answered.push_back(question);
    co_return isAnswered;
}

bool MatchPlayResolver::HasOpenMatches() const
{
    // False as well without a valid round, since all_of holds for an empty list.
    return !std::ranges::all_of(CurrentMatches(), &MatchplayData::IsEnded);
}

Task<> MatchPlayResolver::AskAgainWhoHasWon()
{
    auto const round = CurrentRound();
    if (!round.IsValid())
        co_return;
    // One dismissed popup ends the series. A match that has gone meanwhile counts as answered in
    // Ask, so the next one still gets its turn.
    for (auto const& match : round.GroupMatches()) {
        if (IsAllSquare(round, *match)
            && !co_await Ask({RoundQuestion::Kind::WhoHasWon, round.Group->Id(), match->LeftPlayerId, {}}))
            co_return;
    }
}

Task<bool> MatchPlayResolver::AskWhoHasWon(GameEventPtr game, MatchplayDataPtr match)
{
    auto const isDecided = [game](MatchplayData const& each) {
        return IsDecidedByHand(*game, GameManager::CurrentRoundId(), each);
    };
    // Due as long as the result is what it was when the popup opened. It is compared with
    // wasDecided, and not required to be undecided, so that AskAgainWhoHasWon can ask about a tie
    // that was already entered by hand.
    auto const isDue = [match, isDecided, wasDecided = isDecided(*match)] {
        auto const latest = GetLatest(match->LeftPlayerId); // A partner may have answered, or chosen more holes.
        return latest && HasNeededAllHoles(*latest) && latest->Winner == match->Winner
            && isDecided(*latest) == wasDecided;
    };
    Shell::UIPopupPreset popup;
    popup.HeadlineText = ScriptLocalization::Get("MatchPlayTieScript_1");
    popup.ContentText = ScriptLocalization::Get("MatchPlayTieScript_2");
    popup.Buttons = {{IdPlayer1, NameOf(game, match->LeftPlayerId)},
        {IdTie, ScriptLocalization::Get("MatchPlay_Tie"), UIPopupButtonStyle::PrimaryLight},
        {IdPlayer2, NameOf(game, match->RightPlayerId)}};
    auto const answer = co_await ShowQuestion(game, std::move(popup), isDue);
    // An empty answer means that the question was settled elsewhere: nothing is written, yet it
    // counts as answered. For Player1 the left side gets 18 strokes and the right side -1; for a
    // tie both get -1.
    if (answer && !answer->empty()) {
        AddMatchplayResult(game, match->LeftPlayerId, answer == IdPlayer1, answer == IdTie);
        AddMatchplayResult(game, match->RightPlayerId, answer == IdPlayer2, answer == IdTie);
    }
    co_return answer.has_value();
}

Task<bool> MatchPlayResolver::AskToGoOn(GameEventPtr game, MatchplayDataPtr match, RoundQuestion question)
{
    Shell::UIPopupPreset popup;
    popup.HeadlineText = ScriptLocalization::Get("MatchPlayTieScript_5");
    popup.ContentText = ScriptLocalization::Get(
        "MatchPlayTieScript_6", "{0} {1}", NameOf(game, match->LeftPlayerId), NameOf(game, match->RightPlayerId));
    popup.Buttons = {{IdYes, ScriptLocalization::Get("MatchPlayTieScript_3")},
        {IdNo, ScriptLocalization::Get("MatchPlayTieScript_4"), UIPopupButtonStyle::Cancel}};
    // The popup stays only while this very question is among the due ones, whatever else changes
    // in the round.
    auto const answer = co_await ShowQuestion(game, std::move(popup),
        [question] { return std::ranges::count(GetDueQuestions(CurrentRound()), question) > 0; });
    // Yes writes nothing: the question is answered, and the remaining holes stay open for scores.
    // No fills the holes of this match alone.
    if (answer == IdNo) // The group's other match may still be going on.
        FillHoleScores(game, GameManager::CurrentRoundId(), {GetLatest(match->LeftPlayerId)});
    co_return answer.has_value();
}

void MatchPlayResolver::AddMatchplayResult(GameEventPtr const& game, int64_t side, bool hasWon, bool isTie)
{
    auto const roundId = GameManager::CurrentRoundId();
    // Decides how a tie is written. A side stored with 18 strokes gets -1 without a mark, which
    // takes its win back; a side with no result, or with -1, gets -1 marked as Shared.
    auto const stored = HoleResultExtensions::FindResult(game->PlayedHoles, roundId, side, HoleScore::MatchPlayEndHole);
    // Marked as unplayed, a tie that is sent late doesn't take back a winner whom a partner has named meanwhile.
    bool const isMarked = isTie && !(stored && stored->Strokes > 0);
    TryAddHoleScore(game, roundId, side, HoleScore::MatchPlayEndHole, hasWon ? WinnerStrokes : NoStrokes,
        isMarked ? UnplayedHole::Shared : UnplayedHole::No);
}

void MatchPlayResolver::FillHoleScores(GameEventPtr const& game, int64_t roundId)
{
    auto matches = CurrentMatches();
    std::erase_if(matches, [](auto const& match) { return IsConceded(*match); }); // The holes would outweigh that.
    if (!matches.empty())
        FillHoleScores(game, roundId, matches);
}

void MatchPlayResolver::FillHoleScores(GameEventPtr const& game, int64_t roundId, Matches const& matches)
{
    auto const round = CurrentRound();
    if (!round.IsValid())
        return;
    for (auto const& match : matches) {
        // Missing holes that the match no longer needs are marked as Decided, the others as
        // Shared. FreeNeededHoles relies on the difference when it looks for a match that has
        // opened again.
        auto const unneeded = round.UnneededHoles(*match);
        // A hole that has a standing already counts in the match, so a score missing there is left
        // missing and no 0 is entered.
        auto const hasCounted = [&](int number) { // Without the ball of somebody's partner.
            auto const hole = match->GetHole(number);
            return hole && !hole->Standing.empty();
        };
        for (auto const id : round.UnitsOf(*match)) {
            for (auto const hole : GetHolesWithoutScore(*game, *round.Round, id)) {
                if (!hasCounted(hole))
                    TryAddHoleScore(game, roundId, id, hole, /*strokes=*/0,
                        unneeded.contains(hole) ? UnplayedHole::Decided : UnplayedHole::Shared);
            }
        }
    }
}

bool MatchPlayResolver::FreeNeededHoles(GameEventPtr const& game)
{
    auto const round = CurrentRound();
    if (!round.IsValid() || game->IsCompleted)
        return false;
    auto const& group = *round.Group;
    // Outside match play no hole can be spared by an early end, so whatever is marked as unplayed
    // is freed, without a look at the standings.
    if (!GameFormatSettings::IsMatchPlayFormat({round.Round->PrimaryGame()})) {
        auto const unplayed = GetUnplayed(*game, group, GetScoringUnits(*game, group));
        if (!unplayed.empty())
            FreeHoles(game, unplayed);
        return !unplayed.empty();
    }
    bool hasReopened = false;
    for (auto const& match : round.GroupMatches()) {
        // A hole marked as Decided that has a standing now belongs to the match again. Say 17 and
        // 18 were marked when a match ended on 16: if 17 then gets a standing, both are freed, and
        // so are the match's Shared holes.
        auto const isNeeded = [&](HoleScorePtr const& score) {
            auto const hole = match->GetHole(score->HoleNumber);
            return score->Unplayed == UnplayedHole::Decided && hole && !hole->Standing.empty();
        };
        auto const unplayed = GetUnplayed(*game, group, round.UnitsOf(*match));
        if (std::ranges::none_of(unplayed, isNeeded))
            continue;
        FreeHoles(game, unplayed);
        hasReopened = true;
    }
    return hasReopened;
}

void MatchPlayResolver::FreeHolesOf(GameEventPtr const& game, int64_t playerId)
{
    auto const round = CurrentRound();
    if (!round.IsValid() || game->IsCompleted)
        return;
    // Unlike in FreeNeededHoles, no hole has to be needed again: finding the id among the match's
    // scoring units is enough.
    for (auto const& match : round.GroupMatches()) {
        if (auto const ids = round.UnitsOf(*match); std::ranges::count(ids, playerId) > 0)
            FreeHoles(game, GetUnplayed(*game, *round.Group, ids));
    }
}

// Works on a list collected beforehand, so the scores added here can't disturb the loop. With -1
// strokes instead of 0 the hole is open again.
void MatchPlayResolver::FreeHoles(GameEventPtr const& game, HoleScores const& unplayed)
{
    for (auto const& score : unplayed) // Still marked, as a partner may have played them meanwhile.
        TryAddHoleScore(game, score->RoundId, score->UserId, score->HoleNumber, NoStrokes, score->Unplayed);
}

// Makes a new score each time and leaves the stored one alone, which callers may still hold. The
// analytics get the game before the score is added to it.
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
