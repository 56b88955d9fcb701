/*
 * Chooses from the first argument how the process runs, and turns the result into its exit code: 0
 * for success, 1 for a failure that was reported, 2 for arguments that make no sense. Pictures and
 * scripts need no window. The ordinary start locks the data folder first, so that a second start
 * with the same data only hands its route to the running one through a mailbox. The objects of
 * each way of running are locals, and they rely on being destroyed in the reverse order of their
 * declaration.
 */
#include "App/Application.h"
#include "App/PictureCamera.h"
#include "App/Scripting/Phone.h"
#include "App/Scripting/PhoneProcess.h"
#include "App/Scripting/Script.h"
#include "Core/FolderLock.h"
#include "Core/Mailbox.h"
#include "Core/MainLoop.h"
#include "Device/Lifecycle.h"
#include "Device/Links.h"
#include "Device/SystemInfo.h"
#include "Stage/Scene.h"
#include "Stage/Templates/Template.h"
#include "Stage/Window.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <span>
#include <thread>

using namespace Lark;
using namespace Lark::App;

namespace {

constexpr char Usage[] = "lark                        Opens Lark in a window\n"
                         "lark ROUTE                  The same, at a screen or link\n"
                         "lark --shot ROUTE FILE.png  Draws a screen into a file; needs no display\n"
                         "lark --script FILE...       Does what the scripts say; needs no display\n"
                         "lark --scene NAME           Opens a developers' test scene of resources/Scenes\n";

// Answers the exit code, so that a caller can report and leave in one statement.
int Fail(std::string const& text)
{
    std::fprintf(stderr, "error: %s\n", text.c_str());
    return 1;
}

// An empty text from the phone means success. The picture isn't tried when the route failed, so
// the first reason is the one that gets printed.
int DrawPicture(std::string const& route, std::string const& path)
{
    Application application;
    Phone phone(application);
    auto failure = phone.Open(route);
    if (failure.empty())
        failure = phone.TakePicture(path);
    return failure.empty() ? 0 : Fail(failure);
}

// Null when no window can be opened; what happens then is up to the caller. LARK_WATCH counts as
// soon as it is set, whatever its value.
std::unique_ptr<Stage::Window> CreateWindow(Stage::Scene& scene, std::string const& title)
{
    auto window = Stage::Window::Open(scene, title);
    if (window)
        window->WatchesTemplates = std::getenv("LARK_WATCH") != nullptr;
    return window;
}

// Without the rest of Lark: a scene starts what it needs.
int OpenScene(std::string const& name)
{
    auto const path = "Scenes/" + name;
    if (!Stage::Templates::Exists(path))
        return Fail("There is no scene " + name);
    Stage::Scene scene;
    auto const window = CreateWindow(scene, name);
    if (!window)
        return Fail("A scene needs a display");
    auto const root = Stage::Templates::Instantiate(path);
    window->Run();
    // The main loop ends before the nodes do, and both while the scene and its window still exist.
    MainLoop::Shutdown();
    root->DestroyNow();
    return 0;
}

// Called when the application runs already but got no window. A picture that could be drawn counts
// as success, so the exit code is 0 then.
int DrawFirstScreen(Application& application)
{
    constexpr char Path[] = "out/screens/1.png";
    Phone phone(application);
    auto failure = phone.WaitForStart();
    if (failure.empty())
        failure = phone.TakePicture(Path);
    if (!failure.empty())
        return Fail(failure);
    std::printf("There is no display that Lark can reach. The first screen is drawn as a picture instead: %s\n", Path);
    return 0;
}

// A link, other than a route, waits until somebody has signed in.
bool IsLink(std::string const& route) { return !route.empty() && !route.starts_with('/'); }

// What a second start sends to the first one when it has no route.
constexpr char ComeToFront[] = " ";

// Lark runs already with the same data. It may not have opened its mailbox yet.
int HandOver(std::string const& mailboxPath, std::string const& route)
{
    // Fifty attempts with pauses of 100 milliseconds give the first start about five seconds.
    for (int attempt = 0; attempt < 50; ++attempt) {
        if (Mailbox::Send(mailboxPath, route.empty() ? ComeToFront : route))
            return 0;
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
    return Fail("Lark is running already, but doesn't answer");
}

int OpenWindow(std::string const& route)
{
    auto const folder = Device::SystemInfo::Get().PersistentDataFolder();
    auto const mailboxPath = folder + "/links";
    // Held until this function returns. It is declared before the application, so the folder is
    // released only after the application is gone.
    FolderLock const lock(folder);
    if (lock.IsTaken())
        return HandOver(mailboxPath, route);
    // Left here before the application is built, so that it is in place throughout the start. A
    // route is opened further down instead, once there is a window.
    if (IsLink(route))
        Device::Links::Get().LaunchLink = route;
    // Outside the condition, because the camera has to last as long as the application that may
    // use it. Without LARK_CAMERA it stays empty and the usual camera remains.
    std::optional<Device::StandIn<PictureCamera>> camera;
    if (auto const picture = std::getenv("LARK_CAMERA"); picture && !camera.emplace()->Show(picture))
        return Fail("LARK_CAMERA names no picture");
    Application application;
    // Another phone, with data of its own, is told apart by the folder's name.
    auto const name = std::filesystem::path(folder + "/").parent_path().filename().string();
    // A folder /data/second gives the name "second" and the title "Lark: second". The added slash
    // is what parent_path removes, so the last folder itself is kept.
    bool const isAnother = name != "lark";
    auto const window = CreateWindow(application.GetScene(), isAnother ? "Lark: " + name : "Lark");
    if (!window)
        return DrawFirstScreen(application);
    if (isAnother)
        window->MoveAside();
    window->SetIcon("pictures/mark.png");
    if (!route.empty() && !IsLink(route) && !application.Open(route))
        return Fail("There is no screen " + route);
    // Desktops start a program anew for each link and each click on its icon.
    Mailbox const mailbox(mailboxPath, [&](std::string const& sent) {
        // Runs for whatever another start sends, so the window comes forward even when there is
        // nothing to open.
        window->BringToFront();
        // ComeToFront would pass as a link, being neither empty nor led by a slash, so both
        // branches have to exclude it.
        if (IsLink(sent) && sent != ComeToFront)
            Device::Links::Get().OnLinkOpened(sent);
        else if (sent != ComeToFront)
            application.Open(sent);
    });
    auto& lifecycle = Device::Lifecycle::Get();
    window->OnFocus = [&](bool hasFocus) { lifecycle.OnFocus(hasFocus); };
    window->OnLowMemory = [&] { lifecycle.OnLowMemory(); };
    auto const quitting = lifecycle.OnQuitRequested.Add([&] { window->Close(); });
    lifecycle.MoveToBack = [&] { window->Minimize(); };
    window->Run();
    // The function refers to the local window, while the lifecycle outlasts it, so it must be
    // taken away before this function returns.
    lifecycle.MoveToBack = nullptr;
    // Told while the application still exists; its destructor runs after the return.
    lifecycle.OnQuit();
    return 0;
}

}

int main(int count, char** values)
{
    // A count of zero is possible, and without the check it would become a huge size.
    std::span<char const* const> const arguments(values + 1, std::size_t(count > 0 ? count - 1 : 0));
    std::string const first = arguments.empty() ? "" : arguments[0];
    if (first == "--shot" && arguments.size() == 3)
        return DrawPicture(arguments[1], arguments[2]);
    // Stops at the first script that fails; those after it aren't run.
    if (first == "--script" && arguments.size() >= 2)
        return std::ranges::all_of(arguments.subspan(1), RunScript) ? 0 : 1;
    if (first == PhoneProcess::Option && arguments.size() == 2)
        return PhoneProcess::Serve(arguments[1]);
    if (first == "--scene" && arguments.size() == 2)
        return OpenScene(arguments[1]);
    // Also catches a known option with the wrong number of values, such as --shot without a file.
    if (first.starts_with('-') || arguments.size() > 1) {
        std::fputs(Usage, first == "--help" ? stdout : stderr);
        // Help that was asked for is a success and goes to the standard output. Anything else is a
        // mistake.
        return first == "--help" ? 0 : 2;
    }
    return OpenWindow(first);
}
