/*
 * Opens, checks and ends the sessions of golfers, who sign in with a password or with an identity
 * at an outside provider. Each way in proves the caller first, then refuses inactive accounts or
 * adds a golfer, and ends in StartSession, which makes the access token. The provider's side is
 * played here too: GetIdentityToken gives out tokens that CheckIdentity later accepts. New
 * passwords for existing accounts go through SetPassword, whether the old one or a mailed link
 * allowed the change. Deleting an account empties its user record but keeps the row.
 */
#include "Backend/Users/Accounts.h"

#include <filesystem>
#include <fstream>

#include <fmt/format.h>

#include "Backend/Content/Media.h"
#include "Backend/Courses/Courses.h"
#include "Backend/Games/Games.h"
#include "Backend/Social/Conversations.h"
#include "Backend/Social/Posts.h"
#include "Backend/Secrets.h"
#include "Backend/Time.h"
#include "Backend/Users/Community.h"
#include "Backend/Users/Users.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

// Sessions, IdentityTokens and PasswordResets hold Digest(token) as their Key, not the token.
// Whoever looks one up must digest what the caller sent first. An identity whose UserId is NULL
// belongs to no golfer yet.
constexpr char const* Tables = R"(
    CREATE TABLE IF NOT EXISTS Sessions (
        Key TEXT PRIMARY KEY, UserId INTEGER NOT NULL, Device TEXT) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS SessionsOfUsers ON Sessions (UserId);
    -- Accounts at the outside identity providers, which this server plays itself.
    CREATE TABLE IF NOT EXISTS Identities (
        Provider TEXT, Subject TEXT, Outcome TEXT, FirstName TEXT, LastName TEXT, Email TEXT, UserId INTEGER,
        PRIMARY KEY (Provider, Subject)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS IdentitiesOfUsers ON Identities (UserId);
    CREATE TABLE IF NOT EXISTS IdentityTokens (
        Key TEXT PRIMARY KEY, Provider TEXT, Subject TEXT, Expires INTEGER) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS PasswordResets (
        Key TEXT PRIMARY KEY, UserId INTEGER, Email TEXT, Expires INTEGER) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS PasswordResetsOfUsers ON PasswordResets (UserId);
)";

constexpr size_t ShortestPassword = 6;

// The same shape serves new sessions and GetSession. UID is the id behind a "u": 42 gives "u42".
Answer ShowSession(int64_t userId, std::string const& token, bool isNewUser)
{
    return JsonObject{{"UserId", userId}, {"AccessToken", token}, {"UID", "u" + std::to_string(userId)},
        {"Type", "user"}, {"IsNewUser", isNewUser}};
}

// The plain token leaves in this answer and isn't stored, so a client that loses it has to sign in
// again.
Answer StartSession(Request& request, int64_t userId, bool isNewUser)
{
    std::string const token = MakeToken();
    request.Db.Execute("INSERT INTO Sessions VALUES (?, ?, ?)", Digest(token), userId, request.FormText("uuid"));
    return ShowSession(userId, token, isNewUser);
}

// Called once the password or identity has been proven, so the state of an account isn't told to
// those who merely know its name.
void RefuseInactive(Request const& request, int64_t userId)
{
    if (Text(ReadUser(request.Db, userId), "Status") == "inactive")
        throw Refusal(403, 100, 2, "This account isn't active");
}

Answer Login(Request& request)
{
    std::string const account = request.FormText("account");
    std::string const password = request.FormText("password");
    if (IsBlank(account) || IsBlank(password))
        throw Refusal(400, 100, 20, "Account and password are needed");
    // ?1 is bound once and compared twice, so the golfer may type the account name or the address,
    // in any case of the letters A to Z.
    Row const user = request.Db.SelectOne(
        "SELECT Id, Password FROM Users WHERE ?1 = Account COLLATE NOCASE OR ?1 = Email COLLATE NOCASE", account);
    // Handed over as a function, under a key with the user's id such as "password/42".
    // ChangePassword uses the same key, so guesses at either place are held against the same
    // account.
    auto const isRight = [&] { return IsPassword(password, user.Text("Password")); };
    // An account without a password is refused before anything is compared; DeleteAccount leaves
    // accounts in that state. Both cases give the same answer.
    if (user.IsNull("Password") || !request.Server.Guesses->Check("password/" + user.Text("Id"), isRight))
        throw Refusal(401, 100, 1, "Wrong account or password");
    RefuseInactive(request, user.Int("Id"));
    return StartSession(request, user.Int("Id"), /*isNewUser=*/false);
}

// Ends the session of this call alone. The golfer's other devices stay signed in.
Answer Logout(Request& request)
{
    request.Db.Execute("DELETE FROM Sessions WHERE Key = ?", request.SessionKey);
    return {};
}

// Makes no new token: it repeats the one that the call came with.
Answer GetSession(Request& request) { return ShowSession(request.UserId, request.Token, /*isNewUser=*/false); }

// Counts bytes, so a letter that takes two of them in UTF-8 counts twice.
void CheckNewPassword(std::string const& password)
{
    if (password.size() < ShortestPassword)
        throw Refusal(400, 100, 20, fmt::format("A password has at least {} characters", ShortestPassword));
}

// Ends every session but the caller's own, and every reset link.
void SetPassword(Request& request, int64_t userId, std::string const& password)
{
    // Comes first, so that a password that is too short changes nothing: the sessions and the
    // reset links stay.
    CheckNewPassword(password);
    request.Db.Execute("UPDATE Users SET Password = ? WHERE Id = ?", HashPassword(password), userId);
    request.Db.Execute("DELETE FROM Sessions WHERE UserId = ? AND Key <> ?", userId, request.SessionKey);
    request.Db.Execute("DELETE FROM PasswordResets WHERE UserId = ?", userId);

    JsonObject record = ReadUser(request.Db, userId);
    // Whoever registered with a provider has a made-up account name such as "google_" and a token.
    // With a first password the address takes its place as the account.
    if (HasNoPassword(record)) {
        record["Account"] = request.Db.SelectText("SELECT Email FROM Users WHERE Id = ?", userId);
        WriteUser(request.Db, userId, record);
    }
}

Answer ChangePassword(Request& request)
{
    Json const body = request.Body();
    Row const user = request.Db.SelectOne("SELECT Password FROM Users WHERE Id = ?", request.UserId);
    // A phone whose answer got lost asks again, when the new password is the present one already.
    auto const isRight = [&] {
        return IsPassword(Text(body, "OldPassword"), user.Text("Password"))
            || IsPassword(Text(body, "NewPassword"), user.Text("Password"));
    };
    if (!user.IsNull("Password") // Those who sign in elsewhere have none yet.
        && !request.Server.Guesses->Check("password/" + std::to_string(request.UserId), isRight))
        throw Refusal(403, 100, 1, "The old password is wrong");
    // Also runs when a phone repeats its request. The result is the same, as the password is
    // merely hashed and stored again.
    SetPassword(request, request.UserId, Text(body, "NewPassword"));
    return {};
}

// The registration form, without what says how the golfer signs in.
JsonObject ReadRegistration(Request const& request)
{
    // An empty field takes the fallback, while a text that is no number is refused. Without a
    // homeClubId the record gets -1; "abc" ends in a refusal that names the field.
    auto const number = [&](std::string const& name, int64_t fallback) {
        std::string const text = request.FormText(name);
        auto const value = text.empty() ? fallback : ToNumber(text);
        if (!value)
            throw Refusal(400, 100, 20, name + " is no number");
        return *value;
    };
    std::string const gender = request.FormText("gender");
    std::string const handicap = request.FormText("hcp");
    std::string const birthday = request.FormText("birthday");
    // A gender that is none of the three words, or is missing, becomes 0. A birthday of
    // "1980-05-17" is stored as "1980-05-17T00:00:00+00:00", and an empty one as null.
    JsonObject record{{"CountryId", number("countryId", 0)}, {"StateId", number("stateId", 0)},
        {"HomeClubId", number("homeClubId", -1)},
        {"Gender",
            gender == "male"         ? 1
                : gender == "female" ? 2
                : gender == "other"  ? 3
                                     : 0},
        {"Birthday", birthday.empty() ? Json() : Json(birthday + "T00:00:00+00:00")}};
    // Without a handicap the record has no Hcp member at all, rather than a 0, which would be a
    // handicap of its own.
    if (!handicap.empty()) {
        auto const value = ToDecimal(handicap);
        if (!value)
            throw Refusal(400, 100, 20, "The handicap is no number");
        record["Hcp"] = *value;
    }
    // The fallback of 0 for the country serves to find it missing here. State and club may be left
    // out.
    if (Integer(record, "CountryId") == 0)
        throw Refusal(400, 100, 20, "The country is missing");
    return record;
}

// Both ways to register come through here, so that neither leaves out the triggers. The id exists
// only after AddUser, which therefore goes first.
int64_t AddGolfer(Request& request, JsonObject const& record, std::string const& passwordHash)
{
    int64_t const userId = AddUser(request.Db, record, passwordHash);
    AddTriggers(request.Db, userId);
    return userId;
}

Answer Register(Request& request)
{
    JsonObject record = ReadRegistration(request);
    std::string const email = request.FormText("email");
    // All checks stand before AddGolfer, so a refused form leaves no user behind. There is no user
    // yet whose own address this could be, hence the 0.
    CheckEmail(request.Db, email, 0);
    CheckNewPassword(request.FormText("password"));
    for (char const* name : {"firstName", "lastName"}) {
        record[name] = request.FormText(name);
        if (IsBlank(request.FormText(name)))
            throw Refusal(400, 100, 20, "The name is missing");
    }
    record["Email"] = email;
    record["Account"] = email;
    return StartSession(
        request, AddGolfer(request, record, HashPassword(request.FormText("password"))), /*isNewUser=*/true);
}

// UserId is 0 while no golfer is linked to the identity.
struct Identity {
    std::string Provider, Subject, FirstName, LastName, Email;
    int64_t UserId = 0;
};

// Who the provider says the caller is. What the form says beside the token proves nothing.
Identity CheckIdentity(Request const& request)
{
    // Identities are stored under "google" and "apple", so "Google" in the path must become lower
    // case before the lookup.
    std::string provider = request.PathText("provider");
    for (char& letter : provider)
        letter = char(std::tolower(letter));
    // The token must be known, belong to this provider and still run. The row stays after use, so
    // one token serves a login that finds no account and the registration that follows it.
    Row const identity = request.Db.SelectOne("SELECT Subject, FirstName, LastName, Email, UserId FROM IdentityTokens "
                                              "JOIN Identities USING (Provider, Subject) "
                                              "WHERE Key = ? AND Provider = ? AND Expires > ?",
        Digest(request.FormText("token")), provider, UnixNow());
    if (!identity)
        throw Refusal(401, 100, provider == "apple" ? 1000 : 2000, "The provider doesn't know this token");
    return {provider, identity.Text("Subject"), identity.Text("FirstName"), identity.Text("LastName"),
        identity.Text("Email"), identity.Int("UserId")};
}

// An equal address doesn't join an identity to an existing account. Its golfer has to sign in
// there and link the identity through LinkAccount.
void RefuseTakenEmail(Request const& request, Identity const& identity)
{
    if (request.Db.Exists(
            "SELECT 1 FROM Users WHERE ?1 = Account COLLATE NOCASE OR ?1 = Email COLLATE NOCASE", identity.Email))
        throw Refusal(409, 1450, 12, "The address of this identity has an account already");
}

Answer LoginWithProvider(Request& request)
{
    Identity const identity = CheckIdentity(request);
    // The two refusals tell the client how to go on: with 409 the address has an account that can
    // be linked, and with NotFound the golfer can register.
    if (identity.UserId == 0) {
        RefuseTakenEmail(request, identity);
        throw Refusal::NotFound("An account for this identity was");
    }
    RefuseInactive(request, identity.UserId);
    return StartSession(request, identity.UserId, /*isNewUser=*/false);
}

Answer RegisterWithProvider(Request& request)
{
    Identity const identity = CheckIdentity(request);
    // Goes before the test of UserId, so an identity whose own account still has the same address
    // gets this refusal and not the one below.
    RefuseTakenEmail(request, identity);
    if (identity.UserId != 0)
        throw Refusal(409, 100, 10, "This identity has an account already");
    JsonObject record = ReadRegistration(request);
    // The names and the address come from the provider and not from the form, which is why the
    // address can count as verified below.
    record["firstName"] = identity.FirstName;
    record["lastName"] = identity.LastName;
    record["Email"] = identity.Email;
    // There is no name to sign in with, so the provider and a fresh token make one that won't meet
    // another.
    record["Account"] = identity.Provider + "_" + MakeToken();
    record["IsEmailVerified"] = true;
    // The empty hash stands for no password. The identity can be linked only afterwards, as the
    // new id is needed for it.
    int64_t const userId = AddGolfer(request, record, "");
    request.Db.Execute("UPDATE Identities SET UserId = ? WHERE Provider = ? AND Subject = ?", userId, identity.Provider,
        identity.Subject);
    return StartSession(request, userId, /*isNewUser=*/true);
}

Answer LinkAccount(Request& request)
{
    Identity const identity = CheckIdentity(request);
    // Linking one's own identity again is allowed and ends in the same state, so a repeated
    // request does no harm.
    if (identity.UserId != 0 && identity.UserId != request.UserId)
        throw Refusal(409, 1450, 10004, "This identity belongs to another golfer");
    // Lets go of the identity that the golfer had at this provider, so that there is one at most.
    // It must run before the next UPDATE, or it would clear the new link as well.
    request.Db.Execute(
        "UPDATE Identities SET UserId = NULL WHERE Provider = ? AND UserId = ?", identity.Provider, request.UserId);
    request.Db.Execute("UPDATE Identities SET UserId = ? WHERE Provider = ? AND Subject = ?", request.UserId,
        identity.Provider, identity.Subject);
    return ShowLinkedAccounts(request);
}

Answer UnlinkAccount(Request& request)
{
    // The path may say "Google", so both statements ignore its letter case. FederationMembers are
    // unlinked too, because ShowLinkedAccounts lists them beside the identities. The rows
    // themselves stay and can be linked again.
    request.Db.Execute("UPDATE Identities SET UserId = NULL WHERE Provider = ? COLLATE NOCASE AND UserId = ?",
        request.PathText("provider"), request.UserId);
    request.Db.Execute("UPDATE FederationMembers SET UserId = NULL WHERE Provider = lower(?) AND UserId = ?",
        request.PathText("provider"), request.UserId);
    return {};
}

// The provider's own side: which accounts there are, and what each is good for.
Answer GetIdentities(Request& request)
{
    JsonArray identities;
    for (Row const& row :
        request.Db.Select("SELECT Subject, Outcome, FirstName, LastName, Email FROM Identities WHERE Provider = ?",
            request.PathText("provider")))
        identities.push_back(JsonObject{{"User", row.Text("Subject")}, {"Outcome", row.Text("Outcome")},
            {"FirstName", row.Text("FirstName")}, {"LastName", row.Text("LastName")}, {"Email", row.Text("Email")}});
    return identities;
}

// Signs in at the provider. Status 16 is the providers' own number for a golfer who closes the window.
Answer GetIdentityToken(Request& request)
{
    std::string const user = request.FormText("user");
    // Taken as it is spelled: unlike in CheckIdentity, "Google" finds nothing here.
    std::string const provider = request.PathText("provider");
    Row const identity = request.Db.SelectOne(
        "SELECT FirstName, LastName, Email, Outcome FROM Identities WHERE Provider = ? AND Subject = ?", provider,
        user);
    if (!identity)
        throw Refusal::NotFound("Identity");
    if (identity.Text("Outcome") == "canceled")
        throw Refusal(400, 16, -1, "The sign-in was canceled");
    std::string const token = MakeToken();
    // Each sign-in sweeps out the expired tokens of all users, so the table needs no other upkeep.
    request.Db.Execute("DELETE FROM IdentityTokens WHERE Expires <= ?", UnixNow());
    // Good for an hour. CheckIdentity looks for the digest, while the plain token goes to the
    // client below.
    request.Db.Execute(
        "INSERT INTO IdentityTokens VALUES (?, ?, ?, ?)", Digest(token), provider, user, UnixNow() + 3600);
    return JsonObject{{"User", user}, {"FirstName", identity.Text("FirstName")},
        {"LastName", identity.Text("LastName")}, {"Email", identity.Text("Email")}, {"Token", token}};
}

Answer ValidateEmail(Request& request)
{
    CheckEmail(request.Db, request.FormText("email"), request.UserId);
    return {};
}

// This machine sends no mail: the letter lands in a folder beside the state.
void SendMail(Request const& request, std::string const& email, std::string const& text)
{
    std::string const folder = request.Server.DataFolder + "/mail";
    std::filesystem::create_directories(folder);
    // The time alone could repeat within a second, so eight characters of a token follow it, as in
    // "1780302600-ab12cd34.txt".
    std::ofstream file(fmt::format("{}/{}-{}.txt", folder, UnixNow(), MakeToken().substr(0, 8)));
    file << "To: " << email << "\n\n" << text << "\n";
    // A stream doesn't throw by itself. A file that couldn't be opened or written shows here, and
    // the call fails instead of promising a letter that isn't there.
    if (!file.flush())
        throw std::runtime_error("Can't write the mail");
}

Answer SendPasswordReset(Request& request)
{
    std::string const email = request.FormText("email");
    Row const user = request.Db.SelectOne("SELECT Id, Email FROM Users WHERE Email = ?", email);
    if (!user)
        throw Refusal(404, 100, 12, "No account has this address");
    std::string const token = MakeToken();
    // The row keeps the address as the account has it now, for ResetPassword to compare, and runs
    // for a day. Earlier links stay until they expire or SetPassword removes them all.
    request.Db.Execute("INSERT INTO PasswordResets VALUES (?, ?, ?, ?)", Digest(token), user.Int("Id"),
        user.Text("Email"), UnixNow() + 24 * 3600);
    SendMail(request, email, "Choose a new password here: " + request.Address("resetpassword?token=" + token));
    return {};
}

Answer ShowResetPage(Request& request)
{
    // The token is letters and digits or worthless, so nothing else goes into the page.
    std::string token = request.QueryText("token");
    // isalnum is undefined for negative values, and a plain char may be negative, hence the
    // unsigned parameter.
    std::erase_if(token, [](unsigned char letter) { return !std::isalnum(letter); });
    // The form names no target, so the browser posts it to the address of this page, where
    // ResetPassword takes it.
    return {"<!doctype html><title>New password</title><form method=post><input type=hidden name=token value=" + token
            + "><label>New password <input type=password name=password minlength=6></label> "
              "<button>Save</button></form>",
        "text/html"};
}

Answer ResetPassword(Request& request)
{
    // The table knows the digest alone. The join below gives no row, and so 0, if the link is
    // unknown, expired or used, or if the address has changed since.
    std::string const key = Digest(request.FormText("token"));
    // A link counts only while the account has the address that it was sent to.
    int64_t const userId = request.Db.SelectInt("SELECT UserId FROM PasswordResets JOIN Users USING (Email) "
                                                "WHERE Users.Id = UserId AND Key = ? AND Expires > ?",
        key, UnixNow());
    if (userId == 0)
        throw Refusal::Forbidden("This link isn't valid any more");
    // A password that is too short throws before the links are deleted, so the golfer can try
    // again with the same one. Success removes this link with the others.
    SetPassword(request, userId, request.FormText("password"));
    return {"<!doctype html><title>New password</title><p>Your new password is saved.", "text/html"};
}

// Frees the address for a new account. The name stays for the games that others have played with the golfer.
Answer DeleteAccount(Request& request)
{
    GiveUpGames(request);
    // The record is changed and written back rather than deleted, so whatever isn't named below
    // stays, the name among it.
    JsonObject record = ReadUser(request.Db, request.UserId);
    for (char const* name :
        {"Account", "Email", "ContactEmail", "Description", "Subtitle", "Url", "AvatarUrl", "CoverImgUrl", "Phone"})
        record[name] = "";
    record["HasAvatar"] = false;
    record["HasCoverImg"] = false;
    record["Birthday"] = nullptr;
    record["Privileges"] = JsonArray();
    // RefuseInactive looks for exactly this word.
    record["Status"] = "inactive";
    WriteUser(request.Db, request.UserId, record);
    // This and the next statement close both ways in: Login refuses a NULL password, and
    // LoginWithProvider finds the identity without a golfer. The identity may then register anew.
    request.Db.Execute("UPDATE Users SET Password = NULL WHERE Id = ?", request.UserId);
    request.Db.Execute("UPDATE Identities SET UserId = NULL WHERE UserId = ?", request.UserId);
    request.Db.Execute("UPDATE FederationMembers SET UserId = NULL WHERE UserId = ?", request.UserId);
    // The reviews aren't deleted here. The courses they belong to get their rating published
    // again, after the record above was written as inactive.
    for (int64_t const courseId : request.Db.SelectInts("SELECT Id FROM Courses WHERE EXISTS "
                                                        "(SELECT 1 FROM Reviews WHERE CourseId = Id AND UserId = ?)",
             request.UserId))
        PublishRating(request.Db, courseId);
    for (int64_t const postId : request.Db.SelectInts("SELECT Id FROM Posts WHERE CreatorId = ?", request.UserId))
        RemovePost(request, postId);
    request.Db.Execute("DELETE FROM PostLikes WHERE UserId = ?", request.UserId);
    request.Db.Execute("DELETE FROM Reactions WHERE UserId = ?", request.UserId);
    LeaveCommunity(request);
    for (char const* picture : {"Avatar", "Cover"})
        DeleteMedia(request, fmt::format("users/{}/{}", request.UserId, picture));
    LeaveConversations(request);
    // SQL can't bind the name of a table, so it is joined into the text from this fixed list,
    // while the id is bound. A table added here needs a UserId column. Sessions is among them, so
    // the caller's own session ends too.
    for (char const* table : {"Sessions", "PasswordResets", "Notifications", "CourseMarks", "HoleNotes", "Devices",
             "Answers", "ChallengeMembers"})
        request.Db.Execute(("DELETE FROM " + std::string(table) + " WHERE UserId = ?").c_str(), request.UserId);
    return {};
}

void AddCalls(Api& api)
{
    // Whoever signs in, registers or has forgotten a password has no session yet, so these calls
    // are open to anyone and the handlers do the proving themselves.
    api.Add("POST", "2/login", Access::Anyone, Login);
    api.Add("POST", "2/login/{provider}", Access::Anyone, LoginWithProvider);
    api.Add("POST", "2/logout", Access::SignedIn, Logout);
    api.Add("GET", "2/sessioninfo", Access::SignedIn, GetSession);
    api.Add("POST", "2/register", Access::Anyone, Register);
    api.Add("POST", "2/register/{provider}", Access::Anyone, RegisterWithProvider);
    api.Add("POST", "2/validateemail", Access::Anyone, ValidateEmail);
    api.Add("POST", "2/resetpassword", Access::Anyone, SendPasswordReset);
    api.Add("POST", "2/user/{me}/changepassword", Access::SignedIn, ChangePassword);
    api.Add("DELETE", "2/user/{me}", Access::SignedIn, DeleteAccount);
    api.Add("GET", "2/user/{me}/linkedaccounts", Access::SignedIn, ShowLinkedAccounts);
    api.Add("PUT", "2/user/{me}/linkedaccount/{provider}", Access::SignedIn, LinkAccount);
    api.Add("DELETE", "2/user/{me}/linkedaccount/{provider}", Access::SignedIn, UnlinkAccount);

    // These play the provider's side and the page behind a mailed link. The page and its form
    // share one path and differ by method.
    api.Add("GET", "static/identities/{provider}", Access::Anyone, GetIdentities);
    api.Add("POST", "static/identities/{provider}", Access::Anyone, GetIdentityToken);
    api.Add("GET", "static/resetpassword", Access::Anyone, ShowResetPage);
    api.Add("POST", "static/resetpassword", Access::Anyone, ResetPassword);
}

void AddWorld(World& world)
{
    // Each entry is added under both providers, so the same person can sign in through either one.
    for (Json const& identity : world.ReadList("identities.json")) {
        Row const user = world.Db.SelectOne("SELECT Id FROM Users WHERE Email = ?", Text(identity, "Account"));
        for (char const* provider : {"google", "apple"}) {
            // An entry whose account matches no user gets NULL and stays free, so a registration
            // can be played through with it.
            world.Db.Execute("INSERT INTO Identities VALUES (?, ?, ?, ?, ?, ?, ?)", provider, Text(identity, "User"),
                Text(identity, "Outcome"), Text(identity, "FirstName"), Text(identity, "LastName"),
                Text(identity, "Email"), !user ? Value(nullptr) : Value(user.Int("Id")));
        }
    }
}

}

extern Feature const Accounts{"Accounts", Tables, AddCalls, AddWorld};

// Joins two sources in one list. A UNION takes its column names from the first SELECT, so the
// Number of a federation member is read as "Subject" below. LinkAccount answers with this list
// too, so the client sees the new state at once.
Answer ShowLinkedAccounts(Request& request)
{
    JsonArray accounts;
    for (Row const& row :
        request.Db.Select("SELECT Provider, Subject FROM Identities WHERE UserId = ?1 "
                          "UNION ALL SELECT Provider, Number FROM FederationMembers WHERE UserId = ?1",
            request.UserId))
        accounts.push_back(JsonObject{{"UserId", request.UserId}, {"Provider", row.Text("Provider")},
            {"ProviderUserId", row.Text("Subject")}, {"Data", JsonObject{{"Token", ""}}}});
    return accounts;
}

}
