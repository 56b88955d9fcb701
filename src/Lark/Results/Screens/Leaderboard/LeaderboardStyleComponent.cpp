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
        UpdateStyle(GameManager::Current().get());
    }

    void OnDisable() override { _gameChanged.End(); }

    void UpdateStyle(Game::GameEvent const* game)
    {
        using Style = Shell::GameLeaderboardStyle;
        static constexpr Color Style::* Colors[] = {&Style::BlueTeamColor, &Style::RedTeamColor, &Style::TitleTextColor,
            &Style::HighlightedTabIndicatorBgColor, &Style::HighlightedTabIndicatorTextColor, &Style::TieColor,
            &Style::FinalTieColor, &Style::TopBarTextColor, &Style::TopBarBackgroundColor};
        if (auto const graphic = GetNode()->GetComponent<Graphic>(); graphic && game)
            graphic->SetColor(Shell::ColorManager::GetGameLeaderboardStyle(game).*Colors[int(_colorType)]);
    }

    LeaderboardUIColorType _colorType = LeaderboardUIColorType::TitleTextColor;
    Subscription _gameChanged;
};

static auto const Registered = ComponentType::Add<LeaderboardStyleComponent>("LeaderboardStyleComponent");

}
