#include "App/Application.h"

#include "Core/MainLoop.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Templates/Template.h"
#include "Stage/Templates/Theme.h"
#include "Stage/Text/TextClipboard.h"

namespace Lark::App {

using namespace Stage;

std::string SharedClipboard::GetText() const { return TextClipboard::Get(); }
void SharedClipboard::SetText(std::string const& text) { TextClipboard::Set(text); }

Application::Application(ScreenSize size) : _scene(size), _canvas(Node::Create("Lark"))
{
    _canvas->AddComponent<Canvas>();
}

Application::~Application() { MainLoop::Shutdown(); }

bool Application::Open(std::string const& route)
{
    // A template alone, to look at it while it is made.
    constexpr std::string_view TemplateRoute = "/template/";
    if (!route.starts_with(TemplateRoute))
        return false;
    auto const name = route.substr(TemplateRoute.size());
    if (!Templates::Exists(name))
        return false;
    while (_canvas->ChildCount() > 0)
        _canvas->Child(0)->DestroyNow();
    auto const page = Node::Create("Page", _canvas);
    page->Stretch();
    page->AddComponent<Box>()->SetColor(Theme::FindColor("BACKGROUND_LIGHT_GRAY").value_or(Color()));
    return Templates::Instantiate(name, page) != nullptr;
}

std::vector<std::string> Application::FirstScreens() const { return {"/template/UI/Specimen"}; }

}
