#include "Lark/Controls/Input/KeyboardScroller.h"

#include <algorithm>

#include "Lark/Shell/Display/DisplayManager.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Input/Input.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

void KeyboardScroller::OnEnable() { _restingBottom = GetNode()->OffsetMin().Y; }

void KeyboardScroller::OnDisable()
{
    _keyboardHeight = 0;
    GetNode()->SetOffsetMin({GetNode()->OffsetMin().X, _restingBottom});
}

void KeyboardScroller::OnLateUpdate()
{
    auto const& input = GetScene().GetInput();
    bool const isKeyboardOther = input.KeyboardHeight() != _keyboardHeight;
    auto const selected = input.Selected();
    if (!isKeyboardOther && selected == _revealed.Get())
        return;
    if (isKeyboardOther) {
        _keyboardHeight = input.KeyboardHeight();
        FitAboveKeyboard();
    }
    _revealed = selected;
    auto const scrollView = GetComponent<ScrollView>();
    if (scrollView && selected && selected->IsChildOf(scrollView->Content.Get()))
        Reveal(selected);
}

void KeyboardScroller::FitAboveKeyboard()
{
    auto const parent = GetNode()->Parent();
    auto const keyboardTop = parent->ToLocal({0, _keyboardHeight * float(GetScene().Screen().Height)}).Y;
    auto const covered = keyboardTop - parent->LocalRect().Bottom();
    GetNode()->SetOffsetMin({GetNode()->OffsetMin().X, std::max(_restingBottom, covered)});
}

void KeyboardScroller::Reveal(Node const* field)
{
    constexpr float MovingTime = 0.24f;
    auto const view = GetNode()->LocalRect();
    auto const place = field->WorldRect();
    auto const bottom = GetNode()->ToLocal(place.Min()).Y - _margin;
    auto const top = GetNode()->ToLocal(place.Max()).Y + _margin;
    auto const distance = bottom < view.Bottom() ? view.Bottom() - bottom : std::min(0.f, view.Top() - top);
    if (distance == 0)
        return;
    auto const scrollView = GetComponent<ScrollView>();
    scrollView->StopMovement();
    auto const content = scrollView->Content.Get();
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
