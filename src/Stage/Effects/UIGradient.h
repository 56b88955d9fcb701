#pragma once

#include <optional>

#include "Stage/Drawing/Gradient.h"
#include "Stage/Drawing/Graphic.h"

namespace Lark::Stage {

// Multiplies the colours of its node's graphics by a gradient: from EndColor at the bottom to StartColor at the top, or
// at 90 degrees from left to right.
class UIGradient : public MeshEffect {
public:
    static MemberTable const& Members();

    Color StartColor;
    Color EndColor;
    float Angle = 0;
    float Center = 0.5f; // What the gradient turns about, in fractions of the rectangle.

    // Replaces what is given.
    void ApplyChanges(std::optional<Color> newStartColor = {}, std::optional<Color> newEndColor = {},
        std::optional<float> newAngle = {}, std::optional<float> newCenter = {});

    void ModifyMesh(Mesh& mesh, Graphic const& graphic) override;
};

namespace GradientLerp {

// Both gradients at eight places, mixed. Needs no memory, so it may be done every frame.
Gradient Lerp(Gradient const& a, Gradient const& b, float t);

}

}
