#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "Core/Event.h"
#include "Core/Record.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Courses/Model/Course.h"
#include "Lark/Game/Model/HoleScore.h"

namespace Lark::Courses {

enum class CourseTag { none = 0, played = 1, wished = 2 };

EnumNames const& NamesOf(CourseTag);

// What the signed-in user has to do with a course.
struct UserCourseInfo {
    bool IsFavorite = false;
    bool HasPlayed = false; // There is a round.
    std::vector<CourseTag> Tags; // Set by hand.

    bool HasTag(CourseTag tag) const;
};

struct TaggedCourseObject : Course {
    bool IsFavorite = false;
    bool HasPlayed = false;
    bool TaggedPlayed = false;
    bool TaggedWished = false;

    static MemberTable const& Members();
};

using TaggedCoursePtr = std::shared_ptr<TaggedCourseObject>;

// The courses of one country.
struct TaggedCourseSection {
    std::string CountryCode;
    std::string SectionTitle; // The country's name.
    std::vector<TaggedCoursePtr> Courses;
};

using TaggedCourseSectionPtr = std::shared_ptr<TaggedCourseSection>;
using TaggedCourseSections = std::vector<TaggedCourseSectionPtr>;

// The courses that golfers have played, want to play or like. Those of the signed-in user are kept for a while.
namespace UserCoursesAPI {

using UserCourseInfos = std::unordered_map<int64_t, UserCourseInfo>; // By the id of the course.

void ResetAll();
void Clear(); // When the user goes.

// After every change of a tag, with the one that screens show for the course now.
Event<int64_t, CourseTag>& OnCourseTagged();

UserCourseInfo GetCurrentUserCourseInfo(int64_t courseId);
bool IsFavorite(int64_t courseId);
bool IsPlayed(int64_t courseId);
bool IsTaggedPlayed(int64_t courseId);
bool IsTaggedWished(int64_t courseId);

// Those of the signed-in user come from memory for 15 minutes, unless a fresh answer is forced.
Task<Result<TaggedCourseSections>> FetchTaggedCourses(int64_t userId, bool force = false);
Task<Result<UserCourseInfos>> FetchCurrentUserCourseInfos();

// The change shows at once. It is taken back when the server refuses it.
Task<ErrorPtr> SetCurrentUserFavorite(int64_t courseId, bool isFavorite);
Task<ErrorPtr> SetTag(int64_t courseId, CourseTag tag);
Task<ErrorPtr> RemoveTag(int64_t courseId, CourseTag tag);

// The tag that screens show once a course has these, after that one was set or removed.
CourseTag GetRulingUITag(std::vector<CourseTag> const& courseTags, CourseTag changedTag, bool isSetOperation);

// New sections with some of the courses.
TaggedCourseSections GetPlayedOnly(TaggedCourseSections const& sections);
TaggedCourseSections GetWishedOnly(TaggedCourseSections const& sections);

// The best score that a golfer has had on each hole: of a course, and as it was at a round.
Task<Result<std::vector<Game::EclecticHole>>> FetchEclecticScorecard(int64_t userId, int64_t courseId);
Task<Result<std::vector<Game::EclecticHole>>> FetchRoundEclecticScorecard(int64_t userId, int64_t roundId);

}

}
