/*
 * Keeps courses in a vector and answers lookups by id, club and free text from indexes that Set,
 * Remove and Arrange keep in step. A place is a course's position in that vector; _places,
 * _namesOf and _names are tied to it, so whatever moves a course has to update all three. Search
 * runs over one long string of folded names and turns each hit back into a place. Save packs
 * courses as gzipped lines of text, and Load unpacks them in pieces and puts each course in
 * through Set.
 */
#include "Lark/Courses/Model/CourseCatalogue.h"

#include <algorithm>
#include <cstring>
#include <memory>
#include <tuple>
#include <utility>

#include <unicode/coll.h>
#include <unicode/sortkey.h>
#include <zlib.h>

#include "Core/Folding.h"
#include "Core/Json.h"
#include "Core/StringExtensions.h"
#include "Core/Text.h"
#include "Lark/Courses/Model/TranslatedCountrySearch.h"

namespace Lark::Courses {

namespace {

constexpr char ByteOrderMark[] = "\xEF\xBB\xBF";
// Adding 16 to the window bits makes zlib read and write a gzip wrapper instead of its own.
constexpr int GzipFormat = 16 + MAX_WBITS;
constexpr std::size_t BufferSize = 262144;

// Gathers text and compresses it a buffer at a time. Finish moves the result out, so it has to be
// the last call. Copies are barred because two destructors would end the same zlib state.
class GzipWriter {
public:
    GzipWriter() { deflateInit2(&_stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, GzipFormat, 8, Z_DEFAULT_STRATEGY); }
    ~GzipWriter() { deflateEnd(&_stream); }
    GzipWriter(GzipWriter const&) = delete;
    GzipWriter& operator=(GzipWriter const&) = delete;

    void Write(std::string_view text)
    {
        _text += text;
        if (_text.size() >= BufferSize)
            Compress(Z_NO_FLUSH);
    }
    std::string Finish()
    {
        Compress(Z_FINISH);
        return std::move(_file);
    }

private:
    void Compress(int flush)
    {
        _stream.next_in = reinterpret_cast<Bytef*>(_text.data());
        _stream.avail_in = uInt(_text.size());
        // A full output buffer means that zlib may hold more, so the loop goes on until some room
        // is left. Each round adds a whole buffer and then cuts off the unused end.
        do {
            auto const size = _file.size();
            _file.resize(size + BufferSize);
            _stream.next_out = reinterpret_cast<Bytef*>(_file.data() + size);
            _stream.avail_out = uInt(BufferSize);
            deflate(&_stream, flush);
            _file.resize(_file.size() - _stream.avail_out);
        } while (_stream.avail_out == 0);
        _text.clear();
    }

    z_stream _stream{};
    std::string _text;
    std::string _file;
};

// Unpacks a file piece by piece, so that its whole text is never in memory.
class GzipReader {
public:
    explicit GzipReader(std::string_view file)
    {
        inflateInit2(&_stream, GzipFormat);
        // The cast only suits zlib's signature, as inflate doesn't write to its input. The bytes
        // aren't copied, so they have to outlive the reader.
        _stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(file.data()));
        _stream.avail_in = uInt(file.size());
    }
    ~GzipReader() { inflateEnd(&_stream); }
    GzipReader(GzipReader const&) = delete;
    GzipReader& operator=(GzipReader const&) = delete;

    bool IsAtEnd() const { return _isAtEnd; }
    // How many bytes came; 0 when the file is damaged or at its end.
    std::size_t Read(char* target, std::size_t size)
    {
        _stream.next_out = reinterpret_cast<Bytef*>(target);
        _stream.avail_out = uInt(size);
        auto const outcome = inflate(&_stream, Z_NO_FLUSH);
        _isAtEnd = outcome == Z_STREAM_END;
        return outcome == Z_OK || _isAtEnd ? size - _stream.avail_out : 0;
    }

private:
    z_stream _stream{};
    bool _isAtEnd = false;
};

}

CoursePtr CourseCatalogue::Find(int64_t courseId) const
{
    auto const found = _places.find(courseId);
    return found == _places.end() ? nullptr : _courses[found->second];
}

CoursePtr CourseCatalogue::FindByClub(std::string const& clubId) const
{
    auto const found = _clubs.find(clubId);
    return found == _clubs.end() ? nullptr : Find(found->second.front());
}

void CourseCatalogue::Set(CoursePtr course)
{
    course->Scorecard.reset(); // Only a course that is fetched alone has one that is up to date.
    auto const [found, isNew] = _places.try_emplace(course->CourseId, _courses.size());
    auto const place = found->second;
    if (isNew) {
        _courses.push_back(std::move(course));
        _namesOf.push_back(0);
    } else {
        // Unindex reads the club id of the old course, so it has to run before the replacement.
        Unindex(place);
        _courses[place] = std::move(course);
    }
    Index(place);
}

void CourseCatalogue::Remove(int64_t courseId)
{
    auto const found = _places.find(courseId);
    if (found == _places.end())
        return;
    auto const place = found->second;
    Unindex(place);
    _places.erase(found);
    // The last course fills the gap, which spares moving the others but changes the order. With
    // four courses, removing place 1 puts the course from place 3 there.
    if (place + 1 < _courses.size()) {
        _courses[place] = std::move(_courses.back());
        _places[_courses[place]->CourseId] = place;
        _namesOf[place] = _namesOf.back();
        _names[_namesOf[place]].Place = place;
    }
    _courses.pop_back();
    _namesOf.pop_back();
}

// Each id has to be in the list exactly once. The text of the names stays as it is; only the
// places that belong to its parts are rewritten.
void CourseCatalogue::Arrange(std::vector<CoursePtr> sorted)
{
    std::vector<std::size_t> namesOf;
    namesOf.reserve(sorted.size());
    for (auto const& course : sorted) {
        auto const former = std::exchange(_places[course->CourseId], namesOf.size());
        _names[_namesOf[former]].Place = namesOf.size();
        namesOf.push_back(_namesOf[former]);
    }
    _courses = std::move(sorted);
    _namesOf = std::move(namesOf);
}

std::vector<CoursePtr> CourseCatalogue::SortByName(std::vector<CoursePtr> const& courses)
{
    UErrorCode status = U_ZERO_ERROR;
    std::unique_ptr<icu::Collator> const collator(icu::Collator::createInstance(icu::Locale::getRoot(), status));
    auto const getKey = [&](std::string const& name) {
        icu::CollationKey key;
        if (!collator)
            return Text::Fold(name);
        // Sort keys compare byte by byte, so the collation rules are applied once per name and not
        // in each comparison.
        collator->getCollationKey(icu::UnicodeString::fromUTF8(name), key, status);
        int32_t size = 0;
        auto const* const bytes = reinterpret_cast<char const*>(key.getByteArray(size));
        return std::string(bytes, std::size_t(size));
    };
    // The original index comes last, so that equal names keep their order and each entry leads
    // back to its course.
    std::vector<std::tuple<std::string, std::string, std::size_t>> names;
    for (auto const& course : courses)
        names.emplace_back(getKey(course->ClubName), getKey(course->CourseName), names.size());
    std::ranges::sort(names);
    std::vector<CoursePtr> sorted;
    for (auto const& [club, name, place] : names)
        sorted.push_back(courses[place]);
    return sorted;
}

void CourseCatalogue::Index(std::size_t place)
{
    auto const& course = *_courses[place];
    auto& club = _clubs[course.ClubId];
    club.insert(std::ranges::upper_bound(club, course.CourseId), course.CourseId);
    // The zero byte after each name keeps a match from running from one name into the next.
    for (auto const* name : {&course.CourseName, &course.ClubName, &course.City, &course.Country})
        _text.append(Text::Fold(Text::Trim(*name))).append(1, '\0');
    _namesOf[place] = _names.size();
    _names.push_back({_text.size(), place});
}

void CourseCatalogue::Unindex(std::size_t place)
{
    auto const& course = *_courses[place];
    if (auto const club = _clubs.find(course.ClubId); club != _clubs.end()) {
        std::erase(club->second, course.CourseId);
        if (club->second.empty())
            _clubs.erase(club);
    }
    auto const names = _namesOf[place];
    auto const start = names == 0 ? 0 : _names[names - 1].End;
    // Blanking instead of cutting keeps the ends of all later parts valid. The entry in _names
    // stays, but its zero bytes match nothing, as FindPlaces turns down a query that contains one.
    std::fill(_text.begin() + std::ptrdiff_t(start), _text.begin() + std::ptrdiff_t(_names[names].End), '\0');
}

std::vector<CoursePtr> CourseCatalogue::Search(std::string_view query) const
{
    if (Text::IsBlank(query))
        return _courses;
    auto places = FindPlaces(Text::Fold(Text::Trim(query)));
    // Only if no course has the whole query are its words looked up one by one, keeping the places
    // that have them all. The binary search relies on FindPlaces returning places in ascending
    // order.
    if (auto const words = Text::SearchWords(query); places.empty() && words.size() > 1) {
        places = FindPlaces(words.front());
        for (auto word = words.begin() + 1; word != words.end() && !places.empty(); ++word) {
            auto const others = FindPlaces(*word);
            std::erase_if(places, [&](std::size_t place) { return !std::ranges::binary_search(others, place); });
        }
    }
    std::vector<CoursePtr> found;
    found.reserve(places.size());
    for (auto const place : places)
        found.push_back(_courses[place]);
    return found;
}

std::vector<std::size_t> CourseCatalogue::FindPlaces(std::string const& wanted) const
{
    if (wanted.find('\0') != std::string::npos)
        return {};
    std::vector<std::size_t> places;
    if (auto const byId = _places.find(StringExtensions::AsLong(wanted)); byId != _places.end())
        places.push_back(byId->second);
    std::size_t names = 0;
    // After a hit the search jumps to the next course's part, so this loop adds a course only
    // once. With ends at 10, 25 and 40, a match at 12 belongs to entry 1, and the search goes on
    // at 25.
    for (auto match = _text.find(wanted); match != std::string::npos; match = _text.find(wanted, _names[names].End)) {
        while (_names[names].End <= match)
            ++names;
        places.push_back(_names[names].Place);
    }
    if (TranslatedCountrySearch::IsNeeded()) {
        TranslatedCountrySearch translated(wanted);
        for (std::size_t place = 0; place < _courses.size(); ++place) {
            if (translated.Matches(*_courses[place]))
                places.push_back(place);
        }
    }
    // A replaced course has its names at the end of the text, and hits by id or country are added
    // separately, so places can be out of order or double.
    if (!std::ranges::is_sorted(places))
        std::ranges::sort(places);
    places.erase(std::ranges::unique(places).begin(), places.end());
    return places;
}

std::string CourseCatalogue::Save(std::vector<CoursePtr> const& courses, std::string_view cursor)
{
    GzipWriter file;
    file.Write(ByteOrderMark);
    for (auto const& course : courses) {
        file.Write("COURSE ");
        file.Write(Json::Write(*course, {.SkipNulls = true, .ByName = true}));
        file.Write("\n");
    }
    file.Write("CURSOR ");
    file.Write(cursor);
    file.Write("\n");
    return file.Finish();
}

ErrorPtr CourseCatalogue::Load(std::string_view file)
{
    GzipReader reader(file);
    std::string buffer(BufferSize, '\0');
    std::size_t used = 0; // The start of a line whose end hasn't come yet.
    bool isStart = true;
    ErrorPtr error;
    while (!error && !reader.IsAtEnd()) {
        if (used == buffer.size())
            buffer.resize(2 * buffer.size());
        auto const count = reader.Read(buffer.data() + used, buffer.size() - used);
        if (count == 0 && !reader.IsAtEnd()) {
            error = Error::Make("The file is damaged", ErrorCode::IOError);
            break;
        }
        std::string_view text(buffer.data(), used + count);
        if (std::exchange(isStart, false) && text.starts_with(ByteOrderMark))
            text.remove_prefix(std::strlen(ByteOrderMark));
        for (auto end = text.find('\n'); !error && end != std::string_view::npos; end = text.find('\n')) {
            error = LoadLine(text.substr(0, end));
            text.remove_prefix(end + 1);
        }
        // The last line may lack its line break. If it has one, the text is empty here and
        // LoadLine ignores it.
        if (!error && reader.IsAtEnd())
            error = LoadLine(text);
        // The unfinished line moves to the front, and the next piece is read in behind it. If a
        // piece ends with "COU" after a line break, these 3 bytes stay and used is 3.
        used = text.size();
        std::memmove(buffer.data(), text.data(), used);
    }
    // A cursor could lead past courses that were lost, so fetching has to begin at the start
    // again.
    if (error)
        Cursor.clear();
    return error;
}

ErrorPtr CourseCatalogue::LoadLine(std::string_view line)
{
    auto const blank = line.find_first_of(" \t");
    auto const word = line.substr(0, blank);
    auto const rest = blank == std::string_view::npos ? std::string_view() : line.substr(blank + 1);
    if (word == "CURSOR")
        Cursor = rest;
    // Cursor lines end here too, and lines with other words are skipped without an error.
    if (word != "COURSE")
        return nullptr;
    auto course = std::make_shared<Course>();
    if (auto const error = Json::ReadInto(*course, rest))
        return error;
    if (course->CourseId == 0)
        return Error::Make("A line has no course", ErrorCode::IOError);
    Set(std::move(course));
    return nullptr;
}

}
