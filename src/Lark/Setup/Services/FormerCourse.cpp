#include "Lark/Setup/Services/FormerCourse.h"

#include "Core/IdExtensions.h"
#include "Lark/Game/Model/Operations/NineHoles.h"

namespace Lark::Setup {

using namespace Game;

FormerCourse::FormerCourse(GameEvent const& game, EventRound const& round)
    : _defaultTees(round.DefaultTeeboxId()),
      _holes(round.HolesType()),
      _contests(round.Contests),
      _startHole(round.StartHole())
{
    if (auto const course = game.GetCourseById(round.CourseId()))
        _course = *course;
    for (auto const& group : game.GetGroups(round.Id()))
        _groups.push_back({group->Id(), group->StartHole(), group->GetPlayers()});
}

ErrorPtr FormerCourse::BringBack(GameEvent& game, EventRoundPtr const& round) const
{
    bool const hadNoChoice = HasOnlyNineHoles(game, *round);
    auto const place = std::make_shared<Courses::Course>();
    place->CourseId = _course.Id;
    place->ClubTimezone = _course.ClubTimezone;
    if (auto const error = game.SetCourse(round, place))
        return error;
    *game.GetCourseById(_course.Id) = _course;
    round->SetDefaultTeeboxId(_defaultTees);

    if (hadNoChoice || HasOnlyNineHoles(game, *round))
        round->SetHolesType(_holes);
    bool const hasSameHoles = round->HolesType() == _holes;
    if (hasSameHoles) {
        round->Contests = _contests;
        round->SetStartHole(_startHole);
    }
    for (auto const& former : _groups) {
        auto const group = IdExtensions::FindById(game.Groups, former.Id);
        if (!group)
            continue;
        if (hasSameHoles)
            group->SetStartHole(former.StartHole);
        for (auto const& entry : former.Players)
            group->UpdatePlayer(game.GetPlayer(entry.UserId), {}, /*order=*/0, entry.HcpStatus, entry.TeeboxId);
    }
    return nullptr;
}

}
