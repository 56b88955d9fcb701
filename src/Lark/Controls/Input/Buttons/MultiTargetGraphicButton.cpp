/*
 * Fades the tint of all graphics below the button when its state changes. OnStart collects them,
 * and until then ShowState leaves the work to Button.
 */
#include "Lark/Controls/Input/Buttons/MultiTargetGraphicButton.h"

#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

void MultiTargetGraphicButton::OnStart()
{
    // Inactive children are included so that they have the right tint once shown. Graphics added
    // after the start aren't tinted.
    for (auto const graphic : GetNode()->GetComponentsInChildren<Graphic>(/*includesInactive=*/true))
        _childGraphics.emplace_back(graphic);
    ShowState();
}

void MultiTargetGraphicButton::ShowState()
{
    if (_childGraphics.empty()) // Not started yet.
        return Button::ShowState();
    auto const target = !IsSelfInteractable() ? DisabledTint : IsPressed() ? PressedTint : NormalTint;
    if (_fade)
        _fade->Kill();
    // Starting from the tint now on screen lets a press in the middle of a fade continue without a
    // jump.
    auto const start = TargetGraphic ? TargetGraphic->Tint() : NormalTint;
    _fade = Tweens::Value(start, target, _fadeDuration,
        [this](Color color) {
            for (auto const& graphic : _childGraphics) {
                if (graphic)
                    graphic->SetTint(color);
            }
        })
                ->SetEase(Ease::Linear)
                ->SetOwner(this);
}

MemberTable const& MultiTargetGraphicButton::Members()
{
    static auto const table = MemberTable::Of<MultiTargetGraphicButton, Button>({
        Field<&MultiTargetGraphicButton::_fadeDuration>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<MultiTargetGraphicButton>("MultiTargetGraphicButton");

}
