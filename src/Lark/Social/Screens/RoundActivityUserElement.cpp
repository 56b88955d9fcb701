/*
 * Fills a list row with one user's round: who plays, where, how far they are and their score.
 * Setup writes all the visible parts and keeps a copy of the activity, from which the click
 * handlers later take the ids they open, so Setup has to come before a click.
 */
#include "Lark/Social/Screens/RoundActivityUserElement.h"

#include <fmt/format.h>

#include "Core/TaskUtils.h"
#include "Lark/Analytics/AnalyticsService.h"
#include "Lark/GameSession/Screens/GamePopups.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Social {

using Shell::ColorManager;
using Texts::Outside;

void RoundActivityUserElement::Setup(Api::RoundActivity const& activity)
{
    _activity = activity;
    auto const& user = activity.User;
    _avatar->Setup(user);
    // An id below 1 counts as no known user, whatever name came with it. Names from the activity
    // go through Outside, while the fixed texts do not.
    _userName->SetText(user.ProfileId < 1 ? "Unknown User" : Outside(user.FullName()));
    // Either source is enough: the flag that came with the activity, or what CommunityAPI says
    // about this id.
    _favoriteStar->SetActive(user.IsFavorite || CommunityAPI::IsFavorite(user.ProfileId));
    _gameName->SetText(activity.Name.empty() ? "N/A" : Outside(activity.Name));
    // Keeps the club from appearing twice, since the name is already shown above. With club "Oak"
    // and course "North", an activity named "Oak" shows "North", and one with another name shows
    // "Oak | North".
    bool const isNamedAfterClub = activity.Name == activity.ClubName;
    _infoLabel->SetText((isNamedAfterClub ? "" : Outside(activity.ClubName) + " | ") + Outside(activity.CourseName));
    _simulatorIcon->SetActive(activity.IsSimulator);

    // Icon and label share this color: gray for a completed round, green for one still going on.
    // The background follows the same distinction.
    auto const thruColor = ColorManager::GetColor(activity.IsCompleted ? "CV_TEXT_GRAY" : "CVGREEN");
    _thruBG->SetColor(ColorManager::GetColor(activity.IsCompleted ? "BACKGROUND_LIGHT_GRAY" : "MINT"));
    _thruIcon->SetColor(thruColor);
    _thruLabel->SetColor(thruColor);
    _thruLabel->SetText(fmt::format("<b>{}</b>", activity.HolesPlayedCount));
    // An empty score becomes a dash, but the background color is still parsed from the activity.
    _score->Setup(activity.Score.empty() ? "-" : activity.Score, Stage::Color::Parse(activity.ScoreBackgroundColor));
}

void RoundActivityUserElement::OnClick_OpenGame()
{
    Services::Need<Analytics::AnalyticsService>().Log("OpenGameFriendsOnCourse");
    // Starts the task without waiting for it, so the click handler returns at once.
    TaskUtils::Forget(GameSession::GamePopups::WatchRound(_activity.RoundId, _activity.User.ProfileId));
}

void RoundActivityUserElement::OnClick_OpenProfile()
{
    Services::Need<Analytics::AnalyticsService>().Log("OpenProfileFriendsOnCourse");
    Shell::Router::Next(fmt::format("/profile/{}", _activity.User.ProfileId));
}

MemberTable const& RoundActivityUserElement::Members()
{
    // The click handlers are private and nothing in the class calls them; this table is what
    // exposes them.
    static auto const table = MemberTable::Of<RoundActivityUserElement>({
        Field<&RoundActivityUserElement::_avatar>(),
        Field<&RoundActivityUserElement::_userName>(),
        Field<&RoundActivityUserElement::_favoriteStar>(),
        Field<&RoundActivityUserElement::_gameName>(),
        Field<&RoundActivityUserElement::_infoLabel>(),
        Field<&RoundActivityUserElement::_simulatorIcon>(),
        Field<&RoundActivityUserElement::_thruBG>(),
        Field<&RoundActivityUserElement::_thruIcon>(),
        Field<&RoundActivityUserElement::_thruLabel>(),
        Field<&RoundActivityUserElement::_score>(),
        Handler<&RoundActivityUserElement::OnClick_OpenGame>(),
        Handler<&RoundActivityUserElement::OnClick_OpenProfile>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RoundActivityUserElement>("RoundActivityUserElement");

}
