/*
 * Tests the services behind round setup mostly by calling them directly: competitions and their
 * attempts, the order of courses, the choice of fellow players and the choice of tees. The tests
 * that need a server share a fixture with a signed-in golfer, whose home course serves as the
 * starting point. Calls that reach the server are awaited and yield either a value or an error, so
 * both outcomes are checked. Where a service asks the golfer something, the test answers by
 * tapping and then looks at what the service did.
 */
#include <algorithm>

#include "Core/Json.h"
#include "Device/Clock.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Courses/Services/UserCoursesAPI.h"
#include "Lark/GameSession/RoundTest.h"
#include "Lark/Setup/Model/GameCommunityUtils.h"
#include "Lark/Setup/Screens/TeeboxUtils.h"
#include "Lark/Setup/Services/CompetitionService.h"
#include "Lark/Setup/Services/CourseSortingUtils.h"
#include "Lark/Setup/Services/GamePolicyUtils.h"
#include "Lark/Shell/SignedInUser.h"

namespace Lark::Setup {

namespace {

struct SetupTest : GameSession::RoundTest {
    // The list arrives in the background, so the first lookup is repeated until it succeeds. The
    // course is looked up again after settling, so that the result comes from the list as it then
    // stands.
    Courses::CoursePtr HomeCourse()
    {
        auto const& courses = Services::Need<Courses::CourseAPI>();
        auto const clubId = std::to_string(Shell::SignedInUser()->HomeClubId);
        REQUIRE(WaitUntil([&] { return courses.GetByClubId(clubId) != nullptr; }));
        Settle();
        return courses.GetByClubId(clubId);
    }
};

}

TEST_CASE_FIXTURE(SetupTest, "A competition round opens as a game and uses up an attempt")
{
    auto& api = Services::Need<CompetitionService>().API;
    auto const courseId = HomeCourse()->CourseId;
    // A course id of 0 is turned down as an invalid parameter, unlike the server failure below,
    // which is reported as an error of the request.
    CHECK(Await(api.GetByCourseId(0)).Error() == Error::InvalidParameters());
    Server.Fail("competitions");
    CHECK(Await(api.GetByCourseId(courseId)).HasError());
    Server.Restore();
    auto const medal = Await(api.GetByCourseId(courseId)).Value().at(0);

    auto const round = Await(api.CreateRound({medal.Id, courseId, Device::Clock::Get().UtcNow()}));
    auto const game = Await(GameSession::GameManager::LoadById(round.Value().GameId, GameSession::GameIdType::Event));
    CHECK(game.Value()->Competition.IsJoined(Me));
    // The list for a course is remembered and doesn't learn of the new round, whereas asking for
    // the competition by its id does. With 3 attempts left at first, the list still says 3 and the
    // single answer says 2.
    CHECK(Await(api.GetByCourseId(courseId)).Value().at(0).AttemptsRemaining == medal.AttemptsRemaining);
    CHECK(Await(api.Get(medal.Id)).Value().AttemptsRemaining == *medal.AttemptsRemaining - 1);

    AdvanceClock(TimeSpan::FromMinutes(5));
    // The remembered list is still usable after five minutes, but signing out drops it, because
    // attempts belong to one golfer.
    CHECK(api.GetNoFetch(courseId, medal.Id));
    SignOut();
    CHECK(!api.GetNoFetch(courseId, medal.Id));
    CHECK(Await(api.Get(medal.Id)).Error() == Error::InvalidSession());
}

TEST_CASE_FIXTURE(SetupTest, "Courses are offered by distance or country, favourites first if asked")
{
    using namespace CourseSortingUtils;
    auto const home = HomeCourse();
    auto const nearest = GetSortedByLocation(home->Geolocation, /*useFavoriteStatus=*/false);
    CHECK(
        std::ranges::is_sorted(nearest, {}, [&](auto const& course) { return course->DistanceTo(home->Geolocation); }));
    // A course from the far end of the list, which distance alone would not bring near the front.
    // The list needs at least 20 entries.
    auto const far = nearest.at(nearest.size() - 20);
    CHECK(GetSortedByCountry(far->CountryId, /*useFavoriteStatus=*/false).front()->CountryId == far->CountryId);

    REQUIRE(!Await(Courses::UserCoursesAPI::SetCurrentUserFavorite(far->CourseId, true)));
    auto const preferred = GetSortedByLocation(home->Geolocation, /*useFavoriteStatus=*/true);
    // Other favourites may come before it, so the course has to be among the first 20 rather than
    // the very first.
    CHECK(std::ranges::find(preferred, far) - preferred.begin() < 20);
}

TEST_CASE("Friends are offered as players, favourites first, and businesses never")
{
    auto const users = Json::Read<std::vector<Api::UserObjectPtr>>(R"([
        {"UserId":1,"firstName":"Bo","IsFriend":true}, {"UserId":2,"firstName":"Zed","IsFriend":true,"IsFavorite":true},
        {"UserId":3,"firstName":"Émile","IsFriend":true}, {"UserId":4,"firstName":"Fay","IsFriend":true},
        {"UserId":5,"firstName":"Stranger"}, {"UserId":6,"IsFriend":true,"Status":"inactive"},
        {"UserId":7,"IsFriend":true,"Privileges":[{"name":"BUSINESS_USER"}]}])");
    // Joins the ids in the order offered, so one string shows both who is included and in what
    // order.
    auto const offered = [&](bool isSearch) {
        std::string ids;
        for (auto const& user : GameCommunityUtils::BuildPlayerListFromCommunity(&users.Value(), isSearch))
            ids += std::to_string(user->UserId);
        return ids;
    };
    // The favourite leads, and the others follow by name. É is sorted as an E, between Bo and Fay,
    // where a comparison by bytes would put it last. The stranger, the inactive user and the
    // business are left out.
    CHECK(offered(/*isSearch=*/false) == "2134");
    // A search keeps the order it was given and admits strangers, but still neither inactive users
    // nor businesses.
    CHECK(offered(/*isSearch=*/true) == "12345");
}

TEST_CASE_FIXTURE(SetupTest, "Somebody who only plays with friends is asked for friendship, once")
{
    auto const player = Game::GameFixture::MakePlayer(Server.UserId("emil.thygesen"));
    SignOut();
    SignIn("callum.strachan");
    CHECK(GamePolicyUtils::IsAllowedToAddPlayerToGame(*player));
    player->AddToGameAudiencePolicy = Game::AddToGameAudiencePolicy::friends;
    // The check does more than answer: on a refusal it also offers to send a friend request, which
    // is the button tapped next.
    REQUIRE(!GamePolicyUtils::IsAllowedToAddPlayerToGame(*player));
    Tap("Send request");
    Settle();
    // A pending request doesn't count as friendship. The second refusal reports that request
    // instead of offering another, so the server sees one.
    CHECK(!GamePolicyUtils::IsAllowedToAddPlayerToGame(*player));
    CHECK(Sees("Your request is on its way"));
    CHECK(Server.Count("relationship/*/request") == 1);
}

TEST_CASE_FIXTURE(SetupTest, "Golfers choose among all tees, and a handicap round needs a rated one")
{
    Start(Game::GameFormat::StrokePlayIndividual, 1);
    // The second tee has zeros where the first has 74 and 133. For the golfer set up below, that
    // makes it the tee without a rating.
    Current->GetCourseByRoundId(Round()->Id())->Teeboxes = {
        {501, 72, 74, 130, 133, "Red"}, {502, 75, 0, 135, 0, "White"}};
    auto const player = Current->GetPlayer(Me);
    player->Gender = Gender::female;
    auto const limiter = GameSession::GameManager::RegisterAutoSyncLimiter();
    int picks = 0;
    // The index is the row selected on opening, so 1 followed by a tap on Choose takes the second
    // tee, 502.
    auto const open = [&](int index) {
        TeeboxUtils::SelectTeebox(Current, Round()->Id(), Group(), player, false, [&] { ++picks; }, index);
        Settle();
    };
    open(1);
    CHECK(Shows("Red"));
    Tap("Choose");
    Settle();
    CHECK(picks == 1);
    CHECK(Group()->Players[0].TeeboxId == 502);

    Group()->Players[0].HcpStatus = Handicaps::WHSRoundStatus::MARKED;
    open(1);
    Tap("Choose");
    REQUIRE(Sees("This tee isn't rated"));
    // The count is what proves the refusal, since the tee was 502 before the second attempt as
    // well.
    CHECK(picks == 1);
    CHECK(Group()->Players[0].TeeboxId == 502);
}

}
