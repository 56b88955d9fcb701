#pragma once

#include <functional>

#include "Lark/Achievements/Model/Achievement.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Image;
class Label;
class LayoutElement;

}

namespace Lark::Achievements {

// A page at the head of the list, for an achievement that is new or was collected lately: UI/Achievements/Latest.
class AchievementViewLatestElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    // The achievement has an unlocked level.
    void Setup(Achievement const& achievement, bool isCurrentUser, std::function<void()> onClick);

private:
    void OnClick_Open() { _onClick(); }

    Handle<Stage::Image> _iconImage;
    Handle<Stage::Label> _levelText;
    Handle<Stage::Label> _titleText;
    Handle<Stage::Label> _descriptionText;
    Handle<Stage::Node> _collectButtonContainer;
    Handle<Stage::LayoutElement> _imageLayoutElement;
    float _imageHeightCollected = 518;
    float _imageHeightUncollected = 461;

    std::function<void()> _onClick;
};

}
