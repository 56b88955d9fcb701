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

// The signed-in user's relation to a course.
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

// The courses that golfers have played, want to play or like. The signed-in user's are cached.
namespace UserCoursesAPI {

using UserCourseInfos = std::unordered_map<int64_t, UserCourseInfo>; // By the id of the course.

void ResetAll();
void Clear(); // Called at sign-out.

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

// Applied optimistically, and undone if the server rejects it.
Task<ErrorPtr> SetCurrentUserFavorite(int64_t courseId, bool isFavorite);
Task<ErrorPtr> SetTag(int64_t courseId, CourseTag tag);
Task<ErrorPtr> RemoveTag(int64_t courseId, CourseTag tag);

// The tag that screens show for a course with these tags, after the given one was set or removed.
CourseTag GetRulingUITag(std::vector<CourseTag> const& courseTags, CourseTag changedTag, bool isSetOperation);

// New sections with some of the courses.
TaggedCourseSections GetPlayedOnly(TaggedCourseSections const& sections);
TaggedCourseSections GetWishedOnly(TaggedCourseSections const& sections);

// The best score that a golfer has had on each hole: of a course, and as it was at a round.
Task<Result<std::vector<Game::EclecticHole>>> FetchEclecticScorecard(int64_t userId, int64_t courseId);
Task<Result<std::vector<Game::EclecticHole>>> FetchRoundEclecticScorecard(int64_t userId, int64_t roundId);

}

}
