/*
 * Shows one round of a golfer's history as a card and opens that round on a tap. SetData keeps the
 * round and the user, fills the name, place, date and badges, and ends with ShowResult, which
 * reads the kept round. So SetData has to come first, with a round that isn't null.
 * OnClick_OpenGame uses the same two values and turns a failure into a notice or a popup.
 */
#include "Lark/Results/Screens/PlayedGameElement.h"

#include "Core/Format.h"
#include "Core/NumericExtensions.h"
#include "Core/StringExtensions.h"
#include "Core/Text.h"
#include "Lark/Api/Connection.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/GameSession/Services/LostRound.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Setup/Screens/Competitions/TallisNotices.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <climits>

namespace Lark::Results {

using namespace Game;
using GameLocalizationExtensions::GetMatchResult;
using Shell::PopupManager;
using Texts::Outside;
using Texts::ScriptLocalization::Get;

namespace {

// The round's own type and that of its parent are both checked first, so a round without a type
// still gets "dusk" inside such a tournament. Of the rest, only a round without a type gets "day".
std::string_view GetPicture(LegacyRoundObject const& round)
{
    if (TournamentUtils::IsRvBTournament(round.TournamentType)
        || TournamentUtils::IsRvBTournament(round.Parent.TournamentType))
        return "dusk";
    return round.TournamentType.empty() ? "day" : "gold";
}

// A bare number would read as a score. A language takes the number, or its English ordinal.
std::string GetPlace(int place)
{
    return Get("History_Place", "{1}", place, NumericExtensions::ToOrdinalString(place));
}

}

// A single companion is named, more are counted: three of them at Almdala give "Almdala - with 3".
// A round that has an id but no course name still counts as a round, at an unknown course.
std::string PlayedGameElement::GetInfo(LegacyRoundObject const& round)
{
    if (round.RoundId == 0 && round.CourseName.empty()) // An event without a round.
        return Get("History_Empty");
    auto const course = round.CourseName.empty() ? Get("UnknownCourse") : Outside(round.CourseName);
    if (round.WithPlayers.empty())
        return course;
    if (round.WithPlayers.size() == 1)
        return Get("PlayedGameElementScript_1", "{0} - with {1}", course, Outside(round.WithPlayers[0].LastName));
    return Get("PlayedGameElementScript_2", "{0} - with {1}", course, round.WithPlayers.size());
}

void PlayedGameElement::SetData(LegacyRoundPtr round, int64_t userId)
{
    _round = std::move(round);
    _userId = userId;
    _picture->SetPicture(GetPicture(*_round));
    // The number of an event's round stays where a long name is cut.
    auto const number =
        std::min(_round->Parent.EventId == 0 ? std::string::npos : _round->Name.rfind(" Round "), _round->Name.size());
    _gameNameLabel->SetText(Outside(_round->Name.substr(0, number)));
    _roundNumberLabel->SetText(Outside(_round->Name.substr(number)));
    _roundNumberLabel->GetNode()->SetActive(number < _round->Name.size());
    _infoLabel->SetText(GetInfo(*_round));
    auto const start = GameTimeUtils::GetAdjustedTimeForRound(_round->StartTime, _round->ClubTimezone);
    auto const date = Texts::Globalization::ToLocalizedDate(start, "d");
    // The unadjusted start is compared with the server's clock; the time adjusted to the club's
    // time zone is only for display. A coming round shows its date and hour even if the name has
    // the date already.
    bool const isComing = !_round->GameCompleted && _round->StartTime > ServerTime::Time();
    _roundDate->GetNode()->SetActive(
        isComing || !Text::ContainsIgnoringCase(_round->Name, date)); // As in the name that a new round gets.
    _roundDate->SetText(isComing ? Texts::Globalization::ToLocalizedDateTime(start) : date);
    _HCPBadge->SetActive(_round->HcpRoundStatus != Handicaps::WHSRoundStatus::NONE);
    _privateBadge->SetActive(_round->Private);
    _simulatorBadge->SetActive(_round->IsSimulator);
    ShowResult();
}

// Has two layouts. A match says won, lost or "AS", with its score in the smaller label. Anything
// else shows a place or a score, with the result to par beside it.
void PlayedGameElement::ShowResult()
{
    // Tells text that isn't a number from a real 0, which is level par.
    constexpr int NoNumber = INT_MIN;
    bool const isUnderPar = _round->Result < 1 && StringExtensions::AsInt(_round->Score) < 0;
    _resultLabel->SetColor(Shell::ColorManager::GetColor(isUnderPar ? "CHART_RED" : "CV_INK_DARK_GREEN"));
    // A match has a result and a score in words, such as "AS", but nothing to par. For a match
    // Result isn't a place: 1 is a win and a higher number a loss.
    bool const isMatch = _round->Result > 0 && _round->ToPar.empty() && !_round->Score.empty() && _round->Score != "-"
        && StringExtensions::AsInt(_round->Score, NoNumber) == NoNumber; // Else it is a number of skins.
    if (isMatch) {
        bool const isHalved = _round->Score == "AS";
        _resultLabel->SetText(isHalved ? _round->Score : Get(_round->Result == 1 ? "RoundCard_Won" : "RoundCard_Lost"));
        _arrowObject->SetActive(false);
        _scoreBackgroundImage->GetNode()->SetActive(!isHalved);
        _scoreBackgroundImage->SetColor(Shell::ColorManager::GetColor("BB_ACTIVE"));
        _toParLabel->SetText(Outside(GetMatchResult(_round->Score)));
        return;
    }
    auto const result = _round->Result > 0 ? GetPlace(_round->Result) : Outside(GetMatchResult(_round->Score));
    _resultLabel->SetText(result);
    // The arrow stands in when there is neither a place nor a score to show.
    _arrowObject->SetActive(_round->Result < 1 && _round->Score.empty());

    int const toPar = StringExtensions::AsInt(_round->ToPar, NoNumber);
    auto const toParText = Format::Number(toPar, "+0;-0;E"); // As in a result.
    // With ToPar at 3 the text is "+3", at 0 it is "E". The badge is left out when ToPar isn't a
    // number, or when it would repeat the result: a score of "-2" with -2 to par is shown once.
    _scoreBackgroundImage->GetNode()->SetActive(toPar != NoNumber && toParText != result);
    _scoreBackgroundImage->SetColor(Shell::ColorManager::GetColor(toPar > 0 ? "BB_ACTIVE" : "CHART_RED"));
    _toParLabel->SetText(toParText);
}

Task<> PlayedGameElement::OnClick_OpenGame()
{
    // The card may be given another round by SetData while the opening is awaited. The local copy
    // keeps the notice below about the round that was tapped.
    auto const round = _round;
    if (!round)
        co_return;
    auto& games = Services::Need<GameSession::GameService>();
    // Tells the routing where the tap came from: the latest history entry is compared with the
    // default route.
    bool const isHome = Shell::Router::History().GetLatestEntry().Uri == Shell::Router::DefaultRoute();
    auto const error = co_await games.Routing.OpenRound(round, _userId, isHome ? "LandingPage" : "PlayedRoundsView");
    if (!error)
        co_return;
    // A game that isn't open yet gets its own notice and returns before the error is logged.
    if (error == Error::TallisGameNotOpen()) {
        Setup::TallisGameStateNotification::Open(*round);
        co_return;
    }
    games.Analytics.Error(error);
    // Logged like the other errors, but a round that the server reports as missing gets its own
    // message instead of the general error popup.
    if (Api::Connection::IsMissing(*error))
        Tell(GameSession::LostRound::Closed);
    else
        PopupManager::Error(error);
}

MemberTable const& PlayedGameElement::Members()
{
    static auto const table = MemberTable::Of<PlayedGameElement>({
        Field<&PlayedGameElement::_picture>(),
        Field<&PlayedGameElement::_gameNameLabel>(),
        Field<&PlayedGameElement::_roundNumberLabel>(),
        Field<&PlayedGameElement::_infoLabel>(),
        Field<&PlayedGameElement::_roundDate>(),
        Field<&PlayedGameElement::_resultLabel>(),
        Field<&PlayedGameElement::_toParLabel>(),
        Field<&PlayedGameElement::_scoreBackgroundImage>(),
        Field<&PlayedGameElement::_arrowObject>(),
        Field<&PlayedGameElement::_privateBadge>(),
        Field<&PlayedGameElement::_HCPBadge>(),
        Field<&PlayedGameElement::_simulatorBadge>(),
        Handler<&PlayedGameElement::OnClick_OpenGame>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<PlayedGameElement>("PlayedGameElement");

}
