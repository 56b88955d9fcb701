/*
 * Reads settings and pages from the shared server as a client that never signs in. Changes are
 * made past the server, by ChangeSetting on its data folder, and the same requests must then show
 * them without a restart. The settings stay changed afterwards, so the defaults have to be checked
 * first.
 */
#include <doctest/doctest.h>

#include "Backend/Server.h"
#include "Backend/TestServer.h"

using namespace Lark::Backend;

TEST_CASE("Settings and configurations are there without a session, and change while the server runs")
{
    TestClient const client(SharedServer().ApiRoot());
    std::string const staging = SharedServer().StaticRoot() + "configuration/staging";
    // Fetches the list anew on each call, so a change shows at once. A key that isn't listed
    // counts as false.
    auto const has = [&](std::string const& key, std::string const& value) {
        Json const settings = client.Get("2/settings").Data;
        for (Json const& setting : settings.as_array()) {
            if (Text(setting, "Key") == key)
                return Text(setting, "Value") == value;
        }
        return false;
    };
    CHECK(has("RateApp_RoundsBefore", "2"));
    CHECK(Text(Parse(client.Get(staging).Body), "MaintenanceBreak") == "false");

    ServerOptions const options{.DataFolder = SharedDataFolder()};
    ChangeSetting(options, "settings/RateApp_RoundsBefore=5");
    ChangeSetting(options, "staging/MaintenanceBreak=true");
    CHECK(has("RateApp_RoundsBefore", "5"));
    CHECK(Text(Parse(client.Get(staging).Body), "MaintenanceBreak") == "true");
    // This text has neither a slash nor an equals sign, so there is nothing to set.
    CHECK_THROWS(ChangeSetting(options, "nonsense"));
}

TEST_CASE("The addresses among the settings lead to pages of this server")
{
    TestClient const client(SharedServer().ApiRoot());
    Json const settings = client.Get("2/settings").Data;
    std::string site;
    for (Json const& setting : settings.as_array()) {
        auto const value = Text(setting, "Value");
        // This address is the base of the paths checked below. The others are complete and opened
        // as they are.
        if (Text(setting, "Key") == "product_site_url")
            site = value;
        else if (Text(setting, "Key").ends_with("_url"))
            CHECK(client.Get(value).Body.starts_with("<!DOCTYPE html>"));
    }
    for (auto const page : {"/terms-of-use/", "/privacy-policy/", "/cookies-policy/", "/challenges", "/fi/offerslark"})
        CHECK(client.Get(site + page).Body.starts_with("<!DOCTYPE html>"));
}
