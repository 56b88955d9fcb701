/*
 * Follows the server's catalogue of courses page by page and fetches single courses with their
 * scorecards. StartService begins a Run, which loads the saved catalogue, asks for pages from its
 * cursor on, and saves once the server has no more or fails. The synchronous getters read only
 * that catalogue, while FetchById has a cache and files of its own. Each run has its own
 * cancellation token, and after a wait it checks the token before it touches the catalogue, since
 * a change of server may have started another run.
 */
#include "Lark/Courses/Services/CourseAPI.h"

#include <chrono>
#include <filesystem>
#include <utility>

#include "Core/Format.h"
#include "Core/IOUtils.h"
#include "Core/Json.h"
#include "Core/Log.h"
#include "Core/MainLoop.h"
#include "Core/TaskUtils.h"
#include "Device/Preferences.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Base/AppConfig.h"

namespace Lark::Courses {

using Api::APIRequest;

namespace {

constexpr char KeyUseGpsForCourseListing[] = "useGpsForCourseListing";

// The copy in the file lets a round be set up on the course when there is no network.
Task<Result<CoursePtr>> FetchAndKeep(std::string courseId, std::string path)
{
    auto request = APIRequest::Get("course/" + courseId, 2);
    auto const fetched =
        co_await request.SetQuery("scorecard", true).SetQuery("requireCourseVersion", true).Do<CoursePtr>();
    // Three outcomes: a course is returned while its copy is written without waiting, a network
    // error falls back on the copy, and any other error goes to the caller even if a copy exists.
    if (!fetched.HasError()) {
        if (!fetched.Value())
            co_return Error::InvalidCourse();
        TaskUtils::Forget(IOUtils::FileWriteAsync(path, Json::Write(fetched.Value())));
    } else if (fetched.Error()->IsNetworkError()) {
        auto const kept = co_await MainLoop::RunInBackground(
            [path] { return Json::Read<CoursePtr>(IOUtils::FileRead(path).value_or("")); });
        // A missing or unreadable file, or a copy without a scorecard, leaves the network error as
        // the result.
        if (!kept.HasError() && kept.Value() && kept.Value()->Scorecard)
            co_return kept;
    }
    co_return fetched;
}

}

CourseAPI::CourseAPI(
    AppConfig const& appConfig, int courseDataVersion, int fetchLimit, TimeSpan updateRate, TimeSpan errorWaitTime)
    : _appConfig(appConfig),
      _courseDataVersion(courseDataVersion),
      _fetchLimit(fetchLimit),
      _updateWaitTime(updateRate),
      _errorWaitTime(errorWaitTime),
      _courseCache({.ExpirationTime = TimeSpan::FromMinutes(30)}),
      _serverChanged(APIRequest::OnServerChanged().Add([this](ServerType) {
          StopService();
          StartService();
      }))
{
}

void CourseAPI::StartService()
{
    // A new source gives this run a fresh token. The run stopped before keeps its cancelled one,
    // so it ends at its next check instead of coming back to life.
    _run = {};
    TaskUtils::Forget(Run(_run.GetToken()));
}

void CourseAPI::StopService() { _run.Cancel(); }

CoursePtr CourseAPI::GetById(int64_t courseId) const { return courseId < 1 ? nullptr : _catalogue.Find(courseId); }

CoursePtr CourseAPI::GetByClubId(std::string const& clubId) const
{
    // Both an empty id and "0" mean that there is no club.
    return clubId.empty() || clubId == "0" ? nullptr : _catalogue.FindByClub(clubId);
}

Task<Result<CoursePtr>> CourseAPI::FetchById(int64_t courseId)
{
    if (courseId < 1)
        return Task<Result<CoursePtr>>::FromValue(Error::InvalidParameters());
    // The key also names the file: with data version 5, course 123 is kept in
    // "courses_v5.gz.123.json". ClearCache relies on that beginning to tell current copies from
    // old ones.
    auto const key = std::to_string(courseId);
    return _courseCache.Get(
        key, [&] { return FetchAndKeep(key, GetCachePath(_courseDataVersion) + "." + key + ".json"); });
}

Task<Result<std::vector<CoursePtr>>> CourseAPI::FetchByIds(std::vector<int64_t> courseIds)
{
    // Collected first and awaited in the same order, so the courses come in the order of the ids,
    // whichever is answered first.
    std::vector<Task<Result<CoursePtr>>> fetches;
    for (auto const courseId : courseIds)
        fetches.push_back(FetchById(courseId));
    std::vector<CoursePtr> courses;
    ErrorPtr reason;
    for (auto const& fetch : fetches) {
        auto const course = co_await fetch;
        if (course.Value())
            courses.push_back(course.Value());
        else
            reason = course.Error();
    }
    // Fails only if no course came at all, and then carries the last error. For {5, 0, 7} the 0 is
    // refused by FetchById, but 5 and 7 are still returned. An empty list of ids fails too.
    if (courses.empty())
        co_return Error::InvalidParameters()->Wrap(reason);
    co_return courses;
}

Task<Result<Api::Page<std::vector<CoursePtr>>>> CourseAPI::FetchCourses(std::string cursor)
{
    auto request = APIRequest::Get("courses", 2);
    request.SetQuery("limit", _fetchLimit).SetQuery("cursor", cursor).SetQuery("requireCourseVersion", true);
    return request.DoPage<std::vector<CoursePtr>>();
}

bool CourseAPI::UseGpsForCourseListing()
{
    // On until the user chooses otherwise.
    return Device::Preferences::Get().GetInt(KeyUseGpsForCourseListing, 1) == 1;
}

void CourseAPI::SetUseGpsForCourseListing(bool isUsed)
{
    auto& preferences = Device::Preferences::Get();
    // HasKey matters for the first choice: without a key the getter already says true, yet a
    // chosen true is still written.
    if (preferences.HasKey(KeyUseGpsForCourseListing) && UseGpsForCourseListing() == isUsed)
        return;
    preferences.SetInt(KeyUseGpsForCourseListing, isUsed ? 1 : 0);
    preferences.Save();
}

// One round of the loop asks for the page at the catalogue's cursor. While Apply reports more, the
// next page follows at once without saving. At the end of the pages, or after an error, the
// progress is saved and the loop sleeps, for _errorWaitTime after an error and _updateWaitTime
// otherwise.
Task<> CourseAPI::Run(CancellationToken token)
{
    ClearCache();
    co_await LoadSavedState(token);
    while (!token.IsCancelled()) {
        auto page = co_await FetchCourses(_catalogue.Cursor);
        if (token.IsCancelled())
            co_return;
        if (page.HasError())
            page.Error()->DebugLog("CourseAPI::Run: ");
        else if (Apply(std::move(page.Value())))
            continue;
        co_await SaveState(token);
        co_await TaskUtils::SafeDelay(page.HasError() ? _errorWaitTime : _updateWaitTime, token);
    }
}

// True when the server has more.
bool CourseAPI::Apply(Api::Page<std::vector<CoursePtr>> page)
{
    std::erase(page.Data, nullptr);
    if (page.Data.empty())
        return false;
    // Only a page with courses makes the saved file outdated; an empty one has returned above.
    _isSaved = false;
    auto const count = page.Data.size();
    for (auto& course : page.Data) {
        // A course that is no longer official, or is deactivated, arrives like any other and has
        // to be taken out of the catalogue.
        if (course->IsOfficial && !course->IsDeactivated)
            _catalogue.Set(std::move(course));
        else
            _catalogue.Remove(course->CourseId);
    }
    // Without a cursor that leads on, the next request would bring the same courses again.
    bool const hasMore = !page.Paging.Next.empty() && page.Paging.Next != _catalogue.Cursor;
    // With the cursor at "a", a page whose Next is "b" moves it to "b" and returns true. If the
    // following page names "b" again, the cursor stays, and the next poll asks from there.
    if (hasMore)
        _catalogue.Cursor = page.Paging.Next;
    Log::Info(Format::Text(
        "CourseAPI::Run: Courses updated: Cursor=[{0}],  {1} / {2}", _catalogue.Cursor, count, GetCourseList().size()));
    return hasMore;
}

// Each environment of the server has a file of its own.
std::string CourseAPI::GetCachePath(int dataVersion) const
{
    auto const folder =
        _appConfig.CachingSettings.DataPath(Format::Text("{0}/courses/", EnumText(APIRequest::GetServer())));
    // Each caller can count on the folder: ClearCache lists it, and the catalogue and the course
    // copies are written into it.
    IOUtils::DirEnsure(folder);
    return folder + Format::Text("courses_v{0}.gz", dataVersion);
}

void CourseAPI::ClearCache()
{
    // Other versions have left a catalogue, and copies of single courses beside it.
    using std::filesystem::directory_iterator;
    std::filesystem::path const current = GetCachePath(_courseDataVersion);
    std::error_code error;
    // With an error code the iterator becomes the end iterator on failure, so an unreadable folder
    // ends the loop without an exception.
    for (directory_iterator file(current.parent_path(), error); file != directory_iterator(); file.increment(error)) {
        // The ".gz" in the name keeps versions apart: "courses_v50.gz" doesn't start with
        // "courses_v5.gz" and is deleted when 5 is current.
        if (!file->path().filename().string().starts_with(current.filename().string()))
            IOUtils::FileDelete(file->path().string());
    }
    // Both may hold data of another server. The getters find nothing until LoadSavedState has
    // finished.
    _catalogue = {};
    _courseCache.FullClear();
}

Task<> CourseAPI::LoadSavedState(CancellationToken token)
{
    struct State {
        CourseCatalogue Catalogue;
        ErrorPtr Error;
    };
    auto const start = std::chrono::steady_clock::now();
    // The path is worked out before the wait, as it depends on the current server. The background
    // work fills only its own State; _catalogue is replaced after the token check below.
    auto const state = co_await MainLoop::RunInBackground([path = GetCachePath(_courseDataVersion)] {
        auto const loaded = std::make_shared<State>();
        auto const file = IOUtils::FileRead(path);
        loaded->Error = file ? loaded->Catalogue.Load(*file) : Error::Make("There is no " + path, ErrorCode::IOError);
        return loaded;
    });
    if (token.IsCancelled())
        co_return;
    _catalogue = std::move(state->Catalogue);
    // After a failed load this stays false, so the next SaveState writes the file even if no page
    // has come.
    _isSaved = !state->Error;
    if (state->Error)
        Log::Info("Courses::LoadState:Failed: " + state->Error->Message);
    auto const time = std::chrono::steady_clock::now() - start;
    Log::Info(Format::Text("CourseAPI:Run: State loaded in {0}ms, Cursor=[{1}]",
        std::chrono::duration_cast<std::chrono::milliseconds>(time).count(), _catalogue.Cursor));
}

Task<> CourseAPI::SaveState(CancellationToken token)
{
    if (_isSaved)
        co_return;
    auto const path = GetCachePath(_courseDataVersion);
    auto const count = GetCourseList().size();
    auto const cursor = _catalogue.Cursor;
    // Works on a copy of the list, with the cursor that belongs to it, so that sorting and packing
    // can leave the main loop.
    auto [courses, file] = co_await MainLoop::RunInBackground([unsorted = GetCourseList(), cursor] {
        auto sorted = CourseCatalogue::SortByName(unsorted);
        auto saved = CourseCatalogue::Save(sorted, cursor);
        return std::pair(std::move(sorted), std::move(saved));
    });
    // Run waits for this save and applies no page meanwhile, so the sorted list has the same
    // courses. Arrange is skipped if the order was right already.
    if (!token.IsCancelled() && courses != GetCourseList())
        _catalogue.Arrange(std::move(courses));
    // Written even after a cancellation: the path was taken before the waits and still names the
    // file of the server that the courses came from. Only _isSaved is left alone then, as it may
    // belong to a new run.
    auto const error = co_await IOUtils::FileWriteAsync(path, std::move(file));
    if (token.IsCancelled())
        co_return;
    _isSaved = !error;
    if (error)
        Log::Error("Courses::SaveState:Failed: " + error->Message);
    else
        Log::Info(Format::Text("Courses::SaveState:Saved: {0} courses with cursor=[{1}] to {2}", count, cursor, path));
}

}
