#include "Lark/Achievements/Screens/AchievementScreens.h"

#include "Core/Format.h"
#include "Lark/Achievements/Model/AchievementsData.h"
#include "Lark/Achievements/Services/AchievementsAPI.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Base/Services.h"
#include "Lark/Settings/RemoteConfigManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"

namespace Lark::Achievements {

using Shell::PopupManager;
using Shell::Router;

bool AreAchievementsEnabled()
{
    return Services::Need<Settings::RemoteConfigManager>().GetBool(AchievementsAPI::AchievementsEnabledKey);
}

bool AreAchievementsDisabled()
{
    auto const& remote = Services::Need<Settings::RemoteConfigManager>();
    return !remote.GetString(AchievementsAPI::AchievementsEnabledKey).empty() && !AreAchievementsEnabled();
}

std::optional<AchievementType> ParseAchievementType(std::string_view nameOrNumber)
{
    auto const& names = NamesOf(AchievementType{});
    auto const value = names.Find(nameOrNumber);
    return value && names.NameOf(*value) ? std::optional(AchievementType(*value)) : std::nullopt;
}

void OpenAchievementInfo(AchievementType type, int64_t userId)
{
    Router::Next(Format::Text("/achievementinfo/{0}/{1}", EnumText(type), userId));
}

void ShowGradient(Stage::UIGradient& background, AchievementCategory category)
{
    auto const gradient = AchievementsData::Packaged().GetCategoryGradient(category);
    background.ApplyChanges(gradient.Evaluate(0), gradient.Evaluate(1));
}

void ShowAndReport(ErrorPtr const& error, std::string_view logPrefix)
{
    error->DebugLog(logPrefix);
    PopupManager::Error(error);
    Analytics::LogError(error);
}

}
