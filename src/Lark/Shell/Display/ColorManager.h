#pragma once

#include <string_view>

#include "Core/Record.h"
#include "Stage/Color.h"

namespace Lark::Game {

class GameEvent;
enum class GameEventType;

}

namespace Lark::Shell {

enum class ViewHeaderStyleType { White, Gray, Clear, HCP };
EnumNames const& NamesOf(ViewHeaderStyleType);

struct HeaderColorItem {
    Stage::Color ButtonBGColor;
    Stage::Color ButtonIconColor;
    Stage::Color HeaderBGColor;
    Stage::Color HeaderTextColor;

    static MemberTable const& Members();
};

struct ColorGradient {
    Stage::Color StartColor;
    Stage::Color EndColor;
    float Angle = 0; // Degrees, counter-clockwise: 0 goes to the right, -90 downwards.
    float Center = 0.5f;

    static MemberTable const& Members();
};

// The looks of a leaderboard, by the kind of its game.
struct GameLeaderboardStyle {
    Game::GameEventType Type{};
    ColorGradient HeaderGradient;
    ColorGradient BackgroundGradient;
    float LeaderboardTopPadding = 12;
    Stage::Color HighlightedTabIndicatorBgColor;
    Stage::Color HighlightedTabIndicatorTextColor;
    Stage::Color TitleTextColor;
    Stage::Color BlueTeamColor;
    Stage::Color RedTeamColor;
    Stage::Color TieColor;
    Stage::Color FinalTieColor;
    Stage::Color TopBarTextColor;
    Stage::Color TopBarBackgroundColor;
    Stage::Color StatusBarColor;
    Stage::Color ScorecardDefaultHeaderFontColor;
    Stage::Color ScorecardTieHeaderFontColor = Stage::Color::Black();
    Stage::Color ScorecardTieColor;
    Stage::Color ScorecardFinalTieColor;

    static MemberTable const& Members();
};

// The theme's colours, for code; templates use their names directly. The values are in resources/theme.xml, the styles
// of headers and leaderboards in resources/ColorManager.json.
class ColorManager {
public:
    // White for an unknown name.
    static Stage::Color GetColor(std::string_view name);
    // The default style without a game.
    static GameLeaderboardStyle const& GetGameLeaderboardStyle(Game::GameEvent const* game);
    // Null when the style isn't described.
    static HeaderColorItem const* GetViewHeaderStyle(ViewHeaderStyleType type);
};

}
