#include "Lark/Setup/Screens/Groups/GroupManagementGroupTeamHeader.h"

#include "Lark/Game/Model/Operations/TeamUtils.h"
#include "Lark/Setup/Model/GameHelper.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Setup {

using namespace Game;

void GroupManagementGroupTeamHeader::Setup(
    GameEventPtr const& game, TeamPtr const& team, bool showTeamHandicap, bool isMatchPlay)
{
    _game = game;
    _ids.emplace(*game);
    _team = team;
    _isMatchPlay = isMatchPlay;
    ShowName(team);
    _name->TextLabel->SetColor(Shell::ColorManager::GetColor(team ? "CVGREEN" : "CV_TEXT_DARK_GRAY"));
    _name->SetInteractable(team != nullptr);
    _modifyIcon->SetActive(team != nullptr);
    _hcp->GetNode()->SetActive(team && showTeamHandicap);
    if (team && showTeamHandicap) {
        _hcp->SetText(Texts::ScriptLocalization::Get("TeamHcp") + " "
            + GameHelper::GetPlayingHcpForTeam(team->Id, /*isPrimary=*/true));
    }
}

std::string GroupManagementGroupTeamHeader::DefaultName() const
{
    return std::string(_isMatchPlay ? TeamUtils::MatchName : TeamUtils::TeamName);
}

void GroupManagementGroupTeamHeader::ShowName(TeamPtr const& team)
{
    _name->SetTextWithoutNotify(team && !team->Name().empty() ? team->Name() : DefaultName());
}

void GroupManagementGroupTeamHeader::OnNameChanged(std::string value)
{
    // An answer of the server may have replaced the team during the typing, and given a new one its real id.
    auto const team = _game->GetTeamById(_ids->FindTeam(*_game, _team->Id));
    std::string stored;
    if (_name->LastEndReason() != Stage::EndEditReason::KeyboardCancel)
        TeamUtils::TrySetTeamName(team, value, stored, DefaultName());
    ShowName(team);
}

MemberTable const& GroupManagementGroupTeamHeader::Members()
{
    static auto const table = MemberTable::Of<GroupManagementGroupTeamHeader>({
        Field<&GroupManagementGroupTeamHeader::_name>(),
        Field<&GroupManagementGroupTeamHeader::_hcp>(),
        Field<&GroupManagementGroupTeamHeader::_modifyIcon>(),
        Handler<&GroupManagementGroupTeamHeader::OnClick_Modify>(),
        Handler<&GroupManagementGroupTeamHeader::OnBeginEdit>(),
        Handler<&GroupManagementGroupTeamHeader::OnNameChanged>(),
    });
    return table;
}

static auto const Registered =
    Stage::ComponentType::Add<GroupManagementGroupTeamHeader>("GroupManagementGroupTeamHeader");

}
