#pragma once

#include "Core/Task.h"
#include "Lark/GameSession/Model/Leaderboard.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"
#include "Stage/TweenSlot.h"

namespace Lark::Controls {
class ItemList;
}

namespace Lark::Stage {
class CanvasGroup;
class Label;
}

namespace Lark::Statistics {

class FriendStatRow;

// The whole ranking of the user's friends. While the user's own row is out of sight, a copy of it lies over the list.
class FriendsLeaderboardWidget final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup();

private:
    Task<> Load();
    void PopulateLeaderboard();
    void OnLateUpdate() override;
    bool IsOwnRowInSight() const;
    void SelectSeason(int season);
    void OnClick_OpenLeaderboardSelection();
    void OnClick_OpenSeasonSelection();

    Handle<Stage::Label> _leaderboardSelection;
    Handle<Stage::Label> _season;
    Handle<Controls::ItemList> _leaderboard;
    Handle<FriendStatRow> _leaderboardElement;
    Handle<FriendStatRow> _highLightElement;
    Handle<Stage::CanvasGroup> _highLightElementCanvas;
    Handle<Stage::Node> _noFriends;
    Handle<Stage::Label> _emptyText;
    float _fadeDuration = 0.5f;
    size_t _elementsShown = 5; // So many fit on every screen.

    GameSession::LeaderboardListPtr _rankings;
    size_t _ranking = 0; // Of FriendsRankings.
    int _selectedSeason = 0;
    size_t _entryCount = 0;
    bool _isUnranked = false; // For want of holes, which the pinned row then says.
    bool _highlightElementDisplayed = false;
    Stage::TweenSlot _fade;
    Stage::LatestLoad _load{this};
};

}
