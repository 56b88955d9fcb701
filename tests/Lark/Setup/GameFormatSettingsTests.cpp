/*
 * Checks the rules that come with each game format: which ids exist, whether the team limits of a
 * format and its side format still leave a game that four players can form, and which settings a
 * default configuration carries.
 */
#include <doctest/doctest.h>

#include "Lark/Setup/GameFormatSettings.h"

using namespace Lark::Setup;

TEST_CASE("Every format can be played by a group and offers side formats that fit it")
{
    CHECK(GameFormatSettings::Get(0) == nullptr);
    CHECK(GameFormatSettings::Get(29) == nullptr);
    REQUIRE(GameFormatSettings::Get(28) != nullptr);
    // Each result is dereferenced unchecked, so the ids from 2 to 28 must have no gaps.
    for (int64_t id = 2; id <= 28; ++id) {
        auto const& format = *GameFormatSettings::Get(id);
        if (format.UnavailableInMobileClient)
            continue;
        CAPTURE(id);
        for (int64_t const sideId : format.SideGamesEnabled) {
            CAPTURE(sideId);
            auto const* const side = GameFormatSettings::Get(sideId);
            REQUIRE(side != nullptr);
            CHECK(format.GetMinTeams(side) <= format.GetMaxTeams(side));
            CHECK(format.GetMinTeamSize(side) <= format.GetMaxTeamSize(side));
            // The smallest game has to fit a group of four: two teams of two make 4 and pass, two
            // teams of three would not.
            CHECK(format.GetMinTeams(side) * format.GetMinTeamSize(side) <= 4);
        }
    }
}

TEST_CASE("The limits of both formats hold, unless the side format has none")
{
    auto const* const bestBall = GameFormatSettings::Get(GameFormat::StrokePlayBestBall);
    CHECK(bestBall->GetMaxTeamSize(GameFormatSettings::Get(GameFormat::StrokePlayBetterBall)) == 2);
    CHECK(bestBall->GetMaxTeams(GameFormatSettings::Get(GameFormat::StrokePlayBetterBall)) == 2);
    // NoSide and null both leave best ball its own 4, where better ball lowers it to 2.
    CHECK(bestBall->GetMaxTeamSize(GameFormatSettings::Get(GameFormat::NoSide)) == 4);
    CHECK(bestBall->GetMaxTeamSize(nullptr) == 4);
}

TEST_CASE("A format's own settings are set from the start, and no others")
{
    auto const skins = GameFormatSettings::GetDefaultConfig(GameFormat::StrokePlaySkins);
    CHECK(skins.SkinsWagerValue.has_value());
    CHECK_FALSE(skins.TieBreakRule.has_value());
    CHECK_FALSE(skins.RudevLivesFor9.has_value());

    // No format has this id, yet general defaults come back instead of a failure.
    auto const unknown = GameFormatSettings::GetDefaultConfig(99);
    CHECK(unknown.TieBreakRule == "handicap");
    CHECK(unknown.HandicapPercentage == 100);
    CHECK_FALSE(unknown.StablefordType.has_value());
}
