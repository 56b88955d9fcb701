#include "Lark/Controls/Lists/PageState.h"

#include "Core/TaskUtils.h"
#include "Lark/Shell/LogOut.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Texts/FailureText.h"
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
        return "signal_wifi_off";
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
    _buttonText->SetTerm(_isSignedOut ? "Failure_SignIn" : "Failure_TryAgain");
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
        ShowLoading();
        if (OnRetry.TemplateListenerCount() + OnRetry.CodeListenerCount() > 0)
            OnRetry();
        else
            Shell::RouteViewController::ReopenView();
    });
    ShowOnly(_failed->GetNode());
}

void PageState::ShowOnly(Node const* shown)
{
    for (auto const look : {_loading.Get(), _empty.Get(), _failed->GetNode()})
        look->SetActive(look == shown);
    GetNode()->SetActive(shown != nullptr);
}

MemberTable const& FailureNotice::Members()
{
    static auto const table = MemberTable::Of<FailureNotice>({
        Field<&FailureNotice::_icon>(),
        Field<&FailureNotice::_title>(),
        Field<&FailureNotice::_text>(),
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
