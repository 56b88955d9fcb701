/*
 * Keeps the slider and the draggable panel in line with one flag, _isOpen. Taps and finished drags
 * go through SetOpen and then raise OnToggled, while other code that calls SetOpen raises nothing.
 */
#include "Lark/Tournaments/Screens/Pool/PoolPanel.h"

#include "Core/Format.h"
#include "Lark/Controls/Motion/SlideAnimationComponent.h"
#include "Lark/Controls/Overlays/DraggablePanel.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

using Controls::OverlayPanelState;

void PoolPanel::OnEnable()
{
    _draggablePanel->Setup([this] { DragEventComplete(); });
    SetOpen(_isOpen, /*skipAnimation=*/true);
}

void PoolPanel::SetTitle(std::string_view term, int count)
{
    _title->SetText(Format::Text("{0} ({1})", Texts::ScriptLocalization::Get(term), count));
}

void PoolPanel::SetHeight(float height)
{
    _slider->GetNode()->SetHeight(height);
    SetOpen(_isOpen, /*skipAnimation=*/true);
}

void PoolPanel::SetOpen(bool isOpen, bool skipAnimation)
{
    // Stores the new state and compares it with the old in one step. A call that changes nothing
    // ends here unless it skips the animation: OnEnable and SetHeight count on that to put the
    // sheet in place again.
    if (std::exchange(_isOpen, isOpen) == isOpen && !skipAnimation)
        return;
    if (isOpen)
        _slider->Open(skipAnimation);
    else
        _slider->Hide(skipAnimation);
    _draggablePanel->ResetOriginalPosition();
    _draggablePanel->SetOverlayPanelState(isOpen ? OverlayPanelState::Open : OverlayPanelState::Toggled);
}

float PoolPanel::VisibleHeight() const
{
    // The hidden position is an offset to the height: at height 600 and a Y of -500, the closed
    // sheet shows 100.
    return _slider->GetNode()->Height() + (_isOpen ? 0 : _slider->GetHiddenPosition().Y);
}

void PoolPanel::RestrictDragging(bool isRestricted) { _draggablePanel->SetRestricted(isRestricted); }

void PoolPanel::OnClick_Toggle()
{
    SetOpen(!_isOpen);
    OnToggled(_isOpen);
}

void PoolPanel::DragEventComplete()
{
    // Runs in full even if the drag left the state as it was, so the sheet still settles in its
    // place. OnToggled is raised then too.
    SetOpen(_draggablePanel->GetOverlayPanelState() == OverlayPanelState::Open, /*skipAnimation=*/true);
    OnToggled(_isOpen);
}

MemberTable const& PoolPanel::Members()
{
    static auto const table = MemberTable::Of<PoolPanel>({
        Field<&PoolPanel::_slider>(),
        Field<&PoolPanel::_draggablePanel>(),
        Field<&PoolPanel::_title>(),
        Handler<&PoolPanel::OnClick_Toggle>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<PoolPanel>("PoolPanel");

}
