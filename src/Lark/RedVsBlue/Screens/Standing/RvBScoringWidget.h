#pragma once

#include <cstdint>

#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Game/Model/SuperGameEvent.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Controls {
class DropMenuComponent;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::RedVsBlue {

class RvBLeaderboardVersusElement;
class RvBScoringWidgetRoundElement;

// The standing of a Red-vs-Blue event, which folds out into that of each round. Every Setup fetches it again; meanwhile
// the same event's former standing stays, also after a failure, which a line explains.
class RvBScoringWidget final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round); // As seen from one of its rounds.
    void Setup(Game::SuperGameEventPtr const& superGame);
    void Clear();

private:
    void OnCreate() override;
    Task<> LoadEvent(Game::RelatedGame parent, int64_t roundId);
    Task<> LoadResults(Game::SuperGameEventPtr superGame, int64_t roundId);
    void Fail(ErrorPtr const& error);
    void OnLayoutChanged();

    Handle<RvBLeaderboardVersusElement> _teamVersusElement;
    Handle<RvBScoringWidgetRoundElement> _roundElement;
    Handle<Stage::Label> _notice; // Why there is no newer standing.
    Handle<Controls::DropMenuComponent> _dropMenuComponent;
    Handle<Stage::Node> _dropMenuContentParent;

    int64_t _shownEventId = 0;
    Subscription _folding;
    Stage::LatestLoad _load{this};
};

}
