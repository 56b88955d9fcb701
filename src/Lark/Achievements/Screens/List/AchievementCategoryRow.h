/*
 * Declares the row that owns the cards of one category, and the filters that can be applied to
 * them. Setup fills it and Filter narrows it.
 */
#pragma once

#include <vector>

#include "Lark/Achievements/Model/Achievement.h"
#include "Lark/Achievements/Screens/List/AchievementCardElement.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Achievements {

// The order matters: AchievementsView casts the chosen index straight to this type, so 0 is All, 1
// Collected and 2 Locked.
enum class AchiFilters { All, Collected, Locked };

// The cards of one category: UI/Achievements/CategoryRow.
class AchievementCategoryRow final : public Stage::Component {
public:
    static MemberTable const& Members();

    // There is at least one achievement.
    void Setup(std::vector<Achievement> const& achievements, bool isCurrentUser,
        AchievementCardElement::Callback const& onClick);
    void Filter(AchiFilters filter);

private:
    Handle<AchievementCardElement> _achievementCardElement;
    Handle<Stage::Node> _achievementCardsContainer;
    Handle<Stage::Label> _titleText;
    Handle<Stage::Label> _earnedCountText;
    Handle<Stage::Node> _noAchiNotationContainer;

    // Includes the cards that the filter has switched off.
    std::vector<Handle<AchievementCardElement>> _achievementCards;
    // Kept from Setup, as Filter needs it for the count.
    bool _isCurrentUser = false;
};

}
