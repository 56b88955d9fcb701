/*
 * Shows short-lived messages and field errors by tweens. Both toasts share the choice of text, but
 * one moves its body along a curve between two anchors and deactivates its node at the end, while
 * the other runs a slide in, a pause and a slide out, and hides by alpha. The error element swaps
 * two groups of nodes at once and fades only its text.
 */
#include "Lark/Controls/Overlays/ToastMessage.h"

#include "Core/MemberTable.h"
#include "Core/Text.h"
#include "Lark/Shell/Display/DisplayManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

namespace {

// An error is shown as it is, while the key is looked up first.
void ShowText(Label& label, std::string_view contentLocaliseKey, std::string_view error)
{
    if (!error.empty())
        label.SetText(error);
    else if (!contentLocaliseKey.empty())
        label.SetText(Texts::ScriptLocalization::Get(contentLocaliseKey));
}

}

// ---- ToastMessage

void ToastMessage::Show(std::string_view contentLocaliseKey, std::string_view error)
{
    PlayAnimation();
    ShowText(*_messageText, contentLocaliseKey, error);
}

void ToastMessage::PlayAnimation()
{
    // Reads both anchors on each step, so the body follows them if they move meanwhile.
    auto const place = [this](float time) {
        _body->SetWorldPosition(
            Lerp(_hiddenAnchor->WorldPosition(), _shownAnchor->WorldPosition(), _animationCurve.Evaluate(time)));
    };
    GetNode()->SetActive(true);
    // Puts the body at the curve's start before the tween takes its first step, so it doesn't
    // appear where the last run left it.
    place(0);
    auto const duration = _animationCurve.Duration();
    // The value runs from 0 to the duration in just that time, linearly, so it equals the seconds
    // passed; any other ease would distort the curve.
    _movement = Tweens::Value(0, duration, duration, place)->SetEase(Ease::Linear)->SetOwner(this)->OnComplete([this] {
        GetNode()->SetActive(false);
    });
}

MemberTable const& ToastMessage::Members()
{
    static auto const table = MemberTable::Of<ToastMessage>({
        Field<&ToastMessage::_animationCurve>(),
        Field<&ToastMessage::_messageText>(),
        Field<&ToastMessage::_shownAnchor>(),
        Field<&ToastMessage::_hiddenAnchor>(),
        Field<&ToastMessage::_body>(),
    });
    return table;
}

// ---- FloatDrivenToastMessage

void FloatDrivenToastMessage::OnCreate() { _canvasGroup->SetAlpha(0); }

void FloatDrivenToastMessage::Show(std::string_view contentLocaliseKey, std::string_view error)
{
    ShowText(*_messageText, contentLocaliseKey, error);
    // Needs the text in place, since it measures the label and not the arguments. By default 40
    // characters stay for 2 + 40 * 0.05 = 4 seconds, besides half a second of movement each way.
    PlayAnimation(_baseDisplayTime + _timePerCharacter * float(Text::Length(_messageText->Text())));
}

void FloatDrivenToastMessage::PlayAnimation(float displayTime)
{
    // Hidden is one body height below zero. The resting place is raised by what covers the bottom,
    // which is read afresh at each showing.
    auto const hiddenY = -_body->Height();
    auto const shownY = _targetYPosition + Shell::DisplayManager::GetCoverOf(*GetNode()).Bottom;
    _canvasGroup->SetAlpha(1);
    _body->SetLocalPosition({_body->LocalPosition().X, hiddenY});
    _movement = Tweens::NewSequence()
                    ->Append(Tweens::LocalY(_body.Get(), shownY, _duration)->SetEase(_easeIn))
                    ->AppendInterval(displayTime)
                    ->Append(Tweens::LocalY(_body.Get(), hiddenY, _duration)->SetEase(_easeOut))
                    ->SetOwner(this)
                    ->OnComplete([this] { _canvasGroup->SetAlpha(0); });
}

MemberTable const& FloatDrivenToastMessage::Members()
{
    static auto const table = MemberTable::Of<FloatDrivenToastMessage>({
        Field<&FloatDrivenToastMessage::_easeIn>(),
        Field<&FloatDrivenToastMessage::_easeOut>(),
        Field<&FloatDrivenToastMessage::_canvasGroup>(),
        Field<&FloatDrivenToastMessage::_duration>(),
        Field<&FloatDrivenToastMessage::_messageText>(),
        Field<&FloatDrivenToastMessage::_body>(),
        Field<&FloatDrivenToastMessage::_targetYPosition>(),
        Field<&FloatDrivenToastMessage::_baseDisplayTime>(),
        Field<&FloatDrivenToastMessage::_timePerCharacter>(),
    });
    return table;
}

// ---- ErrorMessageElement

void ErrorMessageElement::EnableErrorMessage(bool isEnabled)
{
    SceneNodeExtensions::SetActiveIfNeeded(_elementsToEnableWithError, isEnabled);
    SceneNodeExtensions::SetActiveIfNeeded(_elementsToDisableWithError, !isEnabled);
    if (!_text)
        return;
    // Starts from the opposite alpha, so the fade runs its whole span whatever the label showed
    // before.
    _text->SetAlpha(isEnabled ? 0 : 1);
    _fade = Tweens::Fade(_text.Get(), isEnabled ? 1 : 0, _animationTime)->SetEase(Ease::Linear);
}

MemberTable const& ErrorMessageElement::Members()
{
    static auto const table = MemberTable::Of<ErrorMessageElement>({
        Field<&ErrorMessageElement::_animationTime>(),
        Field<&ErrorMessageElement::_text>(),
        Field<&ErrorMessageElement::_elementsToEnableWithError>(),
        Field<&ErrorMessageElement::_elementsToDisableWithError>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<ToastMessage>("ToastMessage"),
    ComponentType::Add<FloatDrivenToastMessage>("FloatDrivenToastMessage"),
    ComponentType::Add<ErrorMessageElement>("ErrorMessageElement"),
};

}
