#pragma once

#include "Stage/Component.h"
#include "Stage/Drawing/Sprite.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class Graphic;
class Image;

}

namespace Lark::Achievements {

// A badge that grows out of its place, over a dark screen. A tap shrinks it back.
class AchievementInfoViewEnlarged final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Show(Stage::SpritePtr picture, Stage::Vec2 worldPosition, Stage::Vec2 size);
    void Hide();

private:
    void OnClick_Shrink();

    Handle<Stage::Image> _mainImage;
    Handle<Stage::Graphic> _background;
    float _desiredHeightAndWidth = 798;
    float _animDurationIn = 0.18f;
    float _animDurationOut = 0.1f;
    Stage::Color _backgroundTargetColor = Stage::Color::Black();

    Stage::Vec2 _startSize;
    Stage::TweenSlot _animation;
};

}
