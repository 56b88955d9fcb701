/*
 * Shows the primary and the side format of the tournament's round template and ends the setup of a
 * new tournament. Both detail elements get the same options, whose callbacks build a route from
 * the slot and, for the settings, the format's id. A change of the game fills both elements again
 * from its template. Done marks a new game as configured, then opens the landing page with an
 * empty history.
 */
#include "Core/Format.h"
#include "Lark/Api/Model/UserPlayers.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Setup/Screens/Formats/GameFormatDetails.h"
#include "Lark/Setup/Screens/Round/SetupErrors.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Tournaments/Screens/MultiroundViewLayer.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

using Shell::Router;

namespace {

// These words become part of the routes. The screens for selection and settings compare them with
// "primary" and take another word as the side game, so both ends must change together.
std::string SlotName(bool isPrimary) { return isPrimary ? "primary" : "side"; }

// The selection needs the slot alone. The unnamed id is there because both callbacks are called
// with a slot and a format.
void ChangeTemplateGameFormat(bool isPrimary, int64_t)
{
    Router::Next("/multiround/gameformat/selection/" + SlotName(isPrimary));
}

void EditTemplateGameFormat(bool isPrimary, int64_t formatId)
{
    // For the side game and format 12 this gives /multiround/gameformat/settings/side/12.
    Router::Next(Format::Text("/multiround/gameformat/settings/{0}/{1}", SlotName(isPrimary), formatId));
}

}

// A tournament's two formats. It is the last step of making a tournament, which goes to the server with Done.
class MultiroundGameFormatOverviewView final : public MultiroundViewLayer {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<MultiroundGameFormatOverviewView, MultiroundViewLayer>({
            Field<&MultiroundGameFormatOverviewView::_text>(),
            Field<&MultiroundGameFormatOverviewView::_primaryDetails>(),
            Field<&MultiroundGameFormatOverviewView::_sideDetails>(),
            Handler<&MultiroundGameFormatOverviewView::OnClick_Done>(),
        });
        return table;
    }

private:
    void OnTournamentChanged(
        Game::GameEventPtr const& game, Game::EventRoundPtr const&, Game::RoundGroupPtr const&) override
    {
        if (!game->RoundTemplate) {
            Setup::ReportError(Error::InvalidGame(), "MultiroundGameFormatOverviewView", "OnOpen");
            Router::Default();
            return;
        }
        bool const isLocked = UserTournamentUtils::HasFixedFormats(game);
        _text->SetTerm(isLocked ? "GameFormatOverview_Locked" : "GameFormatOverview_Text");
        // Locked and view-only are separate states: the lock follows from the game, view-only from
        // CanEdit().
        Setup::GameFormatDetailsElement::Options const options{.IsTemplate = true,
            .IsLocked = isLocked,
            .IsViewOnly = !CanEdit(),
            .OnEditGameFormat = EditTemplateGameFormat,
            .OnChangeGameFormat = ChangeTemplateGameFormat};
        _primaryDetails->Setup(/*isPrimary=*/true, game->RoundTemplate.get(), options);
        _sideDetails->Setup(/*isPrimary=*/false, game->RoundTemplate.get(), options);
    }

    void OnClick_Done()
    {
        auto const game = GameSession::GameManager::Current();
        // A configured game skips this block, so a second Done neither adds the user again nor
        // tracks another creation.
        if (!game->IsConfigured()) {
            // Without a signed-in user the pool stays as it is, and the tournament is configured
            // all the same.
            if (auto const user = Shell::SignedInUser())
                game->AddPlayerToPool(Api::MakePlayer(*user), /*ignoreEvent=*/true);
            game->SetIsConfigured(true);
            Services::Need<GameSession::GameService>().Analytics.TrackUserTournamentCreated(game);
        }
        // The history goes, its latest entry included, before the landing page opens, so the steps
        // of the setup no longer lie behind it.
        Router::History().Clear(/*keepLatest=*/false);
        Router::Next("/multiround/landingpage");
    }

    Handle<Stage::Label> _text;
    Handle<Setup::GameFormatDetailsElement> _primaryDetails;
    Handle<Setup::GameFormatDetailsElement> _sideDetails;
};

static auto const Registered =
    Stage::ComponentType::Add<MultiroundGameFormatOverviewView>("MultiroundGameFormatOverviewView");

}
