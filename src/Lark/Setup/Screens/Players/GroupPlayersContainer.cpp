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

void GroupPlayerElement::Setup(PlayerPtr const& player, std::function<void()> onRemove)
{
    Show(player, std::move(onRemove));
    _playerName->SetText(Texts::Outside(player->FirstName));
    _avatar->Setup(player);
}

void GroupPlayerElement::SetupEmpty(int order, Stage::Color const& frameColor)
{
    Show(nullptr, {});
    _playerName->SetText(std::to_string(order));
    _emptySlotIndicator->SetBorderColor(frameColor);
}

void GroupPlayerElement::Show(PlayerPtr const& player, std::function<void()> onRemove)
{
    _onRemove = std::move(onRemove);
    _avatar->GetNode()->SetActive(player != nullptr);
    _removeButton->SetActive(_onRemove != nullptr);
    _favoriteIndicator->SetActive(player && Social::CommunityAPI::IsFavorite(player->UserId));
    _emptySlotIndicator->GetNode()->SetActive(!player);
}

void GroupPlayerElement::OnClick_RemovePlayer()
{
    auto const onRemove = _onRemove; // It may fill this place anew.
    onRemove();
}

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
        auto& element = *_playerElements[index];
        auto const userId = slot.Player.UserId;
        auto const player = game->GetPlayer(userId);
        if (!player) {
            element.SetupEmpty(slot.Order,
                Shell::ColorManager::GetColor(slot.MatchColor.empty() ? "TEXT_LIGHT_GRAY" : slot.MatchColor));
        } else if (Handicaps::WHSGameUtils::IsPlayingHCPRound(game, userId, round.Id())) {
            element.Setup(player, /*onRemove=*/{});
        } else {
            element.Setup(player, [userId] { TaskUtils::Forget(GroupActions::RemovePlayer(userId)); });
        }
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
