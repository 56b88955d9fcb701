// What the device does with the catalogue of all courses, as ratios to the least that the same data can cost.
#include <cstdio>
#include <cstring>

#include <boost/json.hpp>
#include <zlib.h>

#include "Benchmarks/Benchmarks.h"
#include "Core/SearchUtils.h"
#include "Lark/Courses/Model/CourseCatalogue.h"
#include "Lark/Courses/Model/CourseOrder.h"

using namespace Lark;
using namespace Lark::Courses;

namespace {

// The data, the reserved space and the checks share this number, so a changed size needs a change
// only here.
constexpr int CourseCount = 40'000;

// Everything follows from the index, so two runs measure the same catalogue. The word lists have 8
// and 7 entries, so the course names repeat after 56 courses.
std::vector<CoursePtr> MakeCourses()
{
    constexpr char const* starts[]{"Old", "Royal", "Birch", "Harbour", "Saint Andrew's", "Elm", "Sjö", "Green"};
    constexpr char const* ends[]{"Links", "Valley", "Hill", "Park", "Meadows", "Bay", "Älven"};
    constexpr char const* countries[]{"Finland", "Sweden", "United States", "Germany", "Spain"};
    std::vector<CoursePtr> courses;
    for (int i = 0; i < CourseCount; ++i) {
        auto const course = std::make_shared<Course>();
        course->CourseId = 1000 + i;
        course->CourseName = std::string(starts[i % 8]) + " " + ends[i % 7] + " Course";
        course->ClubId = std::to_string(100 + i / 2);
        course->ClubName = std::string(starts[i / 3 % 8]) + " " + ends[i / 5 % 7] + " Golf & Country Club";
        course->City = std::string(ends[i / 11 % 7]) + "town " + std::to_string(i % 997);
        course->State = i % 3 == 0 ? "Ohio" : "";
        // Countries come in blocks of 1000: course 4999 is in Spain, course 5000 in Finland again.
        // The id below uses the same block number, plus 1.
        course->Country = countries[i / 1000 % 5];
        course->CountryId = 1 + i / 1000 % 5;
        course->CountryCode = course->Country.substr(0, 2);
        course->Rating = float(i % 50) / 10;
        course->Par = std::to_string(68 + i % 5);
        course->Holes = "18";
        course->IsOfficial = true;
        // Latitudes run from -45 to 44.95 and longitudes from -180 to 179.95, in steps of 0.05.
        // Course 7300 gets 100 / 20 - 45 = -40 and 100 / 20 - 180 = -175.
        course->Geolocation = {float(i % 1800) / 20 - 45, float(i % 7200) / 20 - 180};
        course->ClubTimezone = {.Name = "Europe/Helsinki", .Offset = 200};
        courses.push_back(course);
    }
    return courses;
}

// The yardstick for opening: unpack the whole file at once and build a JSON tree for each course
// line. The trees stay alive until the return, so freeing them is timed too.
size_t ParseIntoTrees(std::string const& file)
{
    // A gzip file ends with its unpacked size in four little-endian bytes. They are copied as they
    // are, which takes a little-endian machine.
    uint32_t size = 0; // As the end of the file tells.
    std::memcpy(&size, file.data() + file.size() - sizeof(size), sizeof(size));
    std::string text(size, '\0');
    z_stream stream{};
    // Adding 16 to the window bits makes zlib expect a gzip header instead of its own.
    inflateInit2(&stream, 16 + MAX_WBITS);
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(file.data()));
    stream.avail_in = uInt(file.size());
    stream.next_out = reinterpret_cast<Bytef*>(text.data());
    stream.avail_out = uInt(text.size());
    // One call is enough, because the output has room for the whole text.
    inflate(&stream, Z_FINISH);
    inflateEnd(&stream);

    std::vector<boost::json::value> trees;
    trees.reserve(CourseCount);
    std::string_view rest(text);
    // The mark has 7 characters. With the mark at 10 and the line's end at 50, the JSON is the 33
    // characters from 17 on. The search goes on from the newline, so the same word inside a record
    // isn't taken for another course.
    for (auto start = rest.find("COURSE "); start != std::string_view::npos; start = rest.find("COURSE ")) {
        auto const end = rest.find('\n', start);
        trees.push_back(boost::json::parse(rest.substr(start + 7, end - start - 7)));
        rest.remove_prefix(end);
    }
    return trees.size();
}

}

bool Benchmarks::MeasureCourses()
{
    auto const file = CourseCatalogue::Save(MakeCourses(), "cursor");
    // A load that loses courses would look fast, so a wrong count ends the program.
    auto const check = [](size_t count) {
        if (count != CourseCount)
            std::abort();
    };
    auto const [trees, opening] = Compare(
        9, [&] { check(ParseIntoTrees(file)); },
        [&] {
            CourseCatalogue catalogue;
            if (catalogue.Load(file))
                std::abort();
            check(catalogue.GetCourses().size());
        });
    std::printf("Opening the file of %d courses: trees take %.0f ms, the catalogue %.0f ms, ratio %.2f (at most 1)\n",
        CourseCount, trees * 1e3, opening * 1e3, opening / trees);

    CourseCatalogue catalogue;
    catalogue.Load(file);
    // The least a search could do: look for the query in three normalized names a course, 120,000
    // strings. Normalizing them isn't timed.
    std::vector<std::string> names;
    for (auto const& course : catalogue.GetCourses()) {
        for (auto const* name : {&course->CourseName, &course->ClubName, &course->City})
            names.push_back(SearchUtils::Normalize(*name));
    }
    bool isFast = true;
    for (char const* query : {"ha", "harbour hill", "nowhere"}) {
        // Both sides add to this in 50 runs each, so a hundredth of it is the mean of the names
        // matched by a pass and the courses found by a search. Using the sum also keeps the
        // compiler from dropping the pass.
        size_t found = 0;
        auto const [pass, keystroke] = Compare(
            50,
            [&] {
                for (auto const& name : names)
                    found += name.find(query) != std::string::npos;
            },
            [&] { found += catalogue.Search(query).size(); });
        std::printf("Searching them for \"%s\": a pass over the names takes %.2f ms, a keystroke %.2f ms, ratio %.2f "
                    "(at most 2), %zu found\n",
            query, pass * 1e3, keystroke * 1e3, keystroke / pass, found / 100);
        isFast = isFast && keystroke <= 2 * pass;
    }

    // The courses are sorted by distance once, before the clock starts. Only narrowing that order
    // to the found courses is timed below.
    CourseOrder order;
    order.Sort(catalogue.GetCourses(), "",
        [](Course const& course) { return CourseOrder::Key(0, course.DistanceTo({59, 18})); });
    for (char const* query : {"ha", "harbour hill", "nowhere"}) {
        // Both sides search, so a ratio of 2 leaves Keep as much time as the search itself takes.
        auto const [search, keystroke] =
            Compare(50, [&] { catalogue.Search(query); }, [&] { order.Keep(catalogue.Search(query)); });
        std::printf(
            "Typing \"%s\" in the picker: the search takes %.2f ms, the sorted list %.2f ms, ratio %.2f (at most 2)\n",
            query, search * 1e3, keystroke * 1e3, keystroke / search);
        isFast = isFast && keystroke <= 2 * search;
    }
    return opening <= trees && isFast;
}
