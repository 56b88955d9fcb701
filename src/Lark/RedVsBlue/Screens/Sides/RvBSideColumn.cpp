/*
 * Shows one side of an event: a name that can be edited in place and the list of its players.
 * Setup fills both from the event, while Add and Remove change the list's own copy of the players
 * after the caller has changed the event. Changed names are written to the side and marked as
 * edited in RvBService, so that they get sent.
 */
#include "Lark/RedVsBlue/Screens/Sides/RvBSideColumn.h"

#include <algorithm>

#include "Core/Text.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/RedVsBlue/Screens/Teams/RvBTeamPlayers.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::RedVsBlue {

void RvBSideColumn::OnCreate()
{
    _name->OnEndEdit.Add(this, &RvBSideColumn::OnNameChanged);
    _name->OnSelectionChanged.Add(this, &RvBSideColumn::OnTyping);
}

void RvBSideColumn::Setup(Game::SuperGameEvent const& event, Game::SuperTeamPtr side, std::string defaultName,
    bool canEdit, RvBPlayerElement::OnSelect onSelect)
{
    _side = std::move(side);
    _defaultName = std::move(defaultName);
    _onSelect = std::move(onSelect);
    _name->SetInteractable(canEdit);
    _penIcon->SetActive(canEdit);
    // A change of the event can arrive while the name is being typed, and showing the stored name
    // would wipe the text.
    if (!_name->IsSelected())
        ShowName();
    _players = event.GetPlayersByTeamId(_side->Id);
    // Stable, so players with the same first name keep the event's order.
    std::ranges::stable_sort(_players, {}, &Game::Player::FirstName);
    _list->Setup(_players, _onSelect, {.CanEdit = canEdit, .ResetSize = true});
}

void RvBSideColumn::Add(Game::PlayerPtr const& player)
{
    // Erased first, so that a player who is in the list already moves to the top instead of
    // appearing twice. The next Setup sorts the list again.
    std::erase(_players, player);
    _players.insert(_players.begin(), player);
    _list->Setup(_players, _onSelect, {.CanEdit = true, .AnimatePlayer = true});
    _list->DelayedScrollUp();
}

// Drops the player only if the event no longer has him on this side. It can therefore be called on
// both columns after a move: the old one loses the row, the new one keeps it.
void RvBSideColumn::Remove(int64_t userId)
{
    auto const hasLeft = [&](Game::PlayerPtr const& player) {
        return player->UserId == userId && player->SuperTeam.Id != _side->Id;
    };
    if (std::erase_if(_players, hasLeft) > 0)
        _list->Setup(_players, _onSelect, {.CanEdit = true});
}

void RvBSideColumn::EndEditing()
{
    if (_name->IsSelected())
        _name->Deselect();
}

// A long name ends in "…", and scrolls while it is typed.
void RvBSideColumn::OnTyping(bool isTyping)
{
    _name->TextLabel->ChangeStyle([isTyping](Stage::TextStyle& style) {
        style.Overflow = isTyping ? Stage::TextOverflow::Overflow : Stage::TextOverflow::Ellipsis;
    });
}

void RvBSideColumn::OnNameChanged(std::string text, Stage::EndEditReason reason)
{
    // A blank name falls back to the default. A cancelled or unchanged name marks nothing as
    // edited, but ShowName still runs and replaces the typed text with the stored name.
    auto const name = Text::IsBlank(text) ? _defaultName : text;
    if (reason != Stage::EndEditReason::KeyboardCancel && name != _side->Name()) {
        _side->SetName(name);
        Services::Need<GameSession::GameService>().RvBService.MarkEdited();
    }
    ShowName();
}

void RvBSideColumn::ShowName()
{
    _name->SetTextWithoutNotify(_side->Name());
    // A default name is selected as a whole, so that typing replaces it; a chosen name can be
    // corrected.
    _name->SelectsAllOnBegin = _side->Name() == _defaultName;
}

MemberTable const& RvBSideColumn::Members()
{
    static auto const table = MemberTable::Of<RvBSideColumn>({
        Field<&RvBSideColumn::_name>(),
        Field<&RvBSideColumn::_penIcon>(),
        Field<&RvBSideColumn::_list>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RvBSideColumn>("RvBSideColumn");

}
