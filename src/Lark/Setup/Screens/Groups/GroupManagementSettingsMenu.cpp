#include "Lark/Setup/Screens/Groups/GroupManagementSettingsMenu.h"

#include <algorithm>

#include "Core/IdExtensions.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Controls/Input/Pickers/PickerString.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Setup/Screens/Groups/EditGroupSizeOverlay.h"
#include "Lark/Setup/Screens/Groups/GroupActions.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Setup {

using namespace Game;
using Shell::PopupManager;
using Texts::ScriptLocalization::Get;
namespace GameManager = GameSession::GameManager;

namespace {

bool DoesAnybodyPlayAnotherTee(GameEvent const& game, Api::Gender gender, int64_t teeboxId)
{
    for (auto const& group : game.GetGroups(GameManager::CurrentRoundId(), /*includeDeleted=*/false)) {
        for (auto const& entry : group->GetPlayers(/*includeDeleted=*/false)) {
            auto const player = game.GetPlayer(entry.UserId, /*includeDeleted=*/false);
            if (player && player->Gender == gender && entry.TeeboxId != teeboxId)
                return true;
        }
    }
    return false;
}

}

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
        auto const name = course ? course->GetTeeboxById(id).Name : "";
        return name.empty() ? "--" : Texts::Outside(name);
    };
    _teeBoxNameMen->SetText(teeName(round->DefaultTeeboxId().Men));
    _teeBoxNameWomen->SetText(teeName(round->DefaultTeeboxId().Women));
    _startHoleText->SetText(std::to_string(round->StartHole()));
    _groupSizeText->SetText(std::to_string(round->GroupSize()));
}

void GroupManagementSettingsMenu::PickTeebox(Api::Gender gender)
{
    auto const round = GameManager::CurrentRound();
    auto const course = round ? GameManager::Current()->GetCourseById(round->CourseId()) : nullptr;
    if (!course || course->Teeboxes.empty())
        return;
    std::vector<std::string> names;
    for (auto const& teebox : course->Teeboxes)
        names.push_back(Texts::Outside(teebox.Name));
    auto const onPicked = [gender, teeboxes = course->Teeboxes](
                              int index) { TaskUtils::Forget(SetDefaultTeebox(gender, teeboxes.at(size_t(index)))); };
    int const start =
        IdExtensions::FindIndexById(course->Teeboxes, round->DefaultTeeboxId().GetDefaultTeeboxIdByGender(gender));
    Shell::AppCanvas::Instance()
        ->OpenResourceToView<Controls::PickerString>("UI/Elements/PickerString")
        ->SetupForOrder(Text::ToUpper(Get("PlayerCard_Teebox")), std::move(names), onPicked,
            Get("CourseSetup_SelectTeebox_Description"), std::max(start, 0));
}

Task<> GroupManagementSettingsMenu::SetDefaultTeebox(Api::Gender gender, Courses::Teebox teebox)
{
    auto const game = GameManager::Current();
    bool const isFemale = gender == Api::Gender::female;
    bool hasMovedAll = true;
    if (game->IsConfigured() && DoesAnybodyPlayAnotherTee(*game, gender, teebox.Id)) {
        auto const text = Get(isFemale ? "ChangeTeeboxPopupTextFemale" : "ChangeTeeboxPopupTextMale");
        bool const isConfirmed = co_await PopupManager::Confirm(Get("ChangeTeeboxPopupHeader"), text);
        if (!isConfirmed || game != GameManager::Current())
            co_return;
        hasMovedAll =
            game->TryChangeAllPlayerTeeboxes(gender, GameManager::CurrentRoundId(), teebox.Id, teebox.IsValid(gender));
    }
    if (auto const round = GameManager::CurrentRound()) {
        auto defaults = round->DefaultTeeboxId();
        (isFemale ? defaults.Women : defaults.Men) = teebox.Id;
        round->SetDefaultTeeboxId(defaults);
    }
    if (!hasMovedAll) {
        co_await PopupManager::Ok(Get("Popup_ChangeAllTeeboxes_InvalidTeeboxForHCPRound_Title"),
            Get("Popup_ChangeAllTeeboxes_InvalidTeeboxForHCPRound_Content"));
    }
}

void GroupManagementSettingsMenu::OnClick_ChangeDefaultStartHole()
{
    auto const current = GameManager::CurrentRound();
    GroupActions::PickStartHole(
        current ? current->StartHole() : 1, "PickDefaultStartingHole_Description", [](int hole) {
            auto const round = GameManager::CurrentRound();
            if (!round)
                return;
            round->SetStartHole(hole);
            for (auto const& group : GameManager::Current()->GetGroups(round->Id(), /*includeDeleted=*/false))
                group->SetStartHole(hole);
            GameManager::SetCurrentHole(hole);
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
