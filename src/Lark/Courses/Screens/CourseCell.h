#pragma once

#include <functional>

#include "Core/Task.h"
#include "Lark/Courses/Model/Course.h"
#include "Stage/Component.h"

namespace Lark::Controls {

class CountryFlagImage;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Courses {

class CourseRatingElement;

// Where the device is, if lists may use that and it is known.
std::optional<Maps::Geolocation> PositionForCourseLists();

// A course in a list: UI/Courses/CourseCell.
class CourseCell final : public Stage::Component {
public:
    using OnPicked = std::function<Task<>(CoursePtr course)>; // The row ignores taps until it ends.

    static MemberTable const& Members();

    // Without a callback, a tap opens the course's page.
    void SetValues(CoursePtr const& course, OnPicked onPicked = {});

private:
    Task<> ViewCourseClicked();

    Handle<Stage::Label> _clubName;
    Handle<Stage::Label> _courseName;
    Handle<Stage::Label> _location;
    Handle<Stage::Label> _distance;
    Handle<CourseRatingElement> _rating;
    Handle<Stage::Node> _hasGPSIcon;
    Handle<Stage::Node> _favoriteIcon;
    CoursePtr _course;
    OnPicked _onPicked;
};

// The head of a country's courses: UI/Courses/CourseListHeader.
class CourseListHeader final : public Stage::Component {
public:
    struct Header {
        std::string Title;
        std::string CountryCode;
        int Count = 0;
    };

    static MemberTable const& Members();

    void SetData(Header const& header);

private:
    Handle<Stage::Label> _headerText;
    Handle<Controls::CountryFlagImage> _flagImage;
};

}
