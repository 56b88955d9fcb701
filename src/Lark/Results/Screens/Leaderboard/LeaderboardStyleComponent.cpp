/*
 * Colours a node's Graphic from the leaderboard style of the current game. Which colour is used
 * depends on the _colorType field, whose values have text names in NamesOf. While the component is
 * enabled, each change of game leads through UpdateStyle to ColorOf, which picks the matching
 * colour from the style. Without a game the graphic keeps the colour it has.
 */
#include "Core/EnumNames.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Stage/Component.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Results {

using namespace Stage;
namespace GameManager = GameSession::GameManager;

// A new value also needs its name in NamesOf and its case in ColorOf.
enum class LeaderboardUIColorType {
    BlueTeamColor,
    RedTeamColor,
    TitleTextColor,
    HighlightedTabBackgroundColor,
    HighlightedTabTextColor,
    TieColor,
    TieFinalColor,
    TopBarTextColor,
    TopBarBackgroundColor,
};

EnumNames const& NamesOf(LeaderboardUIColorType)
{
    using enum LeaderboardUIColorType;
    static EnumNames const names{{"BlueTeamColor", BlueTeamColor}, {"RedTeamColor", RedTeamColor},
        {"TitleTextColor", TitleTextColor}, {"HighlightedTabBackgroundColor", HighlightedTabBackgroundColor},
        {"HighlightedTabTextColor", HighlightedTabTextColor}, {"TieColor", TieColor}, {"TieFinalColor", TieFinalColor},
        {"TopBarTextColor", TopBarTextColor}, {"TopBarBackgroundColor", TopBarBackgroundColor}};
    return names;
}

static Color ColorOf(LeaderboardUIColorType type, Shell::GameLeaderboardStyle const& style)
{
    switch (type) {
    case LeaderboardUIColorType::BlueTeamColor:
        return style.BlueTeamColor;
    case LeaderboardUIColorType::RedTeamColor:
        return style.RedTeamColor;
    case LeaderboardUIColorType::TitleTextColor:
        return style.TitleTextColor;
    case LeaderboardUIColorType::HighlightedTabBackgroundColor:
        return style.HighlightedTabIndicatorBgColor;
    case LeaderboardUIColorType::HighlightedTabTextColor:
        return style.HighlightedTabIndicatorTextColor;
    case LeaderboardUIColorType::TieColor:
        return style.TieColor;
    // The style has its own names for some colours: TieFinalColor is FinalTieColor there, and the
    // highlighted tab's colours have "Indicator" in theirs.
    case LeaderboardUIColorType::TieFinalColor:
        return style.FinalTieColor;
    case LeaderboardUIColorType::TopBarTextColor:
        return style.TopBarTextColor;
    case LeaderboardUIColorType::TopBarBackgroundColor:
        return style.TopBarBackgroundColor;
    }
    // Reached only by a value that has no case above; the result is a default Color.
    return {};
}

// Gives the box or the label of its node a colour of the current game's leaderboard style.
class LeaderboardStyleComponent final : public Component {
public:
    static MemberTable const& Members()
    {
        static auto const table =
            MemberTable::Of<LeaderboardStyleComponent>({Field<&LeaderboardStyleComponent::_colorType>()});
        return table;
    }

private:
    void OnEnable() override
    {
        _gameChanged = GameManager::OnGameChanged().Add(
            [this](auto const& game, auto const&, auto const&) { UpdateStyle(game.get()); });
        // The subscription reports changes from now on, so the game that is already current has to
        // be applied here.
        UpdateStyle(GameManager::Current().get());
    }

    // The callback holds this, so it must not outlive the time the component is enabled.
    void OnDisable() override { _gameChanged.End(); }

    void UpdateStyle(Game::GameEvent const* game)
    {
        // Both can be null: the node may have no Graphic, and there may be no current game.
        if (auto const graphic = GetNode()->GetComponent<Graphic>(); graphic && game)
            graphic->SetColor(ColorOf(_colorType, Shell::ColorManager::GetGameLeaderboardStyle(game)));
    }

    LeaderboardUIColorType _colorType = LeaderboardUIColorType::TitleTextColor;
    Subscription _gameChanged;
};

static auto const Registered = ComponentType::Add<LeaderboardStyleComponent>("LeaderboardStyleComponent");

}
