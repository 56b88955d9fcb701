/*
 * Keeps a list of owners that are waiting, and shows one overlay for all of them until the list is
 * empty. Show adds an owner; Hide, HideFor and the check in OnLateUpdate remove owners, and
 * UpdateUI applies the result. Input is blocked at once, but the canvas is enabled only in
 * OnLateUpdate, when the start time has passed. The list, the start time and the instance are
 * static, so OnDestroy has to reset them.
 */
#include "Lark/Shell/Overlays/LoadingIndicator.h"

#include <algorithm>

#include "Core/MemberTable.h"
#include "Lark/Shell/Display/PerformanceManager.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/FramePacer.h"
#include "Stage/Scene.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Shell {

using namespace Stage;

LoadingIndicator* LoadingIndicator::Instance()
{
    // Made on first use. OnDestroy empties the handle, so a later Show makes a new one.
    if (!_i)
        _i = Handle<LoadingIndicator>(SceneNodeUtils::InstantiateResource<LoadingIndicator>("LoadingIndicator"));
    return _i.Get();
}

void LoadingIndicator::Show(Trackable const* registeredObject, Options const& options)
{
    // Without an owner the overlay isn't even created, as nothing could hide it again.
    auto const indicator = registeredObject ? Instance() : nullptr;
    if (!indicator)
        return;
    // Only the first owner sets the time; later ones don't move it. At 10 s, ForceShow gives 10.5
    // and its absence gives 10, which the next late update after that moment will act on.
    if (_targetStartTime < 0)
        _targetStartTime = indicator->GetScene().RealTime() + (options.ForceShow ? DefaultGracePeriod : 0);
    // Removing the old entry first keeps one per owner, so a single Hide ends repeated calls of
    // Show. It also renews the page the owner belongs to.
    std::erase_if(_registeredObjects, [=](Owner const& owner) { return owner.Object == registeredObject; });
    _registeredObjects.push_back(
        {registeredObject, Watch(*registeredObject), Handle<ViewBase>(RouteViewController::CurrentView())});
    indicator->UpdateUI(/*isEnabled=*/true, options.PreventInput, options.ShowSpinner, options.ShowBackground);
    indicator->PlaceSpinner(options);
}

void LoadingIndicator::Hide(Trackable const* registeredObject)
{
    // Uses the handle rather than Instance(), so that hiding never creates the overlay.
    auto const indicator = registeredObject ? _i.Get() : nullptr;
    if (!indicator)
        return;
    std::erase_if(_registeredObjects, [=](Owner const& owner) { return owner.Object == registeredObject; });
    // While other owners remain, the empty optionals leave the input block and the background as
    // they are.
    indicator->UpdateUI(!_registeredObjects.empty(), {}, /*showSpinner=*/true, {});
}

void LoadingIndicator::HideFor(ViewBase const* page)
{
    // Only owners registered while this page was the current one are removed. If there were none,
    // the overlay isn't touched.
    bool const isLeft = std::erase_if(_registeredObjects, [=](Owner const& owner) { return owner.Page == page; }) > 0;
    if (isLeft && _i && _registeredObjects.empty())
        _i->UpdateUI(/*isEnabled=*/false, {}, /*showSpinner=*/true, {});
}

void LoadingIndicator::HandleLoadingStateChange(
    Trackable const* registeredObject, bool isLoading, bool /*forceShow*/, bool /*preventInput*/)
{
    // It never takes the screen from the user for that.
    if (isLoading)
        Show(registeredObject);
    else
        Hide(registeredObject);
}

bool LoadingIndicator::IsVisible() { return _i && _i->_canvas->IsEnabled(); }

void LoadingIndicator::OnCreate()
{
    // Must be read before any caller's options move the spinner, since UpdateUI restores it from
    // here.
    _ownPlace = {.CustomAnchorMin = _spinner->AnchorMin(),
        .CustomAnchorMax = _spinner->AnchorMax(),
        .CustomAnchorPivot = _spinner->Pivot()};
    UpdateUI(/*isEnabled=*/false, {}, /*showSpinner=*/true, {});
}

void LoadingIndicator::OnLateUpdate()
{
    if (_registeredObjects.empty())
        return;
    // The list is tested after the erasure, so this branch is taken only when the last owner has
    // died. If others are left, the branches below still run.
    if (std::erase_if(_registeredObjects, [](Owner const& owner) { return !owner.Life.IsAlive(); }) > 0
        && _registeredObjects.empty()) {
        UpdateUI(/*isEnabled=*/false, {}, /*showSpinner=*/true, {});
    } else if (!_canvas->IsEnabled() && GetScene().RealTime() > _targetStartTime) {
        _canvas->SetEnabled(true);
    } else if (!_canvas->IsEnabled()) {
        // Asks for a frame by the time the overlay is due: at 10.2 with a start time of 10.5,
        // within 0.3 s.
        FramePacer::WakeWithin(_targetStartTime - GetScene().RealTime());
    }
}

void LoadingIndicator::OnDestroy()
{
    // The static members outlive this instance; left as they are, they would hand its owners and
    // schedule to the next one.
    _i = {};
    _targetStartTime = -1;
    _registeredObjects.clear();
}

void LoadingIndicator::UpdateUI(
    bool isEnabled, std::optional<bool> preventInput, bool showSpinner, std::optional<bool> showBackground)
{
    auto const performance = Services::Get<PerformanceManager>();
    if (isEnabled) {
        // Once the receiver is on, further owners can't change it. One that allows input therefore
        // doesn't lift the block of another, which lasts until the list is empty.
        if (preventInput && !_raycaster->IsEnabled())
            _raycaster->SetEnabled(*preventInput);
        if (performance)
            performance->RegisterLimiter(this);
    } else {
        _raycaster->SetEnabled(false);
        _canvas->SetEnabled(false);
        _targetStartTime = -1;
        // A caller's anchors last until the overlay goes off, so the next owner finds the
        // template's own.
        PlaceSpinner(_ownPlace);
        if (performance)
            performance->UnregisterLimiter(this);
    }
    if (showBackground)
        _spinner->GetComponent<Graphic>()->SetEnabled(*showBackground);
    _spinner->SetActive(showSpinner && isEnabled);
}

void LoadingIndicator::PlaceSpinner(Options const& options)
{
    if (options.CustomAnchorMin)
        _spinner->SetAnchorMin(*options.CustomAnchorMin);
    if (options.CustomAnchorMax)
        _spinner->SetAnchorMax(*options.CustomAnchorMax);
    if (options.CustomAnchorPivot)
        _spinner->SetPivot(*options.CustomAnchorPivot);
}

MemberTable const& LoadingIndicator::Members()
{
    static auto const table = MemberTable::Of<LoadingIndicator>({
        Field<&LoadingIndicator::_canvas>(),
        Field<&LoadingIndicator::_raycaster>(),
        Field<&LoadingIndicator::_spinner>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<LoadingIndicator>("LoadingIndicator");

}
