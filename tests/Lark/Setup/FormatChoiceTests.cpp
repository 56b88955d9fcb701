/*
 * Compares the warning before a change of format with what the change then does to a group.
 * DropsPlayers lets Setup::FindLosses try the change and report the places lost; the tests then
 * apply the same change to the fixture's game and count the players.
 */
#include "Lark/Setup/Services/FormatChoice.h"
#include "Lark/Setup/Services/RoundLosses.h"

#include <doctest/doctest.h>

#include "Lark/Game/GameFixture.h"

using namespace Lark;
namespace FormatChoice = Setup::FormatChoice;

static bool DropsPlayers(Game::GameFixture const& fixture, int64_t formatId)
{
    // Works on the game and the round that FindLosses hands in, not on those of the fixture.
    auto const change = [&](Game::GameEvent& game, Game::EventRoundPtr const& round) {
        FormatChoice::Apply(game, *round, /*isPrimary=*/true, Game::GameFormatSettings::GetDefaultConfig(formatId));
    };
    return !Setup::FindLosses(*fixture.Game, fixture.Round->Id(), change).Places.empty();
}

TEST_CASE("A new format warns exactly when it drops somebody from a full group")
{
    constexpr int LargeGroup = 6;
    int dropCount = 0;
    for (auto const& former : Game::GameFormatSettings::All()) {
        if (former.Id == Game::GameFormat::NoSide)
            continue;
        auto const possible =
            FormatChoice::GetPossible(*Game::GameFixture(former.Id).Round, /*isPrimary=*/true, Game::EventType::None);
        for (int64_t const formatId : possible) {
            CAPTURE(former.Id);
            CAPTURE(formatId);
            // Each pair of formats needs a new game, as applying a format changes it.
            Game::GameFixture fixture(former.Id);
            auto& game = *fixture.Game;
            fixture.Round->SetGroupSize(LargeGroup);
            auto const group = fixture.AddGroup();
            // The format may allow fewer than the six asked for, so the group is filled up to what
            // the round reports. Players 1, 3 and 5 ask for a new team, the others don't.
            for (int64_t userId = 1; userId <= fixture.Round->MaxPlayersInGroup(); ++userId)
                fixture.Add(userId, group, /*order=*/0, /*addToNewTeam=*/userId % 2 == 1);
            auto const before = group->GetPlayers().size();
            bool const isWarned = DropsPlayers(fixture, formatId);
            FormatChoice::Apply(
                game, *fixture.Round, /*isPrimary=*/true, Game::GameFormatSettings::GetDefaultConfig(formatId));
            bool const hasDropped = group->GetPlayers().size() < before;
            CHECK(isWarned == hasDropped);
            dropCount += hasDropped;
        }
    }
    // Without a single drop the comparison above would also hold for a warning that never comes.
    CHECK(dropCount > 0);
}

TEST_CASE("A format with as many places drops nobody from a group that is larger than the size chosen since")
{
    Game::GameFixture fixture(Game::GameFormat::StablefordIndividual);
    auto const group = fixture.AddGroup();
    for (int64_t userId = 1; userId <= 4; ++userId)
        fixture.Add(userId, group);
    // Smaller than the group already is. The change of format must not take this as a reason to
    // remove the fourth player.
    fixture.Round->SetGroupSize(3);
    auto const format = Game::GameFormat::StrokePlayIndividual;
    CHECK_FALSE(DropsPlayers(fixture, format));
    FormatChoice::Apply(
        *fixture.Game, *fixture.Round, /*isPrimary=*/true, Game::GameFormatSettings::GetDefaultConfig(format));
    CHECK(group->GetPlayers().size() == 4);
}
