/*
 * Keeps the notes that golfers write on single holes, at most one for each golfer, course and
 * hole. GetNotes lists a golfer's notes on a course and SetNote writes or removes one; they share
 * nothing but the table, and both take the golfer from the request's UserId.
 */
#include "Backend/Api.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

constexpr char const* Tables = R"(
    CREATE TABLE IF NOT EXISTS HoleNotes (
        UserId INTEGER, CourseId INTEGER, Hole INTEGER, Note TEXT NOT NULL, Reminder INTEGER NOT NULL,
        PRIMARY KEY (UserId, CourseId, Hole)) WITHOUT ROWID;
)";

Answer GetNotes(Request& request)
{
    JsonArray notes;
    for (Row const& row :
        request.Db.Select("SELECT Hole, Note, Reminder FROM HoleNotes WHERE UserId = ? AND CourseId = ? ORDER BY Hole",
            request.UserId, request.Id("course"))) {
        notes.push_back(
            JsonObject{{"Hole", row.Int("Hole")}, {"Note", row.Text("Note")}, {"Reminder", row.Flag("Reminder")}});
    }
    return notes;
}

// Counted in bytes, so letters outside ASCII use up more than one.
constexpr size_t LongestNote = 10'000;

// An empty text removes the note.
Answer SetNote(Request& request)
{
    int64_t const courseId = request.Id("course");
    int64_t const hole = request.Id("hole");
    if (!request.Db.Exists("SELECT 1 FROM Courses WHERE Id = ?", courseId))
        throw Refusal::NotFound("Course");
    if (hole < 1 || hole > 18)
        throw Refusal::NotFound("Hole");
    Json const body = request.Body();
    std::string const note = Text(body, "Note");
    if (note.size() > LongestNote) {
        throw Refusal::BadInput("The note is too long");
    } else if (!note.empty()) {
        // Replaces the whole row by its primary key, so the reminder is set anew with each text
        // and never carried over from the old note.
        request.Db.Execute("INSERT OR REPLACE INTO HoleNotes VALUES (?, ?, ?, ?, ?)", request.UserId, courseId, hole,
            note, Flag(body, "Reminder"));
    } else {
        // Removing a note that isn't there changes nothing and still succeeds.
        request.Db.Execute(
            "DELETE FROM HoleNotes WHERE UserId = ? AND CourseId = ? AND Hole = ?", request.UserId, courseId, hole);
    }
    return {};
}

void AddCalls(Api& api)
{
    api.Add("GET", "2/user/{me}/course/{course}/holenotes", Access::SignedIn, GetNotes);
    api.Add("PUT", "3/user/{me}/course/{course}/hole/{hole}/note", Access::SignedIn, SetNote);
}

// The known golfer has two on each course of her home club.
void AddWorld(World& world)
{
    auto const add = [&](int hole, char const* note, bool isReminder) {
        // Adds one row for each course of the home club, and none if the record has no HomeClubId.
        // Unlike in SetNote, a second row for the same hole would fail on the primary key.
        world.Db.Execute("INSERT INTO HoleNotes SELECT Users.Id, Courses.Id, ?, ?, ? FROM Users JOIN Courses "
                         "ON ClubId = json_extract(Users.Record, '$.HomeClubId') WHERE Email = ?",
            hole, note, isReminder, Text(world.Read("world.json"), "KnownAccount"));
    };
    add(3, "One club more. It always plays longer than it looks.", /*isReminder=*/true);
    add(7, "Stay below the hole: the green runs fast from the back.", /*isReminder=*/false);
}

}

extern Feature const HoleNotes{"HoleNotes", Tables, AddCalls, AddWorld};

}
