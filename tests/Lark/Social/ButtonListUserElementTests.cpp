#include "Lark/Social/Screens/ButtonListUserElement.h"

#include <doctest/doctest.h>

#include "Lark/Api/AnswerBook.h"
#include "Lark/Api/SessionFixture.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Shell/ShellTest.h"
#include "Lark/Social/Services/CommunityAPI.h"

using namespace Lark;
using namespace Lark::Social;

namespace {

// Golfer 7 is signed in and looks at a row.
struct UserRowTest : Testing::AnswerBook, Testing::SessionFixture, Shell::ShellTest {
    UserRowTest() : SessionFixture(ReadOut())
    {
        SignIn();
        Users = std::make_shared<Api::UserAPI>(*Session, MakeStore(Storage::AppDB::Users));
        auto& services = Services::Initialize();
        RegisterSession();
        services.Register(Users);
        DefineView("UI/Profile/Profile");
        Answer("GET users", R"([{"UserId":8}])");
        Row = Stage::Templates::Instantiate<ButtonListUserElement>("Controls/MenuUserRow", Canvas->GetNode());
    }
    ~UserRowTest()
    {
        Services::Dispose();
        Social::CommunityAPI::ResetAll();
    }

    void Setup(Api::User user)
    {
        Row->Setup(std::move(user), [this] { ++Closings; }, "👏");
    }

    std::shared_ptr<Api::UserAPI> Users;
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
    for (auto const& [user, icon] : {
             Case{{.Id = 8, .FirstName = "Bo", .Viewer = {.IsFriend = true}}, "icon:chat"},
             Case{{.Id = 8, .FirstName = "Bo"}, "icon:person_add"},
             Case{{.Id = 8, .FirstName = "Bo", .Privileges = {star}}, "icon:add"},
             Case{{.Id = 7, .FirstName = "Nora"}, nullptr},
         }) {
        Setup(user);
        CHECK(Shows(user.FirstName));
        for (std::string const other : {"icon:chat", "icon:person_add", "icon:add"})
            CHECK(Shows(other) == (icon && other == icon));
    }
    Row->OnClick_Profile(); // One's own.
    Row->OnClick_SendFriendRequest();
    CHECK(Closings == 0);
    CHECK(Server.Requests().empty());
    Setup({.Id = 8, .FirstName = "Bo"});
    Tap("Bo");
    CHECK(OpenRoute() == "/profile/8");
    CHECK(Closings == 1);
}

TEST_CASE_FIXTURE(UserRowTest, "A request is marked once it is sent, and taken back when it fails")
{
    Setup({.Id = 8, .FirstName = "Bo"});
    Tap("icon:person_add");
    CHECK_FALSE(Shows("icon:person_add"));
    CHECK_FALSE(Shows("icon:check"));
    Row->OnClick_Profile(); // Not while it is under way.
    CHECK(Closings == 0);
    REQUIRE(WaitUntil([this] { return Shows("No connection"); }));
    Tap("OK");
    Wait(1);
    CHECK_FALSE(Shows("icon:check"));

    Answer("POST user/7/relationship/8/request", R"({"HasFriendRequest":true})");
    Tap("icon:person_add");
    CHECK(WaitUntil([this] { return Shows("icon:check"); }));
    CHECK_FALSE(Shows("No connection"));
    CHECK_FALSE(Shows("icon:person_add"));

    // A row that has gone over to somebody else shows nothing of the former one.
    Answer("POST user/7/relationship/8/follow", "{}");
    Setup({.Id = 8, .FirstName = "Bo", .Privileges = {std::string(Api::PrivilegeName::SpecialUser)}});
    Tap("icon:add");
    Setup({.Id = 9, .FirstName = "Cy"});
    CHECK(WaitUntil([this] { return Server.Requests().back().Target.ends_with("/follow"); }));
    Wait(0.5f);
    CHECK(Shows("icon:person_add"));
    CHECK_FALSE(Shows("icon:check"));
}
