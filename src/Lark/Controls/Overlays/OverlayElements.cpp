/*
 * Closes and opens overlays on a click, with pooled nodes throughout. CloseOverlayElement releases
 * its overlay at once or, if it has a slide animation, when that reports its end.
 * OpenTemplateToCurrentView keeps a handle to the template it opened and releases it on the next
 * click or history update.
 */
#include "Lark/Controls/Overlays/OverlayElements.h"

#include "Lark/Controls/Motion/SlideAnimationComponent.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/RoutingHistory.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

// ---- CloseOverlayElement

void CloseOverlayElement::OnClick_Close()
{
    if (!_slideAnimationComponent) {
        ReleaseToPool();
        return;
    }
    // Removing before adding leaves one subscription however often the user taps during the slide,
    // so the overlay is released once.
    _slideAnimationComponent->OnClose.Remove(this, &CloseOverlayElement::ReleaseToPool);
    _slideAnimationComponent->OnClose.Add(this, &CloseOverlayElement::ReleaseToPool);
    _slideAnimationComponent->Close(/*skipAnimation=*/false);
}

void CloseOverlayElement::ReleaseToPool()
{
    PoolingSystem::Release(OverlayRootObject ? OverlayRootObject.Get() : GetNode());
}

MemberTable const& CloseOverlayElement::Members()
{
    static auto const table = MemberTable::Of<CloseOverlayElement>({
        Field<&CloseOverlayElement::OverlayRootObject>().Optional(),
        Field<&CloseOverlayElement::_slideAnimationComponent>().Optional(),
        Handler<&CloseOverlayElement::OnClick_Close>(),
    });
    return table;
}

// ---- OpenTemplateToCurrentView

void OpenTemplateToCurrentView::OnEnable()
{
    // Listens only while enabled; OnDisable ends the subscription.
    _navigation = Shell::Router::History().OnHistoryUpdated.Add([this](auto const&, bool) { HideTemplate(); });
}

void OpenTemplateToCurrentView::OnPointerClick(PointerEvent&)
{
    // The former template goes first, so one element has at most one open.
    HideTemplate();
    if (auto const canvas = Shell::AppCanvas::Instance())
        _openedTemplate = Handle<Node>(canvas->OpenResourceToView(_resourcePath, _ignoreStatusBar));
}

// The exchange empties the handle before the release, so the same template isn't handed back
// twice.
void OpenTemplateToCurrentView::HideTemplate() { PoolingSystem::Release(std::exchange(_openedTemplate, {})); }

MemberTable const& OpenTemplateToCurrentView::Members()
{
    static auto const table = MemberTable::Of<OpenTemplateToCurrentView>({
        Field<&OpenTemplateToCurrentView::_resourcePath>(),
        Field<&OpenTemplateToCurrentView::_ignoreStatusBar>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<CloseOverlayElement>("CloseOverlayElement"),
    ComponentType::Add<OpenTemplateToCurrentView>("OpenTemplateToCurrentView"),
};

}
