#pragma once

#include <vector>

#include "Stage/ControlEvent.h"
#include "Stage/Component.h"

namespace Lark::Statistics {

// A choice of one among several places or keys. They are numbered from 1, and 0 stands for none.
class ChoiceStatEntry final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Show(int selection);
    void SetBlocked(bool isBlocked);

    Stage::ControlEvent<int> OnChosen;

private:
    void OnClick_SetValue(int choice);

    std::vector<Handle<Stage::Node>> _choices; // Each shows its state with SelectionLook components.
    Handle<Stage::CanvasGroup> _group;
    bool _canUnselect = true; // By a tap on the selected one.
    int _selection = 0;
};

}
