/*
 * Judges by par which nines of a course can be played: with first hole 10 it goes through 10 to
 * 18, and a single par of 0 is enough to say no.
 */
#include "Lark/Game/Model/Operations/NineHoles.h"

namespace Lark::Game {

bool HasNine(Courses::GameCourse const& course, int firstHole)
{
    for (int hole = firstHole; hole < firstHole + 9; ++hole) {
        if (course.GetHole(hole).Par == 0)
            return false;
    }
    return true;
}

bool HasOnlyNineHoles(GameEvent const& game, EventRound const& round)
{
    auto const course = game.GetCourseById(round.CourseId());
    return course && !course->Holes.empty() && !HasNine(*course, 10);
}

}
