#include "Lark/Setup/Screens/Groups/GroupManagementPlayerElement.h"

#include "Core/Hub.h"
#include "Lark/Courses/Model/TeeName.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Setup/Screens/Groups/GroupActions.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Templates/Template.h"

namespace Lark::Setup {

using namespace Game;
using Handicaps::Handicap;
using Shell::ColorManager;

void GroupManagementPlayerElement::Setup(GameEvent const& game, TeamPtr const& team, RoundGroup const& group,
    GroupLayout::Slot const& slot, GroupPlacementData const& selection, bool useHcpIndex)
{
    _place = {.UserId = slot.Player.UserId,
        .GroupId = group.Id(),
        .TeamId = team ? team->Id : 0,
        .Order = slot.Order,
        .SoftSelection = true};
    _group = {game, group};
    _required = slot.IsRequired;
    _matchPlayColor.reset();
    if (!slot.MatchColor.empty())
        _matchPlayColor = ColorManager::GetColor(slot.MatchColor);
    _matchPlayTeamIndicator->GetNode()->SetActive(_matchPlayColor.has_value());
    _matchPlayTeamIndicator->SetColor(_matchPlayColor.value_or(Stage::Color::White()));
    SetPlayerData(game, group, slot.Player, useHcpIndex);
    _state = State::Empty;
    SetState(selection);
}

void GroupManagementPlayerElement::SetPlayerData(
    GameEvent const& game, RoundGroup const& group, PlayerRef const& entry, bool useHcpIndex)
{
    auto const player = game.GetPlayer(entry.UserId, /*includeDeleted=*/true);
    if (!player)
        return;
    _avatar->Setup(player);
    _name->SetText(Texts::Outside(player->FullName()));
    _pHcp->SetText(useHcpIndex ? "HCP: <b>" + Handicap::HcpToUserString(float(entry.Hcp), "N1")
                               : "PHCP: <b>"
                + Handicap::PlayingHcpToString(float(GameSession::PlayerExtensions::PlayingHcpPrimary(entry))));
    auto const course = game.GetCourseByRoundId(group.RoundId());
    auto const tee = course ? Courses::TeeName(course->GetTeeboxById(entry.TeeboxId).Name) : "";
    _teeboxName->SetText("Tee: <b>" + (tee.empty() ? "--" : Texts::Outside(tee)));
}

GroupManagementPlayerElement::State GroupManagementPlayerElement::GetState(GroupPlacementData const& selection) const
{
    bool const isOccupied = _place.UserId != 0;
    if (selection == GroupPlacementData() || selection.SoftSelection || _selected)
        return isOccupied ? State::Populated : State::Empty;
    if (selection.UserId != 0)
        return isOccupied ? State::ReadyForSwap : State::ReadyForMove;
    if (isOccupied)
        return State::Populated;
    return _state == State::SelectPlayerInfo ? State::Empty : State::SelectPlayerInfo;
}

void GroupManagementPlayerElement::SetState(GroupPlacementData const& selection)
{
    bool const isOccupied = _place.UserId != 0;
    _selected = isOccupied && _place.UserId == selection.UserId;
    _state = GetState(selection);
    _playerDataElement->SetActive(isOccupied);
    _swapIcon->SetActive(_state == State::ReadyForSwap);
    _freeElement->SetActive(!isOccupied);

    auto const showFree = [this](char const* style, char const* icon, char const* term, Stage::Color color) {
        Stage::Templates::ApplyStyle(*_background, style);
        _freeIcon->SetIcon(icon);
        _freeIcon->SetColor(color);
        _freeText->SetTerm(term);
        _freeText->SetColor(color);
    };
    auto const green = ColorManager::GetColor("CVGREEN");
    auto const gray = ColorManager::GetColor("SCORE_ENTRY_GRAY");
    _background->SetBorderWidth(0);
    _background->SetShadow({});
    if (isOccupied)
        Stage::Templates::ApplyStyle(*_background, _selected ? "slot-picked" : "slot");
    else if (_state == State::ReadyForMove)
        showFree("slot-target", "arrow_downward", "GroupSlot_Here", green);
    else if (_state == State::SelectPlayerInfo)
        showFree("slot-target", "touch_app", "GroupSlot_Select", gray);
    else if (_required)
        showFree("slot-free", "person_add", "GroupSlot_Required", _matchPlayColor.value_or(gray));
    else
        showFree("slot-free", "add", "GroupSlot_Player", green);
}

void GroupManagementPlayerElement::OnClick_SelectPlayer()
{
    // The rows wait while a team's name is typed, and the server may have given a new group its real id meanwhile.
    if (auto const group = GroupActions::Find(_group))
        _place.GroupId = group->Id();
    Hub::Publish(_selected ? GroupPlacementData() : _place);
}

void GroupManagementPlayerElement::OnEnable()
{
    Hub::Subscribe<GroupPlacementData>(*this, [this](GroupPlacementData const& selection) { SetState(selection); });
}

void GroupManagementPlayerElement::OnDisable() { Hub::Unsubscribe<GroupPlacementData>(*this); }

MemberTable const& GroupManagementPlayerElement::Members()
{
    static auto const table = MemberTable::Of<GroupManagementPlayerElement>({
        Field<&GroupManagementPlayerElement::_background>(),
        Field<&GroupManagementPlayerElement::_avatar>(),
        Field<&GroupManagementPlayerElement::_name>(),
        Field<&GroupManagementPlayerElement::_pHcp>(),
        Field<&GroupManagementPlayerElement::_teeboxName>(),
        Field<&GroupManagementPlayerElement::_matchPlayTeamIndicator>(),
        Field<&GroupManagementPlayerElement::_swapIcon>(),
        Field<&GroupManagementPlayerElement::_playerDataElement>(),
        Field<&GroupManagementPlayerElement::_freeElement>(),
        Field<&GroupManagementPlayerElement::_freeIcon>(),
        Field<&GroupManagementPlayerElement::_freeText>(),
        Handler<&GroupManagementPlayerElement::OnClick_SelectPlayer>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<GroupManagementPlayerElement>("GroupManagementPlayerElement");

}
