#include "Lark/Maps/Screens/Hole/GreenCircles.h"

#include "Lark/Maps/Screens/MapUtils.h"
#include "Stage/Drawing/Shapes.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Maps {

using namespace Stage;

namespace {

constexpr float Spacing = 10; // Metres.
constexpr float MinRoomForLabel = 48;
constexpr float LineWidth = 5;
constexpr int DashesOfFirstRing = 12;

}

void GreenCircles::SetScale(float unitsPerMetre)
{
    if (std::exchange(_unitsPerMetre, unitsPerMetre) != unitsPerMetre)
        MarkMeshDirty();
    float metres = 0;
    for (auto const& label : _distances) {
        metres += Spacing;
        label->SetText(MapUtils::DistanceText(metres));
        label->GetNode()->SetLocalPosition({metres * unitsPerMetre, 0});
        label->GetNode()->SetActive(Spacing * unitsPerMetre >= MinRoomForLabel);
    }
}

void GreenCircles::BuildMesh(Mesh& mesh, float pixelsPerUnit)
{
    Shapes::UsePlainColor(mesh);
    for (int ring = 1; ring <= std::ssize(_distances); ++ring) {
        float const radius = float(ring) * Spacing * _unitsPerMetre + LineWidth / 2;
        float const step = 360.f / float(ring * DashesOfFirstRing);
        for (int dash = 0; dash < ring * DashesOfFirstRing; ++dash) {
            float const start = (float(dash) + 0.2f) * step;
            bool const isUnderLabel = std::abs(start + 0.3f * step - 90) < step;
            if (!isUnderLabel)
                Shapes::AddArc(mesh, {}, radius, LineWidth, start, 0.6f * step, /*hasRoundEnds=*/false, pixelsPerUnit,
                    VertexColor());
        }
    }
}

MemberTable const& GreenCircles::Members()
{
    static auto const table = MemberTable::Of<GreenCircles, Graphic>({Field<&GreenCircles::_distances>()});
    return table;
}

static ComponentType const Registered = ComponentType::Add<GreenCircles>("GreenCircles");

}
