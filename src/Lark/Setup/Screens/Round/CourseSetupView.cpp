/*
 * Runs the screen on which a round gets its course, in the modes "wizard", "edit" and
 * "closedgame". Opening shows the round at once, then asks for the location; the answer sorts the
 * candidate courses, and SetupGame makes a game if the wizard has none, or may move the round to
 * the nearest course. MoveRoundTo is the way the round changes course here, and it keeps a
 * snapshot of the one it leaves so that a return loses nothing. In edit mode a new course counts
 * as a mere look until Next or Done has confirmed it. The same game events that follow a change
 * redraw the screen.
 */
#include <algorithm>

#include "Core/TaskUtils.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Controls/Overlays/DevicePermissionMissingOverlay.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/GameSession/Screens/GameView.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GamePermissions.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Game/Model/Operations/NineHoles.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Setup/Screens/Round/CourseSetupBlocks.h"
#include "Lark/Setup/Screens/Round/GameSettingsWidgets.h"
#include "Lark/Setup/Screens/Round/SetupErrors.h"
#include "Lark/Setup/Services/CompetitionService.h"
#include "Lark/Setup/Model/GameContestUtils.h"
#include "Lark/Setup/Services/CourseSortingUtils.h"
#include "Lark/Setup/Services/FormerCourse.h"
#include "Lark/Setup/Services/NewGame.h"
#include "Lark/Setup/Services/RoundChange.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Storage/MemoryCache.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Setup/Screens/Competitions/WeeklyCompetitionOverlay.h"
#include "Stage/Controls/Control.h"
#include "Stage/LatestLoad.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

using namespace Game;
using namespace GameSession;
using Courses::CourseAPI;
using Courses::CoursePtr;
using Maps::LocationService;
using Shell::LoadingIndicator;
using Shell::PopupManager;
using Shell::Router;
namespace ScriptLocalization = Texts::ScriptLocalization;

// A course that has closed is in no catalogue any more, but still in the games that were played there.
static CoursePtr FindCourse(GameEvent const& game, EventRound const& round)
{
    // The catalogue comes first. Otherwise a course is built from the game's own copy, with just
    // the id, the names and the position, which is enough for the header. The result is null if
    // neither knows the id.
    auto course = Services::Need<CourseAPI>().GetById(round.CourseId());
    auto const copy = game.GetCourseById(round.CourseId());
    if (!course && copy) {
        course = std::make_shared<Courses::Course>();
        course->CourseId = copy->Id;
        course->CourseName = copy->Name;
        course->ClubName = copy->ClubName;
        course->Geolocation = copy->Geolocation;
    }
    return course;
}

// Where a round is played. It makes the game if there is none: every single round begins here.
class CourseSetupView final : public GameSession::GameView, public Maps::ILocation, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<CourseSetupView, GameView>({
            Field<&CourseSetupView::_title>(),
            Field<&CourseSetupView::_header>(),
            Field<&CourseSetupView::_animatedHeader>(),
            Field<&CourseSetupView::_holes>(),
            Field<&CourseSetupView::_teeboxes>(),
            Field<&CourseSetupView::_generalInfo>(),
            Field<&CourseSetupView::_previousCourseButton>(),
            Field<&CourseSetupView::_nextCourseButton>(),
            Field<&CourseSetupView::_changeCourseButton>(),
            Field<&CourseSetupView::_cancelButton>(),
            Field<&CourseSetupView::_nextButton>(),
            Field<&CourseSetupView::_doneButton>(),
            Field<&CourseSetupView::_locationPermissionRow>(),
            Field<&CourseSetupView::_locationPermissionToggle>(),
            Handler<&CourseSetupView::OnClick_ToggleLocation>(),
            Handler<&CourseSetupView::OnClick_ChangeCourse>(),
            Handler<&CourseSetupView::OnClick_Next>(),
            Handler<&CourseSetupView::OnClick_Done>(),
            Handler<&CourseSetupView::OnClick_Cancel>(),
        });
        return table;
    }

    bool AllowClose() const override { return false; }
    // Back does the same as the visible button of the mode. Outside the wizard it therefore can't
    // get past the question about a changed course.
    void OnBackNavigationRequested() override
    {
        TaskUtils::Forget(_viewMode == "wizard" ? OnClick_Cancel() : OnClick_Done());
    }

private:
    // The side from which the new course slides in.
    enum class TransitionFlag { None, Left, Right };

    static LocationService& Location() { return Services::Need<LocationService>(); }
    // Callers stop when this returns true, so a null error has to pass through it as false.
    static bool HandleError(ErrorPtr const& error, std::string_view method)
    {
        return ReportError(error, "CourseSetupView", method);
    }
    bool IsWizardMode() const { return _viewMode == "wizard"; }

    void OnGameViewOpen(Shell::ViewContext const& context, bool isPrevious) override
    {
        // The mode is read before anything else, because the rest of the view branches on it. If
        // the game is cleared below, SetupGame later finds no round and creates a new one. A
        // return to the view keeps the game.
        _viewMode = context.GetParamOrDefault("mode");
        if (!IsWizardMode() || isPrevious || !GameManager::CurrentRound())
            return;
        // A new round doesn't take over a game that is being played or watched.
        auto const game = GameManager::Current();
        if (GameManager::IsSpectating() || GameScoringUtils::IsScoringStarted(game)
            || TournamentUtils::IsTournament(game.get()))
            GameManager::Clear();
    }

    // Without a game, everybody counts as a spectator.
    bool ShouldRouteAsSpectator(GameEventPtr const& game, EventRoundPtr const& round) override
    {
        // Without a round the view must stay open, since the wizard has yet to create one.
        return round && GameView::ShouldRouteAsSpectator(game, round);
    }

    void OnOpen(Shell::ViewContext const&, bool isPrevious, GameEventPtr const& game, EventRoundPtr const& round,
        RoundGroupPtr const&) override
    {
        // Only a fresh visit starts from nothing. Coming back from a later screen keeps the
        // snapshots and the course under consideration.
        if (!isPrevious) {
            _lastCourseId = _savedCourseId = _proposedCourseId = -1;
            _formerCourses.clear();
            _holes->ForgetChoice();
        }
        Location().Register(this);
        // Positions can arrive before the first sorting. SetupGame ignores those calls until
        // RefreshLocationServices has finished, but the list is sorted already.
        _locationChanged = Location().OnLocationChanged.Add([this](auto const&) {
            SortCourses();
            SetupGame();
        });
        _title->SetTerm(IsWizardMode() ? "CourseSetup_NewRound" : "GameSettings_CourseSetup");
        _cancelButton->SetActive(IsWizardMode());
        _nextButton->SetActive(IsWizardMode());
        _doneButton->SetActive(!IsWizardMode());
        _locationPermissionRow->SetActive(false);

        // A position that has come meanwhile moves the round, unless the user has chosen a course.
        bool const hadLocation = std::exchange(_hasLocationCached, Location().HasLocation());
        _refreshCourse = !hadLocation && _hasLocationCached;
        if (round) {
            // Consumed, so a pick counts for one opening only.
            auto const picked = Storage::MemoryCache::Consume<int64_t>("PickedCourse");
            // Say the saved course is 10 and the user looked at 20. OnClose put the round back on
            // 10 and left _lastCourseId at 20. On return without a pick, the round goes to 20
            // again. If the user has picked 10 itself, this branch is skipped and the next one
            // settles on 10.
            if (IsCourseUnanswered() && round->CourseId() == _savedCourseId && picked != _savedCourseId) {
                MoveRoundTo(_lastCourseId, "OnOpen"); // The look at it goes on.
            } else if (std::exchange(_lastCourseId, round->CourseId()) != round->CourseId()) {
                _refreshCourse = false;
                // The course was changed outside this view. If the round has been on it during
                // this visit, its snapshot is put back.
                if (auto const former = _formerCourses.find(round->CourseId()); former != _formerCourses.end())
                    HandleError(former->second.BringBack(*game, round), "OnOpen");
            }
            // Set once for a visit, and again after Next has reset it to -1. This is the course to
            // which a declined change returns.
            if (_savedCourseId < 1)
                _savedCourseId = round->CourseId();
        }
        _game = game;
        ShowRound(game, round);
        // Stays until RefreshLocationServices hides it, or OnClose if the view goes first.
        LoadingIndicator::Show(this, {.PreventInput = true});
        AskForLocation(/*explainsRefusal=*/false);
    }

    void OnClose() override
    {
        // Comes before the round is moved back, so that what was set up on the looked-at course
        // can be restored on return.
        RememberCourse();
        // A running round takes another course only with Done. Whoever comes back goes on with it.
        if (IsCourseUnanswered() && _game.lock() == GameManager::Current()) {
            // MoveRoundTo sets _lastCourseId to the saved course, which would make the question
            // look answered. Putting the old value back lets OnOpen take up the look again.
            auto const lookedAt = _lastCourseId;
            MoveRoundTo(_savedCourseId, "OnClose");
            _lastCourseId = lookedAt;
        }
        _hasLocationCached = Location().HasLocation();
        // Closes the gate in SetupGame until the next opening has sorted its candidates.
        _isFetchingLocation = _hasCandidates = false;
        _locationChanged.End();
        Location().Unregister(this);
        LoadingIndicator::Hide(this);
        _header->StopFollowingLocation();
        _holes->Setup(nullptr, nullptr);
        // Lets the next opening ask for the tees again, even for the same course.
        _requestedCourseId = 0;
    }

    // OnClick_ChangeCourse doesn't redraw anything itself. The new course appears, with its slide,
    // when this event arrives.
    void OnCurrentGameChanged(GameEventPtr const&, EventRoundPtr const&, RoundGroupPtr const&) override { SetupGame(); }

    // ---- Location

    void AskForLocation(bool explainsRefusal)
    {
        // The user can answer the permission prompt long after the view has closed or gone, hence
        // the handle and the check before anything is touched. The explanation of a refusal is
        // only opened after a tap on the toggle, not on every opening.
        auto const answer = [self = Handle(this), explainsRefusal](bool isGranted) {
            if (!self || !self->ShouldUpdate())
                return;
            if (!isGranted && explainsRefusal)
                TaskUtils::Forget(Controls::DevicePermissionMissingOverlay::Open(Device::Permission::Location));
            TaskUtils::Forget(self->RefreshLocationServices(isGranted));
        };
        Location().EnsurePermissions([=] { answer(true); }, [=] { answer(false); });
    }

    Task<> RefreshLocationServices(bool hasPermission)
    {
        // A second call during the wait leaves the work to the first one.
        if (std::exchange(_isFetchingLocation, true))
            co_return;
        // Waits at most three seconds for a position; after that the list is sorted without one.
        // If permission is there but the user has location switched off, the popup is shown once,
        // until the toggle is turned on again.
        if (hasPermission && Location().IsEnabledByUser)
            co_await _locationWait.Only(Maps::WaitForLocationOrTime(&Location(), TimeSpan::FromSeconds(3)).Wait());
        else if (hasPermission && !std::exchange(_gpsDisabledErrorShown, true))
            PopupManager::Show("GPSDisabled");
        // Has to be cleared before SetupGame below, which does nothing while it is set. The same
        // goes for _hasCandidates, which must be true by then.
        _isFetchingLocation = false;

        bool const hasLocation = hasPermission && Location().HasLocation();
        _locationPermissionToggle->SetIsOnWithoutNotify(hasLocation);
        // The row that offers location is only for new rounds that lack a position.
        _locationPermissionRow->SetActive(!hasLocation && IsWizardMode());
        LoadingIndicator::Hide(this);
        SortCourses();
        _hasCandidates = true;
        SetupGame();
    }

    Task<> OnClick_ToggleLocation(bool isOn)
    {
        if (isOn) {
            _gpsDisabledErrorShown = false;
            // The round may move to the nearest course only if it is still on the proposed one.
            // With 7 proposed and 7 shown it may; after the golfer has gone on to 9 it stays
            // there.
            _refreshCourse = _lastCourseId == _proposedCourseId;
            AskForLocation(/*explainsRefusal=*/true);
        } else if (co_await PopupManager::Confirm(ScriptLocalization::Get("Popup_DisableGPSCourseList_Headline"),
                       ScriptLocalization::Get("Popup_DisableGPSCourseList_Content"))) {
            co_await RefreshLocationServices(/*hasPermission=*/false);
        }
    }

    // ---- The round and its course

    void SortCourses()
    {
        auto const here = Location().CurrentLocation().LocationVector;
        auto const user = Shell::SignedInUser();
        // Without a position the user's country decides the order, with 0 for nobody signed in.
        _courses = Location().HasLocation()
            ? CourseSortingUtils::GetSortedByLocation({here.Y, here.X}, /*useFavoriteStatus=*/false)
            : CourseSortingUtils::GetSortedByCountry(user ? user->CountryId : 0, /*useFavoriteStatus=*/false);
    }

    int IndexOf(int64_t courseId) const // -1 if it is no candidate.
    {
        auto const found = std::ranges::find(_courses, courseId, &Courses::Course::CourseId);
        return found == _courses.end() ? -1 : int(found - _courses.begin());
    }

    CoursePtr Candidate(int index) const
    {
        // Accepts any index, including -1 and one past the end, so callers can step to a neighbour
        // without checking first.
        return index >= 0 && index < int(_courses.size()) ? _courses[size_t(index)] : nullptr;
    }

    void RememberCourse()
    {
        // Replaces an older snapshot of the same course, so the latest state is the one that
        // returns. Without a round there is nothing to keep.
        if (auto const round = GameManager::CurrentRound())
            _formerCourses.insert_or_assign(round->CourseId(), FormerCourse(*GameManager::Current(), *round));
    }

    bool MoveRoundTo(int64_t courseId, std::string_view method)
    {
        // Has to run before the round changes, or the snapshot would show the new course. From 10
        // to 20: 10 is stored, 20 is unknown and is set from the catalogue. Back to 10: 20 is
        // stored and 10 returns from its snapshot with what the round had there.
        RememberCourse();
        auto const game = GameManager::Current();
        auto const round = GameManager::CurrentRound();
        auto const former = _formerCourses.find(courseId);
        auto const error = former != _formerCourses.end()
            ? former->second.BringBack(*game, round)
            : game->SetCourse(round, Services::Need<CourseAPI>().GetById(courseId));
        // On an error _lastCourseId keeps its value, and callers that check the result neither
        // animate nor log a change.
        if (HandleError(error, method))
            return false;
        if (former == _formerCourses.end()) // Their holes may have other pars there.
            GameContestUtils::ResetContestsForRound(game, round);
        _lastCourseId = courseId;
        return true;
    }

    void SetupGame()
    {
        // Several events lead here: a position, a change of the game and the end of the location
        // request. Until the first sorting is done, none of them may create or move a round.
        if (!_hasCandidates || _isFetchingLocation)
            return;
        if (!GameManager::CurrentRound()) {
            // Only the wizard may create a game. In the other modes a missing round is an error,
            // and the view goes back.
            if (!IsWizardMode() || !CreateGame()) {
                HandleError(Error::GameConfigurationFailed(), "SetupGame");
                Router::Previous();
                return;
            }
        } else if (_refreshCourse && IsWizardMode() && Location().HasLocation()) {
            if (auto const nearest = Candidate(0)) // A running round never moves by itself.
                MoveRoundTo(nearest->CourseId, "RefreshCourseToCourseListFirst");
        }
        // Cleared whether or not the round has moved, so one permission to move isn't used by a
        // later event.
        _refreshCourse = false;
        ShowRound(GameManager::Current(), GameManager::CurrentRound());
        // Follows ShowRound, which hands the blocks the game and round that the fit works on.
        _holes->FitToCourse();
        TaskUtils::Forget(FetchTeeboxes());
    }

    bool CreateGame()
    {
        auto const user = Shell::SignedInUser();
        // Needs a signed-in user and at least one candidate; otherwise the result is null and
        // SetupGame reports the failure.
        auto const game = user && !_courses.empty() ? CreateNewGame(*user, *_courses.front()) : nullptr;
        if (!game)
            return false;
        // Equal ids mark the course as merely proposed. They differ as soon as the golfer goes to
        // another one.
        _lastCourseId = _proposedCourseId = _courses.front()->CourseId;
        // No events are raised, because SetupGame goes on to show the new round itself.
        GameManager::SetGame(game, game->Rounds.front(), game->Groups.front(), /*invokeEvents=*/false);
        return true;
    }

    void ShowRound(GameEventPtr const& game, EventRoundPtr const& round)
    {
        if (round && IsWizardMode())
            NameAfterDay(*game, round);
        auto const course = round ? FindCourse(*game, *round) : nullptr;
        // Taken and reset in one step, so a slide plays once and later redraws stand still.
        if (auto const transition = std::exchange(_transitionFlag, TransitionFlag::None);
            transition != TransitionFlag::None) {
            float const from = transition == TransitionFlag::Right ? 1800 : -1800;
            // Must come before _header gets the new course, as it copies the old one from there.
            // For Right, the new header starts at 1800 and moves to 0 while the old one goes from
            // 0 to -1800. Left is the mirror image.
            _animatedHeader->Setup(_header->Course(), /*skipLocationEvents=*/true);
            _animatedHeader->SetXPosition(0);
            _animatedHeader->AnimateTo(-from);
            _header->SetXPosition(from);
            _header->AnimateTo(0);
        }
        _header->Setup(course, /*skipLocationEvents=*/false);
        _holes->Setup(game, round);
        _teeboxes->Setup(game, round);
        _generalInfo->Setup(game, round);

        // A round without a completion value counts as not completed. The game is only read if
        // there is a round.
        bool const isOpen = round && !game->IsCompleted && !round->IsCompleted.value_or(false);
        _previousCourseButton->GetNode()->SetActive(isOpen);
        _nextCourseButton->GetNode()->SetActive(isOpen);
        _changeCourseButton->SetActive(isOpen);
        bool const mayChange = round && GamePermissions::IsAllowedToEditGame(game, {.CheckHandicapRound = true});
        int const index = round ? IndexOf(round->CourseId()) : -1;
        _previousCourseButton->SetInteractable(mayChange && index > 0);
        // With five candidates, index 0 has no previous course and index 4 has no next one, since
        // 4 < 4 fails. A course outside the list has index -1 and is treated as the first: there
        // is no previous course, and next leads to candidate 1. The cast keeps an empty list at -1
        // rather than a huge unsigned number.
        _nextCourseButton->SetInteractable(mayChange && std::max(index, 0) < int(_courses.size()) - 1);
    }

    void OnClick_ChangeCourse(bool goNext)
    {
        auto const round = GameManager::CurrentRound();
        if (!round) {
            HandleError(Error::InvalidRound(), "OnClick_ChangeCourse");
            return;
        }
        auto const course = Candidate(std::max(IndexOf(round->CourseId()), 0) + (goNext ? 1 : -1));
        if (!course || !MoveRoundTo(course->CourseId, "OnClick_ChangeCourse"))
            return;
        // Set only after a successful move. A failed one would otherwise make the next redraw
        // slide in the same course.
        _transitionFlag = goNext ? TransitionFlag::Right : TransitionFlag::Left;
        Services::Need<GameService>().Analytics.Log(
            "CourseSetupQuickCourseChangeButton", {{"direction", goNext ? "next" : "previous"}});
    }

    // The catalogue has no tees. This asks once for each course, and leaves a failure to Next or Done.
    Task<> FetchTeeboxes()
    {
        auto const courseId = GameManager::CurrentRound()->CourseId();
        // The id is stored before the request begins, so redraws of the same course during the
        // wait don't start another one.
        if (std::exchange(_requestedCourseId, courseId) != courseId)
            co_await VerifyCourse();
    }

    // Gives the current round the holes and tees of its course, if they are missing.
    Task<ErrorPtr> VerifyCourse()
    {
        auto const course = GameManager::Current()->GetCourseByRoundId(GameManager::CurrentRoundId());
        // Tells a missing round from a round whose course is unknown or has no valid id.
        if (!course || course->Id <= 0)
            co_return GameManager::CurrentRound() ? Error::InvalidCourse() : Error::InvalidRound();
        if (course->Teeboxes.empty()) {
            auto const fetched = co_await _courseLoad.Only(Services::Need<CourseAPI>().FetchById(course->Id));
            if (fetched.HasError())
                co_return fetched.Error();
            // The golfer may have gone on to another course during the fetch. These holes and tees
            // must not be put on that one, so the round is read again and compared by id.
            auto const round = GameManager::CurrentRound();
            if (!round || round->CourseId() != course->Id)
                co_return Error::InvalidCourse();
            if (auto const error = GameManager::Current()->SetCourse(round, fetched.Value()))
                co_return error;
            // The holes are known only now, so the format may have to change to the front nine.
            _holes->FitToCourse();
        }
        // Nobody can score a round on fewer than nine holes.
        auto const known = GameManager::Current()->GetCourseByRoundId(GameManager::CurrentRoundId());
        bool const isWhole = known && HasNine(*known, 1);
        co_return isWhole ? ErrorPtr() : Error::InvalidCourse();
    }

    // ---- Leaving

    bool IsCourseUnanswered() const
    {
        // Only edit mode has a former course to defend. With 10 saved and 20 shown the answer is
        // still due; after Next or Done the saved id is -1 and nothing is asked.
        return _viewMode == "edit" && _savedCourseId > 0 && _savedCourseId != _lastCourseId;
    }

    // In a running round the user is asked. If they decline, the former course comes back.
    Task<bool> ConfirmCourseChange()
    {
        if (!IsCourseUnanswered())
            co_return true;
        auto const game = GameManager::Current();
        auto const former = _formerCourses.find(_savedCourseId);
        // What the round would lose is worked out from the snapshot of the saved course. Without a
        // snapshot the popup asks with no list.
        auto losses = former == _formerCourses.end()
            ? ""
            : Describe(*game, former->second.FindLosses(*game, *GameManager::CurrentRound()));
        // The blank line separates the list from the popup's text, and is left out when there is
        // no list.
        if (!losses.empty())
            losses.insert(0, "\n\n");
        auto const answer = co_await PopupManager::Show("ConfirmCourseChange", {losses});
        // Any answer but "Ok" counts as a refusal. The move back also resets _lastCourseId, so the
        // question isn't open any more, and the caller stays on the screen.
        if (answer != "Ok")
            MoveRoundTo(_savedCourseId, "RevertCourseToSaved");
        co_return answer == "Ok";
    }

    Task<> OnClick_Next()
    {
        if (!co_await ConfirmCourseChange())
            co_return;
        // Input is blocked only after the question has been answered, and freed on every way out
        // of the coroutine.
        LoadingIndicator::Scope const loading({.PreventInput = true});
        if (HandleError(co_await VerifyCourse(), "OnClick_Next"))
            co_return; // The golfer can still keep the former course.
        // Makes the new course final, so OnClose doesn't take it back. It has to wait until the
        // course is verified and come before the navigation.
        _savedCourseId = -1;
        if (!GameManager::Current()->IsConfigured()) {
            // A competition's round replaces this one, which the server shouldn't get before the user has chosen.
            auto const course = GameManager::Current()->GetCourseByRoundId(GameManager::CurrentRoundId());
            auto const competitions = co_await _courseLoad.Only(
                Services::Need<CompetitionService>().API.GetByCourseId(course->Id, /*forceRefresh=*/true));
            // If the request fails, the round simply goes on without a competition. If the overlay
            // opens, it takes over and the game stays unconfigured.
            if (!competitions.HasError() && WeeklyCompetitionOverlay::TryOpen(competitions.Value(), course))
                co_return;
            // From here on the game counts as set up, and a new default tee is sent instead of
            // being handed to all players.
            GameManager::Current()->SetIsConfigured(true);
        }
        Router::Next("/gamesetup/" + _viewMode);
    }

    Task<> OnClick_Done()
    {
        // A closed game is only looked at, so there is nothing to confirm or to verify.
        if (_viewMode == "closedgame") {
            Router::Previous();
            co_return;
        }
        if (!co_await ConfirmCourseChange())
            co_return;
        LoadingIndicator::Scope const loading({.PreventInput = true});
        if (HandleError(co_await VerifyCourse(), "OnClick_Done"))
            co_return;
        // As in Next, the saved id is dropped before leaving, so that OnClose keeps the new
        // course.
        _savedCourseId = -1;
        Router::History().Clear(/*keepLatest=*/false);
        Router::Next("/settings/" + std::to_string(GameManager::CurrentRoundId()));
    }

    Task<> OnClick_Cancel()
    {
        auto const exit = GameManager::Exit({});
        // The screen is left without waiting for the result of Exit. A failure is only logged, as
        // the user has already moved on.
        Router::PreviousOrDefault();
        if (auto const error = co_await exit)
            error->DebugLog("CourseSetupView::OnClick_Cancel: ");
    }

    Handle<Stage::Label> _title;
    Handle<CourseSetupHeader> _header;
    Handle<CourseSetupHeader> _animatedHeader; // Carries the former course out.
    Handle<CourseSetupHoles> _holes;
    Handle<CourseSetupTeeboxes> _teeboxes;
    Handle<EventGeneralInfo> _generalInfo;
    Handle<Stage::Button> _previousCourseButton;
    Handle<Stage::Button> _nextCourseButton;
    Handle<Stage::Node> _changeCourseButton;
    Handle<Stage::Node> _cancelButton;
    Handle<Stage::Node> _nextButton;
    Handle<Stage::Node> _doneButton;
    Handle<Stage::Node> _locationPermissionRow;
    Handle<Stage::Toggle> _locationPermissionToggle;

    std::vector<CoursePtr> _courses; // The candidates, the most likely first.
    std::string _viewMode; // "wizard", "edit" or "closedgame".
    int64_t _lastCourseId = -1; // Last shown or set, perhaps just to look at it.
    int64_t _savedCourseId = -1; // When the visit began.
    int64_t _proposedCourseId = -1; // That of a new round until the golfer chooses another.
    // Lets OnClose see whether the game it opened with is still the current one, without keeping
    // that game alive.
    std::weak_ptr<GameEvent> _game;
    std::map<int64_t, FormerCourse> _formerCourses; // On which the round has been during the visit, by id.
    // The course whose tees were asked for last, or 0 for none.
    int64_t _requestedCourseId = 0;
    bool _refreshCourse = false; // The round moves to the first candidate.
    bool _hasLocationCached = false;
    bool _isFetchingLocation = false;
    bool _hasCandidates = false; // They have been sorted since the view opened.
    bool _gpsDisabledErrorShown = false;
    // Set by the arrow buttons and used up by the next ShowRound.
    TransitionFlag _transitionFlag = TransitionFlag::None;
    Subscription _locationChanged;
    Stage::LatestLoad _locationWait{this};
    // Shared by the fetch of a course and the query for its competitions. In OnClick_Next the
    // second starts only after the first has ended.
    Stage::LatestLoad _courseLoad{this};
};

static auto const Registered = Stage::ComponentType::Add<CourseSetupView>("CourseSetupView");

}
