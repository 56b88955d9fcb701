/*
 * Fills the strip of course facts below a card and lines up the two grids of a card in the wide
 * layout. Setup writes what is known at once and leaves dashes for rating and slope, which depend
 * on the golfer's gender. ShowRatingFor fills these in later, once FindGender has answered from
 * the game or over the network. AfterRefresh belongs at the end of a card's refresh, since it
 * needs the rows of the grids.
 */
#include "Lark/Results/Screens/RoundSummaryScorecardBase.h"

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Base/Services.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Results/Screens/Cards/ScorecardBuilder.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Results {

namespace {

// The game knows its players, also guests and without a network. Anybody else is asked for.
Task<std::optional<Gender>> FindGender(int64_t userId)
{
    if (auto const player = GameSession::GameManager::Current()->GetPlayer(userId, /*includeDeleted=*/true))
        co_return player->Gender;
    auto const user = co_await Services::Need<Api::UserAPI>().GetByID(userId);
    if (user.HasError() || !user.Value())
        co_return std::nullopt;
    co_return user.Value()->Gender;
}

}

void ScorecardCourseInfo::Setup(Facts const& facts)
{
    // The strip can be set up again while a lookup for the former golfer still runs. A team game
    // starts no new lookup, so the old one has to be stopped here.
    _load.Cancel();
    _hasDisplayedValues = !facts.IsTeamGame;
    _score->SetText(facts.Score);
    _par->SetText(std::to_string(facts.Par));
    // The dashes stay when no gender is found.
    _courseRating->SetText("-");
    _slope->SetText("-");
    // This also brings back elements that ShowRatingFor hid for an earlier teebox.
    for (auto const& element : {_parElement, _courseRatingElement, _slopeElement})
        element->SetActive(_hasDisplayedValues);
    if (_hasDisplayedValues)
        TaskUtils::Forget(ShowRatingFor(facts.UserId, facts.Teebox));
}

// The teebox is taken by value, as the facts given to Setup may be gone when the lookup ends.
Task<> ScorecardCourseInfo::ShowRatingFor(int64_t userId, Courses::Teebox teebox)
{
    auto const gender = co_await _load.Only(FindGender(userId));
    if (!gender)
        co_return;
    // Rating and slope are judged apart: a teebox with a slope of 113 and a rating of 0 shows only
    // the slope.
    _courseRatingElement->SetActive(teebox.GetRating(*gender) > 0);
    _slopeElement->SetActive(teebox.GetSlope(*gender) > 0);
    _courseRating->SetText(Format::Number(teebox.GetRating(*gender), "0.0"));
    _slope->SetText(std::to_string(teebox.GetSlope(*gender)));
}

void RoundSummaryScorecardBase::AfterRefresh()
{
    if (!IsWide())
        return;
    for (auto const& grid : {_frontScorecardBuilder, _backScorecardBuilder}) {
        // A grid without rows has no titles to lend, so a round on one nine takes them from the
        // other.
        if (grid->GetRowsCount() > 0) // Both have the same titles.
            grid->SetStickyFirstCells(*_stickyColumn);
    }
    _frontScorecardBuilder->GetNode()->Parent()->SetAnchoredX(0);
}

MemberTable const& ScorecardCourseInfo::Members()
{
    static auto const table = MemberTable::Of<ScorecardCourseInfo>({
        Field<&ScorecardCourseInfo::_score>(),
        Field<&ScorecardCourseInfo::_par>(),
        Field<&ScorecardCourseInfo::_courseRating>(),
        Field<&ScorecardCourseInfo::_slope>(),
        Field<&ScorecardCourseInfo::_parElement>(),
        Field<&ScorecardCourseInfo::_courseRatingElement>(),
        Field<&ScorecardCourseInfo::_slopeElement>(),
    });
    return table;
}

MemberTable const& RoundSummaryScorecardBase::Members()
{
    static auto const table = MemberTable::Of<RoundSummaryScorecardBase>({
        Field<&RoundSummaryScorecardBase::_frontScorecardBuilder>(),
        Field<&RoundSummaryScorecardBase::_backScorecardBuilder>(),
        Field<&RoundSummaryScorecardBase::_stickyColumn>().Optional(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<ScorecardCourseInfo>("ScorecardCourseInfo");

}
