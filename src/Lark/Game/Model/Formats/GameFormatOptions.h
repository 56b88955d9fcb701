#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Core/Record.h"

namespace Lark::Game::GameFormatOptions {

// The values that the user can pick for one setting of a format.
struct Option {
    std::string Name; // What the scoring engine calls the setting.
    std::vector<std::string> Values; // In English.
    std::vector<int> GEValues; // The engine's number for each.

    std::vector<std::string> GetLocalizedValues() const; // As shown, in the order of the values.
    std::string GetValueByGEValue(int geValue) const; // As shown; the first one for an unknown number.
    int GetValueIndexByGEValue(int geValue) const; // 0 for an unknown number.
    int GetGEValue(int valueIndex) const; // -1 outside the list.

    static MemberTable const& Members();
};

// From resources/GameFormatOptions.json; null when there is no such option.
Option const* GetOptionByName(std::string_view name);

}
