/*
 * Builds the titles, subtitles and handicap texts for rounds, teams and players. Most of the team
 * texts start with FindTeam, which accepts the id of a team or of one of its players, and read the
 * members from PlayedGroups. Handicaps come from GameEngineBridge, unless the caller passes a
 * calculated one, and Handicap::PlayingHcpToString formats them. Nothing here changes the game or
 * the round.
 */
#include "Lark/Setup/Model/GameHelper.h"

#include "Core/Text.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/Game/Model/Wording/GameLocalizationUtils.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Setup::GameHelper {

namespace PlayedGroups = Game::PlayedGroups;
using Handicaps::Handicap;
using namespace Game::GameLocalizationExtensions;
using Game::GameLocalizationUtils::Formats;

namespace {

std::string WithHandicapSuffix(std::string title, bool useHandicaps)
{
    return title + (useHandicaps ? " NET" : " SCR");
}

std::string GetSinglesTitle() { return Texts::ScriptLocalization::Get("RvB_Formats_Singles", ""); }

// The id is tried as a team's first, then as that of a player in the round. A team is found only
// if the game isn't null, so callers may dereference the game once they have one.
Game::TeamPtr FindTeam(Game::GameEvent const* game, int64_t roundId, int64_t userOrTeamId)
{
    if (!game)
        return nullptr;
    auto const team = game->GetTeamById(userOrTeamId);
    return team ? team : PlayedGroups::GetTeam(*game, roundId, userOrTeamId);
}

// Tests whether a value was passed, not whether it is zero, so a calculated handicap of 0 is shown
// and doesn't fall back to the engine.
std::string GetTeamHcp(int64_t teamId, bool isPrimary, std::optional<float> calculatedHcp)
{
    return calculatedHcp ? Handicap::PlayingHcpToString(*calculatedHcp) : GetPlayingHcpForTeam(teamId, isPrimary);
}

// Passes the handicap and the tee with which the player is entered in the group, so the same
// player can get another value in another round.
std::string GetPlayerHcp(Game::PlayerRef const& entry, bool isPrimary)
{
    return Handicap::PlayingHcpToString(float(
        Game::GameEngineBridge::GetPlayingHcpForPlayer(entry.UserId, float(entry.Hcp), entry.TeeboxId, isPrimary)));
}

}

// Chooses between the short title and the full one, and decides whether "NET" or "SCR" follows. A
// format without a case of its own gets the full title with the suffix.
std::string GetFittedGameFormatTitle(int64_t formatId, bool useHandicaps, bool isRvb)
{
    switch (formatId) {
    case Game::GameFormat::Undefined:
        return {};
    case Game::GameFormat::NoSide:
        return Formats.GetFullTitle(formatId);
    case Game::GameFormat::StrokePlayLowScratchNet: // Both at once.
        return Formats.GetTitle(formatId);
    case Game::GameFormat::MatchPlayIndividual:
        // Only red against blue has a title of its own here, and it takes no suffix. Other
        // individual match play is treated like the formats below.
        if (isRvb)
            return GetSinglesTitle();
        [[fallthrough]];
    case Game::GameFormat::StrokePlayIndividual:
    case Game::GameFormat::StablefordIndividual:
    case Game::GameFormat::StrokePlayScramble2Man:
    case Game::GameFormat::StablefordScrambleDuplicate:
        return WithHandicapSuffix(Formats.GetTitle(formatId), useHandicaps);
    default:
        return WithHandicapSuffix(Formats.GetFullTitle(formatId), useHandicaps);
    }
}

std::string GetGameFormatTitle(Game::EventRound const* round, bool isPrimary, bool isRvb)
{
    if (!round)
        return {};
    auto const& config = isPrimary ? round->PrimaryConfig : round->SecondaryConfig;
    if (config.Id == Game::GameFormat::MatchPlayIndividual && isRvb)
        return GetSinglesTitle();
    // Without a format that is set there is nothing to play net or scratch, so the suffix is left
    // out.
    if (!Game::GameFormatSettings::IsSet(config.Id))
        return Formats.GetFullTitle(config.Id);
    return WithHandicapSuffix(Formats.GetFullTitle(config.Id), config.UseHandicaps);
}

// For a team game `userId` may also be the team's id, since FindTeam accepts both.
std::string BuildFormatTitle(Game::GameEvent const* game, Game::EventRound const* round, bool isPrimary, int64_t userId,
    bool isScratch, std::optional<float> calculatedHcp)
{
    if (!game || !round)
        return {};
    int64_t const formatId = isPrimary ? round->PrimaryGame() : round->SecondaryGame();
    // Only the chosen format is asked about, not both of the round's. The primary card can thus
    // name a team while the secondary one names a player.
    if (!Game::GameFormatSettings::IsTeamGame({formatId})) {
        // Includes deleted players, so the card of somebody who has left still carries a name.
        auto const player = game->GetPlayer(userId, /*includeDeleted=*/true);
        return "<font-weight=600>" + (player ? Texts::Outside(player->FullName()) : std::string());
    }
    auto const team = FindTeam(game, round->Id(), userId);
    if (!team)
        return {};
    std::string const title = "<font-weight=600>" + Texts::Outside(GetLocalizedName(team.get()));
    // Only a combined format has one handicap for the whole team. In other team games the title is
    // the name alone.
    if (isScratch || !Game::GameFormatSettings::IsCombined(formatId))
        return title;
    return title + " <font-weight=500><size=85%>(HCP " + GetTeamHcp(team->Id, isPrimary, calculatedHcp) + ")";
}

std::string GetPlayingHcpForTeam(int64_t teamId, bool isPrimary)
{
    // The engine is given the team's id in place of a player's, with zeros for the handicap and
    // the tee.
    return Handicap::PlayingHcpToString(float(Game::GameEngineBridge::GetPlayingHcpForPlayer(teamId, 0, 0, isPrimary)));
}

std::string BuildSubtitleForCombinedTeamGame(Game::GameEvent const* game, int64_t roundId, Game::Team const* team,
    bool includeHandicap, bool isPrimary, std::optional<float> calculatedHcp)
{
    if (!game || !team)
        return {};
    std::string text;
    for (auto const& player : PlayedGroups::GetMembers(*game, roundId, team->Id)) {
        // Skipping blank names here avoids stray commas. Since the separator depends on the text
        // so far, a skipped first player leaves none at the start.
        if (!Text::IsBlank(player->LastName))
            text += (text.empty() ? "" : ", ") + player->LastName;
    }
    // The bar only separates the handicap from names. Without names the text is just "HCP 12".
    if (includeHandicap)
        text += (text.empty() ? "HCP " : " | HCP ") + GetTeamHcp(team->Id, isPrimary, calculatedHcp);
    return text;
}

std::string BuildFormatSubtitleForTeamGame(Game::GameEvent const* game, int64_t roundId, int64_t userId,
    std::string_view defaultText, bool isPrimary, bool isHandicapsDisabled, bool addFirstName,
    std::string_view separator)
{
    auto const team = FindTeam(game, roundId, userId);
    // The game is dereferenced only when a team was found, which rules out null. A missing team
    // and a team without members both end in `defaultText`.
    auto const players = team ? PlayedGroups::GetMembers(*game, roundId, team->Id) : std::vector<Game::PlayerPtr>();
    if (players.empty())
        return std::string(defaultText);

    std::string text;
    for (auto const& player : players) {
        auto const group = game->GetGroupByUserId(roundId, player->UserId);
        if (!group)
            continue;
        // Comes after the check for a group, so a skipped member doesn't leave a separator behind.
        if (!text.empty())
            text += separator;
        text += addFirstName ? GetPlayerName(game, player->UserId, NameDisplayModeInitFirst) : player->LastName;
        if (!isHandicapsDisabled)
            text += " (" + GetPlayerHcp(group->GetPlayer(player->UserId), isPrimary) + ")";
    }
    return text;
}

std::string BuildPlayerHCP(
    Game::GameEvent const* game, Game::EventRound const* round, bool isPrimary, int64_t userId, bool isScratch)
{
    if (!game || !round || isScratch)
        return {};
    auto const group = game->GetGroupByUserId(round->Id(), userId);
    // Without a group the entry is a default one, which isn't valid, so it gives an empty text
    // just like a player who isn't found in the group.
    auto const entry = group ? group->GetPlayer(userId) : Game::PlayerRef();
    return entry.IsValid() ? "HCP " + GetPlayerHcp(entry, isPrimary) : std::string();
}

TeamPlayers GetTeamPlayersAndHcpValues(
    Game::GameEvent const* game, int64_t roundId, int64_t userOrTeamId, bool isHandicapsDisabled, bool isPrimary)
{
    TeamPlayers result;
    auto const team = FindTeam(game, roundId, userOrTeamId);
    if (!team)
        return result;
    // Fills one player's pair of texts. Where no handicap is shown, the name is written in full
    // and `hcp` stays empty; otherwise the name is shortened with an initial.
    auto const fill = [&](Game::Player const& player, std::string& name, std::string& hcp) {
        auto const group = game->GetGroupByUserId(roundId, player.UserId);
        if (!group || isHandicapsDisabled) {
            name = player.FirstName.empty() ? player.LastName : player.FirstName + " " + player.LastName;
            return;
        }
        name = GetPlayerName(game, player.UserId, NameDisplayModeInitFirst);
        hcp = " (" + GetPlayerHcp(group->GetPlayer(player.UserId), isPrimary) + ")";
    };
    auto const players = PlayedGroups::GetMembers(*game, roundId, team->Id);
    if (!players.empty())
        fill(*players[0], result.Player1Name, result.Player1Hcp);
    // A team with one player leaves the second pair empty, and players after the second are
    // ignored.
    if (players.size() > 1)
        fill(*players[1], result.Player2Name, result.Player2Hcp);
    return result;
}

TeamName GetTeamNameAndHCPValue(
    Game::GameEvent const* game, int64_t roundId, bool isPrimary, int64_t userOrTeamId, bool useHandicaps)
{
    auto const team = FindTeam(game, roundId, userOrTeamId);
    if (!team)
        return {};
    // The handicap carries its own leading space and brackets, so the two parts can simply be
    // joined.
    return {GetLocalizedName(team.get()),
        useHandicaps ? " (" + GetPlayingHcpForTeam(team->Id, isPrimary) + ")" : std::string()};
}

}
