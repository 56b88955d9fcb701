/*
 * Checks how contest results become standings, how a claim made on the phone is matched with the
 * server's answer, and how contests are described in text. GameContestUtils changes the list of
 * results in a GameEvent, ContestResultExtensions picks out and merges what is not yet confirmed,
 * and ContestLeaderboard ranks what counts for one round and hole.
 */
#include <doctest/doctest.h>

#include "Lark/Setup/Model/ContestLeaderboard.h"
#include "Lark/Setup/Model/GameContestUtils.h"

namespace Lark::Setup {

TEST_CASE("Each contest ranks its own kind of results")
{
    constexpr double Claim = 1'800'000'000;
    struct Case {
        Game::ContestConfig Config;
        std::vector<double> Values; // Of players 1, 2 and so on.
        char const* Standings;
    };
    // Ties share a position and use up the ones behind it: 3, 5, 5, 5, 8 gives 1, three times T2,
    // then 5. To the pin and for a measured straightest drive the smaller value leads, for a
    // measured longest drive the larger. Without measuring, the larger claim leads and a plain 90
    // does not count.
    Case const cases[] = {
        {{.ClosestToPin = {3}}, {12, 10, 10, 40'000, Claim}, "T1.2 T1.3 3.1 "},
        {{.ClosestToPin = {3}}, {3, 5, 5, 5, 8}, "1.1 T2.2 T2.3 T2.4 5.5 "},
        {{.LongestDrive = {3}, .MeasureResultsLongestDrive = true}, {8000, 9000}, "1.2 2.1 "},
        {{.StraightestDrive = {3}, .MeasureResultsStraightestDrive = true}, {80, 90}, "1.1 2.2 "},
        {{.StraightestDrive = {3}}, {Claim, Claim + 5, 90}, "1.2 2.1 "},
        {{.ClosestToPin = {4}}, {12}, ""},
    };
    for (auto const& [config, values, standings] : cases) {
        ContestResults results{{.RoundId = 8, .HoleNumber = 3, .PlayerId = 9, .Value = 1}}; // Of another round.
        // The result of the other round already takes index 0, so the first value belongs to
        // player 1.
        for (double const value : values)
            results.push_back({.RoundId = 7, .HoleNumber = 3, .PlayerId = int64_t(results.size()), .Value = value});
        std::string text;
        for (auto const& result : ContestLeaderboard(config, results, 7).GetByHole(3))
            text += result.Position + std::to_string(result.PlayerId) + " ";
        CHECK(text == standings);
    }
}

TEST_CASE("A claim copied from the standings is confirmed by the server's answer, and can be withdrawn")
{
    auto const game = std::make_shared<Game::GameEvent>();
    Game::ContestResult const confirmed{.RoundId = 7, .HoleNumber = 3, .PlayerId = 1, .Value = 1'800'000'000};
    auto claim = confirmed;
    claim.Position = "1.";
    GameContestUtils::AddContestResult(game, claim);
    auto const sent = ContestResultExtensions::GetDirty(game->ContestResults);
    CHECK(sent.at(0).Position.empty());
    ContestResultExtensions::Merge(game->ContestResults, {confirmed}, sent);
    CHECK(!game->ContestResults.at(0).IsDirty);

    // The entry stays in the list and turns dirty again, while the standings leave it out.
    GameContestUtils::RemoveContestResult(game, 7, 1, 3);
    CHECK(game->ContestResults.at(0).IsDirty);
    CHECK(ContestLeaderboard({.LongestDrive = {3}}, game->ContestResults, 7).GetByHole(3).empty());
}

TEST_CASE("A round's contests are described with their holes")
{
    Game::ContestConfig const config{.ClosestToPin = {7, 3}, .LongestDrive = {5}};
    auto const text = GameContestUtils::BuildContestString(config);
    CHECK(text.find(": <b>7,3</b>\n<font-weight=400>") != std::string::npos);
    CHECK(text.ends_with(": <b>5</b>"));
    CHECK(GameContestUtils::BuildContestString({}).empty());
    // Sorted by hole, 3 before 5 and 7, except that -1 comes last although it is the smallest.
    CHECK(config.GetContestTypesOrdered().front().second == 3);
    CHECK(config.GetContestTypesOrdered().back().second == -1);
}

}
