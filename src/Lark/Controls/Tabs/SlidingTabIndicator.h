#pragma once

#include <functional>
#include <vector>

#include "Core/Task.h"
#include "Stage/Color.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Controls {

class CustomContentSizeFitter;

// A strip of tabs with a line that slides under the selected one. The line is a sibling of the tabs.
class SlidingTabIndicator : public Stage::Component {
public:
    static MemberTable const& Members();

    // Gets the new and the previous tab, either on selection or, if late, when the line has arrived.
    using Callback = std::function<void(int, int)>;
    void Init(Callback callback, bool lateCallback = false);
    // The initial selection doesn't call the callback.
    void Init(int tabIndex, Callback callback, bool lateCallback = false);
    void Clear() { _callback = {}; }

    void SetActiveTab(int tabIndex);
    int ActiveTabIndex() const { return _activeTabIndex; }
    void ToggleTab(int tabIndex, bool enable); // Shows or hides one.
    void UpdateIndicator();
    void UpdateIndicatorNextFrame();

protected:
    void OnCreate() override { ShowTexts(); }

private:
    void ShowTexts();
    void Slide(std::function<void()> whenDone = {});
    bool IsTab(int tabIndex) const { return tabIndex >= 0 && tabIndex < int(_tabs.size()); }

    Handle<Stage::Node> _indicator;
    std::vector<Handle<Stage::Node>> _tabs;
    std::vector<Handle<Stage::Label>> _tabTextElements;
    Stage::Color _activeTextColor;
    Stage::Color _inactiveTextColor;
    float _animDuration = 0.25f;
    int _activeTabIndex = 0;
    Callback _callback;
    bool _lateCallback = false;
};

// Shares a width among the visible tabs.
class TabLayoutHandler : public Stage::Component {
public:
    static MemberTable const& Members();

    void UpdateLayout();

private:
    std::vector<Handle<CustomContentSizeFitter>> tabContainers;
    std::vector<Handle<CustomContentSizeFitter>> tabTextElements;
    float tabAreaMaxWidth = 0;
    float tabContainerPadding = 20;
};

}
