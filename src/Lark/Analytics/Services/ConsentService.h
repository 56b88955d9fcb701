#pragma once

#include <cstdint>
#include <string>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Analytics/AdjustManager.h"
#include "Lark/Base/Services.h"

namespace Lark::Api {
class AppleService;
}

namespace Lark::Analytics {

// Decides when attribution starts, and tells it what the user has agreed to.
class ConsentService final : public IAppService, public Trackable {
public:
    ConsentService(Api::AppleService& apple, AdjustManager& adjust);

    Event<bool> OnAdIdAccessChanged;

    void StartAttributionServices(); // On iOS once the user has answered, whatever that is.

    Task<> SetUserDMAConsent(int64_t countryId); // Each time the signed-in user's record is known.
    static bool IsInEEA(int64_t countryId); // Where the law asks for consent.

    Task<std::string> GetAdjustId() { return _adjust.GetAdjustUserId(); }
    Task<std::string> GetAdvertisementId(); // Empty when it may not be read.

private:
    Api::AppleService& _apple;
    AdjustManager& _adjust;
    Subscription _access;
};

}
