#include "Lark/Whole/GameRules.h"

#include <algorithm>

#include <fmt/format.h>

#include "Core/Json.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Game/Model/Operations/GameInvariants.h"

namespace Lark::Testing::GameRules {

using namespace Game;

namespace {

std::string NameOf(HoleScore const& score)
{
    return fmt::format("The score of {} on hole {} of round {}", score.UserId, score.HoleNumber, score.RoundId);
}

void FindTwins(Faults& faults, auto const& items, auto const& nameOf)
{
    std::set<std::string> names;
    for (auto const& item : items) {
        if (auto const name = nameOf(*item); !names.insert(name).second)
            faults.insert(name + " stands twice");
    }
}

// Whoever makes the groups smaller leaves the larger ones as they are. So only the format's own limit must hold.
int GetMostPlayersInGroup(EventRound const& round)
{
    EventRound largest;
    largest.PrimaryConfig = round.PrimaryConfig;
    largest.SecondaryConfig = round.SecondaryConfig;
    largest.SetGroupSize(GameFormatSettings::MAX_GROUP_SIZE);
    return largest.MaxPlayersInGroup();
}

void CheckGroup(Faults& faults, GameEvent const& game, RoundGroup const& group)
{
    auto const round = game.GetRoundById(group.RoundId());
    auto const size = std::ssize(group.GetPlayers());
    if (!round)
        faults.insert(fmt::format("Group {} has no round", group.Id()));
    else if (round->GetGameFormat(/*primary=*/true) && size > GetMostPlayersInGroup(*round))
        faults.insert(fmt::format("Group {} has {} players of {}", group.Id(), size, GetMostPlayersInGroup(*round)));
}

// A guest who is removed before the server knows them leaves no trace, except in their scores.
bool IsOrphan(GameEvent const& game, HoleScore const& score)
{
    return !game.HasPlayer(score.UserId) && !game.GetTeamById(score.UserId);
}

void CheckScore(Faults& faults, GameEvent const& game, HoleScore const& score)
{
    // Not only the course's holes: a change to a course of nine keeps the other scores, for a change back.
    constexpr int MostHoles = 18;
    if (!game.GetCourseByRoundId(score.RoundId))
        faults.insert(NameOf(score) + " has no round");
    else if ((score.HoleNumber < 1 || score.HoleNumber > MostHoles) && score.HoleNumber != HoleScore::MatchPlayEndHole)
        faults.insert(NameOf(score) + " has no hole");
    if (score.UserId == 0 || score.Strokes < -1)
        faults.insert(NameOf(score) + " is no score");
}

}

Faults FindFaults(GameEvent const& game)
{
    auto faults = GameInvariants::FindFaults(game);
    FindTwins(faults, game.Players.WithRemoved(),
        [](Player const& player) { return fmt::format("Player {}", player.UserId); });
    FindTwins(
        faults, game.Rounds.WithRemoved(), [](EventRound const& round) { return fmt::format("Round {}", round.Id()); });
    FindTwins(
        faults, game.Groups.WithRemoved(), [](RoundGroup const& group) { return fmt::format("Group {}", group.Id()); });
    FindTwins(faults, game.Teams.WithRemoved(), [](Team const& team) { return fmt::format("Team {}", team.Id); });
    FindTwins(faults, game.PlayedHoles, NameOf);
    for (auto const& round : game.Rounds) {
        if (round->CourseId() != 0 && !game.GetCourseById(round->CourseId()))
            faults.insert(fmt::format("Round {} has no course", round->Id()));
    }
    for (auto const& group : game.GetGroups())
        CheckGroup(faults, game, *group);
    for (auto const& score : game.PlayedHoles)
        CheckScore(faults, game, *score);
    return faults;
}

std::set<std::string> Describe(GameEvent const& game)
{
    std::set<std::string> lines;
    auto const add = [&](char const* kind, int64_t id, auto const& record) {
        lines.insert(fmt::format("{} {}: {}", kind, id, Json::Write(record)));
    };
    lines.insert(fmt::format("game {}, by {}, {}", game.Name(), game.CreatorId, game.IsCompleted ? "over" : "open"));
    for (auto const& round : game.Rounds)
        add("round", round->Id(), *round);
    for (auto const& player : game.Players) {
        Player shown = *player;
        shown.SetStatsCollectionFlags(false, false, false, false); // Only players see them.
        add("player", player->UserId, shown);
    }
    for (auto const& team : game.Teams)
        add("team", team->Id, *team);
    for (auto const& group : game.Groups) {
        lines.insert(fmt::format("group {} of {}: {} {} from {}", group->Id(), group->RoundId(), group->Name(),
            group->Status, group->StartHole()));
        for (auto const& player : group->Players)
            add("place in group", group->Id(), player);
    }
    for (auto const& score : game.PlayedHoles)
        add("score", score->HoleNumber, static_cast<HoleFigures const&>(*score));
    for (auto const& result : game.ContestResults) {
        if (!result.IsDeleted)
            add("contest", result.HoleNumber, result);
    }
    return lines;
}

Faults FindScoresMissingIn(GameEvent const& other, GameEvent const& game)
{
    Faults faults;
    for (auto const& score : game.PlayedHoles) {
        auto const isSame = [&](HoleScorePtr const& candidate) { return candidate->HasSameValues(*score); };
        if (score->IsPlayed() && !score->IsDirty && !IsOrphan(game, *score)
            && std::ranges::none_of(other.PlayedHoles, isSame))
            faults.insert(fmt::format("{} ({} strokes) is missing", NameOf(*score), score->Strokes));
    }
    return faults;
}

}
