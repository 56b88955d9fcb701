/*
 * Plays several golfers against a test server and checks what each gets to see of posts, comments,
 * reactions, notifications and searches. Most tests make new golfers and befriend them as needed,
 * while the last three sign in as a known account and rely on data the server already holds. Write
 * creates a post or comment and returns its path, to which later requests append /reactions or
 * /comments. The steps of a test build on each other, so their order matters.
 */
#include <doctest/doctest.h>

#include "Backend/TestServer.h"

using namespace Lark::Backend;

namespace {

// This account must already have a friend with a round under way, a friend whom the search below
// finds, and at least two entries in each list that the last test reads.
TestClient Nora() { return {SharedServer(), "nora.lindqvist@lark.example", "early-birdie"}; }

// The text goes into the JSON unescaped, so it must hold no quotes, backslashes or line breaks. An
// answer with Id 12 gives "3/social/12" for posts and comments alike, which lets a comment be
// read, answered and deleted the way a post is.
std::string Write(TestClient const& golfer, std::string const& path, std::string const& text)
{
    TestAnswer const answer = golfer.Send("POST", path, R"({"Type":"","Body":")" + text + "\"}");
    REQUIRE(answer.Status == 200);
    return "3/social/" + Text(answer.Data, "Id");
}

}

TEST_CASE("A post reaches friends, who may like and answer it but not delete it")
{
    TestClient const author = NewGolfer();
    TestClient const reader = NewFriendOf({author});
    std::string const post = Write(author, "3/user/me/feed", "Birdie!");
    CHECK(Text(reader.Get("3/user/me/socialfeed/latest").Data, "Body") == "Birdie!");

    // Asks the server anew at each call. The checks compare with the count before, as becoming
    // friends may have left news of its own.
    auto const countNews = [&] { return Integer(author.Get("2/user/me/notifications/counts").Data, "Unread"); };
    int64_t const before = countNews();
    reader.Send("POST", post + "/reactions", R"(["like"])");
    CHECK(countNews() == before + 1);
    // The list sent is the golfer's whole set of reactions, so an empty one takes the like back,
    // and its news too.
    reader.Send("POST", post + "/reactions", "[]");
    CHECK(countNews() == before);
    // Liking twice must count once, hence the TotalCount of 1 below.
    reader.Send("POST", post + "/reactions", R"(["like"])");
    reader.Send("POST", post + "/reactions", R"(["like"])");
    std::string const comment = Write(reader, post + "/comments", "Well done");
    Json const shown = author.Get(post).Data;
    CHECK(Integer(Member(Member(shown, "Reactions"), "Like"), "TotalCount") == 1);
    CHECK(Integer(Member(shown, "Comments"), "TotalCount") == 1);

    // The feeds of all friends would have to carry it.
    auto const large = R"({"Body":"Hi","Action":{"Type":")" + std::string(1000, 'x') + "\"}}";
    CHECK(author.Send("POST", "3/user/me/feed", large).Status == 400);

    // This has to come before the author's deletion, or the answer would no longer show that a
    // friend lacks the right.
    CHECK(reader.Send("DELETE", post).Status == 403);
    CHECK(author.Send("DELETE", post).Status == 200);
    CHECK(reader.Get(comment).Status == 404);
}

TEST_CASE("A comment takes replies, which take none and go with their post")
{
    TestClient const author = NewGolfer();
    TestClient const reader = NewFriendOf({author});
    std::string const post = Write(author, "3/user/me/feed", "Birdie!");
    std::string const comment = Write(reader, post + "/comments", "Well done");
    std::string const reply = Write(author, comment + "/comments", "Thanks");
    // Post, comment, reply: a fourth level is refused as a bad request.
    CHECK(reader.Send("POST", reply + "/comments", R"({"Body":"Welcome"})").Status == 400);

    Json const comments = reader.Get(post + "/comments").Data;
    // Two texts were written below the post, but the reply is nested in its comment and doesn't
    // count here.
    REQUIRE(ToList(comments).size() == 1);
    CHECK(Text(List(Member(ToList(comments)[0], "Comments"), "Data").at(0), "Body") == "Thanks");
    author.Send("DELETE", post);
    // The author wrote this reply, so the 404 can't come from a missing right to see it.
    CHECK(author.Get(reply).Status == 404);
}

TEST_CASE("The author of a post hears of replies below it, and can delete them")
{
    TestClient const author = NewGolfer();
    TestClient const reader = NewFriendOf({author});
    TestClient const other = NewFriendOf({author});
    std::string const post = Write(author, "3/user/me/feed", "Birdie!");
    std::string const comment = Write(reader, post + "/comments", "Well done");
    author.Send("PUT", "2/user/me/notifications/seen");
    std::string const reply = Write(other, comment + "/comments", "Was it?");
    // One reply makes two pieces of news, worded by whether the golfer owns the post or the
    // comment. Pointers keep the pairs from copying the clients.
    for (auto const& [golfer, news] :
        {std::pair(&author, "commented on your post"), {&reader, "replied to your comment"}})
        CHECK(Text(golfer->Get("2/user/me/notifications").Data.at(1), "Body") == news);
    CHECK(reader.Send("DELETE", reply).Status == 200); // Whoever is answered may, too.
    // Needs a fresh reply, since the first is gone. The author wrote neither it nor the comment
    // above it, only the post.
    CHECK(author.Send("DELETE", Write(other, comment + "/comments", "Was it?")).Status == 200);
}

TEST_CASE("A golfer hears of a comment on their scorecard")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewFriendOf({ann});
    Json const game =
        ann.Send("PATCH", "3/game/-1",
               R"({"Id":-1,"Players":[{"UserId":)" + std::to_string(ann.UserId)
                   + R"(}],"Rounds":[{"Id":-2,"CourseId":1001,"StartTime":"2999-06-01T06:00:00+00:00"}]})")
            .Data;
    // The request used -2 for the round; the feed's path needs the id from the answer.
    std::string const round = std::to_string(Integer(List(game, "Rounds").at(0), "Id"));
    bo.Send("POST", "3/round/" + round + "/feed",
        R"({"Body":"Go!","Action":{"Type":"commentToUserRound","Target":)" + std::to_string(ann.UserId) + "}}");
    Json const news = ann.Get("2/user/me/notifications").Data.at(1);
    CHECK(Text(news, "Body") == "commented on your round");
    CHECK(Text(news, "Deeplink") == "corvelapp://feed/" + round);
}

TEST_CASE("Neither a blocked golfer sees a post, nor anybody one whose picture hasn't come")
{
    TestClient const author = NewGolfer();
    TestClient const reader = NewFriendOf({author});
    std::string const feed = "3/user/" + std::to_string(author.UserId) + "/feed";
    std::string const post = Write(author, "3/user/me/feed", "Birdie!");
    // The server accepts the post but withholds it, so the friend's list below has one entry, not
    // two.
    CHECK(author.Send("POST", "3/user/me/feed", R"({"Type":"Image"})").Status == 200);
    CHECK(ToList(reader.Get(feed).Data).size() == 1);

    author.Send("POST", "2/user/me/relationship/" + std::to_string(reader.UserId) + "/block");
    CHECK(ToList(reader.Get(feed).Data).empty());
    // The path is known from before the block, yet the answer is 404, as if there were no such
    // post, and not 403.
    CHECK(reader.Send("POST", post + "/reactions", R"(["like"])").Status == 404);
}

TEST_CASE("An overriding reaction replaces the golfer's earlier one")
{
    Json const friends = Nora().Get("2/user/me/community/activity").Data;
    REQUIRE(!ToList(friends).empty());
    // Refers into friends, which must therefore outlive it.
    Json const& playing = ToList(friends).front();
    CHECK(!Flag(playing, "IsCompleted"));
    CHECK(Integer(playing, "CurrentHole") == Integer(playing, "HolesPlayedCount") + 1);

    // Builds paths such as "3/user/me/reaction/r7u5/clap" for player 5 in round 7.
    std::string const round = "3/user/me/reaction/r" + std::to_string(Integer(playing, "RoundId"));
    std::string const player = round + "u" + std::to_string(Integer(Member(playing, "User"), "ProfileId"));
    TestClient const fan = NewGolfer();
    // Returns the list by value, so it outlives the answer it is taken from.
    auto const react = [&](char const* rest) {
        return List(Member(fan.Send("PUT", player + rest).Data, "Viewer"), "Reactions");
    };
    CHECK(react("/clap?override=False").size() == 1);
    CHECK(react("/lit?override=False").size() == 2);
    // Without override the reactions add up, 1 and then 2; with it, only the new one is left.
    CHECK(react("/poop?override=True") == JsonArray({Json("poop")}));
    // The fan doesn't play in that round, so there is nothing to react to.
    CHECK(fan.Send("PUT", round + "u" + std::to_string(fan.UserId) + "/clap").Status == 404);
}

TEST_CASE("The search tells friends from others")
{
    TestClient const nora = Nora();
    // All three searches aim at the same friend: neither case nor accents count, and "exclude"
    // must drop her.
    CHECK(ToList(nora.Get("3/users?q=SAND%20hen&friends=only").Data).size() == 1);
    CHECK(ToList(nora.Get("3/users?q=s%C3%A4nd%20hen&friends=only").Data).size() == 1); // An accent more.
    CHECK(ToList(nora.Get("3/users?q=SAND%20hen&friends=exclude").Data).empty());
}

TEST_CASE("The known golfer finds posts, pictures and conversations")
{
    TestClient const nora = Nora();
    for (char const* path :
        {"3/user/me/socialfeed", "3/user/me/media", "3/user/me/roundmedia", "3/user/me/conversations"}) {
        // Names the path in a failure's message, which the check alone wouldn't show.
        CAPTURE(path);
        CHECK(ToList(nora.Get(path).Data).size() >= 2);
    }
}
