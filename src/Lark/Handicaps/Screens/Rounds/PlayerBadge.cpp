#include "Lark/Handicaps/Screens/Rounds/PlayerBadge.h"

#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {

bool PlayerBadge::Setup(Game::GameEvent const& game, Game::EventRound const& round, int64_t userId)
{
    auto const group = game.GetGroupByUserId(round.Id(), userId, /*includeDeleted=*/false);
    bool const isWeekly = game.Competition.IsJoined(userId);
    bool const isHandicapRound =
        group && group->GetPlayer(userId, /*includeDeleted=*/false).HcpStatus != WHSRoundStatus::NONE;
    GetNode()->SetActive(userId >= 0 && (isWeekly || isHandicapRound));
    _text->SetTerm(isWeekly ? "Weekly" : "HCPAbbrv");
    _image->SetColor(Shell::ColorManager::GetColor(isWeekly ? "CVGREEN" : "HCPBLUE"));
    return GetNode()->IsSelfActive();
}

MemberTable const& PlayerBadge::Members()
{
    static auto const table = MemberTable::Of<PlayerBadge>({
        Field<&PlayerBadge::_text>(),
        Field<&PlayerBadge::_image>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<PlayerBadge>("PlayerBadge");

}
