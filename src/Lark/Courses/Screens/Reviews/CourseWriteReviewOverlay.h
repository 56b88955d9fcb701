#pragma once

#include "Core/Task.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Courses/Screens/Reviews/CourseReviewFormPage.h"
#include "Stage/LatestLoad.h"

namespace Lark::Courses {

// Takes the golfer through writing or editing the review of a course, page by page.
class CourseWriteReviewOverlay final : public Stage::Component, public IAndroidBackButtonOverride {
public:
    using OnFormClosed = std::function<void(bool completed)>; // Completed: the server has the review.

    static MemberTable const& Members();

    // `fromView` is for analytics. Stars above 0 are chosen from the start.
    static void Open(std::string fromView, int64_t courseId, OnFormClosed onFormClosed, int starsAmount = 0);

    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override;

private:
    enum CourseReviewPageType { None = 0, Overall = 1, Details = 2, Comment = 3, Completion = 4 };

    Task<> Setup(int64_t courseId, int starsAmount);
    CourseReviewFormPage& GetFormPage(int type) const { return *_pages.at(size_t(type - Overall)); }
    void OnNextFormPage();
    void OnPreviousFormPage();
    Task<> OnClick_SendReview();
    void OnFormClose();

    std::vector<Handle<CourseReviewFormPage>> _pages; // In their order.

    CourseReviewFormPage::Form _form;
    int _currentPageType = None;
    bool _isSent = false;
    std::string _fromView;
    OnFormClosed _onFormClosed;
    Stage::LatestLoad _request{this, Stage::LatestLoad::Until::Released};
};

}
