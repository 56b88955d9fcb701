#pragma once

#include "Lark/Tournaments/Screens/Rounds/MultiroundTeamHandicapOverlay.h"

namespace Lark::RedVsBlue {

// The handicaps of one side of a match. A note explains when only the difference between the sides counts.
class RvBTeamHandicapOverlay final : public Tournaments::MultiroundTeamHandicapOverlay {
public:
    static MemberTable const& Members();

    static void Open(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group,
        Game::TeamPtr const& team);

private:
    std::string DescribeTeamHandicap(std::string const& playingHandicap) const override;

    Handle<Stage::Node> _matchPlayHcpInfo;
};

}
