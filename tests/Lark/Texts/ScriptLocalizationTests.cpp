/*
 * Checks the texts of the app from two sides. The first tests search sources, templates and
 * packaged data with patterns and compare the terms they find with the language tables. The others
 * call Languages and ScriptLocalization directly, for fallbacks, arguments, imported tables and
 * chains of errors. The language and the imported tables are shared state, so each test runs in a
 * fixture that resets them.
 */
#include "Lark/Texts/ScriptLocalization.h"

#include <doctest/doctest.h>

#include <filesystem>
#include <map>
#include <regex>
#include <set>

#include "Core/IOUtils.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/Languages.h"
#include "Stage/Resources.h"

using namespace Lark;
using namespace Lark::Texts;

namespace {

// Resets on both sides, so that a test neither starts with the tables or language of an earlier
// one nor leaves its own behind.
struct EnglishFixture {
    EnglishFixture() { Languages::Reset(); }
    ~EnglishFixture() { Languages::Reset(); }
};

using Terms = std::map<std::string, std::string>; // With a file that names them.

// The first group of the pattern is the term. emplace keeps an existing entry, so a term found
// twice stays with the file that named it first.
void AddTerms(Terms& terms, std::string const& file, std::string const& text, std::regex const& pattern)
{
    for (std::sregex_iterator i(text.begin(), text.end(), pattern), end; i != end; ++i)
        terms.emplace((*i)[1], file);
}

// Where a term is written out in the files below a folder.
Terms FindTerms(std::string const& folder, std::set<std::string> const& extensions, std::regex const& pattern)
{
    // For files that import the function.
    std::string const import = "ScriptLocalization::Get;";
    // The character before Get may not be a letter, digit, underscore, dot, colon or closing angle
    // bracket. So Get("Group") is found, but cache.Get("Group"), cache->Get("Group") and
    // Other::Get("Group") are not.
    std::regex const shortPattern(R"((?:^|[^\w.:>])Get\(\s*"([^"{]+)\")");
    Terms terms;
    for (auto const& file : std::filesystem::recursive_directory_iterator(folder)) {
        if (!extensions.contains(file.path().extension().string()))
            continue;
        auto const path = file.path().string();
        auto const text = IOUtils::FileRead(path).value_or("");
        AddTerms(terms, path, text, pattern);
        if (text.find(import) != std::string::npos)
            AddTerms(terms, path, text, shortPattern);
    }
    return terms;
}

}

TEST_CASE_FIXTURE(EnglishFixture, "Every term that code, templates and packaged data name has an English text")
{
    // The path is relative, so the tests must be started from the folder that holds src. Texts
    // with an opening brace are not matched, as they are put together at run time or are defaults
    // with arguments.
    auto terms = FindTerms("src/Lark", {".cpp", ".h"},
        std::regex(R"((?:(?:ScriptLocalization|Terms)::\w+|SetTerm|\w*Term\w*\s*=|\bGetText)\s*\(?\s*"([^"{]+)\")"));
    // One term that must be found, as a pattern that matched nothing would let the loop below
    // pass.
    CHECK(terms.contains("Individual"));
    terms.merge(FindTerms(Stage::Resources::Folder(), {".xml"}, std::regex(R"(\b\w*Term="([^"{]+)\")")));
    terms.merge(FindTerms(Stage::Resources::Folder(), {".json"}, std::regex(R"(\w*Term"\s*:\s*"([^"]+)\")")));
    // This file also names terms under keys that don't end in Term, so it gets a pattern of its
    // own.
    AddTerms(terms, "Popups.json", Stage::Resources::Read(Stage::Resources::Find("Popups.json")),
        std::regex(R"((?:Text|Override|label)\"\s*:\s*"([^"]+)\")"));
    for (auto const& [term, file] : terms)
        CHECK_MESSAGE(Languages::FindEnglish(term), term << " (" << file << ") has no line in resources/languages");
}

TEST_CASE_FIXTURE(EnglishFixture, "Templates for golfers show terms, not English texts")
{
    // Matches a text with two letters in a row before the first brace or ampersand. "Add round" is
    // found, while "12:30" and "{Name}" are not. The leading space keeps out attributes that
    // merely end in Text.
    auto const texts =
        FindTerms(Stage::Resources::Folder(), {".xml"}, std::regex(R"(\sText="([^"{&]*[A-Za-z]{2}[^"]*)\")"));
    std::set<std::string> const names = {"Lark", "Google", "Apple"};
    std::regex const forDevelopers("Specimen|Examples|Scenes|Developer|CheatMenu");
    for (auto const& [text, file] : texts) {
        bool const isTranslated = Languages::FindEnglish(text) || names.contains(text); // Some templates take terms so.
        CHECK_MESSAGE((isTranslated || std::regex_search(file, forDevelopers)), text << " in " << file);
    }
}

TEST_CASE_FIXTURE(EnglishFixture, "Language tables are sound, and no term stands in two of them")
{
    std::map<std::string, std::string> tables; // By term.
    // A term is what stands between a line break and the first semicolon. The header has no line
    // break before it and so is not taken for a term.
    std::regex const pattern(R"(\n([^;\n]+);)");
    for (auto const& name : Stage::Resources::List("languages", ".csv")) {
        auto const table = Stage::Resources::Read(Stage::Resources::Find("languages/" + name));
        // Import returns an error, or nothing if it took the table.
        CHECK_MESSAGE(!Languages::Import(table), name);
        for (std::sregex_iterator i(table.begin(), table.end(), pattern), end; i != end; ++i) {
            // If the term is already there, emplace changes nothing and first points to the older
            // entry, which names the other table.
            auto const [first, isNew] = tables.emplace((*i)[1], name);
            CHECK_MESSAGE(isNew, first->first << " stands in " << first->second << " and " << name);
        }
    }
}

TEST_CASE_FIXTURE(EnglishFixture, "Every named error of a subject has a text for people")
{
// The catalogue included below calls this macro for its entries, so a new error there is checked
// without a change here. Errors without a positive code and network errors are left out.
#define LARK_ERROR(name, code, subCode, statusCode, severity, message)                                                 \
    if (Error::name()->Code > 0 && !Error::name()->IsNetworkError())                                                   \
        CHECK_MESSAGE(ScriptLocalization::HasLocalization(Error::name()), #name);
#include "Core/ErrorCatalogue.inc"
#undef LARK_ERROR
}

TEST_CASE_FIXTURE(EnglishFixture, "Texts fall back to the default, and arguments go where they fit")
{
    CHECK(ScriptLocalization::Get("Nobody_Wrote_This") == "Nobody_Wrote_This");
    CHECK(ScriptLocalization::Get("Greeting", "Hello {0}", "Ann") == "Hello Ann");
    // The first call has cached its default for this term, so the new default has no effect until
    // the cache is cleared.
    CHECK(ScriptLocalization::Get("Greeting", "Bye {0}", "Ann") == "Hello Ann");
    ScriptLocalization::ClearCache();
    CHECK(ScriptLocalization::Get("Greeting", "Bye {0}", "Ann") == "Bye Ann");
    CHECK(ScriptLocalization::Get("", "Hello {0}", "Ann") == "Hello {0}");

    // There is one argument, so just {0} could be filled. If a placeholder is broken or has no
    // argument, the whole text comes back unchanged: "{0} and {1}" keeps even its {0}.
    for (std::string const text : {"Hello {1}", "{0} and {1}", "{0", "0}", "{x}"})
        CHECK(ScriptLocalization::InjectArgs(text, {"Ann"}) == text);
    // Doubled braces stand for single ones, and 0.0 asks for one decimal, which rounds 1.25 up to
    // 1.3.
    CHECK(ScriptLocalization::InjectArgs("{{{0:0.0}}}", {1.25}) == "{1.3}");
}

TEST_CASE_FIXTURE(EnglishFixture, "Languages are added and changed by a table, and a broken one changes nothing")
{
    // A quoted cell may hold a semicolon, a doubled quote stands for one quote, and a written \n
    // becomes a line break. The row of Lines has no Finnish cell.
    CHECK_FALSE(Languages::Import("Term;en;fi\r\nGroup;Party;Ryhmä\r\nLines;\"One;\\nand \"\"two\"\"\";\n"));
    CHECK(ScriptLocalization::Get("Group") == "Party");
    CHECK(ScriptLocalization::Get("Lines") == "One;\nand \"two\"");
    REQUIRE(Languages::SetCurrent("fi"));
    CHECK(ScriptLocalization::Get("Group") == "Ryhmä");
    // Get falls back to English for a term that Finnish lacks, while Find in the next line reports
    // it as missing.
    CHECK(ScriptLocalization::Get("Failure_Unknown") == *Languages::FindEnglish("Failure_Unknown"));
    CHECK_FALSE(ScriptLocalization::Find("Lines"));

    // The third table has a good row for Group before its unclosed quote, and the fourth has a row
    // with more cells than its header. Group must still be Party afterwards, so a table may take
    // effect only once it has been read to its end.
    for (auto const table : {"", "Group;Band\n", "Term;en\nGroup;Band\nLines;\"One", "Term;en\nGroup;Band;More\n"})
        CHECK(Languages::Import(table));
    CHECK(*Languages::FindEnglish("Group") == "Party");
    CHECK_FALSE(Languages::SetCurrent("xx"));
    CHECK(Languages::Current() == "fi");
}

TEST_CASE_FIXTURE(EnglishFixture, "Errors are told by their terms, from the outermost to the cause")
{
    REQUIRE_FALSE(Languages::Import("Term;en\nError_Code-7;Seven\nError_Code-7_Sub-2_DGU;Two\n"));
    auto const error = [](int code, int subCode, int status = 0) {
        return Error::Make("plain", code, subCode, status);
    };

    CHECK(ScriptLocalization::GenerateErrorContentLocKey(*error(7, 2)->SetActor("DGU")) == "Error_Code-7_Sub-2_DGU");
    // A 503 shares the term of 500, while a 403 has its own.
    CHECK(ScriptLocalization::GenerateErrorContentLocKey(*error(0, 5, 503)) == "Error_Status-500");
    CHECK(ScriptLocalization::GenerateErrorContentLocKey(*error(0, 5, 403)) == "Error_Status-403");
    CHECK_FALSE(ScriptLocalization::GenerateErrorContentLocKey(*error(0, 5, 404)));
    CHECK(ScriptLocalization::FormatMessage(nullptr, true) == ScriptLocalization::Get("Failure_Unknown"));
    CHECK(ScriptLocalization::FormatTitle(error(7, 0)) == ScriptLocalization::Get("ErrorDefaultHeadline"));
    CHECK(ScriptLocalization::FormatMessage(error(7, 2)->SetActor("DGU"), false) == "Two");
    // Without a term for the exact sub code and actor, the text of the code alone is used.
    CHECK(ScriptLocalization::FormatMessage(error(7, 0)->SetActor("DGU"), false) == "Seven");
    CHECK(ScriptLocalization::FormatMessage(error(7, 9), false) == "Seven");

    // From the outside in: code 7 gives "Seven", the error without codes adds nothing, and the 404
    // adds its text in small italics. The innermost adds no text, but with details asked for, its
    // codes 7 and 2 and its request id end the message.
    auto const chain = error(7, 0)->Wrap(error(0, 0)->Wrap(error(0, 0, 404)->Wrap(error(7, 2)->SetRequestId("R"))));
    auto const gone = ScriptLocalization::Get("Error_Code-404");
    CHECK(ScriptLocalization::FormatMessage(chain, false) == "Seven\n\n<size=30><i>" + gone);
    CHECK(ScriptLocalization::FormatMessage(chain, true)
        == "Seven\n\n<size=30><i>" + gone + "<size=30>\n\nCode: 7 SubCode: 2\n<size=25>R");
    // With no code to show, the details give the HTTP status instead.
    CHECK(ScriptLocalization::FormatMessage(error(0, 0, 404), true) == gone + "\n\n<size=30>Status Code: 404");
}
