/*
 * Turns a scorecard or a match into rows of a ScorecardBuilder grid, one nine at a time. Begin
 * comes first: it empties the grid and tells whether the nine is to be drawn. AddStrokePlay or
 * AddMatchPlay then adds the rows from the top. A row has nine hole cells and a last cell, even
 * where that is empty, so that the columns line up, and a hole missing from the data still gets
 * its cell.
 */
#include "Lark/Results/Screens/Cards/ScorecardRows.h"

#include "Core/Format.h"
#include "Core/Text.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/GameSession/Model/ScorecardExtensions.h"
#include "Lark/GameSession/Screens/ScoreStickerUtils.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Results/Screens/Cards/ScorecardBuilder.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/PoolingSystem.h"

#include <ranges>

namespace Lark::Results::ScorecardRows {

using namespace Game;
using namespace GameSession;
using Shell::ColorManager;
using Texts::ScriptLocalization::Get;

namespace {

// Nine numbers from the first hole: 1 to 9 for the front, 10 to 18 for the back. Full18 would give
// the front nine.
auto HolesOf(HolesType nine) { return std::views::iota(FirstHole(nine), FirstHole(nine) + 9); }

// A row with a text for each hole.
void AddTexts(ScorecardBuilder& grid, HolesType nine, std::string_view title, ScorecardRowStyle const& style,
    std::invocable<int> auto textOf, std::string_view sum)
{
    grid.AddRow(title, style);
    for (int const number : HolesOf(nine))
        grid.AddCell(textOf(number));
    // Added even when the sum is empty. The last cell would stay hidden otherwise, and the hole
    // cells would spread into its width.
    grid.AddCell(sum, /*isLast=*/true);
}

void AddHeader(ScorecardBuilder& grid, HolesType nine, ScorecardRowStyle const& style)
{
    auto const sum =
        nine == HolesType::Back9 ? Get("LeaderboardScoreCardScript_10") : Get("LeaderboardScoreCardScript_7");
    AddTexts(grid, nine, Get("LeaderboardScoreCardScript_6"), style, [](int n) { return std::to_string(n); }, sum);
}

void AddScores(ScorecardBuilder& grid, Scorecard const& card, HolesType nine, ScoreLook look)
{
    auto const style = ScorecardRowStyle::Score();
    grid.AddRow(Get("Scorecard_Score"), style);
    for (int const number : HolesOf(nine)) {
        auto const hole = ScorecardExtensions::GetHole(card, number);
        // With stickers the text stays empty, because the sticker shows the score instead.
        auto const cell = grid.AddCell(hole && look == ScoreLook::Plain ? hole->Score : "");
        if (look == ScoreLook::Plain)
            continue;
        bool const isHidden = GameScoringUtils::IsHiddenHole(card.PlayerId, number);
        // A hidden hole gets its sticker even with a blank score; a blank hole that isn't hidden
        // stays empty.
        if (!hole || (Text::IsBlank(hole->Score) && !isHidden))
            continue;

        auto const sticker = ScoreStickerUtils::GetStickerByGoodness(
            *hole, cell->GetNode(), {.IsHiddenHole = isHidden, .FontSize = style.FontSize});
        cell->SetSticker(sticker);
        // Set after the score's sticker, so that it lies on top. Left off a hidden hole, where it
        // would give away that the skin was won.
        if (card.IsSkins && hole->SkinWon && !isHidden)
            cell->SetSticker(Stage::PoolingSystem::Get("UI/Results/Cards/SkinMark"));
    }
    bool const isBack = nine == HolesType::Back9;
    grid.AddCell(
        isBack ? ScorecardExtensions::InScoreString(card) : ScorecardExtensions::OutScoreString(card), /*isLast=*/true);
}

ScorecardRowStyle MatchHeaderStyle(Shell::GameLeaderboardStyle const& colors, MatchplayData const& match)
{
    auto style = ScorecardRowStyle::Header();
    style.TextColor = colors.ScorecardDefaultHeaderFontColor;
    // Winner is tested before IsEnded, so a match still in play already has the colour of the side
    // that Winner names. IsEnded merely separates a final tie from a running one, which also
    // changes the text colour.
    if (match.Winner != MatchPlayWinner::Tied) {
        style.BackgroundColor = match.Winner == MatchPlayWinner::Left ? colors.RedTeamColor : colors.BlueTeamColor;
    } else if (match.IsEnded) {
        style.BackgroundColor = colors.ScorecardFinalTieColor;
    } else {
        style.BackgroundColor = colors.ScorecardTieColor;
        style.TextColor = colors.ScorecardTieHeaderFontColor;
    }
    return style;
}

Stage::Color SideColor(Shell::GameLeaderboardStyle const& colors, MatchPlayWinner side)
{
    if (side == MatchPlayWinner::Tied)
        return ColorManager::GetColor("LEADERBOARD_BLACK");
    return side == MatchPlayWinner::Left ? colors.RedTeamColor : colors.BlueTeamColor;
}

void AddSide(ScorecardBuilder& grid, GameEvent const* game, MatchplayData const& match, HolesType nine,
    MatchPlayWinner side, int sum)
{
    using namespace GameLocalizationExtensions;
    bool const isLeft = side == MatchPlayWinner::Left;
    auto const name = game ? GetFirstName(*game, isLeft ? match.LeftPlayerId : match.RightPlayerId) : "";
    auto style = ScorecardRowStyle::Score();
    style.TitleSize = 30;
    // A space, not an empty title: that would hide the first cell, and the scores would slide left
    // out of their columns.
    auto const row = grid.AddRow(name.empty() ? " " : Texts::Outside(name), style);
    row->GetFirstCell()->SetTextColor(SideColor(ColorManager::GetGameLeaderboardStyle(game), side));

    auto const getSticker =
        isLeft ? ScoreStickerUtils::GetRedMatchplaySticker : ScoreStickerUtils::GetBlueMatchplaySticker;
    bool hasScores = false;
    for (int const number : HolesOf(nine)) {
        auto const cell = grid.AddCell("");
        auto const hole = match.GetHole(number).value_or(MatchplayHole());
        auto const& score = isLeft ? hole.LeftPlayerScore : hole.RightPlayerScore;
        if (Text::IsBlank(score))
            continue;
        // A dash gets a sticker but doesn't count as a score. With "-" on every hole the sum stays
        // blank; a single "4" among them makes it appear.
        hasScores |= score != "-";
        cell->SetSticker(getSticker(hole.Winner == side, cell->GetNode(), score, style.FontSize));
    }
    grid.AddCell(hasScores ? std::to_string(sum) : "", /*isLast=*/true);
}

}

int FirstHole(HolesType nine) { return nine == HolesType::Back9 ? 10 : 1; }

std::string Compact(std::string_view text)
{
    auto compact = Text::ToUpper(text);
    // Other characters stay, so "3&2" comes out unchanged.
    std::erase_if(compact, [](char c) { return c == '.' || c == ' '; });
    return compact;
}

bool Begin(ScorecardBuilder& grid, HolesType holes, HolesType nine)
{
    // Full18 has both nines. A Front9 card asked for Back9 gives false, and its grid is emptied
    // and hidden, so that no rows of an earlier card remain.
    bool const hasNine = holes == nine || holes == HolesType::Full18;
    grid.Clear();
    grid.GetNode()->SetActive(hasNine);
    return hasNine;
}

void AddStrokePlay(ScorecardBuilder& grid, Scorecard const& card, HolesType nine, ScoreLook look)
{
    bool const isBack = nine == HolesType::Back9;
    // Makes a text function for one int field of a hole. The inner lambda copies field, a
    // parameter that is gone by the time AddTexts calls it, while card is captured by reference
    // and outlives the call.
    auto const numberOf = [&](int ScorecardHole::* field) {
        return [&card, field](int number) {
            auto const hole = ScorecardExtensions::GetHole(card, number);
            return hole ? std::to_string((*hole).*field) : "";
        };
    };
    auto const plain = ScorecardRowStyle::Plain();

    AddHeader(grid, nine, ScorecardRowStyle::Header());
    AddTexts(grid, nine, Get("Scorecard_StrokeIndex"), plain, numberOf(&ScorecardHole::Handicap), "");
    AddTexts(grid, nine, Get("Scorecard_Par"), plain, numberOf(&ScorecardHole::Par),
        Format::Number(isBack ? card.InPar : card.OutPar, "#"));
    AddScores(grid, card, nine, look);
    if (!card.HasNetScores)
        return;

    // Returns a copy of NetScore, since value_or yields a temporary hole.
    auto const netOf = [&](int number) {
        return ScorecardExtensions::GetHole(card, number).value_or(ScorecardHole()).NetScore;
    };
    AddTexts(grid, nine, card.UsePoints ? Get("LeaderboardScoreCardScript_8") : Get("LeaderboardScoreCardScript_9"),
        ScorecardRowStyle::Net(), netOf,
        isBack ? ScorecardExtensions::InNetScoreString(card) : ScorecardExtensions::OutNetScoreString(card));
}

void AddMatchPlay(ScorecardBuilder& grid, GameEvent const* game, MatchplayData const& match, HolesType nine)
{
    bool const isBack = nine == HolesType::Back9;
    auto const& colors = ColorManager::GetGameLeaderboardStyle(game);
    auto const& card = match.Card;
    auto const parOf = [&](int number) {
        auto const hole = match.GetHole(number);
        return hole ? std::to_string(hole->Par) : "";
    };

    // The header takes its colour from the whole match, whichever nine is drawn; the standings at
    // the bottom go by the leader at each hole.
    AddHeader(grid, nine, MatchHeaderStyle(colors, match));
    AddTexts(grid, nine, Get("Scorecard_Par"), ScorecardRowStyle::Plain(), parOf,
        std::to_string(isBack ? card.InPar : card.OutPar));
    AddSide(grid, game, match, nine, MatchPlayWinner::Left, isBack ? card.LeftPlayerInScore : card.LeftPlayerOutScore);
    AddSide(
        grid, game, match, nine, MatchPlayWinner::Right, isBack ? card.RightPlayerInScore : card.RightPlayerOutScore);

    grid.AddRow(Get("LeaderboardScoreCardScript_11"),
        {.Height = 56, .FontSize = 32, .TextColor = ColorManager::GetColor("INK_DEFAULT")});
    for (int const number : HolesOf(nine)) {
        auto const hole = match.GetHole(number).value_or(MatchplayHole());
        bool const hasStanding = !Text::IsBlank(hole.Standing);
        // The standing "2 up" with Left as the leader appears as "2UP" in the red team's colour.
        // Without a standing the dash is coloured as tied, whatever Leader says.
        grid.AddCell(hasStanding ? Compact(hole.Standing) : "-")
            ->SetTextColor(SideColor(colors, hasStanding ? hole.Leader : MatchPlayWinner::Tied));
    }
    grid.AddCell("", /*isLast=*/true);
}

}
