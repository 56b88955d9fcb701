#pragma once

#include <map>
#include <string>
#include <vector>

#include "Stage/Component.h"

namespace Lark::Controls {

class BarImageFiller;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Courses {

// The bar of one category. It hides itself when that has no rating.
class ReviewCategoryElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(std::string const& key, float rating);

private:
    Handle<Stage::Label> _categoryTitle;
    Handle<Stage::Label> _ratingNumber;
    Handle<Controls::BarImageFiller> _imageFiller;
};

// The bars of a review, or of a course's averages: UI/Courses/CategoryBars.
class ReviewCategoriesElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(std::map<std::string, int> const& ratings, bool showTitle);
    void Setup(std::map<std::string, float> const& ratingAverages, bool showTitle);

private:
    Handle<Stage::Node> _title;
    std::vector<Handle<ReviewCategoryElement>> _reviewCategoryElements; // One for each category, in their order.
};

}
