/*
 * Fills a picture of fixed size with a card or a match and fits it twice. SetData and
 * SetDataMatchplay first decide whether the result shows and fill the card, then call SetLook,
 * which measures both and scales the card into the room left. Fit separately scales the frame to
 * the node on the screen, so the layout of the picture does not depend on the size of the screen.
 */
#include "Lark/Results/Screens/Share/ScorecardShareTemplate.h"

#include <algorithm>

#include "Core/Format.h"
#include "Lark/Media/Screens/Share/NodeCapture.h"
#include "Lark/Results/Screens/Cards/BetterSendScorecard.h"
#include "Lark/Results/Screens/ScoringWidgetInfo.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Layout/Layout.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Results {

using namespace Stage;

void ScorecardShareTemplate::SetData(BoardContext const& board, Game::Scorecard const& card, Look look)
{
    ScoringWidgetInfo const info(card, *board.Round, board.IsPrimary, *board.Game);
    auto const show = [&](Figure const& figure, auto const& title, auto const& value, auto toParLocation) {
        figure.Title->SetText(title);
        figure.Value->SetText(value);
        // Each figure compares its own place with the one chosen, so at most one of the two shows
        // the difference, and with NotShown neither does.
        figure.DiffImage->GetNode()->SetActive(info.ToParElement == toParLocation);
        figure.DiffImage->SetColor(info.ToParElementColor);
        figure.Diff->SetText(info.ToParValue);
    };
    show(_score, info.ScoreTitle, info.ScoreValue, ToParElementLocation::AfterScore);
    show(_net, info.NetTitle, info.NetValue, ToParElementLocation::AfterNet);
    _netElement->SetActive(info.DisplayNetElement);
    _posElement->SetActive(info.DisplayPositionElement);
    // Place "T3" among 8 reads "T3 /8", with the number of competitors in smaller type.
    _posValue->SetText(Format::Text("<b>{0}</b> <size=52>/{1}", info.PositionValue, info.PositionComparisonValue));

    // This has to come before SetLook, which leaves room for the result only if it is active. A
    // former match may have switched it off.
    _regularElements->SetActive(true);
    _scorecard->SetData(board, card);
    SetLook(look);
}

void ScorecardShareTemplate::SetDataMatchplay(BoardContext const& board, Game::MatchplayDataPtr const& match, Look look)
{
    _regularElements->SetActive(false);
    _scorecard->SetDataMatchplay(board, match);
    SetLook(look);
}

// The card stands at the foot of the green picture, and in the middle of the plain one.
void ScorecardShareTemplate::SetLook(Look look)
{
    constexpr float Margin = 24;
    bool const isGreen = look == Look::Green;
    _greenElements->SetActive(isGreen);

    auto const card = _scorecard->GetNode();
    // The card has just been given new content, so its size is right only after a rebuild.
    Layout::Rebuild(card);
    // With a result 500 high the card gets 1920 - 500 - 24 = 1396. Otherwise it gets 1920 - 48 =
    // 1872.
    auto const room = isGreen && _regularElements->IsSelfActive() ? PictureHeight - _regularElements->Size().Y - Margin
                                                                  : PictureHeight - 2 * Margin;
    // A card is shrunk but not enlarged: one 2340 high in 1872 gets 0.8. The inner limit of 1
    // avoids a division by zero for an empty card.
    auto const scale = std::min(1.f, room / std::max(1.f, card->Size().Y));
    card->SetLocalScale(scale);
    // The scaled height counts for the middle: 2340 * 0.8 = 1872 leaves 24 above and below.
    card->SetAnchoredPosition({0, isGreen ? Margin : (PictureHeight - card->Size().Y * scale) / 2});
    Fit();
}

void ScorecardShareTemplate::Fit()
{
    constexpr float Gap = 24;
    if (!_frame)
        return;
    auto const room = GetNode()->Size();
    // The tighter side decides: a node of 564 by 1200 gives 540 / 1080 = 0.5 against 0.625, so
    // 0.5. A node narrower than the gap would give a negative scale, hence the limit of 0.
    _frame->SetLocalScale(std::max(0.f, std::min((room.X - Gap) / PictureWidth, room.Y / PictureHeight)));
}

TexturePtr ScorecardShareTemplate::Capture() { return Media::CaptureNode(*_picture); }

MemberTable const& ScorecardShareTemplate::Figure::Members()
{
    static auto const table = MemberTable::Of<Figure>({
        Field<&Figure::Title>(),
        Field<&Figure::Value>(),
        Field<&Figure::DiffImage>(),
        Field<&Figure::Diff>(),
    });
    return table;
}

MemberTable const& ScorecardShareTemplate::Members()
{
    static auto const table = MemberTable::Of<ScorecardShareTemplate>({
        Field<&ScorecardShareTemplate::_frame>(),
        Field<&ScorecardShareTemplate::_picture>(),
        Field<&ScorecardShareTemplate::_greenElements>(),
        Field<&ScorecardShareTemplate::_regularElements>(),
        Field<&ScorecardShareTemplate::_score>(),
        Field<&ScorecardShareTemplate::_net>(),
        Field<&ScorecardShareTemplate::_netElement>(),
        Field<&ScorecardShareTemplate::_posElement>(),
        Field<&ScorecardShareTemplate::_posValue>(),
        Field<&ScorecardShareTemplate::_scorecard>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ScorecardShareTemplate>("ScorecardShareTemplate");

}
