#include "App/Application.h"

#include "App/Bootloader.h"
#include "Core/MainLoop.h"
#include "Lark/Shell/Navigation/DeeplinkManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Input/Input.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/TextClipboard.h"

#include <algorithm>

namespace Lark::App {

using namespace Shell;

std::string SharedClipboard::GetText() const { return Stage::TextClipboard::Get(); }
void SharedClipboard::SetText(std::string const& text) { Stage::TextClipboard::Set(text); }

Application::Application(Stage::ScreenSize size) : _scene(size)
{
    Stage::Templates::Instantiate("UI/Shell/SplashCanvas", Stage::Templates::Instantiate("UI/Shell/AppCanvas"));
    Stage::Node::Create("Bootloader")->AddComponent<Bootloader>();
}

Application::~Application()
{
    _scene.GetInput().Select(nullptr); // A field reports the end of its editing, which needs the services.
    MainLoop::Shutdown();
    _scene.Find("Bootloader")->DestroyNow();
}

bool Application::Open(std::string const& route)
{
    // The names of templates have slashes, parameters have none.
    constexpr std::string_view TemplateRoute = "/template/";
    if (!route.starts_with('/')) {
        Services::Need<DeeplinkManager>().OnDeeplink(route);
        return true;
    }
    if (!route.starts_with(TemplateRoute))
        return Router::Next(route);
    auto name = route.substr(TemplateRoute.size());
    if (!Stage::Templates::Exists(name))
        return false;
    std::ranges::replace(name, '/', '.');
    auto const uri = std::string(TemplateRoute) + name;
    // Not in the table of routes, so that no link from outside can open a page past what leads to it.
    if (Router::GetRouteInfo(uri).Template.empty())
        Router::AddRoute({.Path = "/template/:name", .Template = "UI/Developers/Template"});
    return Router::Next(uri);
}

}
