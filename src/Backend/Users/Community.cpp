#include "Backend/Users/Community.h"

#include "Backend/Social/Notifications.h"
#include "Backend/Time.h"
#include "Backend/Users/Users.h"
#include "Backend/Users/UserRights.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

// One row for each direction. Friendship stands in both.
constexpr char const* Tables = R"(
    CREATE TABLE IF NOT EXISTS Relations (
        UserId INTEGER, TargetId INTEGER, IsFriend INTEGER DEFAULT 0, IsFollowed INTEGER DEFAULT 0, IsFavorite INTEGER DEFAULT 0,
        HasRequested INTEGER DEFAULT 0, IsBlocked INTEGER DEFAULT 0, PRIMARY KEY (UserId, TargetId)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS RelationsByTarget ON Relations (TargetId);
    CREATE VIEW IF NOT EXISTS Blockers AS -- Of the caller. All that tells of golfers' rounds leaves them out.
        SELECT UserId FROM Relations WHERE TargetId = caller() AND IsBlocked;
    -- The golfers whose profile shows the caller all that it has: the caller, friends, stars and businesses.
    CREATE VIEW IF NOT EXISTS OpenProfiles AS
        SELECT Id AS UserId FROM Users WHERE Id NOT IN Blockers AND (Id = caller()
            OR EXISTS (SELECT 1 FROM Relations WHERE UserId = caller() AND TargetId = Id AND IsFriend)
            OR EXISTS (SELECT 1 FROM json_each(Record, '$.Privileges')
                WHERE value ->> 'name' IN ('SPECIAL_USER', 'BUSINESS_USER', 'SPECIAL_BUSINESS_USER')));
    CREATE VIEW IF NOT EXISTS Companions AS -- Whose news the caller gets: friends and followed golfers.
        SELECT TargetId AS UserId FROM Relations WHERE UserId = caller() AND (IsFriend OR IsFollowed) AND NOT IsBlocked
            AND EXISTS (SELECT 1 FROM OpenProfiles WHERE OpenProfiles.UserId = TargetId);
    CREATE TABLE IF NOT EXISTS FriendRequests (
        FromId INTEGER, ToId INTEGER, Status TEXT, Time INTEGER, PRIMARY KEY (FromId, ToId)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS FriendRequestsByReceiver ON FriendRequests (ToId);
)";

constexpr size_t MostSuggestions = 20;
constexpr char FriendRequestText[] = "wants to be your friend";

void Set(Database& database, std::string const& member, bool value, int64_t userId, int64_t targetId)
{
    database.Execute("INSERT OR IGNORE INTO Relations (UserId, TargetId) VALUES (?, ?)", userId, targetId);
    database.Execute(
        ("UPDATE Relations SET " + member + " = ? WHERE UserId = ? AND TargetId = ?").c_str(), value, userId, targetId);
}

void SetFriends(Database& database, bool areFriends, int64_t userId, int64_t targetId)
{
    for (auto const& [from, to] : {std::pair(userId, targetId), std::pair(targetId, userId)}) {
        Set(database, "IsFriend", areFriends, from, to);
        Set(database, "HasRequested", false, from, to);
        if (areFriends)
            continue;
        Set(database, "IsFavorite", false, from, to); // Only friends are favourites.
        TakeBack(database, from, to, FriendRequestText);
    }
}

Answer GetCommunity(Request& request)
{
    int64_t const ownerId = GolferWithOpenProfile(request);
    bool const isOwn = ownerId == request.UserId;
    JsonArray community;
    // Those who follow or ask the owner belong to it too.
    for (Row const& row :
        request.Db.Select("SELECT TargetId FROM Relations WHERE UserId = ? UNION "
                          "SELECT UserId FROM Relations WHERE TargetId = ? AND (IsFollowed OR HasRequested)",
            ownerId, ownerId)) {
        JsonObject user = ShowUser(request, row.Int("TargetId"));
        JsonObject relation = ShowRelation(request.Db, ownerId, row.Int("TargetId"));
        // Others see who a golfer's friends and followers are, and nothing else.
        for (char const* name : {"IsFavorite", "HasFriendRequest", "HasRequestedMyFriendship"})
            relation[name] = isOwn && Flag(relation, name);
        bool const isRelated =
            Flag(relation, "IsFriend") || Flag(relation, "IsFollowed") || Flag(relation, "IsFollower");
        Merge(user, relation);
        if (isOwn || isRelated)
            community.push_back(std::move(user));
    }
    return community;
}

Answer GetBlocks(Request& request)
{
    JsonArray blocks;
    for (Row const& row :
        request.Db.Select("SELECT TargetId FROM Relations WHERE IsBlocked AND UserId = ?", request.UserId))
        blocks.push_back(
            JsonObject{{"UserId", request.UserId}, {"TargetUserId", row.Int("TargetId")}, {"Status", "block"}});
    return blocks;
}

// The last request of each pair, with what has become of it.
void NoteRequest(Database& database, int64_t fromId, int64_t toId, char const* status)
{
    database.Execute("INSERT OR REPLACE INTO FriendRequests VALUES (?, ?, ?, ?)", fromId, toId, status, UnixNow());
}

// Ends a request that waits, with its notification.
void EndRequest(Database& database, int64_t fromId, int64_t toId, char const* status)
{
    if (!Flag(ShowRelation(database, fromId, toId), "HasFriendRequest"))
        return;
    Set(database, "HasRequested", false, fromId, toId);
    NoteRequest(database, fromId, toId, status);
    TakeBack(database, fromId, toId, FriendRequestText);
}

Answer GetRequests(Request& request)
{
    std::string const direction = request.QueryText("direction");
    std::string const status = request.QueryText("status");
    JsonArray users;
    for (Row const& row :
        request.Db.Select("SELECT CASE FromId WHEN ?1 THEN ToId ELSE FromId END AS OtherId FROM FriendRequests "
                          "WHERE ((FromId = ?1 AND ?2 <> 'Incoming') OR (ToId = ?1 AND ?2 <> 'Outgoing')) "
                          "AND ?3 IN ('', 'All', Status) AND Time >= ?4 ORDER BY Time DESC",
            request.UserId, direction, status, request.QueryNumber("after", 0)))
        users.push_back(ShowUser(request, row.Int("OtherId")));
    return users;
}

Answer GetCommonFriends(Request& request)
{
    JsonArray friends;
    for (Row const& row : request.Db.Select(
             "SELECT own.TargetId FROM Relations own JOIN Relations other ON other.TargetId = own.TargetId "
             "WHERE own.IsFriend AND other.IsFriend AND own.UserId = ? AND other.UserId = ?",
             request.UserId, request.Id("other")))
        friends.push_back(ShowCompactUser(request, row.Int("TargetId")));
    return friends;
}

// Of the golfers given by their ids, those whom the caller could ask for friendship.
Answer Suggest(Request& request, std::vector<int64_t> const& candidates)
{
    JsonArray users;
    for (int64_t const userId : candidates) {
        JsonObject const user = ReadUser(request.Db, userId);
        JsonObject const relation = ShowRelation(request.Db, request.UserId, userId);
        bool const isKnown = Flag(relation, "IsFriend") || Flag(relation, "HasFriendRequest")
            || Flag(relation, "HasRequestedMyFriendship") || HasBlocked(request.Db, request.UserId, userId);
        if (isKnown || userId == request.UserId || !MayApproach(request, userId, Approach::Befriend)
            || !List(user, "Privileges").empty())
            continue;
        users.push_back(ShowCompactUser(request, userId));
        if (users.size() == MostSuggestions)
            break;
    }
    return users;
}

// Friends of friends, the best connected first.
Answer GetSuggestions(Request& request)
{
    return Suggest(request,
        request.Db.SelectInts(
            "SELECT theirs.TargetId FROM Relations own JOIN Relations theirs ON theirs.UserId = own.TargetId "
            "WHERE own.IsFriend AND theirs.IsFriend AND own.UserId = ? "
            "GROUP BY theirs.TargetId ORDER BY count(*) DESC, theirs.TargetId",
            request.UserId));
}

Answer GetClubSuggestions(Request& request)
{
    int64_t const clubId = Integer(ReadUser(request.Db, request.UserId), "HomeClubId");
    return Suggest(request,
        request.Db.SelectInts(
            "SELECT Id FROM Users WHERE ?1 > 0 AND json_extract(Record, '$.HomeClubId') = ?1 ORDER BY Id", clubId));
}

Answer ChangeRelation(Request& request)
{
    Database& db = request.Db;
    int64_t const userId = request.UserId;
    int64_t const targetId = request.Id("target");
    std::string const& action = request.PathText("action");
    if (targetId == userId)
        throw Refusal::BadInput("A golfer has no relation to themselves");
    ReadUser(db, targetId);
    JsonObject const before = ShowRelation(db, userId, targetId);
    JsonObject const theirsBefore = ShowRelation(db, targetId, userId);
    std::string const profile = "corvelapp://profile/" + std::to_string(userId);

    if (action == "request" && !MayApproach(request, targetId, Approach::Befriend))
        throw Refusal::Forbidden("This golfer takes no requests");
    bool const isAsked = Flag(before, "HasRequestedMyFriendship");
    if (action == "accept" || (action == "request" && isAsked)) { // Two golfers who ask each other are friends.
        if (!isAsked && !Flag(before, "IsFriend"))
            throw Refusal(409, 10001, -1, "This golfer doesn't ask any more");
        SetFriends(db, /*areFriends=*/true, userId, targetId);
        if (!Flag(before, "IsFriend")) {
            NoteRequest(db, targetId, userId, "Accepted");
            SeeNotification(db, targetId, userId, FriendRequestText);
            Notify(request, targetId, "accepted your friend request", "profile", profile,
                {.Setting = "AcceptedFriendRequest"});
        }
    } else if (action == "request") {
        if (!Flag(before, "IsFriend") && !Flag(before, "HasFriendRequest")) {
            Set(db, "HasRequested", true, userId, targetId);
            NoteRequest(db, userId, targetId, "Waiting");
            TakeBack(db, userId, targetId, FriendRequestText); // An old one would offer the same again.
            Notify(request, targetId, FriendRequestText, "friends", profile, {.Setting = "FriendRequest"});
        }
    } else if (action == "cancel") {
        EndRequest(db, userId, targetId, "Canceled");
    } else if (action == "reject") {
        EndRequest(db, targetId, userId, "Declined");
    } else if (action == "remove") {
        SetFriends(db, /*areFriends=*/false, userId, targetId);
    } else if (action == "follow" || action == "unfollow") {
        if (action == "follow" && !MayApproach(request, targetId, Approach::Follow))
            throw Refusal::Forbidden("This golfer takes no followers");
        Set(db, "IsFollowed", action == "follow", userId, targetId);
        if (action == "follow" && !Flag(before, "IsFollowed"))
            Notify(request, targetId, "follows you", "profile", profile, {.Setting = "NewFollower"});
    } else if (action == "block" || action == "unblock") {
        Set(db, "IsBlocked", action == "block", userId, targetId);
        if (action == "block") {
            EndRequest(db, userId, targetId, "Canceled");
            EndRequest(db, targetId, userId, "Declined");
        }
    } else if (action == "favorite" || action == "unfavorite") {
        Set(db, "IsFavorite", action == "favorite", userId, targetId);
    } else {
        throw Refusal::NotFound(action);
    }
    if (ShowRelation(db, targetId, userId) != theirsBefore)
        ReportHappening(request, targetId, "Relationship");
    ReportHappening(request, userId, "Relationship");
    db.Execute("DELETE FROM Relations WHERE ((UserId = ?1 AND TargetId = ?2) OR (UserId = ?2 AND TargetId = ?1)) "
               "AND NOT (IsFriend OR IsFollowed OR IsFavorite OR HasRequested OR IsBlocked)",
        userId, targetId);

    JsonObject relation = ShowRelation(db, userId, targetId);
    relation["HasRequestedFriendship"] = relation["HasRequestedMyFriendship"];
    relation.erase("HasRequestedMyFriendship");
    return relation;
}

void AddCalls(Api& api)
{
    api.Add("GET", "2/user/{user}/community", Access::SignedIn, GetCommunity);
    api.Add("GET", "2/user/{me}/community/blocks", Access::SignedIn, GetBlocks);
    api.Add("GET", "2/user/{me}/community/requests", Access::SignedIn, GetRequests);
    api.Add("GET", "3/user/{me}/common-friends/{other}", Access::SignedIn, GetCommonFriends);
    api.Add("GET", "3/user/{me}/community/suggestions", Access::SignedIn, GetSuggestions);
    api.Add("GET", "3/user/{me}/homeclub/suggestions", Access::SignedIn, GetClubSuggestions);
    api.Add("POST", "2/user/{me}/relationship/{target}/{action}", Access::SignedIn, ChangeRelation);
}

// Golfers of one country often know each other. The relations of some are given, so that every case can be seen.
void AddWorld(World& world)
{
    Database& db = world.Db;
    auto const golfers = db.Select("SELECT Id, Record FROM Users ORDER BY Id");
    for (size_t i = 0; i < golfers.size(); ++i) {
        for (size_t j = 0; j < i; ++j) {
            bool const areNeighbours =
                Text(Parse(golfers[i].Text("Record")), "Country") == Text(Parse(golfers[j].Text("Record")), "Country");
            if (world.Chance(areNeighbours ? 0.35 : 0.05))
                SetFriends(db, /*areFriends=*/true, golfers[i].Int("Id"), golfers[j].Int("Id"));
        }
    }
    for (Json const& relation : world.ReadList("relations.json")) {
        auto const find = [&](char const* name) {
            return db.SelectInt("SELECT Id FROM Users WHERE Email = ?", Text(relation, name));
        };
        int64_t const from = find("From");
        int64_t const to = find("To");
        SetFriends(db, Flag(relation, "IsFriend"), from, to);
        for (char const* member : {"IsFollowed", "IsFavorite", "HasRequested", "IsBlocked"}) {
            if (Flag(relation, member))
                Set(db, member, true, from, to);
        }
        if (Flag(relation, "HasRequested"))
            NoteRequest(db, from, to, "Waiting");
    }
}

}

extern Feature const Community{"Community", Tables, AddCalls, AddWorld};

JsonObject ShowRelation(Database& database, int64_t userId, int64_t targetId)
{
    char const* const sql =
        "SELECT IsFriend, IsFollowed, IsFavorite, HasRequested FROM Relations WHERE UserId = ? AND TargetId = ?";
    Row const own = database.SelectOne(sql, userId, targetId);
    Row const theirs = database.SelectOne(sql, targetId, userId);
    return {{"IsFriend", own.Flag("IsFriend")}, {"IsFollowed", own.Flag("IsFollowed")},
        {"IsFollower", theirs.Flag("IsFollowed")}, {"IsFavorite", own.Flag("IsFavorite")},
        {"HasFriendRequest", own.Flag("HasRequested")}, {"HasRequestedMyFriendship", theirs.Flag("HasRequested")}};
}

bool HasBlocked(Database& database, int64_t userId, int64_t targetId)
{
    return database.SelectInt("SELECT IsBlocked FROM Relations WHERE UserId = ? AND TargetId = ?", userId, targetId)
        != 0;
}

void LeaveCommunity(Request& request)
{
    Database& db = request.Db;
    for (int64_t const userId : db.SelectInts("SELECT UserId FROM Relations WHERE TargetId = ?1 "
                                              "UNION SELECT TargetId FROM Relations WHERE UserId = ?1",
             request.UserId)) {
        TakeBack(db, request.UserId, userId, FriendRequestText);
        ReportHappening(request, userId, "Relationship");
    }
    db.Execute("DELETE FROM Relations WHERE UserId = ?1 OR TargetId = ?1", request.UserId);
    db.Execute("DELETE FROM FriendRequests WHERE FromId = ?1 OR ToId = ?1", request.UserId);
}

}
