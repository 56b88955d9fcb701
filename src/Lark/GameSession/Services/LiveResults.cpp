#include "Lark/GameSession/Services/LiveResults.h"

#include <utility>
#include <vector>

#include "Core/MemberTable.h"
#include "Core/TaskUtils.h"
#include "Device/Clock.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Connection.h"
#include "Lark/Base/Happenings.h"
#include "Lark/GameSession/Services/GameAPI.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Shell/FocusManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Input/Input.h"
#include "Stage/Node.h"
#include "Stage/Scene.h"

namespace Lark::GameSession {

namespace {

constexpr int RefreshSeconds = 30;

struct NewResults {
    int64_t Change = 0; // Of the latest result.
    Game::HoleScores PlayedHoles;
    Setup::ContestResults ContestResults;
    std::vector<Game::PlayerRoundResult> PlayerRoundResults;

    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<NewResults>({
            Field<&NewResults::Change>(),
            Field<&NewResults::PlayedHoles>(),
            Field<&NewResults::ContestResults>(),
            Field<&NewResults::PlayerRoundResults>(),
        });
        return table;
    }
};

bool IsTyping()
{
    auto const selected = Stage::Scene::HasCurrent() ? Stage::Scene::Current().GetInput().Selected() : nullptr;
    return selected && selected->GetComponent<Stage::TextInputHandler>();
}

bool IsInFront()
{
    auto const focus = Services::Get<Shell::FocusManager>();
    return !focus || focus->HasFocus();
}

}

LiveResults::LiveResults(GameService& games) : _games(games)
{
    _answers += games.Sync.OnResultsMerged.Add([this](bool) { OnAnswer(); });
    _answers += games.Sync.OnGameTakenOver.Add([this](auto const&...) { OnAnswer(); });
}

Subscription LiveResults::Follow(std::function<Task<ErrorPtr>()> refresh)
{
    auto page = _pages.Add([] {});
    _following.Cancel();
    TaskUtils::Forget(FollowPages(refresh ? std::move(refresh) : [this] { return Refresh(); }));
    return page;
}

Task<> LiveResults::FollowPages(std::function<Task<ErrorPtr>()> refresh)
{
    while (_pages.HasListeners()) {
        if (IsInFront() && !IsTyping()) {
            auto const error = co_await _following.Also(refresh());
            if (error && error->GetRootError().StatusCode <= 0) {
                co_await _following.Also(Api::Connection::UntilBack());
                continue;
            }
        }
        co_await _following.Also(TaskUtils::SafeDelay(TimeSpan::FromSeconds(RefreshSeconds)));
    }
}

Task<ErrorPtr> LiveResults::Refresh()
{
    auto const game = _games.Current.Get();
    if (game->Id() <= 0 || _fetching.IsWaiting())
        co_return nullptr;
    if (_game.lock() != game) {
        _game = game;
        _lastAnswer.reset();
    }
    auto const error = co_await Ask(game);
    if (error && Api::Connection::StatusOf(*error) == 0)
        ShowCutOff(true);
    co_return error;
}

void LiveResults::OnAnswer()
{
    _game = _games.Current.Get();
    _lastAnswer = Device::Clock::Get().LocalNow();
    ShowCutOff(false);
}

void LiveResults::ShowCutOff(bool isCutOff)
{
    if (std::exchange(_isCutOff, isCutOff) != isCutOff)
        OnCutOffChanged();
}

// The game's sender isn't asked to do this, as it has requests of its own to keep in order. An answer that crosses one
// of those may be the older one, and is dropped; the next question brings the same again.
Task<ErrorPtr> LiveResults::Ask(Game::GameEventPtr game)
{
    auto const sender = _games.Sync.Hold(game);
    if (sender->IsBusy())
        co_return nullptr;
    bool const isRefused = sender->Local()->RefusedPlayer != 0; // It was told, and waits for the golfer.
    if (sender->Local()->HasUnsentEdits() && !isRefused)
        co_return co_await sender->Send(); // The answer has the results.
    if (sender->Local()->HasMarks() && !isRefused)
        co_await sender->Send(); // The server was in trouble when they were entered.

    auto const since = sender->Local()->KnownChange;
    bool isCrossed = false;
    Subscriptions crossing;
    crossing += _games.Sync.OnResultsMerged.Add([&](bool) { isCrossed = true; });
    crossing += _games.Sync.OnGameTakenOver.Add([&](auto const&...) { isCrossed = true; });
    auto request = Api::APIRequest::Get("game/" + std::to_string(game->Id()) + "/results", 3);
    request.SetQuery("since", since)
        .SetQuery("configVersion", game->ConfigVersion)
        .SetQuery("roundResults", game->IsMultiround);
    auto const answer = co_await _fetching.Also(request.Do<NewResults>());
    crossing.Clear();
    if (isCrossed || sender->IsBusy() || game != _games.Current.Get())
        co_return nullptr;
    if (answer.HasError()) {
        // It has become private, or a player has blocked the golfer.
        if (Api::Connection::IsForbidden(*answer.Error()))
            _games.Sync.OnGolferShutOut();
        // An older server only knows the whole game. The refresh is also how a phone that only watches hears that its round
        // was deleted.
        bool const isUnknown = Api::Connection::IsMissing(*answer.Error());
        co_return isUnknown ? co_await sender->Refresh() : answer.Error();
    }

    OnAnswer();
    auto const& news = answer.Value();
    sender->Local()->KnownChange = news.Change;
    bool const isComplete = since == 0 || news.Change < since;
    if (isComplete && sender->Local()->MarkLost(news.PlayedHoles, Shell::SignedInUserId()))
        sender->OnResultsChanged();
    if (!news.PlayerRoundResults.empty())
        game->PlayerRoundResults = news.PlayerRoundResults;
    bool const hasNewScores = Game::HoleScoreExtensions::Merge(game->PlayedHoles, news.PlayedHoles, {});
    bool const hasNewContests = Setup::ContestResultExtensions::Merge(game->ContestResults, news.ContestResults, {});
    // They also confirm a score whose own answer got lost. Then the stored game must lose its mark, too.
    if (auto const local = sender->Local(); hasNewScores || hasNewContests || _games.LocalEventStore.Contains(local)) {
        using Change = GameEventLocalStore::Change;
        _games.LocalEventStore.Save(local, news.PlayerRoundResults.empty() ? Change::OnlyResults : Change::Anything);
    }
    if (hasNewScores || hasNewContests) {
        _games.Sync.OnResultsMerged(true);
        Happenings::Report(Happening::Round);
    }
    co_return answer.StatusCode() == GameHasChanged && !isRefused ? co_await sender->Refresh() : ErrorPtr();
}

}
