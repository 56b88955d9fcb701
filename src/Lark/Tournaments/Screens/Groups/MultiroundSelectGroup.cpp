/*
 * Lets the user pick a group through the shared selection element. Opening initializes the element
 * with the game, round and group, a change of the game updates it, and closing cleans it up.
 * Choosing a group makes it the current one and leads on to entering scores.
 */
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Setup/Screens/Groups/SelectGroupBase.h"
#include "Lark/Tournaments/Screens/MultiroundViewLayer.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

using namespace Game;
using namespace GameSession;

// Chooses the group that the user scores for, in a round of a tournament or of a Red-vs-Blue event.
class MultiroundSelectGroup final : public MultiroundViewLayer {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<MultiroundSelectGroup, MultiroundViewLayer>({
            Field<&MultiroundSelectGroup::_selectGroup>(),
        });
        return table;
    }

private:
    void OnTournamentOpen(Shell::ViewContext const&, bool, GameEventPtr const& game, EventRoundPtr const& round,
        RoundGroupPtr const& group) override
    {
        // The callback is a static function, so it holds no pointer to this view. Groups can't be
        // edited from here.
        _selectGroup->Initialize(game, round, group, &OnJoinGame, /*allowGroupEdit=*/false);
    }

    void OnTournamentChanged(GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group) override
    {
        _selectGroup->UpdateView(game, round, group);
    }

    void OnClose() override { _selectGroup->Cleanup(); }

    static void OnJoinGame(RoundGroupPtr const& group)
    {
        // The group must become current first, since neither of the next two calls is given it.
        // The route to the scores comes last, once the group and the spectate state are set.
        GameManager::SetCurrentGroupId(group->Id());
        GameManager::UpdateSpectateState(/*forceSpectate=*/false);
        Services::Need<GameService>().Routing.RouteToEnterScore();
    }

    Handle<Setup::SelectGroupBase> _selectGroup;
};

static auto const Registered = Stage::ComponentType::Add<MultiroundSelectGroup>("MultiroundSelectGroup");

}
