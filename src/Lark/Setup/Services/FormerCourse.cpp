/*
 * Keeps a copy of a round's course and of the choices made on it, so that the round can go back
 * after a move. The constructor takes the copy, so it has to run before the course changes.
 * BringBack sets the course first, then writes the former choices over what is there, and last
 * updates the players in their groups. FindLosses compares the scores and results recorded at the
 * start with those the round has now.
 */
#include "Lark/Setup/Services/FormerCourse.h"

#include "Lark/Game/Model/Operations/NineHoles.h"

namespace Lark::Setup {

using namespace Game;

FormerCourse::FormerCourse(GameEvent const& game, EventRound const& round)
    : _defaultTees(round.DefaultTeeboxId()),
      _holes(round.HolesType()),
      _contests(round.Contests),
      _startHole(round.StartHole()),
      _record(game, round)
{
    if (auto const course = game.GetCourseById(round.CourseId()))
        _course = *course;
    for (auto const& group : game.GetGroups(round.Id())) {
        _starts.emplace_back(GroupLayout::GroupKey(game, *group), group->StartHole());
        for (auto const& entry : group->GetPlayers())
            _players.emplace(entry.UserId, entry);
    }
}

ErrorPtr FormerCourse::BringBack(GameEvent& game, EventRoundPtr const& round) const
{
    // Asked before SetCourse, as the answer depends on the course that is about to be replaced.
    bool const hadNoChoice = HasOnlyNineHoles(game, *round);
    auto const place = std::make_shared<Courses::Course>();
    place->CourseId = _course.Id;
    place->ClubTimezone = _course.ClubTimezone;
    if (auto const error = game.SetCourse(round, place))
        return error;
    *game.GetCourseById(_course.Id) = _course;
    round->SetDefaultTeeboxId(_defaultTees);
    round->Contests = _contests;

    // Holes chosen meanwhile stay only if both courses offered a choice. If either has only nine
    // holes, the former holes return.
    if (hadNoChoice || HasOnlyNineHoles(game, *round))
        round->SetHolesType(_holes);
    // Start holes belong to the holes played, so they return only together with the former ones.
    if (round->HolesType() == _holes) {
        round->SetStartHole(_startHole);
        for (auto const& [key, startHole] : _starts) {
            if (auto const group = key.Find(game, *round))
                group->SetStartHole(startHole);
        }
    }
    for (auto const& group : game.GetGroups(round->Id())) {
        for (auto const& entry : group->GetPlayers()) {
            auto const player = game.GetPlayer(entry.UserId);
            auto const former = _players.find(entry.UserId);
            // A stored tee of 0 counts as none: such a player gets the default tee for the gender,
            // like a newcomer.
            bool const wasThere = former != _players.end() && former->second.TeeboxId != 0;
            if (player) // Players who have joined since play from the usual tee.
                group->UpdatePlayer(player, {}, /*order=*/0, wasThere ? former->second.HcpStatus : entry.HcpStatus,
                    wasThere ? former->second.TeeboxId : _defaultTees.GetDefaultTeeboxIdByGender(player->Gender));
        }
    }
    return nullptr;
}

RoundRecord::Losses FormerCourse::FindLosses(GameEvent const& game, EventRound const& round) const
{
    return _record.FindLosses(RoundRecord(game, round));
}

}
