#include "Lark/Setup/Screens/Groups/GroupManagementSettingsMenu.h"

#include "Lark/Courses/Model/TeeName.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Setup/Screens/Groups/EditGroupSizeOverlay.h"
#include "Lark/Setup/Screens/StartHoles.h"
#include "Lark/Setup/Screens/TeeboxUtils.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Setup {

namespace GameManager = GameSession::GameManager;

void GroupManagementSettingsMenu::Open()
{
    if (!GameManager::CurrentRound())
        return;
    UpdateUI();
    _sheet->Open();
}

void GroupManagementSettingsMenu::Reset() { _sheet->GetNode()->SetActive(false); }

void GroupManagementSettingsMenu::UpdateUI()
{
    auto const round = GameManager::CurrentRound();
    if (!round)
        return;
    auto const teeName = [course = GameManager::Current()->GetCourseById(round->CourseId())](int64_t id) {
        auto const name = course ? Courses::TeeName(course->GetTeeboxById(id).Name) : "";
        return name.empty() ? "--" : Texts::Outside(name);
    };
    _teeBoxNameMen->SetText(teeName(round->DefaultTeeboxId().Men));
    _teeBoxNameWomen->SetText(teeName(round->DefaultTeeboxId().Women));
    _startHoleText->SetText(std::to_string(round->StartHole()));
    _groupSizeText->SetText(std::to_string(round->GroupSize()));
}

void GroupManagementSettingsMenu::OnClick_ChangeDefaultTeeboxMen() { TeeboxUtils::SelectDefaultTeebox(Gender::male); }

void GroupManagementSettingsMenu::OnClick_ChangeDefaultTeeboxWomen()
{
    TeeboxUtils::SelectDefaultTeebox(Gender::female);
}

void GroupManagementSettingsMenu::OnClick_ChangeDefaultStartHole()
{
    auto const shown = GameManager::CurrentRound();
    if (!shown)
        return;
    StartHoles::Pick(shown, shown->StartHole(), "PickDefaultStartingHole_Description", [](int hole) {
        if (auto const round = GameManager::CurrentRound()) {
            StartHoles::SetForAll(*GameManager::Current(), *round, hole);
            StartHoles::GoOn();
        }
    });
}

void GroupManagementSettingsMenu::OnClick_ChangeGroupSize()
{
    EditGroupSizeOverlay::Open([self = Handle(this)] {
        if (self)
            self->UpdateUI();
    });
}

void GroupManagementSettingsMenu::OnClick_SelectActiveGroup()
{
    Reset();
    Shell::Router::Next("/groupselection/edit");
}

MemberTable const& GroupManagementSettingsMenu::Members()
{
    static auto const table = MemberTable::Of<GroupManagementSettingsMenu>({
        Field<&GroupManagementSettingsMenu::_sheet>(),
        Field<&GroupManagementSettingsMenu::_teeBoxNameMen>(),
        Field<&GroupManagementSettingsMenu::_teeBoxNameWomen>(),
        Field<&GroupManagementSettingsMenu::_startHoleText>(),
        Field<&GroupManagementSettingsMenu::_groupSizeText>(),
        Handler<&GroupManagementSettingsMenu::OnClick_ChangeDefaultTeeboxMen>(),
        Handler<&GroupManagementSettingsMenu::OnClick_ChangeDefaultTeeboxWomen>(),
        Handler<&GroupManagementSettingsMenu::OnClick_ChangeDefaultStartHole>(),
        Handler<&GroupManagementSettingsMenu::OnClick_ChangeGroupSize>(),
        Handler<&GroupManagementSettingsMenu::OnClick_SelectActiveGroup>(),
        Handler<&GroupManagementSettingsMenu::OnClick_Close>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<GroupManagementSettingsMenu>("GroupManagementSettingsMenu");

}
