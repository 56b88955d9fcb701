/*
 * Shows the request to update, with the status bar cleared while it is up. Open decides by two
 * static flags whether the overlay is still to come, Show picks the elements of the forced or the
 * normal form, and OnClick_Close restores the bar.
 */
#include "Lark/Shell/Prompts/UpdateOverlay.h"

#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/URL.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Shell {

using namespace Stage;

void UpdateOverlay::Open(bool forced)
{
    auto const canvas = Shell::AppCanvas::Instance();
    // After a normal showing Open(false) returns and Open(true) goes on; after a forced one both
    // return.
    bool const isKnown = _wasShown && (_isForcedUpdate || !forced); // "Later" doesn't hold for an update that must be.
    if (isKnown || !canvas)
        return;
    auto const overlay = canvas->OpenResourceToView<UpdateOverlay>("UI/Elements/UpdateOverlay");
    if (!overlay)
        return;
    // Set only once the overlay exists, so an opening that failed can be tried again.
    _wasShown = true;
    overlay->Show(forced);
    if (auto const statusBar = canvas->GetStatusBar()) {
        // Read before the bar is cleared, as this is the colour that closing puts back.
        overlay->_originalStatusBarColor = statusBar->StatusBarColor();
        statusBar->SetStatusBarColor(Color::Clear());
    }
}

void UpdateOverlay::Show(bool isForced)
{
    OverlayBase::Open();
    _isForcedUpdate = isForced;
    SceneNodeExtensions::SetActiveIfNeeded(_forcedElements, isForced);
    SceneNodeExtensions::SetActiveIfNeeded(_normalElements, !isForced);
}

void UpdateOverlay::OnBackNavigationRequested()
{
    if (!_isForcedUpdate)
        OnClick_Close();
}

void UpdateOverlay::OnClick_OpenStore() { Shell::URL::OpenStorePage(); }

void UpdateOverlay::OnClick_Close()
{
    auto const canvas = Shell::AppCanvas::Instance();
    // The colour is empty if there was no status bar at the opening; then nothing is restored.
    if (canvas && canvas->GetStatusBar() && _originalStatusBarColor)
        canvas->GetStatusBar()->SetStatusBarColor(*_originalStatusBarColor);
    Close();
}

MemberTable const& UpdateOverlay::Members()
{
    static auto const table = MemberTable::Of<UpdateOverlay, OverlayBase>({
        Field<&UpdateOverlay::_forcedElements>(),
        Field<&UpdateOverlay::_normalElements>(),
        Handler<&UpdateOverlay::OnClick_OpenStore>(),
        Handler<&UpdateOverlay::OnClick_Close>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<UpdateOverlay>("UpdateOverlay");

}
