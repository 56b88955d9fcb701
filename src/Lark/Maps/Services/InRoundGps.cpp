/*
 * Decides whether the golfer's position is good enough to measure a hole from, and finds the hole
 * being played. The choice to use GPS is kept by GameService and the position by LocationService,
 * so nothing is stored here and each call gives the present state.
 */
#include "Lark/Maps/Services/InRoundGps.h"

#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Maps/Model/Mercator.h"
#include "Lark/Maps/Services/LocationService.h"

namespace Lark::Maps::InRoundGps {

using namespace GameSession;

namespace {

constexpr double MaxDistanceToTrackUser = 1000; // Metres, as is the next.
constexpr float WorstAccuracy = 100; // The phone's network alone knows a place only roughly.

}

bool IsEnabled() { return Services::Need<GameService>().IsGpsEnabled(); }

void SetEnabled(bool isEnabled) { Services::Need<GameService>().SetIsGpsEnabled(isEnabled); }

std::optional<Stage::Vec2> FixNear(Courses::CourseHole const& hole)
{
    auto const& location = Services::Need<LocationService>();
    // HasLocation is needed as well as the accuracy, which keeps its last value after the receiver
    // stops. The test for coordinates must precede the dereference below.
    if (!IsEnabled() || !location.HasLocation() || location.CurrentAccuracy().X > WorstAccuracy || !hole.FairwayGps)
        return std::nullopt;
    auto const fix = location.CurrentLocation().LocationVector;
    auto const& [green, tee, _] = *hole.FairwayGps;
    // Measured from the tee, or from the green where the tee is invalid. At exactly 1000 metres
    // the fix is already refused.
    bool const isNear = MapDistance(fix, (tee.IsValid() ? tee : green).AsVector2()) < MaxDistanceToTrackUser;
    return isNear ? std::optional(fix) : std::nullopt;
}

Courses::CourseHole CurrentHole()
{
    auto const course = GameManager::Current()->GetCourseByRoundId(GameManager::CurrentRoundId());
    // A round without a course gives an empty hole, which has no coordinates and so no fix.
    return course ? course->GetHole(GameManager::CurrentHole()) : Courses::CourseHole();
}

}
