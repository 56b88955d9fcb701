#include <string>

#include "Core/Task.h"
#include "Core/TaskUtils.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Input/Pickers/HcpInputKeyboard.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Screens/Own/HandicapInput.h"
#include "Lark/Handicaps/Services/OwnHandicap.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Component.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"
#include "Stage/TweenSlot.h"

namespace Lark::Handicaps {

using namespace Stage;
using Texts::ScriptLocalization::Get;

// The handicap on the golfer's own profile, to be edited there unless a federation keeps it.
class LarkHandicapWidget final : public Component, public Shell::ICanvasListener {
public:
    static MemberTable const& Members();

    void OnCanvasOpen() override;
    void OnCanvasClose() override { _userRefresh.End(); }

private:
    void Setup();
    void SetValue(float hcp) { _currentHandicap->SetText(Handicap::HcpToUserString(hcp, "N1")); }
    void OnClick_AdjustHCP();
    Task<> OnKeyboard_Closed();

    Handle<Label> _currentHandicap;
    Handle<Node> _normalBadge;
    Handle<Node> _ambassadorBadge;
    std::string _typed;
    TweenSlot _count;
    Subscription _userRefresh;
};

void LarkHandicapWidget::OnCanvasOpen()
{
    _userRefresh = Services::Need<Shell::CurrentUser>().OnRefresh.Add([this](auto const&) { Setup(); });
    Setup();
}

void LarkHandicapWidget::Setup()
{
    auto const user = Shell::SignedInUser();
    if (!user)
        return;
    _ambassadorBadge->SetActive(user->IsAmbassador());
    _normalBadge->SetActive(!user->IsAmbassador());
    auto const shown = Handicap::FromUserString(_currentHandicap->Text()).Value;
    SetValue(shown);
    _count = Tweens::Value(shown, user->Hcp, 0.5f, [this](float hcp) { SetValue(hcp); })
                 ->SetDelay(0.1f)
                 ->SetEase(Ease::Linear)
                 ->SetOwner(this);
}

void LarkHandicapWidget::OnClick_AdjustHCP()
{
    if (Whs().Manager.IsHcpOfficial()) {
        Shell::PopupManager::Ok(Get("SettingsView_73_1"), Get("SettingsView_73_2"), Get("SettingsView_73_3"));
        return;
    }
    _typed.clear();
    Controls::HcpInputKeyboard::Show(
        _currentHandicap->Text(), [this](std::string const& text) { _typed = text; },
        [this] { TaskUtils::Forget(OnKeyboard_Closed()); });
}

Task<> LarkHandicapWidget::OnKeyboard_Closed()
{
    auto& currentUser = Services::Need<Shell::CurrentUser>();
    auto const typed = HandicapInput::Read(_typed);
    if (!typed || !currentUser.User())
        co_return;
    auto const error = co_await SaveOwnHandicap(currentUser, typed->Value);
    ReportError(error, "LarkHandicapWidget");
    Setup();
}

MemberTable const& LarkHandicapWidget::Members()
{
    static auto const table = MemberTable::Of<LarkHandicapWidget>({
        Field<&LarkHandicapWidget::_currentHandicap>(),
        Field<&LarkHandicapWidget::_normalBadge>(),
        Field<&LarkHandicapWidget::_ambassadorBadge>(),
        Handler<&LarkHandicapWidget::OnClick_AdjustHCP>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<LarkHandicapWidget>("LarkHandicapWidget");

}
