/*
 * Matches a query against localized country names and keeps the answer for each country code, so
 * that many courses of one country need a single lookup.
 */
#include "Lark/Courses/Model/TranslatedCountrySearch.h"

#include "Core/Folding.h"
#include "Lark/Courses/Model/Course.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/Languages.h"

namespace Lark::Courses {

bool TranslatedCountrySearch::IsNeeded() { return Texts::Languages::Current() != "en"; }

bool TranslatedCountrySearch::Matches(Course const& course)
{
    // A new entry starts as false and gets its real answer below.
    auto const [answer, isNew] = _answers.try_emplace(course.CountryCode);
    if (isNew) {
        auto const name = Texts::Globalization::ToLocalizedCountry(course.CountryCode, /*serverName=*/"");
        answer->second = Text::IsFoundBy(name, _query);
    }
    return answer->second;
}

}
