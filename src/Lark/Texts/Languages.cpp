/*
 * Keeps the texts of all languages in memory and answers for the current one. The first use of any
 * function that needs the tables reads the packaged ones, and imports go through the same Merge on
 * top of them. Codes only grow until a reset, so a language's position stays valid as the index
 * into each term's texts. Whatever changes the language or the texts ends with ShowChanges.
 */
#include "Lark/Texts/Languages.h"

#include <algorithm>
#include <functional>
#include <unordered_map>
#include <utility>

#include "Core/Log.h"
#include "Core/Text.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Resources.h"
#include "Stage/Text/Terms.h"

namespace Lark::Texts::Languages {

namespace {

// Lets the map be searched with a string_view, without building a string for each lookup.
struct Hash : std::hash<std::string_view> {
    using is_transparent = void;
};

struct Tables {
    std::vector<std::string> Codes = {"en"};
    // The texts of a term stand in the order of the codes; a language without one has an empty text or none at all.
    std::unordered_map<std::string, std::vector<std::string>, Hash, std::equal_to<>> Terms;
    // A position in Codes; 0 is English.
    size_t Current = 0;
};

using Record = std::vector<std::string>;

// Only \n and \t are replaced. A backslash before anything else, or at the end, stays as it is.
std::string Unescape(std::string_view field)
{
    std::string text;
    text.reserve(field.size());
    for (size_t i = 0; i < field.size(); ++i) {
        char const next = field[i] == '\\' && i + 1 < field.size() ? field[i + 1] : '\0';
        if (next == 'n' || next == 't') {
            text += next == 'n' ? '\n' : '\t';
            ++i;
        } else {
            text += field[i];
        }
    }
    return text;
}

// Takes one record from the front of the table. False at quotes that never end.
bool TakeRecord(std::string_view& table, Record& record)
{
    record.clear();
    for (;;) {
        std::string field;
        if (table.starts_with('"')) {
            table.remove_prefix(1);
            for (;;) {
                auto const quote = table.find('"');
                if (quote == std::string_view::npos)
                    return false;
                field += table.substr(0, quote);
                table.remove_prefix(quote + 1);
                // A quote right after a quote stands for one quote in the text; anything else ends
                // the quoted part. So "a ""b"";c" is the one field a "b";c.
                if (!table.starts_with('"'))
                    break;
                field += '"';
                table.remove_prefix(1);
            }
        }
        auto const end = std::min(table.find_first_of(";\n"), table.size());
        auto rest = table.substr(0, end);
        // Tables with Windows line ends would otherwise carry the \r into their last field.
        if (rest.ends_with('\r'))
            rest.remove_suffix(1);
        record.push_back(Unescape(field.append(rest)));
        bool const isLast = end == table.size() || table[end] == '\n';
        // The last line may lack a line break, and then there is no separator to skip.
        table.remove_prefix(std::min(end + 1, table.size()));
        if (isLast)
            return true;
    }
}

ErrorPtr Merge(Tables& tables, std::string_view table)
{
    // A byte order mark would make the first field differ from "Term".
    if (table.starts_with("\xEF\xBB\xBF"))
        table.remove_prefix(3);
    Record header;
    if (!TakeRecord(table, header) || header.size() < 2 || header[0] != "Term")
        return Error::Make("A language table begins with \"Term\" and the codes of its languages", ErrorCode::Parsing);

    // All records are read before the tables are touched, so that a bad line can't leave half an
    // import behind.
    std::vector<Record> records;
    for (int line = 2; !table.empty(); ++line) {
        Record record;
        if (!TakeRecord(table, record))
            return Error::Make("Quotes without an end in line " + std::to_string(line), ErrorCode::Parsing);
        // Also keeps the index into the columns within bounds further down.
        if (record.size() > header.size())
            return Error::Make("Too many fields in line " + std::to_string(line), ErrorCode::Parsing);
        // A record has at least one field here, even from an empty line. Those without a term are
        // dropped.
        if (!record[0].empty())
            records.push_back(std::move(record));
    }

    std::vector<size_t> columns;
    for (size_t i = 1; i < header.size(); ++i) {
        auto const code = Text::ToLower(Text::Trim(header[i]));
        auto const found = std::ranges::find(tables.Codes, code);
        // Where each column's texts belong. With en and de known, the header Term;fr;en gives 2
        // and 0, and fr is then appended at position 2.
        columns.push_back(size_t(found - tables.Codes.begin()));
        if (found == tables.Codes.end())
            tables.Codes.push_back(code);
    }
    for (auto& record : records) {
        auto& texts = tables.Terms[std::move(record[0])];
        // Makes room for languages added since the term was first seen. Terms that this table
        // doesn't mention stay shorter.
        texts.resize(std::max(texts.size(), tables.Codes.size()));
        for (size_t i = 1; i < record.size(); ++i) {
            if (!record[i].empty())
                texts[columns[i - 1]] = std::move(record[i]);
        }
    }
    return nullptr;
}

// Empty until the first use and after a reset.
std::optional<Tables> s_loaded;

Tables& Get()
{
    if (!s_loaded) {
        s_loaded.emplace();
        for (auto const& name : Stage::Resources::List("languages", ".csv")) {
            auto const path = Stage::Resources::Find("languages/" + name);
            // A table that can't be read is logged and skipped; the others still load. Where two
            // tables hold the same text, the later one in the list wins.
            if (auto const error = Merge(*s_loaded, Stage::Resources::Read(path)))
                Log::Error(name + ": " + error->Message);
        }
    }
    return *s_loaded;
}

std::optional<std::string> FindIn(size_t language, std::string_view term)
{
    auto const& terms = Get().Terms;
    auto const found = terms.find(term);
    // The list of texts can end before this language, so its size is tested before the index is
    // used.
    if (found == terms.end() || found->second.size() <= language || found->second[language].empty())
        return std::nullopt;
    return found->second[language];
}

void ShowChanges()
{
    // The cache goes first, so that labels asking again don't get the former texts from it.
    ScriptLocalization::ClearCache();
    Stage::Terms::OnLanguageChanged();
}

}

std::vector<std::string> const& All() { return Get().Codes; }

// The reference is good for immediate use: an import that adds a language may move the codes, and
// a reset destroys them.
std::string const& Current() { return Get().Codes[Get().Current]; }

bool SetCurrent(std::string_view code)
{
    auto& tables = Get();
    // Compared exactly. Codes from tables are in lower case, so "DE" isn't found where "de" is.
    auto const found = std::ranges::find(tables.Codes, code);
    if (found == tables.Codes.end())
        return false;
    tables.Current = size_t(found - tables.Codes.begin());
    ShowChanges();
    return true;
}

std::optional<std::string> Find(std::string_view term) { return FindIn(Get().Current, term); }

// English stays at 0, because the codes begin with it and new ones are added behind.
std::optional<std::string> FindEnglish(std::string_view term) { return FindIn(0, term); }

ErrorPtr Import(std::string_view table)
{
    if (auto error = Merge(Get(), table))
        return error;
    ShowChanges();
    return nullptr;
}

void Reset()
{
    // The packaged tables are read again at the next lookup.
    s_loaded.reset();
    ShowChanges();
}

}
