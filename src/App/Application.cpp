#include "App/Application.h"

#include "App/Bootloader.h"
#include "Core/MainLoop.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/PrivilegesAPI.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Courses/Services/ClubAPI.h"
#include "Lark/Courses/Services/UserCoursesAPI.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Game/Model/Operations/MultiroundTeeboxUtils.h"
#include "Lark/Shell/AssetAPI.h"
#include "Lark/Shell/Navigation/DeeplinkManager.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/TriggersAPI.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Storage/MemoryCache.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/TextClipboard.h"

#include <algorithm>

namespace Lark::App {

using namespace Shell;

std::string SharedClipboard::GetText() const { return Stage::TextClipboard::Get(); }
void SharedClipboard::SetText(std::string const& text) { Stage::TextClipboard::Set(text); }

namespace {

// What classes remember must not come from an earlier run in the same program.
void ResetClasses()
{
    PerUserBase::ResetAll();
    Api::APIRequest::ResetAll();
    Api::PrivilegesAPI::ResetAll();
    Storage::MemoryCache::ResetAll();
    ServerTime::ResetAll();
    TriggersAPI::ResetAll();
    AssetAPI::ResetAll();
    Courses::ClubAPI::ResetAll();
    Courses::UserCoursesAPI::ResetAll();
    Social::CommunityAPI::ResetAll();
    Game::GameEngineBridge::ResetAll();
    Game::MultiroundTeeboxUtils::ResetAll();
    Texts::ScriptLocalization::ResetAll();
}

}

Application::Application(Stage::ScreenSize size) : _scene(size)
{
    ResetClasses();
    Stage::Templates::Instantiate("UI/SplashCanvas", Stage::Templates::Instantiate("UI/AppCanvas"));
    Stage::Node::Create("Bootloader")->AddComponent<Bootloader>();
}

Application::~Application()
{
    MainLoop::Shutdown();
    _scene.Find("Bootloader")->DestroyNow();
    RouteViewController::ResetAll();
    Router::ResetAll();
    Storage::MemoryCache::Clear();
}

bool Application::Open(std::string const& route)
{
    // The names of templates have slashes, parameters have none.
    constexpr std::string_view TemplateRoute = "/template/";
    if (!route.starts_with('/')) {
        Services::Get<DeeplinkManager>()->OnDeeplink(route);
        return true;
    }
    if (!route.starts_with(TemplateRoute))
        return Router::Next(route);
    auto name = route.substr(TemplateRoute.size());
    if (!Stage::Templates::Exists(name))
        return false;
    std::ranges::replace(name, '/', '.');
    return Router::Next(std::string(TemplateRoute) + name);
}

std::vector<std::string> Application::FirstScreens() const
{
    constexpr char SignInRoute[] = "/main";
    if (Stage::Templates::Exists(Router::GetRouteInfo(SignInRoute).Template))
        return {SignInRoute};
    return {"/template/UI/Specimen"};
}

}
