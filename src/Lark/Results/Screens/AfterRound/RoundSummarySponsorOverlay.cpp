/*
 * Plays a sponsor's video that is already cached, and then hides itself. TryRun looks up the ad
 * and checks the conditions, logs the first that fails, or starts Run without waiting for it. Run
 * waits for the video or for a time limit, fades the picture out and finishes with Stop. The
 * node's active flag is what tells callers of IsComplete whether the overlay is done.
 */
#include "Lark/Results/Screens/AfterRound/RoundSummarySponsorOverlay.h"

#include <algorithm>
#include <array>

#include "Core/TaskUtils.h"
#include "Lark/Ads/Services/AdsAPI.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Media/Screens/Video/VideoPlayer.h"
#include "Lark/Media/Services/MediaStoreService.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Tween.h"

namespace Lark::Results {

using namespace Stage;

void RoundSummarySponsorOverlay::TryRun()
{
    static constexpr std::array<int64_t, 14> SponsoredCountries{
        14, 21, 58, 73, 74, 81, 104, 106, 151, 161, 196, 204, 205, 223};
    auto const user = Shell::SignedInUser();
    // With nobody signed in the country is 0, which is not in the list, so InvalidCountry is
    // logged.
    int64_t const countryId = user ? user->CountryId : 0;
    auto const ad = Services::Need<Ads::AdsAPI>().GetAd(Ads::PlacementLark::RoundSummaryVideo);
    auto const hide = [&](char const* reason) {
        Analytics::Log("RoundSummarySponsorAdHidden", {{"reason", reason}, {"countryId", countryId}});
    };

    std::string path;
    if (user && user->HideAds)
        hide("HideAds");
    else if (std::ranges::count(SponsoredCountries, countryId) == 0)
        hide("InvalidCountry");
    else if (!ad || !Services::Need<Media::MediaStoreService>().Videos.TryGetCached(ad->Url, path))
        hide("AdInvalid");
    else
        TaskUtils::Forget(Run(path));
}

Task<> RoundSummarySponsorOverlay::Run(std::string filePath)
{
    Analytics::Log("RoundSummarySponsorOverlay_Run");
    GetNode()->SetActive(true);
    _group->SetAlpha(1);

    TaskSource<ErrorPtr> const end;
    // Subscribed before Play, so that an end or an error reported at once is not missed.
    Subscription const ended = _videoPlayer->OnEnded.Add([end](ErrorPtr const& error) { end.SetValue(error); });
    // The timer completes the same task as the end of the video, and whichever comes first lets
    // Run go on. The callbacks hold copies of the source, since the timer may fire after Run has
    // finished.
    TaskUtils::SafeDelay(TimeSpan::FromSeconds(_animationDuration)).OnEnd([end] { end.SetValue(ErrorPtr()); });
    _videoPlayer->Play(std::move(filePath));
    auto const error = co_await _playing.Only(end.GetTask());
    _videoPlayer->Pause();

    if (error) {
        Analytics::LogError(error->SetSource("RoundSummarySponsorOverlay")
                ->SetMessage("Error during intro video handling: unreadable file"));
    } else {
        Tweens::Fade(_group.Get(), 0, _fadeDuration)->SetDelay(_freezeDuration)->SetEase(Ease::InOutSine);
        // Waits out the delay and the fade, by default 0.5 + 0.25 = 0.75 seconds, because Stop
        // hides the node at once.
        co_await _playing.Also(TaskUtils::SafeDelay(TimeSpan::FromSeconds(_freezeDuration + _fadeDuration)));
    }
    Stop();
}

void RoundSummarySponsorOverlay::Stop()
{
    GetNode()->SetActive(false);
    _playing.Cancel();
}

// Reads the node's own flag, so a hidden parent does not make a running overlay count as complete.
bool RoundSummarySponsorOverlay::IsComplete() const { return !GetNode()->IsSelfActive(); }

MemberTable const& RoundSummarySponsorOverlay::Members()
{
    static auto const table = MemberTable::Of<RoundSummarySponsorOverlay>({
        Field<&RoundSummarySponsorOverlay::_group>(),
        Field<&RoundSummarySponsorOverlay::_videoPlayer>(),
        Field<&RoundSummarySponsorOverlay::_animationDuration>(),
        Field<&RoundSummarySponsorOverlay::_freezeDuration>(),
        Field<&RoundSummarySponsorOverlay::_fadeDuration>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RoundSummarySponsorOverlay>("RoundSummarySponsorOverlay");

}
