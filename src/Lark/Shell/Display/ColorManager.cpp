/*
 * Looks up theme colours by name, and the styles of headers and leaderboards by type. The styles
 * come from one JSON resource, which is read at the first request and then kept, so the references
 * and pointers handed out stay valid. Each leaderboard style is described there only by its
 * differences from the default style, and is completed while reading. The member tables at the end
 * connect the JSON keys with the fields.
 */
#include "Lark/Shell/Display/ColorManager.h"

#include <algorithm>

#include "Core/EnumNames.h"
#include "Core/Json.h"
#include "Core/JsonValue.h"
#include "Core/Log.h"
#include "Core/MemberTable.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Resources.h"
#include "Stage/Templates/TextForms.h"
#include "Stage/Templates/Theme.h"

namespace Lark::Shell {

using namespace Stage;

namespace {

struct ViewHeaderStyle {
    // Written as text in the JSON, with the names that NamesOf lists.
    ViewHeaderStyleType StyleType{};
    HeaderColorItem StyleItem;

    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<ViewHeaderStyle>({
            Field<&ViewHeaderStyle::StyleType>("styleType").AsText(),
            Field<&ViewHeaderStyle::StyleItem>("styleItem"),
        });
        return table;
    }
};

struct Styles {
    std::vector<ViewHeaderStyle> ViewHeaderStyles;
    GameLeaderboardStyle DefaultStyle;
    // Kept as raw JSON, because they can only be applied once the default style has been read.
    std::vector<JsonValue> Differences; // Of the other leaderboard styles.
    std::vector<GameLeaderboardStyle> LeaderboardStyles;

    static MemberTable const& Members()
    {
        // LeaderboardStyles is missing here on purpose: the key "leaderboardStyles" fills
        // Differences, from which Get works out the full styles.
        static auto const table = MemberTable::Of<Styles>({
            Field<&Styles::ViewHeaderStyles>("viewHeaderStyles"),
            Field<&Styles::DefaultStyle>("defaultStyle"),
            Field<&Styles::Differences>("leaderboardStyles"),
        });
        return table;
    }

    static Styles const& Get()
    {
        // The static is initialised once, even if several threads ask at the same time. Changes to
        // the resource need a restart to show.
        static auto const styles = [] {
            Styles read;
            // An error is logged and not passed on. Whatever has been read by then is used, and
            // the rest keeps its initial values.
            if (auto const error = Json::ReadInto(read, Resources::Read(Resources::Find("ColorManager.json"))))
                Log::Error("ColorManager.json: " + error->Message);
            for (auto const& difference : read.Differences) {
                // Starts from a copy of the default, over which the difference is then read. If
                // the default has a top padding of 12 and the difference names only a type and a
                // tie colour, the result has the new type and colour and still a padding of 12.
                auto style = read.DefaultStyle;
                // ReadInto takes text, so the parsed difference is written out again first. A
                // style with an error is logged but still added.
                if (auto const error = Json::ReadInto(style, Json::Write(difference)))
                    Log::Error("ColorManager.json: " + error->Message);
                read.LeaderboardStyles.push_back(std::move(style));
            }
            return read;
        }();
        return styles;
    }
};

}

Color ColorManager::GetColor(std::string_view name) { return Theme::FindColor(name).value_or(Color::White()); }

GameLeaderboardStyle const& ColorManager::GetGameLeaderboardStyle(Game::GameEvent const* game)
{
    auto const& styles = Styles::Get();
    if (!game)
        return styles.DefaultStyle;
    // The first style of the game's type wins if the resource lists several. A type without a
    // style of its own gets the default.
    auto const found =
        std::ranges::find(styles.LeaderboardStyles, game->GetGameEventType(), &GameLeaderboardStyle::Type);
    return found == styles.LeaderboardStyles.end() ? styles.DefaultStyle : *found;
}

HeaderColorItem const* ColorManager::GetViewHeaderStyle(ViewHeaderStyleType type)
{
    auto const& styles = Styles::Get().ViewHeaderStyles;
    auto const found = std::ranges::find(styles, type, &ViewHeaderStyle::StyleType);
    // Points into the static styles, so callers may keep it but don't own it.
    return found == styles.end() ? nullptr : &found->StyleItem;
}

EnumNames const& NamesOf(ViewHeaderStyleType)
{
    // The texts are what "styleType" may say in the JSON, so changing one here means changing the
    // resource too.
    static EnumNames const names{{"White", ViewHeaderStyleType::White}, {"Gray", ViewHeaderStyleType::Gray},
        {"Clear", ViewHeaderStyleType::Clear}, {"HCP", ViewHeaderStyleType::HCP}};
    return names;
}

MemberTable const& HeaderColorItem::Members()
{
    static auto const table = MemberTable::Of<HeaderColorItem>({
        Field<&HeaderColorItem::ButtonBGColor>(),
        Field<&HeaderColorItem::ButtonIconColor>(),
        Field<&HeaderColorItem::HeaderBGColor>(),
        Field<&HeaderColorItem::HeaderTextColor>(),
    });
    return table;
}

MemberTable const& ColorGradient::Members()
{
    static auto const table = MemberTable::Of<ColorGradient>({
        Field<&ColorGradient::StartColor>(),
        Field<&ColorGradient::EndColor>(),
        Field<&ColorGradient::Angle>(),
        Field<&ColorGradient::Center>(),
    });
    return table;
}

MemberTable const& GameLeaderboardStyle::Members()
{
    using Style = GameLeaderboardStyle;
    // The first four entries give no key, while the others spell theirs out. Renaming a member
    // leaves a spelled-out key as it is, but may change what the resource has to say for the first
    // four.
    static auto const table = MemberTable::Of<Style>({
        Field<&Style::Type>(),
        Field<&Style::HeaderGradient>(),
        Field<&Style::BackgroundGradient>(),
        Field<&Style::LeaderboardTopPadding>(),
        Field<&Style::HighlightedTabIndicatorBgColor>("highlightedTabIndicatorBgColor"),
        Field<&Style::HighlightedTabIndicatorTextColor>("highlightedTabIndicatorTextColor"),
        Field<&Style::TitleTextColor>("titleTextColor"),
        Field<&Style::BlueTeamColor>("blueTeamColor"),
        Field<&Style::RedTeamColor>("redTeamColor"),
        Field<&Style::TieColor>("tieColor"),
        Field<&Style::FinalTieColor>("finalTieColor"),
        Field<&Style::TopBarTextColor>("topBarTextColor"),
        Field<&Style::TopBarBackgroundColor>("topBarBackgroundColor"),
        Field<&Style::StatusBarColor>("statusBarColor"),
        Field<&Style::ScorecardDefaultHeaderFontColor>("scorecardDefaultHeaderFontColor"),
        Field<&Style::ScorecardTieHeaderFontColor>("scorecardTieHeaderFontColor"),
        Field<&Style::ScorecardTieColor>("scorecardTieColor"),
        Field<&Style::ScorecardFinalTieColor>("scorecardFinalTieColor"),
    });
    return table;
}

}
