#pragma once

#include <functional>
#include <string_view>

// Interfaces that screens implement for code that doesn't know their types. Query them with dynamic_cast.
namespace Lark {

class IRefreshable {
public:
    virtual ~IRefreshable() = default;
    virtual void Refresh() = 0; // Loads the data again and redraws.
};

class IRefreshableWithAction {
public:
    virtual ~IRefreshableWithAction() = default;
    virtual void Refresh(std::function<void()> whenDone) = 0;
};

// A page of widgets that can be scrolled to by name.
class IWidgetController {
public:
    virtual ~IWidgetController() = default;
    virtual void OpenWidget(std::string_view widgetName) = 0;
    virtual bool IsWidgetSupported(std::string_view widgetName) const = 0;
};

class ITabView {
public:
    virtual ~ITabView() = default;
    virtual int ActiveTabIndex() const = 0;
    virtual void SetActiveTab(int index) = 0;
};

class IScrollableView {
public:
    virtual ~IScrollableView() = default;
    virtual bool ShouldUpdate() const = 0; // The view is active, and its content may change now.

    // 1 at the top, 0 at the bottom; `inViewports` asks for the distance from the top in screen heights instead.
    virtual float GetVerticalScroll(bool inViewports) const = 0;
    virtual void SetVerticalScroll(float scroll) = 0;
    virtual float GetHorizontalScroll(bool inViewports) const = 0;
    virtual void SetHorizontalScroll(float scroll) = 0;
};

// For views, overlays and parts of them that handle the back key themselves while they don't allow to be closed.
class IAndroidBackButtonOverride {
public:
    virtual ~IAndroidBackButtonOverride() = default;
    virtual bool AllowClose() const = 0;
    virtual void OnBackNavigationRequested() = 0;
};

// A view that can show how it is used.
class IOnboardingView {
public:
    virtual ~IOnboardingView() = default;
    virtual void StartOnBoarding() = 0;
};

// A view with settings of its own, opened from the top bar.
class IExtraSettings {
public:
    virtual ~IExtraSettings() = default;
    virtual void Open() = 0;
};

}
