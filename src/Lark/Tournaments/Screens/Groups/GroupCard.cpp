/*
 * Fills the parts that the cards of a group share and leaves the places to the derived class
 * through ShowPlaces. That call returns the height of the places, from which the card works out
 * its own. The delete action from the options is kept until its button is clicked.
 */
#include "Lark/Tournaments/Screens/Groups/GroupCard.h"

#include "Lark/Controls/Lists/ListElementSidewaysSwipeComponent.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/Setup/Screens/Round/GroupSettingsComponent.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Text/Label.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

using namespace Game;

namespace {

constexpr float HeadHeight = 120;
constexpr float FootHeight = 24;

}

void GroupCard::Setup(GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group)
{
    Setup(game, round, group, {});
}

void GroupCard::Setup(
    GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group, Options const& options)
{
    bool const isEditing = options.Places.IsEditing();
    _onDelete = options.OnDelete;
    // A card that is set up again starts closed at once, whatever an earlier swipe left open.
    _swipe->ToggleSideContent(/*show=*/false, /*skipAnimation=*/true);
    _swipe->SetEnabled(isEditing);
    _deleteButton->SetActive(isEditing);
    _groupName->SetText(Texts::Outside(GameLocalizationExtensions::GetLocalizedName(group.get())));
    _groupSettings->Setup(game, round, group, /*viewOnly=*/!isEditing);
    // Places with a height of 312 give a card of 120 + 312 + 24 = 456.
    GetNode()->SetHeight(HeadHeight + ShowPlaces(game, round, group, options) + FootHeight);
}

void GroupCard::OnClick_Delete()
{
    _swipe->ToggleSideContent(/*show=*/false);
    // The button is active only while editing, so options for editing must bring an OnDelete:
    // calling an empty std::function throws.
    _onDelete();
}

MemberTable const& GroupCard::Members()
{
    static auto const table = MemberTable::Of<GroupCard>({
        Field<&GroupCard::_groupName>(),
        Field<&GroupCard::_groupSettings>(),
        Field<&GroupCard::_swipe>(),
        Field<&GroupCard::_deleteButton>(),
        Handler<&GroupCard::OnClick_Delete>(),
    });
    return table;
}

}
