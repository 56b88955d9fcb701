/*
 * Reads a game code out of whatever the golfer typed or pasted and asks the routing service to
 * join that game. The enter key and the button take the same path into JoinGameWithCode. Each
 * failure, an empty code included, ends in HandleJoinGameFailed, which marks the field and shows a
 * message under the view's control until the view begins anew.
 */
#include "Core/Text.h"
#include "Lark/Controls/Input/InputFieldWrapper.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"

namespace Lark::Play {

using GameSession::GameService;

namespace {

// Friends pass a code on in a message ("Join code: HPXGBT") or a link, and keyboards put blanks around it.
std::string FindCode(std::string_view text)
{
    // The query goes first, because it may itself hold a colon or slash that the next step would
    // take for the last one.
    text = text.substr(0, text.find('?'));
    // Without a colon or slash the search gives npos, and adding 1 wraps it to 0, so nothing is
    // removed. "Join code: HPXGBT" leaves " HPXGBT", and "join/HPXGBT?a=b" leaves "HPXGBT". A text
    // that ends in a slash leaves nothing, which the caller treats as an invalid code.
    text.remove_prefix(text.find_last_of(":/") + 1);
    std::string code(Text::Trim(text));
    // Trimming leaves the blanks inside, so "HPX GBT" becomes "HPXGBT" only here.
    std::erase(code, ' ');
    return code;
}

}

// Takes the code of a game, to play or to watch.
class JoinGameWithCodeView final : public Shell::ViewBase {
public:
    static MemberTable const& Members();

private:
    void OnCreate() override;
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;

    Task<> JoinGameWithCode();
    void HandleJoinGameFailed(ErrorPtr const& error);
    void OnClick_Back() { Shell::Router::PreviousOrDefault(); }

    Handle<Controls::InputFieldWrapper> _codeInputWrapper;
    Handle<Stage::Button> _enterCodeButton;
    Handle<Stage::Label> _errorText;
};

void JoinGameWithCodeView::OnCreate()
{
    ViewBase::OnCreate();
    _codeInputWrapper->OnEntered = [this] { _enterCodeButton->Click(); };
}

void JoinGameWithCodeView::OnOpen(Shell::ViewContext const& /*context*/, bool /*isPrevious*/)
{
    // The current game is dropped on every opening, also when the golfer comes back to this view.
    GameSession::GameManager::Clear();
    // Otherwise the typed code and its message are still there on return.
    if (BeginsAnew()) {
        _errorText->GetNode()->SetActive(false);
        _codeInputWrapper->Clear();
    }
    _codeInputWrapper->GetInputField()->Select();
}

Task<> JoinGameWithCodeView::JoinGameWithCode()
{
    auto const code = FindCode(_codeInputWrapper->Text());
    if (code.empty())
        co_return HandleJoinGameFailed(Error::InvalidGameCode());

    // The indicator lives until the coroutine ends, so input stays blocked during the request and
    // while a failure is being shown.
    Shell::LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
    if (auto const error = co_await Services::Need<GameService>().Routing.JoinWithCode(code))
        HandleJoinGameFailed(error);
}

void JoinGameWithCodeView::HandleJoinGameFailed(ErrorPtr const& error)
{
    _codeInputWrapper->SetFailedColor();
    _codeInputWrapper->PlayValidationFailShakeAnimation();
    // The two expected failures have texts of their own and aren't logged. Anything else gets a
    // text made from the error, and goes to the log and to analytics.
    if (error->CompareTo(Error::TallisGameNotOpen())) {
        _errorText->SetText(Texts::ScriptLocalization::Get("Popup_ScoringDisabled"));
    } else if (error->CompareTo(Error::InvalidGameCode())) {
        _errorText->SetText(Texts::ScriptLocalization::Get("Popup_InvalidGameCode"));
    } else {
        _errorText->SetText(Texts::ScriptLocalization::FormatMessage(error, /*includeExtraInfo=*/false));
        error->DebugLog("JoinGameWithCodeView::JoinGameWithCode: ");
        Services::Need<GameService>().Analytics.Error(error, {{"event_action", "JoinGameWithCode"}});
    }
    _errorText->GetNode()->SetActive(true);
}

MemberTable const& JoinGameWithCodeView::Members()
{
    static auto const table = MemberTable::Of<JoinGameWithCodeView, ViewBase>({
        Field<&JoinGameWithCodeView::_codeInputWrapper>(),
        Field<&JoinGameWithCodeView::_enterCodeButton>(),
        Field<&JoinGameWithCodeView::_errorText>(),
        Handler<&JoinGameWithCodeView::JoinGameWithCode>(),
        Handler<&JoinGameWithCodeView::OnClick_Back>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<JoinGameWithCodeView>("JoinGameWithCodeView");

}
