/*
 * Builds the pool's page as a single list of rows: for an editor the rows to add players and to
 * refresh handicaps, then the players two by two. Show builds the rows anew from the event, and
 * Clear blanks the count and shows the list as loading.
 */
#include "Lark/Tournaments/Screens/Pool/PlayerPoolList.h"

#include "Core/Format.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

using Game::PlayerPtr;

void PlayerPoolList::Show(std::shared_ptr<Game::EventBase> const& event, bool canEdit,
    UpdateHandicapsButton::Refresh refreshHandicaps, PlayerTiles::OnPlayer onPlayer)
{
    // The count below is taken after this filter, so a player whom StillIn drops takes up none of
    // the limit.
    auto const players = InPoolOrder(Game::PlayedGroups::StillIn(event->GetPlayers()));
    _playerCount->SetText(Format::Text("{0}/{1}", std::ssize(players), event->PlayerLimit()));

    Controls::RowList rows;
    if (canEdit) {
        rows.Add(_addPlayers);
        rows.AddWith(_updateHandicapsElement, [this, event, refreshHandicaps](UpdateHandicapsButton& row) {
            // Taken when the row is filled. Until then the handle is empty and ClearInfoUI does
            // nothing.
            _updateHandicapsObject = Handle(&row);
            row.Setup(*event, refreshHandicaps);
        });
    }
    PlayerTiles::OnPlayer const onTap = [this, onPlayer = std::move(onPlayer)](PlayerPtr const& player) {
        ClearInfoUI();
        onPlayer(player);
    };
    for (auto first = players.begin(); first != players.end();) {
        // Stops at the end when one player is left over: five players give rows of 2, 2 and 1.
        auto const last = std::ranges::next(first, 2, players.end());
        rows.Add(_playerElement, std::vector(first, last), onTap);
        first = last;
    }
    _list->Show(std::move(rows));
}

void PlayerPoolList::Clear()
{
    ClearInfoUI();
    _playerCount->SetText("");
    _list->ShowLoading();
}

void PlayerPoolList::ClearInfoUI()
{
    if (_updateHandicapsObject)
        _updateHandicapsObject->ClearInfoUI();
}

MemberTable const& PlayerPoolList::Members()
{
    static auto const table = MemberTable::Of<PlayerPoolList>({
        Field<&PlayerPoolList::_list>(),
        Field<&PlayerPoolList::_playerCount>(),
        Field<&PlayerPoolList::_addPlayers>(),
        Field<&PlayerPoolList::_updateHandicapsElement>(),
        Field<&PlayerPoolList::_playerElement>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<PlayerPoolList>("PlayerPoolList");

}
