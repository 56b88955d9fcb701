#pragma once

#include <string>
#include <vector>

#include "Core/JsonValue.h"
#include "Core/Record.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"

namespace Lark::TestScenes {

// Decodes answers of the server that were kept as files, and measures how long that takes.
class JsonTest final : public Stage::Component {
public:
    Game::GameEvent const& GetGame() const { return _game; }
    std::vector<JsonValue> const& Statistics() const { return _stats; }
    std::vector<JsonValue> const& Leaderboards() const { return _leaderboards; }
    std::vector<Api::UserObjectPtr> const& Community() const { return _community; }

    void OnClick_Measure(); // Writes and reads each of them as often as the scene says.

    static MemberTable const& Members();

protected:
    void OnStart() override;

private:
    int _loopCount = 100000;
    std::string _gameJson; // Packaged files.
    std::string _statsJson;
    std::string _leaderboardJson;
    std::string _communityJson;

    Game::GameEvent _game;
    std::vector<JsonValue> _stats;
    std::vector<JsonValue> _leaderboards;
    std::vector<Api::UserObjectPtr> _community;
};

}
