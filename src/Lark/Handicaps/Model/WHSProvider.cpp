/*
 * Translates providers to and from the server's names, and picks one by country id. Both text
 * directions search the same table, while the enum's own names have a separate one. Unknown texts
 * and countries end as Lark instead of an error.
 */
#include "Lark/Handicaps/Model/WHSProvider.h"

#include <algorithm>

#include "Core/EnumNames.h"
#include "Core/Text.h"

namespace Lark::Handicaps {

namespace {

struct ServerName {
    std::string_view Text;
    WHSProvider Provider;
};

// The first name of a provider is the one that is sent.
constexpr ServerName ServerNames[] = {
    {"uhs", WHSProvider::UHS},
    {"fgu", WHSProvider::FGU},
    {"sgl", WHSProvider::SGL},
    {"sgf", WHSProvider::SGF},
    {"mgb", WHSProvider::MGB},
    {"git", WHSProvider::GIT},
    {"rfeg", WHSProvider::RFEG},
    {"gsi", WHSProvider::GSI},
    {"dgu", WHSProvider::DGU},
};

}

EnumNames const& NamesOf(WHSProvider)
{
    // FGU, SGL, MGB and GIT have no rows, as they equal UHS or SGF.
    static EnumNames const names{
        {"Lark", WHSProvider::Lark},
        {"UHS", WHSProvider::UHS},
        {"SGF", WHSProvider::SGF},
        {"RFEG", WHSProvider::RFEG},
        {"GSI", WHSProvider::GSI},
        {"DGU", WHSProvider::DGU},
    };
    return names;
}

std::string WHSProviderExtensions::ToServerString(WHSProvider provider)
{
    // Takes the first row with this value: FGU equals UHS, so it gives "uhs". Moving the rows
    // would change what is sent.
    auto const found = std::ranges::find(ServerNames, provider, &ServerName::Provider);
    return std::string(found == std::end(ServerNames) ? "lark" : found->Text);
}

WHSProvider WHSProviderExtensions::FromServerString(std::string_view text)
{
    // The table is in lower case and the comparison is exact, so "FGU" must become "fgu" to be
    // found.
    auto const found = std::ranges::find(ServerNames, Text::ToLower(text), &ServerName::Text);
    return found == std::end(ServerNames) ? WHSProvider::Lark : found->Provider;
}

WHSProvider WHSProviderExtensions::FromCountry(int64_t countryId)
{
    switch (countryId) {
    case FederationCountry::Finland:
        return WHSProvider::UHS;
    case FederationCountry::Sweden:
        return WHSProvider::SGF;
    case FederationCountry::Spain:
        return WHSProvider::RFEG;
    case FederationCountry::Iceland:
        return WHSProvider::GSI;
    case FederationCountry::Denmark:
        return WHSProvider::DGU;
    default:
        return WHSProvider::Lark;
    }
}

}
