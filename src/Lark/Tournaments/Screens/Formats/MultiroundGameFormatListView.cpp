#include "Lark/Setup/Screens/Formats/GameFormatListElement.h"
#include "Lark/Setup/Screens/Formats/GameFormatSections.h"
#include "Lark/Setup/Screens/Round/SetupErrors.h"
#include "Lark/Setup/Services/FormatChoice.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Screens/MultiroundViewLayer.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

using Texts::ScriptLocalization::Get;

// The formats that can be a tournament's primary game or its side game.
class MultiroundGameFormatListView final : public MultiroundViewLayer {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<MultiroundGameFormatListView, MultiroundViewLayer>({
            Field<&MultiroundGameFormatListView::_title>(),
            Field<&MultiroundGameFormatListView::_subTitle>(),
            Field<&MultiroundGameFormatListView::_sections>(),
        });
        return table;
    }

private:
    void OnTournamentOpen(Shell::ViewContext const& context, bool isPrevious, Game::GameEventPtr const& game,
        Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group) override
    {
        _isPrimary = context.GetParamOrDefault("modeslot") == "primary";
        _title->SetTerm(_isPrimary ? "PrimaryGame" : "SideGame");
        _subTitle->SetText(Get("GameFormatListView_SubTitle", "Select your {0} game format",
            Get(_isPrimary ? "GameFormatListView_Primary" : "GameFormatListView_Side")));
        if (!isPrevious)
            _sections->ScrollToStart();
        OnTournamentChanged(game, round, group);
    }

    void OnTournamentChanged(
        Game::GameEventPtr const& game, Game::EventRoundPtr const&, Game::RoundGroupPtr const&) override
    {
        auto const roundTemplate = game->RoundTemplate;
        if (!roundTemplate) {
            Setup::ReportError(game->Id() == 0 ? Error::InvalidGame() : Error::UserTournamentInvalidConfig(),
                "MultiroundGameFormatListView", "OnCurrentGameChanged");
            Shell::Router::Default();
            return;
        }
        auto const selectedId = _isPrimary ? roundTemplate->PrimaryGame() : roundTemplate->SecondaryGame();
        _sections->Show(Setup::FormatChoice::GetOffered(game, roundTemplate, _isPrimary, Setup::EventType::Multiround),
            [&](Setup::GameFormatListElement& row, int64_t id) {
                row.PopulateWithGameFormat(game, roundTemplate, id, _isPrimary, id == selectedId, /*badgeUrl=*/{});
            });
    }

    Handle<Stage::Label> _title;
    Handle<Stage::Label> _subTitle;
    Handle<Setup::GameFormatSections> _sections;
    bool _isPrimary = true;
};

static auto const Registered = Stage::ComponentType::Add<MultiroundGameFormatListView>("MultiroundGameFormatListView");

}
