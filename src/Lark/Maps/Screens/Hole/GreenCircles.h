#pragma once

#include <vector>

#include "Stage/Drawing/Graphic.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Maps {

// Dashed rings around its node, ten metres apart: one for each label.
class GreenCircles final : public Stage::Graphic {
public:
    static MemberTable const& Members();

    static constexpr float ClearScale = 6; // Units per metre at which the distances stand clear of each other.

    GreenCircles() { ReachesFar = true; }
    void SetScale(float unitsPerMetre);

protected:
    void BuildMesh(Stage::Mesh& mesh, float pixelsPerUnit) override;

private:
    std::vector<Handle<Stage::Label>> _distances;
    float _unitsPerMetre = 0;
};

}
