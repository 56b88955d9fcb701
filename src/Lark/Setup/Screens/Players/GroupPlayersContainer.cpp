#include "Lark/Setup/Screens/Players/GroupPlayersContainer.h"

#include "Core/TaskUtils.h"
#include "Lark/Handicaps/Services/WHSGameUtils.h"
#include "Lark/Setup/Model/GroupLayout.h"
#include "Lark/Setup/Screens/Groups/GroupActions.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Setup {

using namespace Game;

void GroupPlayerElement::Setup(
    PlayerPtr const& player, bool isPlayingHCPRound, int order, Stage::Color const& emptyFrameColor)
{
    _userId = player ? player->UserId : 0;
    _playerName->SetText(player ? Texts::Outside(player->FirstName) : std::to_string(order));
    _avatar->GetNode()->SetActive(player != nullptr);
    if (player)
        _avatar->Setup(player);
    _removeButton->SetActive(player && !isPlayingHCPRound);
    _favoriteIndicator->SetActive(player && Social::CommunityAPI::IsFavorite(_userId));
    _emptySlotIndicator->GetNode()->SetActive(!player);
    _emptySlotIndicator->SetBorderColor(emptyFrameColor);
}

void GroupPlayerElement::OnClick_RemovePlayer() { TaskUtils::Forget(GroupActions::RemovePlayer(_userId)); }

void GroupPlayersContainer::Setup(GameEventPtr const& game, EventRound const& round, RoundGroup const& group)
{
    std::vector<GroupLayout::Slot> slots;
    for (auto const& section : GroupLayout::GetSections(*game, round, group))
        slots.insert(slots.end(), section.Slots.begin(), section.Slots.end());
    for (size_t index = 0; index < _playerElements.size(); ++index) {
        _playerElements[index]->GetNode()->SetActive(index < slots.size());
        if (index >= slots.size())
            continue;
        auto const& slot = slots[index];
        _playerElements[index]->Setup(game->GetPlayer(slot.Player.UserId, /*includeDeleted=*/false),
            Handicaps::WHSGameUtils::IsPlayingHCPRound(game, slot.Player.UserId, round.Id()), slot.Order,
            Shell::ColorManager::GetColor(slot.MatchColor.empty() ? "TEXT_LIGHT_GRAY" : slot.MatchColor));
    }
}

MemberTable const& GroupPlayerElement::Members()
{
    static auto const table = MemberTable::Of<GroupPlayerElement>({
        Field<&GroupPlayerElement::_playerName>(),
        Field<&GroupPlayerElement::_avatar>(),
        Field<&GroupPlayerElement::_emptySlotIndicator>(),
        Field<&GroupPlayerElement::_favoriteIndicator>(),
        Field<&GroupPlayerElement::_removeButton>(),
        Handler<&GroupPlayerElement::OnClick_RemovePlayer>(),
    });
    return table;
}

MemberTable const& GroupPlayersContainer::Members()
{
    static auto const table = MemberTable::Of<GroupPlayersContainer>({
        Field<&GroupPlayersContainer::_playerElements>(),
    });
    return table;
}

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<GroupPlayerElement>("GroupPlayerElement"),
    Stage::ComponentType::Add<GroupPlayersContainer>("GroupPlayersContainer"),
};

}
