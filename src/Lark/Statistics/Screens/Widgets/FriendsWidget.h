#pragma once

#include "Core/Task.h"
#include "Lark/Controls/Layout/IWidget.h"
#include "Lark/GameSession/Model/Leaderboard.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

#include <cstdint>
#include <string_view>

namespace Lark::Stage {
class Label;
}

namespace Lark::Statistics {

class FriendStatRow;

// The top of a ranking among friends, as a card.
class FriendsWidget final : public Stage::Component, public Controls::IWidget {
public:
    static MemberTable const& Members();

    Task<> Setup(int64_t userId);
    void Reset() override;

private:
    void PopulateLeaderboard();
    void ShowNotice(std::string_view term);
    void OnClick_SelectRanking();
    void OnClick_SelectGroup();
    void OnClick_Info();

    Handle<Stage::Label> _leaderboardValueTitle;
    Handle<Stage::Label> _groupTitle;
    Handle<Stage::Node> _leaderboard;
    Handle<FriendStatRow> _leaderboardElement;
    Handle<Stage::Label> _notice;

    int64_t _lastUserId = 0;
    GameSession::LeaderboardListPtr _rankings; // Null until they have come.
    size_t _ranking = 0; // Of FriendsRankings.
    bool _favoritesOnly = false;
    Stage::LatestLoad _load{this};
};

}
