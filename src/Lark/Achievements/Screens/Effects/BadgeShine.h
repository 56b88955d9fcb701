#pragma once

#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Achievements {

// A band of light that sweeps over a badge again and again. Badges with the same root share one sweep across it.
class BadgeShine final : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetRoot(Stage::Node* root) { _root = root; }
    void SetDurationFactor(float factor);
    void SetWidth(float share) { _width = share; } // Of the root's width.
    void Restart();
    void Stop();

private:
    void Show(float share);
    void OnDisable() override { Stop(); }

    Handle<Stage::Node> _band;
    float _duration = 1;

    Handle<Stage::Node> _root;
    float _durationFactor = 1;
    float _width = 0.1f;
    Stage::TweenSlot _sweep;
};

}
