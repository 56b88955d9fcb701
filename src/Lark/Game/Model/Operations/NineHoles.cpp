#include "Lark/Game/Model/Operations/NineHoles.h"

namespace Lark::Game {

bool HasOnlyNineHoles(GameEvent const& game, EventRound const& round)
{
    auto const course = game.GetCourseById(round.CourseId());
    return course && !course->Holes.empty() && course->GetHole(18).Par == 0;
}

}
