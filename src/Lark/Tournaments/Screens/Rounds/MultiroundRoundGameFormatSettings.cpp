#include "Lark/Tournaments/Screens/Rounds/MultiroundRoundGameFormatSettings.h"

#include "Lark/Controls/Labels/ExpandableTextField.h"
#include "Lark/Game/Model/Wording/GameFormatLocalizer.h"
#include "Lark/Setup/Screens/Formats/GameFormatListElement.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

void MultiroundRoundGameFormatSettings::Setup(
    Game::EventRound const& round, bool isPrimary, int64_t formatId, bool canEdit)
{
    auto const& stored = isPrimary ? round.PrimaryConfig : round.SecondaryConfig;
    *_formatConfig = stored.Id == formatId ? stored : Game::GameFormatSettings::GetDefaultConfig(formatId);
    GetNode()->SetActive(true); // The description measures itself.
    _details->SetActive(_describesToEditors || !canEdit);
    Describe(isPrimary, formatId);
    _options->Setup(_formatConfig, Setup::LivesOf(round), /*isLocked=*/!canEdit);
    _scrollRect->SetNormalizedPosition({0, 1});
}

void MultiroundRoundGameFormatSettings::Describe(bool isPrimary, int64_t formatId)
{
    Game::GameFormatLocalizer const texts;
    auto const subtitle = texts.GetTournamentSubTitle(formatId);
    auto const players = texts.GetPlayersModeText(formatId);
    bool const isBlank = subtitle.find_first_not_of(' ') == std::string::npos;
    _icon->Setup(formatId, /*isSelected=*/true);
    _type->SetTerm(isPrimary ? "PrimaryGame" : "SideGame");
    _title->SetText(texts.GetTournamentTitle(formatId));
    _subtitle->SetText((isBlank || subtitle == players ? "" : subtitle + " / ") + players);
    _description->Reset();
    _description->Init(texts.GetDescription(formatId));
}

MemberTable const& MultiroundRoundGameFormatSettings::Members()
{
    static auto const table = MemberTable::Of<MultiroundRoundGameFormatSettings>({
        Field<&MultiroundRoundGameFormatSettings::_scrollRect>(),
        Field<&MultiroundRoundGameFormatSettings::_details>(),
        Field<&MultiroundRoundGameFormatSettings::_icon>(),
        Field<&MultiroundRoundGameFormatSettings::_type>(),
        Field<&MultiroundRoundGameFormatSettings::_title>(),
        Field<&MultiroundRoundGameFormatSettings::_subtitle>(),
        Field<&MultiroundRoundGameFormatSettings::_description>(),
        Field<&MultiroundRoundGameFormatSettings::_options>(),
        Field<&MultiroundRoundGameFormatSettings::_describesToEditors>(),
    });
    return table;
}

static auto const Registered =
    Stage::ComponentType::Add<MultiroundRoundGameFormatSettings>("MultiroundRoundGameFormatSettings");

}
