#pragma once

#include "Stage/Component.h"

#include <string_view>

namespace Lark::Stage {

class Label;

}

namespace Lark::Controls {

// Interpolates a label between the styles of two other labels, for a placeholder that turns into its field's small
// label.
class AnimatedText : public Stage::Component {
public:
    static MemberTable const& Members();

    void UpdateProgress(float progress); // 0 is the first look, 1 the second one.
    float Progress() const { return _progress; }
    void SetText(std::string_view text);

protected:
    void OnUpdate() override;

private:
    Handle<Stage::Label> _targetText;
    Handle<Stage::Label> _start;
    Handle<Stage::Label> _end;
    float _progress = 0;
    bool _enableInPlayMode = false; // Shows _progress in every frame, to try a template out.
};

}
