/*
 * Adds a database in a temporary folder, the stores on top of it and a Session to the scripted
 * server of ApiFixture. Restart opens the same file anew, so a test sees what the next start would
 * find on disk. GetSession asks the current Session at each call and so follows a restart.
 */
#pragma once

#include <memory>

#include "Core/TemporaryFolder.h"
#include "Lark/Api/ApiFixture.h"
#include "Lark/Api/Session.h"
#include "Lark/Storage/AppDBBLOBStore.h"
#include "Lark/Storage/AppData.h"

namespace Lark::Testing {

// The application's stores and session, which can be started anew.
struct SessionFixture : ApiFixture {
    explicit SessionFixture(ScriptedServer::Script script) : ApiFixture(std::move(script))
    {
        Restart();
        Api::APIRequest::Init({
            .DefaultServer = ServerType::Local,
            .SupportedServers = {ServerType::Local, ServerType::Sandbox},
            .GetSession = [this] { return Session->Data(); },
            .LogFlags = APILogging(15),
        });
    }
    ~SessionFixture() { Api::APIRequest::SetOverrideServer(ServerType::Local); }

    void Restart()
    {
        // Taken down in the reverse order of making: the session is built on AppData, and AppData
        // on a store over Db.
        Session.reset();
        AppData.reset();
        Db.reset();
        Db = std::make_shared<Storage::AppDB>(Folder.Path + "/lark.db");
        AppData = std::make_unique<Storage::AppData>(MakeStore(Storage::AppDB::AppData));
        Session = std::make_unique<Api::Session>(*AppData);
    }
    std::shared_ptr<Storage::KeyValueStore> MakeStore(
        Storage::AppDB::DBKeyType type, std::optional<TimeSpan> expiry = {}) const
    {
        return std::make_shared<Storage::KeyValueStore>(std::make_unique<Storage::AppDBBLOBStore>(Db, type), expiry);
    }
    // Among the application's services, which the test has made and ends.
    void RegisterSession() const
    {
        // The deleter does nothing because Session remains the owner, so the registered pointer
        // must not be used after Restart.
        Services::Instance()->Register<Api::ISession, Api::ISession>(
            std::shared_ptr<Api::ISession>(Session.get(), [](auto) {}));
    }
    // Signed in without asking the server.
    void SignIn(int64_t userId = 7)
    {
        // Restart makes a new Session, which picks up the stored record.
        AppData->Set("LoginResponse", Api::SessionData{.UserId = userId, .AccessToken = "T0"});
        Restart();
    }

    // Declared before the database so that it is destroyed after it.
    TemporaryFolder Folder;
    std::shared_ptr<Storage::AppDB> Db;
    std::unique_ptr<Storage::AppData> AppData;
    std::unique_ptr<Api::Session> Session;
};

}
