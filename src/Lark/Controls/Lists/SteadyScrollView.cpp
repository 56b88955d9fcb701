#include <cmath>

#include "Stage/Controls/ScrollView.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

// Once the page is scrolled, the section in the middle of the view stays where it is, however those above it grow or
// shrink.
class SteadyScrollView final : public ScrollView {
public:
    static MemberTable const& Members()
    {
        static auto const table =
            MemberTable::Of<SteadyScrollView, ScrollView>({Field<&SteadyScrollView::_sections>()});
        return table;
    }

private:
    void OnAfterLayout() override
    {
        if (_anchor && Content->AnchoredPosition().Y > 0)
            ShiftContent({0, DepthOf(*_anchor) - _anchorDepth});
        float const middle = Content->AnchoredPosition().Y + ViewNode()->Height() / 2;
        _anchor = {};
        for (auto const& section : _sections->Children()) {
            if (section->IsSelfActive() && section->Height() > 0 && DepthOf(*section) <= middle) {
                _anchor = section.get();
                _anchorDepth = DepthOf(*section);
            }
        }
        ScrollView::OnAfterLayout();
    }

    // Of its top, below that of the content. Whole units, so that rounding moves nothing.
    float DepthOf(Node const& section) const
    {
        return std::round(Content->LocalRect().Max().Y - Content->ToLocal(section.WorldRect().Max()).Y);
    }

    Handle<Node> _sections; // Their parent, somewhere in the content.

    Handle<Node> _anchor;
    float _anchorDepth = 0;
};

static auto const Registered = ComponentType::Add<SteadyScrollView>("SteadyScrollView");

}
