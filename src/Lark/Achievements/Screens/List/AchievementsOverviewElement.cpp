/*
 * Sums up a golfer's achievements as a count, a ranking and a dial. Setup fills in the numbers and
 * puts the dial in its reset state, and OnPageChanged plays the dial when the golfer reaches this
 * page and resets it when they leave. This relies on the page being the last one, which Setup
 * arranges by moving its node behind its siblings.
 */
#include "Lark/Achievements/Screens/List/AchievementsOverviewElement.h"

#include <algorithm>
#include <utility>

#include "Core/Format.h"
#include "Core/MathUtils.h"
#include "Lark/Achievements/Screens/Effects/RoundDialWithPercentageText.h"
#include "Lark/Controls/Tabs/UIPagingComponent.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Achievements {

using namespace Stage;
using Texts::ScriptLocalization::Get;

void AchievementsOverviewElement::Setup(FetchAllAchievementsResponse const& all)
{
    int collected = 0;
    int total = 0;
    // Counts levels, not achievements: one with 2 of 3 levels collected and another with 0 of 4
    // give "2/7".
    for (auto const& achievement : all.Achievements) {
        collected += int(std::ranges::count_if(achievement.Levels, &AchievementLevel::IsCollected));
        total += int(achievement.Levels.size());
    }
    _collectedCountText->SetText(Format::Text("{0}/{1}", collected, total));
    // With nothing collected the ranking is hidden, and the text below says so instead.
    _topRanking->SetActive(collected > 0);
    // A missing rank shows as "--" in place of the number.
    _topRankingText->SetText(
        Get("Achievement_TopRanking", "Top {0}%", all.Rank ? MathUtils::ToSmallPercentage(*all.Rank) : "--"));
    _rankAmongUsersText->SetText(
        Get(collected > 0 ? "Achievement_RankingAmongUsers" : "Achievement_NoAchievementsCollected"));
    _dialWithPercentageText->Setup(collected, total);
    _dialWithPercentageText->PlayAnimation(/*reset=*/true);
    // Forgets the former page, so that the next change to the last page counts as an arrival and
    // plays the dial.
    _isOpen = false;
    GetNode()->SetAsLastSibling();
}

void AchievementsOverviewElement::OnPageChanged()
{
    bool const isOpen = _pager->IsLastPage();
    // Stores the new state and compares it with the old one, so moving between two other pages
    // does nothing. Arriving passes reset as false, leaving passes it as true.
    if (std::exchange(_isOpen, isOpen) != isOpen)
        _dialWithPercentageText->PlayAnimation(/*reset=*/!isOpen);
}

MemberTable const& AchievementsOverviewElement::Members()
{
    static auto const table = MemberTable::Of<AchievementsOverviewElement>({
        Field<&AchievementsOverviewElement::_pager>(),
        Field<&AchievementsOverviewElement::_collectedCountText>(),
        Field<&AchievementsOverviewElement::_topRanking>(),
        Field<&AchievementsOverviewElement::_topRankingText>(),
        Field<&AchievementsOverviewElement::_rankAmongUsersText>(),
        Field<&AchievementsOverviewElement::_dialWithPercentageText>(),
        Handler<&AchievementsOverviewElement::OnPageChanged>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<AchievementsOverviewElement>("AchievementsOverviewElement");

}
