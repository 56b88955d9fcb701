#include "Lark/Statistics/Screens/Filter/StatsFilterWidget.h"

#include "Core/DateTime.h"
#include "Core/Text.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Courses/Model/Course.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <string>

namespace Lark::Statistics {

using namespace Stage;
using Texts::ScriptLocalization::Get;

static std::string Describe(StatsFilter const& filter)
{
    using Texts::Globalization::ToLocalizedDate;
    auto text = "<color=#1AA85D>" + Get("Custom") + ":</color>";
    if (!filter.StartDate.IsDefault())
        text += " " + ToLocalizedDate(filter.StartDate, "d");
    if (!filter.EndDate.IsDefault())
        text += " - " + ToLocalizedDate(filter.EndDate.AddDays(-1), "d");
    if (filter.Course)
        text += " " + Texts::Outside(filter.Course->CourseName);
    if (filter.Holes > 0)
        text += " " + Get("Stats_Filter_HoleCount", "{0} holes", filter.Holes);
    if (filter.Rounds >= 0)
        text += " "
            + Get("Stats_Filter_Rounds", "rounds: {0}",
                filter.Rounds > 0 ? std::to_string(filter.Rounds) : Text::ToLower(Get("All")));
    return text;
}

void StatsFilterWidget::Setup(StatsFilter const& filter, Callback onFilterChanged)
{
    _onFilterChanged = std::move(onFilterChanged);
    _textSeason->SetText(std::to_string(ServerTime::ThisYear()));
    SetFilter(filter);
}

void StatsFilterWidget::SetFilter(StatsFilter const& filter)
{
    // "Last 20" must not hide that dates are in force too.
    bool const hasDates = !filter.StartDate.IsDefault() || !filter.EndDate.IsDefault();
    bool const isQuick = filter.IsDefaultType() && !(filter.Rounds > 0 && hasDates);
    _quickMode->SetActive(isQuick);
    _customMode->SetActive(!isQuick);
    _choices.at(filter.Rounds == 5 ? 0 : filter.Rounds == 20 ? 1 : 2)->SetIsOnWithoutNotify(true);
    _textCustom->SetText(Describe(filter));
}

void StatsFilterWidget::OnClick_Choice(int index)
{
    if (index < 2)
        Choose({.Rounds = index == 0 ? 5 : 20});
    else
        Choose({.StartDate = DateTime(ServerTime::ThisYear(), 1, 1)});
}

void StatsFilterWidget::Choose(StatsFilter const& filter)
{
    SetFilter(filter);
    if (auto const callback = _onFilterChanged)
        callback(filter);
}

MemberTable const& StatsFilterWidget::Members()
{
    static auto const table = MemberTable::Of<StatsFilterWidget>({
        Field<&StatsFilterWidget::_choices>(),
        Field<&StatsFilterWidget::_textSeason>(),
        Field<&StatsFilterWidget::_quickMode>(),
        Field<&StatsFilterWidget::_customMode>(),
        Field<&StatsFilterWidget::_textCustom>(),
        Handler<&StatsFilterWidget::OnClick_Choice>(),
        Handler<&StatsFilterWidget::OnClick_Reset>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatsFilterWidget>("StatsFilterWidget");

}
