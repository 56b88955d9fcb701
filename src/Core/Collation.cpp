/*
 * Compares UTF-8 texts with ICU by the rules of a language, or byte by byte if ICU gives no
 * collator.
 */
#include "Core/Collation.h"

#include <map>
#include <memory>
#include <string>

#include <unicode/coll.h>

namespace Lark {

Collation::Collation(char const* language)
{
    // Owns the collators, one for each language, since a Collation has only a bare pointer. A
    // failed one stays null and is tried again next time.
    static std::map<std::string, std::unique_ptr<icu::Collator>, std::less<>> collators;
    auto& collator = collators[language];
    if (!collator) {
        auto status = U_ZERO_ERROR;
        collator.reset(icu::Collator::createInstance(icu::Locale(language), status));
    }
    _collator = collator.get();
}

int Collation::Compare(std::string_view left, std::string_view right) const
{
    if (!_collator)
        return left.compare(right);
    auto status = U_ZERO_ERROR;
    return static_cast<icu::Collator const*>(_collator)->compareUTF8(
        {left.data(), int32_t(left.size())}, {right.data(), int32_t(right.size())}, status);
}

}
