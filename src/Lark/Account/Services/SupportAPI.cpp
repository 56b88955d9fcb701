/*
 * Files a message with the helpdesk as a ticket and returns null on success or an error. Send
 * builds the POST request, with ToJson supplying the body, and waits for the answer. No response
 * at all becomes a network error, while a response with a bad status becomes an error made from
 * that status.
 */
#include "Lark/Account/Services/SupportAPI.h"

#include "Core/Json.h"
#include "Core/JsonValue.h"
#include "Device/HttpClient.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Base/ServerType.h"
#include "Lark/Base/Services.h"
#include "Lark/Settings/AppSettingsService.h"

namespace Lark::Account::SupportAPI {

namespace {

constexpr int64_t OriginFieldId = 360003217499; // The ticket field that marks what comes from the application.

std::string ToJson(Request const& request)
{
    // Without a name the key is still written, with an empty JsonValue.
    auto const requester =
        JsonValue::Object({{"name", request.Name ? JsonValue(*request.Name) : JsonValue()}, {"email", request.Email}});
    auto const origin = JsonValue::Object({{"id", OriginFieldId}, {"value", "corvel_app_feedback"}});
    auto const ticket = JsonValue::Object({
        {"requester", requester},
        {"subject", request.Subject},
        {"comment", JsonValue::Object({{"body", request.Body}})},
        {"custom_fields", JsonValue::List({origin})},
    });
    return Json::Write(JsonValue::Object({{"request", ticket}}));
}

}

Task<ErrorPtr> Send(Request request)
{
    Device::HttpRequest post;
    post.Method = Device::HTTPMethod::POST;
    // The path is appended as it stands, so the configured root has to end with a slash.
    post.Url = Services::Need<Settings::AppSettingsService>().GetString(
                   "HelpdeskUrl", ServerTypeExtensions::ToAPIServer(Api::APIRequest::GetServer()))
        + "v2/requests.json";
    post.Headers.Add("Content-Type", "application/json");
    post.Body = ToJson(request);

    auto const result = co_await Device::HttpClient::Get().Send(std::move(post));
    if (!result.Response)
        co_return Error::Network(result.ErrorMessage);
    auto const status = result.Response->StatusCode;
    // Whole-number division accepts 200 to 299: 201 gives 2 and succeeds, 302 gives 3 and 404
    // gives 4, which are errors.
    co_return status / 100 == 2 ? ErrorPtr() : Error::FromHttpStatus(status);
}

}
