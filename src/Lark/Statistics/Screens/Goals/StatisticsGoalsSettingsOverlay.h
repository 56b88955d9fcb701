#pragma once

#include "Lark/Statistics/Model/UserMilestone.h"
#include "Lark/Controls/Overlays/SheetOverlay.h"

#include <functional>
#include <string>

namespace Lark::Stage {
class Label;
}

namespace Lark::Statistics {

// The two ends of a goal. Either can be changed, which closes the sheet.
class StatisticsGoalsSettingsOverlay final : public Controls::SheetOverlay {
public:
    static MemberTable const& Members();

    static void Open(
        UserMilestone const& goal, std::function<void()> setGoal, std::function<void(float)> setStartingHCP);

private:
    void OnClosing() override;
    void OnClick_StartingHCP();
    void OnStartingHCPEntered();
    void OnClick_SetGoal();

    Handle<Stage::Label> _startingText;
    Handle<Stage::Label> _goalText;
    std::string _typed;
    std::function<void()> _setGoal;
    std::function<void(float)> _setStartingHCP;
};

}
