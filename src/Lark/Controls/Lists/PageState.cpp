/*
 * Shows one of three looks over a page, or none, and words a failure for the golfer. ShowFailed
 * hands the error and a retry callback to the notice, which picks its icon, texts and button from
 * the explained cause. The button and the return of the connection run the same callback, except
 * that the button logs out when the session has ended. The connection's event only sets a flag,
 * and the notice's OnUpdate acts on it once the view may update.
 */
#include "Lark/Controls/Lists/PageState.h"

#include <algorithm>
#include <utility>

#include "Core/TaskUtils.h"
#include "Lark/Api/Connection.h"
#include "Lark/Shell/Display/DisplayManager.h"
#include "Lark/Shell/LogOut.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Texts/FailureText.h"
#include "Stage/Input/Input.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

namespace {

char const* IconOf(Texts::FailureCause cause)
{
    using enum Texts::FailureCause;
    switch (cause) {
    case SignedOut:
    case Forbidden:
        return "lock";
    case NoAnswer:
    case Offline:
        return "wifi_off";
    default:
        return "error";
    }
}

}

void FailureNotice::Setup(ErrorPtr const& error, std::function<void()> retry)
{
    _retry = std::move(retry);
    auto const explanation = Texts::Explain(error, Texts::FailedThing::Page);
    _isSignedOut = explanation.Cause == Texts::FailureCause::SignedOut;
    _icon->SetIcon(IconOf(explanation.Cause));
    _title->SetText(explanation.Title);
    _text->SetText(explanation.Text);
    // The null test has to come first, as the rest dereferences the error. Without an error, or
    // with a SubCode of 0, the button stays.
    bool const isGone = error && error->SubCode > 0 && error->HasMetadata(Api::Connection::ServerErrorKey)
        && Api::Connection::IsMissing(*error);
    _button->SetActive(!isGone);
    _buttonText->SetTerm(_isSignedOut ? "Failure_SignIn" : "Failure_TryAgain");

    // The callback and the texts above are taken over even for the same failure, while its
    // subscription and a pending _isBack are kept.
    if (std::exchange(_error, error) == error) // The same failure, in a row that was scrolled out of view for instance.
        return;
    _isBack = false;
    _back = {};
    if (Texts::IsServerAtFault(error))
        _back = Api::Connection::OnBack().Add([this] { _isBack = true; });
}

// What doesn't show waits until the golfer comes back to it.
void FailureNotice::OnUpdate()
{
    if (!_isBack)
        return;
    auto const view = GetNode()->GetComponentInParent<Shell::ViewBase>();
    if (view && !view->ShouldUpdate())
        return;
    // Cleared before the call, because retry may lead to Setup again; each signal thus gives one
    // attempt.
    _isBack = false;
    if (auto const retry = _retry)
        retry();
}

void FailureNotice::OnClick_Retry()
{
    if (_isSignedOut)
        return TaskUtils::Forget(Shell::LogOut());
    if (auto const retry = _retry) // A copy: failing again at once replaces it.
        retry();
}

void PageState::ShowFailed(ErrorPtr const& error)
{
    _failed->Setup(error, [this] {
        // The skeleton comes first, so that a listener that shows content or another failure at
        // once has the last word.
        ShowLoading();
        if (OnRetry.TemplateListenerCount() + OnRetry.CodeListenerCount() > 0)
            OnRetry();
        else
            Shell::RouteViewController::ReopenView();
    });
    ShowOnly(_failed->GetNode());
}

// Keeps the empty state of a search in the middle of what the keyboard leaves free.
void PageState::OnUpdate()
{
    auto const place = GetNode()->WorldRect();
    if (place.Height <= 0
        || GetScene().GetInput().IsHeld()) // The tap that closes the keyboard may be meant for a button.
        return;
    // A keyboard of 300 over a place whose bottom is at 100 covers 200. If the place is 800 high
    // in the world and 400 in its own units, that makes 100 units, and the empty state rises by
    // half of it, 50. It never rises by more than half the room it leaves free.
    auto const covered = std::max(0.f, Shell::DisplayManager::KeyboardHeight() - std::max(0.f, place.Bottom()));
    auto const room = std::max(0.f, GetNode()->Height() - _empty->Height());
    auto const lift = std::min(covered * GetNode()->Height() / place.Height, room) / 2;
    // Only the difference is applied, so the position given by the template is kept and comes back
    // when the lift returns to 0.
    if (auto const former = std::exchange(_lift, lift); former != lift)
        _empty->SetAnchoredY(_empty->AnchoredPosition().Y + lift - former);
}

void PageState::ShowOnly(Node const* shown)
{
    for (auto const look : {_loading.Get(), _empty.Get(), _failed->GetNode()})
        look->SetActive(look == shown);
    // With nullptr the whole cover goes inactive, not just its looks.
    GetNode()->SetActive(shown != nullptr);
}

MemberTable const& FailureNotice::Members()
{
    static auto const table = MemberTable::Of<FailureNotice>({
        Field<&FailureNotice::_icon>(),
        Field<&FailureNotice::_title>(),
        Field<&FailureNotice::_text>(),
        Field<&FailureNotice::_button>(),
        Field<&FailureNotice::_buttonText>(),
        Handler<&FailureNotice::OnClick_Retry>(),
    });
    return table;
}

MemberTable const& PageState::Members()
{
    static auto const table = MemberTable::Of<PageState>({
        Field<&PageState::_loading>(),
        Field<&PageState::_empty>(),
        Field<&PageState::_failed>(),
        Field<&PageState::OnRetry>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<FailureNotice>("FailureNotice"),
    ComponentType::Add<PageState>("PageState"),
};

}
