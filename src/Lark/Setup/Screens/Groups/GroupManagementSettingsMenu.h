#pragma once

#include "Lark/Controls/Overlays/BottomSheet.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

// The sheet with the settings of all groups of the current round: UI/Setup/Groups/SettingsMenu.
class GroupManagementSettingsMenu final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Open();
    void Reset(); // Closes it at once.
    void UpdateUI(); // Call it when the game has changed.

private:
    void OnClick_ChangeDefaultTeeboxMen();
    void OnClick_ChangeDefaultTeeboxWomen();
    void OnClick_ChangeDefaultStartHole();
    void OnClick_ChangeGroupSize();
    void OnClick_SelectActiveGroup();
    void OnClick_Close() { _sheet->Close(); }

    Handle<Controls::BottomSheet> _sheet;
    Handle<Stage::Label> _teeBoxNameMen;
    Handle<Stage::Label> _teeBoxNameWomen;
    Handle<Stage::Label> _startHoleText;
    Handle<Stage::Label> _groupSizeText;
};

}
