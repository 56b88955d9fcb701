/*
 * Plays golfers who write in the app while the server or the disk fails, and checks that a text is
 * neither lost nor made twice. The main test crosses a table of places to write with a table of
 * troubles. For each pair, Write sends a text under the trouble, and the test then opens the place
 * again, compares its field with the server's tables and sends once more. The other tests follow a
 * draft's photo through restarts, old age, a deleted account and two picks that overlap.
 */
#include "Lark/Storage/Drafts.h"

#include <chrono>
#include <functional>
#include <future>
#include <optional>

#include "Backend/Database.h"
#include "Core/DiskFault.h"
#include "Core/Format.h"
#include "Core/IOUtils.h"
#include "Lark/AppTest.h"
#include "Lark/Chat/Services/ConversationManager.h"
#include "Lark/Media/Screens/MediaViewBridge.h"
#include "Lark/Media/Services/MediaUploader.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Storage/AppData.h"
#include "Lark/Storage/MemoryCache.h"
#include "Stage/Node.h"
#include "Stage/Resources.h"
#include "Stage/Text/InputField.h"

using namespace Lark;

namespace {

// One place where golfers write.
struct Kind {
    char const* Name;
    std::function<void()> Open; // With what wasn't sent there.
    // The node that holds the input field, or has it below itself.
    char const* Field;
    std::function<void()> Send;
    // The server call that a trouble hits when this text is sent.
    char const* Call;
    // A table with its condition, put behind "SELECT count(*) FROM". The text is bound to the
    // question mark.
    char const* Made; // What the server has of a text.
};

// Whether the app runs on after the trouble or is started anew while the trouble lasts.
enum class End { Stays, IsKilled };

struct Trouble {
    char const* Name;
    std::function<void(Testing::AppServer& server, char const* call)> Begin;
    End Lark = End::Stays;
    // The disk is then full from before the place is opened until Write returns, so a draft can't
    // be written either.
    bool FillsDisk = false;
};

Trouble const Troubles[] = {
    {"a lost answer", [](auto& server, auto call) { server.Lose(call); }},
    {"a login page with 200", [](auto& server, auto call) { server.Intercept(call, 200); }},
    {"a login page with 403", [](auto& server, auto call) { server.Intercept(call, 403); }},
    {"a login page with 404", [](auto& server, auto call) { server.Intercept(call, 404); }},
    {"a refusal", [](auto& server, auto call) { server.Fail(call, {.Status = 400}); }},
    {"a kill after the call has arrived", [](auto& server, auto call) { server.Hold(call); }, End::IsKilled},
    {"a kill before that", [](auto& server, auto call) { server.Silence(call); }, End::IsKilled},
    {"a full disk", [](auto& server, auto call) { server.Lose(call); }, End::Stays, /*FillsDisk=*/true},
};

struct DraftsTest : Testing::AppTest {
    int64_t const Me = SignIn();
    std::string const Photo = Stage::Resources::Find("pictures/photo.png");
    std::string const Post = Say("POST 3/user/me/feed");
    // Needs Post, so it must stay below it: members are initialised in the order of their
    // declaration.
    std::string const Comment = Say("POST 3/social/" + Post + "/comments");

    // Posts and comments share one table, so the highest Id is that of the text just sent, as long
    // as nobody else writes in between.
    std::string Say(std::string const& call)
    {
        Server.Send("maja.forsell", call, R"({"Body":"Eagle on the ninth"})");
        return Server.Db().SelectText("SELECT max(Id) FROM Posts");
    }

    Stage::InputField& Field(Kind const& kind)
    {
        auto* const node = FindNode(kind.Field);
        // Ends the test here if the node is missing, with the screen's content as the message,
        // before the pointer is used.
        REQUIRE_MESSAGE(node, Screen());
        return *node->GetComponentInChildren<Stage::InputField>();
    }

    int CountMade(Kind const& kind, std::string const& text)
    {
        return int(Server.Db().SelectInt((std::string("SELECT count(*) FROM ") + kind.Made).c_str(), text));
    }

    void ClosePopups()
    {
        while (Shows("OK")) {
            Tap("OK");
            Settle();
        }
    }

    // The way over the landing page makes sure that the route is opened anew, even if it was
    // already showing. What the field then holds comes from the draft and not from a screen left
    // open.
    void Visit(std::string const& route)
    {
        Open("/landingpage");
        Settle();
        Open(route);
        Settle();
        ClosePopups(); // "Your phone is full."
    }

    void Write(Kind const& kind, Trouble const& trouble, std::string const& text)
    {
        // Lives until the end of the method, so opening, writing and sending all meet the full
        // disk. Its destructor gives the room back.
        std::optional<DiskFault> full;
        if (trouble.FillsDisk)
            full.emplace(DiskFault::Always);
        kind.Open();
        Field(kind).SetText(text);
        // Begins only now, so that opening the place and writing still meet a server that answers.
        trouble.Begin(Server, kind.Call);
        kind.Send();
        Settle();
        // The restart must come before Restore; otherwise the call that is held or silenced could
        // still end normally in the app that is to be killed.
        if (trouble.Lark == End::IsKilled)
            Restart();
        ClosePopups();
        Server.Restore();
    }
};

}

TEST_CASE_FIXTURE(
    DraftsTest, "What a golfer writes is on the server once, or still where it was written, whatever goes wrong")
{
    using Media::MediaType;
    using Social::PostSource;
    namespace MediaViewBridge = Media::MediaViewBridge;
    auto const chat = Server.Db().SelectText("SELECT Id FROM Conversations WHERE Title = 'Saturday four-ball'");
    auto const report = Format::Text("/issuereport/{0}/user", Server.UserId("henrik.sandell"));
    // The node's name is copied into the lambda, which runs long after this call has returned.
    auto const tap = [&](char const* node) { return [=, this] { TapNode(node); }; };

    Kind const kinds[] = {
        {"a post", [&] { Visit("/writepost/SocialFeed"); }, "Writing", tap("Submit"), "POST feed",
            "Posts WHERE Body = ?"},
        {"a photo",
            [&] {
                Visit("/writepost/SocialFeed");
                // A draft that kept its photo shows the button to remove it. Only without one is
                // the photo handed over, by way of the memory cache and the route's last part.
                if (FindNode("RemoveMedia"))
                    return;
                Storage::MemoryCache::Set(MediaViewBridge::FeedPostMediaTypeKey, MediaType::Image);
                Storage::MemoryCache::Set(MediaViewBridge::FeedPostMediaPathKey, Photo);
                Visit("/writepost/SocialFeed/true");
            },
            "Writing", tap("Submit"), "POST feed", "Posts WHERE File NOT NULL AND Body = ?"},
        {"a comment", [&] { Visit("/feedpost/" + Post); }, "Writing", tap("Send"), "POST comments",
            "Posts WHERE Body = ?"},
        {"a reply",
            [&] {
                Visit("/feedpost/" + Post);
                // A draft that still knows whom it answers is left alone; tapping again would hide
                // that it had forgotten.
                if (!Shows("Replying to"))
                    Tap("Reply");
            },
            "Writing", tap("Send"), "POST comments", "Posts WHERE Body = ?"},
        {"a message", [&] { Visit("/conversation/" + chat); }, "Writing", tap("Send"), "POST messages",
            "Messages WHERE Body = ?"},
        {"a photo in a chat",
            [&] {
                Visit("/conversation/" + chat);
                if (!FindNode("Caption"))
                    Await(MediaViewBridge::OpenPostView(PostSource::Chat, chat, {MediaType::Image, Photo, nullptr}));
                Settle();
            },
            "Caption", [&] { Tap("icon:send"); }, "POST messages", "ShownMessages WHERE Body = ?"},
        {"a group",
            [&] {
                Visit("/conversations");
                for (auto const* const step : {"New chat", "New group", "Maja Forsell", "Jonas Ekberg", "Next"})
                    Tap(step);
                Settle();
            },
            "GroupName", [&] { Tap("Create group"); }, "POST conversations", "Conversations WHERE Title = ?"},
        {"a report",
            [&] {
                Visit(report);
                Tap("Something else");
                Tap("Continue");
                Settle();
            },
            "Explanation", [&] { Tap("Send report"); }, "POST report/*/*", "Reports WHERE Reason LIKE '%: ' || ?"},
    };

    DefineView("UI/Home/LandingPage");
    // Makes each text unique, so that counting by text finds this round's alone. 8 kinds, 8
    // troubles and 2 ways to go on give 128 rounds.
    int number = 0;
    for (auto const& kind : kinds) {
        for (auto const& trouble : Troubles) {
            for (bool const isChanged : {false, true}) {
                auto const text = Format::Text("{0} {1}", kind.Name, ++number);
                INFO(std::string(kind.Name));
                INFO(std::string(trouble.Name));
                CAPTURE(isChanged);
                Write(kind, trouble, text);

                kind.Open();
                // Both may be true: after a lost answer the server can have the text while the app
                // still keeps it as unsent. Neither being true would mean that the text is gone.
                bool const isWaiting = Field(kind).Text() == text;
                int const made = CountMade(kind, text);
                CHECK(made <= 1);
                CHECK((isWaiting || made == 1));

                auto const next = isChanged ? text + ", again" : text;
                // A text that is waiting and unchanged isn't set again, so what is sent next is
                // the draft itself, just as it was restored.
                if (!isWaiting || isChanged)
                    Field(kind).SetText(next);
                kind.Send();
                Settle();
                // A waiting draft sent again must not be made twice, so 1. If the field was empty,
                // the server already had the text, and typing it again makes 2. A changed text is
                // new and is made once.
                int const wanted = isChanged || isWaiting ? 1 : 2; // Whoever says the same again means it.
                CHECK(CountMade(kind, next) == wanted);
                // Sending "a post 2, again" must neither add nor remove a "a post 2".
                CHECK((!isChanged || CountMade(kind, text) == made));
                kind.Open();
                CHECK(Field(kind).Text().empty());
                if (FindNode("Caption")) // It lies on every page.
                    Tap("icon:close");
            }
        }
    }
}

TEST_CASE_FIXTURE(
    DraftsTest, "A photo whose upload was cut off is posted later, also when the phone was full meanwhile")
{
    auto const count = [&] {
        return Server.Db().SelectInt("SELECT count(*) FROM Posts WHERE Body = 'Eagle' AND File NOT NULL");
    };
    // Cuts off the upload but not the app's other calls, so the post has to wait for its photo.
    Server.Disconnect("PUT upload/*/*");
    Storage::MemoryCache::Set(Media::MediaViewBridge::FeedPostMediaTypeKey, Media::MediaType::Image);
    Storage::MemoryCache::Set(Media::MediaViewBridge::FeedPostMediaPathKey, Photo);
    Visit("/writepost/SocialFeed/true");
    TapNode("Writing/Field");
    Type("Eagle");
    TapNode("Submit");
    Settle();
    {
        // This start can neither upload nor write to disk. It must not give the post up, because
        // the next start is to send it.
        DiskFault const full(DiskFault::Always);
        Restart();
        Settle();
    }
    CHECK(count() == 0);
    Server.Restore();
    Restart();
    // Nobody taps Submit again: the restart alone has to bring the post to the server.
    CHECK(WaitUntil([&] { return count() == 1; }));
}

TEST_CASE_FIXTURE(DraftsTest, "What wasn't sent goes with the account, or some weeks after it was written")
{
    auto const place = Storage::Drafts::PlaceOf("Posts");
    Visit("/writepost/SocialFeed");
    Type("Eagle");
    REQUIRE(!Await(Media::AttachToDraft(place, {Media::MediaType::Image, Photo, nullptr})));
    auto const draft = Storage::Drafts::Load(place);
    auto const file = Storage::Drafts::MediaOf(draft).MediaPath;
    REQUIRE(IOUtils::FileExists(file));

    SUBCASE("after a month")
    {
        auto old = draft;
        // Moves the draft 31 days back instead of waiting; the next start then finds it too old.
        old.ChangedAt = old.ChangedAt->AddSeconds(-31 * 24 * 3600);
        Storage::Drafts::Save(place, old);
        Restart();
        Settle();
    }
    SUBCASE("with the account")
    {
        Shell::AppCanvas::Instance()->OpenResourceToView("UI/Views/DeleteAccountView");
        TapNode("DeleteButton");
        Tap("Confirm");
        REQUIRE(WaitUntil([] { return !IsSignedIn(); }));
        Settle();
        // Nothing may be left under the keys that belong to this account, whether draft or not.
        CHECK(Services::Need<Storage::AppData>().FindKeys(Storage::AppData::OwnedKey(Me, "")).empty());
    }
    // Holds for both subcases. The test runs anew for each, so each begins with a draft and a file
    // of its own.
    CHECK(Storage::Drafts::Load(place).Text.empty());
    CHECK_FALSE(IOUtils::FileExists(file));
}

TEST_CASE_FIXTURE(DraftsTest, "Of two photos the one that was picked last is kept, however long the other one takes")
{
    auto const place = Storage::Drafts::PlaceOf("Posts");
    std::promise<void> isLastWritten;
    auto const first = Storage::Drafts::Attach(place, Media::MediaType::Image, [&](std::string const& path) {
        // Holds the first photo back until the second is attached. The limit of ten seconds keeps
        // a mistake from hanging the test.
        isLastWritten.get_future().wait_for(std::chrono::seconds(10));
        IOUtils::FileWrite(path, "first");
        return ErrorPtr();
    });
    REQUIRE(!Await(Storage::Drafts::Attach(place, Media::MediaType::Image, [](std::string const& path) {
        IOUtils::FileWrite(path, "last");
        return ErrorPtr();
    })));
    isLastWritten.set_value();
    // Must be awaited before the test ends, since its lambda refers to the promise on this stack.
    // The first photo is now written last, yet the draft must keep the second.
    Await(first);
    auto const kept = Storage::Drafts::MediaOf(Storage::Drafts::Load(place)).MediaPath;
    CHECK(IOUtils::FileRead(kept) == "last");
}
