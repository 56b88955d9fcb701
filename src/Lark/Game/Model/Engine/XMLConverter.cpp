/*
 * Turns one round of a game into the XML text that the scoring engine loads. TryConvert checks
 * that the parts it needs are there, and only then does Convert copy the game into plain document
 * elements, one list for each section. Each list goes to the XmlCacheList of its section, which
 * compares it by value with the list of the call before and rewrites what differs. These caches
 * outlive a call, so they may still hold another round or game; the comparison replaces such
 * leftovers. Elements must therefore come out in the same order each time, or unchanged data would
 * count as changed.
 */
#include "Lark/Game/Model/Engine/XMLConverter.h"

#include <algorithm>
#include <unordered_map>

#include "Core/EnumNames.h"
#include "Lark/Game/Model/Engine/XmlCacheList.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Operations/ScoreUtils.h"
#include "Scoring/GameDocument.h"

// Every member of the document's elements has to be named below.
#pragma clang diagnostic error "-Wmissing-designated-field-initializers"

namespace Lark::Game {

namespace Document = Scoring::Document;

namespace {

constexpr int MaxPlayersPerTeam = 5;

Document::Course ConvertCourse(Courses::GameCourse const& course)
{
    Document::Course result{.Id = course.Id, .Holes = {}, .Teeboxes = {}};
    for (auto const& hole : course.Holes) {
        result.Holes.push_back({.Number = hole.HoleNumber,
            .Par = hole.Par,
            .StrokeIndexMen = hole.HcpMen,
            .StrokeIndexWomen = hole.HcpWomen});
    }
    for (auto const& teebox : course.Teeboxes) {
        result.Teeboxes.push_back({.Id = teebox.Id,
            .RatingMen = teebox.RatingMen,
            .RatingWomen = teebox.RatingWomen,
            .SlopeMen = teebox.SlopeMen,
            .SlopeWomen = teebox.SlopeWomen});
    }
    return result;
}

// Options that may be unset become plain values here: text turns into an empty string and a switch
// into false. Custom percentages are passed on only while their switch is on, so values that
// remain in the configuration have no effect when it is off. UseMatchplayHandicaps stays unset for
// formats other than match play, which keeps "doesn't apply" apart from "off".
Document::Format ConvertFormat(Game::GameFormatConfig const& config)
{
    bool const isMatch = Game::GameFormatSettings::IsMatchPlayFormat({config.Id});
    return {
        .Id = config.Id,
        .UseHandicaps = config.UseHandicaps,
        .UsePlayingHandicaps = config.UsePlayingHandicaps,
        .HandicapPercentage = config.HandicapPercentage,
        .TieBreakRule = config.TieBreakRule.value_or(""),
        .ShowTiedPositions = config.ShowTiedPositions,
        .UseLowestSlope = config.UseLowestSlope,
        .RudevLivesFor9 = config.RudevLivesFor9,
        .RudevLivesFor18 = config.RudevLivesFor18,
        .SkinsWagerValue = config.SkinsWagerValue,
        .SkinsUseCarryOver = config.SkinsUseCarryOver.value_or(false),
        .StablefordType = config.StablefordType.value_or(""),
        .CustomHcpPercentages =
            config.UseCustomHcpPercentages.value_or(false) ? config.CustomHcpPercentages : std::nullopt,
        .UseMatchplayHandicaps = isMatch ? std::optional(config.UseMatchplayHandicaps.value_or(false)) : std::nullopt,
        .NumOfResultsToSelect = config.NumOfResultsToSelect,
    };
}

Document::Round ConvertRound(EventRound const& round)
{
    return {
        .Id = round.Id(),
        .CourseId = round.CourseId(),
        .DefaultTeeboxMen = round.DefaultTeeboxId().Men,
        .DefaultTeeboxWomen = round.DefaultTeeboxId().Women,
        .Primary = ConvertFormat(round.PrimaryConfig),
        .Secondary = ConvertFormat(round.SecondaryConfig),
        .HolesToPlay = round.GenericConfig.HolesToPlay,
        .DefaultStartHole = round.GenericConfig.DefaultStartHole,
        .HideFinalHoles = ScoreUtils::CountHiddenHoles(round),
    };
}

// A round without a completion flag counts as not completed. Being forgotten ends a round only in
// a multiround game; a single round stays open until it or its game is completed.
bool IsOver(GameEvent const& game, EventRound const& round)
{
    return game.IsCompleted || round.IsCompleted.value_or(false)
        || (game.IsMultiround && GameTimeUtils::IsForgotten(round));
}

std::vector<Document::Group> ConvertGroups(GameEvent const& game, EventRound const& round)
{
    int64_t const roundId = round.Id();
    bool const isOver = IsOver(game, round);
    auto const hasLeft = [&](PlayerRef const& place) { return PlayedGroups::HasLeft(game, place.UserId); };
    std::vector<Document::Group> groups;
    for (auto const& group : game.Groups) {
        // A game keeps the groups of all its rounds in one list.
        if (group->RoundId() != roundId)
            continue;
        Document::Group result{.Id = group->Id(),
            .RoundId = roundId,
            .StartHole = group->StartHole(),
            .HasEnded = isOver || group->Status == RoundGroupStatus::Closed
                || std::ranges::all_of(group->Players, hasLeft), // The others don't wait for them.
            .Players = {}};
        for (auto const& entry : group->Players) {
            // A user who is entered twice in a group is written once, with the handicap and teebox
            // of the first entry.
            if (std::ranges::find(result.Players, entry.UserId, &Document::GroupPlayer::Id) == result.Players.end())
                result.Players.push_back({.Id = entry.UserId, .Hcp = entry.Hcp, .TeeboxId = entry.TeeboxId});
        }
        // This also keeps out empty groups that would count as ended, because all_of is true for
        // an empty list.
        if (!result.Players.empty())
            groups.push_back(std::move(result));
    }
    return groups;
}

// Puts each player into the team of this round. The team noted at the player's place in a group of
// the round takes precedence over the player's current team. For example, a player who is now in
// team 7 but has a place with team 3 and order 2 is listed in team 3, sorted by 2. Without a
// place, or with team id 0 there, the current team and order apply.
std::vector<Document::Team> ConvertTeams(GameEvent const& game, int64_t roundId)
{
    std::unordered_map<int64_t, PlayerRef const*> formerTeams; // The places of those who have another team by now.
    for (auto const& group : game.Groups) {
        for (auto const& place : group->Players) {
            // If a user has several places in the round, emplace keeps the first one.
            if (group->RoundId() == roundId && place.TeamId != 0)
                formerTeams.emplace(place.UserId, &place);
        }
    }
    std::unordered_map<int64_t, std::vector<std::pair<int, int64_t>>> members; // Orders and user ids.
    for (auto const& player : game.Players) {
        auto const former = formerTeams.find(player->UserId);
        auto const [teamId, order] = former == formerTeams.end()
            ? std::pair(player->Team.Id, player->Team.Order)
            : std::pair(former->second->TeamId, former->second->TeamOrder);
        members[teamId].emplace_back(order, player->UserId);
    }
    std::vector<Document::Team> teams;
    // A team without groups is left out, and its members appear in no other team.
    for (auto const& team : game.Teams) {
        if (team->TeamGroups.empty())
            continue;
        auto& result =
            teams.emplace_back(Document::Team{.Id = team->Id, .Status = team->Status, .Players = {}, .Groups = {}});
        for (auto const& group : team->TeamGroups)
            result.Groups.push_back({.RoundId = group.RoundId, .GroupId = group.GroupId});
        // For a team without members this adds an empty list, so the team is still written, with
        // no players.
        auto& players = members[team->Id];
        // Being stable, the sort leaves players with equal orders in the sequence of game.Players.
        // The same game thus gives the same element, and the cache can keep it.
        std::ranges::stable_sort(players, {}, &std::pair<int, int64_t>::first);
        for (auto const& [order, userId] : players) {
            if (std::ranges::find(result.Players, userId) == result.Players.end())
                result.Players.push_back(userId);
        }
    }
    return teams;
}

// Returns the first problem found, or an empty pointer if there is none. The round comes first
// because the course is looked up through it. Convert relies on both being there.
ErrorPtr ValidateGame(GameEvent const& game, int64_t roundId)
{
    auto const round = game.GetRoundById(roundId);
    if (!round)
        return Error::InvalidRound();
    if (!game.GetCourseById(round->CourseId()))
        return Error::InvalidCourse();
    if (game.Groups.empty())
        return Error::GameHasNoGroups();
    if (game.Players.empty())
        return Error::GameHasNoPlayers();
    if (game.Teams.empty())
        return Error::GameHasNoTeams();

    // Members are counted by their current team. Five in a team pass, a sixth is an error. Teams
    // that no player belongs to have no entry here and pass as well.
    std::unordered_map<int64_t, int> sizes;
    for (auto const& player : game.Players)
        ++sizes[player->Team.Id];
    for (auto const& team : game.Teams) {
        auto const size = sizes.find(team->Id);
        if (size != sizes.end() && size->second > MaxPlayersPerTeam)
            return Error::TeamHasTooManyMembers();
    }
    return {};
}

}

// One cache for each section of the document. The type is defined here so that the header needs
// none of the document's element types.
struct XMLConverter::Sections {
    XmlCacheList<Document::Course> Courses;
    XmlCacheList<Document::Round> Rounds;
    XmlCacheList<Document::Group> Groups;
    XmlCacheList<Document::Team> Teams;
    XmlCacheList<Document::Player> Players;
    XmlCacheList<Document::PlayedHole> PlayedHoles;
    XmlCacheList<Document::RoundResult> MultiroundResults;
    std::vector<Document::PlayedHole> HoleScores; // Its memory is used again and again.
};

static std::unique_ptr<XMLConverter> s_instance;

// Creation takes no lock, so calls have to come from one thread.
XMLConverter& XMLConverter::Instance()
{
    if (!s_instance)
        s_instance = std::make_unique<XMLConverter>();
    return *s_instance;
}

// Drops the caches along with the instance, so references from Instance() are invalid afterwards.
// The next use creates a new one, whose first conversion writes every section in full.
void XMLConverter::DisposeInstance() { s_instance.reset(); }

XMLConverter::XMLConverter() : _sections(std::make_unique<Sections>()) {}

// Has to be defined here, where Sections is complete; unique_ptr can't delete an incomplete type.
XMLConverter::~XMLConverter() = default;

Result<std::string> XMLConverter::TryConvert(GameEvent const& game, int64_t roundId)
{
    if (auto const error = ValidateGame(game, roundId))
        return error;
    return Convert(game, roundId);
}

// Dereferences the round and the course without a check, so it may only run after ValidateGame has
// succeeded.
std::string XMLConverter::Convert(GameEvent const& game, int64_t roundId)
{
    auto const& round = *game.GetRoundById(roundId);
    auto const& course = *game.GetCourseById(round.CourseId());

    std::vector<Document::Player> players;
    for (auto const& player : game.Players) {
        // A player without a round count is taken to play one round. Those with a count of 0 are
        // left out.
        if (player->RoundCount.value_or(1) >= 1) {
            players.push_back(
                {.Id = player->UserId, .Gender = std::string(EnumText(player->Gender)), .Status = player->Status()});
        }
    }

    auto& holeScores = _sections->HoleScores;
    // Clearing a vector keeps its capacity, so the next conversion rarely has to allocate.
    holeScores.clear();
    for (auto const& score : game.PlayedHoles) {
        int const hole = score->HoleNumber;
        // Besides holes 1 to 18, only the entry under MatchPlayEndHole gets through; scores with
        // other numbers are dropped.
        if (score->RoundId == roundId && ((hole >= 1 && hole <= 18) || hole == HoleScore::MatchPlayEndHole)) {
            holeScores.push_back({.RoundId = roundId,
                .PlayerId = score->UserId,
                .Number = hole,
                .Strokes = score->Strokes,
                .Rudev = score->Rudev,
                .Unplayed = score->Unplayed != UnplayedHole::No});
        }
    }

    // Later, below, is the distance from this round: seen from order 2, the round with order 3
    // gets 1 and the one with order 1 gets -1.
    int const order = game.GetRoundOrder(game.GetRoundById(roundId));
    std::vector<Document::RoundResult> results;
    for (auto const& result : game.PlayerRoundResults) {
        // The round being converted is skipped, since its hole scores are in the document
        // themselves. In a game with a single round the list stays empty.
        if (game.IsMultiround && result.RoundId != roundId) {
            auto const other = game.GetRoundById(result.RoundId);
            results.push_back({.PlayerId = result.PlayerId,
                .RoundId = result.RoundId,
                .Later = game.GetRoundOrder(other) - order,
                .IsUnderWay = other && !IsOver(game, *other) && result.HolesPlayed > 0
                    && result.HolesPlayed < HolesTypeExtensions::HoleCount(other->HolesType()),
                .HolesPlayed = result.HolesPlayed,
                .Strokes = result.Strokes,
                .ToPar = result.ToPar,
                .PrimaryResult = result.PrimaryResult,
                .PrimaryToPar = result.PrimaryToPar,
                .PrimaryTotal = result.PrimaryTotal,
                .SecondaryResult = result.SecondaryResult,
                .SecondaryToPar = result.SecondaryToPar,
                .SecondaryTotal = result.SecondaryTotal});
        }
    }

    // Without any results, the round is ranked alone.
    bool const hasLaterRound = game.IsMultiround && !game.PlayerRoundResults.empty() && order < std::ssize(game.Rounds);
    // Each view stays valid until its own cache is called again. As every section has a separate
    // cache, all of them can be read together here.
    return Document::WriteGame({.Id = game.Id(),
                                   .SlopeRule = game.SlopeRule,
                                   .IsMultiround = game.IsMultiround,
                                   .HasLaterRound = hasLaterRound},
        {
            _sections->Courses.GetXml({ConvertCourse(course)}),
            _sections->Rounds.GetXml({ConvertRound(round)}),
            _sections->Groups.GetXml(ConvertGroups(game, round)),
            _sections->Teams.GetXml(ConvertTeams(game, roundId)),
            _sections->Players.GetXml(players),
            _sections->PlayedHoles.GetXml(holeScores),
            _sections->MultiroundResults.GetXml(results),
        });
}

}
