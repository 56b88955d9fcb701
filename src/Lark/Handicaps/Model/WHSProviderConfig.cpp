/*
 * Loads the list of provider settings from a resource and finds the entry for a provider. The
 * short getters in the header go through GetConfig, so they share its fallback for an unlisted
 * provider.
 */
#include "Lark/Handicaps/Model/WHSProviderConfig.h"

#include <algorithm>

#include "Core/Json.h"
#include "Core/Log.h"
#include "Core/MemberTable.h"
#include "Stage/Resources.h"

namespace Lark::Handicaps {

MemberTable const& WHSTheme::Members()
{
    static auto const table = MemberTable::Of<WHSTheme>({
        Field<&WHSTheme::WhsInfoText>(),
        Field<&WHSTheme::RoundToggleTitleKey>(),
        Field<&WHSTheme::RoundToggleInfoKey>(),
        Field<&WHSTheme::RoundInfoTitleKey>(),
        Field<&WHSTheme::RoundInfoTextKey>(),
        Field<&WHSTheme::RoundInfoRules>(),
        Field<&WHSTheme::ScorecardSubmittedKey>(),
    });
    return table;
}

MemberTable const& WHSProviderConfig::Config::Members()
{
    static auto const table = MemberTable::Of<Config>({
        Field<&Config::Type>(),
        Field<&Config::Theme>(),
        Field<&Config::EnabledSettingsKey>(),
        Field<&Config::ServiceTemporarilyDisabledKey>(),
        Field<&Config::ServiceTemporarilyDisabledInfoTitleTerm>(),
        Field<&Config::ServiceTemporarilyDisabledInfoContentTerm>(),
        Field<&Config::UsePCC>(),
        Field<&Config::UsePoints>(),
        Field<&Config::ClientHCPRoundsDisabled>(),
        Field<&Config::IsLiteProvider>(),
    });
    return table;
}

WHSProviderConfig WHSProviderConfig::Load()
{
    std::vector<Config> configs;
    // An error is logged and not passed on. The object is still built, from whatever the list
    // holds by then.
    if (auto const error =
            Json::ReadInto(configs, Stage::Resources::Read(Stage::Resources::Find("WHSProviderConfig.json"))))
        Log::Error("WHSProviderConfig.json: " + error->Message);
    return WHSProviderConfig(std::move(configs));
}

WHSProviderConfig::Config const& WHSProviderConfig::GetConfig(WHSProvider type) const
{
    // Static because a reference to it is returned, which must outlive the call. A reference to a
    // listed entry lives only as long as this object.
    static Config const defaults;
    // The first entry wins if a type is listed twice.
    auto const found = std::ranges::find(_configs, type, &Config::Type);
    return found == _configs.end() ? defaults : *found;
}

}
