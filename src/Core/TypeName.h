#pragma once

#include <string>
#include <typeinfo>

namespace Lark {

// The type's name as it is written in the code, for logs and error messages.
std::string TypeName(std::type_info const& type);

template<typename T>
std::string TypeName()
{
    return TypeName(typeid(T));
}

}
