#include "Lark/Tournaments/Screens/Groups/TeamPlace.h"

#include <algorithm>

#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Operations/TeamUtils.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Tournaments/Screens/Rounds/MultiroundTeamHandicapOverlay.h"
#include "Lark/Tournaments/Screens/Teams/TeamHeader.h"
#include "Lark/Tournaments/Services/MultiroundRoundHandicapUtils.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

using namespace Game;

namespace {

constexpr float HalfWidth = 484;
constexpr float FullWidth = 984;
constexpr float NameHeight = 84;
constexpr float LineHeight = 124;
constexpr float HandicapHeight = 72;
constexpr float FootHeight = 12;

}

void TeamPlace::Setup(GameEventPtr const& game, EventRound const& round, RoundGroupPtr const& group,
    TeamPtr const& team, Placement const& placement, Width width)
{
    _game = game;
    _group = group;
    _team = team;
    bool const showsHandicap = group && ShowsTeamHandicap(round);
    int const columns = width == Width::Full ? 2 : 1;
    int const rows = (round.MaxPlayersInMultiroundTeam() + columns - 1) / columns;
    GetNode()->SetActive(true);
    GetNode()->SetSizeDelta({width == Width::Full ? FullWidth : HalfWidth,
        NameHeight + float(rows) * LineHeight + (showsHandicap ? HandicapHeight : 0) + FootHeight});

    auto teamPlacement = placement;
    teamPlacement.Of = Placement::Kind::TeamsInGroups;
    _frame->Setup(
        {.GroupId = group ? group->Id() : 0, .TeamId = team ? team->Id : 0, .Order = team ? ShowPlayers(round) : 0},
        teamPlacement);
    if (!team)
        return;
    _teamName->SetText(team->Name().empty() ? std::string(TeamUtils::TeamName) : Texts::Outside(team->Name()));
    bool const canAdjust = placement.Is != Placement::Mode::ViewOnly;
    _editHandicapsButton->GetNode()->SetActive(showsHandicap);
    _editHandicapsButton->SetEnabled(canAdjust);
    _editIcon->SetActive(canAdjust);
    _teamHandicap->SetColor(Shell::ColorManager::GetColor(canAdjust ? "CVGREEN" : "CV_TEXT_DARK_GRAY"));
    if (showsHandicap)
        _teamHandicap->SetText(TeamHandicapText(team));
}

int TeamPlace::ShowPlayers(EventRound const& round)
{
    size_t count = 0;
    int firstOrder = 0;
    for (auto const& player : PlayedGroups::GetMembers(*_game, round.Id(), _team->Id)) {
        auto const entry = _group ? _group->GetPlayer(player->UserId) : PlayerRef();
        if (count == _playerElements.size() || (_group && !entry.IsValid()))
            continue;
        firstOrder = count == 0 ? entry.Order : std::min(firstOrder, entry.Order);
        _playerElements[count++]->Setup(_group
                ? PlayerFacts::InGroup(*_game, round, entry)
                : PlayerFacts::Of(player, MultiroundRoundHandicapUtils::GetHcp(player->UserId)));
    }
    for (size_t index = 0; index < _playerElements.size(); ++index)
        _playerElements[index]->GetNode()->SetActive(index < count);
    return firstOrder;
}

void TeamPlace::OnClick_AdjustHandicaps()
{
    MultiroundTeamHandicapOverlay::Open(_game, _group, _team, /*showTeamHandicap=*/true);
}

MemberTable const& TeamPlace::Members()
{
    static auto const table = MemberTable::Of<TeamPlace>({
        Field<&TeamPlace::_frame>(),
        Field<&TeamPlace::_teamName>(),
        Field<&TeamPlace::_editHandicapsButton>(),
        Field<&TeamPlace::_teamHandicap>(),
        Field<&TeamPlace::_editIcon>(),
        Field<&TeamPlace::_playerElements>(),
        Handler<&TeamPlace::OnClick_AdjustHandicaps>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<TeamPlace>("TeamPlace");

}
