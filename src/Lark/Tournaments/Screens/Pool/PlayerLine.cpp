/*
 * Turns a player into display texts and draws them on whichever labels the template has. Callers
 * build the facts with Of or InGroup, the second starting from the first, and pass them to Setup.
 */
#include "Lark/Tournaments/Screens/Pool/PlayerLine.h"

#include "Lark/Courses/Model/TeeName.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

using namespace Game;
namespace Formats = Game::GameFormatSettings;

bool ShowsTeamHandicap(EventRound const& round)
{
    return Formats::IsTeamGame({round.PrimaryGame()}) && !Formats::ShowIndividualHandicaps(round.PrimaryGame());
}

PlayerFacts PlayerFacts::Of(PlayerPtr const& player, std::optional<double> hcp)
{
    // Empty facts stand for a free place, and InGroup returns them before it looks for a tee.
    if (!player)
        return {};
    return {.Player = player,
        .Handicap = "HCP: <b>" + Handicaps::Handicap::HcpToUserString(float(hcp.value_or(player->Hcp)), "N1")};
}

PlayerFacts PlayerFacts::InGroup(GameEvent const& game, EventRound const& round, PlayerRef const& entry)
{
    auto facts = Of(game.GetPlayer(entry.UserId), entry.Hcp);
    if (!facts.Player)
        return facts;
    // With a team handicap the index text from Of stays; otherwise the playing handicap replaces
    // it.
    if (!ShowsTeamHandicap(round)) {
        facts.Handicap = "PHCP: <b>"
            + Handicaps::Handicap::PlayingHcpToString(float(GameSession::PlayerExtensions::PlayingHcpPrimary(entry)));
    }
    auto const course = game.GetCourseById(round.CourseId());
    // An unknown course gives an empty text, not an unset one, so Setup still writes the "Tee: "
    // prefix.
    facts.Tee = course ? Courses::TeeName(course->GetTeeboxById(entry.TeeboxId).Name) : "";
    return facts;
}

void PlayerLine::Setup(PlayerFacts const& facts)
{
    // The player must be set: facts of a free place can't be drawn here.
    auto const& player = *facts.Player;
    _avatar->Setup(facts.Player);
    // The template decides the split: with a last-name label the first name stands alone, without
    // one the full name goes here.
    _name->SetText(Texts::Outside(_lastName ? player.FirstName : player.FullName()));
    if (_lastName)
        _lastName->SetText(Texts::Outside(player.LastName));
    _hcp->SetText(facts.Handicap);
    if (_tee)
        _tee->SetText(facts.Tee ? "Tee: <b>" + Texts::Outside(*facts.Tee) : "");
}

MemberTable const& PlayerLine::Members()
{
    static auto const table = MemberTable::Of<PlayerLine>({
        Field<&PlayerLine::_avatar>(),
        Field<&PlayerLine::_name>(),
        Field<&PlayerLine::_lastName>().Optional(),
        Field<&PlayerLine::_hcp>(),
        Field<&PlayerLine::_tee>().Optional(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<PlayerLine>("PlayerLine");

}
