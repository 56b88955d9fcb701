/*
 * Sets up routing on top of the stage for a test and takes it down again. The canvas and the two
 * services are members, so they exist before the constructor's body hands them to the display, the
 * router and the view controller. Tests derive from it with their own RouteSet, or use the one
 * that Load returns.
 */
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Lark/Analytics/CrashReport.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Display/DisplayManager.h"
#include "Lark/Shell/Display/PerformanceManager.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/StageTest.h"
#include "Stage/Templates/Template.h"

namespace Lark::Shell {

// The stage with Lark's canvas, its routes and views: Router::Next("/profile/7") opens one, as in the application.
class ShellTest : public Stage::StageTest {
public:
    explicit ShellTest(RouteSet const& routes = RouteSet::Load())
    {
        DisplayManager::Init(Canvas->GetNode());
        Router::Init(routes, &Crashes, {.FileName = {}});
        RouteViewController::Init(Canvas, &Performance, &Crashes);
    }
    ~ShellTest()
    {
        // The views go first, while router and controller are still set up. Both are reset here
        // because they hold pointers to members that die right after this body.
        Canvas->GetNode()->DestroyNow();
        RouteViewController::ResetAll();
        Router::ResetAll();
        // Leaves the shared list empty, so the next test forgets only its own templates.
        for (auto const& path : std::exchange(_defined, {}))
            Stage::Templates::ForgetDefined(path);
    }

    // For tests that leave to views that don't matter.
    static void DefineView(std::string templatePath)
    {
        Stage::Templates::Define(templatePath, "<Node><ViewBase/></Node>");
        _defined.push_back(std::move(templatePath));
    }
    static std::string OpenRoute() { return Router::History().GetLatestEntry().Uri; }

    PerformanceManager Performance;
    Analytics::CrashReport Crashes;
    AppCanvas* Canvas = Stage::Templates::Instantiate<AppCanvas>("UI/Shell/AppCanvas");

private:
    static inline std::vector<std::string> _defined; // Only for this test.
};

}
