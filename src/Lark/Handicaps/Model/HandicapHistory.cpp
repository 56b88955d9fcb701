#include "Lark/Handicaps/Model/HandicapHistory.h"

#include <algorithm>
#include <cmath>
#include <vector>
#include <ranges>

#include "Core/Format.h"
#include "Core/Log.h"
#include "Lark/Game/Model/HolesType.h"
#include "Lark/Game/Model/Operations/ScoreUtils.h"

namespace Lark::Handicaps {

namespace HandicapHistory {

namespace {

auto RangeOf(Rounds rounds)
{
    return std::ranges::minmax(
        rounds | std::views::transform([](WHSRound const& round) { return Shown(round.HCPNew); }));
}

// Indexes have one decimal, so a span that is whole but for a float's error stays whole.
float WholeSpan(float lowest, float highest) { return std::ceil(std::round((highest - lowest) * 10) / 10); }

Game::HolesType GetHolesType(std::vector<WHSHoleScore> const& holes)
{
    auto const has = [&](int number) { return std::ranges::count(holes, number, &WHSHoleScore::HoleNumber) > 0; };
    if (!has(10))
        return Game::HolesType::Front9;
    return has(1) ? Game::HolesType::Full18 : Game::HolesType::Back9;
}

struct Nine {
    int PlayedHoles = 0;
    int Strokes = 0;
    int Par = 0;
    int Points = 0;

    void Add(WHSHoleScore const& hole)
    {
        PlayedHoles += hole.Strokes > 0;
        Strokes += hole.Strokes;
        Par += hole.Par;
        Points += hole.Points;
    }
    bool IsComplete() const { return PlayedHoles == 9; }
};

}

ChartScale PageScale(Rounds rounds)
{
    auto const [lowest, highest] = RangeOf(rounds);
    auto const span = WholeSpan(lowest, highest);
    return {.Origin = std::nearbyint(lowest - 2), .Size = span + 3, .Step = std::max(1, int(std::nearbyint(span / 5)))};
}

ChartScale WidgetScale(Rounds rounds)
{
    auto const [lowest, highest] = RangeOf(rounds.first(std::min<std::size_t>(rounds.size(), 7)));
    auto const size = WholeSpan(lowest, highest) + 2;
    return {.Origin = std::nearbyint(lowest - 1), .Size = size, .Step = int(std::ceil(size / 4))};
}

std::optional<float> ChangeInLastYear(Rounds rounds, DateTime now)
{
    for (auto const& round : rounds | std::views::reverse) {
        if (round.TeeTime.Time >= now.AddMonths(-12))
            return Shown(rounds.front().HCPNew) - Shown(round.HCPNew);
    }
    return std::nullopt;
}

int CountPlayedToHandicap(Rounds rounds)
{
    return int(std::ranges::count_if(
        rounds, [](WHSRound const& round) { return Shown(round.ScoreDifferential) <= Shown(round.HCPOld); }));
}

int CountInYear(Rounds rounds, int year)
{
    return int(std::ranges::count(rounds, year, [](WHSRound const& round) { return round.TeeTime.Time.Year(); }));
}

std::string SeasonStart(Rounds rounds, int year)
{
    auto const yearOf = [](WHSRound const& round) { return round.TeeTime.Time.Year(); };
    if (auto const last = std::ranges::find(rounds, year - 1, yearOf); last != rounds.end() && last->HCPNew)
        return last->HandicapAfterRoundFormatted();
    auto const first = std::ranges::find(rounds.rbegin(), rounds.rend(), year, yearOf);
    if (first == rounds.rend())
        return "-";
    if (first->HCPOld)
        return first->HandicapBeforeRoundFormatted();
    return first->HCPNew ? first->HandicapAfterRoundFormatted() : "-";
}

Game::Scorecard ToScorecard(WHSRound const& round, int64_t userId, bool usePoints)
{
    Game::Scorecard card;
    card.PlayerId = userId;
    card.UsePoints = card.HasNetScores = usePoints;
    card.HolesType = GetHolesType(round.HoleScores);

    int const firstHole = card.HolesType == Game::HolesType::Back9 ? 10 : 1;
    Nine out, in;
    for (auto const& hole : round.HoleScores) {
        if (hole.HoleNumber < firstHole || hole.HoleNumber > 18) {
            Log::Error(Format::Text("The card of round {0} has no place for hole {1}", round.Id, hole.HoleNumber));
            continue;
        }
        card.Holes[std::size_t(hole.HoleNumber - firstHole)] = Game::ScorecardHole{.Handicap = hole.Hcp,
            .Par = hole.Par,
            .Score = Game::ScoreUtils::ToScoreString(hole.Strokes),
            .NetScore = std::to_string(hole.Points)};
        (hole.HoleNumber < 10 ? out : in).Add(hole);
    }
    card.HasValidResultOut = out.IsComplete();
    card.OutScore = out.Strokes;
    card.OutPar = out.IsComplete() ? out.Par : 0;
    card.OutNetScore = out.Points;
    card.HasValidResultIn = in.IsComplete();
    card.InScore = in.Strokes;
    card.InPar = in.IsComplete() ? in.Par : 0;
    card.InNetScore = in.Points;
    return card;
}

int SumOfStrokes(WHSRound const& round)
{
    int sum = 0;
    for (auto const& hole : round.HoleScores)
        sum += hole.Strokes;
    return sum;
}

}

}
