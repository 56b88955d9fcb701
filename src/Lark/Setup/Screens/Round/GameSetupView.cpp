/*
 * Shows the set-up page of a single round and hands the current game to its blocks. Opening stores
 * the mode, turns away games that this page can't show, picks the elements for the mode and then
 * fills the blocks through OnCurrentGameChanged, the same method that later changes of the game go
 * through. The blocks edit the game themselves; the view adds the navigation between set-up pages
 * and the saving of the user's default formats. The mode also travels on in the routes to the
 * course and group pages.
 */
#include "Core/Hub.h"
#include "Core/Log.h"
#include "Core/TaskUtils.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/GameSession/Screens/GameView.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GamePermissions.h"
#include "Lark/Setup/Screens/Formats/FormatChange.h"
#include "Lark/Setup/Screens/Round/GameSettingsWidgets.h"
#include "Lark/Setup/Screens/Round/GameSetupTopBar.h"
#include "Lark/Setup/Screens/Round/RoundSettingsToggles.h"
#include "Lark/Setup/Screens/Round/SetupErrors.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Setup {

using namespace Game;
using namespace GameSession;
using Shell::Router;

// What is played in a single round: its name, formats, contests and type.
class GameSetupView final : public GameSession::GameView {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<GameSetupView, GameView>({
            Field<&GameSetupView::_eventCourseInfo>(),
            Field<&GameSetupView::_generalInfo>(),
            Field<&GameSetupView::_gameFormats>(),
            Field<&GameSetupView::_otherSettings>(),
            Field<&GameSetupView::_wizardModeElements>(),
            Field<&GameSetupView::_editmodeElements>(),
            Handler<&GameSetupView::OnClick_SaveAndLeave>(),
            Handler<&GameSetupView::OnClick_CourseSetup>(),
            Handler<&GameSetupView::OnClick_ManagePlayers>(),
            Handler<&GameSetupView::OnClick_Done>(),
        });
        return table;
    }

private:
    bool IsWizardMode() const { return _viewMode == "wizard"; }

    void OnGameViewOpen(Shell::ViewContext const& context, bool) override
    {
        // Kept for the life of the page: IsWizardMode compares it, and the buttons build their
        // routes from it, so "edit" leads to "/coursesetup/edit".
        _viewMode = context.GetParamOrDefault("mode");
    }

    void OnOpen(Shell::ViewContext const&, bool, GameEventPtr const& game, EventRoundPtr const& round,
        RoundGroupPtr const& group) override
    {
        // The round is tested first, so the game is dereferenced only when there is a round. The
        // course must be found too, since the course block is set up from it.
        if (!round || !game->GetCourseById(round->CourseId())) {
            Log::Warning("GameSetupView :: No game currently active, rerouting to default.");
            Router::Default();
            return;
        }
        if (TournamentUtils::IsUserTournament(game.get())) {
            ReportError(Error::InvalidGameType(), "GameSetupView", "OnOpen");
            Router::PreviousOrDefault();
            return;
        }
        TaskUtils::Forget(Services::Need<Shell::CurrentUser>().Refresh());
        for (auto const& element : _wizardModeElements)
            element->SetActive(IsWizardMode());
        // Whatever isn't "wizard" counts as editing here, so "closedgame" shows these elements as
        // well.
        for (auto const& element : _editmodeElements)
            element->SetActive(!IsWizardMode());
        // Filled by hand once, so that opening doesn't have to wait for a change of the game.
        OnCurrentGameChanged(game, round, group);
    }

    void OnClose() override { TrySaveNewDefaultGameFormats(); }

    void OnCurrentGameChanged(GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group) override
    {
        if (!round) // The game is being left.
            return;
        // This looks at the groups of the whole game, not of this round. Without any, the user
        // goes on to make them, or to the default page if not allowed to edit. The return keeps
        // the blocks from being set up for a page that is being left.
        if (game->GetGroups().empty()) {
            if (GamePermissions::IsAllowedToEditGame(game, {.CheckHandicapRound = true}))
                Router::Next("/groupmanagement/edit");
            else
                Router::Default();
            return;
        }
        _eventCourseInfo->Setup(game->GetCourseById(round->CourseId()));
        _generalInfo->Setup(game, round);
        _gameFormats->Setup(game, round, IsWizardMode());
        _otherSettings->Setup(game, round, GamePermissions::IsAllowedToEditGame(game));

        if (group) {
            game->EnsureGroupValidity(round, group);
        } else if (auto const groups = game->GetGroups(round->Id()); !groups.empty()) {
            GameManager::SetCurrentGroupId(groups.front()->Id()); // Comes back here with that group.
        }
    }

    void TrySaveNewDefaultGameFormats()
    {
        // Runs from both the save button and OnClose. It does nothing unless the toggle asks for
        // it and both a round and a signed-in user are there. A second run with the same round
        // merely writes the same two configs again.
        auto const round = GameManager::CurrentRound();
        auto const user = Shell::SignedInUser();
        if (!_gameFormats->ShouldSaveNewDefaultGameFormats() || !round || !user)
            return;
        user->DefaultGameConfig = {round->PrimaryConfig, round->SecondaryConfig};
        TaskUtils::Forget(Services::Need<Shell::CurrentUser>().TryPatch());
        Hub::Publish(GameFormatChangedMessage());
    }

    void OnClick_SaveAndLeave()
    {
        // Must come before leaving: the defaults are read from the current round, and leaving may
        // exit the game.
        TrySaveNewDefaultGameFormats();
        GameSetupTopBar::SaveAndLeave("GameSetupView::OnClick_SaveAndLeave: ");
    }

    void OnClick_CourseSetup() { Router::Next("/coursesetup/" + _viewMode); }

    void OnClick_ManagePlayers()
    {
        if (GamePermissions::IsAllowedToEditGame(GameManager::Current(), {.ShowError = true}))
            Router::Next("/groupmanagement/" + _viewMode);
    }

    void OnClick_Done()
    {
        // Emptied before moving on, the latest entry included, so that going back from the next
        // page doesn't lead into the set-up again.
        Router::History().Clear(/*keepLatest=*/false);
        auto const roundId = std::to_string(GameManager::CurrentRoundId());
        if (_viewMode == "closedgame")
            Router::Next("/roundsummaryview/" + roundId + "/" + std::to_string(Shell::SignedInUserId()));
        else
            Router::Next("/settings/" + roundId);
    }

    Handle<EventCourseInfo> _eventCourseInfo;
    Handle<EventGeneralInfo> _generalInfo;
    Handle<EventGameFormatsWidget> _gameFormats;
    Handle<EventOtherSettingsWidget> _otherSettings;
    std::vector<Handle<Stage::Node>> _wizardModeElements;
    std::vector<Handle<Stage::Node>> _editmodeElements;
    std::string _viewMode; // "wizard", "edit" or "closedgame".
};

static auto const Registered = Stage::ComponentType::Add<GameSetupView>("GameSetupView");

}
