#include "Lark/Handicaps/Screens/WHSErrorPopups.h"

#include "Lark/Shell/Prompts/PopupManager.h"

namespace Lark::Handicaps {

using namespace Stage;
using Shell::PopupManager;

void WHSErrorPopups::ShowErrorPopup(ErrorPtr const& error)
{
    if (!error)
        return;
    if (error->CompareTo(Error::WHSRoundTooOld()) || error->CompareTo(Error::WHSRoundTooOldLegacy()))
        PopupManager::Show("HCPRoundTooOld");
    else if (error->CompareTo(Error::WHSRoundTooOften()) || error->CompareTo(Error::WHSRoundTooOftenLegacy()))
        PopupManager::Show("HCPRoundTooOften");
    else
        PopupManager::Error(error);
}

}
