#include "Core/JsonValue.h"

#include <algorithm>

#include "Core/ValueType.h"

namespace Lark {

namespace {

JsonValue const& Null()
{
    static JsonValue const null;
    return null;
}

auto FindLast(auto& members, std::string_view key)
{
    auto const found =
        std::find_if(members.rbegin(), members.rend(), [&](JsonMember const& member) { return member.Key == key; });
    return found == members.rend() ? nullptr : &found->Value;
}

Scalar ToScalar(JsonValue const& value, auto const& content)
{
    if (auto const* const flag = std::get_if<bool>(&content))
        return *flag;
    if (auto const* const integer = std::get_if<int64_t>(&content))
        return *integer;
    if (auto const* const real = std::get_if<double>(&content))
        return *real;
    if (value.IsText())
        return std::string_view(std::get<std::string>(content));
    return {};
}

template<typename T>
T Converted(Scalar const& scalar, T otherwise)
{
    if (scalar.Type != Scalar::Kind::None)
        StoreScalar(*TypeOf<T>, &otherwise, scalar);
    return otherwise;
}

}

JsonValue::JsonValue() = default;
JsonValue::JsonValue(std::nullptr_t) {}
JsonValue::JsonValue(bool value) : _content(value) {}
JsonValue::JsonValue(int value) : _content(int64_t(value)) {}
JsonValue::JsonValue(int64_t value) : _content(value) {}
JsonValue::JsonValue(double value) : _content(value) {}
JsonValue::JsonValue(char const* value) : _content(std::string(value)) {}
JsonValue::JsonValue(std::string_view value) : _content(std::string(value)) {}
JsonValue::JsonValue(std::string value) : _content(std::move(value)) {}

JsonValue::JsonValue(JsonValue const&) = default;
JsonValue::JsonValue(JsonValue&&) noexcept = default;
JsonValue& JsonValue::operator=(JsonValue const&) = default;
JsonValue& JsonValue::operator=(JsonValue&&) noexcept = default;
JsonValue::~JsonValue() = default;

JsonValue JsonValue::Object(std::initializer_list<JsonMember> members)
{
    JsonValue value;
    value._content = std::vector<JsonMember>(members);
    return value;
}

JsonValue JsonValue::List(std::initializer_list<JsonValue> items)
{
    JsonValue value;
    value._content = std::vector<JsonValue>(items);
    return value;
}

bool JsonValue::AsBool(bool otherwise) const { return Converted(ToScalar(*this, _content), otherwise); }

int JsonValue::AsInt(int otherwise) const { return Converted(ToScalar(*this, _content), otherwise); }

int64_t JsonValue::AsInt64(int64_t otherwise) const { return Converted(ToScalar(*this, _content), otherwise); }

double JsonValue::AsDouble(double otherwise) const { return Converted(ToScalar(*this, _content), otherwise); }

std::string JsonValue::AsText(std::string_view otherwise) const
{
    auto const scalar = ToScalar(*this, _content);
    return scalar.Type == Scalar::Kind::None ? std::string(otherwise) : Converted(scalar, std::string());
}

JsonValue const& JsonValue::operator[](std::string_view key) const
{
    auto const* const value = FindLast(Members(), key);
    return value ? *value : Null();
}

JsonValue const& JsonValue::operator[](int index) const
{
    auto const& items = Items();
    return index >= 0 && size_t(index) < items.size() ? items[size_t(index)] : Null();
}

bool JsonValue::Has(std::string_view key) const { return FindLast(Members(), key) != nullptr; }

std::vector<JsonValue> const& JsonValue::Items() const
{
    static std::vector<JsonValue> const none;
    auto const* const items = std::get_if<std::vector<JsonValue>>(&_content);
    return items ? *items : none;
}

std::vector<JsonMember> const& JsonValue::Members() const
{
    static std::vector<JsonMember> const none;
    auto const* const members = std::get_if<std::vector<JsonMember>>(&_content);
    return members ? *members : none;
}

JsonValue& JsonValue::Add(JsonValue item)
{
    if (!IsList())
        _content = std::vector<JsonValue>();
    return std::get<std::vector<JsonValue>>(_content).emplace_back(std::move(item));
}

JsonValue& JsonValue::Set(std::string_view key, JsonValue value)
{
    if (auto* const members = std::get_if<std::vector<JsonMember>>(&_content)) {
        if (auto* const present = FindLast(*members, key))
            return *present = std::move(value);
    }
    return Append(key) = std::move(value);
}

JsonValue& JsonValue::Append(std::string_view key)
{
    if (!IsObject())
        _content = std::vector<JsonMember>();
    return std::get<std::vector<JsonMember>>(_content).emplace_back(std::string(key), JsonValue()).Value;
}

void JsonValue::Remove(std::string_view key)
{
    if (auto* const members = std::get_if<std::vector<JsonMember>>(&_content))
        std::erase_if(*members, [&](JsonMember const& member) { return member.Key == key; });
}

bool operator==(JsonValue const& left, JsonValue const& right) { return left._content == right._content; }

bool operator==(JsonMember const& left, JsonMember const& right)
{
    return left.Key == right.Key && left.Value == right.Value;
}

}
