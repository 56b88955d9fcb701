/*
 * Holds the one open popup in a static handle and passes its answer to whoever asked. SetReceiver
 * begins an opening and stores the callback, and Answer hands the result over at most once for it.
 * OnDisable drops the handle and an unanswered callback.
 */
#include "Lark/Shell/Overlays/PopupWindow.h"

#include "Lark/Shell/Display/DisplayManager.h"
#include "Stage/ComponentExtensions.h"
#include "Stage/Controls/Control.h"
#include "Stage/Input/Input.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Scene.h"

namespace Lark::Shell {

void PopupWindow::SetCurrentPopup(PopupWindow* current)
{
    // The former popup goes first: its OnDisable clears _openPopup, which could wipe a handle that
    // was set before.
    if (_openPopup && _openPopup != current)
        Stage::PoolingSystem::Release(_openPopup);
    _openPopup = Handle<PopupWindow>(current);
    if (current)
        CloseKeyboard(current->GetScene().GetInput());
}

void PopupWindow::CloseKeyboard(Stage::Input& input)
{
    if (DisplayManager::KeyboardHeight() > 0)
        input.Select(nullptr);
}

void PopupWindow::AnswerByReturn(Stage::Button* button)
{
    // The field whose return key brought the message is still selected.
    Stage::ComponentExtensions::RunActionAfter(button, TimeSpan::FromSeconds(0.05), [button] {
        if (auto& input = button->GetScene().GetInput(); !input.Selected())
            input.Select(button->GetNode());
    });
}

void PopupWindow::OnDisable()
{
    if (auto& input = GetScene().GetInput(); input.Selected() && input.Selected()->IsChildOf(GetNode()))
        input.Select(nullptr);
    _openPopup = {};
    _onClick = {};
}

void PopupWindow::SetReceiver(std::function<void(bool)> onClick)
{
    _onClick = std::move(onClick);
    _isAnswered = false;
    ++_openings;
}

bool PopupWindow::Answer(bool isConfirmed)
{
    if (std::exchange(_isAnswered, true))
        return false;
    // The callback may destroy this window or open it again: if _openings goes from 3 to 4,
    // closing would hit the new question.
    auto const opening = _openings;
    Handle<PopupWindow> const alive(this);
    if (auto const onClick = std::exchange(_onClick, {}))
        onClick(isConfirmed);
    return alive && opening == _openings;
}

}
