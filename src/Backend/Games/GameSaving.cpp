#include "Backend/Games/GameSaving.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>
#include <utility>

#include <fmt/format.h>

#include "Backend/Courses/Courses.h"
#include "Backend/Games/EventSeating.h"
#include "Backend/Games/GameChecks.h"
#include "Backend/Games/GameMerging.h"
#include "Backend/Games/GameRecord.h"
#include "Backend/Games/GameResults.h"
#include "Backend/Games/LocalIds.h"
#include "Backend/Games/OwnEntries.h"
#include "Backend/Games/PlayedGroups.h"
#include "Backend/Games/RedsVsBlue.h"
#include "Backend/Games/ThreeWayMerge.h"
#include "Backend/Handicaps/HandicapRounds.h"
#include "Backend/Social/Conversations.h"
#include "Backend/Social/Notifications.h"
#include "Backend/Time.h"
#include "Backend/Users/Guests.h"
#include "Backend/Users/Users.h"

namespace Lark::Backend {

namespace {

// What clients send of a game. All else is made here.
constexpr std::array Sent{"Name", "IsPrivate", "IsConfigured", "StartTime", "PlayerLimit", "Description",
    "NameDisplayMode", "ForceRoundScoreVerification", "Competition", "RoundTemplate", "Rounds", "Groups", "Teams",
    "SuperTeams", "SlopeRule", "TournamentType", "Players"};

// The part of a record that clients write.
JsonObject SentPart(JsonObject const& game)
{
    JsonObject part;
    for (char const* name : Sent) {
        if (game.contains(name))
            part[name] = game.at(name);
    }
    return part;
}

// A list has each item once. Of equal ones the first counts, as everywhere.
void DropTwins(JsonObject& sent)
{
    for (std::string_view const list : NumberedLists) {
        if (List(sent, list).empty())
            continue;
        std::set<int64_t> ids;
        JsonArray& items = EditList(sent, list);
        items.erase(std::remove_if(items.begin(), items.end(),
                        [&](Json const& item) { return !ids.insert(Integer(item, "Id")).second; }),
            items.end());
    }
}

void GiveRealIds(Database& database, LocalIds& ids, int64_t gameId, JsonObject const& sent)
{
    for (std::string_view const list : NumberedLists) {
        for (Json const& item : List(sent, list))
            ids.Add(Integer(item, "Id"), [&] {
                int64_t const id = list.ends_with("Teams") ? MakeTeamId(database) : MakeGameId(database);
                AddGamePart(database, gameId, list, id);
                return id;
            });
    }
    ids.Add(Integer(Member(sent, "RoundTemplate"), "Id"), [&] { return MakeGameId(database); });
    for (Json const& player : List(sent, "Players"))
        ids.Add(Integer(player, "UserId"), [&] { return AddGuest(database, player); });
}

// Whoever goes on from an old backup doesn't know what has become of the game, but may have added something to it.
JsonObject WithoutAdditions(JsonObject sent, JsonObject const& current)
{
    for (auto const& [list, key] :
        {std::pair("Rounds", "Id"), {"Groups", "Id"}, {"Teams", "Id"}, {"Players", "UserId"}}) {
        if (!sent.contains(list))
            continue;
        JsonArray const items = std::exchange(EditList(sent, list), {});
        std::ranges::copy_if(items, std::back_inserter(EditList(sent, list)),
            [&](Json const& item) { return FindItem(List(current, list), key, Integer(item, key)); });
    }
    return sent;
}

// What the phone has changed: the record that it has sent last, if it hasn't taken a newer version since (the answer
// may have been lost); else the version that it names.
JsonObject FindBase(
    Database& database, Game const& game, OwnEntries const& own, int64_t version, JsonObject const& changes)
{
    using enum OwnEntries::Other;
    std::string last;
    std::string lastEntries;
    bool isBranched = false;
    for (Row const& body :
        database.Select("SELECT Entries, Record FROM GameBodies WHERE GameId = ? AND Version = ?", game.Id, version)) {
        std::string const entries = body.Text("Entries");
        auto const other = own.Compare(entries);
        if (other == Later)
            return changes; // All of it has come already, with what was entered after the backup.
        isBranched = isBranched || other == Branched;
        if (other == Earlier && entries.size() >= lastEntries.size()) { // The longest has what the others have.
            last = body.Text("Record");
            lastEntries = entries;
        }
    }
    if (!last.empty())
        return Parse(last).as_object();
    if (version == 0)
        return isBranched ? WithoutAdditions(changes, game.Record) : JsonObject();
    Row const known =
        database.SelectOne("SELECT Record FROM GameVersions WHERE GameId = ? AND Version = ?", game.Id, version);
    // Only a backup still has a version that has been forgotten.
    return known ? SentPart(known.Object("Record")) : WithoutAdditions(changes, game.Record);
}

void ForgetVersions(Database& database, int64_t gameId)
{
    database.Execute("DELETE FROM GameBodies WHERE GameId = ? AND NOT EXISTS (SELECT 1 FROM HeldVersions AS Held WHERE "
                     "(Held.GameId, Held.Version) = (GameBodies.GameId, GameBodies.Version))",
        gameId);
    database.Execute("DELETE FROM GameVersions WHERE GameId = ?1 "
                     "AND Version < (SELECT max(Version) FROM GameVersions WHERE GameId = ?1) "
                     "AND NOT EXISTS (SELECT 1 FROM HeldVersions AS Held "
                     "WHERE (Held.GameId, Held.Version) = (GameVersions.GameId, GameVersions.Version))",
        gameId);
}

// In a tournament or an event, and once the organiser has ended a round, players only end the rounds of their groups and
// correct tees.
void KeepSetUp(Game const& game, int64_t callerId, JsonObject const& current, JsonObject& merged)
{
    JsonObject const theirs = std::exchange(merged, current);
    for (auto const group : EditedGame(merged).AllGroups()) {
        auto const own = KnownGame(theirs).FindGroup(group.Id());
        if (KnownGame(current).FindRound(group.RoundId()).Is("IsCompleted"))
            continue;
        if (own.HasEnded() && MayEndRound(game, *group.Data, callerId))
            group.Set("Status", "closed");
        for (auto const place : group.AllPlaces()) {
            Json const& tee = own.FindPlace(place.UserId()).Get("TeeboxId");
            if (!tee.is_null())
                place.Set("TeeboxId", tee);
        }
    }
}

// Friends set up their round together. But whether there is one, who sees it, and when it has ended for everybody is the
// choice of who made the game. A forgotten round stays what it was, or everybody's card would change.
void KeepRounds(Game const& game, JsonObject const& current, JsonObject& merged)
{
    for (char const* name : {"IsPrivate", "TournamentType", "SuperTeams", "RoundTemplate"}) {
        merged.erase(name);
        if (current.contains(name))
            merged[name] = current.at(name);
    }
    JsonArray rounds;
    for (Json const& former : List(current, "Rounds")) {
        Json const* const changed = FindItem(List(merged, "Rounds"), "Id", Integer(former, "Id"));
        JsonObject& round =
            rounds.emplace_back(changed && !IsForgotten(game.Record, former) ? *changed : former).as_object();
        round["IsDeleted"] = IsDeleted(former);
        if (Flag(round, "IsCompleted"))
            round["IsCompleted"] = Member(former, "IsCompleted");
    }
    merged["Rounds"] = std::move(rounds);
}

// Adds those to the game's "Finishers" who have ended their round by now: they stay that if somebody moves them to a group
// that still plays.
std::set<int64_t> FindFinishers(Game& game)
{
    JsonArray& finishers = EditList(game.Record, "Finishers");
    std::set<int64_t> userIds;
    for (Json const& finisher : finishers)
        userIds.insert(Integer(finisher, "UserId"));
    for (auto const group : KnownGame(game.Record).Groups()) {
        for (auto const place : group.Places()) {
            if (group.HasEnded() && userIds.insert(place.UserId()).second)
                finishers.push_back(JsonObject{{"UserId", place.UserId()}});
        }
    }
    auto const isForgotten = [&](Json const& round) { return IsForgotten(game.Record, round); };
    return std::ranges::any_of(List(game.Record, "Rounds"), isForgotten) ? PlayerIds(game.Record) : userIds;
}

// Puts back an item that has been removed.
void Restore(JsonObject const& former, JsonObject& merged, char const* list, char const* key, int64_t id)
{
    Json const& kept = Find(List(former, list), key, id);
    if (kept.is_null())
        return;
    JsonArray& items = EditList(merged, list);
    if (Json* const item = FindItem(items, key, id); !item)
        items.push_back(kept);
    else if (IsDeleted(*item))
        *item = kept;
}

// Friends take each other out while they play. Afterwards that would only take the round from somebody's history.
void KeepFinishers(Game& game, int64_t callerId, JsonObject const& current, JsonObject& merged)
{
    EditedGame const next(merged);
    for (int64_t const userId : FindFinishers(game)) {
        if (userId == callerId)
            continue;
        Restore(current, merged, "Players", "UserId", userId);
        Restore(current, merged, "Teams", "Id", next.FindPlayer(userId).TeamId());
        for (auto const former : KnownGame(current).Groups()) {
            if (!former.FindPlace(userId) || next.HasPlace(former.RoundId(), userId))
                continue;
            auto group = FindIn(next.AllGroups(), former.Id());
            if (!group) {
                group = {next.Put("Groups", *former.Data)};
                group.Set("Players", JsonArray());
            }
            group.SetIn(true);
            Restore(former.Data->as_object(), group.Data->as_object(), "Players", "UserId", userId);
        }
    }
}

// Returns whether anybody but the organiser sets up the game.
bool KeepOrganisersChoices(Game& game, int64_t callerId, JsonObject const& current, JsonObject& merged)
{
    auto const hasEnded = [](Json const& round) { return Flag(round, "IsCompleted"); };
    if (IsOfEvent(game) || std::ranges::any_of(List(current, "Rounds"), hasEnded)) {
        KeepSetUp(game, callerId, current, merged);
        return false;
    }
    KeepRounds(game, current, merged);
    KeepFinishers(game, callerId, current, merged);
    return true;
}

// Whether a round has other settings than its tournament, for the same format.
bool HasOwnSettings(Json const& config, Json const& usual)
{
    return config.is_object() && Integer(config, "Id") == Integer(usual, "Id")
        && std::ranges::any_of(config.as_object(), [&](auto const& setting) {
               Json const& other = Member(usual, setting.key());
               return !setting.value().is_null() && !other.is_null() && setting.value() != other;
           });
}

// A tournament's rounds are played in the formats of its template, also those that have been added before the last choice.
// The phone has changed its rounds already, but the server may know of more, or that one is over.
void PassOnFormats(
    Game const& game, KnownGame const& base, KnownGame const& sent, KnownGame const& current, EditedGame const& merged)
{
    auto const formats = merged.Template();
    auto const chosen = sent.Template();
    if (!formats || !current.Template())
        return;
    bool const areNew = formats.Number("Version") > current.Template().Number("Version");
    bool const hasSenderChosen = chosen.Number("Version") > base.Template().Number("Version");
    for (auto const round : merged.AllRounds()) {
        auto const former = current.FindRound(round.Id());
        bool const isNew = !former;
        bool const isOver = IsRoundCompleted(game, isNew ? *round.Data : *former.Data);
        if (isNew ? isOver : !areNew)
            continue;
        for (char const* name : {"PrimaryGame", "PrimaryConfig", "SecondaryGame", "SecondaryConfig"}) {
            Json const& value =
                isOver ? former.Get(name) : formats.Get(name); // The sender may not know that it is over.
            bool const isOwn = isNew && !hasSenderChosen && Integer(round.Get(name), "Id") == Integer(value, "Id")
                && HasOwnSettings(round.Get(name), chosen.Get(name));
            if (!value.is_null() && !isOwn)
                round.Set(name, value);
        }
    }
}

// The codes that somebody may still have who has been taken out, or could see the game before it was private.
void RenewCodes(Request const& request, Game& game, JsonObject const& former)
{
    auto const belongs = [](JsonObject const& record, int64_t userId) {
        auto const player = KnownGame(record).FindPlayer(userId);
        return player && !player.HasLeft();
    };
    std::set<int64_t> removed;
    for (int64_t const userId : PlayerIds(former)) {
        if (userId != request.UserId && belongs(former, userId) && !belongs(game.Record, userId)
            && !Flag(ReadUser(request.Db, userId), "IsTemporary"))
            removed.insert(userId);
    }
    bool const isNowPrivate = Flag(game.Record, "IsPrivate") && !Flag(former, "IsPrivate");
    if (game.ParentId == 0 && (isNowPrivate || !removed.empty()))
        ChangeCodes(request.Db, game, removed, isNowPrivate);
}

// Who has a place in which round, once the game has been set up.
std::set<std::pair<int64_t, int64_t>> FindPlaces(JsonObject const& game)
{
    std::set<std::pair<int64_t, int64_t>> places;
    if (!Flag(game, "IsConfigured"))
        return places;
    for (auto const group : KnownGame(game).Groups()) {
        for (auto const place : group.Places())
            places.emplace(group.RoundId(), place.UserId());
    }
    return places;
}

std::map<int64_t, double> FindHandicaps(JsonObject const& game)
{
    std::map<int64_t, double> handicaps;
    for (auto const group : KnownGame(game).Groups()) {
        for (auto const place : group.Places())
            handicaps[place.UserId()] = ToReal(place.Get("Hcp"), 0);
    }
    return handicaps;
}

// A guest who only moves to another group may have been corrected in another game since. In an event a place may have a
// handicap that holds for its team alone.
void CorrectGuests(Database& database, Game const& game, JsonObject const& former)
{
    if (IsOfEvent(game))
        return;
    auto const before = FindHandicaps(former);
    for (auto const& [userId, handicap] : FindHandicaps(game.Record)) {
        auto const known = before.find(userId);
        if (known == before.end() || known->second != handicap)
            CorrectGuest(database, userId, handicap);
    }
}

void TellNewPlayers(Request& request, Game const& game, JsonObject const& former)
{
    auto const before = FindPlaces(former);
    for (auto const& place : FindPlaces(game.Record)) {
        if (before.contains(place))
            continue;
        auto const& [roundId, userId] = place;
        bool const isOfTournament = Text(game.Record, "TournamentType") == "user";
        std::string const link = game.ParentId != 0 ? fmt::format("corvelapp://rvb/round/{}", game.Id)
            : isOfTournament                        ? fmt::format("corvelapp://multiround/roundstatus/{}", roundId)
                                                    : fmt::format("corvelapp://enterscore/{}", roundId);
        Notify(request, userId, "added you to the round", "round", link, {.RoundId = roundId});
    }
}

// Those who had a place in a round that has been removed before it was over.
void TellPlayersOfRemovedRounds(Request& request, Game const& game, JsonObject const& former)
{
    std::set<int64_t> userIds;
    for (auto const& [roundId, userId] : FindPlaces(former)) {
        auto const round = KnownGame(former).FindRound(roundId);
        if (round && !KnownGame(game.Record).FindRound(roundId) && !IsRoundCompleted(game, *round.Data))
            userIds.insert(userId);
    }
    for (int64_t const userId : userIds)
        Notify(request, userId, "has called off a round of: " + Text(game.Record, "Name"), "round",
            fmt::format("corvelapp://multiround/landingpage/{}", game.Id), {});
}

// Stores the game as it is now, and lets everybody know whom that concerns.
void Store(Request& request, Game& game, JsonObject const& current, JsonObject const& theirs, JsonObject& merged)
{
    Database& database = request.Db;
    CheckGame(request, game, merged);
    // The version rises even if nothing is left of the change: the phone's copy is another one.
    if (!IsMatchUnderWay(game) && KeepPlayedGroups(database, game, merged)) {
        // Some have a new team by now, but no place in the groups that are back.
        SettlePlayers(database, game, theirs, merged);
        KeepPlayedGroups(database, game, merged);
    }
    KeepSides(database, game, merged);
    KeepChangedRoundsOpen(game, merged);
    Merge(game.Record, merged);
    WriteGame(database, game);
    RenewCodes(request, game, current);
    PassOnPlayers(database, game, current);
    FollowGame(request, game, current);
    CorrectGuests(database, game, current);
    TellNewPlayers(request, game, current);
    TellPlayersOfRemovedRounds(request, game, current);
}

}

Game SaveGame(Request& request, int64_t id, Json sent, int64_t parentId)
{
    if (!sent.is_object())
        throw Refusal(400, 400, 1000, "This is no game");
    Database& database = request.Db;
    LocalIds ids(request);
    int64_t const gameId = ids.Add(id, [&] {
        int64_t const newId = MakeGameId(database);
        AddEmptyGame(database, newId, request.UserId);
        return newId;
    });
    Game game = ReadGame(request, gameId, GameRight::Edit);
    bool const isAdopted = parentId != 0 && game.ParentId != parentId;
    if (isAdopted) {
        if (game.ParentId != 0 || game.CreatorId != request.UserId || IsParentEvent(game))
            throw Refusal(400, 400, 1000, "This game can't become a round of the event");
        MakeRoundOf(database, parentId, game);
    }

    Json changes = IsReadOnly(game, request.UserId) ? JsonObject() : SentPart(sent.as_object());
    if (game.ParentId != 0)
        changes.as_object().erase("SuperTeams"); // A round of an event is no event itself.
    CheckShape(changes.as_object());
    GiveRealIds(database, ids, gameId, changes.as_object());
    ids.Replace(changes);
    DropTwins(changes.as_object());

    int64_t const version = Integer(sent, "ConfigVersion");
    OwnEntries const own(request);
    JsonObject const base = FindBase(database, game, own, version, changes.as_object());
    JsonObject const current = SentPart(game.Record);
    KeepUnknown(base, changes);
    JsonObject& theirs = changes.as_object();
    std::string const body = boost::json::serialize(theirs);
    KeepFixedFormats(database, game, base, theirs);
    JsonObject merged = MergeGame(database, game, base, theirs, current);
    bool const hasChanged = merged != current || isAdopted;
    if (game.IsOrganiser || KeepOrganisersChoices(game, request.UserId, current, merged))
        ScheduleGroups(base, theirs, current, merged);
    PassOnFormats(game, KnownGame(base), KnownGame(theirs), KnownGame(current), EditedGame(merged));
    if (hasChanged)
        Store(request, game, current, theirs, merged);
    database.Execute(
        "INSERT OR REPLACE INTO GameBodies VALUES (?, ?, ?, ?, ?)", gameId, version, own.Start(), own.ToText(), body);
    HoldVersion(request, gameId, version);
    LeaveOlderVersions(request, gameId, version);
    ForgetVersions(database, gameId);

    FillResults(request, game, ResultKind::Score, List(sent, "PlayedHoles"), ids);
    FillResults(request, game, ResultKind::Contest, List(sent, "ContestResults"), ids);
    MarkHandicapRounds(database, game);
    return game;
}

void HoldVersion(Request const& request, int64_t gameId, int64_t version)
{
    request.Db.Execute("INSERT OR IGNORE INTO HeldVersions VALUES (?, ?, ?, ?)", gameId, LocalIds(request).Device(),
        version, UnixNow());
}

// What a phone has made itself, as version 0, may come again at any time. The others may for some months: from a backup of
// the phone, which counts as the same device.
static constexpr int64_t OldestBackup = 90 * 86400;

void LeaveOlderVersions(Request const& request, int64_t gameId, int64_t version)
{
    request.Db.Execute(
        "DELETE FROM HeldVersions WHERE GameId = ? AND Device = ? AND Version > 0 AND Version < ? AND Time < ?", gameId,
        LocalIds(request).Device(), version, UnixNow() - OldestBackup);
}

void LeaveVersionsOfOldGames(Database& database)
{
    int64_t const end = UnixNow() - OldestBackup;
    for (int64_t const gameId :
        database.SelectInts("SELECT GameId FROM GameRounds GROUP BY GameId HAVING max(OpenUntil) < ?", end)) {
        if (database.Execute("DELETE FROM HeldVersions WHERE GameId = ? AND Version > 0 AND Time < ?", gameId, end) > 0)
            ForgetVersions(database, gameId);
    }
}

}
