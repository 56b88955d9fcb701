/*
 * Runs a server and several phones in one process, and leaves it to the test when each request
 * arrives, is answered or gets lost. Send only queues a transfer; the phone's code goes on waiting
 * until End sets the outcome. The HTTP client, the preferences and the current games are global,
 * so Use has to switch them to a phone before its code runs. What a phone keeps in memory sits in
 * Running, which Restart replaces while the database stays.
 */
#include "Lark/GameSession/Phones.h"

#include <algorithm>

#include "Backend/Games/Games.h"
#include "Backend/Secrets.h"
#include "Backend/World.h"
#include "Core/Json.h"
#include "Core/TaskUtils.h"
#include "Lark/Analytics/AdjustManager.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/MatchPlayResolver.h"
#include "Lark/GameSession/TestGame.h"
#include "Lark/Results/Services/UserGameAPI.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Storage/AppData.h"
#include "Lark/Storage/Stores.h"
#include "Lark/TestWorld.h"

namespace Lark::Testing {

using namespace GameSession;

// ---- Network

Network::Server::Server(std::shared_ptr<Backend::Guesses> guesses)
    : Db(CopyTestWorld(Folder.Path)),
      Calls(Db, {.DataFolder = Folder.Path, .ResourceFolder = TestWorldFolder(), .Guesses = std::move(guesses)},
          [](auto&&...) {})
{
    // SQLite then doesn't wait for the disk, which is fine for a database that needn't survive a
    // power cut.
    Db.ExecuteScript("PRAGMA synchronous = OFF");
    Backend::AddAllCalls(Calls);
}

void Network::BeginNewWorld()
{
    // The numbers must be read before the old server goes, as Db() means the new one afterwards.
    // Transfers that haven't arrived yet will be handled by the new server.
    Backend::LastNumbers numbers;
    Backend::AddLastNumbers(Db(), numbers);
    _server = std::make_unique<Server>(Guesses);
    Backend::GoOnFrom(Db(), numbers);
}

Network::Network()
    : _server(std::make_unique<Server>(Guesses)),
      _formerClient(SetStandIn(this)),
      _formerSink(Log::SetSink([](LogLevel, std::string_view) {}))
{
    // Active is looked up at each call, so a request carries the session of the phone that was
    // used last. There must be one by then.
    Api::APIRequest::Init({.DefaultServer = ServerType::Local,
        .SupportedServers = {ServerType::Local},
        .GetSession = [this] { return Active->Session().Data(); },
        .LogFlags = APILogging::None});
    Api::APIRequest::SetOverrideServer(ServerType::Local);
}

Network::~Network()
{
    // Replaces the settings whose GetSession refers to this object, before it is gone.
    Api::APIRequest::Init({.DefaultServer = ServerType::Local});
    ServerTime::Clear();
    SetStandIn(_formerClient);
    Log::SetSink(_formerSink);
}

Task<Device::HttpResult> Network::Send(Device::HttpRequest request, CancellationToken)
{
    // The token is what follows the first space, so "Bearer abc" gives "abc". Without a space,
    // find returns npos, and adding 1 wraps to 0, which takes the whole text.
    auto const authorization = request.Headers.Get("Authorization");
    Transfers.push_back(std::make_shared<Transfer>(Transfer{.Sender = Active,
        .Request = {.Method = std::string(ToString(request.Method)),
            .Target = request.Url.substr(ServerTypeExtensions::LocalAPIServerUrl().size()),
            .ContentType = request.Headers.Get("Content-Type"),
            .Token = authorization.substr(authorization.find(' ') + 1),
            .Body = request.Body.value_or("")}}));
    return Transfers.back()->Outcome.GetTask();
}

void Network::Arrive(Transfer& transfer)
{
    // The server handles a transfer once, however often this is called. A test can let it arrive
    // and then lose it: the server has acted, but the phone sees a timeout.
    if (!transfer.Answer)
        transfer.Answer = _server->Calls.Handle(transfer.Request);
}

// The pointer is taken by value because AnswerAll passes an element of Transfers, which End
// erases.
void Network::Answer(TransferPtr transfer)
{
    Arrive(*transfer);
    Device::HttpResponse response{.StatusCode = transfer->Answer->Status, .Body = transfer->Answer->Body};
    response.Headers.Add("Content-Type", transfer->Answer->ContentType);
    End(transfer, {.State = Device::HttpState::Finished, .Response = std::move(response)});
    // As the application does. The golfer has signed out on a phone with the same backup.
    bool const isSignedIn =
        Db().Exists("SELECT 1 FROM Sessions WHERE Key = ?", Backend::Digest(transfer->Request.Token));
    // Only if the phone still has the token of this request, so a session begun in the meantime is
    // kept.
    if (!isSignedIn && transfer->Request.Token == transfer->Sender->Session().Data().AccessToken)
        transfer->Sender->Session().Clear();
}

void Network::Lose(TransferPtr transfer) { End(transfer, {.State = Device::HttpState::TimedOut}); }

void Network::End(TransferPtr const& transfer, Device::HttpResult result)
{
    // Removed first, since the result may lead the phone to send more. The sender must be in use
    // before the outcome is set, as the code that waits for it relies on the global objects.
    std::erase(Transfers, transfer);
    transfer->Sender->Use();
    transfer->Outcome.SetValue(std::move(result));
    transfer->Sender->Settle();
}

void Network::AnswerAll()
{
    auto* const active = Active;
    for (int count = 0; !Transfers.empty(); ++count) {
        // Reached when 1000 transfers have been answered and there are still more, for instance if
        // a phone repeats a refused request forever.
        if (count == 1000)
            throw std::runtime_error("The phones never stop sending");
        Answer(Transfers.front());
    }
    active->Use();
}

std::vector<Network::TransferPtr> Network::TransfersOf(Phone const& phone) const
{
    // A copy, so that callers can lose the transfers while going through them.
    auto transfers = Transfers;
    std::erase_if(transfers, [&](TransferPtr const& transfer) { return transfer->Sender != &phone; });
    return transfers;
}

Game::GameEventPtr Network::ReadGame(int64_t gameId)
{
    // Read straight from the database, without a request. Scores and contest results are stored
    // apart from the record, so they are put back in before it is parsed.
    auto const record = Db().SelectText("SELECT Record FROM Games WHERE Id = ?", gameId);
    auto whole = Backend::Parse(record).as_object();
    whole["Id"] = gameId;
    whole["PlayedHoles"] = Backend::ReadResults(Db(), gameId, Backend::ResultKind::Score);
    whole["ContestResults"] = Backend::ReadResults(Db(), gameId, Backend::ResultKind::Contest);
    return Json::Read<Game::GameEventPtr>(boost::json::serialize(whole)).Value();
}

// ---- Phone

struct Phone::Running {
    // The order matters: members are built from those above them and destroyed in reverse, so none
    // outlives what it refers to.
    Storage::Stores Stores;
    Storage::AppData AppData{Stores.Open(Storage::AppDB::AppData)};
    Api::Session Session{AppData};
    Analytics::AnalyticsService AnalyticsService{Session, {}};
    Analytics::AdjustManager Adjust;
    GameAnalytics Analytics{AnalyticsService, Adjust, nullptr};
    MatchPlayResolver MatchPlay{Analytics};
    GameRouting Routing{Session, Analytics};
    GameService Games{Session, AppData, Stores, Analytics, MatchPlay, Routing};
    LiveResults Live{Games};
    Results::UserGameAPI Rounds{Session, Games, AppData};
    Api::UserAPI Users{Session, Stores.Open(Storage::AppDB::Users, TimeSpan::FromMinutes(5))};
    Shell::CurrentUser User{Session, Users, AppData};

    explicit Running(std::shared_ptr<Storage::AppDB> database) : Stores(std::move(database)) {}
};

Phone::Phone(Network& network, std::string deviceId, std::string const& databaseFile)
    : _network(network),
      _deviceId(std::move(deviceId)),
      _formerPreferences(Device::Preferences::SetStandIn(&_preferences)),
      _database(std::make_shared<Storage::AppDB>(databaseFile))
{
    Restart();
}

// Phones must go in the opposite order of their creation.
Phone::~Phone()
{
    Use();
    // Unlike Stop, this loses the transfers while the services still exist. Active is null at the
    // end, so another phone has to be used before anything is sent.
    Games().Sync.Close();
    for (auto const& transfer : _network.TransfersOf(*this))
        _network.Lose(transfer);
    _running.reset();
    Device::Preferences::SetStandIn(_formerPreferences);
    _network.Active = nullptr;
}

void Phone::Use()
{
    _network.Active = this;
    Device::Preferences::SetStandIn(&_preferences);
    // Stop loses transfers after Running is gone, and End calls this for each of them, so there
    // may be no games to hand over.
    GameManager::Use(_running ? &Games() : nullptr);
}

void Phone::Settle()
{
    Use();
    MainLoop::StepFrame();
    MainLoop::StepFrame();
}

void Phone::SignIn(int64_t userId)
{
    Use();
    // The server stores only a digest of the token, and the phone the token itself. Answer looks
    // up the same digest to see whether the session still exists.
    auto const token = Backend::MakeToken();
    _network.Db().Execute("INSERT INTO Sessions VALUES (?, ?, ?)", Backend::Digest(token), userId, _deviceId);
    _running->AppData.Set("LoginResponse", Api::SessionData{.UserId = userId, .AccessToken = token});
    Session().Data(); // Finds it, without the cost of checking a password.
}

void Phone::Restart()
{
    Stop();
    Start();
}

Phone::Folder Phone::CopyFolder()
{
    // The preferences aren't part of the copy.
    Folder folder{.DeviceId = _deviceId};
    for (int table = Storage::AppDB::AppData; table <= Storage::AppDB::UserRights; ++table)
        folder.Tables.push_back(_database->GetAll(Storage::AppDB::DBKeyType(table)));
    return folder;
}

void Phone::Restore(Folder const& folder)
{
    // Stopped first, so that no service keeps old rows in memory or writes into the tables while
    // they are replaced.
    Stop();
    _deviceId = folder.DeviceId;
    for (size_t i = 0; i < folder.Tables.size(); ++i) {
        // The position in Tables serves as the table's number, which requires that AppData, the
        // first one copied, is 0.
        auto const table = Storage::AppDB::DBKeyType(i);
        _database->DeleteAll(table);
        for (auto const& row : folder.Tables[i])
            _database->Set(table, row.Key, row.ModTime, row.Data);
    }
    Start();
}

void Phone::Stop()
{
    _running.reset();
    for (auto const& transfer : _network.TransfersOf(*this))
        _network.Lose(transfer);
}

void Phone::Start()
{
    _running = std::make_unique<Running>(_database);
    // Only after Running exists, since this hands over its games and makes the requests below go
    // out in this phone's name.
    Use();
    Games().Sync.SendAll(); // As the application does once it has loaded.
    Games().RvBService.SendUnsent();
    TaskUtils::Forget(Rounds().SendDeletions());
}

void Phone::FillDisk() { _database->SimulateFullDisk(true); }

void Phone::MakeRoom()
{
    constexpr int Patience = 6; // Seconds.
    // There is room again before the clock moves, so whatever falls due in those seconds can
    // already write.
    _database->SimulateFullDisk(false);
    MainLoop::AdvanceClock(Patience);
    Settle();
}

// These references lead into Running, so they must not be kept across Restart or Restore.
int64_t Phone::UserId() { return Session().Data().UserId; }
Api::Session& Phone::Session() { return _running->Session; }
LiveResults& Phone::Live() { return _running->Live; }
GameService& Phone::Games() { return _running->Games; }
Results::UserGameAPI& Phone::Rounds() { return _running->Rounds; }
Shell::CurrentUser& Phone::User() { return _running->User; }

Game::GameEventPtr Phone::CreateGame(std::string const& description)
{
    // SetGame is static and acts on the phone in use. The description is set before it, so that it
    // is there when the events are invoked.
    Use();
    auto const game = MakeTestGame(UserId());
    game->SetDescription(description);
    GameManager::SetGame(game, game->Rounds.front(), game->Groups.front(), /*invokeEvents=*/true);
    return game;
}

}
