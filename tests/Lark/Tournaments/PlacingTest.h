/*
 * Gives the tests of teams and groups a short notation for who sits where, and the gestures to
 * change it. Nothing is cached: each helper reads the current game and round anew, so it stays
 * right when a reload replaces the objects. Tests therefore address groups by index and players by
 * name.
 */
#pragma once

#include <string>

#include "Core/Hub.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Tournaments/EventTest.h"
#include "Stage/Node.h"

namespace Lark::Tournaments {

// Players are named by their last names here: "1", "2", ... for the guests, and "me".
struct PlacingTest : EventTest {
    static Game::GameEvent& Current() { return *GameSession::GameManager::Current(); }

    static std::vector<Game::RoundGroupPtr> Groups()
    {
        return Current().GetGroups(GameSession::GameManager::CurrentRoundId());
    }

    // The id has to belong to a player of the current game, as the result of the lookup is used
    // unchecked.
    std::string NameOf(int64_t userId) const { return userId == Me ? "me" : Current().GetPlayer(userId)->LastName; }

    Game::PlayerPtr Named(std::string const& name) const
    {
        for (auto const& player : Current().GetPlayers()) {
            if (NameOf(player->UserId) == name)
                return player;
        }
        return nullptr;
    }

    // "1 - 3|2": the groups, slot by slot.
    std::string Seats() const
    {
        std::string text;
        for (bool isFirst = true; auto const& group : Groups()) {
            text += std::exchange(isFirst, false) ? "" : "|";
            // Free slots before a player become dashes, so a lone guest 3 in slot 3 reads "- - 3".
            // Free slots after the last player leave no trace: "5 2 3" may still have a fourth
            // place.
            for (int order = 1; auto const& entry : group->GetPlayersInOrder()) {
                for (; order < entry.Order; ++order)
                    text += order == 1 ? "-" : " -";
                text += (order++ == 1 ? "" : " ") + NameOf(entry.UserId);
            }
        }
        return text;
    }

    // The first tile of the pool, so many times.
    void TapPool(int count = 1)
    {
        for (; count > 0; --count) {
            TapNode("PoolPages/Tile1");
            Settle();
        }
    }

    // A tap on a place that may be out of view.
    void Choose(Game::GroupPlacementData const& place)
    {
        // Sends the page the message directly, so the tile needn't be on the screen.
        Hub::Publish(place);
        Step(2);
    }

    void ChooseSlot(size_t group, int order, int64_t side = 0)
    {
        Game::GroupPlacementData place{.GroupId = Groups().at(group)->Id(), .SuperTeamId = side, .Order = order};
        // Groups count from 0 and slots from 1. UserId is filled in when somebody has the slot and
        // keeps its default when it is free.
        for (auto const& entry : Groups().at(group)->GetPlayers())
            place.UserId = entry.Order == order ? entry.UserId : place.UserId;
        Choose(place);
    }

    void SwipeAndDelete(std::string_view node)
    {
        Settle();
        // The height is read after settling, since a list still in motion would put the swipe on
        // another row.
        float const y = FindNode(node)->WorldPosition().Y;
        Drag({900, y}, {300, y});
        TapNode("Delete");
    }

    void AddGroup()
    {
        auto const count = Groups().size();
        // Pushes the list upwards, as the button may lie below the visible part.
        for (int drag = 0; drag < 2; ++drag)
            Drag({540, 1000}, {540, 1700});
        Tap("Add group");
        Settle();
        REQUIRE(Groups().size() == count + 1);
    }

    // What the server has of the current game.
    void Reload()
    {
        // Lets changes under way reach the server first. Otherwise the refresh could bring back a
        // state without them.
        Settle();
        REQUIRE(!Await(GameSession::GameManager::ForceRefreshCurrentGame()));
        Settle();
    }
};

}
