#pragma once

#include <functional>
#include <memory>
#include <string>

#include "Core/Event.h"
#include "Core/Task.h"
#include "Core/ViewInterfaces.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"
#include "Stage/Tween.h"

namespace Lark::Api {
template<typename T>
class Pager;
}

namespace Lark::Controls {
class ItemList;
class SlideAnimationComponent;
}

namespace Lark::Stage {
struct Gesture;
class Graphic;
}

namespace Lark::Social {

class ButtonListUserElement;
class ReactionsRow;
struct Reactor;

struct ReactorListOptions {
    int Count = 0; // How many there probably are, for the height of the sheet.
    bool Fetches = true; // False for a pager that has its first page.
    bool HidesReactions = false;
    std::function<void()> OnClose;
};

// A sheet with those who have reacted. It opens as high as a few rows, and can be pulled up.
class BottomMenuReactionsOverlay final : public Stage::Component, public IAndroidBackButtonOverride {
public:
    enum class PanelState { None = -1, Closed = 0, Minimal = 1, Open = 2 };

    static MemberTable const& Members();

    // Without a pager or an id nothing opens. A failed fetch closes the sheet.
    static BottomMenuReactionsOverlay* Open(
        std::shared_ptr<Api::Pager<Reactor>> pager, ReactorListOptions options = {});
    static BottomMenuReactionsOverlay* Open(std::string const& postId, ReactorListOptions options = {});

    PanelState State() const { return _panelState; }
    void OnClick_Close();

    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override { OnClick_Close(); }

protected:
    void OnCreate() override;

private:
    static BottomMenuReactionsOverlay* OpenSheet(ReactorListOptions options);
    void SetupOverlay(ReactorListOptions options);
    Task<> ShowReactors(std::shared_ptr<Api::Pager<Reactor>> pager);
    Task<> ShowLikes(std::string postId);

    void OnSwipe(Stage::Gesture const& swipe);
    void OnDrag(Stage::Gesture& drag);
    void OnDragEnded();
    void SetState(PanelState state);
    void SetHeight(float height);
    void StopMoving();
    float DimmerAlpha(float height) const;

    Handle<Controls::SlideAnimationComponent> _slideComponent;
    Handle<Controls::ItemList> _list;
    Handle<Stage::Graphic> _backgroundImage;
    Handle<Stage::Node> _overlayMenuRect;
    Handle<Stage::Node> _dragHandle;
    Handle<ButtonListUserElement> _listElement;
    Handle<ReactionsRow> _reactionsRow;
    int _minUsersShown = 3;
    int _maxUsersShown = 5;
    float _topbarSize = 150;
    float _bottomPadding = 75;
    float _userRowSize = 168;

    ReactorListOptions _options;
    PanelState _panelState = PanelState::None;
    float _overlayOpenSize = 0;
    float _overlayMinimalSize = 0;
    float _screenScale = 1; // Pixels per unit.
    bool _isDraggingPanel = false;
    float _lastMovement = 0;
    Stage::TweenPtr _moving;
    Subscriptions _gestures;
    Stage::LatestLoad _load{this};
};

}
