#pragma once

#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Controls {

// A placeholder for content that is loading. It fades out when the content arrives.
class SkeletonLoader : public Stage::Component {
public:
    static MemberTable const& Members();

    void Show();
    void Hide();

private:
    void Finish();

    Handle<Stage::Node> _visualParent;
    Handle<Stage::CanvasGroup> _canvasGroup;
    float _fadeOutDuration = 0.5f;
    Stage::Ease _fadeoutEase = Stage::Ease::OutCubic;
    Stage::TweenSlot _fade;
};

}
