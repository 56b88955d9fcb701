#include "Lark/Setup/Screens/Players/ManagePlayersPlayerElement.h"

#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Setup {

using namespace Game;
namespace CommunityAPI = Social::CommunityAPI;

void ManagePlayersPlayerElement::SetUserData(GameEvent const& game, RoundGroup const& group, Candidate const& candidate,
    std::function<void(PlayerPtr const&)> onClick)
{
    _player = candidate.Player;
    _onClickAction = std::move(onClick);
    auto const userId = _player->UserId;
    _avatar->Setup(_player);
    _name->SetText(Texts::Outside(_player->FullName()));
    _info->SetText((candidate.HomeClub.empty() ? "" : Texts::Outside(candidate.HomeClub) + " | ")
        + Handicaps::Handicap::HcpToUserString(float(_player->Hcp), "N1"));
    _favouriteIcon->SetActive(CommunityAPI::IsFavorite(userId));
    _lockedIcon->SetActive(_player->AddToGameAudiencePolicy == Api::AddToGameAudiencePolicy::friends
        && userId != Shell::SignedInUserId() && !CommunityAPI::IsFriend(userId));

    auto const own = game.GetGroupByUserId(group.RoundId(), userId, /*includeDeleted=*/false);
    bool const isElsewhere = own && own->Id() != group.Id();
    _unselectedIcon->SetActive(!own);
    _selectedIcon->SetActive(own && !isElsewhere);
    _inGroup->GetNode()->SetActive(isElsewhere);
    _inGroup->SetText(Texts::Outside(GameLocalizationExtensions::GetLocalizedName(own.get(), "-")));
    _button->SetInteractable(!isElsewhere);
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
