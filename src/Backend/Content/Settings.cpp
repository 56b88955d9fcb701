/*
 * Serves configuration values from one table that is filled from settings.json. AddWorld turns
 * each entry of each source into a row; GetSettings lists the source "settings" as pairs of key
 * and value, and GetConfiguration gives the source named in the path as one JSON object.
 */
#include "Backend/Api.h"
#include "Backend/Time.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

// Source "settings" is what the core API hands out. The others are the documents of the remote configuration, one for each
// of its environments, and of the A/B tests.
constexpr char const* Tables = R"(
    CREATE TABLE IF NOT EXISTS Settings (
        Source TEXT, Key TEXT, Value TEXT, PRIMARY KEY (Source, Key)) WITHOUT ROWID;
)";

Answer GetSettings(Request& request)
{
    JsonArray settings;
    for (Row const& row : request.Db.Select("SELECT Key, Value FROM Settings WHERE Source = 'settings'")) {
        auto const key = row.Text("Key");
        auto const value = row.Text("Value");
        // Only keys that end in _url pass through request.Address; GetConfiguration hands out its
        // values as they are stored.
        settings.push_back(JsonObject{{"Key", key}, {"Value", key.ends_with("_url") ? request.Address(value) : value}});
    }
    return settings;
}

Answer GetConfiguration(Request& request)
{
    JsonObject values;
    for (Row const& row :
        request.Db.Select("SELECT Key, Value FROM Settings WHERE Source = ?", request.PathText("source")))
        values[row.Text("Key")] = row.Text("Value");
    // An unknown source and one without entries look alike here: both are refused.
    if (values.empty())
        throw Refusal::NotFound("Configuration");
    return {boost::json::serialize(values), "application/json"};
}

Answer Ping(Request&) { return JsonObject{{"message", "pong"}, {"serverTimeUtc", ToIso(UnixNow())}, {"version", "1"}}; }

void AddCalls(Api& api)
{
    api.Add("GET", "gateway/meta/v1/ping", Access::Anyone, Ping);
    api.Add("GET", "2/settings", Access::Anyone, GetSettings);
    api.Add("GET", "static/configuration/{source}", Access::Anyone, GetConfiguration);
}

void AddWorld(World& world)
{
    JsonObject const sources = world.Read("settings.json").as_object();
    for (auto const& [source, values] : sources) {
        // Values must be strings in the file, even numbers and flags, since as_string throws on
        // other kinds.
        for (auto const& [key, value] : values.as_object())
            world.Db.Execute("INSERT INTO Settings VALUES (?, ?, ?)", std::string_view(source), std::string_view(key),
                std::string_view(value.as_string()));
    }
}

}

extern Feature const Settings{"Settings", Tables, AddCalls, AddWorld};

}
