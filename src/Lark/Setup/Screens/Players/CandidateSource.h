#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Game/Model/EventBase.h"
#include "Stage/LatestLoad.h"

namespace Lark::Setup {

// Somebody who can be added to a group or a pool.
struct Candidate {
    Game::PlayerPtr Player;
    std::string HomeClub;
};

// Finds the people that a screen offers: recent partners and friends, or golfers by name. A member of that screen.
class CandidateSource : public Trackable {
public:
    CandidateSource(Stage::Component const* owner, std::function<void()> onChanged);

    // Begins anew. Ends when the recent partners have come, or couldn't: then they follow once the network is back.
    Task<> Open();
    void Close() { _communityChanged.End(); }
    void Search(std::string text); // A text of fewer than two characters ends the search.

    // The user unless the event has them, and the event's temporary players.
    static std::vector<Candidate> GetOwn(Game::EventBase const& event);
    std::vector<Candidate> GetRecent(Game::EventBase const& event) const; // Without those of GetOwn.
    std::vector<Candidate> const& Friends() const { return _friendsList; }
    std::optional<std::vector<Candidate>> const& SearchResults() const { return _searchResults; }

    Event<> OnFound; // New search results, before `onChanged`.

private:
    Task<> LoadRecent();
    Task<> LoadRecentOnceBack();
    Task<> StartUserSearch(std::string text);

    std::function<void()> _onChanged;
    std::optional<std::vector<Candidate>> _searchResults;
    std::vector<Candidate> _recentList;
    std::vector<Candidate> _friendsList;
    Subscription _communityChanged;
    Stage::LatestLoad _recentLoad;
    Stage::LatestLoad _search;
};

}
