/*
 * Makes the cards of a board from balls that have been scored already. RankBalls adds one card per
 * team where teams share a ball, otherwise one per player. Cards copy the hole results but point
 * to the status and the earlier rounds, so the game has to outlive them.
 */
#include "Scoring/Contest.h"

namespace Lark::Scoring {

// Players who have stopped aren't ranked any more, except by holes won: these gain nobody anything by going home.
static std::string const* GetStatus(Contest const& contest, std::string const& status, ScoreLine const& scores)
{
    // Static, since cards keep the address. A status that was entered goes before this one.
    static std::string const Withdrawn = "WD";
    bool const countsHolesWon = contest.Results.Kind.IsSkins || contest.Rules.Counts == Counting::Matches;
    return status.empty() && scores.HasStopped && !countsHolesWon ? &Withdrawn : &status;
}

Card MakeCard(Contest const& contest, Player const& player, Ball const& ball)
{
    Card card;
    card.Id = player.Id;
    card.IsFemale = player.IsFemale;
    card.Status = GetStatus(contest, player.Status, player.Scores);
    card.Earlier = &player.Earlier[contest.Slot];
    card.Handicap = player.Handicap;
    card.PlayingHandicap = ball.PlayingHandicap;
    card.TeeboxId = player.TeeboxId;
    card.Hidden = player.Scores.Hidden;
    card.Holes = ball.Holes;
    for (HoleResult const& hole : ball.Holes)
        card.RudevsUsed += hole.IsErased;
    return card;
}

// Without scores where the players have balls of their own: what counts of them is up to the format.
Card MakeCard(Contest const& contest, Team const& team)
{
    Game const& game = contest.Round;
    Card card;
    card.Id = team.Id;
    card.IsTeam = true;
    card.Status = GetStatus(contest, team.Status, team.Scores);
    card.Earlier = &team.Earlier[contest.Slot];
    // The first player's tee stands for the team, which therefore must not be empty.
    card.TeeboxId = game.Players[size_t(team.Players.front())].TeeboxId;
    for (int const i : team.Players) {
        card.Handicap += game.Players[size_t(i)].Handicap;
        // This sum holds for teams whose players have their own balls; a shared ball replaces it
        // below.
        card.PlayingHandicap += contest.Results.PlayerBalls[size_t(i)].PlayingHandicap;
        if (contest.Rules.Team == OneBall::No)
            card.Hidden |= game.Players[size_t(i)].Scores.Hidden;
    }
    if (contest.Rules.Team != OneBall::No) {
        // The index comes from the address, so the team has to be the element of game.Teams itself
        // and not a copy.
        Ball const& ball = contest.Results.TeamBalls[size_t(&team - game.Teams.data())];
        card.IsFemale = ball.IsFemale;
        card.PlayingHandicap = ball.PlayingHandicap;
        card.Hidden = team.Scores.Hidden;
        card.Holes = ball.Holes;
    }
    return card;
}

// Appends the cards in the order of the game and doesn't sort them.
void RankBalls(Contest& contest)
{
    Game const& game = contest.Round;
    if (contest.Rules.Team != OneBall::No) {
        for (Team const& team : game.Teams)
            contest.Results.Cards.push_back(MakeCard(contest, team));
        return;
    }
    for (size_t i = 0; i < game.Players.size(); ++i)
        contest.Results.Cards.push_back(MakeCard(contest, game.Players[i], contest.Results.PlayerBalls[i]));
}

}
