#pragma once

#include <string>

#include "Core/Task.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Navigation/ViewContext.h"
#include "Stage/Tween.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {
class Label;
class Slider;
}

namespace Lark::Handicaps {

// Shows the index before and after a card was sent, and offers to copy the new one into the profile. The route's
// "datakey" names its Data in the MemoryCache.
class HandicapSubmissionView final : public Shell::ViewBase {
public:
    struct Data { // As the server writes handicaps.
        std::string NewHandicapValue;
        std::string OldHandicapValue;
    };

    static MemberTable const& Members();

private:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnLanguageChanged() override {}
    void ToggleElementStates(bool isSending);
    Stage::TweenPtr SimulateScorecardSending(float seconds);
    Task<> OnClick_UpdateHCPToLark();
    void OnClick_Close();

    Handle<Stage::Label> _statusText;
    Handle<Stage::Slider> _sendCardProgressBar;
    Handle<Stage::Node> _result;
    Handle<Stage::Label> _newHCPValue;
    Handle<Stage::Label> _oldHCPValue;
    Stage::TweenSlot _progress;
};

}
