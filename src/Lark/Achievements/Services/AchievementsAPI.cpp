/*
 * Fetches and collects achievements through the web API and caches one list for each user id.
 * GetUserAchievements fills the cache. The fetch of a single type and the collection write their
 * answers into the cached list if there is one, so whoever holds that shared list sees the change.
 * The queries for uncollected achievements filter a copy. Methods that change the cache after a
 * request hold the state from before it.
 */
#include "Lark/Achievements/Services/AchievementsAPI.h"

#include <algorithm>

#include "Core/MemberTable.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"

namespace Lark::Achievements {

using Api::APIRequest;

namespace {

struct FetchAchievementResponse {
    Achievements::Achievement Achievement;

    static MemberTable const& Members();
};

struct CollectAchievementsRequest {
    std::vector<std::string> AchievementTypes;

    static MemberTable const& Members();
};

struct CollectAchievementsResponse {
    std::vector<Achievement> CollectedAchievements;

    static MemberTable const& Members();
};

MemberTable const& FetchAchievementResponse::Members()
{
    static auto const table = MemberTable::Of<FetchAchievementResponse>({
        Field<&FetchAchievementResponse::Achievement>(),
    });
    return table;
}

MemberTable const& CollectAchievementsRequest::Members()
{
    // The JSON name is given here because it differs from the member's name in its first letter.
    static auto const table = MemberTable::Of<CollectAchievementsRequest>({
        Field<&CollectAchievementsRequest::AchievementTypes>().Json("achievementTypes"),
    });
    return table;
}

MemberTable const& CollectAchievementsResponse::Members()
{
    static auto const table = MemberTable::Of<CollectAchievementsResponse>({
        Field<&CollectAchievementsResponse::CollectedAchievements>(),
    });
    return table;
}

// The id is part of the key, so user 42 gets achievements_42 and the lists of several users lie
// side by side in one cache.
std::string GetAchievementsKey(int64_t userId) { return "achievements_" + std::to_string(userId); }

std::string PathOf(int64_t userId) { return "achievements/v1/user_achievements/" + std::to_string(userId); }

// The pointer leads into the vector, so it is valid only until the vector grows or goes away. It
// is null when no entry has the type.
Achievement* FindType(std::vector<Achievement>& achievements, AchievementType type)
{
    auto const found = std::ranges::find(achievements, type, &Achievement::Type);
    return found == achievements.end() ? nullptr : &*found;
}

Task<Result<UserAchievementsPtr>> FetchAll(int64_t userId)
{
    auto const all = co_await APIRequest::GetPG(PathOf(userId)).Do<FetchAllAchievementsResponse>();
    if (all.HasError())
        co_return Error::AchievementFetchAchievements()->Wrap(all.Error());
    // One achievement without levels turns the whole answer into an error, so callers of a
    // successful fetch can count on at least one level in each.
    if (std::ranges::any_of(all.Value().Achievements, [](auto const& it) { return it.Levels.empty(); }))
        co_return Error::AchievementFetchAchievementsNoLevels();
    co_return Result<UserAchievementsPtr>(
        std::make_shared<FetchAllAchievementsResponse>(all.Value()), all.StatusCode());
}

}

Task<Result<UserAchievementsPtr>> AchievementsAPI::GetUserAchievements(int64_t userId, bool forceRefresh)
{
    if (!_session.Data().IsValid())
        return Task<Result<UserAchievementsPtr>>::FromValue(Error::InvalidSession());
    auto const key = GetAchievementsKey(userId);
    auto& cache = _state->ByUser;
    // The id is captured by value because the loader may still be needed after this method has
    // returned.
    return cache.Get(key, [userId] { return FetchAll(userId); }, forceRefresh);
}

Task<Result<Achievement>> AchievementsAPI::GetUserAchievement(AchievementType type, int64_t userId, bool forceRefresh)
{
    if (!_session.Data().IsValid())
        co_return Error::InvalidSession();
    // Held across the request, so the answer goes into the state it was asked for, even if another
    // user has signed in meanwhile.
    auto const state = _state.Hold();
    auto const key = GetAchievementsKey(userId);
    // A cached list that lacks the type doesn't end the search: the request below is sent as it is
    // without a list.
    if (auto const all = state->ByUser.GetNoFetch(key); all && !forceRefresh) {
        if (auto const cached = FindType(all->Achievements, type))
            co_return *cached;
    }

    auto const answer =
        co_await APIRequest::GetPG(PathOf(userId) + "/type/" + EnumText(type)).Do<FetchAchievementResponse>();
    if (answer.HasError())
        co_return answer.Error();
    auto const& achievement = answer.Value().Achievement;
    if (achievement.Levels.empty())
        co_return Error::AchievementFetchAchievementsNoLevels();
    // Looked up again, since the list may have been replaced or dropped during the request.
    // Without a list nothing is stored, because a list with just this achievement would pass for
    // the complete one.
    if (auto const all = state->ByUser.GetNoFetch(key)) {
        if (auto const cached = FindType(all->Achievements, type))
            *cached = achievement;
        else
            all->Achievements.push_back(achievement);
        state->ByUser.Put(key, all);
    }
    co_return achievement;
}

Task<Result<std::vector<Achievement>>> AchievementsAPI::GetUncollectedAchievements(int64_t userId, bool forceRefresh)
{
    auto const all = co_await GetUserAchievements(userId, forceRefresh);
    if (all.HasError())
        co_return all.Error();
    // This must be a copy. Erasing from the cached list itself would take the collected
    // achievements away from all who share it.
    auto uncollected = all.Value()->Achievements;
    std::erase_if(uncollected, [](auto const& it) { return !it.HasUncollectedLevels(); });
    co_return uncollected;
}

Task<Result<bool>> AchievementsAPI::HasUncollected(int64_t userId, bool forceRefresh)
{
    auto const uncollected = co_await GetUncollectedAchievements(userId, forceRefresh);
    co_return uncollected.Convert([](auto const& achievements) { return !achievements.empty(); });
}

// The types are taken by value, because the coroutine can outlive the caller's argument.
Task<Result<std::vector<Achievement>>> AchievementsAPI::CollectAchievements(
    std::vector<AchievementType> types, int64_t userId)
{
    if (!_session.Data().IsValid())
        co_return Error::InvalidSession();
    CollectAchievementsRequest request;
    for (auto const type : types)
        request.AchievementTypes.push_back(EnumText(type));
    auto const state = _state.Hold();
    auto const answer =
        co_await APIRequest::PostPG(PathOf(userId) + "/collect").SetBodyJSON(request).Do<CollectAchievementsResponse>();
    if (answer.HasError())
        co_return answer.Error();

    auto const& collected = answer.Value().CollectedAchievements;
    auto const key = GetAchievementsKey(userId);
    // Only types that the cached list already has are overwritten. Unlike in GetUserAchievement,
    // others aren't appended.
    if (auto const all = state->ByUser.GetNoFetch(key)) {
        for (auto const& achievement : collected) {
            if (auto const cached = FindType(all->Achievements, achievement.Type))
                *cached = achievement;
        }
        state->ByUser.Put(key, all);
    }
    // If the user has changed during the request, listeners aren't told, but the caller still gets
    // the collected achievements.
    if (state.IsCurrent())
        OnAchievementsUpdated();
    co_return collected;
}

Task<Result<Achievement>> AchievementsAPI::CollectAchievement(Achievement achievement, int64_t userId)
{
    std::vector const types{achievement.Type};
    auto collected = co_await CollectAchievements(types, userId);
    if (collected.HasError())
        co_return collected.Error();
    // The collection has already succeeded and updated the cache here, so the error below only
    // says that the answer didn't contain this type.
    if (auto const found = FindType(collected.Value(), achievement.Type))
        co_return *found;
    co_return Error::AchievementCollectedNotFound();
}

}
