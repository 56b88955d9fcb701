/*
 * Keeps what the signed-in user has marked: favourites, and courses tagged as played or wished.
 * One State per user holds the marks by course (Infos), the same courses grouped by country
 * (Sections) and the changes under way (Changes). FetchTaggedCourses fills the first two from the
 * server. ChangeMark alters Infos at once and settles them when the requests end; for tags,
 * ChangeTag then adjusts Sections and raises OnCourseTagged. Coroutines hold the State they began
 * with across their waits, so a late answer doesn't reach the next user.
 */
#include "Lark/Courses/Services/UserCoursesAPI.h"

#include <algorithm>
#include <map>
#include <optional>

#include "Core/EnumNames.h"
#include "Core/Log.h"
#include "Core/MemberTable.h"
#include "Device/Clock.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Base/AnswerGuard.h"
#include "Lark/Base/Happenings.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Shell/SignedInUser.h"

namespace Lark::Courses {

using Api::APIRequest;

EnumNames const& NamesOf(CourseTag)
{
    static EnumNames const names{
        {"none", CourseTag::none}, {"played", CourseTag::played}, {"wished", CourseTag::wished}};
    return names;
}

bool UserCourseInfo::HasTag(CourseTag tag) const { return std::ranges::find(Tags, tag) != Tags.end(); }

MemberTable const& TaggedCourseObject::Members()
{
    static auto const table = MemberTable::Of<TaggedCourseObject, Course>({
        Field<&TaggedCourseObject::IsFavorite>(),
        Field<&TaggedCourseObject::HasPlayed>(),
        Field<&TaggedCourseObject::TaggedPlayed>(),
        Field<&TaggedCourseObject::TaggedWished>(),
    });
    return table;
}

namespace UserCoursesAPI {

namespace {

// One thing that a user can tell of a course.
struct Mark {
    int64_t CourseId;
    std::optional<CourseTag> Tag; // None: the favourite.

    // Makes Mark a map key. The favourite and each tag of a course are separate entries, so their
    // changes don't disturb each other.
    auto operator<=>(Mark const&) const = default;
};

// A mark that the server is being told of.
struct Change {
    // Begins as the mark was shown before the first request, then follows each request that
    // succeeds.
    bool IsSetAtServer;
    // The latest wish, which FetchTaggedCourses lays over an answer from the server.
    bool IsWanted = false;
    // Requests still under way. The entry lives until this is back at 0.
    int RequestCount = 0;
};

struct State {
    UserCourseInfos Infos;
    TaggedCourseSections Sections;
    // Whether Infos have been filled and no round has come since.
    bool HasInfos = false;
    std::optional<double> SectionsFetchedAt; // In device uptime. None: the sections may be wrong.
    std::map<Mark, Change> Changes;
    AnswerGuard Guard;
    // A round can change which courses count as played. The old data stays readable, but the next
    // fetch asks the server. The listener captures `this`, so a State must not be copied or moved.
    Subscription RoundsFollowed = Happenings::Listen({Happening::Round}, [this] {
        HasInfos = false;
        SectionsFetchedAt.reset();
    });
};

PerUser<State> s_state;

bool IsMarked(UserCourseInfos const& infos, Mark const& mark)
{
    auto const found = infos.find(mark.CourseId);
    if (found == infos.end())
        return false;
    return mark.Tag ? found->second.HasTag(*mark.Tag) : found->second.IsFavorite;
}

void SetMark(UserCourseInfos& infos, Mark const& mark, bool isSet)
{
    // Keeps a tag from being added twice, and keeps the removal of a mark from creating an entry
    // for an unknown course.
    if (IsMarked(infos, mark) == isSet)
        return;
    auto& info = infos[mark.CourseId];
    if (!mark.Tag)
        info.IsFavorite = isSet;
    else if (isSet)
        info.Tags.push_back(*mark.Tag);
    else
        std::erase(info.Tags, *mark.Tag);
}

// The kind brings its own slashes: 7, "/course/" and 42 give "user/7/course/42".
std::string UserPath(int64_t userId, char const* kind, int64_t id)
{
    return "user/" + std::to_string(userId) + kind + std::to_string(id);
}

// Shows the change at once and tells the server. Once all changes of the mark are through, it is as the server has it.
Task<ErrorPtr> ChangeMark(Mark mark, bool isSet)
{
    auto const userId = Shell::SignedInUserId();
    if (userId == 0)
        co_return Error::InvalidSession();
    if (mark.CourseId == 0 || mark.Tag == CourseTag::none)
        co_return Error::InvalidParameters();
    auto const state = s_state.Hold();
    // An entry from an earlier, unfinished request is kept, since what is shown by now is only a
    // wish. Example: a mark is off, then set and removed quickly. The count reaches 2 and
    // IsSetAtServer stays false. If the first request succeeds, it turns true; if the second
    // fails, the count reaches 0 and the mark is shown as set again, as the server has it. The
    // reference outlasts the wait because std::map doesn't move its elements and the entry is
    // erased only at 0.
    auto& change = state->Changes.try_emplace(mark, IsMarked(state->Infos, mark)).first->second;
    ++change.RequestCount;
    change.IsWanted = isSet;
    SetMark(state->Infos, mark, isSet);

    auto const path = mark.Tag ? UserPath(userId, "/course/", mark.CourseId) + "/tag/" + EnumText(*mark.Tag)
                               : UserPath(userId, "/favorite/c/", mark.CourseId);
    auto const error = co_await (isSet ? APIRequest::Put(path, 2) : APIRequest::Delete(path, 2)).DoError();
    if (!error) {
        change.IsSetAtServer = isSet;
        // The same guard wraps the request in FetchTaggedCourses, so it learns here that the
        // server's data has changed.
        state->Guard.OnChanged();
    }
    // Settling earlier would make the mark flicker while a later request is still under way.
    if (--change.RequestCount == 0) {
        SetMark(state->Infos, mark, change.IsSetAtServer);
        state->Changes.erase(mark);
    }
    co_return error;
}

// Brings a new tag into the sections without fetching them all.
Task<> UpdateLocalTaggedCourses(int64_t courseId, CourseTag tag, bool isSetOperation)
{
    auto const state = s_state.Hold();
    auto const service = Services::Get<CourseAPI>();
    auto const course = service ? (co_await service->FetchById(courseId)).Value() : nullptr;
    if (!course) {
        // Without the course its country isn't known, so the sections count as outdated and the
        // next fetch for this user asks the server. Infos are already right through ChangeMark.
        state->SectionsFetchedAt.reset();
        co_return;
    }
    auto section = std::ranges::find(state->Sections, course->CountryCode, &TaggedCourseSection::CountryCode);
    if (section == state->Sections.end()) {
        if (!isSetOperation)
            co_return;
        state->Sections.push_back(
            std::make_shared<TaggedCourseSection>(TaggedCourseSection{course->CountryCode, course->Country, {}}));
        // push_back may move the elements, which makes the earlier iterator useless. The same
        // holds for `found` below.
        section = state->Sections.end() - 1;
    }
    // Removing a tag only clears its flag. The course stays in the section, and GetPlayedOnly or
    // GetWishedOnly leave it out. Sections handed out earlier share these objects and see the
    // change. ChangeMark has refused CourseTag::none, so a tag that isn't wished is played.
    auto& courses = (*section)->Courses;
    auto found = std::ranges::find(courses, courseId, &TaggedCourseObject::CourseId);
    if (found == courses.end()) {
        if (!isSetOperation)
            co_return;
        courses.push_back(std::make_shared<TaggedCourseObject>(TaggedCourseObject{*course}));
        found = courses.end() - 1;
    }
    ((**found).*(tag == CourseTag::wished ? &TaggedCourseObject::TaggedWished : &TaggedCourseObject::TaggedPlayed)) =
        isSetOperation;
}

// The order matters: the sections are touched only after the server has accepted the tag, and the
// event comes last, so that its listeners find Infos and sections up to date.
Task<ErrorPtr> ChangeTag(int64_t courseId, CourseTag tag, bool isSet)
{
    auto const state = s_state.Hold();
    if (auto const error = co_await ChangeMark({courseId, tag}, isSet))
        co_return error;
    // The change itself succeeded, so there is no error to report, but the event would concern the
    // wrong user.
    if (!state.IsCurrent())
        co_return nullptr; // Another user has come.
    co_await UpdateLocalTaggedCourses(courseId, tag, isSet);
    if (!state.IsCurrent())
        co_return nullptr;
    if (isSet && tag == CourseTag::wished)
        Analytics::Log("AddBucketList");
    OnCourseTagged()(courseId, GetRulingUITag(GetCurrentUserCourseInfo(courseId).Tags, tag, isSet));
    co_return nullptr;
}

TaggedCourseSections Group(std::vector<TaggedCoursePtr> const& courses)
{
    TaggedCourseSections sections;
    // Serves only to find a section again; the order comes from the first course of each country.
    // Countries 73, 204, 73 give a section for 73 with two courses, then one for 204 with one.
    std::map<int64_t, TaggedCourseSectionPtr> byCountry;
    for (auto const& course : courses) {
        auto& section = byCountry[course->CountryId];
        if (!section) {
            section =
                std::make_shared<TaggedCourseSection>(TaggedCourseSection{course->CountryCode, course->Country, {}});
            sections.push_back(section);
        }
        section->Courses.push_back(course);
    }
    return sections;
}

template<typename Fn>
TaggedCourseSections Filter(TaggedCourseSections const& sections, Fn const& isWanted)
{
    TaggedCourseSections filtered;
    for (auto const& section : sections) {
        // A copy, because the sections are shared with the State and with earlier callers. The
        // courses inside remain the same objects.
        auto part = *section;
        std::erase_if(part.Courses, [&](TaggedCoursePtr const& course) { return !isWanted(*course); });
        if (!part.Courses.empty())
            filtered.push_back(std::make_shared<TaggedCourseSection>(std::move(part)));
    }
    return filtered;
}

Task<Result<std::vector<Game::EclecticHole>>> FetchEclectic(int64_t userId, char const* kind, int64_t id)
{
    if (userId == 0 || id == 0)
        return Task<Result<std::vector<Game::EclecticHole>>>::FromValue(Error::InvalidParameters());
    return APIRequest::Get(UserPath(userId, kind, id) + "/eclectic", 2).Do<std::vector<Game::EclecticHole>>();
}

}

void ResetAll()
{
    Log::Info("UserCoursesAPI::ResetAll");
    Clear();
}

void Clear() { s_state.Reset(); }

Event<int64_t, CourseTag>& OnCourseTagged()
{
    // Stands outside State, so listeners stay subscribed when Clear drops the user's data.
    static Event<int64_t, CourseTag> event;
    return event;
}

UserCourseInfo GetCurrentUserCourseInfo(int64_t courseId)
{
    auto const found = s_state->Infos.find(courseId);
    // A copy, and an unmarked one for a course that isn't listed.
    return found == s_state->Infos.end() ? UserCourseInfo() : found->second;
}

bool IsFavorite(int64_t courseId) { return GetCurrentUserCourseInfo(courseId).IsFavorite; }
bool IsPlayed(int64_t courseId) { return GetCurrentUserCourseInfo(courseId).HasPlayed; }
bool IsTaggedPlayed(int64_t courseId) { return GetCurrentUserCourseInfo(courseId).HasTag(CourseTag::played); }
bool IsTaggedWished(int64_t courseId) { return GetCurrentUserCourseInfo(courseId).HasTag(CourseTag::wished); }

Task<Result<TaggedCourseSections>> FetchTaggedCourses(int64_t userId, bool force)
{
    if (userId == 0)
        co_return Error::InvalidParameters();
    bool const isOwn = userId == Shell::SignedInUserId();
    auto const state = s_state.Hold();
    auto const isFresh = [&] {
        // Sections fetched at uptime 1000 are served until just before 1900.
        return state->SectionsFetchedAt && Device::Clock::Get().Uptime() - *state->SectionsFetchedAt < 15 * 60;
    };
    if (!force && isOwn && isFresh())
        co_return state->Sections;

    auto answer = co_await state->Guard.Fetch([=] {
        return APIRequest::Get("user/" + std::to_string(userId) + "/courses", 2)
            .SetQuery("favorites", isOwn ? "true" : "false")
            .Do<std::vector<TaggedCoursePtr>>();
    });
    if (answer.HasError())
        co_return answer.Error();
    auto& courses = answer.Value();
    std::erase(courses, nullptr);
    auto const sections = Group(courses);
    // The list of another user is only returned. Storing it would replace the signed-in user's
    // marks.
    if (!isOwn)
        co_return sections;

    // Rebuilt from nothing, as a course that has lost its marks may be absent from the answer.
    state->Infos.clear();
    for (auto const& course : courses) {
        auto& info = state->Infos[course->CourseId];
        info.IsFavorite = course->IsFavorite;
        info.HasPlayed = course->HasPlayed;
        if (course->TaggedPlayed)
            info.Tags.push_back(CourseTag::played);
        if (course->TaggedWished)
            info.Tags.push_back(CourseTag::wished);
    }
    // The answer may not contain changes that are still under way. Without this a course just
    // marked would look unmarked until its request ends.
    for (auto const& [mark, change] : state->Changes)
        SetMark(state->Infos, mark, change.IsWanted);
    state->Sections = sections;
    state->SectionsFetchedAt = Device::Clock::Get().Uptime();
    state->HasInfos = true;
    co_return sections;
}

Task<Result<UserCourseInfos>> FetchCurrentUserCourseInfos()
{
    auto const userId = Shell::SignedInUserId();
    if (userId == 0)
        co_return Error::InvalidSession();
    auto const state = s_state.Hold();
    if (!state->HasInfos) {
        // Called for its effect on the State: for the user's own id it fills Infos along with the
        // sections.
        if (auto const courses = co_await FetchTaggedCourses(userId); courses.HasError())
            co_return courses.Error();
    }
    co_return state->Infos;
}

Task<ErrorPtr> SetCurrentUserFavorite(int64_t courseId, bool isFavorite)
{
    return ChangeMark({courseId, std::nullopt}, isFavorite);
}
Task<ErrorPtr> SetTag(int64_t courseId, CourseTag tag) { return ChangeTag(courseId, tag, /*isSet=*/true); }
Task<ErrorPtr> RemoveTag(int64_t courseId, CourseTag tag) { return ChangeTag(courseId, tag, /*isSet=*/false); }

// Picks the one tag to show after a change, with played before wished. A removed tag is ignored
// even if the list still has it: {played, wished} without played gives wished, and {wished}
// without wished gives none. Setting wished on a course with both gives played.
CourseTag GetRulingUITag(std::vector<CourseTag> const& courseTags, CourseTag changedTag, bool isSetOperation)
{
    if (courseTags.empty())
        return isSetOperation ? changedTag : CourseTag::none;
    auto const has = [&](CourseTag tag) { return std::ranges::find(courseTags, tag) != courseTags.end(); };
    if (has(CourseTag::played) && (isSetOperation || changedTag != CourseTag::played))
        return CourseTag::played;
    if (has(CourseTag::wished) && (isSetOperation || changedTag == CourseTag::played))
        return CourseTag::wished;
    return CourseTag::none;
}

TaggedCourseSections GetPlayedOnly(TaggedCourseSections const& sections)
{
    // Counts a course as played by either flag, HasPlayed or the user's own tag.
    return Filter(sections, [](auto const& course) { return course.HasPlayed || course.TaggedPlayed; });
}
TaggedCourseSections GetWishedOnly(TaggedCourseSections const& sections)
{
    return Filter(sections, [](auto const& course) { return course.TaggedWished; });
}

Task<Result<std::vector<Game::EclecticHole>>> FetchEclecticScorecard(int64_t userId, int64_t courseId)
{
    return FetchEclectic(userId, "/course/", courseId);
}
Task<Result<std::vector<Game::EclecticHole>>> FetchRoundEclecticScorecard(int64_t userId, int64_t roundId)
{
    return FetchEclectic(userId, "/round/", roundId);
}

}

}
