/*
 * Fills a row for one candidate and passes a tap on to the callback of the list that owns it. Both
 * SetUserData overloads store the callback and call SetBasicInfo first, because that sets _player,
 * which their lookups then read. What they find goes to SetSelectionState, which picks one of
 * three looks. A tap only reports the player; the row changes its look when SetUserData runs
 * again.
 */
#include "Lark/Setup/Screens/Players/ManagePlayersPlayerElement.h"

#include "Device/Haptics.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Social/Services/Relationships.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Setup {

using namespace Game;
namespace CommunityAPI = Social::CommunityAPI;

void ManagePlayersPlayerElement::SetUserData(GameEvent const& game, RoundGroup const& group, Candidate const& candidate,
    std::function<void(PlayerPtr const&)> onClick)
{
    _onClickAction = std::move(onClick);
    SetBasicInfo(candidate);
    // The player may be in this group, in another one of the round, or in none. Only another group
    // counts as taken: with group 1 being filled, a player of group 2 gets that group's name and a
    // dead button, while a player of group 1 stays tappable.
    auto const own = game.GetGroupByUserId(group.RoundId(), _player->UserId);
    std::optional<std::string> takenBy;
    if (own && own->Id() != group.Id())
        takenBy = Texts::Outside(GameLocalizationExtensions::GetLocalizedName(own.get(), "-"));
    SetSelectionState(own != nullptr, takenBy);
}

void ManagePlayersPlayerElement::SetUserData(
    EventBase const& event, Candidate const& candidate, bool isSelected, std::function<void(PlayerPtr const&)> onClick)
{
    _onClickAction = std::move(onClick);
    SetBasicInfo(candidate);
    std::optional<std::string> takenBy;
    // Being in the event already wins over isSelected, so such a player shows the label and not a
    // tick.
    if (event.HasPlayer(_player->UserId))
        takenBy = Texts::ScriptLocalization::Get("Pool_Added");
    SetSelectionState(isSelected, takenBy);
}

void ManagePlayersPlayerElement::SetBasicInfo(Candidate const& candidate)
{
    _player = candidate.Player;
    auto const userId = _player->UserId;
    _avatar->Setup(_player);
    _name->SetText(Texts::Outside(_player->FullName()));
    _info->SetText(Social::Relationships::HandicapAndClub(_player->Hcp, candidate.HomeClub));
    _favouriteIcon->SetActive(CommunityAPI::IsFavorite(userId));
    // The lock is only a hint, as the button stays usable. The signed-in user never gets it on
    // their own row.
    _lockedIcon->SetActive(_player->AddToGameAudiencePolicy == Game::AddToGameAudiencePolicy::friends
        && userId != Shell::SignedInUserId() && !CommunityAPI::IsFriend(userId));
}

void ManagePlayersPlayerElement::SetSelectionState(bool isSelected, std::optional<std::string> const& takenBy)
{
    // Exactly one of the two icons and the label is visible, as takenBy hides both icons whatever
    // isSelected says.
    _unselectedIcon->SetActive(!takenBy && !isSelected);
    _selectedIcon->SetActive(!takenBy && isSelected);
    _inGroup->GetNode()->SetActive(takenBy.has_value());
    _inGroup->SetText(takenBy.value_or(""));
    // A selected row stays tappable so that a second tap can undo the choice.
    _button->SetInteractable(!takenBy);
}

void ManagePlayersPlayerElement::IndicatorClicked()
{
    Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
    _onClickAction(_player);
}

MemberTable const& ManagePlayersPlayerElement::Members()
{
    static auto const table = MemberTable::Of<ManagePlayersPlayerElement>({
        Field<&ManagePlayersPlayerElement::_button>(),
        Field<&ManagePlayersPlayerElement::_avatar>(),
        Field<&ManagePlayersPlayerElement::_name>(),
        Field<&ManagePlayersPlayerElement::_info>(),
        Field<&ManagePlayersPlayerElement::_favouriteIcon>(),
        Field<&ManagePlayersPlayerElement::_lockedIcon>(),
        Field<&ManagePlayersPlayerElement::_inGroup>(),
        Field<&ManagePlayersPlayerElement::_selectedIcon>(),
        Field<&ManagePlayersPlayerElement::_unselectedIcon>(),
        Handler<&ManagePlayersPlayerElement::IndicatorClicked>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<ManagePlayersPlayerElement>("ManagePlayersPlayerElement");

}
