#pragma once

#include <cstdint>
#include <string>

#include "Core/CircularBuffer.h"
#include "Core/Event.h"
#include "Lark/Api/Model/SessionData.h"
#include "Lark/Base/ServerType.h"
#include "Lark/Base/Services.h"
#include "Stage/Component.h"

namespace Lark {

class AppConfig;

}

namespace Lark::Api {
class ISession;
}

namespace Lark::Settings {
class RemoteConfigManager;
}

namespace Lark::Shell {
class RoutingHistory;
}

namespace Lark::Stage {
class Canvas;
class Label;
}

namespace Lark::Developers {

class DeveloperFrameManager;

// The two lines above every screen.
class DeveloperFrame final : public Stage::Component {
public:
    void Setup(DeveloperFrameManager& manager) { _manager = &manager; }
    void Show(std::string const& state, std::string const& measures);

    Handle<Stage::Canvas> Canvas;

    void OnClick_OpenMenu();

    static MemberTable const& Members();

protected:
    void OnUpdate() override;

private:
    Handle<Stage::Label> _stateText;
    Handle<Stage::Label> _measuresText;
    DeveloperFrameManager* _manager = nullptr;
    double _lastFrame = 0;
};

// Shows above every screen what a tester needs for a bug report: user, screen, game and server. It appears
// automatically on any server other than production and the build's default.
class DeveloperFrameManager final : public IAppService {
public:
    DeveloperFrameManager(AppConfig const& config, Api::ISession& session, Settings::RemoteConfigManager& remote,
        Shell::RoutingHistory& history);
    ~DeveloperFrameManager() override;

    bool IsActive() const;
    void ToggleShow();
    std::string GetData() const; // For the clipboard.

    // Called by the owner of the current game with its id and that of its Red-vs-Blue event. 0 for none.
    void SetGame(int64_t gameId, int64_t roundId);
    void SetSuperGame(int64_t eventId, int configVersion);

    void AddFrame(double seconds); // For the frame itself.

private:
    void SetShown(bool isShown);
    void OnServerChanged(ServerType server);
    void SetEnvironment();
    void Refresh();

    ServerType const _ownServer;
    Settings::RemoteConfigManager& _remote;
    std::string _userId;
    std::string _event;
    std::string _superEvent;
    std::string _version;
    std::string _server;
    std::string _route;
    std::string _fps;
    std::string _date;
    CircularBuffer<int> _fpsBuffer{10};
    Handle<DeveloperFrame> _frame;
    Subscriptions _subscriptions;
};

// Ten taps on it show or hide the frame.
class DevFrameButton final : public Stage::Component {
public:
    void OnClick_ShowDevFrame();

    static MemberTable const& Members();

private:
    int _devClickCount = 0;
};

}
