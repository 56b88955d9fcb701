/*
 * Builds the services of the API layer at startup, from the configuration, the stores and the
 * application data that must be registered by then. The session comes first, since the services
 * that fetch and report take a reference to it.
 */
#include "Lark/Api/Start.h"

#include "Core/EnumNames.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/AppleService.h"
#include "Lark/Api/GoogleService.h"
#include "Lark/Api/PrivilegesAPI.h"
#include "Lark/Api/ReportingAPI.h"
#include "Lark/Api/Session.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Shell/RequestSetup.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Storage/AppData.h"
#include "Lark/Storage/Drafts.h"
#include "Lark/Storage/Stores.h"

namespace Lark::Api {

using Storage::AppDB;

void Start(Shell::Startup& app)
{
    auto const& config = Services::Need<AppConfig>();
    auto const& stores = Services::Need<Storage::Stores>();

    app.AddReset(APIRequest::ResetAll);
    app.AddReset(PrivilegesAPI::ResetAll);
    auto& session = app.Add<Session, ISession>(Services::Need<Storage::AppData>());
    Shell::SetUpRequests(config, config.DebugFlags.DefaultAPILoggingLevel);
    // Handed over as a function and not as a finished key, so that the user and the server can be
    // read at the moment the key is wanted.
    Storage::Drafts::SetOwner(
        [] { return Storage::AppData::OwnedKey(Shell::SignedInUserId(), EnumText(APIRequest::GetServer())); });

    app.Add<ReportingAPI>(stores.Open(AppDB::Reports), session);
    // Users older than five minutes no longer count as fresh.
    app.Add<UserAPI>(session, stores.Open(AppDB::Users, TimeSpan::FromMinutes(5)));
    app.Register<IGoogleService>(GoogleServiceFactory::Create()).Init(config.GoogleServiceSettings.WebClientId);
    app.Add<AppleService>();
}

}
