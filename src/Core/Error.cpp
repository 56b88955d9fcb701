/*
 * Builds, changes, compares and prints errors that are linked through InternalError. New errors
 * get their fields in the Make overload with the int code, and the Set methods then write to that
 * same object. They return it through shared_from_this, so the error must already be owned by a
 * shared pointer, as those from Make are. What looks past the first error goes through
 * GetErrorChain, which stops at a repeated error and so ends even when a chain loops back.
 */
#include "Core/Error.h"

#include <algorithm>
#include <cctype>

#include <fmt/format.h>

#include "Core/Exceptions.h"
#include "Core/Log.h"

namespace Lark {

namespace {

constexpr char const* NoSource = "N/A Source";

}

bool operator==(ErrorPtr const& left, ErrorPtr const& right)
{
    // Also covers two nulls, so a null below means that only one side is an error, and the two
    // differ.
    if (left.get() == right.get())
        return true;
    return left && right && left->Equals(*right);
}

ErrorPtr Error::Make(
    std::string message, ErrorCode code, int subCode, int statusCode, ErrorSeverity severity, std::string source)
{
    return Make(std::move(message), int(code), subCode, statusCode, severity, std::move(source));
}

ErrorPtr Error::Make(
    std::string message, int code, int subCode, int statusCode, ErrorSeverity severity, std::string source)
{
    // True for an empty source too, so both empty and blank ones get the placeholder. The unsigned
    // char matters, because isspace is undefined for negative values.
    auto const isBlank =
        std::all_of(source.begin(), source.end(), [](unsigned char character) { return std::isspace(character); });
    auto error = std::make_shared<Error>();
    error->Message = std::move(message);
    error->Code = code;
    error->SubCode = subCode;
    error->StatusCode = statusCode;
    error->Severity = severity;
    error->Source = isBlank ? NoSource : std::move(source);
    return error;
}

// Expands each catalogue entry into the definition of a factory. The header includes the same
// catalogue for the declarations, so the two stay in step.
#define LARK_ERROR(name, code, subCode, statusCode, severity, message)                                                 \
    ErrorPtr Error::name() { return Make(message, ErrorCode::code, subCode, statusCode, ErrorSeverity::severity); }
#include "Core/ErrorCatalogue.inc"
#undef LARK_ERROR

ErrorPtr Error::MediaUnknown()
{
    static ErrorPtr const error = Make("Unknown error happened while handling media.", ErrorCode::MediaError);
    return error;
}

ErrorPtr Error::FromException(std::exception_ptr exception, ErrorCode code, std::string source)
{
    if (!exception)
        return Make("Null exception", code, -1, -1, ErrorSeverity::Error, std::move(source));

    // The source is copied here, not moved, because the nested exception below still needs it.
    auto const error = Make(MessageOf(exception), code, -1, -1, ErrorSeverity::Error, source);
    auto const type = TypeNameOf(exception);
    // Keeps what follows the last colon: "std::runtime_error" becomes "runtime_error". Without a
    // colon rfind gives npos, and adding 1 wraps to 0, which keeps the whole name.
    error->SetMetadata("exception_type", type.substr(type.rfind(':') + 1));
    try {
        // Rethrowing is how to find out whether the exception carries another one. If it does, the
        // call recurses and each level becomes an inner error; an exception without a nested part
        // ends in the empty handler.
        std::rethrow_exception(exception);
    } catch (std::nested_exception const& outer) {
        if (outer.nested_ptr())
            error->InternalError = FromException(outer.nested_ptr(), code, std::move(source));
    } catch (...) {
    }
    return error;
}

ErrorPtr Error::FromHttpStatus(int statusCode, std::optional<std::string> message)
{
    // Moves the message out, so it may run only once per call; each branch below returns right
    // after it.
    auto const make = [&](ErrorCode code, int subCode, char const* defaultMessage) {
        return Make(std::move(message).value_or(defaultMessage), code, subCode, statusCode);
    };
    if ((statusCode >= 200 && statusCode <= 299) || statusCode == 304)
        return nullptr;
    // Takes what is left below 400: 1xx, redirects other than 304, and also 0 or negative values.
    if (statusCode < 400)
        return make(ErrorCode::NetworkError, 100, "Unknown HTTP error");
    if (statusCode == 401)
        return make(ErrorCode::NetworkError, -1, "Unauthorized");
    if (statusCode == 403)
        return make(ErrorCode::NetworkError, -1, "Forbidden");
    if (statusCode == 404)
        return make(ErrorCode::NotFound, -1, "Not found");
    // 401, 403 and 404 have returned above, so this is the rest of the 4xx range.
    if (statusCode < 500)
        return make(ErrorCode::NetworkError, 100, "Client error");
    return make(ErrorCode::NetworkError, 500, "Server error");
}

ErrorPtr Error::Aggregate(std::string message, std::vector<ErrorPtr> const& errors)
{
    auto const aggregate = Make(std::move(message), ErrorCode::Generic);
    // Counts the nulls in the list too, although the loop skips them.
    if (!errors.empty())
        aggregate->SetMetadata("error_count", int(errors.size()));

    auto last = aggregate;
    for (auto const& error : errors) {
        if (!error)
            continue;
        // A copy, because others may hold the error, and an error given twice would end up below itself.
        last->InternalError = std::make_shared<Error>(*error);
        // The next round overwrites the inner error of this copy. For A and B the chain is the
        // aggregate, A, B and then whatever B itself wraps.
        last = last->InternalError;
    }
    return aggregate;
}

ErrorPtr Error::Network(std::string message, int statusCode, std::string source)
{
    return Make(std::move(message), ErrorCode::NetworkError, -1, statusCode, ErrorSeverity::Error, std::move(source));
}

ErrorPtr Error::Validation(std::string field, std::string message, ErrorCode code)
{
    return Make(std::move(message), code, 1000)->SetMetadata("validation_field", std::move(field));
}

ErrorPtr Error::Timeout(std::string operation, double seconds, std::string source)
{
    // The named factory makes a new error on each call, so these changes reach no other holder.
    // SetSource stores the text as it is: an empty source replaces the placeholder that Make
    // filled in.
    return RequestTimedOut()
        ->SetMetadata("operation", std::move(operation))
        ->SetMetadata("timeout_seconds", seconds)
        ->SetSource(std::move(source));
}

// Relies on the exception being handled at the moment, so Try calls it from within its catch
// block.
ErrorPtr Error::Capture(ErrorCode code) { return Make(MessageOf(std::current_exception()), code); }

ErrorPtr Error::Try(std::function<void()> const& action, ErrorCode code)
{
    try {
        action();
        return nullptr;
    } catch (...) {
        return Capture(code);
    }
}

ErrorPtr Error::SetMessage(std::string message)
{
    Message = std::move(message);
    return shared_from_this();
}

ErrorPtr Error::SetSource(std::string source)
{
    Source = std::move(source);
    return shared_from_this();
}

ErrorPtr Error::SetActor(std::string actor)
{
    Actor = std::move(actor);
    return shared_from_this();
}

ErrorPtr Error::SetRequestId(std::string requestId)
{
    RequestId = std::move(requestId);
    return shared_from_this();
}

ErrorPtr Error::SetSeverity(ErrorSeverity severity)
{
    Severity = severity;
    return shared_from_this();
}

ErrorPtr Error::Wrap(ErrorPtr error)
{
    InternalError = std::move(error);
    return shared_from_this();
}

ErrorPtr Error::SetMetadata(std::string_view key, Variant value)
{
    // An empty key is ignored. Others go through the map overload, which holds the rule for keys
    // that exist already.
    if (!key.empty())
        SetMetadata(VariantMap{{std::string(key), std::move(value)}});
    return shared_from_this();
}

ErrorPtr Error::SetMetadata(VariantMap const& values)
{
    for (auto const& [key, value] : values) {
        // A known key gets its new value in place and a new one goes to the end, so keys stay
        // unique and keep the order in which they first came.
        auto const existing = std::ranges::find(_metadata, key, &VariantMap::value_type::first);
        if (existing != _metadata.end())
            existing->second = value;
        else
            _metadata.emplace_back(key, value);
    }
    return shared_from_this();
}

ErrorPtr Error::RemoveMetadata(std::string_view key)
{
    std::erase_if(_metadata, [key](auto const& entry) { return entry.first == key; });
    return shared_from_this();
}

ErrorPtr Error::ClearMetadata()
{
    _metadata.clear();
    return shared_from_this();
}

Variant const* Error::FindMetadata(std::string_view key) const
{
    // The result points into _metadata, so it must not be kept across changes to the metadata.
    auto const found = std::ranges::find(_metadata, key, &VariantMap::value_type::first);
    return found == _metadata.end() ? nullptr : &found->second;
}

int Error::GetHashCode() const
{
    // Uses the same three fields as Equals, so equal errors get equal hashes; change both
    // together. Unsigned arithmetic wraps where int would overflow. Code 404 with -1 and -1 goes
    // 17, 931, 28860, 894659.
    unsigned hash = 17;
    for (int const part : {Code, SubCode, StatusCode})
        hash = hash * 31 + unsigned(part);
    return int(hash);
}

bool Error::CompareTo(ErrorPtr const& other, bool compareSubCode, bool compareStatusCode) const
{
    // A null error matches nothing.
    return other && Code == other->Code && (!compareSubCode || SubCode == other->SubCode)
        && (!compareStatusCode || StatusCode == other->StatusCode);
}

bool Error::RequiresUserAction() const
{
    // The HTTP status counts on its own, whatever the code is.
    return IsAccountError() || Code == int(ErrorCode::Permissions) || StatusCode == 401 || StatusCode == 403;
}

std::vector<Error const*> Error::GetErrorChain() const
{
    std::vector<Error const*> chain;
    // The check for a repeat comes before the push, so this error is always in the chain and
    // GetRootError can take the last element. The pointers own nothing: they hold only while the
    // errors stay alive and linked.
    for (auto const* error = this; error && std::ranges::find(chain, error) == chain.end();
        error = error->InternalError.get())
        chain.push_back(error);
    return chain;
}

bool Error::ChainContainsCode(int code) const
{
    return std::ranges::any_of(GetErrorChain(), [code](auto const* error) { return error->Code == code; });
}

std::string Error::GetAllMessages(std::string_view separator, bool includeSource) const
{
    std::vector<std::string> messages;
    for (auto const* const error : GetErrorChain()) {
        // Errors without a message are left out, so there may be fewer parts than errors in the
        // chain.
        if (error->Message.empty())
            continue;
        // Hides the placeholder from Make, which would tell the reader nothing.
        bool const hasSource = !error->Source.empty() && error->Source != NoSource;
        messages.push_back(
            includeSource && hasSource ? fmt::format("{} ({})", error->Message, error->Source) : error->Message);
    }
    return fmt::format("{}", fmt::join(messages, separator));
}

std::string Error::ToString() const
{
    // A 404 from FromHttpStatus reads "[404.-1,404]: N/A Source => Not found".
    return fmt::format("[{}.{},{}]: {} => {}", Code, SubCode, StatusCode, Source, Message);
}

std::string Error::ToCompactString() const
{
    // Leaves out a sub-code of 0 as well as -1: "Error(404): Not found", but "Error(10001.100):
    // Client error".
    return SubCode < 1 ? fmt::format("Error({}): {}", Code, Message)
                       : fmt::format("Error({}.{}): {}", Code, SubCode, Message);
}

std::string Error::ToDetailedString() const
{
    std::string text;
    auto const chain = GetErrorChain();
    for (auto const* const error : chain) {
        if (error != this)
            text += "Internal Error:\n";
        text += fmt::format("Error [{}.{}] Status: {}\n", error->Code, error->SubCode, error->StatusCode);
        text += fmt::format("Message: {}\nSource: {}\n", error->Message, error->Source);
        if (!error->Actor.empty())
            text += fmt::format("Actor: {}\n", error->Actor);
        if (!error->RequestId.empty())
            text += fmt::format("Request ID: {}\n", error->RequestId);
        if (!error->_metadata.empty())
            text += "Metadata:\n";
        for (auto const& [key, value] : error->_metadata)
            text += fmt::format("  {}: {}\n", key, ToText(value));
    }
    return text.append(chain.size() - 1, '\n'); // Each inner text is a line of the outer one.
}

VariantMap Error::ToAnalyticsDictionary() const
{
    VariantMap values = {
        {"message", Message},
        {"messageFormatted", ToString()},
        {"code", Code},
        {"sub_code", SubCode},
        {"status_code", StatusCode},
        {"source", Source},
        {"actor", Actor},
        {"request_id", RequestId},
        {"severity", int(Severity)},
        {"chain_depth", GetChainDepth()},
        {"is_transient", IsTransient()},
        {"is_client_error", IsClientError()},
        {"is_server_error", IsServerError()},
    };
    // The prefix keeps metadata apart from the fixed keys above, so an entry named "code" becomes
    // "meta_code".
    for (auto const& [key, value] : _metadata)
        values.emplace_back("meta_" + key, value);
    // Without an inner error the root is this error itself, and its values are in the map already.
    if (InternalError) {
        auto const& root = GetRootError();
        values.emplace_back("root_code", root.Code);
        values.emplace_back("root_sub_code", root.SubCode);
        values.emplace_back("root_status_code", root.StatusCode);
        values.emplace_back("root_message", root.Message);
        values.emplace_back("root_messageFormatted", root.ToString());
        values.emplace_back("root_severity", int(root.Severity));
    }
    return values;
}

std::runtime_error Error::ToException(std::string_view prefix) const
{
    // Returns the exception for the caller to throw. It carries the text of this error alone,
    // without metadata or inner errors.
    return std::runtime_error(std::string(prefix) + ToString());
}

void Error::DebugLog(std::string_view prefix, bool isWarning) const
{
    Log::Write(isWarning ? LogLevel::Warning : LogLevel::Error, std::string(prefix) + ToString());
}

}
