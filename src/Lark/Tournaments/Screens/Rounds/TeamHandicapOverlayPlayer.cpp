/*
 * One row of a team's handicap editor: it shows a player's handicap and takes a new one from the
 * keyboard. Setup() fills the row, each change of the number runs the callback, and
 * UpdatePlayerHandicap() writes the number to the game when the owner asks for it. Until then an
 * edit lives only in _pHcp and _isEdited.
 */
#include "Lark/Tournaments/Screens/Rounds/TeamHandicapOverlayPlayer.h"

#include "Lark/Controls/Input/Pickers/HcpInputKeyboard.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Tournaments/Services/MultiroundRoundHandicapUtils.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

using Game::TournamentUtils::IsRvBTournament;
using Handicaps::Handicap;

void TeamHandicapOverlayPlayer::Setup(Game::GameEvent const& game, Game::Player const& player,
    Game::PlayerRef const& groupPlayer, std::function<void()> onHCPChanged)
{
    _playerId = player.UserId;
    // Rows are used again for other players, so an edit of the last one must not count for this
    // one.
    _isEdited = false;
    _onHCPChanged = std::move(onHCPChanged);
    _pHcp = Handicap(float(groupPlayer.Hcp), /*isPlayingHcp=*/false);
    _playerName->SetText(Texts::Outside(player.FullName()));
    _playingHandicapText->SetText(_pHcp.ToUserString("N1"));
    SetTournamentHandicap(game, player);
    GetNode()->SetActive(true);
}

void TeamHandicapOverlayPlayer::Reset()
{
    _isEdited = false;
    GetNode()->SetActive(false);
}

// In Red-vs-Blue the round's own record of the player changes with the edits; that of the event doesn't.
void TeamHandicapOverlayPlayer::SetTournamentHandicap(Game::GameEvent const& game, Game::Player const& player)
{
    auto const& event = Services::Need<GameSession::GameService>().RvBService.CurrentSuperGameEvent();
    // The order of the checks matters: the event is only looked into for a Red-vs-Blue game. If it
    // isn't this game's parent, or doesn't have the player, the handicap in the game itself is
    // shown.
    auto const inEvent =
        IsRvBTournament(&game) && event->Id() == game.Parent.Id ? event->GetPlayer(player.UserId) : nullptr;
    _playerHandicap->SetText("HCP " + Handicap::HcpToUserString(float(inEvent ? inEvent->Hcp : player.Hcp), "N1"));
}

void TeamHandicapOverlayPlayer::OnClick_EditGameHCP()
{
    // The keyboard may outlast the row, so the callback holds a handle and does nothing once the
    // row is gone. It also keeps the number from before typing, to fall back on.
    Controls::HcpInputKeyboard::Show(
        _pHcp.ToUserString("N1"), [self = Handle(this), beforeTyping = _pHcp](std::string const& text) {
            if (self)
                self->OnKeyboardInputChanged(text, beforeTyping);
        });
}

void TeamHandicapOverlayPlayer::OnKeyboardInputChanged(std::string const& text, Handicap beforeTyping)
{
    // Text without a digit brings back the number from before typing. From 12.4, typing "8" gives
    // 8, and deleting it again gives 12.4.
    bool const isNumber = text.find_first_of("0123456789") != std::string::npos; // Not yet after a "+".
    auto const hcp = isNumber ? Handicap::FromUserString(text) : beforeTyping;
    if (hcp.Value == _pHcp.Value)
        return;
    // Number and flag are set before the callback, since UpdatePlayerHandicap() would skip the row
    // if it were called from there without them.
    _pHcp = hcp;
    _isEdited = true;
    _playingHandicapText->SetText(_pHcp.ToUserString("N1"));
    _onHCPChanged();
}

void TeamHandicapOverlayPlayer::UpdatePlayerHandicap(Game::GameEvent& game, Game::RoundGroup const& group) const
{
    auto const player = game.GetPlayer(_playerId);
    auto const entry = group.GetPlayer(_playerId);
    auto const hcp = _pHcp.ToDecimal();
    // Nothing is written for a row that wasn't edited, for a player who is no longer in the game,
    // in a team of this round or in the group, or when the group already has this number. So an
    // edit that was typed and taken back sends nothing.
    if (!_isEdited || !player || !Game::PlayedGroups::GetTeam(game, group.RoundId(), _playerId) || !entry.IsValid()
        || entry.Hcp == hcp)
        return;
    // Returns here, so the handicap update at the end is only for other tournaments.
    if (IsRvBTournament(&game))
        return game.UpdateInternalPlayer(player, group.Id(), hcp);
    game.UpdateGroupPlayer(player, group.Id(), hcp, Handicaps::WHSRoundStatus::NONE, /*teeboxId=*/0);
    MultiroundRoundHandicapUtils::UpdateHcp(_playerId, hcp);
}

MemberTable const& TeamHandicapOverlayPlayer::Members()
{
    static auto const table = MemberTable::Of<TeamHandicapOverlayPlayer>({
        Field<&TeamHandicapOverlayPlayer::_playerName>(),
        Field<&TeamHandicapOverlayPlayer::_playerHandicap>(),
        Field<&TeamHandicapOverlayPlayer::_playingHandicapText>(),
        Handler<&TeamHandicapOverlayPlayer::OnClick_EditGameHCP>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<TeamHandicapOverlayPlayer>("TeamHandicapOverlayPlayer");

}
