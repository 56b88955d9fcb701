/*
 * Fills the pager at the head of the list: some chosen achievements first, and the overview as the
 * last page. ChooseLatest picks the achievements, and Setup makes a page, a pair of colours and a
 * title for each. These three run in parallel by position, so the overview's colours and title
 * have to be added last, as its page is. The page count is refreshed only after the pages exist.
 */
#include "Lark/Achievements/Screens/List/LatestAchievementPages.h"

#include <algorithm>
#include <optional>

#include "Lark/Achievements/Model/AchievementsData.h"
#include "Lark/Achievements/Screens/AchievementScreens.h"
#include "Lark/Achievements/Screens/List/AchievementViewLatestElement.h"
#include "Lark/Achievements/Screens/List/AchievementsOverviewElement.h"
#include "Lark/Controls/Tabs/PagingFollowers.h"
#include "Lark/Controls/Tabs/UIPagingComponent.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Achievements {

using namespace Stage;
using Texts::ScriptLocalization::Get;

namespace {

// Needs at least one level, as the maximum of an empty range is undefined. ChooseLatest ensures
// this by first dropping achievements without an unlocked level. A level with no unlock time
// compares lower than any that has one.
std::optional<DateTime> LatestUnlock(Achievement const& achievement)
{
    return std::ranges::max(achievement.Levels, {}, &AchievementLevel::UnlockedAt).UnlockedAt;
}

}

void LatestAchievementPages::Setup(
    FetchAllAchievementsResponse const& all, bool isCurrentUser, std::function<void(Achievement const&)> const& onClick)
{
    Clear();
    std::vector<Controls::UiPagingColorChanger::Colors> colors;
    for (auto const& achievement : ChooseLatest(all.Achievements, isCurrentUser)) {
        _latestElements.push_back(AddCopy(_latestContainer, _latestElement));
        // Captures by value: the chosen list is gone after this loop, but the page can be tapped
        // much later.
        _latestElements.back()->Setup(achievement, isCurrentUser, [=] { onClick(achievement); });
        auto const gradient = AchievementsData::Packaged().GetCategoryGradient(achievement.Category);
        colors.push_back({gradient.Evaluate(0), gradient.Evaluate(1)});
    }
    // Comes after the copies are added, because the overview moves itself behind its siblings.
    _achievementsOverviewElement->Setup(all);
    colors.push_back({_overviewTopColor, _overviewBottomColor});
    _achievementsPagingColorChanger->SetColors(std::move(colors));
    _pagingComponent->RefreshPageCount();
    // With the overview alone there is nothing to page through.
    _pageIndicatorHolder->SetActive(!_latestElements.empty());

    // Two latest pages give the titles LatestPlural, LatestPlural, Overview; a single one gives
    // Latest, Overview.
    std::vector texts(_latestElements.size(), Get(_latestElements.size() > 1 ? "LatestPlural" : "Latest"));
    texts.push_back(Get("Overview"));
    _achievementsPagingTextChanger->SetTexts(std::move(texts));
}

// All that wait to be collected, and then the newest others up to the minimum.
std::vector<Achievement> LatestAchievementPages::ChooseLatest(
    std::vector<Achievement> achievements, bool isCurrentUser) const
{
    std::vector<Achievement> chosen;
    if (isCurrentUser)
        std::ranges::copy_if(achievements, std::back_inserter(chosen), &Achievement::HasUncollectedLevels);
    // What remains may fill up the list: achievements with an unlocked level and, for the
    // signed-in golfer, also a collected one.
    std::erase_if(achievements,
        [&](Achievement const& it) { return !it.HasUnlockedLevels() || (isCurrentUser && !it.HasCollectedLevels()); });
    // Newest first; those with equal times keep the order they came in.
    std::ranges::stable_sort(achievements, std::greater(), LatestUnlock);
    for (auto const& achievement : achievements) {
        // The minimum limits only this filling up. With a minimum of 3, two waiting achievements
        // get one more, while five waiting ones all stay and get none.
        if (std::ssize(chosen) < _minimumShowLatestCount)
            chosen.push_back(achievement);
    }
    return chosen;
}

void LatestAchievementPages::Clear() { PoolingSystem::Release(_latestElements, /*clearList=*/true); }

int LatestAchievementPages::Page() const { return _pagingComponent->CurrentPage; }

void LatestAchievementPages::SetPage(int page)
{
    // The remembered page may no longer exist after a reload: page 4 of what are now 3 pages
    // becomes page 2, the last.
    _pagingComponent->SetPage(std::min(page, _pagingComponent->PageCount() - 1));
}

MemberTable const& LatestAchievementPages::Members()
{
    static auto const table = MemberTable::Of<LatestAchievementPages>({
        Field<&LatestAchievementPages::_pagingComponent>(),
        Field<&LatestAchievementPages::_achievementsPagingColorChanger>(),
        Field<&LatestAchievementPages::_achievementsPagingTextChanger>(),
        Field<&LatestAchievementPages::_latestElement>(),
        Field<&LatestAchievementPages::_latestContainer>(),
        Field<&LatestAchievementPages::_pageIndicatorHolder>(),
        Field<&LatestAchievementPages::_achievementsOverviewElement>(),
        Field<&LatestAchievementPages::_overviewTopColor>(),
        Field<&LatestAchievementPages::_overviewBottomColor>(),
        Field<&LatestAchievementPages::_minimumShowLatestCount>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<LatestAchievementPages>("LatestAchievementPages");

}
