/*
 * Before each draw, stretches the node over the screen and has the app canvas move its bars behind
 * the branch that the node is in. Both are checked every time, since parents may move or change
 * size in between. Disabling ends this and sends the enclosing view behind its siblings.
 */
#include "Lark/Shell/Display/ScreenCover.h"

#include "Core/MainLoop.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Shell {

using namespace Stage;

namespace {

constexpr float Tolerance = 0.01f; // Units. Rounding alone must not ask for another frame.

}

void ScreenCover::OnEnable()
{
    _beforeDraw = GetScene().OnBeforeDraw.Add([this] {
        FitScreen();
        CoverBars();
    });
}

void ScreenCover::OnDisable()
{
    _beforeDraw.End();
    // A view belongs behind the bars. Posted, since the tree may be in the middle of a change.
    if (Handle<ViewBase> const view(GetNode()->GetComponentInParent<ViewBase>()); view) {
        MainLoop::Post([view] {
            // The view may have gone by the time that this runs, so the handle is tested again.
            if (view)
                view->GetNode()->SetAsFirstSibling();
        });
    }
}

void ScreenCover::FitScreen()
{
    auto const node = GetNode();
    auto const parent = node->Parent();
    if (!parent)
        return;
    auto const screen = GetScene().Screen();
    auto const rect = parent->LocalRect();
    // Offsets count from the parent's own corners. If the parent's left edge is 50 units to the
    // right of the screen's, min.X is -50.
    auto const min = parent->ToLocal({0, 0}) - Vec2{rect.Left(), rect.Bottom()};
    auto const max = parent->ToLocal({float(screen.Width), float(screen.Height)}) - Vec2{rect.Right(), rect.Top()};
    if ((min - node->OffsetMin()).Length() > Tolerance || (max - node->OffsetMax()).Length() > Tolerance) {
        node->SetOffsetMin(min);
        node->SetOffsetMax(max);
    }
}

void ScreenCover::CoverBars()
{
    auto const canvas = AppCanvas::Instance();
    if (!canvas)
        return;
    // Climbs to the ancestor directly below the app canvas, which is the one to hand over. A
    // disabled canvas on the way ends the climb, and without such an ancestor the bars stay where
    // they are.
    for (auto node = GetNode(); node; node = node->Parent()) {
        if (node->OwnCanvas() && !node->OwnCanvas()->IsEnabled())
            return; // In a view that has been left.
        if (node->Parent() == canvas->GetNode())
            return canvas->MoveBarsBehind(node);
    }
}

static ComponentType const Registered = ComponentType::Add<ScreenCover>("ScreenCover");

}
