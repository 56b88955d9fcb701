/*
 * Keeps the messages golfers get inside the app, and a list of their devices. Notify adds a
 * message marked as new, the GET calls list and count the messages, and the two PUT calls under
 * "seen" clear the mark. Each call that touches messages filters by the signed-in golfer's id, so
 * it neither shows nor changes those of anybody else.
 */
#include "Backend/Notifications.h"

#include "Backend/Time.h"
#include "Backend/Users.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

constexpr char const* Tables = R"(
    CREATE TABLE IF NOT EXISTS Notifications (
        Id INTEGER PRIMARY KEY, UserId INTEGER NOT NULL, SenderId INTEGER NOT NULL, Time INTEGER, IsNew INTEGER DEFAULT 1,
        Body TEXT, TargetType TEXT, Deeplink TEXT);
    CREATE INDEX IF NOT EXISTS NotificationsOfUsers ON Notifications (UserId);
    CREATE TABLE IF NOT EXISTS Devices (
        Token TEXT PRIMARY KEY, Provider TEXT, UserId INTEGER) WITHOUT ROWID;
)";

Answer GetNotifications(Request& request)
{
    JsonArray notifications;
    // Columns go by their place in the SELECT, not by the order of the JSON: 2 is Time and 5 is
    // TargetType, so a new column belongs at the end. The limit of 200 holds for this list only,
    // so the unread count can be higher than what is listed.
    for (Row const& row :
        request.Db.Select("SELECT Id, SenderId, Time, IsNew, Body, TargetType, Deeplink FROM Notifications "
                          "WHERE UserId = ? ORDER BY Id DESC LIMIT 200",
            request.UserId))
        notifications.push_back(
            JsonObject{{"InAppNotificationId", row.Text(0)}, {"Timestamp", row.Int(2)}, {"IsNew", row.Int(3) != 0},
                {"Reaction", ""}, {"Sender", ShowUser(request, row.Int(1))}, {"Round", nullptr}, {"Body", row.Text(4)},
                {"ShoutOutIcon", ""}, {"Preview", ""}, {"Deeplink", row.Text(6)}, {"TargetType", row.Text(5)}});
    return notifications;
}

Answer CountNotifications(Request& request)
{
    // An aggregate without GROUP BY gives one row even when nothing matches, so a golfer without
    // messages gets 0.
    Row const count =
        request.Db.SelectOne("SELECT count(*) FROM Notifications WHERE IsNew AND UserId = ?", request.UserId);
    return JsonObject{{"Unread", count.Int(0)}};
}

Answer SeeAll(Request& request)
{
    request.Db.Execute("UPDATE Notifications SET IsNew = 0 WHERE UserId = ?", request.UserId);
    return {};
}

Answer SeeOne(Request& request)
{
    // The id of somebody else's message matches no row, and the answer is the same as for a
    // success.
    request.Db.Execute(
        "UPDATE Notifications SET IsNew = 0 WHERE UserId = ? AND Id = ?", request.UserId, request.Id("notification"));
    return {};
}

// Where pushes would go. A phone has one owner at a time.
Answer AddDevice(Request& request)
{
    Json const device = request.Body();
    // Token is the primary key, so a phone that comes back under another golfer replaces its row
    // and leaves the former owner. The values have no column names and must keep the order of the
    // table.
    request.Db.Execute("INSERT OR REPLACE INTO Devices VALUES (?, ?, ?)", Text(device, "Token"),
        Text(device, "Provider"), request.UserId);
    return {};
}

Answer RemoveDevice(Request& request)
{
    // If the phone has passed to another golfer meanwhile, a late removal by the former one
    // deletes nothing.
    request.Db.Execute(
        "DELETE FROM Devices WHERE Token = ? AND UserId = ?", Text(request.Body(), "Token"), request.UserId);
    return {};
}

void AddCalls(Api& api)
{
    api.Add("GET", "2/user/{me}/notifications", Access::SignedIn, GetNotifications);
    api.Add("GET", "2/user/{me}/notifications/counts", Access::SignedIn, CountNotifications);
    api.Add("PUT", "2/user/{me}/notifications/seen", Access::SignedIn, SeeAll);
    api.Add("PUT", "2/user/{me}/notifications/seen/{notification}", Access::SignedIn, SeeOne);
    api.Add("PUT", "2/user/{me}/devices", Access::SignedIn, AddDevice);
    api.Add("DELETE", "2/user/{me}/devices", Access::SignedIn, RemoveDevice);
}

}

Feature const Notifications{"Notifications", Tables, AddCalls, nullptr};

void Notify(
    Request& request, int64_t userId, std::string const& text, std::string const& target, std::string const& deeplink)
{
    // The sender is whoever makes the request, and userId is the receiver. IsNew is left to its
    // default of 1, which makes the message count as unread.
    request.Db.Execute(
        "INSERT INTO Notifications (UserId, SenderId, Time, Body, TargetType, Deeplink) VALUES (?, ?, ?, ?, ?, ?)",
        userId, request.UserId, UnixNow(), text, target, deeplink);
}

}
