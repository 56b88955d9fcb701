/*
 * Cycles through a list of nodes, keeping only the selected one active, and reports the new one to
 * listeners after the switch.
 */
#include "Lark/Controls/Input/Buttons/SceneNodeToggle.h"

#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

Stage::Node* SceneNodeToggle::Value() const
{
    // The cast turns a negative index into a huge one, so a single comparison rejects both ends.
    return size_t(selectedIndex) < values.size() ? values[size_t(selectedIndex)].Get() : nullptr;
}

void SceneNodeToggle::InternalToggle()
{
    if (values.empty() || !IsInteractable())
        return;
    // With three nodes, index 2 wraps round to 0.
    selectedIndex = (selectedIndex + 1) % int(values.size());
    SetActiveNodeToSelectedValue();
    onValueChanged(Value());
}

void SceneNodeToggle::SetActiveNodeToSelectedValue()
{
    for (auto const& node : values)
        node->SetActive(node.Get() == Value());
}

MemberTable const& SceneNodeToggle::Members()
{
    static auto const table = MemberTable::Of<SceneNodeToggle, Control>({
        Field<&SceneNodeToggle::selectedIndex>(),
        Field<&SceneNodeToggle::values>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<SceneNodeToggle>("SceneNodeToggle");

}
