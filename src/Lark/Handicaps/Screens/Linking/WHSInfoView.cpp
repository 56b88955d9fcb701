#include <string>
#include <vector>

#include "Core/Event.h"
#include "Core/Format.h"
#include "Lark/Controls/Tabs/UIPagingComponent.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Handicaps/Model/WHSProvider.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Screens/Linking/FGULoginPopup.h"
#include "Lark/Handicaps/Screens/Linking/SGFLoginPopup.h"
#include "Lark/Handicaps/Screens/Linking/WHSInfoPage.h"
#include "Lark/Handicaps/Services/ProviderAPI.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/RoutingHistory.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Navigation/ViewContext.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Layout/Layout.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {

using namespace Stage;
using Shell::Router;

// Tells page by page what linking the federation's account brings, and leads to its login.
class WHSInfoView final : public Shell::ViewBase {
public:
    static MemberTable const& Members();

private:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnClose(bool) override { _providerChange.End(); }
    void UpdateUI();
    void ShowArrows();
    void OnClick_PreviousPage() { _pager->PrevPage(); }
    void OnClick_NextPage() { _pager->NextPage(); }
    void OnClick_OpenProviderLogin();
    void OnClick_Back();

    Handle<Controls::UIPagingComponent> _pager;
    Handle<Node> _hcpSyncPage;
    Handle<Node> _hcpSyncPageLite;
    std::vector<Handle<WHSInfoPage>> _pages;
    Handle<Label> _federation;
    Handle<Node> _previous;
    Handle<Node> _next;
    Handle<Node> _loginButton;
    std::string _from;
    Subscription _providerChange;
};

void WHSInfoView::OnOpen(Shell::ViewContext const& context, bool)
{
    _from = context.GetParamOrDefault("callback");
    _providerChange = Whs().Manager.OnProviderChange.Add([this] { UpdateUI(); });
    UpdateUI();
}

void WHSInfoView::UpdateUI()
{
    auto const provider = Whs().Manager.ProviderType();
    bool const canLink = provider != WHSProvider::Lark && !(ProviderAPI::IsReady() && Whs().Manager.IsLoggedIn());
    _hcpSyncPage->SetActive(canLink && provider != WHSProvider::UHS);
    _hcpSyncPageLite->SetActive(canLink && provider == WHSProvider::UHS);
    _loginButton->SetActive(canLink);
    _federation->SetText(FederationName());
    for (auto const& page : _pages)
        page->Init(provider);
    Layout::Rebuild(GetNode());
    _pager->RefreshPageCount();
    _pager->SetPage(0);
}

void WHSInfoView::ShowArrows()
{
    _previous->SetActive(_pager->CurrentPage > 0);
    _next->SetActive(!_pager->IsLastPage());
}

void WHSInfoView::OnClick_OpenProviderLogin()
{
    if (Whs().Manager.ProviderType() == WHSProvider::UHS)
        FGULoginPopup::Open(_from);
    else if (Whs().Manager.ProviderType() == WHSProvider::SGF)
        SGFLoginPopup::Open(_from);
    else
        Whs().OpenProvider();
}

void WHSInfoView::OnClick_Back()
{
    if (_from.empty()) {
        Router::PreviousOrDefault();
        return;
    }
    Router::History().RemoveLatest();
    if (_from == WHSService::RoutingIdentifierRoundSummary) // The usual route would go on to send the round.
        Router::Next(Format::Text(
            "/roundsummaryview/{0}/{1}", GameSession::GameManager::CurrentRoundId(), Shell::SignedInUserId()));
    else if (_from == WHSService::RoutingIdentifierRegistration && Whs().Manager.ProviderType() == WHSProvider::UHS)
        Router::Next("/whs/confirmaccount/from/registration");
    else
        Router::Next(GetReturnRoute(_from));
}

MemberTable const& WHSInfoView::Members()
{
    static auto const table = MemberTable::Of<WHSInfoView, ViewBase>({
        Field<&WHSInfoView::_pager>(),
        Field<&WHSInfoView::_hcpSyncPage>(),
        Field<&WHSInfoView::_hcpSyncPageLite>(),
        Field<&WHSInfoView::_pages>(),
        Field<&WHSInfoView::_federation>(),
        Field<&WHSInfoView::_previous>(),
        Field<&WHSInfoView::_next>(),
        Field<&WHSInfoView::_loginButton>(),
        Handler<&WHSInfoView::ShowArrows>(),
        Handler<&WHSInfoView::OnClick_PreviousPage>(),
        Handler<&WHSInfoView::OnClick_NextPage>(),
        Handler<&WHSInfoView::OnClick_OpenProviderLogin>(),
        Handler<&WHSInfoView::OnClick_Back>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<WHSInfoView>("WHSInfoView");

}
