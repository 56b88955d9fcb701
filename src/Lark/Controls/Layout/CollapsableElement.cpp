/*
 * Switches its node on or off and then raises OnStateChanged with the state that was set, so
 * listeners run after the node has changed.
 */
#include "Lark/Controls/Layout/CollapsableElement.h"

#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

void CollapsableElement::Show()
{
    GetNode()->SetActive(true);
    OnStateChanged(true);
}

void CollapsableElement::Hide()
{
    GetNode()->SetActive(false);
    OnStateChanged(false);
}

void CollapsableElement::Toggle()
{
    // Goes by the node's own flag, so under an inactive parent an element that is itself switched
    // on gets switched off.
    GetNode()->SetActive(!GetNode()->IsSelfActive());
    OnStateChanged(GetNode()->IsSelfActive());
}

MemberTable const& CollapsableElement::Members()
{
    static auto const table = MemberTable::Of<CollapsableElement>({
        Handler<&CollapsableElement::Show>(),
        Handler<&CollapsableElement::Hide>(),
        Handler<&CollapsableElement::Toggle>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<CollapsableElement>("CollapsableElement");

}
