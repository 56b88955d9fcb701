#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "Lark/Game/Model/EventRound.h"
#include "Stage/Component.h"

namespace Lark::Tournaments {

// Three buttons that give a slot's formats for singles, for pairs or for teams: UI/Tournaments/Formats/Filter.
class MultiroundGameFormatFilter final : public Stage::Component {
public:
    using OnFilterSelected = std::function<void(std::vector<int64_t> const& formatIds)>;

    static MemberTable const& Members();

    void Setup(Game::EventRound const& round, bool isPrimary, OnFilterSelected callback);

private:
    void OnClick_SelectFilter(int filter); // A PlayersMode.

    std::vector<int64_t> _formats;
    OnFilterSelected _callback;
};

}
