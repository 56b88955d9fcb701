/*
 * Follows a session through login, storage, restart, automatic login, sign-out and a change of
 * server. SessionFixture keeps the stores on disk, so Restart and SignIn bring the session back
 * from there. Both replace the Session object, and listeners must be added again afterwards. The
 * cases check which requests went out, whether Data() is still valid, and what the listeners were
 * told.
 */
#include <doctest/doctest.h>

#include "Core/DateTime.h"
#include "Lark/Api/SessionFixture.h"
#include "Lark/Base/PerUser.h"

using namespace Lark;
using namespace Lark::Api;
using Lark::Testing::ReceivedRequest;
using Lark::Testing::SessionFixture;
using Connection = Lark::Testing::ScriptedServer::Connection;

namespace {

// Its token T1 differs from the T0 that SignIn stores, so a test can tell whether this answer was
// taken over.
constexpr char const* SessionBody =
    R"({"Success":true,"Data":{"UserId":7,"AccessToken":"T1","UID":"u7","Type":"user","IsNewUser":false}})";

std::vector<std::string> Paths(SessionFixture const& fixture)
{
    std::vector<std::string> paths;
    for (auto const& request : fixture.Server.Requests())
        paths.push_back(request.Method + " " + request.Target);
    return paths;
}

}

TEST_CASE("Who signs in stays signed in until signing out, and every request carries the token")
{
    SessionFixture app(
        SessionFixture::Answers({{"POST /api/2/login", SessionBody}, {"POST /api/2/logout", R"({"Success":true})"}}));
    std::vector<int64_t> told;
    // Called again after Restart, which replaces the Session and with it the event the listener
    // was added to.
    auto const listen = [&] {
        return app.Session->OnAuthenticated.Add([&told](SessionData const& data) { told.push_back(data.UserId); });
    };
    auto listener = listen();

    auto const result = SessionFixture::Run(app.Session->Login("me@lark.example", "p&ss"));
    CHECK(result.Value().UserId == 7);
    auto const login = app.Server.Requests().back();
    CHECK(login.Body.starts_with("account=me%40lark.example&password=p%26ss&uuid="));
    CHECK(login.Header("authorization") == "");

    app.Restart();
    CHECK(app.Session->Data().AccessToken == "T1");
    listener = listen();

    // All listeners are awaited while the token is still good.
    std::string order;
    // Completed by hand further down, which holds the first listener open while the state in
    // between is checked.
    TaskSource<> slow;
    auto const first = app.Session->AddLogOutRequested([&] {
        order += "first ";
        return slow.GetTask();
    });
    auto const second = app.Session->AddLogOutRequested([&] {
        order += "second ";
        return Task<>::Completed();
    });
    auto const logOut = app.Session->LogOut();
    MainLoop::StepFrame();
    // The second listener has been called although the first isn't done, so they don't wait for
    // each other. The one request so far is the login: the sign-out is held back until both are
    // done.
    CHECK(order == "first second ");
    CHECK(app.Session->Data().IsValid());
    CHECK(app.Server.Requests().size() == 1);
    slow.SetCompleted();
    CHECK(!SessionFixture::Run(logOut));
    CHECK(app.Server.Requests().back().Header("authorization") == "Bearer T1");
    CHECK(!app.Session->Data().IsValid());
    // 7 comes from the login and 0 from the sign-out, which announces data without a user.
    CHECK(told == std::vector<int64_t>{7, 0});

    app.Restart();
    CHECK(!app.Session->Data().IsValid());
    CHECK(!SessionFixture::Run(app.Session->LogOut()));
    CHECK(app.Server.Requests().size() == 2); // Nobody to sign out.
    CHECK(app.LogText.find("T1") == std::string::npos);
    CHECK(app.LogText.find("p%26ss") == std::string::npos);
}

TEST_CASE("A server that doesn't answer keeps nobody signed in")
{
    SessionFixture app([](Connection&, ReceivedRequest const&) {});
    app.SignIn();
    // Stays incomplete, so LogOut gets past this listener only through a time limit of its own.
    TaskSource<> const never;
    auto const listening = app.Session->AddLogOutRequested([&] { return never.GetTask(); });
    auto const logOut = app.Session->LogOut();
    // Steering the clock carries LogOut past the waiting listener until a request is under way. It
    // is set to 0 while the request travels and steered again to bring on the timeout.
    MainLoop::SteerClock(0.1);
    MainLoop::RunUntil([] { return MainLoop::HasOutsideWork(); });
    MainLoop::SteerClock(0); // The request takes its time.
    MainLoop::RunUntil([&] { return !app.Server.Requests().empty(); });
    MainLoop::SteerClock(0.1);
    MainLoop::RunUntil([&] { return logOut.IsCompleted(); });
    MainLoop::SteerClock(0);
    CHECK(logOut.Value() == Error::RequestTimedOut());
    CHECK(!app.Session->Data().IsValid());
    CHECK(app.Server.Requests().size() <= 1); // The steered clock may be faster than the network.
}

TEST_CASE("Only a refusal ends a stored session")
{
    struct Case {
        int Status; // 0 cuts the connection.
        bool Stays;
        std::string Body;
    };
    std::string const refusal = R"({"Error":{"Message":"No","Code":100,"SubCode":1}})", loginPage = "<html></html>";
    int status = 0;
    std::string body;
    SessionFixture app([&](Connection& connection, ReceivedRequest const&) {
        if (status == 0)
            connection.Close();
        else
            connection.Answer(
                status, body, body == loginPage ? "Content-Type: text/html\r\n" : "Content-Type: application/json\r\n");
    });
    // With nothing stored there is no session to check, so the call fails without asking the
    // server.
    CHECK(SessionFixture::Run(app.Session->TryAutoLogin()) == Error::InvalidSession());
    CHECK(app.Server.Requests().empty());

    // The session ends only when status 400, 401 or 403 comes together with an Error object in
    // JSON. The same object with 408, 429 or 500 keeps it, and so does a 401 or 403 with an HTML
    // page. Status 0 stands for a connection closed without an answer.
    for (auto const& [answer, stays, text] : {Case{200, true, SessionBody}, Case{0, true}, Case{500, true, refusal},
             Case{503, true}, Case{408, true, refusal}, Case{429, true, refusal}, Case{401, false, refusal},
             Case{403, false, refusal}, Case{400, false, refusal}, Case{401, true, loginPage},
             Case{403, true, loginPage}, Case{404, true, loginPage}, Case{200, true, loginPage}}) {
        CAPTURE(answer);
        CAPTURE(text);
        status = answer;
        body = text;
        // Stores T0 again and makes a new Session, so a case doesn't depend on the one before. The
        // listeners have to be added after this.
        app.SignIn();
        int announced = 0;
        auto const listener = app.Session->OnAuthenticated.Add([&announced](SessionData const&) { ++announced; });
        bool isTold = false;
        auto const refused = app.Session->OnRefused.Add([&isTold] { isTold = true; });
        bool isAsked = false;
        auto const logOut = app.Session->AddLogOutRequested([&isAsked] {
            isAsked = true;
            return Task<>::Completed();
        });

        CHECK(SessionFixture::Run(app.Session->TryAutoLogin()) == (stays ? nullptr : Error::InvalidSession()));
        CHECK(app.Session->Data().IsValid() == stays);
        // There is one announcement whether the session stays or ends, even when the server can't
        // be reached.
        CHECK(announced == 1);
        CHECK(isAsked == !stays);
        CHECK(isTold == !stays);
        if (text == SessionBody)
            CHECK(app.Session->Data().AccessToken == "T1");
    }
    for (auto const& path : Paths(app))
        CHECK(path == "GET /api/2/sessioninfo"); // A refused session isn't signed out again.
}

TEST_CASE("After a failed sign-in nobody is signed in, after a failed registration whoever was before")
{
    // With no answers scripted, the requests that go out end in 404.
    SessionFixture app(SessionFixture::Answers({}));
    app.SignIn();
    RegistrationData const data{
        .Hcp = "12.4", .CountryId = 58, .StateId = 0, .Gender = Gender::unknown, .Birthday = DateTime(1980, 2, 3)};
    CHECK(
        SessionFixture::Run(app.Session->Register("pass", "Ida", "Holm", "ida@lark.example", data))->StatusCode == 404);
    CHECK(app.Server.Requests().back().Body.ends_with(
        "&firstName=Ida&lastName=Holm&hcp=12.4&countryId=58&stateId=0&birthday=1980-02-03&gender=unknown"));
    CHECK(app.Session->Data().IsValid());

    // The empty email is left out of the body, whereas a StateId of 0 is sent.
    SessionProvider const google{"google", {{"user", "u"}, {"email", ""}, {"token", "t"}}};
    CHECK(SessionFixture::Run(app.Session->Register(google, data))->StatusCode == 404);
    CHECK(app.Server.Requests().back().Target == "/api/2/register/google");
    CHECK(app.Server.Requests().back().Body.ends_with(
        "&countryId=58&hcp=12.4&birthday=1980-02-03&stateId=0&user=u&token=t"));

    auto const count = app.Server.Requests().size();
    // A blank account is rejected before anything is sent. The attempt still ends the session of
    // user 7, which is why ChangePassword then finds nobody signed in.
    CHECK(SessionFixture::Run(app.Session->Login("  ", "pass")).Error() == Error::InvalidParameters());
    CHECK(app.Server.Requests().size() == count);
    CHECK(!app.Session->Data().IsValid());
    CHECK(SessionFixture::Run(app.Session->ChangePassword("old", "new")) == Error::InvalidSession());
    CHECK(SessionFixture::Run(app.Session->Login(SessionProvider{"google", {}})).Error() == Error::InvalidParameters());
}

TEST_CASE("No token goes to another server")
{
    SessionFixture app([](Connection& connection, ReceivedRequest const&) {
        // The delay leaves time to change the server while the login is under way.
        connection.Wait(std::chrono::milliseconds(50));
        connection.Answer(200, SessionBody);
    });
    app.SignIn();
    CHECK(APIRequest::TrySetOverrideServer(ServerType::Sandbox));
    CHECK(!app.Session->Data().IsValid());

    // Nor one that comes late.
    APIRequest::SetOverrideServer(ServerType::Local);
    // Begun on Local and answered after the change to Sandbox. The answer itself is a good one
    // with token T1, yet the task must fail and no session may be kept.
    auto const login = app.Session->Login("me", "pass");
    APIRequest::SetOverrideServer(ServerType::Sandbox);
    CHECK(SessionFixture::Run(login).HasError());
    CHECK(!app.Session->Data().IsValid());
}

TEST_CASE("When Lark ends in the middle of a sign-out, the next start forgets the rest")
{
    SessionFixture app(SessionFixture::Answers({}));
    app.SignIn();
    int count = 0;
    // Runs when a user's data is forgotten. On the first call, in the middle of Clear, another
    // Session on the same AppData plays the next start: it finds the work unfinished and runs this
    // again, which makes 2. The test for 1 stops the nesting there.
    PerUser<> const user{[&] {
        if (++count == 1)
            Session(*app.AppData).FinishForgetting(); // As if it had ended here.
    }};
    app.Session->Clear();
    CHECK(count == 2);
    app.Restart();
    // Clear has come to its end, so this start finds nothing left to do and the count stays at 2.
    app.Session->FinishForgetting();
    CHECK(count == 2);
}
