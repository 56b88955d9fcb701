#include "Lark/Courses/Screens/Reviews/ReviewListRows.h"

#include "Core/Format.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Courses {

using Texts::ScriptLocalization::Get;

void ReviewSummaryElement::Setup(CourseReviewSummaryPtr const& summary)
{
    bool const hasReviews = summary && summary->ReviewCount > 0;
    _ratingAverageText->SetText(hasReviews ? Format::Number(summary->Overall, "N1") : "N/A");
    _reviewCountText->SetText(summary
            ? Get(summary->ReviewCount == 1 ? "CourseReview_OneReview" : "CourseReviewScript_2", "{0}",
                  summary->ReviewCount)
            : "");
    _stars->SetStarRating(hasReviews ? summary->Overall : 0);
    _categoryElement->GetNode()->SetActive(hasReviews);
    if (hasReviews)
        _categoryElement->Setup(summary->Ratings, /*showTitle=*/false);
}

MemberTable const& ReviewSummaryElement::Members()
{
    static auto const table = MemberTable::Of<ReviewSummaryElement>({
        Field<&ReviewSummaryElement::_ratingAverageText>(),
        Field<&ReviewSummaryElement::_reviewCountText>(),
        Field<&ReviewSummaryElement::_stars>(),
        Field<&ReviewSummaryElement::_categoryElement>(),
    });
    return table;
}

void ReviewSortByElement::Setup(std::string const& sortTerm, std::function<void()> onClickAction)
{
    _sortByText->SetText(Get("SortBy") + ": <color=#087A45><u>" + Get(sortTerm) + "</u></color>");
    _onClickAction = std::move(onClickAction);
}

MemberTable const& ReviewSortByElement::Members()
{
    static auto const table = MemberTable::Of<ReviewSortByElement>({
        Field<&ReviewSortByElement::_sortByText>(),
        Handler<&ReviewSortByElement::OnClick_Sort>(),
    });
    return table;
}

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<ReviewSummaryElement>("ReviewSummaryElement"),
    Stage::ComponentType::Add<ReviewSortByElement>("ReviewSortByElement"),
};

}
