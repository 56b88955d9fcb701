/*
 * Keeps deeplinks under short keys. A POST stores the text and answers with a fresh key, and a GET
 * turns that key back into the text. Both need a signed-in caller, and no call here changes or
 * removes a row.
 */
#include "Backend/Api.h"
#include "Backend/Secrets.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

// Codes are printed, so they are kept for good.
constexpr char const* Tables = R"(
    CREATE TABLE IF NOT EXISTS Shares (
        Key TEXT PRIMARY KEY, Deeplink TEXT) WITHOUT ROWID;
)";

Answer AddShare(Request& request)
{
    std::string const link = Text(request.Body(), "Deeplink");
    if (link.empty())
        throw Refusal::BadInput("Nothing to share");
    // Ten characters of a token make the whole key. As Key is the primary key, a repeated one
    // fails the INSERT and leaves the older share as it was.
    std::string const key = MakeToken().substr(0, 10);
    request.Db.Execute("INSERT INTO Shares VALUES (?, ?)", key, link);
    return JsonObject{{"Key", key}, {"Deeplink", link}};
}

Answer GetShare(Request& request)
{
    std::string const& key = request.PathText("key");
    Row const row = request.Db.SelectOne("SELECT Deeplink FROM Shares WHERE Key = ?", key);
    if (!row)
        throw Refusal::NotFound("Share");
    return JsonObject{{"Key", key}, {"Deeplink", row.Text("Deeplink")}};
}

void AddCalls(Api& api)
{
    api.Add("POST", "2/share", Access::SignedIn, AddShare);
    api.Add("GET", "2/share/{key}", Access::SignedIn, GetShare);
}

}

extern Feature const Sharing{"Sharing", Tables, AddCalls, nullptr};

}
