/*
 * Lists the players of the event beneath a loading cover that fades away after opening. Opening
 * fills the list through the same method that handles later changes of the event, then puts the
 * cover back. The list is given two callbacks: one refreshes handicaps and then the round, the
 * other logs the tap and opens the player's card. Closing the view clears the list.
 */
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Play/Screens/Players/PlayerCard.h"
#include "Lark/RedVsBlue/Screens/RvBGameView.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Tournaments/Screens/Pool/PlayerPoolList.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/TweenSlot.h"

namespace Lark::RedVsBlue {

using namespace Game;

// All players of a Red-vs-Blue event.
class RvBPlayerPoolView final : public RvBGameView {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<RvBPlayerPoolView, RvBGameView>({
            Field<&RvBPlayerPoolView::_pool>(),
            Field<&RvBPlayerPoolView::_closeButtonText>(),
            Field<&RvBPlayerPoolView::_loadingElement>(),
            Handler<&RvBPlayerPoolView::OnClick_AddPlayers>(),
            Handler<&RvBPlayerPoolView::OnClick_Close>(),
        });
        return table;
    }

private:
    static constexpr float LoadFadeTime = 0.2f;
    static constexpr float FadeDelay = 0.1f;

    void OnEventOpen(Shell::ViewContext const&, bool, SuperGameEventPtr const& superGame) override
    {
        OnCurrentSuperGameChanged(superGame);
        _closeButtonText->SetTerm(CanEdit() ? "Done" : "Close");
        // The last fade left the cover inactive and transparent, so both are undone before a new
        // one starts.
        _loadingElement->GetNode()->SetActive(true);
        _loadingElement->SetAlpha(1);
        // With a delay of 0.1 and a fade of 0.2, the cover is switched off 0.3 after opening.
        _fade = Stage::Tweens::Fade(_loadingElement.Get(), 0, LoadFadeTime)->SetDelay(FadeDelay)->OnComplete([this] {
            _loadingElement->GetNode()->SetActive(false);
        });
    }

    void OnCurrentSuperGameChanged(SuperGameEventPtr const& superGame) override
    {
        // The callback holds its own copy of the event pointer, since the parameter is only a
        // reference and a tap comes long after this call. Each change of event passes a new
        // callback, so the card gets the event that the list shows.
        _pool->Show(superGame, CanEdit(), RefreshHandicaps, [superGame](PlayerPtr const& player) {
            Services::Need<GameSession::GameService>().Analytics.Log(
                "RvBPlayerPoolView_OpenPlayerCard", {{"playerId", std::to_string(player->UserId)}});
            Play::PlayerCard::Open({.Type = Play::PlayerCardType::RvB, .Event = superGame, .Player = player});
        });
    }

    static Task<ErrorPtr> RefreshHandicaps()
    {
        // Works on the event that is current when the refresh runs. If the handicaps fail, their
        // error is returned and the round is not refreshed; otherwise the outcome of the round
        // refresh is the result.
        auto& events = Services::Need<GameSession::GameService>().RvBService;
        auto const refreshed = co_await events.RefreshHandicaps(CurrentSuperGame());
        if (refreshed.HasError())
            co_return refreshed.Error();
        co_return co_await RefreshCurrentRound();
    }

    void OnClose() override { _pool->Clear(); }

    void OnClick_AddPlayers() { Shell::Router::Next("/rvb/addplayers"); }
    void OnClick_Close() { Shell::Router::PreviousOrDefault(); }

    Handle<Tournaments::PlayerPoolList> _pool;
    Handle<Stage::Label> _closeButtonText;
    Handle<Stage::CanvasGroup> _loadingElement;

    Stage::TweenSlot _fade;
};

static auto const Registered = Stage::ComponentType::Add<RvBPlayerPoolView>("RvBPlayerPoolView");

}
