/*
 * Describes a few types by member tables and then works on them by name alone: calls handlers,
 * gets and sets members, writes and reads JSON, resets statics. Row brings the cases together,
 * with two bases, renamed and write-only members, accessors with side effects and a step after
 * reading. Values pass as Variant and are converted to the type of the member or argument.
 */
#include "Core/MemberTable.h"

#include <doctest/doctest.h>

#include "Core/EnumNames.h"
#include "Core/Json.h"
#include "Core/JsonValue.h"

using namespace Lark;

namespace {

enum class Wind { Unknown = -1, Calm, Breeze, Storm };

EnumNames const& NamesOf(Wind)
{
    static EnumNames const names{
        {"", Wind::Unknown}, {"calm", Wind::Calm}, {"breeze", Wind::Breeze}, {"storm", Wind::Storm}};
    return names;
}

// Row has this base and Named, and only one of them can lie at the start of the object. The table
// has to shift the pointer for the other one's members.
struct Watched {
    virtual ~Watched() = default;
    int Changes = 0;

    static MemberTable const& Members()
    {
        // LocalOnly keeps the count out of requests; other JSON still has it.
        static auto const table = MemberTable::Of<Watched>({Field<&Watched::Changes>().LocalOnly()});
        return table;
    }
};

struct Hole {
    int Number = 0;
    Wind Weather = Wind::Calm;

    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<Hole>({Field<&Hole::Number>(), Field<&Hole::Weather>().AsText()});
        return table;
    }
};

struct Named {
    std::string Label;

    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<Named>({Field<&Named::Label>()});
        return table;
    }
};

struct Row : Named, Watched {
    int Strokes = -1;
    Hole Current;
    std::shared_ptr<Row> Next;
    std::string Calls;
    int Loads = 0;
    inline static int Shown = 0;

    std::string const& GetStatus() const { return _status; }
    // The brackets and the count leave a trace, so the tests can tell the setter from a plain
    // assignment.
    void SetStatus(std::string status)
    {
        ++Changes;
        _status = "<" + std::move(status) + ">";
    }
    // Has no getter in the table, so "id" is understood when read and never written.
    void SetOldId(int id) { Strokes = id; }

    void OnClick() { Calls += "click "; }
    // Appends first and then returns the count, which shows that a handler may return something.
    int OnPick(int count) { return Calls += std::to_string(count) + " ", count; }
    void OnText(std::string const& text) { Calls += text + " "; }
    void OnToggle(bool isOn) { Calls += isOn ? "on " : "off "; }
    void OnWind(Wind wind) { Calls += EnumText(wind) + " "; }
    void OnRead() { ++Loads; }
    static void ResetStatics() { Shown = 0; }

    static MemberTable const& Members()
    {
        // The bases are named in the order in which their members are written. Json changes the
        // key in the text only: Find still wants "Strokes".
        static auto const table = MemberTable::Of<Row, Named, Watched>({
            Field<&Row::Strokes>().Json("strokes"),
            Field<&Row::Current>(),
            Field<&Row::Next>(),
            Property<&Row::GetStatus, &Row::SetStatus>("Status"),
            Property<nullptr, &Row::SetOldId>("id"),
            Handler<&Row::OnClick>(),
            Handler<&Row::OnPick>(),
            Handler<&Row::OnText>(),
            Handler<&Row::OnToggle>(),
            Handler<&Row::OnWind>(),
            AfterReading<&Row::OnRead>(),
            Reset<&Row::ResetStatics>(),
        });
        return table;
    }

private:
    std::string _status;
};

}

TEST_CASE("Handlers are called by name with their argument converted")
{
    Row row;
    // FindHandler gives null for an unknown name, so this is only for names that exist. Call
    // returns false if the argument can't be converted.
    auto const call = [&](char const* name, Variant const& argument = {}) {
        return Row::Members().FindHandler(name)->Call(&row, argument);
    };

    CHECK(call("OnClick"));
    CHECK(call("OnPick", std::string("12")));
    // Becomes 2, the fraction is dropped.
    CHECK(call("OnPick", 2.5));
    CHECK(call("OnText", 7));
    CHECK(call("OnToggle", std::string("true")));
    CHECK(call("OnWind", std::string("storm")));
    // Neither this nor the missing argument reaches OnPick, so Calls gets nothing from them.
    CHECK_FALSE(call("OnPick", std::string("many")));
    CHECK_FALSE(call("OnPick"));
    CHECK(row.Calls == "click 12 2 7 on storm ");
    CHECK(Row::Members().FindHandler("Strokes") == nullptr);
    CHECK(Row::Members().FindHandler("onclick") == nullptr);
}

TEST_CASE("Members are read and written by name, those of every base and behind accessors too")
{
    Row row;
    auto const& table = Row::Members();

    CHECK(table.Find("Label")->Set(&row, std::string("seven")));
    CHECK(row.Label == "seven");
    CHECK(table.Find("Changes")->Set(&row, 3));
    CHECK(row.Changes == 3);
    CHECK(table.Find("Status")->Set(&row, std::string("open")));
    CHECK(table.Find("Status")->Get(&row) == Variant(std::string("<open>")));
    // 3 was set directly, and the setter of Status added one.
    CHECK(row.Changes == 4);
    CHECK_FALSE(table.Find("Strokes")->Set(&row, std::string("five")));
    CHECK(row.Strokes == -1);
    CHECK(table.Find("strokes") == nullptr);
}

TEST_CASE("A derived record is written with its bases first and read back, steps after reading included")
{
    Row row;
    row.Label = "a";
    row.Strokes = 5;
    row.SetStatus("open");
    row.Current = {18, Wind::Breeze};
    row.Next = std::make_shared<Row>();

    // A default here is the type's zero value, not the member's initial one: Next's strokes of -1
    // are written, its calm weather, which is 0, is not. An object is written even if nothing is
    // left in it.
    CHECK(Json::Write(row, {.SkipNulls = true, .SkipDefaults = true})
        == R"({"Label":"a","Changes":1,"strokes":5,"Current":{"Number":18,"Weather":"breeze"},)"
           R"("Next":{"strokes":-1,"Current":{}},"Status":"<open>"})");
    // In a request the accessor's "Status" comes before the fields, and Changes is left out.
    CHECK(Json::Write(*row.Next, {.ForRequest = true})
        == R"({"Status":"","Label":"","strokes":-1,"Current":{"Number":0,"Weather":"calm"},"Next":null})");

    auto const copy = Json::Read<Row>(Json::Write(row)).Value();
    CHECK(copy.Label == "a");
    // Reading goes through the setter, which puts a second pair of brackets around the "<open>" in
    // the text.
    CHECK(copy.GetStatus() == "<<open>>");
    // The step after reading runs once for each object, nested ones included.
    CHECK(copy.Next->Loads == 1);
    CHECK(copy.Loads == 1);
    CHECK(copy.Current.Weather == Wind::Breeze);
    CHECK(Json::Read<Row>(R"({"ID":9})").Value().Strokes == 9);
}

TEST_CASE("An empty name is a name")
{
    Hole hole{1, Wind::Unknown};
    auto const text = Json::Write(hole);
    CHECK(text == R"({"Number":1,"Weather":""})");
    // Set to something else first, so that the empty text has to bring Unknown back.
    hole.Weather = Wind::Storm;
    CHECK_FALSE(Json::ReadInto(hole, text));
    CHECK(hole.Weather == Wind::Unknown);
}

TEST_CASE("Statics are reset by their own type only")
{
    // Row is derived from Watched, yet resetting by the table of Watched leaves the 3 alone.
    Row::Shown = 3;
    Watched::Members().ResetStatics();
    CHECK(Row::Shown == 3);
    Row::Members().ResetStatics();
    CHECK(Row::Shown == 0);
}
