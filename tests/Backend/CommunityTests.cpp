/*
 * Plays out friendships, refusals and blocks between fresh golfers through the server's web
 * interface. A small helper posts an action from one golfer about another, and the checks then
 * read the result from either side, because what one does has to show in the other's community,
 * notifications and counts. The steps within a test build on each other: a request has to wait
 * before it can be accepted or refused, and a friendship has to exist before it can be a
 * favourite.
 */
#include <doctest/doctest.h>

#include "Backend/TestServer.h"

using namespace Lark::Backend;

TEST_CASE("A request that is accepted makes friends of both")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    auto const change = [](TestClient const& from, TestClient const& to, std::string const& action) {
        return from.Send("POST", "2/user/me/relationship/" + std::to_string(to.UserId) + "/" + action);
    };

    // Nobody has asked yet, so there is nothing to accept.
    CHECK(change(bo, ann, "accept").Status == 409);
    CHECK(Flag(change(ann, bo, "request").Data, "HasFriendRequest"));
    Json const asked = bo.Get("2/user/me/community").Data;
    REQUIRE(asked.as_array().size() == 1);
    CHECK(Flag(asked.at(0), "HasRequestedMyFriendship"));

    // One unread although the list has two entries: the first is a heading, which isn't counted,
    // and the request comes after it.
    CHECK(Integer(bo.Get("2/user/me/notifications/counts").Data, "Unread") == 1);
    Json const notifications = bo.Get("2/user/me/notifications").Data;
    CHECK(Text(notifications.at(0), "TargetType") == "headersevendays");
    CHECK(Integer(Member(notifications.at(1), "Sender"), "UserId") == ann.UserId);

    CHECK(Flag(change(bo, ann, "accept").Data, "IsFriend"));
    CHECK(Integer(bo.Get("2/user/me/notifications/counts").Data, "Unread") == 0);
    CHECK(Flag(ann.Get("2/users?ids=" + std::to_string(bo.UserId)).Data.at(0), "IsFriend"));
    CHECK(Integer(ann.Get("2/user/" + std::to_string(bo.UserId) + "/extra").Data, "FriendsCount") == 1);

    CHECK(!Flag(change(ann, bo, "remove").Data, "IsFriend"));
    CHECK(ToList(bo.Get("2/user/me/notifications").Data).empty()); // Nobody asks any more.
    CHECK(Integer(bo.Get("2/user/me/extra").Data, "FriendsCount") == 0);
    // Nobody can follow themselves.
    CHECK(change(ann, ann, "follow").Status == 400);
}

TEST_CASE("A refusal, a block or the end of the account ends a waiting request, and favourites end with the friendship")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    auto const change = [](TestClient const& from, TestClient const& to, std::string const& action) {
        return from.Send("POST", "2/user/me/relationship/" + std::to_string(to.UserId) + "/" + action);
    };
    // One trace is enough to count as asked, so a negative answer means that both the
    // notifications and the community are empty.
    auto const isAsked = [](TestClient const& who) {
        return !ToList(who.Get("2/user/me/notifications").Data).empty()
            || !ToList(who.Get("2/user/me/community").Data).empty();
    };
    // Both turns use the same two golfers, so each has to end as it began. That is why the block
    // is lifted, and lifting one that was never there, as after the refusal, is answered with 200,
    // too.
    for (char const* end : {"reject", "block"}) {
        CAPTURE(std::string(end));
        CHECK(change(ann, bo, "request").Status == 200);
        CHECK(isAsked(bo));
        CHECK(change(bo, ann, end).Status == 200);
        CHECK(!Flag(ann.Get("2/users?ids=" + std::to_string(bo.UserId)).Data.at(0), "HasFriendRequest"));
        CHECK(change(bo, ann, "accept").Status == 409);
        CHECK(change(bo, ann, "unblock").Status == 200);
        CHECK(!isAsked(bo));
    }
    // Sets up a friendship, which Bo ends after Ann has made him a favourite. Her community must
    // then be empty, so the mark can't outlive the friendship.
    change(ann, bo, "request");
    change(bo, ann, "accept");
    CHECK(Flag(change(ann, bo, "favorite").Data, "IsFavorite"));
    CHECK(!Flag(change(bo, ann, "remove").Data, "IsFriend"));
    CHECK(ToList(ann.Get("2/user/me/community").Data).empty());

    // Cy has nothing to do with the earlier steps, so what he sees comes from this request alone.
    TestClient const cy = NewGolfer();
    change(ann, cy, "request");
    CHECK(isAsked(cy));
    CHECK(ann.Send("DELETE", "2/user/me").Status == 200);
    CHECK(!isAsked(cy));
}

TEST_CASE("A blocked golfer looks blocked to the one who blocks, and can't come near")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    std::string const boId = std::to_string(bo.UserId);
    CHECK(ann.Send("POST", "2/user/me/relationship/" + boId + "/block").Status == 200);
    CHECK(Text(ann.Get("2/users?ids=" + boId).Data.at(0), "Status") == "blocked");
    CHECK(Integer(ann.Get("2/user/me/community/blocks").Data.at(0), "TargetUserId") == bo.UserId);
    // The block also holds against the one who is blocked: Bo's own attempts are refused.
    for (char const* action : {"/request", "/follow"})
        CHECK(bo.Send("POST", "2/user/me/relationship/" + std::to_string(ann.UserId) + action).Status == 403);
}
