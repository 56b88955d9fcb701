/*
 * Checks which page the store service opens and whether the menu offers the shop. The first test
 * calls the service directly with settings of its own; the second goes through the whole
 * application, where a server setting lists the countries.
 */
#include "Lark/Ads/Services/WebStoreService.h"

#include <map>
#include <memory>

#include "Device/Links.h"
#include "Lark/AppTest.h"
#include "Lark/Api/Model/UserObject.h"

using namespace Lark;
using namespace Lark::Ads;
using Testing::AppTest;

TEST_CASE("Offers open in the language of the golfer where the site has it")
{
    Device::StandIn<Device::SimulatedLinks> links;
    LinkSettings const settings{.ProductSite = "https://site.example", .WebStore = "https://shop.example"};
    WebStoreService store(settings, {"fi", "es", "sv"});
    std::string source;
    auto const opened = store.OnOffersOpened.Add([&](std::string const& by) { source = by; });
    // "FI" is matched without regard to case and becomes "fi/". "de" isn't among the three
    // languages given to the service, so it gets the page without a prefix, as an empty language
    // does.
    for (auto const& [language, page] : std::map<std::string, std::string>{
             {"FI", "fi/offerslark"}, {"sv", "sv/offerslark"}, {"de", "offerslark"}, {"", "offerslark"}}) {
        auto const user = std::make_shared<Api::UserObject>();
        user->Language = language;
        store.OpenOffersWithUser(user, "OwnProfileView");
        CHECK(links->Opened.back() == "https://site.example/" + page);
    }
    // Without a user there is no language to go by, and the plain page opens.
    store.OpenOffersWithUser(nullptr, "Elsewhere");
    CHECK(links->Opened.back() == "https://site.example/offerslark");
    CHECK(source == "Elsewhere");
    store.OpenWebStore(nullptr, "Elsewhere");
    CHECK(links->Opened.back() == "https://shop.example");
}

TEST_CASE_FIXTURE(AppTest, "The menu leads to the shop in the countries that have one")
{
    std::string countries;
    SUBCASE("here") { countries = "DK,SE"; }
    SUBCASE("elsewhere") { countries = "DK,FI"; }
    // Set before the restart, so that the application starts with this list.
    Server.SetSetting("settings", WebStoreService::LarkWebStoreEnabledCountriesKey, countries);
    Restart();
    SignIn();
    Open("/mainmenu");
    // The golfer is from Sweden, so the entry is expected only when the list ends with SE.
    REQUIRE(Shows("Shop") == countries.ends_with("SE"));
    if (Shows("Shop")) {
        Tap("Shop");
        CHECK(Phone<Device::SimulatedLinks>().Opened.back().ends_with("/pages/shop"));
    }
}
