#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Core/Record.h"
#include "Stage/Color.h"
#include "Stage/Component.h"
#include "Stage/Tween.h"

namespace Lark::Stage {

class Graphic;
class Label;

}

// Charts whose elements are defined in a template. The code sets their sizes, colours and texts.
namespace Lark::Controls {

// A bar for each value. See resources/Controls/BarChart.xml.
class BarChart : public Stage::Component {
public:
    static MemberTable const& Members();

    enum class ChartDirection { Horizontal, Vertical };

    // Colours each bar by the side of the threshold on which its value lies.
    void SetValues(std::vector<float> newValues, bool smallIsGood, float goodBadThreshold, bool hasPlusSign = false,
        bool hasPercentSign = true);
    // Without normalising, a value is a fraction of the full size. With extra numbers, the values are shown below the
    // percentages.
    void SetValues(std::vector<float> newValues, bool hideZero, bool extraNumbers, bool skipNormalize);
    void ClearUI(std::string_view emptyString);
    void SetDescriptions(std::vector<std::string> const& texts);

    Stage::Vec2 CalculateSize(float value) const; // Of the bar for a percentage.

private:
    void SetGraphValues();
    std::string TopText(float value, float percent) const;

    std::vector<Handle<Stage::Graphic>> chartObjects; // The node above each is its column.
    std::vector<Handle<Stage::Label>> topTextObjects;
    std::vector<Handle<Stage::Label>> bottomTextObjects;
    std::vector<Handle<Stage::Label>> descriptionTextObjects;
    std::vector<float> values;
    ChartDirection direction = ChartDirection::Vertical;
    float _zeroBarSize = 0;
    Stage::Vec2 _maxSize; // Defaults to that of the first bar.
    float _totalValue = 0;
    bool _changeColors = false;
    bool _smallIsGood = false;
    float _goodBadTreshold = 0;
    bool _hasPlusSign = false;
    bool _hasPercentSign = true;
    bool _hideZero = false;
    bool _extraNumbers = false;
};
EnumNames const& NamesOf(BarChart::ChartDirection);

// One bar, filled to a fraction of its container.
class BarImageFiller : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetFill(float fill); // Stays right when the container gets another width.
    void AnimateFill(float from, float to, float overrideDuration = 0);
    Stage::TweenPtr GetAsTween(float from, float to, float overrideDuration = 0); // For a sequence of the caller.

private:
    void Show(float fill);

    Handle<Stage::Node> _barImage; // Below the container.
    Handle<Stage::Graphic> _barColorImage;
    float _animationDuration = 0.45f;
    Stage::Ease _animationEase = Stage::Ease::Linear;
    bool _animateBarColor = false;
    Stage::Color _barStartColor = Stage::Color::White();
    Stage::Color _barEndColor{0, 1, 0, 1};
};

enum class BarAxis { Horizontal, Vertical };
EnumNames const& NamesOf(BarAxis);

// A bar that shows how far something is; flipped it shows what is left.
class ProgressBar : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetProgress(float progress);

private:
    Handle<Stage::Node> _background;
    Handle<Stage::Node> _foreground;
    BarAxis _axis = BarAxis::Horizontal;
    bool _flipProgress = false;
};

}
