/*
 * Tests through the HTTP interface who may read and change a golfer's record, how pictures are
 * uploaded and which static files are served. Most cases sign up a fresh golfer, so they don't
 * disturb each other, and use golfer 1001 as the other person whose data must stay closed. Refused
 * requests are often followed by a read that shows the stored state is unchanged.
 */
#include <doctest/doctest.h>

#include "Backend/Server.h"
#include "Backend/TestServer.h"

using namespace Lark::Backend;

TEST_CASE("Nobody sees another golfer's address, account or settings")
{
    TestClient const client = NewGolfer();
    Json const user = client.Get("2/users?ids=1001").Data.at(0);
    // The name proves that a real record came back; otherwise the missing members below would mean
    // nothing.
    CHECK(Text(user, "fullName") == "Nora Lindqvist");
    for (char const* hidden :
        {"Email", "ContactEmail", "Account", "Birthday", "Language", "Units", "NotificationSettings", "CollectStats"}) {
        CAPTURE(hidden);
        CHECK(!user.as_object().contains(hidden));
    }
}

TEST_CASE("What belongs to another golfer can't be changed or read")
{
    TestClient const client = NewGolfer();
    struct {
        char const* Method;
        char const* Path;
        char const* Body;
    } const calls[] = {
        {"PATCH", "2/user/1001", R"({"firstName":"X"})"},
        {"DELETE", "2/user/1001", ""},
        {"POST", "2/user/1001/changepassword", R"({"OldPassword":"early-birdie","NewPassword":"secret-1"})"},
        {"GET", "2/user/1001/triggers", ""},
        {"GET", "2/user/1001/linkedaccounts", ""},
        {"PUT", "3/user/1001/asset/Cover?path=defaults/default_cover_1.jpg", ""},
        {"POST", "2/user/1001/relationship/1002/remove", ""},
    };
    // This client has no token, so the server must answer 401, not knowing who asks. The signed-in
    // golfer gets 403 for the same calls, being known but not the owner.
    TestClient const stranger(client.ApiRoot);
    for (auto const& [method, path, body] : calls) {
        CAPTURE(path);
        CHECK(client.Send(method, path, body).Status == 403);
        CHECK(stranger.Send(method, path, body).Status == 401);
    }
}

TEST_CASE("A golfer changes the own record, but not what the server decides")
{
    TestClient const client = NewGolfer();
    std::string const path = "2/user/" + std::to_string(client.UserId);
    // The whole record goes back, as from a client that edits what it has read. Members the server
    // decides are therefore ignored without refusing the request: the name, handicap and country
    // change, while Privileges, HideAds and UserId keep their values.
    JsonObject record = client.Get("2/users?ids=" + std::to_string(client.UserId)).Data.at(0).as_object();
    record["firstName"] = "Åsa";
    record["Hcp"] = 2;
    record["CountryId"] = 73;
    record["Privileges"] = Parse(R"([{"name":"ADMINISTRATOR"}])");
    record["HideAds"] = true;
    record["UserId"] = 1001;
    Json const changed = client.Send("PATCH", path, boost::json::serialize(record)).Data;
    CHECK(Text(changed, "fullName") == "Åsa Golfer");
    CHECK(Real(changed, "Hcp") == 2);
    CHECK(Text(changed, "Country") == "Finland");
    CHECK(List(changed, "Privileges").empty());
    CHECK(!Flag(changed, "HideAds"));
    CHECK(Integer(changed, "UserId") == client.UserId);

    for (char const* wrong :
        {R"({"Hcp":-60})", R"({"firstName":"","lastName":" "})", R"({"Email":"nora.lindqvist@lark.example"})",
            R"({"CollectStats":"yes"})", R"({"Gender":1.5})", R"({"NotificationSettings":{"Birdie":"x"}})",
            R"({"PlayingHandicap":1e300})", R"({"HomeClubId":999999})", R"([1])", R"({"Hcp":)"}) {
        CAPTURE(wrong);
        TestAnswer const answer = client.Send("PATCH", path, wrong);
        // The lower bound also catches status 0, which Send returns when no reply came; the upper
        // one catches a server error caused by bad input.
        CHECK(answer.Status >= 400);
        CHECK(answer.Status < 500);
    }
    // This is well-formed JSON with a value of 70,000 characters, so the refusal can't come from
    // its syntax.
    auto const large = R"({"NotificationSettings":{"Else":")" + std::string(70'000, 'x') + "\"}}";
    CHECK(client.Send("PATCH", path, large).Status == 400);
    // Still the 2 from the accepted change, so the refused -60 left no trace.
    CHECK(Real(client.Get("2/users?ids=" + std::to_string(client.UserId)).Data.at(0), "Hcp") == 2);
}

TEST_CASE("One phone's switch leaves alone what another phone has switched")
{
    TestClient const client = NewGolfer();
    auto const change = [&](char const* body) { return client.Send("PATCH", "2/user/me", body).Data; };
    // Each request names a single switch. If the settings were replaced instead of joined, Birdie
    // would lose its 0 with the second request. RoundStart was never sent and shows the default of
    // 1.
    change(R"({"NotificationSettings":{"Birdie":0}})");
    Json const record = change(R"({"NotificationSettings":{"RoundEnd":0},"firstName":"Sp "})");
    Json const switches = Member(record, "NotificationSettings");
    CHECK(Integer(switches, "Birdie") == 0);
    CHECK(Integer(switches, "RoundEnd") == 0);
    CHECK(Integer(switches, "RoundStart") == 1);
    CHECK(Text(record, "fullName") == "Sp Golfer"); // Phones put a blank behind each word.
}

TEST_CASE("An uploaded picture gets a new address, and confirming twice is harmless")
{
    TestClient const client = NewGolfer();
    Json const asset = client.Get("3/user/me/asset/Avatar").Data;
    std::string const target = Text(Member(asset, "Upload"), "Url");
    // The explicit length of 34 keeps the zero bytes, at the first of which a plain literal would
    // end. In a PNG the width is at bytes 16 to 19 and the height at 20 to 23, high byte first:
    // here 32 and 16.
    std::string const picture = std::string("\x89PNG\r\n\x1a\n\0\0\0\x0dIHDR\0\0\0\x20\0\0\0\x10 and so on", 34);
    TestClient const uploader(client.ApiRoot); // The address itself is the right to write.
    // One altered character at the end must make the address worthless, since no token stands
    // behind it.
    CHECK(uploader.Send("PUT", target.substr(0, target.size() - 1) + "x", picture).Status == 403);
    std::string huge = picture; // 8192 x 8192 pixels, which would cost each viewer 256 MB.
    // Bytes 18 and 22 become 0x20 and the ones after them 0, so both sides read 0x2000, which is
    // 8192.
    huge[18] = huge[22] = '\x20';
    huge[19] = huge[23] = '\0';
    // The upload itself is accepted; the content is judged when it is confirmed. After that
    // refusal the same address still takes the proper picture.
    CHECK(uploader.Send("PUT", target, huge).Status == 200);
    CHECK(client.Send("POST", "3/user/me/asset/Avatar/confirmupload", "waitForCompletion=True").Status == 400);
    CHECK(uploader.Send("PUT", target, picture).Status == 200);

    Json const confirmed = client.Send("POST", "3/user/me/asset/Avatar/confirmupload", "waitForCompletion=True").Data;
    CHECK(uploader.Get(Text(confirmed, "Url")).Body == picture);
    CHECK(Integer(confirmed, "Width") == 32);
    CHECK(Integer(confirmed, "Height") == 16);
    CHECK(Text(client.Send("POST", "3/user/me/asset/Avatar/confirmupload").Data, "Url") == Text(confirmed, "Url"));
    Json const user = client.Get("2/users?ids=" + std::to_string(client.UserId)).Data.at(0);
    CHECK(Text(user, "AvatarUrl") == Text(confirmed, "Url"));
    CHECK(Flag(user, "HasAvatar"));

    // The literal is in two parts because the f of ftyp is a hex digit and would otherwise extend
    // the escape \x10.
    std::string const film("\0\0\0\x10"
                           "ftypisom1234",
        16);
    // A film, a PNG cut off after four bytes, a JPEG with start and end markers but nothing
    // between, and a web page. Each is refused on confirming, and the avatar confirmed before
    // stays in place.
    for (std::string const& other :
        {film, std::string("\x89PNG"), std::string("\xff\xd8\xff\xd9"), std::string("<html>")}) {
        Json const offer = client.Get("3/user/me/asset/Avatar").Data;
        CHECK(uploader.Send("PUT", Text(Member(offer, "Upload"), "Url"), other).Status == 200);
        CHECK(client.Send("POST", "3/user/me/asset/Avatar/confirmupload").Status == 400);
        CHECK(Text(client.Get("3/user/me/asset/Avatar").Data, "Url") == Text(confirmed, "Url"));
    }
}

TEST_CASE("Static files come from their folder only")
{
    TestClient const client(SharedServer().ApiRoot());
    std::string const root = SharedServer().StaticRoot();
    // Fetching an existing picture first shows that the root address works, so the 404s below are
    // about the paths that climb out of the folder, once with an encoded slash and once with plain
    // ones.
    CHECK(client.Get(root + "portraits/1001.png").Body.starts_with("\x89PNG"));
    CHECK(client.Get(root + "..%2Fworld.json").Status == 404);
    CHECK(client.Get(root + "defaults/../../world.json").Status == 404);
}
