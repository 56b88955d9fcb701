#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"

namespace Lark::Stage {
class Label;
}

namespace Lark::Setup {

class GameFormatSections;

// A page of the formats that can be a round's primary game or its side game: UI/Setup/Formats/ListPage.
class GameFormatListPage final : public Stage::Component {
public:
    using BadgeOf = std::function<std::string(int64_t formatId)>; // The URL of a picture, or empty.

    static MemberTable const& Members();

    void Open(bool isPrimary, bool keepsPosition);
    void Show(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::EventType event,
        BadgeOf const& badgeOf = {});
    int64_t SelectedFormat(Game::EventRound const& round) const;

private:
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _subTitle;
    Handle<GameFormatSections> _sections;
    bool _isPrimary = true;
};

}
