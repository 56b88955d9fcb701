/*
 * Feeds one tab's challenge cards to a list control. The full set of challenges and the tab are
 * stored separately; a change to either runs Refresh, which filters the set and builds new rows.
 * The loading and failed states drop the set, so a tab change during them cannot draw an empty
 * list over their message.
 */
#include "Lark/Achievements/Screens/Challenges/List/ChallengesContentFiller.h"

#include <utility>

#include "Lark/Achievements/Screens/Challenges/Cards/ChallengeElement.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Controls/Lists/RowList.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"

namespace Lark::Achievements {

using namespace Stage;

void ChallengesContentFiller::SetChallenges(ChallengesById challenges)
{
    _challenges = std::move(challenges);
    Refresh();
}

void ChallengesContentFiller::SetListType(ChallengeListType type)
{
    // Stores the new type in any case and stops if it equals the old one, which keeps the scroll
    // position.
    if (std::exchange(_listType, type) == type)
        return;
    Refresh();
    _list->ScrollToStart();
}

void ChallengesContentFiller::ShowLoading()
{
    _challenges.reset();
    _list->ShowLoading();
}

void ChallengesContentFiller::ShowFailed(ErrorPtr const& error)
{
    _challenges.reset();
    _list->ShowFailed(error);
}

void ChallengesContentFiller::Refresh()
{
    // Without a set the type is still remembered, and the next SetChallenges uses it.
    if (!_challenges)
        return;
    bool const isActive = _listType == ChallengeListType::Active;
    _emptyTitle->SetTerm(isActive ? "ChallengesView_NoContent_Active_Title" : "ChallengesView_NoContent_Ended_Title");
    _emptyText->SetTerm(
        isActive ? "ChallengesView_NoContent_Active_Content" : "ChallengesView_NoContent_Ended_Content");
    Controls::RowList rows;
    for (auto const& challenge : ListChallenges(*_challenges, _listType))
        rows.Add(_challengeElement, challenge);
    _list->Show(std::move(rows));
}

void ChallengesContentFiller::ScrollUp()
{
    Controls::ListScrollRect& scroll = _list->Scroll();
    // A viewport position of 40000 or more jumps to the start; at 39999 the list scrolls there in
    // 0.3 seconds.
    if (scroll.ViewportPosition() >= ScrollUpTweenLimit)
        return _list->ScrollToStart();
    // A vertical position of 1 is the start of the list.
    _scrolling = Tweens::Value(
        scroll.VerticalPosition(), 1, 0.3f, [this](float position) { _list->Scroll().SetVerticalPosition(position); })
                     ->SetEase(Ease::Linear)
                     ->SetOwner(this);
}

MemberTable const& ChallengesContentFiller::Members()
{
    static auto const table = MemberTable::Of<ChallengesContentFiller>({
        Field<&ChallengesContentFiller::_list>(),
        Field<&ChallengesContentFiller::_emptyTitle>(),
        Field<&ChallengesContentFiller::_emptyText>(),
        Field<&ChallengesContentFiller::_challengeElement>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ChallengesContentFiller>("ChallengesContentFiller");

}
