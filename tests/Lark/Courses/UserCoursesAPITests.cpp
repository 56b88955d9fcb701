/*
 * Checks the signed-in user's course list and the marks on it, against a small server that answers
 * from fixed JSON. The list is fetched once and then kept, grouped by country. Marks change it at
 * the call, and running the returned task either confirms the change and tells the listeners or
 * takes it back. That state lives outside the fixture, which therefore clears it before and after
 * each test.
 */
#include "Lark/Courses/Services/UserCoursesAPI.h"

#include <atomic>

#include <doctest/doctest.h>

#include "Lark/Api/SessionFixture.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Courses/Services/CourseAPI.h"

using namespace Lark;
using namespace Lark::Courses;

namespace {

struct UserCoursesFixture : Testing::SessionFixture {
    // The handler is handed to the base before this class's own members exist, so no request may
    // be made until they are set up.
    UserCoursesFixture()
        : SessionFixture([this](auto& connection, Testing::ReceivedRequest const& request) {
              // Without its query the path can be matched by its end. For a single course the 14
              // characters of "/api/2/course/" are cut off, so a request for course 9 is answered
              // with id 9.
              auto const path = request.Target.substr(0, request.Target.find('?'));
              if (!IsServerWell)
                  connection.Answer(500, "{}");
              else if (path.ends_with("/courses"))
                  connection.Answer(200, R"({"Success":true,"Data":[
                      {"CourseId":1,"Country":"Finland","CountryCode":"fi","CountryId":73,"HasPlayed":true},
                      {"CourseId":2,"Country":"Sweden","CountryCode":"se","CountryId":204,"TaggedWished":true},
                      {"CourseId":3,"Country":"Finland","CountryCode":"fi","CountryId":73,"TaggedPlayed":true}]})");
              else if (path.starts_with("/api/2/course/"))
                  connection.Answer(200,
                      R"({"Success":true,"Data":{"CourseId":)" + path.substr(14)
                          + R"(,"Country":"Spain","CountryCode":"es","CountryId":196}})");
              else
                  connection.Answer(200, R"({"Success":true})");
          }),
          Courses(std::make_shared<CourseAPI>(Config, 15, 10000, TimeSpan::FromMinutes(5), TimeSpan::FromSeconds(30)))
    {
        // A list kept from an earlier test would answer in place of the server.
        UserCoursesAPI::ResetAll();
        SignIn();
        auto& services = Services::Initialize();
        RegisterSession();
        services.Register(Courses);
    }
    ~UserCoursesFixture()
    {
        Services::Dispose();
        UserCoursesAPI::ResetAll();
    }

    // Atomic, as the server's handler reads it while the test changes it.
    std::atomic<bool> IsServerWell = true;
    // Must stay above Courses, which is built from it: members are set up in the order of their
    // declaration.
    AppConfig Config;
    std::shared_ptr<CourseAPI> Courses;
};

}

TEST_CASE("The user's courses are grouped by country and kept for a while")
{
    UserCoursesFixture fixture;
    using namespace UserCoursesAPI;
    // A failure isn't kept, so the next call asks the server again.
    fixture.IsServerWell = false;
    CHECK(fixture.Run(FetchCurrentUserCourseInfos()).HasError());
    fixture.IsServerWell = true;
    CHECK(fixture.Run(FetchCurrentUserCourseInfos()).Value().size() == 3);
    auto const requests = fixture.Server.Requests().size();
    auto const sections = fixture.Run(FetchTaggedCourses(7)).Value();
    // User 7 is the one signed in, so the kept list answers without a request.
    CHECK(fixture.Server.Requests().size() == requests);
    REQUIRE(sections.size() == 2);
    // Finland holds courses 1 and 3, Sweden course 2.
    CHECK(sections[0]->SectionTitle == "Finland");
    CHECK(sections[0]->Courses[1]->CourseId == 3);
    CHECK(IsPlayed(1));
    CHECK(IsTaggedWished(2));
    CHECK(GetPlayedOnly(sections).size() == 1);
    CHECK(GetWishedOnly(sections)[0]->Courses.size() == 1);

    // Another user's courses, or the favorites, are asked for each time here in spite of the kept
    // list.
    CHECK(!fixture.Run(FetchTaggedCourses(8)).HasError());
    CHECK(fixture.Server.Requests().back().Target == "/api/2/user/8/courses?favorites=false");
    CHECK(!fixture.Run(FetchTaggedCourses(7, true)).HasError());
    CHECK(fixture.Server.Requests().back().Target == "/api/2/user/7/courses?favorites=true");

    CHECK(fixture.Run(FetchEclecticScorecard(0, 5)).Error() == Error::InvalidParameters());
    // Without a session not even the kept list is given out.
    fixture.Session->Clear();
    CHECK(fixture.Run(FetchCurrentUserCourseInfos()).Error() == Error::InvalidSession());
    CHECK(fixture.Run(SetTag(1, CourseTag::wished)) == Error::InvalidSession());
}

TEST_CASE("A mark shows at once, is told once the server has it, and goes again when the server refuses it")
{
    UserCoursesFixture fixture;
    using namespace UserCoursesAPI;
    REQUIRE(!fixture.Run(FetchTaggedCourses(7)).HasError());
    std::vector<std::pair<int64_t, CourseTag>> told;
    auto const listener = OnCourseTagged().Add([&](int64_t id, CourseTag tag) { told.emplace_back(id, tag); });

    auto const tagging = SetTag(9, CourseTag::wished);
    // The mark is there before the task has run, while the listener waits for the server's answer.
    CHECK(IsTaggedWished(9));
    CHECK(told.empty());
    CHECK(!fixture.Run(tagging));
    // Setting the same tag again adds no second one, but is told again.
    CHECK(!fixture.Run(SetTag(9, CourseTag::wished)));
    CHECK(GetCurrentUserCourseInfo(9).Tags.size() == 1);
    CHECK(!fixture.Run(SetTag(9, CourseTag::played)));
    CHECK(!fixture.Run(RemoveTag(9, CourseTag::played)));
    using Told = std::vector<std::pair<int64_t, CourseTag>>;
    // The last entry comes from removing "played": what is told is the tag that now rules,
    // "wished".
    CHECK(told == Told{{9, CourseTag::wished}, {9, CourseTag::wished}, {9, CourseTag::played}, {9, CourseTag::wished}});
    auto const sections = fixture.Run(FetchTaggedCourses(7)).Value();
    // Course 9 wasn't in the user's list, so its country comes from a request of its own and adds
    // a third section.
    REQUIRE(sections.size() == 3);
    CHECK(sections[2]->SectionTitle == "Spain");
    CHECK(sections[2]->Courses[0]->TaggedWished);
    CHECK(!sections[2]->Courses[0]->TaggedPlayed);

    fixture.IsServerWell = false;
    told.clear();
    // All three changes are made before one of them is run, so each must take back its own and
    // leave the others alone.
    auto const wish = SetTag(1, CourseTag::wished);
    auto const removal = RemoveTag(9, CourseTag::wished);
    auto const favorite = SetCurrentUserFavorite(2, true);
    CHECK(IsTaggedWished(1));
    CHECK(!IsTaggedWished(9));
    CHECK(IsFavorite(2));
    for (auto const& change : {wish, removal, favorite})
        CHECK(fixture.Run(change));
    CHECK(!IsTaggedWished(1));
    CHECK(IsTaggedWished(9));
    CHECK(!IsFavorite(2));
    CHECK(told.empty());
}

TEST_CASE("The tag that screens show follows from all tags of a course")
{
    using enum CourseTag;
    using UserCoursesAPI::GetRulingUITag;
    CHECK(GetRulingUITag({played}, wished, false) == played);
    CHECK(GetRulingUITag({wished}, played, false) == wished);
    // With both tags set, the one named gives way to the other when the last argument is true. A
    // tag that is named but not set never rules, and without tags the answer is none.
    CHECK(GetRulingUITag({wished, played}, wished, true) == played);
    CHECK(GetRulingUITag({wished}, wished, true) == wished);
    CHECK(GetRulingUITag({}, played, false) == none);
}
