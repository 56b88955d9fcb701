/*
 * Reads and writes JSON by way of a member table, mostly for one record that has a member of each
 * supported kind. Strict reading stops at the first misfit and names its path, while ReadWhatFits
 * drops the misfit and keeps the rest. Other cases set the limits on depth, length and cycles, and
 * check numbers, broken UTF-8 and indentation. The JsonValue tree and the joining of finished
 * texts come last.
 */
#include "Core/Json.h"

#include <doctest/doctest.h>

#include "Core/DateTime.h"
#include "Core/EnumNames.h"
#include "Core/JsonConverter.h"
#include "Core/JsonValue.h"
#include "Core/MemberTable.h"
#include "Core/TolerantJson.h"

using namespace Lark;

namespace {

enum class Gender { unknown, male, female };

// Lets a Gender be read by name, as "FEMALE" is below; it is written as its number.
EnumNames const& NamesOf(Gender)
{
    static EnumNames const names{{"unknown", Gender::unknown}, {"male", Gender::male}, {"female", Gender::female}};
    return names;
}

struct Point {
    int X = 0, Y = 0;
};

std::string ToText(Point const& point) { return std::to_string(point.X) + " " + std::to_string(point.Y); }

// With this pair of functions a Point travels as one JSON string, such as "3 4". The view is
// copied because sscanf needs a terminating zero, and 2 means that both numbers were found.
bool FromText(std::string_view text, Point& point)
{
    return std::sscanf(std::string(text).c_str(), "%d %d", &point.X, &point.Y) == 2;
}

struct Golfer {
    int64_t Id = 0;
    float Hcp = 0;
    // Not zero, so a member that was left alone can be told from one that was cleared.
    double Rating = 71.5;
    bool IsFriend = false;
    std::string Name;
    Gender Sex = Gender::unknown;
    std::optional<int> PlayingHandicap;
    std::optional<std::string> Note;
    DateTime Registered;
    std::optional<DateTime> Birthday;
    TimeSpan Pace;
    Point Place;
    std::vector<int> Holes;
    std::vector<std::shared_ptr<Golfer>> Friends;
    std::map<std::string, double> Scores;
    std::map<Gender, int> Counts;
    // Written as an object like the maps, but in the order of the list: "9" stays before "-1",
    // where a map would sort them.
    std::vector<std::pair<int64_t, std::string>> Ordered;
    JsonValue Extra;

    static MemberTable const& Members()
    {
        // Built on first use and then shared. Members are written in this order, and Sex goes by
        // the name "Gender".
        static auto const table = MemberTable::Of<Golfer>({
            Field<&Golfer::Id>(),
            Field<&Golfer::Hcp>(),
            Field<&Golfer::Rating>(),
            Field<&Golfer::IsFriend>(),
            Field<&Golfer::Name>(),
            Field<&Golfer::Sex>("Gender"),
            Field<&Golfer::PlayingHandicap>(),
            Field<&Golfer::Note>(),
            Field<&Golfer::Registered>(),
            Field<&Golfer::Birthday>(),
            Field<&Golfer::Pace>(),
            Field<&Golfer::Place>(),
            Field<&Golfer::Holes>(),
            Field<&Golfer::Friends>(),
            Field<&Golfer::Scores>(),
            Field<&Golfer::Counts>(),
            Field<&Golfer::Ordered>(),
            Field<&Golfer::Extra>(),
        });
        return table;
    }
};

}

TEST_CASE("Every type of member survives the way to JSON and back")
{
    // Has to match the writer's output character for character, so it has no spaces and keeps the
    // table's order. The Id is one beyond the whole numbers that a double holds exactly, so it
    // would change if it passed through one.
    std::string const text =
        R"({"Id":-9007199254740993,"Hcp":12.7,"Rating":0.1,"IsFriend":true,"Name":"Åsa \"Ace\" \n\\","Gender":2,)"
        R"("PlayingHandicap":14,"Note":"","Registered":"2026-05-01T14:37:52.25+02:00","Birthday":null,)"
        R"("Pace":"1.02:03:04.5","Place":"3 4","Holes":[1,2],)"
        R"("Friends":[{"Id":1,"Hcp":0.0,"Rating":71.5,"IsFriend":false,"Name":"","Gender":0,"PlayingHandicap":null,"Note":null,)"
        R"("Registered":"0001-01-01T00:00:00+00:00","Birthday":null,"Pace":"00:00:00","Place":"0 0","Holes":[],"Friends":[],)"
        R"("Scores":{},"Counts":{},"Ordered":{},"Extra":null},null],)"
        R"("Scores":{"a":1.5,"b":2.0},"Counts":{"1":3},"Ordered":{"9":"x","-1":"y"},"Extra":{"b":[1,2.5,null,"t",true],"a":{}}})";

    auto const golfer = Json::Read<Golfer>(text);

    REQUIRE_FALSE(golfer.HasError());
    CHECK(Json::Write(golfer.Value()) == text);
}

TEST_CASE("Keys come in any order and letter case, null and unknown members are ignored")
{
    // The escape stands for an "l", so the last key is "Holes" again and its [8] replaces the [7].
    // Numbers may come as text, an empty text leaves the optional empty, and null leaves Rating at
    // its default.
    auto const golfer = Json::Read<Golfer>(
        R"( {"unknown":[{"Id":[]},{}],"HOLES":[7],"name":"Bo","Rating":null,"hcp":"5.5","gender":"FEMALE","Id":"12","PlayingHandicap":"","Ho\u006ces":[8]} )");

    REQUIRE_FALSE(golfer.HasError());
    auto const& value = golfer.Value();
    CHECK(value.Holes == std::vector{8});
    CHECK(value.Name == "Bo");
    CHECK(value.Rating == 71.5);
    CHECK(value.Hcp == 5.5f);
    CHECK(value.Sex == Gender::female);
    CHECK(value.Id == 12);
    CHECK_FALSE(value.PlayingHandicap.has_value());
}

TEST_CASE("Text that can't be read is an error that names the place and not the value")
{
    struct Case {
        std::string Text;
        char const* Problem;
    };
    // A reader that calls itself for each bracket without a limit would run out of stack. The text
    // is used for a member that is kept and for one that is skipped, since both paths go down.
    std::string const deep(100'000, '[');
    // An empty problem is found in every message, so those rows only ask for a parsing error.
    // 3000000000 is a valid number but too big for an int, which counts as the wrong type.
    Case const cases[] = {
        {"", ""},
        {"{", ""},
        {R"({"Id":1} x)", ""},
        {R"({"Id":1.5})", "Id has the wrong type"},
        {R"({"Id":99999999999999999999})", "Id has the wrong type"},
        {R"({"Holes":[1,3000000000]})", "Holes[1] has the wrong type"},
        {R"({"Friends":[{},{"Registered":"secret"}]})", "Friends[1].Registered has the wrong type"},
        {R"({"Holes":{}})", "Holes has the wrong type"},
        {R"({"Name":{}})", "Name has the wrong type"},
        {R"({"Counts":{"x":1}})", "Counts has a key of the wrong type"},
        {"[]", "The value has the wrong type"},
        {R"({"Extra":)" + deep, ""},
        {R"({"Unknown":)" + deep, ""},
        {"{\"Name\":\"\xff\"}", ""},
    };
    for (auto const& [text, problem] : cases) {
        // Cut short, because two of the texts are over 100,000 characters long.
        CAPTURE(text.substr(0, 50));
        auto const golfer = Json::Read<Golfer>(text);
        REQUIRE(golfer.HasError());
        CHECK(golfer.Error()->Code == int(ErrorCode::Parsing));
        CHECK(golfer.Error()->Message.find(problem) != std::string::npos);
        CHECK(golfer.Error()->Message.find("secret") == std::string::npos);
    }
}

TEST_CASE("One odd value in somebody's record leaves the others readable")
{
    Golfer golfer;
    // Bo's Id, Note and Holes don't fit and stay at their defaults, while the Hcp after them is
    // still read. An element that is no object, such as "Al" or 7, becomes a null pointer, so the
    // others keep their index.
    REQUIRE_FALSE(Json::ReadWhatFits(
        R"({"Friends":[{"Id":[1],"Name":"Bo","PlayingHandicap":{},"Note":["x",{"y":1}],"Holes":{"a":[2]},"Counts":{"x":[1],"1":2},
            "Birthday":"soon","Friends":[{"Id":2},7,{"Name":{},"Id":3}],"Hcp":5.5},"Al"],"Name":"Cy"})",
        *TypeOf<Golfer>, &golfer));
    CHECK(golfer.Name == "Cy");
    REQUIRE(golfer.Friends.size() == 2);
    CHECK_FALSE(golfer.Friends[1]);
    auto const& bo = *golfer.Friends[0];
    CHECK(bo.Name == "Bo");
    CHECK(bo.Id == 0);
    CHECK(bo.Hcp == 5.5f);
    CHECK_FALSE(bo.PlayingHandicap.has_value());
    CHECK_FALSE(bo.Note.has_value());
    CHECK_FALSE(bo.Birthday.has_value());
    CHECK(bo.Holes.empty());
    // The key "x" is no Gender and is dropped with its value; "1" is kept.
    CHECK(bo.Counts == std::map<Gender, int>{{Gender(1), 2}});
    REQUIRE(bo.Friends.size() == 3);
    CHECK_FALSE(bo.Friends[1]);
    CHECK(bo.Friends[2]->Id == 3);

    // Here the only member doesn't fit, and that is reported as an error.
    CHECK(Json::ReadWhatFits(R"({"Friends":7})", *TypeOf<Golfer>, &golfer)); // Nothing is left of such an answer.
}

TEST_CASE("Real numbers are read exactly and written as short as possible")
{
    // Among them are the smallest and the largest double, and 9007199254740993, which lies halfway
    // between two doubles and so depends on correct rounding.
    for (std::string const text : {"12.7", "0.1", "1e+23", "8.41", "9007199254740993.0", "5e-324",
             "1.7976931348623157e+308", "123456789.12345679"}) {
        double const value = Json::Read<double>(text).Value();
        CHECK(value == std::strtod(text.c_str(), nullptr));
        CHECK(Json::Read<double>(Json::Write(value)).Value() == value);
    }
    // Widened to a double first, it would come out as 12.699999809.
    CHECK(Json::Write(12.7f) == "12.7");
    // NaN doesn't equal itself, so a comparison can't be used here.
    CHECK(std::isnan(Json::Read<double>(Json::Write(std::nan(""))).Value()));
}

TEST_CASE("A list without end is refused before it fills the memory")
{
    // The list has one element more than count, so the limit lies somewhere between 90,001 and
    // 110,001 elements.
    auto const read = [](int count) {
        std::string text = "[";
        for (int i = 0; i < count; ++i)
            text += "1,";
        return Json::Read<std::vector<int>>(text + "1]");
    };
    CHECK_FALSE(read(90'000).HasError());
    CHECK(read(110'000).HasError());
}

TEST_CASE("An object that holds itself can't be written")
{
    auto const golfer = std::make_shared<Golfer>();
    golfer->Friends = {golfer};
    CHECK(Json::Write(golfer).empty());
    // Breaks the circle of shared pointers, without which the golfer would never be freed.
    golfer->Friends.clear();
}

TEST_CASE("Half characters don't make a text unreadable")
{
    // C3 announces a second byte that never comes, and U+FFFD takes its place. Complete characters
    // of three and four bytes pass unchanged.
    CHECK(Json::Write(std::string("a\xC3")) == "\"a\xEF\xBF\xBD\"");
    CHECK(Json::Write(std::string("\xE2\x82\xACuro \xF0\x9F\x8F\x8C")) == "\"\xE2\x82\xACuro \xF0\x9F\x8F\x8C\"");
}

TEST_CASE("Indented text has a line for each member")
{
    // Two spaces for each level; an empty list stays on one line.
    auto const value = JsonValue::Object({{"a", 1}, {"b", JsonValue::List({1, "x"})}, {"c", JsonValue::List()}});
    CHECK(Json::Write(value, {.IsIndented = true})
        == "{\n  \"a\": 1,\n  \"b\": [\n    1,\n    \"x\"\n  ],\n  \"c\": []\n}");
}

TEST_CASE("A JSON tree is walked without asking what is there")
{
    // Of two equal keys the later one wins, so x is 2.
    auto value = Json::Read<JsonValue>(R"({"a":{"b":[10,"20",true]},"a2":1.5,"x":1,"x":2})").Value();

    // A missing key or index gives a null value that can be asked further, so the chain needs no
    // checks; the fallback is used at its end.
    CHECK(value["a"]["b"][1].AsInt() == 20);
    CHECK(value["a"]["b"][9].AsInt(-1) == -1);
    CHECK(value["none"]["b"].IsNull());
    CHECK(value["a"].AsText("?") == "?");
    CHECK(value["a2"].AsText() == "1.5");
    CHECK(value["x"].AsInt() == 2);

    // Set returns the value now stored in the tree, so Add fills that list and not a copy.
    value.Set("a", JsonValue::List()).Add(nullptr);
    value.Remove("x");
    value.Remove("a2");
    CHECK(Json::Write(value) == R"({"a":[null]})");
}

TEST_CASE("Finished JSON values are joined to a list, those without a text are left out")
{
    std::vector<std::string> const options{"a", "", "b"};
    // The type is spelled out because the empty braces in the last check give a template nothing
    // to deduce from.
    std::function<std::optional<std::string>(std::string const&)> const convert = [](std::string const& option) {
        return option.empty() ? std::nullopt : std::optional(option);
    };
    // The texts are JSON already and are joined as they are, without quotes.
    CHECK(JsonConverter::To(options, convert) == "[a,b]");
    CHECK(JsonConverter::To({}, convert) == "[]");
}
