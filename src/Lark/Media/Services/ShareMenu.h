#pragma once

#include "Device/ShareSheet.h"

// Takes the place of the share sheet on a device without one: a menu that copies the text or link, or saves the files to
// the downloads folder.
namespace Lark::Media::ShareMenu {

Task<Result<Device::ShareResult>> Show(Device::ShareContent content);

}
