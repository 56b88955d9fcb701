/*
 * Fills the page of one round from the game data it is given, and asks for and sends the changes
 * made to that round. Show sets the labels and buttons at once, while the course's location is
 * fetched by a task of its own and appears later. Close puts the loading cover back and forgets
 * which course was located. Removing and closing a round use no page state: they work on the game
 * and round that GameManager holds as current.
 */
#include "Lark/Tournaments/Screens/RoundPages/RoundManagementPage.h"

#include <algorithm>

#include "Core/EnumNames.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/UntilLoaded.h"
#include "Lark/Base/Services.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/GameSession/Screens/Share/ShareEventMenu.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Setup/Screens/Round/RoundDateComponent.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Lark/Tournaments/Screens/RoundPages/RoundGroupingsButton.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

using Shell::PopupManager;
using Texts::Outside;
using Texts::ScriptLocalization::Get;
namespace GameManager = GameSession::GameManager;

void RoundManagementPage::Show(
    Game::GameEventPtr const& game, Game::EventRoundPtr const& round, RoundGroupings const& groupings)
{
    auto const course = game->GetCourseByRoundId(round->Id());
    bool const isCompleted = round->IsCompleted == true;
    // The cover comes off before the location has been fetched, so the page can be read while that
    // load is still running.
    _loading->SetActive(false);
    _roundName->SetText(EventScreens::NameOf(*game, round));
    _roundDate->Init(game, round);
    _courseName->SetText(course ? Outside(course->Name) : "");
    _holesType->SetText(EventScreens::HolesTitle(*round));
    // Show can run again for the same round, so the location is fetched only when the course
    // differs from the last one. The task is not awaited, and the rest of the page does not wait
    // for it.
    if (round->CourseId() != _locatedCourseId)
        TaskUtils::Forget(SetCourseLocation(round->CourseId()));
    // Both branches are written out because the page is reused: a round still in play must undo
    // the dimming that a completed one left behind.
    for (auto const& block : {_roundDateCanvas, _courseSettingsCanvas}) {
        block->IsInteractable = !isCompleted;
        block->SetAlpha(isCompleted ? 0.5f : 1);
    }
    _endRoundButton->GetNode()->SetActive(!isCompleted && !round->GenericConfig.IsScoringDisabled);
    bool const isStarted = GameSession::GameScoringUtils::IsScoringStarted(game, round);
    // The button is visible but cannot be pressed until scoring has started.
    _endRoundButton->SetInteractable(isStarted);
    // Reads the visibility set just above, so it must come after it. An uncompleted round with
    // scoring enabled but no start yet shows the button disabled together with the hint; once
    // scoring starts, the hint goes.
    _endRoundHint->SetActive(_endRoundButton->GetNode()->IsSelfActive() && !isStarted);
    // A round that has ended without being marked completed can show this button and the one for
    // ending it side by side.
    _openRoundButton->SetActive(isCompleted // Or its groups have ended it.
        || (UserTournamentUtils::HasEnded(*game, *round) && !Game::GameTimeUtils::IsForgotten(*round)));
    _groupingsButton->Setup(groupings);
}

void RoundManagementPage::Close()
{
    _loading->SetActive(true);
    // Makes the next Show fetch the location again, even for the same course.
    _locatedCourseId = 0;
}

Task<> RoundManagementPage::SetCourseLocation(int64_t courseId)
{
    // Noted before the wait, so that another Show during the load does not start a second one for
    // the same course.
    _locatedCourseId = courseId;
    _courseLocationText->SetText("");
    auto& courses = Services::Need<Courses::CourseAPI>();
    // Hidden while loading, so that a new course is never shown with the location of the one
    // before.
    _courseLocationText->GetNode()->SetActive(false);
    auto const course = co_await Api::UntilLoaded(_load, [&courses, courseId] { return courses.FetchById(courseId); });
    // A load that yields no course leaves the label hidden.
    _courseLocationText->GetNode()->SetActive(course.Value() != nullptr);
    if (course.Value())
        _courseLocationText->SetText(Outside(course.Value()->GetLocationString(/*includeState=*/false)));
}

void RoundManagementPage::Share() { _shareMenu->Open(GameManager::Current()); }

Task<bool> RoundManagementPage::ConfirmRemoval()
{
    // The round's id is captured once, but the current game is read on each call, so a later call
    // sees scores that have arrived since.
    auto const hasScores = [roundId = GameManager::CurrentRoundId()] {
        return std::ranges::any_of(GameManager::Current()->PlayedHoles,
            [&](auto const& score) { return score->RoundId == roundId && score->IsPlayed(); });
    };
    // The question is asked again if its wording became outdated while it was open. With no scores
    // at first, a confirmation given after one has arrived is not accepted: the second pass warns
    // about scores, and that answer counts. A refusal ends the loop at once.
    for (;;) {
        bool const isPlayed = hasScores();
        bool const isConfirmed = co_await PopupManager::Confirm(Get("Popup_DeleteRound_Title"),
            Get(isPlayed ? "Popup_DeleteRound_WithScores" : "Popup_DeleteRound_Content"));
        if (!isConfirmed || isPlayed || !hasScores()) // Its players may have begun during the question.
            co_return isConfirmed;
    }
}

Task<bool> RoundManagementPage::ConfirmToggle(bool close)
{
    // Reopening returns a task that already holds true, so callers can await both directions
    // alike.
    return close ? PopupManager::Confirm(Get("Popup_CloseRound_Title"), Get("Popup_CloseRound_Content"))
                 : Task<bool>::FromValue(true);
}

Task<> RoundManagementPage::ToggleRoundClosed(bool close)
{
    // Lives until the coroutine ends, so input stays blocked for the whole request.
    Shell::LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
    auto const error = co_await GameManager::ToggleCloseRound(GameManager::CurrentRoundId(), close);
    EventScreens::ShowAndReport(error, "RoundManagementPage::ToggleRoundClosed");
}

bool RoundManagementPage::CameFromGameView() { return Shell::Router::History().GetPreviousEntry().IsGameView; }

MemberTable const& RoundManagementPage::Members()
{
    // Built on the first call and shared by all pages. It lists the handles, not the plain state
    // such as _locatedCourseId.
    static auto const table = MemberTable::Of<RoundManagementPage>({
        Field<&RoundManagementPage::_loading>(),
        Field<&RoundManagementPage::_roundName>(),
        Field<&RoundManagementPage::_roundDate>(),
        Field<&RoundManagementPage::_courseName>(),
        Field<&RoundManagementPage::_holesType>(),
        Field<&RoundManagementPage::_courseLocationText>(),
        Field<&RoundManagementPage::_roundDateCanvas>(),
        Field<&RoundManagementPage::_courseSettingsCanvas>(),
        Field<&RoundManagementPage::_groupingsButton>(),
        Field<&RoundManagementPage::_endRoundButton>(),
        Field<&RoundManagementPage::_endRoundHint>(),
        Field<&RoundManagementPage::_openRoundButton>(),
        Field<&RoundManagementPage::_shareMenu>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RoundManagementPage>("RoundManagementPage");

}
