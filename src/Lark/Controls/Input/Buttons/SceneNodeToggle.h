#pragma once

#include <vector>

#include "Stage/Controls/Control.h"

namespace Lark::Controls {

// Shows one of several nodes, and the next one with every tap.
class SceneNodeToggle final : public Stage::Control, public Stage::PointerClickHandler, public Stage::SubmitHandler {
public:
    static MemberTable const& Members();

    Stage::ControlEvent<Stage::Node*> onValueChanged;
    Stage::Node* Value() const; // Null without nodes.

    void OnPointerClick(Stage::PointerEvent&) override { InternalToggle(); }
    void OnSubmit() override { InternalToggle(); }

protected:
    void OnStart() override { SetActiveNodeToSelectedValue(); }

private:
    void InternalToggle();
    void SetActiveNodeToSelectedValue();

    int selectedIndex = 0;
    std::vector<Handle<Stage::Node>> values;
};

}
