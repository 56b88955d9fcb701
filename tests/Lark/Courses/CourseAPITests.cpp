/*
 * A scripted server hands out the course catalogue in pages linked by cursors, and the tests
 * follow how the service collects, saves and resumes it. Its background run is watched through the
 * log, the list of requests and the files in a temporary folder, with waits of milliseconds in
 * place of minutes. The last test leaves the catalogue aside and fetches single courses on demand,
 * counting requests to see what is remembered.
 */
#include "Lark/Courses/Services/CourseAPI.h"

#include <set>

#include <doctest/doctest.h>

#include "Core/IOUtils.h"
#include "Core/TemporaryFolder.h"
#include "Lark/Api/ApiFixture.h"
#include "Lark/Base/AppConfig.h"

using namespace Lark;
using namespace Lark::Courses;

namespace {

// Answers by the cursor of the request: what is asked for with one that isn't here fails.
struct CatalogueFixture : Testing::ApiFixture {
    explicit CatalogueFixture(std::map<std::string, std::string> pages)
        : ApiFixture([pages = std::move(pages)](auto& connection, Testing::ReceivedRequest const& request) {
              auto const place = request.Target.find("cursor=");
              // The 7 is the length of "cursor=". Without a following "&" the length runs far past
              // the end, and substr stops at the end of the target. A first request has no cursor
              // and gets the page under the empty key.
              auto const cursor = place == std::string::npos
                  ? ""
                  : request.Target.substr(place + 7, request.Target.find('&', place) - place - 7);
              auto const page = pages.find(cursor);
              if (page == pages.end())
                  connection.Answer(500, "{}");
              else
                  connection.Answer(200, R"({"Success":true,)" + page->second + "}");
          })
    {
        Config.CachingSettings.DataFolder = Folder.Path;
    }

    // The 15 is the version in the file names and the 10000 the limit in the requests. Five
    // minutes between updates is longer than a test runs, so by default only failed requests are
    // repeated, after 20 milliseconds.
    CourseAPI MakeService(TimeSpan updateRate = TimeSpan::FromMinutes(5))
    {
        return {Config, 15, 10000, updateRate, TimeSpan::FromMilliseconds(20)};
    }
    // Waits until the log tells of at least this many saves since the fixture was made. Moving on
    // by one after each match keeps it from being counted twice.
    void RunUntilSaved(int count)
    {
        MainLoop::RunUntil([&] {
            int found = 0;
            for (size_t i = 0; (i = LogText.find("SaveState:Saved", i)) != std::string::npos; ++i)
                ++found;
            return found >= count;
        });
    }
    void RunFor(int milliseconds) { Run(MainLoop::Delay(milliseconds)); }
    std::string FilePath(int version) const
    {
        return Folder.Path + "/Local/courses/courses_v" + std::to_string(version) + ".gz";
    }

    // The folder lives as long as the fixture, so a second service in the same test finds what the
    // first one saved.
    Testing::TemporaryFolder Folder;
    AppConfig Config;
};

// The JSON of a course with the club id "C" and its number, so 4 belongs to "C4". An inactive one
// stands for a course that is to leave the list.
std::string CourseJson(int id, bool isActive = true)
{
    return R"({"CourseId":)" + std::to_string(id) + R"(,"ClubId":"C)" + std::to_string(id)
        + R"(","IsOfficial":true,"IsDeactivated":)" + (isActive ? "false}" : "true}");
}

// A set, so that the order in which the service lists its courses doesn't matter.
std::set<int64_t> Ids(CourseAPI const& service)
{
    std::set<int64_t> ids;
    for (auto const& course : service.GetCourseList())
        ids.insert(course->CourseId);
    return ids;
}

}

TEST_CASE("The catalogue comes page by page, and a restart goes on where it ended")
{
    // The first page brings 1, 2 and 3. The second has a null and a course with nothing but its
    // id, which are both skipped, takes 2 away as deactivated, and adds 4. That leaves 1, 3 and 4.
    CatalogueFixture fixture({
        {"", R"("Data":[)" + CourseJson(1) + "," + CourseJson(2) + "," + CourseJson(3) + R"(],"Paging":{"Next":"a"})"},
        {"a",
            R"("Data":[null,{"CourseId":9},)" + CourseJson(2, false) + "," + CourseJson(4)
                + R"(],"Paging":{"Next":"b"})"},
        {"b", R"("Data":[],"Paging":{"Next":"lost"})"},
    });
    IOUtils::DirEnsure(fixture.Folder.Path + "/Local/courses");
    // Files of version 14, with the one that has a suffix, must be gone once the service has run;
    // the suffixed file of version 15 must be left alone.
    IOUtils::FileWrite(fixture.FilePath(14), "old");
    IOUtils::FileWrite(fixture.FilePath(14) + ".1010.json", "old");
    IOUtils::FileWrite(fixture.FilePath(15) + ".1010.json", "{}");
    {
        auto service = fixture.MakeService(TimeSpan::FromMilliseconds(10));
        service.StartService();
        fixture.RunUntilSaved(1);
        CHECK(Ids(service) == std::set<int64_t>{1, 3, 4});
        CHECK(service.GetById(4)->ClubId == "C4");
        CHECK(!service.GetById(2));
        CHECK(service.GetByClubId("C3")->CourseId == 3);
        CHECK(!service.GetByClubId("c3"));
        fixture.RunFor(50); // It goes on asking.
        auto const requests = fixture.Server.Requests();
        CHECK(requests.size() > 3);
        CHECK(requests[0].Target == "/api/2/courses?limit=10000&requireCourseVersion=True");
        // The third page is empty, so its "lost" isn't followed: the service keeps asking with
        // "b", where new courses would turn up.
        CHECK(requests.back().Target.find("cursor=b") != std::string::npos);
    }
    CHECK(!IOUtils::FileExists(fixture.FilePath(14)));
    CHECK(!IOUtils::FileExists(fixture.FilePath(14) + ".1010.json"));
    CHECK(IOUtils::FileExists(fixture.FilePath(15) + ".1010.json"));
    CHECK(IOUtils::FileExists(fixture.FilePath(15)));

    fixture.RunFor(50); // The former service's last request may still be on its way.
    auto const former = fixture.Server.Requests().size();
    auto service = fixture.MakeService();
    service.StartService();
    MainLoop::RunUntil([&] { return fixture.Server.Requests().size() > former; });
    // The page under "b" has no courses, so these can only come from the saved file, as does the
    // cursor of the first request.
    CHECK(Ids(service) == std::set<int64_t>{1, 3, 4});
    CHECK(fixture.Server.Requests()[former].Target.find("cursor=b") != std::string::npos);

    service.StopService();
    fixture.RunFor(30);
    CHECK(fixture.Server.Requests().size() == former + 1);
}

TEST_CASE("Courses without a cursor that leads on are the end of the list for now")
{
    // There is no Paging in this answer. The service saves what it has and waits for the next
    // update, so one request is all that is seen.
    CatalogueFixture fixture({{"", R"("Data":[)" + CourseJson(1) + "]"}});
    auto service = fixture.MakeService();
    service.StartService();
    fixture.RunUntilSaved(1);
    fixture.RunFor(50);
    CHECK(Ids(service) == std::set<int64_t>{1});
    CHECK(fixture.Server.Requests().size() == 1);
}

TEST_CASE("A failed page is asked for again, and what came before it is kept")
{
    CatalogueFixture fixture({{"", R"("Data":[)" + CourseJson(1) + R"(],"Paging":{"Next":"broken"})"}});
    auto service = fixture.MakeService();
    service.StartService();
    // The first page and at least three tries at "broken", which the fixture answers with a 500.
    // The course of the first page is listed and saved nonetheless.
    MainLoop::RunUntil([&] { return fixture.Server.Requests().size() >= 4; });
    CHECK(Ids(service) == std::set<int64_t>{1});
    CHECK(IOUtils::FileExists(fixture.FilePath(15)));
    CHECK(fixture.LogText.find("CourseAPI::Run: ") != std::string::npos);
    service.StopService();
    fixture.RunFor(50); // The answer to its last request would come in the next test.
}

TEST_CASE("Courses are fetched with their scorecards, once in half an hour")
{
    auto const answer = [](char const* id) {
        return R"({"Success":true,"Data":{"CourseId":)" + std::string(id) + "}}";
    };
    Testing::ApiFixture fixture(Testing::ApiFixture::Answers({
        {"GET /api/2/course/5", answer("5")},
        {"GET /api/2/course/6", answer("6")},
        {"GET /api/2/course/7", R"({"Success":true,"Data":null})"},
    }));
    AppConfig const config;
    CourseAPI service(config, 15, 10000, TimeSpan::FromMinutes(5), TimeSpan::FromSeconds(30));
    // Ids of 0 and below, and an empty list of ids, are refused before anything is sent.
    for (int64_t const id : {0, -5})
        CHECK(fixture.Run(service.FetchById(id)).Error() == Error::InvalidParameters());
    CHECK(fixture.Run(service.FetchByIds({})).Error() == Error::InvalidParameters());
    CHECK(fixture.Server.Requests().empty());

    // The result keeps the order asked for: 404 has no answer and is left out, and the repeated 6
    // is there twice, which makes 6, 5, 6. The repetition costs no request of its own, so there
    // are three: for 6, 404 and 5.
    auto const courses = fixture.Run(service.FetchByIds({6, 404, 5, 6})).Value();
    REQUIRE(courses.size() == 3);
    CHECK(courses[0]->CourseId == 6);
    CHECK(courses[1]->CourseId == 5);
    CHECK(fixture.Server.Requests().size() == 3);
    // This is the course fetched just before, so the count of requests stays at 3.
    CHECK(fixture.Run(service.FetchById(5)).Value() == courses[1]);
    CHECK(fixture.Server.Requests().size() == 3);
    // When none of the ids can be fetched the result is an error, not an empty list.
    CHECK(fixture.Run(service.FetchByIds({404})).Error() == Error::InvalidParameters());
    CHECK(fixture.Run(service.FetchById(7)).HasError());

    CHECK(CourseAPI::UseGpsForCourseListing());
    CourseAPI::SetUseGpsForCourseListing(false);
    CHECK(!CourseAPI::UseGpsForCourseListing());
}
