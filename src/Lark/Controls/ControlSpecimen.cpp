/*
 * Opens sample popups with fixed texts: Members offers two click handlers to the template, and
 * each passes its texts straight to the popup's static Open.
 */
#include "Lark/Controls/ControlSpecimen.h"

#include "Lark/Controls/ConfirmationPopup.h"
#include "Lark/Controls/OkPopup.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

void ControlSpecimen::OnClick_OkPopup()
{
    OkPopup::Open(
        "Scorecard sent", "Your club has it now. It counts for your handicap as soon as the marker has signed it.");
}

// The flag comes with the click, so that one handler serves both forms of the popup.
void ControlSpecimen::OnClick_Confirmation(bool isFullscreen)
{
    ConfirmationPopup::Open("End the round?", "All 18 holes are in. You can still change scores afterwards.",
        "End round", "Keep playing", {}, isFullscreen);
}

MemberTable const& ControlSpecimen::Members()
{
    // Templates refer to handlers by these names, so renaming one means changing the pages that
    // use it.
    static auto const table = MemberTable::Of<ControlSpecimen>({
        Handler<&ControlSpecimen::OnClick_OkPopup>("OnClick_OkPopup"),
        Handler<&ControlSpecimen::OnClick_Confirmation>("OnClick_Confirmation"),
    });
    return table;
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<ControlSpecimen>("ControlSpecimen");

}
