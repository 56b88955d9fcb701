/*
 * Puts a single user row on a blank page and checks which action it offers, what a tap does and
 * what becomes of a request that fails or comes too late. Setup fills the same row again and
 * again, as a list does that reuses its rows, so nothing of the former golfer may remain. Closings
 * counts how often the row calls the callback it was given.
 */
#include "Lark/Social/Screens/ButtonListUserElement.h"
#include "Lark/AppTest.h"
#include "Stage/Templates/Template.h"

using namespace Lark;
using namespace Lark::Social;
using Testing::AppTest;

namespace {

// Nora looks at a row. Bo and Cy stand for golfers whom she doesn't know.
struct UserRowTest : AppTest {
    // The members below are initialised before this body runs, so the golfer is signed in when the
    // feed opens.
    UserRowTest()
    {
        DefineView("UI/Social/Feed"); // A blank page, with no other names than the row's.
        Open("/feed");
        Row = Stage::Templates::Instantiate<ButtonListUserElement>("Controls/MenuUserRow", Canvas());
    }

    void Setup(Api::User user)
    {
        Row->Setup(std::move(user), [this] { ++Closings; }, "👏");
    }

    int64_t const Nora = SignIn();
    int64_t const Bo = Server.UserId("lucia.montoro");
    int64_t const Cy = Server.UserId("mikko.rantanen");
    Handle<ButtonListUserElement> Row;
    int Closings = 0;
};

}

TEST_CASE_FIXTURE(UserRowTest, "A row offers what fits the golfer")
{
    std::string const star(Api::PrivilegeName::SpecialUser);
    struct Case {
        Api::User User;
        char const* Icon; // None: nothing to do.
    };
    // A friend gets the chat, a stranger a friend request, a special user a follow instead of a
    // request, and one's own row nothing.
    for (auto const& [user, icon] : {
             Case{{.Id = Bo, .FirstName = "Bo", .Viewer = {.IsFriend = true}}, "icon:chat"},
             Case{{.Id = Bo, .FirstName = "Bo"}, "icon:person_add"},
             Case{{.Id = Bo, .FirstName = "Bo", .Privileges = {star}}, "icon:add"},
             Case{{.Id = Nora, .FirstName = "Nora"}, nullptr},
         }) {
        Setup(user);
        CHECK(Shows(user.FirstName));
        for (std::string const other : {"icon:chat", "icon:person_add", "icon:add"})
            CHECK(Shows(other) == (icon && other == icon));
    }
    // Called directly, as there is no button to tap; the handlers themselves have to refuse.
    Row->OnClick_Profile(); // One's own.
    Row->OnClick_SendFriendRequest();
    CHECK(Closings == 0);
    CHECK(Server.Count("relationship/*/*") == 0);
    Setup({.Id = Bo, .FirstName = "Bo"});
    Tap("Bo");
    CHECK(OpenRoute() == "/profile/" + std::to_string(Bo));
    CHECK(Closings == 1);
}

TEST_CASE_FIXTURE(UserRowTest, "A request is marked once it is sent, and taken back when it fails")
{
    Setup({.Id = Bo, .FirstName = "Bo"});
    // No answer comes at all, which keeps the request under way long enough for the checks that
    // follow.
    Server.Silence("POST request");
    Tap("icon:person_add");
    // While it is under way neither icon shows: the request can't be sent twice, and isn't marked
    // as done too early.
    CHECK_FALSE(Shows("icon:person_add"));
    CHECK_FALSE(Shows("icon:check"));
    Row->OnClick_Profile(); // Not while it is under way.
    CHECK(Closings == 0);
    REQUIRE(Sees("No answer"));
    Tap("OK");
    Wait(1);
    // The failure must not leave the mark of a request that was sent.
    CHECK_FALSE(Shows("icon:check"));

    Server.Restore();
    Tap("icon:person_add");
    CHECK(Sees("icon:check"));
    CHECK_FALSE(Shows("No answer"));
    CHECK_FALSE(Shows("icon:person_add"));

    // A row that has gone over to somebody else shows nothing of the former one.
    Server.Hold("POST follow");
    Setup({.Id = Bo, .FirstName = "Bo", .Privileges = {std::string(Api::PrivilegeName::SpecialUser)}});
    Tap("icon:add");
    Setup({.Id = Cy, .FirstName = "Cy"});
    Server.Release();
    Settle();
    // Makes sure that the request did go out, as the two checks below would hold without it too.
    CHECK(Server.Count("POST follow") == 1);
    CHECK(Shows("icon:person_add"));
    CHECK_FALSE(Shows("icon:check"));
}
