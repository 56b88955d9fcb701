/*
 * Drives the backend over real connections and checks what it keeps, refuses and gives away. Tests
 * talk to a Server of their own on a folder of their own, to the SharedServer, or, where a sudden
 * death matters, to a child process started by Program; the last ones open a Database directly.
 * TestClient makes the ordinary calls, while Socket holds raw connections that idle, stream or
 * stop reading. Tests that restart a server end the old one first, so that its database file can
 * be edited, copied or replaced in between. Clock and log sink belong to the whole process, so a
 * test that changes one puts it back.
 */
#include <filesystem>
#include <fstream>
#include <future>
#include <list>
#include <mutex>
#include <set>
#include <sstream>
#include <thread>

#include <csignal>
#include <doctest/doctest.h>
#include <fcntl.h>
#include <httplib.h>
#include <netinet/in.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include "Backend/Api.h"
#include "Backend/Server.h"
#include "Backend/SteeredClock.h"
#include "Backend/TestServer.h"
#include "Backend/Time.h"
#include "Core/Deadline.h"
#include "Core/Log.h"
#include "Core/TemporaryFolder.h"

using namespace Lark;
using namespace Lark::Backend;

namespace {

// A file that can't be opened gives an empty text, so a caller can poll for a file that the child
// has yet to fill.
std::string ReadFile(std::string const& path)
{
    std::ostringstream text;
    text << std::ifstream(path).rdbuf();
    return text.str();
}

// The real program, which a test can kill.
struct Program {
    // Returns once the program has printed its sign-in line, so ApiRoot is known and the server
    // can be called straight away.
    explicit Program(std::string const& folder)
    {
        std::string const output = folder + ".out";
        // The program is looked for beside the test's own executable, whatever the working
        // directory is.
        std::string const server = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "lark-backend";
        // An output left from an earlier start would end the wait below at once and give an old
        // address. The file is also opened without O_TRUNC, so a longer old text would keep its
        // tail.
        std::filesystem::remove(output);
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, output.c_str(), O_CREAT | O_WRONLY, 0600);
        posix_spawn_file_actions_addopen(&files, STDERR_FILENO, "/dev/null", O_WRONLY, 0);
        char const* const arguments[] = {"lark-backend", "--data", folder.c_str(), "--port-base", "0", nullptr};
        // posix_spawn returns the error number itself, 0 for success. Its signature wants pointers
        // to non-const characters, hence the cast.
        REQUIRE(posix_spawn(&Id, server.c_str(), &files, nullptr, const_cast<char**>(arguments), environ) == 0);
        posix_spawn_file_actions_destroy(&files);

        std::string text;
        REQUIRE(Testing::Eventually(
            [&] { return text.find("Sign in") != std::string::npos; }, [&] { text = ReadFile(output); }));
        // The address runs up to the first line break of the whole output, so it has to stand on
        // the first line.
        size_t const start = text.find("http://");
        REQUIRE(start != std::string::npos);
        ApiRoot = text.substr(start, text.find('\n') - start);
        // The child still holds the file open. Removing it takes away just the name.
        std::filesystem::remove(output);
    }
    ~Program() { Kill(); }

    // SIGKILL can't be handled, so the program gets no chance to finish or flush anything. Waiting
    // for it makes sure that it is gone, with its locks and open files, before another one starts
    // on the same folder.
    void Kill()
    {
        // Makes a second call harmless. It also matters because kill with the id 0 would signal
        // the whole process group of the tests.
        if (Id == 0)
            return;
        kill(Id, SIGKILL);
        waitpid(Id, nullptr, 0);
        Id = 0;
    }

    pid_t Id = 0;
    std::string ApiRoot;
};

// A bare connection, for clients that don't behave as the library's does.
class Socket {
public:
    explicit Socket(std::string const& root) : _file(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0))
    {
        // stoi stops at the first character that is no digit, so a path behind the port does no
        // harm: ":8080/api/" gives 8080.
        int const port = std::stoi(root.substr(root.rfind(':') + 1));
        sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(uint16_t(port))};
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        // A read that gets nothing for a minute fails, so a silent server makes Hears return false
        // instead of hanging the test.
        timeval const patience{.tv_sec = 60};
        setsockopt(_file, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        REQUIRE(connect(_file, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0);
    }
    ~Socket() { close(_file); }
    // Two copies would close the same descriptor twice.
    Socket(Socket const&) = delete;

    // Sends a request without a body and names no length for one. The answer stays unread until
    // Hears is called.
    void Ask(std::string const& methodAndPath, std::string const& token) const
    {
        std::string const request =
            methodAndPath + " HTTP/1.1\r\nHost: localhost\r\nAuthorization: Bearer " + token + "\r\n\r\n";
        // Without MSG_NOSIGNAL, a connection that the server has closed would end the whole test
        // program with SIGPIPE.
        REQUIRE(send(_file, request.data(), request.size(), MSG_NOSIGNAL) == ssize_t(request.size()));
    }

    // Reads until the text has come. False when the connection ends first.
    bool Hears(std::string_view text) const
    {
        std::string heard;
        char letter = 0;
        // Reading letter by letter takes nothing beyond the text, so the next call goes on right
        // behind it. A stream can first be heard to open and later to bring an event.
        while (!heard.ends_with(text) && read(_file, &letter, 1) == 1)
            heard += letter;
        return heard.ends_with(text);
    }

private:
    int _file;
};

}

// Three rounds share one folder. Each starts the program, compares the stored favorites with those
// confirmed before, and then writes new ones until a second thread kills it.
TEST_CASE("What was answered before a kill is there after the next start")
{
    // The process id keeps test runs that go on at the same time out of each other's folder.
    std::string const folder =
        std::filesystem::temp_directory_path() / ("lark-backend-kill-" + std::to_string(getpid()));
    std::string token;
    std::set<std::string> confirmed;
    for (int round = 0; round < 3; ++round) {
        Program program(folder);
        TestClient client(program.ApiRoot);
        // Only the first round signs in. Later rounds use the same token, so the session has to
        // outlive the kill as well.
        if (token.empty())
            token =
                Text(client.Send("POST", "2/login", "account=nora.lindqvist%40lark.example&password=early-birdie").Data,
                    "AccessToken");
        client.Token = token;

        std::set<std::string> stored;
        Json const marks = client.Get("2/user/me/courses?favorites=true").Data;
        for (Json const& course : marks.as_array()) {
            if (Flag(course, "IsFavorite"))
                stored.insert(std::to_string(Integer(course, "CourseId")));
        }
        for (std::string const& course : confirmed)
            CHECK(stored.contains(course));
        CHECK(stored.size() <= confirmed.size() + 1); // The last write may have come through without its answer.
        // Takes over the unanswered write too, if there was one. Otherwise such writes would add
        // up over the rounds and exceed the one that is allowed above.
        confirmed = stored;

        std::thread killer([&] {
            // The kill comes after 150, 250 and 350 milliseconds, so it meets the writing at
            // different points.
            std::this_thread::sleep_for(std::chrono::milliseconds(150 + 100 * round));
            // Id stays set here, so that the destructor of Program still waits for the dead
            // process.
            kill(program.Id, SIGKILL);
        });
        // The rounds use 1001 to 1090, 1091 to 1180 and 1181 to 1270. No course comes twice, so
        // each answered write adds one favorite.
        for (int course = 1001 + 90 * round; course < 1091 + 90 * round; ++course) {
            if (client.Send("PUT", "2/user/me/favorite/c/" + std::to_string(course)).Status != 200)
                break;
            confirmed.insert(std::to_string(course));
        }
        // The thread reads program.Id, so it has to end before program does. Destroying a thread
        // that wasn't joined would end the tests, too.
        killer.join();
    }
    // Without a single confirmed write, the comparisons above would have proved nothing.
    CHECK(!confirmed.empty());
    std::filesystem::remove_all(folder);
}

TEST_CASE("A state with other tables is kept aside each time, and the new world gives none of its numbers again")
{
    Testing::TemporaryFolder const folder;
    struct Numbers {
        int64_t GolferId, GameId, LastCourse;
    };
    // The server lives just as long as this call, so the database is closed before the next step
    // changes it.
    auto const play = [&] {
        Server const server({.DataFolder = folder.Path, .PortBase = 0});
        CHECK(TestClient(server, server.KnownAccount(), server.KnownPassword()).UserId == 1001);
        TestClient const golfer = NewGolfer(server);
        Json const game = golfer.Send("PATCH", "3/game/-1", R"({"Name":"Saturday"})").Data;
        int64_t const cursor = std::stoll(Text(golfer.Get("2/courses?limit=10000").Paging, "Next"));
        return Numbers{golfer.UserId, Integer(game, "Id"), cursor};
    };
    // The name with the dash is counted, so the damaged "lark.db.old" from below is not.
    auto const countOld = [&] {
        return std::ranges::count_if(std::filesystem::directory_iterator(folder.Path),
            [](auto const& entry) { return entry.path().filename().string().starts_with("lark.db.old-"); });
    };
    // Such a file may already lie in the folder, and the starts below have to cope with it.
    std::ofstream(folder.Path + "/lark.db.old") << "Damaged";
    Numbers before = play();
    for (int version = 1; version <= 2; ++version) {
        // One feature with other tables on record is enough to make the whole state foreign. The
        // temporary Database closes at the end of the statement, before the next server opens the
        // file.
        Database(folder.Path + "/lark.db").Execute("UPDATE Features SET Tables = 'others' WHERE Name = 'Users'");
        Numbers const after = play();
        // The count grows by one each time, so a state kept earlier isn't overwritten by the next.
        CHECK(countOld() == version);
        CHECK(after.GolferId > before.GolferId);
        CHECK(after.GameId > before.GameId);
        CHECK(after.LastCourse > before.LastCourse); // So a phone fetches the new courses.
        // The next world is measured against this one, not against the first.
        before = after;
    }
}

TEST_CASE("A server that goes on from a backup gives none of the numbers again that it gave since")
{
    Testing::TemporaryFolder const folder;
    int64_t now = UnixNow();
    SteerClock([&now] { return now; });
    auto const play = [&] {
        // Every start comes a minute after the one before, as time passes between making a backup
        // and using it.
        now += 60;
        Server const server({.DataFolder = folder.Path, .PortBase = 0});
        TestClient const golfer = NewGolfer(server);
        return std::pair(
            golfer.UserId, Integer(golfer.Send("PATCH", "3/game/-1", R"({"Name":"Saturday"})").Data, "Id"));
    };
    play();
    std::string const state = folder.Path + "/lark.db";
    // The server of the first call has ended, so it can't write while the file is copied.
    std::filesystem::copy_file(state, state + ".copy");
    auto const lost = play();
    // The rename replaces the newer state, so nothing in this file tells of the numbers that the
    // second call gave out.
    std::filesystem::rename(state + ".copy", state);
    auto const next = play();
    CHECK(next.first > lost.first);
    CHECK(next.second > lost.second);
    // The clock refers to the local now and has to be taken back before that goes.
    SteerClock({});
}

TEST_CASE("Statistics survive a new version of the server that packs other figures of a hole")
{
    std::string const folder =
        std::filesystem::temp_directory_path() / ("lark-backend-packing-" + std::to_string(getpid()));
    auto const readStatistics = [&] {
        Server const server({.DataFolder = folder, .PortBase = 0});
        return TestClient(server, server.KnownAccount(), server.KnownPassword()).Get("3/user/me/stats?all=").Data;
    };
    Json const before = readStatistics();
    CHECK(Real(before.at(0), "SandsPerRound") > 0);
    // Every blank becomes " 0 ", so "4 2" turns into "4 0 2" and the figures no longer stand where
    // they are looked for. The other user_version marks the rows as packed differently, and the
    // next start has to work them out anew.
    Database(folder + "/lark.db")
        .ExecuteScript("UPDATE PlayedRounds SET Holes = replace(Holes, ' ', ' 0 '); PRAGMA user_version = 1");
    CHECK(readStatistics() == before);
    std::filesystem::remove_all(folder);
}

TEST_CASE("A server ends at once, though clients keep their connections")
{
    std::string const folder =
        std::filesystem::temp_directory_path() / ("lark-backend-end-" + std::to_string(getpid()));
    // Ties up a server with an idle kept connection, an open event stream, a stalled download and
    // a connection that says nothing, and then times how long its destructor takes.
    auto const endsAtOnce = [&] {
        auto server = std::make_unique<Server>(ServerOptions{.DataFolder = folder, .PortBase = 0});
        std::string const root = server->ApiRoot();
        // The httplib client takes scheme, host and port, so the path is cut off.
        httplib::Client client(root.substr(0, root.find("/api/")));
        client.set_keep_alive(true);
        // A first answer makes sure that the connection stands before the server ends.
        REQUIRE(client.Get("/api/2/sessioninfo"));
        TestClient const nora(*server, server->KnownAccount(), server->KnownPassword());
        Socket const stream(server->EventRoot());
        stream.Ask("GET /sse/user/me", nora.Token);
        REQUIRE(stream.Hears(": open"));
        // One stops reading in the middle of a file that fits into no buffer.
        Database(folder + "/lark.db").Execute("INSERT OR REPLACE INTO Files VALUES ('big', 0, 0)");
        // A second try finds the folder there already, which create_directory accepts, just as the
        // statement above replaces its row.
        std::filesystem::create_directory(folder + "/files");
        std::ofstream(folder + "/files/big") << std::string(20'000'000, ' ');
        Socket const download(server->StaticRoot());
        download.Ask("GET /big", "");
        // Only the status line is read. The rest of the 20 million bytes backs up until the server
        // can't write any more.
        REQUIRE(download.Hears("HTTP/1.1 200"));
        Socket const silent(root);

        auto const start = std::chrono::steady_clock::now();
        server.reset();
        return std::chrono::steady_clock::now() - start < std::chrono::seconds(4); // They would time out after five.
    };
    // The calls are tried until one succeeds. The inner parentheses are needed because doctest
    // can't take an expression with || apart.
    CHECK((endsAtOnce() || endsAtOnce() || endsAtOnce())); // A busy machine can hold up one of them.
    std::filesystem::remove_all(folder);
}

TEST_CASE("A server whose port is taken finds another one")
{
    Testing::TemporaryFolder const folder;
    std::string const taken = SharedServer().ApiRoot();
    // The new server is told to begin at the very port on which the shared one is listening.
    Server const server({.DataFolder = folder.Path, .PortBase = std::stoi(taken.substr(taken.rfind(':') + 1))});
    CHECK(server.ApiRoot() != taken);
    CHECK(TestClient(server, server.KnownAccount(), server.KnownPassword()).UserId == 1001);
}

TEST_CASE("Hundreds of event streams and idle connections hold nobody up")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    // A Socket can be neither copied nor moved, so it needs a container that builds it in place
    // and leaves it there.
    std::list<Socket> streams, idle;
    for (int i = 0; i < 200; ++i) {
        streams.emplace_back(SharedServer().EventRoot()).Ask("GET /sse/user/me", ann.Token);
        // Each stream has to be open before the conversation starts, or it could miss the event.
        REQUIRE(streams.back().Hears(": open"));
    }
    for (int i = 0; i < 40; ++i)
        idle.emplace_back(bo.ApiRoot);
    // Bo's call makes an event for Ann, which has to reach all 200 of her streams.
    CHECK(bo.Send("POST", "3/user/me/conversations", R"({"MemberRefs":[{"Id":)" + std::to_string(ann.UserId) + "}]}")
              .Status
        == 200);

    // The call didn't have to wait until the first of them timed out.
    idle.front().Ask("GET /api/2/sessioninfo", bo.Token);
    CHECK(idle.front().Hears("HTTP/1.1 200"));
    for (Socket const& stream : streams)
        REQUIRE(stream.Hears("event: conversationMemberAdded"));
}

TEST_CASE("The log tells of requests and answers, but no secret")
{
    // The escaped quote in t\"1 and the %26 in the password belong to their values and must not
    // end them early. Blanks around the colon are allowed, and a value that was cut off before its
    // closing quote is masked as well.
    std::string const text = MaskSecrets(
        R"(POST 2/login account=a@b.c&password=p%261&uuid=7 -> 200 {"AccessToken":"t\"1","UID":"u7","token" : "t2","Left":5,"NewPassword":"cut)");
    CHECK(text
        == R"(POST 2/login account=a@b.c&password=***&uuid=7 -> 200 {"AccessToken":"***","UID":"u7","token" : "***","Left":5,"NewPassword":"***)");
    // Codes that open a game are secrets too, in the path, in the query and in the answer.
    CHECK(MaskSecrets(R"(GET 3/game/code:AB12?joinCode=AB12 -> 200 {"GameCode":"AB12","ViewCode":"CD34"})")
        == R"(GET 3/game/code:***?joinCode=*** -> 200 {"GameCode":"***","ViewCode":"***"})");

    SharedServer(); // Its start would take the log away again.
    std::mutex mutex;
    std::string log;
    // The server's threads write to the sink, hence the mutex. The former sink is kept to be put
    // back.
    auto const former = Log::SetSink([&](LogLevel, std::string_view line) {
        std::lock_guard const lock(mutex);
        log += line;
    });
    TestClient const client = NewGolfer();
    Json const asset = client.Get("3/user/me/asset/Avatar").Data;
    std::string const upload = Text(Member(asset, "Upload"), "Url");
    client.Send("PUT", upload, "picture");
    std::string const resetPage = SharedServer().StaticRoot() + "resetpassword?token=5ecre7";
    // The page does contain the token, so its absence from the log below means something.
    CHECK(client.Get(resetPage).Body.find("5ecre7") != std::string::npos);
    // The sink refers to the local log and mutex, so it must go before they do.
    Log::SetSink(former);
    // Shows that the log was written at all. On an empty one, the checks for absent secrets would
    // all pass.
    CHECK(log.find("POST 2/register") != std::string::npos);
    CHECK(log.find("\"IsNewUser\":true") != std::string::npos);
    CHECK(log.find(client.Token) == std::string::npos);
    CHECK(log.find("secret-1") == std::string::npos);
    CHECK(log.find("5ecre7") == std::string::npos);
    // The 10 is the length of "signature=", so the value alone is looked for.
    CHECK(log.find(upload.substr(upload.find("signature=") + 10)) == std::string::npos);
}

TEST_CASE("A request that names no length has no body")
{
    TestClient const client = NewGolfer();
    Socket const connection(SharedServer().ApiRoot());
    // Ask gives neither a length nor a chunked encoding, so the server has to answer without
    // waiting for a body.
    connection.Ask("POST /api/2/logout", client.Token);
    CHECK(connection.Hears("HTTP/1.1 200"));
    // The same token is refused now, so the logout was carried out and not just answered.
    CHECK(client.Get("2/sessioninfo").Status == 401);
}

TEST_CASE("A request can't fill the memory, and a player of films gets the part that it asks for")
{
    std::string const root = SharedServer().StaticRoot();
    httplib::Client client(root.substr(0, root.size() - 1));
    // Gives the size of the body, or the negative status if the request failed, so one number
    // tells both.
    auto const sizeOf = [&](char const* ranges) {
        auto const answer = client.Get("/defaults/film.jpg", {{"Range", ranges}});
        REQUIRE(answer);
        return answer->status < 300 ? int(answer->body.size()) : -answer->status;
    };
    // Both ends of a range count: 299 - 100 + 1 = 200.
    CHECK(sizeOf("bytes=100-299") == 200);
    // Several ranges in one request could ask for the same bytes over and over, so they are
    // refused.
    CHECK(sizeOf("bytes=100-299,100-299") == -416);
    // The body isn't packed at all: the header alone has to be enough for the refusal.
    auto const packed = client.Post("/upload", {{"Content-Encoding", "gzip"}}, "x", "text/plain");
    REQUIRE(packed);
    CHECK(packed->status == 415);
}

TEST_CASE("Everybody opens only their own event stream")
{
    TestClient const client = NewGolfer();
    std::string const root = SharedServer().EventRoot();
    // Gives the status and the first line of the stream in one text, such as "200" and ": open". A
    // refusal leaves just the number.
    auto const open = [&](std::string const& user, std::string const& token) {
        httplib::Client stream(root.substr(0, root.size() - 1));
        std::string first;
        int status = 0;
        stream.Get(
            "/sse/user/" + user, {{"Authorization", "Bearer " + token}},
            [&](httplib::Response const& response) {
                status = response.status;
                return true;
            },
            [&](char const* data, size_t length) {
                first.assign(data, length);
                return false; // The stream has no end of its own.
            });
        return std::to_string(status) + first.substr(0, first.find('\n'));
    };
    CHECK(open("me", client.Token) == "200: open");
    CHECK(open("1001", client.Token) == "403");
    CHECK(open("me", "wrong") == "401");
}

TEST_CASE("Strange requests get an error, not a crash")
{
    TestClient const client = NewGolfer();
    std::string const files = SharedServer().StaticRoot();
    // The rows try numbers beyond 64 bits, the smallest 64-bit number, zero bytes, broken escapes,
    // SQL in values and names of 300 letters. Some odd requests are still valid: a limit of 0 or
    // -5 and an empty item in a list of ids get 200.
    struct {
        char const* Method;
        std::string Path;
        int Status;
    } const cases[] = {
        {"GET", "2/nothing", 404},
        {"GET", "2/course/abc", 404},
        {"GET", "2/course/99999999999999999999999", 404},
        {"GET", "2/users?ids=%00,%zz,-1,,x", 400},
        {"GET", "2/clubs?name=%27%3B%20DROP%20TABLE%20Clubs%3B--&limit=-5", 200},
        {"GET", "2/courses?cursor=x", 400},
        {"GET", "2/courses?limit=0", 200},
        {"GET", "2/users?ids=1001%20OR%201=1", 400},
        {"GET", "2/users?ids=1001,,-1", 200},
        {"GET", "2/provider/x/club/-9223372036854775808/mapping", 404},
        {"GET", files + std::string(300, 'a'), 404},
        {"GET", files + "defaults/film.jpg%00.txt", 400},
        {"GET", files + "portraits/1001x.png", 404},
        {"PUT", "3/user/me/asset/Cover?path=defaults/" + std::string(300, 'a'), 200},
        {"POST", "2/login", 400},
        {"PATCH", "2/user/me", 400},
    };
    for (auto const& [method, path, status] : cases) {
        CAPTURE(path);
        CHECK(client.Send(method, path).Status == status);
    }
    // One of the names above was "'; DROP TABLE Clubs;--". The table still has its rows.
    CHECK(!client.Get("2/clubs").Data.as_array().empty());
}

TEST_CASE("A database opens once whoever has locked it is done")
{
    Testing::TemporaryFolder const folder;
    Database other(folder.Path + "/lark.db");
    // In this journal mode an exclusive transaction keeps readers out as well, so the second
    // opening really has to wait.
    other.ExecuteScript("PRAGMA journal_mode = DELETE; BEGIN EXCLUSIVE");
    auto opened = std::async(std::launch::async, [&] { Database(folder.Path + "/lark.db").SelectInt("SELECT 1"); });
    // Gives the other thread time to run into the lock. Whether it has done so isn't checked.
    opened.wait_for(std::chrono::milliseconds(30));
    other.ExecuteScript("COMMIT");
    // get passes on an exception from the other thread, so a failed opening shows here.
    CHECK_NOTHROW(opened.get());
}

TEST_CASE("A column that the statement doesn't have is an error, also when no row was found")
{
    Database database(":memory:");
    Row const found = database.SelectOne("SELECT NULL AS Name, 7 AS Age");
    // WHERE 0 leaves no row, but the statement still has its columns.
    Row const missing = database.SelectOne("SELECT NULL AS Name, 7 AS Age WHERE 0");
    CHECK((found && found.IsNull("Name") && found.Int("Age") == 7));
    CHECK((!missing && missing.IsNull("Age")));
    // Names of columns are compared with their case.
    CHECK_THROWS_AS(found.Int("age"), DatabaseError);
    CHECK_THROWS_AS(missing.Text("Names"), DatabaseError);
    // A single value needs a statement with a single column.
    CHECK_THROWS_AS(database.SelectInt("SELECT 1, 2"), DatabaseError);
}
