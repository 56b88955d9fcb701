/*
 * Taps through feeds, posts, lists of people, reports, media and chats, and at the end through two
 * sections of the user search. Before that it changes a few rows on the server so that the pages
 * have something to tap. Expected routes contain the exact profile id where it is known and a
 * digit pattern where it isn't.
 */
#include <string>

#include "Backend/Database.h"
#include "Lark/Whole/Ways.h"
#include "Stage/ScreenReader.h"

using namespace Lark::Testing;

TEST_CASE_FIXTURE(AppTest, "Taps lead to the feeds, the lists of people, the galleries and the chats")
{
    // Puts both golfers into the same home club, which the section for users from that club relies
    // on below.
    for (auto const golfer : {"nora.lindqvist", "greta.hollmann"})
        Server.ChangeUser(golfer, R"({"HomeClubId":1})");
    auto const nora = SignIn();
    auto const me = "/profile/" + std::to_string(nora);
    // Takes the round with the latest start. Its feed is expected to be empty, as the ways tap "No
    // posts yet" there.
    auto const ownFeed = "/feed/"
        + Server.Db().SelectText("SELECT RoundId FROM UserRounds WHERE UserId = ? ORDER BY StartTime DESC", nora);
    auto const profileOf = [&](char const* golfer) { return "/profile/" + std::to_string(Server.UserId(golfer)); };
    auto const business = profileOf("harbour.golfweek");
    // Gives one message a picture, so that the chat's settings can offer "Media (1)".
    Server.Db().Execute("UPDATE Messages SET File = 'posts/green.png' WHERE Body = 'Happy to win twice.'");

    Follow(*this,
        {
            {"", {"#OnCourse"}, "/friendsoncourse"},
            {"back", {"#Friends"}, me + "/community/full/friends"},
            {"", {"Pending friend requests"}, me + "/community/requests"},
            {"back", {"#FindGolfers"}, "/findusers"},
            {"", {"#ViewAll"}, me + "/community/requests"},
            {"/landingpage", {"#Feed"}, "/feed"},
            {"", {"How was your round?"}, "/writepost/SocialFeed/False"},
            {"/feed", {"1 comment"}, R"(/feedpost/\d+)"},
            {"back", {"#CommentButton"}, R"(/feedpost/\d+/true)"},
            {"/feed", {"#PostMenu", "Report post"}, R"(/issuereport/\d+/Post/\d+)"},
            {"/feed", {"#StarsHeader/ViewAll"}, "/findusers/stars"},
            {me, {"#FollowsCount"}, me + "/community/full/followers"},
            {"back", {"#AllMedia"}, me + "/media"},
            {"back", {"#AllPosts"}, me + "/history"},
            {business, {"#FollowersCount"}, business + "/community/follows/followers"},
            {profileOf("marcus.ellery"), {"#ExtraSettingsButton", "Report account"}, R"(/issuereport/\d+/User)"},
            {profileOf("elsa.norrman"), {"#MutualFriends"}, R"(/mutualfriends/\d+)"},
            {"/landingpage", {"#ConversationsButton"}, "/conversations"},
            {"", {"Saturday four-ball", "#Settings", "Media (1)"}, R"(/conversation/\d+/media)"},
            {"/landingpage", {"Aino", "#FeedTab"}, R"(/feed/\d+)"},
            {ownFeed, {"No posts yet"}, "/writepost/RoundFeed"},
            {ownFeed, {"#ChatTab"}, "/conversations/game"},
        });

    // Each section has a link of the same name beside its title.
    for (auto const& [title, route] : {std::pair("Users you may know", "/findusers/suggestions"),
             std::pair("Users from your home club", "/findusers/homeclub")}) {
        // Tapping the title leaves the route as it is. The step is there to scroll the section
        // into reach before its position is read.
        Follow(*this, {{"/findusers", {title}, "/findusers"}});
        // The link is hit by position: a fixed x to the right and the height of the title's
        // centre. If the title isn't on the screen, at(0) throws and the test fails.
        Tap({940, Lark::Stage::ScreenReader::FindText(GetScene(), title).at(0).Area.Center().Y});
        CHECK(OpenRoute() == route);
    }
}
