/*
 * Ties a row to one player and a tap callback, and marks or dims it by the player chosen in the
 * list.
 */
#include "Lark/Play/Screens/Players/HCPMarkerElement.h"

#include "Lark/Media/Screens/UserAvatar.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Play {

void HCPMarkerElement::Setup(Game::PlayerPtr const& player, std::function<void()> onSelect)
{
    _player = player;
    _onSelect = std::move(onSelect);
    _avatar->Setup(player);
}

// Without a choice, a row that has a player is bright and unmarked. Pointers are compared, so
// `chosen` has to be the very object given to Setup and not just a player with the same name.
void HCPMarkerElement::ShowChoice(Game::PlayerPtr const& chosen)
{
    _selection->SetActive(chosen == _player);
    _fade->SetAlpha(chosen && chosen != _player ? 0.5f : 1);
}

MemberTable const& HCPMarkerElement::Members()
{
    static auto const table = MemberTable::Of<HCPMarkerElement>({
        Field<&HCPMarkerElement::_avatar>(),
        Field<&HCPMarkerElement::_selection>(),
        Field<&HCPMarkerElement::_fade>(),
        Handler<&HCPMarkerElement::OnClick_Select>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<HCPMarkerElement>("HCPMarkerElement");

}
