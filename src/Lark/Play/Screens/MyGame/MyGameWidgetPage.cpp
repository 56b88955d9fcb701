/*
 * Shows two monthly figures with a trend arrow and counts up or down to new values. Show sets the
 * month names and the arrow at once, then a tween feeds SetValues, which writes the texts and
 * keeps the numbers as the start of the next count. A new Show during a count thus goes on from
 * what is visible.
 */
#include "Lark/Play/Screens/MyGame/MyGameWidgetPage.h"

#include "Core/Format.h"
#include "Lark/Base/TimeService.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"

#include <cmath>

namespace Lark::Play {

void MyGameWidgetPage::Show(Month const& current, Month const& previous)
{
    _thisMonthText->SetTerm(Format::Text("Month_{0}", current.Number));
    _lastMonthText->SetTerm(Format::Text("Month_{0}", previous.Number));
    bool const isHigher = current.Value > previous.Value;
    // Equal values hide the arrow, so the downward icon chosen for them is not seen.
    _trend->GetNode()->SetActive(current.Value != previous.Value);
    _trend->SetIcon(isHigher ? "arrow_upward" : "arrow_downward");
    _trend->SetColor(Shell::ColorManager::GetColor(isHigher ? "CHART_GREEN" : "CHART_RED"));

    // The starts are copied, because SetValues overwrites both fields at each step. From 10 to 20,
    // a share of 0.25 gives 10 + 3 = 13, as 2.5 is rounded up.
    auto const count = [=, this, fromCurrent = _currentCount, fromPrevious = _previousCount](float share) {
        auto const between = [&](int64_t from, int64_t to) { return from + std::llround(double(to - from) * share); };
        SetValues(between(fromCurrent, current.Value), between(fromPrevious, previous.Value));
    };
    _counting = Stage::Tweens::Value(0, 1, _tweenDuration, count)->SetEase(Stage::Ease::Linear)->SetOwner(this);
}

// With zeros on both sides Show only sets the month names and hides the arrow, so its count is
// stopped at once.
void MyGameWidgetPage::Reset()
{
    auto const now = TimezoneUtils::GetCurrentTimeInZone(TimezoneUtils::DeviceZone());
    SetValues(0, 0);
    Show({Format::Date(now, "MM")}, {Format::Date(now.AddMonths(-1), "MM")});
    _counting.Kill();
}

void MyGameWidgetPage::SetValues(int64_t current, int64_t previous)
{
    auto const text = [this](int64_t value) -> std::string {
        if (!_isDuration)
            return std::to_string(value);
        // Seconds are cut off and hours are not padded: 3725 reads "1:02".
        return value == 0 ? "00:00" : Format::Text("{0}:{1:00}", value / 3600, value / 60 % 60);
    };
    _current->SetText(text(_currentCount = current));
    _previous->SetText(text(_previousCount = previous));
}

MemberTable const& MyGameWidgetPage::Members()
{
    static auto const table = MemberTable::Of<MyGameWidgetPage>({
        Field<&MyGameWidgetPage::_current>(),
        Field<&MyGameWidgetPage::_previous>(),
        Field<&MyGameWidgetPage::_thisMonthText>(),
        Field<&MyGameWidgetPage::_lastMonthText>(),
        Field<&MyGameWidgetPage::_trend>(),
        Field<&MyGameWidgetPage::_isDuration>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<MyGameWidgetPage>("MyGameWidgetPage");

}
