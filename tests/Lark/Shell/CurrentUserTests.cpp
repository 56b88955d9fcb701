/*
 * Changes a user's record against a scripted server and counts the PATCH requests that arrive. A
 * change is applied to the local record at once and stays pending until the server accepts or
 * refuses it or it is withdrawn, and a refresh sends what is pending. The tests switch PatchStatus
 * to let the server fail, and compare Subtitle, the server's value, with that of the local record.
 * The rest covers distances in the user's units and a record that couldn't be fetched at the
 * sign-in.
 */
#include <doctest/doctest.h>

#include <atomic>
#include <optional>

#include "Lark/Api/Connection.h"
#include "Lark/Api/SessionFixture.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/AppTest.h"
#include "Lark/Shell/CurrentUser.h"

using namespace Lark;
using namespace Lark::Shell;

namespace {

// A server with one user, whose answer to a change is set by the test.
struct UserFixture : Testing::SessionFixture {
    UserFixture()
        : SessionFixture(
              [this](Testing::ScriptedServer::Connection& connection, Testing::ReceivedRequest const& request) {
                  // The server stores a value only when it accepts the change, so after a failure
                  // a fetched record still has the old one.
                  if (request.Method == "PATCH") {
                      ++Patches;
                      if (PatchStatus == 200)
                          Subtitle = request.Body.find("\"new\"") != std::string::npos ? "new" : "later";
                  }
                  auto const user = R"({"UserId":7,"Subtitle":")" + Subtitle + R"(","Units":"us"})";
                  auto const isPatch = request.Method == "PATCH";
                  if (isPatch && PatchStatus != 200)
                      connection.Answer(PatchStatus, R"({"Error":{"Message":"No","Code":100,"SubCode":1}})");
                  else
                      connection.Answer(200, R"({"Success":true,"Data":)" + (isPatch ? user : "[" + user + "]") + "}");
              })
    {
        // The record is loaded before a test begins, so the first PATCH that is counted comes from
        // the test itself.
        SignIn();
        Start();
        Finish(User->Refresh());
    }
    ~UserFixture() { Stop(); }

    void Start()
    {
        // The user is built on Users, so it is created second and has to go first when stopping.
        Users.emplace(*Session, MakeStore(Storage::AppDB::Users));
        User.emplace(*Session, *Users, *AppData);
    }
    void Stop()
    {
        User.reset();
        Users.reset();
    }

    template<typename T>
    static void Finish(Task<T> const& task)
    {
        // Turns the main loop until the task is completed and ignores its result, so a task that
        // ends in an error is finished too.
        MainLoop::RunUntil([&task] { return task.IsCompleted(); });
    }

    std::atomic<int> Patches = 0;
    std::atomic<int> PatchStatus = 200;
    std::string Subtitle = "old";
    std::optional<Api::UserAPI> Users;
    std::optional<CurrentUser> User;
};

}

TEST_CASE_FIXTURE(UserFixture, "Changes of the user's record are sent once, and kept until they are")
{
    // The test runs anew for each subcase with a fresh fixture, so the counts start at 0 every
    // time.
    int refreshes = 0;
    auto const refreshing = User->OnRefresh.Add([&](Api::UserObjectPtr const&) { ++refreshes; });
    CHECK(User->GetSetting<std::string>("Subtitle") == "old");
    // With nothing pending this succeeds without sending a request.
    CHECK_FALSE(Run(User->TryPatch()).HasError());
    CHECK(Patches == 0);

    SUBCASE("sent")
    {
        CHECK_FALSE(Run(User->SetSetting("Subtitle", "new", true)).HasError());
        CHECK(Patches == 1);
        CHECK(Server.Requests().back().Body == R"({"Subtitle":"new"})"); // The rest may be newer on the server.
        // The change and the server's answer to it together are told only once.
        CHECK(refreshes == 1);
        Finish(User->TryPatch());
        CHECK(Patches == 1);
    }
    SUBCASE("the server can't take them now")
    {
        PatchStatus = 503;
        CHECK(Run(User->SetSetting("Subtitle", "new", true)).HasError());
        // This tries the change again, as the second PATCH, and gets another 503. The record
        // fetched after it still says old, but must not replace the pending value.
        Finish(User->Refresh());
        Finish(Users->GetByID(7, true)); // As any other screen may.
        CHECK(User->User()->Subtitle == "new");
        PatchStatus = 200;
        Finish(User->Refresh());
        CHECK(Patches == 3);
        CHECK(Subtitle == "new");
    }
    SUBCASE("nor before the application ends")
    {
        PatchStatus = 503;
        CHECK(Run(User->SetSetting("Subtitle", "new", true)).HasError());
        // The user and its API are taken down and built again around the restart, so the pending
        // change can only come from what was stored.
        Stop();
        Restart();
        Start();
        Session->OnAuthenticated(Session->Data()); // It has been found to be valid still.
        PatchStatus = 200;
        Finish(User->Refresh());
        CHECK(Subtitle == "new");
        // The change was accepted by the refresh before, so this one sends nothing and the count
        // stays at 2.
        Finish(User->Refresh());
        CHECK(Patches == 2);
    }
    SUBCASE("before the golfer signs out")
    {
        User->User()->Subtitle = "new";
        User->MarkAsDirty();
        Finish(Session->LogOut());
        CHECK(Subtitle == "new");
    }
    SUBCASE("the network comes back")
    {
        PatchStatus = 503;
        CHECK(Run(User->SetSetting("Subtitle", "new", true)).HasError());
        PatchStatus = 200;
        // Raises the event by hand. There is no task to wait for, so the loop turns until the
        // server has the value.
        Api::Connection::OnBack()();
        MainLoop::RunUntil([this] { return Subtitle == "new"; });
    }
    SUBCASE("taken back after a failure")
    {
        PatchStatus = 503;
        CHECK(Run(User->SetSetting("Subtitle", "new", true)).HasError());
        // Withdrawing sets the value back and also drops the pending change, so the refresh sends
        // nothing more.
        User->Withdraw("Subtitle", "old");
        Finish(User->Refresh());
        CHECK(Patches == 1);
        CHECK(User->User()->Subtitle == "old");
    }
    SUBCASE("the server refuses them")
    {
        PatchStatus = 400;
        CHECK(Run(User->SetSetting("Subtitle", "new", true)).HasError());
        // Unlike a 503, a 400 is final: the local value goes back to old and the change isn't sent
        // again.
        CHECK(User->User()->Subtitle == "old");
        Finish(User->Refresh());
        CHECK(Patches == 1);
    }
    SUBCASE("signed out on the way")
    {
        PatchStatus = 503;
        bool isLoading = false;
        User->OnLoadStateChanged = [&](auto, bool loading, bool, bool) { isLoading = loading; };
        // The second change is made while the first is still under way, and the session ends
        // before either is done.
        auto const first = User->SetSetting("Subtitle", "new", true);
        auto const second = User->SetSetting("Subtitle", "later", true);
        CHECK(isLoading);
        Session->Clear();
        CHECK_FALSE(isLoading);
        // The same user is signed in again, which lets the pending change go out with the new
        // session.
        AppData->Set("LoginResponse", Api::SessionData{.UserId = 7, .AccessToken = "T1"});
        CHECK(Run(second).Error() == Error::InvalidSession());
        PatchStatus = 200;
        Finish(User->Refresh()); // It waits for the next session.
        // One request belongs to the first session and one to the next. The latter carries later,
        // the last value that was set, and new isn't sent again.
        CHECK(Patches == 2);
        CHECK(Subtitle == "later");
        CHECK(User->User()->Subtitle == "later");
        Finish(User->TryPatch());
        CHECK(Patches == 2);
    }
    SUBCASE("changed again on the way")
    {
        auto const first = User->SetSetting("Subtitle", "new", true);
        auto const second = User->SetSetting("Subtitle", "later", true);
        Finish(second);
        CHECK(Patches == 2);
        // The answer to the first request says new, and must not overwrite the value that was set
        // after it.
        CHECK(User->User()->Subtitle == "later");
    }
}

TEST_CASE_FIXTURE(UserFixture, "Distances in the user's units")
{
    auto const& units = User->Units;
    auto const user = User->User();
    // Halves are rounded to the even number, so 150.5 gives 150 and 151.5 gives 152. Up to and
    // including 3000 metres the short units are used, and beyond that kilometres or miles: 3000.5
    // / 1609.34 is 1.86, shown as 1.9.
    struct {
        float Meters;
        char const* Metric;
        char const* Imperial;
    } const cases[] = {{150.5f, "150m", "165yds"}, {151.5f, "152m", "166yds"}, {100, "100m", "109yds"},
        {3000, "3000m", "3281yds"}, {3000.5f, "3.0 km", "1.9 mi"}, {5000, "5.0 km", "3.1 mi"}};
    for (auto const& [meters, metric, imperial] : cases) {
        CAPTURE(meters);
        // The units read this same record, so changing it is enough. Case matters: us gives yards
        // and miles, while US gives metres.
        user->Units = "us";
        CHECK(units.DistanceToYardsOrMeters(meters) == imperial);
        user->Units = "US";
        CHECK(units.DistanceToYardsOrMeters(meters) == metric);
    }
    CHECK(units.DistanceToYardsOrMeters(5000, true, true) == "5.0\n<size=38>km</size>");
    CHECK(UserUnits::InchesToMetricString(10) == "0.25 m");
    // 40 inches are one yard of 36 and 4 more. Parts that are zero are left out, except that 0
    // itself still shows inches. With true no yards are used, so 50 becomes 4 * 12 + 2.
    CHECK(UserUnits::InchesToImperialString(40) == "1 yds 4 in");
    CHECK(UserUnits::InchesToImperialString(36) == "1 yds");
    CHECK(UserUnits::InchesToImperialString(24) == " 2 ft");
    CHECK(UserUnits::InchesToImperialString(50, true) == " 4 ft 2 in");
    CHECK(UserUnits::InchesToImperialString(0) == " 0 in");
}

TEST_CASE_FIXTURE(Lark::Testing::AppTest, "The user's record is fetched again when that has failed at the sign-in")
{
    // The request has to fail before the sign-in, so that the application starts without a record.
    Server.Disconnect("GET users");
    SignIn();
    auto const& currentUser = Services::Need<Shell::CurrentUser>();
    REQUIRE(!currentUser.User());
    Server.Restore();
    // Nothing asks for the user directly: opening a page is enough to have the record fetched
    // again.
    Open("/conversations");
    Settle();
    CHECK(currentUser.User());
    CHECK_THROWS(Api::UserAPI(Services::Need<Api::ISession>(), nullptr)); // There is only one.
}
