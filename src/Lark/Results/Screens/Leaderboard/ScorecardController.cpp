/*
 * Drives the drop-down card of a leaderboard row. Init sets the state at once, while a click
 * toggles it and reports the new state with the card's height. Both fill the card before opening
 * it, and the list around it is refitted as the menu's layout changes.
 */
#include "Lark/Results/Screens/Leaderboard/ScorecardController.h"

#include "Lark/Controls/Layout/DropMenuComponent.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Results {

using namespace Stage;

void ScorecardController::OnCreate()
{
    _subscriptions += _dropMenu->OnLayoutChanged.Add([this] {
        if (auto const list = GetNode()->GetComponentInParent<Controls::ListScrollRect>())
            list->Refit(/*forceRebuild=*/true);
    });
    // Closing keeps the card active until the menu has finished, so it stays visible while it
    // folds away.
    _subscriptions +=
        _dropMenu->OnLayoutChangeCompleted.Add([this] { _scorecardElement->SetActive(_dropMenu->IsOpen); });
}

void ScorecardController::Init(Card card)
{
    _card = std::move(card);
    if (!_card.IsOpen) {
        _dropMenu->Close(/*instant=*/true);
        _scorecardElement->SetActive(false);
        return;
    }
    Fill();
    _dropMenu->Open(/*instant=*/true);
}

void ScorecardController::OnClick_ToggleScorecard()
{
    _card.IsOpen = !_card.IsOpen;
    if (_card.IsOpen) {
        Fill();
        _dropMenu->Open();
    } else {
        _dropMenu->Close();
    }
    // Fill has rebuilt the content by now, so the height is that of the new card.
    _card.OnToggled(_card.IsOpen, _dropMenu->GetAdjustedContainerHeight());
}

void ScorecardController::Fill()
{
    _scorecardElement->SetActive(true);
    _card.Fill();
    // The content has just changed, so its layout is rebuilt before the menu opens.
    _dropMenu->ForceRebuildContent();
}

MemberTable const& ScorecardController::Members()
{
    static auto const table = MemberTable::Of<ScorecardController>({
        Field<&ScorecardController::_dropMenu>(),
        Field<&ScorecardController::_scorecardElement>(),
        Handler<&ScorecardController::OnClick_ToggleScorecard>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ScorecardController>("ScorecardController");

}
