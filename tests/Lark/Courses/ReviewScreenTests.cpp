/*
 * Plays through the review screens of one course as a user would, from the list and the form to
 * the prompt that suggests a review after a round. Reviews that should exist beforehand go
 * straight to the test server, and the tests then tap through the screens and look at what is
 * shown, what was sent and how often the server was asked. The suggestion is tested with a made-up
 * game and a clock that is moved by days.
 */
#include "Backend/Database.h"
#include "Device/Preferences.h"
#include "Lark/Courses/CourseScreenTest.h"
#include "Lark/Courses/Screens/Reviews/CourseReviewSuggestionOverlay.h"
#include "Lark/Courses/Screens/Reviews/ReviewElement.h"
#include "Lark/Courses/Services/CourseReviewAPI.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Shell/Prompts/ActionQueue.h"
#include "Lark/Social/Screens/HomeSuggestions.h"
#include "Stage/Input/Input.h"
#include "Stage/Node.h"
#include "Stage/Scene.h"

using namespace Lark;
using namespace Lark::Courses;

namespace {

struct ReviewTest : CourseScreenTest {
    // The tests rely on exact numbers of reviews, so each one starts with none for this course.
    ReviewTest() { Server.Db().Execute("DELETE FROM Reviews WHERE CourseId = ?", Unplayed); }

    // Asks for what is stored, not for what a screen shows; null when there is no review.
    ReviewRatingDataPtr OwnReview() { return Await(CourseReviewAPI::GetUserReview(Unplayed, UserId)).Value(); }

    // Writes as the given golfer without going through the app, so it has to come before the
    // screen that should show it. The route names course 1200, the same as Unplayed.
    void Review(std::string_view golfer, std::string const& body)
    {
        Server.Send(golfer, "PUT 3/user/" + std::to_string(Server.UserId(golfer)) + "/course/1200/review", body);
    }

    void Next(std::string_view button)
    {
        // The wait lets a page or sheet finish moving before the next tap.
        Tap(button);
        Wait(0.5f);
    }

    // Nora has scored so many of the course's holes.
    bool SuggestAfter(int holes)
    {
        Device::Preferences::Get().DeleteKey(Social::SkipHomePromptsKey);
        auto const game = std::make_shared<Game::GameEvent>();
        auto const round = std::make_shared<Game::EventRound>();
        round->SetId(1);
        game->Rounds.push_back(round);
        // SetCourse returns an error, so false means that it worked.
        REQUIRE_FALSE(game->SetCourse(round, Await(Services::Need<CourseAPI>().FetchById(Unplayed)).Value()));
        // The scores name no hole: it is their number for this user that decides.
        for (int hole = 1; hole <= holes; ++hole) {
            auto const score = std::make_shared<Game::HoleScore>();
            score->UserId = UserId;
            score->Strokes = 5;
            game->PlayedHoles.push_back(score);
        }
        auto const group = std::make_shared<Game::RoundGroup>();
        // The group finds its round by this id, the same as set above.
        group->SetRoundId(1);
        // True when a suggestion was queued, which doesn't yet mean that it will be shown.
        return CourseReviewSuggestionOverlay::Enqueue(game, group);
    }
};

}

TEST_CASE_FIXTURE(ReviewTest, "A review keeps what was entered through a failure, and is then listed")
{
    Visit("/courses/1200/reviews/courseview");
    Next("Write a review");
    TapNode("Stars/Star3");
    Wait(1);
    Tap("Slow play");
    TapNode("Stars/Star4"); // Drops the tag.
    Wait(1);
    // With four stars this tag is offered only after "Show more".
    CHECK_FALSE(Shows("Hidden gem"));
    Tap("Show more");
    Tap("Hidden gem");
    Next("Continue");
    // The button reads "Skip" until a category is rated, and "Continue" from then on.
    CHECK(Shows("Skip"));
    TapNode("Greens/Stars/Star2");
    Next("Continue");
    // The keyboard's height is a share of the screen's. Heights count from the bottom, so the
    // button must begin at 40 percent or above.
    GetScene().GetInput().SimulatedKeyboardHeight = 0.4f;
    TapNode("CommentField");
    // The markup must stay plain text, both in what is sent and in the list.
    Type("Quick <b>greens");
    Settle();
    CHECK(FindNode("Send")->WorldRect().Bottom() >= 0.4f * float(GetScene().Screen().Height));
    // Going back and forth must lose nothing: the body checked below holds the stars, category,
    // tag and comment entered before.
    Next("icon:arrow_back");
    Next("Continue");
    PressBack(); // One page back, too.
    Next("Continue");

    Server.Fail("PUT review");
    Tap("Submit");
    CHECK(Sees("Review sending failed"));
    Next("OK");
    Server.Restore("PUT review");
    Tap("Submit");
    CHECK(Sees("Thanks, Nora!"));
    CHECK(Server.Last("PUT review").Body
        == R"({"overall":4,"ratings":{"greens":2},"chips":["hiddengem"],"comment":"Quick <b>greens"})");

    PressBack(); // The review is sent, however the thanks are left.
    CHECK(Sees("Edit your review"));
    CHECK(Sees("Quick <b>greens"));
}

TEST_CASE_FIXTURE(ReviewTest, "No more than six tags can be chosen")
{
    Review("nora.lindqvist",
        R"({"overall":5,"chips":["niceviews","goodguidance","saunaspa","hiddengem","greatvalue","worldclass"]})");
    Visit("/courses/1200/reviews/courseview");
    Next("Edit your review");
    // A seventh tag is ignored. Dropping "Good guidance" makes room, and "Great greens" then goes
    // to the end.
    Tap("Good restaurant");
    Tap("Good guidance");
    Tap("Great greens");
    Next("Continue");
    Next("Skip");
    Next("Update review");
    CHECK_FALSE(Shows("Thanks"));
    CHECK(OwnReview()->Chips
        == std::vector<std::string>{"niceviews", "saunaspa", "hiddengem", "greatvalue", "worldclass", "greatgreens"});
}

TEST_CASE_FIXTURE(ReviewTest, "The form doesn't open empty over a review that couldn't be read")
{
    Review("nora.lindqvist", R"({"overall":2})");
    Visit("/courses/1200/reviews/courseview");
    // Fails only after the list has loaded, so it is the form's own request that goes wrong. An
    // empty form sent from here would replace the stored review.
    Server.Fail("GET review");
    Next("Edit your review");
    Next("OK");
    CHECK_FALSE(Shows("How was"));
    CHECK(Shows("Edit your review"));
}

TEST_CASE_FIXTURE(ReviewTest, "Each order of the reviews is fetched once, and a card opens its details")
{
    Review("henrik.sandell", R"({"overall":4,"ratings":{"pace":3},"comment":"Windy"})");
    Visit("/courses/1200/reviews/courseview");
    Tap("Sort by");
    Next("Written reviews");
    CHECK(Server.Last("GET reviews").Query.find("sort=written") != std::string::npos);
    Tap("Sort by");
    Next("Latest");
    // The list opened in this order, so going back to it needs no third request.
    CHECK(Server.Count("GET reviews") == 2);

    Next("Windy");
    CHECK(Sees("In detail"));
    CHECK(Sees("HCP "));
    Next("Close");
    Tap("Henrik Sandell");
    Reach("/profile/" + std::to_string(Server.UserId("henrik.sandell")));
    PressBack();
    CHECK(Sees("Windy"));
    CHECK(Server.Count("GET reviews") == 2);
}

TEST_CASE_FIXTURE(ReviewTest, "A review shows the tags that have a text, and no others")
{
    Review("henrik.sandell", R"({"overall":4,"chips":["madeup","niceviews"]})");
    Visit("/courses/1200/reviews/courseview");
    CHECK(Sees("Nice views"));
    CHECK_FALSE(Shows("madeup"));
}

TEST_CASE_FIXTURE(ReviewTest, "Deleting a course's last review leads back to the invitation to write the first")
{
    Review("nora.lindqvist", R"({"overall":2})");
    Visit("/courses/show/1200");
    Tap("1 review");
    Reach("/courses/1200/reviews/courseview");
    Tap("icon:more_vert");
    Next("Delete review");
    // The menu entry only asks; this confirms it, and the screen then leaves by itself.
    Tap("Delete");
    Reach("/courses/show/1200");
    CHECK(Shows("Write the first review"));
    CHECK_FALSE(OwnReview());
}

TEST_CASE_FIXTURE(ReviewTest, "After nine holes a review is suggested, and then not for 60 days")
{
    CHECK_FALSE(SuggestAfter(8));
    REQUIRE(SuggestAfter(9));
    Next("Not now");
    CHECK_FALSE(Shell::ActionQueue::IsRunning());

    AdvanceClock(TimeSpan::FromDays(59));
    // A refusal doesn't start the 60 days anew: two days later it is 61 since the first
    // suggestion, and the next one comes.
    CHECK_FALSE(SuggestAfter(18));
    AdvanceClock(TimeSpan::FromDays(2));
    REQUIRE(SuggestAfter(18));
    TapNode("Give4");
    CHECK(Sees("What was good about it?"));
    Settle();
    // The suggestion counts as running while the form it led to is open, and ends when that is
    // left.
    CHECK(Shell::ActionQueue::IsRunning());
    PressBack();
    CHECK(WaitUntil([] { return !Shell::ActionQueue::IsRunning(); }));
}

TEST_CASE_FIXTURE(ReviewTest, "A recent review isn't asked for again, and an old one is offered for an update")
{
    Review("nora.lindqvist", R"({"overall":2})");
    // Queued even so: the recent review is noticed once the action runs, which then ends without
    // showing its sheet.
    REQUIRE(SuggestAfter(18));
    Settle();
    CHECK_FALSE(Shows("Not now"));
    CHECK_FALSE(Shell::ActionQueue::IsRunning());

    AdvanceClock(TimeSpan::FromDays(70));
    REQUIRE(SuggestAfter(18));
    REQUIRE(Sees("Not now"));
    Settle();
    TapNode("Sheet/Update");
    REQUIRE(Sees("Continue"));
    Settle();
    // The form comes filled with the stored review, so it can be sent on without a tap on the
    // stars.
    Next("Continue");
    Next("Skip");
    Next("Update");
    CHECK(WaitUntil([] { return !Shell::ActionQueue::IsRunning(); }));
    // The review sent by the set-up isn't counted, only the update from the form.
    CHECK(Server.Count("PUT course/1200/review") == 1);
    CHECK(OwnReview()->Overall == 2);
}

TEST_CASE_FIXTURE(Testing::AppTest, "A review's age is told in its largest whole unit")
{
    DateTime const now(2026, 5, 1, 10);
    std::pair<double, char const*> const cases[] = {{-3, "Just now"}, {0.5, "Just now"}, {1.2, "1 hour ago"},
        {5, "5 hours ago"}, {26, "1 day ago"}, {6 * 24, "6 days ago"}, {8 * 24, "1 week ago"}, {20 * 24, "2 weeks ago"},
        {45 * 24, "1 month ago"}, {100 * 24, "3 months ago"}};
    // Units are cut off, not rounded: 20 days are 2 weeks and 100 days 3 months. A review from
    // three hours ahead counts as just written.
    for (auto const& [hours, text] : cases)
        CHECK(ReviewElement::GetLocalizedTimeForReview(now.AddHours(-hours), now) == text);
    // Beyond a year the text names the date's year: 13 months before May 2026 is April 2025.
    CHECK(ReviewElement::GetLocalizedTimeForReview(now.AddMonths(-13), now).find("2025") != std::string::npos);
}
