/*
 * Ties the scale of a node and the alpha of a canvas group to how far a scroll view's content has
 * moved. Both are worked out afresh from the current position, so scrolling back undoes the
 * effect.
 */
#include <algorithm>

#include "Stage/Controls/ScrollView.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Follower.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Achievements {

using namespace Stage;

// Scales and fades a node over the first units that a page is scrolled.
class ScrollPositionScaler final : public Follower {
public:
    static MemberTable const& Members();

private:
    void Follow() override
    {
        // The clamp keeps scale and alpha within their ends when the content is pulled past its
        // start or scrolled beyond the threshold. With a threshold of 200, a Y of 50 gives 0.25.
        float const share = std::clamp(_scrollRect->Content->AnchoredPosition().Y / _scrollTreshold, 0.f, 1.f);
        // Scale 1 belongs to the resting position: a target of 0.8 and a share of 0.25 give 0.95.
        _targetRectTransform->SetLocalScale(1 + share * (_targetScale - 1));
        _targetCanvasGroup->SetAlpha(_targetAlphaMin + share * (_targetAlphaMax - _targetAlphaMin));
    }

    Handle<ScrollView> _scrollRect;
    Handle<Node> _targetRectTransform;
    float _targetScale = 1;
    // Divides the scroll position, so it must not be 0.
    float _scrollTreshold = 1;
    Handle<CanvasGroup> _targetCanvasGroup;
    float _targetAlphaMax = 1; // At the threshold.
    float _targetAlphaMin = 0; // At rest.
};

MemberTable const& ScrollPositionScaler::Members()
{
    static auto const table = MemberTable::Of<ScrollPositionScaler>({
        Field<&ScrollPositionScaler::_scrollRect>(),
        Field<&ScrollPositionScaler::_targetRectTransform>(),
        Field<&ScrollPositionScaler::_targetScale>(),
        Field<&ScrollPositionScaler::_scrollTreshold>(),
        Field<&ScrollPositionScaler::_targetCanvasGroup>(),
        Field<&ScrollPositionScaler::_targetAlphaMax>(),
        Field<&ScrollPositionScaler::_targetAlphaMin>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ScrollPositionScaler>("ScrollPositionScaler");

}
