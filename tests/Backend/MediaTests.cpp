#include <filesystem>

#include <doctest/doctest.h>
#include <fmt/format.h>

#include "Backend/TestServer.h"

using namespace Lark::Backend;

TEST_CASE("A picture goes from the disk with what shows it, and all of a golfer's with the account")
{
    TestClient const other = NewGolfer();
    TestClient ann = NewGolfer();
    std::string const picture = other.Get("static/defaults/film.jpg").Body;
    // Returns where the picture lies.
    auto const upload = [&](std::string const& file) {
        REQUIRE(ann.Send("PUT", Text(Member(ann.Get(file).Data, "Upload"), "Url"), picture).Status == 200);
        return Text(ann.Send("POST", file + "/confirmupload").Data, "Url");
    };
    auto const isThere = [&](std::string const& address) {
        std::string const path = SharedDataFolder() + "/files" + address.substr(address.find('/', 8));
        bool const exists = std::filesystem::exists(path);
        CHECK((other.Get(address).Status == 200) == exists);
        return exists;
    };
    std::string const chat = "3/conversation/"
        + Text(ann.Send("POST", "3/user/me/conversations",
                      fmt::format(R"({{"Type":"private","MemberRefs":[{{"Id":{}}}]}})", other.UserId))
                   .Data,
            "Id");
    std::string const avatar = "3/user/me/asset/Avatar";
    auto const begin = [&](std::string const& path) {
        return Text(
            ann.Send("POST", path, R"({"Type":")" + std::string(path.ends_with("feed") ? "I" : "i") + "mage\"}").Data,
            "Id");
    };
    auto const post = [&] { return "3/social/" + begin("3/user/me/feed"); };
    auto const message = [&] { return chat + "/message/" + begin(chat + "/messages"); };

    for (std::string const& shown : {post(), message(), avatar}) {
        CAPTURE(shown);
        std::string const address = upload(shown == avatar ? shown : shown + "/file");
        CHECK(isThere(address));
        CHECK(ann.Send("DELETE", shown).Status == 200);
        CHECK(!isThere(address));
    }
    std::string const former = upload(avatar);
    std::string const addresses[] = {upload(avatar), upload(post() + "/file"), upload(message() + "/file")};
    CHECK(!isThere(former));
    for (std::string const& address : addresses)
        CHECK(isThere(address));
    std::string const waiting = post() + "/file";
    REQUIRE(ann.Send("PUT", Text(Member(ann.Get(waiting).Data, "Upload"), "Url"), picture).Status == 200);
    CHECK(ann.Send("DELETE", "2/user/me").Status == 200);
    for (std::string const& address : addresses)
        CHECK(!isThere(address));
    CHECK(!std::filesystem::exists(
        SharedDataFolder() + "/files/uploads/posts/" + waiting.substr(9, waiting.find('/', 9) - 9)));
    CHECK(Flag(other.Get(chat + "/messages").Data.at(0), "IsDeleted"));
}

TEST_CASE("A file that never came isn't confirmed, and one that came is confirmed as often as a phone asks")
{
    TestClient const ann = NewGolfer();
    auto const people =
        fmt::format(R"("MemberRefs":[{{"Id":{}}},{{"Id":{}}}])", NewGolfer().UserId, NewGolfer().UserId);
    Json const group =
        ann.Send("POST", "3/user/me/conversations", R"({"Type":"group","Title":"Trip",)" + people + "}").Data;
    std::string const chat = "3/conversation/" + Text(group, "Id");
    Json const message = ann.Send("POST", chat + "/messages", R"({"Type":"image"})").Data;
    Json const post = ann.Send("POST", "3/user/me/feed", R"({"Type":"Image"})").Data;
    std::string const files[] = {"3/user/me/asset/Avatar", chat + "/asset/icon",
        chat + "/message/" + Text(message, "Id") + "/file", "3/social/" + Text(post, "Id") + "/file"};
    for (std::string const& file : files) {
        CAPTURE(file);
        std::string const upload = Text(Member(ann.Get(file).Data, "Upload"), "Url");
        CHECK(ann.Send("POST", file + "/confirmupload").Status == 400);
        ann.Send("PUT", upload, ann.Get("static/defaults/film.jpg").Body);
        std::string const stored = Text(ann.Send("POST", file + "/confirmupload").Data, "Url");
        CHECK(stored.ends_with(".jpg"));
        CHECK(Text(ann.Send("POST", file + "/confirmupload").Data, "Url") == stored);
    }
}
