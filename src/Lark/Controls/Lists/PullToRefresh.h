#pragma once

#include <vector>

#include "Core/DateTime.h"
#include "Device/Haptics.h"
#include "Stage/Component.h"
#include "Stage/Input/Pointer.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class LayoutElement;
class ScrollView;

}

// Pull to refresh. Both components go on the node of the page's scroll view.
namespace Lark::Controls {

// Refreshes when a drag ends with the content pulled far enough.
class RefreshableComponent : public Stage::Component, public Stage::EndDragHandler {
public:
    static MemberTable const& Members();

    void OnEndDrag(Stage::PointerEvent& event) override;

private:
    Handle<Stage::ScrollView> _rect;
    int _scrollLimit = -180; // Of the content's anchored y.
    Device::HapticType _hapticType = Device::HapticType::Medium;
    std::vector<Handle<Stage::Node>> _refreshables; // Refreshed: each of their components that is an IRefreshable.
};

// Shows a header that grows with the pull, and a spinner in it until loading is done. Pulls in quick succession show
// the animation without refreshing.
class LayoutPulldownRefresher : public Stage::Component, public Stage::DragHandler, public Stage::EndDragHandler {
public:
    static MemberTable const& Members();

    void OnDrag(Stage::PointerEvent& event) override;
    void OnEndDrag(Stage::PointerEvent& event) override;
    void TriggerRefresh();
    void FinishRefresh();

protected:
    void OnUpdate() override;

private:
    bool IsAtTop() const;
    void ShowIcon(bool isShown);

    Handle<Stage::LayoutElement> _layoutElement; // The header.
    Handle<Stage::Node> _loadingIconRectTransform;
    Handle<Stage::CanvasGroup> _canvasGroup;
    float _threshold = 150; // Units of the pull that refresh; the header's full height.
    float _rotationSpeed = -300;
    float _tweenDuration = 0.3f;
    float _minRefreshTime = 1; // Seconds that the spinner stays at least.
    float _refreshCooldown = 10;
    float _refreshTimeout = 10; // Kept for templates that set it.
    Device::HapticType _hapticType = Device::HapticType::Medium;
    std::vector<Handle<Stage::Node>>
        _refreshables; // Refreshed: each of their components that is an IRefreshableWithAction.

    float _currentDragAmount = 0;
    bool _isRefreshing = false;
    Stage::TweenSlot _heightTweener;
    double _refreshTriggered = -1e9; // Scene::RealTime.
};

}
