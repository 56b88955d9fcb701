#pragma once

#include <functional>

#include "Lark/Handicaps/Screens/HandicapSheet.h"

namespace Lark::Stage {
class Label;
class Toggle;
}

namespace Lark::Handicaps {

// Explains a handicap round before it is switched on.
class HandicapRoundToggleNotification final : public HandicapSheet {
public:
    static MemberTable const& Members();

    // False if the golfer has asked not to see it again: then the caller goes on by itself.
    static bool TryOpen(std::function<void()> onAccept);

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnClick_Accept();

    Handle<Stage::Label> _title;
    Handle<Stage::Label> _info;
    Handle<Stage::Toggle> _showNoMoreToggle;
    std::function<void()> _onAccept;
};

}
