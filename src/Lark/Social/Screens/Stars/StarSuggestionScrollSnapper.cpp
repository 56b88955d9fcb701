/*
 * Makes a horizontal scroll view come to rest on page edges. _currentPageIndex is the page aimed
 * at: ending a drag or following the front card changes it, and Snap then moves the content there.
 * Reset supplies the page width that the other calculations need.
 */
#include "Lark/Social/Screens/Stars/StarSuggestionScrollSnapper.h"

#include <algorithm>
#include <cmath>

#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Tween.h"

namespace Lark::Social {

using namespace Stage;

namespace {

constexpr float FollowDelay = 0.7f;

}

void StarSuggestionScrollSnapper::Reset(float pageWidth)
{
    _pageWidth = pageWidth;
    _currentPageIndex = 0;
    _snap.Kill();
    _scrollRect->StopMovement();
    _scrollRect->Content->SetAnchoredX(0);
}

// Content moves left as the pages advance, hence the minus: x = -450 with pages of 300 is page
// 1.5. The width must not be zero.
float StarSuggestionScrollSnapper::CurrentPage() const
{
    return -_scrollRect->Content->AnchoredPosition().X / _pageWidth;
}

void StarSuggestionScrollSnapper::OnEndDrag(PointerEvent& /*event*/)
{
    // Negative speed heads for later pages, so from 1.5 it goes to 2, and with positive speed to
    // 1. Without speed the index stays and Snap returns to the old page.
    if (auto const speed = _scrollRect->Velocity().X; speed != 0)
        _currentPageIndex = std::max(0, int(std::floor(CurrentPage())) + (speed < 0 ? 1 : 0));
    Snap(0);
}

void StarSuggestionScrollSnapper::OnFollowed(Node const& card)
{
    if (card.SiblingIndex() != _currentPageIndex)
        return;
    ++_currentPageIndex;
    Snap(FollowDelay);
}

void StarSuggestionScrollSnapper::OnHiding(float seconds)
{
    _currentPageIndex = int(std::nearbyint(CurrentPage()));
    _scrollRect->Movement = ScrollMovement::Clamped;
    // The tween changes nothing itself; it serves as a timer that restores the elastic movement.
    _clamping = Tweens::Value(0.f, 1.f, seconds, [](float) {})->SetOwner(this)->OnComplete([this] {
        _scrollRect->Movement = ScrollMovement::Elastic;
    });
}

void StarSuggestionScrollSnapper::Snap(float delay)
{
    _scrollRect->StopMovement();
    auto const content = _scrollRect->Content.Get();
    // Stops the last page at the right edge: content of 1000 in a view of 400 moves 600 at most,
    // even if index 3 with pages of 300 asks for 900. Content narrower than the view stays at 0.
    auto const furthest = std::max(0.f, content->Width() - GetNode()->Width());
    _snap = Tweens::AnchoredX(content, -std::min(float(_currentPageIndex) * _pageWidth, furthest), _snapAnimationLength)
                ->SetDelay(delay)
                ->SetEase(Ease::OutCubic);
}

MemberTable const& StarSuggestionScrollSnapper::Members()
{
    static auto const table = MemberTable::Of<StarSuggestionScrollSnapper>({
        Field<&StarSuggestionScrollSnapper::_scrollRect>(),
        Field<&StarSuggestionScrollSnapper::_snapAnimationLength>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StarSuggestionScrollSnapper>("StarSuggestionScrollSnapper");

}
