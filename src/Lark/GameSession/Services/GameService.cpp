#include "Lark/GameSession/Services/GameService.h"

#include <utility>

#include "Core/TaskUtils.h"
#include "Device/Preferences.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/Happenings.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Storage/Stores.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::GameSession {

namespace {

constexpr char const* GpsKey = "isGpsEnabled";

}

GameService::GameService(Api::ISession& session, Storage::AppData& appData, Storage::Stores const& stores,
    GameAnalytics& analytics, MatchPlayResolver& matchPlay, GameRouting& routing)
    : Analytics(analytics),
      MatchPlay(matchPlay),
      Routing(routing),
      JoinCodes(stores.JoinCodes()),
      GameAPI(session, JoinCodes),
      RoundConfigStore(stores.Open(Storage::AppDB::RoundConfigs)),
      LocalEventStore(appData),
      RvBService(SuperGameAPI(session, JoinCodes), appData),
      Sync(GameAPI, LocalEventStore),
      Current(session, Sync, RoundConfigStore, analytics),
      Opener(session, *this),
      Organizer(Current, Sync)
{
    if (auto const& data = session.Data(); data.IsValid()) {
        LocalEventStore.Open(data.UserId, Api::APIRequest::GetServer());
        RvBService.BeginSession(data.UserId, Api::APIRequest::GetServer());
        Sync.Resume();
    }
    _subscriptions += session.OnAuthenticated.Add([this](Api::SessionData const& data) { OnAuthenticated(data); });
    _subscriptions += session.AddLogOutRequested([this] { return Sync.SendAll(); });
    _subscriptions += Sync.OnPlayerRefused.Add([this](GameSenderPtr const& sender) {
        Happenings::Report(Happening::Round); // The lists of ongoing rounds have it from now on.
        TaskUtils::Forget(OfferToSendWithout(sender));
    });
    _subscriptions += Current.OnGameSyncedToServer.Add(
        [this](Game::GameEventPtr const& game, auto const&, auto const&) { RvBService.OnGameSyncedToServer(*game); });
}

bool GameService::IsGpsEnabled() const { return Device::Preferences::Get().GetInt(GpsKey) == 1; }

void GameService::SetIsGpsEnabled(bool isEnabled)
{
    auto& preferences = Device::Preferences::Get();
    if (preferences.HasKey(GpsKey) && IsGpsEnabled() == isEnabled)
        return;
    preferences.SetInt(GpsKey, isEnabled ? 1 : 0);
    preferences.Save();
    Analytics.TrackGpsUsage(isEnabled);
}

Task<bool> GameService::VerifyScores(Game::EventRoundPtr round, Game::RoundGroupPtr group)
{
    if (!round || !group)
        co_return false;
    std::vector<int64_t> playerIds;
    for (auto const& player : group->GetPlayers())
        playerIds.push_back(player.UserId);
    auto const error = co_await GameAPI.VerifyScores(round->Id(), std::move(playerIds));
    if (error) {
        Analytics.Error(error, {{"source", "ScoreVerification"}});
        Shell::PopupManager::Error(error);
    }
    co_return !error;
}

Task<> GameService::OfferToSendWithout(GameSenderPtr sender)
{
    using Texts::ScriptLocalization::Get;
    auto const game = sender->GetGame();
    auto const player = game->GetPlayer(sender->Local()->RefusedPlayer);
    if (!player)
        co_return;
    auto const name = Texts::Outside(player->FirstName);
    bool const isWanted = co_await Shell::PopupManager::Confirm(Get("PlayerRefused_Title"),
        Get("PlayerRefused_Text", "", name, Texts::Outside(game->Name())), Get("PlayerRefused_Remove", "", name),
        Get("PlayerRefused_Keep"));
    if (!isWanted || Sync.Find(std::to_string(game->Id()), GameIdType::Event) != sender)
        co_return;
    bool const wasEditing = std::exchange(Current.IsEditing, true); // It may be shown as a round that is over.
    game->DeletePlayer(player->UserId);
    Current.IsEditing = wasEditing;
    co_await sender->SendWholeGame(HoldBack::Never);
}

// It is raised again for the same user when a stored session has been checked.
void GameService::OnAuthenticated(Api::SessionData const& session)
{
    auto const server = Api::APIRequest::GetServer();
    if (!session.IsValid() || !LocalEventStore.IsOpenFor(session.UserId, server)) {
        if (LocalEventStore.IsOpen())
            EndSession();
        if (!session.IsValid())
            return;
        LocalEventStore.Open(session.UserId, server);
        RvBService.BeginSession(session.UserId, server);
    }
    Sync.Resume();
    TaskUtils::Forget(Sync.SendAll());
    RvBService.SendUnsent();
}

// The unsent games and events stay on the device for their owner's next sign-in.
void GameService::EndSession()
{
    ++_sessionNumber;
    Sync.Close();
    LocalEventStore.Close();
    RvBService.EndSession();
    Current.Clear();
    RoundConfigStore.Clear();
    JoinCodes.Clear();
}

}
