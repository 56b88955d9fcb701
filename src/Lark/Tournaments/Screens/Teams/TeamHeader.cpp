/*
 * Shows a team's name and handicap and lets the name be typed in place. Setup decides from the
 * given callbacks what can be tapped. A renaming runs from OnClick_Rename, which notes the ids of
 * the current game and swaps the button for the field, to OnNameChanged, which finds the team
 * again, stores the name and swaps back. The owner hears of both ends through OnTyping.
 */
#include "Lark/Tournaments/Screens/Teams/TeamHeader.h"

#include "Lark/Game/Model/Operations/TeamUtils.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Setup/Model/GameHelper.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

using namespace Game;

std::string TeamHandicapText(TeamPtr const& team)
{
    return Texts::ScriptLocalization::Get("TeamHcp") + " "
        + (team ? Setup::GameHelper::GetPlayingHcpForTeam(team->Id, /*isPrimary=*/true) : "-");
}

void TeamHeader::Setup(TeamPtr const& team, Options options)
{
    _team = team;
    _options = std::move(options);
    ShowName(team);
    // A callback alone is not enough: without a team there is nothing to rename. The icon, the
    // button and the catching of touches follow the same flag, so a fixed name does not swallow
    // touches.
    bool const canRename = team && _options.OnTyping;
    _name->SetColor(_options.Color);
    _editIcon->SetColor(_options.Color);
    _editIcon->GetNode()->SetActive(canRename);
    _nameButton->SetEnabled(canRename);
    _nameButton->GetComponent<Stage::Box>()->CatchesPointer = canRename;

    bool const canAdjust = team && _options.OnAdjustHandicaps;
    // Showing and adjusting are separate: a handicap can be visible, in gray, without being
    // tappable.
    _teamHcpAdjustButton->GetNode()->SetActive(_options.ShowsHandicap);
    _teamHcpAdjustButton->SetEnabled(canAdjust);
    _adjustIcon->SetActive(canAdjust);
    _hcp->SetColor(Shell::ColorManager::GetColor(canAdjust ? "CVGREEN" : "CV_TEXT_DARK_GRAY"));
    if (_options.ShowsHandicap)
        _hcp->SetText(TeamHandicapText(team));
}

void TeamHeader::ShowName(TeamPtr const& team)
{
    bool const hasName = team && !team->Name().empty();
    _name->SetText(
        hasName ? Texts::Outside(GameLocalizationExtensions::GetLocalizedName(team.get())) : _options.DefaultName);
    // Every call puts the button back in place of the field, so a Setup during the typing also
    // ends the field's display.
    _nameButton->GetNode()->SetActive(true);
    _nameField->GetNode()->SetActive(false);
}

void TeamHeader::OnClick_Rename()
{
    // Must be taken before the owner is told, while the ids still match the team held here.
    _idsBeforeTyping.emplace(*GameSession::GameManager::Current());
    auto const onTyping = _options.OnTyping; // It may fill this header anew.
    onTyping(true);
    // Comes after the callback: if that calls Setup, ShowName hides the field, and an earlier swap
    // would be undone.
    _nameButton->GetNode()->SetActive(false);
    _nameField->GetNode()->SetActive(true);
    _nameField->SetTextWithoutNotify(_team->Name());
    _nameField->Select();
}

void TeamHeader::OnNameChanged(std::string value)
{
    // An answer of the server may have replaced the team during the typing, and given a new one its real id.
    auto const& game = *GameSession::GameManager::Current();
    auto const team = game.GetTeamById(_idsBeforeTyping->FindTeam(game, _team->Id));
    std::string stored;
    // A cancelled edit skips the storing, and ShowName then brings the former name back.
    if (_nameField->LastEndReason() != Stage::EndEditReason::KeyboardCancel)
        TeamUtils::TrySetTeamName(team, value, stored, _options.DefaultName);
    ShowName(team);
    // Told last, when the name is stored and the button is back, and through a copy, as a new
    // Setup replaces the options.
    if (auto const onTyping = _options.OnTyping)
        onTyping(false);
}

MemberTable const& TeamHeader::Members()
{
    static auto const table = MemberTable::Of<TeamHeader>({
        Field<&TeamHeader::_nameButton>(),
        Field<&TeamHeader::_name>(),
        Field<&TeamHeader::_editIcon>(),
        Field<&TeamHeader::_nameField>(),
        Field<&TeamHeader::_teamHcpAdjustButton>(),
        Field<&TeamHeader::_hcp>(),
        Field<&TeamHeader::_adjustIcon>(),
        Handler<&TeamHeader::OnClick_Rename>(),
        Handler<&TeamHeader::OnNameChanged>(),
        Handler<&TeamHeader::OnClick_AdjustHandicaps>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<TeamHeader>("TeamHeader");

}
