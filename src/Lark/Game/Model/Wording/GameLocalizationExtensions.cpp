/*
 * Works out what players, teams, groups, rounds and match results are called on the screen. Names
 * of people and teams are taken from the game as they are or shortened, while group names, match
 * results and round numbers pass through the localization. GetMemberNames builds on GetFirstName,
 * and that on GetPlayerName, so a change to the last reaches all three.
 */
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"

#include <algorithm>

#include "Core/IdExtensions.h"
#include "Core/Text.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Wording/GameLocalizationUtils.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Game::GameLocalizationExtensions {

namespace {

// With its full stop; empty for an empty name.
std::string Initial(std::string_view name)
{
    auto letter = Text::Left(name, 1);
    if (letter.empty())
        letter = Text::Left(name, 2); // A character of two units.
    return letter.empty() ? "" : std::string(letter) + ".";
}

// The blank goes only between two parts that have text: "Jane" and "S." give "Jane S.", while
// "Jane" and an empty initial stay "Jane".
std::string Join(std::string first, std::string const& last)
{
    if (!first.empty() && !last.empty())
        first += " ";
    return first + last;
}

}

std::string GetPlayerName(Game::GameEvent const* game, int64_t playerId, std::string_view nameDisplayMode)
{
    if (!game)
        return {};
    // Deleted players are included so that they still have a name. Without them, their id would be
    // looked up among the teams.
    auto const player = game->GetPlayer(playerId, /*includeDeleted=*/true);
    if (!player)
        return GetLocalizedName(game->GetTeamById(playerId).get());
    if (nameDisplayMode == NameDisplayModeFirstNameOnly)
        return player->FirstName;
    if (nameDisplayMode == NameDisplayModeInitLast)
        return Join(player->FirstName, Initial(player->LastName));
    if (nameDisplayMode == NameDisplayModeInitFirst)
        return Join(Initial(player->FirstName), player->LastName);
    if (nameDisplayMode == NameDisplayModeInitBoth)
        return Join(Initial(player->FirstName), Initial(player->LastName));
    return player->FullName();
}

std::string GetFirstName(Game::GameEvent const& game, int64_t playerId)
{
    auto const name = GetPlayerName(&game, playerId, NameDisplayModeFirstNameOnly);
    // The player asked about is normally among those counted, so only a count above 1 means a
    // namesake. With a team's id both calls below give the team's name, whatever the count.
    bool const isShared = std::ranges::count(game.GetPlayers(), name, &Player::FirstName) > 1;
    return isShared ? GetPlayerName(&game, playerId, NameDisplayModeInitLast) : name;
}

std::string GetMemberNames(Game::GameEvent const& game, int64_t roundId, int64_t teamId)
{
    std::string names;
    // Namesakes within a team keep their initials, as in "Jane S. & Jane B.".
    for (auto const& member : PlayedGroups::GetMembers(game, roundId, teamId))
        names += (names.empty() ? "" : " & ") + GetFirstName(game, member->UserId);
    return names;
}

std::string GetLocalizedName(Game::Team const* team, std::string_view defaultName)
{
    return std::string(team && !team->Name().empty() ? std::string_view(team->Name()) : defaultName);
}

std::string GetLocalizedName(Game::RoundGroup const* group, std::string_view defaultName)
{
    if (!group || group->Name().empty())
        return std::string(defaultName);
    std::string_view const prefixes[] = {GroupName};
    return GameLocalizationUtils::Names.GetLocalisedName(group->Name(), prefixes);
}

std::string GetMatchResult(std::string const& result)
{
    using Texts::ScriptLocalization::Get;
    // Splits off the leading digits: "2U" gives "2" and "U", "3 down" gives "3" and " down". A
    // text without leading digits has an empty lead, and one of digits only has an empty rest;
    // both fall through and are returned unchanged.
    auto const lead = result.substr(0, result.find_first_not_of("0123456789"));
    auto const rest = std::string_view(result).substr(lead.size());
    if (!lead.empty() && (rest == " up" || rest == "U"))
        return Get("MatchResult_Up", "{0} up", lead);
    if (!lead.empty() && (rest == " down" || rest == "D"))
        return Get("MatchResult_Down", "{0} down", lead);
    return result;
}

std::string GetDisplayName(Game::GameEvent const& game, Game::EventRoundPtr const& round)
{
    // Without a round, or in a game of one round, the order is 0 and the name of the game stands
    // alone.
    int const order = round && game.IsMultiround ? game.GetRoundOrder(round) : 0;
    return order < 1 ? game.Name() : Format::Text("{0} R{1}", game.Name(), order);
}

std::string GetRoundDisplayName(Game::GameEvent const& game, Game::EventRoundPtr const& round)
{
    if (!round || !game.IsMultiround)
        return game.Name();
    // A round whose order is below 1 is shown as round 1.
    return Texts::ScriptLocalization::Get("Round_Number", "ROUND {0}", std::max(1, game.GetRoundOrder(round)));
}

}
