/*
 * Shows the round history as a wide table over the whole screen, with an info side on its back and
 * a scorecard page on top. Open takes the overlay and runs Setup, which hides the status bar,
 * sizes the table and builds its rows. Tapping a row leads to SetupScorecard, which completes the
 * round first if needed. OnDisable brings the status bar back.
 */
#include "Lark/Handicaps/Screens/History/WHSHistoryHorizontal.h"

#include <algorithm>

#include "Core/TaskUtils.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Screens/History/WHSStatRow.h"
#include "Lark/Handicaps/Screens/History/WHSStatRowHorizontal.h"
#include "Lark/Handicaps/Screens/Rounds/HCPRoundScoreCard.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/Display/DisplayManager.h"
#include "Lark/Shell/Display/StatusBar.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Tween.h"

namespace Lark::Handicaps {

using namespace Stage;

WHSHistoryHorizontal* WHSHistoryHorizontal::Open()
{
    auto const overlay = OpenOverlay<WHSHistoryHorizontal>("UI/Views/WHSHistoryHorizontal");
    overlay->Setup();
    return overlay;
}

void WHSHistoryHorizontal::Setup()
{
    Shell::StatusBar::ForceToggleNativeStatusBar(/*isShown=*/false);
    auto const insets = Shell::DisplayManager::GetSafeAreaOffset();
    // Width and height are swapped because the table is meant to lie sideways. The larger inset is
    // taken off at both ends, which keeps it centred: a node of 400 by 800 with insets of 40 and
    // 20 gives 720 by 400.
    _table->SetSize({GetNode()->Height() - 2 * std::max(insets.Top, insets.Bottom), GetNode()->Width()});
    _table->SetRotation(0);
    // A flip stopped halfway by OnDisable can leave the table squeezed, so a reused overlay needs
    // its full scale back.
    _table->SetLocalScale(1);
    _scorecardPage->SetActive(false);
    FlipCard();
    _pointsTitle->SetActive(Whs().UsePoints());
    _pccTitle->SetActive(Whs().UsePCC());
    _list->Show(WHSStatRow::MakeRows(
        Whs().Manager.RoundHistory(), _divider, [this](auto& rows, WHSRound const& round, int number) {
            // The row's action holds its own copy of the round, since it runs on a tap, long after
            // this callback has returned.
            rows.Add(_horizontalRowElement, round, number, [this, round] { TaskUtils::Forget(SetupScorecard(round)); });
        }));
    _list->ScrollToStart();
}

void WHSHistoryHorizontal::OnDisable()
{
    // Stops a flip that is still running, so that it doesn't go on changing a table no longer on
    // display.
    _flip.Kill();
    Shell::StatusBar::ForceToggleNativeStatusBar(/*isShown=*/true, /*useWhiteIcons=*/true);
}

void WHSHistoryHorizontal::RotateView(float degrees) { _rotation = Tweens::Rotation(_table.Get(), degrees, 0.5f); }

void WHSHistoryHorizontal::CloseOverlay() { PoolingSystem::Release(this); }

void WHSHistoryHorizontal::FlipCard()
{
    _front->SetActive(!_showBack);
    _back->SetActive(_showBack);
}

void WHSHistoryHorizontal::ToggleInfo()
{
    _showBack = !_showBack;
    // Turns the table like a card: it shrinks to no height in 0.3 s, the sides are swapped while
    // nothing can be seen, and it grows back in another 0.3 s.
    _flip = Tweens::NewSequence()
                ->Append(Tweens::Scale(_table.Get(), Vec3{1, 0, 1}, 0.3f))
                ->AppendCallback([this] { FlipCard(); })
                ->Append(Tweens::Scale(_table.Get(), 1.f, 0.3f))
                ->SetOwner(this);
}

// The round is taken by value because it has to last through the wait, and because the complete
// one replaces it.
Task<> WHSHistoryHorizontal::SetupScorecard(WHSRound round)
{
    // Only a partial round needs the request. If that fails, the error is shown and the scorecard
    // page isn't opened.
    if (round.IsPartial) {
        Shell::LoadingIndicator::Scope const loading;
        auto const whole = co_await _load.Only(Whs().Manager.GetRound(round.Id));
        if (whole.HasError())
            co_return ShowError(whole.Error(), "WHSHistoryHorizontal::SetupScorecard");
        round = whole.Value();
    }
    _scorecardPage->SetActive(true);
    _scorecard->SetData(round);
}

void WHSHistoryHorizontal::OnClick_CloseScorecard() { _scorecardPage->SetActive(false); }

MemberTable const& WHSHistoryHorizontal::Members()
{
    static auto const table = MemberTable::Of<WHSHistoryHorizontal>({
        Field<&WHSHistoryHorizontal::_table>(),
        Field<&WHSHistoryHorizontal::_front>(),
        Field<&WHSHistoryHorizontal::_back>(),
        Field<&WHSHistoryHorizontal::_list>(),
        Field<&WHSHistoryHorizontal::_horizontalRowElement>(),
        Field<&WHSHistoryHorizontal::_divider>(),
        Field<&WHSHistoryHorizontal::_pointsTitle>(),
        Field<&WHSHistoryHorizontal::_pccTitle>(),
        Field<&WHSHistoryHorizontal::_scorecardPage>(),
        Field<&WHSHistoryHorizontal::_scorecard>(),
        Handler<&WHSHistoryHorizontal::CloseOverlay>(),
        Handler<&WHSHistoryHorizontal::ToggleInfo>(),
        Handler<&WHSHistoryHorizontal::OnClick_CloseScorecard>(),
    });
    return table;
}

// Registers the type under its name during static initialisation, before Open can ask for the
// overlay.
static auto const Registered = ComponentType::Add<WHSHistoryHorizontal>("WHSHistoryHorizontal");

}
