/*
 * Compares the log text of whole requests, and the masking of bodies on its own, with the exact
 * text expected.
 */
#include <doctest/doctest.h>

#include "Device/HttpRequestExtensions.h"

using namespace Lark::Device;
using namespace Lark::Device::HttpRequestExtensions;

TEST_CASE("The log shows a request without its secrets")
{
    CHECK(AsStringForLog({.Url = "http://a/b"}) == "HTTPRequest: <color='Green'>Get</color> http://a/b\n");

    HttpRequest const request{
        .Method = HTTPMethod::PUT,
        .Url = "http://a/b?c=d",
        .Headers = {{"App-Version", "1.2"}, {"AUTHORIZATION", "Bearer T0k3n"}},
        .Body = "account=me&password=p%20w&uuid=7",
    };
    // The header is recognized whatever its case, and a form value is masked up to the next
    // ampersand.
    CHECK(AsStringForLog(request)
        == "HTTPRequest: Put http://a/b?c=d\nHeaders:\n\tApp-Version: 1.2\n\tAUTHORIZATION: "
           "****\nBody:\naccount=me&password=****&uuid=7\n");
}

TEST_CASE("Secrets are masked wherever they stand")
{
    struct Case {
        char const* Body;
        char const* Masked;
    };
    // In JSON, names ending in token or password are masked, but neither the name tokens nor
    // password as a value. An escaped quote doesn't end a value. Unquoted values and one that is
    // cut off are masked too.
    for (auto const& [body, masked] : {
             Case{R"({"Data":{"AccessToken" : "a\"b,c","UserId":7}})",
                 R"({"Data":{"AccessToken" : "****","UserId":7}})"},
             Case{R"({"OldPassword":"x","NewPassword":null,"Note":"password"})",
                 R"({"OldPassword":"****","NewPassword":****,"Note":"password"})"},
             Case{R"([{"token":12},{"tokens":{"a":"b"}}])", R"([{"token":****},{"tokens":{"a":"b"}}])"},
             Case{R"({"AccessToken":"cut off)", R"({"AccessToken":"****")"},
             Case{"token=a&b&c=d&token=", "token=****&b&c=d&token=****"},
             Case{"", ""},
         }) {
        CHECK(MaskSecrets(body) == masked);
    }
}
