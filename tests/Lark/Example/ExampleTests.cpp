// The examples of docs/screens.md, docs/stage.md and docs/controls.md are those in this folder, so they can't grow old.

#include "Stage/Resources.h"
#include "Stage/Templates/Template.h"

#include <doctest/doctest.h>

using namespace Lark::Stage;

namespace {

// Ends in a slash, so that paths can simply be appended. It must stand before IsDefined, whose
// initializer reads it: globals of one file are initialized in the order of their definitions.
std::string const Folder = Resources::Folder() + "/../";

// Their templates lie here and not in the application.
bool const IsDefined = [] {
    // This runs during static initialization, so the templates are there before a test asks for
    // them by these names.
    Templates::Define("UI/Play/StrokesPopup", Resources::Read(Folder + "tests/Lark/Example/StrokesPopup.xml"));
    Templates::Define("UI/Play/Rounds", Resources::Read(Folder + "tests/Lark/Example/RoundsPage.xml"));
    Templates::Define("UI/Example/RoundHistory", Resources::Read(Folder + "tests/Lark/Example/RoundHistory.xml"));
    Templates::Define("UI/Example/RoundRow", Resources::Read(Folder + "tests/Lark/Example/RoundRow.xml"));
    return true;
}();

}

TEST_CASE("The documents show the examples as they are")
{
    auto const check = [](std::string const& document, std::initializer_list<std::string> names) {
        auto const page = Resources::Read(Folder + "docs/" + document);
        for (auto const& name : names) {
            CAPTURE(name);
            auto const file = Resources::Read(Folder + "tests/Lark/Example/" + name);
            // An empty file would pass the next check, since "\n```" is found in pages with a code
            // block.
            CHECK_FALSE(file.empty());
            // The whole file must stand there, from the start of a line to the closing fence.
            CHECK(page.find("\n" + file + "```") != std::string::npos);
        }
    };
    check("stage.md", {"StrokesPopup.xml", "StrokesPopup.h", "StrokesPopup.cpp", "StrokesPopupTests.cpp"});
    check("screens.md",
        {"RoundHistoryAPI.h", "RoundHistory.xml", "Example.csv", "RoundHistoryView.cpp", "RoundRow.xml", "RoundRow.h",
            "RoundRow.cpp", "RoundHistoryViewTests.cpp"});
    check("controls.md", {"RoundsPage.xml", "RoundsPage.cpp"});
}
