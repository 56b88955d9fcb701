#include "Backend/Social/Conversations.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>

#include "Backend/Games/Games.h"
#include "Backend/Content/Media.h"
#include "Backend/Social/Notifications.h"
#include "Backend/Time.h"
#include "Backend/Users/Community.h"
#include "Backend/Users/Users.h"
#include "Backend/Users/UserRights.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

constexpr char const* Tables = R"(
    CREATE TABLE IF NOT EXISTS Conversations (
        Id INTEGER PRIMARY KEY AUTOINCREMENT, Type TEXT NOT NULL, Title TEXT, Icon TEXT, GameId INTEGER, LastSeq INTEGER DEFAULT 0,
        IsDeleted INTEGER DEFAULT 0);
    CREATE INDEX IF NOT EXISTS ConversationsOfGames ON Conversations (GameId) WHERE GameId NOT NULL;
    CREATE TABLE IF NOT EXISTS ConversationMembers (
        ConversationId INTEGER, UserId INTEGER, IsActive INTEGER DEFAULT 1, IsAdmin INTEGER DEFAULT 0, IsMuted INTEGER DEFAULT 0,
        LastSeenSeq INTEGER DEFAULT 0, PRIMARY KEY (ConversationId, UserId)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS ConversationsOfUsers ON ConversationMembers (UserId);
    CREATE TABLE IF NOT EXISTS Messages (
        Id INTEGER PRIMARY KEY, ConversationId INTEGER NOT NULL, Seq INTEGER, SenderId INTEGER, TargetId INTEGER,
        Type TEXT, Body TEXT, File TEXT, ReplyToId INTEGER, Time INTEGER, IsEdited INTEGER DEFAULT 0, IsDeleted INTEGER DEFAULT 0,
        UNIQUE (ConversationId, Seq));
    -- A photo or video has no place in its conversation until its file has come: unread messages are counted by Seq.
    CREATE VIEW IF NOT EXISTS ShownMessages AS SELECT * FROM Messages WHERE Seq NOT NULL;
)";

constexpr size_t LongestTitle = 100;
constexpr size_t LongestBody = 5000;
constexpr size_t LargestGroup = 512;
constexpr size_t MostNewMembers = 10; // By one call, as in the application. All members are told of each.

struct Conversation {
    int64_t Id = 0;
    bool IsGroup = false;
    std::string Title;
    std::string Icon;
    int64_t LastSeq = 0;
    bool IsDeleted = false;
    bool IsAdmin = false; // The caller.
};

Refusal Refuse(int status, int subCode, std::string const& message) { return {status, 1100, subCode, message}; }

std::set<int64_t> MembersOf(Database& database, int64_t conversationId)
{
    std::set<int64_t> members;
    for (Row const& row :
        database.Select("SELECT UserId FROM ConversationMembers WHERE IsActive AND ConversationId = ?", conversationId))
        members.insert(row.Int("UserId"));
    return members;
}

// Only members see a conversation.
Conversation Read(Request const& request, int64_t conversationId)
{
    Row const row = request.Db.SelectOne("SELECT Type, Title, Icon, LastSeq, IsDeleted, IsAdmin FROM Conversations "
                                         "JOIN ConversationMembers ON ConversationId = Id "
                                         "WHERE IsActive AND Id = ? AND UserId = ?",
        conversationId, request.UserId);
    if (!row)
        throw Refuse(404, 1000, "Conversation not found");
    if (row.Int("IsDeleted"))
        throw Refuse(404, 1002, "The conversation was deleted");
    return {conversationId, row.Text("Type") == "group", row.Text("Title"), row.Text("Icon"), row.Int("LastSeq"), false,
        row.Flag("IsAdmin")};
}

// Nobody rules a private chat.
void NeedAdmin(Conversation const& conversation)
{
    if (!conversation.IsGroup || !conversation.IsAdmin)
        throw Refuse(403, 1003, "Only admins may do this");
}

Conversation ReadAsAdmin(Request const& request)
{
    Conversation conversation = Read(request, request.Id("conversation"));
    NeedAdmin(conversation);
    return conversation;
}

Json ShowMember(Database& database, int64_t userId)
{
    if (userId == 0)
        return nullptr;
    JsonObject const user = ReadUser(database, userId);
    return JsonObject{{"Id", userId}, {"FirstName", user.at("firstName")}, {"LastName", user.at("lastName")}};
}

Json ShowMessage(Request const& request, int64_t messageId, bool hasReply = true)
{
    Row const row = request.Db.SelectOne(
        "SELECT ConversationId, ifnull(Seq, (SELECT LastSeq + 1 FROM Conversations WHERE Id = ConversationId)) AS Seq, "
        "SenderId, TargetId, Type, Body, File, ReplyToId, Time, IsEdited, IsDeleted FROM Messages WHERE Id = ?",
        messageId);
    if (!row)
        return nullptr;
    bool const isDeleted = row.Flag("IsDeleted");
    return JsonObject{{"Id", std::to_string(messageId)}, {"Seq", row.Int("Seq")},
        {"ConversationId", row.Text("ConversationId")}, {"CreatedAt", ToIso(row.Int("Time"))},
        {"Sender", ShowMember(request.Db, row.Int("SenderId"))},
        {"TargetMember", ShowMember(request.Db, row.Int("TargetId"))}, {"Type", row.Text("Type")},
        {"Body", isDeleted ? "" : row.Text("Body")},
        {"File", row.IsNull("File") || isDeleted ? Json() : Json(ShowMedia(request, row.Text("File")))},
        {"IsEdited", row.Flag("IsEdited")},
        {"IsReplyTo",
            hasReply && row.Int("ReplyToId") ? ShowMessage(request, row.Int("ReplyToId"), /*hasReply=*/false) : Json()},
        {"ReplyToId", row.IsNull("ReplyToId") ? Json() : Json(row.Text("ReplyToId"))}, {"IsDeleted", isDeleted}};
}

// What the conversation is to one of its members.
JsonObject ShowViewer(Database& database, int64_t conversationId, int64_t viewerId)
{
    Row const row = database.SelectOne(
        "SELECT IsAdmin, IsMuted, LastSeenSeq FROM ConversationMembers WHERE ConversationId = ? AND UserId = ?",
        conversationId, viewerId);
    return {{"Id", viewerId}, {"ConversationId", std::to_string(conversationId)}, {"IsAdmin", row.Flag("IsAdmin")},
        {"IsConversationMuted", row.Flag("IsMuted")}, {"LastSeenSeq", row.Int("LastSeenSeq")}};
}

// A private chat bears the name and the picture of the other one, who stays in it after leaving Lark.
JsonObject Show(Request const& request, int64_t conversationId, int64_t viewerId)
{
    Database& db = request.Db;
    Row const row =
        db.SelectOne("SELECT Type, Title, Icon, LastSeq, IsDeleted FROM Conversations WHERE Id = ?", conversationId);
    std::string const id = std::to_string(conversationId);
    bool const isGroup = row.Text("Type") == "group";
    std::string title = row.Text("Title");
    JsonObject icon = ShowMedia(request, row.Text("Icon"));
    icon["IsDefault"] = row.Text("Icon").empty();

    JsonArray members;
    for (Row const& member : db.Select("SELECT UserId, IsAdmin, IsMuted FROM ConversationMembers "
                                       "WHERE (IsActive OR ?) AND ConversationId = ?",
             !isGroup, conversationId)) {
        members.push_back(JsonObject{{"Id", member.Int("UserId")}, {"IsAdmin", member.Flag("IsAdmin")},
            {"IsConversationMuted", member.Flag("IsMuted")}});
        if (!isGroup && member.Int("UserId") != viewerId) {
            JsonObject const other = ShowUser(request, member.Int("UserId"), viewerId);
            title = Text(other, "fullName");
            icon = ShowMedia(request, Text(other, "AvatarUrl"));
            icon["IsDefault"] = !Flag(other, "HasAvatar");
        }
    }
    int64_t const media = db.SelectInt(
        "SELECT count(*) FROM Messages WHERE File NOT NULL AND NOT IsDeleted AND ConversationId = ?", conversationId);
    int64_t const last =
        db.SelectInt("SELECT Id FROM ShownMessages WHERE ConversationId = ? ORDER BY Seq DESC LIMIT 1", conversationId);
    size_t const memberCount = members.size();
    return {{"Id", id}, {"Type", row.Text("Type")}, {"Title", title}, {"Icon", icon},
        {"LastMessage", ShowMessage(request, last)}, {"MemberCount", memberCount}, {"MediaCount", media},
        {"Viewer", ShowViewer(db, conversationId, viewerId)}, {"IsDeleted", row.Flag("IsDeleted")},
        {"MemberRefs", std::move(members)}};
}

JsonObject ShowFullMember(Request const& request, int64_t conversationId, int64_t userId, int64_t viewerId)
{
    Row const row = request.Db.SelectOne(
        "SELECT IsActive, IsAdmin, IsMuted FROM ConversationMembers WHERE ConversationId = ? AND UserId = ?",
        conversationId, userId);
    JsonObject member = ShowCompactUser(request, userId, viewerId);
    member["ConversationId"] = std::to_string(conversationId);
    member["IsActive"] = row.Flag("IsActive");
    member["IsAdmin"] = row.Flag("IsAdmin");
    member["IsConversationMuted"] = row.Flag("IsMuted");
    member["IsDeleted"] = row.Int("IsActive") == 0;
    return member;
}

// Everybody gets their own view of the conversation. Those of a group differ in one member only.
void TellConversation(Request& request, char const* event, int64_t conversationId, std::set<int64_t> const& receivers)
{
    std::string group; // Without its end.
    for (int64_t const receiver : receivers) {
        if (group.empty()) {
            JsonObject shown = Show(request, conversationId, receiver);
            if (Text(shown, "Type") != "group") {
                request.Events.emplace_back(receiver, event, boost::json::serialize(shown));
                continue;
            }
            shown.erase("Viewer");
            group = boost::json::serialize(shown);
            group.pop_back();
        }
        request.Events.emplace_back(receiver, event,
            group + ",\"Viewer\":" + boost::json::serialize(ShowViewer(request.Db, conversationId, receiver)) + "}");
    }
}

void TellChange(Request& request, int64_t conversationId)
{
    TellConversation(request, "conversation", conversationId, MembersOf(request.Db, conversationId));
}

void TellMessage(Request& request, int64_t conversationId, int64_t messageId)
{
    std::string const message = boost::json::serialize(ShowMessage(request, messageId));
    for (int64_t const member : MembersOf(request.Db, conversationId))
        request.Events.emplace_back(member, "conversationMessage", message);
}

void TellMember(Request& request, int64_t conversationId, int64_t userId)
{
    std::set<int64_t> receivers = MembersOf(request.Db, conversationId);
    receivers.insert(userId);
    JsonObject member; // As strangers see it: all the same but for their own number.
    for (int64_t const receiver : receivers) {
        bool const isStranger = receiver != userId
            && !request.Db.Exists("SELECT 1 FROM Relations WHERE UserId = ? AND TargetId = ?", receiver, userId);
        if (!isStranger || member.empty())
            member = ShowFullMember(request, conversationId, userId, receiver);
        member["Viewer"].as_object()["Id"] = receiver;
        request.Events.emplace_back(receiver, "conversationMember", boost::json::serialize(member));
        if (!isStranger)
            member.clear();
    }
}

std::string LinkTo(int64_t conversationId) { return "corvelapp://conversation/" + std::to_string(conversationId); }
constexpr char LinkToList[] = "corvelapp://conversations";

void NotifyMember(Request& request, int64_t userId, char const* setting, char const* text, std::string const& link)
{
    Notify(request, userId, text, "conversationgroup", link, {.Setting = setting});
}

// The members who haven't muted it.
std::vector<int64_t> ListenersOf(Database& database, int64_t conversationId)
{
    return database.SelectInts(
        "SELECT UserId FROM ConversationMembers WHERE IsActive AND NOT IsMuted AND ConversationId = ?", conversationId);
}

void NotifyGroup(Request& request, int64_t conversationId, char const* setting, char const* text,
    std::set<int64_t> const& exceptIds = {})
{
    for (int64_t const member : ListenersOf(request.Db, conversationId)) {
        if (!exceptIds.contains(member))
            Notify(request, member, text, "conversationgroup", LinkTo(conversationId),
                {.Setting = setting, .Listed = Listed::IfSwitchedOn});
    }
}

// The first message of a private chat is a request, unless the two are friends.
void NotifyOfMessage(Request& request, Conversation const& conversation)
{
    bool const isFirst = !conversation.IsGroup
        && !request.Db.Exists("SELECT 1 FROM ShownMessages WHERE ConversationId = ? AND Type <> 'system_start' "
                              "LIMIT 1 OFFSET 1",
            conversation.Id);
    for (int64_t const member : ListenersOf(request.Db, conversation.Id)) {
        if (isFirst && !Flag(ShowRelation(request.Db, request.UserId, member), "IsFriend"))
            Notify(request, member, "wants to chat with you", "conversationscreen", LinkTo(conversation.Id),
                {.Setting = "ConversationMessagingRequestReceived"});
        else
            Notify(request, member, "", "conversationscreen", LinkTo(conversation.Id),
                {.Setting = "ConversationMessageReceived", .Listed = Listed::Never});
    }
}

// Makes the message the newest of its conversation. Whoever writes has read the others; whoever only causes a notice,
// by changing the players of an event for example, may not have.
void Append(Request& request, int64_t conversationId, int64_t messageId)
{
    Database& db = request.Db;
    int64_t const seq = db.SelectInt("SELECT LastSeq + 1 FROM Conversations WHERE Id = ?", conversationId);
    db.Execute("UPDATE Conversations SET LastSeq = ? WHERE Id = ?", seq, conversationId);
    db.Execute("UPDATE Messages SET Seq = ?, Time = ? WHERE Id = ?", seq, UnixNow(), messageId);
    db.Execute("UPDATE ConversationMembers SET LastSeenSeq = ?1 WHERE ConversationId = ?2 AND UserId = ?3 "
               "AND (LastSeenSeq = ?1 - 1 OR (SELECT Type NOT LIKE 'system%' FROM Messages WHERE Id = ?4))",
        seq, conversationId, request.UserId, messageId);
}

bool IsMedia(std::string const& type) { return type == "image" || type == "video"; }

bool IsShown(Database& database, int64_t messageId)
{
    return database.SelectInt("SELECT Id FROM ShownMessages WHERE Id = ?", messageId) != 0;
}

std::string FileTarget(int64_t messageId) { return "messages/" + std::to_string(messageId); }

std::string IconTarget(int64_t conversationId) { return "conversations/" + std::to_string(conversationId); }

// Deletes the message with its file.
void RemoveMessage(Request& request, int64_t messageId)
{
    request.Db.Execute("UPDATE Messages SET IsDeleted = 1 WHERE Id = ?", messageId);
    DeleteMedia(request, FileTarget(messageId));
}

int64_t AddMessage(Request& request, int64_t conversationId, std::string const& type, std::string const& body,
    int64_t targetId = 0, int64_t replyToId = 0)
{
    request.Db.Execute("INSERT INTO Messages (ConversationId, SenderId, TargetId, Type, Body, ReplyToId, Time) "
                       "VALUES (?, ?, ?, ?, ?, nullif(?, 0), ?)",
        conversationId, request.UserId, targetId, type, body, replyToId, UnixNow());
    int64_t const messageId = request.Db.LastId();
    if (!IsMedia(type))
        Append(request, conversationId, messageId);
    return messageId;
}

// What the system says of a change, written into the chat.
void AddNotice(
    Request& request, int64_t conversationId, std::string const& type, std::string const& body, int64_t targetId = 0)
{
    TellMessage(request, conversationId, AddMessage(request, conversationId, type, body, targetId));
}

void AddMember(Request& request, int64_t conversationId, int64_t userId, bool isAdmin)
{
    if (!MayApproach(request, userId, Approach::Message))
        throw Refuse(403, 1100, "This golfer can't be added");
    // What was said before isn't news.
    request.Db.Execute(
        "INSERT INTO ConversationMembers (ConversationId, UserId, IsAdmin, LastSeenSeq) "
        "SELECT Id, ?, ?, LastSeq FROM Conversations WHERE Id = ? "
        "ON CONFLICT DO UPDATE SET IsActive = 1, IsAdmin = excluded.IsAdmin, LastSeenSeq = excluded.LastSeenSeq",
        userId, isAdmin, conversationId);
}

int64_t AddConversation(
    Request& request, std::string const& type, std::string const& title, int64_t gameId, std::set<int64_t> members)
{
    if (title.size() > LongestTitle)
        throw Refuse(400, 1, "The name is too long");
    members.insert(request.UserId);
    if (members.size() > LargestGroup)
        throw Refuse(400, 2, "The group is full");
    request.Db.Execute(
        "INSERT INTO Conversations (Type, Title, GameId) VALUES (?, ?, nullif(?, 0))", type, title, gameId);
    int64_t const conversationId = request.Db.LastId();
    AddMessage(request, conversationId, "system_start", "");
    for (int64_t const member : members)
        AddMember(request, conversationId, member, member == request.UserId);
    if (type == "group") {
        for (int64_t const member : members)
            NotifyMember(
                request, member, "ConversationAddedToGroup", "started a group chat with you", LinkTo(conversationId));
    }
    TellConversation(request, "conversation", conversationId, {request.UserId}); // Other phones, without a banner.
    members.erase(request.UserId);
    TellConversation(request, "conversationMemberAdded", conversationId, members);
    return conversationId;
}

// Guests, and those who have blocked the caller, are left out without a word.
int64_t AddGroup(Request& request, std::string const& title, int64_t gameId, std::set<int64_t> members)
{
    std::erase_if(members, [&](int64_t userId) { return !MayApproach(request, userId, Approach::Message); });
    return AddConversation(request, "group", title, gameId, std::move(members));
}

Answer GetConversations(Request& request)
{
    JsonArray conversations;
    for (Row const& row : request.Db.Select(
             "SELECT Id FROM Conversations JOIN ConversationMembers ON ConversationId = Id "
             "WHERE IsActive AND NOT IsDeleted AND UserId = ? "
             "ORDER BY (SELECT max(Time) FROM Messages WHERE ConversationId = Conversations.Id) DESC, Id DESC",
             request.UserId))
        conversations.push_back(Show(request, row.Int("Id"), request.UserId));
    return conversations;
}

Answer GetConversation(Request& request)
{
    return Show(request, Read(request, request.Id("conversation")).Id, request.UserId);
}

Answer PostConversation(Request& request)
{
    Json const body = request.Body();
    std::set<int64_t> others;
    for (Json const& member : List(body, "MemberRefs"))
        others.insert(Integer(member, "Id"));
    others.erase(request.UserId);
    if (Text(body, "Type") == "group") {
        return Show(request, AddGroup(request, Text(body, "Title"), 0, std::move(others)), request.UserId);
    }

    if (others.size() != 1)
        throw Refuse(400, 1000, "A private chat has two members");
    // Two golfers have one chat.
    Row const existing =
        request.Db.SelectOne("SELECT Id FROM Conversations WHERE Type = 'private' AND NOT IsDeleted "
                             "AND Id IN (SELECT ConversationId FROM ConversationMembers WHERE UserId = ?) "
                             "AND Id IN (SELECT ConversationId FROM ConversationMembers WHERE UserId = ?)",
            request.UserId, *others.begin());
    if (!existing)
        return Show(request, AddConversation(request, "private", "", 0, others), request.UserId);
    // A caller who had left it is back.
    request.Db.Execute("UPDATE ConversationMembers SET IsActive = 1 WHERE ConversationId = ? AND UserId = ?",
        existing.Int("Id"), request.UserId);
    return Show(request, existing.Int("Id"), request.UserId);
}

Answer PutConversation(Request& request)
{
    Conversation const conversation = ReadAsAdmin(request);
    std::string const title = Text(request.Body(), "Title");
    if (title.size() > LongestTitle)
        throw Refuse(400, 1, "The name is too long");
    if (title != conversation.Title) {
        request.Db.Execute("UPDATE Conversations SET Title = ? WHERE Id = ?", title, conversation.Id);
        AddNotice(request, conversation.Id, "system_name_change", title);
        NotifyGroup(request, conversation.Id, "GroupNameChanged", "renamed your group");
        TellChange(request, conversation.Id);
    }
    return Show(request, conversation.Id, request.UserId);
}

Answer DeleteConversation(Request& request)
{
    Conversation const conversation = Read(request, request.Id("conversation"));
    if (conversation.IsGroup)
        NeedAdmin(conversation);
    request.Db.Execute("UPDATE Conversations SET IsDeleted = 1, Icon = NULL WHERE Id = ?", conversation.Id);
    DeleteMedia(request, IconTarget(conversation.Id));
    for (int64_t const messageId : request.Db.SelectInts(
             "SELECT Id FROM Messages WHERE ConversationId = ? AND Type IN ('image', 'video')", conversation.Id))
        RemoveMessage(request, messageId);
    for (int64_t const member : MembersOf(request.Db, conversation.Id))
        ForgetNews(request.Db, member, LinkTo(conversation.Id));
    for (int64_t const member : ListenersOf(request.Db, conversation.Id)) {
        if (conversation.IsGroup)
            NotifyMember(request, member, "GroupDeleted", "deleted your group", LinkToList);
        else
            NotifyMember(request, member, "ConversationDeleted", "deleted your chat", LinkToList);
    }
    TellChange(request, conversation.Id);
    return {};
}

int64_t FindGameConversation(Database& database, int64_t gameId)
{
    return database.SelectInt("SELECT Id FROM Conversations WHERE NOT IsDeleted AND GameId = ?", gameId);
}

std::set<int64_t> FindPresentPlayers(JsonObject const& game)
{
    std::set<int64_t> players;
    for (Json const& player : List(game, "Players")) {
        if (!IsDeleted(player) && !HasLeft(player))
            players.insert(Integer(player, "UserId"));
    }
    return players;
}

void AddPlayer(Request& request, Game const& game, int64_t conversationId)
{
    if (MembersOf(request.Db, conversationId).contains(request.UserId))
        return;
    AddMember(request, conversationId, request.UserId, game.CreatorId == request.UserId);
    AddNotice(request, conversationId, "system_member_add", "", request.UserId);
    TellMember(request, conversationId, request.UserId);
}

std::string TitleOf(JsonObject const& game)
{
    std::string title = Text(game, "Name").substr(0, LongestTitle);
    while (!IsUtf8(title))
        title.pop_back(); // Half a letter.
    return title;
}

// The players of a game talk in a group that they also find with the game.
Answer PutGameConversation(Request& request)
{
    Game const game = ReadGame(request, request.Id("game"), GameRight::Edit);
    int64_t id = FindGameConversation(request.Db, game.Id);
    if (id == 0)
        id = AddGroup(request, TitleOf(game.Record), game.Id, FindPresentPlayers(game.Record));
    AddPlayer(request, game, id); // Somebody else was faster.
    return Show(request, id, request.UserId);
}

Answer JoinGameConversation(Request& request)
{
    Game const game = ReadGame(request, request.Id("game"), GameRight::See);
    int64_t const id = FindGameConversation(request.Db, game.Id);
    if (id == 0 || !game.MayEdit)
        throw Refuse(403, 1200, "The game has no chat for this golfer");
    AddPlayer(request, game, id);
    return Show(request, id, request.UserId);
}

// The golfer's other devices count it as read, too.
void See(Request& request, Conversation const& conversation, int64_t seq)
{
    if (request.Db.Execute("UPDATE ConversationMembers SET LastSeenSeq = ?1 WHERE ConversationId = ?2 AND UserId = ?3 "
                           "AND LastSeenSeq < ?1",
            std::min(seq, conversation.LastSeq), conversation.Id, request.UserId)
        > 0)
        request.Events.emplace_back(request.UserId, "conversation",
            boost::json::serialize(Show(request, conversation.Id, request.UserId)), request.SessionKey);
}

// Newest first. `condition` picks among the messages.
Answer ListMessages(Request& request, char const* sql)
{
    Conversation const conversation = Read(request, request.Id("conversation"));
    int64_t const limit = request.Limit(25, 100);
    JsonArray messages;
    PageInfo paging;
    for (Row const& row : request.Db.Select(sql, conversation.Id, request.QueryNumber("cursor", INT64_MAX), limit)) {
        messages.push_back(ShowMessage(request, row.Int("Id")));
        paging.Next = row.Text("Seq");
    }
    if (int64_t(messages.size()) < limit)
        paging.Next.clear();
    if (request.QueryFlag("markAsSeen"))
        See(request, conversation, conversation.LastSeq);
    return {std::move(messages), paging};
}

Answer GetMessages(Request& request)
{
    return ListMessages(
        request, "SELECT Id, Seq FROM ShownMessages WHERE ConversationId = ? AND Seq < ? ORDER BY Seq DESC LIMIT ?");
}

Answer GetMedia(Request& request)
{
    return ListMessages(request,
        "SELECT Id, Seq FROM Messages WHERE ConversationId = ? AND Seq < ? AND File NOT NULL AND NOT IsDeleted ORDER "
        "BY Seq DESC LIMIT ?");
}

void CheckBody(std::string const& body, bool isMedia)
{
    if (!isMedia && IsBlank(body))
        throw Refuse(400, 1121, "This is no message");
    if (body.size() > LongestBody)
        throw Refuse(400, 100, "The message is too long");
}

// A conversation into which the caller may write: not a private chat with somebody who has blocked them, or is gone.
Conversation ReadForWriting(Request const& request)
{
    Conversation conversation = Read(request, request.Id("conversation"));
    auto const members =
        request.Db.SelectInts("SELECT UserId FROM ConversationMembers WHERE ConversationId = ?", conversation.Id);
    auto const takesMessages = [&](int64_t userId) { return MayApproach(request, userId, Approach::Message); };
    if (!conversation.IsGroup && !std::ranges::all_of(members, takesMessages))
        throw Refuse(403, 1121, "This golfer takes no messages");
    return conversation;
}

Answer PostMessage(Request& request)
{
    Conversation const conversation = ReadForWriting(request);
    Json const sent = request.Body();
    std::string const type = Text(sent, "Type", "text");
    bool const isMedia = IsMedia(type);
    if (!isMedia && type != "text")
        throw Refuse(400, 1121, "This is no message");
    CheckBody(Text(sent, "Body"), isMedia);
    if (!conversation.IsGroup) // That brings it back to one who has left it.
        request.Db.Execute("UPDATE ConversationMembers SET IsActive = 1 WHERE ConversationId = ?", conversation.Id);
    std::string const replyTo = Text(sent, "ReplyToId");
    int64_t const replyToId = replyTo.empty() ? 0 : ToNumber(replyTo).value_or(-1);
    Row const repliedTo = request.Db.SelectOne("SELECT ConversationId FROM Messages WHERE Id = ?", replyToId);
    if (replyToId != 0 && repliedTo.Int("ConversationId") != conversation.Id)
        throw Refuse(404, 1122, "The conversation has no such message");
    int64_t const messageId = AddMessage(request, conversation.Id, type, Text(sent, "Body"), 0, replyToId);
    // A picture is told of when it has come.
    if (!isMedia) {
        TellMessage(request, conversation.Id, messageId);
        NotifyOfMessage(request, conversation);
    }
    return ShowMessage(request, messageId);
}

// The message in the path, which the caller has written.
int64_t FindOwnMessage(Request const& request, Conversation const& conversation)
{
    Row const row = request.Db.SelectOne(
        "SELECT SenderId FROM Messages WHERE Type IN ('text', 'image', 'video') AND Id = ? AND ConversationId = ?",
        request.Id("message"), conversation.Id);
    if (!row)
        throw Refuse(404, 1122, "The conversation has no such message");
    if (row.Int("SenderId") != request.UserId)
        throw Refusal::Forbidden("This message is somebody else's");
    return request.Id("message");
}

Answer PutMessage(Request& request)
{
    int64_t const id = FindOwnMessage(request, ReadForWriting(request));
    std::string const body = Text(request.Body(), "Body");
    CheckBody(body, request.Db.SelectInt("SELECT Type <> 'text' FROM Messages WHERE Id = ?", id) != 0);
    request.Db.Execute("UPDATE Messages SET Body = ?, IsEdited = 1 WHERE Id = ?", body, id);
    if (IsShown(request.Db, id))
        TellMessage(request, request.Id("conversation"), id);
    return ShowMessage(request, id);
}

Answer DeleteMessage(Request& request)
{
    int64_t const id = FindOwnMessage(request, Read(request, request.Id("conversation")));
    RemoveMessage(request, id);
    if (IsShown(request.Db, id))
        TellMessage(request, request.Id("conversation"), id);
    return {};
}

Answer GetMessageFile(Request& request)
{
    int64_t const id = FindOwnMessage(request, ReadForWriting(request));
    JsonObject file = ShowMedia(request, request.Db.SelectText("SELECT File FROM Messages WHERE Id = ?", id));
    file["Upload"] = OfferUpload(request, FileTarget(id));
    return file;
}

Answer ConfirmMessageFile(Request& request)
{
    Conversation const conversation = ReadForWriting(request);
    int64_t const id = FindOwnMessage(request, conversation);
    bool const isNew = !IsShown(request.Db, id); // Its file may have come before, with an answer that got lost.
    if (auto const path = TakeUpload(request, FileTarget(id), Wanted::PictureOrFilm)) {
        request.Db.Execute("UPDATE Messages SET File = ? WHERE Id = ?", *path, id);
        if (isNew)
            Append(request, conversation.Id, id);
        TellMessage(request, conversation.Id, id);
        if (isNew)
            NotifyOfMessage(request, conversation);
    }
    return ShowMedia(request, request.Db.SelectText("SELECT File FROM Messages WHERE Id = ?", id));
}

Answer GetIcon(Request& request)
{
    Conversation const conversation = ReadAsAdmin(request);
    JsonObject icon = ShowMedia(request, conversation.Icon);
    icon["IsDefault"] = conversation.Icon.empty();
    icon["Upload"] = OfferUpload(request, IconTarget(conversation.Id));
    return icon;
}

Answer SetIcon(Request& request, Conversation const& conversation, std::string const& path)
{
    request.Db.Execute("UPDATE Conversations SET Icon = ? WHERE Id = ?", path, conversation.Id);
    DeleteMedia(request, IconTarget(conversation.Id), path);
    AddNotice(request, conversation.Id, "system_icon_change", "");
    NotifyGroup(request, conversation.Id, "GroupIconChanged", "changed the picture of your group");
    TellChange(request, conversation.Id);
    return ShowMedia(request, path);
}

Answer ConfirmIcon(Request& request)
{
    Conversation const conversation = ReadAsAdmin(request);
    auto const path = TakeUpload(request, IconTarget(conversation.Id), Wanted::Picture);
    return path ? SetIcon(request, conversation, *path) : ShowMedia(request, conversation.Icon);
}

Answer DeleteIcon(Request& request)
{
    SetIcon(request, ReadAsAdmin(request), "");
    return {};
}

Answer GetMembers(Request& request)
{
    Conversation const conversation = Read(request, request.Id("conversation"));
    int64_t const limit = request.Limit(25, 100);
    JsonArray members;
    PageInfo paging;
    for (Row const& row :
        request.Db.Select("SELECT UserId FROM ConversationMembers WHERE IsActive AND ConversationId = ? AND UserId > ? "
                          "ORDER BY UserId LIMIT ?",
            conversation.Id, request.QueryNumber("cursor", 0), limit)) {
        members.push_back(ShowFullMember(request, conversation.Id, row.Int("UserId"), request.UserId));
        paging.Next = row.Text("UserId");
    }
    if (int64_t(members.size()) < limit)
        paging.Next.clear();
    return {std::move(members), paging, int(MembersOf(request.Db, conversation.Id).size())};
}

// A group is never left without an admin. In a game's chat that is its organiser, if possible.
void KeepAdmin(Request& request, Conversation const& conversation)
{
    if (!conversation.IsGroup)
        return;
    Row const row = request.Db.SelectOne(
        "SELECT max(IsAdmin) AS HasAdmin, ifnull(max(UserId) FILTER (WHERE UserId = CreatorId), min(UserId)) AS NextId "
        "FROM ConversationMembers JOIN Conversations ON Conversations.Id = ConversationId "
        "LEFT JOIN Games ON Games.Id = GameId WHERE IsActive AND ConversationId = ?",
        conversation.Id);
    if (row.IsNull("NextId") || row.Flag("HasAdmin"))
        return;
    request.Db.Execute("UPDATE ConversationMembers SET IsAdmin = 1 WHERE ConversationId = ? AND UserId = ?",
        conversation.Id, row.Int("NextId"));
    TellMember(request, conversation.Id, row.Int("NextId"));
}

void AddNewMember(Request& request, int64_t conversationId, int64_t userId, bool isAdmin)
{
    AddMember(request, conversationId, userId, isAdmin);
    AddNotice(request, conversationId, "system_member_add", "", userId);
    TellConversation(request, "conversationMemberAdded", conversationId, {userId});
    NotifyMember(request, userId, "AddedToGroup", "added you to a group", LinkTo(conversationId));
}

// Adds the member, or changes what may be changed: admins decide who is one, everybody about their own quiet. Returns
// whether they are new.
bool ChangeMember(Request& request, Conversation const& conversation, Json const& member, int64_t userId)
{
    Database& db = request.Db;
    Row const former = db.SelectOne(
        "SELECT IsAdmin, IsMuted FROM ConversationMembers WHERE IsActive AND ConversationId = ? AND UserId = ?",
        conversation.Id, userId);
    bool const isNew = !former;
    // Whoever mutes the group may not have heard yet that they have become an admin, or no longer are one.
    bool const isAdmin = !isNew && userId == request.UserId ? former.Flag("IsAdmin") : Flag(member, "IsAdmin");
    bool const isMuted = userId == request.UserId ? Flag(member, "IsConversationMuted") : former.Flag("IsMuted");
    if (!isNew && isAdmin == former.Flag("IsAdmin") && isMuted == former.Flag("IsMuted"))
        return false;
    if (isNew || isAdmin != former.Flag("IsAdmin"))
        NeedAdmin(conversation);

    if (isNew) {
        if (MembersOf(db, conversation.Id).size() >= LargestGroup)
            throw Refuse(400, 2, "The group is full");
        AddNewMember(request, conversation.Id, userId, isAdmin);
    } else if (isAdmin != former.Flag("IsAdmin")) {
        db.Execute("UPDATE ConversationMembers SET IsAdmin = ? WHERE ConversationId = ? AND UserId = ?", isAdmin,
            conversation.Id, userId);
        AddNotice(request, conversation.Id, isAdmin ? "system_admin_grant" : "system_admin_revoke", "", userId);
        if (isAdmin)
            NotifyMember(request, userId, "AdminRightsGained", "made you an admin of a group", LinkTo(conversation.Id));
        else
            NotifyMember(request, userId, "AdminRightsRemoved", "took away your admin rights in a group",
                LinkTo(conversation.Id));
    }
    if (userId == request.UserId)
        db.Execute("UPDATE ConversationMembers SET IsMuted = ? WHERE ConversationId = ? AND UserId = ?", isMuted,
            conversation.Id, userId);
    TellMember(request, conversation.Id, userId);
    KeepAdmin(request, conversation);
    return isNew;
}

// Everybody is told at once of all who are new.
JsonArray ChangeMembers(Request& request, std::map<int64_t, Json> const& members)
{
    Conversation const conversation = Read(request, request.Id("conversation"));
    std::set<int64_t> newIds;
    for (auto const& [userId, member] : members) {
        if (ChangeMember(request, conversation, member, userId))
            newIds.insert(userId);
        if (newIds.size() > MostNewMembers)
            throw Refuse(400, 2, "These are too many at once");
    }
    if (!newIds.empty())
        NotifyGroup(request, conversation.Id, "NewMember", "added a member to your group", newIds);
    JsonArray shown;
    for (auto const& [userId, member] : members)
        shown.push_back(ShowFullMember(request, conversation.Id, userId, request.UserId));
    return shown;
}

void NeedMember(Request const& request, Conversation const& conversation, int64_t userId)
{
    if (!MembersOf(request.Db, conversation.Id).contains(userId))
        throw Refuse(404, 1101, "This golfer is no member");
}

// Of somebody who has just left it makes no member again. New members come by PutMembers.
Answer PutMember(Request& request)
{
    int64_t const userId = request.Golfer("user");
    NeedMember(request, Read(request, request.Id("conversation")), userId);
    return ChangeMembers(request, {{userId, request.Body()}}).front();
}

Answer PutMembers(Request& request)
{
    Json const sent = request.Body();
    std::set<int64_t> const former = MembersOf(request.Db, request.Id("conversation"));
    std::map<int64_t, Json> members;
    for (Json const& member : ToList(sent))
        members.emplace(Integer(member, "Id"), member);
    std::erase_if(members, [&](auto const& member) { // As in a new group.
        return !former.contains(member.first) && !MayApproach(request, member.first, Approach::Message);
    });
    return ChangeMembers(request, members);
}

void RemoveMember(Request& request, Conversation const& conversation, int64_t userId)
{
    if (conversation.IsGroup)
        AddNotice(request, conversation.Id, "system_member_delete", "", userId);
    request.Db.Execute(
        "UPDATE ConversationMembers SET IsActive = 0, IsAdmin = 0 WHERE ConversationId = ? AND UserId = ?",
        conversation.Id, userId);
    ForgetNews(request.Db, userId, LinkTo(conversation.Id));
    TellMember(request, conversation.Id, userId);
    KeepAdmin(request, conversation);
}

Answer DeleteMember(Request& request)
{
    int64_t const userId = request.Golfer("user");
    Conversation const conversation =
        userId == request.UserId ? Read(request, request.Id("conversation")) : ReadAsAdmin(request);
    NeedMember(request, conversation, userId);
    RemoveMember(request, conversation, userId);
    if (userId != request.UserId)
        NotifyMember(request, userId, "RemovedFromGroup", "removed you from a group", LinkToList);
    else if (conversation.IsGroup)
        NotifyGroup(request, conversation.Id, "LeftGroup", "left your group");
    return {};
}

Answer MarkSeen(Request& request)
{
    See(request, Read(request, request.Id("conversation")), request.QueryNumber("seq", 0));
    return {};
}

void AddCalls(Api& api)
{
    api.Add("GET", "3/user/{me}/conversations", Access::SignedIn, GetConversations);
    api.Add("POST", "3/user/{me}/conversations", Access::SignedIn, PostConversation);
    api.Add("GET", "3/conversation/{conversation}", Access::SignedIn, GetConversation);
    api.Add("PUT", "3/conversation/{conversation}", Access::SignedIn, PutConversation);
    api.Add("DELETE", "3/conversation/{conversation}", Access::SignedIn, DeleteConversation);
    api.Add("PUT", "3/game/{game}/conversation", Access::SignedIn, PutGameConversation);
    api.Add("PUT", "3/game/{game}/conversation/join/{me}", Access::SignedIn, JoinGameConversation);
    api.Add("GET", "3/conversation/{conversation}/messages", Access::SignedIn, GetMessages);
    api.Add("POST", "3/conversation/{conversation}/messages", Access::SignedIn, PostMessage);
    api.Add("PUT", "3/conversation/{conversation}/message/{message}", Access::SignedIn, PutMessage);
    api.Add("DELETE", "3/conversation/{conversation}/message/{message}", Access::SignedIn, DeleteMessage);
    api.Add("GET", "3/conversation/{conversation}/message/{message}/file", Access::SignedIn, GetMessageFile);
    api.Add("POST", "3/conversation/{conversation}/message/{message}/file/confirmupload", Access::SignedIn,
        ConfirmMessageFile);
    api.Add("GET", "3/conversation/{conversation}/media", Access::SignedIn, GetMedia);
    api.Add("GET", "3/conversation/{conversation}/members", Access::SignedIn, GetMembers);
    api.Add("PUT", "3/conversation/{conversation}/members", Access::SignedIn, PutMembers);
    api.Add("PUT", "3/conversation/{conversation}/member/{user}", Access::SignedIn, PutMember);
    api.Add("DELETE", "3/conversation/{conversation}/member/{user}", Access::SignedIn, DeleteMember);
    api.Add("PUT", "3/conversation/{conversation}/member/{me}/lastseen", Access::SignedIn, MarkSeen);
    api.Add("GET", "3/conversation/{conversation}/asset/icon", Access::SignedIn, GetIcon);
    api.Add("POST", "3/conversation/{conversation}/asset/icon/confirmupload", Access::SignedIn, ConfirmIcon);
    api.Add("DELETE", "3/conversation/{conversation}/asset/icon", Access::SignedIn, DeleteIcon);
}

// What conversations.json tells. Everybody has read up to their own last message.
void AddWorld(World& world)
{
    Database& db = world.Db;
    for (Json const& conversation : world.ReadList("conversations.json")) {
        std::string const title = Text(conversation, "Title");
        db.Execute("INSERT INTO Conversations (Type, Title) VALUES (?, ?)", title.empty() ? "private" : "group", title);
        int64_t const id = db.LastId();
        JsonArray const& members = List(conversation, "Members");
        for (Json const& member : members)
            db.Execute("INSERT INTO ConversationMembers (ConversationId, UserId, IsAdmin) VALUES (?, ?, ?)", id,
                world.FindGolfer(ToText(member, "")), &member == &members.front());

        Surroundings const nowhere;
        int64_t time = UnixNow() - Integer(conversation, "HoursAgo") * 3600;
        auto const say = [&](Json const& golfer, char const* type, std::string const& body) {
            Request request{.Db = db, .Server = nowhere, .UserId = world.FindGolfer(ToText(golfer, ""))};
            db.Execute("UPDATE Messages SET Time = ? WHERE Id = ?", time += 240, AddMessage(request, id, type, body));
        };
        say(members.front(), "system_start", "");
        for (Json const& message : List(conversation, "Messages"))
            say(message.at(0), "text", ToText(message.at(1), ""));
    }
}

}

extern Feature const Conversations{"Conversations", Tables, AddCalls, AddWorld};

void LeaveConversations(Request& request)
{
    for (Row const& picture :
        request.Db.Select("SELECT Id, ConversationId FROM Messages WHERE SenderId = ?1 AND Type IN ('image', 'video') "
                          "AND ConversationId IN (SELECT ConversationId FROM ConversationMembers WHERE UserId = ?1)",
            request.UserId)) {
        RemoveMessage(request, picture.Int("Id"));
        if (IsShown(request.Db, picture.Int("Id")))
            TellMessage(request, picture.Int("ConversationId"), picture.Int("Id"));
    }
    for (Row const& row :
        request.Db.Select("SELECT Id FROM Conversations JOIN ConversationMembers ON ConversationId = Id "
                          "WHERE IsActive AND NOT IsDeleted AND UserId = ?",
            request.UserId))
        RemoveMember(request, Read(request, row.Int("Id")), request.UserId);
}

void FollowGame(Request& request, Game const& game, JsonObject const& former)
{
    int64_t const id = FindGameConversation(request.Db, game.Id);
    if (id == 0)
        return;
    Conversation const conversation{.Id = id, .IsGroup = true};
    std::set<int64_t> const before = FindPresentPlayers(former);
    std::set<int64_t> const now = FindPresentPlayers(game.Record);
    std::set<int64_t> const members = MembersOf(request.Db, id);
    for (int64_t const userId : before) {
        if (!now.contains(userId) && members.contains(userId) && userId != game.CreatorId)
            RemoveMember(request, conversation, userId);
    }
    for (int64_t const userId : now) {
        if (!before.contains(userId) && !members.contains(userId) && members.size() < LargestGroup
            && MayApproach(request, userId, Approach::Message))
            AddNewMember(request, id, userId, /*isAdmin=*/false);
    }
    // A name that its members have given it stays.
    std::string const title = TitleOf(game.Record), formerTitle = TitleOf(former);
    if (title != formerTitle
        && request.Db.Execute("UPDATE Conversations SET Title = ? WHERE Id = ? AND Title = ?", title, id, formerTitle)
            > 0)
        TellChange(request, id);
}

Json ShowGameConversation(Request const& request, int64_t gameId)
{
    int64_t const id = FindGameConversation(request.Db, gameId);
    if (id == 0)
        return nullptr;
    JsonObject conversation = Show(request, id, request.UserId);
    // Clients distrust a list of members that they don't stand in.
    if (!MembersOf(request.Db, id).contains(request.UserId)) {
        conversation["MemberRefs"] = JsonArray();
        conversation["LastMessage"] = nullptr;
    }
    return conversation;
}

}
