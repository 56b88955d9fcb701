/*
 * Builds a column for each hole of the round and keeps the pager and the marked column in step. A
 * tap on a column only moves the pager; the selection itself is made in the panel handler, which
 * marks the column and then announces its hole. Scores go to the columns that exist at that
 * moment, so they have to be set after the setup.
 */
#include "Lark/Play/Screens/Entry/HoleScoresController.h"

#include <algorithm>

#include "Lark/Play/Screens/Entry/PooledParts.h"
#include "Stage/Controls/SnapPager.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Play {

using namespace Game::HolesTypeExtensions;

void HoleScoresController::Setup(Game::GameEvent const& game, Game::EventRound const& round, int currentHole)
{
    auto const course = game.GetCourseById(round.CourseId());
    auto const count = course ? HoleCount(round.HolesType()) : 0;
    auto const firstHole = ConvertToBack9(round.HolesType(), 1);
    // Has to be compared before the columns are resized and renumbered. The count alone isn't
    // enough: holes 1 to 9 and 10 to 18 are both nine columns, but start differently.
    bool const hasSameHoles = count == std::ssize(_columns) && (count == 0 || _columns[0]->HoleNumber() == firstHole);

    ResizeParts(_columns, size_t(count), _holeColumn, _scroll->Content.Get());
    for (int index = 0; index < count; ++index) {
        auto const hole = firstHole + index;
        _columns[size_t(index)]->Setup(hole, course->GetHole(hole).Par, [this](int tapped) { SetToHole(tapped); });
    }
    // Only now do the columns carry their new numbers, by which the jump finds its page.
    if (!hasSameHoles)
        JumpToHole(currentHole);
}

void HoleScoresController::SetScores(std::vector<ScoreCells> const& rows, bool playingRudev)
{
    for (auto const& column : _columns)
        column->SetScores(rows, playingRudev);
}

int HoleScoresController::IndexOf(int holeNumber) const
{
    auto const found = std::ranges::find(_columns, holeNumber, [](auto const& column) { return column->HoleNumber(); });
    // The fallback of 0 is also returned when there are no columns, so an index from here still
    // needs a check before use.
    return found == _columns.end() ? 0 : int(found - _columns.begin());
}

void HoleScoresController::SetToHole(int holeNumber) { _scroll->GoTo(IndexOf(holeNumber)); }

void HoleScoresController::JumpToHole(int holeNumber)
{
    _scroll->JumpTo(IndexOf(holeNumber));
    OnPanelChanged_SelectHole(IndexOf(holeNumber)); // The same page may be another hole now.
}

void HoleScoresController::OnPanelChanged_SelectHole(int selectedPanel)
{
    for (int index = 0; index < std::ssize(_columns); ++index)
        _columns[size_t(index)]->SetSelected(index == selectedPanel);
    // Without columns, page 0 fails this test and no hole is announced.
    if (selectedPanel < std::ssize(_columns))
        OnHoleSelected(_columns[size_t(selectedPanel)]->HoleNumber());
}

MemberTable const& HoleScoresController::Members()
{
    static auto const table = MemberTable::Of<HoleScoresController>({
        Field<&HoleScoresController::_scroll>(),
        Field<&HoleScoresController::_holeColumn>(),
        Handler<&HoleScoresController::OnPanelChanged_SelectHole>(),
    });
    return table;
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<HoleScoresController>("HoleScoresController");

}
