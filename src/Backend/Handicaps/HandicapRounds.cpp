/*
 * Lets golfers declare a round for their handicap and send it in to a federation, in four calls
 * and one hook. The state of a golfer's round lies in "HcpStatus" of their place in the game's
 * record, which OwnRound finds, checks and writes back. MarkHandicapRounds moves it on when scores
 * come in. Submit reads the played round, completes its holes, corrects its start, makes room
 * among the scores sent in before, and stores it before it sets the status.
 */
#include "Backend/Handicaps/HandicapRounds.h"

#include <algorithm>

#include "Backend/Courses/Courses.h"
#include "Backend/Games/PlayedRounds.h"
#include "Backend/Handicaps/Federations.h"
#include "Backend/Time.h"
#include "Backend/Users/Users.h"
#include "Backend/World.h"

// A golfer's round goes from NONE over TOGGLED_ON and MARKED to RETURNED. One that is sent in afterwards skips the middle.
namespace Lark::Backend {

namespace {

// Both the least that can be sent in and the size of a round that may stay one nine.
constexpr int FewestHoles = 9;
constexpr int Female = 2; // A user's "Gender".
constexpr int64_t SameTeeTime = 30 * 60;
constexpr int64_t ShortestPause = 2 * 3600; // From one tee time to the next.

// Hands out references into the game's record, so what `visit` changes is saved by a later
// WriteGame. Deleted groups and places are passed over, and a missing list counts as empty.
template<typename Visit>
void ForEachPlace(Game& game, Visit visit)
{
    for (Json& group : EditList(game.Record, "Groups")) {
        if (IsDeleted(group))
            continue;
        for (Json& place : EditList(group.as_object(), "Players")) {
            if (!IsDeleted(place))
                visit(Integer(group, "RoundId"), place.as_object());
        }
    }
}

// The caller's place in the round of the path.
class OwnRound {
public:
    explicit OwnRound(Request const& request)
        : _database(request.Db),
          _roundId(request.Id("round")),
          _game(ReadGameOfRound(request, _roundId, GameRight::Edit))
    {
        // Without a match _place stays null and the constructor throws, so the other methods can
        // rely on it.
        ForEachPlace(_game, [&](int64_t roundId, JsonObject& place) {
            if (roundId == _roundId && Integer(place, "UserId") == request.UserId)
                _place = &place;
        });
        if (!_place)
            throw Refusal::Forbidden("You don't play in this round");
    }

    std::string Status() const { return Text(*_place, "HcpStatus", "NONE"); }

    // Writes the whole game, not just the place.
    void SetStatus(char const* status)
    {
        (*_place)["HcpStatus"] = status;
        WriteGame(_database, _game);
    }

    // Refuses simulator rounds, rounds without a course and tees without a rating or slope, in
    // this order. Assess divides by the slope, so a zero must not get through.
    void CheckCourse() const
    {
        Row const round = _database.SelectOne("SELECT IsSimulator, CourseId, CourseRating, Slope FROM PlayedRounds "
                                              "WHERE UserId = ? AND RoundId = ?",
            Integer(*_place, "UserId"), _roundId);
        if (round.Flag("IsSimulator"))
            throw Refusal(400, 400, 1032, "Not supported in simulator rounds");
        if (round.Int("CourseId") == 0)
            throw Refusal(400, 1450, 10020, "Invalid course");
        if (round.Real("CourseRating") <= 0 || round.Int("Slope") <= 0)
            throw Refusal(400, 1450, 10022, "Invalid tee box");
    }

private:
    Database& _database;
    // Has to be declared before _game, whose initializer reads it.
    int64_t _roundId;
    Game _game;
    JsonObject* _place = nullptr; // In _game.
};

Answer CheckRound(Request& request)
{
    // Called for its refusal alone; the membership itself isn't needed here.
    ReadOwnMembership(request);
    OwnRound(request).CheckCourse();
    return {};
}

Answer SwitchOn(Request& request)
{
    ReadOwnMembership(request);
    OwnRound round(request);
    round.CheckCourse();
    // Only a round at NONE moves, so a repeated call can't throw a marked or returned round back.
    if (round.Status() == "NONE")
        round.SetStatus("TOGGLED_ON");
    return {};
}

// Takes back TOGGLED_ON and MARKED alike. It asks for no membership, so a golfer who has none
// linked can still switch off.
Answer SwitchOff(Request& request)
{
    OwnRound round(request);
    if (round.Status() == "RETURNED" || round.Status() == "CALCULATED")
        throw FederationRefusal(400, FederationError::NotAccepted, "This round has been sent in");
    round.SetStatus("NONE");
    return {};
}

// Whoever plays earlier than planned may leave the planned start in the round. With that, the next round would be too
// old.
void CorrectStart(Database& database, PlayedRound& round)
{
    int64_t const planned = database.SelectInt("SELECT StartTime FROM GameRounds WHERE RoundId = ?", round.RoundId);
    if (std::max(planned, round.StartTime) <= UnixNow())
        return;
    // Two hours back, so that a next round starting from now on passes the check for
    // ShortestPause. A round planned for 15:00 and sent in at 14:00 gets 12:00.
    round.StartTime = UnixNow() - ShortestPause;
    JsonObject const course = ShowCourse(database, round.CourseId, CourseDetail::Summary);
    // The club's local time is derived from StartTime and has to follow it.
    round.ClubTime = ToClubTime(Member(course, "ClubTimezone"), round.StartTime);
}

// Rounds come in their order and at a distance. With "force", one replaces another of the same tee time.
void MakeRoomFor(Request const& request, int64_t member, PlayedRound const& round)
{
    // Finds the conflicts by deleting them, and comes before the search for the latest tee time,
    // so that a replaced round doesn't stand in its own way. The same round matches whatever its
    // tee time.
    int const replaced =
        request.Db.Execute("DELETE FROM FederationScores WHERE Member = ? AND (RoundId = ? OR abs(TeeTime - ?) < ?)",
            member, round.RoundId, round.StartTime, SameTeeTime);
    if (replaced > 0 && !request.QueryFlag("force"))
        throw FederationRefusal(409, FederationError::ConflictingTeeTimes, "Conflicting tee times");
    int64_t const latest =
        request.Db.SelectInt("SELECT max(TeeTime) AS Latest FROM FederationScores WHERE Member = ?", member);
    // With the latest at 10:00, a round at 9:00 is too old, one at 11:00 too soon, and one at
    // 12:00 passes. One at 10:20 is already a conflict above.
    if (round.StartTime < latest)
        throw FederationRefusal(400, FederationError::RoundTooOld, "A later round has been sent in");
    if (round.StartTime < latest + ShortestPause)
        throw FederationRefusal(400, FederationError::RoundTooSoon, "The round before began less than 2 hours earlier");
}

// Unless they are just one of the nines, the holes of a round that was broken off are filled up to the whole course.
void AddUnplayedHoles(Database& database, PlayedRound& round)
{
    auto& holes = round.Holes;
    // Looks at the ends of the list, so the holes must come in order of their number. Holes 1 to 9
    // or 10 to 18 stay as they are, while nine holes from 3 to 11 are filled up.
    if (std::ssize(holes) == FewestHoles && (holes.back().Number == 9 || holes.front().Number == 10))
        return;
    bool const isFemale = Integer(ReadUser(database, round.UserId), "Gender") == Female;
    JsonObject const course = ShowCourseAt(database, round.CourseId, round.StartTime);
    for (Json const& hole : List(Member(course, "Scorecard"), "Holes")) {
        int const number = int(Integer(hole, "HoleNumber"));
        // Holes that are there already keep their scores.
        if (std::ranges::count(holes, number, &PlayedHole::Number) == 0) {
            holes.push_back({.Number = number,
                .Par = int(Integer(hole, "Par")),
                .StrokeIndex = GetStrokeIndex(hole, isFemale),
                .Strokes = NotEntered});
        }
    }
    std::ranges::sort(holes, {}, &PlayedHole::Number);
}

// Doesn't ask for TOGGLED_ON or MARKED first, so a round can be sent in directly from NONE.
Answer Submit(Request& request)
{
    int64_t const member = ReadOwnMembership(request);
    OwnRound round(request);
    round.CheckCourse();
    if (IsBlank(request.FormText("marker")))
        throw Refusal::BadInput("The marker's name is needed");
    auto played = ReadStartedRounds(request.Db, request.UserId, {.RoundId = request.Id("round")});
    auto const isPlayed = [](PlayedHole const& hole) { return hole.Strokes != NotEntered; };
    // Counts before the holes are filled up, and only those with an entry.
    if (played.empty() || std::ranges::count_if(played.front().Holes, isPlayed) < FewestHoles)
        throw FederationRefusal(400, FederationError::NotAccepted, "Nine holes need a score of your own");
    // The order matters: the course is looked up with the start as recorded, and the tee times are
    // compared with the corrected one. AddFederationScore takes the round as the newest, which
    // MakeRoomFor has made sure of.
    AddUnplayedHoles(request.Db, played.front());
    CorrectStart(request.Db, played.front());
    MakeRoomFor(request, member, played.front());
    AddFederationScore(request.Db, member, played.front());
    // Comes last, so that a refusal above leaves the status as it was.
    round.SetStatus("RETURNED");
    return {};
}

void AddCalls(Api& api)
{
    api.Add("GET", "2/user/{me}/round/{round}/hcp/valid/{provider}", Access::SignedIn, CheckRound);
    api.Add("PUT", "2/user/{me}/round/{round}/hcp/status/{provider}", Access::SignedIn, SwitchOn);
    // The one path without a provider, as SwitchOff reads no membership.
    api.Add("DELETE", "2/user/{me}/round/{round}/hcp/status", Access::SignedIn, SwitchOff);
    api.Add("POST", "2/user/{me}/round/{round}/hcp/submit/{provider}", Access::SignedIn, Submit);
}

}

// A const at namespace scope is private to its source file unless it is declared extern.
extern Feature const HandicapRounds{"HandicapRounds", "", AddCalls, nullptr};

void MarkHandicapRounds(Database& database, Game& game)
{
    bool hasChanged = false;
    ForEachPlace(game, [&](int64_t roundId, JsonObject& place) {
        auto const isOwn = [&](Score const& score) {
            return score.RoundId == roundId && score.UserId == Integer(place, "UserId");
        };
        // The status is tested first, so scores are read only for places that are switched on.
        if (Text(place, "HcpStatus") == "TOGGLED_ON" && std::ranges::any_of(ReadScores(database, game.Id), isOwn)) {
            place["HcpStatus"] = "MARKED";
            hasChanged = true;
        }
    });
    // One write for all places, and none when nothing moved.
    if (hasChanged)
        WriteGame(database, game);
}

}
