/*
 * Shows the heading of a match and a badge with its standing, laid over the match's rows. The
 * caller sets the heading, whose height it gets back, and then passes the middles of the lines
 * once it knows where they are. The badge's text, colours and place all follow from who leads.
 */
#include "Lark/Play/Screens/Entry/ScoreEntryMatchPlayRow.h"

#include <algorithm>

#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Play {

using Game::MatchPlayWinner;

float ScoreEntryMatchPlayRow::SetHeader(std::string const& text)
{
    _header->SetText(Texts::Outside(text));
    return text.empty() ? 0 : _header->GetNode()->Height();
}

void ScoreEntryMatchPlayRow::SetMatchScore(
    Game::GameEvent const& game, ScoreBlock const& block, std::vector<float> const& lineMiddles)
{
    auto const badge = _scoreIndicator->GetNode();
    auto const& match = block.Match;
    badge->SetActive(match != nullptr);
    if (!match)
        return;

    auto const& style = Shell::ColorManager::GetGameLeaderboardStyle(&game);
    // Halfway between the outer lines: middles of 115 and 345 give 230. A match therefore needs at
    // least one middle, and one for each of the block's lines in the same order.
    auto middle = (lineMiddles.front() + lineMiddles.back()) / 2;
    if (match->Winner == MatchPlayWinner::Tied) {
        _score->SetText("AS");
        // Text and badge take opposite ones of the two tie colours and swap them once the match
        // has ended, so the text stays legible on the badge.
        _score->SetColor(match->IsEnded ? style.TieColor : style.ScorecardFinalTieColor);
        _scoreIndicator->SetColor(match->IsEnded ? style.ScorecardFinalTieColor : style.TieColor);
    } else {
        bool const isLeft = match->Winner == MatchPlayWinner::Left;
        auto const leader = isLeft ? match->LeftPlayerId : match->RightPlayerId;
        _score->SetText(Game::GameLocalizationExtensions::GetMatchResult(match->WinScore));
        _score->SetColor(Stage::Color::White());
        _scoreIndicator->SetColor(isLeft ? style.RedTeamColor : style.BlueTeamColor);
        // A leader found among the lines draws the badge to that line. If the leader is the
        // block's side as a whole, the badge stays in the middle; if it is neither, the badge is
        // hidden here.
        if (auto const line = std::ranges::find(block.Lines, leader, &ScoreLine::Id); line != block.Lines.end())
            middle = lineMiddles[size_t(line - block.Lines.begin())];
        else
            badge->SetActive(block.SideId == leader);
    }
    // Puts the badge's centre on the middle: a badge 60 high with a middle of 115 goes to -85.
    badge->SetAnchoredY(badge->Height() / 2 - middle);
}

MemberTable const& ScoreEntryMatchPlayRow::Members()
{
    static auto const table = MemberTable::Of<ScoreEntryMatchPlayRow>({
        Field<&ScoreEntryMatchPlayRow::_header>(),
        Field<&ScoreEntryMatchPlayRow::_scoreIndicator>(),
        Field<&ScoreEntryMatchPlayRow::_score>(),
    });
    return table;
}

static Stage::ComponentType const Registered =
    Stage::ComponentType::Add<ScoreEntryMatchPlayRow>("ScoreEntryMatchPlayRow");

}
