#include "Backend/Handicaps/Federations.h"
#include "Backend/Secrets.h"
#include "Backend/Time.h"
#include "Backend/Users/Accounts.h"
#include "Backend/World.h"
#include "Core/StringExtensions.h"

// How a golfer proves a membership: with a number and a password, with the number alone, or in the browser.
namespace Lark::Backend {

namespace {

constexpr char const* Tables = R"(
    CREATE TABLE IF NOT EXISTS AuthorizationCodes (
        Key TEXT PRIMARY KEY, Member INTEGER, Challenge TEXT, Expires INTEGER) WITHOUT ROWID;
)";

constexpr char RedirectUri[] = "corvelapp://golfbox";
constexpr int64_t CodeLifetime = 10 * 60;

// 0 when either is wrong.
int64_t CheckPassword(
    Request const& request, std::string const& provider, std::string const& number, std::string const& password)
{
    Row const member = request.Db.SelectOne(
        "SELECT Id, Password FROM FederationMembers WHERE Provider = ? AND Number = ?", provider, number);
    auto const isRight = [&] { return IsPassword(password, member.Text("Password")); };
    return member && request.Server.Guesses->Check("member/" + member.Text("Id"), isRight) ? member.Int("Id") : 0;
}

// A code is good once, and only together with the verifier whose challenge the browser brought (RFC 7636).
int64_t RedeemCode(Request const& request, std::string const& provider)
{
    using namespace StringExtensions;
    if (request.FormText("redirect_url") != RedirectUri)
        return 0;
    return request.Db.SelectInt("DELETE FROM AuthorizationCodes WHERE Key = ? AND Challenge = ? AND Expires > ? "
                                "AND Member IN (SELECT Id FROM FederationMembers WHERE Provider = ?) RETURNING Member",
        Digest(request.FormText("code")), ToURLSafeBase64(EncodeSHA256(request.FormText("code_verifier"))), UnixNow(),
        provider);
}

// The member with the number in that federation, or 0. Numbers are easy to guess, and one alone may be enough to link it.
int64_t FindMember(Request const& request, std::string const& provider, std::string const& number)
{
    int64_t const member = request.Db.SelectInt(
        "SELECT Id FROM FederationMembers WHERE Provider = ? AND Number = ? COLLATE NOCASE", provider, number);
    request.Server.Guesses->Check("numbers/" + std::to_string(request.UserId), [&] { return member != 0; });
    return member;
}

// The member, or 0.
int64_t Authenticate(Request const& request, std::string const& provider)
{
    std::string const token = request.FormText("token");
    if (provider == "uhs")
        return CheckPassword(request, provider, request.FormText("username"), request.FormText("password"));
    if (provider == "sgf") {
        size_t const colon = token.find(':');
        return colon == std::string::npos
            ? 0
            : CheckPassword(request, provider, token.substr(0, colon), token.substr(colon + 1));
    }
    if (provider == "rfeg")
        return FindMember(request, provider, token);
    if (provider == "gsi" || provider == "dgu")
        return RedeemCode(request, provider);
    throw Refusal(400, 1450, 10000, "Invalid provider");
}

Answer LinkMembership(Request& request)
{
    std::string const& provider = request.PathText("provider");
    Row const member = request.Db.SelectOne(
        "SELECT Id, Trouble, UserId FROM FederationMembers WHERE Id = ?", Authenticate(request, provider));
    if (!member)
        throw Refusal(400, 1, 1, "Invalid credentials");
    if (member.Text("Trouble") == "inactive")
        throw FederationRefusal(400, FederationError::InactiveMember, "Inactive user");
    if (member.Text("Trouble") == "unreachable")
        throw FederationRefusal(502, FederationError::Unreachable, "Connection error");
    bool const isTaken = !member.IsNull("UserId") && member.Int("UserId") != request.UserId;
    if (isTaken && request.FormText("allow_override") != "True")
        throw FederationRefusal(403, FederationError::LinkedToAnother, "User already linked to another account");
    request.Db.Execute(
        "UPDATE FederationMembers SET UserId = NULL WHERE Provider = ? AND UserId = ?", provider, request.UserId);
    request.Db.Execute(
        "UPDATE FederationMembers SET UserId = ?, Trouble = '' WHERE Id = ?", request.UserId, member.Int("Id"));
    return ShowLinkedAccounts(request);
}

// Tells that somebody has linked the number, but not who.
Answer GetMapping(Request& request)
{
    int64_t const member = FindMember(request, request.PathText("provider"), request.PathText("number"));
    if (!request.Db.Exists("SELECT 1 FROM FederationMembers WHERE Id = ? AND UserId IS NOT NULL", member))
        throw Refusal::NotFound("Mapping");
    return {};
}

// Checks what the application asks of the sign-in page, and returns the provider.
std::string CheckAuthorizationRequest(Request const& request)
{
    constexpr size_t challengeLength = 43;
    std::string const country = request.QueryText("country_iso_code");
    if (request.QueryText("response_type") != "code" || request.QueryText("client_id").empty()
        || request.QueryText("redirect_uri") != RedirectUri || request.QueryText("code_challenge_method") != "S256"
        || request.QueryText("code_challenge").size() != challengeLength || (country != "IS" && country != "DK"))
        throw Refusal::BadInput("This is no valid request for a sign-in");
    return country == "IS" ? "gsi" : "dgu";
}

// The form goes back to the same address, query included.
Answer SignInPage(std::string const& notice)
{
    return {"<!doctype html><title>Sign in to your golf association</title><p>" + notice
            + "<form method=post><p><label>Member number <input name=number required></label>"
              "<p><label>Password <input type=password name=password required></label>"
              "<p><button>Sign in</button> <a href=\""
            + RedirectUri + "?error=access_denied\">Cancel</a></form>",
        "text/html"};
}

Answer ShowSignInPage(Request& request)
{
    CheckAuthorizationRequest(request);
    return SignInPage("Lark would like to read your name, club and handicap.");
}

Answer SignIn(Request& request)
{
    std::string const provider = CheckAuthorizationRequest(request);
    int64_t const member = CheckPassword(request, provider, request.FormText("number"), request.FormText("password"));
    if (member == 0)
        return SignInPage("The number or the password is wrong.");
    std::string const code = MakeToken();
    request.Db.Execute("DELETE FROM AuthorizationCodes WHERE Expires <= ?", UnixNow());
    request.Db.Execute("INSERT INTO AuthorizationCodes VALUES (?, ?, ?, ?)", Digest(code), member,
        request.QueryText("code_challenge"), UnixNow() + CodeLifetime);
    std::string const link = RedirectUri + ("?code=" + code);
    return {"<!doctype html><title>Signed in</title><meta http-equiv=refresh content=\"0; url=" + link + "\"><a href=\""
            + link + "\">Back to Lark</a>",
        "text/html"};
}

void AddCalls(Api& api)
{
    api.Add("PUT", "3/user/{me}/linkedaccount/{provider}", Access::SignedIn, LinkMembership);
    api.Add("GET", "2/provider/{provider}/user/{number}/mapping", Access::SignedIn, GetMapping);
    api.Add("GET", "static/golfbox/connect/authorize", Access::Anyone, ShowSignInPage);
    api.Add("POST", "static/golfbox/connect/authorize", Access::Anyone, SignIn);
}

}

extern Feature const FederationLogins{"FederationLogins", Tables, AddCalls, nullptr};

}
