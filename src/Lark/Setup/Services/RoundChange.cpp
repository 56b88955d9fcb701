/*
 * Changes the current round, but first asks the golfer if places, scores or results would be lost.
 * ChangeRound tries the edit through FindLosses, lets Describe turn the losses into text, and asks
 * until the confirmed text is the one that still holds. Only then does the edit run on the game
 * itself, followed by taking back the winners whose match is gone.
 */
#include "Lark/Setup/Services/RoundChange.h"

#include <algorithm>

#include <fmt/format.h>

#include "Core/EnumNames.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Setup {

using namespace Game;
namespace GameManager = GameSession::GameManager;
using Texts::ScriptLocalization::Get;

namespace {

// "1-3, 7"
std::string ToRanges(std::set<int> const& holes)
{
    // Relies on the set being sorted and without duplicates. For 1, 2, 3, 7 the inner loop moves
    // last to 3 and stops at 7, which gives "1–3"; 7 then stands alone.
    std::vector<std::string> ranges;
    for (auto hole = holes.begin(); hole != holes.end();) {
        int const first = *hole;
        int last = first;
        while (++hole != holes.end() && *hole == last + 1)
            last = *hole;
        ranges.push_back(first == last ? std::to_string(first) : fmt::format("{}–{}", first, last));
    }
    return fmt::format("{}", fmt::join(ranges, ", "));
}

std::string GetNames(GameEvent const& game, std::vector<int64_t> const& ids)
{
    std::vector<std::string> names;
    for (auto const id : ids)
        names.push_back(Texts::Outside(GameLocalizationExtensions::GetPlayerName(&game, id, {})));
    return fmt::format("{}", fmt::join(names, ", "));
}

// Adds an end-of-match score for each winner without setting its strokes. RoundRecord takes a
// winner only from such a score with strokes above 0.
void TakeBackWinners(GameEvent& game, int64_t roundId, std::vector<int64_t> const& winners)
{
    for (auto const id : winners) {
        auto const score = std::make_shared<HoleScore>();
        score->RoundId = roundId;
        score->HoleNumber = HoleScore::MatchPlayEndHole;
        score->UserId = id;
        game.TryAddHoleScore(score, /*ignoreEvents=*/false);
    }
}

}

std::string Describe(GameEvent const& game, RoundRecord::Losses const& losses)
{
    if (losses.IsEmpty())
        return "";
    std::vector<std::string> lines{Get("RoundChange_Text")};
    auto const add = [&](char const* term, std::string const& what) {
        if (!what.empty())
            lines.push_back(Get(term, "", what));
    };
    add("RoundChange_Places", GetNames(game, losses.Places));
    add("RoundChange_Rounds", GetNames(game, losses.Rounds));
    add("RoundChange_Holes", ToRanges(losses.Holes));
    for (auto const& [type, hole] : losses.Contests)
        lines.push_back(Get("RoundChange_Contest", "{0} {1}", Get(EnumText(type)), std::to_string(hole)));
    add("RoundChange_Winners", GetNames(game, losses.Winners));
    return fmt::format("{}", fmt::join(lines, "\n"));
}

Task<bool> ChangeRound(RoundEdit edit, ChangeQuestion question)
{
    auto const game = GameManager::Current();
    if (!game || !GameManager::CurrentRound())
        co_return false;
    // Looked up once, before the first question. Ids without a player in the game are skipped.
    std::vector<PlayerPtr> removed;
    for (auto const id : question.Removed) {
        if (auto const player = game->GetPlayer(id))
            removed.push_back(player);
    }
    RoundRecord::Losses losses;
    for (std::string confirmed;;) {
        losses = FindLosses(*game, GameManager::CurrentRoundId(), edit);
        for (auto const& player : removed) // Their ids may be others after a question.
            std::erase(losses.Places, player->UserId);
        auto const described = Describe(*game, losses);
        auto const* const separator = question.Text.empty() || described.empty() ? "" : "\n\n";
        auto const text = question.Text + separator + described;
        // The first pass leaves here without a question if there is no text to show. After a yes
        // the losses are found again: the same text ends the loop, a different one is asked about
        // anew.
        if (text.empty() || text == confirmed) // Another phone may have changed meanwhile what would be lost.
            break;
        bool const isUsual = question.Headline.empty();
        bool const isConfirmed =
            co_await Shell::PopupManager::Confirm(isUsual ? Get("RoundChange_Title") : question.Headline, text,
                isUsual ? Get("RoundChange_Confirm") : "", Get("Popup_ConfirmCourseChange_Cancel"));
        // The current game may be another one after the popup, and the yes wasn't meant for that.
        if (!isConfirmed || game != GameManager::Current() || !GameManager::CurrentRound())
            co_return false;
        confirmed = text;
    }
    edit(*game, GameManager::CurrentRound());
    // Uses the losses of the last pass, as the match that was won can't be compared any more after
    // the edit.
    TakeBackWinners(*game, GameManager::CurrentRoundId(), losses.Winners);
    co_return true;
}

}
