/*
 * Turns a mangled type name into a readable one, or returns it unchanged if that fails.
 */
#include "Core/TypeName.h"

#include <cstdlib>
#include <memory>

#include <cxxabi.h>

namespace Lark {

std::string TypeName(std::type_info const& type)
{
    int status = 0;
    // The text is allocated with malloc, so it must be released with free.
    std::unique_ptr<char, decltype(&std::free)> const text(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), &std::free);
    return text ? text.get() : type.name();
}

}
