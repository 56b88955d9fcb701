#pragma once

#include <functional>

#include "Lark/Achievements/Model/Achievement.h"
#include "Stage/Component.h"
#include "Stage/Drawing/Sprite.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class Graphic;
class Image;

}

namespace Lark::Achievements {

class BadgeShine;
class UiParticleScript;

// The badge of one level, as a page of the info screen: UI/Achievements/LevelBadge.
class AchievementIconElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    // The callback gets the badge's page.
    void Setup(Achievement const& achievement, AchievementLevel const& level, bool isCurrentUser,
        std::function<void(int)> onClick);
    void PlayAnimation(std::function<void()> whenFinished); // Turns into the collected badge.
    void AnimateIn(bool fromLeft);
    void TuneShine(int badgeCount);

private:
    void OnClick_Badge();
    void OnDisable() override;
    void Reveal();

    Handle<Stage::Node> _animParent;
    Handle<Stage::Image> _image;
    Handle<BadgeShine> _shine;
    Handle<Stage::Graphic> _flash;
    Handle<UiParticleScript> _exploParticle;
    float _flashDuration = 0.7f;

    Stage::SpritePtr _chipSprite;
    std::function<void(int)> _onClick;
    Stage::TweenSlot _collectionAnimation;
    Stage::TweenSlot _flashing;
    Stage::TweenSlot _slide;
};

}
