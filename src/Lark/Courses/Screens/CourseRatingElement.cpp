/*
 * Spreads a rating over a row of star images, and shows two labels that a template may leave out.
 */
#include "Lark/Courses/Screens/CourseRatingElement.h"

#include <cmath>

#include "Stage/Drawing/Image.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Courses {

namespace {

// An empty text takes no room in the row.
void ShowText(Handle<Stage::Label> const& label, std::string const& text)
{
    // Both labels are optional in Members, so the handle may be unset.
    if (!label)
        return;
    label->SetText(text);
    label->GetNode()->SetActive(!text.empty());
}

}

void CourseRatingElement::SetStarRating(float rating)
{
    // Each star gets what is left after the ones before it. A rating of 3.46 is rounded to 3.5,
    // and five stars receive 3.5, 2.5, 1.5, 0.5 and -0.5: three full, one half, one empty.
    float left = std::nearbyint(rating * 10) / 10;
    for (auto const& star : _stars)
        star->SetFillAmount(left--);
}

void CourseRatingElement::SetTitle(std::string const& text) { ShowText(_title, text); }

void CourseRatingElement::SetAverageScore(std::string const& text) { ShowText(_averageScore, text); }

void CourseRatingElement::Clear()
{
    SetStarAmount(0);
    SetTitle("");
    SetAverageScore("");
}

MemberTable const& CourseRatingElement::Members()
{
    static auto const table = MemberTable::Of<CourseRatingElement>({
        Field<&CourseRatingElement::_stars>(),
        Field<&CourseRatingElement::_title>().Optional(),
        Field<&CourseRatingElement::_averageScore>().Optional(),
        Handler<&CourseRatingElement::OnClick_SetReviewStars>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<CourseRatingElement>("CourseRatingElement");

}
