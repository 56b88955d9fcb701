#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <optional>
#include <string>

#include "Core/Event.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/GameSession/Model/LocalGame.h"

namespace Lark::GameSession {

class GameAPI;

// What may keep a game's edits on the device.
enum class HoldBack {
    ForLimitersAndSetUp,
    ForSetUp, // While the game isn't configured.
    Never,
};

// Sends one game's changes and applies the answers. At most one request is under way, so answers come in order; the
// next one is chosen when the last has ended (docs/games.md).
class GameSender : public std::enable_shared_from_this<GameSender> {
public:
    // What a sender needs of the one who holds all games.
    class Owner {
    public:
        virtual bool IsCurrent(GameSender const& sender) const = 0;
        virtual void CountEntry(Game::GameEvent& game) = 0;
        virtual void Save(GameSender const& sender) = 0;
        virtual void SaveResults(GameSender const& sender) = 0; // Enough when nothing else has changed.

        // These save the game, too.
        virtual void OnResultsAnswered(GameSender& sender, bool haveValuesChanged) = 0;
        virtual void OnGameAnswered(GameSender& sender, FormerIds const& formerIds) = 0;

        virtual void TellOfRefusedPlayer(GameSender& sender) = 0;
        virtual void OnRefused(ErrorPtr const& error) = 0; // For the current game only.
        virtual void OnShutOut() = 0; // The same: the golfer may not even see it any more.
        virtual void OnIdle() = 0;

    protected:
        ~Owner() = default;
    };

    GameSender(LocalGamePtr local, GameAPI& api, Owner& owner) : _local(std::move(local)), _api(api), _owner(owner) {}

    LocalGamePtr const& Local() const { return _local; }
    Game::GameEventPtr const& GetGame() const { return _local->Game; }
    bool IsBusy() const { return _run.Outcome || _nextFrame != NextFrame::Idle; }
    bool IsLimited() const { return _limiters->Count > 0; }

    // While the result is kept, the game's edits stay on the device. Those of a game that isn't current any more go out
    // when it ends.
    Subscription AddLimiter()
    {
        ++_limiters->Count;
        return Subscription(_limiters, 0);
    }

    // These two save the game at once. Sending starts in the next frame, when an edit of several steps is complete: its
    // later steps are saved then, all together.
    void OnResultsChanged();
    void OnEdited();

    // Sends until nothing is left or a request fails, and returns that failure or a refusal. A failure changes no mark.
    // While a request is under way this joins in, and a failure of that request is followed by another attempt.
    Task<ErrorPtr> Send(HoldBack holdBack = HoldBack::ForLimitersAndSetUp);
    // For edits that raised no event: marks the game and saves it first.
    Task<ErrorPtr> SendWholeGame(HoldBack holdBack);
    // Also takes the server's state.
    Task<ErrorPtr> Refresh(HoldBack holdBack = HoldBack::ForLimitersAndSetUp);
    // Of one player, or of all.
    Task<ErrorPtr> RefreshHandicaps(std::optional<int64_t> userId, std::string handicap);

    // For who opens or ends the game: if the server has it no more, they are asked again what becomes of the scores.
    void TellAgain() { _isMissingTold = false; }

    // Saves an edit of this frame. Then nothing more is sent or saved, and an answer that is under way is dropped.
    void Close();

private:
    struct HandicapRequest {
        std::optional<int64_t> UserId;
        std::string Handicap;
        TaskSource<ErrorPtr> Outcome;
    };
    // What the server has refused with a 403. It is dropped when the server's game has been fetched.
    struct Refusal {
        Game::HoleScores Scores;
        Setup::ContestResults ContestResults;
        bool AreEditsRefused = false;
    };

    struct Limiters final : ListenerList {
        explicit Limiters(GameSender& sender) : Sender(sender) {}
        void Remove(uint64_t) override
        {
            if (--Count == 0)
                Sender.OnLimitersEnded();
        }
        GameSender& Sender;
        int Count = 0;
    };

    enum class NextFrame {
        Idle,
        Sends,
        SavesAndSends, // The last steps of an edit may raise no event.
    };
    // What steers the requests, from the first wish until nothing is left to do. All of it is forgotten then.
    struct Run {
        std::optional<TaskSource<ErrorPtr>> Outcome; // Once it has begun.
        GameSession::HoldBack HoldBack = GameSession::HoldBack::ForLimitersAndSetUp; // The least that was asked for.
        bool IsAskedAnew = false; // Since the last request began. So its failure isn't the end, nor its answer enough.
        bool IsFetchWanted = false;
        bool AreEditsFirst = false; // The server has refused scores whose player only the edits add.
        std::deque<HandicapRequest> HandicapRequests;
        ErrorPtr RefusedWith;
    };

    void OnLimitersEnded();
    void MarkEdited();
    Task<> SendNextFrame(NextFrame step);
    Task<> SendAll();
    std::optional<Task<ErrorPtr>> StartNextRequest();
    bool AreEditsDue() const;

    Task<ErrorPtr> SendScores(Game::HoleScores sent);
    Task<ErrorPtr> SendContestResults(Setup::ContestResults sent);
    Task<ErrorPtr> CloseGroup(int64_t groupId);
    Task<ErrorPtr> SendGame();
    Task<ErrorPtr> SendHandicapRequest(HandicapRequest request);
    Task<ErrorPtr> Fetch();
    Task<ErrorPtr> FetchAfterRefusal();

    ErrorPtr CheckAnswer(EmptyResult const& answer) const;
    ErrorPtr CheckAnswer(Result<Game::GameEventPtr> const& answer) const;
    void OnResultsAccepted(EmptyResult const& answer, bool haveValuesChanged);
    bool KeepsForRefusedPlayer(Error const& error);
    void TellIfMissing(ErrorPtr const& error);
    ErrorPtr OnResultsFailed(ErrorPtr const& error, Refusal refusal);
    ErrorPtr OnSyncFailed(ErrorPtr const& error, Refusal refusal);
    void TakeOver(Game::GameEventPtr const& answer);

    LocalGamePtr _local;
    GameAPI& _api;
    Owner& _owner;

    std::shared_ptr<Limiters> const _limiters = std::make_shared<Limiters>(*this);
    uint64_t _editCount = 0; // Tells whether the game was edited while it was on its way.
    bool _isClosed = false;
    bool _isMissingTold = false; // The user knows that the server has no such game any more.
    std::optional<Refusal> _refusal;
    NextFrame _nextFrame = NextFrame::Idle;
    Run _run;
};

using GameSenderPtr = std::shared_ptr<GameSender>;

// Whether the server has answered with a status from 400 to 499, so that the request surely had no effect.
bool IsRejection(ErrorPtr const& error);

}
