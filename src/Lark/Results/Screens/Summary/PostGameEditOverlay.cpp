#include "Lark/Results/Screens/Summary/PostGameEditOverlay.h"

#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/Results/Screens/Summary/RoundSummaryPostGameEditMenu.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Controls/Control.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Results {

namespace EditMenu = RoundSummaryPostGameEditMenu;

void PostGameEditOverlay::Open(Game::GameEventPtr game, Game::EventRoundPtr round)
{
    if (game && round && Shell::SignedInUserId() > 0)
        Take<PostGameEditOverlay>("UI/Overlays/PostGameEditOverlay")->Setup(std::move(game), std::move(round));
}

void PostGameEditOverlay::Setup(Game::GameEventPtr game, Game::EventRoundPtr round)
{
    _game = std::move(game);
    _round = std::move(round);
    auto const rights = PostGameEditRights::For(*_game, _round, Shell::SignedInUserId());
    bool const hasSettings = !Game::TournamentUtils::IsAppTournament(_game.get()); // Those have pages of their own.
    bool const canEditGame = rights.CanEditScores && rights.CanEditGame;
    _editScoresButton->SetInteractable(rights.CanEditScores);
    _editGameButton->SetInteractable(canEditGame);
    _editGameButton->GetNode()->SetActive(hasSettings);
    _infoText->SetText(EditMenu::Explain(rights.WhyNot, *_game));
    _infoText->GetNode()->SetActive(!rights.CanEditScores || (hasSettings && !canEditGame));
    SlideIn();
}

void PostGameEditOverlay::OnClick_EditScores()
{
    Close();
    EditMenu::OpenScoresAndStats(_game, _round);
}

void PostGameEditOverlay::OnClick_EditSettings()
{
    Close();
    EditMenu::OpenSettings(*_game, *_round, "/coursesetup/closedgame");
}

MemberTable const& PostGameEditOverlay::Members()
{
    static auto const table = MemberTable::Of<PostGameEditOverlay, SheetOverlay>({
        Field<&PostGameEditOverlay::_editScoresButton>(),
        Field<&PostGameEditOverlay::_editGameButton>(),
        Field<&PostGameEditOverlay::_infoText>(),
        Handler<&PostGameEditOverlay::OnClick_EditScores>(),
        Handler<&PostGameEditOverlay::OnClick_EditSettings>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<PostGameEditOverlay>("PostGameEditOverlay");

}
