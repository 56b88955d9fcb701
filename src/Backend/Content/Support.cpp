/*
 * Stores what is sent to the helpdesk through one POST call, each request as a row with its time
 * and its JSON, and answers with the row's number.
 */
#include "Backend/Api.h"
#include "Backend/Time.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

// What golfers write to the helpdesk, which this server plays too.
constexpr char const* Tables = R"(
    CREATE TABLE IF NOT EXISTS SupportRequests (
        Id INTEGER PRIMARY KEY, Time INTEGER, Record TEXT);
)";

Answer AddRequest(Request& request)
{
    Json const body = request.Body();
    Json const& wish = Member(body, "request");
    if (Text(Member(wish, "requester"), "email").empty() || Text(Member(wish, "comment"), "body").empty())
        throw Refusal::BadInput("A request needs an address and a text");
    // The entire request object is stored, so members not checked above are kept as well.
    request.Db.Execute(
        "INSERT INTO SupportRequests (Time, Record) VALUES (?, ?)", UnixNow(), boost::json::serialize(wish));
    Answer answer = JsonObject{{"id", request.Db.LastId()}};
    // 201 is HTTP's Created.
    answer.Status = 201;
    return answer;
}

void AddCalls(Api& api) { api.Add("POST", "v2/requests.json", Access::Anyone, AddRequest); }

}

extern Feature const Support{"Support", Tables, AddCalls, nullptr};

}
