#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "Core/ViewInterfaces.h"
#include "Lark/Tournaments/Screens/MultiroundViewLayer.h"
#include "Lark/Tournaments/Screens/Pool/PlacementPage.h"

namespace Lark::Tournaments {

// Base class of the views that place by two taps: one on an item and one on a place, in either order. The places publish
// their taps on the hub; the view keeps the selection and draws everything again after each step. The back key puts down
// what is selected. All of it works on the current game and round.
class PlacementView : public MultiroundViewLayer, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

protected:
    using Place = Placement::Place;

    explicit PlacementView(Placement::Kind kind) : _placement{.Of = kind} {}

    virtual Placement::Mode Prepare() = 0; // At each opening, first.
    virtual void EnsureHolder() = 0; // While editing there is always a team or a group.
    virtual std::vector<int64_t> GetHolderIds() const = 0; // Whatever the filter hides.
    virtual void ShowHolders(Controls::RowList& rows) = 0; // And the title. Calls MarkRow before each holder's row.
    virtual int ShowPool() = 0; // Returns how many wait, in all.

    // The source has an item and the target a holder. It ends with Select.
    virtual void HandleManagementAction(Place const& source, Place const& target) = 0;
    virtual void MoveBackToPool(Place const& place) = 0; // This too.
    virtual void OpenDetails(Place const& place) = 0;
    virtual void OnSelected(Place const&) {} // Before the page is drawn.
    virtual void OnClick_OpenFilters() = 0;
    virtual void OnClick_Close();

    void OnTournamentOpen(Shell::ViewContext const& context, bool isPrevious, Game::GameEventPtr const& game,
        Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group) override;
    void OnTournamentChanged(
        Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group) override;
    void OnClose() override;

    Placement const& GetPlacement() const { return _placement; }
    PlacementPage& Page() const { return *_page; }
    bool IsEditing() const { return _placement.IsEditing(); }

    void Select(Place const& place); // A free place opens the pool, and comes into view.
    void SelectNext(Place const& place); // For the next of the pool, if there is one.
    void Refresh();
    void MarkRow(int64_t holderId, Controls::RowList const& rows) { _rows.emplace_back(holderId, rows.Count()); }
    void ScrollTo(int64_t holderId);
    void ScrollToLast(); // A holder has been added.
    bool ExplainIfOver(Place const& place); // Groups that have finished keep their players.
    // For a name field in the holder's row. While it is edited the rows stay as they are.
    std::function<void(bool)> OnTyping(int64_t holderId);

private:
    bool AllowClose() const override;
    void OnBackNavigationRequested() override;
    void OnElementSelection(Place place);
    void Put(Place const& source, Place const& target);
    void FollowSelection();
    bool ExplainIfLeft(Place const& place); // Whoever leaves the event after a score keeps the place.
    void OnClick_MoveBackToPool();
    void OnClick_OpenDetails();

    Handle<PlacementPage> _page;

    Placement _placement;
    std::vector<int64_t> _holderIds; // As of the last drawing.
    std::vector<std::pair<int64_t, int>> _rows; // Of the holders that show.
    int _waitingCount = 0;
    bool _isOpen = false;
    bool _isTyping = false;
    bool _areRowsStale = false;
};

}
