/*
 * Shows and edits what belongs to a round's course: the course header with its distance, the hole
 * format, the default tees, the button to the course picker and a sheet for the holes. A screen
 * hands a game and round to the Setup methods, which fill the controls and can be called again
 * after a change. Changes of the hole format by tap go through ChangeRound and PlayHoles, and the
 * controls are then read back from the round. HolesOnCourse adjusts the format when the round
 * moves between courses with nine and eighteen holes. Where a change has to be sent at once,
 * SendGame does it and reports an error.
 */
#include "Lark/Setup/Screens/Round/CourseSetupBlocks.h"

#include "Core/Log.h"
#include "Core/TaskUtils.h"
#include "Device/PlatformUtils.h"
#include "Lark/Courses/Model/TeeName.h"
#include "Lark/Game/Model/Operations/NineHoles.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GamePermissions.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/GameSession/Services/MatchPlayResolver.h"
#include "Lark/Setup/Model/StartingHoles.h"
#include "Lark/Setup/Screens/Round/SetupErrors.h"
#include "Lark/Setup/Screens/StartHoles.h"
#include "Lark/Setup/Screens/TeeboxUtils.h"
#include "Lark/Setup/Services/RoundChange.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/TweenHelpers.h"

namespace Lark::Setup {

using namespace Game;
using namespace GameSession;
using Maps::LocationService;
using Shell::LoadingIndicator;
using Shell::PopupManager;
using Texts::Outside;
namespace ScriptLocalization = Texts::ScriptLocalization;

namespace {

constexpr char NoValue[] = "--";

// False after an error that the golfer has to know. The change stays in the game.
Task<bool> SendGame(std::string source, std::string method)
{
    // Lives in the coroutine frame, so the indicator stays until the refresh has ended, also on an
    // error. The strings are taken by value for the same reason: the callers' temporaries are gone
    // by the time the task resumes.
    LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
    auto const error = co_await GameManager::ForceRefreshCurrentGame();
    co_return !ReportUnsent(error, source, method);
}

void OpenTeeboxSelection(Gender gender, bool sendsChanges)
{
    // Gender and flag are copied into the callback, which can run after this function has
    // returned. The game is looked up when the tee is picked. While it is unconfigured the tee
    // goes to all players in the current round and nothing is sent. Once it is configured, the
    // pick is sent if the block was set up to do so.
    TeeboxUtils::SelectDefaultTeebox(gender, [=](Courses::Teebox const& tee) {
        auto& game = *GameManager::Current();
        if (!game.IsConfigured()) // Its creator is in a group already, and means to play from this tee.
            game.TryChangeAllPlayerTeeboxes(gender, GameManager::CurrentRoundId(), tee.Id, tee.IsValid(gender));
        else if (sendsChanges)
            TaskUtils::Forget(SendGame("CourseSetupTeeboxes", "SetNewDefaults"));
    });
}

}

// ---- CourseSetupHeader

void CourseSetupHeader::Setup(Courses::CoursePtr const& course, bool skipLocationEvents)
{
    // A course with the id 0 counts as no course. The rest of the class then needs only the null
    // check, and the labels show the placeholder.
    _course = course && course->CourseId != 0 ? course : nullptr;
    _courseName->SetText(_course ? Outside(_course->CourseName) : NoValue);
    _clubName->SetText(_course ? Outside(_course->ClubName) : NoValue);
    _location->SetText(_course ? Outside(_course->GetLocationString(/*includeState=*/false)) : NoValue);
    _openMapButton->SetInteractable(_course && _course->IsOfficial && _course->Geolocation.IsValid());
    UpdateDistance();
    if (!_course || skipLocationEvents)
        return;
    // Reached only with a course and when events are wanted. The outgoing copy in a slide passes
    // skipLocationEvents, so its distance is worked out once and then stays.
    auto& location = Services::Need<LocationService>();
    location.Register(this);
    _locationChanged = location.OnLocationChanged.Add([this](auto const&) { UpdateDistance(); });
}

// Undoes both halves of Setup, the subscription and the registration. OnDisable also ends here, so
// the service is fetched with Get and a missing one is tolerated, where the other methods require
// it.
void CourseSetupHeader::StopFollowingLocation()
{
    _locationChanged.End();
    if (auto const location = Services::Get<LocationService>())
        location->Unregister(this);
}

void CourseSetupHeader::UpdateDistance()
{
    // Called by Setup and again for each new position. The distance needs a course, valid
    // coordinates of that course and a known position; if one is missing, the label says so
    // instead of keeping the value of the previous course.
    auto const& location = Services::Need<LocationService>();
    if (!_course || !_course->Geolocation.IsValid() || !location.HasLocation())
        return _distance->SetText("N/A");
    // The position's Y is passed before its X, in the same order as for the sorting of the
    // candidates in the course view.
    auto const here = location.CurrentLocation().LocationVector;
    _distance->SetText(Shell::UserUnits::MetersToDistance(
        _course->DistanceTo({here.Y, here.X}), Services::Need<Shell::CurrentUser>().Units.UseMetric()));
}

void CourseSetupHeader::SetXPosition(float x)
{
    // A slide still under way would overwrite the position on its next step, so it is ended first.
    // For that reason SetXPosition has to come before AnimateTo, not after it.
    Stage::TweenHelpers::Kill(GetNode());
    GetNode()->SetAnchoredX(x);
}

void CourseSetupHeader::AnimateTo(float x)
{
    constexpr float seconds = 0.34f;
    // The node is passed as the tween's target, which is what SetXPosition uses to end it. The
    // start is the present position, so a caller that wants another start sets it first.
    Stage::TweenHelpers::To(
        GetNode()->AnchoredPosition().X, x, seconds, /*delay=*/0,
        [this](float now, bool) { GetNode()->SetAnchoredX(now); }, GetNode(), Stage::Ease::OutCubic);
}

void CourseSetupHeader::OnClick_OpenMap()
{
    if (_course)
        Device::PlatformUtils::OpenGPSCoords(_course->Geolocation.Latidute, _course->Geolocation.Longitude);
}

void CourseSetupHeader::OnClick_OpenCourseView()
{
    if (_course)
        Shell::Router::Next("/courses/show/" + std::to_string(_course->CourseId));
}

MemberTable const& CourseSetupHeader::Members()
{
    static auto const table = MemberTable::Of<CourseSetupHeader>({
        Field<&CourseSetupHeader::_courseName>(),
        Field<&CourseSetupHeader::_clubName>(),
        Field<&CourseSetupHeader::_location>(),
        Field<&CourseSetupHeader::_distance>(),
        Field<&CourseSetupHeader::_openMapButton>(),
        Handler<&CourseSetupHeader::OnClick_OpenMap>(),
        Handler<&CourseSetupHeader::OnClick_OpenCourseView>(),
    });
    return table;
}

// ---- HolesOnCourse

void HolesOnCourse::Fit(GameEvent const& game, EventRoundPtr const& round)
{
    // Worked through: on a full course with the back nine, _choice becomes Back9. On a nine-hole
    // course _hasNoChoice turns true, _choice is left alone and the round gets Front9. On the next
    // full course hadNoChoice is still true, so the forced Front9 isn't taken for a choice and the
    // round returns to Back9. From then on _choice follows the round again.
    bool const hadNoChoice = std::exchange(_hasNoChoice, HasOnlyNineHoles(game, *round));
    if (!_hasNoChoice && !hadNoChoice)
        _choice = round->HolesType();
    auto const holes = _hasNoChoice ? HolesType::Front9 : _choice;
    // Start holes are touched only when the format really changes, so repeated calls for the same
    // course have no effect.
    if (holes == round->HolesType())
        return;
    PlayHoles(game, *round, holes);
    StartHoles::GoOn();
}

// ---- CourseSetupHoles

void CourseSetupHoles::Setup(GameEventPtr const& game, EventRoundPtr const& round)
{
    _game = game;
    _round = round;
    auto const holes = round ? round->HolesType() : HolesType::Full18;
    // The toggles are set without notifying, since this only mirrors the round. A notification
    // would come back as a tap and change the round again. Without a round the eighteen holes are
    // shown.
    _full18->SetIsOnWithoutNotify(holes == HolesType::Full18);
    _front9->SetIsOnWithoutNotify(holes == HolesType::Front9);
    _back9->SetIsOnWithoutNotify(holes == HolesType::Back9);
    // Without a game or round nothing is known of the course, so all formats stay open. On a
    // course with only nine holes just the front nine can be tapped.
    bool const isFullCourse = !game || !round || !HasOnlyNineHoles(*game, *round);
    _full18->SetInteractable(isFullCourse);
    _back9->SetInteractable(isFullCourse);
}

void CourseSetupHoles::FitToCourse()
{
    // The fit may change the format of the round, so the chips are drawn afterwards. Setup alone
    // never changes the round.
    if (_game && _round)
        _holesOnCourse.Fit(*_game, _round);
    Setup(_game, _round);
}

Task<> CourseSetupHoles::OnClick_PickHoleFormat(int holes)
{
    // Keeps the game of the tap. _game can be replaced while the coroutine waits, for example when
    // the view closes and calls Setup with null.
    auto const game = _game;
    if (!game || !_round) {
        (game ? Error::InvalidRound() : Error::InvalidGame())->DebugLog("CourseSetupHoles::OnClick_PickHoleFormat: ");
        co_return Setup(game, _round); // A tap has flipped its chip.
    }
    // A tap on the present format skips ChangeRound and counts as unchanged. A change that is
    // turned down does too. In both cases the Setup below puts the flipped chip back to what the
    // round says.
    bool const isChanged = HolesType(holes) != _round->HolesType()
        && co_await ChangeRound([=](auto& game, auto const& round) { PlayHoles(game, *round, HolesType(holes)); });
    Setup(_game, _round);
    if (!isChanged)
        co_return;
    StartHoles::GoOn();
    auto& matches = Services::Need<GameService>().MatchPlay;
    // Another game may have become current during this wait. Matches are only touched if it is
    // still the one that was tapped.
    co_await GameManager::UntilAnnounced();
    if (game == GameManager::Current() && matches.FreeNeededHoles(game)) // A match that had ended early goes on.
        StartHoles::GoOn();
}

MemberTable const& CourseSetupHoles::Members()
{
    static auto const table = MemberTable::Of<CourseSetupHoles>({
        Field<&CourseSetupHoles::_full18>(),
        Field<&CourseSetupHoles::_front9>(),
        Field<&CourseSetupHoles::_back9>(),
        Handler<&CourseSetupHoles::OnClick_PickHoleFormat>(),
    });
    return table;
}

// ---- CourseSetupTeeboxes

void CourseSetupTeeboxes::Setup(GameEventPtr const& game, EventRoundPtr const& round)
{
    // Without a game or round, as after Reset, the course is null and both labels show the
    // placeholder. So does a tee whose name is empty.
    auto const course = game && round ? game->GetCourseById(round->CourseId()) : nullptr;
    auto const nameFor = [&](Gender gender) -> std::string {
        auto const name = course
            ? Courses::TeeName(course->GetTeeboxById(round->DefaultTeeboxId().GetDefaultTeeboxIdByGender(gender)).Name)
            : "";
        return name.empty() ? NoValue : Outside(name);
    };
    _teeboxMen->SetText(nameFor(Gender::male));
    _teeboxWomen->SetText(nameFor(Gender::female));
}

void CourseSetupTeeboxes::OnClick_OpenInfo()
{
    PopupManager::Ok(ScriptLocalization::Get("CourseSetup_TeeboxesInfo_Title"),
        ScriptLocalization::Get("CourseSetup_TeeboxesInfo_Content"));
}

void CourseSetupTeeboxes::OnClick_PickTeeboxMen() { OpenTeeboxSelection(Gender::male, _sendsChanges); }

void CourseSetupTeeboxes::OnClick_PickTeeboxWomen() { OpenTeeboxSelection(Gender::female, _sendsChanges); }

MemberTable const& CourseSetupTeeboxes::Members()
{
    static auto const table = MemberTable::Of<CourseSetupTeeboxes>({
        Field<&CourseSetupTeeboxes::_teeboxMen>(),
        Field<&CourseSetupTeeboxes::_teeboxWomen>(),
        Field<&CourseSetupTeeboxes::_sendsChanges>(),
        Handler<&CourseSetupTeeboxes::OnClick_OpenInfo>(),
        Handler<&CourseSetupTeeboxes::OnClick_PickTeeboxMen>(),
        Handler<&CourseSetupTeeboxes::OnClick_PickTeeboxWomen>(),
    });
    return table;
}

// ---- SelectCourseButton

void SelectCourseButton::OnClick_TryOpenSelectCourseView()
{
    auto const game = GameManager::Current();
    // The first check shows its own error. The second adds the handicap condition and needs the
    // popup below, because it isn't asked to show one. Both are skipped if the button has
    // _checkForPermissions off.
    if (_checkForPermissions && !GamePermissions::IsAllowedToEditGame(game, {.ShowError = true}))
        return;
    if (_checkForPermissions && !GamePermissions::IsAllowedToEditGame(game, {.CheckHandicapRound = true})) {
        PopupManager::Ok(
            ScriptLocalization::Get("ActiveHCPRound"), ScriptLocalization::Get("CourseSetup_SelectCourse_HCPError"));
    } else if (_checkForIsEditingFlag && GameManager::IsEditing()) {
        PopupManager::Ok(ScriptLocalization::Get("Popup_SelectCourse_EditMode_Title"),
            ScriptLocalization::Get("Popup_SelectCourse_EditMode_Content"));
    } else {
        Shell::Router::Next("/selectcourse");
    }
}

MemberTable const& SelectCourseButton::Members()
{
    static auto const table = MemberTable::Of<SelectCourseButton>({
        Field<&SelectCourseButton::_checkForPermissions>(),
        Field<&SelectCourseButton::_checkForIsEditingFlag>(),
        Handler<&SelectCourseButton::OnClick_TryOpenSelectCourseView>(),
    });
    return table;
}

// ---- SelectHolesTypeOverlay

void SelectHolesTypeOverlay::Open(EventRoundPtr const& round, bool ignoreGameSync)
{
    // The sheet goes back to the pool when it closes, so toggles, interactivity and the sync flag
    // are all set anew here. Nothing may be left to the values of the last use.
    auto& overlay = *Shell::AppCanvas::Instance()->OpenResourceToView<SelectHolesTypeOverlay>(
        "UI/Elements/SelectHolesType", /*ignoreStatusBarAndSafeArea=*/true);
    auto const holes = round ? round->HolesType() : HolesType::Full18;
    (holes == HolesType::Full18          ? overlay._full18
            : holes == HolesType::Front9 ? overlay._front9
                                         : overlay._back9)
        ->SetIsOn(true);
    // The current game is only read if there is a round.
    bool const isFullCourse = !round || !HasOnlyNineHoles(*GameManager::Current(), *round);
    overlay._full18->SetInteractable(isFullCourse);
    overlay._back9->SetInteractable(isFullCourse);
    overlay._ignoreGameSync = ignoreGameSync;
}

Task<> SelectHolesTypeOverlay::OnClick_Confirm()
{
    auto const round = GameManager::CurrentRound();
    if (!round)
        co_return;
    // Eighteen holes is the fallback if neither nine is on.
    auto const holes = _front9->IsOn() ? HolesType::Front9 : _back9->IsOn() ? HolesType::Back9 : HolesType::Full18;
    if (holes != round->HolesType()) {
        if (!co_await ChangeRound([=](auto& game, auto const& edited) { PlayHoles(game, *edited, holes); }))
            co_return;
        // A golfer on hole 5 who switches to the front nine stays there. One on hole 12 is taken
        // to the start hole, read from the round after the change.
        if (!HolesTypeExtensions::Includes(holes, GameManager::CurrentHole()))
            GameManager::SetCurrentHole(GameManager::CurrentRound()->StartHole());
    }
    if (!_ignoreGameSync) {
        // If sending fails, the sheet stays open and the change stays in the game. A second
        // Confirm then finds the format already set and only sends again.
        if (!co_await SendGame("SelectHolesTypeOverlay", "SaveAndClose"))
            co_return;
    }
    Stage::PoolingSystem::Release(this);
}

void SelectHolesTypeOverlay::OnClick_Cancel() { Stage::PoolingSystem::Release(this); }

MemberTable const& SelectHolesTypeOverlay::Members()
{
    static auto const table = MemberTable::Of<SelectHolesTypeOverlay>({
        Field<&SelectHolesTypeOverlay::_full18>(),
        Field<&SelectHolesTypeOverlay::_front9>(),
        Field<&SelectHolesTypeOverlay::_back9>(),
        Handler<&SelectHolesTypeOverlay::OnClick_Confirm>(),
        Handler<&SelectHolesTypeOverlay::OnClick_Cancel>(),
    });
    return table;
}

// Initialising this array registers the components under the names given here. HolesOnCourse is a
// plain member of CourseSetupHoles and needs no entry.
static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<CourseSetupHeader>("CourseSetupHeader"),
    Stage::ComponentType::Add<CourseSetupHoles>("CourseSetupHoles"),
    Stage::ComponentType::Add<CourseSetupTeeboxes>("CourseSetupTeeboxes"),
    Stage::ComponentType::Add<SelectCourseButton>("SelectCourseButton"),
    Stage::ComponentType::Add<SelectHolesTypeOverlay>("SelectHolesTypeOverlay"),
};

}
