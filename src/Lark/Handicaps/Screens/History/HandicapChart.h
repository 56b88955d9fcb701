#pragma once

#include <optional>
#include <vector>

#include "Lark/Handicaps/Model/HandicapHistory.h"
#include "Stage/ControlEvent.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/Drawing/Mesh.h"
#include "Stage/Input/Pointer.h"

namespace Lark::Stage {
class Label;
}

namespace Lark::Handicaps {

// The index after each round, as a line that can be panned: UI/Handicaps/History/Chart. Of n rounds the oldest stands at
// x = 1 and the latest at x = n. Those that count for the index are filled.
class HandicapChart final : public Stage::Graphic, public Stage::DragHandler {
public:
    static MemberTable const& Members();

    // `lowest` is the season's lowest index, with the stored sign. It gets a line if it lies within the scale.
    void Setup(HandicapHistory::Rounds rounds, HandicapHistory::ChartScale const& scale, std::optional<float> lowest);
    void SetScale(HandicapHistory::ChartScale const& scale);

    float Scroll() const { return _scroll; } // The x at the left edge.
    void SetScroll(float scroll);
    Stage::Vec2 PositionOf(int roundIndex) const; // From the lower left corner. The latest round is 0.

    Stage::ControlEvent<float> OnPan; // The scroll position that the finger asks for.

    void OnDrag(Stage::PointerEvent& event) override;

private:
    struct Point {
        float Value = 0;
        bool IsCounted = false;
    };

    void BuildMesh(Stage::Mesh& mesh, float pixelsPerUnit) override;
    std::vector<int> GridValues() const;
    float UnitWidth() const;
    float LowestShare() const;
    bool ShowsLowest() const;

    Handle<Stage::Label> _axisLabelTemplate;
    Handle<Stage::Node> _axisLabels;
    Handle<Stage::Node> _lowestPlace;
    Handle<Stage::Label> _lowestText;
    float _visibleRounds = 7;

    std::vector<Point> _points; // The latest first.
    HandicapHistory::ChartScale _scale;
    std::optional<float> _lowest;
    float _scroll = 0;
};

}
