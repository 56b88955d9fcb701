#pragma once

#include "Core/Result.h"
#include "Core/Task.h"

namespace Lark::Handicaps {

namespace WHSErrorPopups {

// Explains the two refusals of a round for its date; any other error gets the usual popup. Null shows nothing.
void ShowErrorPopup(ErrorPtr const& error);
// The same while the round is still open: after the two refusals, it can end without counting. True for who wants that.
Task<bool> OfferEndWithoutHandicap(ErrorPtr error);

}

}
