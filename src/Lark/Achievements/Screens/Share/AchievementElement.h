#pragma once

#include "Core/Error.h"
#include "Lark/Achievements/Model/Achievement.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Image;
class Label;
class Mask;
class UIGradient;

}

namespace Lark::Achievements {

// One level of an achievement as a picture to share.
class AchievementElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    // Fails and changes nothing when the achievement has no such level.
    [[nodiscard]] ErrorPtr Setup(Achievement const& achievement, int level);
    void SetMask(bool isEnabled); // Of the rounded corners.

private:
    Handle<Stage::Mask> _cornerMask;
    Handle<Stage::UIGradient> _background;
    Handle<Stage::Image> _icon;
    Handle<Stage::Label> _level;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _description;
    Handle<Stage::Label> _rarity;
};

}
