/*
 * Keeps each golfer as one JSON record in the table Users and answers the calls that read and
 * change it. What a client sends goes through ReadUser, ChangeUser and WriteUser in this order:
 * ChangeUser checks it and derives members in memory, WriteUser stores the whole record and
 * rebuilds the words that the golfer is found by. Members that the server sets, such as consent
 * and pictures, skip ChangeUser. On the way out, ShowUser cuts the record down to what the viewer
 * may see, and ShowCompactUser reshapes the result.
 */
#include "Backend/Users/Users.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <utility>

#include "Core/Folding.h"
#include "Core/Text.h"
#include "Backend/Users/Community.h"
#include "Backend/Content/Media.h"
#include "Backend/Courses/Courses.h"
#include "Backend/Games/Games.h"
#include "Backend/Secrets.h"
#include "Backend/Standard.h"
#include "Backend/Time.h"
#include "Backend/Users/Guests.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

// Account and Email repeat members of the Record so that SQLite can keep them unique, whatever
// their case. Many golfers may have null in them, since UNIQUE doesn't compare nulls; that is why
// WriteUser turns empty texts into null. The indexes on json_extract serve only queries with the
// same expression.
constexpr char const* Tables = R"(
    CREATE TABLE IF NOT EXISTS Users (
        Id INTEGER PRIMARY KEY AUTOINCREMENT,
        Account TEXT UNIQUE COLLATE NOCASE,
        Email TEXT UNIQUE COLLATE NOCASE,
        Password TEXT, -- A hash, or null for golfers who sign in elsewhere.
        Record TEXT NOT NULL);
    CREATE INDEX IF NOT EXISTS UsersOfClubs ON Users (json_extract(Record, '$.HomeClubId'));
    CREATE INDEX IF NOT EXISTS UsersByStatus ON Users (json_extract(Record, '$.Status'));
    -- What golfers are found by: the words of their names, and the end of each from every letter on.
    CREATE TABLE IF NOT EXISTS GolferNames (UserId INTEGER, Word TEXT, PRIMARY KEY (UserId, Word)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS GolfersByName ON GolferNames (Word);
    CREATE TABLE IF NOT EXISTS Triggers (
        UserId INTEGER, Key TEXT, PRIMARY KEY (UserId, Key)) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS UserEvents (
        Id INTEGER PRIMARY KEY, UserId INTEGER, Record TEXT);
    CREATE INDEX IF NOT EXISTS EventsOfUsers ON UserEvents (UserId);
    CREATE TABLE IF NOT EXISTS Reports (
        Id INTEGER PRIMARY KEY, UserId INTEGER, Type TEXT, Target TEXT, Reason TEXT, Time INTEGER);
)";

// What a golfer may change. Everything else is the server's.
constexpr std::array Editable{"firstName", "lastName", "Email", "ContactEmail", "Gender", "Birthday", "Hcp",
    "PlayingHandicap", "CountryId", "StateId", "HomeClubId", "Description", "Subtitle", "Url", "Units", "Language",
    "LastKnownDeviceLanguage", "IsEmailVerified", "CollectStats", "CollectAdvancedStats", "CollectPuttLengthStats",
    "CollectGreenMissStats", "CollectPenaltyStats", "IsHcpSyncEnabled", "EnterBasicStatsForOthers",
    "EnterAdvancedStatsForOthers", "ReceiveNewsletter", "ReceivePartnerOffers", "ReceiveMarketingPushNotifications",
    "OnboardingVersion", "AddToGameAudiencePolicy", "ShoutOutSettings", "NotificationSettings", "DefaultGameConfig"};

// What everybody sees.
constexpr std::array Public{"UserId", "firstName", "lastName", "fullName", "Gender", "HasAvatar", "AvatarUrl",
    "HasCoverImg", "CoverImgUrl", "Country", "CountryId", "CountryCode", "State", "StateId", "Status", "Privileges",
    "Hcp", "HomeClub", "HomeClubId", "IsTemporary", "RegisterDate", "Description", "Subtitle", "Url",
    "AddToGameAudiencePolicy"};

constexpr std::array NotificationLevels{"AcceptedFriendRequest", "AddedToGroup", "AdminRightsGained",
    "AdminRightsRemoved", "Birdie", "ChallengeFriendJoined", "Comment", "CommentSame", "ConversationDeleted",
    "EagleOrBetter", "FriendOnCorvel", "FriendRequest", "GroupDeleted", "GroupIconChanged", "GroupNameChanged",
    "HoleInOne", "LeftGroup", "Like", "NewFollower", "NewMember", "RemovedFromGroup", "RoundEnd", "RoundStart",
    "TaggedPost", "ConversationMessageReceived", "ConversationAddedToGroup", "ConversationMessagingRequestReceived",
    "SocialScorecardReaction", "fourPutts", "TripleBogey", "quadBogey", "UnderPar", "Breaking80", "Breaking90",
    "Breaking100"};

// AddTriggers gives a golfer a row for each of these, and DeleteTrigger takes one away. A key that
// is added here doesn't reach golfers who have got theirs before.
constexpr std::array TriggerKeys{"onboarding_landing", "onboarding_stats_navigation", "onboarding_stats_compare",
    "onboarding_stats_head_to_head", "onboarding_stats_categories", "onboarding_stats_widgets",
    "onboarding_usertournament_individual", "onboarding_usertournament_teams", "onboarding_rvb_landing",
    "onboarding_enterscore_scoring", "onboarding_enterscore_holes", "onboarding_enterscore_leaderboard",
    "onboarding_enterscore_stats", "onboarding_enterscore_gps", "onboarding_coursemap_measure"};

// The record of a golfer who has entered nothing, which is also the pattern for all others.
// ChangeUser compares the type of a new value with the one here and looks up every name of
// Editable, so a name that is missing here would make it throw. A null here means that ChangeUser
// takes any type at first and checks the member by itself later.
JsonObject EmptyRecord()
{
    JsonObject notifications;
    for (char const* name : NotificationLevels)
        notifications[name] = 1;
    JsonObject const noFormat{{"Id", 0}};
    return {
        {"UserId", 0},
        {"Account", ""},
        {"firstName", ""},
        {"lastName", ""},
        {"fullName", ""},
        {"Email", ""},
        {"ContactEmail", ""},
        {"Gender", 0},
        {"HasAvatar", false},
        {"AvatarUrl", ""},
        {"HasCoverImg", false},
        {"CoverImgUrl", "defaults/default_cover_1.jpg"},
        {"Country", ""},
        {"CountryId", 0},
        {"CountryCode", ""},
        {"State", ""},
        {"StateId", 0},
        {"Status", ""},
        {"Privileges", JsonArray()},
        {"Birthday", nullptr},
        {"Hcp", -54.0},
        {"HomeClub", ""},
        {"HomeClubId", -1},
        {"IsTemporary", false},
        {"TermsExpired", false},
        {"Round", nullptr},
        {"PlayingHandicap", nullptr},
        {"IsEmailVerified", false},
        {"RegisterDate", ToIso(UnixNow())},
        {"Description", ""},
        {"Subtitle", ""},
        {"Url", ""},
        {"Units", "metric"},
        {"Language", "automatic"},
        {"LastKnownDeviceLanguage", "en"},
        {"HideAds", false},
        {"AddToGameAudiencePolicy", "everyone"},
        {"CollectStats", true},
        {"CollectAdvancedStats", false},
        {"CollectPuttLengthStats", false},
        {"CollectGreenMissStats", false},
        {"CollectPenaltyStats", false},
        {"IsHcpSyncEnabled", false},
        {"EnterBasicStatsForOthers", true},
        {"EnterAdvancedStatsForOthers", false},
        {"OnboardingVersion", 0},
        {"ReceiveNewsletter", false},
        {"ReceivePartnerOffers", false},
        {"ReceiveMarketingPushNotifications", false},
        {"ShoutOutSettings",
            JsonObject{{"Course", true}, {"Round", true}, {"Hole", true}, {"Season", true}, {"Other", true}}},
        {"NotificationSettings", notifications},
        {"DefaultGameConfig", JsonObject{{"PrimaryConfig", noFormat}, {"SecondaryConfig", noFormat}}},
    };
}

void RefuseUnless(bool isFine, std::string const& what)
{
    if (!isFine)
        throw Refusal::BadInput(what);
}

// Ids without a golfer are left out; ShowUser alone would refuse the whole list because of one of
// them.
Answer GetUsers(Request& request)
{
    JsonArray users;
    for (int64_t const id : request.QueryNumbers("ids")) {
        if (request.Db.Exists("SELECT 1 FROM Users WHERE Id = ?", id))
            users.push_back(ShowUser(request, id));
    }
    return users;
}

// An id of 0 means that nobody was found. A golfer who has blocked the caller is treated like that
// too, so the answer doesn't tell the two cases apart. Case doesn't matter, by the collation of
// the column.
Answer GetUserByEmail(Request& request)
{
    std::string const address = request.PathText("address");
    int64_t id = request.Db.SelectInt("SELECT Id FROM Users WHERE Email = ?", address);
    if (HasBlocked(request.Db, id, request.UserId))
        id = 0; // As in the search by name.
    if (id == 0)
        id = FindGuest(request.Db, address, request.QueryText("firstName"));
    if (id == 0)
        throw Refusal::NotFound("A golfer with this address was");
    return ShowUser(request, id);
}

// ChangeUser works on the copy in memory, so a refused request leaves the stored record as it was.
Answer PatchUser(Request& request)
{
    JsonObject record = ReadUser(request.Db, request.UserId);
    // Has to be read before ChangeUser overwrites the record in place. Clients may send a handicap
    // that is the same as before; FollowHandicap is then not called.
    double const formerHandicap = Real(record, "Hcp");
    ChangeUser(request.Db, record, request.Body());
    WriteUser(request.Db, request.UserId, record);
    if (double const handicap = Real(record, "Hcp"); handicap != formerHandicap)
        FollowHandicap(request.Db, request.UserId, formerHandicap, handicap);
    return ShowUser(request, request.UserId);
}

// In Relations, UserId is the golfer who follows and TargetId the one who is followed, so the two
// counts differ only in that column. Phone and LinkedCourses aren't in EmptyRecord, hence Text and
// List for them: at() would throw for a record without them.
Answer GetExtra(Request& request)
{
    Database& db = request.Db;
    int64_t const userId = request.Golfer("user");
    JsonObject const record = ReadUser(db, userId);
    JsonObject const relation = ShowRelation(db, request.UserId, userId);
    PlayedPlaces const places = CountPlayedPlaces(db, userId);
    return JsonObject{
        {"ProfileDescription", record.at("Description")},
        {"ProfileSubtitle", record.at("Subtitle")},
        {"ProfileURL", record.at("Url")},
        {"Phone", Text(record, "Phone")},
        {"LinkedCourses", List(record, "LinkedCourses")},
        {"RoundCount", db.SelectInt("SELECT count(*) FROM FinishedRounds WHERE UserId = ?", userId)},
        {"FollowingCount", db.SelectInt("SELECT count(*) FROM Relations WHERE IsFollowed AND UserId = ?", userId)},
        {"FollowersCount", db.SelectInt("SELECT count(*) FROM Relations WHERE IsFollowed AND TargetId = ?", userId)},
        {"FriendsCount", db.SelectInt("SELECT count(*) FROM Relations WHERE IsFriend AND UserId = ?", userId)},
        {"PlayedCourseCount", places.Courses},
        {"PlayedCountryCount", places.Countries},
        {"HasRequestedMyFriendship", relation.at("HasRequestedMyFriendship")},
        {"HasFriendRequest", relation.at("HasFriendRequest")},
        {"IsFriend", relation.at("IsFriend")},
    };
}

// An event whose EndDate is missing or can't be read counts as ended. If all have ended, FocusId
// stays empty. With the rounds of AddEvents, the focus is on the middle one until 20:00 UTC of its
// day, and on the last one after that.
Answer GetEvents(Request& request)
{
    JsonArray events;
    PageInfo paging;
    int64_t const now = UnixNow();
    for (Row const& row :
        request.Db.Select("SELECT Record FROM UserEvents WHERE UserId = ? ORDER BY Id", request.Golfer("user"))) {
        JsonObject event = row.Object("Record");
        for (char const* name : {"LogoURL", "CoverURL"})
            event[name] = request.Address(Text(event, name));
        // The list opens at the next event that hasn't ended.
        if (paging.FocusId.empty() && FromIso(Text(event, "EndDate")).value_or(0) > now)
            paging.FocusId = std::to_string(Integer(event, "RoundId"));
        events.push_back(std::move(event));
    }
    // Has to be counted before the list is moved into the answer.
    int const count = int(events.size());
    return {std::move(events), paging, count};
}

Answer GetPrivileges(Request& request) { return ReadUser(request.Db, request.Golfer("user")).at("Privileges"); }

// Editable lacks TermsExpired, so golfers can't reset it with PatchUser. The record is read first
// because WriteUser replaces all of it.
Answer Consent(Request& request)
{
    JsonObject record = ReadUser(request.Db, request.UserId);
    record["TermsExpired"] = false;
    WriteUser(request.Db, request.UserId, record);
    return {};
}

Answer GetTriggers(Request& request)
{
    JsonArray keys;
    for (Row const& row : request.Db.Select("SELECT Key FROM Triggers WHERE UserId = ?", request.UserId))
        keys.emplace_back(row.Text("Key"));
    return keys;
}

// Deleting a key that is gone already changes nothing, so a phone may repeat the call.
Answer DeleteTrigger(Request& request)
{
    request.Db.Execute("DELETE FROM Triggers WHERE UserId = ? AND Key = ?", request.UserId, request.PathText("key"));
    return {};
}

Answer Report(Request& request)
{
    Json const body = request.Body();
    std::string const type = request.PathText("type");
    RefuseUnless(type == "User" || type == "Post", "Only golfers and posts can be reported");
    // Called only for its refusal when there is no such golfer; the record itself isn't needed.
    if (type == "User")
        ReadUser(request.Db, request.Id("target"));
    request.Db.Execute("INSERT INTO Reports (UserId, Type, Target, Reason, Time) VALUES (?, ?, ?, ?, ?)",
        request.UserId, type, request.PathText("target"), Text(body, "Reason"), UnixNow());
    return {};
}

// The members that tell of a picture, "Avatar" or "Cover".
struct AssetNames {
    // The member with the path of the picture.
    char const* Url;
    // The flag that is set once the golfer has chosen a picture. ShowAsset shows its opposite as
    // IsDefault.
    char const* IsOwn;
};

// Turns the path's {type} into names of members. The case has to fit: "avatar" is refused.
// SetAsset calls this before it writes, so an unknown type changes no record.
AssetNames Asset(Request const& request)
{
    std::string const& type = request.PathText("type");
    if (type == "Avatar")
        return {"AvatarUrl", "HasAvatar"};
    if (type == "Cover")
        return {"CoverImgUrl", "HasCoverImg"};
    throw Refusal::NotFound(type);
}

JsonObject ShowAsset(Request const& request, int64_t userId)
{
    JsonObject const record = ReadUser(request.Db, userId);
    auto const [url, isOwn] = Asset(request);
    JsonObject file = ShowMedia(request, Text(record, url));
    file["IsDefault"] = !Flag(record, isOwn);
    return file;
}

// Where uploads of the caller belong, such as "users/1001/Avatar". It takes the caller's id, not
// the golfer of the path, so nobody gets the place of another golfer.
std::string AssetTarget(Request const& request)
{
    return "users/" + std::to_string(request.UserId) + "/" + request.PathText("type");
}

// Everybody may look at the picture, but only its owner is offered an upload. ShowAsset comes
// first and refuses unknown types before AssetTarget puts the type into a path.
Answer GetAsset(Request& request)
{
    int64_t const userId = request.Golfer("user");
    JsonObject file = ShowAsset(request, userId);
    if (userId == request.UserId)
        file["Upload"] = OfferUpload(request, AssetTarget(request));
    return file;
}

// The common end of choosing, uploading and deleting a picture. The record is written before
// DeleteMedia is called, so it names the new picture by then. The answer is read again from the
// database and thus shows what was stored.
Answer SetAsset(Request& request, std::string const& path, bool isOwnPicture)
{
    JsonObject record = ReadUser(request.Db, request.UserId);
    auto const [url, isOwn] = Asset(request);
    record[url] = path;
    record[isOwn] = isOwnPicture;
    WriteUser(request.Db, request.UserId, record);
    DeleteMedia(request, AssetTarget(request), path);
    return ShowAsset(request, request.UserId);
}

// Clients may send the whole address that they were shown. Without the server's root it becomes
// the path that records hold: root + "defaults/a.jpg" becomes "defaults/a.jpg". Two dots are
// refused because "defaults/../users/" begins with the right folder but leads out of it.
Answer PutAsset(Request& request)
{
    std::string path = request.QueryText("path");
    if (path.starts_with(request.Server.StaticRoot))
        path.erase(0, request.Server.StaticRoot.size());
    RefuseUnless(path.starts_with("defaults/") && path.find("..") == std::string::npos,
        "Only the server's own pictures can be chosen by their address");
    return SetAsset(request, path, /*isOwnPicture=*/true); // Chosen, unlike the one that everybody starts with.
}

// When TakeUpload returns no path, the record stays as it is and the answer shows the present
// picture.
Answer ConfirmAsset(Request& request)
{
    auto const path = TakeUpload(request, AssetTarget(request), Wanted::Picture);
    return path ? SetAsset(request, *path, /*isOwnPicture=*/true) : ShowAsset(request, request.UserId);
}

// Goes back to the picture of EmptyRecord, for a cover "defaults/default_cover_1.jpg", and clears
// the flag, so that ShowAsset calls it the default again.
Answer DeleteAsset(Request& request)
{
    SetAsset(request, Text(EmptyRecord(), Asset(request).Url), /*isOwnPicture=*/false);
    return {};
}

// Handlers below {me} work on request.UserId, those below {user} on request.Golfer("user"). The
// names in braces have to be those that the handlers ask for, as "type" in Asset and "key" in
// DeleteTrigger.
void AddCalls(Api& api)
{
    api.Add("GET", "2/users", Access::SignedIn, GetUsers);
    api.Add("GET", "2/user/email:{address}", Access::SignedIn, GetUserByEmail);
    api.Add("PATCH", "2/user/{me}", Access::SignedIn, PatchUser);
    api.Add("GET", "2/user/{user}/extra", Access::SignedIn, GetExtra);
    api.Add("GET", "2/user/{user}/events", Access::SignedIn, GetEvents);
    api.Add("GET", "2/user/{user}/privileges", Access::SignedIn, GetPrivileges);
    api.Add("POST", "2/user/{me}/consent", Access::SignedIn, Consent);
    api.Add("GET", "2/user/{me}/triggers", Access::SignedIn, GetTriggers);
    api.Add("DELETE", "2/user/{me}/trigger/{key}", Access::SignedIn, DeleteTrigger);
    api.Add("POST", "2/report/{type}/{target}", Access::SignedIn, Report);
    api.Add("GET", "3/user/{user}/asset/{type}", Access::SignedIn, GetAsset);
    api.Add("PUT", "3/user/{me}/asset/{type}", Access::SignedIn, PutAsset);
    api.Add("POST", "3/user/{me}/asset/{type}/confirmupload", Access::SignedIn, ConfirmAsset);
    api.Add("DELETE", "3/user/{me}/asset/{type}", Access::SignedIn, DeleteAsset);
}

// Three rounds in a row, the middle one today: a list with a past, a present and a future.
void AddEvents(World& world, int64_t userId, std::string const& host)
{
    constexpr int64_t day = 86400;
    for (int i = -1; i <= 1; ++i) {
        // Dividing and multiplying by a day cuts the time off, which leaves midnight UTC. The
        // rounds start at 8:00, 14 days ago, today and in 14 days.
        int64_t const start = UnixNow() / day * day + i * 14 * day + 8 * 3600;
        // The last digit of RoundId is 0, 1 or 2, so golfers don't share any: golfer 1001 has
        // 10010, 10011 and 10012. The names end in 1, 2 and 3, and 16, 24 and 32 players take
        // part.
        JsonObject const event{{"TournamentId", 1}, {"RoundId", userId * 10 + i + 1},
            {"Name", host + " " + std::to_string(i + 2)}, {"Subtitle", ""}, {"PrimaryGame", 3},
            {"PlayerCount", 24 + 8 * i}, {"MaxPlayerCount", 48}, {"Date", ToIso(start)},
            {"EndDate", ToIso(start + 12 * 3600)}, {"LogoURL", ""}, {"CoverURL", "defaults/default_cover_1.jpg"}};
        world.Db.Execute(
            "INSERT INTO UserEvents (UserId, Record) VALUES (?, ?)", userId, boost::json::serialize(event));
    }
}

// Fills the database with the golfers of golfers.json. Countries and Clubs must have their rows by
// then, since each golfer gets a club of their country.
void AddWorld(World& world)
{
    Database& db = world.Db;
    // Phones know the golfers of the world by these ids, also after an older world.
    db.Execute("DELETE FROM sqlite_sequence WHERE name = 'Users'");
    // In an empty table, the first golfer gets 1001. The former entry had to go first because
    // sqlite_sequence has no unique key and would hold two for the same table.
    db.Execute("INSERT INTO sqlite_sequence VALUES ('Users', 1000)");
    // They all have the password of the golfer who is there for trying things out, so one hash will do.
    std::string const password = HashPassword(Text(world.Read("world.json"), "Password"));
    for (Json const& golfer : world.ReadList("golfers.json")) {
        Row const country = db.SelectOne("SELECT Id, States FROM Countries WHERE Code = ?", Text(golfer, "Country"));
        auto const clubs = db.SelectInts("SELECT Id FROM Clubs WHERE CountryId = ?", country.Int("Id"));
        // A country without clubs would make clubs.at() throw, so every country that golfers.json
        // names needs one.
        JsonObject record{{"CountryId", country.Int("Id")},
            {"HomeClubId", clubs.at(size_t(world.Int(0, int(clubs.size()) - 1)))},
            {"RegisterDate", ToIso(UnixNow() - world.Int(100, 1500) * int64_t(86400))}, {"IsEmailVerified", true},
            {"Account", Text(golfer, "Email")}};
        if (JsonArray const states = Parse(country.Text("States")).as_array(); !states.empty())
            record["StateId"] = Member(world.Pick(states), "StateId");
        record["firstName"] = Text(golfer, "FirstName");
        record["lastName"] = Text(golfer, "LastName");
        for (char const* name : {"Gender", "Hcp", "Birthday", "Email"})
            record[name] = Member(golfer, name);
        // Comes last so that what the file says for a golfer replaces what was drawn or copied
        // above.
        if (auto const* special = Member(golfer, "Record").if_object())
            Merge(record, *special);

        int64_t const userId = AddUser(db, record, Flag(golfer, "HasNoPassword") ? "" : password);
        // The portrait is named by the golfer's id, as "portraits/1001.png", which is known only
        // after AddUser. That is why the record is read and written a second time.
        if (Flag(golfer, "HasPicture")) {
            JsonObject stored = ReadUser(db, userId);
            stored["HasAvatar"] = true;
            stored["AvatarUrl"] = "portraits/" + std::to_string(userId) + ".png";
            WriteUser(db, userId, stored);
        }
        if (Flag(golfer, "HasEvents"))
            AddEvents(world, userId, Text(golfer, "LastName"));
    }
    // Raises the counter, but never lowers it, so golfers who are added later get ids above those
    // of this world and above the former number.
    db.Execute("UPDATE sqlite_sequence SET seq = max(seq, ?) WHERE name = 'Users'", world.FormerNumber("Users"));
}

}

// A constant in a namespace is visible only in its own source; extern is what lets others refer to
// it.
extern Feature const Users{"Users", Tables, AddCalls, AddWorld};

// An empty text means that there is no such row. A golfer whom AddUser is still making has '{}'
// and so isn't taken for a missing one.
JsonObject ReadUser(Database& database, int64_t userId)
{
    std::string const record = database.SelectText("SELECT Record FROM Users WHERE Id = ?", userId);
    if (record.empty())
        throw Refusal::NotFound("Golfer");
    return Parse(record).as_object();
}

// The request comes first, then the setting, and for "automatic" the device's language that was
// last stored. A new golfer thus gets "en", by the values of EmptyRecord.
std::string ReadLanguage(Request const& request)
{
    std::string const asked = request.QueryText("language");
    if (!asked.empty())
        return asked;
    JsonObject const user = ReadUser(request.Db, request.UserId);
    std::string const language = Text(user, "Language");
    return language == "automatic" ? Text(user, "LastKnownDeviceLanguage") : language;
}

// Expects the complete record, since it replaces the stored one: pass what ReadUser returned, with
// changes, but never what ShowUser returned, which lacks members and has other addresses for
// pictures.
void WriteUser(Database& database, int64_t userId, JsonObject const& record)
{
    // The columns have what the golfer signs in with, or null. A new address gets there once it is confirmed: whoever has
    // mistyped it still comes in with the former one, and its owner can register.
    database.Execute("UPDATE Users SET Account = nullif(?1, ''), Record = ?2, "
                     "Email = iif(?4 OR ?3 = '' OR Email IS NULL, nullif(?3, ''), Email) WHERE Id = ?5",
        Text(record, "Account"), boost::json::serialize(record), Text(record, "Email"), Flag(record, "IsEmailVerified"),
        userId);
    // The words are made anew each time; otherwise a golfer would still be found by a former name.
    // This stands before the return for guests, so that one who becomes a guest can't be found any
    // more either.
    database.Execute("DELETE FROM GolferNames WHERE UserId = ?", userId);
    if (Flag(record, "IsTemporary"))
        return; // Nobody finds guests.
    constexpr size_t longest = 100; // Bytes. The rest of a longer name isn't searched.
    // For "anna", the rows are "anna", "nna", "na" and "a". A search for "nn" only has to look for
    // words that begin with it, which the index can do, and finds "nna".
    for (std::string const& word : NameWords(Text(record, "fullName").substr(0, longest))) {
        for (size_t i = 0; i < word.size(); ++i) {
            // In UTF-8, the bytes after the first of a letter are 10xxxxxx. Of the letter 0xc3
            // 0xb8, only 0xc3 starts an entry, since 0xb8 & 0xc0 is 0x80. Two words of a name may
            // end alike, as "anna" and "hanna"; without OR IGNORE, the second "nna" would break
            // the primary key.
            if ((word[i] & 0xc0) != 0x80) // The middle of a letter.
                database.Execute("INSERT OR IGNORE INTO GolferNames VALUES (?, ?)", userId, word.substr(i));
        }
    }
}

// Names and searches must both be split here, or they wouldn't fit each other. The set drops
// repeated words and their order: "jo-ann jo" gives "ann" and "jo".
std::set<std::string> NameWords(std::string const& text)
{
    std::set<std::string> words;
    std::string word;
    // A word is put into the set at the sign that follows it, so the blank at the end is needed
    // for the last one.
    for (char const letter : Lark::Text::Fold(text) + " ") {
        // The cast is needed because isalnum is undefined for negative values, which bytes above
        // 127 may have as char.
        if (std::isalnum(static_cast<unsigned char>(letter)) || (letter & 0x80)) // The bytes of all other letters.
            word += letter;
        else if (!word.empty())
            words.insert(std::exchange(word, ""));
    }
    return words;
}

// Changes may hold any member here, also those that golfers can't change, such as Account. What a
// client sent must therefore not be passed on unseen.
int64_t AddUser(Database& database, JsonObject const& changes, std::string const& passwordHash)
{
    // The row comes first because the record has to hold its id; '{}' satisfies NOT NULL until
    // WriteUser. An empty hash becomes null, for golfers without a password.
    database.Execute("INSERT INTO Users (Password, Record) VALUES (nullif(?, ''), '{}')", passwordHash);
    int64_t const userId = database.LastId();
    JsonObject record = EmptyRecord();
    // Takes what ChangeUser would ignore. UserId is set after it, so the changes can't bring
    // another id. Since the address is in the record already, ChangeUser sees no new one and
    // doesn't call CheckEmail; the unique columns still refuse one that is taken.
    Merge(record, changes);
    record["UserId"] = userId;
    ChangeUser(database, record, changes); // Last, since it mends what doesn't go together.
    WriteUser(database, userId, record);
    return userId;
}

// Changes the record in place, member by member, and may throw halfway, so a record must not be
// written after a refusal. The rules below the loop hold for the whole record, not only for what
// was sent: one that has no name is refused even if only the handicap changes.
void ChangeUser(Database& database, JsonObject& record, Json const& changes)
{
    RefuseUnless(changes.is_object(), "The record is no object");
    JsonObject const defaults = EmptyRecord();
    std::string const formerEmail = Text(record, "Email");
    bool const wasConfirmed = Flag(record, "IsEmailVerified");
    for (char const* name : Editable) {
        auto const* value = changes.as_object().if_contains(name);
        if (!value)
            continue;
        // Null empties a text but leaves members of other types as they are: {"Subtitle": null}
        // clears the subtitle, {"Hcp": null} keeps the handicap. Objects are merged, so
        // {"ShoutOutSettings": {"Round": false}} leaves the other four settings alone.
        Json const& standard = defaults.at(name);
        if (standard.is_null())
            record[name] = *value;
        else if (value->is_null())
            record[name] = standard.is_string() ? Json("") : record[name];
        else if (!IsLike(*value, standard))
            throw Refusal::BadInput(std::string("Wrong value for ") + name);
        else if (value->is_object() && record[name].is_object())
            Merge(record[name].as_object(), value->as_object()); // Clients send what has changed.
        else
            record[name] = *value;
        // Counts bytes, and only of texts that stand directly in the record. Those inside objects
        // are limited by the size of the whole at the end.
        RefuseUnless(!value->is_string() || value->as_string().size() <= 2000, std::string("Too long: ") + name);
    }

    // The keyboards of phones put a blank behind each word.
    std::string const firstName(Lark::Text::Trim(Text(record, "firstName")));
    std::string const lastName(Lark::Text::Trim(Text(record, "lastName")));
    record["firstName"] = firstName;
    record["lastName"] = lastName;
    RefuseUnless(!firstName.empty() || !lastName.empty(), "A golfer needs a name");
    // The blank is put in only between two names, so "Ann" without a last name doesn't become "Ann
    // ".
    record["fullName"] = firstName.empty() || lastName.empty() ? firstName + lastName : firstName + " " + lastName;

    double const handicap = Real(record, "Hcp");
    RefuseUnless(handicap >= -54 && handicap <= 10, "The handicap is out of range");
    int64_t const gender = Integer(record, "Gender");
    RefuseUnless(gender >= 0 && gender <= 3, "Unknown gender");
    // Null means that none was given. A text that is no date becomes INT64_MAX, which is never
    // before now, so it is refused like a date in the future.
    Json const& birthday = record["Birthday"];
    RefuseUnless(birthday.is_null()
            || (birthday.is_string() && FromIso(Text(record, "Birthday")).value_or(INT64_MAX) < UnixNow()),
        "The birthday is no date in the past");
    RefuseUnless(
        record["PlayingHandicap"].is_null() || IsLike(record["PlayingHandicap"], 0), "Wrong value for PlayingHandicap");
    std::string const policy = Text(record, "AddToGameAudiencePolicy");
    RefuseUnless(policy == "everyone" || policy == "friends", "Unknown audience");

    std::string const email = Text(record, "Email");
    if (email != formerEmail)
        record["IsEmailVerified"] = Flag(changes, "IsEmailVerified");
    bool const isConfirmed = Flag(record, "IsEmailVerified");
    // An address that was free when it was entered may belong to somebody else by the time it is
    // confirmed, since until then it may stand only in the record. So it is checked at both
    // moments.
    if (email != formerEmail || (isConfirmed && !wasConfirmed))
        CheckEmail(database, email, Integer(record, "UserId"));
    // The account follows the confirmed address, so the golfer signs in with the new one. Accounts
    // that aren't addresses have to stay, since HasNoPassword tells these golfers by them.
    if (isConfirmed && !HasNoPassword(record))
        record["Account"] = email;

    // 0 stands for no country and passes without a row; any other id needs one. Name and code are
    // always taken from the table, so they can't contradict the id.
    int64_t const countryId = Integer(record, "CountryId");
    Row const country = database.SelectOne("SELECT Name, Code, States FROM Countries WHERE Id = ?", countryId);
    RefuseUnless(countryId == 0 || country, "Unknown country");
    record["Country"] = country.Text("Name");
    record["CountryCode"] = country.Text("Code");
    // A state of the former country goes away with it.
    int64_t const stateId = Integer(record, "StateId");
    // Cleared first and set again only if the country lists the state. StateId 5 with a country
    // that has 1 to 3 becomes 0 and isn't refused, so a golfer can change the country alone.
    record["StateId"] = 0;
    record["State"] = "";
    // The conditional makes an array of its own, so the loop doesn't depend on how long the result
    // of Parse lives.
    for (Json const& state : country.IsNull("States") ? JsonArray() : Parse(country.Text("States")).as_array()) {
        if (Integer(state, "StateId") == stateId) {
            record["StateId"] = stateId;
            record["State"] = Text(state, "StateName");
        }
    }

    // Every id up to 0 means no club and is stored as -1, as in EmptyRecord. A positive one has to
    // exist.
    int64_t const clubId = Integer(record, "HomeClubId");
    std::string const club = database.SelectText("SELECT Name FROM Clubs WHERE Id = ?", clubId);
    RefuseUnless(clubId <= 0 || !club.empty(), "Unknown home club");
    record["HomeClubId"] = clubId > 0 ? clubId : -1;
    record["HomeClub"] = club;

    // Measured last, when all is merged: many small changes to the objects could add up to a large
    // record.
    constexpr size_t largest = 64 * 1024; // Each answer that shows the golfer reads all of it.
    RefuseUnless(boost::json::serialize(record).size() <= largest, "The record is too large");
}

// Also true for an empty account, which guests may have, so ChangeUser doesn't give them one.
bool HasNoPassword(JsonObject const& record) { return Text(record, "Account").find('@') == std::string::npos; }

// Guests need a check of their own, since EmptyRecord switches all these settings on.
bool TellsFriends(Database& database, int64_t userId, std::string_view kind)
{
    JsonObject const golfer = ReadUser(database, userId);
    return !Flag(golfer, "IsTemporary") && Flag(Member(golfer, "ShoutOutSettings"), kind);
}

// The plain INSERT fails as long as the golfer has one of the keys, so this is for golfers who
// have none yet.
void AddTriggers(Database& database, int64_t userId)
{
    for (char const* key : TriggerKeys)
        database.Execute("INSERT INTO Triggers VALUES (?, ?)", userId, key);
}

// An ownUserId of 0 makes everybody who has the address somebody else. Empty text is refused, so
// ChangeUser can't take an address away once there is one.
void CheckEmail(Database& database, std::string const& email, int64_t ownUserId)
{
    size_t const at = email.find('@');
    // The order matters: back() and at + 1 are reached only when there is an "@" with a dot behind
    // it. "name@host" fails for want of that dot. The last test refuses blanks and control
    // characters but lets the bytes of other alphabets pass.
    bool const isAddress = at != std::string::npos && at > 0 && email.find('@', at + 1) == std::string::npos
        && email.size() < 255 && email.find('.', at) != std::string::npos && email.back() != '.' && email[at + 1] != '.'
        && std::none_of(
            email.begin(), email.end(), [](unsigned char letter) { return letter <= ' ' || letter == 127; });
    if (!isAddress)
        throw Refusal(400, 100, 21, "This is no e-mail address");
    // Both columns are searched, since a golfer's account and address may differ and neither may
    // go to somebody else.
    int64_t const owner = database.SelectInt(
        "SELECT Id FROM Users WHERE ?1 = Account COLLATE NOCASE OR ?1 = Email COLLATE NOCASE", email);
    if (owner != 0 && owner != ownUserId)
        throw Refusal(409, 100, 10, "This address has an account already");
}

// Empty text is blank too, since all_of is true for an empty range.
bool IsBlank(std::string_view text)
{
    return std::all_of(text.begin(), text.end(), [](unsigned char letter) { return std::isspace(letter); });
}

// The result is for answers only: pictures have their full addresses, and of others most members
// are gone.
JsonObject ShowUser(Request const& request, int64_t userId, int64_t viewerId)
{
    viewerId = viewerId == 0 ? request.UserId : viewerId;
    JsonObject record = ReadUser(request.Db, userId);
    // Names what is shown, not what is hidden, so a new member of the record stays private until
    // Public lists it. at() throws when a record lacks a name, so one that is added to Public must
    // be in all stored records as well.
    if (userId != viewerId) {
        JsonObject shown;
        for (char const* name : Public)
            shown[name] = record.at(name);
        Merge(shown, ShowRelation(request.Db, viewerId, userId));
        // Comes after the copying because it replaces the golfer's own status. It is about whom
        // the viewer has blocked; GetUserByEmail asks the other way round.
        if (HasBlocked(request.Db, viewerId, userId))
            shown["Status"] = "blocked";
        record = std::move(shown);
    }
    for (char const* name : {"AvatarUrl", "CoverImgUrl"})
        record[name] = request.Address(Text(record, name));
    return record;
}

// Builds on ShowUser, so it can't show more of others than that does. Viewers who look at
// themselves have no relation in their record, hence Flag for IsFriend and IsFavorite where at()
// would throw.
JsonObject ShowCompactUser(Request const& request, int64_t userId, int64_t viewerId)
{
    viewerId = viewerId == 0 ? request.UserId : viewerId;
    JsonObject const user = ShowUser(request, userId, viewerId);
    JsonArray privileges;
    // The record has an object for each privilege; here only the names remain.
    for (Json const& privilege : List(user, "Privileges"))
        privileges.push_back(Member(privilege, "name"));
    // ShowUser has already put the path through request.Address, while ShowAsset hands over the
    // stored one, so ShowMedia has to take both.
    auto const picture = [&](char const* url, char const* isOwn) {
        JsonObject file = ShowMedia(request, Text(user, url));
        file["IsDefault"] = !Flag(user, isOwn);
        return file;
    };
    // Fills both IsInactive and IsDeleted, so clients get the same answer from either.
    bool const isInactive = Text(user, "Status") == "inactive";
    return {
        {"Id", userId},
        {"FirstName", user.at("firstName")},
        {"LastName", user.at("lastName")},
        {"Status", user.at("Status")},
        {"Gender", user.at("Gender")},
        {"Assets",
            JsonObject{
                {"Avatar", picture("AvatarUrl", "HasAvatar")}, {"Cover", picture("CoverImgUrl", "HasCoverImg")}}},
        {"HomeClub", JsonObject{{"Id", user.at("HomeClubId")}, {"Name", user.at("HomeClub")}}},
        {"Country",
            JsonObject{{"CountryCode", user.at("CountryCode")}, {"CountryId", user.at("CountryId")},
                {"CountryName", user.at("Country")}}},
        {"Privileges", std::move(privileges)},
        {"Hcp", user.at("Hcp")},
        {"AddToGameAudiencePolicy", user.at("AddToGameAudiencePolicy")},
        {"Viewer",
            JsonObject{{"Id", viewerId}, {"HasBlocked", HasBlocked(request.Db, viewerId, userId)},
                {"IsFriend", Flag(user, "IsFriend")}, {"IsFavorite", Flag(user, "IsFavorite")}}},
        {"IsTemporary", user.at("IsTemporary")},
        {"IsInactive", isInactive},
        {"IsDeleted", isInactive},
    };
}

}
