#pragma once

#include <functional>

#include "Core/DateTime.h"
#include "Core/Task.h"
#include "Lark/Controls/Labels/CountryFlagImage.h"
#include "Lark/Courses/Model/CourseReview.h"
#include "Lark/Courses/Screens/CourseRatingElement.h"
#include "Lark/Courses/Screens/ReviewCategoriesElement.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Stage/LatestLoad.h"
#include "Stage/Text/Label.h"

namespace Lark::Courses {

// The card of a review. Its template decides what it shows: stars, tags and comment in a list (UI/Courses/Reviews/Card),
// or the number and the categories (UI/Overlays/ReviewOverlay).
class ReviewElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(CourseReview const& review, std::function<void(int64_t authorId)> onUserOptionsClicked = {});

    // "5 hours ago", or after a year the date.
    static std::string GetLocalizedTimeForReview(DateTime createdAt, DateTime now);

private:
    void SetTags();
    Task<> SetHcpAndDate();
    void OnClick_OpenProfile();
    void OnClick_OpenReview();
    void OnClick_OpenOptionsOverlay() { _onUserOptionsClicked(_reviewObject.Author.Id); }

    Handle<Stage::Label> _nameText;
    Handle<Stage::Label> _dateText;
    Handle<Media::UserAvatar> _avatarImage;
    Handle<Controls::CountryFlagImage> _flagImage;
    bool _setHcpDateFormat = false; // The author's handicap and the date, instead of how long ago it was.

    // Each of these may be missing.
    Handle<CourseRatingElement> _stars;
    Handle<Stage::Label> _commentText;
    Handle<Stage::Label> _overallRatingNumberText;
    Handle<ReviewCategoriesElement> _categoryElement;
    Handle<Stage::Node> _tagRoot;
    Handle<Stage::Node> _tagTemplate;

    CourseReview _reviewObject;
    std::function<void(int64_t)> _onUserOptionsClicked;
    Stage::LatestLoad _author{this, Stage::LatestLoad::Until::Released};
};

}
