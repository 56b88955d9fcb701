#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Backend/Api.h"
#include "Core/Log.h"
#include "Core/SteeredLoop.h"
#include "Core/TemporaryFolder.h"
#include "Device/Clock.h"
#include "Device/HttpClient.h"
#include "Device/Preferences.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/GameSession/Services/LiveResults.h"
#include "Lark/Storage/AppDB.h"

namespace Lark::Api {
class Session;
}

namespace Lark::Results {
class UserGameAPI;
}

namespace Lark::Shell {
class CurrentUser;
}

namespace Lark::Testing {

class Phone;

// The real server, and a network on which no request or answer moves until the test says so.
class Network final : public Device::HttpClient {
public:
    struct Transfer {
        Phone* Sender = nullptr;
        Backend::HttpRequest Request;
        std::optional<Backend::HttpAnswer> Answer; // Once the server has handled it.
        TaskSource<Device::HttpResult> Outcome;
    };
    using TransferPtr = std::shared_ptr<Transfer>;

    Network();
    ~Network() override;

    Task<Device::HttpResult> Send(Device::HttpRequest request, CancellationToken token) override;
    bool Configure(Device::HttpSettings) override { return true; }

    void Arrive(Transfer& transfer); // The server handles it, unless it has already.
    void Answer(TransferPtr transfer); // It arrives, and the phone gets the answer.
    void Lose(TransferPtr transfer); // The phone gets a network error, whether it has arrived or not.
    void AnswerAll(); // Until nothing is under way.
    std::vector<TransferPtr> TransfersOf(Phone const& phone) const;

    Backend::Database& Db() { return _server->Db; }
    void BeginNewWorld(); // As a new version of the server does. Nothing may be under way.
    Game::GameEventPtr ReadGame(int64_t gameId); // As the server has it.

    Device::StandIn<Device::SimulatedClock> Clock;
    std::vector<TransferPtr> Transfers; // Those under way, the oldest first.
    std::shared_ptr<Backend::Guesses> const Guesses = std::make_shared<Backend::Guesses>(); // Of the server.
    Phone* Active = nullptr;

private:
    struct Server {
        explicit Server(std::shared_ptr<Backend::Guesses> guesses);

        TemporaryFolder Folder;
        Backend::Database Db;
        Backend::Api Calls;
    };

    void End(TransferPtr const& transfer, Device::HttpResult result);

    Device::StandIn<Device::MemoryPreferences> _preferences;
    SteeredLoop _loop{0.001};
    std::unique_ptr<Server> _server;
    HttpClient* _formerClient;
    Log::Sink _formerSink;
};

// The game session and the user's record with the real session and storage, but without screens. GameManager works on
// the phone that was used last.
class Phone {
public:
    Phone(Network& network, std::string deviceId, std::string const& databaseFile = ":memory:");
    ~Phone();

    void Use();
    void Settle(); // Runs the frames in which changes are announced and sent.

    void SignIn(int64_t userId);
    void Restart(); // Nothing is closed or saved: only the database and the preferences survive.

    // What a backup has of the phone.
    struct Folder {
        std::vector<std::vector<Storage::AppDB::Row>> Tables;
        std::string DeviceId;
    };
    Folder CopyFolder();
    void Restore(Folder const& folder); // In place of its own, or of that of another phone. It starts with that.
    void FillDisk();
    void MakeRoom(); // Waits until everything is saved.

    int64_t UserId(); // 0 when nobody is signed in.
    Api::Session& Session();
    GameSession::GameService& Games();
    GameSession::LiveResults& Live();
    Results::UserGameAPI& Rounds();
    Shell::CurrentUser& User();

    // Makes a game of one round with the user in it, and makes it current. It isn't configured yet.
    Game::GameEventPtr CreateGame(std::string const& description);

private:
    struct Running;

    void Stop();
    void Start();

    Network& _network;
    std::string _deviceId;
    Device::MemoryPreferences _preferences;
    Device::Preferences* _formerPreferences;
    std::shared_ptr<Storage::AppDB> _database;
    std::unique_ptr<Running> _running;
};

}
