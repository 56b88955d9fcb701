/*
 * Shows a list of values as text, each with a bar on one side of the middle. SetValues matches the
 * labels and both lists of bars by index, so the template needs at least as many of each as there
 * are values, or at() throws.
 */
#include "Lark/Statistics/Screens/Charts/Stats2WayBarChart.h"

#include "Core/MathUtils.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <algorithm>

namespace Lark::Statistics {

using namespace Stage;

void Stats2WayBarChart::SetValues(std::vector<std::optional<float>> const& values, bool hasPlusSign)
{
    for (size_t index = 0; index < values.size(); ++index) {
        _valueTexts.at(index)->SetText(StatText(values[index], hasPlusSign ? ToParFormat : "F2"));
        SetGraphBar(index, values[index]);
    }
}

void Stats2WayBarChart::SetGraphBar(size_t index, std::optional<float> value)
{
    // A missing value takes 0.5, which both tests below reject.
    float const place = value ? MathUtils::Scale01(*value, _goodValueMax, _badValueMax) : 0.5f;
    // Places between 0.49 and 0.51 show neither bar. At 0.3 the good bar spans 0.3 to 0.5, and the
    // bad one is off and has no width.
    _goodValueBars.at(index)->SetActive(place <= 0.5f - _minValueForBar);
    _goodValueBars[index]->SetAnchors({std::min(place, 0.5f), 0}, {0.5f, 1});
    _badValueBars.at(index)->SetActive(place >= 0.5f + _minValueForBar);
    _badValueBars[index]->SetAnchors({0.5f, 0}, {std::max(place, 0.5f), 1});
}

MemberTable const& Stats2WayBarChart::Members()
{
    static auto const table = MemberTable::Of<Stats2WayBarChart>({
        Field<&Stats2WayBarChart::_valueTexts>(),
        Field<&Stats2WayBarChart::_goodValueBars>(),
        Field<&Stats2WayBarChart::_badValueBars>(),
        Field<&Stats2WayBarChart::_goodValueMax>(),
        Field<&Stats2WayBarChart::_badValueMax>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<Stats2WayBarChart>("Stats2WayBarChart");

}
