/*
 * Runs the backend's calls in this process on an in-memory database, so that a benchmark times the
 * calls and no network. Making a LocalServer fills the database, signs the known golfer in and
 * registers the calls. Get then sends requests under that session and keeps count of nothing but
 * whether one failed.
 */
#pragma once

#include "Backend/Api.h"
#include "Backend/Secrets.h"
#include "Backend/World.h"
#include "Benchmarks/Benchmarks.h"
#include "Core/TemporaryFolder.h"

namespace Lark::Benchmarks {

// Each prints what it measured and tells whether the goal was met.
bool MeasureGrowth();
bool MeasureLargeWorld();

// The local server without HTTP, and its known golfer.
struct LocalServer {
    static constexpr char const* WorldFolder = "resources/World";

    Testing::TemporaryFolder Folder;
    Backend::Database Db{":memory:"};
    Backend::Api Calls{Db, {.DataFolder = Folder.Path, .ResourceFolder = WorldFolder}, [](auto const&...) {}};
    // Members are initialized in the order of their declaration, so the world is in the database
    // before UserId and Token below need it.
    double SecondsToMake = Seconds([this] { Backend::PrepareWorld(Db, WorldFolder); });
    int64_t UserId = Db.SelectInt("SELECT Id FROM Users WHERE Email = ?",
        Backend::Text(Backend::ReadWorldFile(WorldFolder, "world.json"), "KnownAccount"));
    std::string Token = SignIn(UserId);
    bool HasFailed = false;

    LocalServer() { Backend::AddAllCalls(Calls); }

    std::string SignIn(int64_t userId)
    {
        std::string const token = Backend::MakeToken();
        // Only the digest is stored; the token itself exists just in what is returned.
        Db.Execute("INSERT INTO Sessions (Key, UserId) VALUES (?, ?)", Backend::Digest(token), userId);
        return token;
    }

    void Get(std::string const& target)
    {
        // One status other than 200 marks the whole run, as later successes don't clear it.
        HasFailed |= Calls.Handle({.Method = "GET", .Target = target, .Token = Token}).Status != 200;
    }
};

}
