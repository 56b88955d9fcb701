#include "Stage/Text/Terms.h"

namespace Lark::Stage::Terms {

Event<> OnLanguageChanged;

namespace {

// Here, because the lookup is set before all else starts.
std::function<std::string(std::string_view)>& Lookup()
{
    static std::function<std::string(std::string_view)> lookup;
    return lookup;
}

}

std::string Get(std::string_view term)
{
    if (term.empty())
        return {};
    return Lookup() ? Lookup()(term) : std::string(term);
}

void SetLookup(std::function<std::string(std::string_view)> lookup) { Lookup() = std::move(lookup); }

}
