#include "Lark/Home/Screens/MainMenu.h"

#include "Lark/Account/Screens/VerifyEmailView.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Session.h"
#include "Lark/Controls/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/URL.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Home {

using Controls::LoadingIndicator;
using Shell::Router;

void MainMenu::OnOpen(Shell::ViewContext const& /*context*/, bool /*isPrevious*/)
{
    ShowRows();
    _scrollRect->StopMovement();
    _scrollRect->SetVerticalPosition(1);
}

void MainMenu::ShowRows()
{
    _verifyEmail->Setup(Shell::SignedInUser(), /*isOwnProfile=*/true, [this] { ShowRows(); });
    ArrangeRows();
}

// Rows may be hidden: a line parts those that show, and a card without any goes too.
void MainMenu::ArrangeRows()
{
    for (auto const& card : _cards) {
        bool isEmpty = true;
        for (auto const& row : card->Find("Content")->Children()) {
            if (!row->IsSelfActive())
                continue;
            if (auto const line = row->Find("Line"))
                line->SetActive(!isEmpty);
            isEmpty = false;
        }
        card->SetActive(!isEmpty);
    }
}

Task<> MainMenu::OnClick_Logout()
{
    auto& session = Services::Need<Api::ISession>();
    if (!session.Data().IsValid()) {
        Router::History().Clear(/*keepLatest=*/false);
        Router::Next("/main");
        co_return;
    }
    // The end of the session leads to the sign-in.
    LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
    auto const error = co_await session.LogOut();
    Router::History().Clear(/*keepLatest=*/true); // Back doesn't lead into the account again.
    if (!error)
        co_return;
    error->DebugLog("MainMenu::OnClick_Logout: ");
    Analytics::LogError(error);
}

void MainMenu::OnClick_OpenSupport() { Shell::Support::OpenSupport(); }

void MainMenu::OnClick_Rules() { Shell::Support::OpenRules(); }

void MainMenu::OnClick_DeleteAccount()
{
    Shell::AppCanvas::Instance()->OpenResourceToView("UI/Views/DeleteAccountView");
}

MemberTable const& MainMenu::Members()
{
    static auto const table = MemberTable::Of<MainMenu, ViewBase>({
        Field<&MainMenu::_scrollRect>(),
        Field<&MainMenu::_cards>(),
        Field<&MainMenu::_verifyEmail>(),
        Handler<&MainMenu::OnClick_Logout>(),
        Handler<&MainMenu::OnClick_OpenSupport>(),
        Handler<&MainMenu::OnClick_Rules>(),
        Handler<&MainMenu::OnClick_DeleteAccount>(),
    });
    return table;
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<MainMenu>("MainMenu");

}
