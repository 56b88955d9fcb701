/*
 * Keeps nodes clear of the screen's insets. Enabling a component or a change of the safe area
 * marks its node for a layout rebuild; SetLayoutVertical then asks how far the surrounding page is
 * covered, and SetInsets applies the difference from the insets it applied last.
 */
#include "Lark/Controls/Layout/SafeEdges.h"

#include <algorithm>
#include <utility>

#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Display/DisplayManager.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;
using Shell::DisplayManager;

namespace {

constexpr float LowestStatusBar = 74;

DisplayManager::SafeAreaStruct InsetsAround(Node const* node)
{
    auto const page = FindPage(node);
    return page ? DisplayManager::GetCoverOf(*page) : DisplayManager::SafeAreaStruct();
}

}

Node const* FindPage(Node const* node)
{
    // Climbs to the direct child of the AppCanvas. Outside a canvas the result is null, which
    // InsetsAround turns into zero insets. The node passed in must not be null.
    while (node->Parent() && !node->Parent()->GetComponent<Shell::AppCanvas>())
        node = node->Parent();
    return node->Parent() ? node : nullptr;
}

void SafeEdge::OnEnable()
{
    _safeAreaChange = DisplayManager::OnSafeAreaChanged.Add([this](Rect) { Layout::MarkForRebuild(GetNode()); });
    Layout::MarkForRebuild(GetNode());
}

void SafeEdge::SetInsets(float top, float bottom)
{
    auto const node = GetNode();
    // Works with differences, so repeated layouts do not add up: a top inset going from 20 to 44
    // shifts by 24, and the same 44 again by 0.
    Vec2 const down{0, top - std::exchange(_top, top)};
    Vec2 const up{0, bottom - std::exchange(_bottom, bottom)};
    if (node->AnchorMin().Y == node->AnchorMax().Y) {
        node->SetAnchoredPosition(node->AnchoredPosition() + up - down);
    } else {
        node->SetOffsetMin(node->OffsetMin() + up);
        node->SetOffsetMax(node->OffsetMax() - down);
    }
}

void SafeBottom::SetLayoutVertical() { SetInsets(0, InsetsAround(GetNode()).Bottom); }
void SafeTop::SetLayoutVertical() { SetInsets(std::max(0.f, InsetsAround(GetNode()).Top - LowestStatusBar), 0); }

static ComponentType const Registered[] = {
    ComponentType::Add<SafeBottom>("SafeBottom"),
    ComponentType::Add<SafeTop>("SafeTop"),
};

}
