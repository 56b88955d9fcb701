#pragma once

#include <optional>
#include <vector>

#include "Stage/ControlEvent.h"
#include "Stage/Component.h"

namespace Lark::Controls {

class IncrementalValuePicker;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Play {

class EnterScoreNumpadButton;

// The keys for the strokes of a hole. It stores nothing.
class ScoreEntryKeyboard final : public Stage::Component {
public:
    static constexpr int Cleared = -1;
    static constexpr int PickedUp = 0;

    static MemberTable const& Members();

    // With `netPar` the player may spend a life: a worse score, or none, then waits for "Erase" or "Keep".
    void Setup(int par, std::optional<int> netPar);
    void Reset(); // Back to the keys 1 to 9, with no choice open.
    void ShowLargeNumbers(); // The keys from 10.
    // The lowest row is off for a moment: a press too many was meant for the buttons that have just been there.
    void HoldLowerKeys();
    float Height() const;

    Stage::ControlEvent<int, bool> OnScore; // The strokes, and whether a life is spent.
    Stage::ControlEvent<int> OnPreliminaryScore; // The strokes that wait for the choice.

private:
    void OnClick_Number(int key);
    void OnClick_PickUp();
    void OnClick_Clear();
    void OnClick_ToggleNumbers();
    void OnClick_Choose(bool spendsLife);
    void Enter(int strokes);
    int NumberOf(int key) const { return key + (_isLargeNumbers ? 10 : 1); }
    void ShowKeys();

    std::vector<Handle<EnterScoreNumpadButton>> _numPadButtons; // In reading order.
    Handle<Stage::CanvasGroup> _choiceKeys; // While it is open, only it and the key to clear work.
    Handle<Stage::CanvasGroup> _numberKeys;
    Handle<Stage::CanvasGroup> _clearKey;
    std::vector<Handle<Stage::CanvasGroup>> _otherLowerKeys;
    Handle<Stage::Label> _pageText;
    Handle<Controls::IncrementalValuePicker> _valuePicker;
    float _keysHeight = 835;
    float _choiceHeight = 160;
    float _inActiveAlpha = 0.21f;

    int _par = 3;
    std::optional<int> _netPar;
    bool _isLargeNumbers = false;
    std::optional<int> _valueForRudev;
    double _heldUntil = 0;
};

}
