#include "Lark/Setup/Screens/Groups/GroupManagementGroupElement.h"

#include <fmt/format.h>

#include "Core/TaskUtils.h"
#include "Lark/Controls/Input/Pickers/TimePicker.h"
#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/Game/Model/Operations/TeamUtils.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Setup/Screens/Groups/GroupActions.h"
#include "Lark/Setup/Screens/StartHoles.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Setup {

using namespace Game;
using Texts::ScriptLocalization::Get;
namespace GameManager = GameSession::GameManager;

namespace {

constexpr float HeadHeight = 128;
constexpr float Gap = 16;

bool ShouldShowTeamHandicaps(EventRound const& round)
{
    for (auto const format : {round.PrimaryGame(), round.SecondaryGame()}) {
        if (GameFormatSettings::IsTeamGame({format}))
            return !GameFormatSettings::ShowIndividualHandicaps(format);
    }
    return false;
}

template<typename T>
T& ShowItem(std::vector<Handle<T>>& items, size_t index, Handle<T> const& model, Stage::Node* parent)
{
    if (index == items.size()) {
        items.emplace_back(Stage::PoolingSystem::Get(model));
        items.back()->GetNode()->SetParent(parent);
    }
    items[index]->GetNode()->SetActive(true);
    return *items[index];
}

template<typename T>
void HideFrom(std::vector<Handle<T>> const& items, size_t index)
{
    for (; index < items.size(); ++index)
        items[index]->GetNode()->SetActive(false);
}

}

void GroupManagementGroupElement::Setup(GameEventPtr const& game, EventRoundPtr const& round,
    RoundGroupPtr const& group, GroupPlacementData const& selection, std::function<void()> onGroupNameEditStarted)
{
    _group = {*game, *group};
    _onGroupNameEditStarted = std::move(onGroupNameEditStarted);
    _swipe->ToggleSideContent(/*show=*/false, /*skipAnimation=*/true);
    _groupName->SetText(Texts::Outside(GameLocalizationExtensions::GetLocalizedName(group.get())));
    _startHole->SetText(fmt::format("{}: {}", Get("SetupStartingHole"), group->StartHole()));
    auto const start = GameTimeUtils::GetAdjustedTimeForGroup(*game, group);
    _teeTime->SetText(fmt::format("{} {:02}:{:02}", Get("TeeTime"), start.Hour(), start.Minute()));
    _teeTimeButton->SetActive(!TournamentUtils::IsBusinessTournament(game.get()));
    ShowPlaces(game, *round, *group, selection);
}

void GroupManagementGroupElement::ShowPlaces(
    GameEventPtr const& game, EventRound const& round, RoundGroup const& group, GroupPlacementData const& selection)
{
    bool const hasSingles = TeamUtils::HasSingles(round);
    bool const hasHeaders = hasSingles || GameFormatSettings::IsTeamGame({round.PrimaryGame(), round.SecondaryGame()});
    bool const showTeamHandicap = ShouldShowTeamHandicaps(round);
    auto const slotSize = _playerTemplate->GetNode()->Size();
    size_t headerCount = 0;
    size_t slotCount = 0;
    float top = 0;
    for (auto const& section : GroupLayout::GetSections(*game, round, group)) {
        if (hasHeaders) {
            auto& header = ShowItem(_teamHeaders, headerCount++, _teamHeaderTemplate, _places.Get());
            header.Setup(game, section.Team, showTeamHandicap, hasSingles);
            header.OnEditStarted.RemoveAll();
            header.OnEditStarted.Add(this, [this] { _onGroupNameEditStarted(); });
            header.GetNode()->SetAnchoredPosition({0, Gap - top});
            top += header.GetNode()->Size().Y - Gap;
        }
        for (size_t index = 0; index < section.Slots.size(); ++index) {
            auto& slot = ShowItem(_players, slotCount++, _playerTemplate, _places.Get());
            slot.Setup(*game, section.Team, group, section.Slots[index], selection, showTeamHandicap);
            bool const isRight = index % 2 == 1;
            slot.GetNode()->SetAnchoredPosition({isRight ? slotSize.X + Gap : 0, -top});
            if (isRight || index + 1 == section.Slots.size())
                top += slotSize.Y + Gap;
        }
    }
    HideFrom(_teamHeaders, headerCount);
    HideFrom(_players, slotCount);
    GetNode()->SetHeight(HeadHeight + top + Gap / 2);
}

void GroupManagementGroupElement::OnClick_StartHole()
{
    auto const group = GroupActions::Find(_group);
    if (!group)
        return;
    StartHoles::Pick(
        GameManager::CurrentRound(), group->StartHole(), "PickStartingHole_Description", [key = _group](int hole) {
            auto const latest = GroupActions::Find(key);
            if (!latest)
                return;
            latest->SetStartHole(hole);
            if (latest->Id() == GameManager::CurrentGroupId())
                StartHoles::GoOn();
        });
}

void GroupManagementGroupElement::OnClick_Teetime()
{
    auto const group = GroupActions::Find(_group);
    if (!group)
        return;
    auto const start = GameTimeUtils::GetAdjustedTimeForGroup(*GameManager::Current(), group);
    auto const picker =
        Shell::AppCanvas::Instance()->OpenResourceToView<Controls::TimePicker>("UI/Elements/PickerTime");
    picker->OnValuePicked.Add(this, [key = _group](TimeSpan time) {
        GameTimeUtils::SetStartTimeForGroup(*GameManager::Current(), GroupActions::Find(key), time);
    });
    picker->Open(Get("EnterTeeTime"), start.Hour(), start.Minute());
}

void GroupManagementGroupElement::OnClick_RemoveGroup()
{
    _swipe->ToggleSideContent(/*show=*/false);
    TaskUtils::Forget(GroupActions::RemoveGroup(_group));
}

MemberTable const& GroupManagementGroupElement::Members()
{
    static auto const table = MemberTable::Of<GroupManagementGroupElement>({
        Field<&GroupManagementGroupElement::_groupName>(),
        Field<&GroupManagementGroupElement::_startHole>(),
        Field<&GroupManagementGroupElement::_teeTime>(),
        Field<&GroupManagementGroupElement::_teeTimeButton>(),
        Field<&GroupManagementGroupElement::_places>(),
        Field<&GroupManagementGroupElement::_swipe>(),
        Field<&GroupManagementGroupElement::_playerTemplate>(),
        Field<&GroupManagementGroupElement::_teamHeaderTemplate>(),
        Handler<&GroupManagementGroupElement::OnClick_StartHole>(),
        Handler<&GroupManagementGroupElement::OnClick_Teetime>(),
        Handler<&GroupManagementGroupElement::OnClick_RemoveGroup>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<GroupManagementGroupElement>("GroupManagementGroupElement");

}
