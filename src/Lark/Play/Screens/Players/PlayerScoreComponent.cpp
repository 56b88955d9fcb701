/*
 * Shows a score as a badge, splitting a match standing into its number and an arrow. Other scores
 * are shown as they come, without the arrow.
 */
#include "Lark/Play/Screens/Players/PlayerScoreComponent.h"

#include <string>

#include "Lark/Texts/OutsideText.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Play {

void PlayerScoreComponent::Setup(std::string_view score, std::optional<Stage::Color> customColor)
{
    GetNode()->SetActive(!score.empty());
    _scoreBackground->SetColor(customColor.value_or(_defaultColor));

    // "2U" gives the lead "2" and the trend "U". For "72" no other character is found, so the lead
    // is the whole text and the trend is empty. "-3" has an empty lead and "2UP" a longer trend,
    // so both stay plain text.
    auto const lead = score.substr(0, score.find_first_not_of("0123456789"));
    auto const trend = score.substr(lead.size());
    bool const hasTrend = !lead.empty() && (trend == "U" || trend == "D");
    _score->SetText(Texts::Outside(std::string(hasTrend ? lead : score)));
    _trendIcon->GetNode()->SetActive(hasTrend);
    _trendIcon->SetIcon(trend == "U" ? "arrow_upward" : "arrow_downward");
}

MemberTable const& PlayerScoreComponent::Members()
{
    static auto const table = MemberTable::Of<PlayerScoreComponent>({
        Field<&PlayerScoreComponent::_score>(),
        Field<&PlayerScoreComponent::_scoreBackground>(),
        Field<&PlayerScoreComponent::_trendIcon>(),
        Field<&PlayerScoreComponent::_defaultColor>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<PlayerScoreComponent>("PlayerScoreComponent");

}
