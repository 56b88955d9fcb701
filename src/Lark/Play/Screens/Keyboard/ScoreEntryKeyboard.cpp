/*
 * Turns key presses into strokes and, when there is a net par, has the golfer choose whether a
 * high score spends a life. Enter either raises OnScore at once or parks the strokes in
 * _valueForRudev and raises OnPreliminaryScore, after which OnClick_Choose reports them with the
 * choice. The methods change state first and then call ShowKeys, which derives the labels and the
 * usable keys from it.
 */
#include "Lark/Play/Screens/Keyboard/ScoreEntryKeyboard.h"

#include <utility>

#include "Lark/Controls/Input/Pickers/IncrementalValuePicker.h"
#include "Lark/Play/Screens/Keyboard/EnterScoreNumpadButton.h"
#include "Stage/ComponentExtensions.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Play {

using namespace Stage;

namespace {

constexpr double HoldSeconds = 0.6; // Longer than a thumb takes that taps on, shorter than it takes to look.

}

void ScoreEntryKeyboard::Setup(int par, std::optional<int> netPar)
{
    _par = par;
    _netPar = netPar;
    // Without a net par the choice keys disappear, so a parked score could no longer be chosen and
    // would keep the number keys locked.
    if (!netPar)
        _valueForRudev.reset();
    _choiceKeys->GetNode()->SetActive(netPar.has_value());
    GetNode()->SetHeight(Height());
    ShowKeys();
}

void ScoreEntryKeyboard::Reset()
{
    _isLargeNumbers = false;
    _heldUntil = 0;
    // Drops a parked score silently, whereas OnClick_Clear also reports Cleared.
    _valueForRudev.reset();
    _valuePicker->GetNode()->SetActive(false);
    ShowKeys();
}

float ScoreEntryKeyboard::Height() const { return _keysHeight + (_netPar ? _choiceHeight : 0); }

void ScoreEntryKeyboard::ShowLargeNumbers()
{
    _isLargeNumbers = true;
    ShowKeys();
}

void ScoreEntryKeyboard::HoldLowerKeys()
{
    _heldUntil = GetScene().RealTime() + HoldSeconds;
    ShowKeys();
    ComponentExtensions::RunActionAfter(this, TimeSpan::FromSeconds(HoldSeconds), [this] {
        // Zero frees the keys for certain, even if the action should run slightly before the clock
        // reaches _heldUntil.
        _heldUntil = 0;
        ShowKeys();
    });
}

void ScoreEntryKeyboard::OnClick_Number(int key)
{
    // The key that shows HighestNumber opens the picker at that number instead of entering it. The
    // picked strokes then take the same path through Enter.
    if (auto const number = NumberOf(key); number < EnterScoreNumpadButton::HighestNumber)
        Enter(number);
    else
        _valuePicker->Open(number, [this](int strokes) { Enter(strokes); });
}

void ScoreEntryKeyboard::OnClick_PickUp() { Enter(PickedUp); }

void ScoreEntryKeyboard::OnClick_Clear()
{
    // The clear key isn't locked by a parked score, so it is also the way out of the choice.
    _valueForRudev.reset();
    ShowKeys();
    OnScore(Cleared, /*spendsLife=*/false);
}

void ScoreEntryKeyboard::OnClick_ToggleNumbers()
{
    _isLargeNumbers = !_isLargeNumbers;
    ShowKeys();
}

void ScoreEntryKeyboard::OnClick_Choose(bool spendsLife)
{
    // Emptied before OnScore is raised, so handlers find the keyboard free again, and a second
    // press has nothing left to report.
    auto const strokes = std::exchange(_valueForRudev, std::nullopt);
    ShowKeys();
    if (strokes)
        OnScore(*strokes, spendsLife);
}

void ScoreEntryKeyboard::Enter(int strokes)
{
    // With a net par of 5, 5 strokes are reported at once, while 6 wait for the choice. PickedUp
    // is tested separately because it has to wait whatever its numeric value is.
    if (!_netPar || (strokes != PickedUp && strokes <= *_netPar))
        return OnScore(strokes, /*spendsLife=*/false);
    _valueForRudev = strokes;
    ShowKeys();
    OnPreliminaryScore(strokes);
}

void ScoreEntryKeyboard::ShowKeys()
{
    for (int key = 0; auto const& button : _numPadButtons)
        button->SetValue(NumberOf(key++), _par);
    // Names the page the key leads to, not the one being shown.
    _pageText->SetText(_isLargeNumbers ? "1-9" : "10+");

    auto const setUsable = [this](CanvasGroup& keys, bool isUsable) {
        keys.IsInteractable = isUsable;
        keys.SetAlpha(isUsable ? 1 : _inActiveAlpha);
    };
    bool const areLowerKeysHeld = GetScene().RealTime() < _heldUntil;
    // The choice keys and the number keys are usable in turn, never together: a parked score
    // enables the former and locks the latter.
    setUsable(*_choiceKeys, _valueForRudev.has_value());
    setUsable(*_numberKeys, !_valueForRudev);
    setUsable(*_clearKey, !areLowerKeysHeld);
    // These keys obey both locks, while the clear key above obeys only the hold.
    for (auto const& key : _otherLowerKeys)
        setUsable(*key, !_valueForRudev && !areLowerKeysHeld);
}

MemberTable const& ScoreEntryKeyboard::Members()
{
    static auto const table = MemberTable::Of<ScoreEntryKeyboard>({
        Field<&ScoreEntryKeyboard::_numPadButtons>(),
        Field<&ScoreEntryKeyboard::_numberKeys>(),
        Field<&ScoreEntryKeyboard::_clearKey>(),
        Field<&ScoreEntryKeyboard::_otherLowerKeys>(),
        Field<&ScoreEntryKeyboard::_choiceKeys>(),
        Field<&ScoreEntryKeyboard::_pageText>(),
        Field<&ScoreEntryKeyboard::_valuePicker>(),
        Field<&ScoreEntryKeyboard::_keysHeight>(),
        Field<&ScoreEntryKeyboard::_choiceHeight>(),
        Field<&ScoreEntryKeyboard::_inActiveAlpha>(),
        Handler<&ScoreEntryKeyboard::OnClick_Number>(),
        Handler<&ScoreEntryKeyboard::OnClick_PickUp>(),
        Handler<&ScoreEntryKeyboard::OnClick_Clear>(),
        Handler<&ScoreEntryKeyboard::OnClick_ToggleNumbers>(),
        Handler<&ScoreEntryKeyboard::OnClick_Choose>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ScoreEntryKeyboard>("ScoreEntryKeyboard");

}
