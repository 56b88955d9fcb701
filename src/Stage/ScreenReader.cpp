/*
 * Works out what can be seen by walking the node tree from the roots that have a canvas, carrying
 * down a clip rectangle that starts as the whole screen. Enter decides at each node whether the
 * walk goes on and how far a mask narrows the clip. The finders return Seen records, which the
 * cover checks and Read then take. Describe has its own recursion, because a line there depends on
 * what the children have to say. Nothing is kept between calls, so a Seen tells of the scene as it
 * was when found.
 */
#include "Stage/ScreenReader.h"

#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/Input/Pointer.h"
#include "Stage/Scene.h"
#include "Stage/Templates/Theme.h"
#include "Stage/Text/Label.h"

#include <algorithm>
#include <optional>

namespace Lark::Stage::ScreenReader {

namespace {

// Takes the bounding box of the four transformed corners, so for a rotated node the result is
// upright and larger than the node itself.
Rect ToScreen(Node const& node, Rect const& rect)
{
    Vec2 const points[] = {node.ToWorld({rect.X, rect.Y}), node.ToWorld({rect.Right(), rect.Y}),
        node.ToWorld({rect.X, rect.Top()}), node.ToWorld({rect.Right(), rect.Top()})};
    auto const [left, right] = std::minmax({points[0].X, points[1].X, points[2].X, points[3].X});
    auto const [bottom, top] = std::minmax({points[0].Y, points[1].Y, points[2].Y, points[3].Y});
    return Rect::FromCorners({left, bottom}, {right, top});
}

// The bounds of a text are relative to its layout origin, so that is added before the transform to
// get a rectangle in the node's own space.
Rect AreaOf(Node const& node, Label const* label)
{
    if (!label)
        return node.WorldRect();
    auto const bounds = label->GetLayout().TextBounds();
    auto const origin = label->LayoutOrigin();
    return ToScreen(node, {origin.X + bounds.X, origin.Y + bounds.Y, bounds.Width, bounds.Height});
}

// Empty for a null, disabled or fully transparent label, so callers need no null check of their
// own before asking.
std::string TextOf(Label const* label)
{
    return label && label->IsEnabled() && label->Color().A > 0 ? label->GetLayout().PlainText() : std::string();
}

// What of the screen is open to a node and its children; none for one that is hidden together with them.
std::optional<Rect> Enter(Node const& node, Rect const& clip)
{
    // Hiding here ends the whole branch. A transparent label or graphic is not tested, since its
    // children may still show.
    if (!node.IsSelfActive())
        return std::nullopt;
    if (auto const canvas = node.OwnCanvas(); canvas && !canvas->IsEnabled())
        return std::nullopt;
    if (auto const group = node.OwnGroup(); group && group->IsEnabled() && group->Alpha() <= 0)
        return std::nullopt;
    // The narrowed clip holds for the masked node itself too. It may have no area left, which is
    // why the finders check the width and height.
    if (auto const mask = node.OwnMask(); mask && mask->IsEnabled())
        return Rect::Intersection(clip, ToScreen(node, mask->ClipRect()));
    return clip;
}

// Visits in tree order, a parent before its children and siblings as listed; FindVisibleCover
// relies on this order.
template<typename Visit>
void Walk(Node& node, Rect const& clip, Visit const& visit)
{
    auto const visible = Enter(node, clip);
    if (!visible)
        return;
    visit(node, *visible);
    for (auto const& child : node.Children())
        Walk(*child, *visible, visit);
}

// Calls visit(node, clip) for every node that can be seen, parents first.
template<typename Visit>
void WalkAll(Scene& scene, Visit const& visit)
{
    Rect const screen{0, 0, float(scene.Screen().Width), float(scene.Screen().Height)};
    for (auto const& root : scene.Roots()) {
        if (root->OwnCanvas())
            Walk(*root, screen, visit);
    }
}

template<typename Condition>
std::vector<Seen> FindAll(Scene& scene, Condition const& isWanted)
{
    std::vector<Seen> result;
    WalkAll(scene, [&](Node& node, Rect const& clip) {
        if (!isWanted(node))
            return;
        // A node 100 wide with 30 inside the clip is reported 30 wide; one that merely touches the
        // edge has no width left and is dropped.
        auto const area = Rect::Intersection(node.WorldRect(), clip);
        if (area.Width > 0 && area.Height > 0)
            result.push_back({&node, area});
    });
    return result;
}

// Compares the last part of the path with the node's name, then looks for the rest among its
// ancestors. Levels may be skipped: "Window/Save" matches a Save inside a Panel inside a Window.
// An ancestor that fails doesn't end the search, since a higher one may match.
bool IsBelow(Node const* node, std::string_view path)
{
    auto const slash = path.find_last_of('/');
    if (node->Name() != path.substr(slash == path.npos ? 0 : slash + 1))
        return false;
    if (slash == path.npos)
        return true;
    for (auto above = node->Parent(); above; above = above->Parent()) {
        if (IsBelow(above, path.substr(0, slash)))
            return true;
    }
    return false;
}

// The nearest canvas that is a root or overrides sorting decides; a nested one that does neither
// is passed over. Without such a canvas the order is 0.
int SortingOrderOf(Node const* node)
{
    for (; node; node = node->Parent()) {
        if (auto const canvas = node->OwnCanvas(); canvas && (canvas->OverridesSorting() || canvas->IsRoot()))
            return canvas->SortingOrder();
    }
    return 0;
}

// Whether it draws a surface, as opposed to letters or nothing.
bool IsPainted(Node const& node)
{
    return !node.GetComponent<Label>() && std::ranges::any_of(node.Graphics(), [](Graphic const* graphic) {
        // The product is zero when either alpha is, so a tint alone can make a graphic count as
        // unpainted.
        return graphic->IsEnabled() && graphic->Color().A * graphic->Tint().A > 0;
    });
}

// Each part begins with a space, to be put straight after a name: a busy button that can't be used
// gives " [button] [busy] [disabled]".
std::string StateOf(Node const& node)
{
    std::string state;
    if (auto const toggle = node.GetComponent<Toggle>())
        state = toggle->IsOn() ? " [on]" : " [off]";
    else if (auto const button = node.GetComponent<Button>())
        state = button->IsBusy() ? " [button] [busy]" : " [button]";
    auto const control = node.GetComponent<Control>();
    return control && !control->IsInteractable() ? state + " [disabled]" : state;
}

// Names of nodes that say nothing themselves go before that of their only child: "Window/Title".
std::string DescribeNode(Node const& node, Rect const& clip, int depth, std::string const& above = "")
{
    auto const visible = Enter(node, clip);
    if (!visible)
        return {};
    std::string own;
    auto const label = node.GetComponent<Label>();
    if (auto const text = TextOf(label); !text.empty() && AreaOf(node, label).Overlaps(*visible)) {
        auto const icon = Theme::FindIconName(text);
        own = icon.empty() ? " \"" + text + "\"" : " icon:" + icon;
    }
    // Tested apart from the text, since the lines of a label can lie elsewhere than the node's
    // rectangle.
    if (node.WorldRect().Overlaps(*visible))
        own += StateOf(node);

    auto const name = above + node.Name();
    std::string content;
    int speaking = 0;
    Node const* last = nullptr;
    for (auto const& child : node.Children()) {
        if (auto const lines = DescribeNode(*child, *visible, depth + 1); !lines.empty()) {
            content += lines;
            last = child.get();
            ++speaking;
        }
    }
    if (own.empty() && speaking == 0)
        return {};
    // The child was described one level deeper and without the prefix, so it is described again at
    // this depth. A silent Window with just a Title that shows "Hi" becomes the one line
    // Window/Title "Hi".
    if (own.empty() && speaking == 1)
        return DescribeNode(*last, *visible, depth, name + "/");
    return std::string(std::size_t(depth) * 2, ' ') + name + own + "\n" + content;
}

}

std::vector<Seen> FindText(Scene& scene, std::string_view text)
{
    bool const isIcon = text.starts_with("icon:");
    auto const wanted = isIcon ? Theme::FindIcon(text.substr(5)) : std::string(text);
    std::vector<Seen> whole;
    std::vector<Seen> containing;
    // An empty string is found in any text, so it would match every label.
    if (wanted.empty())
        return whole;
    WalkAll(scene, [&](Node& node, Rect const& clip) {
        auto const label = node.GetComponent<Label>();
        auto const shown = TextOf(label);
        // Also leaves out nodes without a visible label: their text is empty and can't contain the
        // wanted one. The label is therefore not null below.
        if (shown.find(wanted) == std::string::npos)
            return;
        auto const area = Rect::Intersection(AreaOf(node, label), clip);
        if (area.Width > 0 && area.Height > 0)
            (shown == wanted ? whole : containing).push_back({&node, area});
    });
    // With "Save" and "Save all" on screen, "Save" finds just the first; "Sav" finds both.
    return whole.empty() ? containing : whole;
}

std::vector<Seen> FindNodes(Scene& scene, std::string_view path)
{
    return FindAll(scene, [&](Node& node) { return IsBelow(&node, path); });
}

// Goes by the presence of a click handler and doesn't ask whether a control is interactable.
std::vector<Seen> FindTappable(Scene& scene)
{
    return FindAll(scene, [](Node& node) { return !node.GetComponents<PointerClickHandler>().empty(); });
}

Node* FindCover(Scene& scene, Seen const& seen)
{
    auto const hit = Pointers::Hit(scene, seen.Area.Center());
    if (!hit || hit->IsChildOf(seen.Node) || seen.Node->IsChildOf(hit))
        return nullptr;
    // The plate of a button lies beside its text.
    auto const target = Pointers::FindHandler<PointerClickHandler>(seen.Node);
    // Without the test of target, two nodes that both lack a handler would compare as equal and
    // the cover would be missed.
    return target && Pointers::FindHandler<PointerClickHandler>(hit) == target ? nullptr : hit;
}

Node* FindVisibleCover(Scene& scene, Seen const& seen)
{
    auto const hits = Pointers::HitAll(scene, seen.Area.Center());
    auto const ownOrder = SortingOrderOf(seen.Node);
    bool isLater = false; // In the tree, and so drawn in front when the sorting order is the same.
    Node* cover = nullptr;
    WalkAll(scene, [&](Node& node, Rect const&) {
        // Set before the filter below, so that the node itself marks the point even though it is
        // not a candidate.
        isLater |= &node == seen.Node;
        if (std::ranges::find(hits, &node) == hits.end() || node.IsChildOf(seen.Node) || !IsPainted(node))
            return;
        // With order 0 for the node, a popup of order 10 covers it from anywhere in the tree, a
        // node of order 0 only if it comes later. The last match in the tree wins.
        if (auto const order = SortingOrderOf(&node); order > ownOrder || (order == ownOrder && isLater))
            cover = &node;
    });
    return cover;
}

std::string Read(Scene& scene, Seen const& seen)
{
    if (auto own = TextOf(seen.Node->GetComponent<Label>()); !own.empty())
        return own;
    std::string all;
    // Walks from the roots rather than from the node, so that masks and hidden groups above it
    // count as well.
    WalkAll(scene, [&](Node& node, Rect const& clip) {
        auto const label = node.IsChildOf(seen.Node) ? node.GetComponent<Label>() : nullptr;
        auto const text = TextOf(label);
        if (!text.empty() && Theme::FindIconName(text).empty() && AreaOf(node, label).Overlaps(clip))
            all += (all.empty() ? "" : " ") + text;
    });
    return all;
}

std::string Describe(Scene& scene)
{
    Rect const screen{0, 0, float(scene.Screen().Width), float(scene.Screen().Height)};
    std::string result;
    for (auto const& root : scene.Roots()) {
        // The same choice of roots as in WalkAll, so the tree shows what the finders can find.
        if (root->OwnCanvas())
            result += DescribeNode(*root, screen, 0);
    }
    return result;
}

}
