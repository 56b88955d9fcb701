/*
 * Describes a choice of rounds and writes it as the server's filter text. Each part that is set
 * adds a term with a trailing space, and IsValid asks whether there is any.
 */
#include "Lark/Statistics/Model/StatsFilter.h"

#include "Core/Format.h"
#include "Lark/Courses/Model/Course.h"

namespace Lark::Statistics {

bool StatsFilter::IsValid() const { return !ToFilterString().empty(); }

bool StatsFilter::IsDefaultType() const
{
    return !Course && Holes == 0 && (Rounds == 5 || Rounds == 20 || (!StartDate.IsDefault() && EndDate.IsDefault()));
}

void StatsFilter::SetSeason(int season)
{
    // The end is exclusive: 2023 runs from 2023-01-01 to 2024-01-01.
    StartDate = season < 1 ? DateTime() : DateTime(season, 1, 1);
    EndDate = season < 1 ? DateTime() : DateTime(season + 1, 1, 1);
}

std::string StatsFilter::ToFilterString() const
{
    std::string text;
    if (Course)
        text += Format::Text("course_id:{0} ", Course->CourseId);
    // The -1 that stands for a season writes nothing.
    if (Rounds > 0)
        text += Format::Text("take:{0} ", Rounds);
    if (Holes > 0)
        text += Format::Text("hole_count:{0} ", Holes);
    if (!StartDate.IsDefault())
        text += Format::Text("date_min:{0:yyyy-MM-dd} ", StartDate);
    if (!EndDate.IsDefault())
        text += Format::Text("date_max:{0:yyyy-MM-dd} ", EndDate);
    if (IsForDuel)
        text += "without:private ";
    return text;
}

}
