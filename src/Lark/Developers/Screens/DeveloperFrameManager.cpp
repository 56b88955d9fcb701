#include "Lark/Developers/Screens/DeveloperFrameManager.h"

#include <cmath>
#include <utility>

#include "Core/Format.h"
#include "Core/Log.h"
#include "Core/MainLoop.h"
#include "Core/MemberTable.h"
#include "Core/Text.h"
#include "Device/Clock.h"
#include "Device/Preferences.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Developers/Screens/CheatMenu.h"
#include "Lark/Settings/RemoteConfigManager.h"
#include "Lark/Shell/Navigation/RoutingHistory.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/Label.h"

namespace Lark::Developers {

using namespace Stage;

namespace {

constexpr uint64_t FpsUpdateInterval = 10; // In frames.

std::string IdOrDash(int64_t id) { return id == 0 ? "-" : std::to_string(id); }

}

void DeveloperFrame::Show(std::string const& state, std::string const& measures)
{
    _stateText->SetText(state);
    _measuresText->SetText(measures);
}

void DeveloperFrame::OnUpdate()
{
    double const now = MainLoop::Now();
    double const duration = now - std::exchange(_lastFrame, now);
    if (_manager && Canvas->IsEnabled())
        _manager->AddFrame(duration);
}

void DeveloperFrame::OnClick_OpenMenu() { CheatMenu::Show(); }

MemberTable const& DeveloperFrame::Members()
{
    static auto const table = MemberTable::Of<DeveloperFrame>({
        Field<&DeveloperFrame::Canvas>("_canvas"),
        Field<&DeveloperFrame::_stateText>(),
        Field<&DeveloperFrame::_measuresText>(),
        Handler<&DeveloperFrame::OnClick_OpenMenu>(),
    });
    return table;
}

DeveloperFrameManager::DeveloperFrameManager(AppConfig const& config, Api::ISession& session,
    Settings::RemoteConfigManager& remote, Shell::RoutingHistory& history)
    : _ownServer(config.Environment.DefaultEnvironment),
      _remote(remote),
      _userId(std::to_string(session.Data().UserId)),
      _version(Format::Text("{0} {1}", config.BuildNumber, config.Version)),
      _route(history.GetLatestEntry().Uri)
{
    SetGame(0, 0);
    OnServerChanged(Api::APIRequest::GetServer());
    _subscriptions += session.OnAuthenticated.Add([this](Api::SessionData const& data) {
        _userId = std::to_string(data.UserId);
        Refresh();
    });
    _subscriptions += Api::APIRequest::OnServerChanged().Add([this](ServerType changed) { OnServerChanged(changed); });
    _subscriptions += history.OnHistoryUpdated.Add([this](Shell::HistoryItem const& item, bool) {
        _route = item.Uri;
        Refresh();
    });
    _subscriptions += remote.OnConfigChanged.Add([this] { SetEnvironment(); });
}

DeveloperFrameManager::~DeveloperFrameManager()
{
    if (_frame)
        _frame->GetNode()->DestroyNow();
}

bool DeveloperFrameManager::IsActive() const { return _frame && _frame->Canvas->IsEnabled(); }

void DeveloperFrameManager::ToggleShow()
{
    SetShown(!IsActive());
    Refresh();
}

void DeveloperFrameManager::SetShown(bool isShown)
{
    // Most people never see it.
    if (isShown && !_frame) {
        _frame = Templates::Instantiate<DeveloperFrame>("UI/Developers/DeveloperFrame");
        if (_frame)
            _frame->Setup(*this);
    }
    if (_frame)
        _frame->Canvas->SetEnabled(isShown);
}

std::string DeveloperFrameManager::GetData() const
{
    return Format::Text("UserId: {0}\nEvent: {1}\nSuper EventId: {2}\nVersion: {3}\nServer: {4}\nRoute: {5}\n"
                        "FPS: {6}\nDate: {7}",
        _userId, _event, _superEvent, _version, _server, _route, _fps, _date);
}

void DeveloperFrameManager::SetGame(int64_t gameId, int64_t roundId)
{
    _event = "game:" + IdOrDash(gameId) + "/" + IdOrDash(roundId);
    Refresh();
}

void DeveloperFrameManager::SetSuperGame(int64_t eventId, int configVersion)
{
    _superEvent = eventId == 0 ? "" : Format::Text("/ {0} ({1})", eventId, configVersion);
    Refresh();
}

void DeveloperFrameManager::OnServerChanged(ServerType server)
{
    // It also leads back from an address that was typed in the developer menu and can't be reached.
    bool const isTyped = server == ServerType::Local && Device::Preferences::Get().HasKey("LocalAPIServerUrl");
    SetShown(server != ServerType::Production && (server != _ownServer || isTyped));
    SetEnvironment();
}

void DeveloperFrameManager::SetEnvironment()
{
    _server = Text::ToLower(
        Format::Text("s: {0} c: {1}", EnumText(Api::APIRequest::GetServer()), _remote.GetCurrentEnvironment()));
    Refresh();
}

void DeveloperFrameManager::AddFrame(double seconds)
{
    _fpsBuffer.Add(seconds > 0 ? int(std::lround(1 / seconds)) : 0);
    if (MainLoop::GetFrame() % FpsUpdateInterval != 0)
        return;
    int sum = 0;
    for (int const fps : _fpsBuffer)
        sum += fps;
    _fps = std::to_string((sum + 9) / 10);
    _date = Format::Date(Device::Clock::Get().UtcNow(), "yyyy-MM-dd HH:mm:ss");
    Refresh();
}

void DeveloperFrameManager::Refresh()
{
    if (IsActive())
        _frame->Show(Format::Text("{0} {1} {2} {3}", _userId, _route, _event, _superEvent),
            Format::Text("{0}  {1}  {2} fps  {3}", _server, _version, _fps, _date));
}

void DevFrameButton::OnClick_ShowDevFrame()
{
    Log::Warning("klik");
    if (++_devClickCount < 10)
        return;
    _devClickCount = 0;
    Services::Need<DeveloperFrameManager>().ToggleShow();
}

MemberTable const& DevFrameButton::Members()
{
    static auto const table = MemberTable::Of<DevFrameButton>({
        Handler<&DevFrameButton::OnClick_ShowDevFrame>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<DeveloperFrame>("DeveloperFrame"),
    ComponentType::Add<DevFrameButton>("DevFrameButton"),
};

}
