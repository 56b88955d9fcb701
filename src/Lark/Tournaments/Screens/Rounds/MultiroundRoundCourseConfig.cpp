#include "Lark/Tournaments/Screens/Rounds/MultiroundRoundCourseConfig.h"

#include "Core/TaskUtils.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Setup/Screens/Round/CourseSetupBlocks.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Tournaments/Screens/Rounds/MultiroundCourseConfigHoles.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

using Maps::LocationService;
using Texts::Outside;

void MultiroundRoundCourseConfig::Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round)
{
    auto const course = game->GetCourseById(round->CourseId());
    _courseId = course ? course->Id : 0;
    _courseName->SetText(course ? Outside(course->Name) : "-");
    _clubName->SetText(course ? Outside(course->ClubName) : "");
    if (_course && _course->CourseId != _courseId)
        _course = nullptr;
    ShowCatalogueCourse();
    if (course && !_course)
        TaskUtils::Forget(FetchCourse(_courseId));
    _teeboxes->Setup(game, round);
    _holes->Setup(round);
}

Task<> MultiroundRoundCourseConfig::FetchCourse(int64_t courseId)
{
    auto const course = co_await Services::Need<Courses::CourseAPI>().FetchById(courseId);
    if (course.HasError() || courseId != _courseId)
        co_return;
    _course = course.Value();
    ShowCatalogueCourse();
}

void MultiroundRoundCourseConfig::ShowCatalogueCourse()
{
    auto const& location = Services::Need<LocationService>();
    bool const hasDistance =
        _course && _course->Geolocation.IsValid() && location.IsEnabledByUser && location.HasLocation();
    _location->SetText(_course ? Outside(_course->GetLocationString(/*includeState=*/false)) : "");
    _distanceBackground->SetActive(hasDistance);
    if (!_course)
        return;
    _courseName->SetText(Outside(_course->CourseName));
    _clubName->SetText(Outside(_course->ClubName));
    if (hasDistance)
        _distance->SetText(
            Shell::UserUnits::MetersToDistance(_course->DistanceTo(location.CurrentLocation().AsGeolocation()),
                Services::Need<Shell::CurrentUser>().Units.UseMetric()));
}

void MultiroundRoundCourseConfig::OnEnable()
{
    if (auto const location = Services::Get<LocationService>()) {
        location->Register(this);
        _locationChanged = location->OnLocationChanged.Add([this](auto const&) { ShowCatalogueCourse(); });
    }
}

void MultiroundRoundCourseConfig::OnDisable()
{
    _locationChanged.End();
    if (auto const location = Services::Get<LocationService>())
        location->Unregister(this);
}

void MultiroundRoundCourseConfig::OnClick_SelectCourse() { Shell::Router::Next("/selectcourse"); }

MemberTable const& MultiroundRoundCourseConfig::Members()
{
    static auto const table = MemberTable::Of<MultiroundRoundCourseConfig>({
        Field<&MultiroundRoundCourseConfig::_courseName>(),
        Field<&MultiroundRoundCourseConfig::_clubName>(),
        Field<&MultiroundRoundCourseConfig::_location>(),
        Field<&MultiroundRoundCourseConfig::_distance>(),
        Field<&MultiroundRoundCourseConfig::_distanceBackground>(),
        Field<&MultiroundRoundCourseConfig::_teeboxes>(),
        Field<&MultiroundRoundCourseConfig::_holes>(),
        Handler<&MultiroundRoundCourseConfig::OnClick_SelectCourse>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<MultiroundRoundCourseConfig>("MultiroundRoundCourseConfig");

}
