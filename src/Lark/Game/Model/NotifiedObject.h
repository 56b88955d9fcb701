#pragma once

#include <utility>

#include "Core/Event.h"

namespace Lark::Game {

// What has changed in a game, as far as it matters to those who send it.
enum class GameChange {
    Content, // Sent with the whole game.
    Results, // Scores of holes and contests, which are sent on their own.
};

// Base class of a game and of its rounds, groups, teams and players.
class NotifiedObject {
public:
    Event<GameChange> PropertyChanged; // Raised after the new value is stored.

protected:
    void OnPropertyChanged(GameChange change = GameChange::Content) const { PropertyChanged(change); }

    // Stores the value and raises PropertyChanged, unless it equals the old one.
    template<typename T>
    void Change(T& field, T value)
    {
        if (field == value)
            return;
        field = std::move(value);
        OnPropertyChanged();
    }
};

}
