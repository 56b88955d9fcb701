#include "Lark/Statistics/Screens/FairwayDiagram.h"

#include <algorithm>

#include "Core/Format.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Statistics {

using namespace Stage;

namespace {

constexpr size_t Center = 1;
constexpr char const* NameTerms[] = {"Statistics_21", "Statistics_22", "Statistics_23"};

}

void FairwayDiagram::OnCreate()
{
    for (size_t side = 0; side < _fullSizes.size(); ++side)
        _fullSizes[side] = side == Center ? _bars.at(side)->Height() : _bars.at(side)->Width();
}

void FairwayDiagram::SetValues(float left, float center, float right, Options options)
{
    _combineLabels = options.CombineLabels;
    _shares = {left, center, right};
    auto const total = left + center + right;
    for (auto& share : _shares)
        share = total == 0 ? 0 : share / total;
    for (size_t side = 0; side < _labels.size(); ++side)
        _labels[side]->SetText(WithName(side, Format::Number(_shares.at(side), "0%")));

    _growth.Kill();
    if (options.Immediate || _animationSpeed <= 0)
        return ShowBars(1);
    ShowBars(0);
    _growth = Tweens::Value(0, 1, _animationSpeed, [this](float progress) { ShowBars(progress); })->SetOwner(this);
}

void FairwayDiagram::SetEmpty()
{
    for (size_t side = 0; side < _labels.size(); ++side)
        _labels[side]->SetText(WithName(side, _combineLabels ? "-" : EmptyStatString));
    _growth.Kill();
    _shares.fill(0.8f);
    ShowBars(1);
}

void FairwayDiagram::ShowBars(float progress)
{
    for (size_t side = 0; side < _shares.size(); ++side)
        _bars[side]->SetSizeAlong(side == Center ? 1 : 0, std::max(_fullSizes[side] * _shares[side] * progress, 0.01f));
}

std::string FairwayDiagram::WithName(size_t side, std::string const& value) const
{
    return _combineLabels ? Texts::ScriptLocalization::Get(NameTerms[side]) + " " + value : value;
}

MemberTable const& FairwayDiagram::Members()
{
    static auto const table = MemberTable::Of<FairwayDiagram>({
        Field<&FairwayDiagram::_bars>(),
        Field<&FairwayDiagram::_labels>(),
        Field<&FairwayDiagram::_animationSpeed>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<FairwayDiagram>("FairwayDiagram");

}
