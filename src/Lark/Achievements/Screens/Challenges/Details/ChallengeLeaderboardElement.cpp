/*
 * Fills one leaderboard row from an entry and opens a user's profile when the row is clicked.
 * Setup keeps the id of the entry's user, and both the font weight and the click handler depend on
 * that id.
 */
#include "Lark/Achievements/Screens/Challenges/Details/ChallengeLeaderboardElement.h"

#include "Core/Format.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Achievements {

using namespace Stage;
using Shell::Router;
using Texts::Outside;

void ChallengeLeaderboardElement::Setup(GameSession::Leaderboard::Entry const& entry, std::string const& defaultScore)
{
    _userId = entry.User ? entry.User->UserId : 0;
    _name->SetText(entry.User ? Outside(entry.User->FullName()) : "-");
    _position->SetText(entry.PositionString.empty() ? "-" : Outside(entry.PositionString));
    // The default stands in for a score of 0, but a ScoreString that isn't empty wins over either
    // number: Score 0 with ScoreString "T5" shows "T5".
    auto const score = entry.Score == 0 ? defaultScore : Format::Number(entry.Score);
    _score->SetText(Outside(entry.ScoreString.empty() ? score : entry.ScoreString));
    // The check against 0 comes first so that a row without a user isn't emphasised as the
    // signed-in user's own if that id is 0 as well.
    int const weight = _userId != 0 && _userId == Shell::SignedInUserId() ? 700 : 500;
    for (auto const& label : {_name, _position, _score})
        label->SetStyleValue<&TextStyle::Weight>(weight);
}

void ChallengeLeaderboardElement::OnElementClick()
{
    // The signed-in user's own row and a row without a user do not react.
    if (_userId != 0 && _userId != Shell::SignedInUserId())
        Router::Next(Format::Text("/profile/{0}", _userId));
}

MemberTable const& ChallengeLeaderboardElement::Members()
{
    static auto const table = MemberTable::Of<ChallengeLeaderboardElement>({
        Field<&ChallengeLeaderboardElement::_name>(),
        Field<&ChallengeLeaderboardElement::_position>(),
        Field<&ChallengeLeaderboardElement::_score>(),
        Handler<&ChallengeLeaderboardElement::OnElementClick>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ChallengeLeaderboardElement>("ChallengeLeaderboardElement");

}
