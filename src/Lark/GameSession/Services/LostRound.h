#pragma once

namespace Lark::GameSession {

// Why a round or an event isn't the golfer's any more. Closed: it is private now, or a player has blocked the golfer.
enum class LostRound { Deleted, DeletedFromEvent, Closed, Removed, Withdrawn, Ended };

void Tell(LostRound reason);
void GoHome(); // Without a way back. Neither a game nor a Red-vs-Blue event is current afterwards.
void LeaveRound(LostRound reason); // Both.

}
