/*
 * Fills a sheet from the current theme and slides it in: a title, a text and a row for each rule.
 * The rows are made from a template node.
 */
#include "Lark/Handicaps/Screens/Rounds/WHSRoundInfo.h"

#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {

using namespace Stage;

void WHSRoundInfo::Open()
{
    auto const& theme = Whs().Theme();
    auto const sheet = OpenOverlay<WHSRoundInfo>("UI/Views/WHSRoundInfo");
    sheet->_title->SetTerm(theme.RoundInfoTitleKey);
    sheet->_info->SetTerm(theme.RoundInfoTextKey);
    // If the sheet is reused, the rows of its last opening would otherwise stay among the new
    // ones.
    PoolingSystem::ReleaseChildren(sheet->_rulesContainer.Get());
    for (auto const& term : theme.RoundInfoRules) {
        auto const rule = PoolingExtensions::AddChildren(sheet->_rulesContainer.Get(), sheet->_ruleTemplate.Get());
        // The template must have a child named Text with a Label on it.
        rule->Find("Text")->GetComponent<Label>()->SetTerm(term);
    }
    sheet->SlideIn();
}

MemberTable const& WHSRoundInfo::Members()
{
    static auto const table = MemberTable::Of<WHSRoundInfo, HandicapSheet>({
        Field<&WHSRoundInfo::_title>(),
        Field<&WHSRoundInfo::_info>(),
        Field<&WHSRoundInfo::_ruleTemplate>(),
        Field<&WHSRoundInfo::_rulesContainer>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<WHSRoundInfo>("WHSRoundInfo");

}
