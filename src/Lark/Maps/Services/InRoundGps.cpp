#include "Lark/Maps/Services/InRoundGps.h"

#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Maps/Model/Mercator.h"
#include "Lark/Maps/Services/LocationService.h"

namespace Lark::Maps::InRoundGps {

using namespace GameSession;

namespace {

constexpr double MaxDistanceToTrackUser = 1000; // Metres.

}

bool IsEnabled() { return Services::Need<GameService>().IsGpsEnabled(); }

void SetEnabled(bool isEnabled) { Services::Need<GameService>().SetIsGpsEnabled(isEnabled); }

std::optional<Stage::Vec2> Fix()
{
    auto const& location = Services::Need<LocationService>();
    if (!IsEnabled() || !location.HasLocation())
        return std::nullopt;
    return location.CurrentLocation().LocationVector;
}

std::optional<Stage::Vec2> FixNear(Courses::CourseHole const& hole)
{
    auto const fix = Fix();
    bool const isNear =
        fix && hole.FairwayGps && MapDistance(*fix, hole.FairwayGps->Teebox.AsVector2()) < MaxDistanceToTrackUser;
    return isNear ? fix : std::nullopt;
}

Courses::CourseHole CurrentHole()
{
    auto const course = GameManager::Current()->GetCourseByRoundId(GameManager::CurrentRoundId());
    return course ? course->GetHole(GameManager::CurrentHole()) : Courses::CourseHole();
}

}
