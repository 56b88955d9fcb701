/*
 * Fills one row of a list from which a participant is picked: the avatar, the marks of selection
 * and the callback to run on choosing it.
 */
#include "Lark/Play/Screens/Rounds/NewCreatorListElement.h"

#include "Lark/Media/Screens/UserAvatar.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Play {

void NewCreatorListElement::Setup(
    Results::RoundParticipant const& participant, bool isSelected, std::function<void()> onSelect)
{
    _avatar->Setup(participant);
    _onSelect = std::move(onSelect);
    // Each node is set both ways, so a row that is set up again loses the marks of the participant
    // it showed before.
    for (auto const& node : _shownWhenSelected)
        node->SetActive(isSelected);
}

MemberTable const& NewCreatorListElement::Members()
{
    static auto const table = MemberTable::Of<NewCreatorListElement>({
        Field<&NewCreatorListElement::_avatar>(),
        Field<&NewCreatorListElement::_shownWhenSelected>(),
        Handler<&NewCreatorListElement::OnClick_Select>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<NewCreatorListElement>("NewCreatorListElement");

}
