/*
 * Shows a single course with its names, location, review summary, the golfer's two marks and the
 * rounds section below. OnOpen reads the id from the route and starts Load, which fetches the
 * course, stores it in _course, fills the page and then lets the rounds section load. _course is
 * the state the methods share: null from Reset until a fetch succeeds, and the source of the id
 * for the links and toggles. The marks themselves are not kept here; ShowMarks asks UserCoursesAPI
 * again at each call.
 */
#include "Core/Format.h"
#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Device/PlatformUtils.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Controls/Lists/FailedPage.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Controls/Overlays/Menus/BottomMenuOverlay.h"
#include "Lark/Courses/Screens/CourseScreens.h"
#include "Lark/Courses/Screens/Page/CourseReviewWidget.h"
#include "Lark/Courses/Screens/Page/CourseRoundsSection.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Courses/Services/UserCoursesAPI.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/URL.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Courses {

using Shell::Router;
using Texts::Outside;
using Texts::ScriptLocalization::Get;

// The page of a course.
class CourseView final : public Shell::ViewBase {
public:
    static MemberTable const& Members()
    {
        // Built once, on the first call. The run-time state _course, _fade and _load is left out
        // of the table.
        static auto const table = MemberTable::Of<CourseView, ViewBase>({
            Field<&CourseView::_state>(),
            Field<&CourseView::_scroll>(),
            Field<&CourseView::_scrolledBar>(),
            Field<&CourseView::_barTitle>(),
            Field<&CourseView::_courseNameTextObject>(),
            Field<&CourseView::_courseClubNameTextObject>(),
            Field<&CourseView::_courseLocationTextObject>(),
            Field<&CourseView::_infoCG>(),
            Field<&CourseView::_directionsCG>(),
            Field<&CourseView::_courseReviewWidget>(),
            Field<&CourseView::_holeByHoleButton>(),
            Field<&CourseView::_bucketIcon>(),
            Field<&CourseView::_favoriteIcon>(),
            Field<&CourseView::_rounds>(),
            Handler<&CourseView::OnScroll>(),
            Handler<&CourseView::OnClick_ViewHoleByHole>(),
            Handler<&CourseView::OnClick_OpenMap>(),
            Handler<&CourseView::OnClick_MoreMenu>(),
            Handler<&CourseView::OnClick_ViewPlayedRounds>(),
            Handler<&CourseView::ShowCourseScoreCard>(),
            Handler<&CourseView::BucketListClicked>(),
            Handler<&CourseView::FavoriteClicked>(),
            Handler<&CourseView::OnClick_Back>(),
        });
        return table;
    }

private:
    static constexpr float TitleFadeInTimeSeconds = 0.14f;

    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override
    {
        auto const courseId = StringExtensions::AsLong(context.GetParam("courseid"));
        // What shows is kept only on the way back to the very course it belongs to. Returning to
        // course 12 while _course holds 12 keeps it; with 15 in _course, or none, the page starts
        // afresh.
        bool const isKept = isPrevious && _course && _course->CourseId == courseId;
        if (!isKept)
            Reset();
        // Not on the way back, or the reviews could never be left.
        bool const showsReviews = !isPrevious && context.RouteParams.contains("showreviews");
        // OnOpen does not wait for the load, so the page is open before the course has come.
        TaskUtils::Forget(Load(courseId, isKept, showsReviews));
    }

    void Reset()
    {
        // Cleared before ShowMarks below, which then draws both icons in their off state.
        _course = nullptr;
        _state->ShowLoading();
        _courseReviewWidget->Reset();
        _rounds->Reset();
        // Stopped before the content goes back to the top, so that a scroll still in motion does
        // not carry it away again.
        _scroll->StopMovement();
        _scroll->Content->SetAnchoredY(0);
        // Called by hand to bring the bar in line with the new offset: 0 is not above 400, so bar
        // and title are hidden.
        OnScroll();
        ShowMarks();
    }

    // The course is fetched even when the page is kept, so that the shown data is renewed without
    // a loading state in between.
    Task<> Load(int64_t courseId, bool isKept, bool showsReviews)
    {
        auto const course = co_await _load.Only(Services::Need<CourseAPI>().FetchById(courseId));
        // On failure _course stays as it was: null after Reset, or the kept course.
        if (course.HasError())
            co_return Controls::FailedPage::Cover(*this, course.Error());
        // Leaves before _course is set. It is still null then, since this flag implies a Reset in
        // OnOpen, and so the way back from the reviews finds nothing to keep and loads the page in
        // full.
        if (showsReviews) {
            CourseScreens::OpenReviews(courseId);
            co_return;
        }
        // Must come before PopulateCourseData, which reads _course without a null test.
        _course = course.Value();
        PopulateCourseData(isKept);
        // Awaited last, so the upper part of the page is filled while the rounds are still on
        // their way.
        co_await _rounds->Load(_course);
    }

    // The flag is Load's isKept, not the isPrevious of OnOpen: going back to a page that had to be
    // reset counts as new here.
    void PopulateCourseData(bool isPrevious)
    {
        _state->ShowContent();
        _barTitle->SetText(Outside(_course->CourseName));
        _courseNameTextObject->SetText(Outside(_course->CourseName));
        _courseClubNameTextObject->SetText(Outside(_course->ClubName));
        _courseLocationTextObject->SetText(Outside(_course->GetLocationString(/*includeState=*/false)));
        // Fades in only for a newly shown course. On a kept page the texts are already visible,
        // and starting from alpha 0 would make them blink.
        if (!isPrevious) {
            _infoCG->SetAlpha(0);
            _fade = Stage::Tweens::Fade(_infoCG.Get(), 1, TitleFadeInTimeSeconds)->SetEase(Stage::Ease::OutCubic);
        }
        _courseReviewWidget->Setup(_course->CourseId, isPrevious);
        // The scorecard pointer is tested before its GPS question, since a course may come without
        // one.
        _holeByHoleButton->SetActive(HasMapCoordinates() && _course->Scorecard && _course->Scorecard->HasFairwayGPS());
        // Dimmed rather than hidden, because a tap without coordinates still explains itself with
        // a popup in OnClick_OpenMap.
        _directionsCG->SetAlpha(HasMapCoordinates() ? 1 : 0.5f);
        ShowMarks();
    }

    // Needs a non-null _course. Valid coordinates alone are not enough; the course must be
    // official too.
    bool HasMapCoordinates() const { return _course->IsOfficial && _course->Geolocation.IsValid(); }

    // Without a course both marks count as off, which lets Reset call this.
    void ShowMarks()
    {
        auto const show = [](Stage::Label& label, std::string const& icon, bool isOn) {
            // Picks the icon by name: "favorite" when on, "favorite_border" when off.
            label.SetIcon(isOn ? icon : icon + "_border");
            label.SetColor(Shell::ColorManager::GetColor(isOn ? "CVGREEN" : "INK_DEFAULT"));
        };
        show(*_bucketIcon, "bookmark", _course && UserCoursesAPI::IsTaggedWished(_course->CourseId));
        show(*_favoriteIcon, "favorite", _course && UserCoursesAPI::IsFavorite(_course->CourseId));
    }

    // The mark shows at once, and goes again if the server refuses it.
    Task<> ShowMarksDuring(Task<> request)
    {
        ShowMarks();
        co_await request;
        // Reads the mark of whichever course _course holds by now, which need not be the one that
        // was toggled.
        ShowMarks();
    }

    void BucketListClicked()
    {
        // A tap before the course has come does nothing.
        if (_course)
            TaskUtils::Forget(ShowMarksDuring(CourseScreens::ToggleTag(_course->CourseId, CourseTag::wished)));
    }

    void FavoriteClicked()
    {
        if (_course)
            TaskUtils::Forget(ShowMarksDuring(CourseScreens::ToggleFavorite(_course->CourseId)));
    }

    void OnScroll()
    {
        constexpr float NameIsCovered = 400;
        // An offset of exactly 400 still hides the bar; 401 shows it.
        bool const isScrolled = _scroll->Content->AnchoredPosition().Y > NameIsCovered;
        _scrolledBar->SetActive(isScrolled);
        _barTitle->GetNode()->SetActive(isScrolled);
    }

    void OnClick_ViewHoleByHole()
    {
        if (!_course) {
            Shell::PopupManager::Error(Get("CourseView_NoCourse"));
            Analytics::Log("CourseView_MapOpened_ErrorCourseNotInitialized");
            return;
        }
        Analytics::Log("CourseView_MapOpened");
        Router::Next(Format::Text("/courses/gpsview/{0}", _course->CourseId));
    }

    void OnClick_OpenMap()
    {
        if (HasMapCoordinates())
            Device::PlatformUtils::OpenGPSCoords(
                float(_course->Geolocation.Latidute), float(_course->Geolocation.Longitude));
        else
            TaskUtils::Forget(
                Shell::PopupManager::Ok(Get("Popup_GPS_Unavailable_Title"), Get("Popup_GPS_Unavailable_Content")));
    }

    void OnClick_MoreMenu()
    {
        auto const support = Controls::ButtonListHelper::Get(
            Controls::ButtonListType::Support, [](bool) { Shell::Support::OpenSupport(); });
        Controls::BottomMenuOverlay::Open("", /*showCloseButton=*/true, {*support});
    }

    void OnClick_ViewPlayedRounds()
    {
        Router::Next(Format::Text("/courses/playedrounds/bycourse/{0}", _course->CourseId));
    }
    void ShowCourseScoreCard() { Router::Next(Format::Text("/courses/scorecard/id/{0}", _course->CourseId)); }
    void OnClick_Back() { Router::PreviousOrDefault(); }

    Handle<Controls::PageState> _state; // Covers the page while there is no course.
    Handle<Stage::ScrollView> _scroll;
    Handle<Stage::Node> _scrolledBar;
    Handle<Stage::Label> _barTitle;
    Handle<Stage::Label> _courseNameTextObject;
    Handle<Stage::Label> _courseClubNameTextObject;
    Handle<Stage::Label> _courseLocationTextObject;
    Handle<Stage::CanvasGroup> _infoCG;
    Handle<Stage::CanvasGroup> _directionsCG;
    Handle<CourseReviewWidget> _courseReviewWidget;
    Handle<Stage::Node> _holeByHoleButton;
    Handle<Stage::Label> _bucketIcon;
    Handle<Stage::Label> _favoriteIcon;
    Handle<CourseRoundsSection> _rounds;

    // Null while no course has loaded. Only Reset and Load change it.
    CoursePtr _course;
    Stage::TweenSlot _fade;
    Stage::LatestLoad _load{this};
};

// Runs during static initialisation, so the type is registered under this name without a call from
// elsewhere.
static auto const Registered = Stage::ComponentType::Add<CourseView>("CourseView");

}
