#include "Lark/Statistics/Screens/Goals/GoalSlider.h"

#include "Device/Haptics.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Lark::Statistics {

using namespace Stage;
using Texts::ScriptLocalization::Get;

void GoalSlider::Setup(float target, float rangeAround)
{
    auto const limit = [](float hcp) { return std::clamp(hcp, -10.f, 54.f); };
    // The range comes first, or the former one would cut the value off.
    _hcpSlider->SetMinValue(limit(-rangeAround - (std::abs(rangeAround) * 0.3f + 10)));
    _hcpSlider->SetMaxValue(limit(10 - rangeAround));
    _hcpSlider->SetValueWithoutNotify(-target);
    _previousTenths = Tenths();
    _hcpGoal->SetText(HcpText(Target()));
    auto const user = Shell::SignedInUser();
    _hcpCurrent->SetText(Get("Stats_Goals_CurrentHcp", "Your handicap is {0}", user ? HcpText(user->Hcp) : "-"));
}

int GoalSlider::Tenths() const { return int(std::nearbyint(_hcpSlider->Value() * 10)); }

void GoalSlider::On_GoalChanged()
{
    if (std::exchange(_previousTenths, Tenths()) != Tenths() && _hcpSlider->IsPressed())
        Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
    _hcpGoal->SetText(HcpText(Target()));
}

MemberTable const& GoalSlider::Members()
{
    static auto const table = MemberTable::Of<GoalSlider>({
        Field<&GoalSlider::_hcpSlider>(),
        Field<&GoalSlider::_hcpGoal>(),
        Field<&GoalSlider::_hcpCurrent>(),
        Handler<&GoalSlider::On_GoalChanged>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<GoalSlider>("GoalSlider");

}
