#pragma once

#include "Core/Event.h"
#include "Lark/Controls/Layout/IWidget.h"
#include "Stage/Component.h"
#include "Stage/Geometry.h"
#include "Stage/Input/Pointer.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class ScrollView;

}

namespace Lark::Controls {

class OnScrollFader;

// The header of home, feed and profiles: shortcuts that are shown as the screen wants them. It can slide away.
class TopBarWidget : public Stage::Component, public IWidget {
public:
    static MemberTable const& Members();

    struct Buttons {
        bool Back = false;
        bool Social = false; // Friends on the course.
        bool Notifications = false;
        bool Community = false;
        bool Conversations = false;
        bool Settings = false;
        bool ExtraSettings = false;
    };
    void Setup(Buttons const& buttons);

    void Show();
    void Hide();
    float Depth() const { return GetNode()->Height() - _showPos.Y; } // Of what it covers while it shows.

    void ResetScrollFader();
    void SetScrollFaderAlpha(bool fadeIn);
    void SetScrollFaderAlpha(float value);

    void OnClick_ShowSocial();
    void OnClick_ShowNotifications();
    void OnClick_ShowConversations();
    void OnClick_ShowSearch();
    void OnClick_ShowExtraSettings();

protected:
    void OnEnable() override;
    void OnDisable() override { _safeAreaChange.End(); }

private:
    enum class TweenState { Idle, Showing, Hiding };

    void ShowAtOnce();
    void MoveTo(TweenState state, Stage::Vec2 position, Stage::Ease ease);
    static float StatusBarHeight();

    Handle<Stage::Node> _back;
    Handle<Stage::Node> _conversations;
    Handle<Stage::Node> _community;
    Handle<Stage::Node> _social;
    Handle<Stage::Node> _notifications;
    Handle<Stage::Node> _settings;
    Handle<Stage::Node> _extraSettings;
    Handle<Stage::Component> _communityBadge; // An IRefreshable.
    bool _obeySafeArea = true; // Stands below the status bar, in a view that begins at the upper edge.
    Handle<OnScrollFader> _scrollFader;
    Stage::Vec2 _showPos;
    Subscription _safeAreaChange;
    TweenState _tweenState = TweenState::Idle;
    Stage::TweenSlot _movement;
};

// Hides the top bar while the page is scrolled down, and shows it as soon as it is scrolled up.
class TopBarVisibilityController : public Stage::Component, public Stage::DragHandler, public Stage::ScrollHandler {
public:
    static MemberTable const& Members();

    void OnDrag(Stage::PointerEvent& event) override;
    void OnScroll(Stage::PointerEvent& event) override;

private:
    static constexpr float HideTreshold = 0.97f; // Of the scroll position: above it, the page is at its top.

    Handle<TopBarWidget> _topBar;
    Handle<Stage::ScrollView> _scrollRect;
};

}
