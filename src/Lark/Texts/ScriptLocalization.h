#pragma once

#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>

#include "Core/Error.h"
#include "Core/Format.h"

namespace Lark::Texts {

// Every text that a person sees, by its term, in the language of the application. To add one, write a line into the
// table of your feature in resources/languages.
//
//     ScriptLocalization::Get("Individual")
//     ScriptLocalization::Get("Round_Number", "ROUND {0}", number)
//
// A text that has been looked up stays the same until the language changes, whatever default comes later.
namespace ScriptLocalization {

// The English text when the language has none, and the term itself when nobody has written one.
std::string Get(std::string_view term);

// None when the language has no text.
std::optional<std::string> Find(std::string_view term);

// The text as it stands when the arguments don't fit its places.
std::string InjectArgs(std::string_view text, std::initializer_list<Format::Argument> arguments);

std::string GetWithArgs(
    std::string_view term, std::string_view defaultValue, std::initializer_list<Format::Argument> arguments);

template<typename... Args>
std::string Get(std::string_view term, std::string_view defaultValue, Args const&... args)
{
    return GetWithArgs(term, defaultValue, {Format::Argument(args)...});
}

bool HasLocalization(ErrorPtr const& error);
// "Error_Code-400_Sub-1010"; none for errors that are only told apart by their message.
std::optional<std::string> GenerateErrorContentLocKey(Error const& error);

// What a popup about an error says. The extra information is for those who will be asked about it.
std::string FormatTitle(ErrorPtr const& error);
std::string FormatMessage(ErrorPtr const& error, bool includeExtraInfo);

void ClearCache();
void ResetAll();

}

}
