// Tells a golfer's friends how their round goes.

#include <algorithm>

#include <fmt/format.h>

#include "Backend/Games/Games.h"
#include "Backend/Games/PlayedRounds.h"
#include "Backend/Social/Notifications.h"
#include "Backend/Time.h"
#include "Backend/Users/Users.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

// Two items are equal when both setting and text match. Compare uses this to leave out what was
// told before. The text names no hole, so birdies on two holes are equal.
struct News {
    std::string Setting;
    std::string Text;

    bool operator==(News const&) const = default;
};

// Notify and TakeBack must get the same link for a round, so both take it from here.
std::string LinkTo(PlayedRound const& round)
{
    return fmt::format("corvelapp://leaderboards/{}/{}", round.RoundId, round.UserId);
}

// Not of a private game, and not to those who play in it or whom the golfer has blocked.
void TellFriends(Request& request, PlayedRound const& round, std::string_view kind, std::vector<News> const& news)
{
    bool const isLongAgo =
        round.StartTime <= UnixNow() - LongestOpenRound; // Left open for days, or entered afterwards.
    if (isLongAgo || news.empty() || !TellsFriends(request.Db, round.UserId, kind))
        return;
    // Private has to be present in the listing. If it or the golfer's row is missing, the subquery
    // gives NULL, NOT NULL isn't true either, and no friend is told.
    for (int64_t const friendId : request.Db.SelectInts(
             "SELECT TargetId FROM Relations WHERE UserId = ?1 AND IsFriend AND NOT IsBlocked "
             "AND NOT EXISTS (SELECT 1 FROM PlayedRounds WHERE UserId = TargetId AND RoundId = ?2) "
             "AND NOT (SELECT json_extract(Listing, '$.Private') FROM PlayedRounds WHERE UserId = ?1 AND RoundId = ?2)",
             round.UserId, round.RoundId)) {
        for (auto const& [setting, text] : news)
            Notify(request, friendId, text, "round", LinkTo(round),
                {.Setting = setting, .RoundId = round.RoundId, .Listed = Listed::IfSwitchedOn});
    }
}

// What is no achievement is no news.
bool TellsResult(PlayedRound const& round) { return !round.HidesResult && !round.IsSimulator; }

std::vector<News> NewsOfHole(PlayedHole const& hole)
{
    std::vector<News> news;
    // This test comes first because a hole in one on a par 3 is also two under par and would
    // otherwise be told as an eagle. At most one item tells of the score.
    if (hole.Strokes == 1)
        news.push_back({"HoleInOne", "made a hole in one in"});
    else if (hole.HasResult() && hole.ToPar() <= -2)
        news.push_back({"EagleOrBetter", "made an eagle or better in"});
    else if (hole.HasResult() && hole.ToPar() == -1)
        news.push_back({"Birdie", "made a birdie in"});
    else if (hole.HasResult() && hole.ToPar() == 3)
        news.push_back({"TripleBogey", "made a triple bogey in"});
    else if (hole.HasResult() && hole.ToPar() == 4)
        news.push_back({"quadBogey", "made a quadruple bogey in"});
    // Putts are judged apart from the score, so an 8 with four putts on a par 4 gives two items.
    if (hole.Putts >= 4)
        news.push_back({"fourPutts", "needed four putts on a green in"});
    return news;
}

// What the holes tell that they haven't told before. A phone that was offline sends many at once.
std::vector<News> Compare(std::vector<PlayedHole> const& holes, std::vector<PlayedHole> const& former)
{
    std::vector<News> news;
    for (PlayedHole const& hole : holes) {
        // Holes are matched by number, not by position, as the two lists may differ in length. A
        // hole that wasn't there before has told nothing yet.
        auto const before = std::ranges::find(former, hole.Number, &PlayedHole::Number);
        auto const told = before == former.end() ? std::vector<News>() : NewsOfHole(*before);
        for (News const& item : NewsOfHole(hole)) {
            // Birdies on holes 3 and 4 that arrive together make one item. A birdie corrected to
            // an eagle gives only the eagle, as the birdie is no longer among the hole's news.
            if (std::ranges::find(told, item) == told.end() && std::ranges::find(news, item) == news.end())
                news.push_back(item);
        }
    }
    return news;
}

void OnRoundProgress(Request& request, RoundProgress const& progress)
{
    PlayedRound const& round = progress.Round;
    // The start gives no result away, so it is told even for rounds that stop at the next test.
    if (progress.HasJustStarted)
        TellFriends(request, round, "Round", {{"RoundStart", "started the round"}});
    if (!TellsResult(round))
        return;
    TellFriends(request, round, "Hole", Compare(round.Holes, progress.FormerHoles));

    // A score that was typed by mistake was no news.
    for (News const& mistake : Compare(progress.FormerHoles, round.Holes)) {
        auto const isTrue = [&](PlayedHole const& hole) {
            auto const news = NewsOfHole(hole);
            return std::ranges::find(news, mistake) != news.end();
        };
        // Another hole may still bear the same text out, and taking it back would remove news that
        // is true.
        if (std::ranges::any_of(round.Holes, isTrue))
            continue;
        // TellFriends' conditions are not repeated here, so a friend who has since been blocked or
        // joined the round loses the mistaken news too.
        for (int64_t const friendId :
            request.Db.SelectInts("SELECT TargetId FROM Relations WHERE UserId = ? AND IsFriend", round.UserId))
            TakeBack(request.Db, round.UserId, friendId, mistake.Text, LinkTo(round));
    }
}

// The lowest mark that the golfer's earlier rounds had never got below.
std::optional<News> FindBrokenMark(Database& database, PlayedRound const& round)
{
    // The marks must rise, because the first match wins: a 79 after a best of 101 tells of 80
    // alone.
    static std::pair<int, News> const Marks[] = {{80, {"Breaking80", "broke 80 for the first time in"}},
        {90, {"Breaking90", "broke 90 for the first time in"}},
        {100, {"Breaking100", "broke 100 for the first time in"}}};
    if (round.HoleCount != 18 || round.IsOnShortCourse())
        return std::nullopt;
    // Zero means that there is no other round to compare with. It lies below every mark, so a
    // golfer's first round breaks none.
    int best = 0;
    for (PlayedRound const& other :
        ReadFinishedRounds(database, round.UserId, {.HoleCount = 18, .Without = Figures::FromAchievements})) {
        // The round itself may be among the finished ones. Its own score would then pull best
        // below the mark it has just broken.
        if (other.RoundId != round.RoundId && other.IsComplete() && !other.IsOnShortCourse())
            best = best == 0 ? other.Strokes() : std::min(best, other.Strokes());
    }
    for (auto const& [mark, news] : Marks) {
        // With a best of 92, an 88 breaks 90. It doesn't break 100, since 92 was already below
        // that.
        if (round.Strokes() < mark && best >= mark)
            return news;
    }
    return std::nullopt;
}

void OnRoundFinished(Request& request, PlayedRound const& round)
{
    std::vector<News> news{{"RoundEnd", "finished the round"}};
    // A round given up after 15 holes with 75 strokes would seem to break 80, so only complete
    // rounds are judged.
    if (round.IsComplete() && TellsResult(round)) {
        if (round.ToPar() < 0)
            news.push_back({"UnderPar", "finished under par in"});
        if (auto const mark = FindBrokenMark(request.Db, round))
            news.push_back(*mark);
    }
    TellFriends(request, round, "Round", news);
}

}

extern Feature const RoundNews{"RoundNews", "", [](Api&) {}, nullptr, OnRoundFinished, OnRoundProgress};

}
