#pragma once

#include "Core/Event.h"

#include <functional>
#include <string>
#include <string_view>

namespace Lark::Stage {

// Texts by term. The localisation of the application answers; without one a term shows itself.
namespace Terms {

std::string Get(std::string_view term); // Empty for an empty term.
void SetLookup(std::function<std::string(std::string_view term)> lookup);
// Raise it when the language, and with it the answers, are others.
extern Event<> OnLanguageChanged;

}

}
