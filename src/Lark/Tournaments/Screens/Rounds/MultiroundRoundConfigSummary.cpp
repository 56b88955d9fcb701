#include "Lark/Tournaments/Screens/Rounds/MultiroundRoundConfigSummary.h"

#include "Lark/Courses/Model/TeeName.h"
#include "Lark/Setup/Model/GameContestUtils.h"
#include "Lark/Setup/Model/GameHelper.h"
#include "Lark/Setup/Screens/Round/RoundDateComponent.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

using Texts::Outside;
using Texts::ScriptLocalization::Get;

namespace {

std::string Line(std::string_view labelTerm, std::string const& value)
{
    return Get(labelTerm) + ": <b>" + (value.empty() ? "--" : value);
}

std::string FormatTitle(Game::GameFormatConfig const& config)
{
    if (!Game::GameFormatSettings::IsSet(config.Id))
        return Get("GameFormat_1_Title");
    return Setup::GameHelper::GetFittedGameFormatTitle(config.Id, config.UseHandicaps, /*isRvb=*/false);
}

}

void MultiroundRoundConfigSummary::Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round)
{
    _roundDate->Init(game, round);
    ShowCourse(game->GetCourseById(round->CourseId()).get(), *round);
    bool const isSingles = round->PrimaryGame() == Game::GameFormat::MatchPlayIndividual;
    _primaryGameFormat->SetText(
        (isSingles ? Get("RvB_Formats_Singles") + " " : "") + FormatTitle(round->PrimaryConfig));
    _sideGameFormat->SetText(FormatTitle(round->SecondaryConfig));
    _contests->SetText(Setup::GameContestUtils::BuildContestString(round->PlayedContests(), "NoContests"));
}

void MultiroundRoundConfigSummary::ShowCourse(Courses::GameCourse const* course, Game::EventRound const& round)
{
    _courseName->SetText(course ? Outside(course->Name) : "-");
    _clubName->SetText(course ? Outside(course->ClubName) : "-");
    _clubName->GetNode()->SetActive(course && course->Name != course->ClubName);

    auto const teeName = [&](int64_t id) {
        return course ? Outside(Courses::TeeName(course->GetTeeboxById(id).Name)) : "";
    };
    _teeboxMen->SetText(Line("DefaultTeeMen", teeName(round.DefaultTeeboxId().Men)));
    _teeboxWomen->SetText(Line("DefaultTeeWomen", teeName(round.DefaultTeeboxId().Women)));
    _startHole->SetText(Line("SetupStartingHole", std::to_string(round.StartHole())));
    _holesType->SetText(Line("AmountOfHoles", EventScreens::HolesTitle(round)));
}

MemberTable const& MultiroundRoundConfigSummary::Members()
{
    static auto const table = MemberTable::Of<MultiroundRoundConfigSummary>({
        Field<&MultiroundRoundConfigSummary::_roundDate>(),
        Field<&MultiroundRoundConfigSummary::_courseName>(),
        Field<&MultiroundRoundConfigSummary::_clubName>(),
        Field<&MultiroundRoundConfigSummary::_teeboxMen>(),
        Field<&MultiroundRoundConfigSummary::_teeboxWomen>(),
        Field<&MultiroundRoundConfigSummary::_startHole>(),
        Field<&MultiroundRoundConfigSummary::_holesType>(),
        Field<&MultiroundRoundConfigSummary::_primaryGameFormat>(),
        Field<&MultiroundRoundConfigSummary::_sideGameFormat>(),
        Field<&MultiroundRoundConfigSummary::_contests>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<MultiroundRoundConfigSummary>("MultiroundRoundConfigSummary");

}
