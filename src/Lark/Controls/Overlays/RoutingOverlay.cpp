/*
 * Hides a change of route behind a coloured image. Open creates the overlay and Setup fades the
 * image in; when that is complete, OnFadeInComplete navigates, holds the image for a while, fades
 * it out and releases the overlay. Both fades share the _fade slot, one after the other.
 */
#include "Lark/Controls/Overlays/RoutingOverlay.h"

#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

void RoutingOverlay::Open(std::string const& route, Color const& fadeColor)
{
    // Without a canvas or an overlay the call does nothing, and the route isn't opened either.
    auto const canvas = Shell::AppCanvas::Instance();
    if (auto const overlay = canvas ? canvas->OpenResourceToView<RoutingOverlay>(
                                          "UI/Overlays/RoutingOverlay", /*ignoreStatusBarAndSafeArea=*/true)
                                    : nullptr)
        overlay->Setup(route, fadeColor);
}

void RoutingOverlay::Setup(std::string const& route, Color const& color)
{
    _route = route;
    // Starts fully transparent, so the given colour's own alpha is ignored and the fade runs from
    // 0 to 1.
    _image->SetColor(color.WithAlpha(0));
    _fade = Tweens::Fade(_image.Get(), 1, _fadeInDuration)->SetDelay(_delay)->SetEase(_easeIn)->OnComplete([this] {
        OnFadeInComplete();
    });
}

void RoutingOverlay::OnFadeInComplete()
{
    // An empty route means going back. Navigation waits for the full fade, so the switch of views
    // is covered.
    if (_route.empty())
        Shell::Router::Previous();
    else
        Shell::Router::Next(_route);
    GetNode()->SetAsLastSibling(); // The new view came in front.
    // The hold is the delay before this fade, during which the image still covers the new view.
    _fade = Tweens::Fade(_image.Get(), 0, _fadeOutDuration)
                ->SetDelay(_fadeHoldDuration)
                ->SetEase(_easeOut)
                ->OnComplete([this] { PoolingSystem::Release(this); });
}

MemberTable const& RoutingOverlay::Members()
{
    static auto const table = MemberTable::Of<RoutingOverlay>({
        Field<&RoutingOverlay::_image>(),
        Field<&RoutingOverlay::_fadeInDuration>(),
        Field<&RoutingOverlay::_fadeOutDuration>(),
        Field<&RoutingOverlay::_delay>(),
        Field<&RoutingOverlay::_fadeHoldDuration>(),
        Field<&RoutingOverlay::_easeIn>(),
        Field<&RoutingOverlay::_easeOut>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<RoutingOverlay>("RoutingOverlay");

}
