// Here, where the components of all features are known.
#include "Stage/Templates/Template.h"

#include <filesystem>
#include <regex>

#include <doctest/doctest.h>

#include "Core/IOUtils.h"
#include "Stage/Resources.h"
#include "Stage/StageTest.h"
#include "Stage/Templates/Theme.h"

using namespace Lark::Stage;

TEST_CASE_FIXTURE(StageTest, "Every template and the theme load without a fault")
{
    for (auto const& error : Theme::Load())
        FAIL_CHECK(error);
    for (auto const& name : Templates::Names()) {
        for (auto const& error : Templates::Check(name))
            FAIL_CHECK(error << " (in " << name << ")");
    }
}

TEST_CASE_FIXTURE(StageTest, "Every icon that a template names is in the theme")
{
    Theme::Load();
    std::regex const icon(R"re(\b\w*Icon="([a-z][a-z0-9_]*)")re");
    int found = 0;
    for (auto const& file : std::filesystem::recursive_directory_iterator(Resources::Folder())) {
        if (file.path().extension() != ".xml")
            continue;
        auto const text = Lark::IOUtils::FileRead(file.path().string()).value_or("");
        for (std::sregex_iterator i(text.begin(), text.end(), icon), end; i != end; ++i, ++found)
            CHECK_MESSAGE(!Theme::FindIcon((*i)[1].str()).empty(), (*i)[1] << " in " << file.path().string());
    }
    CHECK(found > 50);
}
