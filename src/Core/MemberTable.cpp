/*
 * Builds the list of members behind a table, searches it, and moves values in and out of objects
 * by type description. The constructor takes over the lines of the bases, shifted to where each
 * base lies in the object, then adds the type's own and indexes the finished list by name, by
 * handler and by JSON key. Set and Call turn a Variant into a scalar and store that in typed
 * memory; Get goes the opposite way. The list doesn't change after construction, so pointers to
 * members stay valid as long as the table lives.
 */
#include "Core/MemberTable.h"

#include <cstdio>
#include <cstdlib>
#include <vector>

#include "Core/EnumNames.h"

namespace Lark {

namespace {

char ToLower(char character)
{
    return character >= 'A' && character <= 'Z' ? char(character + ('a' - 'A')) : character;
}

bool EqualIgnoringCase(std::string_view left, std::string_view right)
{
    if (left.size() != right.size())
        return false;
    for (size_t i = 0; i < left.size(); ++i) {
        if (ToLower(left[i]) != ToLower(right[i]))
            return false;
    }
    return true;
}

// Setting the bit 0x20 gives 'A' and 'a' the same hash, which the search that ignores case relies
// on. It also merges pairs such as '[' and '{', which costs no more than an extra comparison. The
// last step mixes high bits into the low ones, because Index masks the high ones away.
size_t Hash(std::string_view text)
{
    uint32_t hash = 2166136261;
    for (char const character : text)
        hash = (hash ^ uint8_t(character | 0x20)) * 16777619; // The same for both cases.
    return hash ^ (hash >> 15);
}

// A value of any type that a handler can take.
struct ArgumentValue {
    // All three share one address, so Place can hand out that of Integer for every kind but text.
    union {
        bool Bool;
        int64_t Integer = 0;
        double Real;
    };
    std::string Text;

    void* Place(ValueType const& type) { return type.Kind == ValueKind::Text ? static_cast<void*>(&Text) : &Integer; }
};

// Unwraps std::optional only. Other containers come back as they are and then fail the IsScalar
// checks of the callers.
ValueType const& WithoutHolder(ValueType const& type)
{
    return type.Kind == ValueKind::Optional ? *static_cast<HolderType const&>(type).Item : type;
}

}

Member::Member(Sort sort, void const* ownerTag, std::string_view name, ValueType const* type)
    : _name(name), _key(name), _type(type), _ownerTag(ownerTag), _sort(sort)
{
}

Member Member::OfField(Sort sort, void const* owner, std::string_view name, ValueType const* type, ptrdiff_t offset)
{
    Member member(sort, owner, name, type);
    member._offset = int32_t(offset);
    return member;
}

Member Member::OfProperty(void const* owner, std::string_view name, ValueType const* type, PropertyAccess const* access)
{
    Member member(Sort::Property, owner, name, type);
    member._property = access;
    return member;
}

Member Member::OfHandler(Sort sort, void const* owner, std::string_view name, HandlerAccess const* access)
{
    Member member(sort, owner, name, nullptr);
    member._handler = access;
    return member;
}

// Without an owner tag the line passes the owner check in the constructor of the table.
Member Member::OfReset(void (*reset)())
{
    Member member(Sort::Reset, nullptr, {}, nullptr);
    member._reset = reset;
    return member;
}

// For fields and properties only, as handlers have no type. A property is converted into a
// temporary value first, so its setter isn't called when the conversion fails.
bool Member::Set(void* object, Variant const& value) const
{
    auto const& type = WithoutHolder(*_type);
    if (!CanSet() || !type.IsScalar())
        return false;

    auto const store = [&](void* place) {
        auto const scalar = ToScalar(value);
        if (_type->Kind != ValueKind::Optional)
            return StoreScalar(type, place, scalar);
        auto const& holder = static_cast<HolderType const&>(*_type);
        // An empty value clears the optional and counts as success.
        if (scalar.Type == Scalar::Kind::None)
            return holder.Clear(place), true;
        // Fill has to provide a value before the conversion can write to it. If that fails, an
        // optional that was empty must not be left holding a value.
        bool const wasEmpty = !holder.Get(place);
        if (StoreScalar(type, holder.Fill(place), scalar))
            return true;
        if (wasEmpty)
            holder.Clear(place);
        return false;
    };
    if (!_property)
        return store(Place(object));

    // The setter moves from the copy but doesn't take it over, so it is deleted here on both ways
    // out.
    std::unique_ptr<void, void (*)(void*)> const copy(_property->New(), _property->Delete);
    if (!store(copy.get()))
        return false;
    _property->Set(Owner(object), copy.get());
    return true;
}

// The result stays empty when there is no getter, when an optional holds nothing, or when the type
// isn't a single value.
Variant Member::Get(void const* object) const
{
    Variant result;
    Read(object, [&](void const* value) {
        if (_type->Kind == ValueKind::Optional)
            value = static_cast<HolderType const&>(*_type).Get(value);
        auto const& type = WithoutHolder(*_type);
        if (!value || !type.IsScalar())
            return;
        std::string buffer;
        auto const scalar = LoadScalar(type, value, buffer);
        switch (scalar.Type) {
        case Scalar::Kind::None:
            break;
        case Scalar::Kind::Bool:
            result = scalar.Integer != 0;
            break;
        case Scalar::Kind::Integer:
            // Only Int64 keeps its full width; other integers and enumerations come out as int.
            if (type.Kind == ValueKind::Int64)
                result = scalar.Integer;
            else
                result = int(scalar.Integer);
            break;
        case Scalar::Kind::Real:
            result = scalar.Real;
            break;
        case Scalar::Kind::Text:
            result = std::string(scalar.Text);
            break;
        }
    });
    return result;
}

// A handler without an argument gets null and ignores what was passed. Types with a text form are
// refused, because ArgumentValue has no room for an object of such a type.
bool Member::Call(void* object, Variant const& argument, Task<void>* work) const
{
    ArgumentValue converted;
    void* place = nullptr;
    if (auto const* const type = _handler->Argument) {
        place = converted.Place(*type);
        if (!type->IsScalar() || type->Kind == ValueKind::TextForm || std::holds_alternative<std::monostate>(argument)
            || !StoreScalar(*type, place, ToScalar(argument)))
            return false;
    }
    _handler->Call(Owner(object), place, work);
    return true;
}

bool Member::Call(void* object) const { return Call(object, {}); }

namespace {

// Finds members by text.
class Index {
public:
    // Open addressing: a member whose slot is taken goes to the next free one. Of two members with
    // the same text, the earlier is met first, so one of a base wins over one of the type itself.
    void Build(
        std::vector<Member> const& members, std::string_view (Member::*text)() const, bool (*isPart)(Member const&))
    {
        // The size is a power of two, so that size - 1 works as a mask, and at least twice the
        // number of members: 5 members get 16 slots. At least half stay free, which is what ends
        // the loop in Find.
        size_t size = 8;
        while (size < members.size() * 2)
            size *= 2;
        _slots.assign(size, 0);
        for (size_t i = 0; i < members.size(); ++i) {
            if (!isPart(members[i]))
                continue;
            size_t slot = Hash((members[i].*text)()) & (size - 1);
            while (_slots[slot])
                slot = (slot + 1) & (size - 1);
            _slots[slot] = uint16_t(i + 1);
        }
    }

    // Needs the list and the text function that Build was given. An exact match wins even if a
    // similar one comes before it, so the search goes on to a free slot before it settles for the
    // similar one.
    Member const* Find(std::vector<Member> const& members, std::string_view (Member::*text)() const,
        std::string_view wanted, bool ignoreCase) const
    {
        Member const* similar = nullptr;
        size_t const mask = _slots.size() - 1;
        for (size_t slot = Hash(wanted) & mask; _slots[slot]; slot = (slot + 1) & mask) {
            auto const& member = members[_slots[slot] - 1];
            auto const candidate = (member.*text)();
            if (candidate == wanted)
                return &member;
            if (ignoreCase && !similar && EqualIgnoringCase(candidate, wanted))
                similar = &member;
        }
        return similar;
    }

private:
    std::vector<uint16_t> _slots; // Position + 1 in the table; 0 is free.
};

}

struct MemberTable::Lines {
    std::vector<Member> Members;
    size_t OwnStart = 0; // Where those of the bases end.
    Index Names;
    Index Handlers;
    Index Keys;
};

MemberTable::MemberTable(
    void const* ownerTag, std::initializer_list<BaseTable> bases, std::initializer_list<Member> members)
    : _lines(new Lines)
{
    auto& all = _lines->Members;
    for (auto const& base : bases) {
        // A copy, since the table of the base must keep its own offsets. They add up over levels:
        // a member at 8 in a base that lies at 16 ends up at 24.
        for (Member member : *base.Table) {
            member._offset += base.Offset;
            all.push_back(member);
        }
    }
    _lines->OwnStart = all.size();
    for (auto const& member : members) {
        if (member._ownerTag && member._ownerTag != ownerTag) {
            // Its offset counts from the base, which may lie anywhere in the object.
            std::fprintf(stderr, "The member \"%s\" belongs to a base type: list it in the table of the base.\n",
                std::string(member._name).c_str());
            std::abort();
        }
        all.push_back(member);
    }
    // Relies on Field and Property being the first two values of Sort.
    _lines->Names.Build(
        all, &Member::Name, [](Member const& member) { return member._sort <= Member::Sort::Property; });
    _lines->Handlers.Build(
        all, &Member::Name, [](Member const& member) { return member._sort == Member::Sort::Handler; });
    _lines->Keys.Build(all, &Member::Key, [](Member const& member) { return member.IsInJson(); });
}

MemberTable::~MemberTable() { delete _lines; }

Member const* MemberTable::begin() const { return _lines->Members.data(); }

Member const* MemberTable::end() const { return _lines->Members.data() + _lines->Members.size(); }

Member const* MemberTable::Find(std::string_view name) const
{
    return _lines->Names.Find(_lines->Members, &Member::Name, name, /*ignoreCase=*/false);
}

Member const* MemberTable::FindHandler(std::string_view name) const
{
    return _lines->Handlers.Find(_lines->Members, &Member::Name, name, /*ignoreCase=*/false);
}

// Start with `next` at 0 for each object. With the keys a, b and c, reading a and then c misses at
// index 1, finds c through the index and sets `next` to 3. An unknown key leaves `next` alone.
Member const* MemberTable::FindKey(std::string_view key, size_t& next) const
{
    // Objects mostly come in the order in which they were written.
    auto const& members = _lines->Members;
    if (next < members.size() && members[next]._key == key && members[next].IsInJson())
        return &members[next++];
    auto const* const member = _lines->Keys.Find(members, &Member::Key, key, /*ignoreCase=*/true);
    if (member)
        next = size_t(member - members.data()) + 1;
    return member;
}

void MemberTable::CallAfterReading(void* object) const
{
    for (auto const& member : *this) {
        if (member._sort == Member::Sort::AfterReading)
            member.Call(object);
    }
}

// The lines copied from bases are skipped; their own tables reset those.
void MemberTable::ResetStatics() const
{
    for (size_t i = _lines->OwnStart; i < _lines->Members.size(); ++i) {
        if (_lines->Members[i]._reset)
            _lines->Members[i]._reset();
    }
}

// Drops the closing bracket and takes what follows the last colon: "[Pointer =
// &Player::FirstName]" gives "FirstName". The result points into the signature, which therefore
// has to outlive the members named by it.
std::string_view LastNameIn(char const* signature)
{
    std::string_view name = signature;
    name.remove_suffix(1);
    return name.substr(name.rfind(':') + 1);
}

}
