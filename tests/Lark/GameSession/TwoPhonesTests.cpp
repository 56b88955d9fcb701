// Two golfers change one game at once, neither of them aware of the other's change: everything that one can do against
// everything that the other can.
#include <algorithm>
#include <climits>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <regex>
#include <set>

#include <boost/json.hpp>
#include <doctest/doctest.h>
#include <fmt/format.h>
#include <fmt/ranges.h>

#include "Backend/Courses/Courses.h"
#include "Core/Json.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Operations/TeamUtils.h"
#include "Lark/GameSession/Phones.h"
#include "Lark/GameSession/TestGame.h"
#include "Lark/RedVsBlue/Services/MatchPlacing.h"
#include "Lark/RedVsBlue/Services/RvBUtils.h"
#include "Lark/Setup/Model/GameContestUtils.h"
#include "Lark/Setup/Model/GroupLayout.h"
#include "Lark/Setup/Services/FormatChoice.h"
#include "Lark/Tournaments/Services/GroupPlacing.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"
#include "Lark/Whole/GameRules.h"

using namespace Lark;
using namespace Lark::Game;
using namespace Lark::GameSession;
using Setup::GroupLayout::GetSections;
using Testing::GameRules::Faults;
namespace GameRules = Testing::GameRules;

namespace {

using Lines = std::set<std::string>;

Lines Without(Lines lines, Lines const& others)
{
    std::erase_if(lines, [&](std::string const& line) { return others.contains(line); });
    return lines;
}

// ---- What golfers do

// One golfer's phone, with the only round of the game. Players are numbered from 0: the two golfers, then their guests.
struct Hand {
    GameEventPtr Current;
    std::vector<int64_t> const& Ids;
    std::map<int, Courses::CoursePtr> const& Courses; // By the number of holes; 0 is another one of eighteen.
    std::string Name; // Of the golfer.
    GameEvent& Game = *Current;
    EventRoundPtr Round = Game.Rounds.front();

    PlayerPtr Player(size_t number) const { return Game.GetPlayer(Ids[number]); }
    RoundGroupPtr Group(size_t number) const { return Game.GetGroups(Round->Id()).at(number); }
    RoundGroupPtr GroupOf(size_t number) const { return Game.GetGroupByUserId(Round->Id(), Ids[number]); }
    PlayerPtr MakeGuest() const { return Testing::MakeGuest("of " + Name); }

    void Choose(bool isPrimary, int64_t format) const
    {
        Setup::FormatChoice::Apply(Game, *Round, isPrimary, GameFormatSettings::GetDefaultConfig(format));
    }
    void Play(HolesType holes) const
    {
        Round->SetHolesType(holes);
        StartAt(holes == HolesType::Back9 ? 10 : 1);
    }
    void StartAt(int hole) const
    {
        Round->SetStartHole(hole);
        for (auto const& group : Game.GetGroups(Round->Id()))
            group->SetStartHole(hole);
    }
    void Update(size_t number, double hcp, int64_t tee, Handicaps::WHSRoundStatus status = {}) const
    {
        Game.UpdateGroupPlayer(Player(number), GroupOf(number)->Id(), hcp, status, tee);
    }
    void MoveToFreePlace(size_t number, size_t group) const
    {
        for (auto const& section : GetSections(Game, *Round, *Group(group))) {
            for (auto const& slot : section.Slots) {
                if (!slot.Player.IsValid())
                    return (void)Setup::GroupLayout::MovePlayer(Game, Round, Ids[number],
                        {.GroupId = Group(group)->Id(),
                            .TeamId = section.Team ? section.Team->Id : 0,
                            .Order = slot.Order});
            }
        }
    }
    void Swap(size_t one, size_t other) const
    {
        Setup::GroupLayout::MovePlayer(Game, Round, Ids[one], {.UserId = Ids[other], .GroupId = GroupOf(other)->Id()});
    }
    void Enter(size_t number, int hole, int strokes) const
    {
        auto const player = Player(number);
        bool const isOfTeam = GameFormatSettings::IsCombinedTeamGame({Round->PrimaryGame()});
        Testing::EnterScore(Game, isOfTeam ? player->Team.Id : player->UserId, hole, strokes);
    }
    void Send() const { Game.OnPropertyChanged(); }

    // In a Red-vs-Blue event.
    void Meet(size_t number, size_t group, int slot) const
    {
        RedVsBlue::MatchPlacing::PlacePlayer(
            Current, Round, Ids[number], {.GroupId = Group(group)->Id(), .Order = slot});
        Send();
    }

    // In a tournament.
    void ChooseForAll(int64_t format) const
    {
        using namespace Tournaments::UserTournamentUtils;
        bool const dropsGroups = ShouldResetRoundGroups(Current, Game.RoundTemplate, /*isPrimary=*/true, format);
        ResetRounds(
            Game, dropsGroups, ShouldNotifyForScoreLoss(Current, Game.RoundTemplate, /*isPrimary=*/true, format));
        SetRoundTemplateGameFormatWithDefaultOptions(Current, /*isPrimary=*/true, format);
    }
    void Place(size_t number, size_t group, int order) const
    {
        auto const source = GroupOf(number);
        auto const& places = Group(group)->Players;
        auto const present = std::ranges::find(places, order, &PlayerRef::Order);
        Tournaments::GroupPlacing::Forget();
        Tournaments::GroupPlacing::PlacePlayer(Game, *Round,
            {.UserId = Ids[number],
                .GroupId = source ? source->Id() : 0,
                .Order = source ? source->GetPlayer(Ids[number]).Order : 0},
            {.UserId = present == places.end() ? 0 : present->UserId, .GroupId = Group(group)->Id(), .Order = order});
        Tournaments::GroupPlacing::EnsureTeams(Game, Round);
        Send();
    }
};

enum class In { Round, Tournament, Match, Any }; // The last but one is a round of a Red-vs-Blue event.

struct Edit {
    char const* Name;
    void (*Do)(Hand const&);
    In Kind = In::Round;
};

Edit const Edits[] = {
    {"plays Stableford", [](Hand const& my) { my.Choose(true, GameFormat::StablefordIndividual); }},
    {"plays skins", [](Hand const& my) { my.Choose(true, GameFormat::StrokePlaySkins); }},
    {"plays better ball", [](Hand const& my) { my.Choose(true, GameFormat::StrokePlayBetterBall); }},
    {"plays a scramble", [](Hand const& my) { my.Choose(true, GameFormat::StrokePlayScramble); }},
    {"plays singles", [](Hand const& my) { my.Choose(true, GameFormat::MatchPlayIndividual); }},
    {"plays four-balls", [](Hand const& my) { my.Choose(true, GameFormat::MatchPlayBetterBall); }},
    {"adds a side game",
        [](Hand const& my) {
            auto const side = GameFormatSettings::GetAvailableSideGameFormats(my.Round->PrimaryGame());
            my.Choose(false, side.back());
        }},
    {"halves the handicaps",
        [](Hand const& my) {
            auto config = my.Round->PrimaryConfig;
            config.HandicapPercentage = 50;
            my.Game.SetFormat(my.Round->Id(), true, config, /*init=*/false);
        }},
    {"plays elsewhere", [](Hand const& my) { CHECK(!my.Game.SetCourse(my.Round, my.Courses.at(0))); }, In::Any},
    {"plays a short course",
        [](Hand const& my) {
            CHECK(!my.Game.SetCourse(my.Round, my.Courses.at(9)));
            my.Play(HolesType::Front9);
        },
        In::Any},
    {"plays the front nine", [](Hand const& my) { my.Play(HolesType::Front9); }, In::Any},
    {"plays the back nine", [](Hand const& my) { my.Play(HolesType::Back9); }},
    {"starts on the 14th", [](Hand const& my) { my.StartAt(14); }, In::Any},
    {"changes a tee",
        [](Hand const& my) { my.Update(2, my.Player(2)->Hcp, my.Courses.at(18)->Scorecard->Teeboxes.back().Id); },
        In::Any},
    {"changes a handicap", [](Hand const& my) { my.Update(2, -30, 0); }, In::Any},
    {"plays for the handicap",
        [](Hand const& my) { my.Update(1, my.Player(1)->Hcp, 0, Handicaps::WHSRoundStatus::TOGGLED_ON); }},
    {"names the game", [](Hand const& my) { my.Game.SetName("Game of " + my.Name); }, In::Any},
    {"adds a guest",
        [](Hand const& my) { Setup::GroupLayout::AddPlayer(my.Game, my.Round, my.Group(1), my.MakeGuest()); }},
    {"adds a group",
        [](Hand const& my) {
            auto const group = GroupUtils::AddGroupToRound(my.Game, my.Round, /*ignoreEvent=*/false);
            Setup::GroupLayout::AddPlayer(my.Game, my.Round, group, my.MakeGuest());
        }},
    {"removes a guest", [](Hand const& my) { my.Game.DeletePlayer(my.Ids[2]); }, In::Any},
    {"removes another guest", [](Hand const& my) { my.Game.DeletePlayer(my.Ids[5]); }, In::Any},
    {"replaces a guest",
        [](Hand const& my) {
            auto const group = my.GroupOf(2);
            my.Game.DeletePlayer(my.Ids[2]);
            Setup::GroupLayout::AddPlayer(my.Game, my.Round, group, my.MakeGuest());
        }},
    {"removes a group", [](Hand const& my) { my.Game.DeleteGroupAndPlayers(my.Group(1), /*retainEmptyGroup=*/false); }},
    {"moves a guest", [](Hand const& my) { my.MoveToFreePlace(2, 1); }},
    {"moves another guest", [](Hand const& my) { my.MoveToFreePlace(3, 1); }},
    {"swaps partners", [](Hand const& my) { my.Swap(1, 2); }},
    {"swaps partners otherwise", [](Hand const& my) { my.Swap(1, 3); }},
    {"swaps across groups", [](Hand const& my) { my.Swap(2, 5); }},
    {"names a team", [](Hand const& my) { my.Game.GetTeamByUserId(my.Ids[0])->SetName("Team of " + my.Name); }},
    {"adds a contest",
        [](Hand const& my) {
            my.Round->Contests.LongestDrive.push_back(12);
            my.Send();
        },
        In::Any},
    {"measures a drive",
        [](Hand const& my) {
            Setup::GameContestUtils::AddContestResult(my.Current, {my.Round->Id(), 12, my.Ids[2], 9000});
        }},
    {"enters a score", [](Hand const& my) { my.Enter(2, 1, 4); }, In::Any},
    {"enters another's score", [](Hand const& my) { my.Enter(3, 1, 5); }, In::Any},
    {"enters a late hole", [](Hand const& my) { my.Enter(2, 14, 6); }},
    {"ends the round of a group",
        [](Hand const& my) {
            my.Group(0)->Status = RoundGroupStatus::Closed;
            my.Send();
        }},
    {"corrects a score", [](Hand const& my) { my.Enter(0, 2, 6); }, In::Any},
    {"corrects a score otherwise", [](Hand const& my) { my.Enter(0, 2, 7); }, In::Any},
    {"changes everybody's tees",
        [](Hand const& my) {
            auto const tee = my.Courses.at(18)->Scorecard->Teeboxes.back().Id;
            my.Game.TryChangeAllPlayerTeeboxes(Gender::male, my.Round->Id(), tee, /*isValidForHCPRound=*/true);
            my.Round->SetDefaultTeeboxId({tee, my.Round->DefaultTeeboxId().Women});
        },
        In::Any},
    {"plays on a simulator", [](Hand const& my) { my.Round->SetIsSimulator(true); }, In::Any},
    {"plays the tournament as Stableford", [](Hand const& my) { my.ChooseForAll(GameFormat::StablefordIndividual); },
        In::Tournament},
    {"plays the tournament in pairs", [](Hand const& my) { my.ChooseForAll(GameFormat::StrokePlayBetterBall); },
        In::Tournament},
    {"places a player", [](Hand const& my) { my.Place(6, 1, 3); }, In::Tournament},
    {"places another player there", [](Hand const& my) { my.Place(7, 1, 3); }, In::Tournament},
    {"places a player from the other group", [](Hand const& my) { my.Place(2, 1, 3); }, In::Tournament},
    {"places a player for another", [](Hand const& my) { my.Place(6, 0, 3); }, In::Tournament},
    {"sends a player back to the pool",
        [](Hand const& my) {
            Tournaments::GroupPlacing::MovePlayerBackToPool(
                my.Game, {.UserId = my.Ids[2], .GroupId = my.Group(0)->Id()});
        },
        In::Tournament},
    {"makes a group",
        [](Hand const& my) {
            GroupUtils::AddGroupToRound(my.Game, my.Round, /*ignoreEvent=*/false);
            my.Place(6, 2, 1);
        },
        In::Tournament},
    {"dissolves a group", [](Hand const& my) { my.Game.DeleteGroup(my.Group(1), /*keepPlayersInTeam=*/true); },
        In::Tournament},
    {"invites a guest", [](Hand const& my) { my.Game.AddPlayerToPool(my.MakeGuest(), /*ignoreEvent=*/false); },
        In::Tournament},
    {"calls off the round", [](Hand const& my) { my.Game.DeleteRound(my.Round); }, In::Tournament},
    {"closes the round",
        [](Hand const& my) {
            my.Round->IsCompleted = true;
            my.Send();
        },
        In::Tournament},
    {"sets a match", [](Hand const& my) { my.Meet(6, 1, 3); }, In::Match},
    {"sets another match there", [](Hand const& my) { my.Meet(2, 1, 3); }, In::Match},
    {"finds an opponent", [](Hand const& my) { my.Meet(7, 1, 4); }, In::Match},
    {"replaces an opponent", [](Hand const& my) { my.Meet(7, 0, 2); }, In::Match},
    {"swaps opponents", [](Hand const& my) { my.Meet(1, 0, 4); }, In::Match},
    {"swaps across matches", [](Hand const& my) { my.Meet(1, 1, 2); }, In::Match},
    {"sends somebody back to the pool",
        [](Hand const& my) { RedVsBlue::MatchPlacing::MoveBackToPool(my.Game, *my.Round, my.Ids[2]); }, In::Match},
    {"dissolves the matches of a group",
        [](Hand const& my) { my.Game.DeleteGroup(my.Group(1), /*keepPlayersInTeam=*/false); }, In::Match},
};

// ---- What must hold then

using Names = std::map<int64_t, std::string>; // Of the players, groups and teams that the game had at first.

std::string NameOf(GameEvent const& game, Names const& names, int64_t id)
{
    if (auto const found = names.find(id); found != names.end())
        return found->second;
    auto const player = game.GetPlayer(id, /*includeDeleted=*/true);
    return player ? player->LastName : "New";
}

// The game as golfers speak of it.
Lines Tell(GameEvent const& game, Names const& names)
{
    Lines lines{"It is called " + game.Name()};
    for (auto const& round : game.Rounds) {
        lines.insert("Format " + Json::Write(round->PrimaryConfig));
        lines.insert("Side game " + Json::Write(round->SecondaryConfig));
        lines.insert(fmt::format("Course {}", round->CourseId()));
        lines.insert(fmt::format("Holes {}", round->GenericConfig.HolesToPlay));
        lines.insert("Contests " + Json::Write(round->Contests));
        lines.insert(fmt::format("Simulator {}", round->IsSimulator()));
    }
    for (auto const& group : game.GetGroups()) {
        auto const places = group->GetPlayers();
        auto const round = game.GetRoundById(group->RoundId());
        bool const isTeamGame = round->MaxTeams() > 1 || round->MinPlayersInTeam() > 1;
        for (auto const& place : places) {
            auto const name = NameOf(game, names, place.UserId);
            lines.insert(name + " plays");
            lines.insert(fmt::format("{} has tee {}", name, place.TeeboxId));
            lines.insert(fmt::format("{} has handicap {}", name, place.Hcp));
            lines.insert(
                fmt::format("{} plays for the handicap: {}", name, place.HcpStatus != Handicaps::WHSRoundStatus::NONE));
            lines.insert(fmt::format("{} starts on {}", name, group->StartHole()));
            lines.insert(fmt::format("{} has ended: {}", name, group->Status == RoundGroupStatus::Closed));
            auto const team = game.GetTeamByUserId(place.UserId);
            if (team && !team->Name().starts_with(TeamUtils::TeamName)
                && !team->Name().starts_with(TeamUtils::MatchName))
                lines.insert(fmt::format("{} plays for {}", name, team->Name()));
            lines.insert(fmt::format("{} is in group {}", name, NameOf(game, names, group->Id())));
            for (auto const& other : places) {
                if (isTeamGame && other.UserId != place.UserId && team == game.GetTeamByUserId(other.UserId))
                    lines.insert(fmt::format("{} is with {}", name, NameOf(game, names, other.UserId)));
            }
        }
    }
    for (auto const& score : game.PlayedHoles) {
        if (score->IsPlayed())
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

Faults FindFaults(GameEvent const& game)
{
    auto faults = GameRules::FindFaults(game);
    bool const isTournament = !game.TournamentType.empty() || game.Parent.Id != 0;
    for (auto const& round : game.Rounds) {
        bool const hasTeams = !isTournament || GameFormatSettings::IsTeamGame({round->PrimaryGame()});
        auto const course = game.GetCourseByRoundId(round->Id());
        auto const knows = [&](int64_t tee) {
            return course && std::ranges::count(course->Teeboxes, tee, &Courses::Teebox::Id) > 0;
        };
        if (!knows(round->DefaultTeeboxId().Men) || !knows(round->DefaultTeeboxId().Women))
            faults.insert("The round's tees are another course's");
        if (!Setup::FormatChoice::AllowsSide(round->PrimaryGame(), round->SecondaryGame()))
            faults.insert("The side game doesn't go with the format");
        if (course && course->Holes.size() < 18 && round->HolesType() != HolesType::Front9)
            faults.insert("The course lacks holes of the round");
        for (auto const type : {ContestType::ClosestToPin, ContestType::LongestDrive, ContestType::StraightestDrive}) {
            for (int const hole : round->Contests.GetHoles(type)) {
                if (!HolesTypeExtensions::Includes(round->HolesType(), hole))
                    faults.insert("A contest is held on a hole that isn't played");
            }
        }
        for (auto const& group : game.GetGroups(round->Id())) {
            if (!HolesTypeExtensions::Includes(round->HolesType(), group->StartHole()))
                faults.insert("A group starts on a hole that isn't played");
            std::set<int64_t> teams;
            std::set<int> orders;
            for (auto const& place : group->GetPlayers()) {
                if (!knows(place.TeeboxId))
                    faults.insert("A player's tee is another course's");
                if (!orders.insert(place.Order).second)
                    faults.insert("Two players have one place");
                auto const team = PlayedGroups::GetTeam(game, round->Id(), place.UserId);
                teams.insert(team ? team->Id : 0);
                for (auto const& partner : game.GetPlayersByTeamId(team ? team->Id : 0)) {
                    if (hasTeams && !group->HasPlayer(partner->UserId))
                        faults.insert("Partners are in different groups");
                }
            }
            if (teams.contains(0))
                faults.insert("A player has no team");
            if (hasTeams && std::ssize(teams) > round->MaxTeams())
                faults.insert("A group has too many teams");
        }
        for (auto const& player : game.GetPlayers()) {
            if (!isTournament && !game.HasPlayerInRound(player->UserId, round->Id()))
                faults.insert(player->LastName + " has no place");
        }
    }
    Faults named;
    for (auto const& fault : faults)
        named.insert(std::regex_replace(fault, std::regex("\\d{4,}"), "X"));
    return named;
}

// What has come of an edit: all that it had changed without the other one and is otherwise now. Players whom the other one
// has removed don't count.
Lines FindLost(Lines const& before, Lines const& alone, Lines const& now)
{
    auto const isGone = [&](std::string const& name) {
        return before.contains(name + " plays") && !now.contains(name + " plays");
    };
    auto const isOfGone = [&](std::string const& line) {
        return isGone(line.substr(0, line.find(' ')))
            || (line.find(" is with ") != std::string::npos && isGone(line.substr(line.rfind(' ') + 1)));
    };
    Lines lost;
    for (auto const& line : Without(Without(alone, before), now)) {
        if (!isOfGone(line))
            lost.insert(line);
    }
    for (auto const& line : Without(before, alone)) {
        if (now.contains(line))
            lost.insert("not: " + line);
    }
    return lost;
}

// ---- The phones

class TwoPhones {
public:
    TwoPhones()
    {
        auto const read = [&](int64_t id) {
            auto const course = Backend::ShowCourse(_network.Db(), id, Backend::CourseDetail::WithScorecard);
            return Json::Read<Courses::CoursePtr>(boost::json::serialize(course)).Value();
        };
        for (int64_t id = 1001; _courses.size() < 3; ++id) {
            auto const course = read(id);
            int const holes = int(course->Scorecard->Holes.size());
            if (!_courses.emplace(holes, course).second && holes == 18)
                _courses.emplace(0, course);
        }
        auto& db = _network.Db();
        _ids = {1001, db.SelectInt("SELECT TargetId FROM Relations WHERE IsFriend AND UserId = 1001")};
        _one.SignIn(_ids[0]);
        _friends.SignIn(_ids[1]);
        _tablet.SignIn(_ids[0]);
    }

    // What is wrong once both phones have sent their edits, the first one before the other, and know all.
    Faults Play(In kind, int64_t format, bool hasScores, Edit const& first, Edit const& second)
    {
        Begin(kind, format, hasScores);
        auto const before = Tell(*GameManager::Current(), _names);
        auto expected = FindFaults(*GameManager::Current());
        auto const act = [&](Testing::Phone& phone, Edit const& edit, char const* name) {
            phone.Use();
            edit.Do({GameManager::Current(), _ids, _courses, name});
            expected.merge(FindFaults(*GameManager::Current()));
            auto const chosen = Tell(*GameManager::Current(), _names);
            phone.Settle();
            return chosen;
        };
        auto const firstChoice = act(_one, first, "Ann");
        auto const secondChoice = act(*_other, second, "Bo");
        _network.AnswerAll(); // The oldest request first.

        auto const refresh = [&](Testing::Phone& phone) {
            phone.Use();
            GameManager::ForceRefreshCurrentGame();
            phone.Settle();
            _network.AnswerAll();
            return GameManager::Current();
        };
        auto const theirs = refresh(*_other);
        auto const mine = refresh(_one);
        auto const now = Tell(*mine, _names);
        auto faults = Without(FindFaults(*mine), expected);
        auto const compare = [&](char const* who, Lines const& lines, Lines const& others) {
            for (auto const& line : Without(lines, others))
                faults.insert(fmt::format("Only {} has: {}", who, line));
        };
        compare("Ann", GameRules::Describe(*mine), GameRules::Describe(*theirs));
        compare("Bo", GameRules::Describe(*theirs), GameRules::Describe(*mine));
        auto const kept = Tell(*_network.ReadGame(mine->Id()), _names);
        compare("the server", kept, now);
        compare("the phone", now, kept);

        auto const firstLost = FindLost(before, firstChoice, now);
        auto const secondLost = FindLost(before, secondChoice, now);
        if (!firstLost.empty() && !secondLost.empty())
            faults.insert(fmt::format("Half of each choice stands. Ann has lost: {}. Bo has lost: {}",
                fmt::join(firstLost, ", "), fmt::join(secondLost, ", ")));
        return faults;
    }

private:
    // A group of four and one of three, which has a free place.
    void Begin(In kind, int64_t format, bool hasScores)
    {
        _ids.resize(2);
        _one.Use();
        GameManager::Clear();
        DateTime const start(2999, 6, 1, 8);
        auto const game = std::make_shared<GameEvent>(Device::IdGenerator::Next(), "Saturday", _ids[0], "WHS", start);
        auto const round = game->AddRound(Device::IdGenerator::Next(), start, *_courses.at(18), /*ignoreEvent=*/true);
        game->SetFormatWithDefaultOptions(round, /*primaryGame=*/true, format);
        game->SetFormatWithDefaultOptions(round, /*primaryGame=*/false, GameFormat::NoSide);
        size_t const count = kind == In::Round ? 7 : 8;
        std::vector<PlayerPtr> players;
        for (size_t number = 0; number < count; ++number)
            players.push_back(
                number < 2 ? GameFixture::MakePlayer(_ids[number]) : Testing::MakeGuest(std::to_string(number)));
        for (int group = 0; group < 2; ++group)
            GroupUtils::AddGroupToRound(*game, round, /*ignoreEvent=*/true);
        if (kind == In::Tournament) { // The last two players are in the pool.
            game->TournamentType = TournamentUtils::User;
            game->RoundTemplate = std::make_shared<RoundTemplate>();
            game->EnsureEvents();
            Tournaments::UserTournamentUtils::SetRoundTemplateGameFormatWithDefaultOptions(game, true, format);
            Tournaments::UserTournamentUtils::SetRoundTemplateGameFormatWithDefaultOptions(
                game, false, GameFormat::NoSide);
            std::vector<int64_t> ids;
            for (auto const& player : players) {
                game->AddPlayerToPool(player, /*ignoreEvent=*/true);
                ids.push_back(player->UserId);
            }
            for (size_t number = 0; number < 6; ++number)
                Hand{game, ids, _courses, "Ann"}.Place(number, number / 4, int(number % 4) + 1);
        } else if (kind == In::Match) {
            auto const event = std::make_shared<SuperGameEvent>(Device::IdGenerator::Next(), "Cup", _ids[0], start);
            event->TournamentType = TournamentUtils::RvB;
            for (int64_t const id : {RedVsBlue::RvBUtils::RedTeamId, RedVsBlue::RvBUtils::BlueTeamId}) {
                event->SuperTeams.push_back(std::make_shared<SuperTeam>());
                event->SuperTeams.back()->Id = id;
            }
            for (size_t number = 0; number < count; ++number)
                event->AddPlayer(players[number], event->SuperTeams[number % 2], /*ignoreEvent=*/true);
            event->SetIsConfigured(true);
            auto& service = _one.Games().RvBService;
            (void)service.SyncSuperGame(event);
            _network.AnswerAll();
            auto const child = service.AddChild(service.CurrentSuperGameEvent()->Id(), game);
            _network.AnswerAll();
            REQUIRE(child.Value().Value());
            auto const made = GameManager::Load(child.Value().Value());
            GameManager::SetIsEditing(true);
            std::vector<int64_t> ids;
            for (auto const& player : made->GetPlayers())
                ids.push_back(player->UserId);
            for (size_t number = 0; number < 6; ++number)
                Hand{made, ids, _courses, "Ann"}.Meet(number, number / 4, int(number % 4) + 1);
            _one.Settle();
            _network.AnswerAll();
        } else {
            for (size_t number = 0; number < count; ++number)
                REQUIRE(Setup::GroupLayout::AddPlayer(*game, round, game->GetGroups().at(number / 4), players[number]));
        }
        if (kind != In::Match) {
            GameManager::SetGame(game, round, game->Groups.front(), /*invokeEvents=*/true);
            game->SetIsConfigured(true);
            _one.Settle();
            _network.AnswerAll();
        }
        GameManager::SetIsEditing(kind != In::Round);
        auto const& current = *GameManager::Current();
        REQUIRE(current.Id() > 0);
        for (size_t number = 2; number < count; ++number) {
            auto const guest = std::ranges::find(current.Players, std::to_string(number), &Player::LastName);
            _ids.push_back((*guest)->UserId);
        }
        _names.clear();
        for (auto const& group : current.GetGroups())
            _names.emplace(group->Id(), std::to_string(_names.size()));
        for (auto const& team : current.GetTeams())
            _names.emplace(team->Id, fmt::format("Team{}", _names.size()));
        for (size_t number = 0; number < _ids.size(); ++number)
            _names.emplace(_ids[number], fmt::format("Player{}", number));
        if (hasScores) {
            for (size_t number = 0; number < 6; ++number)
                Hand{GameManager::Current(), _ids, _courses, "Ann"}.Enter(number, 2, 4);
            _one.Settle();
            _network.AnswerAll();
        }
        auto const id = std::to_string(current.Id());
        _other = kind == In::Round ? &_friends : &_tablet;
        _other->Use();
        GameManager::Clear();
        (void)GameManager::LoadById(id, GameIdType::Event);
        _network.AnswerAll();
        GameManager::SetIsEditing(kind != In::Round);
        REQUIRE(GameManager::Current()->Id() > 0);
    }

    Testing::Network _network;
    Testing::Phone _one{_network, "one"};
    Testing::Phone _friends{_network, "friend's"};
    Testing::Phone _tablet{_network, "tablet"}; // Only its organiser changes a tournament.
    Testing::Phone* _other = nullptr;
    std::map<int, Courses::CoursePtr> _courses;
    std::vector<int64_t> _ids;
    Names _names;
};

}

// All of them are tried by LARK_PAIRS=1-10000, and a single one by its number. Otherwise each kind of game gets its share.
TEST_CASE("Whatever two golfers change at once, the game is whole, and so is the choice of one of them")
{
    struct {
        char const* Name;
        int64_t Format;
        bool HasScores;
        In Kind = In::Round;
    } constexpr Kinds[] = {
        {"stroke play", GameFormat::StrokePlayIndividual, false},
        {"better ball", GameFormat::StrokePlayBetterBall, false},
        {"singles", GameFormat::MatchPlayIndividual, false},
        {"stroke play under way", GameFormat::StrokePlayIndividual, true},
        {"a scramble under way", GameFormat::StrokePlayScramble2Man, true},
        {"a tournament", GameFormat::StrokePlayIndividual, false, In::Tournament},
        {"Red vs Blue", GameFormat::MatchPlayIndividual, false, In::Match},
    };
    int from = 1, to = INT_MAX, step = 51;
    if (char const* const pairs = std::getenv("LARK_PAIRS")) {
        step = 1;
        if (std::sscanf(pairs, "%d-%d", &from, &to) == 1)
            to = from;
    }
    TwoPhones phones;
    int number = 0;
    for (auto const& first : Edits) {
        for (auto const& second : Edits) {
            for (auto const& kind : Kinds) {
                auto const fits = [&](Edit const& edit) { return edit.Kind == In::Any || edit.Kind == kind.Kind; };
                if (!fits(first) || !fits(second))
                    continue;
                if (++number < from || number > to || (number - from) % step != 0)
                    continue;
                auto const faults = phones.Play(kind.Kind, kind.Format, kind.HasScores, first, second);
                CHECK_MESSAGE(faults.empty(),
                    fmt::format("LARK_PAIRS={}: in {}, Ann {} and Bo {}\n{}", number, kind.Name, first.Name,
                        second.Name, fmt::join(faults, "\n")));
            }
        }
    }
}
