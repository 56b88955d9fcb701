#include "Core/SearchUtils.h"

#include <algorithm>

#include "Core/Text.h"

namespace Lark::SearchUtils {

std::string Normalize(std::string_view text) { return Text::ToLower(Text::Trim(text)); }

Matcher::Matcher(std::vector<std::string> texts) : _texts(std::move(texts))
{
    for (auto& text : _texts)
        text = Normalize(text);
}

float Matcher::Match(std::string_view normalizedQuery) const
{
    if (normalizedQuery.empty())
        return 1;
    return float(std::ranges::count_if(
        _texts, [normalizedQuery](auto const& text) { return text.find(normalizedQuery) != std::string::npos; }));
}

}
