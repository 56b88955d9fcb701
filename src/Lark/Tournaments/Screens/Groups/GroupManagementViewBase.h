#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Lark/Controls/Overlays/Menus/ButtonListButtonConfig.h"
#include "Lark/Play/Screens/Players/PlayerCard.h"
#include "Lark/Setup/Model/GroupLayout.h"
#include "Lark/Tournaments/Screens/Pool/PlacementView.h"

namespace Lark::Tournaments {

class GroupCard;
class MultiroundRoundTimeConfig;

// Base class of the views that fill the groups of the current round. Once it is completed they only show them.
class GroupManagementViewBase : public PlacementView {
public:
    static MemberTable const& Members();

protected:
    struct Question {
        std::string Title;
        std::string Text;
    };

    using PlacementView::PlacementView;

    Placement::Mode Prepare() override;
    void OnClose() override;

    // The defaults are those of a tournament's individual round.
    virtual bool IsFull(Game::RoundGroup const& group) const;
    virtual bool CanAdjustGroupSize() const { return false; }
    virtual void OnGroupAdded(Game::RoundGroupPtr const&) {}
    virtual std::optional<Question> AskBeforeRemoving(Game::RoundGroupPtr const& group) const;
    virtual void RemoveGroup(Game::RoundGroupPtr const& group);
    virtual Task<> RemoveAllGroups();
    virtual void OnFilterToggled() {}

    Task<bool> Ask(Question question); // It never ends if the view closes first.
    Task<bool> AskToRemoveAllGroups();
    // The free place after this one in its group, or nothing selected.
    static Place GetNextPlace(Place const& place);
    static void OpenPlayerCard(Play::PlayerCardType type, Place const& place);

private:
    void EnsureHolder() final;
    std::vector<int64_t> GetHolderIds() const final;
    void ShowHolders(Controls::RowList& rows) final;
    void OnClick_OpenFilters() final;
    void OnClick_AddGroup();
    Task<> AddGroup();
    Task<> ConfirmAndRemoveGroup(Game::RoundGroupPtr group);

    Handle<MultiroundRoundTimeConfig> _timeConfigElement;
    Handle<GroupCard> _groupElement;
    Handle<Stage::Node> _addGroupElement;

    bool _filterFullGroups = false;
    Stage::LatestLoad _questions{this};
    Stage::LatestLoad _adding{this};
};

}
