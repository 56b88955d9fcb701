/*
 * Decodes four packaged answers when the scene starts and keeps the results as samples. The click
 * then times how long it takes to write each sample as JSON and to read it back, so the
 * measurement covers whatever the start managed to decode.
 */
#include "Lark/TestScenes/Screens/JsonTest.h"

#include "Core/Json.h"
#include "Core/Log.h"
#include "Core/MemberTable.h"
#include "Core/PerfTimer.h"
#include "Lark/Api/ServerResponse.h"
#include "Stage/Resources.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::TestScenes {

namespace {

template<typename T>
void Load(std::string const& file, T& data)
{
    // The envelope only points at the caller's object, so reading the envelope fills that object
    // directly.
    Api::ServerResponse envelope{.Data = {&data}};
    auto const text = Stage::Resources::Read(Stage::Resources::Find(file));
    auto const error = Json::Read(text, Api::EnvelopesOf<T>.Core, &envelope);
    // An answer that is well formed but reports no success is logged too, just without a message.
    if (error || !envelope.Success)
        Log::Error("JsonTest: " + file + " can't be decoded" + (error ? ": " + error->Message : ""));
}

template<typename T>
void Measure(std::string const& name, T const& data, int loopCount)
{
    // Outlives the writing loop, because its last result is what the reading loop decodes.
    std::string text;
    {
        // The inner block ends this timer before the one for reading begins.
        PerfTimer const timer("JsonTest: writing " + name);
        for (int i = 0; i < loopCount; ++i)
            text = Json::Write(data);
    }
    PerfTimer const timer("JsonTest: reading " + name);
    for (int i = 0; i < loopCount; ++i) {
        // A new object for each pass, so that no pass finds values left by the one before.
        T copy{};
        (void)Json::ReadInto(copy, text);
    }
}

}

void JsonTest::OnStart()
{
    Load(_gameJson, _game);
    Load(_statsJson, _stats);
    Load(_leaderboardJson, _leaderboards);
    Load(_communityJson, _community);
}

void JsonTest::OnClick_Measure()
{
    Measure("the game", _game, _loopCount);
    Measure("the statistics", _stats, _loopCount);
    Measure("the leaderboards", _leaderboards, _loopCount);
    Measure("the community", _community, _loopCount);
}

MemberTable const& JsonTest::Members()
{
    static auto const table = MemberTable::Of<JsonTest>({
        Field<&JsonTest::_loopCount>(),
        Field<&JsonTest::_gameJson>(),
        Field<&JsonTest::_statsJson>(),
        Field<&JsonTest::_leaderboardJson>(),
        Field<&JsonTest::_communityJson>(),
        Handler<&JsonTest::OnClick_Measure>(),
    });
    return table;
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<JsonTest>("JsonTest");

}
