// Here, where the components of all features are known.
#include "Stage/Templates/Template.h"

#include <filesystem>
#include <regex>
#include <set>

#include <doctest/doctest.h>

#include "Core/IOUtils.h"
#include "Core/Log.h"
#include "Stage/Resources.h"
#include "Stage/StageTest.h"
#include "Stage/Templates/Theme.h"

using namespace Lark::Stage;

namespace {

// The first group of every match in the templates' files, with the file.
std::set<std::pair<std::string, std::string>> FindInTemplates(std::regex const& pattern)
{
    std::set<std::pair<std::string, std::string>> found;
    for (auto const& file : std::filesystem::recursive_directory_iterator(Resources::Folder())) {
        if (file.path().extension() != ".xml")
            continue;
        auto const text = Lark::IOUtils::FileRead(file.path().string()).value_or("");
        for (std::sregex_iterator i(text.begin(), text.end(), pattern), end; i != end; ++i)
            found.emplace((*i)[1].str(), file.path().string());
    }
    return found;
}

}

TEST_CASE_FIXTURE(StageTest, "Every template and the theme load without a fault")
{
    for (auto const& error : Theme::Load())
        FAIL_CHECK(error);
    auto const sink = Lark::Log::SetSink([](Lark::LogLevel, std::string_view) {}); // Components miss their services.
    std::set<std::string> included;
    for (auto const& [name, file] : FindInTemplates(std::regex(R"re(<Use Template="([^"]*)")re")))
        included.insert(name);
    for (auto const& name : Templates::Names()) {
        for (auto const& error : Templates::Check(name)) {
            // A button may call a component of the templates that include it, and is checked with those.
            if (!included.contains(name) || error.find("Button.OnClick can't take") == std::string::npos)
                FAIL_CHECK(error << " (in " << name << ")");
        }
    }
    Lark::Log::SetSink(sink);
}

TEST_CASE_FIXTURE(StageTest, "Every icon that a template names is in the theme")
{
    Theme::Load();
    auto const icons = FindInTemplates(std::regex(R"re(\b\w*Icon="([a-z][a-z0-9_]*)")re"));
    for (auto const& [icon, file] : icons)
        CHECK_MESSAGE(!Theme::FindIcon(icon).empty(), icon << " in " << file);
    CHECK(icons.size() > 50);
}
