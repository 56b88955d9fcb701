// Plays the examples of docs/scoring.md, so that the page says what the engine does.
#include <fstream>
#include <sstream>

#include <doctest/doctest.h>

#include "Scoring/Answer.h"
#include "Scoring/TestRound.h"

using namespace Lark::Scoring;

namespace {

// One table of the page with the settings from the marker above it. Except in the table of playing
// handicaps, the first cell tells the kind of row: a name and a handicap with a space between make
// a player, while team, match, net and points hold results. The cells between are the holes, the
// last two the score and the result against par.
struct Example {
    // "5 NUMTOSELECT=2": the format, then parameters of the engine. "ended" ends the group's round, and "winner=2" lets
    // the second player win the match.
    std::string Settings;
    std::vector<std::vector<std::string>> Rows; // Without the head.
};

std::vector<std::string> SplitRow(std::string const& line)
{
    std::vector<std::string> cells;
    // The first bar is dropped, and the last one adds no cell because nothing follows it: "| A 9 |
    // 4 | |" gives "A 9", "4" and an empty cell.
    std::istringstream text(line.substr(1));
    for (std::string cell; std::getline(text, cell, '|');) {
        size_t const first = cell.find_first_not_of(' ');
        cells.push_back(first == std::string::npos ? "" : cell.substr(first, cell.find_last_not_of(' ') - first + 1));
    }
    return cells;
}

std::vector<Example> ReadExamples()
{
    std::vector<Example> examples;
    // The path is relative, so the tests have to be started from the folder that holds docs.
    // Elsewhere no example is read, and the count required in the test case fails.
    std::ifstream page("docs/scoring.md");
    for (std::string line; std::getline(page, line);) {
        if (!line.starts_with("<!-- "))
            continue;
        Example& example = examples.emplace_back();
        example.Settings = line.substr(5, line.find(" -->") - 5);
        // The head and the line below it are skipped, so a table must start right under its
        // marker. The line that ends the table is used up as well, so the next marker can't follow
        // directly.
        std::getline(page, line);
        std::getline(page, line);
        while (std::getline(page, line) && line.starts_with("|"))
            example.Rows.push_back(SplitRow(line));
    }
    return examples;
}

TestRound MakeRound(Example const& example, int& firstId)
{
    TestRound round;
    std::istringstream settings(example.Settings);
    settings >> round.Format;
    for (std::string setting; settings >> setting;) {
        if (setting == "ended") {
            round.ClosedGroups = {1};
            continue;
        }
        std::string const name = setting.substr(0, setting.find('='));
        // Settings other than the format and "ended" need an equals sign; without one, substr
        // would start behind the end and throw.
        std::string const value = setting.substr(name.size() + 1);
        if (name == "HOLES")
            round.Holes = std::stoi(value);
        else if (name == "winner")
            round.MatchEnd[std::stoi(value)] = 18;
        else
            round.Params[name] = value;
    }
    std::string teamScores;
    for (auto const& row : example.Rows) {
        std::string scores;
        // An empty cell becomes a dot to keep the hole's place, or the later scores would move to
        // earlier holes.
        for (size_t i = 1; i + 2 < row.size(); ++i)
            scores += row[i].empty() ? ". " : row[i] + " ";
        size_t const space = row[0].find(' ');
        if (space != std::string::npos)
            round.Players.push_back({.Id = firstId++, .Handicap = std::stod(row[0].substr(space)), .Scores = scores});
        else if (row[0] == "team")
            teamScores = scores;
    }
    bool const isTeamMatch = round.Format == 24;
    // In format 11 the team's row is input, as the team has scores of its own. In the others it is
    // just compared with what the engine makes of the players' scores.
    round.Teams.push_back({.Id = 100, .Scores = round.Format == 11 ? teamScores : ""});
    for (auto const& player : round.Players) {
        // Four players make the two teams of a team match: the third one opens team 101. In other
        // formats everybody is in team 100.
        if (isTeamMatch && round.Teams.back().Players.size() == 2)
            round.Teams.push_back({.Id = 101});
        round.Teams.back().Players.push_back(player.Id);
    }
    return round;
}

// What a card shows for one hole: "4", or against par where balls are added up.
std::string GetHoleText(CardAnswer const& card, ScorecardHoleStruct const& hole, bool isOneBall)
{
    if (hole.score == 65537)
        return "-"; // No valid result.
    if (card.hasCombinedResults)
        return hole.score == 0 ? "E" : (hole.score > 0 ? "+" : "") + std::to_string(hole.score);
    return std::to_string(isOneBall ? hole.score : hole.netScore);
}

}

TEST_CASE("The examples of the page about scoring")
{
    auto const examples = ReadExamples();
    REQUIRE(examples.size() > 15);
    for (Example const& example : examples) {
        CAPTURE(example.Settings);
        if (example.Settings == "playing handicaps") {
            for (auto const& row : example.Rows) {
                // The engine's sign is the reverse of the page's: 12.4 goes in as -12.4, and +2 as
                // 2. The columns are handicap, slope, rating, par and result.
                auto const number = [&](size_t i) { return std::stod(row[i]) * (row[i][0] == '+' ? 1 : -1); };
                CHECK(
                    ge_plugin_get_playing_hcp(std::stoi(row[3]), 2, 0, number(0), std::stod(row[2]), std::stoi(row[1]))
                    == int(number(4)));
            }
            continue;
        }
        int id = 1;
        TestRound const round = MakeRound(example, id);
        round.Load();
        BoardAnswer const board = GetBoard();
        int player = 0;
        for (auto const& row : example.Rows) {
            CAPTURE(row[0]);
            bool const isPlayer = row[0].find(' ') != std::string::npos;
            // Counts in step with the ids given in MakeRound, so that a row of net results or
            // points belongs to the player above it.
            player += isPlayer;
            for (size_t i = 1; i + 2 < row.size(); ++i) {
                CAPTURE(i);
                if (row[0] == "team")
                    CHECK(
                        GetHoleText(board.GetCard(100), board.GetCard(100).Holes[i - 1], round.Format == 11) == row[i]);
                else if (row[0] == "match")
                    CHECK(board.Matches.at(0).Holes[i - 1].Standing == row[i]);
                else if (row[0] == "net" || row[0] == "points")
                    CHECK(GetResult(round.Format == 11 ? 100 : player, int(i)) == row[i]);
            }
            std::string const& score = row[row.size() - 2];
            if (score.empty())
                continue;
            if (row[0] == "match") {
                CHECK(board.Matches.at(0).Score == score);
                continue;
            }
            CardAnswer const& card = board.GetCard(isPlayer ? player : 100);
            if (score == "WD") {
                CHECK(card.Position == score);
                continue;
            }
            CHECK(card.Score == score);
            CHECK(card.ToPar == row.back());
        }
    }
}
