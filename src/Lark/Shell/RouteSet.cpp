/*
 * Reads the application's routes from Routes.json, with two tables that match its keys to members.
 * An error is logged and not passed on, so the caller gets whatever the set holds then and can't
 * tell the difference.
 */
#include "Lark/Shell/RouteSet.h"

#include "Core/Json.h"
#include "Core/Log.h"
#include "Core/MemberTable.h"
#include "Stage/Resources.h"

namespace Lark::Shell {

RouteSet RouteSet::Load()
{
    RouteSet routes;
    if (auto const error = Json::ReadInto(routes, Stage::Resources::Read(Stage::Resources::Find("Routes.json"))))
        Log::Error("Routes.json: " + error->Message);
    return routes;
}

MemberTable const& RouteObject::Members()
{
    // These keys are the file's own; changing one means changing the file too.
    static auto const table = MemberTable::Of<RouteObject>({
        Field<&RouteObject::Path>("Path"),
        Field<&RouteObject::Template>("Template"),
        Field<&RouteObject::IsGameView>("IsGameView"),
        Field<&RouteObject::IsGamePlayView>("IsGamePlayView"),
        Field<&RouteObject::IsRestorable>("IsRestorable"),
    });
    return table;
}

MemberTable const& RouteSet::Members()
{
    static auto const table = MemberTable::Of<RouteSet>({
        Field<&RouteSet::DefaultRoute>("DefaultRoute"),
        Field<&RouteSet::Routes>("Routes"),
    });
    return table;
}

}
