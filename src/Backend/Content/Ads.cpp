// The ad server, and sponsors with fixed places. It counts what is seen and tapped.

#include "Backend/Time.h"
#include "Backend/Users/Users.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

// The Id of a serving does two jobs: it tells which serving came later, and it goes to the client
// as the request id that its interactions name. The index lets Serve find a golfer's last serving
// of an ad without reading the whole table.
constexpr char const* Tables = R"(
    -- One for each sponsor and place. An empty country means everywhere.
    CREATE TABLE IF NOT EXISTS Ads (
        Id INTEGER PRIMARY KEY, IsFixed INTEGER, Place TEXT, Country TEXT, Picture TEXT, Width INTEGER, Height INTEGER,
        Header TEXT, Body TEXT, Link TEXT, Impressions INTEGER DEFAULT 0, ViewableImpressions INTEGER DEFAULT 0,
        Clicks INTEGER DEFAULT 0);
    CREATE TABLE IF NOT EXISTS AdServings (Id INTEGER PRIMARY KEY, UserId INTEGER, AdId INTEGER);
    CREATE INDEX IF NOT EXISTS AdServingsOfUsers ON AdServings (UserId, AdId);
)";

// Sponsors take turns: the golfer gets the ad that they haven't been served for longest.
Answer Serve(Request& request)
{
    // Kept as a value, because the body is a temporary that is gone after this line.
    Json const context = Member(request.Body(), "context");
    // An ad never served to the golfer has no MAX(Id), and SQLite sorts NULL first, so new ads
    // come before all others, by Id. With serving 11 for ad 1, 12 for ad 2 and none for ad 3, the
    // order is 3, 1, 2.
    Row const ad = request.Db.SelectOne(
        "SELECT * FROM Ads WHERE NOT IsFixed AND Place = ? AND Country IN ('', ?) "
        "ORDER BY (SELECT MAX(Id) FROM AdServings WHERE UserId = caller() AND AdId = Ads.Id), Id LIMIT 1",
        Text(context, "adUnit"), Text(context, "country"));
    // No fitting ad is no error: the answer lacks "filledAd" and no serving is stored.
    if (!ad)
        return JsonObject();
    // LastId() below has to give this row, so no other insert may come in between.
    request.Db.Execute("INSERT INTO AdServings VALUES (NULL, caller(), ?)", ad.Int("Id"));
    JsonObject const creative{{"Url", request.Address(ad.Text("Picture"))}, {"Header", ad.Text("Header")},
        {"Body", ad.Text("Body")}, {"ClickThroughUrl", ad.Text("Link")}};
    JsonObject const placement{{"WidthPx", ad.Int("Width")}, {"HeightPx", ad.Int("Height")},
        {"IsClickable", !ad.Text("Link").empty()}, {"AllowsTextContent", true}};
    return JsonObject{{"filledAd",
        JsonObject{
            {"AdRequestId", std::to_string(request.Db.LastId())}, {"Creative", creative}, {"Placement", placement}}}};
}

// One of the three flags is true, so one counter grows by 1 and the others by 0. PostInteraction
// and Track share this, and with it the spelling of the interactions.
void Count(Database& database, int64_t adId, std::string_view interaction)
{
    bool const isImpression = interaction == "INTERACTION_TYPE_IMPRESSION";
    bool const isViewable = interaction == "INTERACTION_TYPE_VIEWABLE_IMPRESSION";
    bool const isClick = interaction == "INTERACTION_TYPE_CLICKED";
    if (!isImpression && !isViewable && !isClick)
        throw Refusal::BadInput("Unknown interaction");
    // When no row was changed, there is no such ad.
    if (!database.Execute(
            "UPDATE Ads SET Impressions = Impressions + ?, ViewableImpressions = ViewableImpressions + ?, "
            "Clicks = Clicks + ? WHERE Id = ?",
            isImpression, isViewable, isClick, adId))
        throw Refusal::NotFound("Ad");
}

Answer PostInteraction(Request& request)
{
    Json const body = request.Body();
    // The serving must be the caller's own. Text that isn't a number becomes 0, an id that
    // SQLite's numbering, which starts at 1, doesn't give out.
    int64_t const adId = request.Db.SelectInt("SELECT AdId FROM AdServings WHERE Id = ? AND UserId = caller()",
        ToNumber(Text(body, "adRequestId")).value_or(0));
    Count(request.Db, adId, Text(body, "interactionType"));
    return JsonObject();
}

// Plays the sponsor's own server, which knows nothing of sessions.
Answer Track(Request& request)
{
    // The path names the ad itself, not a serving as in PostInteraction.
    Count(request.Db, request.Id("ad"), request.PathText("interaction"));
    return {"counted", "text/plain"};
}

Answer GetSpots(Request& request)
{
    JsonArray spots;
    // Unlike Serve this gives every fitting ad at once, and takes the country from the golfer's
    // record instead of the request.
    for (Row const& ad : request.Db.Select("SELECT * FROM Ads WHERE IsFixed AND Country IN ('', ?) ORDER BY Id",
             Text(ShowUser(request, request.UserId), "CountryCode"))) {
        // For ad 3 this ends in "tracking/3/", and with the interaction behind it the address
        // leads to Track. The names appended below must be ones that Count knows.
        std::string const tracking = request.Address("tracking/" + ad.Text("Id") + "/");
        JsonArray files;
        files.push_back(JsonObject{{"Url", request.Address(ad.Text("Picture"))}, {"ContentType", "image/png"},
            {"Width", ad.Int("Width")}, {"Height", ad.Int("Height")}, {"ClickthroughUrl", ad.Text("Link")},
            {"ClickTrackingUrl", tracking + "INTERACTION_TYPE_CLICKED"},
            {"ImpressionTrackingUrl", tracking + "INTERACTION_TYPE_IMPRESSION"}});
        spots.push_back(JsonObject{{"Placement", ad.Text("Place")}, {"Files", std::move(files)}});
    }
    return spots;
}

void AddCalls(Api& api)
{
    api.Add("POST", "gateway/ads/v1/serve", Access::SignedIn, Serve);
    api.Add("POST", "gateway/ads/v1/interaction-event", Access::SignedIn, PostInteraction);
    api.Add("GET", "2/user/{me}/ads", Access::SignedIn, GetSpots);
    api.Add("GET", "static/tracking/{ad}/{interaction}", Access::Anyone, Track);
}

// A booking gives one row for each pair of place and sponsor: two places and three sponsors make
// six, each with its own counters. The order in the file sets the ids, by which GetSpots sorts and
// Serve breaks ties.
void AddWorld(World& world)
{
    Json const file = world.Read("sponsors.json");
    for (Json const& booking : List(file, "Bookings")) {
        // Picks the size and is part of the picture's name: sponsor "a" in shape "wide" needs
        // "sponsors/a-wide.png".
        std::string const shape = Text(booking, "Shape");
        Json const& size = Member(Member(file, "Shapes"), shape);
        for (Json const& place : List(booking, "Places")) {
            for (Json const& name : List(booking, "Sponsors")) {
                Json const& sponsor = Member(Member(file, "Sponsors"), ToText(name, ""));
                world.Db.Execute(
                    "INSERT INTO Ads (IsFixed, Place, Country, Picture, Width, Height, Header, Body, Link) "
                    "VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)",
                    Flag(booking, "IsFixed"), ToText(place, ""), Text(booking, "Country"),
                    "sponsors/" + ToText(name, "") + "-" + shape + ".png", Integer(size, "Width"),
                    Integer(size, "Height"), Text(sponsor, "Header"), Text(sponsor, "Body"), Text(sponsor, "Link"));
            }
        }
    }
}

}

// A constant at namespace level is private to its source file in C++ unless it is declared extern.
extern Feature const Ads{"Ads", Tables, AddCalls, AddWorld};

}
