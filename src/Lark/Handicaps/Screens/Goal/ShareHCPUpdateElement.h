#pragma once

#include "Core/Task.h"
#include "Lark/Statistics/Model/HandicapUpdate.h"
#include "Stage/Component.h"

namespace Lark::Controls {
class UIPagingComponent;
}

namespace Lark::Handicaps {

class HCPUpdateCard;

// The cards of a new index to swipe through, and the button that shares the one in view.
class ShareHCPUpdateElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Statistics::HandicapUpdate const& update);

private:
    Task<> OnClick_Share();

    Handle<Controls::UIPagingComponent> _pager;
    Handle<Stage::Node> _pagingIndicators;
    Handle<HCPUpdateCard> _frontHCPUpdateCard;
    Handle<HCPUpdateCard> _backHCPUpdateCard;
};

}
