#pragma once

#include <string_view>
#include <utility>

#include "Core/Event.h"

namespace Lark {

// Base class of observable model objects: games, rounds, teams, players.
class NotifiedObject {
public:
    // Raised with the name of the property, after its new value is stored.
    Event<std::string_view> PropertyChanged;

protected:
    void OnPropertyChanged(std::string_view propertyName) const { PropertyChanged(propertyName); }

    // Stores the value and raises PropertyChanged, unless it equals the old one.
    template<typename T>
    void Change(T& field, T value, std::string_view propertyName)
    {
        if (field == value)
            return;
        field = std::move(value);
        OnPropertyChanged(propertyName);
    }
};

}
