/*
 * Keeps a number of strokes and shows it. A tap goes through Setup too, so number and label change
 * together.
 */
#include "StrokesPopup.h"

#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Play {

void StrokesPopup::Setup(int strokes)
{
    _strokes = strokes;
    _strokesLabel->SetText(std::to_string(strokes));
}

void StrokesPopup::OnClick_Add(int count)
{
    Setup(_strokes + count);
    // Told after Setup, when the label already shows the new number.
    OnChosen(_strokes);
}

MemberTable const& StrokesPopup::Members()
{
    static auto const table = MemberTable::Of<StrokesPopup>({
        Field<&StrokesPopup::_strokesLabel>(),
        Handler<&StrokesPopup::OnClick_Add>(),
    });
    return table;
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<StrokesPopup>("StrokesPopup");

}
