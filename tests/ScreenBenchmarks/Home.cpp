// What the first picture of the home page costs with all its sections, against the page when it had only the rounds and
// the countries.
#include <regex>

#include "Lark/Shell/Navigation/Router.h"
#include "ScreenBenchmarks/Instructions.h"
#include "Stage/Resources.h"

using namespace Lark;
using namespace Lark::Benchmarks;

TEST_CASE_FIXTURE(Testing::AppTest, "The first picture of the home page")
{
    SignIn();
    Wait(2);
    DrawFrames(*this);

    // A route of its own makes a new page.
    auto const countOpening = [this](std::string const& name, std::string const& page) {
        DefineView("Test/" + name, page);
        Shell::Router::AddRoute({.Path = "/" + name, .Template = "Test/" + name});
        auto const count = CountInstructions([&] {
            Shell::Router::Next("/" + name);
            DrawFrames(*this);
        });
        REQUIRE(OpenRoute() == "/" + name);
        REQUIRE(Shows("Nora"));
        Settle();
        return count;
    };
    auto const whole = Stage::Resources::Read(Stage::Resources::Find("UI/Home/LandingPage.xml"));
    auto const small = std::regex_replace(std::regex_replace(whole, std::regex("<_sections [^>]*>"), ""),
        std::regex("</HomeSections>"),
        R"(<_sections Template="UI/Play/Rounds/Ongoing" IsInFirstPicture="true"/>
           <_sections Template="UI/Results/History/UserRounds" IsInFirstPicture="true"/>
           <_sections Template="UI/Results/History/PlayedCountries" IsInFirstPicture="true"/>$&)");

    countOpening("warm", whole); // The first time fills the caches.
    auto const withFew = countOpening("small", small);
    CheckRatio(
        "The home page's first picture, to that with three sections", countOpening("whole", whole), withFew, 1.3);
}
