#include "Core/StringExtensions.h"
#include "Lark/Controls/Tabs/SlidingTabIndicator.h"
#include "Lark/Courses/Screens/Browse/CourseListLocation.h"
#include "Lark/Courses/Screens/Browse/CourseMapPanel.h"
#include "Lark/Courses/Screens/Browse/CourseSearch.h"
#include "Lark/Courses/Screens/CoursesContentFiller.h"
#include "Lark/Game/Model/Operations/NineHoles.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Setup/Model/GameContestUtils.h"
#include "Lark/Setup/Model/StartingHoles.h"
#include "Lark/Setup/Screens/Round/SetupErrors.h"
#include "Lark/Setup/Services/RoundChange.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Storage/MemoryCache.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Courses {

using Shell::PopupManager;
using Shell::Router;
namespace GameManager = GameSession::GameManager;
namespace ScriptLocalization = Texts::ScriptLocalization;

// Chooses the course of the current round: among the nearest or the played ones, or on the map. The route may name
// "courses" in the MemoryCache to begin with, or have it open "fromprofile" on the courses that "userid" has played.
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
            Field<&SelectCourseOverlayView::_map>(),
            Field<&SelectCourseOverlayView::_search>(),
            Field<&SelectCourseOverlayView::_location>(),
            Handler<&SelectCourseOverlayView::FilterSubviews>(),
            Handler<&SelectCourseOverlayView::SortNearest>(),
            Handler<&SelectCourseOverlayView::OnSearchCleared>(),
            Handler<&SelectCourseOverlayView::OnClick_Back>(),
        });
        return table;
    }

private:
    enum Tab { NearestTab, PlayedTab, MapTab };

    static bool HandleError(ErrorPtr const& error, std::string_view method)
    {
        return Setup::ReportError(error, "SelectCourseOverlayView", method);
    }

    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override
    {
        using namespace Game::TournamentUtils;
        auto const game = GameManager::Current();
        _tabs->ToggleTab(MapTab, !IsUserTournament(game.get()) && !IsRvBTournament(game.get()));
        bool const isFromProfile = context.RouteParams.contains("fromprofile");
        auto const routeUserId = isFromProfile ? StringExtensions::AsLong(context.GetParamOrDefault("userid")) : 0;
        if (!isPrevious) {
            _tabs->Init(isFromProfile ? PlayedTab : NearestTab, [this](int tab, int) { ShowTab(tab); });
            _coursesArray = Storage::MemoryCache::Consume<std::vector<CoursePtr>>(context.GetParamOrDefault("courses"));
        }
        _search->Open(isPrevious);
        ShowTab(_tabs->ActiveTabIndex());

        _nearestSubView->TabBarTitle = _nearestTitle;
        _playedSubView->TabBarTitle = _playedTitle;
        for (auto const& list : {_nearestSubView, _playedSubView}) {
            list->Initialize(routeUserId > 0 ? routeUserId : Shell::SignedInUserId(), Picker());
            list->FilterCourses(_search->Text(), _search->Country());
        }
        if (!_coursesArray.empty())
            _nearestSubView->SetCourses(_coursesArray);
        _tagged = UserCoursesAPI::OnCourseTagged().Add([this](int64_t, CourseTag) { _playedSubView->ReInitialize(); });
        _location->Open(isPrevious);
    }

    void OnClose(bool) override
    {
        _tagged.End();
        _location->Close();
        _map->DisableMap();
        _nearestSubView->Close();
        _playedSubView->Close();
    }

    void ShowTab(int tab)
    {
        _nearestSubView->GetNode()->SetActive(tab == NearestTab);
        _playedSubView->GetNode()->SetActive(tab == PlayedTab);
        if (tab != MapTab)
            return _map->DisableMap();
        _map->DisplayMap(Picker());
        _map->FilterCourses(_search->Text(), _search->Country());
    }

    void FilterSubviews()
    {
        _nearestSubView->FilterCourses(_search->Text(), _search->Country());
        _playedSubView->FilterCourses(_search->Text(), _search->Country());
        _map->FilterCourses(_search->Text(), _search->Country());
    }

    void SortNearest() { _nearestSubView->ReInitialize(); }

    void OnSearchCleared()
    {
        Services::Need<GameSession::GameService>().Analytics.Log("Search_Course", {{"event_action", "Select_Course"}});
    }

    void OnClick_Back()
    {
        if (_map->HasSelection())
            _map->HideCourseSelectedPanel();
        else
            Router::PreviousOrDefault();
    }

    CourseCell::OnPicked Picker()
    {
        return [this](CoursePtr course) { return ListItemClick(std::move(course)); };
    }

    Task<> ListItemClick(CoursePtr course)
    {
        Result<CoursePtr> const full = co_await _pick.Only(FetchWithIndicator(course->CourseId));
        if (HandleError(full.Error(), "ListItemClick"))
            co_return;
        auto const game = GameManager::Current();
        auto const round = GameManager::CurrentRound();
        if (auto const present = round ? game->GetCourseById(round->CourseId()) : nullptr;
            present && present->Id == course->CourseId && !present->Teeboxes.empty()) {
            Storage::MemoryCache::Set("PickedCourse", course->CourseId);
            Router::Previous(); // The tees that were chosen there stay.
            co_return;
        }
        if (Game::TournamentUtils::IsAppTournament(game.get())
            && GameSession::GameScoringUtils::IsScoringStarted(game, round)) {
            if (co_await _pick.Only(MoveScoredRound(full.Value())))
                Router::Previous();
            co_return;
        }
        if (round && !Game::TournamentUtils::IsBusinessTournament(game.get())) {
            if (round->PlayedContests().HasContests()
                && !co_await _pick.Only(
                    PopupManager::Confirm(ScriptLocalization::Get("Popup_ConfirmContestReset_Title"),
                        ScriptLocalization::Get("Popup_ConfirmContestReset_Content"))))
                co_return;
            Setup::GameContestUtils::ResetContestsForRound(game, round);
        }
        if (!HandleError(game->SetCourse(GameManager::CurrentRound(), full.Value()), "UpdateCourse"))
            Router::Previous();
    }

    // For rounds of events. Where a single round gets its course, the golfer is asked at the end.
    static Task<bool> MoveScoredRound(CoursePtr course)
    {
        auto const move = [course](Game::GameEvent& game, Game::EventRoundPtr const& round) {
            round->Contests.Reset();
            game.SetCourse(round, course);
            if (Game::HasOnlyNineHoles(game, *round))
                Setup::PlayHoles(game, *round, Game::HolesType::Front9);
        };
        return Setup::ChangeRound(move,
            {.Headline = ScriptLocalization::Get("Popup_ConfirmCourseChange_Headline"),
                .Text = ScriptLocalization::Get("Popup_ConfirmCourseChange_Text", "", "")});
    }

    static Task<Result<CoursePtr>> FetchWithIndicator(int64_t courseId)
    {
        Shell::LoadingIndicator::Scope const loading;
        co_return co_await Services::Need<CourseAPI>().FetchById(courseId);
    }

    Handle<Controls::SlidingTabIndicator> _tabs;
    Handle<CoursesContentFiller> _nearestSubView;
    Handle<CoursesContentFiller> _playedSubView;
    Handle<Stage::Label> _nearestTitle;
    Handle<Stage::Label> _playedTitle;
    Handle<CourseMapPanel> _map;
    Handle<CourseSearch> _search;
    Handle<CourseListLocation> _location;

    std::vector<CoursePtr> _coursesArray;
    Subscription _tagged;
    Stage::LatestLoad _pick{this};
};

static auto const Registered = Stage::ComponentType::Add<SelectCourseOverlayView>("SelectCourseOverlayView");

}
