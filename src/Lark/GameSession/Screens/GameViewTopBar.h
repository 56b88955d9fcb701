#pragma once

#include <functional>
#include <string>

#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"

namespace Lark::Ads {

class TopBarAdController;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::GameSession {

class ContestEntryButton;

struct TopBarOptions {
    bool HideContestButton = false;
    bool HideLeaveButtons = false;
    bool IsLeaderboard = false;
    bool ForceBackButton = false; // Also for those who play.
};

// The head of a round's views: UI/Play/TopBar. It names the game and the course, with the tee time until the day of the
// round, or without a connection the time of the shown results. It offers the way out that fits the state of the round.
// The game, the round and the group may be null.
class GameViewTopBar final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Init(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group,
        TopBarOptions const& options = {});
    void SetTitleText(std::string const& title, std::string const& subtitle);
    void ToggleContestButton(Game::ContestType type, std::function<void()> onClick);

private:
    enum class Exit { None, Back, Leave, Minimize, End };

    void OnEnable() override;
    void OnDisable() override { _whileShown.Clear(); }
    void ShowNames(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group);
    void ShowSubtitle();
    void UpdateLeaveGameButtons(
        Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group);
    void Offer(Exit exit);

    void OnClick_Previous();
    Task<> OnClick_MinimizeGame();
    void OnClick_LeaveGame();
    void OnClick_EndGame();

    Handle<Stage::Node> _backButton;
    Handle<Stage::Node> _leaveButton;
    Handle<Stage::Node> _minimizeButton;
    Handle<Stage::Node> _endButton;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _subTitle;
    Handle<Ads::TopBarAdController> _cornerAdController;
    Handle<ContestEntryButton> _contestButton;
    bool _forceBackButton = false;
    bool _hideLeaveButtons = false;
    std::string _subtitleText;
    Subscriptions _whileShown;
};

}
