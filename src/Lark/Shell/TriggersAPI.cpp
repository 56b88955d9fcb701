#include "Lark/Shell/TriggersAPI.h"

#include <algorithm>

#include "Core/QueryUtils.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Connection.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Shell/SignedInUser.h"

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
PerUser<std::vector<std::string>> s_consumed; // The server may not know it yet.
bool s_isDeveloper = false;

Task<ErrorPtr> Delete(std::string path) { return Api::APIRequest::Delete(path, 2).DoError(); }

Task<> DeleteLater(std::string path)
{
    auto const consumed = s_consumed.Hold();
    ErrorPtr error;
    do {
        co_await Api::Connection::UntilBack();
        if (!consumed.IsCurrent())
            co_return;
        error = co_await Delete(path);
    } while (error && !Api::Connection::IsRefused(*error));
}

}

Task<Result<std::vector<std::string>>> Sync()
{
    if (s_isDeveloper)
        co_return *s_triggers;
    auto const userId = SignedInUserId();
    if (userId == 0)
        co_return Error::InvalidSession();
    auto const kept = s_triggers.Hold();
    auto const consumed = s_consumed.Hold();
    auto const triggers =
        co_await Api::APIRequest::Get("user/" + std::to_string(userId) + "/triggers", 2).Do<std::vector<std::string>>();
    if (triggers.HasError())
        triggers.Error()->DebugLog("TriggersAPI::Sync:");
    else
        *kept = triggers.Value();
    std::erase_if(*kept, [&](auto const& key) { return std::ranges::find(*consumed, key) != consumed->end(); });
    co_return triggers;
}

bool HasTrigger(std::string_view key) { return std::ranges::find(*s_triggers, key) != s_triggers->end(); }

Task<ErrorPtr> ConsumeTrigger(std::string key)
{
    std::erase(*s_triggers, key);
    if (s_isDeveloper)
        co_return nullptr;
    auto const userId = SignedInUserId();
    if (userId == 0)
        co_return Error::InvalidSession();
    s_consumed->push_back(key);
    auto const path = "user/" + std::to_string(userId) + "/trigger/" + QueryUtils::UrlEncode(key);
    auto const error = co_await Delete(path);
    if (error && !Api::Connection::IsRefused(*error))
        TaskUtils::Forget(DeleteLater(path));
    co_return error;
}

void Clear()
{
    s_triggers.Reset();
    s_consumed.Reset();
}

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
