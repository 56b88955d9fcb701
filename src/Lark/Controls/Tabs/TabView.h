#pragma once

#include <vector>

#include "Core/ViewInterfaces.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Stage/Drawing/Sprite.h"

namespace Lark::Stage {

class Graphic;
class Label;

}

namespace Lark::Controls {

// A screen with tabs. A parameter of its route can name the one to open: "/friends/:tabindex".
class TabView : public Shell::ViewBase, public ITabView {
public:
    static MemberTable const& Members();

    int ActiveTabIndex() const override { return _activeTabIndex; }
    void SetActiveTab(int tabIndex) override;
    void Reset(); // Shows no tab.

protected:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;

    std::vector<Handle<Stage::Node>> subViews;
    std::vector<Handle<Stage::Graphic>> activeTabIndicators;
    int _activeTabIndex = 0;
    bool UseTextColorChange = false;
    std::vector<Handle<Stage::Label>> ActiveTabTexts;
    Stage::Color ActiveTextColor;
    Stage::Color InactiveTextColor;
};

// The same for screens whose tabs change more of their looks, and which keep their tab when the route names none.
class TabOverlayView : public Shell::ViewBase {
public:
    static MemberTable const& Members();

    int ActiveTab() const { return activeTabIndex; }
    virtual void SetActiveTab(int tabIndex);

protected:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;

    std::vector<Handle<Stage::Node>> subViews;
    std::vector<Handle<Stage::Graphic>> activeTabIndicators;
    int activeTabIndex = 0;
    bool _useSpriteSwap = false;
    Stage::SpritePtr _activeSprite;
    Stage::SpritePtr _inactiveSprite;
    std::vector<Handle<Stage::Label>> _tabTextElements;
    bool _useTextColorChange = false;
    Stage::Color _activeTextColor;
    Stage::Color _inactiveTextColor;
    bool _useFontChange = false;
    int _activeFont = 700; // Weights.
    int _inactiveFont = 500;
};

}
