#pragma once

#include <string>
#include <vector>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Game/Model/Player.h"
#include "Lark/Controls/Overlays/SheetOverlay.h"
#include "Stage/LatestLoad.h"
#include "Stage/Node.h"

namespace Lark::Game {
class GameEvent;
class RoundGroup;
}

namespace Lark::Social {

// After a round, suggests those of the golfer's group who are still strangers. It waits behind a profile that is opened
// from it, and closes once nobody is left to ask.
class PostRoundFriendSuggestionsOverlay final : public Controls::SheetOverlay {
public:
    static MemberTable const& Members();

    // Queues it, to be shown over this route. False when there is nobody to suggest.
    static bool TryOpen(Game::GameEvent const& game, Game::RoundGroup const& group, std::string activeView);

private:
    void Setup(std::vector<Game::PlayerPtr> players, std::string activeView);
    void UpdatePlayers();
    Task<> CloseSoon();
    void OnClosed() override;

    Handle<Stage::Node> _content;
    Handle<Stage::Node> _friendElement;

    std::vector<Game::PlayerPtr> _players; // One for each row.
    std::string _activeView;
    Subscriptions _events;
    Stage::LatestLoad _closing{this};
};

}
