// Posts, their comments and likes, and the feeds and galleries that list them. A finished round becomes a post by itself.

#include "Backend/Social/Posts.h"

#include <algorithm>
#include <map>

#include <fmt/format.h>

#include "Backend/Content/Media.h"
#include "Backend/Games/Games.h"
#include "Backend/Games/PlayedRounds.h"
#include "Backend/Social/Notifications.h"
#include "Backend/Time.h"
#include "Backend/Users/UserRights.h"
#include "Backend/Users/Users.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

constexpr char const* Tables = R"(
    CREATE TABLE IF NOT EXISTS Posts (
        Id INTEGER PRIMARY KEY AUTOINCREMENT, CreatorId INTEGER NOT NULL, Time INTEGER NOT NULL, Type TEXT NOT NULL, Body TEXT,
        File TEXT, RoundId INTEGER, ParentId INTEGER, ActionType TEXT, ActionTarget INTEGER);
    CREATE INDEX IF NOT EXISTS PostsOfUsers ON Posts (CreatorId, Time);
    CREATE INDEX IF NOT EXISTS PostsOfRounds ON Posts (RoundId) WHERE RoundId IS NOT NULL;
    CREATE INDEX IF NOT EXISTS CommentsOfPosts ON Posts (ParentId) WHERE ParentId IS NOT NULL;
    CREATE TABLE IF NOT EXISTS PostLikes (PostId INTEGER, UserId INTEGER, Time INTEGER, PRIMARY KEY (PostId, UserId)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS LikesOfUsers ON PostLikes (UserId);

    -- Without media whose file hasn't come, and without golfers who are blocked in either direction.
    CREATE VIEW IF NOT EXISTS ShownPosts AS SELECT * FROM Posts WHERE (File NOT NULL OR Type NOT IN ('image', 'video'))
        AND NOT EXISTS (SELECT 1 FROM Relations WHERE IsBlocked AND UserId = caller() AND TargetId = CreatorId)
        AND NOT EXISTS (SELECT 1 FROM Relations WHERE IsBlocked AND UserId = CreatorId AND TargetId = caller());
    -- What lists of a golfer's posts may show without asking for the right to a round. No comments, and nothing that a round
    -- tells by itself once its golfer has deleted it.
    CREATE VIEW IF NOT EXISTS VisiblePosts AS SELECT * FROM ShownPosts WHERE ParentId IS NULL AND (RoundId IS NULL
        OR EXISTS (SELECT 1 FROM GameRounds JOIN VisibleGames USING (GameId) WHERE GameRounds.RoundId = ShownPosts.RoundId))
        AND NOT (Type = 'highlight' AND EXISTS (SELECT 1 FROM HiddenRounds
            WHERE HiddenRounds.UserId = CreatorId AND HiddenRounds.RoundId = ShownPosts.RoundId));
)";

constexpr size_t LongestBody = 5000;
constexpr size_t LongestActionType = 50;
constexpr int CommentsInLists = 2;
constexpr int LikesInLists = 3;
constexpr int All = -1; // As a LIMIT.

// Refuses posts that don't exist or that the caller may not see. The creator sees one whose file hasn't come yet.
Row ReadPost(Request const& request, int64_t postId)
{
    Row post = request.Db.SelectOne("SELECT * FROM Posts WHERE Id = ?1 "
                                    "AND (CreatorId = caller() OR EXISTS (SELECT 1 FROM ShownPosts WHERE Id = ?1))",
        postId);
    if (!post)
        throw Refusal::NotFound("Post");
    if (!post.IsNull("ParentId"))
        ReadPost(request, post.Int("ParentId"));
    else if (!post.IsNull("RoundId"))
        ReadGameOfRound(request, post.Int("RoundId"), GameRight::See);
    else if (!HasOpenProfile(request, post.Int("CreatorId")))
        throw Refusal::Forbidden("Only friends see this golfer's posts");
    return post;
}

Row ReadOwnPost(Request const& request)
{
    Row post = ReadPost(request, request.Id("post"));
    if (post.Int("CreatorId") != request.UserId)
        throw Refusal::Forbidden("This is somebody else's post");
    return post;
}

// A comment takes replies. A reply, which is a comment on a comment, takes none.
bool IsReply(Database& db, Row const& post)
{
    return !post.IsNull("ParentId")
        && db.Exists("SELECT 1 FROM Posts WHERE Id = ? AND ParentId NOT NULL", post.Int("ParentId"));
}

// The post itself, or the one that its comments and their replies hang from.
Row TopOf(Database& database, Row post)
{
    while (!post.IsNull("ParentId"))
        post = database.SelectOne("SELECT * FROM Posts WHERE Id = ?", post.Int("ParentId"));
    return post;
}

// Whoever wrote it may, and so may the creators of what it answers and of the post itself.
bool MayDelete(Request const& request, Row const& post)
{
    auto const isOwn = [&](Row const& row) { return row.Int("CreatorId") == request.UserId; };
    return isOwn(post) || isOwn(TopOf(request.Db, post))
        || request.Db.Exists("SELECT 1 FROM Posts WHERE Id = ? AND CreatorId = caller()", post.Int("ParentId"));
}

// An answer to a reply begins with a link to its author. Clients show no mark-up of a body, so it becomes a tag.
void TagMention(JsonObject& post)
{
    constexpr std::string_view BeforeId = "<link=\"user:";
    constexpr std::string_view BeforeName = "\"><color=#39a84e>";
    constexpr std::string_view AfterName = "</color></link>";
    std::string const body = Text(post, "Body");
    size_t const idEnd = body.find(BeforeName);
    size_t const nameEnd = body.find(AfterName, idEnd);
    if (!body.starts_with(BeforeId) || nameEnd == std::string::npos)
        return;
    auto const userId = ToNumber(body.substr(BeforeId.size(), idEnd - BeforeId.size()));
    if (!userId)
        return;
    size_t const nameStart = idEnd + BeforeName.size();
    std::string const name = body.substr(nameStart, nameEnd - nameStart);
    post["Body"] = name + body.substr(nameEnd + AfterName.size());
    post["TaggedUsers"] = JsonArray{JsonObject{{"UserId", *userId}, {"TagText", name}, {"Location", 0}}};
}

// Shows the posts of one answer, in which the same golfers and rounds come again and again.
class PostLister {
public:
    explicit PostLister(Request const& request) : _request(request), _db(request.Db) {}

    JsonObject Show(Row const& post, int mostComments = CommentsInLists)
    {
        int64_t const id = post.Int("Id");
        JsonArray ownReactions;
        if (_db.Exists("SELECT 1 FROM PostLikes WHERE PostId = ? AND UserId = caller()", id))
            ownReactions.emplace_back("like");
        JsonObject shown{{"Id", std::to_string(id)}, {"Type", post.Text("Type")}, {"Body", post.Text("Body")},
            {"Creator", ShowGolfer(post.Int("CreatorId"))}, {"CreatedAt", ToIso(post.Int("Time"))},
            {"Reactions", ShowReactions(id, LikesInLists)},
            {"Viewer",
                JsonObject{{"Id", _request.UserId}, {"Reactions", std::move(ownReactions)},
                    {"CanDelete", MayDelete(_request, post)}}}};
        TagMention(shown);
        if (!IsReply(_db, post))
            shown["Comments"] = JsonObject{{"Data", ShowComments(id, post.IsNull("ParentId") ? mostComments : All)},
                {"TotalCount", _db.SelectInt("SELECT count(*) FROM ShownPosts WHERE ParentId = ?", id)}};
        if (!post.IsNull("File"))
            shown["File"] = ShowMedia(_request, post.Text("File"));
        if (!post.IsNull("ActionType"))
            shown["Action"] = ShowAction(post);
        if (!post.IsNull("RoundId"))
            shown["Round"] = ShowRound(post.Int("RoundId"));
        if (post.Text("Type") == "highlight")
            shown["Title"] = ShowResult(post);
        return shown;
    }

    JsonArray ShowComments(int64_t postId, int most)
    {
        JsonArray comments;
        for (Row const& comment :
            _db.Select("SELECT * FROM ShownPosts WHERE ParentId = ? ORDER BY Time, Id LIMIT ?", postId, most))
            comments.push_back(Show(comment));
        return comments;
    }

    // The caller's own like comes first: clients need it among those shown to take it back.
    JsonObject ShowReactions(int64_t postId, int most)
    {
        JsonArray likes;
        for (Row const& like : _db.Select("SELECT UserId, Time FROM PostLikes WHERE PostId = ? "
                                          "ORDER BY UserId = caller() DESC, Time DESC LIMIT ?",
                 postId, most)) {
            JsonObject golfer = ShowGolfer(like.Int("UserId"));
            golfer["CreatedAt"] = ToIso(like.Int("Time"));
            likes.push_back(std::move(golfer));
        }
        return {{"Like",
            JsonObject{{"Data", std::move(likes)},
                {"TotalCount", _db.SelectInt("SELECT count(*) FROM PostLikes WHERE PostId = ?", postId)}}}};
    }

private:
    JsonObject const& ShowGolfer(int64_t userId)
    {
        JsonObject& golfer = _golfers[userId];
        if (golfer.empty())
            golfer = ShowCompactUser(_request, userId);
        return golfer;
    }

    JsonObject ShowAction(Row const& post)
    {
        int64_t const target = post.Int("ActionTarget");
        JsonObject action{{"Type", post.Text("ActionType")}, {"Target", target}};
        // Otherwise it is a team.
        if (_db.Exists("SELECT 1 FROM PlayedRounds WHERE UserId = ? AND RoundId = ?", target, post.Int("RoundId")))
            action["TargetUser"] = ShowGolfer(target);
        return action;
    }

    JsonObject ShowRound(int64_t roundId)
    {
        JsonObject const listing =
            _db.SelectOne("SELECT Listing FROM GameRounds JOIN PlayedRounds USING (GameId, RoundId) "
                          "WHERE RoundId = ? LIMIT 1",
                   roundId)
                .Object("Listing");
        return {{"Id", roundId}, {"Name", Text(listing, "Name")},
            {"Course", JsonObject{{"Name", Text(listing, "ClubName")}}}, {"Date", Member(listing, "StartTime")}};
    }

    // "84 (+12)", as the round stands now. A match that ended early has its result, and a round in which the golfer picked
    // up a ball that of its format, if any.
    std::string ShowResult(Row const& post)
    {
        Row const round = _db.SelectOne("SELECT UserId, IsComplete, Strokes, ToPar, HidesResult, Holes, Listing "
                                        "FROM PlayedRounds WHERE UserId = ? AND RoundId = ?",
            post.Int("CreatorId"), post.Int("RoundId"));
        JsonObject const listing = ReadListing(round, _request.UserId);
        std::string const score = Text(listing, "Score");
        auto const holes = UnpackHoles(round.Text("Holes"));
        bool const hasAllStrokes = !holes.empty() && std::ranges::all_of(holes, &PlayedHole::HasResult);
        if (!score.empty() && hasAllStrokes && (round.Flag("IsComplete") || !Text(listing, "ToPar").empty()))
            return fmt::format("{} ({})", round.Int("Strokes"), ToParText(int(round.Int("ToPar"))));
        return score == "-" ? "" : score;
    }

    Request const& _request;
    Database& _db;
    std::map<int64_t, JsonObject> _golfers;
};

// ---- Lists

// A page of `posts`, an SQL source whose ?1 is the id. Newest first; the cursor is the time and the id of the last post.
Answer ListPosts(Request& request, std::string const& posts, int64_t id, int64_t most = 100)
{
    std::string const cursor = request.QueryText("cursor");
    size_t const dot = cursor.find('.');
    int64_t const time = dot == std::string::npos ? INT64_MAX : ToNumber(cursor.substr(0, dot)).value_or(0);
    int64_t const last = dot == std::string::npos ? INT64_MAX : ToNumber(cursor.substr(dot + 1)).value_or(0);
    size_t const limit = size_t(request.Limit(50, most));
    std::string const sql =
        "SELECT * FROM " + posts + " AND (Time, Id) < (?2, ?3) ORDER BY Time DESC, Id DESC LIMIT ?4";
    auto const rows = request.Db.Select(sql.c_str(), id, time, last, limit + 1);

    PostLister lister(request);
    JsonArray page;
    for (size_t i = 0; i < std::min(rows.size(), limit); ++i)
        page.push_back(lister.Show(rows[i]));
    PageInfo paging;
    if (rows.size() > limit)
        paging.Next = fmt::format("{}.{}", rows[limit - 1].Int("Time"), rows[limit - 1].Int("Id"));
    return {std::move(page), paging};
}

// The first page of a feed has room for an advertisement, which the application fetches by itself.
Answer ListFeed(Request& request, std::string const& posts, int64_t id, int64_t most = 100)
{
    constexpr size_t AdPlace = 1;
    bool const isFirstPage = request.QueryText("cursor").empty();
    Answer answer = ListPosts(request, posts, id, most);
    if (JsonArray& page = answer.Data.as_array(); isFirstPage && page.size() > AdPlace)
        page.insert(page.begin() + AdPlace,
            JsonObject{{"Id", "ad"}, {"Type", "ad"}, {"CreatedAt", Member(page[AdPlace - 1], "CreatedAt")}});
    return answer;
}

constexpr char SocialFeed[] = "VisiblePosts WHERE CreatorId IN (SELECT ?1 UNION SELECT UserId FROM Companions)";

int64_t VisibleRound(Request const& request)
{
    ReadGameOfRound(request, request.Id("round"), GameRight::See);
    return request.Id("round");
}

Answer GetSocialFeed(Request& request) { return ListFeed(request, SocialFeed, request.UserId); }

Answer GetLatestPost(Request& request)
{
    request.Query = {{"limit", "1"}};
    JsonArray const posts = ToList(GetSocialFeed(request).Data);
    return posts.empty() ? Json() : posts.front();
}

Answer GetUserFeed(Request& request)
{
    return ListPosts(request, "VisiblePosts WHERE CreatorId = ?1", GolferWithOpenProfile(request));
}

Answer GetRoundFeed(Request& request)
{
    int64_t const roundId = VisibleRound(request);
    Answer answer = ListFeed(request, "ShownPosts WHERE RoundId = ?1", roundId, /*most=*/10000);
    answer.TotalCount = int(request.Db.SelectInt("SELECT count(*) FROM ShownPosts WHERE RoundId = ?", roundId));
    return answer;
}

Answer GetUserMedia(Request& request)
{
    return ListPosts(request, "VisiblePosts WHERE CreatorId = ?1 AND File NOT NULL", GolferWithOpenProfile(request));
}

Answer GetRoundMedia(Request& request)
{
    return ListPosts(request, "ShownPosts WHERE RoundId = ?1 AND File NOT NULL", VisibleRound(request));
}

// The newest picture of each round, with all the golfer's pictures of that round inside it.
Answer GetMediaByRound(Request& request)
{
    int64_t const userId = GolferWithOpenProfile(request);
    Answer answer = ListPosts(request,
        "VisiblePosts WHERE CreatorId = ?1 AND Id IN "
        "(SELECT max(Id) FROM Posts WHERE CreatorId = ?1 AND File NOT NULL AND RoundId NOT NULL GROUP BY RoundId)",
        userId);
    PostLister lister(request);
    for (Json& round : answer.Data.as_array()) {
        JsonArray media;
        for (Row const& post : request.Db.Select("SELECT * FROM ShownPosts WHERE CreatorId = ? AND RoundId = ? "
                                                 "AND File NOT NULL ORDER BY Id DESC",
                 userId, Integer(Member(round, "Round"), "Id")))
            media.push_back(lister.Show(post));
        round.as_object()["Media"] = JsonObject{{"TotalCount", media.size()}, {"Data", media}};
    }
    return answer;
}

// ---- One post

Answer GetPost(Request& request)
{
    Row const post = ReadPost(request, request.Id("post"));
    PostLister lister(request);
    JsonObject shown = lister.Show(post, All);
    if (!post.IsNull("ParentId"))
        shown["Parent"] = lister.Show(ReadPost(request, post.Int("ParentId")));
    return shown;
}

Answer GetComments(Request& request)
{
    JsonArray comments = PostLister(request).ShowComments(ReadPost(request, request.Id("post")).Int("Id"), All);
    int const count = int(comments.size());
    return {std::move(comments), PageInfo(), count};
}

Answer GetReactions(Request& request)
{
    return PostLister(request).ShowReactions(ReadPost(request, request.Id("post")).Int("Id"), All);
}

JsonObject AddPost(Request& request, int64_t roundId, int64_t parentId)
{
    Json const sent = request.Body();
    std::string const kind = Text(sent, "Type");
    bool const isMedia = kind == "Image" || kind == "Video";
    std::string const body = Text(sent, "Body");
    if ((!isMedia && (!kind.empty() || IsBlank(body))) || body.size() > LongestBody)
        throw Refusal::BadInput("A post needs a picture, a video, or a text that isn't too long");
    char const* const type = kind == "Image" ? "image" : kind == "Video" ? "video" : parentId ? "comment" : "text";
    char const* const upload = kind == "Image" ? "uploadImage" : kind == "Video" ? "uploadVideo" : "";
    Json const& action = Member(sent, "Action");
    std::string const actionType = Text(action, "Type", upload);
    if (actionType.size() > LongestActionType)
        throw Refusal::BadInput("No such action");
    request.Db.Execute("INSERT INTO Posts (CreatorId, Time, Type, Body, RoundId, ParentId, ActionType, ActionTarget) "
                       "VALUES (?, ?, ?, ?, nullif(?, 0), nullif(?, 0), nullif(?, ''), ?)",
        request.UserId, UnixNow(), type, body, roundId, parentId, actionType, Integer(action, "Target"));
    return PostLister(request).Show(ReadPost(request, request.Db.LastId()));
}

std::string LinkTo(Database& database, Row const& post)
{
    return fmt::format("corvelapp://feedpost/{}", TopOf(database, post).Int("Id"));
}

void Tell(Request& request, int64_t userId, Row const& post, char const* text, NotificationDetails const& details)
{
    Notify(request, userId, text, "post", LinkTo(request.Db, post), details);
}

// Everybody who has written there hears of it once. A mention of anybody else tells nobody: they may not see the post.
void TellOfComment(Request& request, Row const& parent, JsonObject const& comment)
{
    int64_t const authorId = TopOf(request.Db, parent).Int("CreatorId");
    int64_t const creatorId = parent.Int("CreatorId");
    Tell(request, authorId, parent, "commented on your post", {.Setting = "Comment"});
    if (creatorId != authorId)
        Tell(request, creatorId, parent, "replied to your comment", {.Setting = "Comment"});
    JsonArray const& tags = List(comment, "TaggedUsers");
    for (int64_t const userId : request.Db.SelectInts(
             "SELECT DISTINCT CreatorId FROM ShownPosts WHERE ParentId = ? AND CreatorId NOT IN (?, ?)",
             parent.Int("Id"), creatorId, authorId)) {
        if (!tags.empty() && Integer(tags.front(), "UserId") == userId)
            Tell(request, userId, parent, "named you in a comment", {.Setting = "TaggedPost"});
        else
            Tell(request, userId, parent, "also commented on a post",
                {.Setting = "CommentSame", .Listed = Listed::IfSwitchedOn});
    }
}

Answer PostToOwnFeed(Request& request) { return AddPost(request, /*roundId=*/0, /*parentId=*/0); }

Answer PostToRound(Request& request)
{
    int64_t const roundId = VisibleRound(request);
    JsonObject post = AddPost(request, roundId, /*parentId=*/0);
    if (int64_t const golferId = Integer(Member(Member(post, "Action"), "TargetUser"), "Id")) // On their scorecard.
        Notify(request, golferId, "commented on your round", "roundfeed", fmt::format("corvelapp://feed/{}", roundId),
            {.Setting = "Comment", .RoundId = roundId});
    return post;
}

Answer PostComment(Request& request)
{
    Row const parent = ReadPost(request, request.Id("post"));
    if (IsReply(request.Db, parent))
        throw Refusal::BadInput("A reply takes no comments");
    if (!MayApproach(request, parent.Int("CreatorId"), Approach::Message))
        throw Refusal::Forbidden("This golfer takes no comments");
    JsonObject comment = AddPost(request, /*roundId=*/0, parent.Int("Id"));
    TellOfComment(request, parent, comment);
    return comment;
}

// The body is all that the caller feels about the post now: ["like"] or [].
Answer SetReactions(Request& request)
{
    Row const post = ReadPost(request, request.Id("post"));
    Json const reactions = request.Body();
    if (!reactions.is_array())
        throw Refusal::BadInput("A list of reactions is expected");
    char const* const news = post.IsNull("ParentId") ? "liked your post" : "liked your comment";
    if (std::ranges::find(reactions.as_array(), Json("like")) == reactions.as_array().end()) {
        request.Db.Execute("DELETE FROM PostLikes WHERE PostId = ? AND UserId = ?", post.Int("Id"), request.UserId);
        TakeBack(request.Db, request.UserId, post.Int("CreatorId"), news, LinkTo(request.Db, post));
    } else if (request.Db.Execute(
                   "INSERT OR IGNORE INTO PostLikes VALUES (?, ?, ?)", post.Int("Id"), request.UserId, UnixNow())) {
        Tell(request, post.Int("CreatorId"), post, news, {.Setting = "Like", .Reaction = "like"});
    }
    return {};
}

std::string FileTarget(Row const& post) { return "posts/" + post.Text("Id"); }

Answer DeletePost(Request& request)
{
    Row const post = ReadPost(request, request.Id("post"));
    if (!MayDelete(request, post))
        throw Refusal::Forbidden("This is somebody else's post");
    RemovePost(request, post.Int("Id"));
    return {};
}

Answer GetFile(Request& request)
{
    Row const post = ReadOwnPost(request);
    if (post.Text("Type") != "image" && post.Text("Type") != "video")
        throw Refusal::BadInput("This post has no file");
    JsonObject file = ShowMedia(request, post.Text("File"));
    file["Upload"] = OfferUpload(request, FileTarget(post));
    return file;
}

Answer ConfirmFile(Request& request)
{
    Row const post = ReadOwnPost(request);
    std::string const path = TakeUpload(request, FileTarget(post), Wanted::PictureOrFilm).value_or(post.Text("File"));
    if (path.empty())
        throw Refusal::BadInput("No file has come");
    request.Db.Execute("UPDATE Posts SET File = ? WHERE Id = ?", path, post.Int("Id"));
    return ShowMedia(request, path);
}

void AddCalls(Api& api)
{
    api.Add("GET", "3/user/{me}/socialfeed", Access::SignedIn, GetSocialFeed);
    api.Add("GET", "3/user/{me}/socialfeed/latest", Access::SignedIn, GetLatestPost);
    api.Add("GET", "3/user/{user}/feed", Access::SignedIn, GetUserFeed);
    api.Add("POST", "3/user/{me}/feed", Access::SignedIn, PostToOwnFeed);
    api.Add("GET", "3/user/{user}/media", Access::SignedIn, GetUserMedia);
    api.Add("GET", "3/user/{user}/roundmedia", Access::SignedIn, GetMediaByRound);
    api.Add("GET", "3/round/{round}/feed", Access::SignedIn, GetRoundFeed);
    api.Add("POST", "3/round/{round}/feed", Access::SignedIn, PostToRound);
    api.Add("GET", "3/round/{round}/media", Access::SignedIn, GetRoundMedia);
    api.Add("GET", "3/social/{post}", Access::SignedIn, GetPost);
    api.Add("DELETE", "3/social/{post}", Access::SignedIn, DeletePost);
    api.Add("GET", "3/social/{post}/comments", Access::SignedIn, GetComments);
    api.Add("POST", "3/social/{post}/comments", Access::SignedIn, PostComment);
    api.Add("GET", "3/social/{post}/reactions", Access::SignedIn, GetReactions);
    api.Add("POST", "3/social/{post}/reactions", Access::SignedIn, SetReactions);
    api.Add("GET", "3/social/{post}/file", Access::SignedIn, GetFile);
    api.Add("POST", "3/social/{post}/file/confirmupload", Access::SignedIn, ConfirmFile);
}

void AddHighlight(Database& database, int64_t userId, int64_t roundId, int64_t time)
{
    database.Execute("INSERT INTO Posts (CreatorId, Time, Type, RoundId, ActionType) VALUES (?, ?, 'highlight', ?, "
                     "'receiveHighlight')",
        userId, time, roundId);
}

void OnRoundFinished(Request& request, PlayedRound const& round)
{
    if (TellsFriends(request.Db, round.UserId, "Round"))
        AddHighlight(request.Db, round.UserId, round.RoundId, UnixNow());
}

// The rounds of the last month, and what posts.json tells.
void AddWorld(World& world)
{
    Database& db = world.Db;
    for (Row const& round : db.Select("SELECT UserId, RoundId, FinishTime FROM PlayedRounds WHERE HolesPlayed > 0 "
                                      "AND FinishTime BETWEEN unixepoch() - 30 * 86400 AND unixepoch()"))
        AddHighlight(db, round.Int("UserId"), round.Int("RoundId"), round.Int("FinishTime"));

    for (Json const& post : world.ReadList("posts.json")) {
        int64_t const creatorId = world.FindGolfer(Text(post, "From"));
        int64_t time = UnixNow() - Integer(post, "HoursAgo") * 3600;
        int64_t const roundId = !Flag(post, "IsOfRound")
            ? 0
            : db.SelectInt("SELECT RoundId FROM UserRounds WHERE UserId = ? AND StartTime < ? ORDER BY StartTime DESC",
                  creatorId, time);
        std::string const picture = Text(post, "Picture");
        bool const isFilm = picture.ends_with(".mp4");
        db.Execute("INSERT INTO Posts (CreatorId, Time, Type, Body, File, RoundId, ActionType) "
                   "VALUES (?, ?, ?, ?, nullif(?, ''), nullif(?, 0), nullif(?, ''))",
            creatorId, time,
            picture.empty() ? "text"
                : isFilm    ? "video"
                            : "image",
            Text(post, "Body"), picture, roundId,
            picture.empty() ? ""
                : isFilm    ? "uploadVideo"
                            : "uploadImage");
        int64_t const postId = db.LastId();
        for (Json const& golfer : List(post, "Likes"))
            db.Execute(
                "INSERT INTO PostLikes VALUES (?, ?, ?)", postId, world.FindGolfer(ToText(golfer, "")), time += 60);
        auto const addComment = [&](Json const& comment, int64_t parentId) {
            db.Execute("INSERT INTO Posts (CreatorId, Time, Type, Body, ParentId) VALUES (?, ?, 'comment', ?, ?)",
                world.FindGolfer(Text(comment, "From")), time += 300, Text(comment, "Body"), parentId);
            return db.LastId();
        };
        for (Json const& comment : List(post, "Comments")) {
            int64_t const commentId = addComment(comment, postId);
            for (Json const& reply : List(comment, "Replies"))
                addComment(reply, commentId);
        }
    }
}

}

extern Feature const Posts{"Posts", Tables, AddCalls, AddWorld, OnRoundFinished};

void RemovePost(Request& request, int64_t postId)
{
    std::string const link = fmt::format("corvelapp://feedpost/{}", postId); // That of its comments' news, too.
    for (Row const& gone : request.Db.Select("SELECT Id, CreatorId FROM Posts WHERE Id = ?1 OR ParentId = ?1 "
                                             "OR ParentId IN (SELECT Id FROM Posts WHERE ParentId = ?1)",
             postId)) {
        ForgetNews(request.Db, gone.Int("CreatorId"), link);
        request.Db.Execute("DELETE FROM PostLikes WHERE PostId = ?", gone.Int("Id"));
        request.Db.Execute("DELETE FROM Posts WHERE Id = ?", gone.Int("Id"));
        DeleteMedia(request, FileTarget(gone));
    }
}

}
