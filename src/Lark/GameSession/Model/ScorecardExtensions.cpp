#include "Lark/GameSession/Model/ScorecardExtensions.h"

#include <algorithm>
#include <span>

#include "Core/Text.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Operations/ScoreUtils.h"

namespace Lark::GameSession {

using namespace Game;

namespace LeaderboardWrapperExtensions {

namespace {

template<typename Item>
void AddOwnOrTeams(
    std::vector<Item>& picked, std::vector<Item> const& all, GameEvent const& game, int64_t roundId, int64_t userId)
{
    auto item = GetWithPlayerId(all, userId);
    if (auto const team = PlayedGroups::GetTeam(game, roundId, userId); !item && team)
        item = GetWithPlayerId(all, team->Id);
    if (item && std::ranges::count(picked, item) == 0)
        picked.push_back(item);
}

void Add(ScorecardsData& data, LeaderboardWrapper const& lb, GameEvent const& game, int64_t roundId, int64_t userId)
{
    AddOwnOrTeams(data.Matches, lb.MatchUps, game, roundId, userId);
    AddOwnOrTeams(data.Cards, lb.Players, game, roundId, userId);
}

}

ScorecardsData GetScorecards(LeaderboardWrapper const& lb, GameEvent const& game, int64_t roundId, int64_t userId)
{
    ScorecardsData data;
    Add(data, lb, game, roundId, userId);
    return data;
}

ScorecardsData GetScorecards(LeaderboardWrapper const& lb, GameEvent const& game, RoundGroup const& group)
{
    ScorecardsData data;
    for (auto const& player : group.Players)
        Add(data, lb, game, group.RoundId(), player.UserId);
    return data;
}

ScorecardPtr GetWithPlayerId(std::vector<ScorecardPtr> const& cards, int64_t playerId)
{
    auto const found = std::ranges::find(cards, playerId, &Scorecard::PlayerId);
    return found == cards.end() ? nullptr : *found;
}

MatchplayDataPtr GetWithPlayerId(std::vector<MatchplayDataPtr> const& cards, int64_t playerId)
{
    auto const found =
        std::ranges::find_if(cards, [playerId](auto const& match) { return match->HasPlayer(playerId); });
    return found == cards.end() ? nullptr : *found;
}

}

namespace ScorecardExtensions {

namespace {

using Holes = std::span<std::optional<ScorecardHole> const>;

constexpr char NoResult[] = "-";

Holes Out(Scorecard const& card) { return Holes(card.Holes).first(9); }

// The holes of a back-nine card come first.
Holes In(Scorecard const& card) { return Holes(card.Holes).subspan(card.HolesType == HolesType::Back9 ? 0 : 9); }

// Holes that a match has left unplayed add up to nothing, as if nobody had come to them.
bool HasScores(Holes holes)
{
    return std::ranges::any_of(holes, [](auto const& hole) { return hole && !Text::IsBlank(hole->Score); });
}

std::string Gross(Scorecard const& card, Holes holes, bool isValid, int score)
{
    if (!HasScores(holes))
        return " ";
    if (std::ranges::any_of(holes, [](auto const& hole) { return hole && hole->Score == NoResult; }))
        return NoResult;
    return ScoreUtils::GetScore(isValid, card.UsePoints, card.HasCombinedResults, score);
}

std::string Net(Scorecard const& card, Holes holes, bool isValid, int score)
{
    return HasScores(holes) ? ScoreUtils::GetNetScore(isValid, card.UsePoints, card.HasNetScores, score) : " ";
}

}

int TotalPar(Scorecard const& card)
{
    return (card.HolesType != HolesType::Back9 ? card.OutPar : 0)
        + (card.HolesType != HolesType::Front9 ? card.InPar : 0);
}

bool HasValidResult(Scorecard const& card) { return card.HasValidResultIn && card.HasValidResultOut; }

std::string OutScoreString(Scorecard const& card)
{
    return Gross(card, Out(card), card.HasValidResultOut, card.OutScore);
}

std::string InScoreString(Scorecard const& card) { return Gross(card, In(card), card.HasValidResultIn, card.InScore); }

std::string TotalScore(Scorecard const& card)
{
    return Gross(card, card.Holes, HasValidResult(card), card.OutScore + card.InScore);
}

std::string OutNetScoreString(Scorecard const& card)
{
    return Net(card, Out(card), card.HasValidResultOut, card.OutNetScore);
}

std::string InNetScoreString(Scorecard const& card)
{
    return Net(card, In(card), card.HasValidResultIn, card.InNetScore);
}

std::string TotalNetScore(Scorecard const& card)
{
    return Net(card, card.Holes, HasValidResult(card), card.OutNetScore + card.InNetScore);
}

std::string TotalScoreWithNet(Scorecard const& card) { return TotalScore(card) + "/" + TotalNetScore(card); }

std::optional<ScorecardHole> GetHole(Scorecard const& card, int holeNumber)
{
    int const first = card.HolesType == HolesType::Back9 ? 10 : 1;
    return holeNumber < first || holeNumber > 18 ? std::nullopt : card.Holes[size_t(holeNumber - first)];
}

}

}
