#include "Backend/Social/Notifications.h"

#include "Backend/Courses/Courses.h"
#include "Backend/Time.h"
#include "Backend/Users/Users.h"
#include "Backend/Users/UserRights.h"
#include "Backend/World.h"
#include "Core/Mailbox.h"

namespace Lark::Backend {

namespace {

constexpr char const* Tables = R"(
    CREATE TABLE IF NOT EXISTS Notifications (
        Id INTEGER PRIMARY KEY, UserId INTEGER NOT NULL, SenderId INTEGER NOT NULL, Time INTEGER, IsNew INTEGER DEFAULT 1,
        Body TEXT, TargetType TEXT, Deeplink TEXT, RoundId INTEGER DEFAULT 0, Reaction TEXT DEFAULT '');
    CREATE INDEX IF NOT EXISTS NotificationsOfUsers ON Notifications (UserId);
    -- Without those of a round that has since been deleted or made private.
    CREATE VIEW IF NOT EXISTS ShownNotifications AS SELECT * FROM Notifications WHERE RoundId = 0
        OR EXISTS (SELECT 1 FROM GameRounds JOIN VisibleGames USING (GameId) WHERE GameRounds.RoundId = Notifications.RoundId);
    CREATE TABLE IF NOT EXISTS Devices (
        Token TEXT PRIMARY KEY, Provider TEXT, UserId INTEGER) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS DevicesOfUsers ON Devices (UserId);
)";

constexpr int64_t Week = 7 * 86400;

constexpr std::pair<std::string_view, char const*> GermanTexts[] = {
    {"wants to be your friend", "möchte mit dir befreundet sein"},
    {"accepted your friend request", "hat deine Freundschaftsanfrage angenommen"},
    {"follows you", "folgt dir"},
    {"liked your post", "gefällt dein Beitrag"},
    {"liked your comment", "gefällt dein Kommentar"},
    {"commented on your post", "hat deinen Beitrag kommentiert"},
    {"replied to your comment", "hat auf deinen Kommentar geantwortet"},
    {"liked your round", "gefällt deine Runde"},
    {"commented on your round", "hat deine Runde kommentiert"},
    {"also commented on a post", "hat einen Beitrag ebenfalls kommentiert"},
    {"named you in a comment", "hat dich in einem Kommentar erwähnt"},
    {"joined a challenge that you are in", "macht bei einer deiner Challenges mit"},
    {"started the round", "hat eine Runde begonnen:"},
    {"finished the round", "hat eine Runde beendet:"},
    {"finished under par in", "hat unter Par gespielt:"},
    {"broke 80 for the first time in", "hat zum ersten Mal unter 80 gespielt:"},
    {"broke 90 for the first time in", "hat zum ersten Mal unter 90 gespielt:"},
    {"broke 100 for the first time in", "hat zum ersten Mal unter 100 gespielt:"},
    {"made a hole in one in", "hat ein Hole-in-one gespielt:"},
    {"made an eagle or better in", "hat ein Eagle oder besser gespielt:"},
    {"made a birdie in", "hat ein Birdie gespielt:"},
    {"made a triple bogey in", "hat ein Triple-Bogey gespielt:"},
    {"made a quadruple bogey in", "hat ein Quadruple-Bogey gespielt:"},
    {"needed four putts on a green in", "hat vier Putts auf einem Grün gebraucht:"},
    {"wants to chat with you", "möchte mit dir chatten"},
    {"deleted your chat", "hat euren Chat gelöscht"},
    {"started a group chat with you", "hat einen Gruppenchat mit dir begonnen"},
    {"added you to a group", "hat dich zu einer Gruppe hinzugefügt"},
    {"removed you from a group", "hat dich aus einer Gruppe entfernt"},
    {"added a member to your group", "hat deiner Gruppe ein Mitglied hinzugefügt"},
    {"left your group", "hat deine Gruppe verlassen"},
    {"made you an admin of a group", "hat dich zum Admin einer Gruppe gemacht"},
    {"took away your admin rights in a group", "hat dir die Adminrechte in einer Gruppe entzogen"},
    {"renamed your group", "hat deine Gruppe umbenannt"},
    {"changed the picture of your group", "hat das Bild deiner Gruppe geändert"},
    {"deleted your group", "hat deine Gruppe gelöscht"},
    {"added you to the round", "hat dich für diese Runde eingetragen:"},
    {"no longer plays in: ", "spielt nicht mehr mit: "}, // The name of the game follows.
    {"has left, and made you the organiser of: ", "ist ausgestiegen und übergibt dir die Spielleitung von: "},
    {"has called off: ", "hat abgesagt: "},
    {"has called off a round of: ", "hat eine Runde abgesagt von: "},
};

// Texts are kept in English. Those without a translation stay so.
std::string Translate(std::string const& text, std::string const& language)
{
    if (language == "de") {
        for (auto const& [english, german] : GermanTexts) {
            if (english == text || (english.ends_with(' ') && text.starts_with(english)))
                return german + text.substr(english.size());
        }
    }
    return text;
}

Json ShowRound(Request& request, int64_t roundId)
{
    Row const round =
        request.Db.SelectOne("SELECT CourseId, json_extract(Record, '$.Name') AS Name FROM GameRounds "
                             "JOIN VisibleGames USING (GameId) JOIN Games ON Games.Id = GameId WHERE RoundId = ?",
            roundId);
    if (!round)
        return nullptr;
    return JsonObject{{"Id", roundId}, {"Name", round.Text("Name")}, {"CourseId", round.Int("CourseId")},
        {"CourseName", ShowCourse(request.Db, round.Int("CourseId"), CourseDetail::Summary).at("CourseName")}};
}

JsonObject ShowHead(char const* type)
{
    return {{"InAppNotificationId", ""}, {"Timestamp", 0}, {"IsNew", false}, {"Body", ""}, {"TargetType", type}};
}

// Newest first, with heads and one place for an ad between them.
Answer GetNotifications(Request& request)
{
    constexpr std::size_t AdPlace = 12;
    std::string const language = ReadLanguage(request);
    JsonArray notifications;
    std::string head;
    for (Row const& row :
        request.Db.Select("SELECT Id, SenderId, Time, IsNew, Body, TargetType, Deeplink, RoundId, Reaction "
                          "FROM ShownNotifications WHERE UserId = ? ORDER BY Time DESC, Id DESC LIMIT 200",
            request.UserId)) {
        char const* const wanted = row.Int("Time") > UnixNow() - Week ? "headersevendays" : "headerearly";
        if (head != wanted)
            notifications.push_back(ShowHead(wanted));
        head = wanted;
        notifications.push_back(JsonObject{{"InAppNotificationId", row.Text("Id")}, {"Timestamp", row.Int("Time")},
            {"IsNew", row.Flag("IsNew")}, {"Reaction", row.Text("Reaction")},
            {"Sender", ShowUser(request, row.Int("SenderId"))}, {"Round", ShowRound(request, row.Int("RoundId"))},
            {"Body", Translate(row.Text("Body"), language)}, {"ShoutOutIcon", ""}, {"Preview", ""},
            {"Deeplink", row.Text("Deeplink")}, {"TargetType", row.Text("TargetType")}});
    }
    if (!notifications.empty())
        notifications.insert(notifications.begin() + std::min(notifications.size(), AdPlace), ShowHead("ad"));
    return notifications;
}

Answer CountNotifications(Request& request)
{
    return JsonObject{{"Unread",
        request.Db.SelectInt("SELECT count(*) FROM ShownNotifications WHERE IsNew AND UserId = ?", request.UserId)}};
}

Answer SeeAll(Request& request)
{
    request.Db.Execute("UPDATE Notifications SET IsNew = 0 WHERE UserId = ?", request.UserId);
    return {};
}

Answer SeeOne(Request& request)
{
    request.Db.Execute(
        "UPDATE Notifications SET IsNew = 0 WHERE UserId = ? AND Id = ?", request.UserId, request.Id("notification"));
    return {};
}

// Where pushes would go. A phone has one owner at a time.
Answer AddDevice(Request& request)
{
    Json const device = request.Body();
    std::string const token = Text(device, "Token");
    if (token.empty())
        throw Refusal::BadInput("A device needs a token");
    request.Db.Execute(
        "INSERT OR REPLACE INTO Devices VALUES (?, ?, ?)", token, Text(device, "Provider"), request.UserId);
    return {};
}

Answer RemoveDevice(Request& request)
{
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

std::string LinkToProfile(int64_t userId) { return "corvelapp://profile/" + std::to_string(userId); }

// Requests that wait, and what notifications.json tells.
void AddWorld(World& world)
{
    Database& db = world.Db;
    for (Row const& row : db.Select("SELECT FromId, ToId, Time FROM FriendRequests WHERE Status = 'Waiting'"))
        db.Execute("INSERT INTO Notifications (UserId, SenderId, Time, Body, TargetType, Deeplink) "
                   "VALUES (?, ?, ?, 'wants to be your friend', 'friends', ?)",
            row.Int("ToId"), row.Int("FromId"), row.Int("Time"), LinkToProfile(row.Int("FromId")));
    for (Json const& notification : world.ReadList("notifications.json")) {
        auto const find = [&](char const* name) {
            return db.SelectInt("SELECT Id FROM Users WHERE Email = ?", Text(notification, name));
        };
        int64_t const userId = find("To");
        int64_t const senderId = find("From");
        int64_t const time = UnixNow() - Integer(notification, "HoursAgo") * 3600;
        int64_t roundId = 0;
        if (Text(notification, "Target") == "round")
            roundId = db.SelectInt("SELECT RoundId FROM UserRounds WHERE UserId = ? AND StartTime < ? "
                                   "ORDER BY StartTime DESC",
                userId, time);
        db.Execute("INSERT INTO Notifications (UserId, SenderId, Time, IsNew, Body, TargetType, Deeplink, RoundId, "
                   "Reaction) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)",
            userId, senderId, time, Flag(notification, "IsNew"), Text(notification, "Body"),
            Text(notification, "Target"),
            roundId ? "corvelapp://leaderboards/" + std::to_string(roundId) : LinkToProfile(senderId), roundId,
            Text(notification, "Reaction"));
    }
}

}

extern Feature const Notifications{"Notifications", Tables, AddCalls, AddWorld};

void Notify(Request& request, int64_t userId, std::string const& text, std::string const& target,
    std::string const& deeplink, NotificationDetails const& details)
{
    if (userId == request.UserId || !MayApproach(request, userId, Approach::Notify))
        return;
    bool const isOn = Integer(Member(ReadUser(request.Db, userId), "NotificationSettings"), details.Setting, 1) != 0;
    JsonObject data{{"notificationType", target}, {"deeplink", deeplink}};
    if (details.Listed == Listed::Always || (details.Listed == Listed::IfSwitchedOn && isOn)) {
        // What is said again before it was read replaces the former one.
        request.Db.Execute(
            "DELETE FROM Notifications WHERE IsNew AND UserId = ? AND SenderId = ? AND Body = ? AND Deeplink = ?",
            userId, request.UserId, text, deeplink);
        request.Db.Execute("INSERT INTO Notifications (UserId, SenderId, Time, Body, TargetType, Deeplink, RoundId, "
                           "Reaction) VALUES (?, ?, ?, ?, ?, ?, ?, ?)",
            userId, request.UserId, UnixNow(), text, target, deeplink, details.RoundId, details.Reaction);
        data["inAppNotificationId"] = std::to_string(request.Db.LastId());
    }
    if (!isOn)
        return;
    std::string const push = boost::json::serialize(data);
    for (Row const& device : request.Db.Select("SELECT Token FROM Devices WHERE UserId = ?", userId))
        request.WhenDone.emplace_back(
            [push, token = device.Text("Token")] { Mailbox::Send(Mailbox::SharedPath(token), push); });
}

void TakeBack(
    Database& database, int64_t senderId, int64_t userId, std::string const& text, std::string const& onlyDeeplink)
{
    database.Execute("DELETE FROM Notifications WHERE UserId = ? AND SenderId = ? AND Body = ? AND ? IN ('', Deeplink)",
        userId, senderId, text, onlyDeeplink);
}

void ForgetNews(Database& database, int64_t userId, std::string const& deeplink)
{
    database.Execute("DELETE FROM Notifications WHERE UserId = ? AND Deeplink = ?", userId, deeplink);
}

void ForgetInvitations(Database& database, int64_t userId)
{
    database.Execute("DELETE FROM Notifications WHERE UserId = ? AND Body = 'added you to the round' AND NOT EXISTS ("
                     "SELECT 1 FROM PlayedRounds AS Round WHERE HasGroup "
                     "AND (Round.UserId, Round.RoundId) = (Notifications.UserId, Notifications.RoundId))",
        userId);
}

void SeeNotification(Database& database, int64_t senderId, int64_t userId, std::string const& text)
{
    database.Execute(
        "UPDATE Notifications SET IsNew = 0 WHERE UserId = ? AND SenderId = ? AND Body = ?", userId, senderId, text);
}

void ReportHappening(Request& request, int64_t userId, std::string const& happening)
{
    request.Events.emplace_back(
        userId, "happening", boost::json::serialize(JsonObject{{"What", happening}}), request.SessionKey);
}

}
