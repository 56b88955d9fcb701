/*
 * Fills a card with a change of handicap index: the old and new values, the change, and sometimes
 * the progress towards a goal. Setup writes the general part first, then decides whether the goal
 * part is shown and fills it only in that case. The same code serves both sides, which differ in
 * background and in when the goal appears.
 */
#include "Lark/Handicaps/Screens/Goal/HCPUpdateCard.h"

#include "Core/Format.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {

using namespace Stage;
using Texts::ScriptLocalization::Get;

void HCPUpdateCard::Setup(Statistics::HandicapUpdate const& update, Side side)
{
    auto const textOf = [](float hcp) { return Handicap::HcpToUserString(hcp, "N1"); };
    // The front keeps "day" even when the goal is achieved.
    _bgImage->SetPicture(side == Side::Back && update.GoalAchieved ? "gold" : "day");
    _titleText->SetTerm(update.GoalAchieved ? "HCPUpdateCard_GoalAchieved_Title" : "HCPUpdateCard_Title");
    _hcpValueText->SetText(textOf(update.NewHcp));
    _hcpBeforeText->SetText(textOf(update.OldHcp));
    _hcpAfterText->SetText(textOf(update.NewHcp));
    _hcpChangeText->SetText(update.ChangeText());
    _arrow->SetIcon(update.HasRisen() ? "arrow_upward" : "arrow_downward");
    // The text is set in either case, but is visible only for an achieved goal.
    _subtitleText->GetNode()->SetActive(update.GoalAchieved);
    _subtitleText->SetText(update.GoalText());

    // The back shows a goal as soon as it has a range, the front only once it is achieved.
    // HasGoalRange is required for both, because the start and target are dereferenced below
    // without another check.
    bool const showsGoal = update.HasGoalRange() && (side == Side::Back || update.GoalAchieved);
    _goalLayoutElement->SetActive(showsGoal);
    // The goal texts and the bar keep their former contents here, behind the inactive layout node.
    if (!showsGoal)
        return;
    // An achieved goal counts as full, whatever GoalProgress would return.
    auto const progress = update.GoalAchieved ? 1 : update.GoalProgress();
    _goalStartText->SetText(textOf(*update.Goal->StartProgress));
    _goalTargetText->SetText(Get("Goal") + " " + textOf(*update.Goal->CustomTargetValue));
    // The bar takes the fraction and the text takes the percentage: 0.5 is shown as "50%".
    _goalPercentageText->SetText(Format::Text("{0:0}%", 100 * progress));
    _milestoneProgressBar->SetValue(progress);
}

MemberTable const& HCPUpdateCard::Members()
{
    static auto const table = MemberTable::Of<HCPUpdateCard>({
        Field<&HCPUpdateCard::_captureRt>(),
        Field<&HCPUpdateCard::_bgImage>(),
        Field<&HCPUpdateCard::_titleText>(),
        Field<&HCPUpdateCard::_subtitleText>(),
        Field<&HCPUpdateCard::_hcpValueText>(),
        Field<&HCPUpdateCard::_hcpChangeText>(),
        Field<&HCPUpdateCard::_hcpBeforeText>(),
        Field<&HCPUpdateCard::_hcpAfterText>(),
        Field<&HCPUpdateCard::_arrow>(),
        Field<&HCPUpdateCard::_goalLayoutElement>(),
        Field<&HCPUpdateCard::_goalPercentageText>(),
        Field<&HCPUpdateCard::_goalStartText>(),
        Field<&HCPUpdateCard::_goalTargetText>(),
        Field<&HCPUpdateCard::_milestoneProgressBar>(),
    });
    return table;
}

// Runs during static initialisation and registers the class under this name. Nothing else here
// uses the variable.
static auto const Registered = ComponentType::Add<HCPUpdateCard>("HCPUpdateCard");

}
