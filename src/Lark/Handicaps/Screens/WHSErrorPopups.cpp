/*
 * Sorts the errors of a round into refusals for its date, which have texts of their own, and the
 * rest, which go to the general error popup. Both functions share one lookup: the first just
 * informs, the second asks and hands back the answer.
 */
#include "Lark/Handicaps/Screens/WHSErrorPopups.h"

#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Handicaps {

using namespace Stage;
using Shell::PopupManager;

namespace {

// The preset that explains why a round is refused for its date; none for other errors.
char const* FindPreset(Error const& error)
{
    if (error.CompareTo(Error::WHSRoundTooOld()) || error.CompareTo(Error::WHSRoundTooOldLegacy()))
        return "HCPRoundTooOld";
    if (error.CompareTo(Error::WHSRoundTooOften()) || error.CompareTo(Error::WHSRoundTooOftenLegacy()))
        return "HCPRoundTooOften";
    return nullptr;
}

}

void WHSErrorPopups::ShowErrorPopup(ErrorPtr const& error)
{
    if (auto const* const preset = error ? FindPreset(*error) : nullptr)
        PopupManager::Show(preset);
    else
        PopupManager::Error(error);
}

Task<bool> WHSErrorPopups::OfferEndWithoutHandicap(ErrorPtr error)
{
    // Needs an error, unlike ShowErrorPopup, which accepts null.
    auto const* const preset = FindPreset(*error);
    if (!preset) {
        PopupManager::Error(error);
        co_return false;
    }
    using Texts::ScriptLocalization::Get;
    // The preset also names the texts: HCPRoundTooOld gives Popup_HCPRoundTooOld_Headline.
    auto const terms = "Popup_" + std::string(preset);
    co_return co_await PopupManager::Confirm(
        Get(terms + "_Headline"), Get(terms + "_Text"), Get("TurnOffAndEndRound"), Get("Popup_Cancel"));
}

}
