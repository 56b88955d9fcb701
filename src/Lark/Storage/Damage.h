#pragma once

#include "Core/Event.h"

namespace Lark::Storage {

// Raised on the UI thread when stored data couldn't be read. It is kept aside, and what the golfer entered may be missing.
Event<>& OnDamage();
void ReportDamage(); // From any thread.

}
