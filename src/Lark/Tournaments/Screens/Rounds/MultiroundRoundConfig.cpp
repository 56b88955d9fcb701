#include "Lark/Tournaments/Screens/Rounds/MultiroundRoundConfig.h"

#include "Core/TaskUtils.h"
#include "Lark/Game/Model/Operations/GroupUtils.h"
#include "Lark/Game/Model/Wording/GameFormatLocalizer.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Setup/Services/FormatChoice.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Lark/Tournaments/Screens/Rounds/MultiroundRoundGameFormatSettings.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

using Texts::ScriptLocalization::Get;
using enum RoundConfigPage;
namespace GameManager = GameSession::GameManager;

void MultiroundRoundConfig::Open(RoundConfigPage first, RoundConfigOptions options)
{
    auto const game = GameManager::Current();
    auto const round = options.UseTemplate ? game->RoundTemplate : GameManager::CurrentRound();
    if (!round) {
        Shell::Router::PreviousOrDefault();
        if (options.OnClose)
            options.OnClose();
        return;
    }
    auto& overlay =
        *Shell::AppCanvas::Instance()->OpenResourceToView<MultiroundRoundConfig>("UI/Overlays/MultiroundRoundConfig");
    auto const subject = options.UseTemplate ? Subject::Template
        : !options.IsNewRound                ? Subject::Round
        : game->Rounds.size() < 2            ? Subject::FirstRound
                                             : Subject::NewRound;
    overlay.Begin(game, round, subject, std::move(options.OnClose));
    overlay._former = Date;
    if (options.IsNewRound)
        overlay.HoldBackEdits();
    auto const subtitle = options.UseTemplate ? ""
        : options.IsNewRound                  ? Get("NewRound")
                                              : EventScreens::RoundTitle(game->GetRoundOrder(round));
    overlay.SlideIn(first, overlay.GetButtons(first), subtitle);
}

std::string MultiroundRoundConfig::GetTitle(Page const& page) const
{
    return page.Type == GameFormatSettings ? Game::GameFormatLocalizer().GetTitle(page.FormatId)
                                           : RoundConfigOverlay::GetTitle(page);
}

RoundConfigOverlay::Buttons MultiroundRoundConfig::GetButtons(RoundConfigPage page) const
{
    Buttons buttons{.HasBack = !_canEdit,
        .HasCancel = _canEdit && (page == Summary || page == GameFormatSettings) && !IsFirstRound(),
        .HasNext = _canEdit,
        .IsLastStep = true};
    if (_former == GameFormats || _former == Summary || _former == GameFormatSettings) {
        buttons.HasBack |= page == Date || page == Course;
    } else if (page != GameFormats && page != Summary) {
        buttons.HasBack |= IsNewRound() && !(page == Date && IsFirstRound());
        buttons.IsLastStep = !IsNewRound();
    }
    return buttons;
}

void MultiroundRoundConfig::SwitchTo(Page page, PageMove move)
{
    _former = CurrentPage().Type;
    ShowPage(page, GetButtons(page.Type), move);
}

Task<> MultiroundRoundConfig::Proceed()
{
    auto const page = CurrentPage();
    if (_former == Summary) {
        OpenConfigPage({Summary});
    } else if (page.Type == GameFormatSettings) {
        Setup::FormatChoice::Apply(*_game, *_round, page.IsPrimary, _gameFormatSettings->Config());
        OpenConfigPage({GameFormats});
    } else if (IsNewRound() && page.Type == Summary) {
        co_await AddRound();
    } else if (IsNewRound()) {
        OpenConfigPage({page.Type == Date ? Course : page.Type == Course ? Contests : Summary});
    } else if (page.Type == Contests) {
        auto const error = co_await GameManager::ForceIndependentSync();
        HandleError(error, "OnClick_Next"); // The holes stay in the game, and go with its next sending.
        GoBack();
    } else {
        auto const error = co_await GameManager::ForceRefreshCurrentGame();
        if (!HandleError(error, "OnClick_Next"))
            Close();
    }
}

Task<> MultiroundRoundConfig::AddRound()
{
    bool const hasGroup = !_game->GetGroups(_round->Id()).empty(); // Of a failed attempt.
    if (!hasGroup && !Game::GroupUtils::AddGroupToRound(*_game, _round, /*ignoreEvent=*/false)) {
        HandleError(Error::InvalidGroup(), "OnClick_Next");
        co_return;
    }
    auto const error = co_await GameManager::ForceRefreshCurrentGame();
    if (HandleError(error, "OnClick_Next"))
        co_return;
    Services::Need<GameSession::GameService>().Analytics.TrackUserTournamentRoundAdd(_game, _round);
    Close();
}

void MultiroundRoundConfig::GoBack()
{
    auto const backTo = [this](RoundConfigPage type) { SwitchTo({type}, PageMove::Backward); };
    auto const page = CurrentPage().Type;
    if (_former == Summary)
        backTo(Summary);
    else if (page == GameFormatSettings || (page == Contests && !IsNewRound()))
        backTo(GameFormats);
    else if (!IsNewRound())
        Close();
    else if (page == Date)
        TaskUtils::Forget(OnClick_Cancel());
    else
        backTo(page == Course ? Date : page == Contests ? Course : page == Summary ? Contests : Summary);
}

Task<> MultiroundRoundConfig::OnConfirmCancel()
{
    if (!IsNewRound() || CurrentPage().Type == GameFormatSettings) {
        GoBack();
        co_return;
    }
    if (_round->Id() < 0) {
        RemoveLocalRound();
    } else {
        auto const setIsDeleted = [this](bool isDeleted) {
            _round->SetIsDeleted(isDeleted);
            Game::GameTimeUtils::RefreshStartTime(*_game);
        };
        setIsDeleted(true);
        auto const error = co_await GameManager::ForceRefreshCurrentGame();
        if (HandleError(error, "OnConfirmCancel")) {
            setIsDeleted(false);
            co_return;
        }
    }
    Close();
}

void MultiroundRoundConfig::OnAbandoned()
{
    if (IsNewRound() && _round->Id() < 0)
        RemoveLocalRound();
}

// Other rounds that the server doesn't know yet stay.
void MultiroundRoundConfig::RemoveLocalRound()
{
    _game->DeleteRound(_round);
    if (_game == GameManager::Current())
        GameManager::SetCurrentRoundId(_game->Rounds.empty() ? 0 : _game->Rounds.front()->Id());
}

MemberTable const& MultiroundRoundConfig::Members()
{
    static auto const table = MemberTable::Of<MultiroundRoundConfig, RoundConfigOverlay>({});
    return table;
}

static auto const Registered = Stage::ComponentType::Add<MultiroundRoundConfig>("MultiroundRoundConfig");

}
