#pragma once

#include "Lark/GameSession/Services/PostRoundUtils.h"

namespace Lark::GameSession::PostRoundUtils {

// Shows the next thing that is due after an ended round: the end of a competition, else suggestions of friends and of a
// review, else the question for a rating, else an advertisement. Call it again when one of them has closed.
void ShowNotifications();

}
