/*
 * Declares a card that is filled by one call and then handed out as a node to be captured. Its
 * handles point at the parts that Setup writes to, and the member table lists them all.
 */
#pragma once

#include "Lark/Statistics/Model/HandicapUpdate.h"
#include "Stage/Component.h"

namespace Lark::Stage {
// Declarations are enough for the handles; the source file includes the full types.
class Image;
class Label;
class Slider;
}

namespace Lark::Handicaps {

// A new index as a picture to share.
class HCPUpdateCard final : public Stage::Component {
public:
    enum class Side { Front, Back }; // The back is about the goal.

    static MemberTable const& Members();

    void Setup(Statistics::HandicapUpdate const& update, Side side);
    // The node that ShareHCPUpdateElement draws into the shared picture.
    Stage::Node* CaptureRt() const { return _captureRt.Get(); }

private:
    Handle<Stage::Node> _captureRt;
    Handle<Stage::Image> _bgImage;
    Handle<Stage::Label> _titleText;
    Handle<Stage::Label> _subtitleText;
    Handle<Stage::Label> _hcpValueText;
    Handle<Stage::Label> _hcpChangeText;
    Handle<Stage::Label> _hcpBeforeText;
    Handle<Stage::Label> _hcpAfterText;
    Handle<Stage::Label> _arrow;
    // Switched on or off by Setup together with the goal's contents.
    Handle<Stage::Node> _goalLayoutElement;
    Handle<Stage::Label> _goalPercentageText;
    Handle<Stage::Label> _goalStartText;
    Handle<Stage::Label> _goalTargetText;
    Handle<Stage::Slider> _milestoneProgressBar;
};

}
