/*
 * Lists the game formats that the user can choose from for one slot of a tournament. Opening reads
 * the slot from the "modeslot" parameter and gives it to the page, then goes through the same
 * update as a later change of the game. That update shows the formats for the game's round
 * template, or reports an error and leaves by the default route if there is none.
 */
#include "Lark/Setup/Screens/Formats/GameFormatListPage.h"
#include "Lark/Setup/Screens/Round/SetupErrors.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Tournaments/Screens/MultiroundViewLayer.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

// The formats that can be a tournament's primary game or its side game.
class MultiroundGameFormatListView final : public MultiroundViewLayer {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<MultiroundGameFormatListView, MultiroundViewLayer>({
            Field<&MultiroundGameFormatListView::_page>(),
        });
        return table;
    }

private:
    void OnTournamentOpen(Shell::ViewContext const& context, bool isPrevious, Game::GameEventPtr const& game,
        Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group) override
    {
        _page->Open(context.GetParamOrDefault("modeslot") == "primary", /*keepsPosition=*/isPrevious);
        // Open comes first, so the page knows its slot before this call shows the formats.
        OnTournamentChanged(game, round, group);
    }

    void OnTournamentChanged(
        Game::GameEventPtr const& game, Game::EventRoundPtr const&, Game::RoundGroupPtr const&) override
    {
        auto const roundTemplate = game->RoundTemplate;
        if (!roundTemplate) {
            // Id 0 is reported as an invalid game, a game with another id as a tournament with a
            // faulty configuration.
            Setup::ReportError(game->Id() == 0 ? Error::InvalidGame() : Error::UserTournamentInvalidConfig(),
                "MultiroundGameFormatListView", "OnCurrentGameChanged");
            Shell::Router::Default();
            return;
        }
        _page->Show(game, roundTemplate, Game::EventType::Multiround);
    }

    Handle<Setup::GameFormatListPage> _page;
};

static auto const Registered = Stage::ComponentType::Add<MultiroundGameFormatListView>("MultiroundGameFormatListView");

}
