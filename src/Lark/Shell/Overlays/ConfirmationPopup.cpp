/*
 * Asks a yes-or-no question in a popup and passes the answer to the caller's callback. Open
 * fetches the popup from the canvas, has Setup fill it, and then makes it the current one. A click
 * goes through Answer, and once accepted the popup goes back to the PoolingSystem, after sliding
 * out if it is animated. As an instance may be set up more than once, the place of its content is
 * recorded only the first time.
 */
#include "Lark/Shell/Overlays/ConfirmationPopup.h"

#include "Core/MemberTable.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Overlays/DimmerImage.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Shell {

using namespace Stage;
using Texts::ScriptLocalization::Get;

void ConfirmationPopup::Open(std::string const& title, std::string const& text, std::string const& confirmText,
    std::string const& cancelText, std::function<void(bool)> onClick, bool isFullscreen)
{
    auto const path = isFullscreen ? "UI/Overlays/FullscreenConfirmPopup" : "UI/Overlays/ConfirmationPopup";
    auto const canvas = AppCanvas::Instance();
    auto const popup =
        canvas ? canvas->OpenResourceToView<ConfirmationPopup>(path, /*ignoreStatusBarAndSafeArea=*/true) : nullptr;
    // Without a canvas or a popup the question is dropped, and onClick isn't called.
    if (!popup)
        return;
    popup->Setup(title, text, confirmText, cancelText, std::move(onClick));
    SetCurrentPopup(popup);
}

void ConfirmationPopup::Setup(std::string const& title, std::string const& text, std::string const& confirmText,
    std::string const& cancelText, std::function<void(bool)> onClick)
{
    _title->SetText(title);
    _content->SetText(text);
    _confirmText->SetText(confirmText.empty() ? Get("Confirm") : confirmText);
    _cancelText->SetText(cancelText.empty() ? Get("Cancel") : cancelText);
    SetReceiver(std::move(onClick));

    if (!_useAnimations)
        return;
    // The exchange returns the old flag, so this block runs only in the first animated Setup. The
    // position must be read before the next line moves the content to the anchor. Read again in a
    // later Setup, it could be the place where the last slide left the content.
    if (!std::exchange(_initDefaultValues, true)) {
        _popupOnScreenPosition = _popupContentParent->AnchoredPosition();
        _popupContentParent->SetWorldPosition(_contentOutsideScreenAnchor->WorldPosition());
        _dimmer->ResetAlpha();
    }
    Animate(/*animateIn=*/true);
}

void ConfirmationPopup::Animate(bool animateIn, std::function<void()> onComplete)
{
    // Putting the content in its final place first gives that place in world coordinates for the
    // present layout. The blend then starts at the anchor: a share of 0 is the anchor, 0.25 a
    // quarter of the way, 1 the final place. When fading out the share falls from 1 to 0, so the
    // same function slides it out.
    auto const place = [this](float share, bool) {
        _popupContentParent->SetAnchoredPosition(_popupOnScreenPosition);
        auto const shown = _popupContentParent->WorldPosition();
        _popupContentParent->SetWorldPosition(Lerp(_contentOutsideScreenAnchor->WorldPosition(), shown, share));
    };
    if (animateIn)
        _dimmer->FadeIn(place, std::move(onComplete));
    else
        _dimmer->FadeOut(place, std::move(onComplete));
}

void ConfirmationPopup::OnClick(bool isConfirmed)
{
    // If Answer returns false, this click neither animates nor releases the popup.
    if (!Answer(isConfirmed))
        return;
    // The release waits for the end of the fade, or the slide would be cut short. An inactive
    // popup has nothing to show and is released at once.
    if (_useAnimations && GetNode()->IsActiveInHierarchy())
        Animate(/*animateIn=*/false, [this] { PoolingSystem::Release(this); });
    else
        PoolingSystem::Release(this);
}

MemberTable const& ConfirmationPopup::Members()
{
    static auto const table = MemberTable::Of<ConfirmationPopup>({
        Field<&ConfirmationPopup::_title>(),
        Field<&ConfirmationPopup::_content>(),
        Field<&ConfirmationPopup::_confirmText>(),
        Field<&ConfirmationPopup::_cancelText>(),
        Field<&ConfirmationPopup::_useAnimations>(),
        // These three are used only with _useAnimations.
        Field<&ConfirmationPopup::_contentOutsideScreenAnchor>().Optional(),
        Field<&ConfirmationPopup::_popupContentParent>().Optional(),
        Field<&ConfirmationPopup::_dimmer>().Optional(),
        Handler<&ConfirmationPopup::OnClick>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<ConfirmationPopup>("ConfirmationPopup");

}
