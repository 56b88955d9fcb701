#include "Lark/Ads/Services/WebStoreService.h"

#include <doctest/doctest.h>

#include <map>
#include <memory>

#include "Device/Links.h"
#include "Lark/Account/SignedInTest.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Settings/UserAppSettingsService.h"

using namespace Lark;
using namespace Lark::Ads;

TEST_CASE("Offers open in the language of the golfer where the site has it")
{
    Device::StandIn<Device::SimulatedLinks> links;
    LinkSettings const settings{.ProductSite = "https://site.example", .WebStore = "https://shop.example"};
    WebStoreService store(settings, {"fi", "es", "sv"});
    std::string source;
    auto const opened = store.OnOffersOpened.Add([&](std::string const& by) { source = by; });
    for (auto const& [language, page] : std::map<std::string, std::string>{
             {"FI", "fi/offerslark"}, {"sv", "sv/offerslark"}, {"de", "offerslark"}, {"", "offerslark"}}) {
        auto const user = std::make_shared<Api::UserObject>();
        user->Language = language;
        store.OpenOffersWithUser(user, "OwnProfileView");
        CHECK(links->Opened.back() == "https://site.example/" + page);
    }
    store.OpenOffersWithUser(nullptr, "Elsewhere");
    CHECK(links->Opened.back() == "https://site.example/offerslark");
    CHECK(source == "Elsewhere");
    store.OpenWebStore(nullptr, "Elsewhere");
    CHECK(links->Opened.back() == "https://shop.example");
}

TEST_CASE_FIXTURE(Account::SignedInTest, "The menu leads to the shop in the countries that have one")
{
    Device::StandIn<Device::SimulatedLinks> links;
    auto& services = *Services::Instance();
    LinkSettings const addresses;
    Settings::OnlineServices::Core online(TimeSpan::FromSeconds(1), 50, {});
    Settings::RemoteConfigManager remote({}, online, ServerType::Local);
    auto const store = MakeStore(Storage::AppDB::AppSettings);
    auto const settings =
        std::make_shared<Settings::AppSettingsService>(std::make_unique<Settings::AppSettingsAPI>(store), remote);
    services.Register(settings);
    services.Register(
        std::make_shared<Settings::UserAppSettingsService>(*Services::Get<Shell::CurrentUser>(), *settings));
    services.Register(std::make_shared<WebStoreService>(addresses, std::set<std::string>{}));
    LoadUser(R"({"UserId":7,"FirstName":"Maja","CountryCode":"SE"})");
    Shell::Router::Next("/mainmenu");
    CHECK_FALSE(Shows("Shop"));

    store->Set(WebStoreService::LarkWebStoreEnabledCountriesKey, std::string("DK,SE"));
    settings->OnRefresh();
    Tap("Shop");
    CHECK(links->Opened == std::vector{addresses.WebStore});
    Services::Dispose();
}
