#pragma once

#include "Core/DateTime.h"
#include "Stage/Component.h"

#include <functional>
#include <string_view>

namespace Lark::Controls {
class DatePicker;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Statistics {

// Lies over the filter while a date is chosen.
class StatsDateSelection final : public Stage::Component {
public:
    static MemberTable const& Members();

    // It reports the preset at once, and then every date that the wheels show.
    void Open(std::string_view titleTerm, DateTime preset, std::function<void(DateTime)> onValueChanged,
        std::function<void()> onCancel);
    void Close();
    bool IsOpen() const;
    void OnClick_PickerCancel();

private:
    void OnCreate() override;
    void OnDateChanged(DateTime date);
    void OnClick_PickerDone();

    Handle<Stage::Label> _title;
    Handle<Controls::DatePicker> _picker;
    std::function<void(DateTime)> _onValueChanged;
    std::function<void()> _onCancel;
};

}
