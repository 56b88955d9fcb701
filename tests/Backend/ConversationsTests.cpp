/*
 * Tests chats from both ends: golfers write, read, leave and block through the web interface,
 * while a listener can hold a stream of events open on a second thread, as a phone does. The
 * listener gathers the stream as text behind a mutex, and the tests wait for pieces of it to
 * appear. Messages have rising numbers, and comparing the last one with the last one seen tells
 * what is unread. Other tests cover photos and films, who runs a group, and the chat that belongs
 * to a game.
 */
#include <atomic>
#include <mutex>
#include <thread>

#include <doctest/doctest.h>
#include <fmt/format.h>
#include <httplib.h>

#include "Backend/Server.h"
#include "Backend/TestServer.h"
#include "Core/Deadline.h"
#include "Core/IOUtils.h"
#include "Core/TemporaryFolder.h"
#include "Video/Clips.h"

using namespace Lark::Backend;

namespace {

// Reads the golfer's events as the application does.
class Listener {
public:
    // The event root ends in a slash, which is cut off because httplib's client takes just the
    // scheme, host and port.
    explicit Listener(TestClient const& client)
        : _http(SharedServer().EventRoot().substr(0, SharedServer().EventRoot().size() - 1))
    {
        // The token is copied into the thread, as the client may be a temporary that is gone once
        // the constructor returns, like the tablet's below.
        _thread = std::thread([this, token = client.Token] {
            // This call lasts as long as the stream does. The function gets each piece as it
            // comes, and returning true asks for more.
            _http.Get("/sse/user/me", {{"Authorization", "Bearer " + token}}, [this](char const* data, size_t length) {
                std::lock_guard const lock(_mutex);
                _text.append(data, length);
                return true;
            });
            // Reached however the stream ends, be it by the server or by the destructor.
            _isOver = true;
        });
        // Waits until the server has opened the stream, so nothing that a test does after making
        // the listener can be missed. A line that begins with a colon is a comment in an event
        // stream.
        CHECK(Has(": open"));
    }
    ~Listener()
    {
        // The stream has to be stopped first, since the thread would otherwise sit in its request
        // and the join would wait for it.
        _http.stop();
        _thread.join();
    }

    // Waits a while for it.
    bool Has(std::string const& text)
    {
        // The lock is taken anew for each look, so the reading thread can add text in between.
        return Lark::Testing::Eventually([&] {
            std::lock_guard const lock(_mutex);
            return _text.find(text) != std::string::npos;
        });
    }
    bool IsOver()
    {
        return Lark::Testing::Eventually([&] { return _isOver.load(); });
    }

private:
    httplib::Client _http;
    std::mutex _mutex;
    std::string _text;
    // Written by the reading thread without the mutex, hence atomic.
    std::atomic<bool> _isOver = false;
    std::thread _thread;
};

// The title is sent for private chats as well, where the other golfer's name is shown instead.
std::string With(TestClient const& other, char const* type)
{
    return fmt::format(R"({{"Type":"{}","Title":"Monday club","MemberRefs":[{{"Id":{}}}]}})", type, other.UserId);
}

std::string PathOf(Json const& conversation) { return "3/conversation/" + Text(conversation, "Id"); }

}

TEST_CASE("A message reaches the other golfer at once")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    // Both devices listen before the chat is made, so that they hear of it from its beginning.
    Listener events(bo);
    Listener tablet(AnotherPhoneOf(bo));
    Json const chat = ann.Send("POST", "3/user/me/conversations", With(bo, "private")).Data;
    CHECK(Text(chat, "Title") == "Test Golfer");
    CHECK(events.Has("event: conversationMemberAdded"));
    // Two golfers have one private chat, whichever of them asks for it.
    CHECK(Text(bo.Send("POST", "3/user/me/conversations", With(ann, "private")).Data, "Id") == Text(chat, "Id"));

    Json const message = ann.Send("POST", PathOf(chat) + "/messages", R"({"Type":"text","Body":"Nine holes?"})").Data;
    CHECK(Integer(message, "Seq") == 2); // The first tells that the chat began.
    // Also fixes the shape of the event: the type on its own line, then the data, with the
    // message's Id in front.
    CHECK(events.Has("event: conversationMessage\ndata: {\"Data\":{\"Id\":\"" + Text(message, "Id") + "\""));

    auto const seen = [&] { return Integer(Member(bo.Get(PathOf(chat)).Data, "Viewer"), "LastSeenSeq"); };
    // The notice of the beginning counts as seen, so just the message is new.
    CHECK(seen() == 1);
    // Pages go from new to old. With a limit of 1 the first holds the message, and its cursor
    // leads to the notice before it.
    TestAnswer const page = bo.Get(PathOf(chat) + "/messages?limit=1&markAsSeen=True");
    CHECK(Text(page.Data.at(0), "Body") == "Nine holes?");
    CHECK(Text(bo.Get(PathOf(chat) + "/messages?limit=1&cursor=" + Text(page.Paging, "Next")).Data.at(0), "Type")
        == "system_start");
    CHECK(seen() == 2);
    CHECK(tablet.Has("\"LastSeenSeq\":2")); // It no longer counts what he has read on his phone.

    CHECK(bo.Send("DELETE", PathOf(chat) + "/message/" + Text(message, "Id")).Status == 403);
    TestClient const stranger = NewGolfer();
    CHECK(stranger.Get(PathOf(chat) + "/messages").Status == 404);
    Json const other = stranger.Send("POST", "3/user/me/conversations", With(bo, "group")).Data;
    // Quotes a message of Ann and Bo's chat. In another chat that is refused, even though Bo is in
    // both, while in their own the answer brings the quoted text along.
    std::string const reply = R"({"Type":"text","Body":"What?","ReplyToId":")" + Text(message, "Id") + "\"}";
    CHECK(stranger.Send("POST", PathOf(other) + "/messages", reply).Code == "1100/1122");
    CHECK(Text(Member(bo.Send("POST", PathOf(chat) + "/messages", reply).Data, "IsReplyTo"), "Body") == "Nine holes?");

    // Logging out has to end the phone's stream as well.
    bo.Send("POST", "2/logout");
    ann.Send("POST", PathOf(chat) + "/messages", R"({"Type":"text","Body":"Hello?"})");
    CHECK(events.IsOver());
    TestClient const cy = NewGolfer();
    Json const left = ann.Send("POST", "3/user/me/conversations", With(cy, "private")).Data;
    CHECK(cy.Send("DELETE", "2/user/me").Status == 200);
    // The chat and its name outlast the other's account, but nothing more can be written to it.
    CHECK(Text(ann.Get(PathOf(left)).Data, "Title") == "Test Golfer");
    CHECK(ann.Send("POST", PathOf(left) + "/messages", R"({"Type":"text","Body":"Hello?"})").Status == 403);
}

TEST_CASE("A message that comes again with its key is answered again, but sent once")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    std::string const chat = PathOf(ann.Send("POST", "3/user/me/conversations", With(bo, "private")).Data);
    // Uses httplib directly because the request needs a header for the key. An answer without a
    // message gives an empty Id.
    auto const send = [&](TestClient const& golfer, char const* key, std::string const& body) {
        size_t const slash = golfer.ApiRoot.find('/', 8);
        httplib::Client client(golfer.ApiRoot.substr(0, slash));
        auto const answer = client.Post(golfer.ApiRoot.substr(slash) + chat + "/messages",
            {{"Authorization", "Bearer " + golfer.Token}, {"Idempotency-Key", key}}, body, "application/json");
        return Text(Member(Parse(answer->body), "Data"), "Id");
    };
    char const* const text = R"({"Type":"text","Body":"Ready?"})";
    CHECK(send(ann, "a", R"({"Type":"unknown"})") == ""); // What was refused may be mended and sent again.
    std::string const first = send(ann, "a", text);
    CHECK(first != "");
    CHECK(send(ann, "a", text) == first);
    // The same text under a new key is a new message, and the same key from another golfer is,
    // too: keys belong to their sender.
    CHECK(send(ann, "b", text) != first);
    CHECK(send(bo, "a", text) != first);
    // The beginning, Ann's two and Bo's one. Neither the refused message nor the repeated one has
    // left anything.
    CHECK(bo.Get(chat + "/messages").Data.as_array().size() == 4); // With the one that tells of the beginning.
}

TEST_CASE("A photo counts as unread once it has come, and one that never comes doesn't")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    std::string const chat = PathOf(ann.Send("POST", "3/user/me/conversations", With(bo, "private")).Data);
    // Announces a photo without sending its file, and returns the path of the message.
    auto const begin = [&] {
        return chat + "/message/" + Text(ann.Send("POST", chat + "/messages", R"({"Type":"image"})").Data, "Id");
    };
    // The number of the last message less the last one seen. If Bo has seen 1 and the last is 2,
    // one is unread.
    auto const unread = [&] {
        Json const seen = bo.Get(chat).Data;
        return Integer(Member(seen, "LastMessage"), "Seq") - Integer(Member(seen, "Viewer"), "LastSeenSeq");
    };
    // Begun and taken back, so this photo never comes.
    ann.Send("DELETE", begin());
    // Begun before the text but finished after Bo has read it. Had the photo kept a place ahead of
    // the text, it would count as seen, and the last check would give 0 instead of 1.
    std::string const slow = begin() + "/file";
    ann.Send("POST", chat + "/messages", R"({"Type":"text","Body":"A photo follows."})");
    CHECK(unread() == 1);

    bo.Get(chat + "/messages?markAsSeen=True");
    // The file goes to an address that the server gives out, and counts as come after the
    // confirmation that follows.
    ann.Send("PUT", Text(Member(ann.Get(slow).Data, "Upload"), "Url"), ann.Get("static/defaults/film.jpg").Body);
    ann.Send("POST", slow + "/confirmupload");
    CHECK(unread() == 1);
}

TEST_CASE("A message can bear a film, which has a still picture, or a photo as it is shown")
{
    TestClient const ann = NewGolfer();
    Json const chat = ann.Send("POST", "3/user/me/conversations", With(NewGolfer(), "private")).Data;
    // Goes through the whole upload: announce the message, ask where the file goes, send it and
    // confirm. The answer to the confirmation describes what has come. The message is announced as
    // a video even when a photo follows.
    auto const send = [&](std::string const& content) {
        Json const message = ann.Send("POST", PathOf(chat) + "/messages", R"({"Type":"video"})").Data;
        std::string const file = PathOf(chat) + "/message/" + Text(message, "Id") + "/file";
        CHECK(ann.Send("PUT", Text(Member(ann.Get(file).Data, "Upload"), "Url"), content).Status == 200);
        return ann.Send("POST", file + "/confirmupload").Data;
    };
    auto const still = [&](std::string const& film) {
        Json const sent = send(film);
        CHECK(Text(sent, "ContentType") == "video/mp4");
        return ann.Get(Text(Member(sent, "Previews").at(0), "Url")).Body;
    };
    Lark::Testing::TemporaryFolder const folder;
    auto const film = *Lark::IOUtils::FileRead(Lark::Testing::MakeClip(folder.Path + "/clip.mp4", "-an -c:v libx264"));
    // These three bytes begin a JPEG.
    CHECK(still(film).starts_with("\xff\xd8\xff"));
    auto const substitute = ann.Get("static/defaults/film.jpg").Body;
    // The film has to give a picture of its own here, or the next check would prove nothing. Cut
    // to 40 bytes it can't be read, and the substitute takes its place.
    CHECK(still(film) != substitute);
    CHECK(still(film.substr(0, 40)) == substitute);

    using namespace std::string_literals;
    // Taken with the phone upright: 256 by 16 pixels that have to be turned.
    Json const photo = send("\xff\xd8\xff\xe1\0\x1e"
                            "Exif\0\0II*\0\x08\0\0\0\1\0\x12\1\3\0\1\0\0\0\6\0\0\0"
                            "\xff\xc0\0\x11\x08\0\x10\1\0\3"s);
    // The sides are those of the turned picture, so 256 by 16 becomes 16 by 256.
    CHECK(Integer(photo, "Width") == 16);
    CHECK(Integer(photo, "Height") == 256);
}

TEST_CASE("A private chat comes back to one who has left it, but not to one who has blocked the other")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    Json const chat = ann.Send("POST", "3/user/me/conversations", With(bo, "private")).Data;
    std::string const path = PathOf(chat);
    auto const write = [&](TestClient const& from) {
        return from.Send("POST", path + "/messages", R"({"Type":"text","Body":"Hello"})").Status;
    };
    // Nobody can be put out of a private chat, they can just leave it themselves.
    CHECK(ann.Send("DELETE", path + "/member/" + std::to_string(bo.UserId)).Status == 403);
    CHECK(bo.Send("DELETE", path + "/member/me").Status == 200);
    CHECK(bo.Get(path).Status == 404);
    // A new message from Ann is enough to bring the chat back to Bo's list.
    CHECK(write(ann) == 200);
    CHECK(bo.Get("3/user/me/conversations").Data.as_array().size() == 1);
    CHECK(bo.Send("DELETE", path + "/member/me").Status == 200);
    // Asking for the chat again returns the old one, and Bo can write in it at once.
    CHECK(Text(bo.Send("POST", "3/user/me/conversations", With(ann, "private")).Data, "Id") == Text(chat, "Id"));
    CHECK(write(bo) == 200);
    // Written before the block, so that changing and deleting it can be tried after it.
    std::string const message =
        path + "/message/" + Text(ann.Send("POST", path + "/messages", R"({"Type":"text","Body":"Hello"})").Data, "Id");

    CHECK(bo.Send("POST", "2/user/me/relationship/" + std::to_string(ann.UserId) + "/block").Status == 200);
    // After the block Ann can neither write nor put new words into an old message, but she can
    // still take her message back and read the chat.
    CHECK(write(ann) == 403);
    CHECK(ann.Send("PUT", message, R"({"Body":"Still here"})").Status == 403);
    CHECK(ann.Send("DELETE", message).Status == 200);
    CHECK(ann.Get(path + "/messages").Status == 200);
}

TEST_CASE("Admins decide who is in a group, and a group always has one")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    Json const group = ann.Send("POST", "3/user/me/conversations", With(bo, "group")).Data;
    std::string const path = PathOf(group);
    std::string const members = path + "/member/";
    // Bo is a member but no admin, so he can neither add anyone nor rename the group.
    CHECK(bo.Send("PUT", path + "/members", R"([{"Id":1002}])").Code == "1100/1003");
    CHECK(bo.Send("PUT", path, R"({"Title":"Mine"})").Code == "1100/1003");
    std::string const notice = path + "/message/" + Text(ann.Get(path + "/messages").Data.at(0), "Id");
    CHECK(ann.Send("PUT", notice, R"({"Body":"No"})").Status == 404); // The system has written it.
    CHECK(ann.Send("PUT", members + "1002", R"({"IsAdmin":true})").Code == "1100/1101"); // As if she had just left.
    CHECK(ann.Send("PUT", path + "/members", R"([{"Id":1002}])").Status == 200);
    CHECK(ann.Get(path + "/members").Data.as_array().size() == 3);
    // All are told of each who comes, so nobody can name hundreds, or the same one again and again.
    auto const add = [&](int64_t first, int count) {
        JsonArray added(2, JsonObject{{"Id", 1002}});
        for (int i = 0; i < count; ++i)
            added.push_back(JsonObject{{"Id", first + i}});
        return ann.Send("PUT", path + "/members", boost::json::serialize(added));
    };
    // Eleven new ones make a list of 13, which is too long. With two new ones it has four entries,
    // the answer names three golfers, as the repeated one counts once, and the group grows from
    // three to five.
    CHECK(add(1008, 11).Status == 400);
    CHECK(ToList(add(1003, 2).Data).size() == 3);
    CHECK(ann.Get(path + "/members").Data.as_array().size() == 5);
    CHECK(Flag(
        bo.Send("PUT", members + "me", R"({"IsAdmin":false,"IsConversationMuted":true})").Data, "IsConversationMuted"));
    // Ann sets the flag, and Bo's phone then sends the opposite. What Ann has set must win both
    // times, as members can't change their own rank. The second turn leaves Bo without it.
    for (bool const isAdmin : {true, false}) { // His phone hasn't heard of it yet.
        ann.Send("PUT", members + std::to_string(bo.UserId), fmt::format(R"({{"IsAdmin":{}}})", isAdmin));
        Json const muted = bo.Send("PUT", members + "me", fmt::format(R"({{"IsAdmin":{}}})", !isAdmin)).Data;
        CHECK(Flag(muted, "IsAdmin") == isAdmin);
    }

    // Ann is the one admin known here, so another member has to take over when she goes.
    CHECK(ann.Send("DELETE", members + "me").Status == 200);
    CHECK(ann.Get(path).Status == 404);
    CHECK(ann.Get("3/user/me/conversations").Data.as_array().empty());
    Json const left = bo.Get(path + "/members").Data;
    // Of the first two members exactly one is an admin.
    CHECK(Flag(left.at(0), "IsAdmin") != Flag(left.at(1), "IsAdmin"));
    Json const other = bo.Send("POST", "3/user/me/conversations", With(ann, "group")).Data;
    // The end of an account hands the group on just as leaving does.
    CHECK(bo.Send("DELETE", "2/user/me").Status == 200);
    CHECK(Flag(Member(ann.Get(PathOf(other)).Data, "Viewer"), "IsAdmin"));
}

TEST_CASE("Who takes over a game runs its chat, too")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    TestClient const cy = NewGolfer();
    Json const game =
        ann.Send("PATCH", "3/game/-1",
               fmt::format(R"({{"Name":"Derby","Players":[{{"UserId":{}}},{{"UserId":{}}},{{"UserId":{}}}]}})",
                   ann.UserId, bo.UserId, cy.UserId))
            .Data;
    std::string const path = "/game/" + std::to_string(Integer(game, "Id"));
    std::string const chat = Text(ann.Send("PUT", "3" + path + "/conversation").Data, "Id");
    // Ann names Cy, although Bo comes first in the list of players. A chat that simply went to the
    // next one would fail the checks below.
    REQUIRE(ann.Send("DELETE", fmt::format("3/user/me{}?newCreatorId={}", path, cy.UserId)).Status == 200);
    auto const isAdmin = [&](TestClient const& who) {
        return Flag(Member(who.Get("3/conversation/" + chat).Data, "Viewer"), "IsAdmin");
    };
    CHECK(isAdmin(cy));
    CHECK(!isAdmin(bo));
}

TEST_CASE("The players of a game have a chat")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    std::string const players = fmt::format(R"([{{"UserId":{}}},{{"UserId":{}}}])", ann.UserId, bo.UserId);
    Json const game =
        ann.Send("PATCH", "3/game/-1", R"({"Name":"Derby","IsPrivate":true,"Players":)" + players + "}").Data;
    std::string const path = "3/game/" + std::to_string(Integer(game, "Id"));
    // There is no chat yet, and joining doesn't make one.
    CHECK(bo.Send("PUT", path + "/conversation/join/me").Status == 403);
    Json const chat = ann.Send("PUT", path + "/conversation").Data;
    CHECK(Text(chat, "Title") == "Derby");
    CHECK(Text(bo.Get("3/user/me/conversations").Data.at(0), "Id") == Text(chat, "Id")); // Without joining it.
    CHECK(Integer(bo.Send("PUT", path + "/conversation").Data, "MemberCount") == 2); // There is one already.
    // Joining a chat that one is already in changes nothing, so the count stays at 2.
    CHECK(Integer(bo.Send("PUT", path + "/conversation/join/me").Data, "MemberCount") == 2);
    CHECK(Text(Member(bo.Get(path).Data, "Conversation"), "Id") == Text(chat, "Id"));
    CHECK(NewGolfer().Send("PUT", path + "/conversation").Status == 403);

    auto const readByAnn = [&] {
        return Integer(Member(ann.Get("3/conversation/" + Text(chat, "Id")).Data, "Viewer"), "LastSeenSeq");
    };
    // Noted before Bo writes, to compare with after the players have changed.
    int64_t const read = readByAnn();
    bo.Send("POST", "3/conversation/" + Text(chat, "Id") + "/messages", R"({"Body":"Who drives?"})");
    TestClient const cy = NewGolfer();
    Json changed = ann.Get(path).Data;
    // The whole game goes back with one more player, and being a player is enough to be in the
    // chat.
    EditList(changed.as_object(), "Players").push_back(JsonObject{{"UserId", cy.UserId}});
    REQUIRE(ann.Send("PATCH", path, boost::json::serialize(changed)).Status == 200);
    CHECK(cy.Get("3/conversation/" + Text(chat, "Id")).Status == 200);
    CHECK(readByAnn() == read); // Bo's question is still news.
    // The path without its leading "3/", so the request goes to 3/user/me/game/ and the number.
    REQUIRE(bo.Send("DELETE", "3/user/me/" + path.substr(2)).Status == 200);
    CHECK(bo.Get("3/conversation/" + Text(chat, "Id")).Status == 404);

    // Also one who has blocked the golfer who takes them out.
    REQUIRE(cy.Send("POST", fmt::format("2/user/me/relationship/{}/block", ann.UserId)).Status == 200);
    changed = ann.Get(path).Data;
    // A player is taken out by a mark on the entry, which stays in the list that is sent.
    for (Json& player : EditList(changed.as_object(), "Players")) {
        if (Integer(player, "UserId") == cy.UserId)
            player.as_object()["IsDeleted"] = true;
    }
    REQUIRE(ann.Send("PATCH", path, boost::json::serialize(changed)).Status == 200);
    CHECK(cy.Get("3/conversation/" + Text(chat, "Id")).Status == 404);
}
