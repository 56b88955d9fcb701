#pragma once

#include "Core/Task.h"
#include "Lark/Results/Model/BoardContext.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Api {

class UserObject;

}

namespace Lark::Results {

class ScorecardReactions;

// The likes and the buttons at the foot of a card on the leaderboard.
class ScorecardExtraButtons final : public Stage::Component {
public:
    static MemberTable const& Members();

    // The ids are those of players or teams. They differ only for the two sides of a match.
    void Setup(BoardContext const& board, int64_t playerId, int64_t player2Id);

private:
    Task<> ShowFriendButtons();
    void SetAddFriendButtons(Api::UserObject const* user);
    Task<> ChangeFriendRequest(bool isRequested);
    void OnClick_OpenStats();
    void OnClick_OpenGameSummary();
    void OnClick_SendFriendRequest();
    void OnClick_CancelFriendRequest();
    void OnClick_Comment();
    void OnClick_ShowPlayers();
    Task<> OnClick_OpenConversation();

    Handle<ScorecardReactions> _reactions;
    Handle<Stage::Node> _sendFriendRequestButton;
    Handle<Stage::Node> _cancelFriendRequestButton;
    Handle<Stage::Node> _startConversationButton;
    Handle<Stage::Node> _statsButton;
    Handle<Stage::Node> _playersButton;
    Handle<Stage::Node> _summaryButton;

    BoardContext _board;
    int64_t _playerId = 0;
    int64_t _player2Id = 0;
    Stage::LatestLoad _userLoad{this};
};

}
