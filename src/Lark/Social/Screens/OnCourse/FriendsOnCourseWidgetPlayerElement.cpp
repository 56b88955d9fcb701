/*
 * Fills one row of the strip from a round activity and opens that round when clicked. Setup
 * switches its optional parts on or off explicitly, so that a reused row keeps nothing of its last
 * friend. The click works from the copy in _activity, not from the list the row was built from.
 */
#include "Lark/Social/Screens/OnCourse/FriendsOnCourseWidgetPlayerElement.h"

#include <string>

#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Base/Services.h"
#include "Lark/Game/Model/HolesType.h"
#include "Lark/GameSession/Screens/GamePopups.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Color.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Social {

using namespace Stage;
using Shell::ColorManager;
using Texts::Outside;

void FriendsOnCourseWidgetPlayerElement::Setup(
    Api::RoundActivity const& activity, Api::RoundActivity const* previous, Api::RoundActivity const* next)
{
    _activity = activity;
    auto const& user = activity.User;
    _avatar->Setup(user);
    // A blank first name gives way to the last name, so the label isn't left empty for those who
    // gave only one.
    _name->SetText(Outside(Text::IsBlank(user.FirstName) ? user.LastName : user.FirstName));
    _name->SetColor(ColorManager::GetColor(activity.IsCompleted ? "CV_TEXT_GRAY" : "INK_DEFAULT"));
    _score->Setup(activity.Score, Color::Parse(activity.ScoreBackgroundColor));
    _simulatorIcon->SetActive(activity.IsSimulator);

    _ring->SetActive(!activity.IsCompleted);
    // The cast keeps the division from being whole-number: 9 of 18 fills 0.5, and 6 of 9 about
    // 0.67. Every type but Full18 counts as 9 holes.
    _throughProgressImage->SetFillAmount(
        float(activity.HolesPlayedCount) / (activity.HolesToPlay == Game::HolesType::Full18 ? 18 : 9));

    // The same rule for both sides: a band shows only if the neighbour exists and is in the same
    // round. The widget passes null across the divider, so friends who have finished aren't joined
    // to those still playing.
    for (auto const& [band, neighbour] : {std::pair(_bandBefore, previous), std::pair(_bandAfter, next)}) {
        band->GetNode()->SetActive(neighbour && neighbour->RoundId == activity.RoundId);
        band->SetColor(ColorManager::GetColor(activity.IsCompleted ? "OUTLINE" : "CHART_GREEN"));
    }
}

void FriendsOnCourseWidgetPlayerElement::OnClick_ViewGame()
{
    Services::Need<GameSession::GameService>().Analytics.Log("OpenGameFriendsOnCourse");
    TaskUtils::Forget(GameSession::GamePopups::WatchRound(_activity.RoundId, _activity.User.ProfileId));
}

MemberTable const& FriendsOnCourseWidgetPlayerElement::Members()
{
    static auto const table = MemberTable::Of<FriendsOnCourseWidgetPlayerElement>({
        Field<&FriendsOnCourseWidgetPlayerElement::_avatar>(),
        Field<&FriendsOnCourseWidgetPlayerElement::_name>(),
        Field<&FriendsOnCourseWidgetPlayerElement::_score>(),
        Field<&FriendsOnCourseWidgetPlayerElement::_ring>(),
        Field<&FriendsOnCourseWidgetPlayerElement::_throughProgressImage>(),
        Field<&FriendsOnCourseWidgetPlayerElement::_simulatorIcon>(),
        Field<&FriendsOnCourseWidgetPlayerElement::_bandBefore>(),
        Field<&FriendsOnCourseWidgetPlayerElement::_bandAfter>(),
        Handler<&FriendsOnCourseWidgetPlayerElement::OnClick_ViewGame>(),
    });
    return table;
}

static auto const Registered =
    ComponentType::Add<FriendsOnCourseWidgetPlayerElement>("FriendsOnCourseWidgetPlayerElement");

}
