#include "Backend/Api.h"
#include "Backend/Games/Games.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

// The shots that golfers have measured on the map of a hole.
constexpr char const* Tables = R"(
    CREATE TABLE IF NOT EXISTS MeasuredShots (
        Id INTEGER PRIMARY KEY, UserId INTEGER NOT NULL, GameId INTEGER NOT NULL, CourseId INTEGER, Hole INTEGER,
        Metres REAL, Club TEXT, Time INTEGER);
)";

Answer AddShot(Request& request)
{
    ReadGame(request, request.Id("game"), GameRight::See);
    Json const shot = request.Body();
    if (Real(shot, "Distance") <= 0)
        throw Refusal::BadInput("A shot needs a distance");
    request.Db.Execute("INSERT INTO MeasuredShots VALUES (NULL, ?, ?, ?, ?, ?, ?, ?)", request.UserId,
        request.Id("game"), Integer(shot, "CourseId"), Integer(shot, "HoleNumber"), Real(shot, "Distance"),
        Text(shot, "Club"), Integer(shot, "Timestamp"));
    return {};
}

void AddCalls(Api& api) { api.Add("POST", "2/user/{me}/game/{game}/measure", Access::SignedIn, AddShot); }

}

extern Feature const MeasuredShots{"MeasuredShots", Tables, AddCalls, nullptr};

}
