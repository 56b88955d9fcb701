#include "App/Application.h"

#include "Core/MainLoop.h"
#include "Lark/Shell/AppCanvas.h"
#include "Lark/Shell/AppConfig.h"
#include "Lark/Shell/DisplayManager.h"
#include "Lark/Shell/RouteViewController.h"
#include "Lark/Shell/Router.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/TextClipboard.h"

#include <algorithm>

namespace Lark::App {

using namespace Shell;

std::string SharedClipboard::GetText() const { return Stage::TextClipboard::Get(); }
void SharedClipboard::SetText(std::string const& text) { Stage::TextClipboard::Set(text); }

Application::Application(Stage::ScreenSize size) : _scene(size)
{
    auto const canvas = Stage::Templates::Instantiate<AppCanvas>("UI/AppCanvas");
    DisplayManager::Init(canvas->GetNode());
    Router::Init(RouteSet::Load(), &_crashReport, AppConfig().RoutingConfig.HistoryFileConfig);
    RouteViewController::Init(canvas, &_performanceManager, &_crashReport);
}

Application::~Application()
{
    MainLoop::Shutdown();
    RouteViewController::ResetAll();
    Router::ResetAll();
}

bool Application::Open(std::string const& route)
{
    // The names of templates have slashes, parameters have none.
    constexpr std::string_view TemplateRoute = "/template/";
    if (!route.starts_with(TemplateRoute))
        return Router::Next(route);
    auto name = route.substr(TemplateRoute.size());
    if (!Stage::Templates::Exists(name))
        return false;
    std::ranges::replace(name, '/', '.');
    return Router::Next(std::string(TemplateRoute) + name);
}

std::vector<std::string> Application::FirstScreens() const { return {"/template/UI/Specimen"}; }

}
