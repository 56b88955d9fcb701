#include "Lark/Tournaments/Screens/Rounds/MultiroundRoundGameFormats.h"

#include "Lark/Setup/Model/GameContestUtils.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

void MultiroundRoundGameFormats::Setup(Game::EventRound const& round, Options options)
{
    bool const isCompleted = round.IsCompleted.value_or(false);
    Setup::GameFormatDetailsElement::Options card{.IsTemplate = options.CanReplaceFormats,
        .IsLocked = isCompleted,
        .IsViewOnly = !options.CanEdit,
        .OnEditGameFormat = options.OnEditGameFormat,
        .OnChangeGameFormat = options.OnChangeGameFormat};
    _primaryDetails->Setup(/*isPrimary=*/true, &round, card);
    if (options.CanReplaceFormats) // "No side game" is always among those on offer.
        card.IsViewOnly |=
            Game::GameFormatSettings::GetSideGamesForFormat(round.PrimaryGame(), Game::EventType::RvB).size() < 2;
    _sideDetails->Setup(/*isPrimary=*/false, &round, card);

    bool const hasContests = round.PlayedContests().HasContests();
    _editContests = std::move(options.OnEditContests);
    _contestCard->SetActive(!options.IsCreatingRound && (options.CanEdit || hasContests));
    _contests->SetText(Setup::GameContestUtils::BuildContestString(round.PlayedContests(), "NoContests"));
    _editContestsLabel->SetTerm(hasContests ? "Edit" : "Add");
    _editContestsButton->SetActive(options.CanEdit && !isCompleted);
}

void MultiroundRoundGameFormats::OnClick_EditContests()
{
    if (auto const callback = _editContests)
        callback();
}

MemberTable const& MultiroundRoundGameFormats::Members()
{
    static auto const table = MemberTable::Of<MultiroundRoundGameFormats>({
        Field<&MultiroundRoundGameFormats::_primaryDetails>(),
        Field<&MultiroundRoundGameFormats::_sideDetails>(),
        Field<&MultiroundRoundGameFormats::_contestCard>(),
        Field<&MultiroundRoundGameFormats::_contests>(),
        Field<&MultiroundRoundGameFormats::_editContestsButton>(),
        Field<&MultiroundRoundGameFormats::_editContestsLabel>(),
        Handler<&MultiroundRoundGameFormats::OnClick_EditContests>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<MultiroundRoundGameFormats>("MultiroundRoundGameFormats");

}
