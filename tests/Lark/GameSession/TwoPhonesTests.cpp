// Two golfers change one game at once, neither of them aware of the other's change: everything that one can do against
// everything that the other can.
#include <algorithm>
#include <array>
#include <climits>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <random>
#include <regex>
#include <set>
#include <tuple>

#include <boost/json.hpp>
#include <doctest/doctest.h>
#include <fmt/format.h>
#include <fmt/ranges.h>

#include "Backend/Courses/Courses.h"
#include "Core/Json.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Base/Services.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Game/Model/Operations/TeamUtils.h"
#include "Lark/GameSession/GolferEdits.h"
#include "Lark/GameSession/Phones.h"
#include "Lark/GameSession/TestGame.h"
#include "Lark/RedVsBlue/Services/MatchPlacing.h"
#include "Lark/RedVsBlue/Services/RvBUtils.h"
#include "Lark/Setup/Model/GroupLayout.h"
#include "Lark/Setup/Services/FormatChoice.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"
#include "Lark/Whole/GameRules.h"

using namespace Lark;
using namespace Lark::Game;
using namespace Lark::GameSession;
using Testing::Edit;
using Testing::Hand;
using Testing::GameRules::Faults;
namespace GameRules = Testing::GameRules;
namespace In = Testing::In;

namespace {

using Lines = std::set<std::string>;

// A one-way difference: Without({a, b}, {b, c}) is {a}, and c goes unmentioned. Whoever wants the
// differences of two phones in both directions has to call it twice with the arguments swapped.
// The first set is taken by value, so the caller's own stays as it was.
Lines Without(Lines lines, Lines const& others)
{
    std::erase_if(lines, [&](std::string const& line) { return others.contains(line); });
    return lines;
}

// ---- What must hold then

using Names = std::map<int64_t, std::string>; // Of the players, groups and teams that the game had at first.

// The names from the start win over those in the game, so that a player who has been renamed or a
// group that has been moved is still spoken of in the same way. Groups and teams added since then
// are all "New", whatever ids they have on a phone or on the server, which lets their lines be
// compared.
std::string NameOf(EventBase const& game, Names const& names, int64_t id)
{
    if (auto const found = names.find(id); found != names.end())
        return found->second;
    // Deleted players are looked up too, because scores and contest results can outlast the player
    // they belong to.
    auto const player = game.GetPlayer(id, /*includeDeleted=*/true);
    return player ? player->LastName : "New";
}

// The game as golfers speak of it.
Lines Tell(GameEvent const& game, Names const& names)
{
    // A set of sentences has no order, so two copies of a game whose groups or players are merely
    // listed in another order give equal results. Equal sentences, such as two about "New" groups,
    // fall together into one.
    Lines lines{"It is called " + game.Name(), "It is about " + game.Description(),
        fmt::format("It is private: {}", game.IsPrivate()), fmt::format("It is limited to {}", game.PlayerLimit())};
    auto const nameOf = [&](EventRound const& round) { return NameOf(game, names, round.Id()); };
    for (auto const& round : game.Rounds) {
        auto const tell = [&](char const* what, auto const& value) {
            lines.insert(fmt::format("{} has {} {}", nameOf(*round), what, value));
        };
        tell("format", Json::Write(round->PrimaryConfig));
        tell("side game", Json::Write(round->SecondaryConfig));
        tell("course", round->CourseId());
        tell("holes", round->GenericConfig.HolesToPlay);
        tell("contests", Json::Write(round->Contests));
        tell("simulator", round->IsSimulator());
        // All start times are written at the same offset, so that one moment gives one text even
        // if two phones hold it in different time zones.
        tell("start", round->StartTime().ToOffset({}).ToText());
        tell("interval", round->GenericConfig.StartTimeInterval);
        tell("group size", round->GroupSize());
        tell("end", round->IsCompleted.value_or(false));
    }
    for (auto const& group : game.GetGroups()) {
        auto const places = group->GetPlayers();
        auto const round = game.GetRoundById(group->RoundId());
        // Told relative to the round: if a round moves from 8:00 to 9:00 and its group from 8:10
        // to 9:10, the group still has 10 minutes, and just the round's own line has changed.
        lines.insert(fmt::format("Group{} tees off {} minutes after the round's start",
            NameOf(game, names, group->Id()), (group->StartTime() - round->StartTime()).TotalMinutes()));
        // Where everybody plays alone, a team of one says nothing about company, so the "is with"
        // lines below are left out.
        bool const isTeamGame = round->MaxTeams() > 1 || round->MinPlayersInTeam() > 1;
        for (auto const& place : places) {
            // Player and round together, such as "Player1/Round0". FindLost takes the text before
            // the first space for this key and looks for the same key with " plays", so these
            // lines must begin with it and be worded accordingly.
            auto const name = NameOf(game, names, place.UserId) + "/" + nameOf(*round);
            lines.insert(name + " plays");
            lines.insert(fmt::format("{} has tee {}", name, place.TeeboxId));
            lines.insert(fmt::format("{} has handicap {}", name, place.Hcp));
            lines.insert(
                fmt::format("{} plays for the handicap: {}", name, place.HcpStatus != Handicaps::WHSRoundStatus::NONE));
            lines.insert(fmt::format("{} starts on {}", name, group->StartHole()));
            lines.insert(fmt::format("{} has ended: {}", name, group->Status == RoundGroupStatus::Closed));
            // A team whose name begins with one of the standard prefixes is left out, since such a
            // name isn't anybody's choice. The company in it is told by the "is with" lines
            // instead.
            auto const team = game.GetTeamByUserId(place.UserId);
            if (team && !team->Name().starts_with(TeamUtils::TeamName)
                && !team->Name().starts_with(TeamUtils::MatchName))
                lines.insert(fmt::format("{} plays for {}", name, team->Name()));
            lines.insert(fmt::format("{} is in group {}", name, NameOf(game, names, group->Id())));
            for (auto const& other : places) {
                // Teams are told by who is together and not by their ids, which may differ after a
                // change. A team of Player0 and Player1 gives two lines, one from each side, so
                // that either of them can be looked up by the start of the line.
                if (isTeamGame && team && other.UserId != place.UserId && team == game.GetTeamByUserId(other.UserId))
                    lines.insert(
                        fmt::format("{} is with {}/{}", name, NameOf(game, names, other.UserId), nameOf(*round)));
            }
        }
    }
    for (auto const& score : game.PlayedHoles) {
        // The competitor of a score can be a player or a team, so both are looked for before it
        // counts as an orphan. Orphans are left out, as there is nobody to whom they could be
        // lost.
        bool const isOrphan = !game.HasPlayer(score->UserId) && !game.GetTeamById(score->UserId)
            && !game.GetGroupByUserId(score->RoundId, score->UserId); // Players removed in mid-round keep the place.
        if (score->IsPlayed() && !isOrphan)
            lines.insert(
                fmt::format("{} has {} on {}", NameOf(game, names, score->UserId), score->Strokes, score->HoleNumber));
    }
    for (auto const& result : game.ContestResults) {
        if (!result.IsDeleted)
            lines.insert(fmt::format(
                "{} has {} inches on {}", NameOf(game, names, result.PlayerId), result.Value, result.HoleNumber));
    }
    return lines;
}

// Adds to the rules for any game those that matter after two changes have been joined. The result
// is a set of sentences without counts: a fault that occurs in three groups is told once, and one
// that was there before can be taken away with Without.
Faults FindFaults(GameEvent const& game)
{
    auto faults = GameRules::FindFaults(game);
    // A round of a larger event counts as well, although its own TournamentType may be empty.
    bool const isTournament = !game.TournamentType.empty() || game.Parent.Id != 0;
    for (auto const& round : game.Rounds) {
        // Among friends, partners must be in one group in any format. In a tournament this is
        // asked just when the main format is one of teams.
        bool const hasTeams = !isTournament || GameFormatSettings::IsTeamGame({round->PrimaryGame()});
        auto const course = game.GetCourseByRoundId(round->Id());
        // Without a course no tee is known, so a round whose course can't be found is reported
        // through its tees.
        auto const knows = [&](int64_t tee) {
            return course && std::ranges::count(course->Teeboxes, tee, &Courses::Teebox::Id) > 0;
        };
        if (!knows(round->DefaultTeeboxId().Men) || !knows(round->DefaultTeeboxId().Women))
            faults.insert("The round's tees are another course's");
        if (!Setup::FormatChoice::AllowsSide(round->PrimaryGame(), round->SecondaryGame()))
            faults.insert("The side game doesn't go with the format");
        // A course with 9 holes can serve a round of the front nine and no other. It doesn't
        // matter whether the course or the holes were changed last, the two must fit in the end.
        if (course && course->Holes.size() < 18 && round->HolesType() != HolesType::Front9)
            faults.insert("The course lacks holes of the round");
        std::set<DateTime> teeTimes;
        std::set<std::string> names;
        for (auto const& group : game.GetGroups(round->Id())) {
            // The wait may be negative, as a group can start before the round's own time, by up to
            // 12 hours. A round moved to the next day without its groups leaves them 24 hours
            // early, which is outside the limits.
            auto const wait = group->StartTime() - round->StartTime();
            if (wait < TimeSpan::FromHours(-12) || wait > TimeSpan::FromHours(24))
                faults.insert("A group tees off on another day than its round");
            // The insertion fails if the time is there already. The set is made anew for each
            // round, so groups of different rounds may share a time, and the same goes for names.
            if (!teeTimes.insert(group->StartTime()).second)
                faults.insert("Two groups tee off at the same time");
            if (!names.insert(group->Name()).second)
                faults.insert("Two groups have one name");
            if (!HolesTypeExtensions::Includes(round->HolesType(), group->StartHole()))
                faults.insert("A group starts on a hole that isn't played");
            // Some play it for a former team.
            bool const isFixed = PlayedGroups::IsPlayed(game, *group)
                || std::ranges::any_of(group->Players, [](PlayerRef const& place) { return place.TeamId != 0; });
            // The teams and places found in this one group. Both are filled in the loop over its
            // places and judged partly there and partly after it.
            std::set<int64_t> teams;
            std::set<int> orders;
            for (auto const& place : group->GetPlayers()) {
                if (!knows(place.TeeboxId))
                    faults.insert("A player's tee is another course's");
                if (!orders.insert(place.Order).second)
                    faults.insert("Two players have one place");
                auto const player = game.GetPlayer(place.UserId);
                // In a round of a larger event the place decides the side: GetSide tells whose
                // place it is, and the player's SuperTeam has to agree. A swap of two places can
                // therefore break this even if the group keeps the same players.
                if (game.Parent.Id != 0 && player
                    && player->SuperTeam.Id != RedVsBlue::MatchPlacing::GetSide(*round, place.Order))
                    faults.insert("A player plays for the other side");
                // A player without a team enters 0 here. After the loop, that 0 is what shows that
                // somebody has no team, and it also counts as one more team in the group's total.
                auto const team = PlayedGroups::GetTeam(game, round->Id(), place.UserId);
                teams.insert(team ? team->Id : 0);
                // Partners are searched in the whole game, because the one who matters is exactly
                // the one who isn't in this group. Whoever plays this round for another team, or
                // whose group is fixed by having played, doesn't count as separated.
                for (auto const& partner : game.GetPlayersByTeamId(team ? team->Id : 0)) {
                    bool const playsForIt = PlayedGroups::GetTeam(game, round->Id(), partner->UserId) == team;
                    if (hasTeams && !isFixed && playsForIt && !group->HasPlayer(partner->UserId))
                        faults.insert("Partners are in different groups");
                }
            }
            // Friends who have all played stay together, even if they are one too many.
            bool const isKept = !isTournament && std::ranges::all_of(group->GetPlayers(), [&](PlayerRef const& place) {
                // One player without a score is enough to end the exception, since that player
                // could still be moved to another group.
                return !game.GetHoleScoresByUserId(round->Id(), place.UserId).empty();
            });
            if (std::ssize(group->GetPlayers()) > round->MaxPlayersInGroup() && !isKept)
                faults.insert("A group has too many players");
            if (teams.contains(0))
                faults.insert("A player has no team");
            // Singles have no team format, yet allow more than one team in a group, so both
            // conditions are needed to reach them. Elsewhere each player may be a team alone, and
            // the number of teams isn't limited here.
            bool const playsInTeams = GameFormatSettings::IsTeamGame({round->PrimaryGame()}) || round->MaxTeams() > 1;
            if (hasTeams && playsInTeams && std::ssize(teams) > round->MaxTeams())
                faults.insert("A group has too many teams");
        }
        // The settings are compared as the text they are stored as, which takes in every option
        // that is written and not just the format's number. A round that has ended keeps the
        // formats it was played with, even if the tournament has gone on to others.
        if (game.RoundTemplate && !round->IsCompleted.value_or(false)
            && (Json::Write(round->PrimaryConfig) != Json::Write(game.RoundTemplate->PrimaryConfig)
                || Json::Write(round->SecondaryConfig) != Json::Write(game.RoundTemplate->SecondaryConfig)))
            faults.insert("A round has other formats than its tournament");
        // Friends have no pool where somebody could wait, so each player of the game needs a place
        // in each round. In tournaments and events a player without a place is normal.
        for (auto const& player : game.GetPlayers()) {
            if (!isTournament && !game.HasPlayerInRound(player->UserId, round->Id()))
                faults.insert(player->LastName + " has no place");
        }
    }
    if (!game.Rounds.empty() && game.Parent.Id == 0 && game.StartTime() != game.Rounds.front()->StartTime())
        faults.insert("The game doesn't begin with its first round");
    auto const& formats = game.RoundTemplate; // Without team formats, teams only hold the scores together.
    bool const isOfTeams =
        formats && GameFormatSettings::IsTeamGame({formats->PrimaryGame(), formats->SecondaryGame()});
    // INT_MAX stands for no limit, so that the comparison below is the same for all games.
    auto const limit = isOfTeams ? formats->MaxPlayersInMultiroundTeam() : INT_MAX;
    for (auto const& team : game.GetTeams()) {
        if (std::ssize(game.GetPlayersByTeamId(team->Id)) > limit)
            faults.insert("A team has too many players");
    }
    // Numbers of four or more digits are made equal, because a fault may name an id and the same
    // player or group can get another one from the server. Without this, a fault from before the
    // edit wouldn't match itself afterwards and would be reported as new. Shorter numbers, such as
    // holes, stay.
    Faults named;
    for (auto const& fault : faults)
        named.insert(std::regex_replace(fault, std::regex("\\d{4,}"), "X"));
    return named;
}

// What has come of an edit: all that it had changed without the other one and is otherwise now. Players whom the other one
// has removed don't count.
Lines FindLost(Lines const& before, Lines const& alone, Lines const& now)
{
    // Gone means that the player had a place in this round before and has none now. Someone who
    // was added by the edit itself and is missing now isn't gone in this sense, and so counts as a
    // loss.
    auto const isGone = [&](std::string const& name) {
        return before.contains(name + " plays") && !now.contains(name + " plays");
    };
    // The second half looks at the partner, who is the last word of an "is with" line: if Player1
    // has been removed, "Player0/Round0 is with Player1/Round0" can't be kept by anyone.
    auto const isOfGone = [&](std::string const& line) {
        return isGone(line.substr(0, line.find(' ')))
            || (line.find(" is with ") != std::string::npos && isGone(line.substr(line.rfind(' ') + 1)));
    };
    // Say a tee was 1 before, the edit made it 2, and it is 1 now: then "has tee 2" is lost, and
    // so is the removal of the old line, told as "not: ... has tee 1". If it is 3 now, just the
    // first is told, since the old value hasn't come back.
    Lines lost;
    // What the edit added and is missing now. Lines that the edit left alone are in both `alone`
    // and `before`, and drop out in the inner step.
    for (auto const& line : Without(Without(alone, before), now)) {
        if (!isOfGone(line))
            lost.insert(line);
    }
    // What the edit took away and is there again, for example a player who was removed and has
    // come back.
    for (auto const& line : Without(before, alone)) {
        if (now.contains(line))
            lost.insert("not: " + line);
    }
    return lost;
}

// A Red-vs-Blue event, and what its round should have of it.
Lines Tell(SuperGameEvent const& event, Names const& names)
{
    // The number of rounds stands for the rounds themselves, as each game is told by the other
    // Tell.
    Lines lines{"The event is called " + event.Name(), "The event is about " + event.Description(),
        fmt::format("The event is private: {}", event.IsPrivate()),
        fmt::format("The event has {} rounds", event.Children.size())};
    // Sides are told by their ids, which are fixed constants here and don't change when the server
    // stores the event. A player without a side gets no line in this loop, but has one for the
    // index below.
    for (auto const& side : event.GetTeams()) {
        lines.insert(fmt::format("Side {} is called {}", side->Id, side->Name()));
        for (auto const& player : event.GetPlayersByTeamId(side->Id))
            lines.insert(fmt::format("{} is on side {}", NameOf(event, names, player->UserId), side->Id));
    }
    for (auto const& player : event.GetPlayers())
        lines.insert(fmt::format("{} has index {}", NameOf(event, names, player->UserId), player->Hcp));
    return lines;
}

// ---- Friends, who mustn't lose each other

// As their phones show it. Names outlast the ids of guests.
struct Golfer {
    // 0 if the golfer has no group, which Friends takes for being lost.
    int64_t GroupId = 0;
    int64_t TeamId = 0; // 0 if everybody plays alone.
    std::set<std::string> Group; // With whom the golfer goes round.
    std::set<std::string> Team; // And plays together, or against each other in singles.
    std::map<int, int> Scores; // With one ball, those of the team.
};

using Golfers = std::map<std::string, Golfer>;

// Guests are known by their last name and golfers with an account by their user id as text. The
// server gives guests new ids, so an id noted on one phone couldn't be found on another. Guests
// must have different last names for this to work.
std::string NameForGood(Player const& player)
{
    return player.IsTemporary ? player.LastName : std::to_string(player.UserId);
}

// The first round alone is looked at, so the game must have one. Each player gets an entry, even
// without a group, so that a missing entry means that the player isn't in the game at all.
Golfers FindGolfers(GameEvent const& game)
{
    Golfers golfers;
    auto const round = game.Rounds.front();
    bool const hasTeams = round->MaxTeams() > 1 || round->MinPlayersInTeam() > 1;
    // With one ball the score is stored under the team's id. It is then given to each member, so
    // that scores can be followed by golfer even when the team gets another id.
    bool const hasOneBall = GameFormatSettings::IsCombinedTeamGame({round->PrimaryGame()});
    for (auto const& player : game.GetPlayers()) {
        auto& golfer = golfers[NameForGood(*player)];
        auto const group = game.GetGroupByUserId(round->Id(), player->UserId);
        golfer.GroupId = group ? group->Id() : 0;
        golfer.TeamId = hasTeams ? player->Team.Id : 0;
        // The golfers themselves are in their own Group and Team. A golfer who plays alone in a
        // team format thus has a Team of one, while in a game without teams the set stays empty.
        for (auto const& other : game.GetPlayers()) {
            if (group && group->HasPlayer(other->UserId))
                golfer.Group.insert(NameForGood(*other));
            if (hasTeams && other->Team.Id == player->Team.Id)
                golfer.Team.insert(NameForGood(*other));
        }
        for (auto const& score : game.PlayedHoles) {
            if (score->IsPlayed() && score->UserId == (hasOneBall ? player->Team.Id : player->UserId))
                golfer.Scores[score->HoleNumber] = score->Strokes;
        }
    }
    return golfers;
}

// What friends have done to each other, each on their own phone.
class Friends {
public:
    using Phone = Testing::Phone*;

    // Has to come before the first Note, while all phones still show the same game: whoever is in
    // it now counts as having been there from the start.
    void Begin(GameEvent const& game)
    {
        _first = _all = FindGolfers(game);
        _hasOneBall = GameFormatSettings::IsCombinedTeamGame({game.Rounds.front()->PrimaryGame()});
    }

    // Called after each edit, with the golfers as that same phone had them just before. The
    // difference of the two is what this phone has done, whatever the others have done meanwhile.
    void Note(Phone phone, Golfers const& before, GameEvent const& game, bool hasOtherFormat)
    {
        auto const now = FindGolfers(game);
        // Both marks stay once they are set. A format that was changed and changed back may still
        // have broken up teams or moved scores from players to teams on the way.
        _hasOtherFormat |= hasOtherFormat;
        _hasOneBall |= GameFormatSettings::IsCombinedTeamGame({game.Rounds.front()->PrimaryGame()});
        // A name stays in here even if somebody takes the golfer in again. From then on, neither
        // the presence nor the lack of this golfer is held against the phones.
        for (auto const& [name, golfer] : before) {
            if (!now.contains(name))
                _removed.insert(name);
        }
        for (auto const& [name, golfer] : now) {
            // A golfer counts as moved when new on this phone, or when the id of the group or team
            // has changed. The phone is noted, not the place, since what matters later is who has
            // had a hand in it.
            auto const former = before.find(name);
            if (former == before.end() || former->second.GroupId != golfer.GroupId
                || former->second.TeamId != golfer.TeamId)
                _movers[name].insert(phone);
            // emplace keeps an entry that is already there, so the first state in which a golfer
            // was seen remains.
            _all.emplace(name, golfer);
            // All scores now visible are noted, not just the new one, so those from before the
            // game was changed are in here as well. A later difference is accepted if its value is
            // among them.
            for (auto const& [hole, strokes] : golfer.Scores)
                _scores[{name, hole}].insert(strokes);
        }
    }

    // Before they meet.
    void Remember(Phone phone, GameEvent const& game) { _views[phone] = FindGolfers(game); }

    // Judges the server's game after all phones have met. It asks three things: whether golfers
    // whom nobody removed still have a group, whether their scores are there, and whether those
    // who have played are still with the same partners.
    void FindFaults(GameEvent const& game, Faults& faults) const
    {
        // A player who has been taken out writes no more, so what that phone hadn't sent may be lost.
        auto const isOut = [&](Phone phone) { return _removed.contains(std::to_string(phone->UserId())); };
        auto const now = FindGolfers(game);
        auto const round = game.Rounds.front();
        // Golfers of the first hour must be kept in any case. One who was added later must be kept
        // as long as at least one of the phones that added or moved them belongs to somebody still
        // in the game. The order of the two tests matters: golfers of the first hour may have no
        // entry in _movers, and `at` would throw for them.
        for (auto const& [name, golfer] : _all) {
            bool const isKept = _first.contains(name) || !std::ranges::all_of(_movers.at(name), isOut);
            if (isKept && !_removed.contains(name) && (!now.contains(name) || now.at(name).GroupId == 0))
                faults.insert(name + " is lost");
        }
        // Each phone's last view before the meeting is held against the outcome. The golfers
        // removed by anyone are passed over, and those missing altogether have been dealt with
        // above.
        for (auto const& [phone, view] : _views) {
            if (isOut(phone))
                continue;
            for (auto const& [name, golfer] : view) {
                if (_removed.contains(name) || !now.contains(name))
                    continue;
                auto const& present = now.at(name);
                bool const isFirm = IsFirm(phone, view, golfer);
                // With one ball, a score can be followed to a golfer just as long as the team is
                // undisputed, so the others are skipped. With a ball each, a score must survive
                // even if the golfer's team has changed.
                for (auto const& [hole, strokes] : golfer.Scores) {
                    auto const found = present.Scores.find(hole);
                    if (_hasOneBall && !isFirm)
                        continue;
                    // Two phones may enter 4 and 5 for one hole, and either may win. A 6 that
                    // nobody entered for this golfer must come from somebody else and is a fault.
                    if (found == present.Scores.end())
                        faults.insert(fmt::format("{} has lost the score of hole {}", name, hole));
                    else if (found->second != strokes && !_scores.at({name, hole}).contains(found->second))
                        faults.insert(fmt::format("{} has somebody else's score on hole {}", name, hole));
                }
                // The present team must contain the former one, but may be larger. If A and B have
                // played together, A with B and C passes, and A with C doesn't. Teams without a
                // score may still be changed by anyone.
                if (isFirm && !golfer.Scores.empty() && !std::ranges::includes(present.Team, golfer.Team))
                    faults.insert(fmt::format("{} has played with {}, and is now with {}", name,
                        fmt::join(golfer.Team, " and "), fmt::join(present.Team, " and ")));
            }
        }
    }

private:
    // Whether nobody else has had a hand in the golfer's team: either no phone has, or this one has added all of it.
    bool IsFirm(Phone phone, Golfers const& view, Golfer const& golfer) const
    {
        // If no member was there at the start, the team can be the work of one phone. A team with
        // even one golfer of the first hour counts as firm just when nobody has moved any of its
        // members.
        bool const isNew = std::ranges::none_of(golfer.Team, [&](auto const& name) { return _first.contains(name); });
        // Each member must be in this phone's view and not removed. For a new team, the set of
        // movers has to be exactly this phone: if a second one has moved a member, either
        // arrangement may win, and nothing can be demanded.
        return !_hasOtherFormat && std::ranges::all_of(golfer.Team, [&](std::string const& name) {
            auto const movers = _movers.find(name);
            return view.contains(name) && !_removed.contains(name)
                && (movers == _movers.end() || (isNew && movers->second == std::set{phone}));
        });
    }

    Golfers _first; // Those who play from the beginning.
    Golfers _all; // Whoever has been in the game.
    // Filled by any phone and not emptied again. Accounts are in here by their user id as text,
    // which is how a phone finds out whether its own golfer is out.
    std::set<std::string> _removed;
    // By golfer, the phones that have added them or changed their group or team. A golfer whom
    // nobody has touched has no entry.
    std::map<std::string, std::set<Phone>> _movers;
    bool _hasOtherFormat = false;
    bool _hasOneBall = false; // At some time, so that scores belong to teams.
    std::map<std::pair<std::string, int>, std::set<int>> _scores; // All that were entered.
    std::map<Phone, Golfers> _views;
};

// ---- The phones

class TwoPhones {
    using Scores = std::map<std::tuple<int64_t, int64_t, int>, std::set<int>>; // By round, competitor and hole.

public:
    // One row of the tables in the tests: the words for the report, the main format, whether some
    // have scores already, and the form of the game. The form decides how Begin fills it, which
    // edits apply and which phones take part.
    struct Kind {
        char const* Name;
        int64_t Format;
        bool HasScores = false;
        unsigned In = Testing::In::Round;
    };

    // Fetches what stays the same for all games: the courses, the accounts and the signed-in
    // phones. One object then serves a whole test, and Begin makes a new game in it each time.
    TwoPhones()
    {
        // The course goes through JSON and back, so that the game gets it in the form in which a
        // phone would receive it.
        auto const read = [&](int64_t id) {
            auto const course = Backend::ShowCourse(_network.Db(), id, Backend::CourseDetail::WithScorecard);
            return Json::Read<Courses::CoursePtr>(boost::json::serialize(course)).Value();
        };
        // The first 18-hole course is stored under 18, a second one under 0, and others under
        // their number of holes. If 1001 and 1002 have 18 holes and 1003 has 9, the keys are 18, 0
        // and 9. A third one with 18 holes changes nothing, since emplace doesn't replace. The
        // loop needs a database with enough different courses to come to an end.
        for (int64_t id = 1001; _courses.size() < 3; ++id) {
            auto const course = read(id);
            int const holes = int(course->Scorecard->Holes.size());
            if (!_courses.emplace(holes, course).second && holes == 18)
                _courses.emplace(0, course);
        }
        // Sorted, so that each run gets the same friends and a number or seed from a report leads
        // to the same game. With fewer than three friends, `at` throws.
        auto const friends = _network.Db().SelectInts(
            "SELECT TargetId FROM Relations WHERE IsFriend AND UserId = 1001 ORDER BY TargetId LIMIT 3");
        // The numbers are places in the list of players. Among friends, four go to a group, so 0
        // and 1 are in the first group and 4 is in the second, which gives each group somebody
        // with a phone.
        _accounts = {{0, 1001}, {1, friends.at(0)}, {4, friends.at(1)}};
        // Signed in but not in _accounts, so Begin doesn't put this golfer into the game.
        _newcomer.SignIn(friends.at(2));
        _one.SignIn(_accounts[0]);
        _tablet.SignIn(_accounts[0]);
        _laptop.SignIn(_accounts[0]);
        _friends.SignIn(_accounts[1]);
        _others.SignIn(_accounts[4]);
    }
    // The services hold a session that belongs to a phone. The body of a destructor runs before
    // the members go, so they are let go here while the phones still exist.
    ~TwoPhones() { Services::Dispose(); }

    // What is wrong once both phones have sent their edits, the first one before the other, and know all.
    Faults Play(Kind const& kind, Edit const& first, Edit const& second)
    {
        // The course of it: a new game, an edit on each phone while neither has had an answer,
        // then all the answers, then a refresh of both. After that the two phones and the server
        // must tell the same, and at least one of the edits must stand in full.
        Begin(kind);
        auto const before = TellAll(_one);
        // Collects the faults that aren't due to the meeting: those there at the start, and those
        // that one golfer's edit brings about by itself. They are taken away from the outcome.
        auto expected = FindFaults(*GameManager::Current());
        // The choice is read before the phone settles, as it is what the golfer saw on making it.
        // No request is answered in here, so the second golfer still edits the game as it was
        // before the first one's change.
        auto const act = [&](Testing::Phone& phone, Edit const& edit, char const* name) {
            Take(phone);
            edit.Do(HandOf(phone, name));
            expected.merge(FindFaults(*GameManager::Current()));
            expected.erase("A round has other formats than its tournament"); // Until the server has passed them on.
            auto const chosen = TellAll(phone);
            phone.Settle();
            return chosen;
        };
        auto const firstChoice = act(_one, first, "Ann");
        auto const secondChoice = act(*_other, second, "Bo");
        _network.AnswerAll(); // The oldest request first.

        // Take comes first, since GameManager works on the phone in use. The event is refreshed
        // before its round, and all requests are answered before the game is returned.
        auto const refresh = [&](Testing::Phone& phone) {
            Take(phone);
            if (kind.In == In::Match)
                (void)phone.Games().RvBService.Refresh(/*forceSync=*/false);
            GameManager::ForceRefreshCurrentGame();
            phone.Settle();
            _network.AnswerAll();
            return GameManager::Current();
        };
        // The first phone is refreshed twice. What it mends now has reached the server before the
        // second phone asks, and what the second one mends is fetched by the later call. With one
        // refresh each, the first phone could lag behind.
        refresh(_one); // Whatever the phone mends.
        auto const theirs = refresh(*_other);
        // TellAll reads the game of the phone in use, so this has to happen before the next
        // refresh changes over to the other phone.
        auto const theirLines = TellAll(*_other);
        auto const mine = refresh(_one);
        auto const now = TellAll(_one);
        auto faults = Without(FindFaults(*mine), expected);
        // Reports just what the first set has more than the second, so each pair is compared in
        // both directions, with the name of whoever has the extra line.
        auto const compare = [&](char const* who, Lines const& lines, Lines const& others) {
            for (auto const& line : Without(lines, others))
                faults.insert(fmt::format("Only {} has: {}", who, line));
        };
        compare("Ann", GameRules::Describe(*mine), GameRules::Describe(*theirs));
        compare("Bo", GameRules::Describe(*theirs), GameRules::Describe(*mine));
        compare("Ann", now, theirLines);
        compare("Bo", theirLines, now);
        // The server's game has no lines about the event. It can be looked for in `now`, which has
        // more, but in the other direction the phone's game must be told without its event, or all
        // the event's lines would appear as faults.
        auto const kept = Tell(*_network.ReadGame(mine->Id()), _names);
        compare("the server", kept, now);
        compare("the phone", Tell(*mine, _names), kept);

        auto const firstLost = FindLost(before, firstChoice, now);
        auto const secondLost = FindLost(before, secondChoice, now);
        // If one golfer's choice is lost and the other's stands, that is a fair outcome. If both
        // have lost something, the game is a mixture that neither of them wanted.
        if (!firstLost.empty() && !secondLost.empty())
            faults.insert(fmt::format("Half of each choice stands. Ann has lost: {}. Bo has lost: {}",
                fmt::join(firstLost, ", "), fmt::join(secondLost, ", ")));
        // The side of a player is stored both in the event and in the round, and two edits can
        // reach them separately. Each player of the event must be in the round with the same side,
        // also those without a place.
        if (kind.In == In::Match) {
            for (auto const& player : _one.Games().RvBService.CurrentSuperGameEvent()->GetPlayers()) {
                auto const known = mine->GetPlayer(player->UserId);
                if (!known || known->SuperTeam.Id != player->SuperTeam.Id)
                    faults.insert("The round has another side for " + NameOf(*mine, _names, player->UserId));
            }
        }
        // Comes last, because it enters scores and ends the rounds, which would spoil the
        // comparisons above.
        PlayOn(faults);
        return faults;
    }

    // What is wrong once an organiser's three devices, or four friends' phones, have made several edits each, mostly without
    // a network, and have met.
    Faults PlayOften(Kind const& kind, int seed, bool isVerbose)
    {
        // The seed fixes the whole course of events. Remainders are used and not a standard
        // distribution, whose results may differ between libraries, while mt19937 gives the same
        // numbers everywhere. The count mustn't be 0.
        std::mt19937 random{unsigned(seed)};
        auto const pick = [&](size_t count) { return size_t(random() % count); };
        auto const note = [&](Testing::Phone const& phone, std::string const& what) {
            if (isVerbose && !what.empty())
                fmt::print("{}: {}\n",
                    &phone == &_one           ? "phone"
                        : &phone == &_tablet  ? "tablet"
                        : &phone == &_friends ? "player"
                        : &phone == &_laptop  ? "laptop"
                        : &phone == &_others  ? "other player"
                                              : "newcomer",
                    what);
        };
        Begin(kind);
        // Taken after Begin, when the server has given the game its id. A phone whose current game
        // has another id has lost it or been removed from it.
        int64_t const gameId = GameManager::Current()->Id();
        int64_t const eventId = GameManager::Current()->Parent.Id;
        bool const isOfFriends = kind.In == In::Round;
        // `devices` may edit anything and are compared with the server at the end. `phones` also
        // has those that merely load the game, enter scores and meet the others. Among friends the
        // two are the same four.
        std::vector<Testing::Phone*> devices{&_one, &_tablet, &_laptop};
        std::vector<Testing::Phone*> phones{
            &_one, &_tablet, &_laptop, &_friends}; // A player keeps the score of a group.
        if (isOfFriends)
            devices = phones = {&_one, &_friends, &_others, &_newcomer};
        // Starts the phone from nothing, as after opening the app. Friends with a network come in
        // by the code, which also brings back somebody who was removed. Without a network the id
        // is used, as there is nobody to ask about a code.
        auto const load = [&](Testing::Phone& device, bool isOffline) {
            Take(device);
            GameManager::Clear();
            bool const hasCode = isOfFriends && !isOffline;
            auto const code = _network.Db().SelectText("SELECT JoinCode FROM Games WHERE Id = ?", gameId);
            (void)GameManager::LoadById(
                hasCode ? code : std::to_string(gameId), hasCode ? GameIdType::Code : GameIdType::Event);
            if (eventId != 0)
                (void)device.Games().RvBService.Load(std::to_string(eventId));
            if (!isOffline)
                _network.AnswerAll();
            // The list is asked for again after each loss, so that a request made in answer to a
            // lost one is lost too.
            while (isOffline && !_network.TransfersOf(device).empty())
                _network.Lose(_network.TransfersOf(device).front());
            Take(device);
            GameManager::SetIsEditing(!isOfFriends && &device != &_friends);
        };
        for (auto* const device : phones)
            load(*device, /*isOffline=*/false);
        Faults expected;
        // For each round, competitor and hole, all the strokes that were entered. Several devices
        // may enter different ones, and any of them may be the one that remains.
        Scores scores;
        // Kept apart from the rest, because a player who is taken out of the tournament may lose
        // what wasn't sent yet. All of it is also copied into `scores`.
        Scores scoresOfPlayer;
        Friends friends;
        if (isOfFriends)
            friends.Begin(*GameManager::Current());
        // Between 4 and 15 steps, as pick(12) gives 0 to 11. The count falls with each step and is
        // used in new names, such as "Ann, 7", so that two steps don't give the same one.
        for (auto steps = 4 + pick(12); steps > 0; --steps) {
            // In about one step of eight, the player enters a score before the organiser's device
            // has its turn. All of the player's requests are lost, so the score stays on the phone
            // until they all meet.
            if (!isOfFriends && pick(8) == 0) {
                Take(_friends);
                note(_friends, EnterAnything(pick, scoresOfPlayer, _ids[1]));
                for (auto const& [entry, values] : scoresOfPlayer)
                    scores[entry].insert(values.begin(), values.end());
                _friends.Settle();
                while (!_network.TransfersOf(_friends).empty())
                    _network.Lose(_network.TransfersOf(_friends).front());
            }
            auto& device = *devices[pick(devices.size())];
            Take(device);
            // A friend who has been removed spends this step on coming back. The check stands
            // before anything that reads the current game's rounds.
            if (GameManager::Current()->Id() != gameId && isOfFriends) {
                load(device, /*isOffline=*/false);
                note(device, "has been removed, and comes back by the code");
                continue;
            }
            if (GameManager::Current()->Id() != gameId) {
                expected.insert("A device has lost the game");
                break;
            }
            // 0 of 20 is a killed app. Friends enter a score on 1 to 7 and edit on 8 to 19; an
            // organiser enters one on 1 to 3 and edits from 4 on.
            auto const roll = pick(20);
            // This device's faults before the edit. What is new after it was caused by one device
            // alone, and is excused at the end.
            auto const before = FindFaults(*GameManager::Current());
            if (roll == 0) {
                note(device, "is killed");
                Services::Dispose(); // They hold its session.
                device.Restart();
                // The app comes up without a network first, so that the edits not yet sent have to
                // come from what the phone has stored. It asks the server just if the game isn't
                // there.
                load(device, /*isOffline=*/true);
                if (GameManager::Current()->Id() != gameId)
                    load(device, /*isOffline=*/false);
                continue;
            }
            if (GameManager::Current()->Rounds.empty() || (isOfFriends && GameManager::IsSpectating()))
                continue;
            // Taken before the edit, as Note needs both states. The game has a round at this
            // point, which FindGolfers depends on.
            auto const golfers = isOfFriends ? FindGolfers(*GameManager::Current()) : Golfers();
            auto const format = GameManager::Current()->Rounds.front()->PrimaryGame();
            auto const groupSize = GameManager::Current()->Rounds.front()->GroupSize();
            // Stands at 0 for games without a template, so that for them the version can't change.
            auto const getVersion = [] {
                auto const& formats = GameManager::Current()->RoundTemplate;
                return formats ? formats->Version : 0;
            };
            auto const version = getVersion();
            if (roll < (isOfFriends ? 8 : 4))
                note(device, EnterAnything(pick, scores));
            else
                note(device, Testing::EditAnything(HandOf(device, fmt::format("Ann, {}", steps)), pick));
            if (isOfFriends) {
                auto const& game = *GameManager::Current();
                friends.Note(&device, golfers, game, game.Rounds.front()->PrimaryGame() != format);
                if (game.Rounds.front()->GroupSize() < groupSize) // Larger groups stay as they are.
                    expected.insert("A group has too many players");
                scores.clear(); // Friends know better.
            }
            // 0 is no possible score here and marks the entry as one that may vanish. This is done
            // to all entries, since a change of the tournament's formats can affect the scores of
            // other devices as well.
            for (auto& [entry, values] : scores) {
                if (version != getVersion())
                    values.insert(0); // The organiser may have agreed to lose it.
            }
            expected.merge(Without(FindFaults(*GameManager::Current()), before));
            expected.erase("A round has other formats than its tournament"); // Until the server has passed them on.
            device.Settle();
            // Of the values 0 to 7, six lose all requests and one has them answered. With 0 they
            // are left open, so that they can be answered later, after the edits of other devices,
            // or be lost at this device's next turn.
            auto const luck = pick(8);
            if (luck > 1) {
                for (auto const& transfer : _network.TransfersOf(device))
                    _network.Lose(transfer);
            } else if (luck == 1) {
                note(device, "has a network");
                // The device's own requests alone are answered, one after the other, including
                // those that follow from an answer. What other devices have left open stays open.
                while (!_network.TransfersOf(device).empty())
                    _network.Answer(_network.TransfersOf(device).front());
            }
        }
        // All views are noted before the first phone refreshes, since from then on a phone may
        // show what it got from others.
        for (auto* const device : phones) {
            Take(*device);
            if (isOfFriends && GameManager::Current()->Id() == gameId)
                friends.Remember(device, *GameManager::Current());
        }
        // Once isn't enough: the first phone refreshes before the others have sent anything. After
        // the first pass the server has heard from all of them, the second pass brings that to
        // each phone, and the third spreads what was mended on the way.
        for (int times = 0; times < 3; ++times) {
            for (auto* const device : phones) {
                Take(*device);
                if (eventId != 0 && device != &_friends)
                    (void)device->Games().RvBService.Refresh(/*forceSync=*/false);
                GameManager::ForceRefreshCurrentGame();
                device->Settle();
                _network.AnswerAll();
                if (isVerbose && times == 0)
                    note(*device, "meets the others" + ShowGroups(*_network.ReadGame(gameId)));
            }
        }
        auto const kept = _network.ReadGame(gameId);
        auto const known = Tell(*kept, _names);
        Take(_one);
        Faults faults = Without(FindFaults(*GameManager::Current()), expected);
        // Each device is compared with the server and not with the other devices. If all agree
        // with the server, they agree with each other.
        for (auto* const device : devices) {
            Take(*device);
            if (isOfFriends && GameManager::Current()->Id() == 0) { // They have been told that they are out.
                // Somebody who is out on the phone and on the server has nothing to compare. If
                // the server has the player, the phone must be able to load the game again and
                // then show the same as the rest.
                if (!kept->HasPlayer(device->UserId()))
                    continue;
                load(*device, /*isOffline=*/false); // Somebody has taken them in again.
            }
            auto const& game = *GameManager::Current();
            auto const lines = Tell(game, _names);
            for (auto const& line : Without(lines, known))
                faults.insert("A device has, but not the server: " + line);
            for (auto const& line : Without(known, lines))
                faults.insert("The server has, but not a device: " + line);
        }
        auto const player = kept->GetPlayer(_ids[1]);
        auto const hasPlace = [&](auto const& round) { return kept->HasPlayerInRound(_ids[1], round->Id()); };
        // A player who has left the tournament but still has a place in some round isn't out, and
        // the scores must be there.
        bool const isPlayerOut = !player || (player->HasLeft && std::ranges::none_of(kept->Rounds, hasPlace));
        for (auto const& [entry, values] : scores) {
            if (isPlayerOut && scoresOfPlayer.contains(entry))
                continue; // Whoever has been taken out writes no more.
            auto const& [roundId, competitorId, hole] = entry;
            // The score must be on the server with a value that somebody entered for this very
            // entry. Which of several values has won doesn't matter.
            auto const isThere = [&](HoleScorePtr const& score) {
                return score->RoundId == roundId && score->UserId == competitorId && score->HoleNumber == hole
                    && values.contains(score->Strokes);
            };
            // The 0 set after a change of formats excuses the entry, and so does a round that has
            // been deleted or no longer exists.
            if (!values.contains(0) && kept->GetRoundById(roundId) && !kept->GetRoundById(roundId)->IsDeleted()
                && std::ranges::none_of(kept->PlayedHoles, isThere))
                faults.insert(fmt::format("The score of {} is lost", NameOf(*kept, _names, competitorId)));
        }
        if (isOfFriends)
            friends.FindFaults(*kept, faults);
        Take(_one);
        // Played on just when all is well so far, since a damaged game would add faults that
        // follow from those already found. Without rounds there is nothing to play.
        if (!kept->Rounds.empty() && faults.empty())
            PlayOn(faults);
        return faults;
    }

private:
    // For the printed steps: each group on its own line with place, name and, in brackets, the id
    // of the team for which the player plays this round.
    std::string ShowGroups(GameEvent const& game) const
    {
        std::string lines;
        for (auto const& group : game.GetGroups()) {
            lines +=
                fmt::format("\n    {}{}:", group->Name(), group->Status == RoundGroupStatus::Closed ? ", ended" : "");
            for (auto const& place : group->GetPlayersInOrder())
                lines += fmt::format(" {}. {} ({})", place.Order, NameOf(game, _names, place.UserId),
                    PlayedGroups::GetTeamId(game, place));
        }
        return lines;
    }

    // A score in a group of the first round, or in that of `scorerId`.
    std::string EnterAnything(std::function<size_t(size_t)> const& pick, Scores& scores, int64_t scorerId = 0)
    {
        // Works on the phone in use. An empty text means that nothing was entered, and then
        // nothing is printed or noted; this happens when no open and complete group is left, or
        // when the game refuses the score.
        auto& game = *GameManager::Current();
        if (game.Rounds.empty())
            return "";
        auto const round = game.Rounds.front();
        auto groups = game.GetGroups(round->Id());
        std::erase_if(groups, [](RoundGroupPtr const& group) { return group->Status == RoundGroupStatus::Closed; });
        // With 0, any open group will do. Otherwise just the group of that player is left, as a
        // player keeps no score for others.
        if (scorerId != 0)
            std::erase_if(groups, [&](RoundGroupPtr const& group) { return !group->HasPlayer(scorerId); });
        if (groups.empty())
            return "";
        auto const group = groups[pick(groups.size())];
        if (!IsComplete(game, round, group))
            return "";
        auto const places = group->GetPlayers();
        auto const place = places[pick(places.size())];
        bool const isOfTeam = GameFormatSettings::IsCombinedTeamGame({round->PrimaryGame()});
        // With one ball the score belongs to the team for which the player plays this round, which
        // may differ from the one the player is in now.
        int64_t const id = isOfTeam ? PlayedGroups::GetTeamId(game, place) : place.UserId;
        // The group's first hole each time, so that several devices often write the same hole and
        // their values have to be settled. The strokes range from 3 to 8.
        int const hole = group->StartHole();
        int const strokes = 3 + int(pick(6));
        if (!Testing::EnterScore(game, id, hole, strokes))
            return "";
        // Scores whose round or competitor has no positive id yet aren't noted, since the entry
        // couldn't be found again once the server has given another id.
        if (id > 0 && round->Id() > 0)
            scores[{round->Id(), id, hole}].insert(strokes);
        return fmt::format("{} has {} strokes", NameOf(game, _names, id), strokes);
    }

    // Makes this phone the one on which GameManager and the services work. It must come before any
    // use of them when changing phones, since they are shared by the whole process. The services
    // are built anew each time, so that none of them keeps the session of the phone before.
    static void Take(Testing::Phone& phone)
    {
        phone.Use();
        Services::Dispose();
        // The phone owns its session, so the pointer gets a deleter that does nothing. Otherwise
        // the next Dispose would destroy it.
        Services::Initialize().Register<Api::ISession, Api::ISession>(
            std::shared_ptr<Api::ISession>(&phone.Session(), [](auto) {}));
    }

    // What an edit gets to work with. The game is read after Use, so it is the one on this phone,
    // and a Hand shouldn't be kept once another phone has been taken. The list of friends can have
    // the same id twice, as the phone's own golfer may also be in _accounts.
    Hand HandOf(Testing::Phone& phone, std::string name)
    {
        std::vector friends{phone.UserId(), _newcomer.UserId()};
        for (auto const& [number, userId] : _accounts)
            friends.push_back(userId);
        phone.Use();
        return {.Current = GameManager::Current(),
            .Ids = _ids,
            .Courses = _courses,
            .Name = std::move(name),
            .Events = phone.Games().RvBService,
            .Friends = std::move(friends)};
    }

    // The phone must be in use already, as the game comes from GameManager while the event comes
    // from the phone given.
    Lines TellAll(Testing::Phone& phone)
    {
        auto lines = Tell(*GameManager::Current(), _names);
        // Lines about the event are added just for a round that belongs to one, so that an event
        // from an earlier game can't get into the description of another.
        if (auto const event = phone.Games().RvBService.CurrentSuperGameEvent(); GameManager::Current()->Parent.Id != 0)
            lines.merge(Tell(*event, _names));
        return lines;
    }

    // ---- The game

    // Two groups, the second of which has free places. Players who aren't in them are in the pool.
    void Begin(Kind const& kind)
    {
        *_network.Guesses = {}; // Of former codes. Golfers take more time from one game to the next.
        _ids.clear();
        Take(_one);
        GameManager::Clear();
        DateTime const start(2999, 6, 1, 8);
        auto const game =
            std::make_shared<GameEvent>(Device::IdGenerator::Next(), "Saturday", _accounts[0], "WHS", start);
        // Friends are 7, so four in the first group and three in the second leave one place. The
        // others place six: singles have two more in the pool, while teams and events have three,
        // the last of whom gets neither team nor side.
        size_t const count = kind.In == In::Round ? 7 : kind.In == In::Singles ? 8 : 9;
        std::vector<PlayerPtr> players;
        for (size_t number = 0; number < count; ++number) {
            // Players 0, 1 and 4 have accounts. The rest are guests whose last name is their
            // number, and FindIds relies on this to find them again.
            auto const account = _accounts.find(number);
            players.push_back(account == _accounts.end() ? Testing::MakeGuest(std::to_string(number))
                                                         : GameFixture::MakePlayer(account->second));
            _ids.push_back(players.back()->UserId);
        }
        if (kind.In & In::Tournament) {
            FillTournament(game, kind, players);
        } else {
            auto const round =
                game->AddRound(Device::IdGenerator::Next(), start, *_courses.at(18), /*ignoreEvent=*/true);
            game->SetFormatWithDefaultOptions(round, /*primaryGame=*/true, kind.Format);
            game->SetFormatWithDefaultOptions(round, /*primaryGame=*/false, GameFormat::NoSide);
            // Both groups are made first, as the players are then put into them by number / 4: 0
            // to 3 go into the first, 4 to 6 into the second. For a round of an event they stay
            // empty here, and AddToEvent fills them later.
            for (int group = 0; group < 2; ++group)
                GroupUtils::AddGroupToRound(*game, round, /*ignoreEvent=*/true);
            for (size_t number = 0; number < count && kind.In == In::Round; ++number)
                REQUIRE(Setup::GroupLayout::AddPlayer(*game, round, game->GetGroups().at(number / 4), players[number]));
        }
        if (kind.In == In::Match) {
            AddToEvent(game, players);
        } else {
            // The game has to be the current one before it is marked as configured. Then the phone
            // settles and the answers come in, after which the game has its id from the server, as
            // is required below.
            GameManager::SetGame(game, game->Rounds.front(), game->Groups.front(), /*invokeEvents=*/true);
            game->SetIsConfigured(true);
            _one.Settle();
            _network.AnswerAll();
        }
        GameManager::SetIsEditing(kind.In != In::Round);
        auto const& current = *GameManager::Current();
        REQUIRE(current.Id() > 0);
        // Must come before the names are given, because those are stored by id, and the guests'
        // ids from before the server's answer would no longer be found.
        FindIds(current);
        _names.clear();
        // Groups get a bare number, as Tell puts the word before it. The number is the count of
        // names so far, so the teams go on from there: after two groups the first team is Team2.
        for (auto const& group : current.GetGroups())
            _names.emplace(group->Id(), std::to_string(_names.size()));
        for (auto const& team : current.GetTeams())
            _names.emplace(team->Id, fmt::format("Team{}", _names.size()));
        for (size_t number = 0; number < _ids.size(); ++number)
            _names.emplace(_ids[number], fmt::format("Player{}", number));
        _names.emplace(_newcomer.UserId(), "Newcomer");
        Take(_one);
        for (auto const& round : current.Rounds)
            _names.emplace(round->Id(), fmt::format("Round{}", current.GetRoundOrder(round)));
        // The scores are entered and sent before the second phone opens the game, so that both
        // begin with the same ones.
        if (kind.HasScores) {
            auto const hand = HandOf(_one, "Ann");
            for (size_t number = 0; number < (kind.In == In::Teams ? 4 : 6);
                ++number) // One group of teams is yet to start.
                hand.Enter(number, 2, 4);
            _one.Settle();
            _network.AnswerAll();
        }
        // Friends each have a phone and an account of their own, while a tournament is changed by
        // its organiser on two devices with one account.
        _other = kind.In == In::Round ? &_friends : &_tablet;
        Open(*_other, current.Id());
        GameManager::SetIsEditing(kind.In != In::Round);
        if (kind.In == In::Match) {
            // The event is loaded on both phones, since each needs its own copy to edit and
            // compare.
            for (auto* const phone : {_other, &_one}) {
                Take(*phone);
                (void)phone->Games().RvBService.Load(std::to_string(current.Parent.Id));
                _network.AnswerAll();
            }
        }
        // Leaves the first phone in use, whichever branch was taken. The callers go on to read
        // GameManager::Current() without taking a phone first.
        Take(_one);
    }

    void FillTournament(GameEventPtr const& game, Kind const& kind, std::vector<PlayerPtr> const& players)
    {
        using namespace Tournaments::UserTournamentUtils;
        game->TournamentType = TournamentUtils::User;
        // The template has to exist before the formats are set on it and before a round is added,
        // since FindFaults expects the rounds to have its formats.
        game->RoundTemplate = std::make_shared<RoundTemplate>();
        game->EnsureEvents();
        SetRoundTemplateGameFormatWithDefaultOptions(game, /*isPrimary=*/true, kind.Format);
        SetRoundTemplateGameFormatWithDefaultOptions(game, /*isPrimary=*/false, GameFormat::NoSide);
        // Everybody goes into the pool first, and the teams and groups below are then made of
        // players the game already knows.
        for (auto const& player : players)
            game->AddPlayerToPool(player, /*ignoreEvent=*/true);
        auto hand = Hand{.Current = game,
            .Ids = _ids,
            .Courses = _courses,
            .Name = "Ann",
            .Events = _one.Games().RvBService,
            .Round = nullptr};
        // Pairs of neighbours: 0 and 1, 2 and 3, and so on up to 6 and 7, with places 1 and 2 in
        // the team. With 9 players the last one has no partner and stays without a team.
        for (size_t number = 0; number + 1 < players.size() && kind.In == In::Teams; number += 2) {
            auto const team = game->AddTeam(/*group=*/nullptr, game->RoundTemplate, /*isMultiroundTeam=*/true);
            for (size_t member : {number, number + 1})
                TeamUtils::AddPlayerToTeam(*game, team->Id, _ids[member], int(member - number + 1));
        }
        for (int day = 0; day < 2; ++day) {
            hand.Round = hand.AddRound(day);
            GroupUtils::AddGroupToRound(*game, hand.Round, /*ignoreEvent=*/true);
            // Players 0 to 3 get places 1 to 4 in the first group, 4 and 5 get places 1 and 2 in
            // the second. A team is placed as a whole by its even number: 0 at place 1, 2 at place
            // 3, and 4 at place 1 of the next group.
            for (size_t number = 0; number < 6; ++number) {
                int const order = int(number % 4) + 1;
                if (kind.In == In::Singles)
                    hand.Place(number, number / 4, order);
                else if (number % 2 == 0)
                    hand.PlaceTeamOf(number, number / 4, order);
            }
        }
    }

    void AddToEvent(GameEventPtr const& game, std::vector<PlayerPtr> const& players)
    {
        auto const event =
            std::make_shared<SuperGameEvent>(Device::IdGenerator::Next(), "Cup", _accounts[0], game->StartTime());
        event->TournamentType = TournamentUtils::RvB;
        // Red comes first and Blue second. The order matters below, where the players are dealt
        // out by the remainder of their number.
        for (int64_t const id : {RedVsBlue::RvBUtils::RedTeamId, RedVsBlue::RvBUtils::BlueTeamId}) {
            event->SuperTeams.push_back(std::make_shared<SuperTeam>());
            event->SuperTeams.back()->Id = id;
        }
        // Even numbers go to Red and odd ones to Blue, four to each side. Number 8 gets no side,
        // so that there is someone whom an edit can still put on one.
        for (size_t number = 0; number < players.size(); ++number)
            event->AddPlayer(
                players[number], number < 8 ? event->SuperTeams[number % 2] : nullptr, /*ignoreEvent=*/true);
        event->SetIsConfigured(true);
        auto& service = _one.Games().RvBService;
        (void)service.SyncSuperGame(event);
        // The event must be stored before its round is added, because AddChild needs the id that
        // the event has after the answer. In the same way, the child's result can be read just
        // after the next AnswerAll.
        _network.AnswerAll();
        auto const child = service.AddChild(service.CurrentSuperGameEvent()->Id(), game);
        _network.AnswerAll();
        REQUIRE(child.Value().Value());
        // From here on, the server's copy of the round is used and not the game that was passed
        // in.
        GameManager::Load(child.Value().Value());
        GameManager::SetIsEditing(true);
        // Needed before anyone is placed, since HandOf hands over _ids and the guests may have
        // others now. The places 1 to 4 then alternate between the sides, as the numbers do.
        FindIds(*GameManager::Current());
        for (size_t number = 0; number < 6; ++number)
            HandOf(_one, "Ann").Meet(number, number / 4, int(number % 4) + 1);
        _one.Settle();
        _network.AnswerAll();
    }

    // The server has given the guests their ids.
    void FindIds(GameEvent const& game)
    {
        // Accounts keep their ids. Guests are looked up by the last name they were given in Begin,
        // and each of them must be in the game, as the result of the search is used without a
        // check.
        for (size_t number = 0; number < _ids.size(); ++number) {
            if (!_accounts.contains(number))
                _ids[number] = (*std::ranges::find(game.Players, std::to_string(number), &Player::LastName))->UserId;
        }
    }

    // Clears the game first, so that what is shown afterwards has been loaded and isn't left over.
    // The phone stays in use when this returns.
    void Open(Testing::Phone& phone, int64_t gameId)
    {
        Take(phone);
        GameManager::Clear();
        (void)GameManager::LoadById(std::to_string(gameId), GameIdType::Event);
        _network.AnswerAll();
        REQUIRE(GameManager::Current()->Id() == gameId);
    }

    // ---- What golfers do then

    static bool IsComplete(GameEvent const& game, EventRoundPtr const& round, RoundGroupPtr const& group)
    {
        // Singles count as well, although they aren't a team format, because a match can't be
        // scored without an opponent. In other games without teams, one player is enough.
        bool const hasTeams = GameFormatSettings::IsTeamGame({round->PrimaryGame()}) || TeamUtils::HasSingles(*round);
        return !group->GetPlayers().empty()
            && (!hasTeams || GroupUtils::IsValidGroupForGameFormats(game, round, group));
    }

    // Every group is scored by one of its own, the rounds are ended, and everybody is on the leaderboard.
    void PlayOn(Faults& faults)
    {
        // Entries are recognised by this value on the server afterwards.
        constexpr int Strokes = 5;
        int64_t const gameId = GameManager::Current()->Id();
        using Entry = std::tuple<int64_t, int64_t, int>; // The round, the player or team, and the hole.
        std::set<Entry> entries;
        // A group is scored once, by the first phone that may do so. The later ones pass over it.
        std::set<int64_t> scored; // Groups.
        // A copy, as the phones load the game again and again below, and its list of rounds would
        // change under the loop.
        auto const rounds = GameManager::Current()->Rounds;
        // The organiser comes last. The two other phones can thus score their own groups as
        // ordinary players, and the organiser's phone takes those that are left.
        for (auto const& [phone, number] : {std::pair(&_others, 4), {&_friends, 1}, {&_one, 0}}) {
            int64_t const userId = _accounts[size_t(number)];
            for (auto const& planned : rounds) {
                auto const golfer = GameManager::Current()->GetPlayer(userId);
                // Whoever has been removed, has left or has no place in this round couldn't score
                // it. The organiser isn't held back by this, as groups without a phone of their
                // own depend on that one.
                if (phone != &_one
                    && (!golfer || golfer->HasLeft || !GameManager::Current()->HasPlayerInRound(userId, planned->Id())))
                    continue;
                ServerTime::Clear();
                ServerTime::DetermineTime(int64_t(planned->StartTime().UnixSeconds())); // No round opens earlier.
                Open(*phone, gameId);
                GameManager::SetCurrentRoundId(planned->Id());
                GameManager::UpdateSpectateState(/*forceSpectate=*/false); // As the round's page does.
                auto& game = *GameManager::Current();
                auto const round = GameManager::CurrentRound();
                // Once the own group has ended, its round's summary lets the organiser enter the scores of all others.
                auto const own = game.GetGroupByUserId(round->Id(), userId);
                // Editing is switched on when the organiser's group has ended, or when there is
                // none and the game is a single one. Otherwise the phone has to do with the rights
                // it got from UpdateSpectateState.
                if (phone == &_one
                    && (own ? own->Status == RoundGroupStatus::Closed
                            : game.GetGameEventType() == GameEventType::Single))
                    GameManager::SetIsEditing(true);
                bool const isOfTeam = GameFormatSettings::IsCombinedTeamGame({round->PrimaryGame()});
                for (auto const& group : game.GetGroups(round->Id())) {
                    // The insertion into `scored` stands last on purpose: it is reached just if
                    // all else allows the group to be scored. If it came earlier, a group skipped
                    // on one phone would be taken as done and left out by the next.
                    if (round->IsCompleted.value_or(false) || group->Status == RoundGroupStatus::Closed
                        || !IsComplete(game, round, group) || (phone != &_one && !group->HasPlayer(userId))
                        || !scored.insert(group->Id()).second)
                        continue;
                    for (auto const& place : group->GetPlayers()) {
                        auto const score = std::make_shared<HoleScore>();
                        score->RoundId = round->Id();
                        score->HoleNumber = group->StartHole();
                        // Partners with one ball give the same entry twice, and the set keeps it
                        // once. The result of TryAddHoleScore isn't looked at, because what counts
                        // is whether the score arrives at the server.
                        score->UserId = isOfTeam ? PlayedGroups::GetTeamId(game, place) : place.UserId;
                        score->Strokes = Strokes;
                        game.TryAddHoleScore(score, /*ignoreEvents=*/false);
                        entries.insert({score->RoundId, score->UserId, score->HoleNumber});
                    }
                }
                phone->Settle();
                _network.AnswerAll();
            }
        }
        // The clock was set for the rounds and is let go before the outcome is read.
        ServerTime::Clear();
        auto const kept = _network.ReadGame(gameId);
        // What the server has is struck off the list. The entries left over were made on a phone
        // but have not been stored.
        for (auto const& score : kept->PlayedHoles) {
            if (score->Strokes == Strokes)
                entries.erase({score->RoundId, score->UserId, score->HoleNumber});
        }
        for (auto const& [roundId, competitorId, hole] : entries)
            faults.insert(fmt::format(
                "{} can't be scored in {}", NameOf(*kept, _names, competitorId), NameOf(*kept, _names, roundId)));

        Open(_one, gameId);
        for (auto const& round : rounds) {
            // The answer is read after the network has delivered it. A value in it is an error,
            // and an empty one means that the round was ended.
            auto const ended = GameManager::ToggleCloseRound(round->Id(), /*close=*/true);
            _network.AnswerAll();
            if (ended.Value())
                faults.insert("The round can't be ended");
        }
        // The game is fetched again after all rounds have been ended, as each answer may have
        // changed it.
        auto const& game = *GameManager::Current();
        for (auto const& round : game.Rounds) {
            if (!round->IsCompleted.value_or(false))
                faults.insert("The round isn't over");
            FindMissingOnLeaderboard(game, round, faults);
        }
    }

    void FindMissingOnLeaderboard(GameEvent const& game, EventRoundPtr const& round, Faults& faults) const
    {
        auto const groups = game.GetGroups(round->Id());
        // If no group can be scored, the engine isn't asked, and an empty leaderboard is no fault.
        if (std::ranges::none_of(groups, [&](auto const& group) { return IsComplete(game, round, group); }))
            return;
        // The leaderboard below is that of the game loaded last, so this has to come first and
        // must have succeeded. The first group merely serves to open the round, and all groups are
        // looked for on the board.
        if (auto const error = GameEngineBridge::LoadGame(game, round->Id(), groups.front()->Id())) {
            faults.insert("The round can't be scored: " + error->Message);
            return;
        }
        auto const board = GameEngineBridge::GetLeaderboard(/*primary=*/true);
        for (auto const& group : groups) {
            if (!IsComplete(game, round, group))
                continue;
            for (auto const& place : group->GetPlayers()) {
                int64_t const teamId = PlayedGroups::GetTeamId(game, place);
                // A line can stand for the player or for the team, depending on the format, so
                // either id will do.
                auto const isTheirs = [&](int64_t id) { return id == place.UserId || id == teamId; };
                // In match play a golfer is looked for on both sides of each match, otherwise
                // among the lines of the board. It must be exactly one: 0 means left out, and 2
                // means that a player or team is there twice. Partners are checked one by one and
                // may both be found through the same line.
                auto const lines = board->IsMatchplay()
                    ? std::ranges::count_if(board->MatchUps,
                          [&](auto const& match) {
                              return isTheirs(match->LeftPlayerId) || isTheirs(match->RightPlayerId);
                          })
                    : std::ranges::count_if(board->Players, isTheirs, &Scorecard::PlayerId);
                if (lines != 1)
                    faults.insert(fmt::format("{} stands {} times on the leaderboard of {}",
                        NameOf(game, _names, place.UserId), lines, NameOf(game, _names, round->Id())));
            }
        }
    }

    // Stands before the phones, which are given a reference to it. Members are made in this order
    // and destroyed in reverse, so the network is there as long as any phone.
    Testing::Network _network;
    Testing::Phone _one{_network, "one"};
    Testing::Phone _friends{_network, "friend's"};
    Testing::Phone _others{_network, "other friend's"};
    Testing::Phone _tablet{_network, "tablet"}; // Only its organiser changes a tournament.
    Testing::Phone _laptop{_network, "laptop"}; // Its third device.
    Testing::Phone _newcomer{_network, "newcomer's"}; // A friend who isn't in the game yet, but has its code.
    // The phone on which the second edit is made. Begin sets it for each game, so it can't be used
    // before.
    Testing::Phone* _other = nullptr;
    // By number of holes, with a second course of 18 holes under 0.
    std::map<int, Courses::CoursePtr> _courses;
    std::map<size_t, int64_t> _accounts; // The players who have one, by their numbers.
    // By the player's number. FindIds puts the server's ids in place of the first ones, so an id
    // shouldn't be copied from here before the game has been stored.
    std::vector<int64_t> _ids;
    Names _names;
};

// Both ends belong to it. Step must be at least 1, as one test divides by it and the other adds it
// to reach the end.
struct Range {
    int From, To, Step;
};

// A variable such as 17, 1-1000 or 3-1000/12.
Range ReadRange(char const* variable, Range usual)
{
    char const* const text = std::getenv(variable);
    if (!text)
        return usual;
    Range range{1, 1, 1};
    // sscanf returns how many numbers it has read. "17" gives 1, and the range ends where it
    // begins; "1-1000" gives 2 and keeps the step of 1; "3-1000/12" gives 3. A text that doesn't
    // begin with a number leaves 1-1.
    if (std::sscanf(text, "%d-%d/%d", &range.From, &range.To, &range.Step) == 1)
        range.To = range.From;
    return range;
}

}

// All of them are tried by LARK_PAIRS=1-100000, every seventh by LARK_PAIRS=1-100000/7, and a single one by its number.
// Otherwise each kind of game gets its share.
TEST_CASE("Whatever two golfers change at once, the game is whole, and so is the choice of one of them")
{
    // The number of a pair follows from the order of these rows and of the edits. A new row at the
    // end leaves the numbers before it as they are, while one in the middle shifts all that
    // follow.
    constexpr TwoPhones::Kind Kinds[] = {
        {"stroke play", GameFormat::StrokePlayIndividual},
        {"better ball", GameFormat::StrokePlayBetterBall},
        {"singles", GameFormat::MatchPlayIndividual},
        {"stroke play under way", GameFormat::StrokePlayIndividual, /*HasScores=*/true},
        {"a scramble under way", GameFormat::StrokePlayScramble2Man, /*HasScores=*/true},
        {"a tournament", GameFormat::StrokePlayIndividual, false, In::Singles},
        {"a tournament under way", GameFormat::StrokePlayIndividual, true, In::Singles},
        {"a tournament of teams", GameFormat::StrokePlayBetterBall, false, In::Teams},
        {"a tournament of teams under way", GameFormat::StrokePlayBetterBall, true, In::Teams},
        {"Red vs Blue", GameFormat::MatchPlayIndividual, false, In::Match},
        {"Red vs Blue under way", GameFormat::MatchPlayIndividual, true, In::Match},
    };
    // Usually pairs 1, 500, 999 and so on are played, so a change in the list of edits also
    // changes which ones are chosen.
    auto const [from, to, step] = ReadRange("LARK_PAIRS", {1, INT_MAX, 499});
    TwoPhones phones;
    int number = 0;
    for (auto const& kind : Kinds) {
        for (auto const& first : Testing::AllEdits()) {
            for (auto const& second : Testing::AllEdits()) {
                // Pairs that don't apply to this kind are passed over before counting, so each
                // number belongs to a pair that can be played.
                if (!(first.Kinds & kind.In) || !(second.Kinds & kind.In))
                    continue;
                // The count goes up in the first condition, which is evaluated for each pair, so
                // pairs outside the range get their numbers too. With 3-1000/12, numbers 3, 15 and
                // 27 are played.
                if (++number < from || number > to || (number - from) % step != 0)
                    continue;
                auto const faults = phones.Play(kind, first, second);
                CHECK_MESSAGE(faults.empty(),
                    fmt::format("LARK_PAIRS={}: in {}, Ann {} and Bo {}\n{}", number, kind.Name, first.Name,
                        second.Name, fmt::join(faults, "\n")));
            }
        }
    }
}

// A single seed, LARK_EDITS=17, prints its steps; LARK_EDITS=1-1000 tries many, and LARK_EDITS=3-1000/12 those of one kind.
TEST_CASE("Whatever several devices change before they meet, the event or round is whole")
{
    constexpr TwoPhones::Kind Kinds[] = {
        {"a tournament", GameFormat::StrokePlayIndividual, false, In::Singles},
        {"a tournament under way", GameFormat::StrokePlayIndividual, true, In::Singles},
        {"a tournament of teams", GameFormat::StrokePlayBetterBall, false, In::Teams},
        {"a tournament of teams under way", GameFormat::StrokePlayBetterBall, true, In::Teams},
        {"Red vs Blue", GameFormat::MatchPlayIndividual, false, In::Match},
        {"Red vs Blue under way", GameFormat::MatchPlayIndividual, true, In::Match},
        {"stroke play", GameFormat::StrokePlayIndividual},
        {"better ball under way", GameFormat::StrokePlayBetterBall, true},
        {"singles under way", GameFormat::MatchPlayIndividual, true},
        {"four-balls", GameFormat::MatchPlayBetterBall},
        {"foursomes under way", GameFormat::MatchPlayFoursome, true},
        {"a scramble under way", GameFormat::StrokePlayScramble2Man, true},
    };
    // With 40 seeds and 12 kinds, each kind has its turn three or four times.
    auto const [from, to, step] = ReadRange("LARK_EDITS", {1, 40, 1});
    TwoPhones phones;
    for (int seed = from; seed <= to; seed += step) {
        // Seed 3 is a tournament of teams under way, and 12 is the first row again. Steps of 12
        // therefore stay with one kind; if a row is added, that step and the meaning of known
        // seeds change.
        auto const& kind = Kinds[size_t(seed) % std::size(Kinds)];
        // The steps are printed when the range is a single seed, since the output of many would be
        // mixed together.
        auto const faults = phones.PlayOften(kind, seed, /*isVerbose=*/from == to);
        CHECK_MESSAGE(
            faults.empty(), fmt::format("LARK_EDITS={}: in {}\n{}", seed, kind.Name, fmt::join(faults, "\n")));
    }
}
