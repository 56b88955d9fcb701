/*
 * Passes the user's tracking consent and region on to Adjust. A change of access to the iOS
 * identifier arrives through the handler added in the constructor, while the country and the
 * current identifier are sent when the user's record is known. Both paths set AdIdAccess.
 */
#include "Lark/Analytics/Services/ConsentService.h"

#include <algorithm>

#include "Device/SystemInfo.h"
#include "Lark/Api/AppleService.h"
#include "Lark/Courses/Services/CountryAPI.h"

namespace Lark::Analytics {

namespace {

constexpr char NoAdvertisingId[] = "00000000-0000-0000-0000-000000000000"; // The user has opted out.

}

// Members are initialised in the order of declaration, so _adjust and OnAdIdAccessChanged are
// ready before the handler that uses them is added.
ConsentService::ConsentService(Api::AppleService& apple, AdjustManager& adjust)
    : _apple(apple), _adjust(adjust), _access(apple.Idfa.OnIDFAAccessUpdated.Add([this](bool isAccessible) {
          _adjust.SetGoogleDMA(DMAConsentType::AdIdAccess, isAccessible);
          OnAdIdAccessChanged(isAccessible);
      }))
{
}

void ConsentService::StartAttributionServices()
{
    if (Device::SystemInfo::Get().PlatformName() == "iOS")
        _apple.Idfa.RequestATTAuthorization([this](Api::ATTPermissionStatus) { _adjust.Init(); });
    else
        _adjust.Init();
}

Task<> ConsentService::SetUserDMAConsent(int64_t countryId)
{
    // The region needs no waiting, so it goes out before the identifier is asked for.
    _adjust.SetGoogleDMA(DMAConsentType::EEA, IsInEEA(countryId));
    auto const id = co_await GetAdvertisementId();
    _adjust.SetGoogleDMA(DMAConsentType::AdIdAccess, !id.empty());
}

bool ConsentService::IsInEEA(int64_t countryId)
{
    auto const ids = Courses::CountryAPI::EEACountryIds();
    return std::ranges::find(ids, countryId) != ids.end();
}

Task<std::string> ConsentService::GetAdvertisementId()
{
    auto const platform = Device::SystemInfo::Get().PlatformName();
    // Other platforms, and iOS without permission, get the empty answer without a call to Adjust.
    if (platform != "Android" && !(platform == "iOS" && _apple.Idfa.IsIDFAAccessible))
        co_return "";
    auto const id = co_await _adjust.GetAdvertisingId();
    co_return id == NoAdvertisingId ? "" : id;
}

}
