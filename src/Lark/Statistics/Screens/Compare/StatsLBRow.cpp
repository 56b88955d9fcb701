#include "Lark/Statistics/Screens/Compare/StatsLBRow.h"

#include "Lark/Shell/Display/ColorManager.h"
#include "Stage/Color.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"

namespace Lark::Statistics {

using namespace Stage;
using Shell::ColorManager;

void StatsLBRow::Setup(Head2Head::Row const& row, bool showBG, bool animated)
{
    using Head2Head::Winner;
    _title->SetTerm(row.Term);
    _leftValue->SetText(row.Left);
    _rightValue->SetText(row.Right);
    _divider->SetActive(row.BeginsSection);
    _background->SetColor(ColorManager::GetColor(showBG ? "BACKGROUND_LIGHT_GRAY_50ALPHA" : "SCORE_ENTRY_WHITE"));
    _indicator->SetActive(row.Winner != Winner::None);

    auto const dark = ColorManager::GetColor("CV_TEXT_DARK_GRAY");
    auto const show = [this, dark, winner = row.Winner](float progress) {
        auto const light = Lerp(dark, Color::White(), progress);
        _leftValue->SetColor(winner == Winner::Left ? light : dark);
        _rightValue->SetColor(winner == Winner::Right ? light : dark);
        _indicator->SetAnchoredX((winner == Winner::Left ? -_indicatorDistance : _indicatorDistance) * progress);
    };
    _slide.Kill();
    show(animated ? 0 : 1);
    if (animated)
        _slide = Tweens::Value(0.f, 1.f, _animDuration, show)->SetOwner(this);
}

MemberTable const& StatsLBRow::Members()
{
    static auto const table = MemberTable::Of<StatsLBRow>({
        Field<&StatsLBRow::_title>(),
        Field<&StatsLBRow::_leftValue>(),
        Field<&StatsLBRow::_rightValue>(),
        Field<&StatsLBRow::_indicator>(),
        Field<&StatsLBRow::_background>(),
        Field<&StatsLBRow::_divider>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatsLBRow>("StatsLBRow");

}
