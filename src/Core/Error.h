#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "Core/Variant.h"

namespace Lark {

enum class ErrorSeverity { Info = 0, Warning = 1, Error = 2, Critical = 3 };

// The groups of errors. An error may carry a code outside of them, sent by the server.
enum class ErrorCode {
    Unknown = -1,
    None = 0,
    DatabaseError = 1,
    Account = 100,
    Game = 400,
    NotFound = 404,
    Challenge = 700,
    Conversations = 1100,
    WHSProviders = 1400,
    Providers = 1450,
    Generic = 10000,
    NetworkError = 10001,
    IOError = 10002,
    MediaError = 10003,
    Permissions = 10004,
    GPS = 10005,
    Camera = 10006,
    Sharing = 10007,
    Engine = 10008,
    Ads = 10009,
    Parsing = 10010,
    Achievements = 10011,
};

struct Error;
class MemberTable;

// A shared pointer to an error; null means success. Two are equal when their code, sub-code and status are: `if
// (result.Error() == Error::InvalidSession())`.
class ErrorPtr : public std::shared_ptr<Error> {
public:
    using std::shared_ptr<Error>::shared_ptr;
    ErrorPtr() = default;
    ErrorPtr(std::shared_ptr<Error> error) : std::shared_ptr<Error>(std::move(error)) {}

    friend bool operator==(ErrorPtr const& left, ErrorPtr const& right);
    friend bool operator==(ErrorPtr const& error, std::nullptr_t) { return !error; }
};

// Why an operation failed. Errors form a chain, from what the caller asked for to the root cause.
struct Error : std::enable_shared_from_this<Error> {
    std::string Message;
    int Code = 0;
    int SubCode = 0; // -1 means none.
    int StatusCode = 0; // HTTP status, -1 means none.
    std::string Source;
    std::string RequestId;
    std::string Actor; // Names the party the error concerns, a handicap provider for instance.
    ErrorPtr InternalError;
    ErrorSeverity Severity = ErrorSeverity::Error;

    // For readers of error bodies: everything is empty, numbers are 0.
    Error() = default;
    static MemberTable const& Members();

    static ErrorPtr Make(std::string message, ErrorCode code, int subCode = -1, int statusCode = -1,
        ErrorSeverity severity = ErrorSeverity::Error, std::string source = {});
    static ErrorPtr Make(std::string message, int code, int subCode = -1, int statusCode = -1,
        ErrorSeverity severity = ErrorSeverity::Error, std::string source = {});

    // The named errors: Error::InvalidGame() and so on. Each call makes a new one, which the caller may change.
#define LARK_ERROR(name, code, subCode, statusCode, severity, message) static ErrorPtr name();
#include "Core/ErrorCatalogue.inc"
#undef LARK_ERROR
    static ErrorPtr MediaUnknown(); // Returns a shared instance: don't modify it.

    // One error for each exception of a nested chain. To be called as FromException(std::current_exception(), ...).
    static ErrorPtr FromException(std::exception_ptr exception, ErrorCode code, std::string source = {});
    // Inside a catch block: the message of what was thrown, and nothing else of it.
    static ErrorPtr Capture(ErrorCode code);
    // Null for a status that means success.
    static ErrorPtr FromHttpStatus(int statusCode, std::optional<std::string> message = {});
    // One error with copies of all the others chained below it as inner errors. Their own inner errors are dropped,
    // except those of the last.
    static ErrorPtr Aggregate(std::string message, std::vector<ErrorPtr> const& errors);
    static ErrorPtr Network(std::string message, int statusCode = 0, std::string source = {});
    static ErrorPtr Validation(std::string field, std::string message, ErrorCode code = ErrorCode::Generic);
    static ErrorPtr Timeout(std::string operation, double seconds, std::string source = {});
    // Runs what may throw. Null when it returns.
    static ErrorPtr Try(std::function<void()> const& action, ErrorCode code);

    // These modify the error in place, for all who share it, and return it.
    ErrorPtr SetMessage(std::string message);
    ErrorPtr SetSource(std::string source);
    ErrorPtr SetActor(std::string actor);
    ErrorPtr SetRequestId(std::string requestId);
    ErrorPtr SetSeverity(ErrorSeverity severity);
    ErrorPtr Wrap(ErrorPtr error); // Replaces the inner error; null removes it.
    ErrorPtr SetMetadata(std::string_view key, Variant value);
    ErrorPtr SetMetadata(VariantMap const& values);
    ErrorPtr RemoveMetadata(std::string_view key);
    ErrorPtr ClearMetadata();

    VariantMap const& Metadata() const { return _metadata; }
    bool HasMetadata(std::string_view key) const { return FindMetadata(key) != nullptr; }
    // The default for a missing key and for a value of another type: nothing is converted.
    template<typename T>
    T GetMetadata(std::string_view key, T defaultValue = {}) const
    {
        auto const* const value = FindMetadata(key);
        auto const* const typed = value ? std::get_if<T>(value) : nullptr;
        return typed ? *typed : defaultValue;
    }

    bool Equals(Error const& other) const
    {
        return Code == other.Code && SubCode == other.SubCode && StatusCode == other.StatusCode;
    }
    int GetHashCode() const;
    // Always compares the code, and the other fields if requested.
    bool CompareTo(ErrorPtr const& other, bool compareSubCode = true, bool compareStatusCode = false) const;

    bool IsCritical() const { return Severity == ErrorSeverity::Critical; }
    bool IsWarning() const { return Severity == ErrorSeverity::Warning; }
    bool IsInfo() const { return Severity == ErrorSeverity::Info; }
    bool IsNetworkError() const { return Code == int(ErrorCode::NetworkError); }
    bool IsAccountError() const { return Code == int(ErrorCode::Account); }
    bool IsGameError() const { return Code == int(ErrorCode::Game); }
    bool IsMediaError() const { return Code == int(ErrorCode::MediaError); }
    bool IsConversationError() const { return Code == int(ErrorCode::Conversations); }
    bool IsClientError() const { return Code >= int(ErrorCode::Generic); }
    bool IsServerError() const { return StatusCode >= 500 && StatusCode <= 599; }
    bool IsTransient() const { return IsNetworkError() || IsServerError(); }
    bool RequiresUserAction() const;

    // From this error to the root cause. An error that comes up again ends the chain.
    std::vector<Error const*> GetErrorChain() const;
    Error const& GetRootError() const { return *GetErrorChain().back(); }
    int GetChainDepth() const { return int(GetErrorChain().size()); }
    bool ChainContainsCode(int code) const;
    std::string GetAllMessages(std::string_view separator = " -> ", bool includeSource = false) const;

    std::string ToString() const;
    std::string ToCompactString() const;
    std::string ToDetailedString() const; // With metadata and the whole chain, over several lines.
    VariantMap ToAnalyticsDictionary() const;
    std::runtime_error ToException(std::string_view prefix = {}) const;

    void DebugLog(std::string_view prefix = {}, bool isWarning = false) const;
    // For errors that nobody needs to read about. Writes nothing, on purpose.
    void Log(std::string_view /*prefix*/ = {}, bool /*isWarning*/ = false) const {}

private:
    Variant const* FindMetadata(std::string_view key) const;

    VariantMap _metadata;
};

}
