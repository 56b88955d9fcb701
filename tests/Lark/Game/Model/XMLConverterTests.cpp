/*
 * Checks the XML document that XMLConverter writes for the scoring engine, mostly by reading it
 * back with pugixml. The tests alter the fixture's game, and Read converts round 9 anew and
 * returns the root node. They cover which groups, scores and results are told, how settings turn
 * into the engine's numbers, when a round counts as closed, and which error comes for a game that
 * can't be scored.
 */
#include <doctest/doctest.h>

#include <pugixml.hpp>

#include "Lark/Game/GameFixture.h"
#include "Lark/Game/Model/Engine/XMLConverter.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"

using namespace Lark;
using namespace Lark::Game;

namespace {

struct Document : GameFixture {
    // Kept between writes, so that a later write can meet whatever the converter remembers of an
    // earlier one.
    XMLConverter Converter;
    pugi::xml_document Xml;

    using GameFixture::GameFixture;

    std::string Write() { return Converter.TryConvert(*Game, 9).Value(); }

    // The nodes of pugixml are handles into Xml, and loading replaces its tree, so nodes from an
    // earlier Read must not be used after the next one. The written string may go, as load_string
    // copies it.
    pugi::xml_node Read()
    {
        Xml.load_string(Write().c_str());
        return Xml.child("game");
    }

    // Adds the score through the game, as an edit. A roundId other than 9 gives a score that
    // doesn't belong in the document.
    void Enter(int64_t userId, int hole, int strokes, int64_t roundId = 9)
    {
        auto const score = std::make_shared<HoleScore>();
        score->RoundId = roundId;
        score->UserId = userId;
        score->HoleNumber = hole;
        score->Strokes = strokes;
        Game->TryAddHoleScore(score, false);
    }
};

// "HCP=2 SLOPEHCP=2 ..."
std::string ParamsOf(pugi::xml_node format)
{
    // A space follows each pair, also the last, so the expected texts end with one. Without
    // roundParams the text is empty, as a null node of pugixml has no children.
    std::string text;
    for (auto const param : format.child("roundParams").children())
        text += std::string(param.attribute("name").value()) + "=" + param.text().get() + " ";
    return text;
}

}

TEST_CASE("The document has the round as it is played, and nobody twice")
{
    Document document;
    auto const first = document.AddGroupOf({1, 2});
    auto const second = document.AddGroupOf({-5});
    document.Add(2, second); // Moved: the first group keeps a deleted entry.
    // Quotes and angle brackets have to be escaped and come back as they were, while \x01 is not
    // allowed in XML 1.0 and has to be dropped.
    document.Game->GetPlayer(1)->SetStatus("a \"b\" <c>\x01");
    document.Enter(1, 1, 4);
    document.Enter(1, 19, 4);
    document.Enter(1, 2, 4, 10);
    document.Enter(1, 20001, 1);

    auto const text = document.Write();
    // Compared as raw text, since the parsed tree would not show the spacing or how the
    // declaration is written.
    CHECK(text.starts_with(
        R"(<?xml version="1.0" encoding="utf-8"?><game slopehcp="WHS" multiround="false" id="5001"><courses>)"));
    CHECK(text.ends_with("</playedHoles>\n</game>"));
    CHECK(text.find(R"(<playedHole strokes="4" round="9" number="1" player="1"/>)") != std::string::npos);

    auto const game = document.Read();
    auto const course = game.child("courses").child("course");
    CHECK(course.child("courseHoles").last_child().attribute("siwomen").as_int() == 1);
    // Compared as text, so that the decimal point and the number of digits count too.
    CHECK(std::string(course.child("teeBoxes").first_child().attribute("crw").value()) == "74.1");
    auto const groups = game.child("groups");
    // Player 2 is told only in the second group, beside player -5, which makes one player in the
    // first group and two in the second.
    CHECK(std::distance(groups.first_child().begin(), groups.first_child().end()) == 1);
    CHECK(std::distance(groups.last_child().begin(), groups.last_child().end()) == 2);
    CHECK(std::string(groups.last_child().first_child().attribute("hcp").value()) == "-10.4");
    CHECK(std::string(game.child("players").first_child().attribute("status").value()) == "a \"b\" <c>");
    // Four scores were entered above, but only two are told, among them hole 1 of round 9.
    CHECK(std::distance(game.child("playedHoles").begin(), game.child("playedHoles").end()) == 2);
    // The move of player 2 must not leave a team with two groups.
    for (auto const team : game.child("teams").children())
        CHECK(std::distance(team.children("teamGroup").begin(), team.children("teamGroup").end()) == 1);
}

TEST_CASE("Settings go to the engine in its own numbers")
{
    Document document(Game::GameFormat::MatchPlayGreensome);
    document.AddGroupOf({1, 2, 3, 4});
    auto& config = document.Round->SecondaryConfig;
    // Clears the settings that came with the format, so that the values below don't mix with them.
    config = {};
    config.Id = 13;
    config.UsePlayingHandicaps = true;
    config.HandicapPercentage = 95;
    config.TieBreakRule = "countback";
    config.ShowTiedPositions = false;
    config.SkinsWagerValue = 5;
    config.StablefordType = "modified_2";
    config.UseCustomHcpPercentages = true;
    config.CustomHcpPercentages = {60, 40};
    document.Round->SetHolesType(HolesType::Back9);
    // Neither this 0 nor the -1 below is passed on as it is: they become start_hole=1 and
    // HIDE_FINAL_HOLES=0.
    document.Round->SetStartHole(0);
    document.Round->GenericConfig.HideFinalHoles = -1;

    auto const round = document.Read().child("rounds").child("round");
    CHECK(ParamsOf(round.child("roundPrimary"))
        == "HCP=2 SLOPEHCP=2 HCP_PERCENTAGE=100 MATCHPLAY_HANDICAPS_GREENSOME=1 ");
    // Names become numbers, countback 2 and modified_2 3, and a boolean becomes 0 or 1. The whole
    // text is compared, so the order of the parameters counts as well.
    CHECK(ParamsOf(round.child("roundSecondary"))
        == "HCP=1 SLOPEHCP=1 HCP_PERCENTAGE=0 TIEBREAK=2 show_tied_positions=0 SKINS-1=5 SKINS-2=2 STABLEFORDTYPE=3 "
           "use_custom_hcp_percentages=1 custom_hcp_percentages=60,40 ");
    CHECK(ParamsOf(round.child("roundGeneric")) == "HOLES=3 start_hole=1 HIDE_FINAL_HOLES=0 ");
    // An attribute that isn't there converts to false in pugixml.
    CHECK_FALSE(round.child("roundGeneric").attribute("id"));
}

TEST_CASE("Only the other rounds of a tournament are told as results")
{
    Document document;
    document.AddGroupOf({1});
    // Round 9 is the one being written, so its own result is left out and that of round 8 remains.
    document.Game->PlayerRoundResults = {{.PlayerId = 1, .RoundId = 9}, {.PlayerId = 1, .RoundId = 8, .ToPar = "+3"}};
    CHECK_FALSE(document.Read().child("multiroundResults"));
    document.Game->IsMultiround = true;
    auto const results = document.Read().child("multiroundResults");
    CHECK(std::distance(results.begin(), results.end()) == 1);
    CHECK(results.first_child().attribute("round").as_int() == 8);
    // A total that nobody has set is left out rather than written with a made-up value.
    CHECK_FALSE(results.first_child().attribute("primaryTotal"));
}

TEST_CASE("The other rounds of a tournament are told in the order in which they are played, whichever was added first")
{
    Document document;
    document.AddGroupOf({1});
    document.Game->IsMultiround = true;
    auto const added = document.Game->AddRound(10, DateTime(2026, 5, 3, 8), *document.MakeCourse(12), false);
    document.Game->PlayerRoundResults = {{.PlayerId = 1, .RoundId = 10, .HolesPlayed = 9, .ToPar = "+3"}};
    // Converts and reads again at each call, so that it sees the changes made in between.
    auto const result = [&] { return document.Read().child("multiroundResults").first_child(); };
    CHECK(result().attribute("later").as_int() == 1);
    CHECK(document.Read().attribute("laterRound").as_bool());
    CHECK(result().attribute("underWay").as_bool());

    // From 3 May to 1 May, which puts the added round before round 9 and turns later from 1 to -1,
    // although the order of adding is the same.
    GameTimeUtils::SetDateForRound(*document.Game, added, DateTime(2026, 5, 1));
    // The nine holes played are now the whole round, so it is no longer under way.
    added->SetHolesType(HolesType::Front9);
    CHECK(result().attribute("later").as_int() == -1);
    CHECK_FALSE(document.Read().attribute("laterRound").as_bool());
    CHECK_FALSE(result().attribute("underWay").as_bool());
}

TEST_CASE("A round that nobody has ended is over after two days, while the tournament goes on")
{
    Document document;
    document.AddGroupOf({1});
    document.Game->IsMultiround = true;
    auto const status = [&] {
        return std::string(document.Read().child("groups").first_child().attribute("status").value());
    };
    // The time comes from the fixture's clock. The limit of two days falls between 7 and 9 o'clock
    // on this day.
    document.Clock->Now = DateTime(2026, 5, 4, 7);
    CHECK(status().empty());
    document.Clock->Now = DateTime(2026, 5, 4, 9);
    CHECK(status() == "closed");
    // An hour ahead of the clock, which outweighs the two days and opens the round again.
    document.Game->Rounds.front()->OpenUntil = DateTime(2026, 5, 4, 10); // Somebody has scored since.
    CHECK(status().empty());
}

TEST_CASE("What is written again after a change is what would be written anew")
{
    Document document;
    for (int group = 0; group < 4; ++group)
        document.AddGroupOf({4 * group + 1, 4 * group + 2, 4 * group + 3, 4 * group + 4});
    // The fixture's converter has written before and the other one is new, yet both texts have to
    // be identical.
    auto const compare = [&] { CHECK(document.Write() == XMLConverter().TryConvert(*document.Game, 9).Value()); };
    compare();
    for (int hole = 1; hole <= 18; ++hole) {
        // Each stroke count is 3 to 6. With 16 players and 18 holes this makes 288 scores,
        // compared after each hole.
        for (int userId = 1; userId <= 16; ++userId)
            document.Enter(userId, hole, 3 + (hole * userId) % 4);
        compare();
    }
    // These change scores already written: user 3 goes from 6 to 12 on hole 5 and user 16 from 3
    // to 10 on hole 18, so the new entries are also longer than the old ones.
    document.Enter(3, 5, 12);
    document.Enter(16, 18, 10);
    compare();
    document.Game->DeletePlayer(2);
    auto& scores = document.Game->PlayedHoles;
    // Resizes the list directly, past the game's methods, and finally empties it. Scores that are
    // gone must not linger in the text.
    for (size_t const count : {280, 250, 100, 0}) {
        scores.resize(count);
        compare();
    }
    document.Enter(1, 1, 5);
    compare();
}

TEST_CASE("A game that can't be scored says what it lacks")
{
    Document document;
    auto const errorOf = [&](int64_t roundId) {
        return document.Converter.TryConvert(*document.Game, roundId).Error();
    };
    CHECK(errorOf(0) == Error::InvalidRound());
    CHECK(errorOf(9) == Error::GameHasNoGroups());
    auto const group = document.AddGroupOf({1, 2, 3, 4, 5});
    CHECK(errorOf(9) == nullptr);
    auto const sixth = GameFixture::MakePlayer(6);
    sixth->Team.Id = document.TeamOf(1);
    // Put straight into the list, past Game->AddPlayer, so that the team of player 1 gets one
    // member too many.
    document.Game->Players.push_back(sixth);
    CHECK(errorOf(9) == Error::TeamHasTooManyMembers());
    // The team is still too large, but the course is reported, so the course has to be checked
    // before the teams.
    document.Game->Courses.clear();
    CHECK(errorOf(9) == Error::InvalidCourse());
}
