#include "App/Bootloader.h"

#include "App/ServiceList.h"
#include "Core/Format.h"
#include "Core/Log.h"
#include "Core/MainLoop.h"
#include "Core/PerfTimer.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"

namespace Lark::App {

using namespace Shell;

namespace {

constexpr char SignInRoute[] = "/main";
constexpr char HomeRoute[] = "/landingpage";
constexpr int ProbationMilliseconds = 5000;

}

void Bootloader::OnCreate()
{
    Log::Info("Bootloader::Start: Lark, " + AppConfig().Version);
    Services::Initialize();
    StartServices(_startup.emplace(*this));
    TaskUtils::Forget(StartApplication());
}

void Bootloader::OnUpdate()
{
    if (auto const services = Services::Instance())
        services->Update();
}

void Bootloader::OnDisable() { _startup.reset(); }

Task<> Bootloader::StartApplication()
{
    PerfTimer const timer("Bootloader::StartApplication");
    co_await MainLoop::EndOfFrame();
    // A screen that was asked for stays, whoever is signed in.
    bool const isFree = !RouteViewController::CurrentView();
    auto& session = Services::Need<Api::Session>();
    session.FinishForgetting();
    if (isFree) {
        if (session.Data().IsValid() && Router::Latest()) {
            Log::Info("Bootloader::StartApplication: Restoring history");
            Router::History().ConsumeHistoryFile();
        } else {
            Router::Next(SignInRoute);
        }
    }
    // The sign-in screen asks the server whether the session still holds. Elsewhere nobody would.
    if (session.Data().IsValid() && Router::History().GetLatestEntry().Uri != SignInRoute)
        TaskUtils::Forget(session.ValidateSession());
    co_await MainLoop::Delay(250);
    _startup->Listen(
        session.OnAuthenticated, [this](Api::SessionData const& data) { RouteToApp(data, /*isStart=*/false); });
    if (session.Data().IsValid())
        co_await MainLoop::Delay(100);
    if (isFree)
        RouteToApp(session.Data(), /*isStart=*/true);
    _startup->SetLoadingComplete();
    // The start has deleted the history, lest it opens a screen that ends the application again. This one hasn't.
    co_await MainLoop::Delay(ProbationMilliseconds);
    Router::History().SaveHistoryToFile();
}

void Bootloader::RouteToApp(Api::SessionData const& session, bool isStart)
{
    Log::Info(Format::Text(
        "Bootloader::RouteToApp: Routing to app - Session valid: {0}, isManual: {1}", session.IsValid(), isStart));
    if (!session.IsValid()) {
        Log::Warning("Bootloader::RouteToApp: Invalid session data, routing to landing page");
        Router::Next(SignInRoute, /*ignoreIfAlreadyOpen=*/true);
        Router::History().Clear(/*keepLatest=*/true); // Back doesn't lead into the account again.
        return;
    }
    // A golfer who has just registered goes on with that, and one who has another screen open stays there.
    auto const& open = Router::History().GetLatestEntry().Uri;
    if ((isStart || !session.IsNewUser) && (!RouteViewController::CurrentView() || open == SignInRoute)) {
        Log::Info("Bootloader::RouteToApp: Route to landing page");
        Router::Next(HomeRoute, /*ignoreIfAlreadyOpen=*/true);
    }
}

}
