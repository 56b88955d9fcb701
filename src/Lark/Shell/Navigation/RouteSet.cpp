/*
 * Reads the routes from Routes.json through the member tables below, which name the fields to
 * fill.
 */
#include "Lark/Shell/Navigation/RouteSet.h"

#include "Core/Json.h"
#include "Core/Log.h"
#include "Core/MemberTable.h"
#include "Stage/Resources.h"

namespace Lark::Shell {

RouteSet RouteSet::Load()
{
    RouteSet routes;
    // An error is logged, and the set is returned all the same, so callers may get one without
    // routes.
    if (auto const error = Json::ReadInto(routes, Stage::Resources::Read(Stage::Resources::Find("Routes.json"))))
        Log::Error("Routes.json: " + error->Message);
    return routes;
}

MemberTable const& RouteObject::Members()
{
    // A new field has to be listed here as well to be read.
    static auto const table = MemberTable::Of<RouteObject>({
        Field<&RouteObject::Path>(),
        Field<&RouteObject::Template>(),
        Field<&RouteObject::IsGameView>(),
        Field<&RouteObject::IsGamePlayView>(),
        Field<&RouteObject::IsRestorable>(),
    });
    return table;
}

MemberTable const& RouteSet::Members()
{
    static auto const table = MemberTable::Of<RouteSet>({
        Field<&RouteSet::DefaultRoute>(),
        Field<&RouteSet::Routes>(),
    });
    return table;
}

}
