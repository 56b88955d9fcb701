#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "Core/DateTime.h"
#include "Core/JsonValue.h"
#include "Core/NotifiedObject.h"
#include "Core/Record.h"
#include "Lark/Ads/Model/AdSpot.h"
#include "Lark/Game/Model/Player.h"
#include "Lark/Game/Model/RelatedGame.h"

namespace Lark::Game {

enum class GameEventType { Single = 0, UserTournament = 100, RedsVsBlue = 200, Organization = 300 };

// What a game and the parent event of several games have in common.
//
// Whoever listens to the event's PropertyChanged hears of every change inside it, under the name of what has changed:
// the event passes on what its rounds, groups, teams and players say.
class EventBase : public NotifiedObject {
public:
    std::string SlopeRule = "WHS"; // Courses::SlopeRule as text.
    int ConfigVersion = 0;
    int64_t CreatorId = 0;
    std::string TournamentType; // See TournamentUtils; empty for a single game.
    std::string GameCode; // From here on the server tells, and is never told.
    std::string ViewCode; // The codes let others join and watch.
    bool IsMultiround = false;
    JsonValue Conversation; // As received.
    DateTime LastHcpRefresh;
    std::vector<RelatedGame> Children;
    std::vector<Ads::AdSpot> SponsorElements;
    std::vector<PlayerPtr> Players; // Deleted ones too.

    EventBase() = default;
    EventBase(int64_t id, std::string name, int64_t creatorId, std::string slopeRule, DateTime startTime);
    EventBase(EventBase const&) = delete;
    EventBase& operator=(EventBase const&) = delete;
    virtual ~EventBase() = default;

    int64_t Id() const { return _id; } // Negative until the server knows an event that was made here.
    void SetId(int64_t id) { Change(_id, id, "Id"); }
    std::string const& Name() const { return _name; }
    void SetName(std::string name) { Change(_name, std::move(name), "Name"); }
    bool IsPrivate() const { return _isPrivate; }
    void SetIsPrivate(bool isPrivate) { Change(_isPrivate, isPrivate, "IsPrivate"); }
    bool IsConfigured() const { return _isConfigured; } // Set up, so that the server may know.
    void SetIsConfigured(bool isConfigured) { Change(_isConfigured, isConfigured, "IsConfigured"); }
    DateTime StartTime() const { return _startTime; } // Universal time without seconds. Default: none.
    void SetStartTime(DateTime startTime);
    int PlayerLimit() const { return _playerLimit; }
    void SetPlayerLimit(int playerLimit) { Change(_playerLimit, playerLimit, "PlayerLimit"); }
    std::string const& Description() const { return _description; }
    void SetDescription(std::string description) { Change(_description, std::move(description), "Description"); }
    // "first-name-only", "init-last", "init-first", "init-both"; anything else shows full names.
    std::string const& NameDisplayMode() const { return _nameDisplayMode; }
    void SetNameDisplayMode(std::string mode) { Change(_nameDisplayMode, std::move(mode), "NameDisplayMode"); }
    bool ForceRoundScoreVerification() const { return _forceRoundScoreVerification; }
    void SetForceRoundScoreVerification(bool force)
    {
        Change(_forceRoundScoreVerification, force, "ForceRoundScoreVerification");
    }

    virtual GameEventType GetGameEventType() const = 0;
    virtual bool IsCreator(int64_t userId) const = 0;

    std::vector<PlayerPtr> GetPlayers(bool includeDeleted) const;
    PlayerPtr GetPlayer(int64_t userId, bool includeDeleted) const;
    bool HasPlayer(int64_t userId, bool includeDeleted) const { return GetPlayer(userId, includeDeleted) != nullptr; }

    // For what changes the lists.
    using NotifiedObject::OnPropertyChanged;

    static MemberTable const& Members();

protected:
    // Passes on the child's notifications from now on, once.
    void Watch(NotifiedObject& child);

    // Puts the player into the list, or into the place of the same user, deleted or not. The one in the list.
    PlayerPtr StorePlayer(PlayerPtr const& player);

    // Who was made here leaves the list, others are marked.
    void DeletePlayerRecord(int64_t userId);

private:
    int64_t _id = 0;
    std::string _name;
    bool _isPrivate = false;
    bool _isConfigured = false;
    DateTime _startTime;
    int _playerLimit = 0;
    std::string _description;
    std::string _nameDisplayMode;
    bool _forceRoundScoreVerification = false;
    std::unordered_map<NotifiedObject const*, Subscription> _children;
};

}
