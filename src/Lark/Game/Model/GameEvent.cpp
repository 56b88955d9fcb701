#include "Lark/Game/Model/GameEvent.h"

#include <algorithm>
#include <climits>
#include <unordered_map>
#include <unordered_set>

#include "Core/CollectionExtensions.h"
#include "Core/IdExtensions.h"
#include "Core/MemberTable.h"
#include "Device/IdGenerator.h"
#include "Lark/Game/Model/Operations/GameInvariants.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/Game/Model/Operations/GroupUtils.h"
#include "Lark/Game/Model/Operations/GuestIds.h"
#include "Lark/Game/Model/Operations/NineHoles.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Operations/TeamUtils.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"

namespace Lark::Game {

using Handicaps::WHSRoundStatus;

namespace {

enum class Keep { Listed, Unlisted };

std::vector<PlayerPtr> SelectPlayers(
    std::vector<PlayerPtr> players, std::unordered_set<int64_t> const& userIds, Keep keep)
{
    std::erase_if(
        players, [&](PlayerPtr const& player) { return userIds.contains(player->UserId) != (keep == Keep::Listed); });
    return players;
}

std::unordered_set<int64_t> GetUserIds(std::vector<RoundGroupPtr> const& groups, bool includeDeleted = false)
{
    std::unordered_set<int64_t> userIds;
    for (auto const& group : groups) {
        for (auto const& entry : group->GetPlayers(includeDeleted))
            userIds.insert(entry.UserId);
    }
    return userIds;
}

// For when the player comes back. The other groups where they have been still have a former one.
void KeepHandicap(GameEvent const& game, RoundGroup const& last, int64_t userId)
{
    auto const entry = last.GetPlayer(userId);
    for (auto const& group : game.GetGroups(last.RoundId(), /*includeDeleted=*/true)) {
        for (auto& other : group->Players.WithRemoved()) {
            if (other.UserId == userId) {
                other.Hcp = entry.Hcp;
                other.TeeboxId = entry.TeeboxId;
            }
        }
    }
}

}

GameEvent::GameEvent(int64_t id, std::string name, int64_t creatorId, std::string slopeRule, DateTime startTime)
    : EventBase(id, std::move(name), creatorId, std::move(slopeRule), startTime)
{
}

GameEventType GameEvent::GetGameEventType() const
{
    if (TournamentUtils::IsRvBTournament(Parent.TournamentType) || TournamentUtils::IsRvBTournament(TournamentType))
        return GameEventType::RedsVsBlue;
    if (TournamentUtils::IsBusinessTournament(TournamentType))
        return GameEventType::Organization;
    return TournamentUtils::IsUserTournament(TournamentType) ? GameEventType::UserTournament : GameEventType::Single;
}

bool GameEvent::HasNegativeIds() const
{
    return Id() < 0 || IdExtensions::HasNegativeIds(Rounds.WithRemoved())
        || UIdExtensions::HasNegativeIds(Players.WithRemoved()) || HoleScoreExtensions::HasNegativeUserIds(PlayedHoles)
        || IdExtensions::HasNegativeIds(Groups.WithRemoved()) || IdExtensions::HasNegativeIds(Teams.WithRemoved());
}

void GameEvent::EnsureEvents()
{
    auto const watchAll = [this](auto const& list) {
        for (auto const& item : list.WithRemoved())
            Watch(*item);
    };
    watchAll(Rounds);
    watchAll(Groups);
    watchAll(Teams);
    watchAll(Players);
    if (RoundTemplate)
        Watch(*RoundTemplate);
}

void GameEvent::TakeOver(GameEvent&& other)
{
    PassOnGuestIds(*this, other);
    other.PropertyChanged = std::move(PropertyChanged);
    *this = std::move(other);
    UnwatchAll();
    EnsureEvents();
}

// ---- Players ----

bool GameEvent::HasPlayers() const { return !Players.empty(); }

bool GameEvent::HasPlayers(int64_t roundId) const { return !GetPlayersByRoundId(roundId).empty(); }

std::vector<PlayerPtr> GameEvent::GetPlayersByRoundId(int64_t roundId, bool includeDeleted) const
{
    return SelectPlayers(GetPlayers(includeDeleted), GetUserIds(GetGroups(roundId)), Keep::Listed);
}

bool GameEvent::HasPlayerInRound(int64_t userId, int64_t roundId, bool includeDeleted) const
{
    return UIdExtensions::HasUser(GetPlayersByRoundId(roundId, includeDeleted), userId);
}

std::vector<PlayerPtr> GameEvent::GetUnassignedPlayersByRoundId(int64_t roundId, bool includeDeleted) const
{
    return SelectPlayers(
        PlayedGroups::StillIn(GetPlayers(includeDeleted)), GetUserIds(GetGroups(roundId)), Keep::Unlisted);
}

std::vector<PlayerPtr> GameEvent::GetPlayersByGroupId(int64_t groupId, bool includeDeleted) const
{
    auto const group = GetGroupById(groupId);
    if (!group)
        return {};
    return SelectPlayers(GetPlayers(includeDeleted), GetUserIds({group}, includeDeleted), Keep::Listed);
}

std::vector<PlayerPtr> GameEvent::GetPlayersByTeamId(int64_t teamId, bool includeDeleted) const
{
    std::vector<PlayerPtr> players;
    for (auto const& player : Players.WithRemoved()) {
        if (player->Team.Id == teamId && (includeDeleted || !player->IsDeleted()))
            players.push_back(player);
    }
    return players;
}

std::vector<PlayerPtr> GameEvent::GetPlayersWithoutTeam(bool includeDeleted) const
{
    auto players = PlayedGroups::StillIn(GetPlayers(includeDeleted));
    std::erase_if(players, [this](PlayerPtr const& player) { return GetTeamById(player->Team.Id) != nullptr; });
    return players;
}

std::optional<TeamPtr> GameEvent::FindPlace(
    EventRound const& round, int64_t userId, RoundGroup const& group, TeamPtr const& team, bool addToNewTeam) const
{
    auto const* const primary = round.GetGameFormat(/*primary=*/true);
    auto const* const side = round.GetGameFormat(/*primary=*/false);
    int maxTeamSize = primary ? primary->GetMaxTeamSize(side) : INT_MAX;
    int const maxTeams = primary ? primary->GetMaxTeams(side) : 1;
    auto const isForTeams = [](auto const* format) { return format && (format->TeamGame || format->MatchPlayFormat); };

    // The player has left by then, and a team that nobody else was in is gone.
    auto const player = GetPlayer(userId);
    auto const sizeOf = [&](TeamPtr const& team) {
        bool const isMember = player && player->Team.Id == team->Id;
        return int(GetPlayersByTeamId(team->Id).size()) - isMember;
    };
    // Teams hold for all rounds. Those in which the player or the team plays too have their say.
    auto const limitBy = [&](int64_t roundId, int& limit) {
        auto const other = roundId == round.Id() ? nullptr : GetRoundById(roundId);
        if (other && other->GetGameFormat(/*primary=*/true))
            limit = std::min(limit, other->MaxPlayersInTeam());
    };
    for (auto const& other : GetGroups()) {
        if (other->HasPlayer(userId))
            limitBy(other->RoundId(), maxTeamSize);
    }
    auto const hasRoom = [&](TeamPtr const& team) {
        int limit = maxTeamSize;
        for (auto const& place : team->TeamGroups)
            limitBy(place.RoundId, limit);
        return sizeOf(team) < limit;
    };
    auto const isGone = [&](TeamPtr const& team) {
        return team->IsDeleted() || (player && player->Team.Id == team->Id && sizeOf(team) == 0);
    };

    if (team && hasRoom(team))
        return team;

    auto candidates = GetTeamsByGroupId(group.Id(), /*includeDeleted=*/true);
    std::erase_if(
        candidates, [this](TeamPtr const& team) { return team->IsDeleted() && TeamUtils::HasScores(*this, team->Id); });
    int const teamCount = int(candidates.size() - size_t(std::ranges::count_if(candidates, isGone)));
    if (teamCount > 0)
        std::erase_if(candidates, isGone);
    if (!isForTeams(primary) && !isForTeams(side)) {
        if (candidates.empty())
            return TeamPtr();
    } else if (addToNewTeam && int(candidates.size()) < maxTeams) {
        return TeamPtr();
    }
    auto const free = std::ranges::find_if(candidates, hasRoom);
    if (free != candidates.end())
        return *free;
    return teamCount < maxTeams ? std::optional(TeamPtr()) : std::nullopt;
}

void GameEvent::LeaveRound(EventRound const& round, PlayerPtr const& player)
{
    for (auto const& group : GetGroups(round.Id())) {
        if (group->HasPlayer(player->UserId))
            group->DeletePlayer(player);
    }
    auto const team = GetTeamById(player->Team.Id);
    TeamUtils::RemovePlayerFromTeam(*this, player->UserId, /*retainEmptyTeam=*/false);
    RefreshTeamGroups(team);
}

void GameEvent::RefreshTeamGroups(TeamPtr const& team) const
{
    // A deleted team keeps its group, where it may be used again.
    if (!team || team->IsDeleted())
        return;
    for (auto const& round : Rounds)
        team->UpdateTeamGroupsForRound(*this, round->Id());
}

void GameEvent::Place(PlayerPtr const& player, RoundGroupPtr const& group, TeamPtr const& team,
    std::optional<double> hcp, int order, WHSRoundStatus hcpStatus, int64_t teeboxId)
{
    TeamUtils::AddPlayerToTeam(*this, team->Id, player->UserId, order);
    group->AddPlayer(player, hcp, order, hcpStatus, teeboxId);
    RefreshTeamGroups(team);
}

bool GameEvent::AddPlayer(EventRoundPtr const& round, PlayerPtr const& player, RoundGroupPtr const& group,
    std::optional<double> hcp, TeamPtr const& team, int order, bool addToNewTeam, WHSRoundStatus hcpStatus,
    int64_t teeboxId)
{
    if (!round || !player || player->UserId == 0 || !group)
        return false;
    auto const place = FindPlace(*round, player->UserId, *group, team, addToNewTeam);
    if (!place)
        return false;

    GameInvariants::Check const check(*this);
    int const firstHole = HasPlayerInRound(player->UserId, round->Id()) ? 0 : GroupUtils::GetHoleInPlay(*this, *group);
    auto const oldEntry = group->GetPlayer(player->UserId, /*includeDeleted=*/true);
    if (!hcp && oldEntry.IsValid())
        hcp = oldEntry.Hcp;
    if (auto const present = GetPlayer(player->UserId))
        LeaveRound(*round, present);
    auto const stored = StorePlayer(player);
    auto const newTeam = *place ? *place : AddTeam(group, round, /*isMultiroundTeam=*/false);
    if (newTeam->IsDeleted()) {
        auto const* const side = round->GetGameFormat(/*primary=*/false);
        newTeam->UpdateTeamNameFormat(side && side->MatchPlayFormat ? round->SecondaryGame() : round->PrimaryGame());
    }
    Place(stored, group, newTeam, hcp, order, hcpStatus, teeboxId ? teeboxId : oldEntry.TeeboxId);
    GroupUtils::BeginOn(*group, player->UserId, firstHole);
    OnPropertyChanged();
    return true;
}

bool GameEvent::AddPlayer(EventRoundPtr const& round, int64_t userId, RoundGroupPtr const& group,
    std::optional<double> hcp, TeamPtr const& team, int order, int64_t teeboxId)
{
    return AddPlayer(round, GetPlayer(userId, /*includeDeleted=*/true), group, hcp, team, order, /*addToNewTeam=*/false,
        WHSRoundStatus::NONE, teeboxId);
}

void GameEvent::AddPlayerToPool(PlayerPtr const& player, bool ignoreEvent)
{
    if (!player)
        return;
    GameInvariants::Check const check(*this);
    DeletePlayer(player->UserId);
    StorePlayer(player);
    if (!ignoreEvent)
        OnPropertyChanged();
}

void GameEvent::DeletePlayer(int64_t userId)
{
    GameInvariants::Check const check(*this);
    auto const player = GetPlayer(userId, /*includeDeleted=*/true);
    bool hasPlayed = false;
    for (auto const& group : Groups.WithRemoved()) {
        if (!group->HasPlayer(userId))
            continue;
        if (PlayedGroups::KeepsPlace(*this, *group, userId)) {
            hasPlayed = true;
            continue;
        }
        KeepHandicap(*this, *group, userId);
        if (player)
            group->DeletePlayer(player);
        else
            group->DeletePlayer(userId);
    }
    auto const team = player ? GetTeamById(player->Team.Id) : nullptr;
    TeamUtils::RemovePlayerFromTeam(*this, userId, /*retainEmptyTeam=*/false);
    RefreshTeamGroups(team);
    if (hasPlayed && player)
        player->HasLeft = true;
    else
        DeletePlayerRecord(userId);
}

void GameEvent::UpdateInternalPlayer(PlayerPtr const& player, int64_t groupId, std::optional<double> hcp)
{
    auto const stored = player ? GetPlayer(player->UserId, /*includeDeleted=*/true) : nullptr;
    if (stored && hcp)
        stored->Hcp = *hcp;
    UpdateGroupPlayer(player, groupId, hcp, WHSRoundStatus::NONE, 0);
}

void GameEvent::UpdateGroupPlayer(
    PlayerPtr const& player, int64_t groupId, std::optional<double> hcp, WHSRoundStatus hcpStatus, int64_t teeboxId)
{
    if (auto const group = GetGroupById(groupId))
        group->UpdatePlayer(player, hcp, 0, hcpStatus, teeboxId);
}

bool GameEvent::TryChangeAllPlayerTeeboxes(Gender gender, int64_t roundId, int64_t teeboxId, bool isValidForHCPRound)
{
    bool haveAllChanged = true;
    for (auto const& group : GetGroups(roundId)) {
        for (auto const& entry : group->GetPlayers()) {
            auto const player = GetPlayer(entry.UserId);
            if (!player || player->Gender != gender)
                continue;
            if (entry.HcpStatus == WHSRoundStatus::NONE || isValidForHCPRound)
                group->UpdatePlayer(player, {}, 0, entry.HcpStatus, teeboxId);
            else
                haveAllChanged = false;
        }
    }
    return haveAllChanged;
}

void GameEvent::SwapPlayers(
    EventRoundPtr const& round, PlayerPtr const& playerData, PlayerPtr const& player2Data, bool keepTeams)
{
    if (!round || !playerData || !player2Data || playerData->UserId == player2Data->UserId)
        return;

    struct Seat {
        PlayerPtr Player;
        RoundGroupPtr Group;
        PlayerRef Entry;
        TeamPtr Team;
    };
    auto const getSeat = [&](int64_t userId) {
        Seat seat{GetPlayer(userId), GetGroupByUserId(round->Id(), userId), {}, GetTeamByUserId(userId)};
        if (seat.Group)
            seat.Entry = seat.Group->GetPlayer(userId);
        return seat;
    };
    Seat const first = getSeat(playerData->UserId);
    Seat const second = getSeat(player2Data->UserId);
    if (!first.Player || !second.Player || !first.Entry.IsValid() || !second.Entry.IsValid())
        return;

    GameInvariants::Check const check(*this);
    LeaveRound(*round, first.Player);
    LeaveRound(*round, second.Player);
    auto const sit = [&](Seat const& who, Seat const& where) {
        auto team = keepTeams ? who.Team : where.Team;
        if (!team) {
            auto const place = FindPlace(*round, who.Player->UserId, *where.Group, nullptr, /*addToNewTeam=*/false);
            team = place && *place ? *place : AddTeam(where.Group, round, /*isMultiroundTeam=*/false);
        }
        Place(who.Player, where.Group, team, who.Entry.Hcp, where.Entry.Order, who.Entry.HcpStatus, who.Entry.TeeboxId);
    };
    // A player without a team takes what the other leaves.
    bool const isFirstSure = keepTeams ? first.Team != nullptr : second.Team != nullptr;
    sit(isFirstSure ? first : second, isFirstSure ? second : first);
    sit(isFirstSure ? second : first, isFirstSure ? first : second);
    OnPropertyChanged();
    if (first.Group == second.Group)
        ReorderPlayers(round, first.Group);
}

void GameEvent::ReorderPlayers(EventRoundPtr const& round, RoundGroupPtr const& group)
{
    if (!round || !group || !CollectionExtensions::HasDuplicates(group->GetPlayers(), &PlayerRef::Order))
        return;
    int start = 1;
    for (auto const& team : GetTeamsByGroupId(group->Id())) {
        auto players = GetPlayersByTeamId(team->Id);
        std::ranges::stable_sort(players, {}, [&](PlayerPtr const& player) {
            int const order = group->GetPlayer(player->UserId).Order;
            return order ? order : INT_MAX;
        });
        int order = start;
        for (auto const& player : players)
            group->UpdatePlayer(player, {}, order++, group->GetPlayer(player->UserId).HcpStatus, 0);
        start += round->MaxPlayersInTeam();
    }
}

// ---- Groups ----

std::vector<RoundGroupPtr> GameEvent::GetGroups(int64_t roundId, bool includeDeleted) const
{
    std::vector<RoundGroupPtr> groups;
    for (auto const& group : Groups.WithRemoved()) {
        if ((roundId == 0 || group->RoundId() == roundId) && (includeDeleted || !group->IsDeleted()))
            groups.push_back(group);
    }
    return groups;
}

RoundGroupPtr GameEvent::GetGroupById(int64_t groupId) const
{
    return IdExtensions::FindById(Groups.WithRemoved(), groupId);
}

RoundGroupPtr GameEvent::GetGroupByUserId(int64_t roundId, int64_t userId, bool includeDeleted) const
{
    for (auto const& group : Groups.WithRemoved()) {
        if (group->RoundId() == roundId && (includeDeleted || !group->IsDeleted()) && group->HasPlayer(userId))
            return group;
    }
    auto const team = GetTeamById(userId);
    if (!team)
        return nullptr;
    auto const reference = std::ranges::find(team->TeamGroups, roundId, &RoundGroupRef::RoundId);
    return reference == team->TeamGroups.end() ? nullptr : GetGroupById(reference->GroupId);
}

RoundGroupPtr GameEvent::AddGroup(RoundGroupPtr const& group, bool ignoreEvent)
{
    if (!group)
        return nullptr;
    if (auto const present = GetGroupById(group->Id()))
        return present;
    GameInvariants::Check const check(*this);
    Watch(*group);
    Groups.push_back(group);
    if (!ignoreEvent)
        OnPropertyChanged();
    return group;
}

void GameEvent::RemoveOrMarkGroup(RoundGroupPtr const& group)
{
    int64_t const groupId = group->Id();
    if (groupId < 0)
        std::erase_if(Groups.WithRemoved(), [groupId](RoundGroupPtr const& other) { return other->Id() == groupId; });
    else
        group->SetIsDeleted(true);
    for (auto const& team : GetTeams())
        std::erase_if(team->TeamGroups, [groupId](RoundGroupRef const& place) { return place.GroupId == groupId; });
    GroupUtils::RefreshGroupNames(GetGroups(group->RoundId()));
}

void GameEvent::DeleteGroup(RoundGroupPtr const& group, bool keepPlayersInTeam)
{
    if (!group)
        return;
    GameInvariants::Check const check(*this);
    for (auto const& entry : group->Players) {
        bool const isElsewhere = std::ranges::any_of(Groups,
            [&](RoundGroupPtr const& other) { return other->Id() != group->Id() && other->HasPlayer(entry.UserId); });
        if (!keepPlayersInTeam && !isElsewhere)
            TeamUtils::RemovePlayerFromTeam(*this, entry.UserId, /*retainEmptyTeam=*/false);
    }
    RemoveOrMarkGroup(group);
    OnPropertyChanged();
}

void GameEvent::DeleteGroups(EventRoundPtr const& round, bool ignoreEvent)
{
    GameInvariants::Check const check(*this);
    for (auto const& group : GetGroups(round ? round->Id() : 0))
        group->SetIsDeleted(true);
    if (!ignoreEvent)
        OnPropertyChanged();
}

void GameEvent::DeleteGroupAndPlayers(RoundGroupPtr const& group, bool retainEmptyGroup)
{
    if (!group)
        return;
    GameInvariants::Check const check(*this);
    for (auto const& entry : group->GetPlayers())
        DeletePlayer(entry.UserId);
    if (!retainEmptyGroup)
        RemoveOrMarkGroup(group);
    OnPropertyChanged();
}

// ---- Teams ----

TeamPtr GameEvent::GetTeamById(int64_t teamId) const { return IdExtensions::FindById(Teams.WithRemoved(), teamId); }

std::vector<TeamPtr> GameEvent::GetTeams(bool includeDeleted) const
{
    return includeDeleted ? Teams.WithRemoved() : IDeletableExtensions::NonDeleted(Teams.WithRemoved());
}

TeamPtr GameEvent::GetTeamByUserId(int64_t userId) const
{
    auto const player = GetPlayer(userId);
    return player ? GetTeamById(player->Team.Id) : nullptr;
}

std::vector<TeamPtr> GameEvent::GetTeamsByUserId(int64_t userId, bool includeDeleted) const
{
    auto const player = GetPlayer(userId, includeDeleted);
    auto teams = GetTeams(includeDeleted);
    std::erase_if(teams, [&](TeamPtr const& team) { return !player || player->Team.Id != team->Id; });
    return teams;
}

std::vector<TeamPtr> GameEvent::GetTeamsByGroupId(int64_t groupId, bool includeDeleted) const
{
    std::vector<TeamPtr> teams;
    for (auto const& team : Teams.WithRemoved()) {
        if (team->HasGroup(groupId) && (includeDeleted || !team->IsDeleted()))
            teams.push_back(team);
    }
    return teams;
}

std::vector<TeamPtr> GameEvent::GetTeamsByRoundId(int64_t roundId, bool includeDeleted) const
{
    std::vector<TeamPtr> teams;
    for (auto const& group : GetGroups(roundId, includeDeleted)) {
        auto const groupTeams = GetTeamsByGroupId(group->Id());
        teams.insert(teams.end(), groupTeams.begin(), groupTeams.end());
    }
    return teams;
}

std::vector<TeamPtr> GameEvent::GetTeamsWithoutGroups(int64_t roundId) const
{
    auto teams = GetTeams();
    std::erase_if(teams, [&](TeamPtr const& team) {
        return !TeamUtils::HasPlayers(*this, team->Id)
            || !TeamUtils::GetTeamGroupsByRoundId(*this, team->Id, roundId).empty();
    });
    return teams;
}

TeamPtr GameEvent::AddTeam(RoundGroupPtr const& group, EventRoundPtr const& round, bool isMultiroundTeam)
{
    if (!round)
        return nullptr;
    // The teams of a tournament are made before its groups.
    auto const team = group ? std::make_shared<Team>(*group) : std::make_shared<Team>();
    team->Id = Device::IdGenerator::Next();
    team->SetName(TeamUtils::GenerateTeamName(*this, *round, GetTeams(), isMultiroundTeam));
    Watch(*team);
    Teams.push_back(team);
    OnPropertyChanged();
    return team;
}

void GameEvent::DeleteTeam(TeamPtr const& team, bool ignoreEvent)
{
    if (!team)
        return;
    GameInvariants::Check const check(*this);
    int64_t const teamId = team->Id;
    for (auto const& player : GetPlayersByTeamId(teamId)) {
        PlayedGroups::KeepTeam(*this, *player);
        player->Team = {};
    }
    bool const hasPlayed = PlayedGroups::HasPlayed(*this, teamId);
    if (teamId < 0 && !hasPlayed)
        std::erase_if(Teams.WithRemoved(), [teamId](TeamPtr const& other) { return other->Id == teamId; });
    else
        team->SetIsDeleted(!hasPlayed);
    if (!ignoreEvent)
        OnPropertyChanged();
}

void GameEvent::DeleteTeams(bool ignoreEvent)
{
    GameInvariants::Check const check(*this);
    for (auto const& player : Players.WithRemoved()) {
        PlayedGroups::KeepTeam(*this, *player);
        player->Team = {};
    }
    for (auto const& team : GetTeams())
        team->SetIsDeleted(!PlayedGroups::HasPlayed(*this, team->Id));
    if (!ignoreEvent)
        OnPropertyChanged();
}

// ---- Rounds and courses ----

EventRoundPtr GameEvent::GetRoundById(int64_t roundId) const
{
    return IdExtensions::FindById(Rounds.WithRemoved(), roundId);
}

int GameEvent::GetRoundOrder(EventRoundPtr const& round) const
{
    return round ? IdExtensions::FindIndexById(Rounds, round->Id()) + 1 : -1;
}

Courses::GameCoursePtr GameEvent::GetCourseById(int64_t courseId) const
{
    return IdExtensions::FindById(Courses, courseId);
}

Courses::GameCoursePtr GameEvent::GetCourseByRoundId(int64_t roundId) const
{
    auto const round = GetRoundById(roundId);
    return round ? GetCourseById(round->CourseId()) : nullptr;
}

EventRoundPtr GameEvent::AddRound(int64_t roundId, DateTime startTime, Courses::Course const& course, bool ignoreEvent)
{
    if (auto const present = GetRoundById(roundId))
        return present;
    auto const round = std::make_shared<EventRound>();
    round->SetId(roundId);
    round->SetStartTime(startTime);
    round->GenericConfig.UseStartTimes = true;
    round->GenericConfig.StartTimeInterval = GameTimeUtils::DefaultTeeTimeInterval;
    round->SetCourse(course);
    Watch(*round);
    Rounds.push_back(round);
    if (!GetCourseById(course.CourseId))
        Courses.push_back(Courses::GameCourse::FromCourse(course));
    if (HasOnlyNineHoles(*this, *round))
        round->SetHolesType(HolesType::Front9);
    ResolveRoundOrder();
    GameTimeUtils::RefreshStartTime(*this);
    if (!ignoreEvent)
        OnPropertyChanged();
    return round;
}

void GameEvent::DeleteRound(EventRoundPtr const& round)
{
    if (!round)
        return;
    GameInvariants::Check const check(*this);
    DeleteGroups(round, /*ignoreEvent=*/true);
    for (auto const& team : Teams)
        team->UpdateTeamGroupsForRound(*this, round->Id());
    if (round->Id() < 0)
        std::erase(Rounds.WithRemoved(), round);
    else
        round->SetIsDeleted(true);
    GameTimeUtils::RefreshStartTime(*this);
    OnPropertyChanged();
}

void GameEvent::ResolveRoundOrder() { std::ranges::stable_sort(Rounds.WithRemoved(), EventRoundOrderComparer()); }

void GameEvent::RemoveLocalRounds(bool ignoreEvent)
{
    GameInvariants::Check const check(*this);
    if (std::erase_if(Rounds.WithRemoved(), [](EventRoundPtr const& round) { return round->Id() < 0; }) > 0
        && !ignoreEvent)
        OnPropertyChanged();
}

ErrorPtr GameEvent::SetCourse(EventRoundPtr const& round, Courses::CoursePtr const& course)
{
    if (!round)
        return Error::InvalidRound();
    if (!course)
        return Error::InvalidCourse();
    GameInvariants::Check const check(*this);
    GameTimeUtils::ChangeRoundStartTimeToNewZone(*this, round, course->ClubTimezone);

    bool const isOtherCourse = round->CourseId() != course->CourseId;
    for (auto const& group : GetGroups(round->Id())) {
        if (isOtherCourse) {
            for (auto& entry : group->Players.WithRemoved())
                entry.TeeboxId = 0;
        }
        for (auto const& entry : group->GetPlayers()) {
            auto const player = GetPlayer(entry.UserId);
            int64_t const teeboxId = player && course->Scorecard
                ? course->Scorecard->DefaultTeeboxId.GetDefaultTeeboxIdByGender(player->Gender)
                : 0;
            group->UpdatePlayer(player, entry.Hcp, 0, WHSRoundStatus::NONE, teeboxId);
        }
    }

    // A course without its scorecard doesn't replace one that has it.
    bool const isPlayedElsewhere = std::ranges::any_of(Rounds, [&](EventRoundPtr const& other) {
        return other->Id() != round->Id() && other->CourseId() == round->CourseId();
    });
    if (!isPlayedElsewhere && (isOtherCourse || course->Scorecard)) {
        std::erase_if(Courses, [&](Courses::GameCoursePtr const& present) { return present->Id == round->CourseId(); });
    }
    round->SetCourse(*course);
    if (!GetCourseById(course->CourseId))
        Courses.push_back(Courses::GameCourse::FromCourse(*course));
    OnPropertyChanged();
    return {};
}

void GameEvent::SetFormat(int64_t roundId, bool isPrimary, GameFormatConfig const& formatConfig, bool init)
{
    auto const round = GetRoundById(roundId);
    if (IsReadOnly || !round)
        return;
    GameInvariants::Check const check(*this);
    using ConfigType = GameFormatConfig::Type;
    bool const shouldResetTeams = !init && TeamUtils::ShouldResetTeams(*round, isPrimary, formatConfig.Id);
    int const formerPlaces = round->GetGameFormat(/*primary=*/true) ? round->MaxPlayersInGroup() : INT_MAX;
    if (RoundUtils::ShouldResetGroupSize(*round, isPrimary, formatConfig.Id))
        round->SetGroupSize(4);
    round->SetGameFormatConfig(
        isPrimary ? ConfigType::PrimaryGame : ConfigType::SecondaryGame, formatConfig, /*ignoreEvent=*/false);

    // Before the round has a primary format there are no limits.
    if (round->GetGameFormat(/*primary=*/true)) {
        // Groups that were there before a smaller size was chosen keep their players with a format of as many places.
        bool const hasFewerPlaces = round->MaxPlayersInGroup() < formerPlaces;
        for (auto const& group : GetGroups(round->Id())) {
            auto const entries = group->GetPlayers();
            for (size_t i = entries.size(); hasFewerPlaces && i > size_t(round->MaxPlayersInGroup()); --i)
                DeletePlayer(entries[i - 1].UserId);
            auto const isTooLarge = [&](TeamPtr const& team) {
                return int(GetPlayersByTeamId(team->Id).size()) > round->MaxPlayersInTeam();
            };
            auto const hasPlayers = [&](TeamPtr const& team) { return TeamUtils::HasPlayers(*this, team->Id); };
            auto const teams = GetTeamsByGroupId(group->Id());
            bool const areTooMany = !init
                && GameFormatSettings::IsTeamGame({round->PrimaryGame(), round->SecondaryGame()})
                && std::ranges::count_if(teams, hasPlayers) > round->MaxTeams();
            if (shouldResetTeams || areTooMany || std::ranges::any_of(teams, isTooLarge))
                ResetTeams(round, group);
        }
    }
    if (!shouldResetTeams) {
        auto const format = TeamUtils::HasSingles(*round) ? GameFormat::MatchPlayIndividual : round->PrimaryGame();
        for (auto const& team : GetTeamsByRoundId(roundId))
            team->UpdateTeamNameFormat(format);
    }
}

void GameEvent::SetFormatWithDefaultOptions(EventRoundPtr const& round, bool primaryGame, int64_t gameFormatId)
{
    if (round)
        SetFormat(round->Id(), primaryGame, GameFormatSettings::GetDefaultConfig(gameFormatId), /*init=*/true);
}

ErrorPtr GameEvent::EnsureGroupValidity(EventRoundPtr const& round, RoundGroupPtr const& group)
{
    if (!round)
        return Error::InvalidRound();
    if (!group)
        return Error::InvalidGroup();
    for (auto const& team : GetTeamsByGroupId(group->Id())) {
        auto const players = GetPlayersByTeamId(team->Id);
        if (std::ranges::all_of(players, [&](PlayerPtr const& player) { return group->HasPlayer(player->UserId); }))
            continue;
        ResetTeams(round, group);
        break;
    }
    return {};
}

void GameEvent::ResetTeams(EventRoundPtr const& round, RoundGroupPtr const& group)
{
    GameInvariants::Check const check(*this);
    auto const entries = group->GetPlayers();
    for (auto const& team : GetTeamsByGroupId(group->Id()))
        DeleteTeam(team, /*ignoreEvent=*/true);
    int order = 0;
    for (auto const& entry : entries) {
        AddPlayer(round, GetPlayer(entry.UserId, /*includeDeleted=*/true), group, entry.Hcp, nullptr, ++order,
            /*addToNewTeam=*/false, entry.HcpStatus, entry.TeeboxId);
    }
}

// ---- Scores and more ----

HoleScores GameEvent::GetHoleScoresByUserId(int64_t roundId, int64_t playerId) const
{
    auto const round = GetRoundById(roundId);
    auto const holes = round ? round->HolesType() : HolesType::Full18;
    HoleScores scores;
    for (auto const& score : PlayedHoles) {
        if (score->RoundId == roundId && score->UserId == playerId && score->IsPlayed()
            && HolesTypeExtensions::Includes(holes, score->HoleNumber))
            scores.push_back(score);
    }
    std::ranges::stable_sort(scores, {}, &HoleScore::HoleNumber);
    return scores;
}

bool GameEvent::TryAddHoleScore(HoleScorePtr const& holeScore, bool ignoreEvents)
{
    if (!HoleScoreExtensions::AddOrIgnoreDuplicate(PlayedHoles, holeScore, /*isMerge=*/false) || ignoreEvents)
        return false;
    OnPropertyChanged(GameChange::Results);
    return true;
}

ErrorPtr GameEvent::SetPlayerCompetitionState(int64_t userId, CompetitionStatus status)
{
    if (Competition.Id < 1)
        return Error::CompetitionInvalid();
    Competition.SetPlayerStatus(userId, status);
    OnPropertyChanged();
    return {};
}

std::optional<Ads::AdFile> GameEvent::GetSponsorAd(std::string_view placement) const
{
    auto const spot = std::ranges::find(SponsorElements, placement, &Ads::AdSpot::Placement);
    if (spot == SponsorElements.end() || spot->Files.empty())
        return std::nullopt;
    return spot->Files.front();
}

// What a game was read from may have nothing in place of an object, may still have the groups of a deleted round, and
// never tells where the teams play.
void GameEvent::FixTeamGroups()
{
    std::erase(Players.WithRemoved(), nullptr);
    std::erase(Rounds.WithRemoved(), nullptr);
    std::erase(Groups.WithRemoved(), nullptr);
    std::erase(Teams.WithRemoved(), nullptr);
    std::erase(Courses, nullptr);
    std::erase(PlayedHoles, nullptr);
    for (auto const& group : Groups) {
        if (auto const round = GetRoundById(group->RoundId()); round && round->IsDeleted())
            group->SetIsDeleted(true);
    }

    std::unordered_map<int64_t, int64_t> teams;
    for (auto const& player : GetPlayers())
        teams.emplace(player->UserId, player->Team.Id);
    std::unordered_map<int64_t, std::vector<RoundGroupRef>> groupsByTeam;
    for (auto const& group : GetGroups()) {
        for (auto const& entry : group->GetPlayers()) {
            auto const team = teams.find(entry.UserId);
            if (team == teams.end())
                continue;
            auto& references = groupsByTeam[entry.TeamId ? entry.TeamId : team->second];
            if (references.empty() || references.back() != RoundGroupRef(*group))
                references.push_back(RoundGroupRef(*group));
        }
    }
    for (auto const& team : GetTeams())
        team->TeamGroups = groupsByTeam[team->Id];
}

MemberTable const& GameEvent::Members()
{
    static auto const table = MemberTable::Of<GameEvent, EventBase>({
        Field<&GameEvent::Competition>(),
        Field<&GameEvent::RoundTemplate>(),
        Field<&GameEvent::IsReadOnly>().LocalOnly(),
        Field<&GameEvent::IsViewOnly>().LocalOnly(),
        Field<&GameEvent::IsCompleted>().LocalOnly(),
        Field<&GameEvent::Links>().LocalOnly(),
        Field<&GameEvent::Parent>().LocalOnly(),
        Field<&GameEvent::Courses>().LocalOnly(),
        Field<&GameEvent::Rounds>(),
        Field<&GameEvent::Groups>(),
        Field<&GameEvent::Teams>(),
        Field<&GameEvent::PlayedHoles>(),
        Field<&GameEvent::ContestResults>(),
        Field<&GameEvent::PlayerRoundResults>().LocalOnly(),
        AfterReading<&GameEvent::FixTeamGroups>(),
    });
    return table;
}

}
