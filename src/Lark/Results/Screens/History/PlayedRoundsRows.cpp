/*
 * Fills three kinds of row for a list of rounds: the counts at the top, the titles of years and
 * months, and the rounds themselves. Rows are reused, so each Setup must undo what the former
 * content left behind, and CollapseWith or AllowDeleting must come after it. When a deletion is
 * confirmed, the round's row calls onSlide before it goes; a title that was given the same round
 * id slides away when the deletion event brings that id.
 */
#include "Lark/Results/Screens/History/PlayedRoundsRows.h"

#include "Core/TaskUtils.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Controls/Lists/ListElementSidewaysSwipeComponent.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Results/Screens/PlayedGameElement.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"

namespace Lark::Results {

namespace {

// Of a GameStats or a SeasonStats.
int CountOf(auto const& stats, RoundPagerType type)
{
    if (type == RoundPagerType::All)
        return stats.TotalRoundsPlayed;
    return type == RoundPagerType::Hcp ? stats.HCPRoundsPlayed : stats.SimulatorRoundsPlayed;
}

}

void PlayedRoundsHeader::Setup(GameStats const& stats, RoundPagerType type)
{
    int const year = ServerTime::ThisYear();
    // Without seasonal data the counts aren't known, and a dash says so where a 0 would be false.
    auto const text = [&](auto const& counts) { return stats.Seasonal ? std::to_string(CountOf(counts, type)) : "-"; };
    _totalValue->SetText(text(stats));
    _currValue->SetText(text(stats.GetSeason(year)));
    _prevValue->SetText(text(stats.GetSeason(year - 1)));
    _currYear->SetText(std::to_string(year));
    _prevYear->SetText(std::to_string(year - 1));
    // Compared before the new type is stored, so the total slides in only when the type changes.
    // New counts of the same type just replace the text.
    if (type != _type)
        SlideIn(type > _type ? -_fadeOffset : _fadeOffset);
    _type = type;
}

void PlayedRoundsHeader::SlideIn(float fromX)
{
    // Fades and moves at once: from -80, a share of 0.25 gives alpha 0.25 and x -60, and a share
    // of 1 ends at x 0.
    auto const show = [values = _totalRect, fromX](float share) {
        values->SetAlpha(share);
        values->GetNode()->SetAnchoredX(fromX * (1 - share));
    };
    // Sets the start at once, so that the values don't show in full before the tween's first step.
    show(0);
    _sliding = Stage::Tweens::Value(0.f, 1.f, _animDuration, show)->SetEase(Stage::Ease::OutCubic)->SetOwner(this);
}

void PlayedRoundsListHeader::Setup(std::string_view text)
{
    // Otherwise the deletion of the round this row stood above before would slide the new title
    // away.
    _deletions.End();
    _slider->Reset();
    _text->SetText(text);
}

void PlayedRoundsListHeader::CollapseWith(
    int64_t roundId, Event<int64_t>& onRoundDeleted, Controls::ListScrollRect& list)
{
    // The list is captured by reference, so it must outlive this subscription, which Setup and
    // OnDisable end.
    _deletions = onRoundDeleted.Add([this, roundId, &list](int64_t deletedId) {
        if (deletedId == roundId)
            _slider->SlideOffElement(&list);
    });
}

void PlayedRoundRow::Setup(LegacyRoundPtr const& round, int64_t userId)
{
    _round = round;
    _element->SetData(round, userId);
    // The row may have been deletable with its former round, so the swipe stays off until
    // AllowDeleting turns it on.
    _slideToDelete->Disable();
}

void PlayedRoundRow::AllowDeleting(
    Controls::ListScrollRect& list, std::function<void()> onSlide, std::function<void()> onDeleted)
{
    auto const initButton = [this, onSlide, onDeleted](
                                std::function<void()> confirmed, std::function<void()> cancelled) {
        // The round's id is kept from the time the button is set up, to be compared with the row's
        // round once the golfer has confirmed. If they differ, or the row is gone, nothing slides
        // and onDeleted runs at once.
        _onConfirmed = [=, self = Handle(this), roundId = _round->RoundId] {
            onSlide();
            if (self && self->_round->RoundId == roundId)
                confirmed();
            else // Behind the question the list has given this row to another round.
                onDeleted();
        };
        _onCancelled = std::move(cancelled);
    };
    _slideToDelete->Setup({.InitButton = initButton, .OnDelete = std::move(onDeleted)}, &list);
}

void PlayedRoundRow::OnClick_Delete()
{
    // Passes on the two callbacks that InitButton stored, so the swipe must have set up its button
    // before this click.
    TaskUtils::Forget(
        Services::Need<UserRoundsService>().DeleteRound(_round, _onConfirmed, _onCancelled, "PlayedRoundsView"));
}

MemberTable const& PlayedRoundsHeader::Members()
{
    static auto const table = MemberTable::Of<PlayedRoundsHeader>({
        Field<&PlayedRoundsHeader::_totalRect>(),
        Field<&PlayedRoundsHeader::_totalValue>(),
        Field<&PlayedRoundsHeader::_currValue>(),
        Field<&PlayedRoundsHeader::_prevValue>(),
        Field<&PlayedRoundsHeader::_currYear>(),
        Field<&PlayedRoundsHeader::_prevYear>(),
    });
    return table;
}

MemberTable const& PlayedRoundsListHeader::Members()
{
    static auto const table = MemberTable::Of<PlayedRoundsListHeader>({
        Field<&PlayedRoundsListHeader::_text>(),
        Field<&PlayedRoundsListHeader::_slider>(),
    });
    return table;
}

MemberTable const& PlayedRoundRow::Members()
{
    static auto const table = MemberTable::Of<PlayedRoundRow>({
        Field<&PlayedRoundRow::_element>(),
        Field<&PlayedRoundRow::_slideToDelete>(),
        Handler<&PlayedRoundRow::OnClick_Delete>(),
    });
    return table;
}

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<PlayedRoundsHeader>("PlayedRoundsHeader"),
    Stage::ComponentType::Add<PlayedRoundsListHeader>("PlayedRoundsListHeader"),
    Stage::ComponentType::Add<PlayedRoundRow>("PlayedRoundRow"),
};

}
