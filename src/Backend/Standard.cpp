/*
 * Holds a JSON value against a sample that stands for its kind, walking both trees together.
 * IsLike settles numbers first, then demands the same kind, and calls itself for the items of
 * lists and the members of objects. Strings go to IsLikeText, which reads the sample as a date, a
 * choice of words or free text.
 */
#include "Backend/Standard.h"

#include <algorithm>
#include <utility>

#include "Backend/Time.h"

namespace Lark::Backend {

namespace {

constexpr size_t MostItems = 2000;
constexpr size_t LongestText = 10'000;

char ToLower(char letter) { return letter >= 'A' && letter <= 'Z' ? char(letter + 'a' - 'A') : letter; }

// Folds A to Z alone. Bytes of other letters must match exactly.
bool IsSameWord(std::string_view left, std::string_view right)
{
    return std::ranges::equal(left, right, {}, ToLower, ToLower);
}

bool IsLikeText(std::string_view text, std::string_view standard)
{
    if (text.size() > LongestText)
        return false;
    // An empty text passes under any sample, and an empty sample takes any text within the limit.
    if (text.empty() || standard.empty())
        return true;
    if (FromIso(standard))
        return FromIso(text).has_value();
    // Without a '|' this starts true and the loop is skipped, so a plain sample takes any text.
    // For "left|right" the passes compare "left", then "right", where end is npos and stops the
    // loop.
    bool isListed = standard.find('|') == std::string_view::npos;
    for (size_t start = 0, end = 0; !isListed && end != std::string_view::npos; start = end + 1) {
        end = standard.find('|', start);
        isListed = IsSameWord(text, standard.substr(start, end - start));
    }
    return isListed;
}

}

bool IsLike(Json const& value, Json const& standard)
{
    // Must come before the comparison of kinds: a sample of 1.5 also takes the whole number 3.
    if (standard.is_double())
        return value.is_number();
    // A sample of 1 refuses 3000000000, which doesn't fit 32 bits, while AnyId takes it.
    if (standard.is_int64())
        return value.is_int64() && (standard == AnyId || std::in_range<int32_t>(value.as_int64()));
    if (value.kind() != standard.kind())
        return false;
    if (auto const* text = standard.if_string())
        return IsLikeText(value.as_string(), *text);
    if (auto const* list = standard.if_array()) {
        auto const isLikeFirst = [&](Json const& item) { return list->empty() || IsLike(item, list->front()); };
        return value.as_array().size() <= MostItems && std::ranges::all_of(value.as_array(), isLikeFirst);
    }
    if (!standard.is_object())
        return true;
    // Clients find a member in any letter case, so another spelling would be a second value.
    return std::ranges::all_of(value.as_object(), [&](auto const& own) {
        return std::ranges::all_of(standard.as_object(), [&](auto const& member) {
            // Against a member "Hcp", "hcp" is refused and "Other" passes unread.
            return !IsSameWord(own.key(), member.key())
                || (own.key() == member.key() && (own.value().is_null() || IsLike(own.value(), member.value())));
        });
    });
}

}
