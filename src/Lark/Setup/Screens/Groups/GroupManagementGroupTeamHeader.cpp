#include "Lark/Setup/Screens/Groups/GroupManagementGroupTeamHeader.h"

#include "Lark/Game/Model/Operations/TeamUtils.h"
#include "Lark/Setup/Model/GameHelper.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Setup {

using namespace Game;

void GroupManagementGroupTeamHeader::Setup(TeamPtr const& team, bool showTeamHandicap, bool isMatchPlay)
{
    _team = team;
    _isMatchPlay = isMatchPlay;
    if (!_name->IsSelected()) // An answer of the server must not undo what is being typed.
        ShowName();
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

void GroupManagementGroupTeamHeader::ShowName()
{
    _name->SetTextWithoutNotify(_team && !_team->Name().empty() ? _team->Name() : DefaultName());
}

void GroupManagementGroupTeamHeader::OnNameChanged(std::string value)
{
    std::string stored;
    if (_name->LastEndReason() != Stage::EndEditReason::KeyboardCancel)
        TeamUtils::TrySetTeamName(_team, value, stored, DefaultName());
    ShowName();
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
