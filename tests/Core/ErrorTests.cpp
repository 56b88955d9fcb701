/*
 * Checks the error type from its named factories to its chains, texts, metadata and logging. An
 * error is handled through a pointer whose setters return it again, so calls can be strung
 * together, and Wrap hangs an inner error below it. Comparing two such pointers compares the
 * numbers of the errors, not their addresses or messages. A null pointer stands for no error, as
 * Try and FromHttpStatus show.
 */
#include <doctest/doctest.h>

#include <stdexcept>

#include "Core/Error.h"
#include "Core/Log.h"

using namespace Lark;

namespace {

// An exception type of the test's own, so that its name can be looked for in the metadata.
struct UploadFailed : std::runtime_error {
    using std::runtime_error::runtime_error;
};

}

TEST_CASE("A named error is made anew at each call and equals every other of its numbers")
{
    // Changes this one object only; the calls below still give the original message.
    auto const error = Error::InvalidGame()->SetMessage("Changed");

    CHECK(Error::InvalidGame()->Message == "Invalid game");
    CHECK(Error::InvalidGame()->Source == "N/A Source");
    CHECK(Error::InvalidGame() == error);
    // Two names may share their numbers, and their errors are then equal.
    CHECK(Error::InvalidSession() == Error::InvalidCredentials());
    CHECK(Error::WHSInvalidCredentials() != Error::WHSExpiredToken());
    // With its defaults CompareTo is looser than the operator: these two differ above but match
    // here. Only with both flags set does it see the difference.
    CHECK(Error::WHSInvalidCredentials()->CompareTo(Error::WHSExpiredToken()));
    CHECK_FALSE(Error::WHSInvalidCredentials()->CompareTo(Error::WHSExpiredToken(), true, true));
    CHECK_FALSE(error->CompareTo(nullptr));
    CHECK(error != nullptr);
    // Compares raw pointers: two calls of this factory give the same one, whereas InvalidGame
    // makes a new object each time.
    CHECK(Error::MediaUnknown().get() == Error::MediaUnknown().get());
    // The form is code, subcode and status, then source and message.
    CHECK(Error::WHSConnectionError()->ToString() == "[1400.4,502]: N/A Source => Connection error");
    // Blanks are kept as a source and not replaced by the default one.
    CHECK(Error::UnknownAccount()->SetSource("   ")->Source == "   ");
}

TEST_CASE("Equal errors have equal hashes")
{
    // Fits a hash that starts at 17 and multiplies by 31 before adding code, subcode and status:
    // ((17 * 31 + 100) * 31 + 1) * 31 - 1 = 602577. With three zeros, 17 * 31 * 31 * 31 = 506447
    // is left. A change of the formula breaks both.
    CHECK(Error::InvalidSession()->GetHashCode() == 602577);
    CHECK(Error().GetHashCode() == 506447);
}

TEST_CASE("An error tells what kind it is")
{
    CHECK(Error::InvalidParameters()->IsTransient());
    // The numbers alone decide: these are the ones of WHSConnectionError, and the message is
    // empty.
    CHECK(Error::Make("", 1400, 4, 502)->IsTransient());
    CHECK_FALSE(Error::InvalidGame()->IsTransient());
    CHECK(Error::InvalidSession()->RequiresUserAction());
    CHECK(Error::NoPermissions()->RequiresUserAction());
    CHECK(Error::FromHttpStatus(403)->RequiresUserAction());
    CHECK_FALSE(Error::InvalidGame()->RequiresUserAction());
    CHECK(Error::Canceled()->IsClientError());
    CHECK_FALSE(Error::UnknownError()->IsClientError());
}

TEST_CASE("Metadata keeps its order, and gives a value only as the type it was stored as")
{
    // The entry with an empty key is dropped, as the comparison below shows.
    auto const error = Error::IOError()->SetMetadata("tries", 3)->SetMetadata("file", "scores")->SetMetadata("", 1);
    // Replaces the value in its old place, so it still comes before the file.
    error->SetMetadata("tries", 4);

    CHECK(error->Metadata() == VariantMap{{"tries", 4}, {"file", "scores"}});
    CHECK(error->GetMetadata<int>("tries") == 4);
    // Stored as int, so asking for int64_t gives the fallback instead of a converted 4.
    CHECK(error->GetMetadata<int64_t>("tries", -1) == -1);
    CHECK(error->GetMetadata<std::string>("missing", "none") == "none");

    error->ClearMetadata();
    CHECK(error->ToDetailedString().find("Metadata") == std::string::npos);
}

TEST_CASE("An error chain is told from the outermost to the root")
{
    auto const root = Error::Make("Disk gone", ErrorCode::IOError, 0, -1, ErrorSeverity::Critical, "Storage");
    // The middle error has no message. It counts for the depth but leaves no gap in the joined
    // messages.
    auto const error = Error::Make("Not saved", ErrorCode::Game)->Wrap(Error::Make("", 5)->Wrap(root));

    CHECK(error->GetChainDepth() == 3);
    CHECK(&error->GetRootError() == root.get());
    CHECK(error->ChainContainsCode(int(ErrorCode::IOError)));
    CHECK(error->GetAllMessages() == "Not saved -> Disk gone");
    // The flag adds sources in brackets; the outer error has only the default source, which is
    // left out.
    CHECK(error->GetAllMessages("; ", true) == "Not saved; Disk gone (Storage)");
    // A subcode of 0 isn't written, unlike the 1 of InvalidSession below.
    CHECK(root->ToCompactString() == "Error(10002): Disk gone");
    CHECK(Error::InvalidSession()->ToCompactString() == "Error(100.1): Invalid session");

    auto const values = error->ToAnalyticsDictionary();
    // The root's severity comes last in a chain; a single error has no such entry and ends with
    // is_server_error.
    CHECK(values.back() == VariantMap::value_type{"root_severity", int(ErrorSeverity::Critical)});
    CHECK(Error::IOError()->ToAnalyticsDictionary().back().first == "is_server_error");
}

TEST_CASE("The detailed text holds the whole chain")
{
    auto const error = Error::Make("Not saved", ErrorCode::Game)
                           ->SetActor("whs")
                           ->SetMetadata("hole", 7)
                           ->Wrap(Error::Make("Disk gone", 1, 2, 3, ErrorSeverity::Error, "Storage"));

    // Subcode and status are -1 unless given. The inner error has neither actor nor metadata, so
    // those lines are missing from its part.
    CHECK(error->ToDetailedString()
        == "Error [400.-1] Status: -1\nMessage: Not saved\nSource: N/A Source\nActor: whs\nMetadata:\n  hole: 7\n"
           "Internal Error:\nError [1.2] Status: 3\nMessage: Disk gone\nSource: Storage\n\n");
}

TEST_CASE("Walks along a chain stop where it runs into itself")
{
    auto const error = Error::InvalidGame();
    // Makes a ring: game, round, then the same game again.
    error->Wrap(Error::InvalidRound()->Wrap(error));

    // Each error of the ring is counted once.
    CHECK(error->GetChainDepth() == 2);
    CHECK(error->ToDetailedString().size() < 500);

    // Opens the ring, as two errors that hold each other would never be freed.
    error->Wrap(nullptr);
}

TEST_CASE("Nested exceptions become a chain of errors")
{
    ErrorPtr error;
    try {
        try {
            throw UploadFailed("No network");
        } catch (...) {
            // Takes the exception being handled as the nested one, so it has to be called inside
            // the catch block.
            std::throw_with_nested(std::runtime_error("Not sent"));
        }
    } catch (...) {
        error = Error::FromException(std::current_exception(), ErrorCode::MediaError, "Uploader");
    }

    // The checks below dereference the inner error, so the test must end here if there is none.
    REQUIRE(error->GetChainDepth() == 2);
    CHECK(error->Message == "Not sent");
    CHECK(error->InternalError->Message == "No network");
    // The type's name comes without its namespace.
    CHECK(error->InternalError->GetMetadata<std::string>("exception_type") == "UploadFailed");
    CHECK(error->InternalError->Source == "Uploader");
    // Even a null exception gives an error, not a null pointer.
    CHECK(Error::FromException(nullptr, ErrorCode::Game)->Message == "Null exception");
}

TEST_CASE("Try turns whatever is thrown into an error")
{
    CHECK(Error::Try([] {}, ErrorCode::Game) == nullptr);
    CHECK(Error::Try([] { throw UploadFailed("No network"); }, ErrorCode::Game)->ToString()
        == "[400.-1,-1]: N/A Source => No network");
    // An int is no std::exception and has no message, yet the given code, 400 for Game, is still
    // used.
    CHECK(Error::Try([] { throw 7; }, ErrorCode::Game)->Code == 400);
}

TEST_CASE("An HTTP status becomes an error, or none")
{
    struct Row {
        int Status;
        int Code;
        int SubCode;
        char const* Message;
    };
    // Only 404 becomes the code itself. Statuses below 200 and the redirect 302 are unknown, 418
    // gets the general text for client errors, and everything tried from 500 up, 600 included,
    // counts as a server error.
    for (auto const& row : std::initializer_list<Row>{
             {0, 10001, 100, "Unknown HTTP error"},
             {199, 10001, 100, "Unknown HTTP error"},
             {302, 10001, 100, "Unknown HTTP error"},
             {401, 10001, -1, "Unauthorized"},
             {403, 10001, -1, "Forbidden"},
             {404, 404, -1, "Not found"},
             {418, 10001, 100, "Client error"},
             {500, 10001, 500, "Server error"},
             {600, 10001, 500, "Server error"},
         }) {
        CAPTURE(row.Status);
        auto const error = Error::FromHttpStatus(row.Status);
        // A null pointer here would mean success, and the checks below would dereference it.
        REQUIRE(error);
        CHECK(error->Code == row.Code);
        CHECK(error->SubCode == row.SubCode);
        CHECK(error->StatusCode == row.Status);
        CHECK(error->Message == row.Message);
    }
    CHECK(Error::FromHttpStatus(204) == nullptr);
    // Not modified counts as success, unlike the redirect 302 above.
    CHECK(Error::FromHttpStatus(304) == nullptr);
    // An empty message given by the caller is kept and not replaced by the default text.
    CHECK(Error::FromHttpStatus(500, "")->Message == "");
}

TEST_CASE("An aggregate leaves the errors it is given as they are")
{
    auto const first = Error::InvalidGame()->Wrap(Error::InvalidRound());
    auto const last = Error::InvalidCourse()->Wrap(Error::InvalidTeam());

    // The errors are joined into one chain, so each one's own inner error gives way to the next in
    // the list; only the last keeps its own, the invalid team. That the same error can appear
    // twice without making a ring shows that copies are linked.
    auto const aggregate = Error::Aggregate("Nothing worked", {first, last, first, last});

    CHECK(aggregate->GetMetadata<int>("error_count") == 4);
    CHECK(aggregate->GetAllMessages()
        == "Nothing worked -> Invalid game -> Invalid course -> Invalid game -> Invalid course -> Invalid team");
    // The original still has the inner error that its copy lost.
    CHECK(first->InternalError == Error::InvalidRound());
    // An empty list still gives an error, but without a count.
    CHECK(Error::Aggregate("Nothing at all", {})->ToDetailedString().find("error_count") == std::string::npos);
}

TEST_CASE("The factories for common cases fill in their numbers")
{
    CHECK(Error::Network("Down")->ToString() == "[10001.-1,0]: N/A Source => Down");
    CHECK(Error::Validation("Email", "Bad")->ToString() == "[10000.1000,-1]: N/A Source => Bad");
    CHECK(Error::Validation("Email", "Bad")->GetMetadata<std::string>("validation_field") == "Email");
    auto const timeout = Error::Timeout("upload", 30);
    // Equal by numbers, although message, source and metadata are its own.
    CHECK(timeout == Error::RequestTimedOut());
    CHECK(timeout->Source == "");
    // Passed as the int 30 but stored as double, the only type it can be read back as.
    CHECK(timeout->GetMetadata<double>("timeout_seconds") == 30.0);
}

TEST_CASE("DebugLog writes the prefix and the text, Log writes nothing")
{
    std::vector<std::string> lines;
    // The sink is shared by the whole program and refers to a local vector, so the former one is
    // kept and put back before the vector goes.
    auto const former = Log::SetSink([&](LogLevel level, std::string_view text) {
        lines.push_back((level == LogLevel::Warning ? "W " : "E ") + std::string(text));
    });
    Error::InvalidGame()->DebugLog("Load: ");
    // The second argument lowers the level from error to warning.
    Error::InvalidGame()->DebugLog({}, true);
    Error::InvalidGame()->Log("Load: ");
    Log::SetSink(former);

    // Two lines from three calls: Log has added none.
    CHECK(lines
        == std::vector<std::string>{
            "E Load: [400.1000,-1]: N/A Source => Invalid game", "W [400.1000,-1]: N/A Source => Invalid game"});
}
