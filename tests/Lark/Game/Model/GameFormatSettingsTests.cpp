/*
 * Runs the table of golf formats through the functions that read it and checks that they agree
 * with each other, with the scoring code and with the English text file. Formats are looked up by
 * id, combined as a primary format with a side format, and asked for their limits, default
 * settings and place in the lists. Some checks walk the entire table, so a newly added format is
 * tested without a new case here. Others name particular formats and fix the rule for one pairing
 * or setting. The cases share no objects and can run in whatever order.
 */
#include <algorithm>
#include <map>
#include <sstream>

#include <doctest/doctest.h>

#include "Lark/Game/Model/Formats/GameFormatOptions.h"
#include "Lark/Game/Model/Formats/GameFormatSettingType.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Scoring/Formats.h"
#include "Stage/Resources.h"

using namespace Lark::Game;

TEST_CASE("Every format is complete, can be played by a group, and has side formats that fit it")
{
    // Id 0 stands for no format at all. Get answers it with null and GetCardId turns null back
    // into 0, so a missing format survives the trip in both directions.
    CHECK(GameFormatSettings::Get(0) == nullptr);
    CHECK(GameFormatSettings::GetCardId(nullptr) == 0);
    for (auto const& format : GameFormatSettings::All()) {
        CAPTURE(format.Id);
        // Comparing addresses rather than ids also catches two entries with the same id, since Get
        // can return just one of them.
        CHECK(GameFormatSettings::Get(format.Id) == &format); // The id is its own.
        CHECK_FALSE(format.Name.empty());
        CHECK_FALSE(format.Icon.empty());
        // Both sides are compared as truth values, so this fails in either direction: for a
        // playable format without a kind, and for NoSide with one.
        CHECK((format.Kind == FormatKind::None) == (format.Id == GameFormat::NoSide));
        CHECK(format.SideGamesEnabled.empty() == (format.Id == GameFormat::NoSide));
        // A format that is no team game counts as teams of one, whatever its MaxPlayersInTeam
        // says. A team game with a maximum of 2 gives 2, and one with a maximum of 8 is cut to 4.
        int const teamSize = format.TeamGame ? std::min(format.MaxPlayersInTeam, 4) : 1; // In a group of four.
        CHECK(Lark::Scoring::TeamSizeOf(int(format.Id)) == teamSize); // As the server knows it.
        for (int64_t const sideId : format.SideGamesEnabled) {
            CAPTURE(sideId);
            auto const* const side = GameFormatSettings::Get(sideId);
            // Ends the case on an unknown side id. The limit functions also take null and then
            // apply the primary format's limits alone, so going on could pass for the wrong
            // reason.
            REQUIRE(side != nullptr);
            CHECK(format.GetMinTeams(side) <= format.GetMaxTeams(side));
            CHECK(format.GetMinTeamSize(side) <= format.GetMaxTeamSize(side));
            // The smallest line-up of the two formats together must fit into one group. Two teams
            // of two make 4 and pass, while two teams of three would make 6 and fail.
            CHECK(format.GetMinTeams(side) * format.GetMinTeamSize(side) <= 4);
        }
    }
}

TEST_CASE("The limits of both formats hold, unless the side format has none")
{
    auto const* const bestBall = GameFormatSettings::Get(GameFormat::StrokePlayBestBall);
    // The tighter limit wins. Best ball alone allows four in a team, as the last checks of this
    // case show, but better ball beside it brings that down to two.
    CHECK(bestBall->GetMaxTeamSize(GameFormatSettings::Get(GameFormat::StrokePlayBetterBall)) == 2);
    CHECK(bestBall->GetMaxTeams(GameFormatSettings::Get(GameFormat::StrokePlayBetterBall)) == 2);
    CHECK(bestBall->GetMaxTeamSize(GameFormatSettings::Get(GameFormat::NoSide)) == 4);
    CHECK(bestBall->GetMaxTeamSize(nullptr) == 4);
}

TEST_CASE("A format's own settings are set from the start, and no others")
{
    auto const skins = GameFormatSettings::GetDefaultConfig(GameFormat::StrokePlaySkins);
    // Settings are optionals, and being set is what marks them as belonging to the format. Skins
    // therefore has a wager but neither a tie-break rule nor lives.
    CHECK(skins.SkinsWagerValue.has_value());
    CHECK_FALSE(skins.TieBreakRule.has_value());
    CHECK_FALSE(skins.RudevLivesFor9.has_value());

    // An id without a format still gets a usable configuration with the general settings, but none
    // that belong to a special kind of game such as Stableford.
    auto const unknown = GameFormatSettings::GetDefaultConfig(99);
    CHECK(unknown.TieBreakRule == "handicap");
    CHECK(unknown.HandicapPercentage == 100);
    CHECK_FALSE(unknown.StablefordType.has_value());
}

TEST_CASE("A side format takes the players and balls of the primary one")
{
    using namespace GameFormat;
    // Counts instead of searching, so a side format that is listed twice fails the positive checks
    // as well. The negative ones mean "not exactly once".
    auto const isSide = [](int64_t primary, int64_t side) {
        return std::ranges::count(GameFormatSettings::GetAvailableSideGameFormats(primary), side) == 1;
    };
    CHECK(isSide(StrokePlayIndividual, StrokePlayIndividual)); // With other settings.
    CHECK(isSide(StrokePlayIndividual, MatchPlayIndividual));
    CHECK(isSide(StrokePlayIndividual, StrokePlayCollege));
    CHECK(isSide(StrokePlayBetterBall, StrokePlaySkins));
    // The relation has a direction: college takes best ball beside it, but best ball does not take
    // college, as checked below.
    CHECK(isSide(StrokePlayCollege, StrokePlayBestBall));
    CHECK(isSide(StrokePlayScramble2Man, MatchPlayScramble));
    CHECK_FALSE(isSide(StrokePlayBestBall, StrokePlayCollege)); // Two make no college team.
    CHECK_FALSE(isSide(StrokePlayBetterBall, StrokePlayBestBall));
    CHECK_FALSE(isSide(StrokePlayIndividual, StrokePlayScramble));
    CHECK_FALSE(isSide(StrokePlayGreensome, StrokePlayFoursome));
    // Being offered beside itself is not a general rule. Individual stroke play is, skins is not.
    CHECK_FALSE(isSide(StrokePlaySkins, StrokePlaySkins));
    CHECK_FALSE(isSide(StrokePlayIndividual, StrokePlayRudev));
    CHECK_FALSE(isSide(MatchPlayIndividual, MatchPlayBetterBall));
}

TEST_CASE("What kind of format an id is")
{
    using namespace GameFormatSettings;
    CHECK_FALSE(IsSet(GameFormat::NoSide));
    // The flag alone decides here: the same list {6} is legal with true and not with false. The
    // list {2, 24} passes even with false.
    CHECK(IsHcpLegal(true, {6}));
    CHECK_FALSE(IsHcpLegal(false, {6}));
    CHECK(IsHcpLegal(false, {2, 24}));
    CHECK(IsHcpCompatible({GameFormat::NoSide}));
    CHECK_FALSE(IsHcpCompatible({24}));
    CHECK(IsCombinedTeamGame({8}));
    CHECK_FALSE(IsCombinedTeamGame({24, 29}));
    CHECK(ShowIndividualHandicaps(0));
    CHECK(ShowIndividualHandicaps(GameFormat::StrokePlayBetterBall));
    CHECK_FALSE(ShowIndividualHandicaps(GameFormat::StrokePlayFoursome));
    // Two formats played together have one common players mode. Scramble with better ball beside
    // it is played in pairs.
    CHECK(GetSupersedingPlayersMode(GameFormat::StrokePlayScramble, GameFormat::StrokePlayBetterBall)
        == PlayersMode::Pair);
}

TEST_CASE("Lists offer the formats that an event can have")
{
    using namespace GameFormatSettings;
    auto const matches = GetAllSorted(true, EventType::RvB);
    // Looking for one known match first matters, because all_of is also true for an empty list.
    CHECK(std::ranges::find(matches, Get(GameFormat::MatchPlayFoursome)) != matches.end());
    CHECK(std::ranges::all_of(matches, &Container::MatchPlayFormat));

    auto const primary = GetAllSorted(true, EventType::None);
    // Formats of equal weight may stand in either order, as is_sorted only objects to a weight
    // that is lower than the one before it.
    CHECK(std::ranges::is_sorted(primary, {}, &Container::SortingWeight));
    // The first argument leaves out the NoSide entry. With false it is included, which makes the
    // list longer by exactly one.
    CHECK(GetAllSorted(false, EventType::None).size() == primary.size() + 1); // With no side game.
    auto const rounds = GetAllSorted(true, EventType::Multiround);
    // Proves that the list has entries, without which the none_of check below would hold for
    // nothing.
    CHECK(std::ranges::find(rounds, Get(GameFormat::StrokePlayFoursome)) != rounds.end());
    CHECK(std::ranges::find(rounds, Get(GameFormat::StrokePlaySkins)) == rounds.end());
    CHECK(std::ranges::none_of(rounds, &Container::MatchPlayFormat));

    // Without a primary format there is nothing to play beside, so the choice shrinks to no side
    // game instead of being empty.
    CHECK(GetSideGamesForFormat(0, EventType::None) == std::vector{Get(GameFormat::NoSide)});
    auto const beside = GetSideGamesForFormat(GameFormat::StrokePlayIndividual, EventType::Multiround);
    CHECK(beside.front() == Get(GameFormat::NoSide));
    CHECK(std::ranges::find(beside, Get(GameFormat::StrokePlaySkins)) == beside.end());
    CHECK(std::ranges::none_of(beside, &Container::MatchPlayFormat));
}

TEST_CASE("Two configurations are equal when they configure the same game")
{
    // Changes a clone and compares it with the untouched default, so each check shows the effect
    // of that one change. The format id decides which settings count.
    auto const isEqual = [](int64_t formatId, auto&& change) {
        GameFormatConfig const config = GameFormatSettings::GetDefaultConfig(formatId);
        GameFormatConfig other = config.Clone();
        change(other);
        return config.Equals(&other);
    };
    CHECK(isEqual(2, [](GameFormatConfig& other) { other.TieBreakRule = "handicap"; }));
    CHECK_FALSE(isEqual(2, [](GameFormatConfig& other) { other.HandicapPercentage = 50; }));
    // A wager means nothing in format 2, so a value left over from another format does not make
    // the games differ.
    CHECK(isEqual(2, [](GameFormatConfig& other) { other.SkinsWagerValue = 5; }));
    // For skins an unset carry-over is a difference from the default, not a match with it.
    CHECK_FALSE(isEqual(13, [](GameFormatConfig& other) { other.SkinsUseCarryOver.reset(); }));
    CHECK_FALSE(isEqual(3, [](GameFormatConfig& other) { other.StablefordType = "modified"; }));
    CHECK_FALSE(GameFormatConfig().Equals(nullptr));

    // Neither configuration was made for a format. The allowance that told two configurations of
    // format 2 apart above does not count here.
    GameFormatConfig scratch;
    GameFormatConfig other;
    other.HandicapPercentage = 50;
    CHECK(scratch.Equals(&other));
}

TEST_CASE("Settings have the numbers that the scoring engine knows")
{
    using enum GameFormatSettingType;
    using namespace GameFormatSettingTypeExtensions;
    GameFormatConfig config;
    // A setting that was never assigned still yields a number: 1 for the tie-break and 2 for
    // Stableford.
    CHECK(GetConfigIntValue(TieBreakRule, config) == 1);
    CHECK(GetConfigIntValue(StablefordType, config) == 2);
    config.TieBreakRule = "countback";
    config.StablefordType = "modified_3";
    config.ShowTiedPositions = true;
    CHECK(GetConfigIntValue(TieBreakRule, config) == 2);
    CHECK(GetConfigIntValue(StablefordType, config) == 4);
    // Reads as false although it was set to true just above, so this setting does not reach the
    // scoring engine through this function.
    CHECK_FALSE(GetConfigBoolValue(ShowTiedPositions, config));
    CHECK_FALSE(GetConfigBoolValue(SkinsCarryOver, config));
}

TEST_CASE("Every default value of a format can be picked")
{
    using enum GameFormatSettingType;
    using namespace GameFormatSettingTypeExtensions;
    for (auto const type :
        {TieBreakRule, StablefordType, RudevLives9, RudevLives18, SkinsWagerValue, NumOfResultsToSelect}) {
        auto const name = GetGeParamKey(type);
        CAPTURE(name);
        auto const* const option = GameFormatOptions::GetOptionByName(name);
        REQUIRE(option != nullptr);
        // The two lists are parallel: the text at an index belongs to the engine's number at the
        // same index. The calls below rely on equal lengths.
        REQUIRE(option->Values.size() == option->GEValues.size());
        // The index one past the end gives -1 instead of reading outside the list, and a number
        // that no entry has falls back to the first text.
        CHECK(option->GetGEValue(int(option->GEValues.size())) == -1);
        CHECK(option->GetValueByGEValue(-7) == option->Values.front());
        CHECK(option->GetLocalizedValues() == option->Values);
        for (auto const& format : GameFormatSettings::All()) {
            int const value = GetConfigIntValue(type, GameFormatSettings::GetDefaultConfig(format.Id));
            // Zero is passed over as no choice. Other values go from number to index and back: a
            // default missing from the list would return as a different number.
            if (value != 0)
                CHECK(option->GetGEValue(option->GetValueIndexByGEValue(value)) == value);
        }
    }
    CHECK(GameFormatOptions::GetOptionByName("HCP") == nullptr);
}

TEST_CASE("Every format is described in English")
{
    using namespace Lark::Stage;
    std::istringstream file(Resources::Read(Resources::Find("languages/GameFormats.csv")));
    std::map<std::string, std::string> texts;
    // Splits at the first semicolon, so further ones stay in the text: "A;b;c" gives the key "A"
    // and the text "b;c". A line without one becomes its own key and text, because npos + 1 wraps
    // around to 0.
    for (std::string line; std::getline(file, line);)
        texts[line.substr(0, line.find(';'))] = line.substr(line.find(';') + 1);
    for (auto const* format : GameFormatSettings::GetAllSorted(false, EventType::None)) {
        std::string const term = "GameFormat_" + std::to_string(GameFormatSettings::GetCardId(format));
        CAPTURE(term);
        // Indexing a map adds an empty text for an absent key, so a missing term and an empty one
        // fail alike.
        CHECK_FALSE(texts[term + "_Title"].empty());
        // A subtitle may be empty but its line must exist. This has to ask with contains, since
        // indexing would create the entry.
        CHECK(texts.contains(term + "_SubTitle"));
        CHECK_FALSE(texts[term + "_Description"].empty());
        CHECK_FALSE(texts[term + "_Header"].empty());
    }
}
