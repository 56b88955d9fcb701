/*
 * Works out which badge a player has in a round and draws it. BadgeOf ranks the weekly competition
 * above the handicap status in the player's group, and SetBadge turns the result into visibility,
 * text and colours.
 */
#include "Lark/Handicaps/Screens/Rounds/PlayerBadge.h"

#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {

using enum BadgeType;
using Shell::ColorManager;

static BadgeType BadgeOf(Game::GameEvent const& game, Game::EventRound const& round, int64_t userId)
{
    if (userId < 0)
        return NONE;
    // Comes before the group's status, so a weekly player who also plays a handicap round is
    // marked as weekly.
    if (game.Competition.IsJoined(userId))
        return WEEKLY;
    auto const group = game.GetGroupByUserId(round.Id(), userId);
    auto const status = group ? group->GetPlayer(userId).HcpStatus : WHSRoundStatus::NONE;
    // A player without a group counts as NONE. Every status besides NONE and TOGGLED_ON counts as
    // active.
    return status == WHSRoundStatus::NONE ? NONE : status == WHSRoundStatus::TOGGLED_ON ? HCP_TOGGLE : HCP_ACTIVE;
}

bool PlayerBadge::Setup(Game::GameEvent const& game, Game::EventRound const& round, int64_t userId)
{
    SetBadge(BadgeOf(game, round, userId));
    return GetNode()->IsSelfActive();
}

void PlayerBadge::SetBadge(BadgeType type)
{
    bool const isGray = type == NONE;
    // NONE hides the badge unless this instance asks for the gray form and the federation's rules
    // allow it.
    GetNode()->SetActive(!isGray || (_showGrayElementIfSetToNone && Whs().AllowClientHCPRounds()));
    if (!GetNode()->IsSelfActive())
        return;
    // Both handicap types get the same text and the same blue. The weekly text ignores
    // _abbreviateText.
    _text->SetTerm(type == WEEKLY ? "Weekly" : _abbreviateText ? "HCPAbbrv" : "HCPRound");
    _text->SetColor(isGray ? ColorManager::GetColor("CV_TEXT_DARK_GRAY") : Stage::Color::White());
    _image->SetColor(ColorManager::GetColor(isGray ? "SCORE_ENTRY_LIGHT_GRAY"
            : type == WEEKLY                       ? "CVGREEN"
                                                   : "HCPBLUE"));
}

MemberTable const& PlayerBadge::Members()
{
    static auto const table = MemberTable::Of<PlayerBadge>({
        Field<&PlayerBadge::_text>(),
        Field<&PlayerBadge::_image>(),
        Field<&PlayerBadge::_showGrayElementIfSetToNone>(),
        Field<&PlayerBadge::_abbreviateText>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<PlayerBadge>("PlayerBadge");

}
