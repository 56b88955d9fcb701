/*
 * Fills a page about one game format and lets its settings be edited in a private copy. Describe
 * has to come first: it loads the format's defaults into the copy and sets the texts. Edit then
 * reads the format's id back from that copy, takes over the stored settings if they are of the
 * same format, and hands the copy to the option rows by shared pointer. Config returns that same
 * object.
 */
#include "Lark/Setup/Screens/Formats/GameFormatPage.h"

#include "Lark/Controls/Labels/ExpandableTextField.h"
#include "Lark/Game/Model/Wording/GameFormatLocalizer.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Setup/Screens/Formats/GameFormatListElement.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

// Assigns into the existing object rather than replacing the pointer, so rows that already hold it
// see the new defaults. A second call drops what was edited.
void GameFormatPage::Describe(int64_t formatId)
{
    *_formatConfig = Game::GameFormatSettings::GetDefaultConfig(formatId);
    Game::GameFormatLocalizer const texts;
    _headerText->SetText(texts.GetHeaderText(formatId));
    _gameFormatTitle->SetText(texts.GetTitle(formatId));
    auto const subtitle = texts.GetSubTitle(formatId);
    auto const players = texts.GetPlayersModeText(formatId);
    _gameFormatSubTitle->SetText(subtitle);
    _gameFormatSubTitle->GetNode()->SetActive(!subtitle.empty());
    _gameFormatDescription->Reset();
    _gameFormatDescription->Init(texts.GetDescription(formatId));
    _gameFormatPlayers->SetText(players);
    // Hidden when it would only repeat the subtitle: if both read "Pairs", just the subtitle
    // shows.
    _gameFormatPlayers->GetNode()->Parent()->SetActive(
        Game::GameFormatSettings::IsSet(formatId) && players != subtitle);
    _playersIcon->SetIcon(Game::GameFormatSettings::IsTeamGame({formatId}) ? "group" : "person");
    ShowOrHide(*_adImage, GetSponsorUrl("GameFormatSettings_{0}_Background", formatId));
    _scrollRect->SetNormalizedPosition({0, 1});
}

void GameFormatPage::Edit(Game::GameFormatConfig const& stored, LivesFor lives, bool isLocked)
{
    // The id is the one that Describe left in the copy.
    auto const formatId = _formatConfig->Id;
    bool const isCurrent = stored.Id == formatId;
    if (isCurrent)
        *_formatConfig = stored;
    _formatIcon->Setup(formatId, isCurrent, GetSponsorUrl("GameFormatSettings_{0}_Icon", formatId));
    // One of the two buttons shows at a time: Done if the described format is the stored one,
    // Select if it is another.
    _selectButton->SetActive(!isCurrent);
    _doneButton->SetActive(isCurrent);
    _options->Setup(_formatConfig, lives, isLocked);
}

MemberTable const& GameFormatPage::Members()
{
    static auto const table = MemberTable::Of<GameFormatPage>({
        Field<&GameFormatPage::_headerText>(),
        Field<&GameFormatPage::_gameFormatTitle>(),
        Field<&GameFormatPage::_gameFormatSubTitle>(),
        Field<&GameFormatPage::_gameFormatPlayers>(),
        Field<&GameFormatPage::_playersIcon>(),
        Field<&GameFormatPage::_gameFormatDescription>(),
        Field<&GameFormatPage::_formatIcon>(),
        Field<&GameFormatPage::_adImage>(),
        Field<&GameFormatPage::_options>(),
        Field<&GameFormatPage::_scrollRect>(),
        Field<&GameFormatPage::_selectButton>(),
        Field<&GameFormatPage::_doneButton>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<GameFormatPage>("GameFormatPage");

}
