/*
 * Shows a notice before a handicap round is switched on and runs the caller's action once the
 * golfer accepts. TryOpen is the way in: it checks the stored opt-out, fills the overlay and
 * slides it in. While the overlay is enabled, the Hub's listeners know it as open.
 */
#include "Lark/Handicaps/Screens/Rounds/HandicapRoundToggleNotification.h"

#include <utility>

#include "Core/Hub.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Overlays/OverlayStatusMessage.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Storage/AppData.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {

using namespace Stage;

static constexpr char DisabledKey[] = "disablehcproundnotification";

bool HandicapRoundToggleNotification::TryOpen(std::function<void()> onAccept)
{
    // On this path onAccept is neither kept nor called.
    if (Services::Need<Storage::AppData>().Get<bool>(DisabledKey))
        return false;
    auto const notice = OpenOverlay<HandicapRoundToggleNotification>("UI/Elements/HandicapRoundToggleNotification");
    notice->_onAccept = std::move(onAccept);
    notice->_title->SetTerm(Whs().Theme().RoundToggleTitleKey);
    notice->_info->SetTerm(Whs().Theme().RoundToggleInfoKey);
    // Starts unticked, so opting out takes a deliberate tick each time.
    notice->_showNoMoreToggle->SetIsOn(false);
    notice->SlideIn();
    return true;
}

void HandicapRoundToggleNotification::OnEnable()
{
    Hub::Publish(Controls::OverlayStatusMessage{.Overlay = this, .IsOpen = true});
}

void HandicapRoundToggleNotification::OnDisable()
{
    Hub::Publish(Controls::OverlayStatusMessage{.Overlay = this, .IsOpen = false});
}

void HandicapRoundToggleNotification::OnClick_Accept()
{
    // The opt-out is stored on acceptance only, so a tick followed by a plain close has no effect.
    if (_showNoMoreToggle->IsOn())
        Services::Need<Storage::AppData>().Set(DisabledKey, true);
    OnClick_Close();
    // The member is emptied before the call, so a second tap can't run the action again. The test
    // is needed because calling an empty std::function throws.
    if (auto const onAccept = std::exchange(_onAccept, {}))
        onAccept();
}

MemberTable const& HandicapRoundToggleNotification::Members()
{
    static auto const table = MemberTable::Of<HandicapRoundToggleNotification, HandicapSheet>({
        Field<&HandicapRoundToggleNotification::_title>(),
        Field<&HandicapRoundToggleNotification::_info>(),
        Field<&HandicapRoundToggleNotification::_showNoMoreToggle>(),
        Handler<&HandicapRoundToggleNotification::OnClick_Accept>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<HandicapRoundToggleNotification>("HandicapRoundToggleNotification");

}
