#pragma once

#include <string>

#include "Lark/Courses/Services/CourseAPI.h"
#include "Stage/Component.h"

namespace Lark::Maps {

// Chooses the courses that the map shows: all, the played ones or the bucket list. A screen with a course map places
// UI/Maps/CourseMapView over it, and passes on its search.
class CourseMapView final : public Stage::Component {
public:
    static MemberTable const& Members();

    void FilterCourses(std::string filter, std::string country); // Of all courses again.
    void SetTypeFilter(Courses::CourseAPI::Filter type) { Show(type, /*keepsPlace=*/false); }
    void ShowHere() { SetTypeFilter(_type); } // Once the golfer's position is known.
    void ShowAgain() { Show(_type, /*keepsPlace=*/true); } // The same courses, wherever the map is.

private:
    void OnClick_SetTypeToAll() { SetTypeFilter(Courses::CourseAPI::Filter::All); }
    void OnClick_SetTypeToPlayed() { SetTypeFilter(Courses::CourseAPI::Filter::Played); }
    void OnClick_SetTypeToBucketList() { SetTypeFilter(Courses::CourseAPI::Filter::BucketList); }

    void Show(Courses::CourseAPI::Filter type, bool keepsPlace);

    Handle<Stage::Node> allActiveImage;
    Handle<Stage::Node> playedActiveImage;
    Handle<Stage::Node> bucketlistActiveImage;

    std::string _filter;
    std::string _country;
    Courses::CourseAPI::Filter _type = Courses::CourseAPI::Filter::All;
};

}
