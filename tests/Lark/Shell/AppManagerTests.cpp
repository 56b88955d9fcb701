/*
 * Follows a signed-in application from its start to signing out, with a loader that takes a
 * second. Prompts and links that come in early have to wait until that loader is done, and the
 * tests move the clock with Wait to look at both sides of that moment. Prompts pass through the
 * static ActionQueue, which holds the next one back until the current one is reported as finished.
 * The other tests put gates before the user and send links through openers, resolvers and decoded
 * codes.
 */
#include <doctest/doctest.h>

#include <vector>

#include "Core/TaskUtils.h"
#include "Device/Links.h"
#include "Lark/Api/SessionFixture.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Shell/AppFlowController.h"
#include "Lark/Shell/AppManager.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Navigation/DeeplinkManager.h"
#include "Lark/Shell/Prompts/ActionQueue.h"
#include "Lark/Shell/ShellTest.h"
#include "Lark/Storage/MemoryCache.h"
#include "Stage/PoolingSystem.h"

using namespace Lark;
using namespace Lark::Shell;

namespace {

// The server's handler does nothing, as only the session matters here. Being the first base of
// ManagerTest, this has signed in before ShellTest is constructed.
struct SignedIn : Testing::SessionFixture {
    SignedIn() : SessionFixture([](Testing::ScriptedServer::Connection&, Testing::ReceivedRequest const&) {})
    {
        SignIn();
    }
};

// A signed-in application whose data takes a second to load.
class ManagerTest : public SignedIn, public ShellTest {
public:
    ManagerTest()
        : ShellTest({.Routes = {{.Path = "/start", .Template = "Test/Start"},
                         {.Path = "/profile/:userid", .Template = "Test/Profile"}}})
    {
        DefineView("Test/Start");
        DefineView("Test/Profile");
        // This has to be set before a test creates its DeeplinkManager, which is to find the link
        // the application was launched with.
        Links->LaunchLink = "corvelapp://profile/42?tab=media";
        Services::Initialize().Register(Manager);
        Manager->AddLoader([this](int64_t userId, bool) -> Task<> {
            Loaded.push_back(userId);
            co_await TaskUtils::SafeDelay(1000);
        });
    }
    // The queue and the services are static and outlive a test. Queued prompts hold a pointer to
    // this fixture, so they must be gone before its members are.
    ~ManagerTest()
    {
        ActionQueue::Clear();
        Services::Dispose();
    }

    // Prompts by the order in which they showed.
    void Ask(std::string const& id, int priority = 0)
    {
        ActionQueue::Enqueue(id, [this, id] { Prompts.push_back(id); }, priority);
    }

    std::vector<int64_t> Loaded;
    std::vector<std::string> Prompts;
    Device::StandIn<Device::SimulatedLinks> Links;
    // Config is declared before Manager because members are built in this order and Manager is
    // made from it.
    AppConfig Config;
    std::shared_ptr<AppManager> Manager = std::make_shared<AppManager>(Config, *AppData, *Session, Crashes);
};

}

TEST_CASE_FIXTURE(ManagerTest, "Prompts wait for the user's data, then for each other")
{
    Ask("news");
    Ask("friends");
    // The 99 puts this before the two that were asked for earlier. Asking again with the same id
    // and 0 neither moves it back nor shows it a second time.
    Ask("ad", 99);
    Ask("ad", 0);
    // With 50 its turn comes between ad and news. It throws, and news still follows, so a prompt
    // that fails doesn't block the queue.
    ActionQueue::Enqueue("broken", [] { throw std::runtime_error("no template"); }, 50);
    Manager->StartService();
    Wait(0.9f);
    CHECK(Prompts.empty());
    CHECK_FALSE(Manager->IsAppReady());
    Wait(0.5f);
    CHECK(Manager->IsAppReady());
    CHECK(Prompts == std::vector<std::string>{"ad"});
    Ask("ad");
    // The prompt on the screen is ad, so a report that news has finished must not let the next one
    // through.
    ActionQueue::ActionFinished("news");
    Wait(1);
    CHECK(Prompts.size() == 1);
    ActionQueue::ActionFinished("ad");
    Wait(1);
    CHECK(Prompts == std::vector<std::string>{"ad", "news"});

    // The next one waits while anything else lies over the page.
    auto const question = Canvas->OpenResourceToView("UI/Elements/PickerString");
    ActionQueue::ActionFinished("news");
    Wait(1);
    CHECK(Prompts.size() == 2);
    Stage::PoolingSystem::Release(question);
    Wait(1);
    CHECK(Prompts == std::vector<std::string>{"ad", "news", "friends"});

    // Whatever was under way, the queue starts anew.
    ActionQueue::Clear();
    // Nobody reported friends as finished, yet later shows, because clearing also forgets the
    // current prompt. After that last has to wait as usual.
    Ask("later");
    Ask("last");
    Wait(1);
    CHECK(Prompts == std::vector<std::string>{"ad", "news", "friends", "later"});
}

TEST_CASE_FIXTURE(ManagerTest, "Nothing of a user stays after signing out")
{
    Manager->StartService();
    // The loader has been called with the user's id before any time passes; only its result takes
    // a second.
    CHECK(Loaded == std::vector<int64_t>{7});
    AppData->Set("flag", 1);
    Storage::MemoryCache::Set("draft", 1);
    Ask("news");
    Session->Clear();
    CHECK_FALSE(ActionQueue::IsRunning());
    CHECK_FALSE(Storage::MemoryCache::Has("draft"));
    CHECK(AppData->Get<int>("flag") == 0);
    Wait(2); // What was still loading doesn't make the application ready again.
    CHECK_FALSE(Manager->IsAppReady());
}

TEST_CASE_FIXTURE(ManagerTest, "Only one gate stands in a user's way at a time")
{
    Api::UserAPI users(*Session, MakeStore(Storage::AppDB::Users));
    CurrentUser user(*Session, users, *AppData);
    AppFlowController flow(*Session, user);
    std::string opened;
    // Gates are asked in the order in which they were added. The first to return true stops the
    // round, and OnPassed is told only when each has returned false.
    flow.AddGate([&](Api::UserObjectPtr const& asked) {
        opened += "password ";
        return asked->Account == "fb_user_7";
    });
    flow.AddGate([&](Api::UserObjectPtr const& asked) {
        opened += "terms ";
        return asked->TermsExpired;
    });
    auto const passing = flow.OnPassed.Add([&](Api::UserObjectPtr const&) { opened += "passed "; });
    auto const golfer = std::make_shared<Api::UserObject>();
    // Returns a copy of what one refresh has caused, since the text is emptied at the start of the
    // next.
    auto const refresh = [&] {
        opened.clear();
        user.OnRefresh(golfer);
        Wait(0.3f);
        return opened;
    };
    CHECK(refresh() == "password terms passed ");
    golfer->TermsExpired = true;
    CHECK(refresh() == "password terms ");
    golfer->Account = "fb_user_7";
    CHECK(refresh() == "password ");
    // This keeps the sign-out waiting for a second, longer than the 0.3 of a refresh. The session
    // is still valid then and the first gate would return true, so the empty text shows that gates
    // aren't asked once signing out has begun.
    auto const leaving = Session->AddLogOutRequested([] { return MainLoop::Delay(1000); });
    TaskUtils::Forget(Session->LogOut());
    CHECK(refresh() == "");
    CHECK(Session->Data().IsValid());
    Session->Clear();
    CHECK(refresh() == "");
}

TEST_CASE_FIXTURE(ManagerTest, "Links open when the user's data is there, one at a time")
{
    DeeplinkManager links(*Session, *Manager);
    Router::Next("/start");
    Manager->StartService();
    links.StartService();
    // The data is still loading, so the page stays at /start. When the second is over, the page is
    // that of the launch link, 42, and not 43.
    links.OnDeeplink("corvelapp://profile/43");
    CHECK(OpenRoute() == "/start");
    Wait(1.5f);
    CHECK(OpenRoute() == "/profile/42");

    std::string seen;
    auto const seeing = links.OnNotificationOpened.Add([&](std::string const& id) { seen = id; });
    links.OnPushReceived(false, {{"deeplink", "corvelapp://profile/1"}});
    // Of the two pushes, the page and the reported id are those of the one passed with true. The
    // larkmain part of the link doesn't become part of the route.
    links.OnPushReceived(true, {{"deeplink", "corvelapp://larkmain/profile/44"}, {"inAppNotificationId", "n1"}});
    CHECK(OpenRoute() == "/profile/44");
    CHECK(seen == "n1");

    std::string opened;
    // Openers are asked in the order of adding until one returns true. The first lets
    // /invitefriends pass on to the second, but takes /golfbox, so the second adds nothing to the
    // text. Neither path is among the fixture's routes.
    links.AddOpener([&](std::string const& route, DeeplinkManager::Query const&) {
        opened += "first ";
        return route.find("/golfbox") != std::string::npos;
    });
    links.AddOpener([&](std::string const& route, DeeplinkManager::Query const& query) {
        opened += route + query.at("code");
        return true;
    });
    Links->OnLinkOpened("corvelapp://invitefriends?code=5");
    CHECK(opened == "first /invitefriends5");
    links.OnDeeplink("corvelapp://golfbox?code=6");
    CHECK(opened == "first /invitefriends5first ");

    // A resolver returns nullopt for links that aren't its own. This one gives a task that is
    // already completed, so the page can be checked without waiting.
    links.AddResolver([](std::string const& link) -> std::optional<Task<std::string>> {
        if (!link.starts_with("https://short.example"))
            return std::nullopt;
        return Task<std::string>::FromValue("corvelapp://profile/45");
    });
    links.OnDeeplink("https://short.example/x");
    CHECK(OpenRoute() == "/profile/45");
    // A shared code is read before anything else in the link counts.
    links.GetDecodedLink = [](std::string code) -> Task<Result<std::string>> {
        co_return code == "abc" ? Result<std::string>("profile/46") : Error::InvalidParameters();
    };
    for (auto const link :
        {"https://short.example?adj_t=profile&ref=abc", "https://short.example?adj_t=profile&ref=old"})
        links.OnDeeplink(link);
    CHECK(OpenRoute() == "/profile/46");
    Router::Next("/profile/45");

    // A web link that no resolver takes is handed to the phone. The three texts after it are
    // neither handed over nor change the page.
    links.OnDeeplink("https://lark.example/rules");
    CHECK(Links->Opened == std::vector<std::string>{"https://lark.example/rules"});
    for (auto const link : {"no link", "file:///etc/passwd", "javascript:alert(1)"})
        links.OnDeeplink(link);
    CHECK(Links->Opened.size() == 1);
    CHECK(OpenRoute() == "/profile/45");

    int achievements = 0;
    auto const happenings = Happenings::Listen({Happening::Achievement}, [&] { ++achievements; });
    // The page 45 is open already, and the query still has to raise the achievement. A decoded
    // link has to do the same with its query.
    links.OnDeeplink("corvelapp://profile/45?show=achievements");
    CHECK(achievements == 1);
    links.GetDecodedLink = [](std::string) -> Task<Result<std::string>> {
        co_return Result<std::string>("profile/45?show=achievements");
    };
    links.OnDeeplink("https://short.example?adj_t=profile&ref=abc");
    CHECK(achievements == 2);
}
