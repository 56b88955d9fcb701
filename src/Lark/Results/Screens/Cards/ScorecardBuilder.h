#pragma once

#include "Stage/Component.h"
#include "Stage/Text/Label.h"

#include <string>
#include <string_view>
#include <vector>

namespace Lark::Stage {

class Box;
class LayoutElement;

}

namespace Lark::Results {

struct ScorecardRowStyle {
    float Height = 50;
    float FontSize = 36;
    bool IsBold = false;
    Stage::Color TextColor;
    Stage::Color BackgroundColor = Stage::Color::Clear();
    float TitleSize = 36;

    static ScorecardRowStyle Header(); // The numbers of the holes, white on deep green.
    static ScorecardRowStyle Plain();
    static ScorecardRowStyle Score(); // High enough for stickers.
    static ScorecardRowStyle Net();
    static ScorecardRowStyle Divider();
};

class ScorecardBuilderCell final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(std::string_view value, ScorecardRowStyle const& style);
    void SetTextColor(Stage::Color color);
    // From the pool, to which it returns when the grid is cleared. A further one lies on top.
    void SetSticker(Stage::Node* sticker);
    void OnPooled();

private:
    friend class ScorecardBuilder;

    Handle<Stage::Label> _valueText;
    std::vector<Handle<Stage::Node>> _stickers;
};

// A title, the cells of the holes, and a sum.
class ScorecardBuilderRow final : public Stage::Component {
public:
    static MemberTable const& Members();

    ScorecardBuilderCell* GetFirstCell() const { return _firstCell.Get(); }

private:
    friend class ScorecardBuilder;

    void Setup(std::string_view title, ScorecardRowStyle const& style);

    Handle<ScorecardBuilderCell> _firstCell;
    Handle<ScorecardBuilderCell> _lastCell;
    Handle<Stage::Box> _background;
    Handle<Stage::LayoutElement> _layoutElement;
    ScorecardRowStyle _style;
};

// The grid that draws every scorecard (template UI/Results/Cards/Grid). A card clears it and adds its rows from the top,
// with the cells of each from the left. The cells of the holes share the width that the title and the sum leave.
// ScorecardRows has the rows that most cards need.
class ScorecardBuilder final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Clear();
    // An empty title leaves its column out. Like all texts here it is rich text: pass names through Texts::Outside.
    ScorecardBuilderRow* AddRow(std::string_view title, ScorecardRowStyle const& style = ScorecardRowStyle::Plain());
    // To the current row; null without one. A row has one last cell, the wider one for its sum.
    ScorecardBuilderCell* AddCell(std::string_view value, bool isLast = false);
    // Makes that row the current one. Null, and no change, if there is no such row.
    ScorecardBuilderCell* AppendCellToRow(std::string_view value, int rowIndex, bool isLast);
    // A further sum for each row, from the top. The former sums stay before them.
    void AppendSums(std::vector<std::string> const& sums);
    // Shows the titles in another grid instead, which can stay in view while this one scrolls sideways.
    void SetStickyFirstCells(ScorecardBuilder& stickyColumn);
    int GetRowsCount() const { return int(_createdRows.size()); }

private:
    Handle<ScorecardBuilderRow> _rowTemplate;
    Handle<ScorecardBuilderCell> _cellTemplate;
    Handle<ScorecardBuilderRow> _currentRow;
    std::vector<Handle<ScorecardBuilderRow>> _createdRows;
    std::vector<Handle<ScorecardBuilderCell>> _createdCells;
};

}
