#include "Lark/GameSession/Services/GamePermissions.h"

#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::GameSession::GamePermissions {

using namespace Game;
namespace ScriptLocalization = Texts::ScriptLocalization;

namespace {

bool IsCreatorOrSupport(EventBase const& game)
{
    auto const user = Shell::SignedInUser();
    return game.IsCreator(Shell::SignedInUserId()) || (user && user->IsUserTournamentSupport());
}

}

bool IsAllowedToEditAppTournament(GameEventPtr const& game)
{
    return (TournamentUtils::IsUserTournament(game.get()) || TournamentUtils::IsRvBTournament(game.get()))
        && IsCreatorOrSupport(*game);
}

bool IsAllowedToEditAppTournament(SuperGameEventPtr const& game) { return game && IsCreatorOrSupport(*game); }

GamePermission GetEditPermission(GameEventPtr const& game)
{
    if (game->IsReadOnly)
        return GamePermission::EditProhibitedCreatorDoesNotAllow;
    bool const isLocked =
        TournamentUtils::IsUserTournament(game.get()) ? !IsCreatorOrSupport(*game) : game->IsMultiround;
    return isLocked ? GamePermission::EditProhibitedMultiroundGame : GamePermission::PermissionGranted;
}

std::string GetErrorMessage(GamePermission permission)
{
    switch (permission) {
    case GamePermission::EditProhibitedCreatorDoesNotAllow:
        return ScriptLocalization::Get("GameEnginePlugin_1");
    case GamePermission::EditProhibitedMultiroundGame:
        return ScriptLocalization::Get("GameEnginePlugin_2");
    default:
        return {};
    }
}

static bool IsMarkingRound()
{
    auto const handicaps = Services::Get<Handicaps::WHSService>();
    return handicaps && handicaps->Rounds.IsMarkingRound();
}

bool IsAllowedToEditGame(GameEventPtr const& game, EditCheck const& check)
{
    if (!game)
        return true;
    if (game->GetGameEventType() == GameEventType::Organization)
        return false;
    if (check.CheckHandicapRound
        && (IsMarkingRound() || Handicaps::WHSGameUtils::IsHCPRoundActiveForAnyPlayer(game, /*round=*/nullptr)))
        return false;
    auto const permission = GetEditPermission(game);
    if (permission == GamePermission::PermissionGranted)
        return true;
    if (check.ShowError) {
        auto const headline = ScriptLocalization::FormatTitle(Error::NoPermissions());
        Shell::PopupManager::Error(headline, GetErrorMessage(permission), /*devOnly=*/false);
    }
    return false;
}

bool IsAllowedToEditGameGroups(GameEventPtr const& game)
{
    if (IsMarkingRound())
        return false;
    return !game || game->IsCreator(Shell::SignedInUserId())
        || GetEditPermission(game) == GamePermission::PermissionGranted;
}

}
