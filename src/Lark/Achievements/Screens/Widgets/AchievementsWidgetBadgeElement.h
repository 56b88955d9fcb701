/*
 * Declares a stage component that holds handles to an icon image and a chip node, and is given its
 * achievement through Setup.
 */
#pragma once

#include "Lark/Achievements/Model/Achievement.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Image;

}

namespace Lark::Achievements {

// A badge of the achievements widget: UI/Achievements/WidgetBadge.
class AchievementsWidgetBadgeElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Achievement const& achievement, bool isCurrentUser);

private:
    Handle<Stage::Image> _iconImage;
    Handle<Stage::Node> _newChipNode;
};

}
