/*
 * Keeps who befriends, follows, favours, asks or blocks whom, and shows and changes it for
 * clients. What one golfer has set towards another stands in the row (golfer, other), so
 * ShowRelation joins the rows of both directions into one view. ChangeRelation reads that view
 * first, decides by it, writes through Set and SetFriends, and then drops rows that say nothing
 * any more. GetCommunity counts on that clean-up, because it takes any row of the owner as a sign
 * of a relation. AddWorld fills the table through the same two setters.
 */
#include "Backend/Community.h"

#include "Backend/Notifications.h"
#include "Backend/Users.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

// One row for each direction. Friendship stands in both.
constexpr char const* Tables = R"(
    CREATE TABLE IF NOT EXISTS Relations (
        UserId INTEGER, TargetId INTEGER, IsFriend INTEGER DEFAULT 0, IsFollowed INTEGER DEFAULT 0, IsFavorite INTEGER DEFAULT 0,
        HasRequested INTEGER DEFAULT 0, IsBlocked INTEGER DEFAULT 0, PRIMARY KEY (UserId, TargetId)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS RelationsByTarget ON Relations (TargetId);
)";

// The column name becomes part of the SQL text, since a placeholder can't stand for a name. So
// pass a fixed name from the code and never text from a client.
void Set(Database& database, std::string const& member, bool value, int64_t userId, int64_t targetId)
{
    // An UPDATE alone would change nothing for a pair without a row. Setting false therefore can
    // leave a row with all flags at 0.
    database.Execute("INSERT OR IGNORE INTO Relations (UserId, TargetId) VALUES (?, ?)", userId, targetId);
    database.Execute(
        ("UPDATE Relations SET " + member + " = ? WHERE UserId = ? AND TargetId = ?").c_str(), value, userId, targetId);
}

// Also clears open requests both ways, whether the friendship begins or ends. Following,
// favourites and blocks stay as they are.
void SetFriends(Database& database, bool areFriends, int64_t userId, int64_t targetId)
{
    for (auto const& [from, to] : {std::pair(userId, targetId), std::pair(targetId, userId)}) {
        Set(database, "IsFriend", areFriends, from, to);
        Set(database, "HasRequested", false, from, to);
    }
}

Answer GetCommunity(Request& request)
{
    int64_t const ownerId = request.Golfer("user");
    bool const isOwn = ownerId == request.UserId;
    // The UNION drops duplicates: a golfer whom the owner follows and who follows back comes once.
    JsonArray community;
    // Who follows or asks the owner belongs to it too.
    for (Row const& row :
        request.Db.Select("SELECT TargetId FROM Relations WHERE UserId = ? UNION "
                          "SELECT UserId FROM Relations WHERE TargetId = ? AND (IsFollowed OR HasRequested)",
            ownerId, ownerId)) {
        JsonObject user = ShowUser(request, row.Int(0));
        JsonObject relation = ShowRelation(request.Db, ownerId, row.Int(0));
        // Others see who a golfer's friends and followers are, and nothing else.
        for (char const* name : {"IsFavorite", "HasFriendRequest", "HasRequestedMyFriendship"})
            relation[name] = isOwn && Flag(relation, name);
        // A row may exist for a favourite, a request or a block alone. Listing such a golfer to
        // others would give it away even with the flags hidden, so they are left out below.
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
    // The caller's own blocks. Who has blocked the caller isn't told.
    JsonArray blocks;
    for (Row const& row :
        request.Db.Select("SELECT TargetId FROM Relations WHERE IsBlocked AND UserId = ?", request.UserId))
        blocks.push_back(JsonObject{{"UserId", request.UserId}, {"TargetUserId", row.Int(0)}, {"Status", "block"}});
    return blocks;
}

Answer ChangeRelation(Request& request)
{
    Database& db = request.Db;
    int64_t const userId = request.UserId;
    int64_t const targetId = request.Id("target");
    std::string const& action = request.PathText("action");
    // Both directions would be the same row here, so asking and being asked couldn't be told
    // apart.
    if (targetId == userId)
        throw Refusal::BadInput("A golfer has no relation to themselves");
    JsonObject const target = ReadUser(db, targetId);
    // Taken before any change, so that the steps below can tell a new relation from a repeated
    // call and notify once.
    JsonObject const before = ShowRelation(db, userId, targetId);
    std::string const name = Text(ReadUser(db, userId), "fullName");
    std::string const profile = "corvelapp://profile/" + std::to_string(userId);

    if (action == "request") {
        if (Text(target, "Status") == "inactive" || Flag(target, "IsTemporary") || HasBlocked(db, targetId, userId))
            throw Refusal::Forbidden("This golfer takes no requests");
        // Two golfers who ask each other are friends.
        if (Flag(before, "HasRequestedMyFriendship")) {
            // If 7 has asked 9 and 9 now asks 7, no second request is stored: both rows become
            // friends and the open request goes.
            SetFriends(db, true, userId, targetId);
        } else if (!Flag(before, "IsFriend") && !Flag(before, "HasFriendRequest")) {
            Set(db, "HasRequested", true, userId, targetId);
            Notify(request, targetId, name + " wants to be your friend", "friends", profile);
        }
    } else if (action == "cancel") {
        Set(db, "HasRequested", false, userId, targetId);
    } else if (action == "accept") {
        // Friends pass too, so a repeated accept succeeds, without a second notification.
        if (!Flag(before, "HasRequestedMyFriendship") && !Flag(before, "IsFriend"))
            throw Refusal::Forbidden("This golfer hasn't asked");
        SetFriends(db, true, userId, targetId);
        if (!Flag(before, "IsFriend"))
            Notify(request, targetId, name + " accepted your friend request", "profile", profile);
    } else if (action == "reject") {
        // The ids are swapped against "cancel": the request to clear stands in the row of the
        // golfer who asked.
        Set(db, "HasRequested", false, targetId, userId);
    } else if (action == "remove") {
        SetFriends(db, false, userId, targetId);
    } else if (action == "follow" || action == "unfollow") {
        Set(db, "IsFollowed", action == "follow", userId, targetId);
        if (action == "follow" && !Flag(before, "IsFollowed"))
            Notify(request, targetId, name + " follows you", "profile", profile);
    } else if (action == "block" || action == "unblock") {
        Set(db, "IsBlocked", action == "block", userId, targetId);
    } else if (action == "favorite" || action == "unfavorite") {
        Set(db, "IsFavorite", action == "favorite", userId, targetId);
    } else {
        throw Refusal::NotFound(action);
    }
    // Set may have left a row with no flag. GetCommunity would list its golfer to the owner as if
    // there were a relation.
    db.Execute("DELETE FROM Relations WHERE NOT (IsFriend OR IsFollowed OR IsFavorite OR HasRequested OR IsBlocked)");

    JsonObject relation = ShowRelation(db, userId, targetId);
    // This call answers the same flag under another key than GetCommunity does.
    relation["HasRequestedFriendship"] = relation["HasRequestedMyFriendship"];
    relation.erase("HasRequestedMyFriendship");
    return relation;
}

void AddCalls(Api& api)
{
    api.Add("GET", "2/user/{user}/community", Access::SignedIn, GetCommunity);
    api.Add("GET", "2/user/{me}/community/blocks", Access::SignedIn, GetBlocks);
    api.Add("POST", "2/user/{me}/relationship/{target}/{action}", Access::SignedIn, ChangeRelation);
}

// Golfers of one country often know each other. The relations of some are given, so that every case can be seen.
void AddWorld(World& world)
{
    Database& db = world.Db;
    auto const golfers = db.Select("SELECT Id, Record FROM Users ORDER BY Id");
    for (size_t i = 0; i < golfers.size(); ++i) {
        // With j below i each pair is drawn once and nobody is paired with themselves: three
        // golfers give (1,0), (2,0) and (2,1).
        for (size_t j = 0; j < i; ++j) {
            bool const areNeighbours =
                Text(Parse(golfers[i].Text(1)), "Country") == Text(Parse(golfers[j].Text(1)), "Country");
            if (world.Chance(areNeighbours ? 0.35 : 0.05))
                SetFriends(db, true, golfers[i].Int(0), golfers[j].Int(0));
        }
    }
    for (Json const& relation : world.ReadList("relations.json")) {
        auto const find = [&](char const* name) {
            return db.SelectOne("SELECT Id FROM Users WHERE Email = ?", Text(relation, name)).Int(0);
        };
        int64_t const from = find("From");
        int64_t const to = find("To");
        // Must come after the random draw, which it overrules, and before the flags below, because
        // it clears HasRequested in both directions. For the same reason a later entry on the same
        // two golfers wipes a request set by an earlier one.
        SetFriends(db, Flag(relation, "IsFriend"), from, to);
        for (char const* member : {"IsFollowed", "IsFavorite", "HasRequested", "IsBlocked"}) {
            if (Flag(relation, member))
                Set(db, member, true, from, to);
        }
    }
}

}

Feature const Community{"Community", Tables, AddCalls, AddWorld};

// Friendship is read from the user's own row alone, which works because SetFriends writes both. If
// 7 follows 9, then (7, 9) shows IsFollowed and (9, 7) shows IsFollower. HasFriendRequest means
// that the user has asked, HasRequestedMyFriendship that the target has. Blocks aren't part of the
// view.
JsonObject ShowRelation(Database& database, int64_t userId, int64_t targetId)
{
    char const* const sql =
        "SELECT IsFriend, IsFollowed, IsFavorite, HasRequested FROM Relations WHERE UserId = ? AND TargetId = ?";
    Row const own = database.SelectOne(sql, userId, targetId);
    Row const theirs = database.SelectOne(sql, targetId, userId);
    return {{"IsFriend", own.Int(0) != 0}, {"IsFollowed", own.Int(1) != 0}, {"IsFollower", theirs.Int(1) != 0},
        {"IsFavorite", own.Int(2) != 0}, {"HasFriendRequest", own.Int(3) != 0},
        {"HasRequestedMyFriendship", theirs.Int(3) != 0}};
}

// One direction: whether userId has blocked targetId. ChangeRelation passes the target first to
// learn whether the caller is blocked.
bool HasBlocked(Database& database, int64_t userId, int64_t targetId)
{
    return database.SelectOne("SELECT IsBlocked FROM Relations WHERE UserId = ? AND TargetId = ?", userId, targetId)
               .Int(0)
        != 0;
}

}
