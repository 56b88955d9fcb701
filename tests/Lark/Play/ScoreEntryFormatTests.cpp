// Taps the examples of docs/scoring.md into score entry, and reads its rows and cells.
#include <fstream>
#include <sstream>

#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Play/ScoreEntryTest.h"

using namespace Lark;
using Play::ScoreEntryTest;

namespace {

// One row of an example table: the name, a cell per hole, then the last two columns. A row with
// nine holes has twelve cells.
struct Line {
    std::string Name; // "Maja 14", "net", "points", "team" or "match".
    std::vector<std::string> Holes;
    std::string Score;
    std::string ToPar;

    // The space before the handicap is what marks a golfer, so "net", "points", "team" and "match"
    // must stay single words.
    bool IsGolfer() const { return Name.find(' ') != std::string::npos; }
};
using Example = std::vector<Line>;

// Looks for the marker line of the format and reads the table below it, up to the first line that
// doesn't start with a bar. The space after the number keeps format 2 from stopping at the marker
// of 20. The path is relative to the working directory; if the page or the marker can't be found,
// no row is read and REQUIRE ends the test.
Example ReadExample(int format)
{
    std::ifstream page("docs/scoring.md");
    std::string text;
    while (std::getline(page, text) && !text.starts_with("<!-- " + std::to_string(format) + " ")) {}
    std::getline(page, text); // The head of the table has two lines.
    std::getline(page, text);
    Example example;
    while (std::getline(page, text) && text.starts_with("|")) {
        std::vector<std::string> cells;
        // Without the leading bar the first cell is the name, and the closing bar adds no empty
        // cell at the end.
        std::istringstream row(text.substr(1));
        // One space is cut from both sides, so " 8e " becomes "8e". A cell of two characters or
        // fewer counts as empty.
        for (std::string cell; std::getline(row, cell, '|');)
            cells.push_back(cell.size() > 2 ? cell.substr(1, cell.size() - 2) : "");
        example.push_back({cells[0], {cells.begin() + 1, cells.end() - 2}, cells.end()[-2], cells.back()});
    }
    REQUIRE(!example.empty());
    return example;
}

struct FormatTest : ScoreEntryTest {
    // Set by PlayExample and read by PlayNetParsToTheTurn, which goes on with the hole after it.
    int HolesOfExample = 0;

    // Builds the golfers from the table, enters the scores hole by hole and then checks strokes
    // and spent lives in the cells. Results are left to the caller.
    void PlayExample(int64_t format, Example const& example)
    {
        HolesOfExample = int(example[0].Holes.size());
        std::vector<Golfer> golfers;
        std::vector<Line> scored;
        for (auto const& line : example) {
            if (line.IsGolfer())
                golfers.push_back(
                    {line.Name.substr(0, line.Name.find(' ')), std::stod(line.Name.substr(line.Name.find(' ')))});
            // Golfers are scored if their first hole has an entry. Where they have none, the team
            // plays one ball and its first line gives the scores; a "team" line below golfers with
            // scores is a result and isn't typed in.
            if (line.IsGolfer() ? !line.Holes[0].empty() : line.Name == "team" && scored.empty())
                scored.push_back(line);
        }
        Play(format, golfers, [&](Game::EventRound& round) {
            round.SetHolesType(format == 20 ? Game::HolesType::Front9 : Game::HolesType::Full18);
            round.PrimaryConfig.UseHandicaps = true;
            // These settings overwrite the defaults of the format, because Play calls this
            // function after it has set them.
            if (format == 6)
                round.PrimaryConfig.RudevLivesFor18 = 2;
            if (format == 13)
                round.PrimaryConfig.SkinsUseCarryOver = true;
            if (format == 5 || format == 7)
                round.PrimaryConfig.NumOfResultsToSelect = 2;
        });
        for (size_t hole = 0; hole < example[0].Holes.size(); ++hole) {
            // The page has to move on by itself. If it didn't, the scores that follow would land
            // on the wrong hole.
            REQUIRE(Hole() == int(hole) + 1);
            std::vector<std::string> scores;
            for (auto const& line : scored)
                scores.push_back(line.Holes[hole]);
            EnterHole(scores);
        }
        for (int row = 0; row < std::ssize(scored); ++row) {
            for (int hole = 1; hole <= std::ssize(example[0].Holes); ++hole) {
                auto const score = scored[size_t(row)].Holes[size_t(hole - 1)];
                // A score is one digit, so "8e" must show as "8" with the mark of a spent life,
                // and "x" as a dash.
                CHECK(TextOf(Cell(row, hole)->Find("Strokes")) == (score[0] == 'x' ? "-" : score.substr(0, 1)));
                CHECK(Cell(row, hole)->Find("LifeSpent")->IsSelfActive() == score.ends_with('e'));
            }
        }
    }

    // Everybody plays the par and the strokes that their tile says they receive. That moves no result against par, and
    // halves every hole of a match.
    void PlayNetParsToTheTurn()
    {
        // Counted on the page and not from the golfers, since a team with one ball has a single
        // row.
        auto const rows = Row(0)->Parent()->ChildCount();
        // Joins the badges of the matches and the results of the rows, so one comparison covers
        // both kinds of format.
        auto const results = [&] {
            auto texts = Standings();
            for (int row = 0; row < rows; ++row)
                texts.push_back(RowText(row, "ToPar"));
            return texts;
        };
        auto const before = results();
        for (int hole = HolesOfExample + 1; hole <= std::ssize(Pars); ++hole) {
            CAPTURE(hole);
            std::vector<std::string> scores;
            // The tile shows the strokes received only until there is a score, so it is read
            // before the hole is entered. On a par 5 with "+1" the score becomes 6.
            for (int row = 0; row < rows; ++row)
                scores.push_back(std::to_string(Pars[hole - 1] + std::stoi(Tile(row))));
            // The last row plays par without its strokes. If every row added them, the gross score
            // that counts could be over par and move the result.
            if (Current->Rounds[0]->PrimaryGame() == 14) // One gross score counts.
                scores.back() = std::to_string(Pars[hole - 1]);
            EnterHole(scores);
            for (int row = 0; row < rows; ++row)
                CHECK(TextOf(Cell(row, hole)->Find("Strokes")) == scores[size_t(row)]);
            CHECK(results() == before);
        }
    }
};

}

TEST_CASE("Rows and cells show what the page about scoring says")
{
    for (int const format : {2, 3, 6, 9, 13, 4, 15, 5, 7, 20, 14, 21, 22, 11}) {
        CAPTURE(format);
        FormatTest test;
        auto const example = ReadExample(format);
        test.PlayExample(format, example);

        bool const isOneBall = Game::GameFormatSettings::IsCombinedTeamGame({format});
        // The row on the page that the current line belongs to. It starts before the first one,
        // because a golfer's line moves it on.
        int row = -1;
        for (auto const& line : example) {
            CAPTURE(line.Name);
            // Lines below a golfer keep the golfer's row: "Maja 14", "net", "Owen 4", "net" give
            // 0, 0, 1, 1. With one ball all lines belong to row 0.
            row = isOneBall ? 0 : row + line.IsGolfer();
            // The team's result stands in row 0. That is why a first golfer without a result on
            // the page is passed over below, while an empty one further down is checked.
            if (line.Name == "team")
                CHECK(test.RowText(0, "ToPar") == line.ToPar);
            else if (line.IsGolfer() && (row > 0 || !line.ToPar.empty()))
                CHECK(test.RowText(row, "ToPar") == line.ToPar); // Empty for the rest of a team.
            if (line.IsGolfer() && format == 13)
                CHECK(test.RowText(row, "Names/Extras/Skins/Label") == line.Score);
            if (line.Name != "net" && line.Name != "points")
                continue;
            for (int hole = 1; hole <= std::ssize(line.Holes); ++hole) {
                auto const cell = test.Cell(row, hole);
                // A ball picked up has no result in its cell, whatever the page about scoring
                // lists for that hole.
                bool const isPickedUp = test.TextOf(cell->Find("Strokes")) == "-";
                CHECK(test.TextOf(cell->Find("Result")) == (isPickedUp ? "" : line.Holes[size_t(hole - 1)]));
            }
        }
        test.PlayNetParsToTheTurn();
    }
}

TEST_CASE("The standing of a match is beside its leader")
{
    FormatTest test;
    test.PlayExample(23, ReadExample(23));
    CHECK(test.Standings() == std::vector<std::string>{"Jonas Falk: 1 up"});
    // The name of the leader, who is in the second row, has the colour of the badge.
    CHECK(test.Row(1)->Find("Names/Name")->GetComponent<Stage::Label>()->Color()
        == test.FindNode("Standing")->GetComponent<Stage::Graphic>()->Color());
    test.PlayNetParsToTheTurn();
}

TEST_CASE("In better ball only the leading side has the standing")
{
    FormatTest test;
    test.PlayExample(24, ReadExample(24));
    CHECK(test.Standings() == std::vector<std::string>{"1 up"});
    // The badge is centred on the lower edge of the third row. No row is level with it, so
    // Standings returns the text without a name.
    CHECK(test.FindNode("Standing")->WorldRect().Center().Y == doctest::Approx(test.Row(2)->WorldRect().Bottom()));
    test.PlayNetParsToTheTurn();
}

TEST_CASE("Teams with one ball have a row each, over nine holes")
{
    using Holes = std::vector<std::string>;
    Holes const strokes{"3", "5", "4", "4", "6", "2", "4", "7", "4"}; // Of the first team. A second one plays par.
    // A birdie gives 3, par 2, a bogey 1 and anything worse 0. These are 15 points, three short of
    // two per hole, and the 39 strokes are three over par 36: both read "+3".
    Holes const points{"3", "2", "1", "2", "0", "3", "2", "0", "2"};
    // The points of holes 2 and 7 count twice. That makes 19, one better than 18, hence "-1".
    Holes const doubled{"3", "4", "1", "2", "0", "3", "4", "0", "2"};
    struct Case {
        int Format;
        Holes Results; // None in a match, which the second team leads by one hole.
        std::string ToPar;
    };
    // The last three formats leave Results empty, which selects the check of a match below. The
    // first team wins holes 1 and 6 and loses 3, 5 and 8, so the second is 1 up.
    std::vector<Case> const cases{{8, strokes, "+3"}, {12, doubled, "-1"}, {16, points, "+3"}, {17, strokes, "+3"},
        {18, points, "+3"}, {19, strokes, "+3"}, {25}, {27}, {28}};
    for (auto const& [format, results, toPar] : cases) {
        CAPTURE(format);
        ScoreEntryTest test;
        test.Play(format, {{"Maja"}, {"Owen"}, {"Elin"}, {"Jonas"}});
        bool const hasTwoTeams = test.Current->GetTeams().size() == 2;
        REQUIRE(test.Row(0)->Parent()->ChildCount() == (hasTwoTeams ? 2 : 1));
        for (size_t hole = 0; hole < strokes.size(); ++hole) {
            Holes scores{strokes[hole], std::to_string(test.Pars[hole])};
            // EnterHole taps a key for every score it is given, so the second score has to go when
            // there is one row.
            scores.resize(hasTwoTeams ? 2 : 1);
            test.EnterHole(scores);
        }
        for (int hole = 1; hole <= std::ssize(strokes); ++hole) {
            CHECK(test.TextOf(test.Cell(0, hole)->Find("Strokes")) == strokes[size_t(hole - 1)]);
            if (!results.empty())
                CHECK(test.TextOf(test.Cell(0, hole)->Find("Result")) == results[size_t(hole - 1)]);
        }
        if (results.empty())
            CHECK(test.Standings() == std::vector{test.RowText(1, "Names/Name") + ": 1 up"});
        else
            CHECK(test.RowText(0, "ToPar") == toPar);
    }
}
