#include "Lark/GameSession/Screens/Notes/HoleNotesReminder.h"

#include "Core/TaskUtils.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Connection.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/GameSession/Screens/Notes/HoleNotesOverlay.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Controls/Control.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <algorithm>

namespace Lark::GameSession {

namespace {

HoleNotesAPI& NotesAPI() { return Services::Need<HoleNotesService>().API; }

}

void HoleNotesReminder::Init(int64_t courseId)
{
    _card->SetActive(false);
    _courseId = courseId;
    _hole = _remindedHole = 0;
    _notes = NotesAPI().GetKept(courseId).value_or(HoleNotesAPI::Notes());
    _load.Cancel();
    ShowMarks();
    TaskUtils::Forget(FollowNotes());
}

void HoleNotesReminder::UpdateHole(int hole)
{
    if (std::exchange(_hole, hole) != hole) {
        Close();
        _remindedHole = 0;
    }
    UpdateReminderState();
}

HoleNote HoleNotesReminder::NoteOfHole() const
{
    auto const found = std::ranges::find(_notes.rbegin(), _notes.rend(), _hole, &HoleNote::Hole);
    return found == _notes.rend() ? HoleNote{.Hole = _hole} : *found;
}

bool HoleNotesReminder::IsHolePlayed() const
{
    auto const scores =
        GameManager::Current()->GetHoleScoresByUserId(GameManager::CurrentRoundId(), Shell::SignedInUserId());
    return std::ranges::count(scores, _hole, &Game::HoleScore::HoleNumber) > 0;
}

Task<ErrorPtr> HoleNotesReminder::LoadNotes()
{
    _notes = NotesAPI().GetKept(_courseId).value_or(_notes);
    ShowMarks();
    auto const notes = co_await _load.Also(NotesAPI().FetchByIds(_courseId));
    if (notes.HasError()) {
        Analytics::LogError(notes.Error());
        co_return notes.Error();
    }
    _notes = notes.Value();
    ShowMarks();
    co_return nullptr;
}

// What couldn't be fetched or sent is tried again when the network is back.
Task<> HoleNotesReminder::FollowNotes()
{
    while (true) {
        (void)co_await _load.Also(LoadNotes());
        UpdateReminderState();
        co_await _load.Also(Api::Connection::UntilBack());
    }
}

void HoleNotesReminder::ShowMarks() { _notifierDot->SetActive(!NoteOfHole().Note.empty()); }

void HoleNotesReminder::UpdateReminderState()
{
    ShowMarks();
    auto const note = NoteOfHole();
    if (!note.Reminder || note.Note.empty() || IsHolePlayed() || (IsSuppressed && IsSuppressed()))
        return Close();
    if (std::exchange(_remindedHole, _hole) == _hole)
        return;
    _shownNote = note;
    _noteTextField->SetText(Texts::Outside(note.Note));
    _reminderToggle->SetIsOn(true);
    _card->SetActive(true);
    _noteTextScrollRect->Content->SetAnchoredY(0);
}

void HoleNotesReminder::Close()
{
    if (!_card->IsSelfActive())
        return;
    _card->SetActive(false);
    Analytics::Log("HoleNotesReminder_Close", {{"reminderToggled", _reminderToggle->IsOn()}});
    if (!_reminderToggle->IsOn())
        TaskUtils::Forget(SaveReminder({.Hole = _shownNote.Hole, .Note = _shownNote.Note, .Reminder = false}));
}

Task<> HoleNotesReminder::SaveReminder(HoleNote note)
{
    std::ranges::replace(_notes, _shownNote, note);
    if (auto const error = co_await NotesAPI().SetNote(_courseId, note)) {
        Analytics::LogError(error);
        Shell::PopupManager::Error(error);
    }
    (void)co_await _load.Also(LoadNotes());
}

Task<int> HoleNotesReminder::ParOfHole() const
{
    auto const hole = _hole;
    if (auto const course = GameManager::Current()->GetCourseById(_courseId))
        co_return course->GetHole(hole).Par;
    // The map of a course is open outside a round.
    auto const course = co_await Services::Need<Courses::CourseAPI>().FetchById(_courseId);
    co_return course.HasError() ? 0 : course.Value()->GetHole(hole).Par;
}

Task<> HoleNotesReminder::OnClick_OpenHoleNotes()
{
    bool const isInRound = Shell::Router::History().GetLatestEntry().IsGameView;
    auto const source = _card->IsSelfActive() ? "HoleNotesReminder" : isInRound ? "EnterScoreView" : "CourseGPSView";
    Close();
    if (!NotesAPI().GetKept(_courseId)) {
        auto const error = co_await _load.Also(LoadNotes());
        if (error && Api::Connection::IsRefused(*error)) // Else the note waits.
            co_return Shell::PopupManager::Error(error);
    }
    _remindedHole = _hole;
    auto const note = NoteOfHole();
    Analytics::Log("HoleNotesOverlay_Open",
        {{"source", source}, {"reminderToggled", note.Reminder}, {"hasText", !note.Note.empty()}});
    int const par = co_await _load.Also(ParOfHole());
    HoleNotesOverlay::Open(note, _courseId, par, [self = Handle(this)] {
        if (self)
            TaskUtils::Forget(self->LoadNotes());
    });
}

MemberTable const& HoleNotesReminder::Members()
{
    static auto const table = MemberTable::Of<HoleNotesReminder>({
        Field<&HoleNotesReminder::_card>(),
        Field<&HoleNotesReminder::_noteTextField>(),
        Field<&HoleNotesReminder::_noteTextScrollRect>(),
        Field<&HoleNotesReminder::_reminderToggle>(),
        Field<&HoleNotesReminder::_notifierDot>(),
        Handler<&HoleNotesReminder::OnClick_OpenHoleNotes>(),
        Handler<&HoleNotesReminder::Close>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<HoleNotesReminder>("HoleNotesReminder");

}
