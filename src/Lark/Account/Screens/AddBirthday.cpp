/*
 * Asks a user without a birthday for one on a screen of its own and saves the answer to the
 * signed-in user. TryOpen decides whether to ask and opens the view, Setup prepares the date
 * picker, and OnClick_Confirm stores the date, sends it and releases the screen. A static flag
 * shared by all instances keeps the question from coming back.
 */
#include "Lark/Account/Screens/AddBirthday.h"

#include "Core/TaskUtils.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Base/TimeService.h"
#include "Lark/Controls/Input/Pickers/DatePicker.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

using Shell::PopupManager;
using Texts::ScriptLocalization::Get;

void AddBirthday::TryOpen(Api::UserObjectPtr const& user)
{
    auto const canvas = Shell::AppCanvas::Instance();
    // Leaving here does not set _tempAsked, so a call that came too early, before there was a
    // canvas, can be repeated.
    if (!user || user->Birthday() || _tempAsked || !canvas)
        return;
    if (auto const screen =
            canvas->OpenResourceToView<AddBirthday>("UI/Views/AddBirthdayView", /*ignoreStatusBarAndSafeArea=*/true))
        screen->Setup();
}

void AddBirthday::Setup()
{
    // Set only once the view has really opened, so a failed opening does not count as asked.
    _tempAsked = true;
    auto const now = ServerTime::Time();
    // The first of January in the device's time zone: day(1970) is 1 January 1970 there.
    auto const day = [](int year) { return TimezoneUtils::WithZone({year, 1, 1}, TimezoneUtils::DeviceZone()); };
    _picker->Open({}, day(1900), now.Year(), day(1970), /*isOverlay=*/false, now, Controls::ErrorTextType::None,
        /*blockFutureDatePicking=*/true);
}

Task<> AddBirthday::OnClick_Confirm()
{
    auto& currentUser = Services::Need<Shell::CurrentUser>();
    auto const user = currentUser.User();
    // Without a user nothing is saved, but the screen still goes away.
    if (user) {
        user->SetBirthday(_picker->GetDate());
        (void)co_await _saving.Only(currentUser.TryPatch());
    }
    Stage::PoolingSystem::Release(this);
}

void AddBirthday::OnClick_Info()
{
    TaskUtils::Forget(PopupManager::Show(Shell::UIPopupPreset{
        .HeadlineText = Get("AddBirthday_InfoTitle"),
        .ContentText = Get("AddBirthday_InfoText"),
        .Buttons = {{.Id = "confirm", .Label = Get("OK")}},
    }));
}

MemberTable const& AddBirthday::Members()
{
    static auto const table = MemberTable::Of<AddBirthday>({
        Field<&AddBirthday::_picker>(),
        Handler<&AddBirthday::OnClick_Confirm>(),
        Handler<&AddBirthday::OnClick_Info>(),
    });
    return table;
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<AddBirthday>("AddBirthday");

}
