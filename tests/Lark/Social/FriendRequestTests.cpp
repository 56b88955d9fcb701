#include "Lark/Social/Screens/FriendRequestElements.h"

#include <doctest/doctest.h>

#include "Lark/Api/AnswerBook.h"
#include "Lark/Api/SessionFixture.h"
#include "Lark/Shell/ShellTest.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using namespace Lark::Social;

namespace {

// Golfer 7 is signed in. Karin has asked for friendship, and Leo was asked.
struct RequestTest : Testing::AnswerBook, Testing::SessionFixture, Shell::ShellTest {
    RequestTest() : SessionFixture(ReadOut())
    {
        SignIn();
        Services::Initialize();
        RegisterSession();
        Karin = AddUser(8, "Karin");
        Karin->HomeClub = " ";
        Karin->HasRequestedMyFriendship = true;
        Leo = AddUser(9, "<b>Leo");
        Leo->HasFriendRequest = true;
        CommunityAPI::OverrideUserCommunity(7, Community);
    }
    ~RequestTest()
    {
        Services::Dispose();
        CommunityAPI::ResetAll();
    }

    Api::UserObjectPtr AddUser(int64_t id, char const* name)
    {
        auto const user = std::make_shared<Api::UserObject>();
        user->UserId = id;
        user->SetFirstName(name);
        user->Hcp = -18;
        Community->push_back(user);
        return user;
    }

    CommunityListPtr Community = std::make_shared<CommunityList>();
    Api::UserObjectPtr Karin;
    Api::UserObjectPtr Leo;
};

}

TEST_CASE_FIXTURE(RequestTest, "A request is answered in its row, and can be answered again after a failure")
{
    auto const row =
        Stage::Templates::Instantiate<FriendRequestListElement>("Controls/FriendRequestRow", Canvas->GetNode());
    row->Setup(Karin);
    CHECK(Shows("Karin"));
    CHECK(Shows("HCP 18"));
    CHECK_FALSE(Shows("|"));
    Tap("icon:check");
    REQUIRE(WaitUntil([this] { return Shows("No connection"); }));
    Tap("OK");
    Wait(1);
    Answer("POST user/7/relationship/8/accept", R"({"IsFriend":true})");
    Tap("icon:check");
    CHECK(WaitUntil([this] { return Shows("Great! You are now friends."); }));
    CHECK_FALSE(Shows("icon:check"));
    CHECK(CommunityAPI::IsFriend(8));

    Answer("POST user/7/relationship/9/cancel", "{}");
    row->Setup(Leo);
    CHECK(Shows("<b>Leo")); // As the golfer spells it.
    CHECK_FALSE(Shows("Great! You are now friends."));
    CHECK_FALSE(Shows("icon:check"));
    Tap("icon:close");
    CHECK(WaitUntil([this] { return Shows("Friend request removed."); }));
}

TEST_CASE_FIXTURE(RequestTest, "The community button counts who waits for an answer")
{
    auto const bar = Stage::Templates::Instantiate("Controls/TopBarWidget", Canvas->GetNode());
    auto const badge = bar->FindDeep("CommunityButton")->FindDeep("Badge");
    auto const text = badge->FindDeep("Label")->GetComponent<Stage::Label>();
    CHECK(text->Text() == "1");
    auto const ada = AddUser(10, "Ada");
    ada->HasRequestedMyFriendship = true;
    CommunityAPI::TriggerCommunityChanged(7);
    CHECK(text->Text() == "2");
    CommunityAPI::TriggerCommunityChanged(8); // Somebody else's.
    CHECK(text->Text() == "2");
    Karin->HasRequestedMyFriendship = ada->HasRequestedMyFriendship = false;
    CommunityAPI::TriggerCommunityChanged(7);
    CHECK_FALSE(badge->IsActiveInHierarchy());
}
