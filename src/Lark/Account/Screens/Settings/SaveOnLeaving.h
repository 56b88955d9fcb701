#pragma once

#include "Core/Handle.h"
#include "Core/Task.h"

namespace Lark::Account {

class SettingsList;

// Sends the edits of the user's record when a page is left. A failure is shown and keeps the golfer there, but only
// once: the edits are kept for the next refresh, and nobody is held on a page for lack of a network.
class SaveOnLeaving : public Trackable {
public:
    Task<bool> MayLeave(SettingsList& edited); // False too while an earlier call still waits.

private:
    bool _isSaving = false;
};

}
