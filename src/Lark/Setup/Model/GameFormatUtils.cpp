/*
 * Tells which special formats a round plays by comparing both its primary and its secondary game
 * with a format id; a null round has none.
 */
#include "Lark/Setup/Model/GameFormatUtils.h"

#include "Lark/Game/Model/EventRound.h"
#include "Lark/Game/Model/Formats/GameFormat.h"

namespace Lark::Setup::GameFormatUtils {

static bool HasFormat(Game::EventRound const* round, int64_t formatId)
{
    return round && (round->PrimaryGame() == formatId || round->SecondaryGame() == formatId);
}

bool IsRudev(Game::EventRound const* round) { return HasFormat(round, Game::GameFormat::StrokePlayRudev); }

int GetRudevCount(Game::EventRound const* round)
{
    if (!IsRudev(round))
        return 0;
    auto const& config = round->PrimaryConfig;
    bool const isFull = round->HolesType() == Game::HolesType::Full18;
    // Each length other than a full 18 uses the count for 9 holes. A count that isn't set gives 0.
    return (isFull ? config.RudevLivesFor18 : config.RudevLivesFor9).value_or(0);
}

bool IsSkins(Game::EventRound const* round) { return HasFormat(round, Game::GameFormat::StrokePlaySkins); }

}
