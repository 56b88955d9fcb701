/*
 * Turns a count and a total into a share for the ring and a percentage for the label. The
 * animation moves the ring alone, while the text shows the final percentage throughout.
 */
#include "Lark/Achievements/Screens/Effects/RoundDialWithPercentageText.h"

#include "Core/Format.h"
#include "Core/MathUtils.h"
#include "Lark/Achievements/Screens/Effects/RadialProgressController.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Achievements {

using namespace Stage;

void RoundDialWithPercentageText::Setup(int current, int total)
{
    if (total == 0)
        return;
    // Cast first, as integer division would cut 3 of 4 down to 0. This way the ring gets 0.75 and
    // the percentage helper gets 75.
    float const share = float(current) / float(total);
    _radialProgressController->SetProgress(share);
    // The mark has its own size tag, so it can differ from the number's size.
    _text->SetText(Format::Text("{0}<size={1}>%</size>", MathUtils::ToSmallPercentage(share * 100), _percentMarkSize));
}

void RoundDialWithPercentageText::PlayAnimation(bool reset) { _radialProgressController->PlayAnimation(reset); }

MemberTable const& RoundDialWithPercentageText::Members()
{
    static auto const table = MemberTable::Of<RoundDialWithPercentageText>({
        Field<&RoundDialWithPercentageText::_radialProgressController>(),
        Field<&RoundDialWithPercentageText::_text>(),
        Field<&RoundDialWithPercentageText::_percentMarkSize>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<RoundDialWithPercentageText>("RoundDialWithPercentageText");

}
