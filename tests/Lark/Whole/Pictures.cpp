/*
 * Draws pictures of the application's pages for people to look at. For each screen, situation and
 * language a new Photographer sets up the phone, and Draw then prepares, opens, renders and leaves
 * one route after the other. As these share one phone, Draw has to put the network and the page
 * back before it returns.
 */
#include <cstdlib>
#include <regex>

#include "App/Scripting/Film.h"
#include "Device/ScreenArea.h"
#include "Device/SystemInfo.h"
#include "Lark/Shell/LocalizationService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Whole/Tour.h"
#include "Stage/Drawing/Renderer.h"
#include "Stage/Scene.h"

using namespace Lark;

namespace {

struct Display {
    char const* Name;
    Stage::ScreenSize Size;
    Device::ScreenInsets Insets;
};

// Who looks at the page, and whether the server can be reached. With ServerGone it is lost only
// after the route was prepared.
enum class Situation { Nora, NewGolfer, ServerGone };

struct Photographer : Testing::Tour {
    Photographer(Display const& screen, std::string const& language, Situation situation) : _situation(situation)
    {
        if (situation == Situation::NewGolfer)
            BecomeNewGolfer();
        GetScene().SetScreen(screen.Size);
        Phone<Device::SimulatedScreenArea>().SetSafeInsets(screen.Insets);
        Phone<Device::SimulatedSystemInfo>().LanguageCode = language;
        Services::Need<Shell::LocalizationService>().TryChangeLanguage(language);
    }

    // At half the size of the screen.
    void Draw(Shell::RouteObject const& route, Stage::Renderer& renderer, std::string const& path)
    {
        // A new golfer is left without the data that routes usually need, so that the pages show
        // how they look when empty. Only a round of their own is prepared.
        if (_situation != Situation::NewGolfer || IsOfOwnRound(route))
            CHECK(Prepare(route));
        // Comes after Prepare, which needs the server, and before the page opens, so that the page
        // itself meets the failure.
        if (_situation == Situation::ServerGone)
            Server.Disconnect();
        Shell::Router::Next(UriOf(route));
        Settle();

        auto view = Stage::View::WholeScreen(GetScene());
        view.Width /= 2;
        view.Height /= 2;
        CHECK(App::SavePicture(*renderer.Render(GetScene(), view, renderer.Background), path));

        // Must come before the next route, whose preparation would fail without a server.
        Server.Restore();
        PressBack();
        Shell::PopupManager::Hide(); // Inside a round the key asks a question.
        Shell::Router::Default();
        Settle();
    }

private:
    Situation const _situation;
};

// "/profile/:userid" becomes "profile-userid".
std::string FolderOf(Shell::RouteObject const& route)
{
    // Drops the leading slash and turns each further one, with a colon if there is one, into a
    // hyphen. A path thus becomes a single folder and not nested ones.
    return std::regex_replace(route.Path.substr(1), std::regex("/:?"), "-");
}

}

TEST_CASE("Draw routes" * doctest::skip()) // For tools/draw-routes.
{
    auto const folder = std::getenv("LARK_PICTURES");
    auto const pattern = std::getenv("LARK_ROUTES");
    // The inner parentheses are needed, as doctest can't take apart an expression with && in it.
    REQUIRE((folder && pattern));
    std::regex const wanted(pattern);
    auto const renderer = Stage::Renderer::Create({});
    REQUIRE(renderer);

    Display const screens[] = {{"small", {1080, 1920}, {}}, {"tall", {1290, 2796}, {.Top = 177, .Bottom = 102}}};
    std::pair<char const*, Situation> const situations[] = {
        {"nora", Situation::Nora}, {"new", Situation::NewGolfer}, {"offline", Situation::ServerGone}};
    for (auto const& screen : screens) {
        for (auto const& [name, situation] : situations) {
            for (auto const language : {"en", "de"}) {
                // Begins anew for each of the 12 combinations, so that neither a language nor a
                // golfer carries over to the next.
                Photographer photographer(screen, language, situation);
                for (auto const& route : photographer.Routes) {
                    // The pattern may match any part of the path, so a short word can select
                    // several routes.
                    if (std::regex_search(route.Path, wanted)) {
                        // For "/profile/:userid" this gives names such as
                        // profile-userid/tall-offline-de.png, which puts all variants of a route
                        // side by side.
                        photographer.Draw(route, *renderer,
                            fmt::format("{}/{}/{}-{}-{}.png", folder, FolderOf(route), screen.Name, name, language));
                    }
                }
            }
        }
    }
}
