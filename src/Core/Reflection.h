// Members of records by path: "NotificationSettings.Birdie". For settings whose keys name members of the user's record.
#pragma once

#include <initializer_list>
#include <string_view>

#include "Core/Error.h"
#include "Core/ValueType.h"
#include "Core/Variant.h"

namespace Lark {

namespace ObjectExtensions {

// False when the value can't be converted; the target keeps its value then.
bool ConvertTo(Variant const& value, ValueType const& type, void* target);
bool GetMemberValue(
    ObjectType const& type, void const* object, std::string_view path, ValueType const& targetType, void* target);

// Text becomes a number, a bool or a value of an enumeration by its name; reals are rounded, halves to the even
// neighbour. What is missing or can't be converted gives the default of the type.
template<typename T>
T ConvertTo(Variant const& value)
{
    T converted{};
    ConvertTo(value, *TypeOf<T>, &converted);
    return converted;
}

// The default of the type too when there is no such member.
template<typename T, HasMembers Object>
T GetMemberValue(Object const& object, std::string_view path)
{
    T value{};
    GetMemberValue(ValueTypeOf<Object>::Type, &object, path, *TypeOf<T>, &value);
    return value;
}

}

namespace ReflectionUtils {

// Fields convert the value, the error says that they couldn't. Properties ignore a value that isn't exactly of
// their type. A path that leads nowhere changes nothing; neither is an error.
ErrorPtr SetMemberValue(ObjectType const& type, void* object, std::string_view path, Variant const& value);

template<HasMembers Object>
ErrorPtr SetMemberValue(Object& object, std::string_view path, Variant const& value)
{
    return SetMemberValue(ValueTypeOf<Object>::Type, &object, path, value);
}

// Resets the static state of each type: ResetStaticFields({ &GameManager::Members() }).
void ResetStaticFields(std::initializer_list<MemberTable const*> types);

}

}
