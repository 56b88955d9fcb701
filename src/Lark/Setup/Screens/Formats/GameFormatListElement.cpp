#include "Lark/Setup/Screens/Formats/GameFormatListElement.h"

#include "Core/Format.h"
#include "Lark/Ads/Services/AdsAPI.h"
#include "Lark/Base/Services.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/Game/Model/Wording/GameFormatLocalizer.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/Setup/Screens/Formats/FormatChange.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Tournaments/Screens/Formats/TemplateFormatChange.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

using Shell::Router;

std::string GetSponsorUrl(std::string_view placement, int64_t formatId)
{
    auto const ad = Services::Need<Ads::AdsAPI>().GetAd(Ads::FormatPlacement(placement, int(formatId)));
    return ad ? ad->Url : "";
}

void ShowOrHide(Media::MediaCacheImage& image, std::string const& url)
{
    image.GetNode()->SetActive(!url.empty());
    if (url.empty())
        image.Clear();
    else
        image.SetImage(url);
}

void GameFormatIcon::Setup(int64_t formatId, bool isSelected, std::string const& sponsorUrl)
{
    ShowOrHide(*_adIcon, sponsorUrl);
    _plate->SetColor(Shell::ColorManager::GetColor(isSelected ? "CVGREEN" : "MINT"));
    _formatIcon->SetColor(Shell::ColorManager::GetColor(isSelected ? "SCORE_ENTRY_WHITE" : "CVGREEN"));
    _formatIcon->SetIcon(Game::GameFormatSettings::GetIcon(formatId));
}

void GameFormatListElement::PopulateWithGameFormat(
    Game::GameEventPtr const& game, int64_t gameFormatId, bool primary, bool isSelected, std::string const& badgeUrl)
{
    _game = game;
    _gameFormatId = gameFormatId;
    _isPrimary = primary;
    _icon->Setup(gameFormatId, isSelected, GetSponsorUrl("GameFormatList_{0}_Icon", gameFormatId));
    ShowOrHide(*_badge, badgeUrl);
    ShowOrHide(*_advertiserLogo, GetSponsorUrl("GameFormat_{0}_AdvertiserLogo", gameFormatId));
    Game::GameFormatLocalizer const texts;
    auto const subTitle =
        _hasTournamentTitles ? texts.GetTournamentSubTitle(gameFormatId) : texts.GetSubTitle(gameFormatId);
    _title->SetText(_hasTournamentTitles ? texts.GetTournamentTitle(gameFormatId) : texts.GetTitle(gameFormatId));
    _subTitle->SetText(subTitle);
    _subTitle->GetNode()->SetActive(!subTitle.empty());
    _settingsButton->SetActive(isSelected && gameFormatId != Game::GameFormat::NoSide);
    _selectedBorder->SetActive(isSelected);
    _selectedMark->SetActive(isSelected);
}

void GameFormatListElement::OnClick_SelectFormat()
{
    if (auto const callback = OnSelect)
        callback();
}

void GameFormatListElement::OnClick_Settings()
{
    auto const route =
        _isForTemplate ? "/multiround/gameformat/settings/{0}/{1}" : "/gamesetup/gameformat/settings/{0}/{1}";
    Router::Next(Format::Text(route, _isPrimary ? "primary" : "side", _gameFormatId));
}

Task<> GameFormatListElement::OnClick_SetNoSideFormat()
{
    auto const change =
        Game::TournamentUtils::IsUserTournament(_game.get()) ? Tournaments::ChangeTemplateFormat : ChangeFormat;
    if (co_await change(/*isPrimary=*/false, Game::GameFormatSettings::GetDefaultConfig(Game::GameFormat::NoSide)))
        Router::Previous();
}

MemberTable const& GameFormatIcon::Members()
{
    static auto const table = MemberTable::Of<GameFormatIcon>({
        Field<&GameFormatIcon::_plate>(),
        Field<&GameFormatIcon::_formatIcon>(),
        Field<&GameFormatIcon::_adIcon>(),
    });
    return table;
}

MemberTable const& GameFormatListElement::Members()
{
    static auto const table = MemberTable::Of<GameFormatListElement>({
        Field<&GameFormatListElement::_icon>(),
        Field<&GameFormatListElement::_advertiserLogo>(),
        Field<&GameFormatListElement::_badge>(),
        Field<&GameFormatListElement::_title>(),
        Field<&GameFormatListElement::_subTitle>(),
        Field<&GameFormatListElement::_settingsButton>(),
        Field<&GameFormatListElement::_selectedBorder>(),
        Field<&GameFormatListElement::_selectedMark>(),
        Field<&GameFormatListElement::_isForTemplate>(),
        Field<&GameFormatListElement::_hasTournamentTitles>(),
        Handler<&GameFormatListElement::OnClick_SelectFormat>(),
        Handler<&GameFormatListElement::OnClick_Settings>(),
        Handler<&GameFormatListElement::OnClick_SetNoSideFormat>(),
    });
    return table;
}

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<GameFormatIcon>("GameFormatIcon"),
    Stage::ComponentType::Add<GameFormatListElement>("GameFormatListElement"),
};

}
