/*
 * Lists the groups of the current round for viewing, with their number in the title. A change of
 * the game builds the rows anew from the groups that have players, with one of two cards depending
 * on whether the round is a team game. Closing puts the loading state back, so the next opening
 * doesn't start with old rows.
 */
#include "Core/Format.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Screens/Groups/GroupCard.h"
#include "Lark/Tournaments/Screens/MultiroundViewLayer.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

using namespace Game;

// The groups of the current round that have players, in a tournament or a Red-vs-Blue event.
class GroupListView final : public MultiroundViewLayer {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<GroupListView, MultiroundViewLayer>({
            Field<&GroupListView::_title>(),
            Field<&GroupListView::_list>(),
            Field<&GroupListView::_groupElement>(),
            Field<&GroupListView::_teamGroupElement>(),
            Handler<&GroupListView::OnClick_Close>(),
        });
        return table;
    }

private:
    void OnTournamentChanged(GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const&) override
    {
        // Id 0 means that there is no real game to list, so the view closes itself.
        if (game->Id() == 0)
            return OnClick_Close();
        Controls::RowList rows;
        // Without a round the list is shown empty and the title counts 0.
        if (round) {
            // The primary and the side game are judged together, once for the round, so its groups
            // share one kind of card.
            bool const isTeamGame =
                Game::GameFormatSettings::IsTeamGame({round->PrimaryGame(), round->SecondaryGame()});
            for (auto const& group : game->GetGroups(round->Id())) {
                if (!group->GetPlayers().empty())
                    rows.Add(isTeamGame ? _teamGroupElement : _groupElement, game, round, group);
            }
        }
        // The count must be read before the rows are moved into the list. It leaves out groups
        // without players.
        _title->SetText(Format::Text("{0} ({1})", Texts::ScriptLocalization::Get("Groups"), rows.Count()));
        _list->Show(std::move(rows));
    }

    void OnClose() override
    {
        _title->SetText("");
        _list->ShowLoading();
    }

    void OnClick_Close() { Shell::Router::PreviousOrDefault(); }

    Handle<Stage::Label> _title;
    Handle<Controls::ItemList> _list;
    Handle<GroupCard> _groupElement;
    Handle<GroupCard> _teamGroupElement;
};

static auto const Registered = Stage::ComponentType::Add<GroupListView>("GroupListView");

}
