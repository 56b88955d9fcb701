#pragma once

#include "Core/Event.h"

namespace Lark::Storage {

// Raised on the UI thread when stored data couldn't be read. It is kept aside, and what the golfer entered may be missing.
Event<>& OnDamage();
void ReportDamage(); // From any thread.

// Raised on the UI thread when the phone keeps refusing what Lark writes, though it isn't full. What is entered now lasts
// only as long as the program.
Event<>& OnRefusal();
void ReportRefusal();

}
