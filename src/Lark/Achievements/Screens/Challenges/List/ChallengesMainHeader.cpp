/*
 * Sizes and fills the large head above the challenge list. Values come in through SetData and
 * SetActiveTab, while taps on the tabs go out through TabChanged.
 */
#include "Lark/Achievements/Screens/Challenges/List/ChallengesMainHeader.h"

#include "Lark/Base/AppConfig.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Tabs/TabComponents.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Display/StatusBar.h"
#include "Lark/Shell/Navigation/URL.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Achievements {

using namespace Stage;

void ChallengesMainHeader::OnEnable()
{
    auto const canvas = Shell::AppCanvas::Instance();
    // The status bar's height is added on each enable, so a bar of 60 gives 810; without a canvas
    // it stays 750.
    GetNode()->SetHeight(750 + (canvas ? canvas->GetStatusBar()->Height() : 0));
}

void ChallengesMainHeader::SetData(int joined, int past)
{
    _joined->SetText(std::to_string(joined));
    _completed->SetText(std::to_string(past));
}

// The enum value doubles as the tab index, so Active must stay 0 and Past 1, in the order of the
// tabs.
void ChallengesMainHeader::SetActiveTab(ChallengeListType listType) { _tab->SetActiveTab(int(listType)); }

void ChallengesMainHeader::OnClick_OpenInfo()
{
    Shell::URL::Open(Services::Need<AppConfig>().LinkSettings.ProductSite + "/challenges");
}

MemberTable const& ChallengesMainHeader::Members()
{
    static auto const table = MemberTable::Of<ChallengesMainHeader>({
        Field<&ChallengesMainHeader::_joined>(),
        Field<&ChallengesMainHeader::_completed>(),
        Field<&ChallengesMainHeader::_tab>(),
        Handler<&ChallengesMainHeader::OnTabChanged>(),
        Handler<&ChallengesMainHeader::OnClick_OpenInfo>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ChallengesMainHeader>("ChallengesMainHeader");

}
