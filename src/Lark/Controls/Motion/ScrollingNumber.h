#pragma once

#include <vector>

#include "Core/Record.h"
#include "Stage/Component.h"
#include "Stage/Tween.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Controls {

// A number with one decimal whose digits roll to another one, as in an odometer. A plus handicap is stored as a negative
// number; then a label of the template stands for the sign. See resources/Controls/ScrollingNumber.xml.
class ScrollingNumber : public Stage::Component {
public:
    static MemberTable const& Members();

    enum class SubFormatType { FirstDecimal, Singles, Tenths, Hundredths };

    // The place of one digit. Two labels take turns in it.
    struct DigitSlot {
        Handle<Stage::Label> LabelA;
        Handle<Stage::Label> LabelB;
        Handle<Stage::Node> Container;
        SubFormatType Kind = SubFormatType::Singles;
        float PosYOffset = 100; // How far from the middle a label waits.

        static MemberTable const& Members();
    };

    // Shows the first number now; the tween rolls to the second one. Null when no digit moves.
    Stage::TweenPtr GetAsTween(float from, float to, float duration);
    // How many digits pass, to choose a duration by.
    int GetScrollStepTotal(float from, float to) const;
    void ResetElements(float resetValue); // At rest.

private:
    // The whole part or the decimal while it is animated, in steps of one.
    struct Counter {
        int From = 0;
        int Steps = 0;
        int Direction = 1;
        bool ShowsMagnitude = true; // Otherwise it wraps around: -1 shows as 9.

        int At(int step) const { return From + Direction * step; }
        bool HasPassedZero(int step) const;
    };
    Counter CountWhole(float from, float to) const;
    Counter CountDecimal(float from, float to) const;
    void Show(Counter const& counter, bool isDecimal, float share);

    bool _useIntegerPart = true;
    bool _useDecimalPart = false;
    bool _showSign = false;
    std::vector<DigitSlot> _slots;
    Handle<Stage::Label> _signElement;
    float _signFlipDuration = 0.45f;
    Stage::Ease _firstEase = Stage::Ease::Linear; // Of the first digits that pass, and of the last ones.
    Stage::Ease _lastEase = Stage::Ease::Linear;
};
EnumNames const& NamesOf(ScrollingNumber::SubFormatType);

}
