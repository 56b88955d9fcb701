#include "Lark/Handicaps/Screens/Own/HandicapOverlay.h"

#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Screens/Own/HandicapInput.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Handicaps {

using namespace Stage;

void HandicapOverlay::Open()
{
    auto const overlay = OpenOverlay<HandicapOverlay>("UI/Overlays/HandicapOverlay");
    overlay->_hcpInput->Setup([overlay] { overlay->OnClick_Close(); });
    overlay->_hcpInput->Select();
    overlay->SlideIn();
}

void HandicapOverlay::OnClosed() { _hcpInput->KeepTyped(); }

MemberTable const& HandicapOverlay::Members()
{
    static auto const table = MemberTable::Of<HandicapOverlay, HandicapSheet>({
        Field<&HandicapOverlay::_hcpInput>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<HandicapOverlay>("HandicapOverlay");

}
