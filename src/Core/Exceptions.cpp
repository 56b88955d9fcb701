/*
 * Describes an exception by throwing it again, since an exception_ptr shows its content only to a
 * catch block. MessageOf and TypeNameOf need one that isn't null, which DescribeException checks
 * for them.
 */
#include "Core/Exceptions.h"

#include <cstdlib>
#include <cxxabi.h>
#include <memory>
#include <typeinfo>

namespace Lark {

std::string MessageOf(std::exception_ptr const& exception)
{
    try {
        std::rethrow_exception(exception);
    } catch (std::exception const& known) {
        return known.what();
    } catch (...) {
        return "Unknown exception";
    }
}

std::string TypeNameOf(std::exception_ptr const& exception)
{
    try {
        std::rethrow_exception(exception);
    } catch (...) {
        auto const* const name = abi::__cxa_current_exception_type()->name();
        int status = 0;
        // The demangled name comes from malloc, hence std::free. If it is null, the raw name is
        // used.
        std::unique_ptr<char, void (*)(void*)> const readable(
            abi::__cxa_demangle(name, nullptr, nullptr, &status), std::free);
        return readable ? readable.get() : name;
    }
}

std::string DescribeException(std::exception_ptr const& exception)
{
    return exception ? TypeNameOf(exception) + ": " + MessageOf(exception) : "no exception";
}

}
