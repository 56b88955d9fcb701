/*
 * Opens the handicap overlay for one team of a match, and marks the team's handicap with an
 * asterisk while the note about match play is shown.
 */
#include "Lark/RedVsBlue/Screens/Rounds/RvBTeamHandicapOverlay.h"

#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::RedVsBlue {

void RvBTeamHandicapOverlay::Open(Game::GameEventPtr const& game, Game::EventRoundPtr const& round,
    Game::RoundGroupPtr const& group, Game::TeamPtr const& team)
{
    if (!game || !round || !group || !team)
        return;
    auto& overlay =
        *Shell::AppCanvas::Instance()->OpenResourceToView<RvBTeamHandicapOverlay>("UI/Overlays/RvBTeamHandicapOverlay");
    // An unset option counts as off. The note is switched before Setup, because
    // DescribeTeamHandicap reads from it whether to add the asterisk.
    overlay._matchPlayHcpInfo->SetActive(round->PrimaryConfig.UseMatchplayHandicaps.value_or(false));
    overlay.Setup(game, group, *team, /*showTeamHandicap=*/true);
}

std::string RvBTeamHandicapOverlay::DescribeTeamHandicap(std::string const& playingHandicap) const
{
    // A playing handicap of 12 reads as the title, a space and "12*" with the note, or "12"
    // without it.
    return Texts::ScriptLocalization::Get("TeamHCPInfo_Title") + " " + playingHandicap
        + (_matchPlayHcpInfo->IsSelfActive() ? "*" : "");
}

MemberTable const& RvBTeamHandicapOverlay::Members()
{
    static auto const table = MemberTable::Of<RvBTeamHandicapOverlay, MultiroundTeamHandicapOverlay>({
        Field<&RvBTeamHandicapOverlay::_matchPlayHcpInfo>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RvBTeamHandicapOverlay>("RvBTeamHandicapOverlay");

}
