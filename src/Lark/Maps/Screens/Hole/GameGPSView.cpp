#include <optional>

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Controls/Overlays/DevicePermissionMissingOverlay.h"
#include "Lark/Controls/Overlays/OnboardingBubble.h"
#include "Lark/Controls/Overlays/ToastMessage.h"
#include "Lark/Game/Model/HolesType.h"
#include "Lark/GameSession/Screens/GameView.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Play/Services/HoleInPlay.h"
#include "Lark/Maps/Screens/Hole/HoleMap.h"
#include "Lark/Maps/Screens/MapManager.h"
#include "Lark/Maps/Screens/MapUtils.h"
#include "Lark/Maps/Screens/Measure/MeasureShot.h"
#include "Lark/Maps/Services/InRoundGps.h"
#include "Lark/Maps/Services/LocationListener.h"
#include "Lark/Shell/DeviceManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/TriggersAPI.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"
#include "Stage/TweenSlot.h"

namespace Lark::Maps {

using namespace Game;
using namespace GameSession;
using namespace Stage;
using Texts::ScriptLocalization::Get;

namespace {

constexpr float DimmerSeconds = 0.5f;

void PlayHaptic() { Services::Need<Shell::DeviceManager>().SetHaptic(Shell::HapticType::Light); }

ShotPlanner& Planner() { return MapManager::Instance().ShotPlanner(); }

bool IsValidGame(GameEventPtr const& game, EventRoundPtr const& round)
{
    auto const course = game && round ? game->GetCourseById(round->CourseId()) : nullptr;
    return course && course->Id != 0 && !round->GenericConfig.DisableGPS;
}

std::string TitleOf(Courses::CourseHole const& hole)
{
    auto const title = Format::Text("{0} {1} | Par {2}", Get("Hole"), GameManager::CurrentHole(), hole.Par);
    return hole.FairwayGps ? title + " | " + HoleLengthText(hole) : title;
}

}

// The current hole of a round on the map, with the golfer on it. Its hole is that of score entry.
class GameGPSView final : public GameSession::GameView {
public:
    static MemberTable const& Members();

private:
    void OnGameViewOpen(Shell::ViewContext const&, bool isPrevious) override;
    void OnOpen(Shell::ViewContext const&, bool isPrevious, GameEventPtr const& game, EventRoundPtr const& round,
        RoundGroupPtr const& group) override;
    void OnCurrentGameChanged(
        GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group) override;
    void OnClose() override;

    bool IsOpen() const { return _locations.has_value(); }
    void ShowHoleAnew();
    void UpdateUI();
    void ShowPosition();
    void SetGreenCircles(bool isOn);
    void EnableGPS();
    void ToggleGPSState(bool gpsEnabled);
    void StartOnboarding();
    void ShowMeasureShot(bool goesOn);
    void HideMeasureShot(bool mediaSaved);

    void OnClick_UpdateHole(bool isNextHole);
    void OnClick_ToggleGreenCirclesState();
    void OnClick_ToggleGPSState();
    void OnClick_ResetMarkerPositions();
    void OnClick_MeasureShot();
    void OnClick_Back() { Shell::Router::PreviousOrDefault(); }

    Handle<HoleMap> _holeMap;
    Handle<Label> _titleText;
    Handle<Label> _centerOfGreenText;
    Handle<Label> _gpsLocationToggleText;
    Handle<Node> _centerOfGreen;
    Handle<Node> _regularControls;
    Handle<Node> _greenCircleIconOn;
    Handle<MeasureShot> _measureShot;
    Handle<Controls::FloatDrivenToastMessage> _measureShotToast;
    Handle<Controls::OnboardingBubble> _onboardingBubble;
    Handle<CanvasGroup> _loadingDimmer;

    int64_t _courseId = 0;
    int _currentHole = 0; // The one that the map shows; 0 has it shown anew.
    bool _hasFix = false;
    Play::HoleInPlay _holeInPlay;
    std::optional<LocationListener> _locations;
    Subscription _tilesLoaded;
    TweenSlot _fade;
};

// ---- Opening and closing

void GameGPSView::OnGameViewOpen(Shell::ViewContext const&, bool /*isPrevious*/)
{
    OnClose();
    _titleText->SetText({});
    _fade.Kill();
    _loadingDimmer->GetNode()->SetActive(true);
    _loadingDimmer->SetAlpha(1);
}

void GameGPSView::OnOpen(Shell::ViewContext const&, bool /*isPrevious*/, GameEventPtr const& game,
    EventRoundPtr const& round, RoundGroupPtr const&)
{
    if (!IsValidGame(game, round)) {
        Shell::Router::PreviousOrDefault();
        return;
    }
    _fade = Tweens::Fade(_loadingDimmer.Get(), 0, DimmerSeconds)->OnComplete([this] {
        _loadingDimmer->GetNode()->SetActive(false);
    });
    _holeMap->Open(game->GetCourseById(round->CourseId())->Geolocation);
    _tilesLoaded = MapManager::Instance().Map().OnAllTilesLoaded.Add([this] { StartOnboarding(); });
    _locations.emplace([this] { ShowPosition(); });
    _courseId = round->CourseId();
    _holeInPlay.Watch();
    SetGreenCircles(false);
    ShowHoleAnew();
    EnableGPS();
    if (BeginsAnew() || !_measureShot->IsInterrupted())
        _measureShot->ForgetInterrupted();
    else
        ShowMeasureShot(/*goesOn=*/true);
}

void GameGPSView::OnCurrentGameChanged(GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const&)
{
    if (!IsOpen())
        return;
    if (!IsValidGame(game, round)) {
        Shell::Router::Default();
        return;
    }
    bool const isOtherCourse = std::exchange(_courseId, round->CourseId()) != round->CourseId();
    if (isOtherCourse)
        _currentHole = 0;
    _holeInPlay.GoOn();
    if (GameManager::CurrentHole() != _currentHole) // Else it stays as the golfer has moved it.
        UpdateUI();
}

void GameGPSView::OnClose()
{
    _locations.reset();
    _tilesLoaded.End();
    _onboardingBubble->CleanUpOnboarding();
    _measureShot->Reset();
    _regularControls->SetActive(true);
    _holeMap->Close();
}

// ---- Showing

// Without what the golfer has dragged.
void GameGPSView::ShowHoleAnew()
{
    _currentHole = 0;
    UpdateUI();
}

void GameGPSView::UpdateUI()
{
    if (_measureShot->IsOpen())
        return;
    if (std::exchange(_currentHole, GameManager::CurrentHole()) != GameManager::CurrentHole()) {
        _titleText->SetText(TitleOf(InRoundGps::CurrentHole()));
        _holeMap->SetHole(InRoundGps::CurrentHole());
    }
    _gpsLocationToggleText->SetText(MapUtils::GpsToggleText(InRoundGps::IsEnabled()));
    Planner().ToggleUserVisibility(InRoundGps::IsEnabled());
    ShowPosition();
    _holeMap->HideResetButton();
    _holeMap->ZoomToHole();
}

void GameGPSView::ShowPosition()
{
    auto const fix = InRoundGps::FixNear(InRoundGps::CurrentHole());
    _holeMap->SetFix(fix);
    _centerOfGreen->SetActive(_holeMap->HasHole());
    auto const metres = WholeMetres(fix.value_or(_holeMap->Tee()), _holeMap->Green());
    _centerOfGreenText->SetText(MapUtils::DistanceWithUnit(metres));
    if (std::exchange(_hasFix, fix.has_value()) && !fix && !_measureShot->IsOpen())
        _holeMap->ZoomToHole(); // The plan begins at the tee again, which may be out of sight.
}

void GameGPSView::SetGreenCircles(bool isOn)
{
    Planner().SetGreenCircles(isOn);
    _greenCircleIconOn->SetActive(isOn);
}

void GameGPSView::StartOnboarding()
{
    auto const target = Planner().DragPoint();
    if (!Shell::TriggersAPI::HasTrigger(Shell::TriggerKeys::GameGPSMap) || !target->IsActiveInHierarchy()
        || MapManager::Instance().Control().IsZooming())
        return;
    _tilesLoaded.End();
    _onboardingBubble->SetPhaseBubbleTargetTransform("Onboarding_GPSView_DragToMeasure", target);
    _holeMap->SetLocked(true);
    _onboardingBubble->StartOnBoarding([this] { _holeMap->SetLocked(false); });
    for (auto const trigger : {Shell::TriggerKeys::GameGPSButton, Shell::TriggerKeys::GameGPSMap})
        TaskUtils::Forget(Shell::TriggersAPI::ConsumeTrigger(std::string(trigger)));
}

// ---- What the golfer does

void GameGPSView::OnClick_UpdateHole(bool isNextHole)
{
    auto const round = GameManager::CurrentRound();
    if (!round)
        return;
    SetGreenCircles(false);
    auto const step = isNextHole ? HolesTypeExtensions::GetNextHole : HolesTypeExtensions::GetPreviousHole;
    GameManager::SetCurrentHole(step(round->HolesType(), GameManager::CurrentHole()));
    _holeInPlay.Watch();
    UpdateUI();
}

void GameGPSView::OnClick_ToggleGreenCirclesState()
{
    PlayHaptic();
    Planner().OnClick_ToggleGreenCircles();
    _greenCircleIconOn->SetActive(Planner().IsGreenCirclesEnabled());
    _holeMap->ZoomToHole();
}

void GameGPSView::OnClick_ToggleGPSState()
{
    PlayHaptic();
    if (InRoundGps::IsEnabled())
        ToggleGPSState(false);
    else
        EnableGPS();
}

void GameGPSView::EnableGPS()
{
    auto const answer = [self = Handle<GameGPSView>(this)](bool isGranted) {
        if (!self || !self->IsOpen())
            return;
        if (!isGranted)
            TaskUtils::Forget(Controls::DevicePermissionMissingOverlay::Open(Device::Permission::Location));
        self->ToggleGPSState(isGranted);
    };
    Services::Need<LocationService>().EnsurePermissions([answer] { answer(true); }, [answer] { answer(false); });
}

void GameGPSView::ToggleGPSState(bool gpsEnabled)
{
    if (gpsEnabled == InRoundGps::IsEnabled())
        return;
    InRoundGps::SetEnabled(gpsEnabled);
    if (gpsEnabled)
        UpdateUI();
    else
        ShowHoleAnew();
}

void GameGPSView::OnClick_ResetMarkerPositions()
{
    PlayHaptic();
    ShowHoleAnew();
}

void GameGPSView::OnClick_MeasureShot()
{
    PlayHaptic();
    ShowMeasureShot(/*goesOn=*/false);
}

void GameGPSView::ShowMeasureShot(bool goesOn)
{
    _regularControls->SetActive(false);
    Planner().SetVisible(false);
    auto const onClosed = [this](bool mediaSaved) { HideMeasureShot(mediaSaved); };
    if (goesOn)
        _measureShot->GoOn(onClosed);
    else
        _measureShot->Setup(onClosed);
}

void GameGPSView::HideMeasureShot(bool mediaSaved)
{
    if (mediaSaved)
        _measureShotToast->Show("MeasureShot_Saved");
    _regularControls->SetActive(true);
    Planner().SetVisible(true);
    UpdateUI();
}

MemberTable const& GameGPSView::Members()
{
    static auto const table = MemberTable::Of<GameGPSView, GameView>({
        Field<&GameGPSView::_holeMap>(),
        Field<&GameGPSView::_titleText>(),
        Field<&GameGPSView::_centerOfGreenText>(),
        Field<&GameGPSView::_gpsLocationToggleText>(),
        Field<&GameGPSView::_centerOfGreen>(),
        Field<&GameGPSView::_regularControls>(),
        Field<&GameGPSView::_greenCircleIconOn>(),
        Field<&GameGPSView::_measureShot>(),
        Field<&GameGPSView::_measureShotToast>(),
        Field<&GameGPSView::_onboardingBubble>(),
        Field<&GameGPSView::_loadingDimmer>(),
        Handler<&GameGPSView::OnClick_UpdateHole>(),
        Handler<&GameGPSView::OnClick_ToggleGreenCirclesState>(),
        Handler<&GameGPSView::OnClick_ToggleGPSState>(),
        Handler<&GameGPSView::OnClick_ResetMarkerPositions>(),
        Handler<&GameGPSView::OnClick_MeasureShot>(),
        Handler<&GameGPSView::OnClick_Back>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<GameGPSView>("GameGPSView");

}
