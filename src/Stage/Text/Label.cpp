/*
 * Shows a plain text, a translated term or an icon through one TextLayout. New texts end in
 * ShowText, which marks the mesh dirty and asks for a layout pass only if the wanted size may have
 * changed. Measuring and drawing use that same layout, with the margins kept outside it.
 */
#include "Stage/Text/Label.h"

#include "Core/Log.h"
#include "Stage/Scene.h"
#include "Stage/Templates/Theme.h"
#include "Stage/Text/Terms.h"

#include <cmath>
#include <optional>

namespace Lark::Stage {

void Label::SetText(std::string_view text)
{
    // Without this the next change of language would replace the text with the old term's.
    if (!_term.empty()) {
        _term.clear();
        _languageChange.End();
    }
    ShowText(text);
}

void Label::SetTerm(std::string_view term)
{
    _term = term;
    ShowText(Terms::Get(term));
    // The handler reads _term when it runs, so one subscription serves later terms too.
    if (!_term.empty() && !_languageChange.IsActive())
        _languageChange = Terms::OnLanguageChanged.Add([this] { ShowText(Terms::Get(_term)); });
}

void Label::SetIcon(std::string_view name)
{
    auto const icon = Theme::FindIcon(name);
    if (icon.empty() && !name.empty())
        Log::Warning("There is no icon called " + std::string(name));
    // The font comes first, so that SetText measures the icon in it.
    ChangeStyle([](TextStyle& style) { style.Font = "Material Icons"; });
    SetText(icon);
}

void Label::ShowText(std::string_view text)
{
    if (text == _layout.Text())
        return;
    // One that is being made or is hidden may never show this text in this style, so it isn't measured yet.
    auto const before = IsActiveAndEnabled() ? std::optional(WantedSize()) : std::nullopt;
    _layout.SetText(text);
    MarkMeshDirty();
    if (!before || !(*before == WantedSize()))
        Stage::Layout::MarkForRebuild(GetNode());
}

void Label::SetStyle(TextStyle const& style)
{
    auto own = style;
    // BuildMesh keeps the drawn colour in the layout's style. Taking it over here means that a
    // style differing only in colour causes no rebuild.
    own.Color = _layout.Style().Color;
    if (own == _layout.Style())
        return;
    _layout.SetStyle(own);
    MarkMeshDirty();
    Stage::Layout::MarkForRebuild(GetNode());
}

void Label::SetFontSize(float size)
{
    ChangeStyle([size](TextStyle& style) { style.Size = size; });
}

void Label::SetMargins(Edges const& margins)
{
    if (margins == _margins)
        return;
    _margins = margins;
    MarkMeshDirty();
    Stage::Layout::MarkForRebuild(GetNode());
}

// Only nodes in a layout have to measure a new text at once.
Vec2 Label::WantedSize() const
{
    // Zero both before and after a change, so ShowText sees no difference and asks for no rebuild.
    if (!GetNode()->Parent() || GetNode()->LayoutParts().size() + GetNode()->Parent()->LayoutParts().size() < 2)
        return {};
    return {PreferredWidth(), PreferredHeight()};
}

// A text 40.2 wide with margins of 8 wants 49. PreferredSize then wraps it at 41.5, and it still
// fits.
float Label::PreferredWidth() const { return std::ceil(_layout.PreferredSize().X) + _margins.Horizontal(); }

// Depends on the node's current width, so the width has to be settled before the height is asked
// for.
float Label::PreferredHeight() const { return PreferredSize(GetNode()->Width()).Y; }

Vec2 Label::PreferredSize(float width) const
{
    // Half a unit more, so that a text keeps its lines in a box of its own preferred width.
    auto const size = Style().Wraps ? _layout.PreferredSize(std::max(0.f, width - _margins.Horizontal()) + 0.5f)
                                    : _layout.PreferredSize();
    return {std::ceil(size.X) + _margins.Horizontal(), std::ceil(size.Y) + _margins.Vertical()};
}

// Sets the box at each call, since the node may have been resized. The extra half unit matches
// PreferredSize, so lines break where they were measured.
TextLayout const& Label::GetLayout() const
{
    auto const size = GetNode()->Size();
    _layout.SetBox({std::max(0.f, size.X - _margins.Horizontal()) + 0.5f, std::max(0.f, size.Y - _margins.Vertical())});
    return _layout;
}

Vec2 Label::LayoutOrigin() const
{
    auto const rect = GetNode()->LocalRect();
    return {rect.Left() + _margins.Left, rect.Bottom() + _margins.Bottom};
}

std::string Label::LinkAt(Vec2 worldPoint) const
{
    return GetLayout().LinkAt(GetNode()->ToLocal(worldPoint) - LayoutOrigin());
}

LayoutSize Label::Sizes(int axis) const { return {0, axis == 0 ? PreferredWidth() : PreferredHeight(), -1}; }

void Label::BuildMesh(Mesh& mesh, float pixelsPerUnit)
{
    auto style = _layout.Style();
    style.Color = VertexColor(); // A colour moves nothing.
    _layout.SetStyle(style);
    // Moves the origin to a whole pixel: at 1.5 pixels per unit, 10.5 is 15.75 pixels, rounds to
    // 16 and comes back as 10.67.
    auto const snap = [pixelsPerUnit](float value) { return std::round(value * pixelsPerUnit) / pixelsPerUnit; };
    auto const origin = LayoutOrigin();
    GetLayout().AddTo(mesh, {snap(origin.X), snap(origin.Y)}, pixelsPerUnit);
}

}
