#include "Core/Reflection.h"

#include "Core/EnumNames.h"
#include "Core/MemberTable.h"

namespace Lark {

namespace {

// Follows the path and calls use(member, owner) for the last name in it.
template<typename Use>
void Walk(ObjectType const& type, void const* object, std::string_view path, Use const& use)
{
    size_t const end = path.find('.');
    auto const* const member = type.Members().Find(path.substr(0, end));
    if (!member)
        return;
    if (end == std::string_view::npos) {
        use(*member, object);
        return;
    }
    member->Read(object, [&](void const* value) {
        auto const* valueType = &member->Type();
        while (value && (valueType->Kind == ValueKind::Optional || valueType->Kind == ValueKind::Pointer)) {
            auto const& holder = static_cast<HolderType const&>(*valueType);
            value = holder.Get(value);
            valueType = holder.Item;
        }
        if (value && valueType->Kind == ValueKind::Object)
            Walk(static_cast<ObjectType const&>(*valueType), value, path.substr(end + 1), use);
    });
}

bool IsExactly(Variant const& value, ValueKind kind)
{
    switch (kind) {
    case ValueKind::Bool:
        return std::holds_alternative<bool>(value);
    case ValueKind::Int32:
        return std::holds_alternative<int>(value);
    case ValueKind::Int64:
        return std::holds_alternative<int64_t>(value);
    case ValueKind::Float:
    case ValueKind::Double:
        return std::holds_alternative<double>(value);
    case ValueKind::Text:
        return std::holds_alternative<std::string>(value);
    default:
        return false;
    }
}

}

bool ObjectExtensions::ConvertTo(Variant const& value, ValueType const& type, void* target)
{
    return StoreScalar(type, target, ToScalar(value));
}

bool ObjectExtensions::GetMemberValue(
    ObjectType const& type, void const* object, std::string_view path, ValueType const& targetType, void* target)
{
    bool isStored = false;
    Walk(type, object, path, [&](Member const& member, void const* owner) {
        member.Read(owner, [&](void const* value) {
            auto const* valueType = &member.Type();
            if (valueType->Kind == ValueKind::Optional) {
                value = static_cast<HolderType const*>(valueType)->Get(value);
                valueType = static_cast<HolderType const*>(valueType)->Item;
            }
            if (!value || !valueType->IsScalar())
                return;
            std::string buffer;
            auto scalar = LoadScalar(*valueType, value, buffer);
            if (valueType->Kind == ValueKind::Enum && targetType.Kind == ValueKind::Text) {
                auto const& enumeration = static_cast<EnumType const&>(*valueType);
                if (enumeration.Names)
                    scalar = std::string_view(buffer = EnumText(enumeration.Names(), scalar.Integer));
            }
            isStored = StoreScalar(targetType, target, scalar);
        });
    });
    return isStored;
}

ErrorPtr ReflectionUtils::SetMemberValue(
    ObjectType const& type, void* object, std::string_view path, Variant const& value)
{
    ErrorPtr error;
    Walk(type, object, path, [&](Member const& member, void const* owner) {
        if (member.GetSort() == Member::Sort::Property && !IsExactly(value, member.Type().Kind))
            return;
        // The object that the walk began with can be changed, and so can everything below it.
        if (!member.Set(const_cast<void*>(owner), value) && member.CanSet())
            error = Error::Validation(std::string(path), "The value can't be converted");
    });
    return error;
}

void ReflectionUtils::ResetStaticFields(std::initializer_list<MemberTable const*> types)
{
    for (auto const* const type : types) {
        if (type)
            type->ResetStatics();
    }
}

}
