/*
 * Tells whether a route names a template that exists, and switches off nodes whose route has none.
 */
#include "Lark/Shell/Navigation/ViewPresence.h"

#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Templates/Template.h"

namespace Lark::Shell {

bool HasView(std::string_view route)
{
    auto const info = Shell::Router::GetRouteInfo(route);
    return !info.Template.empty() && Stage::Templates::Exists(info.Template);
}

void NeedsView::OnCreate()
{
    // The check runs only on creation, and nothing here switches the node on again if the answer
    // changes later.
    if (!HasView(_route))
        GetNode()->SetActive(false);
}

MemberTable const& NeedsView::Members()
{
    static auto const table = MemberTable::Of<NeedsView>({
        Field<&NeedsView::_route>(),
    });
    return table;
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<NeedsView>("NeedsView");

}
