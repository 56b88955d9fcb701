/*
 * Talks to the ad server: one call asks for an ad, the other reports what happened to it. The
 * structs describe the JSON bodies through their member tables. AdRequestId links the two calls,
 * since a report names the ad only by the id that came with it. Failed requests are logged to
 * Analytics.
 */
#include "Lark/Ads/Services/InHouseAdAPI.h"

#include "Core/Format.h"
#include "Core/MemberTable.h"
#include "Device/Clock.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/APIRequest.h"

namespace Lark::Ads {

using Api::APIRequest;

namespace {

constexpr char AdServeEndpoint[] = "ads/v1/serve";
constexpr char InteractionEventEndpoint[] = "ads/v1/interaction-event";

struct ServeAdRequest {
    AdServingContext Context;

    static MemberTable const& Members();
};

struct ServeAdResponseWrapper {
    // Empty if the server answered but had no ad to give.
    std::optional<ServeAdResponse> FilledAd;

    static MemberTable const& Members();
};

struct AdInteractionEventRequest {
    std::string AdRequestId;
    std::string InteractionType;
    std::string InteractionTimestamp;

    static MemberTable const& Members();
};

MemberTable const& ServeAdRequest::Members()
{
    static auto const table = MemberTable::Of<ServeAdRequest>({
        Field<&ServeAdRequest::Context>().Json("context"),
    });
    return table;
}

MemberTable const& ServeAdResponseWrapper::Members()
{
    static auto const table = MemberTable::Of<ServeAdResponseWrapper>({
        Field<&ServeAdResponseWrapper::FilledAd>().Json("filledAd"),
    });
    return table;
}

MemberTable const& AdInteractionEventRequest::Members()
{
    static auto const table = MemberTable::Of<AdInteractionEventRequest>({
        Field<&AdInteractionEventRequest::AdRequestId>().Json("adRequestId"),
        Field<&AdInteractionEventRequest::InteractionType>().Json("interactionType"),
        Field<&AdInteractionEventRequest::InteractionTimestamp>().Json("interactionTimestamp"),
    });
    return table;
}

// A value outside the enum gives an empty text.
std::string ToBackendString(InteractionType type)
{
    switch (type) {
    case InteractionType::Impression:
        return "INTERACTION_TYPE_IMPRESSION";
    case InteractionType::ViewableImpression:
        return "INTERACTION_TYPE_VIEWABLE_IMPRESSION";
    case InteractionType::Clicked:
        return "INTERACTION_TYPE_CLICKED";
    }
    return {};
}

// The error must not be null, as it is dereferenced at once.
std::string ReasonOf(ErrorPtr const& error) { return error->Message.empty() ? "Unknown error" : error->Message; }

}

// The context is taken by value: a coroutine may outlive its caller's variables.
Task<Result<ServeAdResponse>> InHouseAdAPI::FetchAdFromLarkInHouseAdsCore(AdServingContext context)
{
    // Refused here, without a request or a log entry.
    if (context.AdUnit.empty())
        co_return Error::Make("adUnitId is required", 10000);
    ServeAdRequest const request{context};
    auto const answer = co_await APIRequest::PostPG(AdServeEndpoint).SetBodyJSON(request).Do<ServeAdResponseWrapper>();
    // Only a failed request is logged. An answer without an ad returns its own error below,
    // unlogged.
    if (answer.HasError()) {
        Analytics::Log("InHouseAdsAPI",
            {{"adServeEndpoint", AdServeEndpoint}, {"adUnitId", context.AdUnit}, {"reason", ReasonOf(answer.Error())}});
        co_return answer.Error();
    }
    auto const& ad = answer.Value().FilledAd;
    if (!ad)
        co_return Error::AdsNotAvailable();
    // Without an id no impression or click could be reported, because SendInteractionEvent ignores
    // an empty one.
    if (ad->AdRequestId.empty())
        co_return Error::AdsUnknown();
    co_return *ad;
}

Task<> AdImpressionTrackerAPI::SendInteractionEvent(std::string adRequestId, InteractionType type, InHouseAdUnit unit)
{
    if (adRequestId.empty())
        co_return;
    // Taken before the request, so it tells when the event was reported and not when the server
    // got it. The Z is a literal, so the clock must be read in UTC. A quarter of a second is
    // written as .2500000.
    auto const now = Format::Date(Device::Clock::Get().UtcNow(), "yyyy-MM-dd'T'HH:mm:ss.fffffff'Z'");
    AdInteractionEventRequest const request{adRequestId, ToBackendString(type), now};
    // Tried once; a failure is only logged.
    auto const error = co_await APIRequest::PostPG(InteractionEventEndpoint).SetBodyJSON(request).DoError();
    if (!error)
        co_return;
    // The unit isn't part of the request. It serves only to tell in the log which ad was
    // concerned.
    Analytics::Log("AdImpressionTrackerAPI",
        {{"adRequestId", adRequestId}, {"adUnitId", ToBackendString(unit)},
            {"interactionType", request.InteractionType}, {"reason", ReasonOf(error)}});
}

}
