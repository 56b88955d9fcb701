#pragma once

#include <string>

#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Ads/Model/InHouseAdUnit.h"
#include "Lark/Ads/Model/ServedAd.h"

// The calls of the ad server. Screens go through AdManager. Failed requests are logged to analytics.
namespace Lark::Ads {

namespace InHouseAdAPI {

// Error::AdsNotAvailable() when the server has no ad for the unit.
Task<Result<ServeAdResponse>> FetchAdFromLarkInHouseAdsCore(AdServingContext context);

}

enum class InteractionType { Impression, ViewableImpression, Clicked };

namespace AdImpressionTrackerAPI {

// Sends nothing without an id. A failed report isn't repeated.
Task<> SendInteractionEvent(std::string adRequestId, InteractionType type, InHouseAdUnit unit);

}

}
