/*
 * Fills one card page from either of two sources: a round as the federation recorded it, or a card
 * played in Lark. Each SetData collects its values in its own way and then passes them through the
 * same helpers for the holes, the handicaps and the tee, so both kinds look alike. A recorded
 * round is first converted to a Scorecard and brings its handicaps along, while a played card has
 * its playing handicap worked out from the course and the tee. Both overloads write every label,
 * so a page can be filled again without leftovers.
 */
#include "Lark/Handicaps/Screens/Rounds/HCPRoundScoreCard.h"

#include "Core/Format.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Courses/Model/SlopeRule.h"
#include "Lark/Courses/Model/TeeName.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Game/Model/HolesType.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/GameSession/Model/ScorecardExtensions.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Handicaps/Model/HandicapHistory.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Screens/Rounds/WHSScorecard.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Results/Screens/Cards/ScorecardBuilder.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {

using namespace Stage;
using Texts::Outside;
namespace ScorecardRows = Results::ScorecardRows;

void HCPRoundScoreCard::SetData(WHSRound const& round)
{
    auto const user = Shell::SignedInUser();
    bool const usePoints = Whs().UsePoints();
    // Zero stands for no result, so 85 strokes without points read "85 / -".
    auto const orDash = [](int value) { return value == 0 ? "-" : std::to_string(value); };

    SetScorecard(ToScorecard(round, Shell::SignedInUserId(), usePoints), ScorecardRows::ScoreLook::Plain);
    _avatar->Setup(user);
    // The user can be null here. Names of people, clubs, courses and tees go through Outside
    // before they reach a label, and a new label of that kind should do the same.
    _title->SetText(user ? Outside(user->FullName()) : "");
    SetHandicaps(round.HandicapBeforeRoundFormatted(), round.PlayingHandicapFormatted());
    _club->SetText(Outside(round.Club.Name));
    _course->SetText(Outside(round.Course.Name));
    _roundDate->SetText(Texts::Globalization::ToLocalizedDate(round.TeeTime.Time, "d"));
    SetTeebox(round.TeeBox.Name, round.TeeBox.Rating, round.TeeBox.Slope);
    // Strokes come first. The second number is the points or the score, by the same usePoints that
    // went into the scorecard above.
    _totalScore->SetText(
        orDash(HandicapHistory::SumOfStrokes(round)) + " / " + orDash(usePoints ? round.Points : round.Score));
}

void HCPRoundScoreCard::SetData(Results::BoardContext const& board, Game::Scorecard const& card)
{
    // A round whose course isn't found gets a default GameCourse, so the lines below can read its
    // names, par and tees without a test for null.
    auto const found = board.Game->GetCourseByRoundId(board.Round->Id());
    auto const course = found ? *found : Courses::GameCourse();
    auto const tee = course.GetTeeboxById(card.TeeboxId);
    auto const user = Shell::SignedInUser();
    bool const isWoman = user && user->Gender == Gender::female;
    auto const rating = isWoman ? tee.RatingWomen : tee.RatingMen;
    auto const slope = isWoman ? tee.SlopeWomen : tee.SlopeMen;
    // The number on the card is taken as an index and not as a playing handicap. The playing
    // handicap is therefore calculated from it below, with the par of the course and the rating
    // and slope of the tee that was chosen on the card.
    Handicap const index(card.Handicap, /*isPlayingHcp=*/false);
    auto const playingHcp = Game::GameEngineBridge::GetPlayingHcp(
        course.Par(), Courses::SlopeRule::WHS, /*minCr=*/0, index.ToDecimal(), rating, slope);

    SetScorecard(card, ScorecardRows::ScoreLook::Stickers);
    // Deleted players are included, so that the card of someone who has been removed from the game
    // still has a name and a picture.
    auto const player = board.Game->GetPlayer(card.PlayerId, /*includeDeleted=*/true);
    _avatar->Setup(player);
    _title->SetText(player ? Outside(player->FullName()) : "");
    SetHandicaps(index.ToUserString("N1"), Handicap::PlayingHcpToString(float(playingHcp)));
    _club->SetText(Outside(course.ClubName));
    _course->SetText(Outside(course.Name));
    // The date is the adjusted time of this round within the game, which is why both are passed.
    _roundDate->SetText(Texts::Globalization::ToLocalizedDate(
        Game::GameTimeUtils::GetAdjustedTimeForRound(*board.Game, board.Round), "d"));
    SetTeebox(tee.Name, rating, slope);
    _totalScore->SetText(GameSession::ScorecardExtensions::TotalScoreWithNet(card));
}

void HCPRoundScoreCard::SetScorecard(Game::Scorecard const& card, ScorecardRows::ScoreLook look)
{
    // Begin is called for both grids, even if the card covers one nine only. It has to come before
    // the rows are added, and its result says whether this nine gets any.
    for (auto const nine : {Game::HolesType::Front9, Game::HolesType::Back9}) {
        auto& grid = nine == Game::HolesType::Front9 ? *_front : *_back;
        if (ScorecardRows::Begin(grid, card.HolesType, nine))
            ScorecardRows::AddStrokePlay(grid, card, nine, look);
    }
    // The title depends on the card's own flag, so a converted round has to carry the right
    // UsePoints for the title to match the total.
    _totalScoreTitle->SetTerm(card.UsePoints ? "WHSScorecard_Score" : "EBScoreCard_Result");
}

void HCPRoundScoreCard::SetHandicaps(std::string const& index, std::string const& playingHcp)
{
    using Texts::ScriptLocalization::Get;
    // Joins two label and value pairs in one line, such as an index of 12.4 and a playing handicap
    // of 14 with a bar between them. Both values arrive as finished text, since the two sources
    // format them differently.
    _handicaps->SetText(
        Get("SendHCPScoreCard_73_2") + " " + index + " | " + Get("SendHCPScoreCard_73_3") + " " + playingHcp);
}

void HCPRoundScoreCard::SetTeebox(std::string const& name, double rating, int slope)
{
    // An empty name is caught before TeeName sees it and shows as a dash.
    _teeboxName->SetText(name.empty() ? "-" : Outside(Courses::TeeName(name)));
    _courseRating->SetText(Format::Number(rating, "0.0"));
    _slope->SetText(Format::Number(slope, "0.0"));
}

MemberTable const& HCPRoundScoreCard::Members()
{
    static auto const table = MemberTable::Of<HCPRoundScoreCard>({
        Field<&HCPRoundScoreCard::_avatar>(),
        Field<&HCPRoundScoreCard::_title>(),
        Field<&HCPRoundScoreCard::_handicaps>(),
        Field<&HCPRoundScoreCard::_club>(),
        Field<&HCPRoundScoreCard::_course>(),
        Field<&HCPRoundScoreCard::_roundDate>(),
        Field<&HCPRoundScoreCard::_front>(),
        Field<&HCPRoundScoreCard::_back>(),
        Field<&HCPRoundScoreCard::_teeboxName>(),
        Field<&HCPRoundScoreCard::_courseRating>(),
        Field<&HCPRoundScoreCard::_slope>(),
        Field<&HCPRoundScoreCard::_totalScoreTitle>(),
        Field<&HCPRoundScoreCard::_totalScore>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<HCPRoundScoreCard>("HCPRoundScoreCard");

}
