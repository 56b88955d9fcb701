// What the library promises to the programs that use it.
#include <thread>

#include <doctest/doctest.h>

#include "Scoring/Answer.h"
#include "Scoring/TestRound.h"

using namespace Lark::Scoring;

TEST_CASE("A wrong document is refused with a reason, and the game before it is gone")
{
    TestRound round;
    round.Players = {{.Id = 1, .Scores = "4"}};
    std::string const good = round.ToText();
    // Changes the first place where the text is found. REQUIRE stops the test when the round is no
    // longer written that way, as an unchanged document would test nothing.
    auto const replace = [&](std::string const& from, std::string const& to) {
        std::string text = good;
        REQUIRE(text.find(from) != std::string::npos);
        return text.replace(text.find(from), from.size(), to);
    };
    struct {
        std::string Text;
        std::string Reason;
    } const cases[]{
        {"", "not well-formed"}, {"<game", "not well-formed"}, {"<other/>", "no game"},
        {"<game id=\"5\"/>", "no round 70"}, {replace("round id=\"70\"", "round id=\"71\""), "no round 70"},
        {replace("number=\"7\"", "number=\"8\""), "no hole 7"},
        {replace("<hole par=\"4\"", "<hole par=\"four\""), "par has the unusable value \"four\""},
        {replace("<hole par=\"4\"", "<hole par=\"\xff\xc3\""), "value \"??\""}, // The status is UTF-8 all the same.
        {replace("strokes=\"4\"", "strokes=\"4.5\""), "strokes"}, {replace("hcp=\"-", "hcp=\"nan"), "hcp"},
        {replace(">2<", ">7<"), ""}, // An encoding of on and off that we don't know is off.
    };
    for (auto const& test : cases) {
        // A good game goes in before each case, so that a board or an event id left over from it
        // would show up below.
        round.Load();
        bool const isLoaded = ge_plugin_load_game_data(test.Text.c_str(), TestRoundId, 1) != 0;
        CAPTURE(test.Reason);
        CHECK(isLoaded == test.Reason.empty());
        StatusAnswer const status = GetStatus();
        CAPTURE(status.Error);
        CHECK(status.IsConfigured);
        CHECK(status.Error.find(test.Reason) != std::string::npos);
        CHECK(GetBoard().IsGiven == test.Reason.empty());
        CHECK(status.EventId == (test.Reason.empty() ? 5 : 0));
    }
    CHECK_FALSE(ge_plugin_load_game_data(nullptr, 1, 1));
}

TEST_CASE("Without a game every question has a neutral answer")
{
    TestRound round;
    round.Players = {{.Id = 1, .Scores = "4"}};
    round.Load();
    CHECK(ge_plugin_reset());
    CHECK_FALSE(GetBoard().IsGiven);
    CHECK(GetPayments().empty());
    CHECK(GetResult(1, 1) == "none");
    CHECK(ge_plugin_get_topar(1) == GE_NO_TOPAR);
    CHECK(ge_plugin_get_advance_for_hole(1, 1) == 0);
    CHECK(ge_plugin_get_playing_hcp_for_player(1, -18, 1, 1) == 0);

    // Dropping the engine goes further than the reset above: the configuration goes too, and even
    // a good document is refused until it is set again.
    ge_plugin_drop_game_engine();
    CHECK_FALSE(GetStatus().IsConfigured);
    CHECK_FALSE(ge_plugin_load_game_data(round.ToText().c_str(), TestRoundId, 1));
    round.Load(); // Configures it again.
    CHECK(GetBoard().IsGiven);
}

TEST_CASE("After a new score the results are those of a game that is loaded for the first time")
{
    // Puts cards and matches into one text, so that a single comparison covers them. An e marks a
    // hole with isRudevUsed and an h a hidden one.
    auto const describe = [] {
        std::string text;
        for (CardAnswer const& card : GetBoard().Cards) {
            text += std::to_string(card.playerId) + " " + card.Position + " " + card.Score + " " + card.ToPar + " "
                + card.Thru;
            for (ScorecardHoleStruct const& hole : card.Holes)
                text += " " + std::to_string(hole.score) + (hole.isRudevUsed ? "e" : "") + (hole.isHidden ? "h" : "");
            text += "\n";
        }
        for (MatchAnswer const& match : GetBoard().Matches)
            text += match.Score + (match.ended ? " ended\n" : "\n");
        return text;
    };
    TestRound round;
    round.Format = 6;
    round.Params = {{"rudevLivesFor18", "3"}};
    round.HiddenFinalHoles = 17;
    round.Players = {{.Id = 1, .Scores = "4 5e"}, {.Id = 2, .Scores = "4 6e 5", .Group = 2}};
    round.Teams = {{.Id = 100, .Players = {1, 2}}};
    // Loads the changed round on top of the game already there, then drops the engine and loads
    // the same round from nothing. Without the drop the second load would follow on a game too,
    // and the comparison would prove little. The text is returned so that the states of the round
    // can be compared with one another.
    auto const change = [&](auto&& apply) {
        apply();
        round.Load();
        std::string const results = describe();
        ge_plugin_drop_game_engine();
        round.Load();
        CHECK(results == describe());
        return results;
    };
    std::string const before = change([&] {});
    CHECK(change([&] { round.Players[0].Scores = "4 6 3"; }) != before);
    // The old score brings back the old results, so nothing of the score in between has stayed
    // behind.
    CHECK(change([&] { round.Players[0].Scores = "4 5e"; }) == before);
    change([&] { round.Players[1].Scores = ""; });
    change([&] { round.ActiveGroup = 2; });
    change([&] { round.Format = 23; });
    CHECK(change([&] { round.MatchEnd = {{1, 18}, {2, -1}}; }) == change([&] { round.Players[1].Id = 2; }));
}

TEST_CASE("Ids are known by their lower 32 bits")
{
    TestRound round;
    round.Players = {{.Id = 1, .Scores = "4"}, {.Id = -2, .Scores = "5"}};
    std::string text = round.ToText();
    // 4294967297 is 2^32 + 1, so its lower 32 bits are 1 and the player still answers to id 1. The
    // slash belongs to the search but not to the six characters replaced, so it stays in place.
    for (size_t at = 0; (at = text.find("id=\"1\"/", at)) != std::string::npos; ++at)
        text.replace(at, 6, "id=\"4294967297\"");
    for (size_t at = 0; (at = text.find("player=\"1\"", at)) != std::string::npos; ++at)
        text.replace(at, 10, "player=\"4294967297\"");
    REQUIRE(ge_plugin_load_game_data(text.c_str(), TestRoundId, 1));
    CHECK(GetBoard().GetCard(1).Score == "4");
    CHECK(ge_plugin_get_topar(-2) == 1);
}

TEST_CASE("Players who have left the event are on no board, though their group still names them")
{
    TestRound round;
    round.Players = {{.Id = 1, .Scores = "4"}, {.Id = 2, .Scores = "5"}};
    std::string text = round.ToText();
    std::string const entry = "<player gender=\"male\" id=\"2\"/>";
    // The entry has to match what ToText writes to the letter: if it is not found, erase throws
    // and the test fails. The group's own mention of player 2 stays in the text.
    text.erase(text.find(entry), entry.size());
    REQUIRE(ge_plugin_load_game_data(text.c_str(), TestRoundId, 1));
    CHECK(GetBoard().Cards.size() == 1);
}

TEST_CASE("Any thread may load a game while others read")
{
    TestRound round;
    round.Format = 3;
    round.SideFormat = 13;
    round.Players = {{.Id = 1, .Scores = "4 5 3"}, {.Id = 2, .Scores = "4 4 3"}};
    std::string const text = round.ToText();
    // Loaded once before the threads start, so that a reader who comes first finds a game.
    round.Load();
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i) {
        // i is copied, as the loop changes it while the threads run. The text can be shared, since
        // it is only read and outlives the threads, which are joined below.
        threads.emplace_back([&text, i] {
            for (int turn = 0; turn < 200; ++turn) {
                if (i == 0) {
                    ge_plugin_load_game_data(text.c_str(), TestRoundId, 1);
                } else {
                    BoardAnswer const board = GetBoard(i % 2);
                    // Player 2 needs one stroke less on the second hole and so leads on both
                    // boards. A reader that finds anything else has caught a load halfway.
                    if (board.Cards.size() != 2 || board.Cards[0].playerId != 2)
                        std::abort();
                }
            }
        });
    }
    for (std::thread& thread : threads)
        thread.join();
}
