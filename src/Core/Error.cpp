#include "Core/Error.h"

#include <algorithm>
#include <cctype>

namespace Lark {

bool operator==(ErrorPtr const& left, ErrorPtr const& right)
{
    if (left.get() == right.get())
        return true;
    return left && right && left->Equals(*right);
}

ErrorPtr Error::Make(std::string message, ErrorCode code, int subCode, int statusCode, ErrorSeverity severity, std::string source)
{
    return Make(std::move(message), int(code), subCode, statusCode, severity, std::move(source));
}

ErrorPtr Error::Make(std::string message, int code, int subCode, int statusCode, ErrorSeverity severity, std::string source)
{
    auto const isBlank = std::all_of(source.begin(), source.end(), [](unsigned char character) { return std::isspace(character); });
    auto error = std::make_shared<Error>();
    error->Message = std::move(message);
    error->Code = code;
    error->SubCode = subCode;
    error->StatusCode = statusCode;
    error->Severity = severity;
    error->Source = isBlank ? "N/A Source" : std::move(source);
    return error;
}

}
