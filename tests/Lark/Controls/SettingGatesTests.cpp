/*
 * Sets server settings, then checks which of five nodes are active while nobody is signed in, and
 * for golfers of two countries. The page stays open throughout, so its gates have to follow each
 * sign-in and sign-out.
 */
#include "Lark/AppTest.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Stage/Node.h"
#include "Stage/Templates/Template.h"

using namespace Lark;
using Testing::AppTest;

TEST_CASE_FIXTURE(AppTest, "Parts of a page show where settings or the golfer's country say so")
{
    Server.SetSetting("settings", "News", "true");
    Server.SetSetting("settings", "Offers", "DK,SE");
    // The settings are in place before the app starts anew.
    Restart();
    // Nothing sets "Old", so that node stays hidden. Metres shows in the listed countries; Yards,
    // without _state, shows outside them.
    DefineView("Gates", R"(<Node>
        <EnableInAppSettings _target="News" _key="News"/><EnableInAppSettings _target="Old" _key="Old"/>
        <EnableForCountryInAppSettings _target="Offers" _key="Offers"/>
        <SetStateForCountries _target="Metres" _countryIds="204, 58" _state="true"/><SetStateForCountries _target="Yards" _countryIds="204, 58"/>
        <Node Name="News"/><Node Name="Old"/><Node Name="Offers"/><Node Name="Metres"/><Node Name="Yards"/></Node>)");
    auto const page = Stage::Templates::Instantiate("Gates", Canvas());
    page->SetTag(Shell::RouteViewController::ViewTag); // Signing out would close an overlay.
    auto const shown = [&] {
        std::string names;
        for (auto const& part : page->Children())
            names += part->IsSelfActive() ? part->Name() + " " : "";
        return names;
    };
    CHECK(shown() == "News Yards ");
    SignIn("nora.lindqvist"); // Of Sweden.
    CHECK(shown() == "News Offers Metres ");
    SignOut();
    SignIn("mikko.rantanen"); // Of Finland.
    CHECK(shown() == "News Yards ");
}
