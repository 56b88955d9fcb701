/*
 * Checks the account calls of the backend over HTTP, from registration to deletion, by the status,
 * error code or data of the answers. Cases that change or delete an account use one from NewGolfer
 * or register their own, so that the known account keeps its password and address for the others.
 * Within a case the order matters: a check before a change shows that the later refusal comes from
 * the change.
 */
#include <doctest/doctest.h>

#include "Backend/Server.h"
#include "Backend/TestServer.h"

using namespace Lark::Backend;

TEST_CASE("A session lasts until the golfer signs out")
{
    Server& server = SharedServer();
    // Signs in with the known account, and the session must report the same token and user.
    TestClient const client(server, server.KnownAccount(), server.KnownPassword());
    TestAnswer const session = client.Get("2/sessioninfo");
    CHECK(Text(session.Data, "AccessToken") == client.Token);
    CHECK(Integer(session.Data, "UserId") == client.UserId);

    CHECK(client.Send("POST", "2/logout").Status == 200);
    // The client still sends its old token, so these refusals show that the server has ended the
    // session, not that the client forgot it.
    CHECK(client.Get("2/sessioninfo").Status == 401);
    CHECK(client.Get("2/sessioninfo").Code == "100/1");
}

TEST_CASE("Wrong sign-ins and registrations are refused, each with its code")
{
    TestClient const client(SharedServer().ApiRoot());
    std::string const known = SharedServer().KnownAccount();
    // The valid rest of a registration, so that a row is wrong in one point only. The row with a
    // birthday in the future writes its fields out, as it needs another date.
    std::string const form = "&firstName=A&lastName=B&countryId=204&birthday=1990-05-17";
    // The address in capitals must be found taken as well, so case doesn't matter. Other rows send
    // a handicap that is no number, a byte that isn't valid UTF-8, a club number with a letter
    // after it, and an address with two at signs. Rows with the unused address are refused or only
    // validate it, so it stays unregistered for the rows after them.
    struct {
        char const* Path;
        std::string Body;
        int Status;
        char const* Code;
    } const cases[] = {
        {"2/login", "account=" + known + "&password=wrong", 401, "100/1"},
        {"2/login", "account=nobody%40lark.example&password=early-birdie", 401, "100/1"},
        {"2/login", "account=lars.hultgren%40lark.example&password=early-birdie", 403, "100/2"},
        {"2/login", "account=" + known, 400, "100/20"},
        {"2/register", "email=" + known + "&password=secret-1" + form, 409, "100/10"},
        {"2/register", "email=NORA.lindqvist%40lark.example&password=secret-1" + form, 409, "100/10"},
        {"2/register", "email=no-address&password=secret-1" + form, 400, "100/21"},
        {"2/register", "email=x%40test.example&password=short" + form, 400, "100/20"},
        {"2/register",
            "email=x%40test.example&password=secret-1&firstName=A&lastName=B&countryId=204&birthday=2990-01-01", 400,
            "10001/2"},
        {"2/register", "email=x%40test.example&password=secret-1&hcp=scratch" + form, 400, "100/20"},
        {"2/register", "email=x%40test.example&password=secret-1" + form + "&lastName=%FF", 400, "10001/2"},
        {"2/register", "email=x%40test.example&password=secret-1" + form + "&homeClubId=101x", 400, "100/20"},
        {"2/validateemail", "email=" + known + "&strict=False", 409, "100/10"},
        {"2/validateemail", "email=x%40test.example&strict=True", 200, ""},
        {"2/validateemail", "email=x%40test.example%40&strict=True", 400, "100/21"},
        {"2/resetpassword", "email=x%40test.example", 404, "100/12"},
    };
    for (auto const& [path, body, status, code] : cases) {
        // All rows share the same checks, so a failure has to print the body to tell which one it
        // was.
        CAPTURE(body);
        TestAnswer const answer = client.Send("POST", path, body);
        CHECK(answer.Status == status);
        CHECK(answer.Code == code);
    }
}

TEST_CASE("Guessing passwords and codes of games ends after some wrong ones")
{
    TestClient const golfer = NewGolfer();
    std::string const email = Text(golfer.Get("2/users?ids=" + std::to_string(golfer.UserId)).Data.at(0), "Email");
    TestClient const stranger = NewGolfer();
    // The game is sent with the number -1, and its real number is read from the answer.
    Json const game = stranger.Send("PATCH", "3/game/-1", R"({"Id":-1})").Data;
    std::string const path = "3/game/" + std::to_string(Integer(game, "Id"));
    auto const guessPassword = [&] {
        return stranger.Send("POST", "2/login", "account=" + email + "&password=guess").Status;
    };
    auto const guessCode = [&] { return stranger.Get("3/game/code:AAAAAA").Status; };
    auto const guessNumber = [&] {
        return stranger.Send("PUT", "3/user/me/linkedaccount/rfeg", "token=CM00000000&allow_override=True").Status;
    };
    // Each kind of guess is counted by itself. With a common limit of ten, the three calls of each
    // round would reach it in the fourth round; here all three get ten tries, and the eleventh is
    // refused.
    for (int i = 0; i < 10; ++i) {
        CHECK(guessPassword() == 401);
        CHECK(guessCode() == 404);
        CHECK(guessNumber() == 400);
    }
    CHECK(guessPassword() == 429);
    CHECK(guessCode() == 429);
    CHECK(guessNumber() == 429);
    // This call wasn't made before and is refused all the same, so it shares its count with the
    // linking of numbers. Otherwise one could go on guessing here.
    CHECK(stranger.Get("2/provider/rfeg/user/CM01204417/mapping").Status == 429);
    CHECK(golfer.Get(path).Status == 200);
    CHECK(golfer.Get(path + "?joinCode=AAAAAA").Status == 200);
    CHECK(stranger.Get(path + "?joinCode=AAAAAA").Status == 200); // Players of a game need no code.
    // The same wrong code gives 404 and not 429, as the count belongs to the one who guesses. The
    // golfer whose password was guessed also keeps the session.
    CHECK(golfer.Get("3/game/code:AAAAAA").Status == 404); // Others go on.
    CHECK(golfer.Get("2/sessioninfo").Status == 200);
}

TEST_CASE("A new golfer has a state and a club that there are, or none")
{
    TestClient client(SharedServer().ApiRoot());
    // An unknown state and club don't make the registration fail; they are replaced. The values
    // for none differ: 0 for the state, -1 for the club.
    auto const session = client.Send("POST", "2/register",
        "email=state%40test.example&password=secret-1&firstName=A&lastName=B&countryId=73&stateId=77777&homeClubId=0");
    // Registering signs in too, but this client was made without an account and has to be given
    // the token by hand.
    client.Token = Text(session.Data, "AccessToken");
    Json const record = client.Get("2/users?ids=" + std::to_string(Integer(session.Data, "UserId"))).Data.at(0);
    CHECK(Integer(record, "StateId") == 0);
    CHECK(Integer(record, "HomeClubId") == -1);
}

TEST_CASE("A new password ends every other session")
{
    TestClient const phone = NewGolfer();
    std::string const email = Text(phone.Get("2/users?ids=" + std::to_string(phone.UserId)).Data.at(0), "Email");
    // A second session of the same account, to see which of the two survives.
    TestClient const tablet(SharedServer(), email, "secret-1");
    std::string const path = "2/user/" + std::to_string(phone.UserId) + "/changepassword";

    // A wrong old password changes nothing, so the tablet must still be signed in afterwards.
    CHECK(phone.Send("POST", path, R"({"OldPassword":"wrong","NewPassword":"secret-2"})").Status == 403);
    CHECK(tablet.Get("2/sessioninfo").Status == 200);
    // The second request names an old password that is no longer valid, and must succeed all the
    // same. A phone that missed the first answer can simply repeat its request.
    for (int answer = 0; answer < 2; ++answer) // The first may get lost.
        CHECK(phone.Send("POST", path, R"({"OldPassword":"secret-1","NewPassword":"secret-2"})").Status == 200);
    CHECK(phone.Get("2/sessioninfo").Status == 200);
    CHECK(tablet.Get("2/sessioninfo").Status == 401);
    CHECK(phone.Send("POST", "2/login", "account=" + email + "&password=secret-1").Status == 401);
    CHECK(phone.Send("POST", "2/login", "account=" + email + "&password=secret-2").Status == 200);
}

TEST_CASE("A new e-mail address signs in once it is confirmed, and until then the former one does")
{
    TestClient const golfer = NewGolfer();
    std::string const former = Text(golfer.Get("2/users?ids=" + std::to_string(golfer.UserId)).Data.at(0), "Email");
    // Built from the former address, so it is as unique as that one.
    std::string const slip = "slip." + former;
    // Sends the address under both names, so that one form serves signing in as well as resetting
    // the password.
    auto const post = [&](char const* call, std::string const& email) {
        return golfer.Send("POST", call, "password=secret-1&account=" + email + "&email=" + email).Status;
    };
    Json const changed = golfer.Send("PATCH", "2/user/me", R"({"Email":")" + slip + "\"}").Data;
    CHECK(Text(changed, "Email") == slip);
    CHECK(!Flag(changed, "IsEmailVerified"));
    CHECK(post("2/login", former) == 200);
    CHECK(post("2/resetpassword", former) == 200);
    CHECK(post("2/login", slip) == 401);
    CHECK(post("2/resetpassword", slip) == 404);
    // An unconfirmed address still counts as free. A slip in typing mustn't keep its real owner
    // from registering.
    CHECK(TestClient(golfer.ApiRoot).Send("POST", "2/validateemail", "email=" + slip).Status == 200);

    auto const confirm = [&] { return golfer.Send("PATCH", "2/user/me", R"({"IsEmailVerified":true})"); };
    // The test framework runs the whole case again for each subcase, so both start with a new
    // golfer and an unconfirmed address.
    SUBCASE("confirmed")
    {
        CHECK(confirm().Status == 200);
        CHECK(post("2/login", slip) == 200);
        CHECK(post("2/resetpassword", slip) == 200);
        CHECK(post("2/login", former) == 401);
        // Confirming also gives up the former address, which anyone may now register.
        CHECK(TestClient(golfer.ApiRoot).Send("POST", "2/validateemail", "email=" + former).Status == 200);
    }
    SUBCASE("its owner has registered meanwhile")
    {
        CHECK(golfer.Send("POST", "2/register", "password=secret-2&firstName=A&lastName=B&countryId=204&email=" + slip)
                  .Status
            == 200);
        // The address was free when it was entered, so it has to be checked again on confirming.
        // The golfer then goes on with the former one.
        CHECK(confirm().Code == "100/10");
        CHECK(post("2/login", former) == 200);
    }
}

TEST_CASE("A deleted account opens no door any more, and its address is free")
{
    TestClient const client = NewGolfer();
    std::string const path = "2/user/" + std::to_string(client.UserId);
    std::string const email = Text(client.Get("2/users?ids=" + std::to_string(client.UserId)).Data.at(0), "Email");
    // A picture takes three steps: ask for a place to upload to, put the bytes there, and confirm,
    // which returns the address to show it from.
    std::string const upload = Text(Member(client.Get("3/user/me/asset/Avatar").Data, "Upload"), "Url");
    // The length is given because the data contains zeros. Without it, the string would end at the
    // first one, after 8 bytes.
    client.Send("PUT", upload, std::string("\x89PNG\r\n\x1a\n\0\0\0\x0dIHDR\0\0\0\x20\0\0\0\x10", 24));
    std::string const picture = Text(client.Send("POST", "3/user/me/asset/Avatar/confirmupload").Data, "Url");
    CHECK(client.Get(picture).Status == 200);

    CHECK(client.Send("DELETE", path).Status == 200);
    // The picture was there a moment ago, so its absence shows that deleting the account removes
    // uploaded files too.
    CHECK(client.Get(picture).Status == 404);
    CHECK(client.Get("2/sessioninfo").Status == 401);
    CHECK(client.Send("POST", "2/login", "account=" + email + "&password=secret-1").Status == 401);
    CHECK(client.Send("POST", "2/validateemail", "email=" + email).Status == 200);
}

TEST_CASE("Sign-in through a provider: success, cancel, unknown identity, taken address")
{
    std::string const identities = SharedServer().StaticRoot() + "identities/";
    TestClient client(SharedServer().ApiRoot());
    // Plays the provider's part: it issues a token for one of its users, which the client then
    // takes to the backend.
    auto const token = [&](std::string const& provider, std::string const& user) {
        return Text(client.Send("POST", identities + provider, "user=" + user).Data, "Token");
    };

    CHECK(Integer(client.Send("POST", "2/login/google", "token=" + token("google", "nora")).Data, "UserId") == 1001);
    CHECK(client.Send("POST", identities + "google", "user=nobody").Code == "16/-1");
    // Naming a real user and address beside a guessed token doesn't help, as only the token says
    // who someone is.
    CHECK(client.Send("POST", "2/login/google", "user=nora&email=nora.lindqvist%40lark.example&token=guess").Status
        == 401);
    // A token is tied to its provider: one from the other is refused even for the same user.
    CHECK(client.Send("POST", "2/login/google", "token=" + token("apple", "nora")).Status == 401);
    for (std::string const provider : {"apple", "google"})
        CHECK(client.Send("POST", "2/login/" + provider, "token=" + token(provider, "henrik")).Code == "1450/12");

    std::string const robin = token("google", "robin");
    // The refused sign-in must not use up the token, because the registration below sends the same
    // one.
    CHECK(client.Send("POST", "2/login/google", "token=" + robin).Status == 404);
    TestAnswer const registered =
        client.Send("POST", "2/register/google", "countryId=58&birthday=1991-01-01&token=" + robin);
    CHECK(Flag(registered.Data, "IsNewUser"));
    client.Token = Text(registered.Data, "AccessToken");
    // An empty change returns the current record.
    auto const account = [&] { return Text(client.Send("PATCH", "2/user/me", "{}").Data, "Account"); };
    CHECK(account().starts_with("google_")); // So that phones know that there is no password.
    // No old password is sent, as the account has none yet. With the first one set, its name
    // becomes the e-mail address.
    CHECK(client.Send("POST", "2/user/me/changepassword", R"({"NewPassword":"secret-1"})").Status == 200);
    CHECK(account() == "robin.astley@lark.example");
    // The provider still leads to the same account after a password has been added.
    CHECK(Integer(client.Send("POST", "2/login/google", "token=" + robin).Data, "UserId")
        == Integer(registered.Data, "UserId"));
}
