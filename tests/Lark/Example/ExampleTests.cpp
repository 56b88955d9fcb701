// The example of docs/stage.md is the one in this folder, so it can't grow old.

#include "Stage/Resources.h"
#include "Stage/Templates/Template.h"

#include <doctest/doctest.h>

using namespace Lark::Stage;

namespace {

std::string const Folder = Resources::Folder() + "/../";

// Its template lies here and not in the application.
bool const IsDefined = [] {
    Templates::Define("UI/Overlays/StrokesPopup", Resources::Read(Folder + "tests/Lark/Example/StrokesPopup.xml"));
    return true;
}();

}

TEST_CASE("The page about the stage shows the example as it is")
{
    auto const page = Resources::Read(Folder + "docs/stage.md");
    for (auto const name : {"StrokesPopup.xml", "StrokesPopup.h", "StrokesPopup.cpp", "StrokesPopupTests.cpp"}) {
        CAPTURE(name);
        auto const file = Resources::Read(Folder + "tests/Lark/Example/" + name);
        CHECK_FALSE(file.empty());
        CHECK(page.find("\n" + file + "```") != std::string::npos);
    }
}
