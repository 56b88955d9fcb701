/*
 * Opens and closes a menu by changing the height of a mask node between zero and the scaled height
 * of its content, and turns an optional arrow along with it. Every public way in leads to
 * SetState, which either jumps to the end or starts tweens; both ways end in Finish.
 */
#include "Lark/Controls/Layout/DropMenuComponent.h"

#include "Core/EnumNames.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/TransformExtensions.h"
#include "Stage/TweenHelpers.h"

namespace Lark::Controls {

using namespace Stage;

float DropMenuComponent::GetAdjustedContainerHeight() const
{
    return _elementContainer->Height() * _elementContainer->LocalScale().Y;
}

void DropMenuComponent::ForceRebuildContent() { TransformExtensions::ForceRebuildContent(_elementContainer.Get()); }

void DropMenuComponent::SetState(bool isOpen, bool instant)
{
    // Set before anything moves, because Finish reads it to choose the final height.
    IsOpen = isOpen;
    auto const angle = isOpen ? _rotateArrowToAngle : 0;
    if (instant) {
        // Running tweens have to go first, or their next step would overwrite the final values.
        // The arrow's tween belongs to the arrow's node, so it is stopped separately.
        TweenHelpers::Kill(GetNode());
        if (_arrowRect) {
            TweenHelpers::Kill(_arrowRect.Get());
            _arrowRect->SetRotation(angle);
        }
        Finish();
        return;
    }
    if (_arrowRect)
        TweenHelpers::To(
            _arrowRect->EulerAngles().Z, angle, _arrowAnimationDuration, 0,
            [this](float degrees, bool) {
                if (_arrowRect)
                    _arrowRect->SetRotation(degrees);
            },
            _arrowRect.Get());
    // Starts from the present height, so a menu that is reversed halfway doesn't jump. The last
    // step goes through Finish, which measures the content again, and OnLayoutChanged follows
    // OnLayoutChangeCompleted there.
    TweenHelpers::To(
        _contentMaskRect->Height(), isOpen ? GetAdjustedContainerHeight() : 0, isOpen ? _openDuration : _closeDuration,
        0,
        [this](float height, bool isCompleted) {
            if (!isCompleted && _contentMaskRect)
                _contentMaskRect->SetHeight(height);
            else
                Finish();
            OnLayoutChanged();
        },
        GetNode(), isOpen ? _openEase : _closeEase);
}

// The content may have grown on the way.
void DropMenuComponent::Finish()
{
    _contentMaskRect->SetHeight(IsOpen ? GetAdjustedContainerHeight() : 0);
    OnLayoutChangeCompleted();
}

MemberTable const& DropMenuComponent::Members()
{
    static auto const table = MemberTable::Of<DropMenuComponent>({
        Field<&DropMenuComponent::_elementContainer>(),
        Field<&DropMenuComponent::_contentMaskRect>(),
        Field<&DropMenuComponent::_openDuration>(),
        Field<&DropMenuComponent::_closeDuration>(),
        Field<&DropMenuComponent::_openEase>(),
        Field<&DropMenuComponent::_closeEase>(),
        Field<&DropMenuComponent::_arrowRect>().Optional(),
        Field<&DropMenuComponent::_arrowAnimationDuration>(),
        Field<&DropMenuComponent::_rotateArrowToAngle>(),
        Handler<&DropMenuComponent::OnClick_ToggleDropMenu>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<DropMenuComponent>("DropMenuComponent");

}
