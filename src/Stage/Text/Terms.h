#pragma once

#include "Core/Event.h"

#include <functional>
#include <string>
#include <string_view>

namespace Lark::Stage {

// Translates terms through the application's localisation. Without one, a term is shown as it is.
namespace Terms {

std::string Get(std::string_view term); // Empty for an empty term.
void SetLookup(std::function<std::string(std::string_view term)> lookup);
// Raise it when the language has changed.
extern Event<> OnLanguageChanged;

}

}
