#include "Lark/GameSession/Screens/Notes/HoleNotesOverlay.h"

#include "Core/Format.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"

namespace Lark::GameSession {

void HoleNotesOverlay::Open(HoleNote note, int64_t courseId, int par, std::function<void()> onClose)
{
    auto& overlay = *Shell::AppCanvas::Instance()->OpenResourceToView<HoleNotesOverlay>(
        "UI/Overlays/HoleNotes", /*ignoreStatusBarAndSafeArea=*/true);
    overlay._holeTitle->SetText(
        Format::Text("{0} {1} | Par {2}", Texts::ScriptLocalization::Get("Hole"), note.Hole, par));
    overlay._noteInputField->SetText(note.Note);
    overlay._reminderToggle->SetIsOn(note.Reminder);
    overlay._discardButton->SetActive(false);
    overlay._holeNote = std::move(note);
    overlay._courseId = courseId;
    overlay._onClose = std::move(onClose);
}

void HoleNotesOverlay::OnBackNavigationRequested()
{
    if (!AllowClose())
        _doneButton->Click();
}

Task<> HoleNotesOverlay::OnClick_Done()
{
    auto const text = _noteInputField->Text();
    HoleNote const note{.Hole = _holeNote.Hole, .Note = text, .Reminder = !text.empty() && _reminderToggle->IsOn()};
    Analytics::Log("HoleNotesOverlay_Close", {{"reminderToggled", note.Reminder}, {"hasText", !text.empty()}});
    if (note != _holeNote) {
        auto const save = Services::Need<HoleNotesService>().API.SetNote(_courseId, note);
        if (auto const error = co_await _saving.Only(save)) {
            Analytics::LogError(error);
            Shell::PopupManager::Error(error);
            _discardButton->SetActive(true);
            co_return;
        }
    }
    Close();
}

void HoleNotesOverlay::Close()
{
    auto const onClose = std::exchange(_onClose, {});
    Stage::PoolingSystem::Release(this);
    if (onClose)
        onClose();
}

MemberTable const& HoleNotesOverlay::Members()
{
    static auto const table = MemberTable::Of<HoleNotesOverlay>({
        Field<&HoleNotesOverlay::_holeTitle>(),
        Field<&HoleNotesOverlay::_noteInputField>(),
        Field<&HoleNotesOverlay::_reminderToggle>(),
        Field<&HoleNotesOverlay::_doneButton>(),
        Field<&HoleNotesOverlay::_discardButton>(),
        Handler<&HoleNotesOverlay::OnClick_Done>(),
        Handler<&HoleNotesOverlay::Close>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<HoleNotesOverlay>("HoleNotesOverlay");

}
