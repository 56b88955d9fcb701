#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "Core/DateTime.h"
#include "Core/JsonValue.h"
#include "Core/LiveList.h"
#include "Core/Record.h"
#include "Lark/Ads/Model/AdSpot.h"
#include "Lark/Game/Model/EntryNumber.h"
#include "Lark/Game/Model/NotifiedObject.h"
#include "Lark/Game/Model/Player.h"
#include "Lark/Game/Model/RelatedGame.h"

namespace Lark::Game {

enum class GameEventType { Single = 0, UserTournament = 100, RedsVsBlue = 200, Organization = 300 };

// Base class of a game and of the parent event of several games.
//
// PropertyChanged is also raised for changes of the event's rounds, groups, teams and players.
class EventBase : public NotifiedObject {
public:
    std::string SlopeRule = "WHS"; // Courses::SlopeRule as text.
    int ConfigVersion = 0;
    int64_t CreatorId = 0;
    std::string TournamentType; // See TournamentUtils; empty for a single game.
    std::string GameCode; // From here on, fields are received from the server but never sent.
    std::string ViewCode; // The codes let others join and watch.
    bool IsMultiround = false;
    JsonValue Conversation; // As received.
    DateTime LastHcpRefresh;
    std::vector<RelatedGame> Children;
    std::vector<Ads::AdSpot> SponsorElements;
    EntryNumbers Entries; // Made on this device.
    LiveList<PlayerPtr> Players;

    EventBase() = default;
    EventBase(int64_t id, std::string name, int64_t creatorId, std::string slopeRule, DateTime startTime);
    EventBase(EventBase const&) = delete;
    EventBase& operator=(EventBase const&) = delete;
    virtual ~EventBase() = default;

    int64_t Id() const { return _id; } // Negative for an event created on this device, until the server has stored it.
    void SetId(int64_t id) { Change(_id, id); }
    std::string const& Name() const { return _name; }
    void SetName(std::string name) { Change(_name, std::move(name)); }
    bool IsPrivate() const { return _isPrivate; }
    void SetIsPrivate(bool isPrivate) { Change(_isPrivate, isPrivate); }
    bool IsConfigured() const { return _isConfigured; } // Setup is complete, so it may be sent to the server.
    void SetIsConfigured(bool isConfigured) { Change(_isConfigured, isConfigured); }
    DateTime StartTime() const { return _startTime; } // UTC without seconds. Default: none.
    void SetStartTime(DateTime startTime);
    int PlayerLimit() const { return _playerLimit; }
    void SetPlayerLimit(int playerLimit) { Change(_playerLimit, playerLimit); }
    std::string const& Description() const { return _description; }
    void SetDescription(std::string description) { Change(_description, std::move(description)); }
    // "first-name-only", "init-last", "init-first", "init-both"; anything else shows full names.
    std::string const& NameDisplayMode() const { return _nameDisplayMode; }
    void SetNameDisplayMode(std::string mode) { Change(_nameDisplayMode, std::move(mode)); }
    bool ForceRoundScoreVerification() const { return _forceRoundScoreVerification; }
    void SetForceRoundScoreVerification(bool force) { Change(_forceRoundScoreVerification, force); }

    virtual GameEventType GetGameEventType() const = 0;
    virtual bool IsCreator(int64_t userId) const = 0;

    std::vector<PlayerPtr> GetPlayers(bool includeDeleted = false) const;
    PlayerPtr GetPlayer(int64_t userId, bool includeDeleted = false) const;
    bool HasPlayer(int64_t userId, bool includeDeleted = false) const; // Those who have left count as deleted.

    // For code that changes the lists.
    using NotifiedObject::OnPropertyChanged;

    static MemberTable const& Members();

protected:
    // Also moves the listeners and the subscriptions to the children: only for GameEvent::TakeOver.
    EventBase& operator=(EventBase&&) = default;
    void UnwatchAll() { _children.clear(); }

    // Forwards the child's change notifications. Watching a child twice has no further effect.
    void Watch(NotifiedObject& child);

    // Adds the player, or replaces the entry of the same user, even a deleted one. Returns the stored player.
    PlayerPtr StorePlayer(PlayerPtr const& player);

    // Removes a player who only exists on this device; marks others as deleted.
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
