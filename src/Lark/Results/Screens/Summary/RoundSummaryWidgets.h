#pragma once

#include "Core/Task.h"
#include "Lark/Game/Model/Engine/EngineResults.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Controls {

class TextElement;

}

namespace Lark::Stage {

class Label;

}

// The boxes of a round's summary.
namespace Lark::Results {

class PlayerAvatarsComponent;
class RoundSummaryMatchPlayScorecard;
class RoundSummaryScorecard;

// Name, club, course, date and tags.
class RoundSummaryViewRoundInfo final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round);

private:
    void OnClick_ShowCourse();

    Handle<Stage::Label> _name;
    Handle<Stage::Label> _golfClub;
    Handle<Stage::Label> _details;
    Handle<Stage::Label> _roundDate;
    Handle<Stage::Node> _hcpTag;
    Handle<Stage::Node> _privateTag;
    Handle<Stage::Node> _simulatorTag;
    int64_t _courseId = 0;
};

// Score and position, or the result of a match. Hidden without either.
class RoundSummaryViewScoresWidget final : public Stage::Component {
public:
    static MemberTable const& Members();

    // The place in the round is given for a tournament, whose standing the card has.
    void Setup(Game::GameEvent const& game, Game::ScorecardsData const& data, Game::EventRound const& round,
        bool isPrimaryGame, std::string const& placeInRound);

private:
    Handle<Stage::Node> _strokePlayParent;
    Handle<Stage::Label> _scoreLabel;
    Handle<Stage::Label> _scoreElement;
    Handle<Controls::TextElement> _scoreDiffElement;
    Handle<Stage::Node> _netScoreElement;
    Handle<Stage::Label> _netScoreLabel;
    Handle<Stage::Label> _netScore;
    Handle<Controls::TextElement> _netDiffElement;
    Handle<Stage::Label> _position;
    Handle<Stage::Node> _tournamentElement;
    Handle<Stage::Label> _tournamentPosition;
    Handle<Stage::Node> _matchPlayParent;
    Handle<Stage::Label> _winner;
    Handle<Stage::Label> _result;
};

// Whose summary it is: a team, a player, or somebody who didn't play.
class RoundSummaryTeamInfoWidget final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(int64_t userId, Game::GameEvent const& game, Game::EventRound const& round, bool isPrimaryGame);

private:
    void SetupTeam(
        Game::GameEvent const& game, Game::EventRound const& round, Game::Team const& team, bool isPrimaryGame);
    void SetupPlayer(
        Game::GameEvent const& game, Game::EventRound const& round, Game::PlayerPtr const& player, bool isPrimaryGame);
    Task<> SetupEmpty(int64_t userId);

    Handle<Stage::Label> _name;
    Handle<Stage::Label> _details;
    Handle<PlayerAvatarsComponent> _avatars;
    Stage::LatestLoad _load{this};
};

// The first few players of the game: favourites, friends, and then the others.
class RoundSummaryPlayersWidget final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::GameEvent const& game);

private:
    void OnClick_OpenPlayersList();

    int _playerCount = 5;
    Handle<Stage::Node> _contentRoot;
    Handle<Stage::Node> _playerTemplate;
    Handle<Stage::Label> _playersLabel;
    Handle<Stage::Node> _viewAllPlayersButton;
};

// The card of strokes or of the match. Hidden without either.
class RoundSummaryScorecardsElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(
        Game::ScorecardsData const& data, Game::GameEvent const& game, Game::EventRound const& round, int64_t userId);

private:
    void OnClick_ShareScorecard();

    Handle<RoundSummaryScorecard> _scorecard;
    Handle<RoundSummaryMatchPlayScorecard> _matchplayScorecard;
    int64_t _userId = 0;
    int64_t _roundId = 0;
};

}
