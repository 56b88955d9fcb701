/*
 * Slides pages and their titles past each other. SetPage() finishes any move under way, swaps the
 * roles of the two title labels and starts a tween, which calls Place() with the progress from 0
 * to 1. Place() alone sets positions and fading, and at 1 it also hides the page that has left.
 */
#include "Lark/Tournaments/Screens/Rounds/RoundConfigPager.h"

#include <utility>

#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

namespace {

constexpr float AnimationDuration = 0.24f;
constexpr float PageDistance = 1080;
constexpr float TitleDistance = 200;
constexpr float TitleVerticalPos = 25;

}

void RoundConfigPager::SetPage(Stage::Node& page, std::string const& title, PageMove move)
{
    _transition.Kill();
    Place(1); // A move that is under way ends at once.
    // When the same node is shown again there is no former page, or it would be hidden at the end
    // of its own move.
    if (_page.Get() != &page)
        _formerPage = std::exchange(_page, &page);
    _direction = move == PageMove::Backward ? -1 : 1;
    std::swap(_titleTexts.at(0), _titleTexts.at(1));
    _titleTexts[0]->SetText(title);
    page.SetActive(true);
    if (move == PageMove::None)
        return Place(1);
    // Puts the new page at its starting point now, so that it doesn't flash up in the middle
    // before the first tween step.
    Place(0);
    _transition = Stage::Tweens::Value(0.f, 1.f, AnimationDuration, [this](float progress) { Place(progress); })
                      ->SetEase(Stage::Ease::OutCubic)
                      ->SetOwner(this);
}

void RoundConfigPager::Place(float progress)
{
    // Going forward, the new page starts at 1080 and the old one at 0. At progress 0.25 they are
    // at 810 and -270, at the end at 0 and -1080. Backward turns the signs round.
    float const coming = _direction * (1 - progress);
    float const leaving = -_direction * progress;
    if (_page)
        _page->SetAnchoredX(coming * PageDistance);
    if (_formerPage)
        _formerPage->SetAnchoredX(leaving * PageDistance);
    _titleTexts.at(0)->GetNode()->SetAnchoredX(coming * TitleDistance);
    _titleTexts.at(1)->GetNode()->SetAnchoredX(leaving * TitleDistance);
    _titleTexts[0]->SetAlpha(progress);
    _titleTexts[1]->SetAlpha(1 - progress);
    if (progress < 1)
        return;
    _titleTexts[1]->SetText("");
    // Emptied as it is hidden, so a later Place(1) can't hide that page again once it is back in
    // use.
    if (auto const former = std::exchange(_formerPage, {}))
        former->SetActive(false);
}

void RoundConfigPager::SetSubtitle(std::string const& subtitle)
{
    _subtitle->SetText(subtitle);
    for (auto const& title : _titleTexts)
        title->GetNode()->SetAnchoredY(subtitle.empty() ? 0 : TitleVerticalPos);
}

MemberTable const& RoundConfigPager::Members()
{
    static auto const table = MemberTable::Of<RoundConfigPager>({
        Field<&RoundConfigPager::_titleTexts>(),
        Field<&RoundConfigPager::_subtitle>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RoundConfigPager>("RoundConfigPager");

}
