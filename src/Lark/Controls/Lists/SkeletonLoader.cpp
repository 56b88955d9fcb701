/*
 * Covers loading content with a visual that appears at once and fades out when hidden. The canvas
 * group's alpha doubles as the state: only a fully opaque placeholder starts a fade, and any other
 * value makes hiding finish immediately.
 */
#include "Lark/Controls/Lists/SkeletonLoader.h"

#include <cmath>

#include "Core/MemberTable.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

void SkeletonLoader::Show()
{
    _fade.Kill();
    _visualParent->SetActive(true);
    // Hide needs full alpha to start a fade, and Finish leaves it at 0.
    _canvasGroup->SetAlpha(1);
}

void SkeletonLoader::Hide()
{
    _fade.Kill();
    // At an alpha of 0.4, for example, a second Hide skips the rest of the fade.
    if (std::fabs(1 - _canvasGroup->Alpha()) >= 1e-6f) {
        Finish(); // It was fading already.
        return;
    }
    _fade = Tweens::Fade(_canvasGroup.Get(), 0, _fadeOutDuration)
                ->SetEase(_fadeoutEase)
                ->SetOwner(this)
                ->OnComplete([this] { Finish(); });
}

void SkeletonLoader::Finish()
{
    _canvasGroup->SetAlpha(0);
    _visualParent->SetActive(false);
}

MemberTable const& SkeletonLoader::Members()
{
    static auto const table = MemberTable::Of<SkeletonLoader>({
        Field<&SkeletonLoader::_visualParent>(),
        Field<&SkeletonLoader::_canvasGroup>(),
        Field<&SkeletonLoader::_fadeOutDuration>(),
        Field<&SkeletonLoader::_fadeoutEase>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<SkeletonLoader>("SkeletonLoader");

}
