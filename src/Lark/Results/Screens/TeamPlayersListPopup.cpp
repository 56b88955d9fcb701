#include "Lark/Results/Screens/TeamPlayersListPopup.h"

#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Social/Screens/UserElement.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Results {

using namespace Stage;

void TeamPlayersListPopup::Open(std::string const& teamName, Players const& players) { Show({teamName, players}, {}); }

void TeamPlayersListPopup::Open(
    std::string const& redName, Players const& redPlayers, std::string const& blueName, Players const& bluePlayers)
{
    Show({redName, redPlayers, "TEAM_RED"}, {blueName, bluePlayers, "TEAM_BLUE"});
}

void TeamPlayersListPopup::Open(Players const& redPlayers, Players const& bluePlayers)
{
    Open("", redPlayers, "", bluePlayers);
}

void TeamPlayersListPopup::Show(Side const& first, Side const& second)
{
    auto const popup = Shell::AppCanvas::Instance()->OpenResourceToView<TeamPlayersListPopup>(
        "UI/Overlays/TeamPlayersListPopup", /*ignoreStatusBarAndSafeArea=*/true);
    popup->FillTeam(first, *popup->_teamName, popup->_teamContainer.Get());
    popup->FillTeam(second, *popup->_team2Name, popup->_team2Container.Get());
}

void TeamPlayersListPopup::FillTeam(Side const& side, Label& name, Node* container)
{
    auto const color = Shell::ColorManager::GetColor(side.Color);
    name.GetNode()->SetActive(!side.Name.empty());
    name.SetText(side.Name);
    name.SetColor(color);

    PoolingSystem::ReleaseChildren(container);
    container->SetActive(!side.Players.empty());
    for (auto const& player : side.Players) {
        auto const row =
            PoolingExtensions::AddChildren(container, _playerTemplate.Get())->GetComponent<Social::UserElement>();
        row->IsProfileClickDisabled = true;
        row->SetUserData(*player, /*hcp=*/{}, /*teeboxName=*/{}, {.ShowDivider = player != side.Players.back()});
        if (side.Name.empty())
            row->SetColor(color);
    }
}

void TeamPlayersListPopup::OnClick_Close() { PoolingSystem::Release(this); }

MemberTable const& TeamPlayersListPopup::Members()
{
    static auto const table = MemberTable::Of<TeamPlayersListPopup>({
        Field<&TeamPlayersListPopup::_teamName>(),
        Field<&TeamPlayersListPopup::_teamContainer>(),
        Field<&TeamPlayersListPopup::_team2Name>(),
        Field<&TeamPlayersListPopup::_team2Container>(),
        Field<&TeamPlayersListPopup::_playerTemplate>(),
        Handler<&TeamPlayersListPopup::OnClick_Close>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<TeamPlayersListPopup>("TeamPlayersListPopup");

}
