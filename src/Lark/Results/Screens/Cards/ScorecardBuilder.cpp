/*
 * Builds a scorecard as rows of text cells taken from the pool. AddRow makes a row the current
 * one, and AddCell fills it from the left in the style that the row has kept. A row brings its own
 * first and last cell; the cells created between them are tracked apart. Clear hands everything
 * back, and the grid then needs a new row before it takes cells.
 */
#include "Lark/Results/Screens/Cards/ScorecardBuilder.h"

#include "Core/Log.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

#include <algorithm>

namespace Lark::Results {

using namespace Stage;
using Shell::ColorManager;

ScorecardRowStyle ScorecardRowStyle::Header()
{
    return {.Height = 60,
        .IsBold = true,
        .TextColor = ColorManager::GetColor("SCORE_ENTRY_WHITE"),
        .BackgroundColor = ColorManager::GetColor("DEEP")};
}

ScorecardRowStyle ScorecardRowStyle::Plain() { return {.TextColor = ColorManager::GetColor("CV_TEXT_GRAY")}; }

ScorecardRowStyle ScorecardRowStyle::Score()
{
    return {.Height = 88, .FontSize = 42, .IsBold = true, .TextColor = ColorManager::GetColor("INK_DEFAULT")};
}

ScorecardRowStyle ScorecardRowStyle::Net()
{
    return {.Height = 56, .IsBold = true, .TextColor = ColorManager::GetColor("CVGREEN")};
}

ScorecardRowStyle ScorecardRowStyle::Divider()
{
    return {.Height = 2, .TextColor = Color::Clear(), .BackgroundColor = ColorManager::GetColor("SEPARATOR")};
}

void ScorecardBuilderCell::Setup(std::string_view value, ScorecardRowStyle const& style)
{
    _valueText->SetText(value);
    _valueText->SetColor(style.TextColor);
    _valueText->ChangeStyle([&](TextStyle& text) {
        text.Size = style.FontSize;
        text.Weight = style.IsBold ? 700 : 500;
    });
}

void ScorecardBuilderCell::SetTextColor(Color color) { _valueText->SetColor(color); }

void ScorecardBuilderCell::SetSticker(Node* sticker)
{
    _stickers.emplace_back(sticker);
    sticker->SetParent(GetNode());
    sticker->SetActive(true);
}

void ScorecardBuilderCell::OnPooled() { PoolingSystem::Release(_stickers, /*clearList=*/true); }

void ScorecardBuilderRow::Setup(std::string_view title, ScorecardRowStyle const& style)
{
    // Kept for AddCell, which styles later cells from it; the caller's style may be a temporary.
    _style = style;
    _layoutElement->SetGiven(1, style.Height);
    _background->SetColor(style.BackgroundColor);

    // The title differs from the cells in size alone: with Score it is 36 beside cells of 42.
    auto titleStyle = style;
    titleStyle.FontSize = style.TitleSize;
    _firstCell->Setup(title, titleStyle);
    _firstCell->GetNode()->SetActive(!title.empty());
    // Hidden until AddCell is called with isLast. A row from the pool would otherwise show the sum
    // of its former use.
    _lastCell->GetNode()->SetActive(false);
}

void ScorecardBuilder::Clear()
{
    // Stickers go back before the cells that carry them, and the cells before their rows.
    for (auto const& cell : _createdCells)
        cell->OnPooled();
    PoolingSystem::Release(_createdCells, /*clearList=*/true);
    // The last cell belongs to its row and isn't in _createdCells, so its stickers need a release
    // of their own.
    for (auto const& row : _createdRows)
        row->_lastCell->OnPooled();
    PoolingSystem::Release(_createdRows, /*clearList=*/true);
    // Without this, AddCell would write into a row that is already back in the pool.
    _currentRow = {};
}

ScorecardBuilderRow* ScorecardBuilder::AddRow(std::string_view title, ScorecardRowStyle const& style)
{
    auto const row = PoolingSystem::Get(_rowTemplate);
    row->GetNode()->SetParent(GetNode());
    row->Setup(title, style);
    row->GetNode()->SetActive(true);
    _currentRow = _createdRows.emplace_back(row);
    return row;
}

ScorecardBuilderCell* ScorecardBuilder::AddCell(std::string_view value, bool isLast)
{
    if (!_currentRow) {
        Log::Error("ScorecardDrawer:No current row");
        return nullptr;
    }

    auto cell = _currentRow->_lastCell.Get();
    if (!isLast) {
        // The new cell takes the index of the last cell and pushes that one right: if the last
        // cell is at 3, the new one gets 3 and the last 4. So the holes stay in the order of the
        // calls, with the sum after them.
        int const place = cell->GetNode()->SiblingIndex();
        cell = PoolingSystem::Get(_cellTemplate);
        cell->GetNode()->SetParent(_currentRow->GetNode());
        cell->GetNode()->SetSiblingIndex(place);
        _createdCells.emplace_back(cell);
    }
    cell->Setup(value, _currentRow->_style);
    cell->GetNode()->SetActive(true);
    return cell;
}

ScorecardBuilderCell* ScorecardBuilder::AppendCellToRow(std::string_view value, int rowIndex, bool isLast)
{
    if (rowIndex < 0 || rowIndex >= GetRowsCount())
        return nullptr;
    _currentRow = _createdRows[std::size_t(rowIndex)];
    return AddCell(value, isLast);
}

void ScorecardBuilder::AppendSums(std::vector<std::string> const& sums)
{
    for (int index = 0; index < std::min(GetRowsCount(), int(sums.size())); ++index) {
        // A row that ends in 36 and gets the sum 72 now ends in 36, 72: the old text goes into an
        // inserted cell, then the last cell is overwritten. The order matters, because the grid
        // keeps the old sum nowhere else. Surplus sums, and rows without a new one, are left
        // alone.
        AppendCellToRow(_createdRows[std::size_t(index)]->_lastCell->_valueText->Text(), index, /*isLast=*/false);
        AddCell(sums[std::size_t(index)], /*isLast=*/true);
    }
}

void ScorecardBuilder::SetStickyFirstCells(ScorecardBuilder& stickyColumn)
{
    stickyColumn.Clear();
    for (auto const& row : _createdRows) {
        auto const& title = row->_firstCell->_valueText;
        // The row's style gives the copy the same height, so the two grids line up. The colour
        // comes from the label, as SetTextColor may have changed it since the style was applied.
        stickyColumn.AddRow(title->Text(), row->_style)->_firstCell->SetTextColor(title->Color());
        row->_firstCell->GetNode()->SetActive(false);
    }
}

MemberTable const& ScorecardBuilderCell::Members()
{
    static auto const table = MemberTable::Of<ScorecardBuilderCell>({Field<&ScorecardBuilderCell::_valueText>()});
    return table;
}

MemberTable const& ScorecardBuilderRow::Members()
{
    static auto const table = MemberTable::Of<ScorecardBuilderRow>({
        Field<&ScorecardBuilderRow::_firstCell>(),
        Field<&ScorecardBuilderRow::_lastCell>(),
        Field<&ScorecardBuilderRow::_background>(),
        Field<&ScorecardBuilderRow::_layoutElement>(),
    });
    return table;
}

MemberTable const& ScorecardBuilder::Members()
{
    static auto const table = MemberTable::Of<ScorecardBuilder>({
        Field<&ScorecardBuilder::_rowTemplate>(),
        Field<&ScorecardBuilder::_cellTemplate>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<ScorecardBuilderCell>("ScorecardBuilderCell"),
    ComponentType::Add<ScorecardBuilderRow>("ScorecardBuilderRow"),
    ComponentType::Add<ScorecardBuilder>("ScorecardBuilder"),
};

}
