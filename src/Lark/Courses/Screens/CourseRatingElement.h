/*
 * Declares the row of stars and its two texts. Whole and fractional ratings both go through
 * SetStarRating, so they are rounded and drawn in the same way.
 */
#pragma once

#include <string>
#include <vector>

#include "Stage/Component.h"

namespace Lark::Stage {

class Image;
class Label;

}

namespace Lark::Courses {

// Stars to read, cut at the exact fraction: UI/Courses/Rating.
class CourseRatingElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetStarRating(float rating); // Rounded to a tenth.
    void SetStarAmount(int starAmount) { SetStarRating(float(starAmount)); }
    void SetTitle(std::string const& text);
    void SetAverageScore(std::string const& text);
    void Clear();

    // Changes only the stars on display. The chosen amount isn't kept here.
    void OnClick_SetReviewStars(int starAmount) { SetStarAmount(starAmount); }

private:
    // Order matters: the first image is filled first.
    std::vector<Handle<Stage::Image>> _stars;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _averageScore;
};

}
