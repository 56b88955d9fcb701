/*
 * Once a frame, unless a press is held, compares the keyboard's height, the selected node and the
 * caret's line with those it last handled, and moves things only when one of them differs. A node
 * of fixed height is shifted as a whole by Rise; another has its lower edge moved by
 * FitAboveKeyboard, after which Reveal scrolls its content. Disabling the component takes the
 * shift or the new edge back.
 */
#include "Lark/Controls/Input/KeyboardScroller.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Lark/Shell/Display/DisplayManager.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Input/Input.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/EditableText.h"

namespace Lark::Controls {

using namespace Stage;

namespace {

// A rectangle of one node, in the space of another.
Rect Moved(Rect const& rect, Node const& from, Node const& to)
{
    return Rect::FromCorners(to.ToLocal(from.ToWorld(rect.Min())), to.ToLocal(from.ToWorld(rect.Max())));
}

}

void KeyboardScroller::OnEnable() { _restingBottom = GetNode()->OffsetMin().Y; }

void KeyboardScroller::SetRestingBottom(float bottom)
{
    _restingBottom = bottom;
    FitAboveKeyboard();
}

void KeyboardScroller::OnDisable()
{
    // Cleared first, so that the next enabled frame sees an open keyboard as a change and fits the
    // node again.
    _keyboardHeight = 0;
    if (HasFixedHeight())
        Rise(nullptr);
    else
        GetNode()->SetOffsetMin({GetNode()->OffsetMin().X, _restingBottom});
}

void KeyboardScroller::OnLateUpdate()
{
    auto const& input = GetScene().GetInput();
    if (input.IsHeld())
        return; // What a press is meant for stays where it is, also when the press closes the keyboard.
    // Both comparisons come before the new values are stored. Frames with a press return earlier,
    // so what changed during the press is still noticed on release.
    bool const isKeyboardOther = input.KeyboardHeight() != _keyboardHeight;
    auto const selected = input.Selected();
    bool const isSelectionOther = _revealed.Get() != selected;
    _revealed = selected;
    _keyboardHeight = input.KeyboardHeight();
    if (HasFixedHeight() && (isKeyboardOther || isSelectionOther))
        return Rise(selected);
    if (isKeyboardOther)
        FitAboveKeyboard();
    auto const scrollView = selected ? GetComponent<ScrollView>() : nullptr;
    auto const content = scrollView ? scrollView->Content.Get() : nullptr;
    if (!content || !selected->IsChildOf(content))
        return;

    auto const field = selected->LocalRect();
    auto const text = selected->GetComponent<EditableText>();
    auto const line = text ? text->CaretRect() : field;
    // A new line moves the caret or makes the content higher. Differences of up to one unit don't
    // count.
    bool const isLineOther = std::fabs(line.Y - _caretY) > 1 || std::fabs(content->Height() - _contentHeight) > 1;
    if (!isKeyboardOther && !isSelectionOther && !isLineOther)
        return; // The golfer may scroll away from it.
    _caretY = line.Y;
    _contentHeight = content->Height();
    // A newly selected field is shown whole if it fits with both margins: with a margin of 72, a
    // field of 100 needs a node of 244. Otherwise, and while typing, only the caret's line is
    // followed.
    bool const isWhole = (isKeyboardOther || isSelectionOther) && field.Height + 2 * _margin <= GetNode()->Height();
    Reveal(Moved(isWhole ? field : line, *selected, *content));
}

void KeyboardScroller::FitAboveKeyboard()
{
    auto const parent = GetNode()->Parent();
    // The keyboard's height is a fraction of the screen's, so it is scaled to pixels before it is
    // converted to the parent's space.
    auto const keyboardTop = parent->ToLocal({0, _keyboardHeight * float(GetScene().Screen().Height)}).Y;
    auto const covered = keyboardTop - parent->LocalRect().Bottom();
    // With the parent's bottom at -800 and the keyboard's top at -300, 500 is covered; a resting
    // bottom of 120 then gives way to 500.
    GetNode()->SetOffsetMin({GetNode()->OffsetMin().X, std::max(_restingBottom, covered)});
}

void KeyboardScroller::Rise(Node const* field)
{
    auto const node = GetNode();
    auto const parent = node->Parent();
    float rise = 0;
    if (field && field->IsChildOf(node) && _keyboardHeight > 0) {
        auto const keyboardTop = parent->ToLocal({0, _keyboardHeight * float(GetScene().Screen().Height)}).Y;
        // The current rise is taken out, so that repeated calls don't add up.
        auto const resting = Moved(field->LocalRect(), *field, *parent).Bottom() - _rise;
        rise = std::max(0.f, keyboardTop + _margin - resting);
    }
    // Moves by the difference only: from a rise of 100 to one of 272, the node goes up by 172.
    // Without a field or keyboard the rise is 0, which brings it back.
    node->SetAnchoredY(node->AnchoredPosition().Y + rise - std::exchange(_rise, rise));
}

void KeyboardScroller::Reveal(Rect const& place)
{
    constexpr float MovingTime = 0.24f;
    auto const scrollView = GetComponent<ScrollView>();
    auto const content = scrollView->Content.Get();
    auto const view = GetNode()->LocalRect();
    auto const shown = Moved(place, *content, *GetNode());
    auto const bottom = shown.Bottom() - _margin;
    auto const top = shown.Top() + _margin;
    // Positive moves the content up, negative down, and 0 means that the place and its margins are
    // in view. If both ends stick out, the lower one wins.
    auto const distance = bottom < view.Bottom() ? view.Bottom() - bottom : std::min(0.f, view.Top() - top);
    if (distance == 0)
        return;
    scrollView->StopMovement();
    // Content that is shorter than the view can't scroll, so its furthest position is 0.
    auto const furthest = std::max(0.f, content->Height() - view.Height);
    auto const target = std::clamp(content->AnchoredPosition().Y + distance, 0.f, furthest);
    _movement = Tweens::AnchoredY(content, target, MovingTime)->SetEase(Ease::OutCubic);
}

MemberTable const& KeyboardScroller::Members()
{
    static auto const table = MemberTable::Of<KeyboardScroller>({Field<&KeyboardScroller::_margin>()});
    return table;
}

static ComponentType const Registered = ComponentType::Add<KeyboardScroller>("KeyboardScroller");

}
