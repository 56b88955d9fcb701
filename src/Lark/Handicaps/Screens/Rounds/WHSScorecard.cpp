/*
 * Turns a federation round into a game card in one pass over its holes. The holes present decide
 * the card's type, the type decides which hole takes the first slot, and each accepted hole goes
 * both into its slot and into the sums of its nine.
 */
#include "Lark/Handicaps/Screens/Rounds/WHSScorecard.h"

#include <algorithm>

#include "Core/Format.h"
#include "Core/Log.h"
#include "Lark/Game/Model/HolesType.h"
#include "Lark/Game/Model/Operations/ScoreUtils.h"

namespace Lark::Handicaps {

namespace {

// Holes 1 and 10 alone decide: without a 10 it is the front nine, even for an empty list, and with
// a 10 but no 1 the back nine.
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
        // A hole with zero strokes counts as not played, though its par and points are still
        // added.
        PlayedHoles += hole.Strokes > 0;
        Strokes += hole.Strokes;
        Par += hole.Par;
        Points += hole.Points;
    }
    bool IsComplete() const { return PlayedHoles == 9; }
};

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
        // On a back nine card this also drops holes 1 to 9, whose index would fall below zero.
        if (hole.HoleNumber < firstHole || hole.HoleNumber > 18) {
            Log::Error(Format::Text("The card of round {0} has no place for hole {1}", round.Id, hole.HoleNumber));
            continue;
        }
        // Slots count from the first hole: on a back nine card hole 12 goes to slot 12 - 10 = 2,
        // on a full one to slot 11.
        card.Holes[std::size_t(hole.HoleNumber - firstHole)] = Game::ScorecardHole{.Handicap = hole.Hcp,
            .Par = hole.Par,
            .Score = Game::ScoreUtils::ToScoreString(hole.Strokes),
            .NetScore = std::to_string(hole.Points)};
        (hole.HoleNumber < 10 ? out : in).Add(hole);
    }
    card.HasValidResultOut = out.IsComplete();
    card.OutScore = out.Strokes;
    // A nine with 8 played holes keeps its strokes and points but gets a par of 0.
    card.OutPar = out.IsComplete() ? out.Par : 0;
    card.OutNetScore = out.Points;
    card.HasValidResultIn = in.IsComplete();
    card.InScore = in.Strokes;
    card.InPar = in.IsComplete() ? in.Par : 0;
    card.InNetScore = in.Points;
    return card;
}

}
