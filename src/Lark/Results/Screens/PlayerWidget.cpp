/*
 * Shows either a player with handicap and tee, or a team with its members, and lets the player's
 * tee be changed. UpdateWidget picks the mode and keeps the ids of the group and the player.
 * OnClick_ChangeTeebox later looks these up in the current game, so it needs an UpdateWidget for
 * that game first.
 */
#include "Lark/Results/Screens/PlayerWidget.h"

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Courses/Model/TeeName.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Results/Screens/PlayerAvatarsComponent.h"
#include "Lark/Setup/Model/GameHelper.h"
#include "Lark/Setup/Screens/TeeboxUtils.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"

namespace Lark::Results {

using namespace Game;
using namespace GameSession;
using Handicaps::Handicap;
using Texts::Outside;
using Texts::ScriptLocalization::Get;

void PlayerWidget::UpdateWidget(
    GameEvent const& game, EventRound const& round, RoundGroup const& group, int64_t playerId, bool isPlayer)
{
    // Ids are kept rather than references, so a later click finds the group and player as they are
    // in the current game by then.
    _groupId = group.Id();
    _playerId = playerId;
    auto const player = game.GetPlayer(playerId);
    // An unknown player hides both modes, since the team mode depends on isPlayer alone. The
    // labels then keep their old text, out of sight.
    _playerMode->SetActive(isPlayer && player);
    _teamMode->SetActive(!isPlayer);
    if (!isPlayer) {
        auto const team = game.GetTeamById(playerId);
        _teamName->SetText(Outside(GameLocalizationExtensions::GetLocalizedName(team.get())));
        _teamMembers->SetText(Outside(Setup::GameHelper::BuildSubtitleForCombinedTeamGame(
            &game, round.Id(), team.get(), /*includeHandicap=*/false, /*isPrimary=*/true)));
        // The members are those who play for the team in this round; avatars that aren't needed
        // are hidden.
        _teamAvatars->SetAvatars(PlayedGroups::GetMembers(game, round.Id(), playerId));
    } else if (player) {
        // Handicap and tee are read from the player's entry in this group, while the name and
        // picture come from the game's player.
        auto const entry = group.GetPlayer(playerId);
        auto const course = game.GetCourseById(round.CourseId());
        _avatar->Setup(player);
        _name->SetText(Outside(player->FullName()));
        _hcp->SetText(Format::Text("HCP {0} / {1}", Handicap::HcpToUserString(float(entry.Hcp), "N1"),
            Handicap::PlayingHcpToString(float(PlayerExtensions::PlayingHcpPrimary(entry)))));
        auto const tee = course ? Outside(Courses::TeeName(course->GetTeeboxById(entry.TeeboxId).Name)) : "";
        // The tags style the tee's name and are left open because nothing follows it. If the
        // round's course isn't found, the name is empty and only the caption can be read.
        _teebox->SetText(Get("Teebox") + ": <color=#1AA85D><size=120%><b>" + tee);
    }
}

// Turns the arrow over the given time, whereas Reset puts it back at once.
void PlayerWidget::RotateArrow(float degrees, float seconds)
{
    Stage::Tweens::Rotation(_buttonArrow.Get(), degrees, seconds);
}

void PlayerWidget::Reset() { _buttonArrow->SetRotation(0); }

// The lambda runs once the tee selection calls it. It captures nothing, so it doesn't depend on
// this widget still being there. The sync is started without waiting for it, and is asked for in
// spectate mode too.
void PlayerWidget::OnClick_ChangeTeebox()
{
    auto const& game = GameManager::Current();
    Setup::TeeboxUtils::SelectTeebox(game, GameManager::CurrentRoundId(), game->GetGroupById(_groupId),
        game->GetPlayer(_playerId), /*includePlayerHandicap=*/false,
        [] { TaskUtils::Forget(GameManager::ForceIndependentSync({.SyncInSpectateMode = true})); });
}

MemberTable const& PlayerWidget::Members()
{
    static auto const table = MemberTable::Of<PlayerWidget>({
        Field<&PlayerWidget::_buttonArrow>(),
        Field<&PlayerWidget::_playerMode>(),
        Field<&PlayerWidget::_avatar>(),
        Field<&PlayerWidget::_name>(),
        Field<&PlayerWidget::_hcp>(),
        Field<&PlayerWidget::_teebox>(),
        Field<&PlayerWidget::_teamMode>(),
        Field<&PlayerWidget::_teamName>(),
        Field<&PlayerWidget::_teamMembers>(),
        Field<&PlayerWidget::_teamAvatars>(),
        Handler<&PlayerWidget::OnClick_ChangeTeebox>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<PlayerWidget>("PlayerWidget");

}
