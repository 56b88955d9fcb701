#include "Scoring/Absence.h"

#include <algorithm>
#include <bit>

namespace Lark::Scoring {

namespace {

// One line of the card that a group keeps.
struct Line {
    ScoreLine* Scores;
    uint32_t Played = 0; // A bit for each hole.
    int Reached = 0;     // The place of the last one in the group's order, counted from 1.
};

void AddHoles(Game const& game, int startHole, ScoreLine const& scores, Line& line)
{
    for (int i = 0; i < game.Holes.Count; ++i) {
        int const hole = game.Holes.InPlayingOrder(startHole, i);
        if (scores.Strokes[size_t(hole)] == NotPlayed && !(scores.Hidden >> hole & 1))
            continue;
        line.Played |= 1u << hole;
        line.Reached = std::max(line.Reached, i + 1);
    }
}

std::vector<Line> GetPlayers(Game& game, Group const& group)
{
    std::vector<Line> lines;
    for (int const i : group.Players) {
        ScoreLine& scores = game.Players[size_t(i)].Scores;
        AddHoles(game, group.StartHole, scores, lines.emplace_back(&scores));
    }
    return lines;
}

// A team has played a hole when its ball has, or one of its players.
std::vector<Line> GetTeams(Game& game, Group const& group)
{
    std::vector<Line> lines;
    for (int const i : group.Teams) {
        Team& team = game.Teams[size_t(i)];
        Line& line = lines.emplace_back(&team.Scores);
        AddHoles(game, group.StartHole, team.Scores, line);
        for (int const player : team.Players)
            AddHoles(game, group.StartHole, game.Players[size_t(player)].Scores, line);
    }
    return lines;
}

// While the group plays, it waits for a score until two others (or the only other one) have played the next hole too.
void MarkDuringPlay(RoundHoles const& holes, int startHole, std::vector<Line> const& lines)
{
    for (Line const& line : lines) {
        auto const isAhead = [&](Line const& other) { return other.Reached >= line.Reached + 2; };
        auto const ahead = size_t(std::ranges::count_if(lines, isAhead));
        bool const isLeftBehind = ahead > 0 && ahead >= std::min<size_t>(lines.size() - 1, 2);
        for (int i = 0; i < (isLeftBehind ? holes.Count : line.Reached); ++i)
            line.Scores->Missed |= ~line.Played & 1u << holes.InPlayingOrder(startHole, i);
    }
}

void MarkAfterPlay(std::vector<Line> const& lines, uint32_t holesToPlay)
{
    for (Line const& line : lines) {
        line.Scores->Missed = ~line.Played;
        line.Scores->HasStopped = (holesToPlay & ~line.Played) != 0;
    }
}

// Marks the players, or the teams, of all groups.
void Mark(Game& game, std::vector<Line> (*getLines)(Game&, Group const&))
{
    std::vector<std::vector<Line>> cards;
    uint32_t playedByOne = 0; // All holes, once anybody has played them.
    for (Group const& group : game.Groups) {
        for (Line const& line : cards.emplace_back(getLines(game, group))) {
            if (std::popcount(line.Played) == game.Holes.Count)
                playedByOne = line.Played;
        }
    }
    for (size_t i = 0; i < cards.size(); ++i) {
        uint32_t holesToPlay = playedByOne;
        for (Line const& line : cards[i])
            holesToPlay |= line.Played;
        if (game.Groups[i].IsClosed)
            MarkAfterPlay(cards[i], holesToPlay);
        else
            MarkDuringPlay(game.Holes, game.Groups[i].StartHole, cards[i]);
    }
}

}

void MarkAbsences(Game& game)
{
    Mark(game, GetPlayers);
    Mark(game, GetTeams);
}

}
