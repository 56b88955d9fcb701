#pragma once

namespace Lark::Setup {

// Closes the overlay that covers a round which its organiser has closed, if it is open.
void CloseTallisGameReloadOverlay();

}
