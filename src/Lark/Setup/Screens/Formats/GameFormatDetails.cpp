#include "Lark/Setup/Screens/Formats/GameFormatDetails.h"

#include <utility>

#include "Lark/Game/Model/Wording/GameFormatLocalizer.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Setup/Screens/Formats/GameFormatListElement.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

namespace {

void SetOperable(Stage::CanvasGroup& group, bool isOperable)
{
    group.IsInteractable = isOperable;
    group.SetAlpha(isOperable ? 1 : 0.5f);
}

}

void GameFormatDetailsElement::Setup(bool isPrimary, Game::EventRound const* round, Options options)
{
    auto const config = !round ? Game::GameFormatConfig() : isPrimary ? round->PrimaryConfig : round->SecondaryConfig;
    _isPrimary = isPrimary;
    _gameFormatId = config.Id;
    _options = std::move(options);
    bool const hasFormat = Game::GameFormatSettings::IsSet(config.Id);
    bool const canChange = _options.IsTemplate && !_options.IsViewOnly && !_options.IsLocked;

    _heading->SetTerm(isPrimary ? "PrimaryGame" : "SideGame");
    _noSideGame->GetNode()->SetActive(!hasFormat);
    _noSideGameText->SetTerm(canChange ? "GameFormatDetails_AddSideGame"
            : _options.IsTemplate      ? "GameFormat_1_Title"
                                       : "GameFormatDetails_NoSideGameInRound");
    _plusIcon->SetActive(canChange);
    SetOperable(*_noSideGame, canChange);
    _formatDetails->SetActive(hasFormat);
    if (!hasFormat)
        return;

    Game::GameFormatLocalizer const texts;
    _icon->Setup(config.Id, isPrimary);
    _title->SetText(texts.GetTournamentTitle(config.Id));
    _subTitle->SetText(texts.GetTournamentSubTitle(config.Id));
    auto settings = texts.BuildGameFormatOptionsList(config.Id, config, round->HolesType() == Game::HolesType::Full18);
    if (settings.ends_with('\n'))
        settings.pop_back();
    _settings->SetText(settings);
    _changeButton->GetNode()->SetActive(canChange);
    _editButton->GetNode()->SetActive(!_options.IsLocked || _options.IsViewOnly);
}

void GameFormatDetailsElement::OnClick_EditGameFormat()
{
    if (auto const callback = _options.OnEditGameFormat)
        callback(_isPrimary, _gameFormatId);
}

void GameFormatDetailsElement::OnClick_ChangeGameFormat()
{
    if (auto const callback = _options.OnChangeGameFormat)
        callback(_isPrimary, _gameFormatId);
}

void GameFormatDetailsOverlay::Setup(int64_t gameFormatId, std::string const& adUrl)
{
    Game::GameFormatLocalizer const texts;
    ShowOrHide(*_adImage, adUrl);
    _title->SetText(texts.GetFullTitle(gameFormatId));
    _description->SetText(texts.GetDescription(gameFormatId));
}

void GameFormatDetailsOverlay::OnClick_Close() { Stage::PoolingSystem::Release(this); }

MemberTable const& GameFormatDetailsElement::Members()
{
    static auto const table = MemberTable::Of<GameFormatDetailsElement>({
        Field<&GameFormatDetailsElement::_heading>(),
        Field<&GameFormatDetailsElement::_icon>(),
        Field<&GameFormatDetailsElement::_title>(),
        Field<&GameFormatDetailsElement::_subTitle>(),
        Field<&GameFormatDetailsElement::_settings>(),
        Field<&GameFormatDetailsElement::_formatDetails>(),
        Field<&GameFormatDetailsElement::_editButton>(),
        Field<&GameFormatDetailsElement::_changeButton>(),
        Field<&GameFormatDetailsElement::_noSideGame>(),
        Field<&GameFormatDetailsElement::_noSideGameText>(),
        Field<&GameFormatDetailsElement::_plusIcon>(),
        Handler<&GameFormatDetailsElement::OnClick_EditGameFormat>(),
        Handler<&GameFormatDetailsElement::OnClick_ChangeGameFormat>(),
    });
    return table;
}

MemberTable const& GameFormatDetailsOverlay::Members()
{
    static auto const table = MemberTable::Of<GameFormatDetailsOverlay>({
        Field<&GameFormatDetailsOverlay::_adImage>(),
        Field<&GameFormatDetailsOverlay::_title>(),
        Field<&GameFormatDetailsOverlay::_description>(),
        Handler<&GameFormatDetailsOverlay::OnClick_Close>(),
    });
    return table;
}

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<GameFormatDetailsElement>("GameFormatDetailsElement"),
    Stage::ComponentType::Add<GameFormatDetailsOverlay>("GameFormatDetailsOverlay"),
};

}
