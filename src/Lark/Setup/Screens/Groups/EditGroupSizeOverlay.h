/*
 * Declares the overlay for the group size. Open is the way in; the pending size and its limits are
 * kept here, apart from the round, until the golfer leaves with saving.
 */
#pragma once

#include <functional>

#include "Core/Task.h"
#include "Stage/Controls/Control.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

// Changes how many players a group of the current round holds, within the limits of its formats.
class EditGroupSizeOverlay final : public Stage::Component {
public:
    static MemberTable const& Members();

    static void Open(std::function<void()> onChanged);

private:
    void Init(std::function<void()> onChanged);
    void SetSize(int size);
    void Step(int direction);
    // Counts places rather than golfers: in a pair format a half-filled team counts as two.
    int GetMostPlayersInRoundGroups() const;
    void OnClick_IncreaseGroupSize() { Step(1); }
    void OnClick_DecreaseGroupSize() { Step(-1); }
    Task<> OnClick_Exit(bool saveChanges);

    Handle<Stage::Label> _groupSize;
    Handle<Stage::Button> _addButton;
    Handle<Stage::Button> _subtractButton;

    std::function<void()> _callback;
    // What the label shows. SetSize keeps it between _minSize and _maxSize.
    int _newGroupSize = 0;
    int _minSize = 0;
    int _maxSize = 0;
    bool _isPairFormat = false;
};

}
