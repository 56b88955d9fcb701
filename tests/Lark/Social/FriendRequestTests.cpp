/*
 * Drives the row that answers a friend request and the badge that counts open requests, both
 * instantiated from templates on a signed-in app. The tests get golfers from the community through
 * one helper, hand them to the row or change them in place, then look at what the screen shows.
 * Server calls are cut off or held at chosen moments, so the order of tap, setup and release
 * matters.
 */
#include "Lark/Social/Screens/FriendRequestElements.h"

#include "Core/MainLoop.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Stage/Text/Label.h"
#include "Lark/AppTest.h"
#include "Stage/Templates/Template.h"

using namespace Lark;
using namespace Lark::Social;
using Testing::AppTest;

namespace {

// Returns the object the community itself holds, so the second test can clear a flag through it
// and see the badge follow.
Api::UserObjectPtr FindInCommunity(int64_t ownId, int64_t userId)
{
    auto const community = MainLoop::RunUntilEnd(CommunityAPI::UserCommunityByID(ownId)).Value();
    auto const found = std::ranges::find(*community, userId, &Api::UserObject::UserId);
    REQUIRE((found != community->end()));
    return *found;
}

}

TEST_CASE_FIXTURE(AppTest, "A request is answered in its row, and can be answered again after a failure")
{
    // Elsa has asked Nora for friendship, and Nora has asked Oskar.
    Server.ChangeUser("elsa.norrman", R"({"HomeClubId":-1,"HomeClub":" "})");
    Server.ChangeUser("oskar.vestin", R"({"firstName":"<b>Oskar","fullName":"<b>Oskar Vestin"})");
    auto const nora = SignIn();
    DefineView("UI/Social/Feed"); // A blank page, with no other names than the row's.
    Open("/feed");
    auto const row = Stage::Templates::Instantiate<FriendRequestListElement>("Controls/FriendRequestRow", Canvas());
    row->Setup(FindInCommunity(nora, Server.UserId("elsa.norrman")));
    CHECK(Shows("Elsa"));
    CHECK(Shows("HCP 31"));
    CHECK_FALSE(Shows("|"));
    // Cuts off just the accepting call. The row must keep its button after the failure, or the
    // second tap below finds nothing.
    Server.Disconnect("POST accept");
    Tap("icon:check");
    REQUIRE(Sees("No connection"));
    Tap("OK");
    Server.Restore();
    Server.Hold("POST accept");
    Tap("icon:check");
    row->Setup(FindInCommunity(nora, Server.UserId("elsa.norrman"))); // Its list has come again.
    Server.Release("POST accept");
    CHECK(Sees("Great! You are now friends."));
    CHECK_FALSE(Shows("icon:check"));
    CHECK(CommunityAPI::IsFriend(Server.UserId("elsa.norrman")));

    // The same row now serves another golfer, so nothing of the former answer may remain. Nora
    // sent this request herself: she can withdraw it but not accept it.
    row->Setup(FindInCommunity(nora, Server.UserId("oskar.vestin")));
    CHECK(Shows("<b>Oskar")); // As the golfer spells it.
    CHECK_FALSE(Shows("Great! You are now friends."));
    CHECK_FALSE(Shows("icon:check"));
    Tap("icon:close");
    CHECK(Sees("Friend request removed."));
}

TEST_CASE_FIXTURE(AppTest, "The community button counts who waits for an answer")
{
    auto const nora = SignIn();
    auto const bar = Stage::Templates::Instantiate("Controls/TopBarWidget", Canvas());
    auto const badge = bar->FindDeep("CommunityButton")->FindDeep("Badge");
    auto const text = badge->FindDeep("Label")->GetComponent<Stage::Label>();
    CHECK(text->Text() == "2");
    FindInCommunity(nora, Server.UserId("elsa.norrman"))->HasRequestedMyFriendship = false;
    // The flag is already cleared, yet the label stays at 2 because the id announced isn't that of
    // the signed-in golfer.
    CommunityAPI::TriggerCommunityChanged(nora + 1); // Somebody else's.
    CHECK(text->Text() == "2");
    CommunityAPI::TriggerCommunityChanged(nora);
    CHECK(text->Text() == "1");
    FindInCommunity(nora, Server.UserId("marcus.ellery"))->HasRequestedMyFriendship = false;
    CommunityAPI::TriggerCommunityChanged(nora);
    // With nobody left waiting the badge goes away instead of showing 0.
    CHECK_FALSE(badge->IsActiveInHierarchy());
}
