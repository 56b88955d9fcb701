#pragma once

#include <string_view>

#include "Lark/Shell/Prompts/UIPopup.h"

// The popups of resources/Popups.json. Their texts are terms, not yet translated.
namespace Lark::Shell::PopupPresets {

UIPopupPreset const* Find(std::string_view id); // Null if there is none.

}
