#include <algorithm>

#include "Lark/Controls/Input/KeyboardScroller.h"
#include "Lark/Shell/Display/DisplayManager.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Stage/Drawing/Redraw.h"
#include "Stage/Input/Input.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Layout/LayoutGroups.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;
using Shell::DisplayManager;

// The panel at the lower edge of a page, with its main button: see Controls/Foot. It is higher by what the phone or the
// keyboard covers of the page, and what stands above ends at its upper edge.
class Foot final : public Component, public Shell::ICanvasListener {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<Foot>({Field<&Foot::_above>().Optional()});
        return table;
    }

private:
    void OnCreate() override { _height = GetNode()->Height(); }
    void OnEnable() override { Fit(); }
    void OnDisable() override { LiftAbove(0); }

    void OnUpdate() override
    {
        if (!IsHidden(*GetNode()))
            FollowPage();
    }

    // Perhaps after this frame's updates.
    void OnCanvasOpen() override
    {
        if (IsActiveAndEnabled())
            FollowPage();
    }
    void OnCanvasClose() override {}

    void FollowPage()
    {
        // The tap that closes the keyboard may be meant for the button, which waits for it.
        if (!GetScene().GetInput().IsHeld() && CoveredOfPage() != _covered)
            Fit();
    }

    void Fit()
    {
        _covered = CoveredOfPage();
        auto const node = GetNode();
        if (node->Parent() && node->Parent()->GetComponent<LayoutGroup>())
            return node->GetOrAddComponent<LayoutElement>()->SetGiven(1, _height + _covered);
        node->SetOffsetMin({node->OffsetMin().X, 0});
        node->SetOffsetMax({node->OffsetMax().X, _height + _covered});
        LiftAbove(_height + _covered);
    }

    void LiftAbove(float bottom)
    {
        if (!_above)
            return;
        if (auto const scroller = _above->GetComponent<KeyboardScroller>())
            scroller->SetRestingBottom(bottom);
        else
            _above->SetOffsetMin({_above->OffsetMin().X, bottom});
    }

    float CoveredOfPage() const
    {
        auto const page = GetNode()->Parent();
        if (!page)
            return 0;
        auto const place = page->WorldRect();
        auto const pixels = std::max(DisplayManager::GetSafeArea().Bottom(), DisplayManager::KeyboardHeight());
        // A page that slides in from below isn't covered any more for that.
        auto const covered = std::max(0.f, pixels - std::max(0.f, place.Bottom()));
        return place.Height > 0 ? covered * page->Height() / place.Height : 0;
    }

    Handle<Node> _above;
    float _height = 0;
    float _covered = 0;
};

static auto const Registered = ComponentType::Add<Foot>("Foot");

}
