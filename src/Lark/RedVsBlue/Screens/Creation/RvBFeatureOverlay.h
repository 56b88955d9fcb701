#pragma once

#include "Stage/Component.h"

namespace Lark::RedVsBlue {

// Explains Red-vs-Blue events, and leads on to making one.
class RvBFeatureOverlay final : public Stage::Component {
public:
    static MemberTable const& Members();

    static void Open();

private:
    void CreateRvBEvent();
    void Close();
};

}
