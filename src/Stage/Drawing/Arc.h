#pragma once

#include "Stage/Drawing/Graphic.h"

namespace Lark::Stage {

// A part of a ring: progress around an avatar, dials, spinners. It touches the edges of its node's rectangle.
class Arc : public Graphic {
public:
    static MemberTable const& Members();

    float Thickness() const { return _thickness; }
    void SetThickness(float thickness);
    // 0 degrees is at the top; positive sweeps run clockwise.
    float StartDegrees() const { return _start; }
    void SetStartDegrees(float degrees);
    float SweepDegrees() const { return _sweep; } // Of the full arc.
    void SetSweepDegrees(float degrees);
    float FillAmount() const { return _fillAmount; } // Fraction of the sweep that is drawn.
    void SetFillAmount(float amount);                // Clamped to 0..1.
    bool HasRoundEnds() const { return _hasRoundEnds; }
    void SetRoundEnds(bool hasRoundEnds);

protected:
    void BuildMesh(Mesh& mesh, float pixelsPerUnit) override;

private:
    float _thickness = 12;
    float _start = 0;
    float _sweep = 360;
    float _fillAmount = 1;
    bool _hasRoundEnds = false;
};

}
