/*
 * Lists a course's reviews under their summary, in one of two orders, and lets the golfer write,
 * edit or delete their own. OnOpen either redraws what is loaded or starts Reload, which loads the
 * summary, shows the list and then finds out whether the golfer has a review, for the label of the
 * bottom button. ShowReviews keeps one pager for each order in _pagers, and a reload drops them.
 * After a completed write the page reloads; after a deletion it corrects the pagers and the
 * summary in place.
 */
#include <array>

#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Lark/Account/Screens/Profile/ProfileViewExtraActions.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Controls/Overlays/Menus/BottomMenuOverlay.h"
#include "Lark/Courses/Screens/CourseScreens.h"
#include "Lark/Courses/Screens/Reviews/CourseWriteReviewOverlay.h"
#include "Lark/Courses/Screens/Reviews/ReviewElement.h"
#include "Lark/Courses/Screens/Reviews/ReviewListRows.h"
#include "Lark/Courses/Services/CourseReviewAPI.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Courses {

using namespace Controls;
using CourseScreens::ShowError;
using Shell::Router;
using Shell::SignedInUserId;
using Texts::ScriptLocalization::Get;

// The reviews of a course, below their averages.
class CourseReviewOverlayView final : public Shell::ViewBase {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<CourseReviewOverlayView, ViewBase>({
            Field<&CourseReviewOverlayView::_list>(),
            Field<&CourseReviewOverlayView::_reviewElement>(),
            Field<&CourseReviewOverlayView::_summaryElement>(),
            Field<&CourseReviewOverlayView::_sortByElement>(),
            Field<&CourseReviewOverlayView::_writeButton>(),
            Field<&CourseReviewOverlayView::_writeReviewButtonText>(),
            Field<&CourseReviewOverlayView::_viewExtraActions>(),
            Handler<&CourseReviewOverlayView::Reload>(),
            Handler<&CourseReviewOverlayView::OnClick_WriteReview>(),
            Handler<&CourseReviewOverlayView::OnClick_Back>(),
        });
        return table;
    }

private:
    // The values are indexes into _pagers, so a further order needs a larger array there.
    enum SortType { Latest = 0, Written = 1 };

    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override
    {
        auto const courseId = StringExtensions::AsLong(context.GetParamOrDefault("courseid"));
        _fromView = context.GetParamOrDefault("from");
        // Coming back to the same loaded course keeps the pagers and only redraws. A load that did
        // not finish leaves _isLoaded false and starts anew.
        if (isPrevious && courseId == _courseId && _isLoaded) {
            _list->UpdateRows();
            UpdateBottomPanelButton(_hasReview);
            return;
        }
        _courseId = courseId;
        if (courseId < 1) {
            Shell::PopupManager::Error(Error::InvalidCourse());
            Router::PreviousOrDefault();
            return;
        }
        _currentSortType = Latest;
        _list->ShowLoading();
        UpdateBottomPanelButton(/*hasReview=*/false);
        TaskUtils::Forget(Reload());
    }

    Task<> Reload()
    {
        // False until the own review is known, so a return to the page before that reloads
        // everything.
        _isLoaded = false;
        _pagers = {};
        (void)co_await _load.Only(CourseReviewAPI::LoadSummaryByID(_courseId));
        ShowReviews();
        auto own = co_await _load.Also(CourseReviewAPI::GetUserReview(_courseId, SignedInUserId()));
        // Each round waits for the connection and asks again, until the own review could be
        // fetched. The write button stays hidden that long, as its label would be a guess.
        while (own.HasError()) {
            _writeButton->SetActive(false); // The list tells what is wrong, and fetches its reviews again.
            co_await _load.Also(Api::Connection::UntilBack());
            (void)co_await _load.Also(CourseReviewAPI::LoadSummaryByID(_courseId));
            own = co_await _load.Also(CourseReviewAPI::GetUserReview(_courseId, SignedInUserId()));
            _list->UpdateRows();
        }
        _isLoaded = true;
        _writeButton->SetActive(true);
        // No error with a null value means that the golfer has not reviewed the course.
        UpdateBottomPanelButton(own.Value() != nullptr);
    }

    // Each order keeps its pages, so that going back to it costs no request.
    void ShowReviews()
    {
        // A reference, so that a pager made here stays in its slot for the next visit to this
        // order.
        auto& pager = _pagers[_currentSortType];
        if (!pager)
            pager = CourseReviewAPI::GetCourseReviewPager(_courseId, _currentSortType == Latest ? "latest" : "written");
        _list->ShowPages(pager, [this](RowList& rows, std::vector<CourseReview> const& reviews) {
            rows.Add(_summaryElement, CourseReviewAPI::GetSummaryByID(_courseId));
            rows.Add(
                _sortByElement, _currentSortType == Latest ? "Latest" : "Written", [this] { OpenSortByOverlay(); });
            for (auto const& review : reviews)
                rows.Add(_reviewElement, review,
                    [this](int64_t userId) { TaskUtils::Forget(OnClick_OpenUserOptions(userId)); });
        });
    }

    void UpdateBottomPanelButton(bool hasReview)
    {
        // Kept for OnOpen, which passes it back in when the golfer returns.
        _hasReview = hasReview;
        _writeReviewButtonText->SetText(Get(hasReview ? "CourseReview_EditReview" : "CourseReviewView_4"));
    }

    void OpenSortByOverlay()
    {
        auto const row = [this](SortType type, char const* term) {
            return ButtonListButtonConfig{.Type = ButtonType::Radio,
                .Term = term,
                .Selected = type == _currentSortType,
                .OnClickCallback = [this, type](bool) { OnSortClicked(type); }};
        };
        BottomMenuOverlay::Open(Get("SortBy"), /*showCloseButton=*/true,
            {row(Latest, "Latest"), row(Written, "CourseReview_WrittenReviews")});
    }

    void OnSortClicked(SortType type)
    {
        // exchange gives the order used before: Latest to Written differs and shows the list anew,
        // while a tap on the current order does nothing.
        if (std::exchange(_currentSortType, type) != type)
            ShowReviews();
    }

    void OnClick_WriteReview()
    {
        CourseWriteReviewOverlay::Open(_fromView, _courseId, [this](bool completed) {
            // Reload drops both pagers, so that the new or changed review is fetched in either
            // order.
            if (completed && ShouldUpdate())
                TaskUtils::Forget(Reload());
        });
    }

    Task<> OnClick_OpenUserOptions(int64_t userId)
    {
        if (userId == SignedInUserId()) {
            OpenOwnReviewOptionsMenu();
            co_return;
        }
        auto& users = Services::Need<Api::UserAPI>();
        // A user already at hand opens the menu without a request; an unknown one is fetched, and
        // an error there ends the call before the menu.
        auto user = users.GetByIDNoFetch(userId);
        if (!user) {
            auto const fetched = co_await _author.Only(users.GetByID(userId, /*forceRefresh=*/true));
            if (ShowError(fetched.Error(), "CourseReviewOverlayView::OpenUserOptions"))
                co_return;
            user = fetched.Value();
        }
        _viewExtraActions->Open(user, /*onChanged=*/{}, Get("Options"));
    }

    void OpenOwnReviewOptionsMenu()
    {
        BottomMenuOverlay::Open(Get("Options"), /*showCloseButton=*/true,
            {*ButtonListHelper::Get(ButtonListType::EditCourseReview, [this](bool) { OnClick_WriteReview(); }),
                *ButtonListHelper::Get(
                    ButtonListType::DeleteCourseReview, [this](bool) { TaskUtils::Forget(OnDeleteReview()); })});
    }

    Task<> OnDeleteReview()
    {
        if (!co_await _deletion.Only(Shell::PopupManager::Confirm(
                Get("DeleteReview_Title"), Get("DeleteReview_Description"), Get("Delete"), Get("Cancel"))))
            co_return;
        // Made after the prompt, which needs input. It lives to the end of the coroutine, so input
        // stays blocked while the summary is loaded too.
        Shell::LoadingIndicator::Scope const loading({.PreventInput = true});
        auto const error = co_await _deletion.Also(CourseReviewAPI::DeleteReview(SignedInUserId(), _courseId));
        if (ShowError(error, "CourseReviewOverlayView::DeleteReview"))
            co_return;
        // Both orders may hold the review; one not opened yet has no pager.
        for (auto const& pager : _pagers) {
            if (pager)
                pager->RemoveAll([](CourseReview const& review) { return review.Author.Id == SignedInUserId(); });
        }
        UpdateBottomPanelButton(/*hasReview=*/false);

        // The deletion changed what the summary counts, so it is forced to load again.
        auto const summary = co_await _deletion.Also(CourseReviewAPI::LoadSummaryByID(_courseId, /*force=*/true));
        // Before the error check, so that the rows are updated even if the summary fails.
        _list->UpdateRows();
        // A course whose only review was this one now counts 0, and the page is left. After an
        // error the count is unknown and the page stays.
        if (!ShowError(summary.Error(), "CourseReviewOverlayView::DeleteReview") && summary.Value()
            && summary.Value()->ReviewCount < 1)
            Router::PreviousOrDefault();
    }

    void OnClick_Back() { Router::PreviousOrDefault(); }

    Handle<ItemList> _list;
    Handle<ReviewElement> _reviewElement;
    Handle<ReviewSummaryElement> _summaryElement;
    Handle<ReviewSortByElement> _sortByElement;
    Handle<Stage::Node> _writeButton;
    Handle<Stage::Label> _writeReviewButtonText;
    Handle<Account::ProfileViewExtraActions> _viewExtraActions;

    int64_t _courseId = -1;
    std::string _fromView;
    bool _isLoaded = false;
    bool _hasReview = false;
    SortType _currentSortType = Latest;
    std::array<std::shared_ptr<Api::Pager<CourseReview>>, 2> _pagers; // By order; made at first need.
    Stage::LatestLoad _load{this};
    Stage::LatestLoad _author{this};
    Stage::LatestLoad _deletion{this};
};

static auto const Registered = Stage::ComponentType::Add<CourseReviewOverlayView>("CourseReviewOverlayView");

}
