/*
 * Checks what UserAPI and ReportingAPI fetch, keep and forget. Each is given the session and a
 * store made by the fixture, and the store for users has an expiry of five minutes. The tests
 * compare the requests that reach the server with the records handed back, move a simulated clock
 * past the expiry, and clear the session to see that the stored data goes with it.
 */
#include <doctest/doctest.h>

#include "Device/Clock.h"
#include "Lark/Api/ReportingAPI.h"
#include "Lark/Api/SessionFixture.h"
#include "Lark/Api/UserAPI.h"

using namespace Lark;
using namespace Lark::Api;
using Lark::Testing::ReceivedRequest;
using Lark::Testing::SessionFixture;
using Connection = Lark::Testing::ScriptedServer::Connection;

namespace {

// Knows every user that is asked for, by the number as first name.
void AnswerUsers(Connection& connection, ReceivedRequest const& request)
{
    std::string users;
    auto ids = request.Target.substr(request.Target.find("ids=") + 4);
    // Cuts the list at each escaped comma, %2C. For "9%2C8" the first round takes 9; the second
    // finds no separator, so substr takes the rest, 8, and the loop ends.
    for (std::size_t comma = 0; comma != std::string::npos;) {
        comma = ids.find("%2C");
        auto const id = ids.substr(0, comma);
        users += (users.empty() ? "" : ",") + std::string("{\"UserId\":") + id + ",\"firstName\":\"" + id + "\"}";
        // The 3 is the length of %2C. In the last round npos + 3 wraps round to 2, which only
        // trims a string that is no longer read.
        ids.erase(0, comma + 3);
    }
    connection.Answer(200, "{\"Success\":true,\"Data\":[" + users + "]}");
}

std::string Names(Result<std::vector<UserObjectPtr>> const& users)
{
    std::string names;
    // A failed result has an empty list as its Value, which gives an empty string here.
    for (auto const& user : users.Value())
        names += user->FullName() + " ";
    return names;
}

}

TEST_CASE("Users are asked for once in five minutes")
{
    Device::StandIn<Device::SimulatedClock> clock;
    std::atomic<bool> isDown = false;
    SessionFixture app([&isDown](Connection& connection, ReceivedRequest const& request) {
        if (isDown)
            connection.Close();
        else
            AnswerUsers(connection, request);
    });
    app.SignIn();
    UserAPI users(*app.Session, app.MakeStore(Storage::AppDB::Users, TimeSpan::FromMinutes(5)));
    std::string refreshed;
    auto const listener =
        UserAPI::OnUserRefresh().Add([&refreshed](UserObjectPtr const& user) { refreshed += user->FullName() + " "; });

    CHECK(SessionFixture::Run(users.GetByIDs({0, -3})).Error() == Error::InvalidParameters());
    CHECK(SessionFixture::Run(users.GetByID(7)).Value()->FullName() == "7");
    // User 7 is already stored and comes first. Only 9 and 8 are asked for, so the order is 7 9 8
    // and not that of the call.
    CHECK(Names(SessionFixture::Run(users.GetByIDs({9, 7, 8}))) == "7 9 8 ");
    CHECK(app.Server.Requests().back().Target == "/api/2/users?ids=9%2C8");
    // The 7 stems from the first fetch; being served from the store didn't announce it again.
    CHECK(refreshed == "7 9 8 ");

    clock->Advance(TimeSpan::FromMinutes(2));
    isDown = true;
    // After two minutes both records are still fresh and need no server. The true in the next call
    // forces a fetch, which fails.
    CHECK(Names(SessionFixture::Run(users.GetByIDs({7, 9}))) == "7 9 ");
    CHECK(Names(SessionFixture::Run(users.GetByIDs({7, 9}, true))) == ""); // Failed, so there is nobody.
    clock->Advance(TimeSpan::FromMinutes(4));
    // Six minutes have passed, so the record has expired and must be fetched, which fails.
    // GetByIDNoFetch still returns the expired one.
    CHECK(SessionFixture::Run(users.GetByID(7)).Value() == nullptr);
    CHECK(users.GetByIDNoFetch(7)->FullName() == "7");
    CHECK(users.GetByIDNoFetch(42) == nullptr);

    app.Session->Clear();
    CHECK(users.GetByIDNoFetch(7) == nullptr); // Nothing is left for the next one.
    CHECK(SessionFixture::Run(users.GetByID(7)).Error() == Error::InvalidSession());
}

TEST_CASE("Changes of a record are sent alone, and the server's answer takes its place")
{
    SessionFixture app(SessionFixture::Answers({
        {"PATCH /api/2/user/7", R"({"Success":true,"Data":{"UserId":7,"firstName":"Server"}})"},
        {"GET /api/2/user/email:a%2Fb@lark.example", R"({"Success":true,"Data":{"UserId":8}})"},
        {"GET /api/2/user/7/extra", R"({"Success":true,"Data":{"FriendsCount":2}})"},
        {"POST /api/2/report/Post/42", R"({"Success":true})"},
        {"GET /api/2/user/7/events", R"({"Success":true,"Data":[{"Name":"Cup"}],"TotalCount":1})"},
    }));
    app.SignIn();
    UserAPI users(*app.Session, app.MakeStore(Storage::AppDB::Users, TimeSpan::FromMinutes(5)));
    // The null is the change itself, so it has to be sent and not left out.
    auto const changes = JsonValue::Object({{"PlayingHandicap", nullptr}});
    CHECK(SessionFixture::Run(users.Patch(0, changes)).Error() == Error::InvalidParameters());
    users.Take(SessionFixture::Run(users.Patch(7, changes)).Value());
    CHECK(app.Server.Requests().back().Body == R"({"PlayingHandicap":null})");
    CHECK(users.GetByIDNoFetch(7)->FullName() == "Server");

    // The slash is escaped, or it would split the path; the @ stays as it is.
    CHECK(SessionFixture::Run(users.GetByEmail("a/b@lark.example")).Value()->UserId == 8);
    CHECK(SessionFixture::Run(users.GetEventsByID(7)).Value().Data.front().Name == "Cup");

    CHECK(users.GetExtrasByIDNoFetch(7).HasError());
    CHECK(SessionFixture::Run(users.GetExtrasByID(7)).Value().FriendsCount == 2);
    // 2 - 3 would be -1, but the count stops at 0.
    users.ModifyLocalExtraPropsCount(7, -3, UserAPI::ExtraPropType::FriendsCount);
    CHECK(users.GetExtrasByIDNoFetch(7).Value().FriendsCount == 0);

    ReportingAPI reporting(app.MakeStore(Storage::AppDB::Reports), *app.Session);
    CHECK(!SessionFixture::Run(reporting.Report({ReportType::Post, "42"})));
    CHECK(app.Server.Requests().back().Body == R"({"Type":1,"TargetId":"42","Reason":null})");
    // No answer is scripted for this report, so it fails and isn't remembered. The Post with the
    // same id 42 is, so the type counts as well as the id.
    CHECK(SessionFixture::Run(reporting.Report({ReportType::User, "42"})));
    CHECK(reporting.IsReported(ReportType::Post, "42"));
    CHECK(!reporting.IsReported(ReportType::User, "42"));
    app.Session->Clear();
    CHECK(!reporting.IsReported(ReportType::Post, "42"));
}
