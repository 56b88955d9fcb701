/*
 * Applies contest edits to a game and notifies its listeners, and builds the text that sums up a
 * contest configuration. The list operations of ContestResultExtensions do the work and return
 * whether something happened, which decides if the Results change is raised.
 */
#include "Lark/Setup/Model/GameContestUtils.h"

#include <fmt/format.h>

#include "Core/EnumNames.h"
#include "Core/Text.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Setup::GameContestUtils {

namespace Extensions = ContestResultExtensions;
namespace ScriptLocalization = Texts::ScriptLocalization;

// With ignoreEvents the result is still stored and marked as unsent; only the notification is left
// out.
void AddContestResult(Game::GameEventPtr const& game, Game::ContestResult const& result, bool ignoreEvents)
{
    if (game && Extensions::AddOrIgnoreDuplicate(game->ContestResults, result, /*isMerge=*/false) && !ignoreEvents)
        game->OnPropertyChanged(Game::GameChange::Results);
}

void MergeContestResults(Game::GameEventPtr const& game, ContestResults const& results, bool ignoreEvents)
{
    // The empty last argument means that nothing was just sent, so unsent local results with other
    // values stay as they are.
    if (game && Extensions::Merge(game->ContestResults, results, {}) && !ignoreEvents)
        game->OnPropertyChanged(Game::GameChange::Results);
}

void RemoveContestResult(Game::GameEventPtr const& game, int64_t roundId, int64_t userId, int holeNumber)
{
    // Round, hole and player are enough to find the stored result, so the key needs no value.
    Game::ContestResult const key{.RoundId = roundId, .HoleNumber = holeNumber, .PlayerId = userId};
    if (game && Extensions::RemoveResult(game->ContestResults, key))
        game->OnPropertyChanged(Game::GameChange::Results);
}

// Unlike the edits of results, this raises no event.
void ResetContestsForRound(Game::GameEventPtr const& game, Game::EventRoundPtr const& round)
{
    if (game && round)
        round->Contests.Reset();
}

std::string BuildContestString(Game::ContestConfig const& config, std::string_view emptyLocKey)
{
    if (!config.HasContests())
        return Text::IsBlank(emptyLocKey) ? "" : ScriptLocalization::Get(emptyLocKey);
    std::vector<std::string> lines;
    for (auto const type :
        {Game::ContestType::ClosestToPin, Game::ContestType::LongestDrive, Game::ContestType::StraightestDrive}) {
        if (config.HasContest(type)) {
            // Holes 3 and 7 end the line with "<b>3,7</b>". Types without a hole get no line.
            lines.push_back(fmt::format("<font-weight=400>{}: <b>{}</b>", ScriptLocalization::Get(EnumText(type)),
                fmt::join(config.GetHoles(type), ",")));
        }
    }
    return fmt::format("{}", fmt::join(lines, "\n"));
}

}
