#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "Core/Folding.h"
#include "Core/StringExtensions.h"
#include "Core/Text.h"
#include "Lark/Courses/Model/Course.h"
#include "Lark/Courses/Model/TranslatedCountrySearch.h"

// Filters over lists of Course or of types derived from it.
namespace Lark::Courses::CourseExtensions {

template<typename T>
std::vector<std::shared_ptr<T>> FilterInvalid(std::vector<std::shared_ptr<T>> courses)
{
    std::erase_if(courses, [](auto const& course) { return !course || !course->IsValid(); });
    return courses;
}

// By id, names or country. A blank query keeps all. If none has the whole query, those that have all its words stay.
template<typename T>
std::vector<std::shared_ptr<T>> FilterByAll(std::vector<std::shared_ptr<T>> courses, std::string_view query)
{
    auto const keep = [](auto& courses, std::string const& folded) {
        auto const id = StringExtensions::AsLong(folded);
        TranslatedCountrySearch translated(folded);
        std::erase_if(courses, [&](auto const& course) {
            return !course
                || (course->CourseId != id && course->Match(folded) <= 0
                    && Text::Fold(course->Country).find(folded) == std::string::npos && !translated.Matches(*course));
        });
    };
    if (Text::IsBlank(query))
        return courses;
    auto found = courses;
    keep(found, Text::Fold(Text::Trim(query)));
    if (!found.empty())
        return found;
    for (auto const& word : Text::SearchWords(query))
        keep(courses, word);
    return courses;
}

// By the name of the country. A blank one keeps all.
template<typename T>
std::vector<std::shared_ptr<T>> FilterByCountry(std::vector<std::shared_ptr<T>> courses, std::string_view country)
{
    if (Text::IsBlank(country))
        return courses;
    auto const wanted = Text::ToLower(country);
    std::erase_if(courses, [&](auto const& course) { return !course || Text::ToLower(course->Country) != wanted; });
    return courses;
}

}
