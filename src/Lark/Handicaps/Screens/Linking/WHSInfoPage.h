#pragma once

#include "Lark/Handicaps/Model/WHSProvider.h"
#include "Stage/Component.h"

namespace Lark::Handicaps {

// A page of WHSInfoView. Its badge says that the federation takes part in what the page tells of.
class WHSInfoPage final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Init(WHSProvider provider);

private:
    Handle<Stage::Node> _badge;
    bool _isHiddenForLite = false; // A page about the history, which the Finnish federation isn't introduced with.
};

}
