#include "Lark/Controls/Motion/ScrollingNumber.h"

#include <algorithm>
#include <cmath>

#include "Core/EnumNames.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

namespace {

int Sign(int value) { return (value > 0) - (value < 0); }

// The first decimal, negative for a negative value. 2.3 is a little less than that in memory.
int DecimalOf(float value)
{
    auto const digit = int(std::floor(std::abs(double(value)) * 10 + 0.001)) % 10;
    return value < 0 ? -digit : digit;
}

std::string DigitText(int value, ScrollingNumber::SubFormatType kind, bool showsMagnitude)
{
    auto const magnitude = std::abs(value);
    switch (kind) {
    case ScrollingNumber::SubFormatType::FirstDecimal:
        return "." + std::to_string(showsMagnitude ? magnitude % 10 : (value % 10 + 10) % 10);
    case ScrollingNumber::SubFormatType::Singles:
        return std::to_string(magnitude % 10);
    case ScrollingNumber::SubFormatType::Tenths:
        return magnitude < 10 ? "" : std::to_string(magnitude / 10 % 10);
    case ScrollingNumber::SubFormatType::Hundredths:
        return magnitude < 100 ? "" : std::to_string(magnitude / 100 % 10);
    }
    return {};
}

}

EnumNames const& NamesOf(ScrollingNumber::SubFormatType)
{
    using enum ScrollingNumber::SubFormatType;
    static EnumNames const names{
        {"FirstDecimal", FirstDecimal}, {"Singles", Singles}, {"Tenths", Tenths}, {"Hundredths", Hundredths}};
    return names;
}

bool ScrollingNumber::Counter::HasPassedZero(int step) const
{
    return Sign(From) != Sign(At(std::min(step + 1, Steps)));
}

ScrollingNumber::Counter ScrollingNumber::CountWhole(float from, float to) const
{
    return {.From = int(from), .Steps = std::abs(int(to) - int(from)), .Direction = from <= to ? 1 : -1};
}

ScrollingNumber::Counter ScrollingNumber::CountDecimal(float from, float to) const
{
    Counter counter{.From = DecimalOf(from), .Direction = from <= to ? 1 : -1, .ShowsMagnitude = from < 0 || to < 0};
    auto const way = (DecimalOf(to) - counter.From) * counter.Direction;
    if (way == 0)
        counter.Steps = 10; // A full turn.
    else if ((from < 0) == (to < 0))
        counter.Steps = (way + 10) % 10;
    else
        counter.Steps = std::abs(way); // Down to 0 and up again.
    return counter;
}

int ScrollingNumber::GetScrollStepTotal(float from, float to) const
{
    return std::max(CountWhole(from, to).Steps, CountDecimal(from, to).Steps);
}

void ScrollingNumber::Show(Counter const& counter, bool isDecimal, float share)
{
    auto const progress = share * float(counter.Steps);
    auto const step = std::min(int(progress), counter.Steps);
    auto const old = counter.At(step);
    auto const next = counter.At(std::min(step + 1, counter.Steps));
    auto way = progress - float(step);
    if (step == 0)
        way = Evaluate(_firstEase, way);
    else if (step == counter.Steps - 1)
        way = Evaluate(_lastEase, way);
    for (auto const& slot : _slots) {
        if ((slot.Kind == SubFormatType::FirstDecimal) != isDecimal || !slot.LabelA || !slot.LabelB)
            continue;
        auto const text = DigitText(old, slot.Kind, counter.ShowsMagnitude);
        auto const nextText = DigitText(next, slot.Kind, counter.ShowsMagnitude);
        auto const offset = text == nextText ? 0 : way * slot.PosYOffset * float(counter.Direction);
        slot.LabelA->SetText(text);
        slot.LabelB->SetText(text == nextText ? "" : nextText);
        slot.LabelA->GetNode()->SetAnchoredY(-offset);
        slot.LabelB->GetNode()->SetAnchoredY(slot.PosYOffset * float(counter.Direction) - offset);
    }
}

TweenPtr ScrollingNumber::GetAsTween(float from, float to, float duration)
{
    auto const whole = CountWhole(from, to);
    auto const decimal = CountDecimal(from, to);
    bool const usesSign = _showSign && (from < 0 || to < 0);
    for (auto const& slot : _slots) {
        auto const largest = std::max(std::abs(int(from)), std::abs(int(to)));
        bool const isNeeded = slot.Kind == SubFormatType::Tenths ? largest > 9
            : slot.Kind == SubFormatType::Hundredths             ? largest > 99
            : slot.Kind == SubFormatType::Singles                ? _useIntegerPart
                                                                 : _useDecimalPart;
        SceneNodeExtensions::SetActiveIfNeeded(slot.Container, isNeeded);
    }
    Show(whole, /*isDecimal=*/false, 0);
    Show(decimal, /*isDecimal=*/true, 0);
    if (_signElement) {
        _signElement->GetNode()->SetActive(usesSign);
        _signElement->SetAlpha(from < 0 ? 1 : 0);
    }
    bool const rollsWhole = _useIntegerPart && whole.Steps > 0;
    bool const rollsDecimal = _useDecimalPart && decimal.Steps > 0;
    if (!rollsWhole && !rollsDecimal)
        return nullptr;

    bool const flipsSign = usesSign && (from < 0) != (to < 0);
    return Tweens::Value(0, 1, duration,
        [=, this, hasFlipped = false](float share) mutable {
            if (rollsWhole)
                Show(whole, /*isDecimal=*/false, share);
            if (rollsDecimal)
                Show(decimal, /*isDecimal=*/true, share);
            bool const hasPassedZero = (!rollsWhole || whole.HasPassedZero(int(share * float(whole.Steps))))
                && (!rollsDecimal || decimal.HasPassedZero(int(share * float(decimal.Steps))));
            if (flipsSign && !hasFlipped && (hasPassedZero || share >= 1) && _signElement) {
                hasFlipped = true;
                Tweens::Fade(_signElement.Get(), to < 0 ? 1 : 0, _signFlipDuration);
            }
        })
        ->SetEase(Ease::Linear)
        // The wheel of a plus handicap can stop on another digit when it wraps, and a lost digit leaves a gap.
        ->OnComplete([=, this] { ResetElements(to); })
        ->SetOwner(this);
}

void ScrollingNumber::ResetElements(float resetValue)
{
    if (auto const tween = GetAsTween(resetValue, resetValue, 0))
        tween->Kill();
}

MemberTable const& ScrollingNumber::DigitSlot::Members()
{
    static auto const table = MemberTable::Of<DigitSlot>({
        Field<&DigitSlot::LabelA>(),
        Field<&DigitSlot::LabelB>(),
        Field<&DigitSlot::Container>().Optional(),
        Field<&DigitSlot::Kind>(),
        Field<&DigitSlot::PosYOffset>(),
    });
    return table;
}

MemberTable const& ScrollingNumber::Members()
{
    static auto const table = MemberTable::Of<ScrollingNumber>({
        Field<&ScrollingNumber::_useIntegerPart>(),
        Field<&ScrollingNumber::_useDecimalPart>(),
        Field<&ScrollingNumber::_showSign>(),
        Field<&ScrollingNumber::_slots>(),
        Field<&ScrollingNumber::_signElement>().Optional(),
        Field<&ScrollingNumber::_signFlipDuration>(),
        Field<&ScrollingNumber::_firstEase>(),
        Field<&ScrollingNumber::_lastEase>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<ScrollingNumber>("ScrollingNumber");

}
