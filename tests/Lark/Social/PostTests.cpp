/*
 * Exercises posts, feeds, friends' activity, search and friend requests against a test server
 * whose answers can be held, failed or replaced. Most tests sign in, act through the services or
 * the screen, and then compare the client's state with what the server returns or has in its
 * database. Some act as a second golfer by sending requests directly, which leaves the signed-in
 * client untouched. Feeds load in the background, so their results are read after a wait.
 */
#include <doctest/doctest.h>

#include <algorithm>

#include "Backend/Database.h"
#include "Core/TaskUtils.h"
#include "Lark/AppTest.h"
#include "Lark/Media/Model/MediaData.h"
#include "Lark/Social/Services/ActivityService.h"
#include "Lark/Social/Services/Feed.h"
#include "Lark/Social/Services/SearchAPI.h"
#include "Lark/Social/Services/UserMediaAPI.h"
#include "Lark/Storage/Drafts.h"
#include "Stage/Resources.h"

using namespace Lark;
using namespace Lark::Social;
using Testing::AppTest;

TEST_CASE_FIXTURE(
    AppTest, "The feed has friends' posts and rounds, newest first, and a post can be liked and commented")
{
    auto const nora = SignIn();
    auto const feed = Feed::GetInstance(PostSource::SocialFeed);
    feed->LoadWithRetry(nora);
    REQUIRE(WaitUntil([&] { return feed->PostCount() > 0; }));
    // A copy, so that taking out suggestions and promotions, which don't count for the order by
    // time, leaves the pager's own list alone.
    auto posts = feed->Pager()->Data();
    std::erase_if(
        posts, [](PostPtr const& post) { return post->Type == PostTypes::StarsSuggestion || post->IsAdOrPromotion(); });
    CHECK(std::ranges::is_sorted(posts, std::greater(), &Post::CreatedAt));
    auto const round = std::ranges::find(posts, PostTypes::Highlight, &Post::Type);
    REQUIRE(round != posts.end());
    CHECK(!(*round)->Title.empty());
    CHECK(!(*round)->Round.Course.Name.empty());

    auto const post = posts.front();
    CHECK(post->File.IsValid());
    CHECK(!post->CanDelete());
    auto const likes = post->LikeCount();
    int removedCount = 0;
    auto const removing = SocialAPI::OnPostRemoved().Add([&](auto const&) { ++removedCount; });
    Server.Intercept("POST reactions", 404); // The login page of a hotel doesn't know what has been deleted.
    // A result that reads as true is an error. A 404 that doesn't come from our server must
    // neither keep the like nor announce the post as removed.
    CHECK(Await(SocialAPI::SetReaction(post, "like", /*isAdd=*/true, {.Id = nora})));
    CHECK(post->LikeCount() == likes);
    CHECK(removedCount == 0);
    Server.Restore();
    CHECK(!Await(SocialAPI::SetReaction(post, "like", /*isAdd=*/true, {.Id = nora})));
    auto const comment = Await(SocialAPI::PostCreate(PostSource::Post, post->Id, "Play well!", {})).Value();
    // Fetched anew, so the like and the comment are proved to be stored and not just shown on the
    // object at hand.
    auto const fetched = Await(SocialAPI::PostGet(post->Id)).Value();
    CHECK(fetched->IsLiked());
    CHECK(fetched->LikeCount() == likes + 1);
    CHECK(fetched->Comments.Data.back()->Body == "Play well!");
    CHECK(!Await(SocialAPI::PostDelete(comment)));
    // One comment has come and gone, and the count on the post held here must agree with the
    // server's again.
    CHECK(Await(SocialAPI::PostLoadComments(post->Id)).Value().TotalCount == post->CommentCount());
}

TEST_CASE_FIXTURE(AppTest, "While a feed loads, a post that is deleted goes, and a new one comes once")
{
    auto const nora = SignIn();
    auto const post = [&](char const* text) {
        return Await(SocialAPI::PostCreate(PostSource::SocialFeed, std::to_string(nora), text)).Value();
    };
    auto const former = post("Former");
    // Keeps the load pending while one post is created and another deleted, so its answer meets a
    // feed that has changed meanwhile.
    Server.Hold("GET socialfeed");
    auto const feed = Feed::GetInstance(PostSource::SocialFeed);
    feed->LoadWithRetry(nora);
    Wait(1);
    auto const fresh = post("New");
    // The new post can arrive twice, by this call and in the held answer. They must be merged by
    // Id, which the count of 1 checks.
    feed->InjectOrReplacePost(fresh);
    CHECK(!Await(SocialAPI::PostDelete(former)));
    Server.Release("GET socialfeed");
    Settle();
    auto const count = [&](PostPtr const& wanted) {
        return std::ranges::count(feed->Pager()->Data(), wanted->Id, &Post::Id);
    };
    CHECK(count(former) == 0);
    CHECK(count(fresh) == 1);
}

TEST_CASE_FIXTURE(AppTest, "Posts of a private round, and those of a blocker, are hidden")
{
    auto const nora = Server.UserId("nora.lindqvist");
    auto const round = Server.Db().SelectText(
        "SELECT RoundId FROM UserRounds JOIN Games ON GameId = Id WHERE UserId = ? AND IsPrivate", nora);
    Server.Send("nora.lindqvist", "POST 3/round/" + round + "/feed", R"({"Body":"Between us"})");
    auto const secret = Server.Db().SelectText("SELECT max(Id) FROM Posts");
    // The test body runs from the top for each subcase, so this starts as false both times.
    bool isBlocked = false;
    SUBCASE("a friend") { SignIn("emil.thygesen"); }
    SUBCASE("blocked") { SignIn("walter.pennick"), isBlocked = true; }

    CHECK(Await(SocialAPI::PostGet(secret)).HasError());
    CHECK(Await(SocialAPI::PostCreate(PostSource::RoundFeed, round, "Hello", {})).HasError());
    auto const posts = SocialAPI::CreateFeedPagerByIdAndSource(PostSource::UserFeed, nora);
    auto const media = UserMediaAPI::UserRoundMedia(nora, /*forceRefresh=*/true);
    // Starts both loads without waiting for either; the Settle below gives them time to end.
    TaskUtils::Forget(posts->Next());
    TaskUtils::Forget(media->Next());
    Settle();
    // One comparison serves both subcases: a friend must find something here, a blocked golfer
    // nothing.
    CHECK(posts->Data().empty() == isBlocked);
    CHECK(media->Data().empty() == isBlocked);
    // Tells most for the friend, whose list has other posts but must lack the private one. For the
    // blocked golfer the list is empty anyway.
    CHECK(std::ranges::find(posts->Data(), secret, &Post::Id) == posts->Data().end());
}

TEST_CASE_FIXTURE(AppTest, "Friends on the course are listed with how far they have come")
{
    SignIn();
    auto const active = Await(Services::Need<ActivityService>().SyncCommunityActivity(/*forceRefresh=*/true)).Value();
    REQUIRE(active);
    // The name lies one level down, in the User of the round, which a plain member pointer can't
    // reach; hence the lambda.
    auto const aino =
        std::ranges::find(*active, "Aino", [](Api::RoundActivity const& round) { return round.User.FirstName; });
    REQUIRE(aino != active->end());
    CHECK(!aino->IsCompleted);
    CHECK(aino->HolesPlayedCount == 12);
    CHECK(aino->HolesToPlay == Game::HolesType::Full18);
}

TEST_CASE_FIXTURE(AppTest, "Who comes back to the friends on the course without a network reads of what time they are")
{
    SignIn();
    Open("/friendsoncourse");
    CHECK(Sees("Playing now"));
    // The app is away for an hour and returns without a connection, so it has old data and can't
    // renew it. It must then give the time of that data instead of calling it current.
    SetFocus(false);
    AdvanceClock(TimeSpan::FromHours(1));
    Server.Disconnect();
    SetFocus(true);
    CHECK(Sees("As of "));
    CHECK(!Shows("Playing now"));
    Server.Restore();
    CHECK(Sees("Playing now")); // By itself.
}

TEST_CASE_FIXTURE(AppTest, "The search finds friends first, and neither oneself nor closed accounts")
{
    SignIn();
    // Joins the first names in the order received, so comparing the strings checks the ranking as
    // well as the hits.
    auto const search = [&](char const* text, UserSearchType type) {
        std::string names;
        for (auto const& user : *Await(Services::Need<SearchAPI>().SearchUser(text, type)).Value())
            names += user->FirstName() + " ";
        return names;
    };
    // Spaces at the ends and the case of letters don't matter, and "f" is enough for the surname.
    // "ell" is also found inside a name, as in Sandell and Forsell. With all golfers searched,
    // others may follow the friends, so only the start is compared.
    CHECK(search(" MAJA f ", UserSearchType::All) == "Maja ");
    CHECK(search("maja f", UserSearchType::NonFriends) == "");
    CHECK(search("ell", UserSearchType::FriendsOnly) == "Henrik Maja ");
    CHECK(search("ell", UserSearchType::All).starts_with("Henrik Maja "));
    CHECK(search("Lindqvist", UserSearchType::All) == "");
    CHECK(search("Hultgren", UserSearchType::All) == "");
    // The wildcard and the quote are searched for as ordinary characters; otherwise this would
    // match golfers.
    CHECK(search("%' OR 1=1", UserSearchType::All) == "");
}

TEST_CASE_FIXTURE(AppTest, "An empty feed asks again less and less often, and not at all after the sign-out")
{
    auto const nora = SignIn();
    Server.Replace("GET socialfeed", "[]");
    auto const feed = Feed::GetInstance(PostSource::SocialFeed);
    feed->LoadWithRetry(nora);
    // The gaps are 3 and 6 seconds. If they go on doubling, the next request is due at 21, which
    // falls within the 10 seconds waited after the sign-out, so a timer left running would show up
    // as a fourth.
    Wait(15); // At 0, 3 and 9 seconds.
    CHECK(Server.Count("GET socialfeed") == 3);
    SignOut();
    Wait(10);
    CHECK(Server.Count("GET socialfeed") == 3);
    // A new sign-in must not meet the former golfer's posts, so the feed is a different object
    // from now on.
    CHECK(Feed::GetInstance(PostSource::SocialFeed) != feed);
}

TEST_CASE_FIXTURE(AppTest, "A picture is posted and reaches others; one that can't be prepared leaves no post")
{
    auto const nora = std::to_string(SignIn());
    auto const post = [&](std::string const& path) {
        return Await(SocialAPI::PostCreateWithMedia(PostSource::SocialFeed, nora, "Look", {},
            {Media::MediaType::Image, path}, Storage::Drafts::PlaceOf("Posts")));
    };
    // The missing file must be noticed before anything is stored, or a post without its picture
    // would stay behind.
    CHECK(post("no/such/file.png").HasError());
    CHECK(!Server.Db().Exists("SELECT 1 FROM Posts WHERE Body = 'Look'"));

    auto const posted = post(Stage::Resources::Folder() + "/pictures/photo.png").Value();
    REQUIRE(posted);
    // The post is returned before its picture can be shown, so this has to be waited for.
    REQUIRE(WaitUntil([&] { return posted->File.IsValid(); }));
    CHECK(Server.Send("henrik.sandell", "GET 3/user/me/socialfeed/latest").find("posts/" + posted->Id + "-")
        != std::string::npos);
}

TEST_CASE_FIXTURE(AppTest, "A round that ends stands in the feed of friends")
{
    // Looks for a round still under way, with its finish time ahead and 12 holes played. The ids
    // of game, round and group are all needed for the path that closes it.
    auto const round = Server.Db().SelectOne(
        "SELECT Id, RoundId, Record ->> '$.Groups[0].Id' AS GroupId FROM PlayedRounds JOIN Games ON Id = GameId "
        "WHERE UserId = ? AND FinishTime > unixepoch() AND HolesPlayed = 12",
        Server.UserId("oliver.tranmere"));
    auto const nora = SignIn();
    Server.Send("oliver.tranmere",
        "POST 3/game/" + round.Text("Id") + "/round/" + round.Text("RoundId") + "/group/" + round.Text("GroupId")
            + "/close");
    auto const latest = Await(SocialAPI::GetLatestPost(nora)).Value();
    CHECK(latest->Type == PostTypes::Highlight);
    CHECK(latest->Round.Id == round.Int("RoundId"));
}

TEST_CASE_FIXTURE(AppTest, "A row of a golfer marks a friend request only when the server has taken it")
{
    SignIn();
    Open("/template/UI/Developers/SpecimenReactions");
    REQUIRE(Sees("Elsa Norrman"));
    // The failed call brings up a message, which is dismissed before looking for the mark. The
    // button must still be there for the second try.
    Server.Fail("POST request");
    TapNode("AddFriend");
    Tap("OK");
    Settle();
    CHECK(!FindNode("Sent"));
    Server.Restore();
    TapNode("AddFriend");
    CHECK(WaitUntil([&] { return FindNode("Sent") != nullptr; }));
}
