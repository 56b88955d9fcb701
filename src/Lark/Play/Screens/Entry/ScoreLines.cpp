#include "Lark/Play/Screens/Entry/ScoreLines.h"

#include <algorithm>
#include <set>

#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Operations/PlayerUtils.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Setup/Model/GameHelper.h"

namespace Lark::Play {

using namespace Game;
using GameLocalizationExtensions::GetLocalizedName;
namespace Formats = Game::GameFormatSettings;

namespace {

constexpr size_t LinesInMatch = 2;

ScoreLine PlayerLine(GameEvent const& game, EventRound const& round, PlayerRef const& entry, Team const* namedTeam)
{
    auto const player = game.GetPlayer(entry.UserId);
    auto const strokes = float(GameSession::PlayerExtensions::PlayingHcpPrimary(entry));
    auto const handicap = "HCP " + Handicaps::Handicap::PlayingHcpToString(strokes);
    return {.Id = entry.UserId,
        .Title = player ? player->FullName() : "",
        .Subtitle = namedTeam ? GetLocalizedName(namedTeam) + " | " + handicap : handicap,
        .Scores = game.GetHoleScoresByUserId(round.Id(), entry.UserId)};
}

ScoreLine TeamLine(GameEvent const& game, EventRound const& round, Team const& team)
{
    return {.Id = team.Id,
        .IsTeam = true,
        .Title = GetLocalizedName(&team),
        .Subtitle = Setup::GameHelper::BuildSubtitleForCombinedTeamGame(
            &game, round.Id(), &team, /*includeHandicap=*/true, /*isPrimary=*/true),
        .Scores = game.GetHoleScoresByUserId(round.Id(), team.Id)};
}

// In a team format the first of a team's lines shows its result.
ScoreBlock ArrangePlayers(GameEvent const& game, EventRound const& round, RoundGroup const& group)
{
    bool const namesTeams = Formats::IsTeamGame({round.PrimaryGame(), round.SecondaryGame()})
        || Formats::IsMatchPlayFormat({round.SecondaryGame()});
    ScoreBlock block;
    std::set<int64_t> shownTeams;
    for (auto const& entry : group.GetPlayersInOrder()) {
        auto const team = PlayedGroups::GetTeam(game, round.Id(), entry.UserId);
        if (!team || !entry.Status.empty())
            continue;
        auto& line = block.Lines.emplace_back(PlayerLine(game, round, entry, namesTeams ? team.get() : nullptr));
        if (!Formats::IsTeamGame({round.PrimaryGame()}))
            line.ResultId = entry.UserId;
        else if (shownTeams.insert(team->Id).second)
            line.ResultId = team->Id;
    }
    return block;
}

ScoreBlock ArrangeTeams(GameEvent const& game, EventRound const& round, std::vector<TeamPtr> const& teams)
{
    ScoreBlock block;
    for (auto const& team : teams) {
        if (PlayerUtils::IsEligibleForScoring(game, &round, team->Id))
            block.Lines.emplace_back(TeamLine(game, round, *team)).ResultId = team->Id;
    }
    return block;
}

// Colours the lines as the leaderboard does, and fills up the block with empty places.
void CompleteMatch(ScoreBlock& block, LeaderboardWrapperPtr const& leaderboard, bool isSecondSide)
{
    for (auto& line : block.Lines) {
        auto const id = block.SideId != 0 ? block.SideId : line.Id;
        if (!block.Match && leaderboard)
            block.Match = leaderboard->GetMatchUp(id);
        bool const isSecond = block.SideId != 0 ? isSecondSide : &line != &block.Lines.front();
        bool const isBlue = block.Match ? block.Match->RightPlayerId == id : isSecond;
        line.Side = isBlue ? MatchSide::Blue : MatchSide::Red;
    }
    block.Lines.resize(std::max(block.Lines.size(), LinesInMatch));
}

std::vector<ScoreBlock> ArrangeMatches(
    GameEvent const& game, EventRound const& round, RoundGroup const& group, std::vector<TeamPtr> const& teams)
{
    std::vector<ScoreBlock> blocks;
    if (Formats::IsCombinedTeamGame({round.PrimaryGame()})) {
        auto& block = blocks.emplace_back();
        for (auto const& team : teams)
            block.Lines.push_back(TeamLine(game, round, *team));
    } else {
        bool const namesTeams = Formats::IsCombinedTeamGame({round.SecondaryGame()});
        for (auto const& team : teams) {
            ScoreBlock block{.Header = GetLocalizedName(team.get())};
            if (round.PrimaryGame() != Game::GameFormat::MatchPlayIndividual)
                block.SideId = team->Id;
            for (auto const& entry : group.GetPlayersInOrder()) {
                if (PlayedGroups::GetTeam(game, round.Id(), entry.UserId) == team)
                    block.Lines.push_back(PlayerLine(game, round, entry, namesTeams ? team.get() : nullptr));
            }
            if (!block.Lines.empty())
                blocks.push_back(std::move(block));
        }
    }
    auto const leaderboard = GameEngineBridge::GetLeaderboard(/*primary=*/true);
    for (auto& block : blocks)
        CompleteMatch(block, leaderboard, /*isSecondSide=*/&block != &blocks.front());
    return blocks;
}

}

std::vector<ScoreBlock> ArrangeGroup(GameEvent const& game, EventRound const& round, RoundGroup const& group)
{
    auto const teams = game.GetTeamsByGroupId(group.Id());
    if (Formats::IsMatchPlayFormat({round.PrimaryGame()}))
        return ArrangeMatches(game, round, group, teams);
    if (Formats::IsCombinedTeamGame({round.PrimaryGame()}))
        return {ArrangeTeams(game, round, teams)};
    return {ArrangePlayers(game, round, group)};
}

}
