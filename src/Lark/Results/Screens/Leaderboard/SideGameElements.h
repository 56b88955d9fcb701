#pragma once

#include "Lark/Game/Model/Contest.h"
#include "Lark/Game/Model/Engine/EngineResults.h"
#include "Stage/Component.h"

namespace Lark::Controls {

class BottomSheet;
class TextElement;

}

namespace Lark::Game {

class GameEvent;

}

namespace Lark::Media {

class MediaCacheImage;

}

namespace Lark::Setup {

class ContestLeaderboard;

}

namespace Lark::Stage {

class Box;
class Label;

}

namespace Lark::Results {

// A line of the standings of a contest or an extra game.
class ContestListPlayerElement final : public Stage::Component {
public:
    static MemberTable const& Members();
    void Setup(std::string_view position, std::string_view name, std::string_view value, bool isWinner);

private:
    Handle<Stage::Label> _position;
    Handle<Stage::Label> _name;
    Handle<Stage::Label> _value;
    Handle<Stage::Box> _background;
};

// The standings of one kind of contest, hole by hole. It hides itself in a round without that contest.
class ContestListElement final : public Stage::Component {
public:
    static MemberTable const& Members();
    void Setup(Game::GameEvent const& game, Lark::Setup::ContestLeaderboard const& standings);

private:
    Lark::Game::ContestType _type = Lark::Game::ContestType::None;
    Handle<Stage::Node> _rows;
    Handle<Controls::TextElement> _holeHeaderElement;
    Handle<ContestListPlayerElement> _listPlayerElement;
};

// The sheet with what each player has won or lost in the extra game of a format.
class ExtraGamesLeaderboard final : public Stage::Component {
public:
    static MemberTable const& Members();
    void Open(Game::GameEvent const& game, int64_t formatId, std::vector<Game::ExtraGamePlayerObject> const& players);

private:
    Handle<Controls::BottomSheet> _sheet;
    Handle<Media::MediaCacheImage> _adImage;
    Handle<Stage::Node> _rows;
    Handle<Stage::Node> _divider;
    Handle<ContestListPlayerElement> _rowTemplate;
};

}
