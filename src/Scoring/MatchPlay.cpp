/*
 * Pairs off the sides of a contest, gives them their strokes and settles their matches hole by
 * hole. GiveMatchStrokes and PlayMatches both build the pairings afresh; the sides point at the
 * balls in the contest's results, so those lists must be filled before and must not be resized
 * meanwhile. PlayMatches ranks the balls first, then lets a MatchScorer walk through the holes of
 * each pairing and appends the finished match to the results.
 */
#include "Scoring/MatchPlay.h"

#include <algorithm>
#include <climits>
#include <utility>

#include "Scoring/Balls.h"

namespace Lark::Scoring {

namespace {

// One side of a match: a player, two partners with a ball each, or a team with one.
struct Side {
    int Id = 0;
    int TeeboxId = 0;
    bool IsAwarded = false;
    bool IsOut = false;
    // Not owned. It may not be empty, because the scorer takes the start hole from the first ball
    // of the left side.
    std::vector<Ball*> Balls;
};

using Pairing = std::array<Side, 2>;

Side GetSide(Contest& contest, Player const& player)
{
    // The index comes from the address, so `player` must be the element of Round.Players itself
    // and not a copy; PlayerBalls runs parallel to that list.
    Ball& ball = contest.Results.PlayerBalls[size_t(&player - contest.Round.Players.data())];
    return {player.Id, player.TeeboxId, player.Scores.IsAwardedMatch, !player.Status.empty(), {&ball}};
}

Side GetSide(Contest& contest, Team const& team)
{
    // The first player's tee stands for the whole team, so a team needs at least one player.
    int const teeboxId = contest.Round.Players[size_t(team.Players.front())].TeeboxId;
    Side side{team.Id, teeboxId, team.Scores.IsAwardedMatch, !team.Status.empty(), {}};
    if (contest.Rules.Team != OneBall::No) {
        side.Balls.push_back(&contest.Results.TeamBalls[size_t(&team - contest.Round.Teams.data())]);
    } else {
        for (int const player : team.Players)
            side.Balls.push_back(&contest.Results.PlayerBalls[size_t(player)]);
    }
    return side;
}

// In singles a team is a match of its two players. In the other formats the teams of a group meet.
std::vector<Pairing> GetPairings(Contest& contest)
{
    Game const& game = contest.Round;
    std::vector<Pairing> pairings;
    if (contest.Rules.Id == SinglesFormat) {
        for (Team const& team : game.Teams) {
            // Neighbours meet: four players make two matches, and of three the last is left
            // without one.
            for (size_t i = 0; i + 1 < team.Players.size(); i += 2) {
                pairings.push_back({GetSide(contest, game.Players[size_t(team.Players[i])]),
                    GetSide(contest, game.Players[size_t(team.Players[i + 1])])});
            }
        }
        return pairings;
    }
    for (Group const& group : game.Groups) {
        for (size_t i = 0; i + 1 < group.Teams.size(); i += 2) {
            pairings.push_back({GetSide(contest, game.Teams[size_t(group.Teams[i])]),
                GetSide(contest, game.Teams[size_t(group.Teams[i + 1])])});
        }
    }
    return pairings;
}

// Keeps references to the holes and the sides, which must outlive it, and moves the match out at
// the end, so Play is good for one call.
class MatchScorer {
public:
    MatchScorer(RoundHoles const& holes, Pairing const& sides)
        : _holes(holes), _sides(sides), _startHole(sides[0].Balls.front()->StartHole)
    {
    }

    Match Play()
    {
        _match.Sides = {_sides[0].Id, _sides[1].Id};
        _match.TeeboxId = _sides[0].TeeboxId;
        _match.Score = "AS";
        for (int played = 0; played < _holes.Count; ++played)
            PlayHole(played);
        // A lead after the last hole would have ended the match in PlayHole, so here it is level.
        // If a hole was skipped as unfinished, the count falls short and the match stays open.
        if (!_match.IsEnded && _match.HolesPlayed == _holes.Count)
            _match.IsEnded = true; // Halved.
        AwardByHand();
        return std::move(_match);
    }

private:
    void PlayHole(int played)
    {
        int const i = _holes.InPlayingOrder(_startHole, played);
        MatchHole& hole = _match.Holes[size_t(i)];
        std::array<HoleResult const*, 2> best;
        for (size_t side = 0; side < 2; ++side) {
            best[side] = GetBest(_sides[side], i);
            hole.Scores[side] = best[side] ? best[side]->Score : IsAnyPlayed(_sides[side], i) ? NoResult : NoScore;
        }
        // Set before the early return, so that a hole that does not count still shows who led up
        // to then.
        hole.Leader = _match.Leader;
        if (_match.IsEnded || !IsFinished(_sides[0], i) || !IsFinished(_sides[1], i))
            return; // Played for pleasure, or still being played.

        // A side without a score loses the hole to one that has one, unless both have agreed to leave it.
        bool const isShared = HasLeft(_sides[0], i) || HasLeft(_sides[1], i);
        // INT_MAX stands for no result and loses to any real one; when both sides have it, the
        // hole is tied.
        int const left = best[0] && !isShared ? best[0]->Result : INT_MAX;
        int const right = best[1] && !isShared ? best[1]->Result : INT_MAX;
        hole.WonBy = left < right ? Winner::Left : right < left ? Winner::Right : Winner::Tied;
        _lead += (left < right) - (right < left);
        ++_match.HolesPlayed;
        hole.Leader = _match.Leader = _lead > 0 ? Winner::Left : _lead < 0 ? Winner::Right : Winner::Tied;

        hole.Lead = _lead;
        int const lead = std::abs(_lead);
        // Counts holes not yet settled, wherever they lie in the round, so one that was skipped is
        // still to play for.
        int const holesLeft = _holes.Count - _match.HolesPlayed;
        // Three up with two left ends it as "3&2"; two up with two left goes on as "2 up". On the
        // last hole a lead of one is enough, and the score stays "1 up".
        _match.IsEnded = lead > holesLeft;
        hole.Standing = lead == 0             ? "AS"
            : _match.IsEnded && holesLeft > 0 ? std::to_string(lead) + "&" + std::to_string(holesLeft)
                                              : std::to_string(lead) + " up";
        _match.Score = hole.Standing;
    }

    // Of equal results the card shows the one with fewer strokes.
    static HoleResult const* GetBest(Side const& side, int hole)
    {
        auto const isBetter = [](HoleResult const& one, HoleResult const& other) {
            return std::pair(one.Result, one.Score) < std::pair(other.Result, other.Score);
        };
        HoleResult const* best = nullptr;
        for (Ball const* ball : side.Balls) {
            HoleResult const& result = ball->Holes[size_t(hole)];
            // On a full tie the earlier ball stays. Null comes back if no ball of the side
            // counted.
            if (result.State == HoleState::Counted && (!best || isBetter(result, *best)))
                best = &result;
        }
        return best;
    }

    static bool IsAnyPlayed(Side const& side, int hole)
    {
        return std::ranges::any_of(
            side.Balls, [hole](Ball const* ball) { return ball->Scores->Strokes[size_t(hole)] != NotPlayed; });
    }

    // Without a score of any partner.
    static bool HasLeft(Side const& side, int hole)
    {
        // PlayHole asks this after IsFinished, so something has been entered by then, and what
        // makes a hole left is the Unplayed bit on all that was entered.
        return std::ranges::none_of(side.Balls, [hole](Ball const* ball) {
            return ball->Scores->Strokes[size_t(hole)] != NotPlayed && !(ball->Scores->Unplayed >> hole & 1);
        });
    }

    // A hole counts when everybody is in.
    static bool IsFinished(Side const& side, int hole)
    {
        auto const isAwaited = [hole](Ball const* ball) { return ball->IsAwaited(hole); };
        return IsAnyPlayed(side, hole) && std::ranges::none_of(side.Balls, isAwaited);
    }

    // The players may name a winner: of extra holes after a halved match, or when one side concedes. Whoever leaves the
    // event concedes too.
    void AwardByHand()
    {
        // A match won on the holes stands, whatever was entered by hand.
        if (_match.IsEnded && _match.Leader != Winner::Tied)
            return;
        // An award also decides a match that was halved, but leaving the event matters just while
        // the match is open. If both sides or neither qualify, nothing changes.
        bool const isLeft = _sides[0].IsAwarded || (_sides[1].IsOut && !_match.IsEnded);
        bool const isRight = _sides[1].IsAwarded || (_sides[0].IsOut && !_match.IsEnded);
        if (isLeft == isRight)
            return;
        _match.Leader = isLeft ? Winner::Left : Winner::Right;
        // Has to read IsEnded before the next line sets it: a halved match becomes "1 up", an open
        // one "conc.".
        _match.Score = _match.IsEnded ? "1 up" : "conc.";
        _match.IsEnded = true;
    }

    RoundHoles const& _holes;
    Pairing const& _sides;
    int _startHole;
    int _lead = 0; // Holes by which the left side is up.
    Match _match;
};

}

void GiveMatchStrokes(Contest& contest)
{
    for (Pairing const& sides : GetPairings(contest)) {
        int lowest = INT_MAX;
        for (Side const& side : sides) {
            for (Ball const* ball : side.Balls)
                lowest = std::min(lowest, ball->PlayingHandicap);
        }
        // The lowest ball of the match plays from zero and the others get the difference: 4, 10,
        // 12 and 18 receive 0, 6, 8 and 14. With a plus handicap of -2, a 5 receives 7.
        for (Side const& side : sides) {
            for (Ball* ball : side.Balls)
                GiveStrokes(contest, *ball, ball->PlayingHandicap - lowest);
        }
    }
}

void PlayMatches(Contest& contest)
{
    RankBalls(contest);
    for (Pairing const& sides : GetPairings(contest))
        contest.Results.Matches.push_back(MatchScorer(contest.Round.Holes, sides).Play());
}

}
