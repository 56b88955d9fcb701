#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "Core/DateTime.h"
#include "Core/Event.h"
#include "Core/Task.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Controls/Layout/IHomeWidget.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Stage/LatestLoad.h"
#include "Stage/TweenSlot.h"

namespace Lark::Controls {

class TopBarWidget;

}

namespace Lark::Stage {

class ScrollView;

}

namespace Lark::Home {

class HomeSections;
class LandingPageOnboarding;

// The home page of a signed-in user: a column of widgets below the top bar. It decides when they are filled and how
// fresh their data must be.
class LandingPage : public Shell::ViewBase,
                    public IRefreshable,
                    public IScrollableView,
                    public IWidgetController,
                    public IOnboardingView {
public:
    static MemberTable const& Members();

    void StartOnBoarding() override;
    void OnClick_OpenOwnProfile();
    void OnScroll();

    void Refresh() override; // Pull to refresh.
    Task<> ReloadAtMidnight();

    bool ShouldUpdate() const override { return ViewBase::ShouldUpdate(); }
    float GetVerticalScroll(bool inViewports) const override;
    void SetVerticalScroll(float scroll) override;
    float GetHorizontalScroll(bool inViewports) const override;
    void SetHorizontalScroll(float scroll) override;

    void OpenWidget(std::string_view) override {}
    bool IsWidgetSupported(std::string_view) const override { return false; }

protected:
    void OnCreate() override;
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnClose(bool isRoutingBack) override;
    void OnLanguageChanged() override;

private:
    struct Loaded {
        bool IsInitialized = false; // The user's data has been loaded.
        std::optional<double> LastReload; // In device uptime.
    };

    void ReturnToTop();
    bool IsRecentlyReloaded() const;
    bool IsShown() const;
    Task<> ShowMissedTour();
    void Reload(bool forceRefresh);
    Task<> UpdateProfileProps(int64_t userId, bool forceRefresh);
    void OnUserRefresh(Api::UserObjectPtr const& user);
    void OnLateSection(Stage::Node* section);
    void OnUserGone();
    Task<> OnFocus(bool hasFocus);
    void ForEachWidget(std::function<void(Controls::IHomeWidget&)> const& action) const;

    Handle<Controls::TopBarWidget> _topBar;
    Handle<Stage::ScrollView> _scrollRect;
    Handle<HomeSections> _sections;
    Handle<LandingPageOnboarding> _onboarding;
    float _contentBGOffset = 570; // Scrolled further than this, the top bar has a background.

    PerUser<Loaded> _loaded{[this] { OnUserGone(); }};
    std::optional<double> _lastFocusEvent; // When the application last went to the background, in device uptime.
    Stage::LatestLoad _midnight{this};
    Stage::LatestLoad _propsLoad{this, Stage::LatestLoad::Until::Released}; // Coming back doesn't always reload.
    Stage::TweenSlot _scrolling;
    Subscriptions _subscriptions;
};

}
