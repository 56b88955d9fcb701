/*
 * Holds the user at a dimmed form until the changed terms are accepted or the session is left.
 * TryOpen decides by the user's TermsExpired flag, and OnEnable fills the form and slides it in.
 * Accepting sends the consent, clears the flag in memory and in the local data, and slides the
 * form out before the overlay is released. Declining needs a confirmation and then logs out. The
 * static _isOpen follows OnEnable and OnDisable; it prevents a second overlay and stops a
 * confirmation that comes too late.
 */
#include "Lark/Account/Screens/ToSConsentOverlay.h"

#include "Core/TaskUtils.h"
#include "Lark/Api/Session.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Controls/Input/Buttons/ButtonComponent.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/Layout/Layout.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Account {

using namespace Stage;
using Shell::PopupManager;
using Texts::ScriptLocalization::Get;

bool ToSConsentOverlay::TryOpen(Api::UserObjectPtr const& user)
{
    if (!user || !user->TermsExpired)
        return false;
    auto const canvas = Shell::AppCanvas::Instance();
    if (!_isOpen && canvas)
        canvas->OpenResourceToView("UI/Elements/ToSConsentOverlay", /*ignoreStatusBarAndSafeArea=*/true);
    // True even if there was no canvas to open the overlay on: the result says that consent is
    // due, not that the form is visible.
    return true;
}

void ToSConsentOverlay::OnEnable()
{
    _isOpen = true;
    _bg->SetColor(Shell::ColorManager::GetColor("GLOBAL_DIMMER_COLOR").WithAlpha(0));
    _title->SetText(Get("ToSUpdated_Title"));
    _content->SetText(Get("ToSUpdated_Description"));
    _acceptButton->SetupAsDefault(Get("Accept"), {});
    // The new texts can change the form's height, which the next line reads.
    Layout::Rebuild(_form.Get());
    // A form 600 high starts at -600, just below the lower edge, and slides up to 0.
    _form->SetAnchoredY(-_form->Height());
    MoveTo(0, 0.8f);
}

// Whoever is signed out has nothing to accept.
void ToSConsentOverlay::OnUserGone()
{
    // An overlay that has already been released, as after declining, must not be released a second
    // time.
    if (GetNode()->IsActiveInHierarchy())
        PoolingSystem::Release(this);
}

void ToSConsentOverlay::OnDisable() { _isOpen = false; }

// Form and background take the same 0.25 seconds, so it's enough that the slide alone reports the
// end.
void ToSConsentOverlay::MoveTo(float y, float alpha, std::function<void()> whenDone)
{
    _slide = Tweens::AnchoredY(_form.Get(), y, 0.25f)
                 ->SetEase(Ease::OutSine)
                 ->SetSnapping()
                 ->SetOwner(this)
                 ->OnComplete(std::move(whenDone));
    _fade = Tweens::Fade(_bg.Get(), alpha, 0.25f);
}

Task<> ToSConsentOverlay::TermsAccepted()
{
    auto& users = Services::Need<Api::UserAPI>();
    auto const userId = Services::Need<Api::ISession>().Data().UserId;
    // Remembers whose consent this is. If that user is gone when the answer arrives, it must not
    // touch the next user's data.
    auto const asked = _user.Hold();
    auto const error = co_await users.Consent(userId);
    if (!asked.IsCurrent())
        co_return;
    // The overlay stays open after a failure, so the user can accept again.
    if (error) {
        PopupManager::Error(error);
        co_return;
    }
    if (auto const user = Shell::SignedInUser()) {
        // TryOpen reads this flag; left set, it would ask again in this same session.
        user->TermsExpired = false;
        users.UpdateLocalData(userId); // Not asked again after a restart.
    }
    MoveTo(-_form->Height(), 0, [this] { PoolingSystem::Release(this); });
}

Task<> ToSConsentOverlay::OnClick_Decline()
{
    bool const termsDeclined =
        co_await PopupManager::Confirm(Get("Popup_DeclineToS_Title"), Get("Popup_DeclineToS_Content"));
    OnDeclineConfirmation(termsDeclined);
}

void ToSConsentOverlay::OnDeclineConfirmation(bool termsDeclined)
{
    // The overlay may have closed while the question was open, for instance because the user was
    // signed out. Logging out now could hit somebody who has signed in since.
    if (!termsDeclined || !_isOpen)
        return;
    TaskUtils::Forget(Services::Need<Api::ISession>().LogOut());
    PoolingSystem::Release(this);
}

MemberTable const& ToSConsentOverlay::Members()
{
    static auto const table = MemberTable::Of<ToSConsentOverlay>({
        Field<&ToSConsentOverlay::_bg>(),
        Field<&ToSConsentOverlay::_title>(),
        Field<&ToSConsentOverlay::_content>(),
        Field<&ToSConsentOverlay::_acceptButton>(),
        Field<&ToSConsentOverlay::_form>(),
        Handler<&ToSConsentOverlay::TermsAccepted>(),
        Handler<&ToSConsentOverlay::OnClick_Decline>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<ToSConsentOverlay>("ToSConsentOverlay");

}
