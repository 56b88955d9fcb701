/*
 * Shows a challenge's cover and logo and animates the logo's flip. Init resets everything for a
 * new challenge and leaves the logo visible until the highlight picture has arrived to replace it.
 * FlipLogo narrows the logo, switches the backside at zero width and widens it again.
 */
#include "Lark/Achievements/Screens/Challenges/Promotion/ChallengeImage.h"

#include "Lark/Achievements/Screens/Challenges/ChallengeScreens.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Tween.h"

namespace Lark::Achievements {

using namespace Stage;

void ChallengeImage::Init(Challenge const& challenge)
{
    // The flip is stopped first, or it would go on changing the scale and backside that the next
    // lines reset.
    _flip.Kill();
    _logoRect->SetLocalScale(1);
    _logoBackside->SetActive(false);
    SetLogoStates(/*highlightEnabled=*/false);
    ShowPicture(*_challengeCover, challenge.CoverImageUrl);
    ShowPicture(*_logoImage, challenge.LogoImageUrl);
    _logoHighlightImage->Clear();
    // The callback swaps the two pictures; without a highlight URL the logo stays.
    if (!challenge.HighlightImageUrl.empty())
        _logoHighlightImage->SetImage(challenge.HighlightImageUrl, /*isVideo=*/false, /*cacheKey=*/{},
            /*useTextureSize=*/false, [this] { SetLogoStates(/*highlightEnabled=*/true); });
}

void ChallengeImage::SetLogoStates(bool highlightEnabled)
{
    _logoHighlightImage->GetNode()->SetActive(highlightEnabled);
    _logoImage->GetNode()->SetActive(!highlightEnabled);
}

void ChallengeImage::FlipLogo(bool backside, std::function<void()> onCompleteAction)
{
    // The two halves take 0.3 seconds each, so the callback comes after 0.6.
    _flip = Tweens::NewSequence()
                ->Append(Tweens::Scale(_logoRect.Get(), Vec3{0, 1, 1}, 0.3f))
                ->AppendCallback([this, backside] { _logoBackside->SetActive(backside); })
                ->Append(Tweens::Scale(_logoRect.Get(), 1, 0.3f))
                ->SetOwner(this)
                ->OnComplete(backside ? std::move(onCompleteAction) : nullptr);
}

MemberTable const& ChallengeImage::Members()
{
    static auto const table = MemberTable::Of<ChallengeImage>({
        Field<&ChallengeImage::_logoImage>(),
        Field<&ChallengeImage::_logoHighlightImage>(),
        Field<&ChallengeImage::_challengeCover>(),
        Field<&ChallengeImage::_logoBackside>(),
        Field<&ChallengeImage::_logoRect>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ChallengeImage>("ChallengeImage");

}
