#include "Lark/Setup/Services/FormatChoice.h"

#include <doctest/doctest.h>

#include "Lark/Game/GameFixture.h"

using namespace Lark;
namespace FormatChoice = Setup::FormatChoice;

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
            Game::GameFixture fixture(former.Id);
            auto& game = *fixture.Game;
            fixture.Round->SetGroupSize(LargeGroup);
            auto const group = fixture.AddGroup();
            for (int64_t userId = 1; userId <= fixture.Round->MaxPlayersInGroup(); ++userId)
                fixture.Add(userId, group, /*order=*/0, /*addToNewTeam=*/userId % 2 == 1);
            auto const before = group->GetPlayers().size();
            bool const isWarned = FormatChoice::WouldDropPlayers(game, *fixture.Round, /*isPrimary=*/true, formatId);
            FormatChoice::Apply(
                game, *fixture.Round, /*isPrimary=*/true, Game::GameFormatSettings::GetDefaultConfig(formatId));
            bool const hasDropped = group->GetPlayers().size() < before;
            CHECK(isWarned == hasDropped);
            dropCount += hasDropped;
        }
    }
    CHECK(dropCount > 0);
}
