/*
 * Feeds the players of one side to a recycling list and raises the list's lower edge while one of
 * them is selected. Setup stores the players and options and asks for a lazy rebuild; GetListItem
 * then fills rows from the stored fields whenever the list wants one. A tap comes back through
 * OnClick_SelectPlayer, which makes room before it tells the owner. OnPlayerDeselect lowers the
 * edge again.
 */
#include "Lark/RedVsBlue/Screens/Teams/RvBTeamPlayers.h"

#include <algorithm>

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::RedVsBlue {

using namespace Stage;
using Texts::ScriptLocalization::Get;

namespace {

constexpr float ScrollMilliseconds = 5000;

std::string CountText(int playerCount)
{
    if (playerCount == 0)
        return Get("NoPlayers");
    return playerCount == 1 ? Get("OnePlayer") : Format::Text("{0} {1}", playerCount, Get("NumberOfPlayers"));
}

}

void RvBTeamPlayers::Setup(
    std::vector<Game::PlayerPtr> players, RvBPlayerElement::OnSelect onPlayerSelect, Options options)
{
    _players = std::move(players);
    _onPlayerSelect = std::move(onPlayerSelect);
    _canEdit = options.CanEdit;
    _animate = options.AnimatePlayer;
    if (options.ResetSize)
        OnPlayerDeselect();
    _scrollView->LazyRebuild();
    _playerCount->SetText(CountText(int(_players.size())));
}

Node* RvBTeamPlayers::GetListItem(int index, int, Node* obj)
{
    auto* const row = obj ? obj : PoolingSystem::Get(_playerElementPrefab->GetNode());
    if (index >= GetItemCount())
        return row; // The rebuild is still to come.
    auto& element = *row->GetComponent<RvBPlayerElement>();
    // Stays empty without editing, which turns the row's button off.
    RvBPlayerElement::OnSelect onSelect;
    if (_canEdit)
        onSelect = [this](RvBPlayerElement& selected) { OnClick_SelectPlayer(selected); };
    element.Setup(_players[size_t(index)], _playerColor, _scrollView.Get(), std::move(onSelect));
    // Must follow the element's Setup, which resets the row to full size. The index is tested
    // first, so other rows don't use up the flag; the exchange keeps row 0 from growing again when
    // it is next filled.
    if (index == 0 && std::exchange(_animate, false))
        element.OpenElement();
    return row;
}

void RvBTeamPlayers::SetBottom(float bottom)
{
    auto* const view = _scrollView->GetNode();
    view->SetOffsetMin({view->OffsetMin().X, bottom});
}

void RvBTeamPlayers::SetSize(float bottom)
{
    // Starts from where the edge is now, so a move that replaces an unfinished one goes on without
    // a jump.
    _scrollRectTweener = Tweens::Value(_scrollView->GetNode()->OffsetMin().Y, bottom, _animDuration, [this](float now) {
        SetBottom(now);
    })->SetOwner(this);
}

void RvBTeamPlayers::OnPlayerDeselect()
{
    // A tween left running would raise the edge again at its next step.
    _scrollRectTweener.Kill();
    SetBottom(0);
}

void RvBTeamPlayers::DelayedScrollUp() { TaskUtils::Forget(ScrollUp()); }

Task<> RvBTeamPlayers::ScrollUp()
{
    co_await TaskUtils::SafeDelay(1);
    _scrollView->ScrollToListItem(0, 0, ScrollMilliseconds);
}

void RvBTeamPlayers::OnClick_SelectPlayer(RvBPlayerElement& element)
{
    int const index = int(std::ranges::find(_players, element.Player()) - _players.begin());
    float const height = element.GetNode()->Height();
    float const depth = _scrollView->GetItemPosition(index) - _scrollView->ViewportPosition();
    // The height left once the edge is raised; adding the present offset makes it the same whether
    // or not the edge is already up. With a viewport of 1400, the edge at 0 and an offset of 600,
    // room is 800. A row 234 high at depth 400 needs 868 for itself and one more below, so the
    // list scrolls; at depth 300 it needs 768 and stays.
    float const room = _scrollView->ViewportSize() + _scrollView->GetNode()->OffsetMin().Y - _scrollRectOffset;
    if (depth + 2 * height > room) {
        // The edge goes up at once: the list can only scroll as far as its view lets it.
        SetBottom(_scrollRectOffset);
        // Leaves two rows above the selected one: index 5 scrolls to 3, while 0 and 1 are held at
        // 0.
        _scrollView->ScrollToListItem(std::max(index - 2, 0), 0, ScrollMilliseconds);
    }
    SetSize(_scrollRectOffset);
    // Called through a copy, since the callback may lead to a Setup that replaces _onPlayerSelect
    // while it runs.
    if (auto const onPlayerSelect = _onPlayerSelect)
        onPlayerSelect(element);
}

MemberTable const& RvBTeamPlayers::Members()
{
    static auto const table = MemberTable::Of<RvBTeamPlayers>({
        Field<&RvBTeamPlayers::_scrollView>(),
        Field<&RvBTeamPlayers::_playerElementPrefab>(),
        Field<&RvBTeamPlayers::_playerCount>(),
        Field<&RvBTeamPlayers::_playerColor>(),
        Field<&RvBTeamPlayers::_scrollRectOffset>(),
        Field<&RvBTeamPlayers::_animDuration>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RvBTeamPlayers>("RvBTeamPlayers");

}
