#include <unistd.h>

#include <doctest/doctest.h>
#include <fmt/format.h>

#include "Backend/TestServer.h"
#include "Backend/Time.h"
#include "Core/Mailbox.h"
#include "Core/MainLoop.h"

using namespace Lark;
using namespace Lark::Backend;

namespace {

// The texts of the golfer's new notifications, oldest first. They are seen afterwards.
std::string TakeNews(TestClient const& golfer)
{
    std::string news;
    Json const notifications = golfer.Get("2/user/me/notifications").Data;
    for (Json const& notification : ToList(notifications)) {
        if (Flag(notification, "IsNew"))
            news = Text(notification, "Body") + (news.empty() ? "" : "; ") + news;
    }
    CHECK(golfer.Send("PUT", "2/user/me/notifications/seen").Status == 200);
    return news;
}

TestClient NewFriendOf(TestClient const& golfer)
{
    TestClient const other = NewGolfer();
    CHECK(other.Send("POST", fmt::format("2/user/me/relationship/{}/request", golfer.UserId)).Status == 200);
    CHECK(golfer.Send("POST", fmt::format("2/user/me/relationship/{}/accept", other.UserId)).Status == 200);
    TakeNews(golfer);
    TakeNews(other);
    return other;
}

// Of today, with a second player.
struct Round {
    Round(TestClient const& golfer, TestClient const& partner, int localId, bool isPrivate = false) : Golfer(golfer)
    {
        Json const game =
            golfer
                .Send("PATCH", fmt::format("3/game/{}", localId),
                    fmt::format(R"({{"Id":{0},"IsPrivate":{1},"Players":[{{"UserId":{2}}},{{"UserId":{3}}}],
                "Rounds":[{{"Id":{4},"CourseId":1001,"StartTime":"{5}"}}],
                "Groups":[{{"Id":{6},"RoundId":{4},"Players":[{{"UserId":{2}}},{{"UserId":{3}}}]}}]}})",
                        localId, isPrivate, golfer.UserId, partner.UserId, localId - 1, ToIso(UnixNow() - 3600),
                        localId - 2))
                .Data;
        Path = fmt::format("3/game/{}", Integer(game, "Id"));
        Id = Integer(List(game, "Rounds").at(0), "Id");
        GroupId = Integer(List(game, "Groups").at(0), "Id");
        Json const course = golfer.Get("2/course/1001?scorecard=True").Data;
        for (Json const& hole : List(Member(course, "Scorecard"), "Holes"))
            Pars.push_back(int(Integer(hole, "Par")));
    }

    void Score(int hole, int toPar, int putts = 2) const
    {
        JsonArray const scores{JsonObject{{"RoundId", Id}, {"HoleNumber", hole}, {"UserId", Golfer.UserId},
            {"Strokes", Pars.at(size_t(hole - 1)) + toPar}, {"Putts", putts}}};
        CHECK(Golfer.Send("PATCH", Path + "/playedholes", boost::json::serialize(scores)).Status == 200);
    }
    void Finish(int toParOfEachHole) const
    {
        for (int hole = 1; hole <= 18; ++hole)
            Score(hole, toParOfEachHole);
        CHECK(Golfer.Send("POST", fmt::format("{}/round/{}/group/{}/close", Path, Id, GroupId)).Status == 200);
    }

    TestClient const& Golfer;
    std::string Path;
    int64_t Id = 0;
    int64_t GroupId = 0;
    std::vector<int> Pars;
};

}

TEST_CASE("What happens to a golfer reaches the device that is registered for them")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    std::string const token = "push-test-" + std::to_string(getpid());
    std::string const device = R"({"IsValid":true,"Provider":"FCM","Token":")" + token + "\"}";
    std::string received;
    Mailbox const phone(Mailbox::SharedPath(token), [&](std::string const& text) { received = text; });
    auto const act = [&](char const* action) {
        CHECK(ann.Send("POST", "2/user/me/relationship/" + std::to_string(bo.UserId) + "/" + action).Status == 200);
    };

    CHECK(bo.Send("PUT", "2/user/me/devices", device).Status == 200);
    act("request");
    MainLoop::RunUntil([&] { return !received.empty(); });
    Json const push = Parse(received);
    CHECK(Text(push, "notificationType") == "friends");
    CHECK(Text(push, "deeplink") == "corvelapp://profile/" + std::to_string(ann.UserId));
    CHECK(bo.Send("PUT", "2/user/me/notifications/seen/" + Text(push, "inAppNotificationId")).Status == 200);
    CHECK(Integer(bo.Get("2/user/me/notifications/counts").Data, "Unread") == 0);

    act("cancel");
    CHECK(ToList(bo.Get("2/user/me/notifications").Data).empty());
    received.clear();
    act("request");
    MainLoop::RunUntil([&] { return !received.empty(); });

    received.clear();
    CHECK(bo.Send("DELETE", "2/user/me/devices", device).Status == 200);
    CHECK(bo.Send("PUT", "2/user/me/notifications/seen").Status == 200);
    act("cancel");
    act("request"); // No device is told.
    CHECK(Integer(bo.Get("2/user/me/notifications/counts").Data, "Unread") == 1);
    CHECK(ann.Send("PUT", "2/user/me/devices", device).Status == 200); // The phone has another owner now.
    // Asking back accepts.
    CHECK(bo.Send("POST", "2/user/me/relationship/" + std::to_string(ann.UserId) + "/request").Status == 200);
    MainLoop::RunUntil([&] { return !received.empty(); });
    CHECK(Text(Parse(received), "notificationType") == "profile");

    CHECK(bo.Send("POST", "2/user/me/relationship/" + std::to_string(ann.UserId) + "/block").Status == 200);
    CHECK(bo.Send("PUT", "2/user/me/notifications/seen").Status == 200);
    CHECK(ann.Send("POST", "2/user/me/relationship/" + std::to_string(bo.UserId) + "/follow").Status == 403);
    CHECK(Integer(bo.Get("2/user/me/notifications/counts").Data, "Unread") == 0);
}

TEST_CASE("Notifications are for their golfer only")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    std::string const theirs = "2/user/" + std::to_string(bo.UserId);
    CHECK(ann.Send("POST", "2/user/me/relationship/" + std::to_string(bo.UserId) + "/request").Status == 200);
    std::string const id = Text(ToList(bo.Get("2/user/me/notifications").Data)[1], "InAppNotificationId");
    struct {
        char const* Method;
        std::string Path;
        char const* Body;
    } const calls[] = {{"GET", "/notifications", ""}, {"GET", "/notifications/counts", ""},
        {"PUT", "/notifications/seen", ""}, {"PUT", "/notifications/seen/" + id, ""},
        {"PUT", "/devices", R"({"Provider":"FCM","Token":"theirs"})"},
        {"DELETE", "/devices", R"({"Provider":"FCM","Token":"theirs"})"}};
    for (auto const& [method, path, body] : calls) {
        CAPTURE(method);
        CAPTURE(path);
        CHECK(ann.Send(method, theirs + path, body).Status == 403);
    }
    CHECK(ann.Send("PUT", "2/user/me/notifications/seen/" + id).Status == 200); // Changes nothing.
    CHECK(Integer(bo.Get("2/user/me/notifications/counts").Data, "Unread") == 1);
    CHECK(bo.Send("PUT", "2/user/me/devices", R"({"Provider":"FCM","Token":""})").Status == 400);
}

TEST_CASE("A golfer reads notifications in their language")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    CHECK(ann.Send("POST", "2/user/me/relationship/" + std::to_string(bo.UserId) + "/request").Status == 200);
    auto const text = [&] { return Text(ToList(bo.Get("2/user/me/notifications").Data)[1], "Body"); };
    CHECK(text() == "wants to be your friend");
    CHECK(bo.Send("PATCH", "2/user/me", R"({"LastKnownDeviceLanguage":"de"})").Status == 200);
    CHECK(text() == "möchte mit dir befreundet sein");
    CHECK(bo.Send("PATCH", "2/user/me", R"({"Language":"en"})").Status == 200);
    CHECK(text() == "wants to be your friend");
}

TEST_CASE("What a golfer has switched off is listed, but doesn't reach their device")
{
    TestClient const bo = NewGolfer();
    TestClient const ann = NewFriendOf({bo});
    std::string const token = "push-switch-test-" + std::to_string(getpid());
    std::vector<std::string> received;
    Mailbox const phone(Mailbox::SharedPath(token),
        [&](std::string const& text) { received.push_back(Text(Parse(text), "notificationType")); });
    CHECK(bo.Send("PUT", "2/user/me/devices", R"({"Provider":"FCM","Token":")" + token + "\"}").Status == 200);
    CHECK(bo.Send("PATCH", "2/user/me", R"({"NotificationSettings":{"NewFollower":0}})").Status == 200);

    for (char const* action : {"follow", "remove", "request"})
        CHECK(ann.Send("POST", "2/user/me/relationship/" + std::to_string(bo.UserId) + "/" + action).Status == 200);
    MainLoop::RunUntil([&] { return !received.empty(); });
    CHECK(received == std::vector<std::string>{"friends"});
    CHECK(Integer(bo.Get("2/user/me/notifications/counts").Data, "Unread") == 2);
}

TEST_CASE("Friends hear once of each remarkable hole, as far as they want to")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewFriendOf(ann);
    TestClient const partner = NewFriendOf(ann);
    CHECK(bo.Send("PATCH", "2/user/me", R"({"NotificationSettings":{"TripleBogey":0}})").Status == 200);
    Round const round(ann, partner, -10);
    CHECK(TakeNews(bo) == "");
    int const parFive = int(std::ranges::find(round.Pars, 5) - round.Pars.begin()) + 1;
    struct {
        int ToPar;
        int Putts;
        std::string News;
    } const scores[] = {{0, 2, "started the round"}, {-1, 2, "made a birdie in"}, {-1, 1, ""},
        {-2, 1, "made an eagle or better in"}, {-4, 0, "made a hole in one in"}, {3, 2, ""},
        {4, 4, "made a quadruple bogey in; needed four putts on a green in"}, {4, 5, ""}, {-5, 0, ""}};
    for (auto const& [toPar, putts, news] : scores) {
        CAPTURE(toPar);
        round.Score(parFive, toPar, putts);
        CHECK(TakeNews(bo) == news);
    }
    CHECK(TakeNews(partner) == "");
    std::string kept; // The rest was put right.
    for (Json const list = bo.Get("2/user/me/notifications").Data; Json const& notification : ToList(list))
        kept += Text(notification, "Body") + "; ";
    CHECK(kept == "; started the round; accepted your friend request; ; "); // With the headings of the list.
}

TEST_CASE("Friends hear of the end of a round and of a mark that falls for the first time, unless it is private")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewFriendOf(ann);
    TestClient const partner = NewGolfer();
    CHECK(bo.Send("PATCH", "2/user/me", R"({"NotificationSettings":{"RoundStart":0,"Birdie":0}})").Status == 200);
    Round(ann, partner, -10, /*isPrivate=*/true).Finish(2);
    CHECK(TakeNews(bo) == "");
    Round(ann, partner, -20).Finish(0);
    CHECK(TakeNews(bo) == "finished the round; broke 80 for the first time in");
    Round(ann, partner, -30).Finish(-1);
    CHECK(TakeNews(bo) == "finished the round; finished under par in");

    // Played and ended without a network: what was remarkable comes with the end.
    Round const offline(ann, partner, -40);
    JsonObject game = ann.Get(offline.Path).Data.as_object();
    EditList(game, "Groups").at(0).as_object()["Status"] = "closed";
    game["PlayedHoles"] = JsonArray{
        JsonObject{{"RoundId", offline.Id}, {"HoleNumber", 1}, {"UserId", ann.UserId}, {"Strokes", 1}, {"Putts", 0}}};
    CHECK(ann.Send("PATCH", offline.Path, boost::json::serialize(game)).Status == 200);
    CHECK(TakeNews(bo) == "made a hole in one in; finished the round");
}

TEST_CASE("Friends hear and see only what the golfer tells them about")
{
    struct {
        char const* Told;
        std::string News;
        std::string Post;
    } const cases[] = {
        {R"({"Round":true,"Hole":false})", "started the round; finished the round", "highlight"},
        {R"({"Round":false,"Hole":true})", "made a triple bogey in", ""},
        {R"({"Round":false,"Hole":false})", "", ""},
    };
    for (auto const& [told, news, post] : cases) {
        CAPTURE(told);
        TestClient const ann = NewGolfer();
        TestClient const bo = NewFriendOf(ann);
        CHECK(ann.Send("PATCH", "2/user/me", fmt::format(R"({{"ShoutOutSettings":{}}})", told)).Status == 200);
        Round const round(ann, NewGolfer(), -50);
        round.Finish(3);
        CHECK(TakeNews(bo) == news);
        CHECK(Text(bo.Get("3/user/me/socialfeed/latest").Data, "Type") == post);
    }
}

TEST_CASE("Who is added to a round hears of it once, when it has been set up, and no more after leaving it")
{
    TestClient const golfer = NewGolfer();
    TestClient const partner = NewFriendOf(golfer);
    Round const round(golfer, partner, -40);
    CHECK(TakeNews(partner).empty());
    for (char const* const change : {R"({"IsConfigured":true})", R"({"Name":"Saturday"})"})
        CHECK(golfer.Send("PATCH", round.Path, change).Status == 200);
    CHECK(TakeNews(partner) == "added you to the round");
    CHECK(TakeNews(golfer).empty());
    auto const count = [&] { return partner.Get("2/user/me/notifications").Data.as_array().size(); };
    size_t const before = count();
    CHECK(partner.Send("DELETE", "3/user/me/game/" + round.Path.substr(round.Path.rfind('/') + 1)).Status == 200);
    CHECK(count() == before - 1);
}

TEST_CASE("A blocked friend hears nothing, many holes at once are told once, and news goes with its round")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewFriendOf(ann);
    TestClient const blocked = NewFriendOf(ann);
    CHECK(ann.Send("POST", fmt::format("2/user/me/relationship/{}/block", blocked.UserId)).Status == 200);
    for (auto const golfer : {&blocked, &ann})
        CHECK(golfer->Send("PUT", "2/user/me/challenge/1/subscription").Status == 200);
    std::string const token = "push-round-test-" + std::to_string(getpid());
    std::vector<std::string> received;
    Mailbox const phone(Mailbox::SharedPath(token),
        [&](std::string const& text) { received.push_back(Text(Parse(text), "notificationType")); });
    CHECK(bo.Send("PUT", "2/user/me/devices", R"({"Provider":"FCM","Token":")" + token + "\"}").Status == 200);

    Round const round(ann, NewGolfer(), -10);
    JsonArray birdies;
    for (int const hole : {1, 2, 3})
        birdies.push_back(JsonObject{{"RoundId", round.Id}, {"HoleNumber", hole}, {"UserId", ann.UserId},
            {"Strokes", round.Pars.at(size_t(hole - 1)) - 1}});
    CHECK(ann.Send("PATCH", round.Path + "/playedholes", boost::json::serialize(birdies)).Status == 200);
    CHECK(TakeNews(blocked) == "");
    CHECK(Integer(bo.Get("2/user/me/notifications/counts").Data, "Unread") == 2);

    CHECK(ann.Send("DELETE", round.Path).Status == 200);
    CHECK(Integer(bo.Get("2/user/me/notifications/counts").Data, "Unread") == 0);
    CHECK(TakeNews(bo) == "");

    CHECK(NewGolfer().Send("POST", fmt::format("2/user/me/relationship/{}/request", bo.UserId)).Status == 200);
    MainLoop::RunUntil([&] { return !received.empty() && received.back() == "friends"; });
    CHECK(received == std::vector<std::string>{"round", "round", "friends"});
}

TEST_CASE("The members of a group hear of its changes, and each of what concerns them")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    TestClient const cy = NewGolfer();
    auto const start = fmt::format(R"({{"Type":"group","MemberRefs":[{{"Id":{}}}]}})", bo.UserId);
    auto const group = "3/conversation/" + Text(ann.Send("POST", "3/user/me/conversations", start).Data, "Id");
    CHECK(TakeNews(bo) == "started a group chat with you");
    auto const ofBo = fmt::format("/member/{}", bo.UserId);
    auto const ofCy = fmt::format("/member/{}", cy.UserId);
    auto const add = [](TestClient const& golfer) { return fmt::format(R"([{{"Id":{}}}])", golfer.UserId); };
    struct {
        TestClient const& Golfer;
        char const* Method;
        std::string Path;
        std::string Body;
        std::string ToBo;
        std::string ToCy;
    } const steps[] = {
        {ann, "PUT", "/members", add(cy), "added a member to your group", "added you to a group"},
        {ann, "POST", "/messages", R"({"Body":"Nine holes?"})", "", ""},
        {ann, "PUT", ofCy, R"({"IsAdmin":true})", "", "made you an admin of a group"},
        {ann, "PUT", ofCy, "{}", "", "took away your admin rights in a group"},
        {cy, "PUT", ofCy, R"({"IsConversationMuted":true})", "", ""},
        {ann, "PUT", "", R"({"Title":"Mondays"})", "renamed your group", ""},
        {ann, "DELETE", "/asset/icon", "", "changed the picture of your group", ""},
        {cy, "DELETE", ofCy, "", "left your group", ""},
        {ann, "DELETE", ofBo, "", "removed you from a group", ""},
        {ann, "PUT", "/members", add(bo), "added you to a group", ""},
        {ann, "DELETE", "", "", "deleted your group", ""},
    };
    for (auto const& [golfer, method, path, body, toBo, toCy] : steps) {
        CAPTURE(path);
        CHECK(golfer.Send(method, group + path, body).Status == 200);
        CHECK(TakeNews(bo) == toBo);
        CHECK(TakeNews(cy) == toCy);
    }
    CHECK(TakeNews(ann) == ""); // What led to the group has gone with it.
}

TEST_CASE("A stranger's first message is listed as a request, and later ones are only pushed")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    std::string const token = "push-chat-test-" + std::to_string(getpid());
    std::vector<Json> received;
    Mailbox const phone(Mailbox::SharedPath(token), [&](std::string const& text) { received.push_back(Parse(text)); });
    CHECK(bo.Send("PUT", "2/user/me/devices", R"({"Provider":"FCM","Token":")" + token + "\"}").Status == 200);
    auto const start = fmt::format(R"({{"Type":"private","MemberRefs":[{{"Id":{}}}]}})", bo.UserId);
    auto const id = Text(ann.Send("POST", "3/user/me/conversations", start).Data, "Id");

    for (std::string const news : {"wants to chat with you", ""}) {
        CHECK(ann.Send("POST", "3/conversation/" + id + "/messages", R"({"Body":"Hello"})").Status == 200);
        CHECK(TakeNews(bo) == news);
    }
    MainLoop::RunUntil([&] { return received.size() == 2; });
    CHECK(Text(received.at(1), "deeplink") == "corvelapp://conversation/" + id);
}

TEST_CASE("A comment is told to those who have written before, and a challenge to the friends who are in it")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewFriendOf(ann);
    TestClient const cy = NewFriendOf(ann);
    auto const comments =
        "3/social/" + Text(ann.Send("POST", "3/user/me/feed", R"({"Body":"Windy"})").Data, "Id") + "/comments";
    auto const comment = [&](TestClient const& golfer, std::string const& body) {
        CHECK(golfer.Send("POST", comments, boost::json::serialize(JsonObject{{"Body", body}})).Status == 200);
    };
    comment(bo, "Very");
    comment(cy, "Indeed");
    CHECK(TakeNews(bo) == "also commented on a post");
    comment(ann, fmt::format(R"(<link="user:{}"><color=#39a84e>Bo</color></link> yes)", bo.UserId));
    CHECK(TakeNews(bo) == "named you in a comment");
    CHECK(TakeNews(cy) == "also commented on a post");
    CHECK(TakeNews(ann) == "commented on your post; commented on your post");

    CHECK(ann.Send("POST", fmt::format("2/user/me/relationship/{}/remove", cy.UserId)).Status == 200);
    for (auto const golfer : {&ann, &cy, &bo})
        CHECK(golfer->Send("PUT", "2/user/me/challenge/1/subscription").Status == 200);
    CHECK(TakeNews(ann) == "joined a challenge that you are in");
    CHECK(TakeNews(bo) + TakeNews(cy) == "");
}
