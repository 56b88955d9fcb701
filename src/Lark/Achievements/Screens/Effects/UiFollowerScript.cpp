/*
 * Places a node where its placeholder is, but no higher than a line, and hands the node's height
 * back to the placeholder's layout element. The node can so stay put while the content scrolls on,
 * and its gap in the content remains.
 */
#include <algorithm>

#include "Stage/Follower.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Achievements {

using namespace Stage;

// Keeps a node on its placeholder in scrolled content, and pins it at a line once the placeholder has passed that.
class UiFollowerScript final : public Follower {
public:
    static MemberTable const& Members();

private:
    void Follow() override
    {
        auto const place = _followThis->WorldPosition();
        // The smaller Y wins: with the line at 500, a placeholder at 300 is followed, while one at
        // 620 leaves the node at 500.
        _targetRectTransform->SetWorldPosition({place.X, std::min(place.Y, _maxPosition->WorldPosition().Y)});
        // Set on each call, so the gap keeps up when the node's height changes.
        _followThisLayoutElement->SetGiven(/*axis=*/1, _targetRectTransform->Height());
    }

    Handle<Node> _followThis;
    Handle<LayoutElement> _followThisLayoutElement;
    Handle<Node> _maxPosition;
    Handle<Node> _targetRectTransform;
};

MemberTable const& UiFollowerScript::Members()
{
    static auto const table = MemberTable::Of<UiFollowerScript>({
        Field<&UiFollowerScript::_followThis>(),
        Field<&UiFollowerScript::_followThisLayoutElement>(),
        Field<&UiFollowerScript::_maxPosition>(),
        Field<&UiFollowerScript::_targetRectTransform>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<UiFollowerScript>("UiFollowerScript");

}
