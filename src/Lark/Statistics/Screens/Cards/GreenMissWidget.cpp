/*
 * Shows how often greens were missed long, short, left and right, as four labels. HasData and Fill
 * read the same four rates, and the base class passes Fill a record without numbers if none of
 * them is positive. The info click opens a popup and changes nothing on the card.
 */
#include "Core/TaskUtils.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Statistics/Model/StatsObject.h"
#include "Lark/Statistics/Screens/Cards/StatsWidgetBase.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Statistics {

using namespace Stage;
using Shell::PopupManager;

// On which side the greens were missed.
class GreenMissWidget final : public StatsWidgetBase {
public:
    static MemberTable const& Members();

private:
    bool HasData(StatsObject const& record) const override;
    void Fill(StatsObject const& record) override;
    void OnClick_Info() { TaskUtils::Forget(PopupManager::Show("GreenMisses")); }

    Handle<Label> _missedLong;
    Handle<Label> _missedShort;
    Handle<Label> _missedLeft;
    Handle<Label> _missedRight;
};

bool GreenMissWidget::HasData(StatsObject const& record) const
{
    // A single positive rate fills the card, while four zeros count as no data, just like four
    // missing rates.
    return IsAnyPositive(Amounts(
        {record.GreenMissLongRate, record.GreenMissShortRate, record.GreenMissLeftRate, record.GreenMissRightRate}));
}

// Sets all four labels on each call, so no text of a former record stays behind.
void GreenMissWidget::Fill(StatsObject const& record)
{
    _missedLong->SetText(StatText(record.GreenMissLongRate, "0%"));
    _missedShort->SetText(StatText(record.GreenMissShortRate, "0%"));
    _missedLeft->SetText(StatText(record.GreenMissLeftRate, "0%"));
    _missedRight->SetText(StatText(record.GreenMissRightRate, "0%"));
}

MemberTable const& GreenMissWidget::Members()
{
    // Built on the first call and kept, so later calls return a reference to the same table.
    static auto const table = MemberTable::Of<GreenMissWidget, StatsWidgetBase>({
        Field<&GreenMissWidget::_missedLong>(),
        Field<&GreenMissWidget::_missedShort>(),
        Field<&GreenMissWidget::_missedLeft>(),
        Field<&GreenMissWidget::_missedRight>(),
        Handler<&GreenMissWidget::OnClick_Info>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<GreenMissWidget>("GreenMissWidget");

}
