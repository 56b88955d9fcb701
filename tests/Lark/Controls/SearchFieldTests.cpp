/*
 * Types into a search box, clears it with its close icon, and checks that this ends the edit with
 * an empty text.
 */
#include <doctest/doctest.h>

#include "Stage/StageTest.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/InputField.h"

using namespace Lark;
using namespace Lark::Stage;

TEST_CASE_FIXTURE(StageTest, "Clearing a search box runs the search for the empty text")
{
    auto const box = Templates::Instantiate("Controls/SearchField", Root);
    auto const field = box->GetComponent<InputField>();
    // Not empty at first, so that an empty value later proves the event came.
    std::string lastSearch = "none";
    field->OnEndEdit.Add(field, [&](std::string const& text, EndEditReason) { lastSearch = text; });
    Step();
    CHECK_FALSE(Shows("icon:close"));
    Tap(box);
    TheScene.GetInput().Type("Tern");
    Step();
    Tap("icon:close");
    CHECK(field->Text().empty());
    CHECK(lastSearch.empty());
    CHECK_FALSE(Shows("icon:close"));
    CHECK(field->IsSelected()); // For the next search.
    // The handler refers to a local variable and must go before that does.
    field->OnEndEdit.Remove(field);
}
