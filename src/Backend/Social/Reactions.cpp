// Reactions to a player, a team or a group in a round. Their keys are "r5u7", "r5t3" and "r5rg2".

#include <algorithm>
#include <array>

#include <fmt/format.h>

#include "Backend/Games/Games.h"
#include "Backend/Social/Notifications.h"
#include "Backend/Time.h"
#include "Backend/Users/Community.h"
#include "Backend/Users/Users.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

// The primary key lets a user give one subject several types of reaction, but each type once.
// INSERT OR IGNORE relies on this. Without a rowid the rows lie in key order, so a lookup by Key,
// or by Key and UserId, reads neighbouring rows.
constexpr char const* Tables = R"(
    CREATE TABLE IF NOT EXISTS Reactions (
        Key TEXT, UserId INTEGER, Type TEXT, Time INTEGER, PRIMARY KEY (Key, UserId, Type)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS ReactionsOfUsers ON Reactions (UserId);
)";

// PutReaction accepts these names alone. The order matters too, as AddWorld picks by index from
// the front.
constexpr std::array<std::string_view, 7> Types{"like", "clap", "lit", "heart", "laugh", "monkey", "poop"};

struct Subject {
    std::string Key;
    int64_t RoundId = 0;
    // The 0 also switches off the check for blocking and the notification in PutReaction.
    int64_t UserId = 0; // 0 for a team or a group.
    std::string Link() const { return "corvelapp://leaderboards/" + std::to_string(RoundId); }
};

// TakeBack gets this text, the link and the two users to tell which notification is meant, so
// PutReaction and DeleteReaction must pass the same text and link.
constexpr char const* News = "liked your round";

std::string MakeKey(int64_t roundId, std::string const& kind, int64_t id)
{
    return "r" + std::to_string(roundId) + kind + std::to_string(id);
}

// Refuses a key that names nothing, and callers who may not see the round.
Subject ReadSubject(Request const& request)
{
    std::string const& key = request.PathText("key");
    constexpr char Digits[] = "0123456789";
    // The search starts behind the "r". For "r5rg2" kindStart is 2 and idStart is 4, which gives
    // round 5, kind "rg" and id 2. A failed search returns npos, and min turns that into the key's
    // length because substr throws for a start beyond the end.
    size_t const kindStart = std::min(key.find_first_not_of(Digits, 1), key.size());
    size_t const idStart = std::min(key.find_first_of(Digits, kindStart), key.size());
    std::string const kind = key.substr(kindStart, idStart - kindStart);
    // The test for "r" comes first, since substr(1) would throw on an empty key.
    auto const roundId = key.starts_with('r') ? ToNumber(key.substr(1, kindStart - 1)) : std::nullopt;
    auto const id = ToNumber(key.substr(idStart));
    if (!roundId || !id || (kind != "u" && kind != "t" && kind != "rg"))
        throw Refusal::BadInput("This is no key of reactions");
    // The right to see the round is settled before the subject is looked up, so a caller without
    // it doesn't learn who plays there.
    Game const game = ReadGameOfRound(request, *roundId, GameRight::See);
    bool const exists = kind == "u" ? PlayerIds(game.Record).contains(*id)
                                    : std::ranges::any_of(List(game.Record, kind == "t" ? "Teams" : "Groups"),
                                          [&](Json const& item) { return Integer(item, "Id") == *id; });
    if (!exists)
        throw Refusal::NotFound("What is reacted to was");
    // The key is built anew from the parsed numbers, so rows are stored and found under one
    // spelling.
    return {MakeKey(*roundId, kind, *id), *roundId, kind == "u" ? *id : 0};
}

JsonArray TypesOf(Database& database, std::string const& key, int64_t userId)
{
    JsonArray types;
    for (Row const& row :
        database.Select("SELECT Type FROM Reactions WHERE Key = ? AND UserId = ? ORDER BY Time DESC", key, userId))
        types.emplace_back(row.Text("Type"));
    return types;
}

// A type that nobody gave is absent from the totals, not listed with 0, because GROUP BY makes no
// row for it. PutReaction and DeleteReaction call this after their writes, so the answer shows the
// new state.
JsonObject ShowTotals(Request const& request, std::string const& key)
{
    JsonObject totals;
    for (Row const& row :
        request.Db.Select("SELECT Type, count(*) AS Count FROM Reactions WHERE Key = ? GROUP BY Type", key))
        totals[row.Text("Type")] = JsonObject{{"Count", row.Int("Count")}};
    return {{"Key", key}, {"Reactions", std::move(totals)},
        {"Viewer", JsonObject{{"Id", request.UserId}, {"Reactions", TypesOf(request.Db, key, request.UserId)}}}};
}

Answer GetTotals(Request& request) { return ShowTotals(request, ReadSubject(request).Key); }

Answer PutReaction(Request& request)
{
    Subject const subject = ReadSubject(request);
    std::string const& type = request.PathText("type");
    if (std::ranges::find(Types, type) == Types.end())
        throw Refusal::BadInput("There is no such reaction");
    // This comes before the first write, so a refused caller's earlier reactions stay as they
    // were.
    if (subject.UserId && HasBlocked(request.Db, subject.UserId, request.UserId))
        throw Refusal::Forbidden("This golfer takes no reactions");
    // The type being put is spared. A user with "like" and "clap" who puts "like" loses "clap",
    // while "like" keeps its time and counts as old below, so no notification follows.
    if (request.QueryFlag("override"))
        request.Db.Execute(
            "DELETE FROM Reactions WHERE Key = ? AND UserId = ? AND Type <> ?", subject.Key, request.UserId, type);
    bool const isNew = request.Db.Execute(
        "INSERT OR IGNORE INTO Reactions VALUES (?, ?, ?, ?)", subject.Key, request.UserId, type, UnixNow());
    if (isNew && subject.UserId)
        Notify(request, subject.UserId, News, "round", subject.Link(),
            {.Setting = "SocialScorecardReaction", .RoundId = subject.RoundId, .Reaction = type});
    return ShowTotals(request, subject.Key);
}

Answer DeleteReaction(Request& request)
{
    Subject const subject = ReadSubject(request);
    request.Db.Execute("DELETE FROM Reactions WHERE Key = ? AND UserId = ? AND Type = ?", subject.Key, request.UserId,
        request.PathText("type"));
    // The notification's text is the same for every type, so it stands until the user's last
    // reaction to the subject is gone.
    if (TypesOf(request.Db, subject.Key, request.UserId).empty())
        TakeBack(request.Db, request.UserId, subject.UserId, News, subject.Link());
    return ShowTotals(request, subject.Key);
}

// In the order in which they came. The cursor is the time and the id of the last one.
Answer ListReactors(Request& request, std::string const& type)
{
    std::string const key = ReadSubject(request).Key;
    int64_t const limit = request.Limit(25, 100);
    std::vector<int64_t> last = request.QueryNumbers("cursor");
    // Without a cursor this makes (0, 0), which sorts before every real time and user. It also
    // drops surplus numbers, so both can be read below.
    last.resize(2);
    JsonArray reactors;
    PageInfo paging;
    // Each user makes one row, dated by the earliest reaction that matches. Time alone could tie,
    // so the user id decides: after the cursor (100, 5) comes (100, 7). One row beyond the limit
    // is read to learn whether another page follows.
    for (Row const& row : request.Db.Select(
             "SELECT UserId, min(Time) AS Since FROM Reactions WHERE Key = ? AND ? IN ('', Type) GROUP BY UserId "
             "HAVING (Since, UserId) > (?, ?) ORDER BY Since, UserId LIMIT ?",
             key, type, last[0], last[1], limit + 1)) {
        // The surplus row is not shown. As last is updated only after this test, it still holds
        // the last reactor shown, and the next page starts right behind that one.
        if (std::ssize(reactors) == limit) {
            paging.Next = fmt::format("{},{}", last[0], last[1]);
            break;
        }
        last = {row.Int("Since"), row.Int("UserId")};
        JsonObject reactor = ShowCompactUser(request, last[1]);
        // These are all the user's reactions to the subject, even when the list is narrowed to one
        // type.
        reactor["Reactions"] = TypesOf(request.Db, key, last[1]);
        reactors.push_back(std::move(reactor));
    }
    // The cursor plays no part here, so the total is the same on every page.
    auto const total = request.Db.SelectInt(
        "SELECT count(DISTINCT UserId) FROM Reactions WHERE Key = ? AND ? IN ('', Type)", key, type);
    return {std::move(reactors), paging, int(total)};
}

void AddCalls(Api& api)
{
    api.Add("GET", "3/reactions/{key}", Access::SignedIn, GetTotals);
    api.Add("PUT", "3/user/{me}/reaction/{key}/{type}", Access::SignedIn, PutReaction);
    api.Add("DELETE", "3/user/{me}/reaction/{key}/{type}", Access::SignedIn, DeleteReaction);
    api.Add("GET", "3/reactors/{key}", Access::SignedIn, [](Request& request) { return ListReactors(request, ""); });
    api.Add("GET", "3/reactors/{key}/{type}", Access::SignedIn,
        [](Request& request) { return ListReactors(request, request.PathText("type")); });
}

// What the world's notifications tell of, and friends' applause for the rounds of the last month.
void AddWorld(World& world)
{
    Database& db = world.Db;
    // Rows from both queries pass through here, so each must offer RoundId, UserId, SenderId and
    // Time. The second query renames its columns for that.
    auto const add = [&](Row const& row, std::string_view type) {
        db.Execute("INSERT OR IGNORE INTO Reactions VALUES (?, ?, ?, ?)",
            MakeKey(row.Int("RoundId"), "u", row.Int("UserId")), row.Int("SenderId"), type, row.Int("Time"));
    };
    for (Row const& row : db.Select("SELECT * FROM Notifications WHERE RoundId > 0 AND Reaction <> ''"))
        add(row, row.Text("Reaction"));
    // Friends who already have a notification about the round are left out, so that chance adds
    // nothing to what the notifications tell. The fixed order ties each draw of chance to the same
    // row as long as the data is the same.
    for (Row const& row :
        db.Select("SELECT RoundId, UserId, TargetId AS SenderId, FinishTime AS Time FROM FinishedRounds "
                  "JOIN Relations USING (UserId) WHERE IsFriend AND FinishTime > unixepoch() - 30 * 86400 "
                  "AND (RoundId, TargetId) NOT IN (SELECT RoundId, SenderId FROM Notifications WHERE RoundId > 0) "
                  "ORDER BY RoundId, UserId, TargetId")) {
        if (world.Chance(0.4))
            add(row, Types[size_t(world.Int(0, 3))]);
    }
}

}

// A const at namespace level is private to its file unless it is declared extern.
extern Feature const Reactions{"Reactions", Tables, AddCalls, AddWorld};

}
