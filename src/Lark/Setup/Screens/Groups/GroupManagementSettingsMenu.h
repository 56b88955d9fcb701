#pragma once

#include "Core/Task.h"
#include "Lark/Controls/Overlays/BottomSheet.h"
#include "Lark/Courses/Model/Course.h"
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
    void OnClick_ChangeDefaultTeeboxMen() { PickTeebox(Api::Gender::male); }
    void OnClick_ChangeDefaultTeeboxWomen() { PickTeebox(Api::Gender::female); }
    void OnClick_ChangeDefaultStartHole();
    void OnClick_ChangeGroupSize();
    void OnClick_SelectActiveGroup();
    void OnClick_Close() { _sheet->Close(); }

    static void PickTeebox(Api::Gender gender);
    static Task<> SetDefaultTeebox(Api::Gender gender, Courses::Teebox teebox);

    Handle<Controls::BottomSheet> _sheet;
    Handle<Stage::Label> _teeBoxNameMen;
    Handle<Stage::Label> _teeBoxNameWomen;
    Handle<Stage::Label> _startHoleText;
    Handle<Stage::Label> _groupSizeText;
};

}
