/*
 * Holds the changes that a golfer, here a Hand, can make to a game, as a fixed list and as random
 * draws. The methods of Hand each carry out one step on its game, round or event. The Edits table
 * combines such steps into named edits and says in which kinds of game each one applies.
 * EditAnything draws a round and a step through a pick function of the caller and passes on to the
 * editor for that kind of game. It returns a description, or an empty string if the draw led to no
 * edit.
 */
#include "Lark/GameSession/GolferEdits.h"

#include <algorithm>
#include <climits>

#include <doctest/doctest.h>
#include <fmt/format.h>

#include "Core/TaskUtils.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Operations/TeamUtils.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/RvBService.h"
#include "Lark/GameSession/TestGame.h"
#include "Lark/RedVsBlue/Services/MatchPlacing.h"
#include "Lark/RedVsBlue/Services/RvBUtils.h"
#include "Lark/Setup/Model/GameContestUtils.h"
#include "Lark/Setup/Model/GroupLayout.h"
#include "Lark/Setup/Services/FormatChoice.h"
#include "Lark/Tournaments/Services/GroupPlacing.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"

namespace Lark::Testing {

using namespace Game;
using Setup::GroupLayout::GetSections;
namespace GameManager = GameSession::GameManager;
namespace GroupPlacing = Tournaments::GroupPlacing;

// Gives the first round in which no hole has been played, so edits meet a round that is still open
// to change. With scores in the first of three rounds it is the second. If every round has scores,
// it falls back on the first one, so the game needs at least one round.
EventRoundPtr Hand::FindRound() const
{
    auto const isNew = [&](EventRoundPtr const& round) {
        return std::ranges::none_of(
            Game.PlayedHoles, [&](HoleScorePtr const& score) { return score->RoundId == round->Id(); });
    };
    auto const found = std::ranges::find_if(Game.Rounds, isNew);
    return found == Game.Rounds.end() ? Game.Rounds.front() : *found;
}

// The hand's name becomes part of the guest's, which shows whose guest it is when several hands
// edit one game.
PlayerPtr Hand::MakeGuest() const { return Testing::MakeGuest("of " + Name); }

// Sets the main or the side game with the default options of the format, so options changed
// earlier, such as the handicap percentage, are not carried over.
void Hand::Choose(bool isPrimary, int64_t format) const
{
    Setup::FormatChoice::Apply(Game, *Round, isPrimary, GameFormatSettings::GetDefaultConfig(format));
}

// The holes and the starting hole go together: the back nine starts at 10, the front nine or a
// full round at 1.
void Hand::Play(HolesType holes) const
{
    Round->SetHolesType(holes);
    StartAt(holes == HolesType::Back9 ? 10 : 1);
}

// The round and each of its groups have a start hole of their own, so both are set. A group that
// was sent to the 5th before also starts at the new hole afterwards.
void Hand::StartAt(int hole) const
{
    Round->SetStartHole(hole);
    for (auto const& group : Game.GetGroups(Round->Id()))
        group->SetStartHole(hole);
}

// The handicap, the status and the tee go into one call, so an edit that is after one of them
// passes the others along. The player must be in a group, because the id of that group is needed.
void Hand::Update(size_t number, double hcp, int64_t tee, Handicaps::WHSRoundStatus status) const
{
    Game.UpdateGroupPlayer(Player(number), GroupOf(number)->Id(), hcp, status, tee);
}

// Goes through the sections of the group in order and takes the first slot without a player. A
// section without a team gives the team id 0. If the group is full, nothing happens. The result of
// the move is dropped by the cast, so a refused move goes unnoticed here.
void Hand::MoveToFreePlace(size_t number, size_t group) const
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

// The target is named by the player who holds it, not by an order. That is what makes it an
// exchange and not a move to a free place.
void Hand::Swap(size_t one, size_t other) const
{
    Setup::GroupLayout::MovePlayer(Game, Round, Ids[one], {.UserId = Ids[other], .GroupId = GroupOf(other)->Id()});
}

// Where a team plays one common ball, the score belongs to the team, so the team's id takes the
// place of the user's. The first round's main format decides which of the two it is.
void Hand::Enter(size_t number, int hole, int strokes) const
{
    auto const player = Player(number);
    bool const isOfTeam = GameFormatSettings::IsCombinedTeamGame({Game.Rounds.front()->PrimaryGame()});
    Testing::EnterScore(Game, isOfTeam ? player->Team.Id : player->UserId, hole, strokes);
}

// ---- In a tournament

EventRoundPtr Hand::AddRound(int day) const
{
    // Days count from the first round, or from the start of the game if there is none yet. So 2 is
    // two days after the first round, and -1 puts the new round before it.
    auto const start = Game.Rounds.empty() ? Game.StartTime() : Game.Rounds.front()->StartTime();
    auto const round =
        Game.AddRound(Device::IdGenerator::Next(), start.AddDays(day), *Courses.at(18), /*ignoreEvent=*/true);
    // Both formats come from the tournament's template, which therefore has to exist, so the new
    // round plays what the others play.
    for (auto const type : {GameFormatConfig::Type::PrimaryGame, GameFormatConfig::Type::SecondaryGame}) {
        bool const isPrimary = type == GameFormatConfig::Type::PrimaryGame;
        round->SetGameFormatConfig(
            type, isPrimary ? Game.RoundTemplate->PrimaryConfig : Game.RoundTemplate->SecondaryConfig, true);
    }
    // The round gets one empty group, so there is a place to put players.
    GroupUtils::AddGroupToRound(Game, round, /*ignoreEvent=*/false);
    GameTimeUtils::SetDateForRound(Game, round, round->StartTime());
    return round;
}

// Changes the main or the side format of the whole tournament. Nothing happens if the formats are
// fixed, or if the change would drop the groups while one of them is already over.
void Hand::ChooseForAll(bool isPrimary, GameFormatConfig const& config) const
{
    using namespace Tournaments::UserTournamentUtils;
    // This compares the format in the template with the new one, so it has to be asked before the
    // template changes.
    bool const dropsGroups = ShouldResetRoundGroups(Current, Game.RoundTemplate, isPrimary, config.Id);
    auto const isOver = [&](RoundGroupPtr const& group) { return PlayedGroups::IsOver(Game, *group); };
    if (HasFixedFormats(Current) || (dropsGroups && std::ranges::any_of(Game.GetGroups(), isOver)))
        return;
    // The rounds are reset before the new format is set, because the question about lost scores
    // also compares against the old template.
    ResetRounds(Game, dropsGroups, ShouldNotifyForScoreLoss(Current, Game.RoundTemplate, isPrimary, config.Id));
    SetRoundTemplateGameFormat(Current, isPrimary, config);
    // A side game that can't go with the new main format is replaced by none, so the two always
    // form an allowed pair.
    if (isPrimary && !Setup::FormatChoice::AllowsSide(config.Id, Game.RoundTemplate->SecondaryGame()))
        SetRoundTemplateGameFormatWithDefaultOptions(Current, /*isPrimary=*/false, GameFormat::NoSide);
}

// Puts a player on a numbered place of a group, from another group or from the pool. A player from
// the pool has no source group, so the origin is group 0 and order 0. If somebody holds the place,
// that player's id is passed along; for a free place it is 0.
void Hand::Place(size_t number, size_t group, int order) const
{
    auto const source = GroupOf(number);
    auto const& places = Group(group)->Players;
    auto const present = std::ranges::find(places, order, &PlayerRef::Order);
    GroupPlacing::Forget();
    GroupPlacing::PlacePlayer(Game, *Round,
        {.UserId = Ids[number],
            .GroupId = source ? source->Id() : 0,
            .Order = source ? source->GetPlayer(Ids[number]).Order : 0},
        {.UserId = present == places.end() ? 0 : present->UserId, .GroupId = Group(group)->Id(), .Order = order});
    // The teams are completed after the placement and before sending, so the others get both in
    // one state.
    GroupPlacing::EnsureTeams(Game, Round);
    Send();
}

// The same for a whole team, named by one of its players. The team in the way is the one with a
// member at the given order of the target group; without one, the team id is 0.
void Hand::PlaceTeamOf(size_t number, size_t group, int order) const
{
    auto const source = GroupOf(number);
    auto const teams = GroupPlacing::GetTeams(Game, *Group(group));
    auto const present = std::ranges::find_if(teams, [&](TeamPtr const& team) {
        return std::ranges::any_of(Game.GetPlayersByTeamId(team->Id),
            [&](PlayerPtr const& member) { return Group(group)->GetPlayer(member->UserId).Order == order; });
    });
    GroupPlacing::Forget();
    GroupPlacing::PlaceTeam(Game, *Round,
        {.GroupId = source ? source->Id() : 0,
            .TeamId = Player(number)->Team.Id,
            .Order = source ? source->GetPlayer(Ids[number]).Order : 0},
        {.GroupId = Group(group)->Id(), .TeamId = present == teams.end() ? 0 : (*present)->Id, .Order = order});
    Send();
}

// Gives a player a numbered place in the team of a partner. Whoever holds the place goes to the
// player's former team and order, or to no team if the player had none. With Join(2, 5, 2), player
// 2 becomes number two beside player 5, and the former number two takes over the place of player
// 2.
void Hand::Join(size_t number, size_t partner, int order) const
{
    // A copy, because adding the player to the new team changes the team stored with the player.
    auto const former = Player(number)->Team;
    int64_t const teamId = Player(partner)->Team.Id;
    auto const members = Game.GetPlayersByTeamId(teamId);
    auto const present =
        std::ranges::find_if(members, [&](PlayerPtr const& member) { return member->Team.Order == order; });
    // The present member leaves first, so the place is free when the player is added.
    if (present != members.end() && former.Id != 0)
        TeamUtils::AddPlayerToTeam(Game, former.Id, (*present)->UserId, former.Order);
    else if (present != members.end())
        TeamUtils::RemovePlayerFromTeam(Game, (*present)->UserId, /*retainEmptyTeam=*/true);
    TeamUtils::AddPlayerToTeam(Game, teamId, Ids[number], order);
    // The groups follow only after both players have their final teams.
    GroupPlacing::AlignGroupsWithTeams(Game);
}

// ---- In a Red-vs-Blue event

void Hand::Meet(size_t number, size_t group, int slot) const
{
    // The slot is passed as the order within the group. Slots run from 1 to 4 and each belongs to
    // one side, which the random edits check before they make the same call.
    RedVsBlue::MatchPlacing::PlacePlayer(Game, Round, Ids[number], {.GroupId = Group(group)->Id(), .Order = slot});
    Send();
}

// Asks for the current event on each call, so a step after a refresh doesn't work on an event kept
// from before. An event has to be open.
SuperGameEvent& Hand::Event() const { return *Events.CurrentSuperGameEvent(); }

// Side 0 takes the player off the side. After the first score a player who has a side keeps it,
// but one without a side may still be given one. The team changes are made without an event, so
// SendEvent has to follow.
void Hand::TakeSide(size_t number, int64_t side) const
{
    if (!Game.PlayedHoles.empty() && Event().GetPlayer(Ids[number])->SuperTeam.Id != 0)
        return; // Nobody changes sides once the event has scores.
    if (side != 0)
        TeamUtils::AddPlayerToTeam(Event(), side, Event().GetPlayer(Ids[number]), /*order=*/0, /*ignoreEvent=*/true);
    else
        TeamUtils::RemovePlayerFromTeam(Event(), Ids[number], /*retainEmptyTeam=*/true, /*ignoreEvent=*/true);
    SendEvent();
}

// The event is marked as edited before the forced refresh starts, so the refresh finds something
// to send. The refresh isn't awaited: it may still be running when the edit returns.
void Hand::SendEvent() const
{
    Events.MarkEdited();
    TaskUtils::Forget(Events.Refresh(/*forceSync=*/true));
}

// ---- The edits

namespace {

constexpr int64_t Red = RedVsBlue::RvBUtils::RedTeamId;
constexpr int64_t Blue = RedVsBlue::RvBUtils::BlueTeamId;

GameFormatConfig Default(int64_t format) { return GameFormatSettings::GetDefaultConfig(format); }

// Sets 50 percent outright, whatever the config had: 80 becomes 50, not 40. It works on a copy, so
// the config of the round or the template passed in stays as it is.
GameFormatConfig Halve(GameFormatConfig config)
{
    config.HandicapPercentage = 50;
    return config;
}

// A time of day, counted from midnight: At(11, 30) is 60 x 11 + 30 = 690 minutes.
TimeSpan At(int hour, int minute = 0) { return TimeSpan::FromMinutes(60 * hour + minute); }

// Each row has a description, the edit and the kinds of game it applies to; rows without kinds
// take the default of Edit. Players and groups are counted from 0, while orders, slots and holes
// count from 1. So Place(6, 1, 3) puts the seventh player on the third place of the second group.
// The edits rest on the game having these players and groups.
Edit const Edits[] = {
    {"looks on", [](Hand const&) {}, In::Any},
    {"plays Stableford", [](Hand const& my) { my.Choose(true, GameFormat::StablefordIndividual); }},
    {"plays skins", [](Hand const& my) { my.Choose(true, GameFormat::StrokePlaySkins); }},
    {"plays better ball", [](Hand const& my) { my.Choose(true, GameFormat::StrokePlayBetterBall); }},
    {"plays a scramble", [](Hand const& my) { my.Choose(true, GameFormat::StrokePlayScramble); }},
    {"plays singles", [](Hand const& my) { my.Choose(true, GameFormat::MatchPlayIndividual); }},
    {"plays four-balls", [](Hand const& my) { my.Choose(true, GameFormat::MatchPlayBetterBall); }},
    {"adds a side game",
        [](Hand const& my) {
            // The side games on offer depend on the main format. The last one is taken, so the
            // list must not be empty.
            auto const side = GameFormatSettings::GetAvailableSideGameFormats(my.Round->PrimaryGame());
            my.Choose(false, side.back());
        }},
    {"halves the handicaps",
        [](Hand const& my) {
            // Choose would bring back the default options, so the changed config is set directly,
            // without initialising it anew.
            my.Game.SetFormat(my.Round->Id(), true, Halve(my.Round->PrimaryConfig), /*init=*/false);
        }},
    {"plays elsewhere", [](Hand const& my) { CHECK(!my.Game.SetCourse(my.Round, my.Courses.at(0))); }, In::Any},
    {"plays a short course",
        [](Hand const& my) {
            // The course comes first, then the nine holes and the start at hole 1 are set on the
            // round that has the new course.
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
    {"keeps the game private", [](Hand const& my) { my.Game.SetIsPrivate(true); }, In::Round | In::Tournament},
    {"plays in the afternoon", [](Hand const& my) { GameTimeUtils::SetTimeForRound(my.Game, my.Round, At(14)); },
        In::Any},
    {"plays a week later",
        [](Hand const& my) { GameTimeUtils::SetDateForRound(my.Game, my.Round, my.Round->StartTime().AddDays(7)); },
        In::Any},
    {"leaves more time between the groups",
        [](Hand const& my) { GameTimeUtils::SetStartTimeIntervalForRound(my.Game, my.Round, 1200); }, In::Any},
    {"lets a group tee off later",
        [](Hand const& my) { GameTimeUtils::SetStartTimeForGroup(my.Game, my.Group(1), At(11, 30)); }, In::Any},
    {"lets the second group tee off first",
        [](Hand const& my) { GameTimeUtils::SetStartTimeForGroup(my.Game, my.Group(1), At(7)); }, In::Any},
    {"lets a group start on the 5th", [](Hand const& my) { my.Group(1)->SetStartHole(5); }, In::Any},
    {"adds a guest",
        [](Hand const& my) { Setup::GroupLayout::AddPlayer(my.Game, my.Round, my.Group(1), my.MakeGuest()); }},
    {"adds a group",
        [](Hand const& my) {
            // The guest goes into the group just returned, so the new group doesn't stay empty.
            auto const group = GroupUtils::AddGroupToRound(my.Game, my.Round, /*ignoreEvent=*/false);
            Setup::GroupLayout::AddPlayer(my.Game, my.Round, group, my.MakeGuest());
        }},
    {"removes a guest", [](Hand const& my) { my.Game.DeletePlayer(my.Ids[2]); }, In::Round | In::Tournament},
    {"removes another guest", [](Hand const& my) { my.Game.DeletePlayer(my.Ids[5]); }, In::Round | In::Tournament},
    {"replaces a guest",
        [](Hand const& my) {
            // The group is looked up before the player is deleted. Afterwards it could no longer
            // be found through the player.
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
    {"names a team", [](Hand const& my) { my.Game.GetTeamByUserId(my.Ids[0])->SetName("Team of " + my.Name); },
        In::Round | In::Teams},
    {"adds a contest",
        [](Hand const& my) {
            // The list is changed in place, without a setter, so the edit has to be sent by hand.
            my.Round->Contests.LongestDrive.push_back(12);
            my.Send();
        },
        In::Any},
    {"measures a drive",
        [](Hand const& my) {
            Setup::GameContestUtils::AddContestResult(
                my.Current, {my.Round->Id(), 12, my.Ids[2], ContestType::LongestDrive, 9000});
        }},
    {"enters a score", [](Hand const& my) { my.Enter(2, 1, 4); }, In::Any},
    {"enters another's score", [](Hand const& my) { my.Enter(3, 1, 5); }, In::Any},
    {"enters a late hole", [](Hand const& my) { my.Enter(2, 14, 6); }},
    {"ends the round of a group",
        [](Hand const& my) {
            // The same holds for the status, which is assigned directly.
            my.Group(0)->Status = RoundGroupStatus::Closed;
            my.Send();
        }},
    {"corrects a score", [](Hand const& my) { my.Enter(0, 2, 6); }, In::Any},
    {"corrects a score otherwise", [](Hand const& my) { my.Enter(0, 2, 7); }, In::Any},
    {"changes everybody's tees",
        [](Hand const& my) {
            // The players and the default tee of the round are changed together. The women's
            // default is read and passed back in, as both are set at once.
            auto const tee = my.Courses.at(18)->Scorecard->Teeboxes.back().Id;
            my.Game.TryChangeAllPlayerTeeboxes(Gender::male, my.Round->Id(), tee, /*isValidForHCPRound=*/true);
            my.Round->SetDefaultTeeboxId({tee, my.Round->DefaultTeeboxId().Women});
        },
        In::Any},
    {"plays on a simulator", [](Hand const& my) { my.Round->SetIsSimulator(true); }, In::Any},
    {"plays the tournament as Stableford",
        [](Hand const& my) { my.ChooseForAll(true, Default(GameFormat::StablefordIndividual)); }, In::Tournament},
    {"plays the tournament in pairs",
        [](Hand const& my) { my.ChooseForAll(true, Default(GameFormat::StrokePlayBetterBall)); }, In::Tournament},
    {"places a player", [](Hand const& my) { my.Place(6, 1, 3); }, In::Singles},
    {"places another player there", [](Hand const& my) { my.Place(7, 1, 3); }, In::Singles},
    {"places a player from the other group", [](Hand const& my) { my.Place(2, 1, 3); }, In::Singles},
    {"places a player for another", [](Hand const& my) { my.Place(6, 0, 3); }, In::Singles},
    {"sends a player back to the pool",
        [](Hand const& my) {
            Tournaments::GroupPlacing::MovePlayerBackToPool(
                my.Game, {.UserId = my.Ids[2], .GroupId = my.Group(0)->Id()});
        },
        In::Singles},
    {"makes a group",
        [](Hand const& my) {
            // The new group is the third one and so has index 2. This counts on two groups being
            // there before.
            GroupUtils::AddGroupToRound(my.Game, my.Round, /*ignoreEvent=*/false);
            my.Place(6, 2, 1);
        },
        In::Singles},
    {"dissolves a group",
        [](Hand const& my) {
            // The players keep their teams although their group goes. The start times of the
            // groups that are left are then worked out again.
            my.Game.DeleteGroup(my.Group(1), /*keepPlayersInTeam=*/true);
            GameTimeUtils::RecalculateStartTimesForGroups(my.Game, my.Round);
        },
        In::Tournament},
    {"invites a guest", [](Hand const& my) { my.Game.AddPlayerToPool(my.MakeGuest(), /*ignoreEvent=*/false); },
        In::Tournament},
    {"calls off the round", [](Hand const& my) { my.Game.DeleteRound(my.Round); }, In::Tournament},
    {"closes the round",
        [](Hand const& my) {
            // Only the field changes here, hence the explicit Send.
            my.Round->IsCompleted = true;
            my.Send();
        },
        In::Tournament},
    {"halves the handicaps of the tournament",
        [](Hand const& my) { my.ChooseForAll(true, Halve(my.Game.RoundTemplate->PrimaryConfig)); }, In::Tournament},
    {"adds a side game to the tournament",
        [](Hand const& my) {
            // The side game is chosen by the main format in the template, not by that of a single
            // round, since it goes to all of them.
            my.ChooseForAll(false,
                Default(GameFormatSettings::GetAvailableSideGameFormats(my.Game.RoundTemplate->PrimaryGame()).back()));
        },
        In::Tournament},
    {"describes the tournament", [](Hand const& my) { my.Game.SetDescription("By " + my.Name); }, In::Tournament},
    {"limits the field", [](Hand const& my) { my.Game.SetPlayerLimit(9); }, In::Tournament},
    {"adds a round", [](Hand const& my) { my.AddRound(2); }, In::Tournament},
    {"adds a round before the others", [](Hand const& my) { my.AddRound(-1); }, In::Tournament},
    {"calls off the last round",
        [](Hand const& my) { TaskUtils::Forget(GameManager::DeleteRound(my.Game.Rounds.back()->Id())); },
        In::Tournament},
    {"plays the last round first",
        [](Hand const& my) {
            // The three days count from the hand's round, so the last round comes to lie before
            // that one and the order of the rounds changes.
            GameTimeUtils::SetDateForRound(my.Game, my.Game.Rounds.back(), my.Round->StartTime().AddDays(-3));
        },
        In::Tournament},
    {"plays the last round elsewhere",
        [](Hand const& my) { CHECK(!my.Game.SetCourse(my.Game.Rounds.back(), my.Courses.at(0))); }, In::Tournament},
    {"empties all groups", [](Hand const& my) { TaskUtils::Forget(GameManager::RemoveAllGroups(my.Round)); },
        In::Tournament},
    {"plays in groups of three", [](Hand const& my) { my.Round->SetGroupSize(3); }, In::Singles},
    {"sets a player's handicap",
        [](Hand const& my) { TaskUtils::Forget(GameManager::RefreshHandicap(my.Current, my.Ids[2], "22.2")); },
        In::Tournament},
    {"refreshes all handicaps", [](Hand const& my) { TaskUtils::Forget(GameManager::RefreshHandicaps(my.Current)); },
        In::Tournament},
    {"plays the tournament in scrambles of two",
        [](Hand const& my) { my.ChooseForAll(true, Default(GameFormat::StrokePlayScramble2Man)); }, In::Teams},
    {"plays the tournament in teams of four",
        [](Hand const& my) { my.ChooseForAll(true, Default(GameFormat::StrokePlayBestBall)); }, In::Teams},
    {"finds a team for somebody", [](Hand const& my) { my.Join(8, 2, 2); }, In::Teams},
    {"finds a team for somebody else", [](Hand const& my) { my.Join(6, 2, 2); }, In::Teams},
    {"swaps players of two teams", [](Hand const& my) { my.Join(1, 2, 1); }, In::Teams},
    {"swaps players across groups", [](Hand const& my) { my.Join(2, 5, 2); }, In::Teams},
    {"takes a player out of the team",
        [](Hand const& my) {
            // The team stays even if it is empty now. The groups are then aligned, so that they
            // match the changed teams.
            TeamUtils::RemovePlayerFromTeam(my.Game, my.Ids[2], /*retainEmptyTeam=*/true);
            GroupPlacing::AlignGroupsWithTeams(my.Game);
        },
        In::Teams},
    {"dissolves a team",
        [](Hand const& my) {
            // A player without a team has the team id 0, and null is passed in place of a lookup
            // that has nothing to find.
            my.Game.DeleteTeam(
                my.Player(2)->Team.Id ? my.Game.GetTeamByUserId(my.Ids[2]) : nullptr, /*ignoreEvent=*/false);
            GroupPlacing::AlignGroupsWithTeams(my.Game);
        },
        In::Teams},
    {"makes a team",
        [](Hand const& my) {
            auto const team = my.Game.AddTeam(nullptr, my.Game.RoundTemplate, /*isMultiroundTeam=*/true);
            TeamUtils::AddPlayerToTeam(my.Game, team->Id, my.Ids[8], 1);
        },
        In::Teams},
    {"dissolves all teams", [](Hand const&) { TaskUtils::Forget(GameManager::RemoveAllTeams()); }, In::Teams},
    {"places a team", [](Hand const& my) { my.PlaceTeamOf(6, 1, 3); }, In::Teams},
    {"places another team there", [](Hand const& my) { my.PlaceTeamOf(2, 1, 3); }, In::Teams},
    {"places a team for another", [](Hand const& my) { my.PlaceTeamOf(6, 0, 3); }, In::Teams},
    {"swaps teams across groups", [](Hand const& my) { my.PlaceTeamOf(2, 1, 1); }, In::Teams},
    {"sends a team back to the pool",
        [](Hand const& my) {
            // The group and the team are both found through player 2, who must therefore be placed
            // in a group.
            GroupPlacing::MoveTeamBackToPool(
                my.Game, {.GroupId = my.GroupOf(2)->Id(), .TeamId = my.Player(2)->Team.Id});
            my.Send();
        },
        In::Teams},
    {"sets a match", [](Hand const& my) { my.Meet(6, 1, 3); }, In::Match},
    {"sets another match there", [](Hand const& my) { my.Meet(2, 1, 3); }, In::Match},
    {"finds an opponent", [](Hand const& my) { my.Meet(7, 1, 4); }, In::Match},
    {"replaces an opponent", [](Hand const& my) { my.Meet(7, 0, 2); }, In::Match},
    {"swaps opponents", [](Hand const& my) { my.Meet(1, 0, 4); }, In::Match},
    {"swaps across matches", [](Hand const& my) { my.Meet(1, 1, 2); }, In::Match},
    {"sends somebody back to the pool",
        [](Hand const& my) { RedVsBlue::MatchPlacing::MoveBackToPool(my.Game, *my.Round, my.Ids[2]); }, In::Match},
    {"dissolves the matches of a group",
        [](Hand const& my) {
            // Unlike in a tournament, the teams within the match aren't kept when the group goes.
            my.Game.DeleteGroup(my.Group(1), /*keepPlayersInTeam=*/false);
            GameTimeUtils::RecalculateStartTimesForGroups(my.Game, my.Round);
        },
        In::Match},
    {"plays four-balls in the round",
        [](Hand const& my) {
            // The groups and teams of the singles go before the format changes, because pairs are
            // made up differently.
            my.Game.DeleteGroups(nullptr, true);
            my.Game.DeleteTeams(true);
            my.Choose(true, GameFormat::MatchPlayBetterBall);
        },
        In::Match},
    {"halves the handicaps of the matches",
        [](Hand const& my) { Setup::FormatChoice::Apply(my.Game, *my.Round, true, Halve(my.Round->PrimaryConfig)); },
        In::Match},
    {"dissolves all matches", [](Hand const&) { TaskUtils::Forget(GameManager::RemoveAllTeamsAndGroups()); },
        In::Match},
    {"names the event",
        [](Hand const& my) {
            my.Event().SetName("Cup of " + my.Name);
            my.SendEvent();
        },
        In::Match},
    {"describes the event",
        [](Hand const& my) {
            my.Event().SetDescription("By " + my.Name);
            my.SendEvent();
        },
        In::Match},
    {"keeps the event private",
        [](Hand const& my) {
            // As with the other changes to the event, the setter alone isn't enough and SendEvent
            // passes it on.
            my.Event().SetIsPrivate(true);
            my.SendEvent();
        },
        In::Match},
    {"names a side",
        [](Hand const& my) {
            my.Event().GetTeamById(Red)->SetName("Side of " + my.Name);
            my.SendEvent();
        },
        In::Match},
    {"finds a side for a player", [](Hand const& my) { my.TakeSide(8, Red); }, In::Match},
    {"finds the other side for the player", [](Hand const& my) { my.TakeSide(8, Blue); }, In::Match},
    {"lets a player change sides", [](Hand const& my) { my.TakeSide(2, Blue); }, In::Match},
    {"lets a player without a match change sides", [](Hand const& my) { my.TakeSide(6, Blue); }, In::Match},
    {"takes a player off the side", [](Hand const& my) { my.TakeSide(2, 0); }, In::Match},
    {"invites somebody to the event",
        [](Hand const& my) {
            // The guest joins the event without a side, so null is passed for the team.
            my.Event().AddPlayer(my.MakeGuest(), nullptr, true);
            my.SendEvent();
        },
        In::Match},
    {"removes a player from the event", [](Hand const& my) { my.Event().DeletePlayer(my.Ids[2]); }, In::Match},
    {"removes a player without a match from the event", [](Hand const& my) { my.Event().DeletePlayer(my.Ids[7]); },
        In::Match},
    {"sets a handicap for the event",
        [](Hand const& my) {
            TaskUtils::Forget(my.Events.RefreshHandicap(my.Events.CurrentSuperGameEvent(), my.Ids[2], "22.2"));
        },
        In::Match},
    {"refreshes the handicaps of the event",
        [](Hand const& my) { TaskUtils::Forget(my.Events.RefreshHandicaps(my.Events.CurrentSuperGameEvent())); },
        In::Match},
};

}

// The view refers to the static table, so it stays valid for the whole run and keeps the order of
// the rows.
std::span<Edit const> AllEdits() { return Edits; }

// ---- Any edit

namespace {

using Pick = std::function<size_t(size_t)>;

// The pick function gets the size and has to return an index below it, so the list must not be
// empty. The result refers into the list: whoever passes a temporary has to copy the element
// within the same statement, as EditRound does with the offered formats.
template<typename List>
auto const& PickFrom(List const& list, Pick const& pick)
{
    return list[pick(list.size())];
}

// A group that may still be changed, or null.
RoundGroupPtr PickGroup(GameEvent const& game, EventRoundPtr const& round, Pick const& pick)
{
    // The groups that are over are struck from a copy of the list. Nothing is picked if none is
    // left.
    auto groups = game.GetGroups(round->Id());
    std::erase_if(groups, [&](RoundGroupPtr const& group) { return PlayedGroups::IsOver(game, *group); });
    return groups.empty() ? nullptr : PickFrom(groups, pick);
}

// Edits the groups of a tournament round or of a match round. Of eight rolls, 0 adds a group, 1
// dissolves one, 2 sends a player or team back to the pool, and the others place somebody. Without
// a group that may still be changed, one is added whatever the roll.
std::string EditGroups(Hand const& my, Pick const& pick)
{
    auto const group = PickGroup(my.Game, my.Round, pick);
    auto const roll = pick(8);
    if (!group || roll == 0) {
        GroupUtils::AddGroupToRound(my.Game, my.Round, /*ignoreEvent=*/false);
        return "adds a group";
    }
    // The name is put together before the group may be deleted below. The round's id is added
    // because groups of different rounds can have the same name.
    auto const name = fmt::format("{}/{}", group->Name(), my.Round->Id());
    if (roll == 1) {
        // A parent id other than 0 marks a round of a Red-vs-Blue event, where the teams go with
        // the group. In a tournament they stay.
        my.Game.DeleteGroup(group, /*keepPlayersInTeam=*/my.Game.Parent.Id == 0);
        GameTimeUtils::RecalculateStartTimesForGroups(my.Game, my.Round);
        return "dissolves " + name;
    }
    bool const isOfTeams = GameFormatSettings::IsTeamGame({my.Round->PrimaryGame(), my.Round->SecondaryGame()});
    if (my.Game.Parent.Id != 0) {
        auto const player = my.Game.GetPlayer(PickFrom(my.Ids, pick));
        // pick(4) gives 0 to 3, and slots count from 1.
        int const slot = 1 + int(pick(4));
        if (roll == 2) {
            RedVsBlue::MatchPlacing::MoveBackToPool(my.Game, *my.Round, player->UserId);
            return player->LastName + " goes back to the pool";
        }
        // A slot belongs to one side. If it isn't the player's side, the draw leads to no edit.
        if (RedVsBlue::MatchPlacing::GetSide(*my.Round, slot) != player->SuperTeam.Id)
            return "";
        RedVsBlue::MatchPlacing::PlacePlayer(
            my.Game, my.Round, player->UserId, {.GroupId = group->Id(), .Order = slot});
        return fmt::format("{} takes slot {} of {}", player->LastName, slot, name);
    }
    if (isOfTeams) {
        auto teams = my.Game.GetTeams();
        // Empty teams are left out, since there would be nobody to place.
        std::erase_if(teams, [&](TeamPtr const& team) { return !TeamUtils::HasPlayers(my.Game, team->Id); });
        if (teams.empty())
            return "";
        auto const team = PickFrom(teams, pick);
        auto const present = GroupPlacing::GetTeams(my.Game, *group);
        // The team's group in this round, or null if the team is in the pool. A team whose group
        // is over stays where it is.
        auto const sources = TeamUtils::GetTeamGroupsByRoundId(my.Game, team->Id, my.Round->Id(), false);
        auto const source = sources.empty() ? nullptr : sources.front();
        if (source && PlayedGroups::IsOver(my.Game, *source))
            return "";
        // Gives the lowest order that a member of the team has in the group, or 0 if no member is
        // there. A team on the places 3 and 4 gives 3. INT_MAX only marks that nobody has been
        // found yet.
        auto const orderOf = [&](RoundGroup const& where, int64_t teamId) {
            int first = INT_MAX;
            for (auto const& player : my.Game.GetPlayersByTeamId(teamId))
                first =
                    where.HasPlayer(player->UserId) ? std::min(first, where.GetPlayer(player->UserId).Order) : first;
            return first == INT_MAX ? 0 : first;
        };
        GroupPlacementData const from{
            .GroupId = source ? source->Id() : 0, .TeamId = team->Id, .Order = source ? orderOf(*source, team->Id) : 0};
        if (roll == 2 && source) {
            GroupPlacing::MoveTeamBackToPool(my.Game, from);
            my.Send();
            return team->Name() + " goes back to the pool";
        }
        // One slot if a single team fills the group, otherwise two. Teams of two in a group of
        // four give two slots, teams of four give one.
        size_t const slots =
            my.Round->MaxTeams() == 1 || my.Round->MaxPlayersInTeam() >= my.Round->MaxPlayersInGroup() ? 1 : 2;
        auto const slot = pick(slots);
        // A slot beyond the teams that are present is a free one and gives null.
        auto const other = slot < present.size() ? present[slot] : nullptr;
        // A team can't take its own place, and moving it to a free place of the group it is
        // already in would change nothing.
        if (other == team || (source == group && !other))
            return "";
        GroupPlacing::PlaceTeam(my.Game, *my.Round, from,
            {.GroupId = group->Id(), .TeamId = other ? other->Id : 0, .Order = other ? orderOf(*group, other->Id) : 0});
        my.Send();
        return fmt::format("{} takes the place of {} in {}", team->Name(), other ? other->Name() : "nobody", name);
    }
    auto const player = my.Game.GetPlayer(PickFrom(my.Ids, pick));
    auto const source = my.Game.GetGroupByUserId(my.Round->Id(), player->UserId);
    if (source && PlayedGroups::IsOver(my.Game, *source))
        return "";
    // The order runs from 1 to the largest group size of the round.
    int const order = 1 + int(pick(size_t(my.Round->MaxPlayersInGroup())));
    auto const& places = group->GetPlayers();
    // Whoever has this order is passed along as the one to give way. If it is the player, there is
    // nothing to do.
    auto const present = std::ranges::find(places, order, &PlayerRef::Order);
    if (present != places.end() && present->UserId == player->UserId)
        return "";
    if (roll == 2 && source) {
        GroupPlacing::MovePlayerBackToPool(my.Game, {.UserId = player->UserId, .GroupId = source->Id()});
        return player->LastName + " goes back to the pool";
    }
    GroupPlacing::PlacePlayer(my.Game, *my.Round,
        {.UserId = player->UserId,
            .GroupId = source ? source->Id() : 0,
            .Order = source ? source->GetPlayer(player->UserId).Order : 0},
        {.UserId = present == places.end() ? 0 : present->UserId, .GroupId = group->Id(), .Order = order});
    // As in Hand::Place, the teams are completed before the change is sent.
    GroupPlacing::EnsureTeams(my.Game, my.Round);
    my.Send();
    return fmt::format("{} takes place {} of {}", player->LastName, order, name);
}

// Edits the teams of a tournament. Of ten rolls, 0 adds a team, 1 dissolves one, 2 takes a player
// out, and the others give a player a place in a team. Without any team, one is added first.
std::string EditTeams(Hand const& my, Pick const& pick)
{
    auto const teams = my.Game.GetTeams();
    auto const roll = pick(10);
    if (teams.empty() || roll == 0) {
        my.Game.AddTeam(nullptr, my.Game.RoundTemplate, /*isMultiroundTeam=*/true);
        return "adds a team";
    }
    auto const team = PickFrom(teams, pick);
    auto const player = my.Game.GetPlayer(PickFrom(my.Ids, pick));
    int const order = 1 + int(pick(size_t(my.Game.RoundTemplate->MaxPlayersInMultiroundTeam())));
    std::string done;
    if (roll == 1) {
        my.Game.DeleteTeam(team, /*ignoreEvent=*/false);
        done = "dissolves " + team->Name();
    } else if (roll == 2) {
        TeamUtils::RemovePlayerFromTeam(my.Game, player->UserId, /*retainEmptyTeam=*/true);
        // The team itself stays, even if this was its last player.
        done = player->LastName + " is in no team";
    } else if (player->Team.Id != team->Id) {
        // Copied before anything moves, as the displaced member may need this team and order.
        auto const former = player->Team;
        auto const members = my.Game.GetPlayersByTeamId(team->Id);
        auto const present = std::ranges::find(members, order, [](auto const& member) { return member->Team.Order; });
        // The same exchange as in Hand::Join, with one more case: if nobody has the drawn order
        // but the team already has its full number, the player isn't added.
        if (present != members.end() && former.Id != 0)
            TeamUtils::AddPlayerToTeam(my.Game, former.Id, (*present)->UserId, former.Order);
        else if (present != members.end())
            TeamUtils::RemovePlayerFromTeam(my.Game, (*present)->UserId, /*retainEmptyTeam=*/true);
        else if (std::ssize(members) >= my.Game.RoundTemplate->MaxPlayersInMultiroundTeam())
            return "";
        TeamUtils::AddPlayerToTeam(my.Game, team->Id, player->UserId, order);
        done = fmt::format("{} is number {} of {}", player->LastName, order, team->Name());
    }
    // This runs after each of the changes above. A player who is in the drawn team already leads
    // here too, with an empty description.
    GroupPlacing::AlignGroupsWithTeams(my.Game);
    return done;
}

// Draws one of 40 rolls for a tournament. The low ones change the format, the field or the rounds.
// All others go to the last line, also those whose condition isn't met: roll 9 with four rounds,
// or roll 14 in a singles tournament.
std::string EditTournament(Hand const& my, Pick const& pick)
{
    bool const isOfTeams =
        GameFormatSettings::IsTeamGame({my.Game.RoundTemplate->PrimaryGame(), my.Game.RoundTemplate->SecondaryGame()});
    auto const roll = pick(40);
    if (roll < 3) {
        constexpr int64_t FormatIds[] = {GameFormat::StrokePlayIndividual, GameFormat::StablefordIndividual,
            GameFormat::StrokePlayBetterBall, GameFormat::StrokePlayScramble2Man, GameFormat::StrokePlayBestBall,
            GameFormat::StablefordBetterBall};
        int64_t const id = FormatIds[pick(std::size(FormatIds))];
        my.ChooseForAll(true, Default(id));
        return fmt::format("plays format {}", id);
    }
    if (roll < 6) {
        my.Game.AddPlayerToPool(my.MakeGuest(), /*ignoreEvent=*/false);
        return "invites a guest";
    }
    if (roll < 9) {
        auto const player = my.Game.GetPlayer(PickFrom(my.Ids, pick));
        my.Game.DeletePlayer(player->UserId);
        return "removes " + player->LastName;
    }
    if (roll == 9 && my.Game.Rounds.size() < 4) {
        // pick(5) - 1 gives -1 to 3, so a round can come before the first one, on the same day or
        // up to three days later.
        my.AddRound(int(pick(5)) - 1);
        return "adds a round";
    }
    if (roll == 10) {
        my.Game.DeleteRound(my.Round);
        return "calls off a round";
    }
    if (roll == 11) {
        CHECK(!my.Game.SetCourse(my.Round, my.Courses.at(pick(2) ? 0 : 18)));
        return "plays elsewhere";
    }
    if (roll == 12) {
        // The shift runs from two days earlier to two days later; 0 sets the same day again.
        GameTimeUtils::SetDateForRound(my.Game, my.Round, my.Round->StartTime().AddDays(int(pick(5)) - 2));
        return "plays another day";
    }
    if (roll == 13) {
        TaskUtils::Forget(GameManager::RemoveAllGroups(my.Round));
        return "empties all groups";
    }
    if (roll == 14 && isOfTeams) {
        TaskUtils::Forget(GameManager::RemoveAllTeams());
        return "dissolves all teams";
    }
    // In a team tournament the rolls up to 26 that are left edit teams, and 27 to 39 edit groups.
    // In singles all of them edit groups.
    return isOfTeams && roll < 27 ? EditTeams(my, pick) : EditGroups(my, pick);
}

// Draws one of 40 rolls for a round of a Red-vs-Blue event: the format, the players of the event,
// the sides, all matches at once, or, from 14 on, a single group.
std::string EditMatches(Hand const& my, Pick const& pick)
{
    auto const roll = pick(40);
    if (roll < 3) {
        constexpr int64_t FormatIds[] = {
            GameFormat::MatchPlayIndividual, GameFormat::MatchPlayBetterBall, GameFormat::MatchPlayFoursome};
        int64_t const id = FormatIds[pick(std::size(FormatIds))];
        bool const isSingles = id == GameFormat::MatchPlayIndividual;
        // The format stays as it is once the round has a score.
        if (!my.Game.PlayedHoles.empty())
            return "";
        // Groups and teams are dropped only on a change between singles and pairs. From four-balls
        // to foursomes the pairs can stay.
        if (isSingles != RedVsBlue::MatchPlacing::IsSingles(*my.Round)) {
            my.Game.DeleteGroups(nullptr, true);
            my.Game.DeleteTeams(true);
        }
        Setup::FormatChoice::Apply(my.Game, *my.Round, true, Default(id));
        return fmt::format("plays format {}", id);
    }
    // Without an open event the guest can't be invited. The roll then goes on to the check for
    // players below.
    if (roll < 5 && my.Event().Id() != 0) {
        my.Event().AddPlayer(my.MakeGuest(), nullptr, true);
        my.SendEvent();
        return "invites a guest to the event";
    }
    auto const players = my.Event().GetPlayers();
    if (players.empty())
        return ""; // The event isn't open.
    auto const player = PickFrom(players, pick);
    if (roll < 7) {
        my.Event().DeletePlayer(player->UserId);
        return "removes from the event " + player->LastName;
    }
    if (roll < 13) {
        // The rule of Hand::TakeSide: after the first score only players without a side can be
        // given one.
        if (!my.Game.PlayedHoles.empty() && player->SuperTeam.Id != 0)
            return "";
        // The number serves as the id of the side, and 0 stands for none.
        auto const side = int64_t(pick(3));
        if (side != 0)
            TeamUtils::AddPlayerToTeam(my.Event(), side, player, /*order=*/0, /*ignoreEvent=*/true);
        else
            TeamUtils::RemovePlayerFromTeam(my.Event(), player->UserId, /*retainEmptyTeam=*/true, true);
        my.SendEvent();
        return fmt::format("{} joins side {}", player->LastName, side);
    }
    if (roll == 13) {
        TaskUtils::Forget(GameManager::RemoveAllTeamsAndGroups());
        return "dissolves all matches";
    }
    return EditGroups(my, pick);
}

// Gives a group size that the formats of the round allow. Pair formats have just two sizes to
// choose from. Otherwise each size from the least to the largest can come up, and the 1 added in
// the pick includes the largest: from 2 to 4, pick(3) gives 0 to 2. For teams, the least is also
// no smaller than one team needs.
int PickGroupSize(EventRound const& round, Pick const& pick)
{
    using namespace GameFormatSettings;
    auto const formats = {round.PrimaryGame(), round.SecondaryGame()};
    if (IsPairFormat(formats))
        return pick(2) ? MIN_GROUP_SIZE_PAIR_FORMAT : MAX_GROUP_SIZE_PAIR_FORMAT;
    int const least =
        IsTeamGame(formats) ? std::max(MIN_GROUP_SIZE_TEAM_FORMAT, round.MinPlayersInTeam()) : MIN_GROUP_SIZE;
    return least + int(pick(size_t(MAX_GROUP_SIZE - least + 1)));
}

// Edits an ordinary round. Of 40 rolls, 0 to 2 add a group, 3 to 6 each make one change to a group
// or the round, 7 to 17 add a player, 18 to 20 remove one, and the rest move one. A round without
// groups gets one first.
std::string EditRound(Hand const& my, Pick const& pick)
{
    auto const roll = pick(40);
    auto const groups = my.Game.GetGroups(my.Round->Id());
    if (groups.empty() || roll < 3) {
        GroupUtils::AddGroupToRound(my.Game, my.Round, /*ignoreEvent=*/false);
        return "adds a group";
    }
    auto const group = PickFrom(groups, pick);
    if (roll == 3) {
        // The last group is emptied but kept, so the round isn't left without any.
        my.Game.DeleteGroupAndPlayers(group, /*retainEmptyGroup=*/groups.size() < 2);
        return "removes " + group->Name();
    }
    if (roll == 4) {
        group->Status = RoundGroupStatus::Closed;
        // The status is assigned directly, so it has to be sent.
        my.Send();
        return "ends " + group->Name();
    }
    if (roll == 5) {
        my.Round->SetGroupSize(PickGroupSize(*my.Round, pick));
        return fmt::format("plays in groups of {}", my.Round->GroupSize());
    }
    if (roll == 6) {
        // The offered formats are a temporary list, and the id is copied out of it at once.
        int64_t const id = PickFrom(Setup::FormatChoice::GetOffered(my.Current, my.Round, /*isPrimary=*/true), pick);
        my.Choose(true, id);
        return fmt::format("plays format {}", id);
    }
    if (roll < 18) {
        // Looks for the first friend who isn't in the game yet. If there is none, or on one pick
        // in three, a guest is made instead; the friend is thus only read when one was found.
        auto const absent = std::ranges::find_if(my.Friends, [&](int64_t id) { return !my.Game.HasPlayer(id); });
        auto const player =
            absent == my.Friends.end() || pick(3) == 0 ? my.MakeGuest() : GameFixture::MakePlayer(*absent);
        // AddPlayer can refuse, for which an empty text is returned.
        bool const isAdded = Setup::GroupLayout::AddPlayer(my.Game, my.Round, group, player);
        return isAdded ? fmt::format("adds {} to {}", player->LastName, group->Name()) : "";
    }
    auto const player = my.Game.GetPlayer(PickFrom(my.Ids, pick));
    if (roll < 21) {
        my.Game.DeletePlayer(player->UserId);
        return "removes " + player->LastName;
    }
    std::vector<GroupPlacementData> targets;
    // Collects each slot of the group, taken or free, so the draw can lead to an exchange as well
    // as to a move.
    for (auto const& section : GetSections(my.Game, *my.Round, *group)) {
        for (auto const& slot : section.Slots)
            targets.push_back({.UserId = slot.Player.UserId,
                .GroupId = group->Id(),
                .TeamId = section.Team ? section.Team->Id : 0,
                .Order = slot.Order});
    }
    auto const target = PickFrom(targets, pick);
    // A target that the player holds already is skipped before the move is tried, and a refused
    // move counts as no edit.
    if (target.UserId == player->UserId || !Setup::GroupLayout::MovePlayer(my.Game, my.Round, player->UserId, target))
        return "";
    return fmt::format("moves {} to place {} of {}", player->LastName, target.Order, group->Name());
}

}

// Makes one random edit to whatever game the hand has open. The kind of game decides which editor
// gets it, and the rounds, players and steps all come from the pick function.
std::string EditAnything(Hand const& hand, Pick const& pick)
{
    std::vector<int64_t> ids;
    // Only players who are still in count, so the picks below don't fall on one who has left.
    for (auto const& player : PlayedGroups::StillIn(hand.Game.GetPlayers()))
        ids.push_back(player->UserId);
    // With three or more, the removal of one player leaves at least two.
    if (ids.size() < 3)
        return "";
    // A new hand with the present players, because the list of the given one may be out of date.
    // Its round is chosen below.
    Hand my{.Current = hand.Current,
        .Ids = ids,
        .Courses = hand.Courses,
        .Name = hand.Name,
        .Events = hand.Events,
        .Friends = hand.Friends,
        .Round = nullptr};
    // Adding a round needs no round of the hand, so this works while that is still null.
    if (my.Game.Rounds.empty()) {
        my.AddRound(0);
        return "adds a first round";
    }
    // The pick is made from a copy of the list of rounds, apart from the game that the edit goes
    // on to change.
    std::vector<EventRoundPtr> rounds(my.Game.Rounds.begin(), my.Game.Rounds.end());
    my.Round = PickFrom(rounds, pick);
    // The parent is asked first, so a round of an event goes to the matches in any case. After
    // that a template marks a tournament, and a game with neither is an ordinary round.
    if (my.Game.Parent.Id != 0)
        return EditMatches(my, pick);
    return my.Game.RoundTemplate ? EditTournament(my, pick) : EditRound(my, pick);
}

}
