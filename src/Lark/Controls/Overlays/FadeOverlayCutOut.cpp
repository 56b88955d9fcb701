/*
 * Draws a very wide border around the node's rectangle, leaving that rectangle as the hole, and
 * fades it together with a list of other graphics. FadeIn activates the node and raises the alpha
 * from zero; FadeOut lowers it and then deactivates the node. Both go through Fade, which replaces
 * the tweens of the call before.
 */
#include "Lark/Controls/Overlays/FadeOverlayCutOut.h"

#include <algorithm>

#include "Core/MemberTable.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Overlays/DimmerImage.h"
#include "Stage/Drawing/Shapes.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

void FadeOverlayCutOut::OnEnable()
{
    Graphic::OnEnable();
    // Takes the colour alone from the manager and keeps the current alpha, so enabling doesn't
    // disturb a fade.
    SetColor(Shell::ColorManager::GetColor(Shell::DimmerImage::DIMMER_COLOR_KEY).WithAlpha(Color().A));
}

void FadeOverlayCutOut::FadeIn(std::function<void()> onComplete)
{
    GetNode()->SetActive(true);
    SetAllAlpha(0);
    Fade(_defaultAlpha);
    // Fade adds the overlay's own tween last, so back() exists even without other images, and the
    // callback runs once.
    _fades.back()->OnComplete(std::move(onComplete));
}

void FadeOverlayCutOut::FadeOut()
{
    Fade(0);
    _fades.back()->OnComplete([this] { ResetAndDisable(); });
}

void FadeOverlayCutOut::ResetAndDisable()
{
    GetNode()->SetActive(false);
    // Restored after hiding, so the jump isn't seen and a later plain activation dims as usual.
    SetAllAlpha(_defaultAlpha);
}

void FadeOverlayCutOut::Fade(float targetAlpha)
{
    for (auto const& fade : _fades)
        fade->Kill();
    _fades.clear();
    for (auto const& image : _cutOutImages) {
        if (image)
            _fades.push_back(Tweens::Fade(image.Get(), targetAlpha, _animationTime));
    }
    _fades.push_back(Tweens::Fade(this, targetAlpha, _animationTime));
}

void FadeOverlayCutOut::SetAllAlpha(float alpha)
{
    for (auto const& image : _cutOutImages) {
        if (image)
            image->SetAlpha(alpha);
    }
    SetAlpha(alpha);
}

void FadeOverlayCutOut::BuildMesh(Mesh& mesh, float pixelsPerUnit)
{
    // A border around the hole, so wide that it covers the screen wherever the hole is.
    constexpr float Reach = 8000;
    Shapes::UsePlainColor(mesh);
    auto const hole = GetNode()->LocalRect();
    // The corner radius is capped at half the shorter side, then widened by the border. A hole of
    // 100 by 60 with _radius 40 gives 30 + 8000 = 8030.
    auto const radius = std::min({_radius, hole.Width / 2, hole.Height / 2}) + Reach;
    Rect const outside{hole.X - Reach, hole.Y - Reach, hole.Width + 2 * Reach, hole.Height + 2 * Reach};
    Shapes::AddBorder(mesh, outside, {radius, radius, radius, radius}, Reach, pixelsPerUnit, VertexColor());
}

MemberTable const& FadeOverlayCutOut::Members()
{
    static auto const table = MemberTable::Of<FadeOverlayCutOut, Graphic>({
        Field<&FadeOverlayCutOut::_cutOutImages>(),
        Field<&FadeOverlayCutOut::_defaultAlpha>(),
        Field<&FadeOverlayCutOut::_animationTime>(),
        Field<&FadeOverlayCutOut::_radius>(),
        Handler<&FadeOverlayCutOut::FadeOut>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<FadeOverlayCutOut>("FadeOverlayCutOut");

}
