/*
 * Shows chipping, sand play and penalties as a chart and nine labels. HasData and Fill, which
 * override StatsWidgetBase, share the helpers HolesByChips and HasValues, so that both judge by
 * the same rule whether the labels have anything to show.
 */
#include "Lark/Controls/Charts/PieChart.h"
#include "Lark/Statistics/Model/StatsObject.h"
#include "Lark/Statistics/Screens/Cards/StatsWidgetBase.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <optional>
#include <vector>

namespace Lark::Statistics {

using namespace Stage;

// The short game and penalties.
class ChipsSandsPenaltiesWidget final : public StatsWidgetBase {
public:
    static MemberTable const& Members();

private:
    bool HasData(StatsObject const& record) const override;
    void Fill(StatsObject const& record) override;

    Handle<Controls::PieChart> _chipsChart;
    Handle<Label> _chipsPerRound;
    Handle<Label> _upAndDowns;
    Handle<Label> _scrambling;
    Handle<Label> _bunkerShotsPerRound;
    Handle<Label> _bunkerSaves;
    Handle<Label> _scoreWithBunkers;
    Handle<Label> _scoreWithoutBunkers;
    Handle<Label> _penaltiesPerRound;
    Handle<Label> _penaltiesPercent;
};

namespace {

std::vector<float> HolesByChips(StatsObject const& record)
{
    // Runs from no chips to more than 3, and the chart gets the values in this order.
    return Amounts({record.HolesWithNoChips, record.HolesWith1Chip, record.HolesWith2Chips, record.HolesWith3Chips,
        record.HolesWithOver3Chips});
}

// Level or under par is a result too.
bool HasValues(StatsObject const& record)
{
    // The two averages only have to be present. Of the other figures, at least one has to be above
    // 0, so zeros alone don't count as values.
    return record.HolesWithSandsToPar || record.HolesWithoutSandsToPar
        || IsAnyPositive(Amounts({record.ChipsPerRound, record.UpAndDownRate, record.ScrambleRate, record.SandsPerRound,
            record.BunkerSaveRate, record.PenaltiesPerRound, record.HolePenaltyRate}));
}

}

bool ChipsSandsPenaltiesWidget::HasData(StatsObject const& record) const
{
    // Either is enough: the holes by chips can fill the chart while the labels have no figures.
    return IsAnyPositive(HolesByChips(record)) || HasValues(record);
}

void ChipsSandsPenaltiesWidget::Fill(StatsObject const& record)
{
    _chipsChart->SetValues(HolesByChips(record));

    // Decided once for all labels. If any figure counts, each label gets its text from StatText,
    // even for a missing value; if none does, they all read EmptyStatString.
    bool const hasValues = HasValues(record);
    auto const show = [&](Handle<Label> const& label, std::optional<float> value, char const* format) {
        label->SetText(hasValues ? StatText(value, format) : EmptyStatString);
    };
    show(_chipsPerRound, record.ChipsPerRound, "N1");
    // The rate goes in as a fraction, and the percent sign in the format scales it: 0.425 reads
    // 42.5%.
    show(_upAndDowns, record.UpAndDownRate, "0.0%");
    show(_scrambling, record.ScrambleRate, "0.0%");
    show(_bunkerShotsPerRound, record.SandsPerRound, "N1");
    show(_bunkerSaves, record.BunkerSaveRate, "0.0%");
    // An average against par can be negative, so it has a format of its own instead of the plain
    // amount's.
    show(_scoreWithBunkers, record.HolesWithSandsToPar, ToParFormat);
    show(_scoreWithoutBunkers, record.HolesWithoutSandsToPar, ToParFormat);
    show(_penaltiesPerRound, record.PenaltiesPerRound, "N1");
    show(_penaltiesPercent, record.HolePenaltyRate, "0.0%");
}

MemberTable const& ChipsSandsPenaltiesWidget::Members()
{
    static auto const table = MemberTable::Of<ChipsSandsPenaltiesWidget, StatsWidgetBase>({
        Field<&ChipsSandsPenaltiesWidget::_chipsChart>(),
        Field<&ChipsSandsPenaltiesWidget::_chipsPerRound>(),
        Field<&ChipsSandsPenaltiesWidget::_upAndDowns>(),
        Field<&ChipsSandsPenaltiesWidget::_scrambling>(),
        Field<&ChipsSandsPenaltiesWidget::_bunkerShotsPerRound>(),
        Field<&ChipsSandsPenaltiesWidget::_bunkerSaves>(),
        Field<&ChipsSandsPenaltiesWidget::_scoreWithBunkers>(),
        Field<&ChipsSandsPenaltiesWidget::_scoreWithoutBunkers>(),
        Field<&ChipsSandsPenaltiesWidget::_penaltiesPerRound>(),
        Field<&ChipsSandsPenaltiesWidget::_penaltiesPercent>(),
    });
    return table;
}

// Runs while static objects are initialised, without a call from elsewhere. The class is defined
// in a source file, not a header, so this name is what makes it available to other code.
static auto const Registered = ComponentType::Add<ChipsSandsPenaltiesWidget>("ChipsSandsPenaltiesWidget");

}
