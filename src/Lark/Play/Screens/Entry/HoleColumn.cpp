/*
 * Fills one hole's column of score entry and the score cells below its heading. The column is
 * given its number, par and tap callback first; the rows' scores come after, since the number
 * decides which score a cell looks up. Cells are reused between fills, and the rows passed in fix
 * their position and height, so that a cell lines up with its row.
 */
#include "Lark/Play/Screens/Entry/HoleColumn.h"

#include <utility>

#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Game/Model/Operations/HoleLookups.h"
#include "Lark/Game/Model/Operations/ScoreUtils.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/Play/Screens/Entry/PooledParts.h"
#include "Stage/Controls/SelectionLook.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Play {

using namespace Game;
using namespace Stage;

void ScoreObject::Setup(HoleScorePtr const& score, bool playingRudev)
{
    // No score counts as -1, which keeps the code below from touching a null pointer: the engine
    // is asked only above 0, and the `Rudev` flag is read only from 0 up.
    auto const strokes = score ? score->Strokes : -1;
    auto const result =
        strokes > 0 ? GameEngineBridge::GetResult(score->UserId, score->HoleNumber, /*primary=*/true) : std::nullopt;
    _score->SetText(ScoreUtils::ToScoreString(strokes));
    _netScore->SetText(GameLocalizationExtensions::GetMatchResult(result.value_or("")));
    _isRudev->SetActive(playingRudev && strokes >= 0 && score->Rudev);
}

MemberTable const& ScoreObject::Members()
{
    static auto const table = MemberTable::Of<ScoreObject>({
        Field<&ScoreObject::_score>(),
        Field<&ScoreObject::_netScore>(),
        Field<&ScoreObject::_isRudev>(),
    });
    return table;
}

void HoleColumn::Setup(int holeNumber, int par, std::function<void(int)> onClickHole)
{
    _holeNumber = holeNumber;
    // A tap calls this without a check, and calling an empty std::function throws, so the callback
    // has to be a real one.
    _onClickAction = std::move(onClickHole);
    _holeNumberText->SetText(std::to_string(holeNumber));
    _parText->SetText("Par " + std::to_string(par));
}

void HoleColumn::SetScores(std::vector<ScoreCells> const& rows, bool playingRudev)
{
    ResizeParts(_scoreObjects, rows.size(), _cellTemplate, _cells.Get());
    for (size_t index = 0; index < rows.size(); ++index) {
        auto const& cell = _scoreObjects[index];
        cell->Setup(IHoleExtensions::FindHole(rows[index].Scores, _holeNumber), playingRudev);
        // Top counts downwards and the anchored position upwards, hence the minus: a row 230 below
        // the first gets -230.
        cell->GetNode()->SetAnchoredY(-rows[index].Top);
        cell->GetNode()->SetHeight(rows[index].Height);
    }
}

void HoleColumn::SetSelected(bool isSelected)
{
    for (auto const look : GetNode()->GetComponents<SelectionLook>())
        look->ShowSelected(isSelected);
}

MemberTable const& HoleColumn::Members()
{
    static auto const table = MemberTable::Of<HoleColumn>({
        Field<&HoleColumn::_holeNumberText>(),
        Field<&HoleColumn::_parText>(),
        Field<&HoleColumn::_cells>(),
        Field<&HoleColumn::_cellTemplate>(),
        Handler<&HoleColumn::OnClick_SelectHole>(),
    });
    return table;
}

static ComponentType const RegisteredCell = ComponentType::Add<ScoreObject>("ScoreObject");
static ComponentType const RegisteredColumn = ComponentType::Add<HoleColumn>("HoleColumn");

}
