#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Error.h"

namespace Lark::Texts {

// The texts of all languages: resources/languages/*.csv, one table a feature, and what the server adds.
// A table has one term a line, with a column for each language code: "Term;en;de". A field that holds ";" or quotes
// stands in quotes. \n and \t are a line break and a tab.
namespace Languages {

// The codes, English first.
std::vector<std::string> const& All();

std::string const& Current();
// False for a language that there is none of. Labels follow at once.
bool SetCurrent(std::string_view code);

// None where the current language has no text for the term.
std::optional<std::string> Find(std::string_view term);
std::optional<std::string> FindEnglish(std::string_view term);

// Adds terms and replaces their texts; an empty field leaves a text as it is. An error changes nothing.
ErrorPtr Import(std::string_view table);

// Forgets everything imported and starts again in English.
void Reset();

}

}
