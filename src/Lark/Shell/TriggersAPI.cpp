#include "Lark/Shell/SignedInUser.h"
#include "Lark/Shell/TriggersAPI.h"

#include <algorithm>

#include "Core/QueryUtils.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Base/Services.h"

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

struct State {
    std::vector<std::string> Triggers;
    bool IsDeveloper = false;
};

State& Get()
{
    static State state;
    return state;
}

}

Task<Result<std::vector<std::string>>> Sync()
{
    if (Get().IsDeveloper)
        co_return Get().Triggers;
    auto const userId = SignedInUserId();
    if (userId == 0)
        co_return Error::InvalidSession();
    auto const triggers =
        co_await Api::APIRequest::Get("user/" + std::to_string(userId) + "/triggers", 2).Do<std::vector<std::string>>();
    if (triggers.HasError())
        triggers.Error()->DebugLog("TriggersAPI::Sync:");
    else if (userId == SignedInUserId())
        Get().Triggers = triggers.Value();
    co_return triggers;
}

bool HasTrigger(std::string_view key) { return std::ranges::find(Get().Triggers, key) != Get().Triggers.end(); }

Task<ErrorPtr> ConsumeTrigger(std::string key)
{
    if (!Get().IsDeveloper) {
        auto const userId = SignedInUserId();
        if (userId == 0)
            co_return Error::InvalidSession();
        auto const path = "user/" + std::to_string(userId) + "/trigger/" + QueryUtils::UrlEncode(key);
        if (auto const error = co_await Api::APIRequest::Delete(path, 2).DoError())
            co_return error;
    }
    std::erase(Get().Triggers, key);
    co_return nullptr;
}

void Clear() { Get().Triggers.clear(); }

void ResetAll() { Get() = {}; }

void SetDeveloperTriggers() { Get() = {TriggerKeys::GetDeveloperList(), true}; }

void SetDeveloperTrigger(std::string_view key)
{
    Get().Triggers.emplace_back(key);
    Get().IsDeveloper = true;
}

void RemoveDeveloperTrigger(std::string_view key)
{
    auto& triggers = Get().Triggers;
    if (auto const found = std::ranges::find(triggers, key); found != triggers.end())
        triggers.erase(found);
    Get().IsDeveloper = true;
}

Task<> LoadTriggersForDeveloper(std::function<void()> onComplete)
{
    Get().IsDeveloper = false;
    [[maybe_unused]] auto const triggers = co_await Sync(); // A failure has been logged.
    Get().IsDeveloper = true;
    if (onComplete)
        onComplete();
}

}

}
