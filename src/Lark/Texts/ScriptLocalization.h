#pragma once

#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>

#include "Core/Error.h"
#include "Core/Format.h"

namespace Lark::Texts {

// Looks up user-visible texts by term, in the application's language. To add one, add a line to your feature's table in
// resources/languages.
//
//     ScriptLocalization::Get("Individual")
//     ScriptLocalization::Get("Round_Number", "ROUND {0}", number)
//
// A text is cached at its first lookup until the language changes, even if a later lookup passes another default.
namespace ScriptLocalization {

// The English text when the language has none, and the term itself when nobody has written one.
std::string Get(std::string_view term);

// Nullopt when the language has no text.
std::optional<std::string> Find(std::string_view term);

// Returns the text unchanged if the arguments don't match its placeholders.
std::string InjectArgs(std::string_view text, std::initializer_list<Format::Argument> arguments);

std::string GetWithArgs(
    std::string_view term, std::string_view defaultValue, std::initializer_list<Format::Argument> arguments);

template<typename... Args>
std::string Get(std::string_view term, std::string_view defaultValue, Args const&... args)
{
    return GetWithArgs(term, defaultValue, {Format::Argument(args)...});
}

bool HasLocalization(ErrorPtr const& error);
// "Error_Code-400_Sub-1010"; nullopt for errors that are only told apart by their message.
std::optional<std::string> GenerateErrorContentLocKey(Error const& error);

// The texts of a popup after a failed action: see Explain in FailureText.h. The extra information is for support staff.
std::string FormatTitle(ErrorPtr const& error);
std::string FormatMessage(ErrorPtr const& error, bool includeExtraInfo);

void ClearCache();
void ResetAll();

}

}
