/*
 * Builds the in-process clipboard, which starts empty; the caller owns it.
 */
#include "Device/Clipboard.h"

namespace Lark::Device {

std::unique_ptr<Clipboard> Clipboard::Create() { return std::make_unique<SimulatedClipboard>(); }

}
