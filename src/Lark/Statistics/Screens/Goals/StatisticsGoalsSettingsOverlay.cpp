#include "Lark/Statistics/Screens/Goals/StatisticsGoalsSettingsOverlay.h"

#include "Lark/Controls/Input/Pickers/HcpInputKeyboard.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Statistics {

using namespace Stage;

void StatisticsGoalsSettingsOverlay::Open(
    UserMilestone const& goal, std::function<void()> setGoal, std::function<void(float)> setStartingHCP)
{
    auto const overlay = Take<StatisticsGoalsSettingsOverlay>("UI/Statistics/Goals/Settings");
    overlay->_setGoal = std::move(setGoal);
    overlay->_setStartingHCP = std::move(setStartingHCP);
    overlay->_startingText->SetText(HcpText(goal.StartProgress));
    overlay->_goalText->SetText(HcpText(goal.CustomTargetValue));
    overlay->SlideIn();
}

void StatisticsGoalsSettingsOverlay::OnClosing() { Controls::HcpInputKeyboard::Close(); }

void StatisticsGoalsSettingsOverlay::OnClick_StartingHCP()
{
    _typed.clear();
    Controls::HcpInputKeyboard::Show(
        _startingText->Text(), [this](std::string const& value) { _typed = value; },
        [this] { OnStartingHCPEntered(); });
}

void StatisticsGoalsSettingsOverlay::OnStartingHCPEntered()
{
    if (_typed.find_first_of("0123456789") == std::string::npos)
        return;
    _setStartingHCP(Handicaps::Handicap::FromUserString(_typed).Value);
    Close();
}

void StatisticsGoalsSettingsOverlay::OnClick_SetGoal()
{
    PoolingSystem::Release(this);
    _setGoal();
}

MemberTable const& StatisticsGoalsSettingsOverlay::Members()
{
    static auto const table = MemberTable::Of<StatisticsGoalsSettingsOverlay, SheetOverlay>({
        Field<&StatisticsGoalsSettingsOverlay::_startingText>(),
        Field<&StatisticsGoalsSettingsOverlay::_goalText>(),
        Handler<&StatisticsGoalsSettingsOverlay::OnClick_StartingHCP>(),
        Handler<&StatisticsGoalsSettingsOverlay::OnClick_SetGoal>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatisticsGoalsSettingsOverlay>("StatisticsGoalsSettingsOverlay");

}
