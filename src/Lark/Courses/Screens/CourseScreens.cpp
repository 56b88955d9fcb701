/*
 * Gives the course screens one way to report errors, toggle marks and navigate. Both toggles
 * follow the same path: haptic feedback, a look at the present state, a request for the opposite,
 * and then ShowError with the result, which does nothing if there is no error.
 */
#include "Lark/Courses/Screens/CourseScreens.h"

#include "Core/Format.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Base/Services.h"
#include "Lark/Courses/Services/UserCoursesAPI.h"
#include "Lark/Shell/DeviceManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"

namespace Lark::Courses::CourseScreens {

bool ShowError(ErrorPtr const& error, std::string_view source)
{
    if (!error)
        return false;
    // A source that was set closer to the failure is kept. The caller's name still goes into the
    // log line.
    if (error->Source.empty())
        error->Source = source;
    error->DebugLog(std::string(source) + ": ");
    Analytics::LogError(error);
    Shell::PopupManager::Error(error);
    return true;
}

void PlayHaptic() { Services::Need<Shell::DeviceManager>().SetHaptic(Shell::HapticType::Light); }

Task<> ToggleTag(int64_t courseId, CourseTag tag)
{
    PlayHaptic();
    // Has to be read before the request is made, since the request itself changes the mark.
    bool const isSet = UserCoursesAPI::GetCurrentUserCourseInfo(courseId).HasTag(tag);
    auto request = isSet ? UserCoursesAPI::RemoveTag(courseId, tag) : UserCoursesAPI::SetTag(courseId, tag);
    auto const error = co_await request;
    ShowError(error, "CourseScreens::ToggleTag");
}

Task<> ToggleFavorite(int64_t courseId)
{
    PlayHaptic();
    auto const error = co_await UserCoursesAPI::SetCurrentUserFavorite(courseId, !UserCoursesAPI::IsFavorite(courseId));
    ShowError(error, "CourseScreens::ToggleFavorite");
}

void OpenCourse(int64_t courseId) { Shell::Router::Next(Format::Text("/courses/show/{0}", courseId)); }

void OpenReviews(int64_t courseId) { Shell::Router::Next(Format::Text("/courses/{0}/reviews/courseview", courseId)); }

}
