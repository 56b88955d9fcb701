/*
 * Creates the balls of a round with their playing handicaps and spreads handicap strokes over the
 * holes. MakeBalls sets up what the handicaps of a format share once, in Course, and uses it for
 * the players' balls and then for the teams' balls, if teams play one together. Balls point to the
 * scores inside the game, so the game has to outlive them. GiveStrokes takes the number of strokes
 * from its caller and doesn't look at the ball's own playing handicap.
 */
#include "Scoring/Balls.h"

#include <algorithm>

#include "Scoring/Ranking.h"

namespace Lark::Scoring {

// An unknown tee is replaced by the default one for women or men. If that is missing too, the
// result is a default Rating.
static Rating GetRating(Game const& game, int teeboxId, bool isFemale)
{
    auto const find = [&](int id) { return std::ranges::find(game.Teeboxes, id, &Teebox::Id); };
    auto teebox = find(teeboxId);
    if (teebox == game.Teeboxes.end())
        teebox = find(isFemale ? game.DefaultTeeboxWomen : game.DefaultTeeboxMen);
    if (teebox == game.Teeboxes.end())
        return {};
    return isFemale ? teebox->Women : teebox->Men;
}

// What the handicaps of a round have in common in one format.
class Course {
public:
    // Reads the tees of the whole field only when the US rule or the lowest slope needs them.
    // ParOfNine is summed over the holes being played, however many these are.
    Course(Game const& game, FormatSettings const& settings) : _game(game)
    {
        _terms.Rule = game.Rule;
        _terms.UseSlope = settings.UseSlope;
        _terms.NineHoles = game.Holes.Count == 9;
        _terms.ParOfEighteen = game.ParOfCourse;
        for (int i = 0; i < game.Holes.Count; ++i)
            _terms.ParOfNine += game.Course[size_t(game.Holes.First + i)].Par;
        if (game.Rule != SlopeRule::US && !settings.UseLowestSlope)
            return;

        for (Player const& player : game.Players) {
            Rating const rating = GetRating(game, player.TeeboxId, player.IsFemale);
            // Zero means that no rating was found yet, and ratings of zero are passed over: slopes
            // of 128, 0 and 113 give 113.
            if (rating.Course > 0 && (_terms.LowestCourseRating == 0 || rating.Course < _terms.LowestCourseRating))
                _terms.LowestCourseRating = rating.Course;
            if (settings.UseLowestSlope && rating.Slope > 0 && (_lowestSlope == 0 || rating.Slope < _lowestSlope))
                _lowestSlope = rating.Slope;
        }
    }

    // Works on a copy of the rating, so the lowest slope replaces that of the tee without changing
    // the game. The course rating remains that of the tee.
    CourseHandicap GetHandicap(int handicap, int teeboxId, bool isFemale) const
    {
        Rating rating = GetRating(_game, teeboxId, isFemale);
        if (_lowestSlope > 0)
            rating.Slope = _lowestSlope;
        return GetCourseHandicap(handicap, rating, _terms);
    }

private:
    Game const& _game;
    CourseTerms _terms;
    int _lowestSlope = 0; // 0: everybody plays the slope of their own tee.
};

// The shares of the players' course handicaps that the World Handicap System recommends for a team with one ball,
// the lowest handicap first. A fifth player is our own addition.
static std::span<int const> GetShares(OneBall kind, size_t players)
{
    // The tables are static because the returned span only points to them.
    static constexpr int Alone[]{100};
    static constexpr int Greensome[]{60, 40};
    static constexpr int Foursome[]{50, 50};
    static constexpr int ScrambleOfTwo[]{35, 15};
    static constexpr int ScrambleOfThree[]{30, 20, 10};
    static constexpr int ScrambleOfFour[]{25, 20, 15, 10};
    static constexpr int ScrambleOfFive[]{25, 20, 15, 10, 5};
    switch (players) {
    case 1:
        return Alone;
    case 2:
        // The kind of ball matters for pairs alone. In a greensome, course handicaps of 10 and 20
        // give 6 + 8 = 14, before the percentage of the format.
        return kind == OneBall::Greensome ? Greensome : kind == OneBall::Foursome ? Foursome : ScrambleOfTwo;
    case 3:
        return ScrambleOfThree;
    case 4:
        return ScrambleOfFour;
    default:
        return ScrambleOfFive;
    }
}

// Builds a Course for a single answer, which may walk through the whole field. For many players,
// keep one Course as MakeBalls does.
int GetPlayingHandicap(Game const& game, FormatSettings const& settings, int handicap, int teeboxId, bool isFemale)
{
    if (!settings.UseHandicaps)
        return 0;
    return GetPlayingHandicap(
        Course(game, settings).GetHandicap(handicap, teeboxId, isFemale), settings.HandicapPercentage);
}

// Balls are added in the order of the game's players and teams, because other code finds them by
// that index. Players get balls even where the team plays one together.
void MakeBalls(Contest& contest)
{
    Game const& game = contest.Round;
    FormatSettings const& settings = contest.Settings;
    Course const course(game, settings);

    contest.Results.PlayerBalls.reserve(game.Players.size());
    for (Player const& player : game.Players) {
        Ball& ball = contest.Results.PlayerBalls.emplace_back();
        ball.Scores = &player.Scores;
        ball.IsOut = !player.Status.empty() || player.Scores.HasStopped;
        ball.IsDisqualified = IsDisqualified(player.Status);
        ball.IsFemale = player.IsFemale;
        // The group is used as an index unchecked, so a player needs a valid one.
        ball.StartHole = game.Groups[size_t(player.Group)].StartHole;
        if (settings.UseHandicaps) {
            auto const handicap = course.GetHandicap(player.Handicap, player.TeeboxId, player.IsFemale);
            ball.PlayingHandicap = GetPlayingHandicap(handicap, settings.HandicapPercentage);
        }
    }
    if (contest.Rules.Team == OneBall::No)
        return;

    std::vector<CourseHandicap> handicaps;
    contest.Results.TeamBalls.reserve(game.Teams.size());
    for (Team const& team : game.Teams) {
        Ball& ball = contest.Results.TeamBalls.emplace_back();
        ball.Scores = &team.Scores;
        ball.IsOut = !team.Status.empty();
        ball.StartHole = game.Groups[size_t(team.Group)].StartHole;
        // A single man in the team makes the men's stroke index hold for its ball.
        ball.IsFemale = std::ranges::all_of(team.Players, [&](int i) { return game.Players[size_t(i)].IsFemale; });
        if (!settings.UseHandicaps)
            continue;
        handicaps.clear();
        for (int const i : team.Players) {
            Player const& player = game.Players[size_t(i)];
            handicaps.push_back(course.GetHandicap(player.Handicap, player.TeeboxId, player.IsFemale));
        }
        // Shares go by position, so without this order the largest one could land on the wrong
        // player.
        std::ranges::sort(handicaps, IsLower);
        auto const shares = settings.CustomPercentages ? std::span<int const>(*settings.CustomPercentages)
                                                       : GetShares(contest.Rules.Team, handicaps.size());
        ball.PlayingHandicap = GetTeamPlayingHandicap(handicaps, shares, settings.HandicapPercentage);
    }
}

// Overwrites what the holes of the round received before, so a second call replaces the strokes
// instead of adding to them. Holes outside the round are left alone.
void GiveStrokes(Contest const& contest, Ball& ball, int strokes)
{
    RoundHoles const& holes = contest.Round.Holes;
    for (int hole = holes.First; hole < holes.First + holes.Count; ++hole) {
        Hole const& course = contest.Round.Course[size_t(hole)];
        int const rank = ball.IsFemale ? course.RankWomen : course.RankMen;
        ball.Received[size_t(hole)] = int16_t(GetStrokesReceived(strokes, rank, holes.Count));
    }
}

}
