/*
 * Three screens leave their posts to a FeedContentFiller and differ mainly in the id they open it
 * with: the signed-in user's, a round's, or that of the user named in the route. Opening a view
 * starts its filler and closing the view closes it, so the two calls pair up. The social feed and
 * the game feed also scroll up and reload on a refresh, unless the golfer is coming back to them.
 * Each view names its handles in a member table, and the array at the end registers the three
 * types.
 */
#include <algorithm>

#include "Core/StringExtensions.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Ads/Model/InHouseAdUnit.h"
#include "Lark/Ads/Screens/TopBarAdController.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Controls/Tabs/TopBarWidget.h"
#include "Lark/Game/Model/EventRound.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Game/Model/RoundGroup.h"
#include "Lark/GameSession/Screens/GameView.h"
#include "Lark/GameSession/Screens/GameViewTopBar.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Navigation/ViewContext.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Screens/Feeds/FeedContentFiller.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Social {

using namespace Stage;
using Shell::Router;
using Shell::SignedInUserId;

// The posts of the signed-in user's friends, and of those whom they follow.
class UISocialFeedView final : public Shell::ViewBase, public IScrollableView {
public:
    static MemberTable const& Members();

    bool ShouldUpdate() const override { return ViewBase::ShouldUpdate(); }
    float GetVerticalScroll(bool inViewports) const override
    {
        // In viewports the position is divided by the reference height and held at 0 or above:
        // with a height of 1000, a position of 1500 gives 1.5 and one of -200 gives 0. The other
        // branch returns the list's own position without a lower limit.
        return inViewports ? std::max(0.f, List().ViewportPosition() / Shell::AppCanvas::RefResolution.Y)
                           : List().VerticalPosition();
    }
    // Takes the list's own units, as GetVerticalScroll(false) returns them, and not a number of
    // viewports.
    void SetVerticalScroll(float scroll) override { List().SetVerticalPosition(scroll); }
    float GetHorizontalScroll(bool /*inViewports*/) const override { return List().HorizontalPosition(); }
    void SetHorizontalScroll(float scroll) override { List().SetHorizontalPosition(scroll); }

private:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override
    {
        _contentFiller->Open(SignedInUserId());
        // The filler has to be open before it can reload. Someone who comes back keeps their
        // place, even if the context asks for a refresh.
        if (context.IsRefresh && !isPrevious)
            _contentFiller->ScrollUp(/*reload=*/true);
        _topBarWidget->Setup({.Notifications = true, .Community = true, .Conversations = true});
        _topBarWidget->Show();
    }

    void OnClose(bool /*isRoutingBack*/) override { _contentFiller->Close(); }

    // The list belongs to the filler, so the four scroll methods above work only once
    // _contentFiller is bound.
    Controls::ListScrollRect& List() const { return _contentFiller->ScrollRect(); }

    Handle<Controls::TopBarWidget> _topBarWidget;
    Handle<FeedContentFiller> _contentFiller;
};

// What players and spectators post about a round.
class GameFeedView final : public GameSession::GameView, public Ads::ICornerAdView {
public:
    static MemberTable const& Members();

    // Goes up through the posts that are already there, unlike a refresh, which also reloads them.
    void OnTabTappedAgain() override { _contentFiller->ScrollUp(/*reload=*/false); }
    Ads::InHouseAdUnit CornerAdUnit() const override { return Ads::InHouseAdUnit::GameFeedCorner; }

private:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious, Game::GameEventPtr const& game,
        Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group) override
    {
        // Without a round the filler still opens, with id 0, so the Close in OnClose has its
        // counterpart.
        _contentFiller->Open(round ? round->Id() : 0);
        if (context.IsRefresh && !isPrevious)
            _contentFiller->ScrollUp(/*reload=*/true);
        _topBar->Init(game, round, group, {.HideContestButton = true});
    }

    void OnClose() override { _contentFiller->Close(); }

    Handle<GameSession::GameViewTopBar> _topBar;
    Handle<FeedContentFiller> _contentFiller;
};

// One golfer's posts.
class PostsView final : public Shell::ViewBase {
public:
    static MemberTable const& Members();

private:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override
    {
        // A route without a userid leads to the signed-in user's own posts.
        auto const userId = StringExtensions::AsLong(context.GetParamOrDefault("userid"), SignedInUserId());
        // Coming back takes Open and a new visit takes Init. IsRefresh plays no part here, unlike
        // in the other two views.
        if (isPrevious)
            _contentFiller->Open(userId);
        else
            _contentFiller->Init(userId);
    }

    void OnClose(bool /*isRoutingBack*/) override { _contentFiller->Close(); }
    void OnClick_Back() { Router::PreviousOrDefault(); }

    Handle<FeedContentFiller> _contentFiller;
};

MemberTable const& UISocialFeedView::Members()
{
    // Built on the first call and kept from then on. The language runs this initialisation once,
    // even if several threads arrive together.
    static auto const table = MemberTable::Of<UISocialFeedView, ViewBase>({
        Field<&UISocialFeedView::_topBarWidget>(),
        Field<&UISocialFeedView::_contentFiller>(),
    });
    return table;
}

MemberTable const& GameFeedView::Members()
{
    static auto const table = MemberTable::Of<GameFeedView, GameView>({
        Field<&GameFeedView::_topBar>(),
        Field<&GameFeedView::_contentFiller>(),
    });
    return table;
}

MemberTable const& PostsView::Members()
{
    static auto const table = MemberTable::Of<PostsView, ViewBase>({
        Field<&PostsView::_contentFiller>(),
        Handler<&PostsView::OnClick_Back>(),
    });
    return table;
}

// The array exists for the Add calls, which run while the program's static objects are
// initialised. A further view in this group needs its own entry.
static ComponentType const Registered[] = {
    ComponentType::Add<UISocialFeedView>("UISocialFeedView"),
    ComponentType::Add<GameFeedView>("GameFeedView"),
    ComponentType::Add<PostsView>("PostsView"),
};

}
