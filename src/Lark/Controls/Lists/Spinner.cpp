/*
 * Drives two loading indicators. One checks on each update how far its parent has been pulled
 * down, and turns its graphic while that exceeds a threshold. The other reveals extra nodes when
 * it is enabled, at once or after a delay, and hides them when disabled.
 */
#include "Lark/Controls/Lists/Spinner.h"

#include "Core/MemberTable.h"
#include "Stage/ComponentExtensions.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/Scene.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

// ---- Spinner

void Spinner::OnStart()
{
    _image = Handle<Graphic>(GetComponent<Graphic>());
    // Matches the initial _rotate of false, so nothing shows before the first pull.
    ComponentExtensions::SetEnabled(_image, false);
}

bool Spinner::IsPulled() const
{
    // Pulling down makes the parent's y negative. With a threshold of 150, -150 isn't enough but
    // -151 is.
    auto const parent = GetNode()->Parent();
    if (!parent || parent->AnchoredPosition().Y >= -_threshold)
        return false;
    auto const canvas = GetNode()->GetComponentInParent<Canvas>();
    return canvas && canvas->IsEnabled();
}

void Spinner::OnUpdate()
{
    if (std::exchange(_rotate, IsPulled()) != _rotate)
        ComponentExtensions::SetEnabled(_image, _rotate);
    // Scaled by the frame time to turn at an even speed: at -300, a frame of 0.02 seconds turns it
    // by -6 degrees.
    if (_rotate)
        GetNode()->SetRotation(GetNode()->EulerAngles().Z + _rotateSpeed * GetScene().GameDelta());
}

MemberTable const& Spinner::Members()
{
    static auto const table = MemberTable::Of<Spinner>({
        Field<&Spinner::_threshold>(),
        Field<&Spinner::_rotateSpeed>(),
    });
    return table;
}

// ---- LoadingSpinnerComponent

void LoadingSpinnerComponent::OnEnable()
{
    bool const isLate = _delayBeforeShowingExtraElements > 0;
    // With a delay the elements are hidden first, as they may have been active in the template.
    SceneNodeExtensions::SetActiveIfNeeded(_extraElements, !isLate);
    if (isLate && !_extraElements.empty()) {
        ComponentExtensions::RunActionAfter(this, TimeSpan::FromSeconds(_delayBeforeShowingExtraElements),
            [this] { SceneNodeExtensions::SetActiveIfNeeded(_extraElements, true); });
    }
}

void LoadingSpinnerComponent::OnDisable()
{
    SceneNodeExtensions::SetActiveIfNeeded(_extraElements, false);
    // Keeps a delay that is still running from showing the elements after they were hidden.
    StopRoutines();
}

MemberTable const& LoadingSpinnerComponent::Members()
{
    static auto const table = MemberTable::Of<LoadingSpinnerComponent>({
        Field<&LoadingSpinnerComponent::_extraElements>(),
        Field<&LoadingSpinnerComponent::_delayBeforeShowingExtraElements>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<Spinner>("Spinner"),
    ComponentType::Add<LoadingSpinnerComponent>("LoadingSpinnerComponent"),
};

}
