// The member table of a type: written once beside the type, used for JSON, for members by name, for the fields and
// handlers that templates name, for settings by key and for the reset of static state.
//
//     // Player.h                                   #include "Core/Record.h"
//     struct Player : NotifiedObject {
//         std::string FirstName;
//         std::optional<DateTime> Birthday;
//         std::vector<Shot> Shots;
//         std::string const& GetStatus() const;
//         void SetStatus(std::string status);
//
//         static MemberTable const& Members();
//     };
//
//     // Player.cpp                                 #include "Core/MemberTable.h"
//     MemberTable const& Player::Members()
//     {
//         static auto const table = MemberTable::Of<Player>({
//             Field<&Player::FirstName>(),
//             Field<&Player::Birthday>().Json("birthday"),
//             Field<&Player::Shots>().LocalOnly(),
//             Property<&Player::GetStatus, &Player::SetStatus>("Status"),
//         });
//         return table;
//     }
//
// A line takes the name of its member; give it a string only where the name differs.
// Bases with a table of their own are named after the type, their members come first: MemberTable::Of<GameEvent,
// EventBase>({...}). Types of members: bool, int, int64_t, float, double, std::string, DateTime, TimeSpan, enumerations
// (Core/EnumNames.h), JsonValue, types with a text form (ToText and FromText, Core/ValueType.h), types with a member
// table, and any of these in std::optional, std::vector, std::shared_ptr, std::unique_ptr, and in maps with text,
// number or enumeration as key.
#pragma once

#include <bit>
#include <initializer_list>
#include <string_view>
#include <type_traits>

#include "Core/ValueType.h"
#include "Core/Variant.h"

namespace Lark {

template<typename T>
class Task;

// How a member with accessors is read and written.
struct PropertyAccess {
    void (*Get)(
        void const* object, void* context, void (*use)(void* context, void const* value)); // None: can't be read.
    void (*Set)(void* object, void* value); // Moves the value. None: can't be written.
    void* (*New)(); // A default value to be filled for Set.
    void (*Delete)(void* value);
};

struct HandlerAccess {
    ValueType const* Argument; // Null for a handler without one.
    void (*Call)(void* object, void* argument, Task<void>* work);
};

// One line of a table. The options can be chained: Field<&Team::Groups>().Json("groups").LocalOnly()
class Member {
public:
    enum class Sort : uint8_t { Field, Property, Handler, AfterReading, Reset };

    // For the functions at the end of this file. `owner` marks the type that a pointer to member was taken from.
    static Member OfField(Sort sort, void const* owner, std::string_view name, ValueType const* type, ptrdiff_t offset);
    static Member OfProperty(
        void const* owner, std::string_view name, ValueType const* type, PropertyAccess const* access);
    static Member OfHandler(Sort sort, void const* owner, std::string_view name, HandlerAccess const* access);
    static Member OfReset(void (*reset)());

    // The key in JSON, where it isn't the name.
    Member& Json(std::string_view key) { return _key = key, *this; }
    // Read from JSON, never written: an older key of the same field for instance.
    Member& WriteOnly() { return _canGet = false, *this; }
    // Left out of request bodies (JsonOptions::ForRequest).
    Member& LocalOnly() { return _isLocalOnly = true, *this; }
    // Neither read from JSON nor written, but found by name.
    Member& Ignored() { return _isIgnored = true, *this; }
    // An enumeration that is written by name; without this it is written as a number. Both are read.
    Member& AsText() { return _isText = true, *this; }
    // A reference that a template may leave out, because the code copes without it. All others are required.
    Member& Optional() { return _isOptional = true, *this; }

    std::string_view Name() const { return _name; }
    std::string_view Key() const { return _key; }
    Sort GetSort() const { return _sort; }
    ValueType const& Type() const { return *_type; } // Of fields and properties.
    bool CanGet() const { return _canGet && (!_property || _property->Get); }
    bool CanSet() const { return !_property || _property->Set; }
    bool IsLocalOnly() const { return _isLocalOnly; }
    bool IsInJson() const { return _sort <= Sort::Property && !_isIgnored && _type->Kind != ValueKind::Foreign; }
    bool IsText() const { return _isText; }
    bool IsOptional() const { return _isOptional; }

    // The address of the field in an object. Null for members with accessors.
    void* Place(void* object) const { return _property ? nullptr : static_cast<char*>(object) + _offset; }
    void const* Place(void const* object) const
    {
        return _property ? nullptr : static_cast<char const*>(object) + _offset;
    }

    // Passes the value of a field or property to `use` as a `void const*`.
    template<typename Fn>
    void Read(void const* object, Fn&& use) const
    {
        if (!_property)
            use(Place(object));
        else if (_property->Get)
            _property->Get(Owner(object), &use,
                [](void* context, void const* value) { (*static_cast<std::remove_reference_t<Fn>*>(context))(value); });
    }

    // Single values by text, number or bool. The rules of ConvertTo (Core/Reflection.h) hold. False: it can't be
    // converted or written.
    bool Set(void* object, Variant const& value) const;
    Variant Get(void const* object) const;

    PropertyAccess const* Property() const { return _property; }
    // What accessors and handlers are called on.
    void* Owner(void* object) const { return static_cast<char*>(object) + _offset; }
    void const* Owner(void const* object) const { return static_cast<char const*>(object) + _offset; }

    // Of handlers.
    ValueType const* Argument() const { return _handler->Argument; }
    // Calls the handler. Its argument is converted; false when that fails or is missing, then nothing was called.
    // If the handler returns a Task<>, it is stored in `work`.
    bool Call(void* object, Variant const& argument, Task<void>* work = nullptr) const;
    bool Call(void* object) const;

private:
    friend class MemberTable;
    Member(Sort sort, void const* ownerTag, std::string_view name, ValueType const* type);

    std::string_view _name;
    std::string_view _key;
    ValueType const* _type = nullptr;
    PropertyAccess const* _property = nullptr;
    HandlerAccess const* _handler = nullptr;
    void (*_reset)() = nullptr;
    void const* _ownerTag; // The type that a pointer to member was taken from.
    int32_t _offset = 0;
    Sort _sort;
    bool _canGet = true;
    bool _isLocalOnly = false;
    bool _isIgnored = false;
    bool _isText = false;
    bool _isOptional = false;
};

template<typename T>
inline constexpr char OwnerTag = 0;

class MemberTable {
public:
    template<typename T, typename... Bases>
    static MemberTable Of(std::initializer_list<Member> members)
    {
        return MemberTable(&OwnerTag<T>, {BaseTable{&Bases::Members(), OffsetOf<T, Bases>()}...}, members);
    }

    MemberTable(MemberTable const&) = delete; // Made once, in place.
    ~MemberTable();

    // A field or property by its exact name, a handler by its name; null when there is no such member.
    Member const* Find(std::string_view name) const;
    Member const* FindHandler(std::string_view name) const;

    // Finds a member by JSON key, ignoring case. `next` is the index to try first, and is advanced past the member
    // found.
    Member const* FindKey(std::string_view key, size_t& next) const;

    // All lines, those of the bases first: for (Member const& member : table)
    Member const* begin() const;
    Member const* end() const;

    // Calls the AfterReading callbacks, those of the bases first.
    void CallAfterReading(void* object) const;

    // Resets the type's static state, but not that of its bases.
    void ResetStatics() const;

private:
    struct BaseTable {
        MemberTable const* Table;
        int32_t Offset;
    };

    template<typename T, typename Base>
    static int32_t OffsetOf()
    {
        auto* const object = reinterpret_cast<T*>(uintptr_t(1) << 20); // Never read, only moved to the base.
        return int32_t(reinterpret_cast<char*>(static_cast<Base*>(object)) - reinterpret_cast<char*>(object));
    }

    MemberTable(void const* ownerTag, std::initializer_list<BaseTable> bases, std::initializer_list<Member> members);

    struct Lines;
    Lines* const _lines; // Owned. A raw pointer keeps the container headers out of this widely included file.
};

// ---- The lines of a table ----

template<typename>
struct MemberPointer;
template<typename C, typename T>
struct MemberPointer<T C::*> {
    using Class = C;
    using Value = T;
};
template<typename C, typename R>
struct MemberPointer<R (C::*)()> {
    using Class = C;
    using Value = std::remove_cvref_t<R>;
};
template<typename C, typename R>
struct MemberPointer<R (C::*)() const> {
    using Class = C;
    using Value = std::remove_cvref_t<R>;
};
template<typename C, typename R, typename A>
struct MemberPointer<R (C::*)(A)> {
    using Class = C;
    using Value = std::remove_cvref_t<A>;
};
template<typename C, typename R, typename A>
struct MemberPointer<R (C::*)(A) const> {
    using Class = C;
    using Value = std::remove_cvref_t<A>;
};

template<typename T, typename C>
ptrdiff_t FieldOffset(T C::* pointer)
{
    static_assert(sizeof(pointer) == sizeof(ptrdiff_t), "A pointer to a data member is expected to be an offset");
    return std::bit_cast<ptrdiff_t>(pointer);
}

// The last word of "... [Pointer = &Player::FirstName]", which is how the compiler describes the function below.
std::string_view LastNameIn(char const* signature);

template<auto Pointer>
std::string_view MemberName()
{
    return LastNameIn(__PRETTY_FUNCTION__);
}

// A plain field. Like a handler, it is called what the member is called unless it is given another name.
template<auto Pointer>
Member Field(std::string_view name = MemberName<Pointer>())
{
    using Traits = MemberPointer<decltype(Pointer)>;
    return Member::OfField(Member::Sort::Field, &OwnerTag<typename Traits::Class>, name, TypeOf<typename Traits::Value>,
        FieldOffset(Pointer));
}

template<typename T>
struct NewValue {
    static void* New() { return new T(); }
    static void Delete(void* value) { delete static_cast<T*>(value); }
};

template<auto Getter, auto Setter>
struct PropertyThunks {
    static constexpr bool HasGetter = !std::is_null_pointer_v<decltype(Getter)>;
    static constexpr bool HasSetter = !std::is_null_pointer_v<decltype(Setter)>;
    using Traits = MemberPointer<std::conditional_t<HasGetter, decltype(Getter), decltype(Setter)>>;
    using Class = typename Traits::Class;
    using Value = typename Traits::Value;

    static void Get(void const* object, void* context, void (*use)(void*, void const*))
    {
        auto&& value = (const_cast<Class*>(static_cast<Class const*>(object))->*Getter)();
        use(context, &value);
    }
    static void Set(void* object, void* value)
    {
        (static_cast<Class*>(object)->*Setter)(std::move(*static_cast<Value*>(value)));
    }

    static constexpr auto GetOrNone()
    {
        if constexpr (HasGetter)
            return &Get;
        else
            return nullptr;
    }
    static constexpr auto SetOrNone()
    {
        if constexpr (HasSetter)
            return &Set;
        else
            return nullptr;
    }
    static constexpr PropertyAccess Access{GetOrNone(), SetOrNone(), NewValue<Value>::New, NewValue<Value>::Delete};
};

// A member with accessors, for setters that normalise and notify: Property<&Player::GetStatus,
// &Player::SetStatus>("Status"). Without a setter it is only read, with nullptr for the getter it is only written. A
// plain field can be a property too.
template<auto Getter, auto Setter = nullptr>
Member Property(std::string_view name = MemberName<Getter>())
{
    if constexpr (std::is_member_object_pointer_v<decltype(Getter)>) {
        using Traits = MemberPointer<decltype(Getter)>;
        return Member::OfField(Member::Sort::Property, &OwnerTag<typename Traits::Class>, name,
            TypeOf<typename Traits::Value>, FieldOffset(Getter));
    } else {
        using Thunks = PropertyThunks<Getter, Setter>;
        return Member::OfProperty(
            &OwnerTag<typename Thunks::Class>, name, TypeOf<typename Thunks::Value>, &Thunks::Access);
    }
}

template<typename Call>
void CallHandler(Call const& call, Task<void>* work)
{
    if constexpr (std::is_same_v<decltype(call()), Task<void>>) {
        auto const started = call();
        if (work)
            *work = started;
    } else {
        call();
    }
}

template<typename>
struct HandlerTraits;
template<typename C, typename R>
struct HandlerTraits<R (C::*)()> {
    using Class = C;
    static constexpr ValueType const* Argument = nullptr;
    template<auto Function>
    static void Call(void* object, void*, Task<void>* work)
    {
        CallHandler([&] { return (static_cast<C*>(object)->*Function)(); }, work);
    }
};
template<typename C, typename R, typename A>
struct HandlerTraits<R (C::*)(A)> {
    using Class = C;
    static constexpr ValueType const* Argument = TypeOf<std::remove_cvref_t<A>>;
    template<auto Function>
    static void Call(void* object, void* argument, Task<void>* work)
    {
        auto& value = *static_cast<std::remove_cvref_t<A>*>(argument);
        CallHandler([&] { return (static_cast<C*>(object)->*Function)(value); }, work);
    }
};

template<auto Function>
inline constexpr HandlerAccess HandlerOf{
    HandlerTraits<decltype(Function)>::Argument, HandlerTraits<decltype(Function)>::template Call<Function>};

// What a template can bind an event to: no argument, or a text, an int, an int64_t, a float, a double, a bool or an
// enumeration. A button is busy until the Task<> that its handler returns has ended; other results are dropped.
template<auto Function>
Member Handler(std::string_view name = MemberName<Function>())
{
    return Member::OfHandler(Member::Sort::Handler, &OwnerTag<typename HandlerTraits<decltype(Function)>::Class>, name,
        &HandlerOf<Function>);
}

// A callback that runs after an object has been read from JSON.
template<auto Function>
Member AfterReading()
{
    return Member::OfHandler(Member::Sort::AfterReading, &OwnerTag<typename HandlerTraits<decltype(Function)>::Class>,
        {}, &HandlerOf<Function>);
}

// A static function that resets the type's static state.
template<auto Function>
Member Reset()
{
    return Member::OfReset(Function);
}

}
