#include "Lark/Setup/Services/FormatChoice.h"

#include <algorithm>

#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/Operations/TeamUtils.h"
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

bool WouldDropPlayers(Game::GameEvent const& game, Game::EventRound const& round, bool isPrimary, int64_t formatId)
{
    Game::EventRound trial;
    trial.PrimaryConfig = round.PrimaryConfig;
    trial.SecondaryConfig = round.SecondaryConfig;
    trial.GenericConfig = round.GenericConfig;
    auto const drops = [&](bool primary, int64_t id) {
        int const formerPlaces = trial.MaxPlayersInGroup();
        if (Game::RoundUtils::ShouldResetGroupSize(trial, primary, id))
            trial.SetGroupSize(DEFAULT_GROUP_SIZE);
        (primary ? trial.PrimaryConfig : trial.SecondaryConfig).Id = id;
        return trial.MaxPlayersInGroup() < formerPlaces
            && std::ranges::any_of(
                game.GetGroups(round.Id()),
                [&](auto const& group) { return std::ssize(group->GetPlayers()) > trial.MaxPlayersInGroup(); });
    };
    if (drops(isPrimary, formatId))
        return true;
    return isPrimary && !AllowsSide(formatId, round.SecondaryGame())
        && drops(/*primary=*/false, Game::GameFormat::NoSide);
}

bool WouldResetTeams(Game::EventRound const& round, bool isPrimary, int64_t formatId)
{
    if (!isPrimary || AllowsSide(formatId, round.SecondaryGame())) {
        return IsTeamGame({isPrimary ? round.PrimaryGame() : round.SecondaryGame()})
            && Game::TeamUtils::ShouldResetTeams(round, isPrimary, formatId);
    }
    // The side game ends, so it doesn't keep the teams together.
    return IsTeamGame({round.PrimaryGame(), round.SecondaryGame()})
        && (!IsTeamGame({formatId}) || Get(formatId)->MaxTeams != round.MaxTeams());
}

void Apply(Game::GameEvent& game, Game::EventRound const& round, bool isPrimary, Game::GameFormatConfig const& config)
{
    auto const former = round.PrimaryConfig;
    game.SetFormat(round.Id(), isPrimary, config, /*init=*/false);
    if (isPrimary && former.Id != config.Id && round.SecondaryGame() == config.Id && AllowsSide(config.Id, former.Id))
        game.SetFormat(round.Id(), /*isPrimary=*/false, former, /*init=*/false);
    else if (isPrimary && !AllowsSide(config.Id, round.SecondaryGame()))
        game.SetFormat(round.Id(), /*isPrimary=*/false, GetDefaultConfig(Game::GameFormat::NoSide), /*init=*/false);
}

}
