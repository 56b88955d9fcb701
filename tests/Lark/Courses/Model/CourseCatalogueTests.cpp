/*
 * Checks the catalogue of courses: its lookups by id and club, its search and order, and the
 * packed file it is saved to. Lookups are tried after courses were removed, replaced and
 * rearranged, as each such change must leave all of them agreeing with the list. Search is held
 * against the plain filter over that list, which serves as the reference. The file is checked both
 * by loading it again and by packing and unpacking its text here, apart from the catalogue's own
 * code.
 */
#include "Lark/Courses/Model/CourseCatalogue.h"

#include <doctest/doctest.h>

#include <zlib.h>

#include "Core/Json.h"
#include "Lark/Courses/Model/CourseExtensions.h"
#include "Lark/Texts/Languages.h"

using namespace Lark;
using namespace Lark::Courses;

namespace {

// Ten ids in a row share a club: 10 to 19 all get club "1". The scorecard is there to show that
// saving leaves it out.
CoursePtr MakeCourse(int64_t id, std::string name)
{
    auto const course = std::make_shared<Course>();
    course->CourseId = id;
    course->CourseName = std::move(name);
    course->ClubId = std::to_string(id / 10);
    course->IsOfficial = true;
    course->Geolocation = {60.1f, -24.9f};
    course->ClubTimezone.Name = "Europe/Helsinki";
    course->Scorecard.emplace();
    return course;
}

std::string Pack(std::string const& text)
{
    // One call to deflate has to finish the whole text, so the buffer has 100 bytes to spare for
    // short texts that grow when packed.
    std::string file(text.size() + 100, '\0');
    z_stream stream{};
    // Adding 16 to the window bits makes zlib write a gzip header and trailer instead of its own.
    deflateInit2(&stream, 9, Z_DEFLATED, 16 + MAX_WBITS, 8, Z_DEFAULT_STRATEGY);
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(text.data()));
    stream.avail_in = uInt(text.size());
    stream.next_out = reinterpret_cast<Bytef*>(file.data());
    stream.avail_out = uInt(file.size());
    deflate(&stream, Z_FINISH);
    deflateEnd(&stream);
    file.resize(stream.total_out);
    return file;
}

std::string Unpack(std::string const& file)
{
    // Room for 1 MiB of text; a longer one wouldn't reach the end of the stream and would fail the
    // check below.
    std::string text(1 << 20, '\0');
    z_stream stream{};
    inflateInit2(&stream, 16 + MAX_WBITS);
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(file.data()));
    stream.avail_in = uInt(file.size());
    stream.next_out = reinterpret_cast<Bytef*>(text.data());
    stream.avail_out = uInt(text.size());
    CHECK(inflate(&stream, Z_FINISH) == Z_STREAM_END);
    inflateEnd(&stream);
    text.resize(stream.total_out);
    return text;
}

}

TEST_CASE("Courses in the order of their names are found as before")
{
    CourseCatalogue catalogue;
    int64_t id = 10; // A club has ten.
    for (char const* const name : {"Zuidpark", "Old", "Árbol", "New", "beech"})
        catalogue.Set(MakeCourse(id++, name));
    catalogue.Remove(11);
    // Letter case and accents don't count in the order: Árbol comes before beech, and beech before
    // New.
    catalogue.Arrange(CourseCatalogue::SortByName(catalogue.GetCourses()));
    std::string order;
    for (auto const& course : catalogue.GetCourses())
        order += course->CourseName + " ";
    CHECK(order == "Árbol beech New Zuidpark ");
    CHECK(catalogue.Find(13)->CourseName == "New");
    // Course 10 is the last in the list by now, and is still the one found for its club.
    CHECK(catalogue.FindByClub("1")->CourseId == 10);
    catalogue.Remove(12);
    // Takes the place of beech, which had the same id.
    catalogue.Set(MakeCourse(14, "oak"));
    REQUIRE(catalogue.Search("oak").size() == 1);
    CHECK(catalogue.Search("oak")[0]->CourseId == 14);
    CHECK(catalogue.Search("r").size() == 1);
}

TEST_CASE("A catalogue finds its courses by id while others come and go")
{
    CourseCatalogue catalogue;
    for (int id = 1; id <= 50; ++id)
        catalogue.Set(MakeCourse(id, "first"));
    // Removes 1, 4, 7 and so on up to 49. The even ids are then set again, so 4 comes back as
    // "second", 5 stays "first" and 7 is gone.
    for (int id = 1; id <= 50; id += 3)
        catalogue.Remove(id);
    for (int id = 2; id <= 50; id += 2)
        catalogue.Set(MakeCourse(id, "second"));
    // Removing an unknown id changes nothing.
    catalogue.Remove(999);
    size_t count = 0;
    for (int id = 1; id <= 50; ++id) {
        auto const course = catalogue.Find(id);
        CAPTURE(id);
        REQUIRE(bool(course) == (id % 2 == 0 || id % 3 != 1));
        if (course) {
            ++count;
            CHECK(course->CourseId == id);
            CHECK(course->CourseName == (id % 2 == 0 ? "second" : "first"));
        }
    }
    CHECK(catalogue.GetCourses().size() == count);
}

TEST_CASE("A search finds what the filter of lists finds")
{
    CourseCatalogue catalogue;
    CHECK(catalogue.Search("x").empty());
    int id = 100;
    // Makes the ids 101 to 136: 6 names by 3 clubs by 2 countries.
    for (char const* course : {"Old Links", "", "Älven", "123", "Links", "Bay"}) {
        for (char const* club : {"Old Hill", "Bay & Älven", ""}) {
            for (char const* country : {"Finland", "Åland"}) {
                auto const made = MakeCourse(++id, course);
                made->ClubName = club;
                made->City = id % 3 ? "" : "old town";
                made->Country = country;
                catalogue.Set(made);
            }
        }
    }
    auto const compare = [&] {
        for (char const* query :
            {"", "  ", "o", "OLD", "links", "älv", "ÄLVEN", "Å", "land", "123", "101", "136", "13", "old links",
                "linksold", "ay", "n", "nowhere", " ", "& ", "l", "alven", "aland old links", "links nowhere"}) {
            CAPTURE(query);
            // The same courses in the same order, not just as many.
            CHECK(catalogue.Search(query) == CourseExtensions::FilterByAll(catalogue.GetCourses(), query));
        }
        for (auto const& course : catalogue.GetCourses())
            CHECK(catalogue.FindByClub(course->ClubId)->ClubId == course->ClubId);
    };
    compare();
    CHECK(catalogue.Search("alven").size() == catalogue.Search("Älven").size());
    CHECK(catalogue.Search("old links").size() == 6); // Whose name it is, and no others that have both words.
    // The words may come from different fields: Old Links and Links, each at Old Hill in two
    // countries.
    CHECK(catalogue.Search("hill links").size() == 4);
    // The last and the first course go, then one is replaced in its place and another changes its
    // club, so the comparison runs again over a list altered in each of these ways.
    catalogue.Remove(136);
    catalogue.Remove(101);
    catalogue.Set(MakeCourse(110, "new old one"));
    auto const moved = MakeCourse(111, "moved");
    moved->ClubId = "new";
    catalogue.Set(moved);
    compare();
    CHECK(catalogue.FindByClub("new") == moved);
    catalogue.Remove(111);
    CHECK(!catalogue.FindByClub("new"));
}

TEST_CASE("A catalogue survives its file, in the form that other versions know")
{
    std::vector<CoursePtr> courses;
    // The quotes and the line break in the names must not split a course's line, and with up to
    // 2000 letters each the text comes to about 2 MB.
    for (int id = 1; id <= 2000; ++id)
        courses.push_back(MakeCourse(id, "Gölf \"" + std::to_string(id) + "\"\n" + std::string(size_t(id), 'x')));
    auto const file = CourseCatalogue::Save(courses, "next page");
    CourseCatalogue loaded;
    // Load returns an error, so a good file gives something false.
    REQUIRE(!loaded.Load(file));
    CHECK(loaded.Cursor == "next page");
    REQUIRE(loaded.GetCourses().size() == courses.size());
    for (size_t i = 0; i < courses.size(); ++i) {
        // The file has no scorecards, so the originals lose theirs before the comparison.
        courses[i]->Scorecard.reset();
        REQUIRE(Json::Write(*loaded.GetCourses()[i]) == Json::Write(*courses[i]));
    }

    auto const text = Unpack(CourseCatalogue::Save({courses[0]}, ""));
    // The literal is split because the C of COURSE is a hex digit and would otherwise join the
    // escape before it.
    CHECK(text.starts_with("\xEF\xBB\xBF"
                           "COURSE {\"CourseId\":1,"));
    CHECK(text.find("\"Geolocation\":{\"Latidute\":60.1,\"Longitude\":-24.9}") != std::string::npos);
    CHECK(text.find("Scorecard") == std::string::npos);
    CHECK(text.ends_with("}\nCURSOR \n"));
}

TEST_CASE("A damaged file gives the courses before the damage and no cursor")
{
    struct Case {
        char const* Text;
        size_t Count;
        char const* Cursor;
        bool IsGood = true;
    };
    // Unknown and blank lines are skipped, a tab may follow the keyword, and an id given twice
    // counts once. A course line without a readable course ends the load: 5 is kept, 6 after it
    // isn't read, and the cursor is dropped even though it stood first.
    for (auto const& [text, count, cursor, isGood] : {
             Case{"CURSOR abc\n", 0, "abc"},
             Case{"CURSOR\n", 0, ""},
             Case{"CURSOR two words\n\nsomething else\nCOURSE\t{\"CourseId\":5}", 1, "two words"},
             Case{"COURSE {\"CourseId\":5}\nCOURSE {\"CourseId\":5}\nCURSOR abc\n", 1, "abc"},
             Case{"CURSOR abc\nCOURSE {\"CourseId\":5}\nCOURSE\nCOURSE {\"CourseId\":6}\n", 1, "", false},
             Case{"CURSOR abc\nCOURSE {\"CourseId\":5}\nCOURSE {\"CourseId\":\n", 1, "", false},
             Case{"CURSOR abc\nCOURSE null\n", 0, "", false},
         }) {
        CAPTURE(text);
        CourseCatalogue catalogue;
        CHECK(!catalogue.Load(Pack(text)) == isGood);
        CHECK(catalogue.GetCourses().size() == count);
        CHECK(catalogue.Cursor == cursor);
    }

    // Cut off or changed anywhere.
    std::vector<CoursePtr> courses;
    for (int id = 1; id <= 300; ++id)
        courses.push_back(MakeCourse(id, std::to_string(id * 7919)));
    auto const file = CourseCatalogue::Save(courses, "abc");
    // The first cut leaves an empty file, which is an error as well.
    for (size_t i = 0; i < file.size(); i += 97) {
        CourseCatalogue cut;
        CHECK(cut.Load(std::string_view(file).substr(0, i)));
        CHECK(cut.Cursor.empty());
        auto changed = file;
        changed[i] = char(changed[i] ^ 0x55);
        CourseCatalogue catalogue;
        // A cut must be noticed each time. A changed byte may pass, but once an error is reported
        // the cursor has to be gone.
        if (catalogue.Load(changed))
            CHECK(catalogue.Cursor.empty());
    }
}

TEST_CASE("A country is found by its name in the reader's language too")
{
    CourseCatalogue catalogue;
    auto const swedish = MakeCourse(1, "Old"), spanish = MakeCourse(2, "New");
    swedish->Country = "Sweden";
    swedish->CountryCode = "SE";
    spanish->Country = "Spain";
    spanish->CountryCode = "ES";
    catalogue.Set(swedish);
    catalogue.Set(spanish);

    Texts::Languages::Reset();
    CHECK(catalogue.Search("Schwed").empty());
    // The courses were added under the earlier language, so the search has to follow the change
    // without their being set again.
    REQUIRE(Texts::Languages::SetCurrent("de"));
    for (char const* query : {"Schwed", "Sweden", "eden"}) {
        CAPTURE(query);
        CHECK(catalogue.Search(query) == std::vector{swedish});
        CHECK(CourseExtensions::FilterByAll(catalogue.GetCourses(), query) == std::vector{swedish});
    }
    // The language is shared by the whole program and would carry over into later tests.
    Texts::Languages::Reset();
}
