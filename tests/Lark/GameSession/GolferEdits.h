#pragma once

#include <functional>
#include <map>
#include <span>
#include <string>
#include <vector>

#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Game/Model/SuperGameEvent.h"

namespace Lark::GameSession {
class RvBService;
}

// What golfers can change in a game, each change made as the application's screens make it.
namespace Lark::Testing {

// The kinds of games in which an edit is offered.
namespace In {
enum Kinds : unsigned {
    Round = 1, // On its own.
    Singles = 2, // A tournament in which everybody plays alone.
    Teams = 4, // A tournament of teams.
    Match = 8, // Red vs Blue: the event and one of its rounds.
    Tournament = Singles | Teams,
    Any = Round | Tournament | Match
};
}

// One golfer's phone, with the game in its hands. Players are numbered from 0: the two golfers, then the others.
struct Hand {
    Game::GameEventPtr Current;
    std::vector<int64_t> const& Ids;
    std::map<int, Courses::CoursePtr> const& Courses; // By the number of holes; 0 is another one of eighteen.
    std::string Name; // Of the golfer.
    GameSession::RvBService& Events;
    std::vector<int64_t> Friends = {}; // Whom the golfer may add to a round, beginning with themselves.
    Game::GameEvent& Game = *Current;
    Game::EventRoundPtr Round = FindRound(); // The first one without scores, if there is one.

    Game::EventRoundPtr FindRound() const;
    Game::PlayerPtr Player(size_t number) const { return Game.GetPlayer(Ids[number]); }
    Game::RoundGroupPtr Group(size_t number) const { return Game.GetGroups(Round->Id()).at(number); }
    Game::RoundGroupPtr GroupOf(size_t number) const { return Game.GetGroupByUserId(Round->Id(), Ids[number]); }
    Game::PlayerPtr MakeGuest() const;
    void Send() const { Game.OnPropertyChanged(); }

    void Choose(bool isPrimary, int64_t format) const;
    void Play(Game::HolesType holes) const;
    void StartAt(int hole) const;
    void Update(size_t number, double hcp, int64_t tee, Handicaps::WHSRoundStatus status = {}) const;
    void MoveToFreePlace(size_t number, size_t group) const;
    void Swap(size_t one, size_t other) const;
    void Enter(size_t number, int hole, int strokes) const; // In the first round.

    // In a tournament.
    Game::EventRoundPtr AddRound(int day) const;
    void ChooseForAll(bool isPrimary, Game::GameFormatConfig const& config) const;
    void Place(size_t number, size_t group, int order) const;
    void PlaceTeamOf(size_t number, size_t group, int order) const;
    void Join(size_t number, size_t partner, int order) const; // The partner's team, or the place of who has it.

    // In a Red-vs-Blue event.
    void Meet(size_t number, size_t group, int slot) const;
    Game::SuperGameEvent& Event() const;
    void TakeSide(size_t number, int64_t side) const; // 0 for none.
    void SendEvent() const; // As its pages do when they close.
};

struct Edit {
    char const* Name;
    void (*Do)(Hand const&);
    unsigned Kinds = In::Round;
};

std::span<Edit const> AllEdits();

// Any edit of an event, or of a friends' round, that its pages offer at this moment. It is drawn by `pick`, which returns a
// number below the given one. Returns what was done.
std::string EditAnything(Hand const& hand, std::function<size_t(size_t)> const& pick);

}
