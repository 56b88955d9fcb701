#pragma once

#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

#include <cstdint>
#include <string>

namespace Lark::Stage {
class Label;
}

namespace Lark::Play {

// One figure of this month beside that of the last, with an arrow for the trend.
class MyGameWidgetPage final : public Stage::Component {
public:
    static MemberTable const& Members();

    struct Month {
        std::string Number; // "01" to "12"
        int64_t Value = 0;
    };
    void Show(Month const& current, Month const& previous); // The figures count from those that show.
    void Reset();

private:
    void SetValues(int64_t current, int64_t previous);

    Handle<Stage::Label> _current;
    Handle<Stage::Label> _previous;
    Handle<Stage::Label> _thisMonthText;
    Handle<Stage::Label> _lastMonthText;
    Handle<Stage::Label> _trend;
    bool _isDuration = false; // The values are seconds.
    float _tweenDuration = 1;
    int64_t _currentCount = 0;
    int64_t _previousCount = 0;
    Stage::TweenSlot _counting;
};

}
