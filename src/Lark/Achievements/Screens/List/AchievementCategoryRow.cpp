/*
 * Builds the cards of one category and decides which of them are seen. Setup makes a card for each
 * achievement that this viewer may see, and Filter then switches those cards on and off without
 * rebuilding them. Filter has to follow each Setup, because it alone sets the count and the note
 * for an empty row.
 */
#include "Lark/Achievements/Screens/List/AchievementCategoryRow.h"

#include <algorithm>
#include <cstdint>

#include "Core/Format.h"
#include "Lark/Achievements/Screens/AchievementScreens.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Achievements {

using namespace Stage;

namespace {

// An achievement with an unlocked level but none collected passes all three filters. Once a level
// is collected, it no longer passes Locked.
bool Passes(Achievement const& achievement, AchiFilters filter)
{
    if (filter == AchiFilters::Collected)
        return achievement.HasUnlockedLevels() || achievement.HasCollectedLevels();
    return filter == AchiFilters::All || !achievement.HasCollectedLevels();
}

}

void AchievementCategoryRow::Setup(
    std::vector<Achievement> const& achievements, bool isCurrentUser, AchievementCardElement::Callback const& onClick)
{
    PoolingSystem::Release(_achievementCards, /*clearList=*/true);
    _isCurrentUser = isCurrentUser;
    _titleText->SetText(achievements.front().GetLocalizedCategory());
    for (auto const& achievement : achievements) {
        // Without an unlocked level, a hidden achievement gets no card, and another golfer's gets
        // none either. This can skip the whole list and leave a row with a title but no cards.
        if (!achievement.HasUnlockedLevels() && (achievement.IsHidden || !isCurrentUser))
            continue;
        _achievementCards.push_back(AddCopy(_achievementCardsContainer, _achievementCardElement));
        _achievementCards.back()->Setup(achievement, isCurrentUser, onClick);
    }
}

void AchievementCategoryRow::Filter(AchiFilters filter)
{
    int64_t collected = 0;
    int64_t total = 0;
    bool showsAny = false;
    for (auto const& card : _achievementCards) {
        bool const isShown = Passes(card->GetAchievement(), filter);
        card->GetNode()->SetActive(isShown);
        if (!isShown)
            continue;
        showsAny = true;
        // Counts levels, not cards, and only on the cards that pass. Two shown cards with 3 and 1
        // levels, of which 2 and 0 are collected, give "2/4".
        total += std::ssize(card->GetAchievement().Levels);
        collected += std::ranges::count_if(card->GetAchievement().Levels, &AchievementLevel::IsCollected);
    }
    _noAchiNotationContainer->SetActive(!showsAny);
    // The count stays blank for other golfers and for a row with nothing to show.
    _earnedCountText->SetText(showsAny && _isCurrentUser ? Format::Text("{0}/{1}", collected, total) : "");
}

MemberTable const& AchievementCategoryRow::Members()
{
    static auto const table = MemberTable::Of<AchievementCategoryRow>({
        Field<&AchievementCategoryRow::_achievementCardElement>(),
        Field<&AchievementCategoryRow::_achievementCardsContainer>(),
        Field<&AchievementCategoryRow::_titleText>(),
        Field<&AchievementCategoryRow::_earnedCountText>(),
        Field<&AchievementCategoryRow::_noAchiNotationContainer>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<AchievementCategoryRow>("AchievementCategoryRow");

}
