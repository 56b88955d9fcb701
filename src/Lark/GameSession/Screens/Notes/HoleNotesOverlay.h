#pragma once

#include "Core/Task.h"
#include "Core/ViewInterfaces.h"
#include "Lark/GameSession/Services/HoleNotesService.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"
#include "Stage/Node.h"

#include <functional>

namespace Lark::Stage {
class Button;
class InputField;
class Label;
class Toggle;
}

namespace Lark::GameSession {

// Edits the golfer's note on a hole. Done and the back key save it; a note that couldn't be saved stays open.
class HoleNotesOverlay final : public Stage::Component, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    static void Open(HoleNote note, int64_t courseId, int par, std::function<void()> onClose);

    bool AllowClose() const override { return _discardButton->IsSelfActive(); }
    void OnBackNavigationRequested() override;

private:
    Task<> OnClick_Done();
    void Close();

    Handle<Stage::Label> _holeTitle;
    Handle<Stage::InputField> _noteInputField;
    Handle<Stage::Toggle> _reminderToggle;
    Handle<Stage::Button> _doneButton;
    Handle<Stage::Node> _discardButton; // The way out after a failure.
    HoleNote _holeNote; // As it is stored.
    int64_t _courseId = 0;
    std::function<void()> _onClose;
    Stage::LatestLoad _saving{this};
};

}
