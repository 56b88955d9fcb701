#pragma once

namespace Lark::Stage {

class Node;

}

// The tours of the landing pages of events, each of which a golfer sees once. The page has the nodes Scroll, Players,
// Teams and Rounds.
namespace Lark::Tournaments {

namespace MultiroundLandingOnboarding {

void TryShow(Stage::Node const& page, bool hasTeams);

}

namespace RvBLandingOnboarding {

void TryShow(Stage::Node const& page);

}

}
