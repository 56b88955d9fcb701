#include "Core/SemVer.h"

#include <algorithm>

#include <fmt/format.h>

#include "Core/Text.h"

namespace Lark {

SemVer::SemVer(std::string_view text)
{
    if (Text::IsBlank(text))
        return;
    std::vector<int> parts;
    for (std::size_t start = 0; start <= text.size();) {
        auto const end = std::min(text.find('.', start), text.size());
        auto const piece = text.substr(start, end - start);
        auto const part = piece.empty() ? 0 : Text::ParseInt(piece);
        if (!part)
            return;
        parts.push_back(*part);
        start = end + 1;
    }
    _parts = std::move(parts);
    _isZero = false;
}

std::string SemVer::ToString() const { return fmt::format("{}", fmt::join(_parts, ".")); }

std::strong_ordering operator<=>(SemVer const& left, SemVer const& right)
{
    if (left._isZero || right._isZero)
        return right._isZero <=> left._isZero;
    for (std::size_t i = 0; i < std::max(left._parts.size(), right._parts.size()); ++i) {
        int const leftPart = i < left._parts.size() ? left._parts[i] : 0;
        int const rightPart = i < right._parts.size() ? right._parts[i] : 0;
        if (leftPart != rightPart)
            return leftPart <=> rightPart;
    }
    return std::strong_ordering::equal;
}

}
