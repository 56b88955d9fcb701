#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Core/Event.h"
#include "Core/Task.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class InputField;

}

// Components that position a node relative to the open view or the on-screen keyboard.
namespace Lark::Controls {

// Tells when its node is hidden.
class ParentToViewAnchor : public Stage::Component {
public:
    Event<> OnDisabled;

protected:
    void OnDisable() override { OnDisabled(); }
};

// Reparents its node to the open view, in front of its content. The node is still hidden together with its original
// parent.
class ParentToView : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnEnable() override;

private:
    Task<> DelaySetParent();

    bool _setAsFirstSibling = false; // Behind the view's other content.
    bool _parentBackIfOriginalParentIsDisabled = false;
    Handle<Stage::Node> _originalParent;
    Subscription _parentHidden;
};

// Lays an invisible button over the place of each button of another container.
class InvisibleProxyButtonSpawner : public Stage::Component {
public:
    static MemberTable const& Members();

    void Refresh();

protected:
    void OnStart() override { Refresh(); }
    void OnParentChanged() override { Refresh(); }

private:
    Handle<Stage::Node> _originalButtonsContainer;
    Handle<Stage::Node> _buttonTemplate;
};

// Lifts a panel above the on-screen keyboard while its field is being edited.
class MobileKeyboardPanelAdjuster : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetMoveOutCallback(std::function<void()> outCallback) { _outCallback = std::move(outCallback); }
    void InvokeOutCallback();

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override { _keyboardChange.End(); }
    void OnUpdate() override;

private:
    void Lift();
    void Move(bool isUp);
    float BottomBarHeight() const;

    Handle<Stage::Node> _panel;
    Handle<Stage::InputField> _inputField;
    bool _isInsideSafeArea = true;
    std::vector<Handle<Stage::Node>> _objectsToSetWithPanel;
    Stage::Vec2 _origOffset;
    float _lastKbRatio = 0.25f; // Fraction of the screen that the keyboard covered last.
    float _tweenTime = 0.24f;
    std::function<void()> _outCallback;
    bool _initialized = false;
    bool _isUp = false;
    Subscription _keyboardChange;
};

}
