/*
 * Drives the measuring screen as a state machine: Open places the start, Measure places the end,
 * SaveResult offers the picture, and Close slides everything away. The buttons go through
 * SwitchState, which sets up the shot on the map, then refreshes the texts and slides the panels.
 * Setup must run first, as it loads the hole and the GPS state that the other steps read. Location
 * updates and drags move the end marker, whose change event brings the distance up to date. An
 * ordinary close ends in the slide's completion, which calls Reset and then the caller's callback.
 */
#include "Lark/Maps/Screens/Measure/MeasureShot.h"

#include "Core/Format.h"
#include "Core/Log.h"
#include "Core/MainLoop.h"
#include "Core/ScopeGuard.h"
#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Device/ScreenArea.h"
#include "Lark/Controls/Input/Pickers/PickerString.h"
#include "Lark/Game/Model/Operations/HoleLookups.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Maps/Model/MeasureShotClubs.h"
#include "Lark/Maps/Screens/MapManager.h"
#include "Lark/Maps/Screens/MapUtils.h"
#include "Lark/Maps/Screens/Measure/MeasureShotTip.h"
#include "Lark/Maps/Screens/Measure/MeasuredShotLine.h"
#include "Lark/Maps/Screens/Measure/ShotPicture.h"
#include "Lark/Maps/Services/InRoundGps.h"
#include "Lark/Maps/Services/ShotDistanceAPI.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Display/DisplayManager.h"
#include "Lark/Shell/Display/StatusBar.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Shell/UserUnits.h"
#include "Lark/Storage/Drafts.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Drawing/Camera.h"
#include "Stage/Effects/Animations.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Maps {

using namespace GameSession;
using namespace Stage;
using enum MeasureShotState;
using Shell::DisplayManager;
using Texts::ScriptLocalization::Get;

namespace {

constexpr float SlideInSeconds = 0.4f;
constexpr float SlideOutSeconds = 0.35f;
// A shot of this length or less is shown as "-".
constexpr double ShortestShot = 1; // Metres.

void SetAll(std::vector<Handle<Label>> const& labels, std::string const& text)
{
    for (auto const& label : labels)
        label->SetText(text);
}

void ShowStatusBar(bool isShown) { Shell::StatusBar::ForceToggleNativeStatusBar(isShown, /*useWhiteIcons=*/true); }

// Puts the panel's top edge below the safe area as well, so that nothing of it shows at the bottom
// of the screen.
float HiddenY(Node const& panel) { return -panel.Height() - DisplayManager::GetSafeAreaOffset().Bottom; }

}

// ---- Opening and closing

void MeasureShot::OnCreate()
{
    _shotEvents += _shot->OnChanged.Add([this] { UpdateDistance(); });
    // Dragging the end while GPS is on counts as a choice to place it by hand, so this takes the
    // same path as the GPS button.
    _shotEvents += _shot->OnEndDragged.Add([this] {
        if (_viewState == Measure && InRoundGps::IsEnabled())
            OnClick_ToggleGPSState();
    });
}

void MeasureShot::Setup(std::function<void(bool)> onViewClose)
{
    auto const& game = GameManager::Current();
    _onViewClose = std::move(onViewClose);
    auto const roundId = GameManager::CurrentRoundId();
    _draft = Storage::Drafts::PlaceOf("Shots/" + StringExtensions::CreateRandomString());
    _course = game->GetCourseByRoundId(roundId);
    _currentHole = InRoundGps::CurrentHole();
    auto const scores = game->GetHoleScoresByUserId(roundId, Shell::SignedInUserId());
    // A score on the hole means that it is finished. TrackedFix then gives nothing, and GPS starts
    // switched off.
    _played = bool(Game::IHoleExtensions::FindHole(scores, _currentHole.HoleNumber));
    _notifyMediaSaved = false;
    _interrupted.reset();
    // Must be read before the next line overwrites the setting, since Reset gives this value back.
    _formerGps = InRoundGps::IsEnabled();
    InRoundGps::SetEnabled(!_played);
    DisplayManager::SetSleepTimeout(Device::ScreenArea::NeverSleep);
    // Comes after the hole and _played are set, because the callback reads both through
    // TrackedFix.
    _locations.emplace([this] { OnLocationChanged(); });

    GetNode()->SetActive(true);
    // Each panel starts hidden below the screen, so that the first SwitchState has something to
    // slide in.
    for (auto const& panel : _panels) {
        panel->SetAnchoredY(HiddenY(*panel));
        panel->SetActive(false);
    }
    SetTexts();
    SwitchState(Open);
    Services::Need<GameService>().Analytics.Log(game, GameManager::CurrentRound(), "MeasureShot");
}

void MeasureShot::Reset()
{
    if (!IsOpen())
        return;
    // Only a measurement with an end marker is worth resuming. On an ordinary close the state is
    // already Close here, so nothing is remembered.
    if ((_viewState == Measure || _viewState == SaveResult) && _shot->End()) {
        // A finished result keeps its end even if GPS is on; while measuring, an end that follows
        // the golfer is left out, and GoOn lets it follow again.
        bool const isFixed = _viewState == SaveResult || !InRoundGps::IsEnabled();
        _interrupted = {.Hole = _currentHole.HoleNumber,
            .Start = _shot->Start(),
            .End = isFixed ? std::optional(_shot->End()->Position) : std::nullopt,
            .Club = _selectedClub};
    }
    _viewState = Close;
    // Empty once the golfer has used the GPS button, and then that choice outlives the screen.
    if (_formerGps)
        InRoundGps::SetEnabled(*_formerGps);
    _capture.Cancel();
    // Stops a slide that is still running, whose completion would otherwise call _onViewClose.
    _slide.Kill();
    _locations.reset();
    _shot->Clear();
    DisplayManager::SetSleepTimeout(Device::ScreenArea::SystemSetting);
    ShowStatusBar(true);
    GetNode()->SetActive(false);
}

bool MeasureShot::IsInterrupted() const
{
    return _interrupted && _interrupted->Hole == InRoundGps::CurrentHole().HoleNumber;
}

// Needs IsInterrupted to be true, as the stored measurement is read without a check.
void MeasureShot::GoOn(std::function<void(bool)> onViewClose)
{
    // A copy, because Setup clears _interrupted.
    auto const former = *_interrupted;
    Setup(std::move(onViewClose));
    // Replaces the start that Setup has just placed from the GPS fix or the tee.
    _shot->PlaceStart(former.Start, _currentHole.FairwayGps.value_or(FairwayGPS()).Green.AsVector2());
    // Has to follow Setup, which resets the club to none.
    OnClubPicked(former.Club);
    SwitchState(Measure);
    // Without a stored end the marker goes on following the golfer. The second test covers
    // SwitchState having closed the screen because no end could be placed.
    if (!former.End || !_shot->End())
        return;
    // GPS goes off before the marker is moved, so that the end stays where the golfer had put it.
    // Setup has already stored the former setting for Reset.
    InRoundGps::SetEnabled(false);
    ShowGpsState();
    _shot->End()->MoveTo(*former.End);
    _shot->ZoomToEnd();
}

// Entering a state does its map work first and the display afterwards, since the texts, the
// marker's look and the panels depend on the shot and on _viewState. Entering Open removes the end
// marker, while going back from SaveResult to Measure keeps it.
void MeasureShot::SwitchState(MeasureShotState state)
{
    auto const previous = std::exchange(_viewState, state);
    auto const ends = _currentHole.FairwayGps.value_or(FairwayGPS());
    if (state == Open) {
        // Last resort for the start: the tee of the hole, or the middle of the visible map if the
        // tee has no valid position.
        auto const tee =
            ends.Teebox.IsValid() ? ends.Teebox.AsVector2() : MapManager::Instance().Map().Viewport().Center.Position();
        // Coming back from Measure keeps the start the golfer chose. Otherwise the golfer's own
        // position comes before the tee.
        auto const start = previous == Measure ? _shot->Start() : TrackedFix().value_or(tee);
        _shot->PlaceStart(start, ends.Green.AsVector2());
    } else if (state == Measure) {
        // The start must stop following the map before the camera moves to the end.
        _shot->FixStart();
        if (!_shot->End() && !AddEndMarker()) {
            Shell::PopupManager::Error(Error::InvalidGPSData());
            // The nested call does all the display work for Close, so this one must not go on with
            // the Measure state.
            return SwitchState(Close);
        }
        _shot->ZoomToEnd();
    } else if (state == SaveResult) {
        _shot->ZoomToShot();
    }
    ShowStatusBar(state == SaveResult);
    _title->SetActive(state == Open || state == Measure);
    _backButton->SetActive(state == SaveResult);
    _shareElements->SetActive(state == SaveResult);
    if (state != SaveResult)
        _measureShotTip->Hide();
    ShowGpsState();
    // Needed although OnChanged does this too: clearing the shot raises no event, and the old
    // distance would stay on screen after going back to Open.
    UpdateDistance();
    SlidePanels();
}

// The panel whose index equals the state's number slides in, and other active panels slide out
// together with it. Close is 3, so with the three panels for 0 to 2 none matches and all of them
// leave.
void MeasureShot::SlidePanels()
{
    auto const slides = Tweens::NewSequence();
    for (int i = 0; i < std::ssize(_panels); ++i) {
        auto const panel = _panels[std::size_t(i)].Get();
        if (i == int(_viewState)) {
            panel->SetActive(true);
            slides->Join(Tweens::AnchoredY(panel, 0, SlideInSeconds)->SetEase(Ease::OutSine));
        } else if (panel->IsSelfActive()) {
            slides->Join(Tweens::AnchoredY(panel, HiddenY(*panel), SlideOutSeconds)->SetEase(Ease::OutSine));
        }
    }
    // Runs after the longest slide. It reads _viewState at that moment, and switches off the
    // panels that have left the screen.
    _slide = slides->SetOwner(this)->OnComplete([this] {
        for (int i = 0; i < std::ssize(_panels); ++i)
            _panels[std::size_t(i)]->SetActive(i == int(_viewState));
        if (_viewState == Close) {
            // The view is closed before the callback runs, so the callback may open it again.
            // Reset leaves _notifyMediaSaved alone, which is why it can still be passed on.
            Reset();
            _onViewClose(_notifyMediaSaved);
        }
    });
}

// ---- Measuring

std::optional<Vec2> MeasureShot::TrackedFix() const
{
    return _played ? std::nullopt : InRoundGps::FixNear(_currentHole);
}

// Prefers the golfer's position, then the middle between start and green: with the green 160 m
// away, the end begins about 80 m out, ready to be dragged.
bool MeasureShot::AddEndMarker()
{
    auto end = TrackedFix();
    if (auto const green = _currentHole.FairwayGps.value_or(FairwayGPS()).Green; !end && green.IsValid())
        end = Midpoint(_shot->Start(), green.AsVector2());
    if (end)
        _shot->AddEnd(*end);
    return end.has_value();
}

void MeasureShot::OnLocationChanged()
{
    // Comes before the early return, because the texts and the marker's look change even when the
    // marker doesn't move, for instance when the fix is lost.
    ShowGpsState();
    auto const fix = TrackedFix();
    // A repeated fix at the same place is dropped, so that it doesn't start the camera movement
    // again.
    if (_viewState != Measure || !fix || !_shot->End() || _shot->End()->Position == *fix)
        return;
    _shot->End()->MoveTo(*fix);
    _shot->ZoomToEnd();
}

void MeasureShot::SetTexts()
{
    SetAll(_holeTexts, Format::Text("{0} {1} | Par {2}", Get("Hole"), _currentHole.HoleNumber, _currentHole.Par));
    SetAll(_unitTexts, MapUtils::Units().UseMetric() ? Get("MeasureShotScript_1") : Get("MeasureShotScript_2"));
    _courseText->SetText(_course ? Texts::Outside(_course->ClubName) : "");
    auto const measuring = Get("MeasureShot_Measuring");
    _measuringText->SetText(measuring + ".");
    _measuringText->GetComponent<TextAnimator>()->Setup({measuring + ".", measuring + "..", measuring + "..."});
    // Clears the club of the last measurement and fills the club texts.
    OnClubPicked(-1);
}

void MeasureShot::ShowGpsState()
{
    using enum MeasuredShotLine::EndLook;
    bool const isTracked = TrackedFix().has_value();
    _gpsLocationToggleText->SetText(MapUtils::GpsToggleText(InRoundGps::IsEnabled()));
    _measuringText->GetNode()->SetActive(isTracked);
    // The look depends on having a fix, not on the GPS switch: with GPS on but no fix, the end is
    // still shown as draggable.
    _shot->SetEndLook(_viewState != Measure ? Finished : isTracked ? FollowsGolfer : Draggable);
}

void MeasureShot::UpdateDistance()
{
    SetAll(_distanceTexts, _shot->Metres() > ShortestShot ? MapUtils::DistanceText(_shot->Metres()) : "-");
}

// Any negative index means no club. The index refers to the list of MeasureShotClubs that the
// picker shows.
void MeasureShot::OnClubPicked(int index)
{
    _selectedClub = index;
    SetAll(_clubTexts, index < 0 ? Get("MeasureShotScript_3") : MeasureShotClubs::GetLocalizedClub(index));
    _measureClubText->SetText(MeasureShotClubs::GetShortenedClub(index));
}

// ---- What the golfer does

void MeasureShot::OnClick_StartMeasuring()
{
    if (_viewState != Open)
        return;
    // From here on a club is set, so that a result has one to send; the first in the list stands
    // in until the golfer picks another.
    if (_selectedClub < 0)
        OnClubPicked(0);
    SwitchState(Measure);
}

void MeasureShot::OnClick_SelectClub()
{
    Shell::AppCanvas::Instance()
        ->OpenResourceToView<Controls::PickerString>("UI/Elements/PickerString")
        ->SetupForOrder(
            Get("MeasureShotScript_3"), MeasureShotClubs::GetLocalizedClubs(),
            [this](int index) { OnClubPicked(index); }, /*subtitle=*/{}, std::max(_selectedClub, 0));
}

void MeasureShot::OnClick_ToggleGPSState()
{
    // The golfer has now chosen, so closing must not bring back the setting from before.
    _formerGps.reset();
    InRoundGps::SetEnabled(!InRoundGps::IsEnabled());
    // Shows the new state at once, and moves the end to the golfer if there is a fix, without
    // waiting for the next location update.
    OnLocationChanged();
}

void MeasureShot::OnClick_SaveResult()
{
    if (_viewState != Measure)
        return;
    _measureShotTip->Init();
    SwitchState(SaveResult);
}

void MeasureShot::OnClick_Back()
{
    // Goes back one step at a time, from SaveResult to Measure to Open to Close. Once closing has
    // begun, further requests do nothing.
    if (_viewState != Close)
        SwitchState(_viewState == SaveResult ? Measure : _viewState == Measure ? Open : Close);
}

// A picture that has reached the feed counts, whatever the gallery says.
Task<> MeasureShot::CaptureScreen(Destination destination)
{
    // The flag is only set in SaveResult. A second tap returns before the guard below exists, so
    // it can't clear the flag of the capture that is still running.
    if (_viewState != SaveResult || std::exchange(_capturingShot, true))
        co_return;
    ScopeGuard const capturing(this, [this] { _capturingShot = false; });

    // The tip and the back button must not be in the picture. Waiting for the end of the frame
    // lets one be drawn without them.
    _measureShotTip->Hide();
    _backButton->SetActive(false);
    co_await _capture.Only(MainLoop::EndOfFrame());
    auto const screen = GetScene().Screen();
    // The rectangle is cut to the screen, as the shared elements may reach beyond its edges.
    auto const picture = ScreenCapture::Take(
        GetScene(), Rect::Intersection(_shareElements->WorldRect(), {0, 0, float(screen.Width), float(screen.Height)}));
    _backButton->SetActive(true);
    if (!picture) {
        Log::Warning("CaptureScreen failed, captured texture is null");
        co_return;
    }

    Shell::LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
    bool const isShared = destination == Destination::Feed;
    if (isShared) {
        // The text is also part of the draft's key: trying again with the same result gives the
        // same key, another distance gives a new one.
        auto const text = Format::Text("{0} {1}, {2} {3}", _distanceTexts.front()->Text(), _unitTexts.front()->Text(),
            Get("ImageBuilderScript_5"), _currentHole.HoleNumber);
        // The server may have given the round another id since the measurement began.
        bool const isPosted = co_await _capture.Only(
            ShotPicture::PostToFeed(picture, GameManager::CurrentRoundId(), text, _draft + "/" + text));
        // The result stays open, so the golfer can try again.
        if (!isPosted)
            co_return;
    }
    // A shared picture is saved to the gallery too. If that fails after a successful post, the
    // shot still counts and the screen closes.
    bool const isSaved = co_await _capture.Only(ShotPicture::SaveToGallery(picture));
    if (!isSaved && !isShared)
        co_return;

    // Sent without waiting, so closing doesn't depend on the answer.
    TaskUtils::Forget(SendMeasuredDistance({.CourseId = _course->Id,
        .HoleNumber = _currentHole.HoleNumber,
        .Distance = float(_shot->Metres()),
        .Club = std::string(MeasureShotClubs::GetClubName(_selectedClub))}));
    // Set before closing, since the end of the slide hands it to the callback. It stays false for
    // a shared picture, which leads to the feed instead.
    _notifyMediaSaved = !isShared;
    SwitchState(Close);
    if (isShared)
        Shell::Router::Next("/feed/" + std::to_string(GameManager::CurrentRoundId()));
}

MemberTable const& MeasureShot::Members()
{
    static auto const table = MemberTable::Of<MeasureShot>({
        Field<&MeasureShot::_shot>(),
        Field<&MeasureShot::_panels>(),
        Field<&MeasureShot::_title>(),
        Field<&MeasureShot::_backButton>(),
        Field<&MeasureShot::_shareElements>(),
        Field<&MeasureShot::_measureShotTip>(),
        Field<&MeasureShot::_holeTexts>(),
        Field<&MeasureShot::_distanceTexts>(),
        Field<&MeasureShot::_unitTexts>(),
        Field<&MeasureShot::_clubTexts>(),
        Field<&MeasureShot::_measureClubText>(),
        Field<&MeasureShot::_courseText>(),
        Field<&MeasureShot::_gpsLocationToggleText>(),
        Field<&MeasureShot::_measuringText>(),
        Handler<&MeasureShot::OnClick_StartMeasuring>(),
        Handler<&MeasureShot::OnClick_SelectClub>(),
        Handler<&MeasureShot::OnClick_ToggleGPSState>(),
        Handler<&MeasureShot::OnClick_SaveResult>(),
        Handler<&MeasureShot::OnClick_Back>(),
        Handler<&MeasureShot::OnClick_Close>(),
        Handler<&MeasureShot::OnClick_ShareResult>(),
        Handler<&MeasureShot::OnClick_SaveImage>(),
    });
    return table;
}

// Runs during static initialisation and registers the component under this name.
static ComponentType const Registered = ComponentType::Add<MeasureShot>("MeasureShot");

}
