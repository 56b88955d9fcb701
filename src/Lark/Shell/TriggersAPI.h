#pragma once

#include <array>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Result.h"
#include "Core/Task.h"

namespace Lark::Shell {

// The tours that explain a screen to those who see it for the first time.
namespace TriggerKeys {

inline constexpr std::string_view Landing = "onboarding_landing";
inline constexpr std::string_view StatsNavigation = "onboarding_stats_navigation";
inline constexpr std::string_view StatsCompare = "onboarding_stats_compare";
inline constexpr std::string_view StatsHead2Head = "onboarding_stats_head_to_head";
inline constexpr std::string_view StatsCategories = "onboarding_stats_categories";
inline constexpr std::string_view StatsWidgets = "onboarding_stats_widgets";
inline constexpr std::string_view UserTournamentIndividual = "onboarding_usertournament_individual";
inline constexpr std::string_view UserTournamentTeams = "onboarding_usertournament_teams";
inline constexpr std::string_view RedvsBlue = "onboarding_rvb_landing";
inline constexpr std::string_view Scoring = "onboarding_enterscore_scoring";
inline constexpr std::string_view ChangeHole = "onboarding_enterscore_holes";
inline constexpr std::string_view Leaderboard = "onboarding_enterscore_leaderboard";
inline constexpr std::string_view GameStats = "onboarding_enterscore_stats";
inline constexpr std::string_view GameGPSButton = "onboarding_enterscore_gps";
inline constexpr std::string_view GameGPSMap = "onboarding_coursemap_measure";

std::vector<std::string> GetDeveloperList(); // All of them.

}

// The tours that the signed-in user hasn't seen yet. Show a tour while its trigger is set, then consume the trigger: it
// won't come back on any device.
//
//     if (TriggersAPI::HasTrigger(TriggerKeys::Landing)) { ... TaskUtils::Forget(TriggersAPI::ConsumeTrigger(...)); }
namespace TriggersAPI {

Task<Result<std::vector<std::string>>> Sync();
bool HasTrigger(std::string_view key);
Task<ErrorPtr> ConsumeTrigger(std::string key); // Gone once the server knows it.
void Clear();
void ResetAll();

// For the developer menu: after the first of these calls, triggers are local and the server isn't contacted.
void SetDeveloperTriggers();
void SetDeveloperTrigger(std::string_view key);
void RemoveDeveloperTrigger(std::string_view key);
Task<> LoadTriggersForDeveloper(std::function<void()> onComplete);

}

}
