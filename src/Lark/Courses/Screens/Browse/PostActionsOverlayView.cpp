/*
 * Builds the rows of a course's bottom menu and opens it with all of them at once. The user's
 * marks are read a single time, as the menu opens, and only pick the wording of the rows. A click
 * on a mark starts a toggle in CourseScreens, which looks up the state again for itself.
 */
#include "Lark/Courses/Screens/Browse/PostActionsOverlayView.h"

#include "Core/TaskUtils.h"
#include "Lark/Controls/Overlays/Menus/BottomMenuOverlay.h"
#include "Lark/Courses/Screens/CourseScreens.h"
#include "Lark/Courses/Services/UserCoursesAPI.h"
#include "Lark/Shell/Navigation/URL.h"

namespace Lark::Courses::PostActionsOverlayView {

void Open(int64_t courseId, std::string_view title)
{
    auto const marks = UserCoursesAPI::GetCurrentUserCourseInfo(courseId);
    // Makes the click handler for one tag. It copies the course id and the tag, because the click
    // comes after Open has returned.
    auto const toggle = [courseId](CourseTag tag) {
        return [=](bool) { TaskUtils::Forget(CourseScreens::ToggleTag(courseId, tag)); };
    };
    std::vector<Controls::ButtonListButtonConfig> rows;
    rows.push_back({.Term = marks.IsFavorite ? "Menu_RemoveFavorite" : "Menu_Favorite",
        .Sprite = "favorite_border",
        .OnClickCallback = [courseId](bool) { TaskUtils::Forget(CourseScreens::ToggleFavorite(courseId)); }});
    // With HasPlayed set, the menu has no row for the played tag.
    if (!marks.HasPlayed) {
        rows.push_back({.Term = marks.HasTag(CourseTag::played) ? "CourseListView_22" : "CourseListView_21",
            .Sprite = "check_circle_outline",
            .OnClickCallback = toggle(CourseTag::played)});
    }
    rows.push_back({.Term = marks.HasTag(CourseTag::wished) ? "BucketList_Remove" : "CourseListView_24",
        .Sprite = "bookmark_border",
        .OnClickCallback = toggle(CourseTag::wished)});
    rows.push_back(*Controls::ButtonListHelper::Get(
        Controls::ButtonListType::Support, [](bool) { Shell::Support::OpenSupport(); }));
    Controls::BottomMenuOverlay::Open(title, /*showCloseButton=*/true, rows);
}

}
