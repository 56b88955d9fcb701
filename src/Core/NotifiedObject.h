#pragma once

#include <string_view>

#include "Core/Event.h"

namespace Lark {

// Base of the model objects that screens watch: games, rounds, teams, players.
class NotifiedObject {
public:
    // Raised with the name of the property, after its new value is stored.
    Event<std::string_view> PropertyChanged;

protected:
    void OnPropertyChanged(std::string_view propertyName) const { PropertyChanged(propertyName); }
};

}
