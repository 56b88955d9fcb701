/*
 * Decides whether to suggest linking a handicap account, queues the suggestion for the home page
 * and shows it as a sheet. TryOpen runs through the conditions and enqueues Suggest, which records
 * the showing in the device's preferences and calls Open. The timestamp stored there is what the
 * cooldown test reads on the next attempt. From the sheet the golfer goes on to the provider, and
 * for two of the providers to a login popup as well.
 */
#include "Lark/Handicaps/Screens/Linking/HCPSuggestionOverlay.h"

#include <string_view>

#include "Core/EnumNames.h"
#include "Core/Format.h"
#include "Device/Clock.h"
#include "Device/Preferences.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Base/ServerType.h"
#include "Lark/Base/Services.h"
#include "Lark/Handicaps/Model/WHSProvider.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Screens/Linking/FGULoginPopup.h"
#include "Lark/Handicaps/Screens/Linking/SGFLoginPopup.h"
#include "Lark/Handicaps/Services/ProviderAPI.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Shell/Prompts/ActionQueue.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Shell/UserAppSettingsService.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {

using namespace Stage;

namespace {

constexpr char QueueId[] = "HCPSuggestionOverlay";
constexpr char IsEnabledKey[] = "HCPSuggestionPopupIsEnabled";
constexpr char EnabledCountriesKey[] = "HCPSuggestionOverlayEnabledCountries";
constexpr char CooldownInSecondsKey[] = "HCPSuggestionPopupCooldownInSeconds";
constexpr char FirstTimeVisitedYetKey[] = "HCPSuggestionFirstTimeVisitedLandingPage";
constexpr char SavedTimestampKey[] = "HCPSuggestionPopupUnixTS";
constexpr char UpdatedUserKey[] = "HCPSuggestionShownAtUser";

int Now() { return int(Device::Clock::Get().UtcNow().UnixSeconds()); }

// Always, unless the settings name a time.
bool IsOnCooldown()
{
    int const cooldown = Services::Need<Settings::AppSettingsService>().GetInt(CooldownInSecondsKey);
    int const last = Device::Preferences::Get().GetInt(SavedTimestampKey);
    // With a cooldown of 86400 and a last showing 3600 seconds ago, 3600 < 86400 still holds it
    // back. A last time of 0 means that none is stored, so a first showing isn't delayed.
    return cooldown < 1 || (last != 0 && Now() - last < cooldown);
}

// Runs when the queue gives it its turn. The time is stored here and not in TryOpen, so a
// suggestion that is still queued hasn't started the cooldown.
void Suggest()
{
    auto& preferences = Device::Preferences::Get();
    auto const server = NamesOf(ServerType()).NameOf(int64_t(Api::APIRequest::GetServer()));
    // User 42 on a server named Test gives "Test_42"; a server without a name gives "_42".
    preferences.SetString(UpdatedUserKey, Format::Text("{0}_{1}", server.value_or(""), Shell::SignedInUserId()));
    preferences.SetInt(SavedTimestampKey, Now());
    preferences.Save();
    HCPSuggestionOverlay::Open();
    Shell::ActionQueue::ActionFinished(QueueId); // The next prompt waits until the sheet has gone.
}

void LogEvent(std::string_view name)
{
    Analytics::Log(name, {{"Provider", WHSProviderExtensions::ToServerString(Whs().Manager.ProviderType())}});
}

}

ErrorPtr HCPSuggestionOverlay::TryOpen()
{
    if (Shell::SignedInUserId() == 0)
        return Error::InvalidSession();
    // These cases return null just as a queued suggestion does, so null doesn't tell a caller that
    // the sheet will appear.
    if (!ProviderAPI::IsSynced() || Whs().Manager.IsLoggedIn() || !HasActiveProvider())
        return nullptr;
    if (!Services::Need<Settings::AppSettingsService>().GetBool(IsEnabledKey))
        return Error::ServiceNotAvailable()->SetSource("HCPSuggestionOverlay::DisabledViaRemote");
    if (!Services::Need<Shell::UserAppSettingsService>().TryIsEnabledForUser(EnabledCountriesKey))
        return Error::FeatureDisabledInYourCountry()->SetSource("HCPSuggestionOverlay::DisabledInYourCountry");

    auto& preferences = Device::Preferences::Get();
    // The key is written after the checks above have passed. The visit that is used up is
    // therefore the first one on which the golfer could have been asked, not simply the first one
    // to the page.
    if (!preferences.HasKey(FirstTimeVisitedYetKey)) {
        preferences.SetInt(FirstTimeVisitedYetKey, 1);
        return Error::Make("Not available on the first try.", ErrorCode::Generic);
    }
    if (IsOnCooldown())
        return Error::Make("On cooldown.", ErrorCode::Generic);
    Shell::ActionQueue::EnqueueForHome(QueueId, Suggest, /*priority=*/-3);
    return nullptr;
}

void HCPSuggestionOverlay::Open()
{
    // The texts are set before the sheet slides in, as they depend on the current provider.
    auto const overlay = OpenOverlay<HCPSuggestionOverlay>("UI/Overlays/HCPSyncSuggestionOverlay");
    overlay->_federation->SetText(FederationName());
    overlay->_roundsText->SetActive(Whs().AllowClientHCPRounds());
    overlay->_historyText->SetActive(!Whs().IsLiteProvider());
    overlay->SlideIn();
    LogEvent("HCPSuggestionPanelOpened");
}

void HCPSuggestionOverlay::OnClosed() { LogEvent("HCPSuggestionPanelClosed"); }

void HCPSuggestionOverlay::OnClick_OpenProviderLogin()
{
    // Called for every provider. The two below also get their login popup, with an empty origin
    // because the golfer came from no particular screen.
    Whs().OpenProvider();
    if (Whs().Manager.ProviderType() == WHSProvider::UHS)
        FGULoginPopup::Open({});
    else if (Whs().Manager.ProviderType() == WHSProvider::SGF)
        SGFLoginPopup::Open({});
    InstantClose();
}

MemberTable const& HCPSuggestionOverlay::Members()
{
    static auto const table = MemberTable::Of<HCPSuggestionOverlay, HandicapSheet>({
        Field<&HCPSuggestionOverlay::_federation>(),
        Field<&HCPSuggestionOverlay::_roundsText>(),
        Field<&HCPSuggestionOverlay::_historyText>(),
        Handler<&HCPSuggestionOverlay::OnClick_OpenProviderLogin>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<HCPSuggestionOverlay>("HCPSuggestionOverlay");

}
