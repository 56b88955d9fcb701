/*
 * Creates the plain lifecycle object; its events are raised from outside.
 */
#include "Device/Lifecycle.h"

namespace Lark::Device {

std::unique_ptr<Lifecycle> Lifecycle::Create() { return std::make_unique<Lifecycle>(); }

}
