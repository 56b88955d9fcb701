#include "Lark/Setup/Screens/Groups/SelectGroupBase.h"

#include <fmt/format.h>

#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Layout/Layout.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Templates/Template.h"

namespace Lark::Setup {

using namespace Game;
using namespace GameSession;

void SelectGroupElement::Setup(GameEventPtr const& game, RoundGroupPtr const& group, bool isSelected,
    std::function<void(RoundGroupPtr const&)> onClick, bool allowGroupEdit)
{
    _group = group;
    _onClick = std::move(onClick);
    _backgroundImage->SetBorderWidth(0);
    Stage::Templates::ApplyStyle(*_backgroundImage, isSelected ? "slot-picked" : "card");
    _highlight->Show(isSelected);
    _groupName->SetText(Texts::Outside(GameLocalizationExtensions::GetLocalizedName(group.get())));

    auto const players = game->GetPlayersByGroupId(group->Id());
    std::string names;
    for (auto const& player : players)
        names += (names.empty() ? "" : ", ") + Texts::Outside(isSelected ? player->FullName() : player->ShortName());
    _groupPlayers->SetText(names);

    _bottomHolder->SetActive(isSelected);
    _editPlayersButton->SetActive(allowGroupEdit && !game->IsReadOnly && game->Competition.CompetitionType != "weekly");
    for (size_t index = 0; isSelected && index < _avatars.size(); ++index) {
        _avatars[index]->GetNode()->SetActive(index < players.size());
        if (index < players.size())
            _avatars[index]->Setup(players[index]);
    }
    Stage::Layout::Rebuild(GetNode());
}

void SelectGroupElement::OnClick_EditPlayersButton()
{
    Shell::Router::Next(fmt::format("/gamesetup/groups/addplayer/{}", _group->Id()));
}

void SelectGroupBase::Initialize(GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group,
    std::function<void(RoundGroupPtr const&)> onClickDone, bool allowGroupEdit)
{
    _onClickDone = std::move(onClickDone);
    _allowGroupEdit = allowGroupEdit;
    _gameViewTopBar->Init(game, round, /*group=*/nullptr, {.ForceBackButton = true});
    UpdateView(game, round, group);
}

void SelectGroupBase::UpdateView(GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group)
{
    if (!game || !round)
        return;
    auto const onGroupSelected = [](RoundGroupPtr const& selected) {
        GameManager::SetCurrentGroupId(selected->Id());
        GameManager::UpdateSpectateState(/*forceSpectate=*/false);
    };
    Controls::RowList rows;
    bool const isPublished = game->GetGameEventType() != GameEventType::Organization || round->IsConfigured;
    for (auto const& listed : game->GetGroups(round->Id())) {
        if (!isPublished || listed->GetPlayers().empty())
            continue;
        if (rows.IsEmpty())
            rows.Add(_description);
        rows.Add(_groupElementTemplate, game, listed, listed->Id() == GameManager::CurrentGroupId(), onGroupSelected,
            _allowGroupEdit);
    }
    _list->Show(std::move(rows));
    _joinButton->SetInteractable(GameManager::CurrentGroupId() != 0);
    GameManager::SetCurrentHole(GameScoringUtils::GetFirstHoleWithoutScore(game, round, group));
}

void SelectGroupBase::OnLateUpdate() { _bottomShadow->SetActive(_list->Scroll().SpaceBelow() > 1); }

void SelectGroupBase::OnJoinButtonClicked()
{
    if (auto const group = GameManager::CurrentGroup())
        _onClickDone(group);
}

MemberTable const& SelectGroupElement::Members()
{
    static auto const table = MemberTable::Of<SelectGroupElement>({
        Field<&SelectGroupElement::_backgroundImage>(),
        Field<&SelectGroupElement::_highlight>(),
        Field<&SelectGroupElement::_groupName>(),
        Field<&SelectGroupElement::_groupPlayers>(),
        Field<&SelectGroupElement::_bottomHolder>(),
        Field<&SelectGroupElement::_avatars>(),
        Field<&SelectGroupElement::_editPlayersButton>(),
        Handler<&SelectGroupElement::OnClick_Element>(),
        Handler<&SelectGroupElement::OnClick_EditPlayersButton>(),
    });
    return table;
}

MemberTable const& SelectGroupBase::Members()
{
    static auto const table = MemberTable::Of<SelectGroupBase>({
        Field<&SelectGroupBase::_gameViewTopBar>(),
        Field<&SelectGroupBase::_list>(),
        Field<&SelectGroupBase::_description>(),
        Field<&SelectGroupBase::_groupElementTemplate>(),
        Field<&SelectGroupBase::_joinButton>(),
        Field<&SelectGroupBase::_bottomShadow>(),
        Handler<&SelectGroupBase::OnJoinButtonClicked>(),
    });
    return table;
}

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<SelectGroupElement>("SelectGroupElement"),
    Stage::ComponentType::Add<SelectGroupBase>("SelectGroupBase"),
};

}
