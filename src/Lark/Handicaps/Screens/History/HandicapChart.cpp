/*
 * Draws the course of the index as a mesh of grid lines, a dashed line for the lowest index,
 * connecting lines and discs. Setup stores the points and hands over to SetScale, which places the
 * labels and asks for a new mesh. A drag doesn't move the chart by itself: OnDrag reports the
 * wanted position through OnPan, and the chart moves once SetScroll is called.
 */
#include "Lark/Handicaps/Screens/History/HandicapChart.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Drawing/Shapes.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {

using namespace Stage;

namespace {

constexpr float LineWidth = 10;
constexpr float PointRadius = 21;
constexpr float RingWidth = 8;
constexpr float DashWidth = 24;
constexpr float DashHeight = 4;

void AddPill(Mesh& mesh, Rect const& box, Color const& color, float pixelsPerUnit)
{
    // With half the height as radius the ends become semicircles, and a square box becomes a full
    // circle, which AddDisc relies on.
    auto const radius = box.Height / 2;
    Shapes::AddRounded(
        mesh, box, {radius, radius, radius, radius}, pixelsPerUnit, [paint = Color32(color)](Vec2) { return paint; },
        [](Vec2) { return Shapes::PlainUv(); });
}

void AddDisc(Mesh& mesh, Vec2 center, float radius, Color const& color, float pixelsPerUnit)
{
    AddPill(mesh, {center.X - radius, center.Y - radius, 2 * radius, 2 * radius}, color, pixelsPerUnit);
}

// A level pill, turned into place.
void AddLine(Mesh& mesh, Vec2 from, Vec2 to, Color const& color, float pixelsPerUnit)
{
    auto const length = std::hypot(to.X - from.X, to.Y - from.Y);
    // Also keeps the division below from meeting a zero length. Nothing is lost, as the discs of
    // two points this close overlap.
    if (length <= LineWidth)
        return;
    auto const along = (to - from) * (1 / length);
    Vec2 const across{-along.Y, along.X};
    // Marks where the new vertices begin, so that only they are turned and earlier shapes stay in
    // place.
    auto const first = mesh.Vertices.size();
    AddPill(mesh, {0, -LineWidth / 2, length, LineWidth}, color, pixelsPerUnit);
    // X runs along the line and Y across it. From (0, 0) to (30, 40) the length is 50 and along is
    // (0.6, 0.8), so the point (50, 0) lands on (30, 40).
    for (auto& vertex : std::span(mesh.Vertices).subspan(first))
        vertex.Position = from + along * vertex.Position.X + across * vertex.Position.Y;
}

// Both vertical anchors get the same share, so the node keeps its relative height when its parent
// is resized.
void PlaceAt(Node& node, float share) { node.SetAnchors({node.AnchorMin().X, share}, {node.AnchorMax().X, share}); }

}

void HandicapChart::Setup(
    HandicapHistory::Rounds rounds, HandicapHistory::ChartScale const& scale, std::optional<float> lowest)
{
    _points.clear();
    for (auto const& round : rounds)
        _points.push_back({HandicapHistory::Shown(round.HCPNew), round.IsUsedInCalculation});
    _lowest = lowest;
    // The 0 is only a filler for the text: without a lowest index SetScale hides the label.
    _lowestText->SetText(Texts::ScriptLocalization::Get(
        "WHSHistory_LowestLine", "Lowest {0}", Handicap::HcpToUserString(lowest.value_or(0), "N1")));
    SetScale(scale);
}

void HandicapChart::SetScale(HandicapHistory::ChartScale const& scale)
{
    _scale = scale;
    MarkMeshDirty();

    // The old labels go back to the pool first, or each change of scale would add another set.
    PoolingSystem::ReleaseChildren(_axisLabels.Get());
    for (int const value : GridValues()) {
        auto const label = PoolingExtensions::AddChildren(_axisLabels.Get(), _axisLabelTemplate->GetNode());
        // Grid values have the shown sign while the formatter takes the stored one, so 12 is
        // passed as -12.
        label->GetComponent<Label>()->SetText(Handicap::PlayingHcpToString(float(-value)));
        PlaceAt(*label, scale.ShareOf(float(value)));
    }

    _lowestPlace->SetActive(ShowsLowest());
    PlaceAt(*_lowestPlace, LowestShare());
}

float HandicapChart::LowestShare() const { return _scale.ShareOf(HandicapHistory::Shown(_lowest)); }
// Decides for both the label and the dashes, so they appear together. A value right on the edge of
// the scale gets neither.
bool HandicapChart::ShowsLowest() const { return _lowest && LowestShare() > 0 && LowestShare() < 1; }

void HandicapChart::SetScroll(float scroll)
{
    _scroll = scroll;
    MarkMeshDirty();
}

float HandicapChart::UnitWidth() const { return GetNode()->Width() / _visibleRounds; }

Vec2 HandicapChart::PositionOf(int roundIndex) const
{
    auto const x = float(std::ssize(_points) - roundIndex);
    // With 10 rounds the latest has x = 10. At a scroll of 3 and 7 visible rounds it lies 7 units
    // from the left, which is the right edge.
    return {(x - _scroll) * UnitWidth(), _scale.ShareOf(_points[std::size_t(roundIndex)].Value) * GetNode()->Height()};
}

void HandicapChart::OnDrag(PointerEvent& event)
{
    // Converting two points and subtracting them gives the movement in local units, whatever the
    // node's place on screen. At 100 units per round, 50 to the right lowers the scroll by 0.5.
    auto const moved = GetNode()->ToLocal(event.Position) - GetNode()->ToLocal(event.Position - event.Delta);
    OnPan(_scroll - moved.X / UnitWidth());
}

std::vector<int> HandicapChart::GridValues() const
{
    std::vector<int> values;
    // Both ends are included: an origin of 10, a size of 20 and a step of 5 give 10, 15, 20, 25
    // and 30. The step must be above 0, or the loop wouldn't end.
    for (int value = int(_scale.Origin); float(value) <= _scale.Origin + _scale.Size; value += _scale.Step)
        values.push_back(value);
    return values;
}

void HandicapChart::BuildMesh(Mesh& mesh, float pixelsPerUnit)
{
    auto const area = GetNode()->LocalRect();
    Shapes::UsePlainColor(mesh);
    auto const gridColor = Shell::ColorManager::GetColor("SEPARATOR");
    for (int const value : GridValues())
        AddPill(mesh, {area.X, area.Y + _scale.ShareOf(float(value)) * area.Height - 1, area.Width, 2}, gridColor,
            pixelsPerUnit);

    if (ShowsLowest()) {
        auto const y = area.Y + LowestShare() * area.Height - DashHeight / 2;
        // A dash of 24 starts every 40 units, which leaves gaps of 16.
        for (float x = 0; x < area.Width; x += DashWidth * 5 / 3)
            AddPill(
                mesh, {area.X + x, y, DashWidth, DashHeight}, Shell::ColorManager::GetColor("CVGREEN"), pixelsPerUnit);
    }

    // Only the rounds in view, and a neighbour on each side for the line to lead to.
    int const count = int(_points.size());
    // With 20 rounds, a scroll of 5 and 7 visible, first is 7 (x = 13) and last is 16 (x = 4), one
    // beyond each edge. Without points last is -1, and neither loop runs.
    int const first = std::max(0, count - int(std::ceil(_scroll + _visibleRounds)) - 1);
    int const last = std::min(count - 1, count - int(std::floor(_scroll)) + 1);
    auto const at = [&](int index) { return Vec2{area.X, area.Y} + PositionOf(index); };
    for (int index = first; index < last; ++index)
        AddLine(mesh, at(index), at(index + 1), Color(), pixelsPerUnit);
    // The discs follow after all the lines, or a line would cross the white middle of a round that
    // isn't counted. That middle has a radius of 21 - 8 = 13 and leaves a ring.
    for (int index = first; index <= last; ++index) {
        AddDisc(mesh, at(index), PointRadius, Color(), pixelsPerUnit);
        if (!_points[std::size_t(index)].IsCounted)
            AddDisc(mesh, at(index), PointRadius - RingWidth, Stage::Color::White(), pixelsPerUnit);
    }
}

MemberTable const& HandicapChart::Members()
{
    static auto const table = MemberTable::Of<HandicapChart, Graphic>({
        Field<&HandicapChart::_axisLabelTemplate>(),
        Field<&HandicapChart::_axisLabels>(),
        Field<&HandicapChart::_lowestPlace>(),
        Field<&HandicapChart::_lowestText>(),
        Field<&HandicapChart::_visibleRounds>(),
        Field<&HandicapChart::OnPan>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<HandicapChart>("HandicapChart");

}
