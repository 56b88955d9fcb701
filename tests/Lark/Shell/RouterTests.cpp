/*
 * Checks how Router turns a URI into a view and a history entry, and how RouteViewController opens
 * and closes views on the way. RecordingView writes what happens to it into the shared Calls, and
 * the tests compare that list or look at the open route, the canvas and the length of the history.
 * RouterTest brings a small table of routes with templates to match, two of them unusable. The
 * scan of the sources works on the application's own table instead, and the last test case drives
 * RoutingHistory by itself, down to the file on disk.
 */
#include <doctest/doctest.h>

#include <chrono>
#include <filesystem>
#include <regex>

#include "Core/Deadline.h"
#include "Core/IOUtils.h"
#include "Core/MainLoop.h"
#include "Core/TemporaryFolder.h"
#include "Device/Lifecycle.h"
#include "Device/SystemInfo.h"
#include "Lark/Shell/ShellTest.h"
#include "Stage/Resources.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Shell {

namespace {

// The views come out of templates and have no link to the test, so they report here. RouterTest
// empties it on construction, as it would otherwise carry the calls of the test before.
std::vector<std::string> Calls;

class RecordingView : public ViewBase {
protected:
    void OnCreate() override
    {
        ViewBase::OnCreate();
        // Only Goal is named, so a report of another happening must leave this view alone.
        ReloadAfter({Happening::Goal}, [] { Calls.push_back("reload"); });
    }
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override
    {
        // Gives "open 1 back" on the way back and "open 1 refresh" when the same route is opened
        // again; without an id it reads "open -".
        Calls.push_back("open " + context.GetParamOrDefault("id", "-") + (isPrevious ? " back" : "")
            + (context.IsRefresh ? " refresh" : ""));
        // Calls the router again before the outer Next for this view has returned.
        if (context.GetParamOrDefault("id") == "forward")
            Router::Next("/end");
        // Thrown after the call has been recorded, from within the opening itself, so whoever
        // opens the view has to cope with it.
        if (context.GetParamOrDefault("id") == "broken")
            throw RouteParamMissingException("roundid");
    }
    void OnClose(bool isRoutingBack) override { Calls.push_back(isRoutingBack ? "close back" : "close"); }
};
// Ties the class to the name that the Test/Recording template uses. As a namespace-scope constant
// it registers during static initialisation, before a test builds that template.
Stage::ComponentType const Registered = Stage::ComponentType::Add<RecordingView>("Test.RecordingView");

class RouterTest : public ShellTest {
public:
    // ShellTest hands the table to the router before the body defines a single template, so a
    // route may name one that doesn't exist. /later depends on that: Test/NotMadeYet is never
    // defined here. /wrong has a template, but one without a view in it.
    RouterTest()
        : ShellTest({.DefaultRoute = "/start",
              .Routes = {
                  {.Path = "/start", .Template = "Test/Start"},
                  {.Path = "/end", .Template = "Test/End", .IsRestorable = true},
                  {.Path = "/view/:id", .Template = "Test/Recording"},
                  {.Path = "/view/:id/more", .Template = "Test/More"},
                  {.Path = "/passing", .Template = "Test/Passing"},
                  {.Path = "/scores/:id", .Template = "Test/Scores", .IsGamePlayView = true},
                  {.Path = "/board/:id", .Template = "Test/Board", .IsGamePlayView = true},
                  {.Path = "/later", .Template = "Test/NotMadeYet"},
                  {.Path = "/wrong", .Template = "Test/NoView"},
              }})
    {
        Stage::Templates::Define("Test/Recording", "<Node><Test.RecordingView/></Node>");
        Stage::Templates::Define("Test/Passing", "<Node><ViewBase><Properties History=\"false\"/></ViewBase></Node>");
        Stage::Templates::Define("Test/NoView", "<Node/>");
        for (auto const name : {"Test/Start", "Test/End", "Test/More", "Test/Scores", "Test/Board"})
            DefineView(name);
        Calls.clear();
    }

    // A view that was left keeps its instance, so its existence tells nothing; what changes is
    // whether its canvas is enabled. The Canvas must sit on the same node as the view.
    static bool IsShown(Stage::Component const* view) { return view->GetComponent<Stage::Canvas>()->IsEnabled(); }
};

}

TEST_CASE_FIXTURE(RouterTest, "A route names its view and the parameters")
{
    // The match is exact and covers the whole URI: case counts, a query isn't cut off, the leading
    // slash is required, a parameter can't be empty or hold a space, and a further segment needs a
    // route of its own.
    struct {
        char const* Uri;
        char const* Template;
    } const cases[] = {{"/view/42", "Test/Recording"}, {"/view/a-b_c.d/more", "Test/More"}, {"/view/a b", ""},
        {"/view/", ""}, {"/View/42", ""}, {"/view/42?x=1", ""}, {"view/42", ""}, {"", ""}, {"/view/42/other", ""}};
    for (auto const& [uri, view] : cases) {
        CAPTURE(uri);
        CHECK(Router::GetRouteInfo(uri).Template == view);
    }
    CHECK(Router::GetRouteInfo("/view/42/more").Context.GetParam("id") == "42");
    // The leading /larkmain is dropped, so Next("/larkmain/view/2") further down opens /view/2.
    CHECK(Router::FormatUri("/larkmain/view/42") == "/view/42");
}

TEST_CASE_FIXTURE(RouterTest, "Going forward, again and back")
{
    CHECK(Router::Next("/start"));
    CHECK(Router::Next("/view/1"));
    auto const view = RouteViewController::CurrentView();
    CHECK(view->ShouldUpdate());
    // With true as second argument, Next turns down the route that is already open and the view
    // hears nothing of it. Without it, the next line closes the view and opens it again as a
    // refresh.
    CHECK_FALSE(Router::Next("/view/1", true));
    CHECK(Router::Next("/view/1"));
    // The refresh adds no entry: /start and /view/1 are all there is.
    CHECK(Router::History().Count() == 2);
    CHECK(Router::Next("/larkmain/view/2"));
    CHECK(RouteViewController::CurrentView() == view); // One instance a template.
    CHECK(Router::Previous());
    CHECK(Router::Previous());
    CHECK_FALSE(IsShown(view));
    CHECK_FALSE(view->ShouldUpdate());
    CHECK(IsShown(RouteViewController::CurrentView()));
    // /start is the only entry left by now, so there is nothing to go back to.
    CHECK_FALSE(Router::Previous());
    // The refused Next has left no trace. Each change closes before it opens, even where the same
    // instance serves both routes, and "back" stands on both halves of a way back. The last "close
    // back" has no partner, since /start isn't a RecordingView.
    CHECK(Calls
        == std::vector<std::string>{
            "open 1", "close", "open 1 refresh", "close", "open 2", "close back", "open 1 back", "close back"});
}

TEST_CASE_FIXTURE(RouterTest, "Another view ends the typing in this one, and takes its keyboard along")
{
    Router::Next("/start");
    auto const page = RouteViewController::CurrentView()->GetNode();
    auto const field = Stage::Node::Create("Field", page)->AddComponent<Stage::InputField>();
    Stage::Node::Create("Text", field->GetNode())->AddComponent<Stage::Label>();
    field->Select();
    auto const& input = TheScene.GetInput();
    CHECK(input.IsKeyboardShown());
    // Nothing here deselects the field; leaving the view has to do it, or the keyboard would stay
    // over the next one.
    Router::Next("/end");
    CHECK_FALSE(field->IsSelected());
    CHECK_FALSE(input.IsKeyboardShown());
}

TEST_CASE_FIXTURE(RouterTest, "A happening reloads an open view once, and a closed one when the user comes back")
{
    // Returns the calls so far and empties the list, so each check sees only what came after the
    // former one.
    auto const take = [] { return std::exchange(Calls, {}); };
    Router::Next("/view/1");
    // Challenge isn't among the view's happenings, and the two Goals make one reload. It doesn't
    // run inside Report: right after the three reports only "open 1" is there, and "reload"
    // follows during the wait.
    Happenings::Report(Happening::Challenge);
    Happenings::Report(Happening::Goal);
    Happenings::Report(Happening::Goal);
    CHECK(take() == std::vector<std::string>{"open 1"});
    Wait(1);
    CHECK(take() == std::vector<std::string>{"reload"});

    // This reload is still due when the view closes, and another Goal comes while it is closed.
    // Neither may reload a view that nobody sees. Both together give one reload on the way back,
    // at once and without a wait, and the last check makes sure that no second one trails behind.
    Happenings::Report(Happening::Goal);
    Router::Next("/start");
    Wait(1);
    Happenings::Report(Happening::Goal);
    CHECK(take() == std::vector<std::string>{"close"});
    Router::Previous();
    CHECK(take() == std::vector<std::string>{"open 1 back", "reload"});
    Wait(1);
    CHECK(take().empty());
}

TEST_CASE_FIXTURE(RouterTest, "Screens of a round replace each other in the history")
{
    Router::Next("/start");
    Router::Next("/scores/5");
    // Both routes are marked IsGamePlayView, so /board/5 takes the place of /scores/5 and the
    // history holds /start and /board/5. Back therefore skips the scores.
    Router::Next("/board/5");
    CHECK(Router::History().Count() == 2);
    CHECK(Router::Previous());
    CHECK(OpenRoute() == "/start");
}

TEST_CASE_FIXTURE(RouterTest, "Back from a view without history leads to the one before it")
{
    Router::Next("/start");
    Router::Next("/view/1");
    // The template sets History to false on its view. Going back from it must open /view/1 and not
    // take that entry away too, which would lead to /start.
    Router::Next("/passing");
    CHECK(Router::Previous());
    CHECK(RouteViewController::CurrentView()->ViewContext().GetParam("id") == "1");
    CHECK(Router::History().Count() == 2);
}

TEST_CASE_FIXTURE(RouterTest, "A route without a view leaves the open one")
{
    Router::Next("/start");
    Router::Next("/view/1");
    auto const view = RouteViewController::CurrentView();
    // The template is missing, so Next fails before the open view is touched. For /wrong the
    // result isn't checked, only that the view, its canvas and the latest route are as before.
    CHECK_FALSE(Router::Next("/later"));
    Router::Next("/wrong");
    CHECK(RouteViewController::CurrentView() == view);
    CHECK(IsShown(view));
    CHECK(OpenRoute() == "/view/1");
}

TEST_CASE_FIXTURE(RouterTest, "Back leads past views that are gone")
{
    RoutingHistory former({.FileName = {}});
    // Three ways to be gone: no such route, a route without a template, and a template without a
    // view.
    for (auto const route : {"/gone", "/later", "/wrong"})
        former.Next(route, {}, false);
    // Puts the former entries into the router's own history, as if they came from an earlier run.
    Router::History().Deserialize(former.Serialize());
    Router::Next("/view/1");
    // One step back passes all three dead entries and, with none left, ends at the default route.
    // That counts as success, and /start is then the only entry.
    CHECK(Router::Previous());
    CHECK(OpenRoute() == "/start");
    CHECK(IsShown(RouteViewController::CurrentView()));
    CHECK(Router::History().Count() == 1);
}

TEST_CASE_FIXTURE(RouterTest, "A view may go on to another one, or fail, while it opens")
{
    // The inner Next wins: once the outer one has returned, /end must still be the open route,
    // with the view that passed on hidden.
    Router::Next("/view/forward");
    CHECK(OpenRoute() == "/end");
    CHECK(IsShown(RouteViewController::CurrentView()));
    // Finds the instance by its type though it is closed by now. /view/broken uses the same
    // template, so it gets this very instance, and the exception from OnOpen neither reaches the
    // test nor hides the view.
    auto const passed = RouteViewController::GetActivatedView<RecordingView>();
    CHECK_FALSE(IsShown(passed));
    Router::Next("/view/broken");
    CHECK(RouteViewController::CurrentView() == passed);
    CHECK(IsShown(passed));
}

TEST_CASE_FIXTURE(ShellTest, "Every route that code and templates name is in the table")
{
    // With a 1 for what is put in: "/profile/" + id + "/media".
    std::regex const between(R"re("\s*\+[^"]*\+\s*"|\{\d?\})re");
    // For a route that ends in a variable: "/profile/" + id becomes "/profile/1".
    std::regex const behind(R"re("\s*\+[^"]*$)re");
    std::regex const behindCall(R"re(\)\s*\+\s*"[^"]*")re"); // Path(id) + "/members"
    // Takes everything up to the semicolon, also across lines, so that both branches of a
    // conditional are found.
    std::regex const call(R"re(Router::Next\(([^;]*);)re");
    // The quotes belong to the captured part, because literal looks for them in attributes and
    // code alike.
    std::regex const attribute(R"re(\b_?(?:\w*[Rr]oute|targetId)=("/[^"]*"))re");
    std::regex const literal(R"re("(/[^"]*)")re");
    int found = 0;
    // The first folder is relative to the working directory; started elsewhere, the iterator
    // throws.
    for (auto const& folder : {std::string("src/Lark"), Stage::Resources::Folder()}) {
        for (auto const& file : std::filesystem::recursive_directory_iterator(folder)) {
            auto const extension = file.path().extension();
            if (extension != ".cpp" && extension != ".xml")
                continue;
            auto const text = IOUtils::FileRead(file.path().string()).value_or("");
            auto const& naming = extension == ".cpp" ? call : attribute;
            for (std::sregex_iterator i(text.begin(), text.end(), naming), end; i != end; ++i) {
                // "/profile/" + id + "/media" first becomes "/profile/1/media", and {0} becomes 1
                // as well. The rule for calls must come last: in "/a/" + To(id) + "/b" it would
                // otherwise cut off the "/b" before the parts are joined. Without it, the
                // "/members" behind Path(id) would be taken for a route of its own.
                auto routes = std::regex_replace(std::regex_replace((*i)[1].str(), between, "1"), behind, "1\"");
                routes = std::regex_replace(routes, behindCall, ")");
                for (std::sregex_iterator j(routes.begin(), routes.end(), literal); j != end; ++j, ++found)
                    CHECK_MESSAGE(Router::IsValidRoute((*j)[1].str()), file.path().string() << ": " << (*j)[1]);
            }
        }
    }
    // Without this the test would also pass if the patterns matched nothing any more.
    CHECK(found > 20);
}

TEST_CASE_FIXTURE(RouterTest, "The saved navigation")
{
    ViewContext const plain;
    ViewContext const restorable{.IsRestorable = true};
    RoutingHistory history({.FileName = {}});
    // doctest runs the whole test case again for each subcase, so each one starts with these four
    // entries: a plain one, one of a game, a restorable one and a long plain one.
    history.Next("/start", plain, false);
    history.Next("/setup", {.IsGameView = true}, false);
    history.Next("/end", restorable, false);
    history.Next("/view/" + std::string(200, 'x'), plain, false);
    auto const data = history.Serialize();

    SUBCASE("comes back as it was")
    {
        RoutingHistory other({.FileName = {}});
        other.Deserialize(data);
        CHECK(other.Count() == 4);
        CHECK(other.GetLatestEntry() == history.GetLatestEntry());
        CHECK(other.GetPreviousEntry() == history.GetPreviousEntry());
    }
    SUBCASE("isn't taken when it is damaged")
    {
        RoutingHistory other({.FileName = {}});
        // Cuts the data after 3, 4 and 8 bytes and just before its last byte. All go into the same
        // history, so a single entry kept from any of them fails the check at the end.
        for (size_t const length : {size_t(3), size_t(4), size_t(8), data.size() - 1})
            other.Deserialize(data.substr(0, length));
        // The first four bytes now read as 2147483647 in little-endian order, with the rest
        // unchanged.
        other.Deserialize("\xFF\xFF\xFF\x7F" + data.substr(4));
        CHECK_FALSE(other.HasHistory());
    }
    SUBCASE("is written by a worker, the latest last, and stays deleted")
    {
        Device::StandIn<Device::SimulatedSystemInfo> system;
        Testing::TemporaryFolder const folder;
        system->DataFolder = folder.Path;
        HistoryFileConfig const config{.FileName = "history.bin", .RestorableTimeInSeconds = 60};
        auto const awaitWorkers = [] {
            // The file is written off the main thread, so it may be looked at only when no such
            // work is left.
            REQUIRE(Testing::Eventually([] { return !MainLoop::HasOutsideWork(); }, [] {}));
        };
        RoutingHistory saved(config);
        // Eighteen changes in quick succession: an earlier state that reaches the disk after a
        // later one would show as a difference from Serialize.
        for (int hole = 1; hole <= 18; ++hole)
            saved.Next("/hole/" + std::to_string(hole), {}, /*isLatest=*/false);
        awaitWorkers();
        CHECK(IOUtils::FileRead(config.FilePath()) == saved.Serialize());

        // Changes the history right before its file is consumed. A write that is still on its way
        // to a worker must not bring the file back.
        saved.Previous();
        saved.ConsumeHistoryFile();
        awaitWorkers();
        CHECK_FALSE(IOUtils::FileExists(config.FilePath()));
    }
    SUBCASE("goes on at the newest screen that may be restored, and leads back to all but those of a forgotten game")
    {
        Device::StandIn<Device::SimulatedSystemInfo> system;
        Testing::TemporaryFolder const folder;
        system->DataFolder = folder.Path;
        HistoryFileConfig const config{.FileName = "history.bin", .RestorableTimeInSeconds = 60};
        IOUtils::FileWrite(config.FilePath(), data);
        {
            RoutingHistory const restored(config);
            // The long entry at the end isn't restorable and is dropped, which makes /end the
            // latest. /setup belongs to a game and is left out, so /start comes before it.
            CHECK(restored.GetLatestEntry().Uri == "/end");
            CHECK(restored.GetPreviousEntry().Uri == "/start");
            CHECK_FALSE(IOUtils::FileExists(config.FilePath()));
            // Reading has consumed the file, and quitting writes it again. The history must still
            // be alive for this, hence the inner block; the next one then finds /end in the new
            // file.
            Device::Lifecycle::Get().OnQuit();
        }
        CHECK(RoutingHistory(config).GetLatestEntry().Uri == "/end");
        CHECK_FALSE(IOUtils::FileExists(config.FilePath()));

        IOUtils::FileWrite(config.FilePath(), data);
        // Makes the file 90 seconds old, past the 60 that the configuration allows. It had to be
        // written anew, as the history above has consumed it.
        std::filesystem::last_write_time(
            config.FilePath(), std::filesystem::file_time_type::clock::now() - std::chrono::seconds(90));
        CHECK_FALSE(RoutingHistory(config).HasHistory());
    }
}

}
