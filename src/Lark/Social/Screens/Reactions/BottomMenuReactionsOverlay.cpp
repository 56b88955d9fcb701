/*
 * Shows who reacted to a post in a sheet that slides up from the bottom and can be dragged between
 * a minimal and an open height. Both Open methods set up the sheet at once in its loading state
 * and fill it later from a pager or from the likes of a post. Gestures change its height directly,
 * and SetState then animates it to one of the two heights. Height and background opacity change
 * together. OnClick_Close is the common way out, for failed loads, rows and drags alike, and
 * returns the overlay to its pool.
 */
#include "Lark/Social/Screens/Reactions/BottomMenuReactionsOverlay.h"

#include <algorithm>
#include <cmath>

#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Controls/Motion/SlideAnimationComponent.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Social/Model/Reactions.h"
#include "Lark/Social/Screens/ButtonListUserElement.h"
#include "Lark/Social/Screens/Reactions/ReactionsRow.h"
#include "Lark/Social/Services/SocialAPI.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/Input/Gestures.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Social {

using namespace Stage;

namespace {

constexpr float BackgroundOpacity = 0.65f; // When the sheet is pulled up all the way.
constexpr float FadeDuration = 0.3f;
constexpr float MaxScreenHeightCoverOnOpen = 0.75f;
constexpr float MinAnimationDuration = 0.1f;
constexpr float FullAnimationDuration = 0.45f;
// This and the length below are in the sheet's own units, and OnSwipe multiplies them by
// _screenScale.
constexpr float SwipeOpenMinVelocity = 6500;
constexpr float SwipeOpenMinLength = 250;

}

BottomMenuReactionsOverlay* BottomMenuReactionsOverlay::Open(
    std::shared_ptr<Api::Pager<Reactor>> pager, ReactorListOptions options)
{
    if (!pager)
        return nullptr;
    // Without a fetch, the reactors already loaded decide how many rows the sheet makes room for.
    // This must come before the options are moved away.
    if (!options.Fetches)
        options.Count = pager->FetchedCount();
    auto const overlay = OpenSheet(std::move(options));
    TaskUtils::Forget(overlay->ShowReactors(std::move(pager)));
    return overlay;
}

BottomMenuReactionsOverlay* BottomMenuReactionsOverlay::Open(std::string const& postId, ReactorListOptions options)
{
    if (Text::IsBlank(postId))
        return nullptr;
    auto const overlay = OpenSheet(std::move(options));
    TaskUtils::Forget(overlay->ShowLikes(postId));
    return overlay;
}

BottomMenuReactionsOverlay* BottomMenuReactionsOverlay::OpenSheet(ReactorListOptions options)
{
    auto const overlay = Shell::AppCanvas::Instance()->OpenResourceToView<BottomMenuReactionsOverlay>(
        "UI/Overlays/BottomMenuReactionsOverlay", /*ignoreStatusBarAndSafeArea=*/true);
    overlay->SetupOverlay(std::move(options));
    return overlay;
}

void BottomMenuReactionsOverlay::OnCreate()
{
    _gestures += GetNode()->AddComponent<SwipeGesture>()->OnGesture.Add([this](Gesture& swipe) { OnSwipe(swipe); });
    _gestures += GetNode()->AddComponent<DragGesture>()->OnGesture.Add([this](Gesture& drag) { OnDrag(drag); });
}

void BottomMenuReactionsOverlay::SetupOverlay(ReactorListOptions options)
{
    _options = std::move(options);
    // World units per unit of the sheet: a world height of 2400 over a height of 1200 gives 2.
    // Gestures report in world units.
    _screenScale = GetNode()->WorldRect().Height / GetNode()->Height();
    _overlayOpenSize = GetNode()->Height() * MaxScreenHeightCoverOnOpen;
    auto const rows = std::clamp(_options.Count, _minUsersShown, _maxUsersShown);
    // With a padding of 40, a top bar of 100 and rows of 120, five rows need 740. Eight need 1100,
    // which on a height of 1200 is cut to the open size of 900, and the list scrolls.
    _overlayMinimalSize = std::min(_bottomPadding + _topbarSize + float(rows) * _userRowSize, _overlayOpenSize);
    // A pooled overlay comes back as Closed, which would make it ignore drags and closing.
    _panelState = PanelState::Minimal;
    _isDraggingPanel = false;
    _overlayMenuRect->SetHeight(_overlayMinimalSize);
    _slideComponent->Open();
    StopMoving();
    _backgroundImage->SetAlpha(0);
    _moving = Tweens::Fade(_backgroundImage.Get(), DimmerAlpha(_overlayMinimalSize), FadeDuration);
    _reactionsRow->Reset();
    // A drag cut short by closing never reaches OnDragEnded and may have left the list disabled.
    _list->Scroll().SetEnabled(true);
    _list->ShowLoading();
    _list->ScrollToStart();
}

Task<> BottomMenuReactionsOverlay::ShowReactors(std::shared_ptr<Api::Pager<Reactor>> pager)
{
    if (_options.Fetches) {
        // Only the first page is awaited here. Its failure closes the sheet, as there would be
        // nothing to show.
        co_await _load.Only(pager->Next());
        if (pager->HasError()) {
            Shell::PopupManager::Error(pager->Error());
            co_return OnClick_Close();
        }
    }
    _reactionsRow->Refresh(pager.get());
    _list->ShowPages(pager, [this](Controls::RowList& rows, std::vector<Reactor> const& reactors) {
        for (auto const& reactor : reactors) {
            // Rows show the first reaction of a user who has several.
            bool const showsReaction = !_options.HidesReactions && !reactor.Reactions.empty();
            rows.Add(
                _listElement, Api::User(reactor), [this] { OnClick_Close(); },
                showsReaction ? ReactionTypes::EmojiOf(reactor.Reactions.front()) : "");
        }
    });
}

Task<> BottomMenuReactionsOverlay::ShowLikes(std::string postId)
{
    auto const reactions = co_await _load.Only(SocialAPI::ReactionsLoad(postId));
    if (reactions.HasError()) {
        Shell::PopupManager::Error(reactions.Error());
        co_return OnClick_Close();
    }
    auto const likes = reactions.Value().Get(ReactionTypes::Like);
    Controls::RowList rows;
    std::vector<int64_t> userIds;
    for (auto const& like : likes) {
        userIds.push_back(like.Id);
        rows.Add(
            _listElement, Api::User(like), [this] { OnClick_Close(); },
            _options.HidesReactions ? "" : ReactionTypes::EmojiOf(ReactionTypes::Like));
    }
    TaskUtils::Forget(Services::Need<Api::UserAPI>().GetByIDs(userIds)); // For the profiles that the rows open.
    _reactionsRow->Refresh(likes);
    _list->Show(std::move(rows));
}

void BottomMenuReactionsOverlay::OnClick_Close()
{
    // Rows, drags and failed loads can all lead here. Only the first call gets past this, so the
    // overlay is released and OnClose called just once.
    if (std::exchange(_panelState, PanelState::Closed) == PanelState::Closed)
        return;
    // Stops a load that would otherwise fill a sheet that is going away.
    _load.Cancel();
    StopMoving();
    _slideComponent->CloseAndHide();
    // Released only when the fade is done, since the overlay is still visible until then.
    _moving =
        Tweens::Fade(_backgroundImage.Get(), 0, FadeDuration)->OnComplete([this] { PoolingSystem::Release(this); });
    // Taken out before it is called, so a reused overlay doesn't hold on to it.
    if (auto const onClose = std::exchange(_options.OnClose, {}))
        onClose();
}

void BottomMenuReactionsOverlay::OnSwipe(Gesture const& swipe)
{
    // At a scale of 2, a swipe must be faster than 13000 and longer than 500 to open the sheet. A
    // drag of the panel settles its height by itself.
    if (swipe.Phase == GesturePhase::Ended && swipe.Direction == SwipeDirection::Up
        && _panelState == PanelState::Minimal && !_isDraggingPanel
        && swipe.Velocity.Y > SwipeOpenMinVelocity * _screenScale && swipe.Total.Y > SwipeOpenMinLength * _screenScale)
        SetState(PanelState::Open);
}

void BottomMenuReactionsOverlay::OnDrag(Gesture& drag)
{
    if (_panelState != PanelState::Minimal && _panelState != PanelState::Open)
        return;
    // A failed drag settles like a finished one, or the sheet would stay at an odd height with its
    // list disabled.
    if (drag.Phase == GesturePhase::Ended || drag.Phase == GesturePhase::Failed)
        return OnDragEnded();
    if (drag.Phase == GesturePhase::Started) {
        if (!_overlayMenuRect->ContainsWorldPoint(drag.Start))
            return drag.End();
        // From the handle, the drag moves the sheet at once. Elsewhere it belongs to the list for
        // now.
        _isDraggingPanel = _dragHandle->ContainsWorldPoint(drag.Start);
    }
    // Pulling a list down that is at its top moves the sheet instead.
    if (auto& scroll = _list->Scroll();
        !_isDraggingPanel && drag.Delta.Y < 0 && scroll.Content->AnchoredPosition().Y <= 1) {
        // Holds until the drag ends, so the sheet keeps following the finger even when it turns
        // upwards again.
        _isDraggingPanel = true;
        _list->ScrollToStart();
        scroll.SetEnabled(false);
    }
    if (!_isDraggingPanel)
        return;
    // A running animation would set the height against the finger.
    StopMoving();
    _lastMovement = drag.Delta.Y;
    auto const least = std::min(_topbarSize + _userRowSize, _overlayOpenSize);
    // A movement of 30 at a scale of 2 changes the height by 15. The least height leaves the top
    // bar and one row in view.
    SetHeight(std::clamp(_overlayMenuRect->Height() + drag.Delta.Y / _screenScale, least, _overlayOpenSize));
}

void BottomMenuReactionsOverlay::OnDragEnded()
{
    // A drag that only scrolled the list has nothing to settle.
    if (!std::exchange(_isDraggingPanel, false))
        return;
    _list->Scroll().SetEnabled(true);
    // The last movement decides. With a minimal height of 500, letting go at 600 opens the sheet
    // on the way up and returns it to 500 on the way down. At 450 it returns to 500 on the way up
    // and closes on the way down.
    bool const isHigh = _overlayMenuRect->Height() > _overlayMinimalSize;
    if (_lastMovement >= 0)
        SetState(isHigh ? PanelState::Open : PanelState::Minimal);
    else if (isHigh)
        SetState(PanelState::Minimal);
    else
        OnClick_Close();
}

void BottomMenuReactionsOverlay::SetState(PanelState state)
{
    _panelState = state;
    auto const from = _overlayMenuRect->Height();
    auto const to = state == PanelState::Open ? _overlayOpenSize : _overlayMinimalSize;
    // Short ways take less time. From 500 to 900 with a minimal size of 500, the share is 0.8 and
    // the time 0.36 seconds. A way of 50 would take 0.045 and is raised to 0.1.
    auto const share = std::min(std::abs(to - from) / _overlayMinimalSize, 1.0f);
    StopMoving();
    _moving = Tweens::Value(from, to, std::max(MinAnimationDuration, share * FullAnimationDuration),
        [this](float height) { SetHeight(height); })
                  ->SetEase(Ease::OutCubic)
                  ->SetOwner(this);
}

void BottomMenuReactionsOverlay::SetHeight(float height)
{
    _overlayMenuRect->SetHeight(height);
    _backgroundImage->SetAlpha(DimmerAlpha(height));
}

void BottomMenuReactionsOverlay::StopMoving()
{
    // Fades and height changes share this one tween. Both set the background's alpha, so the old
    // one has to end before another starts.
    if (_moving)
        _moving->Kill();
}

float BottomMenuReactionsOverlay::DimmerAlpha(float height) const
{
    // Half the open height gives 0.325. The test avoids dividing by zero when the sheet has no
    // height.
    return _overlayOpenSize > 0 ? BackgroundOpacity * std::min(height / _overlayOpenSize, 1.0f) : 0;
}

MemberTable const& BottomMenuReactionsOverlay::Members()
{
    using Overlay = BottomMenuReactionsOverlay;
    static auto const table = MemberTable::Of<Overlay>({
        Field<&Overlay::_slideComponent>(),
        Field<&Overlay::_list>(),
        Field<&Overlay::_backgroundImage>(),
        Field<&Overlay::_overlayMenuRect>(),
        Field<&Overlay::_dragHandle>(),
        Field<&Overlay::_listElement>(),
        Field<&Overlay::_reactionsRow>(),
        Field<&Overlay::_minUsersShown>(),
        Field<&Overlay::_maxUsersShown>(),
        Field<&Overlay::_topbarSize>(),
        Field<&Overlay::_bottomPadding>(),
        Field<&Overlay::_userRowSize>(),
        Handler<&Overlay::OnClick_Close>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<BottomMenuReactionsOverlay>("BottomMenuReactionsOverlay");

}
