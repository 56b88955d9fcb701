/*
 * Shows a course's holes in two grids, the first nine and the next nine, with rows for number, par
 * and two stroke indexes. Setup hands each grid the whole list and a starting index, and
 * PopulateHoleSet clears it before filling, so Setup can be called again for another course.
 */
#include "Lark/Courses/Screens/Page/CourseHolesTable.h"

#include <algorithm>
#include <functional>
#include <span>

#include "Lark/Results/Screens/Cards/ScorecardBuilder.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Courses {

using Results::ScorecardRowStyle;
using Texts::ScriptLocalization::Get;

namespace {

void PopulateHoleSet(Results::ScorecardBuilder& grid, std::span<CourseHole const> all, size_t first,
    std::string const& sumTitle, int par)
{
    constexpr size_t Nine = 9;
    grid.Clear();
    // The grid has already been cleared, so a hidden one holds no cells of a former course.
    grid.GetNode()->SetActive(first < all.size());
    if (first >= all.size())
        return;
    // The value may be a member of CourseHole or a lambda, as std::invoke takes both.
    auto const addRow = [&](char const* term, ScorecardRowStyle style, auto value, std::string const& sum) {
        style.Height = 68;
        grid.AddRow(Get(term), style);
        // Stops at the end of a short course. With 12 holes the second grid starts at index 9 and
        // gets 3 cells, then the sum.
        for (auto const& hole : all.subspan(first, std::min(Nine, all.size() - first)))
            grid.AddCell(std::to_string(std::invoke(value, hole)));
        grid.AddCell(sum, /*isLast=*/true);
    };
    addRow("Hole", ScorecardRowStyle::Header(), &CourseHole::HoleNumber, sumTitle);
    addRow("Scorecard_Par", ScorecardRowStyle::Score(), &CourseHole::Par, std::to_string(par));
    addRow("UICourseScorecardScript_1", ScorecardRowStyle::Plain(), &CourseHole::HcpMen, "");
    addRow(
        "UICourseScorecardScript_2", ScorecardRowStyle::Plain(),
        [](CourseHole const& hole) { return hole.GetStrokeIndex(Gender::female); }, "");
}

}

void CourseHolesTable::Setup(Course const& course)
{
    // A course without a scorecard gets an empty one, which hides both grids.
    auto const card = course.Scorecard.value_or(CourseScorecard());
    PopulateHoleSet(*_front, card.Holes, 0, Get("CourseView_106"), card.OutPar());
    PopulateHoleSet(*_back, card.Holes, 9, Get("CourseView_114"), card.InPar());
}

MemberTable const& CourseHolesTable::Members()
{
    static auto const table = MemberTable::Of<CourseHolesTable>({
        Field<&CourseHolesTable::_front>(),
        Field<&CourseHolesTable::_back>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<CourseHolesTable>("CourseHolesTable");

}
