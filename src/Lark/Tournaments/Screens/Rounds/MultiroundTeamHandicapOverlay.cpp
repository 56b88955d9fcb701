#include "Lark/Tournaments/Screens/Rounds/MultiroundTeamHandicapOverlay.h"

#include <algorithm>

#include "Lark/Controls/Input/Pickers/HcpInputKeyboard.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Setup/Model/GameHelper.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Tournaments/Screens/Rounds/TeamHandicapOverlayPlayer.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

void MultiroundTeamHandicapOverlay::Open(
    Game::GameEventPtr const& game, Game::RoundGroupPtr const& group, Game::TeamPtr const& team, bool showTeamHandicap)
{
    if (!game || !group || !team)
        return;
    Shell::AppCanvas::Instance()
        ->OpenResourceToView<MultiroundTeamHandicapOverlay>("UI/Overlays/MultiroundTeamHandicapOverlay")
        ->Setup(game, group, *team, showTeamHandicap);
}

void MultiroundTeamHandicapOverlay::Setup(
    Game::GameEventPtr const& game, Game::RoundGroupPtr const& group, Game::Team const& team, bool showTeamHandicap)
{
    _game = game;
    _group = group;
    _infoElement->SetActive(false);
    _teamName->SetText(team.Name().empty() ? "TEAM" : Texts::Outside(team.Name()));
    _teamHandicap->GetNode()->SetActive(showTeamHandicap);
    UpdateTeamHCP(team.Id);

    auto members = Game::PlayedGroups::GetMembers(*game, group->RoundId(), team.Id);
    auto const entryOf = [&](Game::PlayerPtr const& member) { return group->GetPlayer(member->UserId); };
    std::erase_if(members, [&](auto const& member) { return !entryOf(member).IsValid(); });
    _memberId = members.empty() ? 0 : std::ranges::max(members, {}, &Game::Player::UserId)->UserId;
    for (size_t index = 0; index < _players.size(); ++index) {
        auto const row = _players[index];
        if (index < members.size())
            row->Setup(*game, *members[index], entryOf(members[index]),
                [this, row] { row->UpdatePlayerHandicap(*_game, *_group); });
        else
            row->Reset();
    }
    _gameChanges = GameSession::GameManager::OnGameChanged().Add(
        [this](auto const&, auto const& round, auto const&) { OnGameChanged(round); });
}

void MultiroundTeamHandicapOverlay::OnGameChanged(Game::EventRoundPtr const& round)
{
    auto const group = round ? _game->GetGroupByUserId(round->Id(), _memberId) : nullptr;
    if (group)
        _group = group;
    if (auto const team = Game::PlayedGroups::GetTeam(*_game, _group->RoundId(), _memberId))
        UpdateTeamHCP(team->Id);
}

void MultiroundTeamHandicapOverlay::UpdateTeamHCP(int64_t teamId)
{
    _teamHandicap->SetText(DescribeTeamHandicap(Setup::GameHelper::GetPlayingHcpForTeam(teamId, /*isPrimary=*/true)));
}

std::string MultiroundTeamHandicapOverlay::DescribeTeamHandicap(std::string const& playingHandicap) const
{
    return "TEAM HCP " + playingHandicap;
}

void MultiroundTeamHandicapOverlay::OnClick_ToggleInfo() { _infoElement->SetActive(!_infoElement->IsSelfActive()); }

void MultiroundTeamHandicapOverlay::OnClick_Save()
{
    for (auto const& row : _players)
        row->UpdatePlayerHandicap(*_game, *_group);
    OnClick_Close();
}

void MultiroundTeamHandicapOverlay::OnClick_Close()
{
    Controls::HcpInputKeyboard::Close();
    Stage::PoolingSystem::Release(this);
}

MemberTable const& MultiroundTeamHandicapOverlay::Members()
{
    static auto const table = MemberTable::Of<MultiroundTeamHandicapOverlay>({
        Field<&MultiroundTeamHandicapOverlay::_players>(),
        Field<&MultiroundTeamHandicapOverlay::_teamName>(),
        Field<&MultiroundTeamHandicapOverlay::_teamHandicap>(),
        Field<&MultiroundTeamHandicapOverlay::_infoElement>(),
        Handler<&MultiroundTeamHandicapOverlay::OnClick_ToggleInfo>(),
        Handler<&MultiroundTeamHandicapOverlay::OnClick_Save>(),
        Handler<&MultiroundTeamHandicapOverlay::OnClick_Close>(),
    });
    return table;
}

static auto const Registered =
    Stage::ComponentType::Add<MultiroundTeamHandicapOverlay>("MultiroundTeamHandicapOverlay");

}
