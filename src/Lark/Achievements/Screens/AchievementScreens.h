#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "Core/Error.h"
#include "Lark/Achievements/Model/Achievement.h"
#include "Stage/Effects/UIGradient.h"
#include "Stage/PoolingSystem.h"

namespace Lark::Achievements {

bool AreAchievementsEnabled(); // By the remote configuration.
// A link may open their pages before the configuration has come.
bool AreAchievementsDisabled();

std::optional<AchievementType> ParseAchievementType(std::string_view nameOrNumber);
void OpenAchievementInfo(AchievementType type, int64_t userId);

void ShowGradient(Stage::UIGradient& background, AchievementCategory category);
void ShowAndReport(ErrorPtr const& error, std::string_view logPrefix);

// An active copy from the pool, as the last child.
template<typename T>
Handle<T> AddCopy(Handle<Stage::Node> const& parent, Handle<T> const& prototype)
{
    return Handle<T>(
        Stage::PoolingExtensions::AddChildren(parent.Get(), prototype->GetNode())->template GetComponent<T>());
}

}
