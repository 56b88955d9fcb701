#include "Lark/Courses/Start.h"

#include "Lark/Base/AppConfig.h"
#include "Lark/Courses/Services/ClubAPI.h"
#include "Lark/Courses/Services/CountryAPI.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Courses/Services/UserCoursesAPI.h"
#include "Lark/Shell/AppManager.h"
#include "Lark/Storage/AppData.h"

namespace Lark::Courses {

void Start(Shell::Startup& app)
{
    app.AddReset(ClubAPI::ResetAll);
    app.AddReset(UserCoursesAPI::ResetAll);
    app.Add<CountryAPI>(Services::Need<Storage::AppData>(), TimeSpan::FromMilliseconds(500));
    auto& courses =
        app.Add<CourseAPI>(Services::Need<AppConfig>(), 15, 10000, TimeSpan::FromMinutes(5), TimeSpan::FromSeconds(30));
    app.AfterLoading([&] { courses.StartService(); });

    auto& manager = Services::Need<Shell::AppManager>();
    manager.AddLoader([](int64_t, bool fullRefresh) -> Task<> {
        if (fullRefresh)
            (void)co_await UserCoursesAPI::FetchCurrentUserCourseInfos();
    });
}

}
