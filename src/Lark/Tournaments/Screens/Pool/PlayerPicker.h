#pragma once

#include <memory>
#include <vector>

#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Setup/Screens/Players/CandidateSource.h"
#include "Stage/TweenSlot.h"

namespace Lark::Setup {
class AddTemporaryPlayerElement;
class ManagePlayersPlayerElement;
}

namespace Lark::Stage {
class InputField;
class Label;
}

namespace Lark::Tournaments {

class RowStrip;

// The page on which people are picked for an event's pool: UI/Tournaments/Pool/Picker. The picks gather in a strip until
// the view takes them. They last until ClearPicks, or until the page opens for another event.
class PlayerPicker final : public Stage::Component {
public:
    using EventPtr = std::shared_ptr<Game::EventBase>;

    static MemberTable const& Members();

    void Open(EventPtr event, bool beginsAnew);
    void Show(EventPtr event); // It has changed.
    void Close();

    bool HasPicks() const { return !_recentlyAdded.empty(); }
    // Those that the event lacks, in the order picked, each only once. They stay in the strip.
    std::vector<Game::PlayerPtr> TakeNewPlayers();
    void ClearPicks() { _recentlyAdded.clear(); }

private:
    struct Pick {
        Game::PlayerPtr Player;
        bool IsTaken = false; // The server may have given a temporary player another id since.
    };

    Task<> LoadCandidates();
    void RefreshUI();
    void ShowCandidates();
    void ShowPicks();
    bool IsNew(Pick const& pick) const;
    bool IsPicked(int64_t userId) const;
    int PlayerCount() const;
    bool IsFull() const { return PlayerCount() >= _event->PlayerLimit(); }

    void AddOrRemovePlayer(Game::PlayerPtr const& player);
    void RemovePlayerFromPool(int64_t userId);
    void SearchInputTextChanged(std::string text) { _candidates.Search(std::move(text)); }
    void OnClick_AddTemporaryPlayer();

    Handle<RowStrip> _strip;
    Handle<Stage::Node> _noPlayersIndicator;
    Handle<Stage::Node> _playerPoolFullElement;
    Handle<Stage::Label> _playerCountText;
    Handle<Stage::InputField> _searchInput;
    Handle<Controls::ItemList> _list;
    Handle<Setup::AddTemporaryPlayerElement> _temporaryPlayerElement;
    Handle<Setup::ManagePlayersPlayerElement> _userElementPrefab;
    float _animDuration = 0.4f;

    EventPtr _event; // Null while the page is closed.
    int64_t _eventId = 0; // That the picks are for.
    std::vector<Pick> _recentlyAdded;
    Setup::CandidateSource _candidates{this, [this] { RefreshUI(); }};
    Subscription _found = _candidates.OnFound.Add([this] { _list->ScrollToStart(); });
    Stage::TweenSlot _stripScroll;
};

}
