/*
 * Looks up route parameters a view requires, and writes all of them out as one line of text.
 */
#include "Lark/Shell/Navigation/ViewContext.h"

namespace Lark::Shell {

std::string const& ViewContext::GetParam(std::string_view key) const
{
    auto const found = RouteParams.find(key);
    if (found == RouteParams.end())
        throw RouteParamMissingException(std::string(key));
    // The reference points into RouteParams and is valid only while that entry exists.
    return found->second;
}

std::string ViewContext::ToString() const
{
    std::string text = "ViewContext:";
    for (auto const& [name, value] : RouteParams)
        text += " " + name + " = " + value;
    return text;
}

}
