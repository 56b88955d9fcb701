/*
 * Finds a sponsor's picture for a placement, fits the element to it and follows a tap to the
 * sponsor's page. TryShow looks the ad up and hands it to TryShowAdFile, which keeps it in _ad.
 * TrackImpression and OnClick_OpenAd work from _ad, so they do nothing unless the last showing
 * succeeded. The leaderboard logo uses the same lookup but only sets its picture.
 */
#include "Lark/Ads/Screens/AdElement.h"

#include "Core/TaskUtils.h"
#include "Lark/Ads/Screens/AdTaps.h"
#include "Lark/Ads/Services/AdsAPI.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/RequestWrapper.h"
#include "Lark/Api/Uri.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Shell/Navigation/URL.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Controls/Control.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Ads {

using namespace Stage;

namespace {

// The address is the sponsor's, so the request has no token.
void RequestTrackingUrl(std::string const& url)
{
    // A string that doesn't parse as an address sends nothing. The caller doesn't wait for the
    // answer.
    if (Api::Uri::Parse(url))
        TaskUtils::Forget(Api::RequestWrapper(url, Api::HTTPMethod::GET, APILogging::Error).Send());
}

// None for a golfer who is to see no advertisements.
std::optional<AdFile> FindAd(PlacementLark placement)
{
    auto const ads = Services::Get<AdsAPI>();
    auto const user = Shell::SignedInUser();
    // Without a signed-in user there is no HideAds to obey, so the ad is looked up.
    return ads && !(user && user->HideAds) ? ads->GetAd(placement) : std::nullopt;
}

}

bool AdElement::TryShow(PlacementLark placement, SponsorOptions const& options)
{
    if (placement == PlacementLark::None)
        placement = _placement;
    return TryShowAdFile(placement, FindAd(placement), options);
}

bool AdElement::TryShowAdFile(PlacementLark placement, std::optional<AdFile> const& ad, SponsorOptions const& options)
{
    // An invalid ad counts as none. This also drops the ad of an earlier showing, so that a later
    // tap can't open it.
    _ad = ad && ad->IsValid() ? ad : std::nullopt;
    GetNode()->SetActive(_ad.has_value());
    if (!_ad)
        return false;

    // Without a width of its own the node keeps the preferred width that the layout element
    // already has.
    if (float const width = GetNode()->SizeDelta().X; width > 0)
        _layoutElement->SetPreferredWidth(width);
    if (options.FitByWidth && _ad->AspectRatio() > 0) {
        float const pictureWidth = _layoutElement->PreferredWidth() - 2 * _margin;
        // With a width of 340, margins of 20 and a ratio of 1.5, the picture is 300 wide and 200
        // high, and a padding of 20 makes the height 220. A ratio of 0 is kept out above, as it
        // would divide by zero.
        _layoutElement->SetPreferredHeight(_heightPadding + pictureWidth / _ad->AspectRatio());
    }
    _image->SetImage(_ad->Url);
    _button->SetInteractable(!_ad->ClickthroughUrl.empty());

    Analytics::AnalyticsService::Properties properties{{"placement", placement}, {"adUrl", _ad->Url}};
    for (auto const& extra : options.ExtraProps) {
        if (!extra.Key.empty())
            properties.push_back(extra);
    }
    Analytics::Log("LarkAdDisplay", properties);
    return true;
}

void AdElement::TrackImpression() const
{
    if (_ad)
        RequestTrackingUrl(_ad->ImpressionTrackingUrl);
}

void AdElement::OnClick_OpenAd()
{
    // Checked before anything is sent, so a refused tap isn't tracked, opened or logged.
    if (!_ad || !AcceptsAdTaps())
        return;
    RequestTrackingUrl(_ad->ClickTrackingUrl);
    if (!_ad->ClickthroughUrl.empty())
        Shell::URL::Open(_ad->ClickthroughUrl);
    if (!_analyticsEvent.empty())
        Analytics::Log(_analyticsEvent);
}

void AdBannerListElement::TryShow(PlacementLark placement, bool fitByWidth)
{
    // The row follows the result, so an empty one is hidden whole and not just its picture.
    GetNode()->SetActive(_adElement->TryShow(placement, {.FitByWidth = fitByWidth}));
}

void AdBannerListElement::Setup(PlacementLark placement, bool fitByWidth)
{
    _adElement->TryShow(placement, {.FitByWidth = fitByWidth});
}

void GameLeaderboardViewportAd::Init(int formatId)
{
    // A format without such a logo gives None, which goes straight to the lookup here, with no
    // template placement to fall back on.
    if (auto const ad = FindAd(FormatPlacement("GameFormatLeaderboardsLogo_{0}", formatId)))
        _adImage->SetImage(ad->Url);
    else
        Clear();
}

void GameLeaderboardViewportAd::Clear() { _adImage->Clear(); }

MemberTable const& AdElement::Members()
{
    static auto const table = MemberTable::Of<AdElement>({
        Field<&AdElement::_placement>(),
        Field<&AdElement::_image>(),
        Field<&AdElement::_layoutElement>(),
        Field<&AdElement::_button>(),
        Field<&AdElement::_margin>(),
        Field<&AdElement::_heightPadding>(),
        Field<&AdElement::_analyticsEvent>(),
        Handler<&AdElement::OnClick_OpenAd>(),
    });
    return table;
}

MemberTable const& AdBannerListElement::Members()
{
    static auto const table = MemberTable::Of<AdBannerListElement>({
        Field<&AdBannerListElement::_adElement>(),
    });
    return table;
}

MemberTable const& GameLeaderboardViewportAd::Members()
{
    static auto const table = MemberTable::Of<GameLeaderboardViewportAd>({
        Field<&GameLeaderboardViewportAd::_adImage>(),
    });
    return table;
}

static auto const RegisteredElement = ComponentType::Add<AdElement>("AdElement");
static auto const RegisteredRow = ComponentType::Add<AdBannerListElement>("AdBannerListElement");
static auto const RegisteredLogo = ComponentType::Add<GameLeaderboardViewportAd>("GameLeaderboardViewportAd");

}
