#pragma once

#include <string_view>
#include <vector>

#include "Core/Record.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Arc;
class Label;

}

namespace Lark::Controls {

// Marks the end of a segment.
class PieChartSegmentCap : public Stage::Component {
public:
    static MemberTable const& Members();

    void RotateSegmentCap(float rotation, float fillAmount);

private:
    Handle<Stage::Node> _capSceneNode;
    bool _disableHandleIfZeroOrOne = false;
    bool _clockWise = false;
};

// Segments one after the other round a circle, from the top and clockwise. The template has one for every value.
class PieChart : public Stage::Component {
public:
    static MemberTable const& Members();

    struct PieChartObject {
        Handle<Stage::Arc> chartImage;
        Handle<Stage::Node> textBase; // Turned to the middle of the segment.
        Handle<PieChartSegmentCap> segmentCap;
        Handle<Stage::Label> text;
        Handle<Stage::Node> segmentChip; // Its colour beside its name.

        static MemberTable const& Members();
    };

    void SetValues(std::vector<float> newValues);
    Stage::Routine SetGraphValuesAnimated(); // The same once more, one segment after the other. For StartRoutine.
    void ClearUI(std::string_view emptyString);

private:
    void SetGraphValues();
    float ShareOf(std::size_t index) const;
    void Turn(PieChartObject const& segment, float rotation, float share) const;

    std::vector<PieChartObject> chartObjects;
    std::vector<float> values;
    float totalValue = 0;
    float animationTime = 1; // Seconds for each segment.
    float _showValueThreshold = 4; // Smaller segments, in percent, have no label.
};

}
