#include "Lark/Shell/TriggersAPI.h"

#include <algorithm>

#include "Core/QueryUtils.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Base/PerUser.h"

namespace Lark::Shell {

std::vector<std::string> TriggerKeys::GetDeveloperList()
{
    std::vector<std::string> keys;
    for (auto const key : {Landing, StatsNavigation, StatsCompare, StatsHead2Head, StatsCategories, StatsWidgets,
             UserTournamentIndividual, UserTournamentTeams, RedvsBlue, Scoring, ChangeHole, Leaderboard, GameStats,
             GameGPSButton, GameGPSMap})
        keys.emplace_back(key);
    return keys;
}

namespace TriggersAPI {

namespace {

PerUser<std::vector<std::string>> s_triggers;
bool s_isDeveloper = false;

}

Task<Result<std::vector<std::string>>> Sync()
{
    if (s_isDeveloper)
        co_return *s_triggers;
    auto const kept = s_triggers.Hold();
    auto const triggers = co_await Api::APIRequest::Get("user/me/triggers", 2).Do<std::vector<std::string>>();
    if (triggers.HasError())
        triggers.Error()->DebugLog("TriggersAPI::Sync:");
    else
        *kept = triggers.Value();
    co_return triggers;
}

bool HasTrigger(std::string_view key) { return std::ranges::find(*s_triggers, key) != s_triggers->end(); }

Task<ErrorPtr> ConsumeTrigger(std::string key)
{
    auto const triggers = s_triggers.Hold();
    ErrorPtr error;
    if (!s_isDeveloper)
        error = co_await Api::APIRequest::Delete("user/me/trigger/" + QueryUtils::UrlEncode(key), 2).DoError();
    if (!error)
        std::erase(*triggers, key);
    co_return error;
}

void Clear() { s_triggers.Reset(); }

void ResetAll()
{
    Clear();
    s_isDeveloper = false;
}

void SetDeveloperTriggers()
{
    *s_triggers = TriggerKeys::GetDeveloperList();
    s_isDeveloper = true;
}

void SetDeveloperTrigger(std::string_view key)
{
    s_triggers->emplace_back(key);
    s_isDeveloper = true;
}

void RemoveDeveloperTrigger(std::string_view key)
{
    auto& triggers = *s_triggers;
    if (auto const found = std::ranges::find(triggers, key); found != triggers.end())
        triggers.erase(found);
    s_isDeveloper = true;
}

Task<> LoadTriggersForDeveloper(std::function<void()> onComplete)
{
    s_isDeveloper = false;
    [[maybe_unused]] auto const triggers = co_await Sync(); // A failure has been logged.
    s_isDeveloper = true;
    if (onComplete)
        onComplete();
}

}

}
