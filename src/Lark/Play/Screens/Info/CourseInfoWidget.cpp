#include "Lark/Play/Screens/Info/CourseInfoWidget.h"

#include <utility>

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/UntilLoaded.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Courses/Services/CourseReviewAPI.h"
#include "Lark/Setup/Screens/Round/RoundDateComponent.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Play {

using Texts::Outside;

void CourseInfoWidget::Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round)
{
    auto const formerId = std::exchange(_courseId, round->CourseId());
    auto const course = game->GetCourseById(_courseId);
    auto const listed = Services::Need<Courses::CourseAPI>().GetById(_courseId);
    _clubName->SetText(course ? Outside(course->ClubName) : "");
    _courseName->SetText(course ? Outside(course->Name) : "");
    _par->SetText(course ? Format::Text("Par <b>{0}</b>", course->Par()) : "");
    _country->SetText(listed ? Texts::Globalization::ToLocalizedCountry(listed->CountryCode, listed->Country) : "");
    _roundDate->Init(game, round);
    if (_courseId != formerId)
        _reviewRating->GetNode()->Parent()->SetActive(false);
    TaskUtils::Forget(LoadReviews()); // The golfer may have written one.
}

Task<> CourseInfoWidget::LoadReviews()
{
    auto const summary =
        co_await Api::UntilLoaded(_load, [this] { return Courses::CourseReviewAPI::LoadSummaryByID(_courseId); });
    bool const hasReviews = summary.Value() && summary.Value()->ReviewCount > 0;
    _reviewRating->GetNode()->Parent()->SetActive(hasReviews);
    if (hasReviews)
        _reviewRating->SetText(
            Format::Text("{0} ({1})", Format::Number(summary.Value()->Overall, "N1"), summary.Value()->ReviewCount));
}

void CourseInfoWidget::OnClick_Course() { Shell::Router::Next(Format::Text("/courses/show/{0}", _courseId)); }

MemberTable const& CourseInfoWidget::Members()
{
    static auto const table = MemberTable::Of<CourseInfoWidget>({
        Field<&CourseInfoWidget::_clubName>(),
        Field<&CourseInfoWidget::_courseName>(),
        Field<&CourseInfoWidget::_country>(),
        Field<&CourseInfoWidget::_par>(),
        Field<&CourseInfoWidget::_reviewRating>(),
        Field<&CourseInfoWidget::_roundDate>(),
        Handler<&CourseInfoWidget::OnClick_Course>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<CourseInfoWidget>("CourseInfoWidget");

}
