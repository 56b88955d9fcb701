// What the services fetch for one user is gone with that user, whenever the answer comes.
#include <doctest/doctest.h>

#include <functional>
#include <vector>

#include "Lark/Api/AnswerBook.h"
#include "Lark/Api/AssetAPI.h"
#include "Lark/Api/PrivilegesAPI.h"
#include "Lark/Api/ReportingAPI.h"
#include "Lark/Api/SessionFixture.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Courses/Services/ClubAPI.h"
#include "Lark/Courses/Services/UserCoursesAPI.h"
#include "Lark/Notifications/Services/MessagingAPI.h"
#include "Lark/Shell/TriggersAPI.h"
#include "Lark/Social/Services/CommunityAPI.h"

using namespace Lark;
using namespace Lark::Api;
using namespace Lark::Courses;
using namespace Lark::Shell;
using namespace Lark::Social;

namespace {

// Drops the result, so that fetches of different types fit the one Fetch type of a Case. An error
// in the result isn't looked at either.
template<typename T>
Task<> Await(Task<T> task)
{
    (void)co_await task;
}

// Golfer 7 is signed in.
struct SignedIn : Testing::AnswerBook, Testing::SessionFixture {
    SignedIn() : SessionFixture(ReadOut())
    {
        SignIn();
        Services::Initialize();
        RegisterSession();
        TriggersAPI::ResetAll(); // Out of the developers' mode.
    }
    ~SignedIn() { Services::Dispose(); }

    // At once, so that no answer gets in between.
    void SignInAgain()
    {
        // The session goes straight into storage, since a login would need the main loop, and that
        // could let the late answer in. The id is 7 again, so that comparing ids can't tell the
        // new session from the old one.
        AppData->Set("LoginResponse", SessionData{.UserId = 7, .AccessToken = "T1"});
        REQUIRE(Session->Data().IsValid());
    }
    void ChangeServer()
    {
        // Goes away and comes back, so that the requests that follow reach the scripted server
        // again.
        APIRequest::SetOverrideServer(ServerType::Sandbox);
        APIRequest::SetOverrideServer(ServerType::Local);
    }
};

struct ServicesFixture : SignedIn {
    // Call and Answer go into the answer book, Fetch starts the request, and IsKept asks the
    // service whether it holds the result.
    struct Case {
        std::string Call;
        std::string Answer;
        std::function<Task<>()> Fetch;
        std::function<bool()> IsKept;
    };

    ServicesFixture()
    {
        // Events counts what the services announce, whichever of them it is. Listeners is declared
        // after Users and Messaging and so is destroyed before them.
        Listeners += UserAPI::OnUserRefresh().Add([this](auto const&) { ++Events; });
        Listeners += CommunityAPI::OnUserCommunityChanged().Add([this](auto, auto const&) { ++Events; });
        Listeners += Messaging.OnInAppNotificationReceived.Add([this](auto const&) { ++Events; });
        Listeners += Messaging.OnInAppNotificationCountsChanged.Add([this](auto const&) { ++Events; });
    }

    // For caches that only show in the requests they save.
    template<typename Fetch>
    static Case Cached(std::string const& call, std::string const& answer, Fetch fetch)
    {
        return {call, answer, [fetch] { return Await(fetch()); },
            [fetch] {
                // A task that is complete at once came from the cache. One that isn't is run to
                // its end, so that no request is left over for the next case; asking can therefore
                // fill the cache itself.
                auto const again = fetch();
                bool const isCached = again.IsCompleted();
                (void)Run(again);
                return isCached;
            }};
    }

    // The search for clubs is checked through ClubById, because the search has to fill the cache
    // which that reads. The book has no answer to "GET club/4", so the check can't get the club
    // from the server by itself.
    std::vector<Case> Cases()
    {
        return {
            {"GET users", R"([{"UserId":8}])", [this] { return Await(Users.GetByID(8)); },
                [this] { return Users.GetByIDNoFetch(8) != nullptr; }},
            {"GET user/8/extra", R"({"FriendsCount":3})", [this] { return Await(Users.GetExtrasByID(8)); },
                [this] { return Users.GetExtrasByIDNoFetch(8).Value().FriendsCount == 3; }},
            {"POST report/User/8", "null", [this] { return Await(Reports.Report({.TargetId = "8"})); },
                [this] { return Reports.IsReported(ReportType::User, "8"); }},
            {"GET user/7/community", R"([{"UserId":8,"IsFriend":true}])",
                [] { return Await(CommunityAPI::UserCommunityByID(7)); }, [] { return CommunityAPI::IsFriend(8); }},
            {"GET user/7/courses", R"([{"CourseId":5,"IsFavorite":true}])",
                [] { return Await(UserCoursesAPI::FetchCurrentUserCourseInfos()); },
                [] { return UserCoursesAPI::IsFavorite(5); }},
            {"GET user/7/triggers", R"(["tour"])", [] { return Await(TriggersAPI::Sync()); },
                [] { return TriggersAPI::HasTrigger("tour"); }},
            {"GET user/7/notifications", "[{}]", [this] { return Await(Messaging.RefreshNotifications(false)); },
                [this] { return !Messaging.Notifications().empty(); }},
            {"GET user/7/notifications/counts", R"({"Unread":3})",
                [this] { return Await(Messaging.RefreshNotificationCounts()); },
                [this] { return Messaging.NewNotificationsCount() == 3; }},
            {"GET clubs", R"([{"ClubId":"4","Courses":[]}])", [] { return Await(ClubAPI::Search("Pine", "", 1)); },
                Cached("", "", [] { return ClubAPI::ClubById("4"); }).IsKept},
            Cached("GET club/5", R"({"ClubId":"5","Courses":[]})", [] { return ClubAPI::ClubById("5"); }),
            Cached("GET user/8/privileges", "[]", [] { return PrivilegesAPI::FetchUserPrivilegeSet(8, false); }),
            Cached("GET user/8/asset/Avatar", "{}", [] { return AssetAPI::GetAsset(8, AssetType::Avatar, false); }),
        };
    }

    UserAPI Users{*Session, MakeStore(Storage::AppDB::Users)};
    ReportingAPI Reports{MakeStore(Storage::AppDB::Reports), *Session};
    Notifications::MessagingAPI Messaging{*Session};
    int Events = 0;
    Subscriptions Listeners;
};

}

TEST_CASE_FIXTURE(ServicesFixture, "Nothing is kept or announced once the user has gone, though the same id is back")
{
    // doctest runs the test once for each subcase with a new fixture, so leave is set in every run
    // that gets to the loop.
    std::function<void()> leave;
    SUBCASE("sign-out")
    {
        leave = [this] { Session->Clear(); };
    }
    SUBCASE("change of server")
    {
        leave = [this] { ChangeServer(); };
    }

    for (auto const& [call, answer, fetch, isKept] : Cases()) {
        std::string const name = call;
        CAPTURE(name);
        Answer(call, answer);

        // The main loop doesn't run between here and Run(late), so the answer is taken in only
        // when the second session is there.
        auto const late = fetch();
        REQUIRE_FALSE(late.IsCompleted());
        leave();
        SignInAgain();
        // Leaving may announce changes of its own, and those don't count. Only what the late
        // answer sets off is measured.
        Events = 0;
        Run(late);
        CHECK(Events == 0);
        CHECK_FALSE(isKept());

        // The same fetch within one session is kept, which shows that isKept can see a result.
        // Leaving once more then has to remove it, this time with no request on its way.
        Run(fetch());
        CHECK(isKept());
        leave();
        SignInAgain();
        CHECK_FALSE(isKept());
    }
}

TEST_CASE_FIXTURE(SignedIn, "The session replaces the states once whenever a user or the server goes, and only then")
{
    // Both callbacks write into told, so the string shows their order as well as their number. The
    // id after "gone:" is the one the session has while the states are being replaced.
    std::string told;
    PerUser<> const user([&] {
        told += "gone:" + std::to_string(Session->Data().UserId) + " ";
        AppData->Clear(); // As the application does.
    });
    auto const listening = Session->OnAuthenticated.Add(
        [&](SessionData const& data) { told += "user:" + std::to_string(data.UserId) + " "; });
    // Returns what was told since the last look and empties it, so each check sees only its own
    // step.
    auto const logIn = [&](int userId) {
        Answer("POST login", R"({"AccessToken":"T","UserId":)" + std::to_string(userId) + "}");
        CHECK(!Run(Session->Login("anna", "secret")).HasError());
        return std::exchange(told, "");
    };

    // User 7 is signed in already, so another login of 7 replaces no states and announces nobody.
    CHECK(logIn(7) == "");
    // When 8 follows 7, the states go while the session has no user, hence the 0, and only then is
    // 8 announced. There is no "user:0" in between.
    CHECK(logIn(8) == "gone:0 user:8 ");
    // The callback clears all of AppData, so the new login has to be stored after it or it would
    // be lost.
    CHECK(AppData->Get<SessionData>("LoginResponse").UserId == 8);
    Session->Clear();
    Session->Clear();
    // The first Clear gives "gone:0 user:0 " and the second nothing. The login then adds only
    // "user:7 ", as going from nobody to a user replaces no states.
    CHECK(logIn(7) == "gone:0 user:0 user:7 ");
    APIRequest::SetOverrideServer(ServerType::Sandbox);
    CHECK(std::exchange(told, "") == "gone:0 user:0 ");
    // A change of server replaces the states even so, but there is no user whose going could be
    // announced, so "user:0 " is missing.
    APIRequest::SetOverrideServer(ServerType::Local); // With nobody signed in.
    CHECK(told == "gone:0 ");
}
