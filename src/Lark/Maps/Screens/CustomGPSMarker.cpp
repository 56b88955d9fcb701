/*
 * Shows an icon for a course or a count for a cluster, and passes a tap with the item in Marker to
 * the CourseMarkerGenerator among its parents. The generator sets Marker when it takes the visual
 * from the pool and clears it on release.
 */
#include "Lark/Maps/Screens/CustomGPSMarker.h"

#include "Lark/Maps/Screens/CourseMarkerGenerator.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Maps {

using namespace Stage;

void CustomGPSMarker::ShowPin(std::string_view icon, Color const& color)
{
    _background->SetColor(color);
    _textField->SetIcon(icon);
}

void CustomGPSMarker::ShowCount(int count, Color const& color)
{
    constexpr int MaxCountInFullSize = 999;
    _background->SetColor(color);
    _textField->SetColor(color);
    _textField->SetText(std::to_string(count));
    // Set in both cases, since a pooled bubble may still be scaled down from an earlier count of
    // 1000 or more.
    _textField->GetNode()->SetLocalScale(count > MaxCountInFullSize ? 0.68f : 1);
}

void CustomGPSMarker::OnClick()
{
    if (Marker)
        GetNode()->GetComponentInParent<CourseMarkerGenerator>()->MarkerClicked(*Marker);
}

MemberTable const& CustomGPSMarker::Members()
{
    static auto const table = MemberTable::Of<CustomGPSMarker>({
        Field<&CustomGPSMarker::_background>(),
        Field<&CustomGPSMarker::_textField>(),
        Handler<&CustomGPSMarker::OnClick>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<CustomGPSMarker>("CustomGPSMarker");

}
