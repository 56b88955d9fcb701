/*
 * Drives the prompts that are put before a golfer: friend requests as a popup or as cards, the
 * promo of featured players, the suggestions after a round and the invitation. The fixture signs a
 * golfer in; the tests open a prompt directly, answer it by taps and look at the screen, at the
 * community held by the phone and at the action queue. A queue that has stopped running shows that
 * a prompt has let go, so several tests wait for that after closing one.
 */
#include "Core/Format.h"
#include "Device/Clock.h"
#include "Device/Preferences.h"
#include "Device/ShareSheet.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/AppTest.h"
#include "Lark/Game/GameFixture.h"
#include "Lark/GameSession/Screens/PostRoundNotifications.h"
#include "Lark/Shell/Prompts/ActionQueue.h"
#include "Lark/Social/Screens/HomeSuggestions.h"
#include "Lark/Social/Screens/Invites/FriendInviteOverlay.h"
#include "Lark/Social/Screens/Invites/FriendRequestPopupOverlay.h"
#include "Lark/Social/Services/Relationships.h"
#include "Lark/Social/Screens/Stars/StarsFeaturePromoOverlay.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Storage/AppData.h"
#include "Lark/Storage/MemoryCache.h"

using namespace Lark;
using namespace Lark::Social;
namespace ActionQueue = Shell::ActionQueue;

namespace {

// Elsa and Marcus have asked Nora for friendship.
struct PromptTest : Testing::AppTest {
    // Signing in is the initializer of this field, so it is done before the body of a test runs.
    int64_t const Me = SignIn();

    bool QueueEnds()
    {
        return WaitUntil([] { return !ActionQueue::IsRunning(); });
    }

    // On a later visit of the home page: the promo of featured players has been seen.
    void AllowPrompts()
    {
        // The promo waits a week from this time, so a stamp of now keeps it from coming first.
        Services::Need<Storage::AppData>().Set(
            StarsFeaturePromoOverlay::LastSeenPromoKey, Device::Clock::Get().UtcNow());
        Device::Preferences::Get().DeleteKey(SkipHomePromptsKey);
    }
};

}

TEST_CASE_FIXTURE(
    PromptTest, "Requests are answered in the popup, which comes once, and a new friend stays in the community")
{
    FriendRequestPopupOverlay::TryOpen();
    REQUIRE(Sees("Elsa Norrman"));
    // The first answer fails for want of a connection. The request has to stay in the popup after
    // OK, so that the same button works once the server is back.
    Server.Disconnect("POST accept");
    Tap("Accept");
    Tap("OK");
    Server.Restore();
    Tap("Accept");
    REQUIRE(Gone("Elsa Norrman"));
    CHECK(CommunityAPI::IsFriend(Server.UserId("elsa.norrman")));
    // Marcus hasn't been answered yet. Going back closes the popup all the same, and the queue
    // must not wait for that answer.
    PressBack();
    CHECK(QueueEnds());

    // A request is still left, so an idle queue here comes from the popup having been shown
    // before.
    FriendRequestPopupOverlay::TryOpen();
    CHECK_FALSE(ActionQueue::IsRunning());
}

TEST_CASE_FIXTURE(
    PromptTest, "After a visit to a profile the popup is back, without the request that was refused there")
{
    AllowPrompts();
    FriendRequestPopupOverlay::TryOpen();
    Tap("Elsa Norrman");
    auto const elsa = Server.UserId("elsa.norrman");
    REQUIRE(OpenRoute() == "/profile/" + std::to_string(elsa));
    // The refusal goes past the popup, which has to take it into account when it returns. The
    // checks below need Elsa to be the first of the requesters.
    REQUIRE_FALSE(Await(Relationships::Change(RelationshipAction::Reject, Relationships::Requesters().front(), "Test"))
            .HasError());
    Settle();
    PressBack();
    REQUIRE(Sees("Marcus Ellery"));
    // A card that is out of date gets time to appear; a check right away could pass too early.
    Wait(3);
    CHECK_FALSE(Shows("Elsa Norrman"));
    CHECK(Server.Count("POST accept") == 0);
    Tap("Decline");
    CHECK(Gone("Friend requests"));
}

TEST_CASE_FIXTURE(PromptTest, "Eleven requests are too many for the popup")
{
    // The size is read anew on each turn, so the loop relies on Requesters() seeing the users
    // pushed into the community below.
    for (int64_t id = 1; Relationships::Requesters().size() < 11; ++id) {
        auto const user = std::make_shared<Api::UserObject>();
        user->UserId = id;
        user->HasRequestedMyFriendship = true;
        CommunityAPI::SessionUserCommunity()->push_back(user);
    }
    FriendRequestPopupOverlay::TryOpen();
    CHECK_FALSE(ActionQueue::IsRunning());
    // Without the last one ten requests are left, and that number still opens the popup.
    CommunityAPI::SessionUserCommunity()->pop_back();
    FriendRequestPopupOverlay::TryOpen();
    CHECK(ActionQueue::IsRunning());
}

TEST_CASE_FIXTURE(
    PromptTest, "The cards of requests count each golfer once, and closing them cancels the wait for the next")
{
    auto const users = Relationships::Requesters();
    // The first golfer is passed twice, yet the counter has to read 1/2 and not 1/3.
    FriendInviteOverlay::Open({users[0], users[1], users[0]});
    REQUIRE(Sees("1/2"));
    Tap("Accept");
    REQUIRE(WaitUntil([&] { return CommunityAPI::IsFriend(users[0]->UserId); }));
    PressBack();
    Wait(0.5f);

    FriendInviteOverlay::Open({users[1], users[0]});
    // If the wait for the next card had outlived the closing, it would move these new cards on to
    // 2/2 within these seconds.
    Wait(3);
    CHECK(Shows("1/2"));
    Tap("Later");
    REQUIRE(Sees("2/2"));
    Wait(0.5f);
    Tap("Later");
    CHECK(Gone("Wants to be your friend"));
    // Later is no answer: the request is still open when the cards are gone.
    CHECK(CommunityAPI::HasRequestedFriendship(users[1]->UserId));
}

TEST_CASE_FIXTURE(
    PromptTest, "The promo of featured players holds the queue until their list is left, and waits a week")
{
    // TryOpen returns an error or none. None comes back both when the promo opens and when it
    // isn't due yet, so further down the queue tells the two cases apart.
    CHECK_FALSE(StarsFeaturePromoOverlay::TryOpen());
    CHECK(StarsFeaturePromoOverlay::TryOpen() == Error::DuplicateAction());
    Tap("Show me who");
    REQUIRE(Sees("Lucia Montoro"));
    CHECK(ActionQueue::IsRunning());
    Tap("Done");
    CHECK(QueueEnds());

    CHECK_FALSE(StarsFeaturePromoOverlay::TryOpen());
    CHECK_FALSE(ActionQueue::IsRunning());
    // Eight days are past the week that is counted from the first showing, so the same call now
    // does open the promo.
    AdvanceClock(TimeSpan::FromDays(8));
    CHECK_FALSE(StarsFeaturePromoOverlay::TryOpen());
    REQUIRE(Sees("Follow the best"));
    PressBack();
    CHECK(QueueEnds());
}

TEST_CASE_FIXTURE(PromptTest, "A promo that can't open lets the next prompt come")
{
    StarsFeaturePromoOverlay::ForceOpen();
    Open("/findusers"); // What the golfer has begun goes first.
    CHECK(QueueEnds());
    CHECK_FALSE(Shows("Follow the best"));
}

TEST_CASE_FIXTURE(PromptTest, "After a round only the strangers of the group are suggested, until none is left")
{
    auto const game = std::make_shared<Game::GameEvent>(-1, "Saturday", Me, "WHS", DateTime(2999, 6, 1));
    auto const round =
        game->AddRound(-2, DateTime(2999, 6, 1), *Game::GameFixture::MakeCourse(1001), /*ignoreEvent=*/true);
    auto const group = Game::GroupUtils::AddGroupToRound(*game, round, /*ignoreEvent=*/true);
    // One player of each sort: the golfer, a friend, a guest and a stranger. The names are made
    // up, so that each can be looked for on the screen.
    for (auto const& [id, name] : {std::pair(Me, "Myself"), {Server.UserId("maja.forsell"), "Oldfriend"}, {-5, "Guest"},
             {Server.UserId("priya.raman"), "Stranger"}}) {
        auto const player = Game::GameFixture::MakePlayer(id);
        player->FirstName = name;
        player->IsTemporary = id < 0;
        REQUIRE(game->AddPlayer(
            round, player, group, player->Hcp, nullptr, 0, /*addToNewTeam=*/false, /*hcpStatus=*/{}, /*teeboxId=*/0));
    }
    // The notifications take the game and the group from the memory cache, so both have to be
    // there before ShowNotifications is called.
    Storage::MemoryCache::Set(GameSession::PostRoundUtils::PostRoundGameKey, game);
    Storage::MemoryCache::Set(GameSession::PostRoundUtils::PostRoundGroupKey, group);
    GameSession::PostRoundUtils::SetEndRoundConditions(/*is18Holes=*/false, /*competitionId=*/0);
    GameSession::PostRoundUtils::ShowNotifications();
    GameSession::PostRoundUtils::ShowNotifications(); // Each refresh calls it.
    REQUIRE(Sees("Stranger"));
    CHECK(GameSession::PostRoundUtils::TakePostRoundAdCondition()); // The ad hasn't had its turn over the sheet.
    for (auto const name : {"Myself", "Oldfriend", "Guest"})
        CHECK_FALSE(Shows(name));

    Tap("Stranger");
    Settle();
    // The sheet is out of sight while the tapped golfer is looked at. It has to be back after
    // PressBack, or the button below isn't found.
    CHECK_FALSE(Shows("Good company?"));
    PressBack();
    TapNode("Strangers/AddFriend");
    CHECK(Gone("Good company?"));
}

TEST_CASE_FIXTURE(
    PromptTest, "An invitation is shared from a link, and the home page's card stays closed for the next golfer")
{
    Open("corvelapp://invitefriends");
    Tap("Share a link");
    CHECK(WaitUntil([] { return Phone<Device::SimulatedShareSheet>().Shown.size() == 1; }));
    Tap("Not now");
    Settle();

    // The card's button may not exist until the page is scrolled. Eight drags are the limit, so a
    // card that never comes can't keep the loop going.
    for (int i = 0; i < 8 && !FindNode("HideInvitation"); ++i)
        Drag({540, 600}, {540, 1200}, 90);
    Drag({540, 600}, {540, 1100}, 90);
    TapNode("HideInvitation");
    Settle();
    // The closing has to hold for the phone and not just for the golfer who did it, so somebody
    // else signs in.
    SignOut();
    SignIn("elsa.norrman");
    CHECK(Screen().find("HideInvitation") == std::string::npos);
}
