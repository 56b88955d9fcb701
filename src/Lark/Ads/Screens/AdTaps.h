#pragma once

#include "Core/Task.h"

namespace Lark::Ads {

// False while a tap is probably meant for something else: in a drag, or just after a view or an ad over the whole screen
// has opened.
bool AcceptsAdTaps();

// For an ad that has just covered what the golfer was about to tap. The ad is only told apart by its address.
Task<> RefuseFirstAdTaps(void const* ad);

}
