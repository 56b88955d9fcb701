/*
 * Turns a game kept as JSON records into the text document that the scoring engine reads for one
 * round. Small converters each map one part of the record, such as a format, the course or the
 * groups, to the engine's types, and WriteScoringDocument joins their sections with the players
 * and played holes it gathers itself. The round's Id ties the parts together: groups, places and
 * scores of other rounds stay out. Deleted groups, places, players and teams are skipped on the
 * way, and the record itself is only read.
 */
#include "Backend/Games/ScoringDocument.h"

#include <algorithm>
#include <map>
#include <optional>
#include <vector>

#include "Backend/Games/GameRecord.h"
#include "Scoring/GameDocument.h"

// Every member of the document's elements has to be named below.
#pragma clang diagnostic error "-Wmissing-designated-field-initializers"

namespace Lark::Backend {

namespace Document = Scoring::Document;

namespace {

// Keeps null apart from zero: a null member gives no value, while a 0 in the record arrives as 0.
// What isn't null goes through ToInteger with 0 as the fallback.
std::optional<int> OptionalInteger(Json const& record, std::string_view name)
{
    Json const& value = Member(record, name);
    return value.is_null() ? std::nullopt : std::optional(int(ToInteger(value, 0)));
}

// Anything but a real boolean counts as unset, also a number or a string. So three states reach
// the engine: true, false and not set.
std::optional<bool> OptionalFlag(Json const& record, std::string_view name)
{
    return Member(record, name).is_bool() ? std::optional(Flag(record, name)) : std::nullopt;
}

Document::Format ToFormat(Json const& config)
{
    // Without the flag there is no list at all, even if the config still holds percentages. With
    // the flag and no entries the engine gets an empty list, which is not the same as none.
    std::optional<std::vector<int>> percentages;
    if (Flag(config, "UseCustomHcpPercentages")) {
        percentages.emplace();
        for (Json const& percentage : List(config, "CustomHcpPercentages"))
            percentages->push_back(int(ToInteger(percentage, 0)));
    }
    return {
        .Id = Integer(config, "Id"),
        .UseHandicaps = Flag(config, "UseHandicaps"),
        .UsePlayingHandicaps = Flag(config, "UsePlayingHandicaps"),
        .HandicapPercentage = int(Integer(config, "HandicapPercentage")),
        .TieBreakRule = Text(config, "TieBreakRule"),
        .ShowTiedPositions = OptionalFlag(config, "ShowTiedPositions"),
        .UseLowestSlope = OptionalFlag(config, "UseLowestSlope"),
        .RudevLivesFor9 = OptionalInteger(config, "RudevLivesFor9"),
        .RudevLivesFor18 = OptionalInteger(config, "RudevLivesFor18"),
        .SkinsWagerValue = OptionalInteger(config, "SkinsWagerValue"),
        .SkinsUseCarryOver = Flag(config, "SkinsUseCarryOver"),
        .StablefordType = Text(config, "StablefordType"),
        .CustomHcpPercentages = percentages,
        .UseMatchplayHandicaps = Flag(config, "UseMatchplayHandicaps"), // Only matches read it.
        .NumOfResultsToSelect = OptionalInteger(config, "NumOfResultsToSelect"),
    };
}

// The hidden holes are written as 0 whatever the settings say. A caller who wants to hide holes
// must therefore take their scores out before the document is written, as ShowRoundResults does.
Document::Round ToRound(Json const& round)
{
    Json const& tees = Member(round, "DefaultTeeboxId");
    Json const& settings = Member(round, "GenericConfig");
    return {
        .Id = Integer(round, "Id"),
        .CourseId = Integer(round, "CourseId"),
        .DefaultTeeboxMen = Integer(tees, "Men"),
        .DefaultTeeboxWomen = Integer(tees, "Women"),
        .Primary = ToFormat(Member(round, "PrimaryConfig")),
        .Secondary = ToFormat(Member(round, "SecondaryConfig")),
        .HolesToPlay = Text(settings, "HolesToPlay"),
        .DefaultStartHole = int(Integer(settings, "DefaultStartHole")),
        .HideFinalHoles = 0, // The server has no secrets from itself.
    };
}

Document::Course ToCourse(Json const& round, JsonObject const& course)
{
    // The Id comes from the round and not from the course record, so that it equals the CourseId
    // that ToRound writes.
    Document::Course result{.Id = Integer(round, "CourseId"), .Holes = {}, .Teeboxes = {}};
    Json const& scorecard = Member(course, "Scorecard");
    for (Json const& hole : List(scorecard, "Holes")) {
        result.Holes.push_back({.Number = int(Integer(hole, "HoleNumber")),
            .Par = int(Integer(hole, "Par")),
            .StrokeIndexMen = int(Integer(hole, "HcpMen")),
            .StrokeIndexWomen = int(Integer(hole, "HcpWomen"))});
    }
    for (Json const& tee : List(scorecard, "Teeboxes")) {
        result.Teeboxes.push_back({.Id = Integer(tee, "Id"),
            .RatingMen = Real(tee, "RatingMen"),
            .RatingWomen = Real(tee, "RatingWomen"),
            .SlopeMen = int(Integer(tee, "SlopeMen")),
            .SlopeWomen = int(Integer(tee, "SlopeWomen"))});
    }
    return result;
}

std::vector<Document::Group> ToGroups(Game const& game, Json const& round)
{
    int64_t const roundId = Integer(round, "Id");
    bool const isOver = IsRoundCompleted(game, round);
    KnownGame const record(game.Record);
    auto const hasLeft = [&](auto const& place) { return record.FindPlayer(place.UserId()).HasLeft(); };
    std::vector<Document::Group> groups;
    for (Json const& group : List(game.Record, "Groups")) {
        if (Flag(group, "IsDeleted") || Integer(group, "RoundId") != roundId)
            continue;
        // One of three things ends a group: the round is over, the group is closed, or everybody
        // in it has left. The last also holds if Places() yields nobody, since all_of is true for
        // an empty range. The reference stays good only until the next emplace_back, so the
        // players are added within the same turn of the loop.
        auto& result = groups.emplace_back(Document::Group{.Id = Integer(group, "Id"),
            .RoundId = roundId,
            .StartHole = int(Integer(group, "StartHole")),
            .HasEnded = isOver || Text(group, "Status") == "closed"
                || std::ranges::all_of(GroupView<Json const>{{&group}}.Places(), hasLeft), // The others don't wait.
            .Players = {}});
        for (Json const& entry : List(group, "Players")) {
            if (!Flag(entry, "IsDeleted")) {
                result.Players.push_back({.Id = Integer(entry, "UserId"),
                    .Hcp = Real(entry, "Hcp"),
                    .TeeboxId = Integer(entry, "TeeboxId")});
            }
        }
    }
    return groups;
}

// The team on a player's place in this round goes before the team in the player's own entry. If
// the entry says team 7 by now but the place has TeamId 5, the player is listed under 5, so an
// earlier round keeps the teams it was played with.
std::vector<Document::Team> ToTeams(JsonObject const& game, int64_t roundId)
{
    // The pointers lead into the game's record, which must not change while the map is in use. If
    // a user has several such places in the round, the last one counts.
    std::map<int64_t, Json const*> formerTeams; // The places of those who have another team by now.
    for (Json const& group : List(game, "Groups")) {
        for (Json const& place : List(group, "Players")) {
            if (Integer(group, "RoundId") == roundId && !IsDeleted(group) && !IsDeleted(place)
                && Integer(place, "TeamId") != 0)
                formerTeams[Integer(place, "UserId")] = &place;
        }
    }
    // A multimap, because two members may have the same order. Both are kept then, in the sequence
    // of the game's player list.
    std::map<int64_t, std::multimap<int64_t, int64_t>> members; // By team and by order in it.
    for (Json const& player : List(game, "Players")) {
        if (IsDeleted(player))
            continue;
        int64_t const userId = Integer(player, "UserId");
        Json const& team = Member(player, "Team");
        if (auto const former = formerTeams.find(userId); former != formerTeams.end())
            members[Integer(*former->second, "TeamId")].emplace(Integer(*former->second, "TeamOrder"), userId);
        else
            members[Integer(team, "Id")].emplace(Integer(team, "Order"), userId);
    }
    std::vector<Document::Team> teams;
    for (Json const& team : List(game, "Teams")) {
        if (Flag(team, "IsDeleted"))
            continue;
        auto& result = teams.emplace_back(
            Document::Team{.Id = Integer(team, "Id"), .Status = Text(team, "Status"), .Players = {}, .Groups = {}});
        // A team without members gets an empty list. Members filed under an id that no remaining
        // team has are never read, and so drop out here.
        for (auto const& [order, userId] : members[result.Id])
            result.Players.push_back(userId);
    }
    return teams;
}

}

std::string WriteScoringDocument(Game const& game, Json const& round, JsonObject const& course, JsonArray const& scores)
{
    std::vector<Document::Player> players;
    for (Json const& player : List(game.Record, "Players")) {
        if (!Flag(player, "IsDeleted")) {
            players.push_back(
                {.Id = Integer(player, "UserId"), .Gender = Text(player, "Gender"), .Status = Text(player, "Status")});
        }
    }
    std::vector<Document::PlayedHole> playedHoles;
    for (Json const& score : scores) {
        // The -1 stands in for missing strokes and keeps such a score out. Zero strokes pass, as
        // they are a result too: a ball that was picked up.
        if (Integer(score, "RoundId") == Integer(round, "Id") && Integer(score, "Strokes", -1) >= 0) {
            playedHoles.push_back({.RoundId = Integer(score, "RoundId"),
                .PlayerId = Integer(score, "UserId"),
                .Number = int(Integer(score, "HoleNumber")),
                .Strokes = int(Integer(score, "Strokes")),
                .Rudev = Flag(score, "Rudev"),
                .Unplayed = !Text(score, "Unplayed").empty()});
        }
    }
    // A round counts by itself here, also in a tournament.
    return Document::WriteGame({.Id = game.Id, .SlopeRule = Text(game.Record, "SlopeRule"), .IsMultiround = false},
        {Document::WriteSection(std::vector{ToCourse(round, course)}),
            Document::WriteSection(std::vector{ToRound(round)}), Document::WriteSection(ToGroups(game, round)),
            Document::WriteSection(ToTeams(game.Record, Integer(round, "Id"))), Document::WriteSection(players),
            Document::WriteSection(playedHoles)});
}

}
