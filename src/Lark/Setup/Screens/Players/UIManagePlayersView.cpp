/*
 * Lets the user fill one group by tapping candidates, searching by name or opening the form for a
 * temporary player. The view keeps only a key to the group and looks the group up whenever it
 * needs it, because the game can change underneath. Changes of the game and news from the
 * candidate source both end in RefreshUI, which rebuilds the header, the places and the whole
 * list. Taps start an addition or removal and do not touch the list themselves. Closing the view
 * tidies up the group and the teams.
 */
#include <fmt/format.h>

#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Game/Model/Operations/TeamUtils.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/GameSession/Screens/GameView.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Setup/Screens/Groups/GroupActions.h"
#include "Lark/Setup/Screens/Players/AddTemporaryPlayerElement.h"
#include "Lark/Setup/Screens/Players/GroupPlayersContainer.h"
#include "Lark/Setup/Screens/Players/ManagePlayersPlayerElement.h"
#include "Lark/Setup/Services/GamePolicyUtils.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Setup {

using namespace Game;
using Shell::Router;
using Texts::ScriptLocalization::Get;
namespace GameManager = GameSession::GameManager;

// Fills one group with friends, recent partners, golfers found by name and temporary players.
class UIManagePlayersView final : public GameSession::GameView {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<UIManagePlayersView, GameView>({
            Field<&UIManagePlayersView::_container>(),
            Field<&UIManagePlayersView::_title>(),
            Field<&UIManagePlayersView::_statusText>(),
            Field<&UIManagePlayersView::_groupFullElement>(),
            Field<&UIManagePlayersView::_searchInput>(),
            Field<&UIManagePlayersView::_list>(),
            Field<&UIManagePlayersView::_temporaryPlayerElement>(),
            Field<&UIManagePlayersView::_userElementTemplate>(),
            Handler<&UIManagePlayersView::SearchInputTextChanged>(),
            Handler<&UIManagePlayersView::OnClick_Done>(),
        });
        return table;
    }

private:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious, GameEventPtr const& game,
        EventRoundPtr const& round, RoundGroupPtr const& group) override
    {
        // On the way back the route may name a local id that the server has replaced since.
        auto const target =
            game ? game->GetGroupById(StringExtensions::AsLong(context.GetParamOrDefault("groupid"))) : nullptr;
        // A found group always replaces the key. If none is found on the way back, the former key
        // stays; on a forward opening it is cleared, so that the group of an earlier visit is not
        // filled by mistake.
        if (target)
            _group = {*game, *target};
        else if (!isPrevious)
            _group = {};

        // This has to be set before OnCurrentGameChanged is called below, which leaves the view
        // for a missing group only while it is open.
        _isOpen = true;
        if (BeginsAnew()) {
            _searchInput->SetText("");
            _list->ScrollToStart();
        }
        TaskUtils::Forget(_candidates.Open());
        // The field may still hold text when the user comes back, so the search is started again
        // from it and the results match what is shown.
        _candidates.Search(_searchInput->Text());
        OnCurrentGameChanged(game, round, group);
    }

    void OnCurrentGameChanged(GameEventPtr const&, EventRoundPtr const&, RoundGroupPtr const&) override
    {
        // A group that is gone sends the user to the default route, but only while the view is
        // open.
        if (GroupActions::Find(_group))
            RefreshUI();
        else if (_isOpen)
            Router::Default();
    }

    void OnClose() override
    {
        // Cleared first, so that a change of the game during or after the tidying below cannot
        // navigate away from the next screen.
        _isOpen = false;
        _candidates.Close();
        _list->ShowLoading();
        // The group may have been removed in the meantime, and then there is nothing to tidy.
        if (auto const group = GroupActions::Find(_group)) {
            GameManager::Current()->EnsureGroupValidity(GameManager::CurrentRound(), group);
            TeamUtils::RemoveOrphanTeams(*GameManager::Current(), /*ignoreEvents=*/false);
        }
    }

    void RefreshUI()
    {
        auto const game = GameManager::Current();
        auto const round = GameManager::CurrentRound();
        auto const group = GroupActions::Find(_group);
        // The candidate source can call this at a moment when the group does not exist, so the
        // check is needed here as well.
        if (!group)
            return;
        _title->SetText(
            Texts::Outside(GameLocalizationExtensions::GetLocalizedName(group.get(), Get("ManagePlayersView_1"))));
        // With three players in a group for four this reads 3/4.
        _statusText->SetText(fmt::format("{}/{}", group->GetPlayers().size(), round->MaxPlayersInGroup()));
        _groupFullElement->SetActive(GroupLayout::IsFull(*round, *group));
        _container->Setup(game, *round, *group);

        Controls::RowList rows;
        auto const add = [&](Candidate const& candidate) {
            // The pointers and the candidate are captured by value because the row is filled after
            // this method's locals may be gone.
            rows.AddWith(_userElementTemplate, [this, game, group, candidate](ManagePlayersPlayerElement& row) {
                row.SetUserData(
                    *game, *group, candidate, [this](PlayerPtr const& player) { AddPlayerToGroup(*player); });
            });
        };
        // A search result replaces the usual lists completely, even if nobody was found; the row
        // for a temporary player is then left out, too.
        if (auto const& found = _candidates.SearchResults()) {
            std::ranges::for_each(*found, add);
        } else {
            rows.Add(_temporaryPlayerElement, [this] { OnClick_AddTemporaryPlayer(); });
            std::ranges::for_each(CandidateSource::GetOwn(*game), add);
            auto const recent = _candidates.GetRecent(*game);
            // The header is added only if somebody follows it.
            if (!recent.empty())
                rows.AddHeader(Get("RecentlyPlayedWith"));
            std::ranges::for_each(recent, add);
            if (!_candidates.Friends().empty())
                rows.AddHeader(Get("Friends"));
            std::ranges::for_each(_candidates.Friends(), add);
        }
        _list->Show(std::move(rows));
    }

    void SearchInputTextChanged(std::string text) { _candidates.Search(std::move(text)); }

    // Or takes the player out again.
    void AddPlayerToGroup(Player const& player)
    {
        // Looked up anew at the tap, since the row may have been built from an older state of the
        // group.
        auto const group = GroupActions::Find(_group);
        if (!group)
            return;
        // Membership is tested before the policy, so a player can be taken out even if the policy
        // would not let them be added now.
        if (group->HasPlayer(player.UserId))
            TaskUtils::Forget(GroupActions::RemovePlayer(player.UserId));
        else if (GamePolicyUtils::IsAllowedToAddPlayerToGame(player))
            TaskUtils::Forget(GroupActions::AddPlayer(_group, player));
    }

    void OnClick_AddTemporaryPlayer()
    {
        // In a full group the tap does nothing. The group's id travels in the route, and the form
        // reads it from there.
        auto const group = GroupActions::Find(_group);
        if (group && !GroupLayout::IsFull(*GameManager::CurrentRound(), *group))
            Router::Next(fmt::format("/gamesetup/groups/addtemp/{}", group->Id()));
    }

    void OnClick_Done() { Router::PreviousOrDefault(); }

    Handle<GroupPlayersContainer> _container;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _statusText;
    Handle<Stage::Node> _groupFullElement;
    Handle<Stage::InputField> _searchInput;
    Handle<Controls::ItemList> _list;
    Handle<AddTemporaryPlayerElement> _temporaryPlayerElement;
    Handle<ManagePlayersPlayerElement> _userElementTemplate;

    bool _isOpen = false; // The game can change before the view has its group.
    GroupLayout::GroupKey _group;
    // Calls RefreshUI whenever the source has news, which relies on _group to find the group
    // again.
    CandidateSource _candidates{this, [this] { RefreshUI(); }};
    // Declared after _candidates, so it is destroyed before the source it listens to.
    Subscription _found = _candidates.OnFound.Add([this] { _list->ScrollToStart(); });
};

static auto const Registered = Stage::ComponentType::Add<UIManagePlayersView>("UIManagePlayersView");

}
