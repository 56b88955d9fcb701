#include "Core/Json.h"

#include <charconv>
#include <cmath>

#include "Core/DateTime.h"
#include "Core/EnumNames.h"
#include "Core/JsonValue.h"
#include "Core/MemberTable.h"

namespace Lark {

namespace {

// What the reader takes too. A cycle of shared objects ends here.
constexpr int MaxDepth = 128;

// The length of the UTF-8 sequence at the start of the text, 0 when it is none.
size_t SequenceLength(std::string_view text)
{
    auto const byte = [&](size_t index) { return index < text.size() ? uint8_t(text[index]) : 0; };
    auto const follows = [&](size_t index) { return (byte(index) & 0xC0) == 0x80; };
    uint8_t const first = byte(0);
    if (first >= 0xC2 && first <= 0xDF)
        return follows(1) ? 2 : 0;
    if (first >= 0xE0 && first <= 0xEF) {
        bool const isValid =
            follows(1) && follows(2) && !(first == 0xE0 && byte(1) < 0xA0) && !(first == 0xED && byte(1) >= 0xA0);
        return isValid ? 3 : 0;
    }
    if (first >= 0xF0 && first <= 0xF4) {
        bool const isValid = follows(1) && follows(2) && follows(3) && !(first == 0xF0 && byte(1) < 0x90)
            && !(first == 0xF4 && byte(1) >= 0x90);
        return isValid ? 4 : 0;
    }
    return 0;
}

class Writer {
public:
    Writer(JsonOptions const& options) : _options(options) {}

    bool Write(ValueType const& type, void const* value, bool isText = false)
    {
        switch (type.Kind) {
        case ValueKind::Bool:
            _text += *static_cast<bool const*>(value) ? "true" : "false";
            return true;
        case ValueKind::Int32:
            WriteInteger(*static_cast<int32_t const*>(value));
            return true;
        case ValueKind::Int64:
            WriteInteger(*static_cast<int64_t const*>(value));
            return true;
        case ValueKind::Float:
            WriteReal(*static_cast<float const*>(value));
            return true;
        case ValueKind::Double:
            WriteReal(*static_cast<double const*>(value));
            return true;
        case ValueKind::Text:
            WriteText(*static_cast<std::string const*>(value));
            return true;
        case ValueKind::DateTime:
            WriteText(static_cast<DateTime const*>(value)->ToText());
            return true;
        case ValueKind::TimeSpan:
            WriteText(static_cast<TimeSpan const*>(value)->ToText());
            return true;
        case ValueKind::TextForm:
            WriteText(static_cast<TextFormType const&>(type).ToText(value));
            return true;
        case ValueKind::Enum: {
            auto const& enumeration = static_cast<EnumType const&>(type);
            int64_t const number = LoadEnum(enumeration, value);
            if (auto const name = isText && enumeration.Names ? enumeration.Names().NameOf(number) : std::nullopt)
                WriteText(*name);
            else
                WriteInteger(number);
            return true;
        }
        case ValueKind::Optional:
        case ValueKind::Pointer: {
            auto const& holder = static_cast<HolderType const&>(type);
            auto const* const content = holder.Get(value);
            if (content)
                return Write(*holder.Item, content, isText);
            _text += "null";
            return true;
        }
        default:
            break;
        }

        if (++_depth > MaxDepth)
            return false;
        bool isWritten = false;
        switch (type.Kind) {
        case ValueKind::Object:
            isWritten = WriteObject(static_cast<ObjectType const&>(type).Members(), value);
            break;
        case ValueKind::List:
            isWritten = WriteList(static_cast<ListType const&>(type), value, isText);
            break;
        case ValueKind::Map:
            isWritten = WriteMap(static_cast<MapType const&>(type), value, isText);
            break;
        default:
            isWritten = WriteJson(*static_cast<JsonValue const*>(value));
            break;
        }
        --_depth;
        return isWritten;
    }

    std::string Take() { return std::move(_text); }

private:
    void Open(char bracket)
    {
        _text += bracket;
        _isFirst = true;
    }

    // The line or comma before an item.
    void Separate()
    {
        if (!_isFirst)
            _text += ',';
        _isFirst = false;
        if (_options.IsIndented)
            BreakLine(_depth);
    }

    void Close(char bracket)
    {
        if (!_isFirst && _options.IsIndented)
            BreakLine(_depth - 1);
        _text += bracket;
        _isFirst = false;
    }

    void BreakLine(int depth) { _text.append("\n").append(size_t(2 * depth), ' '); }

    void WriteKey(std::string_view key)
    {
        Separate();
        WriteText(key);
        EndKey();
    }

    void EndKey()
    {
        _text += ':';
        if (_options.IsIndented)
            _text += ' ';
    }

    bool WriteObject(MemberTable const& table, void const* object)
    {
        Open('{');
        bool isWritten = true;
        auto const write = [&](Member const& member) {
            if (!member.IsInJson() || !member.CanGet() || (_options.ForRequest && member.IsLocalOnly()))
                return;
            member.Read(object, [&](void const* value) {
                if (IsSkipped(member.Type(), value))
                    return;
                Separate();
                _text += '"'; // Names in the code need no escapes.
                _text += _options.ByName ? member.Name() : member.Key();
                _text += '"';
                EndKey();
                isWritten = isWritten && Write(member.Type(), value, member.IsText());
            });
        };
        for (auto const& member : table) {
            if (!_options.ForRequest || member.GetSort() == Member::Sort::Property)
                write(member);
        }
        for (auto const& member : table) {
            if (_options.ForRequest && member.GetSort() == Member::Sort::Field)
                write(member);
        }
        Close('}');
        return isWritten;
    }

    bool IsSkipped(ValueType const& type, void const* value) const
    {
        if (!_options.SkipNulls && !_options.SkipDefaults)
            return false;
        switch (type.Kind) {
        case ValueKind::Optional:
        case ValueKind::Pointer:
            return !static_cast<HolderType const&>(type).Get(value);
        case ValueKind::Json:
            return static_cast<JsonValue const*>(value)->IsNull();
        default:
            break;
        }
        if (!_options.SkipDefaults)
            return false;
        switch (type.Kind) {
        case ValueKind::Bool:
            return !*static_cast<bool const*>(value);
        case ValueKind::Int32:
            return *static_cast<int32_t const*>(value) == 0;
        case ValueKind::Int64:
            return *static_cast<int64_t const*>(value) == 0;
        case ValueKind::Float:
            return *static_cast<float const*>(value) == 0;
        case ValueKind::Double:
            return *static_cast<double const*>(value) == 0;
        case ValueKind::Text:
            return static_cast<std::string const*>(value)->empty();
        case ValueKind::DateTime:
            return static_cast<DateTime const*>(value)->IsDefault();
        case ValueKind::TimeSpan:
            return static_cast<TimeSpan const*>(value)->Ticks() == 0;
        case ValueKind::Enum:
            return LoadEnum(static_cast<EnumType const&>(type), value) == 0;
        case ValueKind::List:
            return static_cast<ListType const&>(type).Count(value) == 0;
        case ValueKind::Map:
            return static_cast<MapType const&>(type).Count(value) == 0;
        default:
            return false;
        }
    }

    bool WriteList(ListType const& type, void const* list, bool isText)
    {
        Open('[');
        size_t const count = type.Count(list);
        for (size_t i = 0; i < count; ++i) {
            Separate();
            if (!Write(*type.Item, type.At(list, i), isText))
                return false;
        }
        Close(']');
        return true;
    }

    bool WriteMap(MapType const& type, void const* map, bool isText)
    {
        Open('{');
        bool isWritten = true;
        auto visit = [&](std::string_view key, void const* value) {
            WriteKey(key);
            isWritten = isWritten && Write(*type.Item, value, isText);
        };
        type.ForEach(map, &visit, [](void* context, std::string_view key, void const* value) {
            (*static_cast<decltype(visit)*>(context))(key, value);
        });
        Close('}');
        return isWritten;
    }

    bool WriteJson(JsonValue const& value)
    {
        if (value.IsObject()) {
            Open('{');
            for (auto const& member : value.Members()) {
                WriteKey(member.Key);
                if (!Write(*TypeOf<JsonValue>, &member.Value))
                    return false;
            }
            Close('}');
        } else if (value.IsList()) {
            Open('[');
            for (auto const& item : value.Items()) {
                Separate();
                if (!Write(*TypeOf<JsonValue>, &item))
                    return false;
            }
            Close(']');
        } else if (value.IsText()) {
            WriteText(value.AsText());
        } else if (value.IsInteger()) {
            WriteInteger(value.AsInt64());
        } else if (value.IsNumber()) {
            WriteReal(value.AsDouble());
        } else {
            _text += value.IsNull() ? "null" : value.AsBool() ? "true" : "false";
        }
        return true;
    }

    void WriteInteger(int64_t value)
    {
        char digits[24];
        auto const [end, error] = std::to_chars(digits, digits + sizeof(digits), value);
        _text.append(digits, size_t(end - digits));
    }

    template<typename T>
    void WriteReal(T value)
    {
        if (!std::isfinite(value)) {
            WriteText(NumberText(value)); // JSON has no numbers for these. Reading understands the text.
            return;
        }
        auto const text = NumberText(value);
        _text += text;
        if (text.find_first_of(".E") == std::string::npos)
            _text += ".0"; // So that it stays a real number for whoever reads it.
    }

    void WriteText(std::string_view text)
    {
        _text += '"';
        size_t start = 0;
        auto const replace = [&](size_t at, std::string_view replacement) {
            _text.append(text.substr(start, at - start)).append(replacement);
            start = at + 1;
        };
        for (size_t i = 0; i < text.size(); ++i) {
            auto const character = uint8_t(text[i]);
            if (character >= 0x20 && character < 0x80 && character != '"' && character != '\\')
                continue;
            if (character >= 0x80) {
                // Half characters would make the whole text unreadable.
                if (size_t const length = SequenceLength(text.substr(i)))
                    i += length - 1;
                else
                    replace(i, "\xEF\xBF\xBD");
            } else if (character == '"') {
                replace(i, "\\\"");
            } else if (character == '\\') {
                replace(i, "\\\\");
            } else if (character == '\n') {
                replace(i, "\\n");
            } else if (character == '\r') {
                replace(i, "\\r");
            } else if (character == '\t') {
                replace(i, "\\t");
            } else if (character < 0x20) {
                char const digits[] = "0123456789abcdef";
                char const escape[] = {'\\', 'u', '0', '0', digits[character >> 4], digits[character & 15]};
                replace(i, {escape, sizeof(escape)});
            }
        }
        _text.append(text.substr(start));
        _text += '"';
    }

    JsonOptions const& _options;
    std::string _text;
    int _depth = 0;
    bool _isFirst = true;
};

}

std::string Json::Write(ValueType const& type, void const* value, JsonOptions const& options)
{
    Writer writer(options);
    return writer.Write(type, value) ? writer.Take() : std::string();
}

}
