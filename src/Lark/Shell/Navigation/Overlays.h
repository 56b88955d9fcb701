#pragma once

#include <string>
#include <vector>

#include "Stage/Node.h"

// What lies on the canvas above the open view. An overlay outlasts a change of the view, as many lead from one view to
// the next; these are the exceptions.
namespace Lark::Shell::Overlays {

inline constexpr char MenuTag[] = "Menu"; // On the root of a menu or picker, which closes with its view.

std::vector<Handle<Stage::Node>> FindOpen(); // From the back to the front.
bool IsPageCovered(); // By one of them, or by a question.

// Closes it as the back key does. False if it wants to decide for itself, and has been asked to.
bool Close(Stage::Node* overlay);
// The back key goes to the frontmost open sheet, panel or menu of a screen, or to the screen itself, if it wants to
// decide for itself. False if nothing does.
bool AskToClose(Stage::Node const& screen);
bool CloseNewest(); // For the back key too. False when no overlay is open.
void CloseMenus();
void CloseAtSignOut(); // All but the demand for an update.

// Router::Next for a link or a banner, which may come while anything is open: what would hide the new view is closed, or
// waits for the golfer to come back (KeptOverlay).
bool LeaveFor(std::string const& route);

}
