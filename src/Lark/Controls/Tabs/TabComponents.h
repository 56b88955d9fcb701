#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "Stage/Component.h"
#include "Stage/ControlEvent.h"
#include "Stage/Drawing/Sprite.h"

namespace Lark::Stage {

class Graphic;
class Image;
class Label;

}

// Tabs within a screen. Each of these shows one of several nodes, and marks its tab in its own way.
namespace Lark::Controls {

// Highlights the selected tab as its template specifies: by colour, image or indicator.
class TabComponent : public Stage::Component {
public:
    static MemberTable const& Members();

    // Gets the new and the previous index, each time a tab is chosen.
    using Callback = std::function<void(int, int)>;
    void Init(Callback callback) { _callback = std::move(callback); }
    void SetActiveTab(int tabIndex);
    int ActiveTabIndex() const { return activeTabIndex; }

private:
    std::vector<Handle<Stage::Node>> subViews;
    std::vector<Handle<Stage::Graphic>> activeTabIndicators;
    int activeTabIndex = 0;
    Callback _callback;
    bool _useColorSwitch = false;
    Stage::Color _activeColor;
    Stage::Color _deactiveColor;
    bool _useSpriteSwap = false;
    Stage::SpritePtr _activeSprite;
    Stage::SpritePtr _inactiveSprite;
    bool _useTextColorChange = false;
    std::vector<Handle<Stage::Label>> _tabTextElements;
    Stage::Color _activeTextColor;
    Stage::Color _inactiveTextColor;
};

// Tabs with green texts above an indicator. Its listener decides whether the tab changes.
class ActiveTabComponent : public Stage::Component {
public:
    static MemberTable const& Members();

    Stage::ControlEvent<int> OnTabChanged;
    void OnTabClicked(int index) { OnTabChanged(index); }
    void SetActiveTab(int tabIndex);

private:
    std::vector<Handle<Stage::Node>> subViews;
    std::vector<Handle<Stage::Graphic>> activeTabIndicators;
    std::vector<Handle<Stage::Label>> TextElements;
    int activeTabIndex = 0;
};

// A plain and an active label for each tab.
class TabTextComponent : public Stage::Component {
public:
    static MemberTable const& Members();

    int ActiveTabIndex = 0;
    void SetActiveTab(int tabIndex);
    void Reset();
    void SetTabText(int index, std::string_view text);

private:
    std::vector<Handle<Stage::Node>> subViews;
    std::vector<Handle<Stage::Node>> activeTabIndicatorLabels;
    std::vector<Handle<Stage::Label>> _tabTextElements;
    std::vector<Handle<Stage::Label>> _activeTabTextElements;
};

// The appearance of a stand-alone tab. Only one is active in the whole application.
class TabIndicatorComponent : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetActiveState(bool isActive);

protected:
    void OnCreate() override;

private:
    std::optional<Stage::Color> _activeColor; // Defaults to those of a tab.
    std::optional<Stage::Color> _defaultColor;
    Stage::SpritePtr _activeSprite;
    Stage::SpritePtr _defaultSprite;
    Handle<Stage::Label> _textObject;
    Handle<Stage::Graphic> _imageObject;
    Handle<Stage::Graphic> _selectedLine;
    bool _toggleSelectedLine = false;

    static inline Handle<TabIndicatorComponent> _activeIndicator;
};

}
