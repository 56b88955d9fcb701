#include "Lark/Texts/ScriptLocalization.h"

#include <charconv>
#include <functional>
#include <unordered_map>

#include "Core/Log.h"
#include "Core/Text.h"
#include "Lark/Texts/FailureText.h"
#include "Lark/Texts/Languages.h"
#include "Stage/Text/Terms.h"

namespace Lark::Texts::ScriptLocalization {

namespace {

struct Hash : std::hash<std::string_view> {
    using is_transparent = void;
};

std::unordered_map<std::string, std::string, Hash, std::equal_to<>>& Memo()
{
    static std::unordered_map<std::string, std::string, Hash, std::equal_to<>> memo;
    return memo;
}

// Labels with terms ask here.
[[maybe_unused]] bool const AreLabelsConnected =
    (Stage::Terms::SetLookup([](std::string_view term) { return Get(term); }), true);

// Whether each place of the text has its argument and no brace stands alone.
bool FitsArguments(std::string_view text, size_t count)
{
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] != '{' && text[i] != '}')
            continue;
        if (i + 1 < text.size() && text[i + 1] == text[i]) {
            ++i;
            continue;
        }
        auto const end = text.find('}', i);
        size_t index = 0;
        auto const [rest, error] = std::from_chars(text.data() + i + 1, text.data() + text.size(), index);
        if (text[i] == '}' || end == std::string_view::npos || error != std::errc() || index >= count
            || (*rest != '}' && *rest != ':' && *rest != ','))
            return false;
        i = end;
    }
    return true;
}

}

std::optional<std::string> Find(std::string_view term)
{
    if (auto const found = Memo().find(term); found != Memo().end())
        return found->second;
    auto text = Languages::Find(term);
    if (text)
        Memo().emplace(term, *text);
    return text;
}

std::string Get(std::string_view term)
{
    if (auto text = Find(term))
        return *std::move(text);
    if (term.empty())
        return {};
    return Memo().emplace(term, Languages::FindEnglish(term).value_or(std::string(term))).first->second;
}

std::string InjectArgs(std::string_view text, std::initializer_list<Format::Argument> arguments)
{
    if (arguments.size() == 0 || !FitsArguments(text, arguments.size()))
        return std::string(text);
    return Format::TextOf(text, arguments);
}

std::string GetWithArgs(
    std::string_view term, std::string_view defaultValue, std::initializer_list<Format::Argument> arguments)
{
    if (term.empty())
        return std::string(defaultValue);
    if (auto const text = Find(term))
        return InjectArgs(*text, arguments);
    return InjectArgs(Memo().emplace(term, defaultValue).first->second, arguments);
}

bool HasLocalization(ErrorPtr const& error)
{
    auto const term = error ? GenerateErrorContentLocKey(*error) : std::nullopt;
    return term && Languages::Find(*term);
}

std::optional<std::string> GenerateErrorContentLocKey(Error const& error)
{
    if (error.Code >= 1) {
        auto term = "Error_Code-" + std::to_string(error.Code);
        if (error.SubCode > 0)
            term += "_Sub-" + std::to_string(error.SubCode);
        if (!Text::IsBlank(error.Actor))
            term += "_" + error.Actor;
        return term;
    }
    if (error.StatusCode >= 500)
        return "Error_Status-500";
    if (error.StatusCode == 403)
        return "Error_Status-403";
    return std::nullopt;
}

std::string FormatTitle(ErrorPtr const& error) { return Explain(error, FailedThing::Action).Title; }

std::string FormatMessage(ErrorPtr const& error, bool includeExtraInfo)
{
    std::string text;
    Error const* innermost = nullptr;
    if (error) {
        bool isFirstInner = true;
        for (auto const* const link : error->GetErrorChain()) {
            innermost = link;
            auto const explanation = ExplainAlone(*link, FailedThing::Action);
            if (explanation.Cause == FailureCause::Unknown || text.find(explanation.Text) != std::string::npos)
                continue;
            if (!text.empty()) {
                text += isFirstInner ? "\n\n<size=30><i>" : ":\n";
                isFirstInner = false;
            }
            text += explanation.Text;
        }
    }
    if (text.empty())
        text = Explain(error, FailedThing::Action).Text;
    if (!includeExtraInfo || !innermost)
        return text;

    if (innermost->Code < 1) {
        if (innermost->StatusCode < 1)
            return text;
        text += "\n\n<size=30>Status Code: " + std::to_string(innermost->StatusCode);
    } else {
        text += "<size=30>\n\nCode: " + std::to_string(innermost->Code);
        if (innermost->SubCode > 0)
            text += " SubCode: " + std::to_string(innermost->SubCode);
        else if (innermost->StatusCode > 0)
            text += " Status Code: " + std::to_string(innermost->StatusCode);
    }
    if (!Text::IsBlank(innermost->RequestId))
        text += "\n<size=25>" + innermost->RequestId;
    return text;
}

void ClearCache() { Memo().clear(); }

void ResetAll()
{
    Log::Info("ScriptLocalization::ResetAll");
    ClearCache();
}

}
