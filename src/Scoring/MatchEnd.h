#pragma once

namespace Lark::Scoring {

// Not a hole: the number under which a match that was decided by hand is entered. The side with strokes on it has won.
inline constexpr int MatchEndHole = 20001;

}
