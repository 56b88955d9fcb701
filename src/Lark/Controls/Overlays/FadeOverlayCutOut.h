#pragma once

#include <functional>
#include <vector>

#include "Stage/Drawing/Graphic.h"
#include "Stage/TweenSlot.h"

namespace Lark::Controls {

// Dims the whole screen except for a hole: its node's rectangle. Touches reach what shows through the hole only.
class FadeOverlayCutOut : public Stage::Graphic {
public:
    static MemberTable const& Members();

    FadeOverlayCutOut() { ReachesFar = true; }

    float DefaultAlpha() const { return _defaultAlpha; }
    float AnimationTime() const { return _animationTime; }

    void FadeIn(std::function<void()> onComplete = {});
    void FadeOut();
    void ResetAndDisable();
    void Fade(float targetAlpha);

    bool IsHit(Stage::Vec2 worldPoint) const override { return !Graphic::IsHit(worldPoint); }

protected:
    void OnEnable() override;
    void BuildMesh(Stage::Mesh& mesh, float pixelsPerUnit) override;

private:
    void SetAllAlpha(float alpha);

    std::vector<Handle<Stage::Graphic>> _cutOutImages; // Fade with it.
    float _defaultAlpha = 0.6f;
    float _animationTime = 0.24f;
    float _radius = 40; // Of the hole.
    std::vector<Stage::TweenPtr> _fades;
};

}
