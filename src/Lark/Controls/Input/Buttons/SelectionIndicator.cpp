/*
 * Applies a selected or unselected look to two separate lists: nodes that are switched on or off,
 * and graphics that change colour.
 */
#include "Lark/Controls/Input/Buttons/SelectionIndicator.h"

#include "Stage/GraphicExtensions.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

void SelectionIndicator::SetSelection(bool selected)
{
    SceneNodeExtensions::SetActiveIfNeeded(_objectsToToggle, selected);
    // These graphics stay visible in both cases; a node that should vanish belongs in
    // _objectsToToggle.
    for (auto const& graphic : _objectsToColor)
        GraphicExtensions::SetColor(graphic.Get(), selected ? _selectedColor : _unselectedColor);
}

MemberTable const& SelectionIndicator::Members()
{
    static auto const table = MemberTable::Of<SelectionIndicator>({
        Field<&SelectionIndicator::_objectsToToggle>(),
        Field<&SelectionIndicator::_objectsToColor>(),
        Field<&SelectionIndicator::_selectedColor>(),
        Field<&SelectionIndicator::_unselectedColor>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<SelectionIndicator>("SelectionIndicator");

}
