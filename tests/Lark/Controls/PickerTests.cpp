#include <doctest/doctest.h>

#include "Device/Clock.h"
#include "Device/Haptics.h"
#include "Lark/Controls/Input/Pickers/DatePicker.h"
#include "Lark/Controls/Input/Pickers/IncrementalValuePicker.h"
#include "Lark/Controls/Input/Pickers/PickerInt.h"
#include "Lark/Controls/Input/Pickers/PickerString.h"
#include "Lark/Controls/Input/Pickers/PickerWheel.h"
#include "Lark/Controls/Input/Pickers/TimePicker.h"
#include "Lark/Shell/ShellTest.h"
#include "Stage/PoolingSystem.h"

using namespace Lark;
using namespace Lark::Controls;
using namespace Lark::Stage;

namespace {

struct PickerTest : Shell::ShellTest {
    template<typename T>
    T* Open(std::string const& name)
    {
        return Canvas->OpenResourceToView<T>("UI/Elements/" + name);
    }
    // Pickers with several wheels name them, such as "Day" and "Month"; the default fits those
    // with one.
    PickerWheel* Wheel(Component* picker, std::string_view name = "Wheel") const
    {
        return picker->GetNode()->FindDeep(name)->GetComponent<PickerWheel>();
    }
    // Slowly, so that the wheel doesn't turn on.
    void Turn(PickerWheel* wheel, float rows)
    {
        auto const from = wheel->GetNode()->WorldRect().Center();
        Press(from);
        // These 12 are used up before the wheel follows, so they are added to all later positions.
        // The wheel itself then moves by rows * 136.
        Move(from + Vec2{0, 12}); // Where the drag begins.
        for (int i = 1; i <= 20; ++i)
            Move(from + Vec2{0, 12 + rows * 136 * float(i) / 20});
        // Holding still before the release lets the speed die down; otherwise the wheel would roll
        // on and the result couldn't be counted.
        for (int i = 0; i < 20; ++i)
            Step();
        Release(from + Vec2{0, 12 + rows * 136});
        Wait(1);
    }
    // Where the chosen row of the wheel lies, seen from its middle.
    float Offset(PickerWheel* wheel) const
    {
        // Row 2 belongs at 2 * 136 = 272, so a wheel at rest on it gives 0. Anything else means
        // that it stopped between rows.
        return wheel->Content->AnchoredPosition().Y - float(wheel->Index()) * 136;
    }

    Device::StandIn<Device::SimulatedHaptic> Haptic;
    Device::StandIn<Device::SimulatedClock> Clock;
};

}

TEST_CASE_FIXTURE(PickerTest, "A wheel comes to rest on the nearest row and ticks for every row that passes")
{
    auto const picker = Open<PickerInt>("PickerInt");
    int chosen = 0;
    // Holes 1 to 18, starting at 5.
    picker->Setup("Start hole", 1, 18, [&](int hole) { chosen = hole; }, {}, 0, 5);
    auto const wheel = Wheel(picker);
    Wait(0.5f);
    CHECK(picker->GetCurrentValue() == 5);
    // Setting the first value moves the wheel, but it must not tick for that.
    CHECK(Haptic->Count == 0);
    // 2.3 rows round to 2, from 5 to 7, with a tick for each of the two rows.
    Turn(wheel, 2.3f);
    CHECK(picker->GetCurrentValue() == 7);
    CHECK(Offset(wheel) == 0);
    CHECK(Haptic->Count == 2);
    // 20 rows back from 7 would be -13, so the wheel has to return to its first row.
    Turn(wheel, -20); // Pulled past its end.
    CHECK(picker->GetCurrentValue() == 1);
    CHECK(Offset(wheel) == 0);

    auto const middle = wheel->GetNode()->WorldRect().Center();
    // One row below the middle lies the next value; tapping it turns the wheel there.
    Tap(middle - Vec2{0, 136});
    Wait(1);
    CHECK(picker->GetCurrentValue() == 2);
    CHECK(Offset(wheel) == 0);

    // 250 is less than two rows, which would lead from 2 to 4 at most. A higher value shows that
    // the wheel went on turning after the release.
    Drag(middle, middle + Vec2{0, 250}, 4); // Flung.
    Wait(3);
    CHECK(picker->GetCurrentValue() > 4);
    CHECK(Offset(wheel) == 0);
    auto const shown = picker->GetCurrentValue();
    Tap("Choose");
    CHECK(chosen == shown);
    Wait(1);
    CHECK_FALSE(Shows("Start hole"));
}

TEST_CASE_FIXTURE(PickerTest, "A picker without a choice closes without an answer, and a canceled one too")
{
    bool hasAnswered = false;
    // From 5 to 5 there is nothing to choose, and the same goes for the empty list below: both
    // close within the call and give no answer.
    Open<PickerInt>("PickerInt")->Setup("Hole", 5, 5, [&](int) { hasAnswered = true; });
    CHECK_FALSE(Shows("Hole"));
    Open<PickerString>("PickerString")->SetupForOrder("Tee", {}, [&](int) { hasAnswered = true; });
    CHECK_FALSE(Shows("Tee"));
    Open<PickerString>("PickerString")->SetupForOrder("Tee", {"White", "Red"}, [&](int) { hasAnswered = true; });
    Wait(0.5f);
    Tap("Cancel");
    Wait(0.5f);
    CHECK_FALSE(Shows("Tee"));
    CHECK_FALSE(hasAnswered);
}

TEST_CASE_FIXTURE(PickerTest, "The day wheel turns back to a day that the month has")
{
    auto const picker = Open<DatePicker>("PickerDate");
    picker->Open("Date", DateTime(2020, 1, 1), 2030, DateTime(2026, 1, 31));
    Wait(0.5f);
    Turn(Wheel(picker, "Month"), 1);
    // February 2026 has 28 days, so the 31st becomes the 28th.
    CHECK(picker->GetDate() == DateTime(2026, 2, 28));
    CHECK(Offset(Wheel(picker, "Day")) == 0);
    // Tries to reach the 31st, which February lacks, and must come back to 28.
    Turn(Wheel(picker, "Day"), 3);
    CHECK(picker->GetDate() == DateTime(2026, 2, 28));
    Turn(Wheel(picker, "Month"), 1);
    // March does have the day: 28 + 3 = 31, so the rows that were out of reach can be used again.
    Turn(Wheel(picker, "Day"), 3);
    CHECK(picker->GetDate() == DateTime(2026, 3, 31));
}

TEST_CASE_FIXTURE(PickerTest, "Dates before the first and after the last one are refused with the reason")
{
    auto const picker = Open<DatePicker>("PickerDate");
    DateTime picked;
    picker->OnValuePicked.Add(picker, [&](DateTime date) { picked = date; });
    // May 2 is both the first date and the one shown, and May 20 is the last.
    picker->Open(
        "Date", DateTime(2026, 5, 2), 2030, DateTime(2026, 5, 2), true, DateTime(2026, 5, 20), ErrorTextType::Rounds);
    Wait(0.5f);
    // Leads to May 1, one day too early.
    Turn(Wheel(picker, "Day"), -1);
    Tap("Choose");
    CHECK(Shows("Rounds can start from 2.5.2026 on."));
    Tap("OK");
    Wait(0.5f);
    // The picker has stayed open behind the message and still shows May 1. A month on is June 1,
    // which is after May 20.
    Turn(Wheel(picker, "Month"), 1);
    Tap("Choose");
    CHECK(Shows("Rounds can start until 20.5.2026."));
    Tap("OK");
    Wait(0.5f);
    // Neither of the refused choices may have raised the event.
    CHECK(picked.IsDefault());
    Turn(Wheel(picker, "Month"), -1);
    // Back on May 1, three days on give May 4, which lies within the range.
    Turn(Wheel(picker, "Day"), 3);
    Tap("Choose");
    CHECK(picked == DateTime(2026, 5, 4));
}

TEST_CASE_FIXTURE(PickerTest, "Wheels that may not rest in the future turn back to today")
{
    Clock->Now = DateTime(2026, 5, 31, 9); // A day that the month on the wheels doesn't have.
    auto const picker = Open<DatePicker>("PickerDateRegister");
    picker->Open("Born", DateTime(1900, 1, 1), 2030, DateTime(2026, 2, 2), true, Clock->Now, ErrorTextType::None, true);
    Wait(0.5f);
    // February 2, 2028 is after the set clock, though the wheel has that year. All three wheels
    // must turn back, the month too, since February has no 31st.
    Turn(Wheel(picker, "Year"), 2);
    CHECK(picker->GetDate() == DateTime(2026, 5, 31));
}

TEST_CASE_FIXTURE(PickerTest, "A time picker that is used again answers once, and can clear the time")
{
    // The second opening gets the picker from the pool. Its handlers must be new ones, as those of
    // the first refer to variables that are gone by then.
    for (int opening = 0; opening < 2; ++opening) {
        auto const picker = Open<TimePicker>("PickerTime");
        std::vector<TimeSpan> answers;
        bool isCleared = false;
        picker->OnValuePicked.Add(picker, [&](TimeSpan time) { answers.push_back(time); });
        picker->OnValueCleared.Add(picker, [&] { isCleared = true; });
        // The last argument decides whether the time can be cleared, which the second opening
        // does.
        picker->Open("Tee time", 7, 5, opening == 1);
        Wait(0.5f);
        CHECK(Shows("07"));
        if (opening == 0) {
            Tap("Choose");
            CHECK(answers == std::vector{TimeSpan(7, 5, 0)});
        } else {
            Tap("No time");
            // Clearing has an event of its own and must not count as a picked time.
            CHECK(answers.empty());
            CHECK(isCleared);
        }
        Wait(0.5f);
    }
}

TEST_CASE_FIXTURE(PickerTest, "Only who has opened a picker hears of the choice, however the one before was closed")
{
    int former = 0;
    auto picker = Open<TimePicker>("PickerTime");
    picker->OnValuePicked.Add(picker, [&](TimeSpan) { ++former; });
    picker->Open("Tee time", 7, 5);
    // Given back without a button, so the usual closing doesn't run. The handler must be dropped
    // on this way as well.
    PoolingSystem::Release(picker);

    picker = Open<TimePicker>("PickerTime");
    TimeSpan chosen;
    picker->OnValuePicked.Add(picker, [&](TimeSpan time) { chosen = time; });
    picker->Open("Tee time", 8, 10);
    Wait(0.5f);
    Tap("Choose");
    CHECK(chosen == TimeSpan(8, 10, 0));
    // The former listener would have counted up if the pooled picker had kept it.
    CHECK(former == 0);
}

TEST_CASE_FIXTURE(PickerTest, "Plus and minus step by one, and faster while they are held")
{
    auto const picker = Templates::Instantiate<IncrementalValuePicker>("Controls/NumberKeys", Canvas->GetNode());
    int chosen = 0;
    picker->Open(18, [&](int number) { chosen = number; });
    Step();
    auto const more = picker->GetNode()->FindDeep("More");
    Tap("icon:remove");
    CHECK(Shows("17"));
    Tap("icon:add");
    CHECK(Shows("18"));
    // Held for one second. From 18 to between 31 and 39 are more than 12 steps, and the upper
    // bound keeps the speed from running away.
    Press(more->WorldRect().Center());
    Wait(1);
    Release(more->WorldRect().Center());
    Tap("Choose");
    CHECK(chosen > 30);
    CHECK(chosen < 40);
    // The picker is closed within the tap, so no wait is needed.
    CHECK_FALSE(picker->GetNode()->IsSelfActive());
}
