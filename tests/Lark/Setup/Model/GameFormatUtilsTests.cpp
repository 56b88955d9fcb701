/*
 * Checks what GameFormatUtils derives from a round's two configurations: the number of lives, by
 * format and holes, and whether skins are played.
 */
#include <doctest/doctest.h>

#include "Lark/Game/Model/EventRound.h"
#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/Setup/Model/GameFormatUtils.h"

using namespace Lark;
using namespace Lark::Setup;

TEST_CASE("A round has the lives of its primary configuration, for as many holes as it has")
{
    Game::EventRound round;
    round.PrimaryConfig.RudevLivesFor9 = 2;
    round.PrimaryConfig.RudevLivesFor18 = 4;
    CHECK(GameFormatUtils::GetRudevCount(&round) == 0); // Another format.
    CHECK(GameFormatUtils::GetRudevCount(nullptr) == 0);

    // Both numbers of lives are set already, so only the format and the holes decide from here on.
    round.PrimaryConfig.Id = Game::GameFormat::StrokePlayRudev;
    round.SetHolesType(Game::HolesType::Full18);
    CHECK(GameFormatUtils::GetRudevCount(&round) == 4);
    round.SetHolesType(Game::HolesType::Back9);
    CHECK(GameFormatUtils::GetRudevCount(&round) == 2);

    // The primary format is still another one, so the secondary configuration is enough.
    round.SecondaryConfig.Id = Game::GameFormat::StrokePlaySkins;
    CHECK(GameFormatUtils::IsSkins(&round));
}
