/*
 * Completes a round with made-up scores for its players, or for its teams in a combined team game.
 * Fill collects the ids and has FillPlayer add a score for each hole not yet played, with
 * statistics from a fixed table where the player collects them. In team games the matches are then
 * decided on the scores just added. Scores are added with events ignored, and one change notice at
 * the end covers them all.
 */
#include "Lark/Developers/Services/ScoreFiller.h"

#include <array>

#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Game/Model/Engine/XMLConverter.h"
#include "Lark/Game/Model/EventRound.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/GameEvent.h"

namespace Lark::Developers::ScoreFiller {

using namespace Game;

namespace {

// One value per hole instead of two flags, so a row cannot claim both an up and down and a bunker
// save.
enum class Recovery { None, UpAndDown, BunkerSave };

struct Statistics {
    int Fairway, Putts, FirstPutt, Green, Sands, Penalties, Chips;
    Recovery Save;
};

// By hole.
constexpr std::array<Statistics, 18> HoleStatistics = {{
    {1, 1, 1, 1, 1, 0, 0, Recovery::BunkerSave},
    {2, 2, 2, 5, 0, 0, 0, Recovery::None},
    {3, 1, 3, 4, 0, 1, 0, Recovery::None},
    {1, 2, 4, 5, 0, 0, 0, Recovery::None},
    {2, 1, 4, 2, 0, 0, 1, Recovery::UpAndDown},
    {3, 2, 1, 5, 0, 0, 0, Recovery::None},
    {1, 1, 2, 3, 1, 0, 0, Recovery::BunkerSave},
    {2, 2, 3, 5, 0, 0, 0, Recovery::None},
    {3, 1, 4, 1, 0, 0, 1, Recovery::UpAndDown},
    {1, 2, 4, 5, 1, 1, 0, Recovery::None},
    {2, 3, 4, 5, 0, 1, 0, Recovery::None},
    {3, 1, 3, 4, 1, 0, 2, Recovery::BunkerSave},
    {1, 2, 2, 5, 0, 1, 1, Recovery::None},
    {2, 3, 1, 5, 1, 0, 0, Recovery::None},
    {3, 1, 4, 2, 0, 2, 1, Recovery::UpAndDown},
    {1, 2, 4, 5, 1, 0, 1, Recovery::None},
    {2, 3, 3, 5, 1, 0, 0, Recovery::None},
    {2, 4, 4, 5, 0, 0, 0, Recovery::None},
}};

void AddStatistics(HoleScore& score, bool hasFairway)
{
    // Hole numbers count from 1 and the table from 0, so hole 18 reads row 17. The number must lie
    // within 1 to 18.
    auto const& row = HoleStatistics[size_t(score.HoleNumber - 1)];
    score.Putts = row.Putts;
    score.FirstPuttLength = row.FirstPutt;
    score.GreenHit = Lark::Game::GreenHitType(row.Green);
    score.Sands = row.Sands;
    score.Penalties = row.Penalties;
    score.Chips = row.Chips;
    score.UpAndDown = row.Save == Recovery::UpAndDown;
    score.BunkerSave = row.Save == Recovery::BunkerSave;
    // On a hole without a fairway the row's first value is ignored and InitialStroke keeps its
    // default.
    if (hasFairway)
        score.InitialStroke = Lark::Game::FairwayHitType(row.Fairway);
}

// Returns whether it added a score, which decides if Fill sends a notice. The id may be a team's,
// so the player can be missing; scores are then added without statistics.
bool FillPlayer(GameEvent& game, EventRound const& round, int64_t playerId)
{
    auto const player = game.GetPlayer(playerId, /*includeDeleted=*/true);
    auto const course = game.GetCourseById(round.CourseId());
    bool hasChanged = false;
    int const count = HolesTypeExtensions::HoleCount(round.HolesType());
    for (int index = 1; index <= count; ++index) {
        HoleScore score;
        score.RoundId = round.Id();
        score.UserId = playerId;
        score.HoleNumber = HolesTypeExtensions::ConvertToBack9(round.HolesType(), index);
        // Fixed strokes of 4 up to hole 9 and 5 after it, so a full 18 comes to 36 + 45 = 81 for
        // everyone.
        score.Strokes = score.HoleNumber > 9 ? 5 : 4;
        bool isPlayed = false;
        // A score entry may exist without being played, so finding one is not enough. Only played
        // holes are skipped, which keeps entered results and makes a second run add nothing there.
        for (auto const& known : game.PlayedHoles) {
            if (known->RoundId == score.RoundId && known->UserId == playerId && known->HoleNumber == score.HoleNumber)
                isPlayed = known->IsPlayed();
        }
        if (isPlayed)
            continue;
        if (player && player->CollectStats) {
            // Without a course a default hole is used, and its par decides whether a fairway is
            // recorded.
            auto const hole = course ? course->GetHole(score.HoleNumber) : Courses::CourseHole();
            AddStatistics(score, hole.Par >= 4);
        }
        game.TryAddHoleScore(std::make_shared<HoleScore>(score), /*ignoreEvents=*/true);
        hasChanged = true;
    }
    return hasChanged;
}

// Where all play alike, matches are halved. The left side wins them.
void DecideMatches(GameEvent& game, EventRound const& round)
{
    // The game is loaded into the engine first, because the leaderboard comes from there. An error
    // or a missing board leaves the matches undecided.
    auto const error = GameEngineBridge::LoadGame(game, round.Id(), 0);
    auto const board = error ? nullptr : GameEngineBridge::GetLeaderboard(/*primary=*/true);
    if (!board)
        return;
    for (auto const& match : board->MatchUps) {
        // Writes one score per side under the special end hole rather than a real one: 18 for the
        // left, -1 for the right.
        for (auto const& [side, strokes] : {std::pair(match->LeftPlayerId, 18), {match->RightPlayerId, -1}}) {
            HoleScore score;
            score.RoundId = round.Id();
            score.UserId = side;
            score.HoleNumber = Game::HoleScore::MatchPlayEndHole;
            score.Strokes = strokes;
            game.TryAddHoleScore(std::make_shared<HoleScore>(score), /*ignoreEvents=*/true);
        }
    }
}

}

void Fill(GameEvent& game, EventRound const& round)
{
    std::vector<int64_t> ids;
    bool const isTeamGame = Game::GameFormatSettings::IsCombinedTeamGame({round.PrimaryGame(), round.SecondaryGame()});
    if (isTeamGame) {
        for (auto const& team : game.Teams)
            ids.push_back(team->Id);
    } else {
        for (auto const& player : game.Players)
            ids.push_back(player->UserId);
    }
    bool hasChanged = false;
    // FillPlayer stands on the left of ||, since a true hasChanged would otherwise skip the
    // remaining players.
    for (auto const id : ids)
        hasChanged = FillPlayer(game, round, id) || hasChanged;
    // Has to follow the loop, so that the engine loads the game with the new scores in it.
    if (hasChanged && isTeamGame)
        DecideMatches(game, round);
    if (hasChanged)
        game.OnPropertyChanged(Game::GameChange::Results); // Once, so that the game is counted once.
}

}
