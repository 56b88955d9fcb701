#include "Lark/Controls/Lists/PageState.h"

#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;
namespace Localization = Texts::ScriptLocalization;

namespace {

struct Reason {
    std::string Icon;
    std::string Title;
    std::string Text;
};

Reason FromTerms(std::string icon, std::string const& term)
{
    return {std::move(icon), Localization::Get(term + "_Title"), Localization::Get(term + "_Text")};
}

// Most failed requests have the code of a network error, also those that the server has answered. The status tells them
// apart. An error's own message is for developers and never shows.
Reason Explain(ErrorPtr const& error)
{
    if (error->StatusCode == 401 || error->CompareTo(Error::InvalidSession()))
        return FromTerms("lock", "Failure_SignedOut");
    if (!error->IsNetworkError() && Localization::HasLocalization(error) && error->Code >= 1)
        return {"error", Localization::FormatTitle(error),
            Localization::Get(*Localization::GenerateErrorContentLocKey(*error))};
    if (error->StatusCode == 403)
        return FromTerms("lock", "Failure_Forbidden");
    if (error->IsServerError() || error->CompareTo(Error::ServerError()))
        return FromTerms("error", "Failure_Server");
    if (error->CompareTo(Error::RequestTimedOut()))
        return FromTerms("signal_wifi_off", "Failure_Timeout");
    bool const wasAnswered = error->StatusCode > 0 || error->HasMetadata("response_type");
    if (!wasAnswered
        && (error->CompareTo(Error::NetworkError()) || error->CompareTo(Error::RequestConnectionTimedOut())))
        return FromTerms("signal_wifi_off", "Failure_Offline");
    return FromTerms("error", "Failure_Other");
}

}

void FailureNotice::Setup(ErrorPtr const& error, std::function<void()> retry)
{
    _retry = std::move(retry);
    auto const reason = Explain(error);
    _icon->SetIcon(reason.Icon);
    _title->SetText(reason.Title);
    _text->SetText(reason.Text);
}

void FailureNotice::OnClick_Retry()
{
    if (auto const retry = _retry) // A copy: failing again at once replaces it.
        retry();
}

void PageState::ShowFailed(ErrorPtr const& error)
{
    _failed->Setup(error, [this] {
        ShowLoading();
        OnRetry();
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
