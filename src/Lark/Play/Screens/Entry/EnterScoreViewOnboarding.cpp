#include "Lark/Play/Screens/Entry/EnterScoreViewOnboarding.h"

#include <algorithm>
#include <vector>

#include "Core/EnumNames.h"
#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Analytics/AnalyticsService.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Overlays/FadeOverlayCutOut.h"
#include "Lark/GameSession/Screens/GameBottomBar.h"
#include "Lark/Maps/Screens/ScoreEntryGPS.h"
#include "Lark/Play/Screens/Entry/ScoreSheet.h"
#include "Lark/Shell/Navigation/Overlays.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Shell/TriggersAPI.h"
#include "Lark/Statistics/Screens/StatsSettingsPopup.h"
#include "Lark/Storage/AppData.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Play {

using namespace Stage;
using Shell::TriggersAPI::HasTrigger;
namespace TriggerKeys = Shell::TriggerKeys;

namespace {

constexpr char OnboardingLimitKey[] = "ScoreEntryOnboardingDate"; // The rounds that have begun with a hint.
constexpr float RoomAroundTarget = 24;
constexpr float OpeningScale = 0.8f;

bool CollectsAllStatistics()
{
    auto const user = Shell::SignedInUser();
    return user && user->CollectStats && user->CollectPenaltyStats && user->CollectGreenMissStats
        && user->CollectPuttLengthStats;
}

}

EnumNames const& NamesOf(OnboardingState)
{
    using enum OnboardingState;
    static EnumNames const names{{"None", None}, {"Scoring", Scoring}, {"ChangeHole", ChangeHole},
        {"Leaderboard", Leaderboard}, {"Statistics", Statistics}, {"GPS", GPS}, {"Finished", Finished}};
    return names;
}

void EnterScoreViewOnboarding::TryShowOnboarding(
    Game::EventRound const& round, Game::RoundGroupPtr const& group, int hole)
{
    if (!group)
        return;
    auto const isDue = [&](std::string_view trigger, int holesAfterStart) {
        return HasTrigger(trigger)
            && hole == Game::HolesTypeExtensions::Convert(round.HolesType(), group->StartHole() + holesAfterStart);
    };
    if (isDue(TriggerKeys::ChangeHole, 1))
        return TaskUtils::Forget(Show(OnboardingState::ChangeHole, TriggerKeys::ChangeHole));
    if (isDue(TriggerKeys::Leaderboard, 3))
        return TaskUtils::Forget(Show(OnboardingState::Leaderboard, TriggerKeys::Leaderboard));
    if (hole != group->StartHole())
        return;

    auto& appData = Services::Need<Storage::AppData>();
    auto rounds = appData.Get<std::vector<int64_t>>(OnboardingLimitKey);
    if (std::ranges::count(rounds, round.Id()) > 0 || !TryShowOnStartHole())
        return;
    rounds.push_back(round.Id());
    appData.Set(OnboardingLimitKey, std::move(rounds));
}

bool EnterScoreViewOnboarding::TryShowOnStartHole()
{
    if (HasTrigger(TriggerKeys::Scoring)) {
        TaskUtils::Forget(Show(OnboardingState::Scoring, TriggerKeys::Scoring));
        return true;
    }
    if (HasTrigger(TriggerKeys::GameStats) && !CollectsAllStatistics()) {
        Statistics::StatsSettingsPopup::Open([self = Handle<EnterScoreViewOnboarding>(this)] {
            if (self && self->_sheet->FirstTile()) // The view may have closed meanwhile.
                TaskUtils::Forget(self->Show(OnboardingState::Statistics, TriggerKeys::GameStats));
        });
        return true;
    }
    if (HasTrigger(TriggerKeys::GameGPSButton) && _gps->MapButton()) {
        TaskUtils::Forget(Show(OnboardingState::GPS, TriggerKeys::GameGPSButton));
        return true;
    }
    return false;
}

Task<> EnterScoreViewOnboarding::Show(OnboardingState state, std::string_view trigger)
{
    _currentState = state;
    _fade.Kill();
    _canvas->GetNode()->SetActive(false);
    _inputBlock->SetActive(true);
    co_await _showing.Only(TaskUtils::SafeDelay(_startDelay));
    while (Shell::Overlays::IsPageCovered()) { // By the notice of the hole's contest, say, which has to be closed.
        _inputBlock->SetActive(false);
        co_await _showing.Only(TaskUtils::SafeDelay(_startDelay));
    }
    _inputBlock->SetActive(true);
    auto const target = Target();
    if (!target) {
        Close();
        co_return;
    }

    _text->SetText(Texts::ScriptLocalization::Get(Format::Text("Onboarding_EnterScore_{0}", EnumText(state))));
    _canvas->GetNode()->SetActive(true);
    _canvas->SetAlpha(0);
    _canvas->BlocksPointers = true;
    _dimmer->FadeIn();
    PointAt(*target);
    _rect->SetLocalScale(OpeningScale);
    _fade = Tweens::NewSequence()
                ->Append(Tweens::Fade(_canvas.Get(), 1, _animTime))
                ->Join(Tweens::Scale(_rect.Get(), 1, _animTime))
                ->SetOwner(this);
    _hand->SetActive(state == OnboardingState::ChangeHole);
    if (state == OnboardingState::ChangeHole)
        StartSwipeHint();
    TaskUtils::Forget(Shell::TriggersAPI::ConsumeTrigger(std::string(trigger)));
}

Node* EnterScoreViewOnboarding::Target() const
{
    if (_currentState == OnboardingState::Scoring)
        return _sheet->FirstTile();
    if (_currentState == OnboardingState::ChangeHole)
        return _holeScoresRect.Get();
    if (_currentState == OnboardingState::Statistics)
        return _statisticsRect.Get();
    if (_currentState == OnboardingState::GPS)
        return _gps->MapButton();
    auto const bar = GameSession::GameBottomBar::Current();
    return bar ? bar->GetLeaderboardIndicator() : nullptr;
}

// The bubble stands on the side of the target that has more room.
void EnterScoreViewOnboarding::PointAt(Node const& target)
{
    auto const page = _canvas->GetNode();
    auto const area = target.WorldRect();
    auto const center = page->ToLocal(area.Center());
    auto const size = page->ToLocal(area.Max()) - page->ToLocal(area.Min());
    _dimmer->GetNode()->SetSize(size + Vec2{RoomAroundTarget, RoomAroundTarget});
    _dimmer->GetNode()->SetLocalPosition(center);

    bool const isAbove = center.Y < page->LocalRect().Center().Y;
    float const edge = isAbove ? 0 : 1;
    auto const distance = size.Y / 2 + _marginToElements;
    _rect->SetPivot({0.5f, edge});
    _rect->SetLocalPosition({page->LocalRect().Center().X, center.Y + (isAbove ? distance : -distance)});
    _arrowRect->SetAnchors({0.5f, edge}, {0.5f, edge});
    _arrowRect->SetAnchoredPosition({center.X - page->LocalRect().Center().X, 0});
    _hand->SetAnchoredY((isAbove ? -1 : 1) * (size.Y + _hand->Height()) / 2);
}

void EnterScoreViewOnboarding::StartSwipeHint()
{
    _hand->SetAnchoredX(_handPos);
    _swipe = Tweens::NewSequence()
                 ->AppendInterval(float(_startDelay) / 2000)
                 ->Append(Tweens::AnchoredX(_hand.Get(), -_handPos, 2 * _animTime)->SetEase(Ease::InOutCubic))
                 ->AppendInterval(float(_startDelay) / 2000)
                 ->SetLoops(Tween::Endless, LoopKind::Yoyo)
                 ->SetOwner(this);
}

void EnterScoreViewOnboarding::Close()
{
    if (!IsOnboarding())
        return;
    _currentState = OnboardingState::Finished;
    _showing.Cancel();
    _swipe.Kill();
    _inputBlock->SetActive(false);
    _canvas->BlocksPointers = false;
    _fade = Tweens::Fade(_canvas.Get(), 0, _animTime)->OnComplete([this] { _canvas->GetNode()->SetActive(false); });
}

void EnterScoreViewOnboarding::OnClick_Next()
{
    Services::Need<Analytics::AnalyticsService>().Log(
        "Onboarding", {{"category", "EnterScore"}, {"state", EnumText(_currentState)}});
    Close();
}

// What the hint asks to tap works through it.
void EnterScoreViewOnboarding::OnClick_Target()
{
    auto const state = _currentState;
    OnClick_Next();
    if (auto const bar = GameSession::GameBottomBar::Current(); bar && state == OnboardingState::Leaderboard)
        bar->OnClick_OpenLeaderboards();
    else if (state == OnboardingState::GPS)
        _gps->OnClick_OpenGPSView();
    else if (state == OnboardingState::Scoring)
        _sheet->EnterFirstScore();
}

MemberTable const& EnterScoreViewOnboarding::Members()
{
    static auto const table = MemberTable::Of<EnterScoreViewOnboarding>({
        Field<&EnterScoreViewOnboarding::_inputBlock>(),
        Field<&EnterScoreViewOnboarding::_canvas>(),
        Field<&EnterScoreViewOnboarding::_dimmer>(),
        Field<&EnterScoreViewOnboarding::_rect>(),
        Field<&EnterScoreViewOnboarding::_arrowRect>(),
        Field<&EnterScoreViewOnboarding::_text>(),
        Field<&EnterScoreViewOnboarding::_hand>(),
        Field<&EnterScoreViewOnboarding::_sheet>(),
        Field<&EnterScoreViewOnboarding::_holeScoresRect>(),
        Field<&EnterScoreViewOnboarding::_statisticsRect>(),
        Field<&EnterScoreViewOnboarding::_gps>(),
        Field<&EnterScoreViewOnboarding::_animTime>(),
        Field<&EnterScoreViewOnboarding::_startDelay>(),
        Field<&EnterScoreViewOnboarding::_marginToElements>(),
        Field<&EnterScoreViewOnboarding::_handPos>(),
        Handler<&EnterScoreViewOnboarding::OnClick_Next>(),
        Handler<&EnterScoreViewOnboarding::OnClick_Target>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<EnterScoreViewOnboarding>("EnterScoreViewOnboarding");

}
