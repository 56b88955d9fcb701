#pragma once

#include "Core/Task.h"
#include "Lark/Handicaps/Model/HandicapUpdate.h"
#include "Stage/Component.h"
#include "Stage/Drawing/Texture.h"

namespace Lark::Controls {
class UIPagingComponent;
}

namespace Lark::Handicaps {

class HCPUpdateCard;

// The cards of a new index to swipe through, and the button that shares the one in view.
class ShareHCPUpdateElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(HandicapUpdate const& update);

private:
    void OnClick_Share();
    Task<> Share(Stage::TexturePtr picture);

    Handle<Controls::UIPagingComponent> _pager;
    Handle<Stage::Node> _pagingIndicators;
    Handle<HCPUpdateCard> _frontHCPUpdateCard;
    Handle<HCPUpdateCard> _backHCPUpdateCard;
    bool _shareInProgress = false;
};

}
