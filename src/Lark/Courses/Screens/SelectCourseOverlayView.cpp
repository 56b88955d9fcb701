#include <algorithm>

#include "Core/TaskUtils.h"
#include "Lark/Account/Screens/Choosing/ListSelectView.h"
#include "Lark/Base/SearchConstants.h"
#include "Lark/Controls/Overlays/DevicePermissionMissingOverlay.h"
#include "Lark/Controls/Overlays/LoadingIndicator.h"
#include "Lark/Controls/Tabs/SlidingTabIndicator.h"
#include "Lark/Courses/Screens/CoursesContentFiller.h"
#include "Lark/Courses/Services/CountryAPI.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Setup/Model/GameContestUtils.h"
#include "Lark/Setup/Screens/Round/SetupErrors.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/FocusManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Storage/MemoryCache.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"

namespace Lark::Courses {

using Account::ListSelectView;
using Maps::LocationService;
using Shell::PopupManager;
using Shell::Router;
namespace GameManager = GameSession::GameManager;
namespace ScriptLocalization = Texts::ScriptLocalization;

// Chooses the course of the current round, among the nearest or the played ones.
// TODO(Maps): a third tab with the course map and its panel, which drops an answer for a course no longer selected.
class SelectCourseOverlayView final : public Shell::ViewBase {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<SelectCourseOverlayView, ViewBase>({
            Field<&SelectCourseOverlayView::_tabs>(),
            Field<&SelectCourseOverlayView::_nearestSubView>(),
            Field<&SelectCourseOverlayView::_playedSubView>(),
            Field<&SelectCourseOverlayView::_nearestTitle>(),
            Field<&SelectCourseOverlayView::_playedTitle>(),
            Field<&SelectCourseOverlayView::_searchText>(),
            Field<&SelectCourseOverlayView::_countryFilterText>(),
            Field<&SelectCourseOverlayView::_locationPermissionIcon>(),
            Field<&SelectCourseOverlayView::_gpsHint>(),
            Handler<&SelectCourseOverlayView::SearchValueChanged>(),
            Handler<&SelectCourseOverlayView::OnClick_SelectCountryFilter>(),
            Handler<&SelectCourseOverlayView::OnClick_RequestLocationPermission>(),
            Handler<&SelectCourseOverlayView::OnClick_Back>(),
        });
        return table;
    }

private:
    static LocationService& Location() { return Services::Need<LocationService>(); }
    static bool HandleError(ErrorPtr const& error, std::string_view method)
    {
        return Setup::ReportError(error, "SelectCourseOverlayView", method);
    }

    void OnOpen(Shell::ViewContext const&, bool isPrevious) override
    {
        if (!isPrevious) {
            _searchText->SetTextWithoutNotify("");
            _country = {};
            _tabs->Init(/*tabIndex=*/0, [this](int tab, int) { ShowTab(tab); });
            _gpsHint->SetActive(false);
        }
        ShowTab(_tabs->ActiveTabIndex());
        _countryFilterText->SetText(_country.CountryName.empty()
                ? ScriptLocalization::Get("SelectCourseOverlayViewScript_1")
                : Texts::Outside(NameOf(_country)));

        _nearestSubView->TabBarTitle = _nearestTitle;
        _playedSubView->TabBarTitle = _playedTitle;
        for (auto const& list : {_nearestSubView, _playedSubView})
            list->Initialize(
                Shell::SignedInUserId(), [this](CoursePtr course) { return ListItemClick(std::move(course)); });
        FilterSubviews();
        TaskUtils::Forget(LoadMarks());

        _subscriptions.Clear();
        _subscriptions +=
            UserCoursesAPI::OnCourseTagged().Add([this](int64_t, CourseTag) { _playedSubView->ReInitialize(); });
        _subscriptions += Services::Need<Shell::FocusManager>().OnFocus.Add([this](bool hasFocus) {
            if (hasFocus && std::exchange(_checkLocationPermissionOnFocus, false))
                AskForLocation(/*explainsRefusal=*/false);
        });
        if (!isPrevious || CourseAPI::UseGpsForCourseListing())
            AskForLocation(/*explainsRefusal=*/false);
    }

    void OnClose(bool) override
    {
        _subscriptions.Clear();
        _checkLocationPermissionOnFocus = false;
        _nearestSubView->Close();
        _playedSubView->Close();
    }

    void ShowTab(int tab)
    {
        _nearestSubView->GetNode()->SetActive(tab == 0);
        _playedSubView->GetNode()->SetActive(tab == 1);
    }

    // The list doesn't wait for the favourites: a golfer may have no network on the first tee.
    Task<> LoadMarks()
    {
        auto const marks = co_await _marksLoad.Only(UserCoursesAPI::FetchCurrentUserCourseInfos());
        if (!marks.HasError())
            _nearestSubView->ReInitialize();
    }

    void OnClick_Back() { Router::PreviousOrDefault(); }

    // ---- Location

    void AskForLocation(bool explainsRefusal)
    {
        auto const answer = [self = Handle(this), explainsRefusal](bool isGranted) {
            if (!self || !self->ShouldUpdate())
                return;
            if (!isGranted && explainsRefusal) {
                self->_checkLocationPermissionOnFocus = true;
                TaskUtils::Forget(Controls::DevicePermissionMissingOverlay::Open(Device::Permission::Location));
            }
            TaskUtils::Forget(self->RefreshLocationServices(isGranted));
        };
        Location().EnsurePermissions([=] { answer(true); }, [=] { answer(false); });
    }

    Task<> RefreshLocationServices(bool hasPermission)
    {
        _locationWait.Cancel();
        if (hasPermission)
            co_await _locationWait.Only(Maps::WaitForLocationOrTime(&Location(), TimeSpan::FromSeconds(3)).Wait());
        bool const isLocated = hasPermission && Location().HasLocation();
        CourseAPI::SetUseGpsForCourseListing(isLocated);
        _gpsHint->SetActive(!isLocated);
        _locationPermissionIcon->SetColor(Shell::ColorManager::GetColor(isLocated ? "CVGREEN" : "LISTITEM_SELECTED"));
        _nearestSubView->ReInitialize();
    }

    Task<> OnClick_RequestLocationPermission()
    {
        if (!CourseAPI::UseGpsForCourseListing()) {
            AskForLocation(/*explainsRefusal=*/true);
        } else if (co_await PopupManager::Confirm(ScriptLocalization::Get("Popup_DisableGPSCourseList_Headline"),
                       ScriptLocalization::Get("Popup_DisableGPSCourseList_Content"))) {
            co_await RefreshLocationServices(/*hasPermission=*/false);
        }
    }

    // ---- Search and country

    static std::string NameOf(CountryObject const& country)
    {
        return Texts::Globalization::ToLocalizedCountry(country.CountryCode, country.CountryName);
    }

    Task<> SearchValueChanged(std::string value)
    {
        _typing.Cancel();
        if (!value.empty())
            co_await _typing.Only(TaskUtils::SafeDelay(SearchConstants::SearchWaitTime));
        FilterSubviews();
    }

    void FilterSubviews()
    {
        _nearestSubView->FilterCourses(_searchText->Text(), _country.CountryName);
        _playedSubView->FilterCourses(_searchText->Text(), _country.CountryName);
    }

    void OnClick_SelectCountryFilter()
    {
        ListSelectView::Options options{.Title = ScriptLocalization::Get("SelectCountryView_1"), .IsOrderedData = true};
        for (auto const& country : Services::Need<CountryAPI>().CountryList()) {
            if (country.CountryName.find('_') == std::string::npos)
                options.Data.push_back({.Name = NameOf(country), .Data = country});
        }
        std::ranges::sort(options.Data, {}, &ListSelectView::ListItem::Name);
        options.Data.insert(options.Data.begin(),
            {.Name = ScriptLocalization::Get("SelectCourseOverlayViewScript_1"), .Data = CountryObject()});
        options.CallBack = [this](std::any const& country) { _country = std::any_cast<CountryObject>(country); };
        Storage::MemoryCache::Set("larkselectcountry", std::optional(std::move(options)));
        Router::Next("/listselect/larkselectcountry", /*ignoreIfAlreadyOpen=*/true);
    }

    // ---- Picking

    Task<> ListItemClick(CoursePtr course)
    {
        Result<CoursePtr> const full = co_await _pick.Only(FetchWithIndicator(course->CourseId));
        if (HandleError(full.Error(), "ListItemClick"))
            co_return;
        auto const game = GameManager::Current();
        auto const round = GameManager::CurrentRound();
        if (round && round->Contests.HasContests() && !Game::TournamentUtils::IsBusinessTournament(game.get())) {
            if (!co_await _pick.Only(PopupManager::Confirm(ScriptLocalization::Get("Popup_ConfirmContestReset_Title"),
                    ScriptLocalization::Get("Popup_ConfirmContestReset_Content"))))
                co_return;
            Setup::GameContestUtils::ResetContestsForRound(game, GameManager::CurrentRound());
        }
        if (!HandleError(game->SetCourse(GameManager::CurrentRound(), full.Value()), "UpdateCourse"))
            Router::Previous();
    }

    static Task<Result<CoursePtr>> FetchWithIndicator(int64_t courseId)
    {
        Controls::LoadingIndicator::Scope const loading;
        co_return co_await Services::Need<CourseAPI>().FetchById(courseId);
    }

    Handle<Controls::SlidingTabIndicator> _tabs;
    Handle<CoursesContentFiller> _nearestSubView;
    Handle<CoursesContentFiller> _playedSubView;
    Handle<Stage::Label> _nearestTitle;
    Handle<Stage::Label> _playedTitle;
    Handle<Stage::InputField> _searchText;
    Handle<Stage::Label> _countryFilterText;
    Handle<Stage::Label> _locationPermissionIcon;
    Handle<Stage::Node> _gpsHint;

    CountryObject _country; // Without a name: all of them.
    bool _checkLocationPermissionOnFocus = false; // It may have been granted in the device's settings.
    Subscriptions _subscriptions;
    Stage::LatestLoad _marksLoad{this};
    Stage::LatestLoad _locationWait{this};
    Stage::LatestLoad _typing{this};
    Stage::LatestLoad _pick{this};
};

static auto const Registered = Stage::ComponentType::Add<SelectCourseOverlayView>("SelectCourseOverlayView");

}
