/*
 * Starts the application on its first page against a scripted server, with nobody signed in, so
 * that a test can act as a user and read back what was sent. A test lists its answers with On,
 * works through the page, then looks at the screen with WaitFor or at the requests with Sent. The
 * server's threads read the same map of answers, which a mutex guards. The session is registered
 * before the services that use it, and the services are disposed of first at the end.
 */
#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <thread>

#include "Lark/Account/Screens/SignIn/MainViewController.h"
#include "Lark/Api/GoogleService.h"
#include "Lark/Api/SessionFixture.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Courses/Services/CountryAPI.h"
#include "Lark/Shell/ShellTest.h"

namespace Lark::Account {

// What the server says to each request, by the end of its path. It outlives the server, whose threads read it.
struct SignInAnswers {
    struct Answer {
        int Status = 200; // 0 ends the connection without an answer.
        // Put into the reply as it stands, so it has to be valid JSON: a text needs its own
        // quotes.
        std::string Data = "null";
        int Milliseconds = 0;
    };
    std::mutex Mutex;
    // Sorted by path, and in Reply the last match wins: with entries for "login" and
    // "login/google", a request to /login/google gets the answer of the longer one.
    std::map<std::string, Answer> Answers;

    void On(std::string const& path, Answer answer)
    {
        std::lock_guard const lock(Mutex);
        Answers[path] = std::move(answer);
    }
    // Makes the error object that Reply wraps for a status from 400 on. Refusal(400, 3) is sent as
    // {"Success":false,"Error":{"Message":"No","Code":400,"SubCode":3}}.
    static Answer Refusal(int code, int subCode, int status = 400)
    {
        return {status,
            R"({"Message":"No","Code":)" + std::to_string(code) + R"(,"SubCode":)" + std::to_string(subCode) + "}"};
    }
};

// A Google whose user is always the same.
struct StillGoogle : Api::IGoogleService {
    Api::GoogleSignInInfo Info{.UserId = "robin",
        .IdToken = "proof",
        .Email = "robin@lark.example",
        .GivenName = "Robin",
        .FamilyName = "Astley"};

    void Init(std::string const&) override {}
    bool IsSignInSupported() const override { return true; }
    Api::GoogleSignInInfo const& SignInInfo() const override { return Info; }
    // Calls onSuccess before it returns, so a caller must be ready for the result inside its own
    // call.
    void SignIn(SuccessHandler onSuccess, ErrorHandler) override { onSuccess(Info); }
    void SignOut() override {}
    void DisconnectSignIn() override {}
};

// The application before anybody is signed in, at its first page.
struct SignInTest : SignInAnswers, Testing::SessionFixture, Shell::ShellTest {
    // The lambda may use the answers as soon as the server runs, because SignInAnswers is the
    // first base: its mutex and map are built before SessionFixture and destroyed after it.
    SignInTest()
        : SessionFixture([this](Testing::ScriptedServer::Connection& connection,
                             Testing::ReceivedRequest const& request) { Reply(connection, request); })
    {
        auto& services = Services::Initialize();
        RegisterSession();
        services.Register(std::make_shared<Api::UserAPI>(*Session, MakeStore(Storage::AppDB::Users)));
        services.Register<Api::IGoogleService, StillGoogle>(std::make_shared<StillGoogle>());
        auto const countries = std::make_shared<Courses::CountryAPI>(*AppData, TimeSpan::FromSeconds(60));
        countries->SetCountryList({
            {.CountryCode = "SE", .CountryId = 204, .CountryName = "Sweden"},
            {.CountryCode = "US",
                .CountryId = 229,
                .CountryName = "United States",
                .States = {{5, "Oregon", "OR"}, {6, "Alaska", "AK"}}},
        });
        services.Register(countries);
        DefineView("UI/Home/LandingPage");
        Shell::Router::Next("/main");
        Host = dynamic_cast<MainViewController*>(Shell::RouteViewController::CurrentView());
        Wait(0.5f);
    }
    ~SignInTest() { Services::Dispose(); }

    bool WaitFor(std::string_view text)
    {
        return WaitUntil([&] { return Shows(text); });
    }
    void Type(std::string_view field, std::string const& text)
    {
        Tap(field);
        TheScene.GetInput().Type(text);
        Step(2);
    }
    void PressKey(Stage::Key key)
    {
        TheScene.GetInput().PressKey({.Key = key});
        Step(2);
    }
    // The body of the last request to a path.
    std::string Sent(std::string const& path) const
    {
        std::string body;
        for (auto const& request : Server.Requests()) {
            // The target follows the body, so a check finds values from the query too. A path that
            // was not requested gives an empty string.
            if (request.Target.find("/" + path) != std::string::npos)
                body = request.Body + request.Target;
        }
        return body;
    }

    MainViewController* Host = nullptr;

private:
    void Reply(Testing::ScriptedServer::Connection& connection, Testing::ReceivedRequest const& request)
    {
        // A path without an entry gets 404 with the error null.
        Answer answer{404};
        {
            // Held for the lookup only: a slow answer must not keep On or other requests waiting.
            std::lock_guard const lock(Mutex);
            for (auto const& [path, known] : SignInAnswers::Answers) {
                if (request.Target.find("/" + path) != std::string::npos)
                    answer = known;
            }
        }
        connection.Wait(std::chrono::milliseconds(answer.Milliseconds));
        if (answer.Status == 0)
            connection.Close();
        else if (answer.Status < 400)
            connection.Answer(answer.Status, R"({"Success":true,"Data":)" + answer.Data + "}");
        else
            connection.Answer(answer.Status, R"({"Success":false,"Error":)" + answer.Data + "}");
    }
};

}
