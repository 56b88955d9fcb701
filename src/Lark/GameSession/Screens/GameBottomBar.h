#pragma once

#include <string>
#include <vector>

#include "Core/Event.h"
#include "Lark/GameSession/Screens/GameView.h"
#include "Lark/Shell/Display/BottomBarBase.h"

namespace Lark::GameSession {

// Whether the bars are a spectator's. A golfer whose handicap card is still unsent keeps those of a player.
bool ShowsSpectatorBars();

// The tabs of a round: UI/Play/BottomBar. The open view says which one is highlighted.
class GameBottomBar final : public Shell::BottomBarBase {
public:
    static MemberTable const& Members();
    static GameBottomBar* Current(); // Null while another bar or none shows.

    void Open(std::string const& viewUri, Shell::ViewContext const& context) override;
    void Close() override;
    Shell::BottomBarType Type() const override { return Shell::BottomBarType::Game; }

    void SetTabAsSelected(GameBaseTabs tab);
    Stage::Node* GetLeaderboardIndicator() const { return _leaderboardIndicator.Get(); }

    void OnClick_OpenScoring() { OpenTab("/enterscore/"); }
    void OnClick_OpenLeaderboards() { OpenTab("/leaderboards/"); }
    void OnClick_OpenGameInfo() { OpenTab("/gameinfo/"); }
    void OnClick_OpenFeed() { OpenTab("/feed/"); }
    void OnClick_OpenSettings() { OpenTab("/settings/"); }
    void OnClick_OpenConversations();

private:
    static void OpenTab(std::string const& routeBeforeRoundId);
    void UpdateUI();

    Handle<Stage::Node> _scoringIndicator;
    Handle<Stage::Node> _leaderboardIndicator;
    Handle<Stage::Node> _infoIndicator;
    Handle<Stage::Node> _feedIndicator;
    Handle<Stage::Node> _conversationsIndicator;
    Handle<Stage::Node> _settingsIndicator;
    Handle<Stage::Node> _leaderboardBadge; // Other groups play too.
    Subscription _gameChanges;
};

}
