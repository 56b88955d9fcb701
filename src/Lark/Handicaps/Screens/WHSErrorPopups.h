#pragma once

#include "Core/Result.h"

namespace Lark::Handicaps {

namespace WHSErrorPopups {

// Explains the two refusals of a round for its date; any other error gets the usual popup. Null shows nothing.
void ShowErrorPopup(ErrorPtr const& error);

}

}
