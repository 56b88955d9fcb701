#pragma once

#include <memory>
#include <optional>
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

// An error shared by everybody who reports it, or none, which means success.
// Two of them are equal when code, sub-code and status are: `if (result.Error() == Error::InvalidSession())`.
class ErrorPtr : public std::shared_ptr<Error> {
public:
    using std::shared_ptr<Error>::shared_ptr;
    ErrorPtr() = default;
    ErrorPtr(std::shared_ptr<Error> error)
        : std::shared_ptr<Error>(std::move(error))
    {
    }

    friend bool operator==(ErrorPtr const& left, ErrorPtr const& right);
    friend bool operator==(ErrorPtr const& error, std::nullptr_t) { return !error; }
};

// Why an operation failed. Errors form a chain, from what the caller asked for to the root cause.
struct Error {
    std::string Message;
    int Code = 0;
    int SubCode = 0;    // -1 means none.
    int StatusCode = 0; // HTTP status, -1 means none.
    std::string Source;
    std::string RequestId;
    std::string Actor; // Names the party the error concerns, a handicap provider for instance.
    ErrorPtr InternalError;
    ErrorSeverity Severity = ErrorSeverity::Error;

    // For readers of error bodies: everything is empty, numbers are 0.
    Error() = default;

    static ErrorPtr Make(std::string message, ErrorCode code, int subCode = -1, int statusCode = -1,
        ErrorSeverity severity = ErrorSeverity::Error, std::string source = {});
    static ErrorPtr Make(std::string message, int code, int subCode = -1, int statusCode = -1,
        ErrorSeverity severity = ErrorSeverity::Error, std::string source = {});

    bool Equals(Error const& other) const
    {
        return Code == other.Code && SubCode == other.SubCode && StatusCode == other.StatusCode;
    }
};

}
