/*
 * Puts a new player where the destination says and runs the confirmation that offers a known
 * golfer instead of a temporary player. Open creates the view and hands it the destination and the
 * user, which stay in its fields until the button is tapped. The tap checks the policy, adds the
 * player, syncs the game if a group was changed, and closes only if there was no error.
 */
#include "Lark/Setup/Screens/Players/TempPlayerConfirmation.h"

#include "Lark/Api/Model/UserPlayers.h"
#include "Lark/Api/UserObjectExtensions.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Setup/Screens/Groups/GroupActions.h"
#include "Lark/Setup/Screens/Round/SetupErrors.h"
#include "Lark/Setup/Services/GamePolicyUtils.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Storage/MemoryCache.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Setup {

namespace GameManager = GameSession::GameManager;

Task<ErrorPtr> PlayerDestination::Add(Game::PlayerPtr player) const
{
    // The pool key takes precedence: with it set, Group is not looked at and no round is needed.
    if (!PoolKey.empty()) {
        Storage::MemoryCache::Set(PoolKey, player);
        co_return nullptr;
    }
    auto const round = GameManager::CurrentRound();
    if (!round)
        co_return Error::InvalidRound();
    // Being in another group of the round counts as well; the call then succeeds without moving
    // the player.
    if (GameManager::Current()->GetGroupByUserId(round->Id(), player->UserId))
        co_return nullptr; // Adding them again would reset their tee and handicap round.
    co_return co_await GroupActions::AddPlayer(Group, *player);
}

void TempPlayerConfirmation::Open(PlayerDestination destination, Api::UserObjectPtr user)
{
    Shell::AppCanvas::Instance()
        ->OpenResourceToView<TempPlayerConfirmation>("UI/Views/TempPlayerConfirmation")
        ->Setup(std::move(destination), std::move(user));
}

void TempPlayerConfirmation::Setup(PlayerDestination destination, Api::UserObjectPtr user)
{
    _destination = std::move(destination);
    _user = std::move(user);
    _avatar->Setup(_user);
    _name->SetText(Texts::Outside(_user->FullName()));
    _club->SetText(Texts::Outside(Api::UserObjectExtensions::GetHomeClubName(*_user)));
    _hcp->SetText(Handicaps::Handicap::HcpToUserString(_user->Hcp, "N1"));
    _descriptionText->SetTerm(
        _user->IsTemporary ? "TempPlayerConfirmation_DescriptionTemp" : "TempPlayerConfirmation_DescriptionUser");
}

Task<> TempPlayerConfirmation::OnClick_AddPlayer()
{
    auto const player = Api::MakePlayer(*_user);
    // A refusal leaves the view open and nothing is added.
    if (!GamePolicyUtils::IsAllowedToAddPlayerToGame(*player))
        co_return;
    auto error = co_await _sending.Only(_destination.Add(player));
    // Only an addition to a group needs the sync, as the pool path just writes to the cache. If
    // the sync fails after the player was added, the view stays open; a second tap finds the
    // player in the round, skips the addition and syncs again.
    if (!error && _destination.PoolKey.empty())
        error = co_await _sending.Only(GameManager::ForceIndependentSync());
    if (!ReportError(error, "TempPlayerConfirmation", "OnClick_AddPlayer"))
        Close();
}

void TempPlayerConfirmation::Close()
{
    // The view gives itself back here, so nothing after this line may use its fields.
    Stage::PoolingSystem::Release(this);
    Shell::Router::PreviousOrDefault();
}

MemberTable const& TempPlayerConfirmation::Members()
{
    static auto const table = MemberTable::Of<TempPlayerConfirmation>({
        Field<&TempPlayerConfirmation::_name>(),
        Field<&TempPlayerConfirmation::_club>(),
        Field<&TempPlayerConfirmation::_hcp>(),
        Field<&TempPlayerConfirmation::_avatar>(),
        Field<&TempPlayerConfirmation::_descriptionText>(),
        Handler<&TempPlayerConfirmation::OnClick_AddPlayer>(),
        Handler<&TempPlayerConfirmation::Close>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<TempPlayerConfirmation>("TempPlayerConfirmation");

}
