/*
 * Opens popups, overlays, menus and toasts with sample content, one handler for each button of the
 * page. Some controls are created on the spot by a static Open, while the toasts, the sheet, the
 * hint and the photo already lie in the page and are reached through handles. The handlers are
 * independent of each other, except that the sheet first sends the hint away.
 */
#include "Lark/Developers/Screens/Specimens/ControlSpecimen.h"

#include "Core/TaskUtils.h"
#include "Lark/Account/Screens/SignIn/WelcomeScreen.h"
#include "Lark/Controls/Motion/DragComponents.h"
#include "Lark/Controls/Overlays/BottomSheet.h"
#include "Lark/Controls/Overlays/DevicePermissionMissingOverlay.h"
#include "Lark/Controls/Overlays/FadeOverlayCutOut.h"
#include "Lark/Controls/Overlays/InfoPopup.h"
#include "Lark/Controls/Overlays/Menus/BottomMenuOverlay.h"
#include "Lark/Controls/Overlays/RoutingOverlay.h"
#include "Lark/Controls/Overlays/ToastMessage.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Overlays/ConfirmationPopup.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Overlays/OkPopup.h"
#include "Lark/Shell/Prompts/UpdateOverlay.h"
#include "Stage/ComponentExtensions.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Developers {

using namespace Controls;

using namespace Shell;

void ControlSpecimen::OnClick_OkPopup()
{
    OkPopup::Open(
        "Scorecard sent", "Your club has it now. It counts for your handicap as soon as the marker has signed it.");
}

void ControlSpecimen::OnClick_Info()
{
    // The popup is created first and gets its text afterwards, through the pointer that the canvas
    // returns.
    auto const popup = Shell::AppCanvas::Instance()->OpenResourceToView<InfoPopup>(
        "Controls/InfoPopup", /*ignoreStatusBarAndSafeArea=*/true);
    popup->Setup("Score differential",
        "It compares your round with what a scratch golfer would score on the same tees that day. The best eight of "
        "your "
        "last twenty make your handicap.");
}

// The page supplies the flag, so one handler serves both the small and the fullscreen form.
void ControlSpecimen::OnClick_Confirmation(bool isFullscreen)
{
    ConfirmationPopup::Open("End the round?", "All 18 holes are in. You can still change scores afterwards.",
        "End round", "Keep playing", {}, isFullscreen);
}

void ControlSpecimen::OnClick_Loading()
{
    // Input is blocked meanwhile, so the tester cannot end it by hand; the timer does so after two
    // seconds. Show and Hide name the same owner, this component.
    LoadingIndicator::Show(this, {.PreventInput = true});
    Stage::ComponentExtensions::RunActionAfter(
        this, TimeSpan::FromSeconds(2), [this] { LoadingIndicator::Hide(this); });
}

void ControlSpecimen::OnClick_Toast() { _toast->Show("Scorecard sent"); }

void ControlSpecimen::OnClick_FloatingToast() { _floatingToast->Show({}, "Could not send the scorecard"); }

void ControlSpecimen::OnClick_Permission()
{
    // The overlay's result is of no interest here, so the task is let go and the handler returns
    // at once.
    TaskUtils::Forget(DevicePermissionMissingOverlay::Open(Device::Permission::Camera));
}

void ControlSpecimen::OnClick_Update()
{
    // The reset goes first, so that a second tap starts from the same state as the first.
    Shell::UpdateOverlay::ResetAll();
    Shell::UpdateOverlay::Open(/*forced=*/false);
}

void ControlSpecimen::OnClick_Welcome() { Account::WelcomeScreen::Open(Gender::female, /*showOnboarding=*/false); }

// Shows another specimen page inside an overlay, by its route, while this page stays where it is.
void ControlSpecimen::OnClick_Route() { RoutingOverlay::Open("/template/UI.Developers.Specimen"); }

void ControlSpecimen::OnClick_Sheet()
{
    // The hint leaves before the sheet comes. If its node is already inactive there is nothing to
    // fade.
    if (_hint->GetNode()->IsSelfActive())
        _hint->FadeOut();
    _sheet->Open();
}

void ControlSpecimen::OnClick_Hint() { _hint->FadeIn(); }

void ControlSpecimen::OnClick_Photo()
{
    // The photo's parent is the whole overlay, so switching the parent shows or hides everything
    // around the photo as well. The page therefore has to keep the photo as a direct child of it.
    auto const overlay = _photo->GetNode()->Parent();
    overlay->SetActive(true);
    // A drag that ends with isClosed true hides the overlay; one that ends with false leaves it
    // open. The single field holds the subscription, so a further tap replaces it instead of
    // collecting more.
    _photoClosed = _photo->OnDragFinish.Add([overlay](bool isClosed) { overlay->SetActive(!isClosed); });
}

// Chooses the menu by the number the page passes: 0 is the picture menu, 2 the long list of holes,
// and any other value the menu with the mixed rows.
void ControlSpecimen::OnClick_Menu(int kind)
{
    std::vector<ButtonListButtonConfig> rows;
    if (kind == 0) {
        for (auto const type : {ButtonListType::TakePicture, ButtonListType::TakeVideo,
                 ButtonListType::ChoosePicFromCameraRoll, ButtonListType::RemovePicture}) {
            // The helper may have no row for a type; such a type is left out of the menu.
            if (auto const row = ButtonListHelper::Get(type, {}))
                rows.push_back(*row);
        }
        BottomMenuOverlay::Open("Picture", /*showCloseButton=*/true, rows);
        return;
    }
    if (kind == 2) {
        // Eighteen rows make the menu long enough to try its scrolling. Only hole 1 starts out
        // selected.
        for (int hole = 1; hole <= 18; ++hole)
            rows.push_back({ButtonType::Radio, "Start on hole " + std::to_string(hole), {}, {}, hole == 1});
        BottomMenuOverlay::Open("Shotgun start", /*showCloseButton=*/true, rows);
        return;
    }
    // Shortens the rows below: icon and selection may be omitted, and the fourth member is left
    // empty for all of them.
    auto const add = [&](ButtonType type, std::string text, std::string icon = {}, bool isSelected = false) {
        rows.push_back({type, std::move(text), std::move(icon), {}, isSelected});
    };
    add(ButtonType::TextElement, "Every kind of row");
    add(ButtonType::ArrowButton, "Leads on", "settings");
    add(ButtonType::Disabled, "Not now", "settings");
    add(ButtonType::Toggle, "On or off", "notifications", /*isSelected=*/true);
    add(ButtonType::Spacer, {});
    add(ButtonType::Statistics, "Chosen", {}, /*isSelected=*/true);
    // Two radio rows, one selected and one not, so both looks can be compared.
    add(ButtonType::Radio, "One of several", {}, /*isSelected=*/true);
    add(ButtonType::Radio, "Another");
    add(ButtonType::BigButton, "Show all");
    add(ButtonType::Confirm, "Delete all");
    // Has neither a title nor a close button, unlike the two menus above.
    BottomMenuOverlay::Open({}, /*showCloseButton=*/false, rows);
}

// Lists private handlers and fields, which is possible because the function belongs to the class.
// A new handler has to be added here as well before the page can use it.
MemberTable const& ControlSpecimen::Members()
{
    static auto const table = MemberTable::Of<ControlSpecimen>({
        Handler<&ControlSpecimen::OnClick_OkPopup>(),
        Handler<&ControlSpecimen::OnClick_Info>(),
        Handler<&ControlSpecimen::OnClick_Confirmation>(),
        Handler<&ControlSpecimen::OnClick_Loading>(),
        Handler<&ControlSpecimen::OnClick_Toast>(),
        Handler<&ControlSpecimen::OnClick_FloatingToast>(),
        Handler<&ControlSpecimen::OnClick_Permission>(),
        Handler<&ControlSpecimen::OnClick_Update>(),
        Handler<&ControlSpecimen::OnClick_Welcome>(),
        Handler<&ControlSpecimen::OnClick_Route>(),
        Handler<&ControlSpecimen::OnClick_Sheet>(),
        Handler<&ControlSpecimen::OnClick_Menu>(),
        Handler<&ControlSpecimen::OnClick_Hint>(),
        Handler<&ControlSpecimen::OnClick_Photo>(),
        Field<&ControlSpecimen::_hint>(),
        Field<&ControlSpecimen::_photo>(),
        Field<&ControlSpecimen::_sheet>(),
        Field<&ControlSpecimen::_toast>(),
        Field<&ControlSpecimen::_floatingToast>(),
    });
    return table;
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<ControlSpecimen>("ControlSpecimen");

}
