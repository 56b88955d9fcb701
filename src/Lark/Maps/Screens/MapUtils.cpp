/*
 * Turns pairs of map positions into camera headings, zoom steps and line placement, and metres
 * into text in the golfer's units. The functions keep no state of their own, so the screens can
 * call them in any order.
 */
#include "Lark/Maps/Screens/MapUtils.h"

#include <numbers>

#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Display/DisplayManager.h"
#include "Stage/Node.h"

namespace Lark::Maps::MapUtils {

using Stage::Vec2;

namespace {

constexpr double Radian = std::numbers::pi / 180;

float Degrees(double y, double x) { return float(std::atan2(y, x) / Radian); }

}

float GetBearing(Vec2 from, Vec2 to)
{
    auto const start = Mercator::Of(from);
    auto const end = Mercator::Of(to).Near(start);
    // An end towards +X gives 0 + 90 = 90, one towards -Y gives -90 + 90 = 0. The result runs from
    // -90 to 270 and is not wrapped.
    return Degrees(end.Y - start.Y, end.X - start.X) + 90;
}

float GetCameraRotation(Vec2 from, Vec2 to)
{
    return GetBearing(from, to) - Degrees(Shell::DisplayManager::Width(), Shell::DisplayManager::Height());
}

float GetScaleMultiplier(float latitude) { return float(2 * std::cos(latitude * Radian)); }

int GetZoomOffsetForHole(Vec2 start, Vec2 end, bool closer)
{
    // 400 m at 60 degrees stays 400 and gives 0. With closer it becomes 120, which is below both
    // 300 and 140, and gives 2.
    double const size = MapDistance(start, end) / GetScaleMultiplier(end.Y) * (closer ? 0.3 : 1);
    return (size < 300) + (size < 140) - (size > 1000) - (size > 2000);
}

Shell::UserUnits const& Units() { return Services::Need<Shell::CurrentUser>().Units; }

std::string DistanceText(double metres)
{
    return Units().DistanceToYardsOrMeters(float(metres), /*includeUnit=*/false);
}

std::string UnitText(double metres)
{
    return metres > Shell::UserUnits::DistanceToShowMilesAndKilometers ? "" : Units().UsedUnitSystemAsString();
}

std::string DistanceWithUnit(double metres)
{
    auto const unit = UnitText(metres);
    return unit.empty() ? DistanceText(metres) : DistanceText(metres) + " " + unit;
}

std::string GpsToggleText(bool isOn) { return isOn ? "<color=#1AA85D>ON" : "<color=#FF001F>OFF"; }

void StretchLine(Stage::Node& line, Vec2 from, Vec2 to)
{
    line.SetLocalPosition(from);
    line.SetRotation(Degrees(to.Y - from.Y, to.X - from.X));
    line.SetWidth((to - from).Length());
}

}
