#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Cancellation.h"
#include "Core/DateTime.h"
#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Api/ServerResponse.h"
#include "Lark/Base/Services.h"
#include "Lark/Courses/Model/Course.h"
#include "Lark/Courses/Model/CourseCatalogue.h"
#include "Lark/Storage/Cache.h"

namespace Lark {

class AppConfig;

}

namespace Lark::Courses {

// The catalogue of all courses, which is kept on the device and up to date. It is empty for a moment after the start
// and after a change of the server's environment.
class CourseAPI final : public IAppService, public Trackable {
public:
    enum class Filter { All = 0, Nearest = 1, Played = 2, BucketList = 3 }; // The lists that screens show.

    CourseAPI(
        AppConfig const& appConfig, int courseDataVersion, int fetchLimit, TimeSpan updateRate, TimeSpan errorWaitTime);
    ~CourseAPI() override { StopService(); }

    // Loads what the device has and follows the server's changes from then on.
    void StartService();
    void StopService();

    // These have no scorecards. The list can change at any time: copy it before a co_await.
    std::vector<CoursePtr> const& GetCourseList() const { return _catalogue.GetCourses(); }
    // By the names of course, club, city or country, or by id. All for a blank query.
    std::vector<CoursePtr> Search(std::string_view query) const { return _catalogue.Search(query); }
    CoursePtr GetById(int64_t courseId) const;
    CoursePtr GetByClubId(std::string const& clubId) const; // One of the club's courses.

    // With scorecards. Cached for half an hour. Without a network, as it was last fetched.
    Task<Result<CoursePtr>> FetchById(int64_t courseId);
    // Leaves out those that can't be fetched.
    Task<Result<std::vector<CoursePtr>>> FetchByIds(std::vector<int64_t> courseIds);

    // A page of the catalogue, the first one without a cursor.
    Task<Result<Api::Page<std::vector<CoursePtr>>>> FetchCourses(std::string cursor);

    // Whether lists begin with the nearest course. Kept on the device.
    static bool UseGpsForCourseListing();
    static void SetUseGpsForCourseListing(bool isUsed);

private:
    Task<> Run(CancellationToken token);
    void ClearCache();
    Task<> LoadSavedState(CancellationToken token);
    Task<> SaveState(CancellationToken token);
    bool Apply(Api::Page<std::vector<CoursePtr>> page);
    std::string GetCachePath(int dataVersion) const;

    AppConfig const& _appConfig;
    int _courseDataVersion;
    int _fetchLimit;
    TimeSpan _updateWaitTime;
    TimeSpan _errorWaitTime;
    CourseCatalogue _catalogue;
    bool _isSaved = false;
    Storage::Cache<CoursePtr> _courseCache;
    CancellationSource _run;
    Subscription _serverChanged;
};

}
