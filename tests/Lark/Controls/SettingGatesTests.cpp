#include <doctest/doctest.h>

#include "Lark/Account/SignedInTest.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Settings/UserAppSettingsService.h"

using namespace Lark;

TEST_CASE_FIXTURE(Account::SignedInTest, "Parts of a page show where settings or the golfer's country say so")
{
    auto& services = *Services::Instance();
    Settings::OnlineServices::Core online(TimeSpan::FromSeconds(1), 50, {});
    Settings::RemoteConfigManager remote({}, online, ServerType::Local);
    auto const store = MakeStore(Storage::AppDB::AppSettings);
    store->Set("News", std::string("true"));
    store->Set("Offers", std::string("DK,SE"));
    auto const settings =
        std::make_shared<Settings::AppSettingsService>(std::make_unique<Settings::AppSettingsAPI>(store), remote);
    services.Register(settings);
    services.Register(
        std::make_shared<Settings::UserAppSettingsService>(*Services::Get<Shell::CurrentUser>(), *settings));

    Stage::Templates::Define("Gates", R"(<Node>
        <EnableInAppSettings _target="News" _key="News"/><EnableInAppSettings _target="Old" _key="Old"/>
        <EnableForCountryInAppSettings _target="Offers" _key="Offers"/>
        <SetStateForCountries _target="Metres" _countryIds="204, 58" _state="true"/><SetStateForCountries _target="Yards" _countryIds="204, 58"/>
        <Node Name="News"/><Node Name="Old"/><Node Name="Offers"/><Node Name="Metres"/><Node Name="Yards"/></Node>)");
    auto const page = Stage::Templates::Instantiate("Gates", Canvas->GetNode());
    auto const shown = [&] {
        std::string names;
        for (auto const& part : page->Children())
            names += part->IsSelfActive() ? part->Name() + " " : "";
        return names;
    };
    CHECK(shown() == "News Yards ");
    LoadUser(R"({"UserId":7,"CountryCode":"SE","CountryId":204})");
    CHECK(shown() == "News Offers Metres ");
    LoadUser(R"({"UserId":7,"CountryCode":"US","CountryId":229})");
    CHECK(shown() == "News Yards ");
    page->DestroyNow();
    Services::Dispose();
}
