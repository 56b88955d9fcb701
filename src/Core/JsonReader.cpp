// The only file that sees the JSON parser. Its events go straight into the fields, no tree is built in between.
#include "Core/Json.h"

#include <charconv>
#include <vector>

#include <boost/json/basic_parser_impl.hpp>

#include "Core/EnumNames.h"
#include "Core/JsonValue.h"
#include "Core/Log.h"
#include "Core/MemberTable.h"
#include "Core/TolerantJson.h"

namespace Lark {

namespace {

constexpr size_t MaxDepth = 128;

using boost::json::error_code;
using Text = boost::json::string_view;

}

// Receives the events. Every open object, list and map has a frame; `Slot` is where the next value goes.
class JsonReader {
public:
    static constexpr size_t max_object_size = size_t(-1);
    static constexpr size_t max_array_size = 100'000; // An item of a few letters can become a record of kilobytes.
    static constexpr size_t max_key_size = size_t(-1);
    static constexpr size_t max_string_size = size_t(-1);

    JsonReader(ValueType const& type, void* value, bool isTolerant) : _root{&type, value}, _isTolerant(isTolerant)
    {
        _frames.reserve(16);
    }
    JsonReader(JsonReader const&) = delete;
    ~JsonReader()
    {
        for (auto& frame : _frames)
            Discard(frame);
    }

    std::string const& Problem() const { return _problem; }

    bool on_document_begin(error_code&) { return true; }
    bool on_document_end(error_code&) { return true; }
    bool on_object_begin(error_code& error) { return Begin(/*isObject=*/true, error); }
    bool on_object_end(size_t, error_code&) { return End(); }
    bool on_array_begin(error_code& error) { return Begin(/*isObject=*/false, error); }
    bool on_array_end(size_t, error_code&) { return End(); }

    bool on_key_part(Text text, size_t, error_code&) { return Keep(text); }
    bool on_key(Text text, size_t, error_code& error)
    {
        if (_skipped)
            return true;
        auto const key = Whole(text);
        auto& frame = _frames.back();
        if (frame.Table)
            frame.Current = frame.Table->FindKey(key, frame.Next);
        else if (frame.Type->Kind == ValueKind::Json)
            frame.Entry = &static_cast<JsonValue*>(frame.Value)->Append(key);
        else if (frame.Entry = static_cast<MapType const*>(frame.Type)->Insert(frame.Value, key);
            !frame.Entry && !Forgive("has a key of the wrong type"))
            return Fail("has a key of the wrong type", error);
        _kept.clear();
        return true;
    }

    bool on_string_part(Text text, size_t, error_code&) { return Keep(text); }
    bool on_string(Text text, size_t, error_code& error)
    {
        bool const isTaken = Take(Whole(text), error);
        _kept.clear();
        return isTaken;
    }

    bool on_number_part(Text text, error_code&) { return Keep(text); }
    bool on_int64(int64_t value, Text, error_code& error)
    {
        _kept.clear();
        return Take(value, error);
    }
    bool on_uint64(uint64_t value, Text, error_code& error)
    {
        _kept.clear();
        return Take(double(value), error); // Beyond the range of our integers.
    }
    bool on_double(double value, Text text, error_code& error)
    {
        // The parser's own conversion can miss the nearest number by a bit.
        auto const digits = Whole(text);
        std::from_chars(digits.data(), digits.data() + digits.size(), value);
        _kept.clear();
        return Take(value, error);
    }
    bool on_bool(bool value, error_code& error) { return Take(value, error); }
    bool on_null(error_code& error) { return Take({}, error); }
    bool on_comment_part(Text, error_code&) { return true; }
    bool on_comment(Text, error_code&) { return true; }

private:
    struct Slot {
        ValueType const* Type = nullptr; // None: the value is skipped.
        void* Place = nullptr;
    };

    struct Frame {
        ValueType const* Type;
        void* Value;
        MemberTable const* Table = nullptr; // Of objects.
        size_t Next = 0; // The member that probably comes next.
        Member const* Current = nullptr;
        void* Copy = nullptr; // The value of a member with a setter, until it is complete.
        void* Entry = nullptr; // Where the value of the last key goes, in maps and JsonValue.
        int Count = 0; // Items of a list.
    };

    bool Keep(Text text)
    {
        _kept.append(text.data(), text.size());
        return true;
    }

    // The last part of a text, with the parts before it.
    std::string_view Whole(Text text)
    {
        if (_kept.empty())
            return {text.data(), text.size()};
        Keep(text);
        return _kept;
    }

    Slot Next()
    {
        if (_frames.empty())
            return _root;
        auto& frame = _frames.back();
        if (frame.Table) {
            auto const* const member = frame.Current;
            if (!member || !member->CanSet())
                return {};
            if (!member->Property())
                return {&member->Type(), member->Place(frame.Value)};
            frame.Copy = member->Property()->New();
            return {&member->Type(), frame.Copy};
        }
        switch (frame.Type->Kind) {
        case ValueKind::List: {
            auto const& type = static_cast<ListType const&>(*frame.Type);
            ++frame.Count;
            return {type.Item, type.Append(frame.Value)};
        }
        case ValueKind::Map:
            if (!frame.Entry)
                return {};
            return {static_cast<MapType const&>(*frame.Type).Item, frame.Entry};
        default:
            if (frame.Entry)
                return {TypeOf<JsonValue>, frame.Entry};
            ++frame.Count;
            return {TypeOf<JsonValue>, &static_cast<JsonValue*>(frame.Value)->Add({})};
        }
    }

    // The value that Next() gave a place is complete.
    void Finish()
    {
        if (_frames.empty() || !_frames.back().Copy)
            return;
        auto& frame = _frames.back();
        frame.Current->Property()->Set(frame.Current->Owner(frame.Value), frame.Copy);
        Discard(frame);
    }

    static void Discard(Frame& frame)
    {
        if (frame.Copy)
            frame.Current->Property()->Delete(std::exchange(frame.Copy, nullptr));
    }

    // Goes through optionals and pointers to the value itself, which they create.
    static bool Unwrap(Slot& slot)
    {
        while (slot.Type->Kind == ValueKind::Optional || slot.Type->Kind == ValueKind::Pointer) {
            auto const& holder = static_cast<HolderType const&>(*slot.Type);
            slot = {holder.Item, holder.Fill(slot.Place)};
            if (!slot.Place)
                return false;
        }
        return true;
    }

    // Everything else understands an empty text as null.
    static bool TakesEmptyText(ValueType const& type)
    {
        if (type.Kind != ValueKind::Enum)
            return type.Kind == ValueKind::Text || type.Kind == ValueKind::Json;
        auto const& enumeration = static_cast<EnumType const&>(type);
        return enumeration.Names && enumeration.Names().Find("");
    }

    bool Take(Scalar const& scalar, error_code& error)
    {
        if (_skipped)
            return true;
        auto slot = Next();
        if (!slot.Type)
            return true;

        auto const* type = slot.Type;
        while (type->Kind == ValueKind::Optional || type->Kind == ValueKind::Pointer)
            type = static_cast<HolderType const*>(type)->Item;
        bool const isEmpty = scalar.Type == Scalar::Kind::Text && scalar.Text.empty();
        if (scalar.Type == Scalar::Kind::None || (isEmpty && !TakesEmptyText(*type))) {
            if (!_frames.empty())
                Discard(_frames.back());
            return true;
        }
        auto const whole = slot;
        if (!Unwrap(slot))
            return Fail("can't be created", error);
        if (type->Kind == ValueKind::Json)
            Store(scalar, *static_cast<JsonValue*>(slot.Place));
        else if (!StoreScalar(*type, slot.Place, scalar, Conversion::Json))
            return LeaveOut(whole) || Fail("has the wrong type", error);
        Finish();
        return true;
    }

    static void Store(Scalar const& scalar, JsonValue& value)
    {
        switch (scalar.Type) {
        case Scalar::Kind::None:
            break;
        case Scalar::Kind::Bool:
            value = scalar.Integer != 0;
            break;
        case Scalar::Kind::Integer:
            value = scalar.Integer;
            break;
        case Scalar::Kind::Real:
            value = scalar.Real;
            break;
        case Scalar::Kind::Text:
            value = scalar.Text;
            break;
        }
    }

    bool Begin(bool isObject, error_code& error)
    {
        auto slot = _skipped ? Slot() : Next();
        if (!slot.Type) {
            ++_skipped;
            return true;
        }
        auto const whole = slot;
        if (!Unwrap(slot))
            return Fail("can't be created", error);
        auto const kind = slot.Type->Kind;
        bool const fits = kind == ValueKind::Json
            || (isObject ? kind == ValueKind::Object || kind == ValueKind::Map : kind == ValueKind::List);
        if (!fits) {
            ++_skipped;
            return LeaveOut(whole) || Fail("has the wrong type", error);
        }

        Frame frame{slot.Type, slot.Place};
        switch (kind) {
        case ValueKind::Object:
            frame.Table = &static_cast<ObjectType const&>(*slot.Type).Members();
            break;
        case ValueKind::List:
            static_cast<ListType const&>(*slot.Type).Clear(slot.Place);
            break;
        case ValueKind::Map:
            static_cast<MapType const&>(*slot.Type).Clear(slot.Place);
            break;
        default:
            *static_cast<JsonValue*>(slot.Place) = isObject ? JsonValue::Object() : JsonValue::List();
        }
        _frames.push_back(frame);
        return true;
    }

    bool End()
    {
        if (_skipped) {
            --_skipped;
            return true;
        }
        auto const frame = _frames.back();
        if (frame.Table)
            frame.Table->CallAfterReading(frame.Value);
        _frames.pop_back();
        Finish();
        return true;
    }

    // The members of the root itself have to be right.
    bool Forgive(std::string_view what)
    {
        if (!_isTolerant || _frames.size() < 2)
            return false;
        if (_problem.empty())
            Describe(what);
        return true;
    }

    // The value becomes null, or what its type has for it.
    bool LeaveOut(Slot const& slot)
    {
        if (!Forgive("has the wrong type"))
            return false;
        if (slot.Type->Kind == ValueKind::Optional || slot.Type->Kind == ValueKind::Pointer)
            static_cast<HolderType const&>(*slot.Type).Clear(slot.Place);
        Discard(_frames.back());
        return true;
    }

    bool Fail(std::string_view what, error_code& error)
    {
        _problem.clear();
        Describe(what);
        error = boost::json::error::incomplete;
        return false;
    }

    // Names the place of the problem, never the value: it may be a secret.
    void Describe(std::string_view what)
    {
        for (auto const& frame : _frames) {
            if (frame.Table && frame.Current) {
                _problem += _problem.empty() ? "" : ".";
                _problem += frame.Current->Key();
            } else if (frame.Count) {
                _problem += "[" + std::to_string(frame.Count - 1) + "]";
            }
        }
        _problem = (_problem.empty() ? "The value" : _problem) + " " + std::string(what);
    }

    Slot const _root;
    bool const _isTolerant;
    std::vector<Frame> _frames;
    int _skipped = 0; // Open objects and lists that nobody wants.
    std::string _kept; // The parts of a text that came in pieces.
    std::string _problem;
};

static ErrorPtr Read(std::string_view text, ValueType const& type, void* value, bool isTolerant)
{
    if (text.starts_with("\xEF\xBB\xBF"))
        text.remove_prefix(3);

    boost::json::parse_options options;
    options.max_depth = MaxDepth;
    boost::json::basic_parser<JsonReader> parser(options, type, value, isTolerant);
    error_code error;
    size_t const count = parser.write_some(false, text.data(), text.size(), error);
    if (!error && count < text.size() && text.find_first_not_of(" \t\r\n", count) != std::string_view::npos)
        error = boost::json::error::extra_data;
    auto const& problem = parser.handler().Problem();
    if (!error) {
        if (!problem.empty())
            Log::Warning("Left out of JSON: " + problem);
        return nullptr;
    }
    return Error::Make(
        "Invalid JSON: " + (problem.empty() ? error.message() + " at character " + std::to_string(count) : problem),
        ErrorCode::Parsing, -1, -1, ErrorSeverity::Error, "Json");
}

ErrorPtr Json::Read(std::string_view text, ValueType const& type, void* value)
{
    return Lark::Read(text, type, value, /*isTolerant=*/false);
}

ErrorPtr Json::ReadWhatFits(std::string_view text, ValueType const& type, void* value)
{
    return Lark::Read(text, type, value, /*isTolerant=*/true);
}

}
