#include "Backend/Games/Standings.h"

#include <algorithm>
#include <map>
#include <sstream>

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <pugixml.hpp>

#include "Backend/Courses/Courses.h"
#include "Scoring/Formats.h"
#include "Scoring/GameReader.h"

// The engine's C functions keep one game for the whole process, and tests run the server and a client in one. So this
// file uses the classes behind them.
namespace Lark::Backend {

namespace {

using Node = pugi::xml_node;

// Copies members of the record to attributes. Missing ones become 0.
Node AddElement(Node parent, char const* name, Json const& record,
    std::initializer_list<std::pair<char const*, char const*>> attributes)
{
    Node node = parent.append_child(name);
    for (auto const& [attribute, member] : attributes) {
        Json const& value = Member(record, member);
        pugi::xml_attribute target = node.append_attribute(attribute);
        if (value.is_string())
            target = value.get_string().c_str();
        else if (value.is_double())
            target = value.get_double();
        else
            target = static_cast<long long>(ToInteger(value, 0));
    }
    return node;
}

void AddStatus(Node node, Json const& record) { node.append_attribute("status") = Text(record, "Status").c_str(); }

void AddParameter(Node list, char const* name, auto const& value)
{
    Node parameter = list.append_child("param");
    parameter.append_attribute("name") = name;
    parameter.text() = fmt::to_string(value).c_str();
}

void AddFormat(Node round, char const* name, Json const& config)
{
    Node const list = AddElement(round, name, config, {{"id", "Id"}}).append_child("roundParams");
    bool const useHandicaps = Flag(config, "UseHandicaps");
    AddParameter(list, "HCP", useHandicaps ? 2 : 1);
    AddParameter(list, "SLOPEHCP", useHandicaps && Flag(config, "UsePlayingHandicaps") ? 2 : 1);
    AddParameter(list, "HCP_PERCENTAGE", useHandicaps ? Integer(config, "HandicapPercentage") : 0);
    if (std::string const rule = Text(config, "TieBreakRule"); !rule.empty())
        AddParameter(list, "TIEBREAK", rule == "countback" ? 2 : rule == "playingHandicap" ? 3 : 1);
    AddParameter(list, "use_lowest_slope", int(Flag(config, "UseLowestSlope")));
    AddParameter(list, "rudevLivesFor9", Integer(config, "RudevLivesFor9"));
    AddParameter(list, "rudevLivesFor18", Integer(config, "RudevLivesFor18"));
    AddParameter(list, "SKINS-2", Flag(config, "SkinsUseCarryOver") ? 1 : 2);
    std::string const table = Text(config, "StablefordType");
    AddParameter(list, "STABLEFORDTYPE",
        table == "modified"         ? 1
            : table == "modified_2" ? 3
            : table == "modified_3" ? 4
                                    : 2);
    AddParameter(list, "MATCHPLAY_HANDICAPS_INDIVIDUAL", int(Flag(config, "UseMatchplayHandicaps")));
    AddParameter(list, "NUMTOSELECT", Integer(config, "NumOfResultsToSelect"));
    if (Flag(config, "UseCustomHcpPercentages")) {
        std::vector<int64_t> percentages;
        for (Json const& percentage : List(config, "CustomHcpPercentages"))
            percentages.push_back(ToInteger(percentage, 0));
        AddParameter(list, "use_custom_hcp_percentages", 1);
        AddParameter(list, "custom_hcp_percentages", fmt::format("{}", fmt::join(percentages, ",")));
    }
}

void AddRound(Node root, Json const& round, JsonObject const& course)
{
    Node node = AddElement(root.append_child("rounds"), "round", round, {{"id", "Id"}, {"courseId", "CourseId"}});
    AddElement(node, "defaultTeeBoxes", Member(round, "DefaultTeeboxId"), {{"men", "Men"}, {"women", "Women"}});
    AddFormat(node, "roundPrimary", Member(round, "PrimaryConfig"));
    AddFormat(node, "roundSecondary", Member(round, "SecondaryConfig"));
    Json const& settings = Member(round, "GenericConfig");
    Node const list = node.append_child("roundGeneric").append_child("roundParams");
    std::string const holesToPlay = Text(settings, "HolesToPlay");
    AddParameter(list, "HOLES", holesToPlay == "f9" ? 1 : holesToPlay == "b9" ? 3 : 2);
    AddParameter(list, "start_hole", std::max<int64_t>(Integer(settings, "DefaultStartHole"), 1));

    Node courseNode = AddElement(root.append_child("courses"), "course", round, {{"id", "CourseId"}});
    Json const& scorecard = Member(course, "Scorecard");
    Node const holes = courseNode.append_child("courseHoles");
    for (Json const& hole : List(scorecard, "Holes"))
        AddElement(holes, "hole", hole,
            {{"par", "Par"}, {"simen", "HcpMen"}, {"siwomen", "HcpWomen"}, {"number", "HoleNumber"}});
    Node const tees = courseNode.append_child("teeBoxes");
    for (Json const& tee : List(scorecard, "Teeboxes"))
        AddElement(tees, "teebox", tee,
            {{"crm", "RatingMen"}, {"crw", "RatingWomen"}, {"slopem", "SlopeMen"}, {"slopew", "SlopeWomen"},
                {"id", "Id"}});
}

void AddPlayers(Node root, JsonObject const& game, bool isRoundOver)
{
    Node const groups = root.append_child("groups");
    for (Json const& group : List(game, "Groups")) {
        if (Flag(group, "IsDeleted"))
            continue;
        Node node =
            AddElement(groups, "group", group, {{"id", "Id"}, {"roundId", "RoundId"}, {"startTee", "StartHole"}});
        node.append_attribute("status") = isRoundOver ? "closed" : Text(group, "Status").c_str();
        for (Json const& entry : List(group, "Players")) {
            if (!Flag(entry, "IsDeleted"))
                AddElement(node, "player", entry, {{"hcp", "Hcp"}, {"teebox", "TeeboxId"}, {"id", "UserId"}});
        }
    }

    Node const players = root.append_child("players");
    std::map<int64_t, std::multimap<int64_t, Json const*>> members; // By team and by order in it.
    for (Json const& player : List(game, "Players")) {
        if (Flag(player, "IsDeleted"))
            continue;
        AddStatus(AddElement(players, "player", player, {{"gender", "Gender"}, {"id", "UserId"}}), player);
        Json const& team = Member(player, "Team");
        members[Integer(team, "Id")].emplace(Integer(team, "Order"), &player);
    }

    Node const teams = root.append_child("teams");
    for (Json const& team : List(game, "Teams")) {
        if (Flag(team, "IsDeleted"))
            continue;
        Node const node = AddElement(teams, "team", team, {{"id", "Id"}});
        AddStatus(node, team);
        for (auto const& [order, player] : members[Integer(team, "Id")])
            AddElement(node, "player", *player, {{"id", "UserId"}});
    }
}

std::string WriteDocument(Game const& game, Json const& round, JsonObject const& course, JsonArray const& scores)
{
    pugi::xml_document document;
    Node root = document.append_child("game");
    root.append_attribute("slopehcp") = Text(game.Record, "SlopeRule").c_str();
    root.append_attribute("id") = static_cast<long long>(game.Id);
    AddRound(root, round, course);
    AddPlayers(root, game.Record, IsRoundCompleted(game, round));
    Node const holes = root.append_child("playedHoles");
    for (Json const& score : scores) {
        if (Integer(score, "RoundId") != Integer(round, "Id") || Integer(score, "Strokes", -1) < 0)
            continue;
        Node node = AddElement(holes, "playedHole", score,
            {{"strokes", "Strokes"}, {"round", "RoundId"}, {"number", "HoleNumber"}, {"player", "UserId"}});
        if (Flag(score, "Rudev"))
            node.append_attribute("rudev") = "true";
    }
    std::ostringstream text;
    document.save(text, "", pugi::format_raw);
    return text.str();
}

std::vector<int64_t> UsersOf(Scoring::Game const& game, int id)
{
    int const team = game.TeamIds.Find(id);
    if (team < 0)
        return {id};
    std::vector<int64_t> userIds;
    for (int const player : game.Teams[size_t(team)].Players)
        userIds.push_back(game.Players[size_t(player)].Id);
    return userIds;
}

// Of "3." and "t3.". Any other position is that of somebody without a result.
int ToPlace(std::string position)
{
    std::erase_if(position, [](char letter) { return letter == 't' || letter == '.'; });
    return int(ToNumber(position).value_or(0));
}

Standing ToStanding(Scoring::Game const& game, Scoring::BoardKind kind, Scoring::Card const& card)
{
    Standing standing{.Id = card.Id, .UserIds = UsersOf(game, card.Id)};
    if (!card.IsStarted)
        return standing;
    standing.HolesPlayed = card.HolesPlayed;
    standing.IsFinished = card.HolesPlayed == game.Holes.Count;
    standing.Place = ToPlace(card.Position);
    standing.Score = kind.IsSkins ? std::to_string(card.SkinsWon)
        : !card.IsValid           ? "-"
        : kind.IsCombined         ? ToParText(card.Result)
                                  : std::to_string(card.Total);
    if (card.IsValid && card.Status->empty())
        standing.ToPar = card.Result;
    return standing;
}

std::vector<Standing> ScoreFormat(Scoring::Game const& game, size_t slot)
{
    Scoring::Board const board = Scoring::ScoreRound(game, slot);
    std::vector<Standing> standings;
    for (Scoring::Match const& match : board.Matches) {
        bool const isStarted = match.HolesPlayed > 0 || match.IsEnded;
        for (size_t const side : {0, 1}) {
            bool const isBehind = match.Leader == (side == 0 ? Scoring::Winner::Right : Scoring::Winner::Left);
            standings.push_back({.Id = match.Sides[side],
                .UserIds = UsersOf(game, match.Sides[side]),
                .HolesPlayed = match.HolesPlayed,
                .Place = !isStarted ? 0
                    : isBehind      ? 2
                                    : 1,
                .Score = isStarted ? match.Score : "",
                .OpponentId = match.Sides[1 - side],
                .IsFinished = match.IsEnded});
        }
    }
    if (board.Matches.empty()) {
        for (Scoring::Card const& card : board.Cards)
            standings.push_back(ToStanding(game, board.Kind, card));
    }
    return standings;
}

}

Standings ScoreRound(Game const& game, Json const& round, JsonObject const& course, JsonArray const& scores)
{
    std::string error;
    auto const read = Scoring::GameReader().Read(
        WriteDocument(game, round, course, scores).c_str(), int(Integer(round, "Id")), /*activeGroupId=*/0, error);
    return read ? Standings{ScoreFormat(*read, 0), ScoreFormat(*read, 1)} : Standings();
}

Standings ScoreRound(Database& database, Game const& game, Json const& round)
{
    return ScoreRound(game, round, ReadCourseOfRound(database, round), ReadResults(database, game.Id, "PlayedHoles"));
}

Standing const* FindStanding(std::vector<Standing> const& standings, int64_t userId)
{
    auto const found = std::ranges::find_if(standings, [&](Standing const& standing) {
        return standing.Id == userId || std::ranges::count(standing.UserIds, userId) > 0;
    });
    return found == standings.end() ? nullptr : &*found;
}

JsonArray ShowRoundResults(Database& database, Game const& game)
{
    JsonArray const scores = ReadResults(database, game.Id, "PlayedHoles");
    JsonArray results;
    for (Json const& round : List(game.Record, "Rounds")) {
        if (Flag(round, "IsDeleted"))
            continue;
        JsonObject const course = ReadCourseOfRound(database, round);
        Standings const standings = ScoreRound(game, round, course, scores);
        struct Sum {
            int Holes = 0, Strokes = 0, Par = 0;
            bool HasPickedUp = false;
        };
        std::map<int64_t, Sum> sums; // Of every ball, and of teams that are ranked without having one.
        for (Json const& score : scores) {
            int const strokes = int(Integer(score, "Strokes", -1));
            int const par = ParOf(course, int(Integer(score, "HoleNumber")));
            if (Integer(score, "RoundId") != Integer(round, "Id") || strokes < 0 || par == 0)
                continue;
            Sum& sum = sums[Integer(score, "UserId")];
            sum = {sum.Holes + 1, sum.Strokes + strokes, sum.Par + par, sum.HasPickedUp || strokes == 0};
        }
        for (auto const* format : {&standings.Primary, &standings.Side}) {
            for (Standing const& standing : *format) {
                if (standing.HolesPlayed > 0)
                    sums.try_emplace(standing.Id, Sum{.Holes = standing.HolesPlayed});
            }
        }

        for (auto const& [id, sum] : sums) {
            JsonObject result{{"PlayerId", id}, {"RoundId", Member(round, "Id")}, {"HolesPlayed", sum.Holes},
                {"Strokes", sum.Strokes}, {"ToPar", sum.HasPickedUp ? "-" : ToParText(sum.Strokes - sum.Par)}};
            auto const addFormat = [&](std::string const& name, Standing const* standing) {
                for (char const* member : {"Result", "Total"})
                    result[name + member] = standing ? standing->Score : "";
                result[name + "ToPar"] = !standing ? "" : standing->ToPar ? ToParText(*standing->ToPar) : "-";
            };
            addFormat("Primary", FindStanding(standings.Primary, id));
            addFormat("Secondary", FindStanding(standings.Side, id));
            results.push_back(std::move(result));
        }
    }
    return results;
}

}
