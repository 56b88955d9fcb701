/*
 * Animates a progress bar around a wait of unknown length. Starting fills it in two linear stages,
 * finishing adds a last fill timed by how far the bar has got, and cancelling stops the fill and
 * hides the node.
 */
#include "Lark/Handicaps/Screens/Rounds/WHSLoadingWidget.h"

#include <algorithm>

#include "Core/TaskUtils.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Handicaps {

using namespace Stage;

namespace {

constexpr float MinLoadingTime = 0.75f; // Seconds.
constexpr float MaxStallingTime = 3;
constexpr float LoadingFinishTime = 0.25f;
constexpr float FirstFill = 0.75f;

}

void WHSLoadingWidget::StartLoading()
{
    _progressBar->SetValue(0);
    GetNode()->SetActive(true);
    _fill = FillTo(FirstFill, MinLoadingTime)->OnComplete([this] { _fill = FillTo(1, MaxStallingTime); });
}

Task<> WHSLoadingWidget::FinishLoading()
{
    // The time left of the first stage plus the finish: at 0.375 half of it remains, so 0.5 * 0.75
    // + 0.25 = 0.625 seconds. From 0.75 on, max holds the first part at zero, leaving 0.25.
    auto const seconds = std::max(0.f, 1 - _progressBar->Value() / FirstFill) * MinLoadingTime + LoadingFinishTime;
    _fill = FillTo(1, seconds);
    co_await TaskUtils::SafeDelay(TimeSpan::FromSeconds(seconds));
    CancelLoading();
}

void WHSLoadingWidget::CancelLoading()
{
    _fill.Kill();
    GetNode()->SetActive(false);
}

TweenPtr WHSLoadingWidget::FillTo(float progress, float seconds)
{
    return Tweens::Value(
        _progressBar->Value(), progress, seconds, [this](float value) { _progressBar->SetValue(value); })
        ->SetEase(Ease::Linear)
        ->SetOwner(this);
}

MemberTable const& WHSLoadingWidget::Members()
{
    static auto const table = MemberTable::Of<WHSLoadingWidget>({
        Field<&WHSLoadingWidget::_progressBar>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<WHSLoadingWidget>("WHSLoadingWidget");

}
