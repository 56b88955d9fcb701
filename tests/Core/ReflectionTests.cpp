/*
 * Reads and writes members of an object through paths of names, and converts values between types
 * on the way. The table returned by Members links the names to the members, and NamesOf supplies
 * the words for the enum. A nested object lets the paths go deeper than one step.
 */
#include "Core/Reflection.h"

#include <doctest/doctest.h>

#include "Core/EnumNames.h"
#include "Core/MemberTable.h"

using namespace Lark;

namespace {

enum class Policy { everyone, friends };

// The argument's value is unused; its type alone picks the overload for this enum.
EnumNames const& NamesOf(Policy)
{
    static EnumNames const names{{"everyone", Policy::everyone}, {"friends", Policy::friends}};
    return names;
}

// Holds a flag, a number, an optional, an enum and a pointer to its own type, one member for each
// kind of access tested.
struct Settings {
    bool IsQuiet = false;
    int Level = 0;
    std::optional<int64_t> Limit;
    Policy Audience = Policy::everyone;
    std::shared_ptr<Settings> A;

    // The table is built at the first call and shared by all objects of the type.
    static MemberTable const& Members()
    {
        // The choice matters on writing: a Field converts the value it is given, a Property takes
        // its own type alone.
        static auto const table = MemberTable::Of<Settings>({
            Property<&Settings::IsQuiet>(),
            Field<&Settings::Level>(),
            Field<&Settings::Limit>(),
            Field<&Settings::Audience>(),
            Field<&Settings::A>(),
        });
        return table;
    }
};

}

TEST_CASE("Members are found by path, what is missing gives the default")
{
    Settings settings;
    settings.A = std::make_shared<Settings>();
    settings.A->Level = 7;
    settings.A->Audience = Policy::friends;

    CHECK(ObjectExtensions::GetMemberValue<int>(settings, "A.Level") == 7);
    CHECK(ObjectExtensions::GetMemberValue<std::string>(settings, "A.Level") == "7");
    CHECK(ObjectExtensions::GetMemberValue<std::string>(settings, "A.Audience") == "friends");
    CHECK(ObjectExtensions::GetMemberValue<int>(settings, "A.Audience") == 1);
    // These lead nowhere in different ways: "A.A.Level" meets a null pointer, "Level.A" goes on
    // from a number, "level" has the wrong case and "Limit" is an empty optional.
    for (char const* const path : {"", ".", "A", "A.", "A.A.Level", "Level.A", "level", "B.Level", "Limit"}) {
        CAPTURE(path);
        CHECK(ObjectExtensions::GetMemberValue<int>(settings, path) == 0);
    }
}

TEST_CASE("Fields convert what is written to them, properties take their own type only")
{
    Settings settings;
    settings.A = std::make_shared<Settings>();
    using ReflectionUtils::SetMemberValue;

    // True is returned when a field can't convert the value. False therefore doesn't prove that
    // something was written, as the IsQuiet and B.Level checks show.
    CHECK_FALSE(SetMemberValue(settings, "Level", std::string(" 12 ")));
    // Halves go to the even neighbour, so 3.5 is stored as 4.
    CHECK_FALSE(SetMemberValue(settings, "A.Level", 3.5));
    CHECK_FALSE(SetMemberValue(settings, "A.Audience", std::string("friends")));
    CHECK_FALSE(SetMemberValue(settings, "Limit", 5));
    CHECK(settings.Level == 12);
    CHECK(settings.A->Level == 4);
    CHECK(settings.A->Audience == Policy::friends);
    CHECK(settings.Limit == 5);
    CHECK(SetMemberValue(settings, "Level", std::string("many")));
    // Names of enum values are matched with their case.
    CHECK(SetMemberValue(settings, "Audience", std::string("Friends")));
    CHECK(settings.Level == 12);

    CHECK_FALSE(SetMemberValue(settings, "IsQuiet", std::string("true")));
    CHECK_FALSE(settings.IsQuiet);
    CHECK_FALSE(SetMemberValue(settings, "IsQuiet", true));
    CHECK(settings.IsQuiet);
    // An empty value clears the optional.
    CHECK_FALSE(SetMemberValue(settings, "Limit", {}));
    CHECK_FALSE(settings.Limit.has_value());
    CHECK_FALSE(SetMemberValue(settings, "B.Level", 1));
}

TEST_CASE("Values convert to any single type, failures give the default")
{
    using ObjectExtensions::ConvertTo;
    CHECK_FALSE(ConvertTo<bool>({}));
    CHECK(ConvertTo<bool>(std::string("True")));
    CHECK_FALSE(ConvertTo<bool>(std::string("yes")));
    CHECK(ConvertTo<std::string>(5) == "5");
    CHECK(ConvertTo<int>(2.5) == 2);
    CHECK(ConvertTo<int>(3.5) == 4);
    // 3e9 is beyond the range of int, so the default comes back instead of a wrapped number.
    CHECK(ConvertTo<int>(3e9) == 0);
    CHECK(ConvertTo<double>(std::string("1.5")) == 1.5);
}
