#include "Lark/Setup/Services/FormatChoice.h"

#include <algorithm>

#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Handicaps/Services/WHSGameUtils.h"

namespace Lark::Setup::FormatChoice {

using namespace Game::GameFormatSettings;
using Handicaps::WHSGameUtils;

bool AllowsSide(int64_t primary, int64_t side)
{
    return !IsSet(side) || std::ranges::count(GetAvailableSideGameFormats(primary), side) > 0;
}

namespace {

bool KeepsHandicapRound(int64_t formatId, bool isPrimary, int64_t otherId)
{
    if (!IsHcpLegal(!isPrimary, {otherId}))
        return IsHcpLegal(isPrimary, {formatId});
    return IsHcpCompatible({formatId}) && (!isPrimary || AllowsSide(formatId, otherId));
}

}

std::vector<int64_t> GetPossible(Game::EventRound const& round, bool isPrimary, Game::EventType event)
{
    auto const otherId = isPrimary ? round.SecondaryGame() : round.PrimaryGame();
    std::vector<int64_t> possible;
    for (auto const* const format :
        isPrimary ? GetAllSorted(isPrimary, event) : GetSideGamesForFormat(otherId, event)) {
        auto const id = GetCardId(format);
        if (format && !format->UnavailableInMobileClient && !(format->SingularFormat && id == otherId))
            possible.push_back(id);
    }
    return possible;
}

std::vector<int64_t> GetOffered(
    Game::GameEventPtr const& game, Game::EventRoundPtr const& round, bool isPrimary, Game::EventType event)
{
    auto const otherId = isPrimary ? round->SecondaryGame() : round->PrimaryGame();
    auto offered = GetPossible(*round, isPrimary, event);
    if (WHSGameUtils::IsHCPRoundActiveForAnyPlayer(game, round)
        || WHSGameUtils::IsHCPRoundToggledForAnyPlayer(game, round))
        std::erase_if(offered, [&](int64_t id) { return !KeepsHandicapRound(id, isPrimary, otherId); });
    return offered;
}

// A match of two has the places of a pair, but is no team game.
Game::PlayersMode GetSection(int64_t formatId)
{
    return IsTeamGame({formatId}) ? GetPlayersMode(formatId) : Game::PlayersMode::Individual;
}

void Apply(Game::GameEvent& game, Game::EventRound const& round, bool isPrimary, Game::GameFormatConfig const& config)
{
    game.SetFormat(round.Id(), isPrimary, config, /*init=*/false);
    auto side = round.SecondaryConfig;
    side.HandicapPercentage = config.HandicapPercentage; // Another allowance makes no other game.
    side.UsePlayingHandicaps = config.UsePlayingHandicaps;
    if (isPrimary && (config.Equals(&side) || !AllowsSide(config.Id, side.Id)))
        game.SetFormat(round.Id(), /*isPrimary=*/false, GetDefaultConfig(Game::GameFormat::NoSide), /*init=*/false);
}

}
