#pragma once

#include "Core/Task.h"
#include "Lark/GameSession/Services/HoleNotesService.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

#include <functional>

namespace Lark::Stage {
class Label;
class ScrollView;
class Toggle;
}

namespace Lark::GameSession {

// The golfer's notes on a course, for the panel of hole statistics: the card that reminds of a note when its hole comes
// up, the marks that say that the hole has one, and the way to the editor.
class HoleNotesReminder final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Init(int64_t courseId);
    void UpdateHole(int hole);
    void Close(); // Keeps what was chosen on the card.
    Task<> OnClick_OpenHoleNotes();

    std::function<bool()> IsSuppressed; // While it is true no card comes up.

private:
    HoleNote NoteOfHole() const;
    bool IsHolePlayed() const;
    Task<int> ParOfHole() const;
    Task<ErrorPtr> LoadNotes();
    Task<> FollowNotes();
    void UpdateReminderState();
    void ShowMarks();
    Task<> SaveReminder(HoleNote note);

    Handle<Stage::Node> _card;
    Handle<Stage::Label> _noteTextField;
    Handle<Stage::ScrollView> _noteTextScrollRect;
    Handle<Stage::Toggle> _reminderToggle;
    Handle<Stage::Node> _notifierDot;
    int64_t _courseId = 0;
    int _hole = 0;
    int _remindedHole = 0; // Its card has come up, and doesn't again until the golfer returns to the hole.
    HoleNotesAPI::Notes _notes;
    HoleNote _shownNote;
    Stage::LatestLoad _load{this};
};

}
