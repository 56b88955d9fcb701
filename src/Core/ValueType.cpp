/*
 * Moves single values between typed fields and the neutral Scalar, steered by a run-time type
 * description. Storing switches on the kind of the field, then a helper switches on the kind of
 * the scalar and converts; loading goes the other way. Untyped pointers are cast by that kind
 * alone, so description and value must belong together. Text travels as views, so whoever supplied
 * the text or the buffer must keep it alive while the scalar is in use. The end of the code
 * defines the shared descriptions of common optionals, lists and maps.
 */
#include "Core/ValueType.h"

#include <charconv>
#include <cmath>
#include <cstring>
#include <limits>

#include <fmt/format.h>

#include "Core/DateTime.h"
#include "Core/EnumNames.h"

namespace Lark {

namespace {

// The result is a view into the same text; blank text gives an empty view.
std::string_view Trimmed(std::string_view text)
{
    size_t const first = text.find_first_not_of(" \t\r\n\f\v");
    if (first == std::string_view::npos)
        return {};
    return text.substr(first, text.find_last_not_of(" \t\r\n\f\v") - first + 1);
}

// The number must fill the trimmed text: "12x" is refused because parsing stops at the x. By then
// `value` is already 12, so StoreScalar passes a local and not the field.
template<typename T>
bool ParseNumber(std::string_view text, T& value)
{
    text = Trimmed(text);
    // from_chars takes a minus sign but no plus, so one plus is dropped. "+-5" keeps its plus and
    // thereby fails.
    if (text.starts_with('+') && !text.starts_with("+-"))
        text.remove_prefix(1);
    auto const [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return !text.empty() && error == std::errc() && end == text.data() + text.size();
}

bool EqualsWord(std::string_view text, std::string_view lowerWord)
{
    if (text.size() != lowerWord.size())
        return false;
    for (size_t i = 0; i < text.size(); ++i) {
        // Setting this bit turns an ASCII capital into its small letter, so `lowerWord` must
        // consist of small letters.
        if ((text[i] | 0x20) != lowerWord[i])
            return false;
    }
    return true;
}

// The range is checked last, for every kind of scalar, so `value` may have been written even when
// the answer is false. Text must be a whole number: "1.5" is refused in either conversion.
bool ToInteger(Scalar const& scalar, Conversion conversion, int64_t minimum, int64_t maximum, int64_t& value)
{
    switch (scalar.Type) {
    case Scalar::Kind::None: // No value means 0.
    case Scalar::Kind::Bool:
    case Scalar::Kind::Integer:
        value = scalar.Integer;
        break;
    case Scalar::Kind::Real: {
        // 2.5 becomes 2 and 3.5 becomes 4.
        double const rounded = std::nearbyint(scalar.Real); // Halves to even.
        // Written as a negation so that NaN, for which every comparison is false, is refused too.
        // The bound lies just below 2^63, which keeps the cast in range. From JSON 2.0 passes and
        // 2.5 doesn't.
        if (!(std::abs(rounded) < 9.2e18) || (conversion == Conversion::Json && rounded != scalar.Real))
            return false;
        value = int64_t(rounded);
        break;
    }
    case Scalar::Kind::Text:
        if (!ParseNumber(scalar.Text, value))
            return false;
        break;
    }
    return value >= minimum && value <= maximum;
}

// Integers beyond 2^53 may lose their last digits here.
bool ToReal(Scalar const& scalar, double& value)
{
    switch (scalar.Type) {
    case Scalar::Kind::None: // No value means 0.
    case Scalar::Kind::Bool:
    case Scalar::Kind::Integer:
        value = double(scalar.Integer);
        return true;
    case Scalar::Kind::Real:
        value = scalar.Real;
        return true;
    case Scalar::Kind::Text:
        return ParseNumber(scalar.Text, value);
    }
    return false;
}

// Numbers count as true unless they are zero, but text must be one of the two words, in any letter
// case: the text "1" is refused.
bool ToBool(Scalar const& scalar, bool& value)
{
    switch (scalar.Type) {
    case Scalar::Kind::None: // No value means 0.
    case Scalar::Kind::Bool:
    case Scalar::Kind::Integer:
        value = scalar.Integer != 0;
        return true;
    case Scalar::Kind::Real:
        value = scalar.Real != 0;
        return true;
    case Scalar::Kind::Text:
        if (auto const word = Trimmed(scalar.Text); EqualsWord(word, "true"))
            value = true;
        else if (EqualsWord(word, "false"))
            value = false;
        else
            return false;
        return true;
    }
    return false;
}

// The view points into `buffer` for numbers and to the scalar's own text otherwise, so both must
// outlive it.
std::string_view TextOf(Scalar const& scalar, std::string& buffer)
{
    switch (scalar.Type) {
    case Scalar::Kind::None:
        return {};
    case Scalar::Kind::Bool:
        return scalar.Integer ? "True" : "False";
    case Scalar::Kind::Integer:
        return buffer = std::to_string(scalar.Integer);
    case Scalar::Kind::Real:
        // A float such as 12.7 widened to double is 12.69999980926...; narrowing it again first
        // gives "12.7".
        return buffer = scalar.IsFloat ? NumberText(float(scalar.Real)) : NumberText(scalar.Real);
    case Scalar::Kind::Text:
        return scalar.Text;
    }
    return {};
}

// Text is looked up by name if the enumeration has names; otherwise it has to be an integer.
// Numbers are not compared with the names.
bool StoreEnum(EnumType const& type, void* place, Scalar const& scalar, Conversion conversion)
{
    int64_t value = 0;
    if (scalar.Type == Scalar::Kind::Text && type.Names) {
        auto const found = type.Names().Find(Trimmed(scalar.Text), conversion == Conversion::Json);
        if (!found)
            return false;
        value = *found;
    } else if (!ToInteger(scalar, conversion, INT64_MIN, INT64_MAX, value)) {
        return false;
    }
    std::memcpy(place, &value, type.Size); // The low bytes come first on every machine this runs on.
    return true;
}

template<typename T>
std::string ShortestText(T value)
{
    // Handled first because fmt would write "nan" and "inf".
    if (std::isnan(value))
        return "NaN";
    if (std::isinf(value))
        return value > 0 ? "Infinity" : "-Infinity";
    auto text = fmt::format("{}", value);
    if (size_t const exponent = text.find('e'); exponent != std::string::npos)
        text[exponent] = 'E';
    return text;
}

}

// A text scalar refers to the string inside `value`, which must therefore stay alive and
// unchanged.
Scalar ToScalar(Variant const& value)
{
    return std::visit(
        [](auto const& content) -> Scalar {
            using T = std::decay_t<decltype(content)>;
            // An int is widened explicitly: it converts equally well to several constructor
            // parameters, and the call would be ambiguous.
            if constexpr (std::is_same_v<T, std::monostate>)
                return {};
            else if constexpr (std::is_same_v<T, int>)
                return int64_t(content);
            else if constexpr (std::is_same_v<T, std::string>)
                return std::string_view(content);
            else
                return content;
        },
        value);
}

// Shifting the value to the top and back copies its sign bit downwards. For one byte 0xFF `unused`
// is 56, giving -1 if signed and 255 if not.
int64_t LoadEnum(EnumType const& type, void const* value)
{
    // Must start at zero, since the copy fills only `Size` bytes.
    uint64_t bits = 0;
    std::memcpy(&bits, value, type.Size);
    int const unused = 64 - 8 * type.Size;
    return type.IsSigned ? int64_t(bits << unused) >> unused : int64_t(bits);
}

std::string NumberText(double value) { return ShortestText(value); }

std::string NumberText(float value) { return ShortestText(value); }

// Numbers are converted into a local and assigned only on success, which keeps the old value after
// a failure.
bool StoreScalar(ValueType const& type, void* value, Scalar const& scalar, Conversion conversion)
{
    switch (type.Kind) {
    case ValueKind::Bool:
        return ToBool(scalar, *static_cast<bool*>(value));
    case ValueKind::Int32: {
        int64_t number = 0;
        if (!ToInteger(scalar, conversion, INT32_MIN, INT32_MAX, number))
            return false;
        *static_cast<int32_t*>(value) = int32_t(number);
        return true;
    }
    case ValueKind::Int64: {
        int64_t number = 0;
        if (!ToInteger(scalar, conversion, INT64_MIN, INT64_MAX, number))
            return false;
        *static_cast<int64_t*>(value) = number;
        return true;
    }
    case ValueKind::Float: {
        double number = 0;
        if (!ToReal(scalar, number))
            return false;
        *static_cast<float*>(value) = float(number);
        return true;
    }
    case ValueKind::Double: {
        double number = 0;
        if (!ToReal(scalar, number))
            return false;
        *static_cast<double*>(value) = number;
        return true;
    }
    // Takes every kind of scalar; no value makes the text empty.
    case ValueKind::Text: {
        std::string buffer;
        static_cast<std::string*>(value)->assign(TextOf(scalar, buffer));
        return true;
    }
    case ValueKind::DateTime: {
        // Only text can become a time; numbers and no value leave the field alone.
        auto const time = scalar.Type == Scalar::Kind::Text ? DateTime::Parse(Trimmed(scalar.Text)) : std::nullopt;
        if (time)
            *static_cast<DateTime*>(value) = *time;
        return time.has_value();
    }
    case ValueKind::TimeSpan: {
        auto const span = scalar.Type == Scalar::Kind::Text ? TimeSpan::Parse(Trimmed(scalar.Text)) : std::nullopt;
        if (span)
            *static_cast<TimeSpan*>(value) = *span;
        return span.has_value();
    }
    case ValueKind::Enum:
        return StoreEnum(static_cast<EnumType const&>(type), value, scalar, conversion);
    case ValueKind::TextForm: {
        std::string buffer;
        // Unlike plain text, no value is refused here. Numbers and bools are offered to the type
        // as text.
        return scalar.Type != Scalar::Kind::None
            && static_cast<TextFormType const&>(type).FromText(TextOf(scalar, buffer), value);
    }
    default:
        return false;
    }
}

// Text fields are returned as views of the field itself, other written forms as views of `buffer`.
// Reusing the buffer for a second value invalidates the first scalar's text.
Scalar LoadScalar(ValueType const& type, void const* value, std::string& buffer)
{
    switch (type.Kind) {
    case ValueKind::Bool:
        return *static_cast<bool const*>(value);
    case ValueKind::Int32:
        return int64_t(*static_cast<int32_t const*>(value));
    case ValueKind::Int64:
        return *static_cast<int64_t const*>(value);
    case ValueKind::Float:
        // The float constructor marks the scalar, so that it is later written with a float's
        // digits.
        return *static_cast<float const*>(value);
    case ValueKind::Double:
        return *static_cast<double const*>(value);
    case ValueKind::Text:
        return std::string_view(*static_cast<std::string const*>(value));
    case ValueKind::DateTime:
        // Assigned to the buffer first, as a view of the temporary string would dangle.
        return std::string_view(buffer = static_cast<DateTime const*>(value)->ToText());
    case ValueKind::TimeSpan:
        return std::string_view(buffer = static_cast<TimeSpan const*>(value)->ToText());
    case ValueKind::Enum:
        return LoadEnum(static_cast<EnumType const&>(type), value);
    case ValueKind::TextForm:
        return std::string_view(buffer = static_cast<TextFormType const&>(type).ToText(value));
    default:
        return {};
    }
}

// Needs no buffer; the parameter lets MapValueType call both overloads alike.
std::string_view KeyText(std::string const& key, std::string&) { return key; }

// Each call overwrites the buffer, so a visitor that keeps a key must copy it.
std::string_view KeyText(int64_t key, std::string& buffer) { return buffer = std::to_string(key); }

bool ReadKey(std::string_view text, std::string& key)
{
    key = text;
    return true;
}

// Different texts can name one key: "7", "+7" and "007" all give 7.
bool ReadKey(std::string_view text, int64_t& key) { return ParseNumber(text, key); }

template<typename T>
using MapByText = MapValueType<std::map<std::string, T>, std::string, T>;

// Each of these needs its declaration in the header as well. Being constant-initialised, they are
// ready before any dynamic initialisation runs.
constinit HolderType const ValueTypeOf<std::optional<bool>>::Type = OptionalValueType<bool>::Type;
constinit HolderType const ValueTypeOf<std::optional<int>>::Type = OptionalValueType<int>::Type;
constinit HolderType const ValueTypeOf<std::optional<int64_t>>::Type = OptionalValueType<int64_t>::Type;
constinit HolderType const ValueTypeOf<std::optional<float>>::Type = OptionalValueType<float>::Type;
constinit HolderType const ValueTypeOf<std::optional<double>>::Type = OptionalValueType<double>::Type;
constinit HolderType const ValueTypeOf<std::optional<std::string>>::Type = OptionalValueType<std::string>::Type;
constinit HolderType const ValueTypeOf<std::optional<DateTime>>::Type = OptionalValueType<DateTime>::Type;
constinit ListType const ValueTypeOf<std::vector<int>>::Type = ListValueType<int>::Type;
constinit ListType const ValueTypeOf<std::vector<int64_t>>::Type = ListValueType<int64_t>::Type;
constinit ListType const ValueTypeOf<std::vector<std::string>>::Type = ListValueType<std::string>::Type;
constinit MapType const ValueTypeOf<std::map<std::string, std::string>>::Type = MapByText<std::string>::Type;
constinit MapType const ValueTypeOf<std::map<std::string, int>>::Type = MapByText<int>::Type;

}
