#include "Lark/Courses/Screens/Reviews/CourseWriteReviewOverlay.h"

#include <algorithm>
#include <map>

#include "Core/TaskUtils.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Courses/Screens/CourseScreens.h"
#include "Lark/Courses/Services/CourseReviewAPI.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Courses {

using Shell::LoadingIndicator;

namespace {

float BarFill(int pageType) { return std::min(float(pageType) / 3, 1.f); }

void LogReview(std::string const& fromView, int64_t courseId)
{
    static std::map<std::string, char const*> const events{{"courseview", "AddCourseRatingCourses"},
        {"coursedetailsview", "AddCourseRatingCourseDetails"}, {"roundsummaryview", "AddCourseRatingAfterGame"},
        {"landingpage", "AddCourseRatingFromSuggestion"}};
    if (auto const event = events.find(fromView); event != events.end())
        Analytics::Log(event->second, {{"CourseID", std::to_string(courseId)}});
}

}

void CourseWriteReviewOverlay::Open(std::string fromView, int64_t courseId, OnFormClosed onFormClosed, int starsAmount)
{
    auto const overlay = Shell::AppCanvas::Instance()->OpenResourceToView<CourseWriteReviewOverlay>(
        "UI/Overlays/WriteCourseReviewOverlay", /*ignoreStatusBarAndSafeArea=*/true);
    overlay->_fromView = std::move(fromView);
    overlay->_onFormClosed = std::move(onFormClosed);
    TaskUtils::Forget(overlay->Setup(courseId, starsAmount));
}

Task<> CourseWriteReviewOverlay::Setup(int64_t courseId, int starsAmount)
{
    _isSent = false;
    _currentPageType = None;
    for (auto const& page : _pages)
        page->OnClose();

    // Unless it is known whether there is a review, a new one could overwrite it.
    Result<ReviewRatingDataPtr> own = Error::InvalidCourse();
    if (courseId > 0) {
        LoadingIndicator::Scope const loading({.PreventInput = true});
        own = co_await _request.Only(CourseReviewAPI::GetUserReview(courseId, Shell::SignedInUserId()));
    }
    if (CourseScreens::ShowError(own.Error(), "CourseWriteReviewOverlay::Setup")) {
        OnFormClose();
        co_return;
    }

    _form = {.CourseId = courseId,
        .IsReviewEdit = own.Value() != nullptr,
        .Review = own.Value() ? *own.Value() : ReviewRatingData{.Ratings = CourseReviewUtils::GetDefaultRatings()}};
    if (starsAmount > 0 && std::exchange(_form.Review.Overall, starsAmount) != starsAmount)
        _form.Review.Chips.clear();
    for (auto const& page : _pages)
        page->Setup(_form);
    OnNextFormPage();
}

void CourseWriteReviewOverlay::OnNextFormPage()
{
    if (_currentPageType == (_form.IsReviewEdit ? Comment : Completion))
        return OnFormClose();
    if (_currentPageType != None)
        GetFormPage(_currentPageType).AnimateCurrent();
    auto& page = GetFormPage(++_currentPageType);
    page.SetData();
    page.AnimateIn(BarFill(_currentPageType - 1), BarFill(_currentPageType));
}

void CourseWriteReviewOverlay::OnPreviousFormPage()
{
    if (_currentPageType == Overall)
        return GetFormPage(Overall).AnimateBack([this] { OnFormClose(); });
    GetFormPage(_currentPageType).AnimateBack();
    auto& page = GetFormPage(--_currentPageType);
    page.SetData();
    page.AnimateInPrevious(BarFill(_currentPageType + 1), BarFill(_currentPageType));
}

// After a failure the form stays as it is, to be sent again.
Task<> CourseWriteReviewOverlay::OnClick_SendReview()
{
    auto review = _form.Review;
    std::erase_if(review.Ratings, [](auto const& entry) { return entry.second < 1 || entry.second > 5; });
    LoadingIndicator::Scope const loading({.PreventInput = true, .ShowSpinner = false, .ShowBackground = false});
    auto const sent =
        co_await _request.Only(CourseReviewAPI::SendReview(Shell::SignedInUserId(), _form.CourseId, review));
    if (sent.HasError() || !sent.Value()) {
        Analytics::LogError(sent.HasError() ? sent.Error() : Error::UnknownError());
        Shell::PopupManager::Error(Texts::ScriptLocalization::Get("CourseReview_FailedToSendError"));
        co_return;
    }
    _isSent = true;
    LogReview(_fromView, _form.CourseId);
    TaskUtils::Forget(CourseReviewAPI::LoadSummaryByID(_form.CourseId, /*force=*/true));
    OnNextFormPage();
}

void CourseWriteReviewOverlay::OnBackNavigationRequested()
{
    if (_request.IsWaiting())
        return;
    if (_currentPageType == Details || _currentPageType == Comment)
        OnPreviousFormPage();
    else
        OnFormClose();
}

void CourseWriteReviewOverlay::OnFormClose()
{
    for (auto const& page : _pages)
        page->OnClose();
    auto const onFormClosed = std::exchange(_onFormClosed, {});
    bool const completed = _isSent;
    Stage::PoolingSystem::Release(this);
    if (onFormClosed)
        onFormClosed(completed);
}

MemberTable const& CourseWriteReviewOverlay::Members()
{
    static auto const table = MemberTable::Of<CourseWriteReviewOverlay>({
        Field<&CourseWriteReviewOverlay::_pages>(),
        Handler<&CourseWriteReviewOverlay::OnNextFormPage>(),
        Handler<&CourseWriteReviewOverlay::OnPreviousFormPage>(),
        Handler<&CourseWriteReviewOverlay::OnClick_SendReview>(),
        Handler<&CourseWriteReviewOverlay::OnFormClose>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<CourseWriteReviewOverlay>("CourseWriteReviewOverlay");

}
