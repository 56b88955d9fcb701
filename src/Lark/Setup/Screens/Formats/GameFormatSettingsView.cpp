#include <memory>

#include "Core/StringExtensions.h"
#include "Lark/Controls/Labels/ExpandableTextField.h"
#include "Lark/Game/Model/Wording/GameFormatLocalizer.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Play/Screens/GameView.h"
#include "Lark/Setup/Screens/Formats/FormatChange.h"
#include "Lark/Setup/Screens/Formats/GameFormatListElement.h"
#include "Lark/Setup/Screens/Formats/GameFormatOptionElements.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

using Shell::Router;

// Explains a format and edits its settings. The round gets them only with Select or Done.
class GameFormatSettingsView final : public Play::GameView {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<GameFormatSettingsView, GameView>({
            Field<&GameFormatSettingsView::_headerText>(),
            Field<&GameFormatSettingsView::_gameFormatTitle>(),
            Field<&GameFormatSettingsView::_gameFormatSubTitle>(),
            Field<&GameFormatSettingsView::_gameFormatPlayers>(),
            Field<&GameFormatSettingsView::_playersIcon>(),
            Field<&GameFormatSettingsView::_gameFormatDescription>(),
            Field<&GameFormatSettingsView::_formatIcon>(),
            Field<&GameFormatSettingsView::_adImage>(),
            Field<&GameFormatSettingsView::_options>(),
            Field<&GameFormatSettingsView::_scrollRect>(),
            Field<&GameFormatSettingsView::_selectButton>(),
            Field<&GameFormatSettingsView::_doneButton>(),
            Handler<&GameFormatSettingsView::OnClick_Done>(),
            Handler<&GameFormatSettingsView::OnClick_Previous>(),
        });
        return table;
    }

private:
    void OnGameViewOpen(Shell::ViewContext const& context, bool) override
    {
        _isPrimary = context.GetParamOrDefault("isprimary", "primary") == "primary";
        _gameFormatId = StringExtensions::AsInt(context.GetParamOrDefault("formatid"));
        *_formatConfig = GameFormatSettings::GetDefaultConfig(_gameFormatId);
    }

    void OnOpen(Shell::ViewContext const&, bool, Game::GameEventPtr const& game, Game::EventRoundPtr const& round,
        Game::RoundGroupPtr const& group) override
    {
        if (!round || !GameFormatSettings::Get(_gameFormatId))
            return OnClick_Previous();
        SetTitleAndDescription();
        _scrollRect->SetNormalizedPosition({0, 1});
        OnCurrentGameChanged(game, round, group);
    }

    void OnCurrentGameChanged(
        Game::GameEventPtr const&, Game::EventRoundPtr const& round, Game::RoundGroupPtr const&) override
    {
        if (!round || !GameFormatSettings::Get(_gameFormatId))
            return;
        auto const& stored = _isPrimary ? round->PrimaryConfig : round->SecondaryConfig;
        bool const isCurrent = stored.Id == _gameFormatId;
        if (isCurrent)
            *_formatConfig = stored;
        _formatIcon->Setup(_gameFormatId, isCurrent, GetSponsorUrl("GameFormatSettings_{0}_Icon", _gameFormatId));
        _selectButton->SetActive(!isCurrent);
        _doneButton->SetActive(isCurrent);
        _options->Setup(_formatConfig, round->HolesType() == Game::HolesType::Full18, /*isLocked=*/false);
    }

    void SetTitleAndDescription()
    {
        Game::GameFormatLocalizer const texts;
        _headerText->SetText(texts.GetHeaderText(_gameFormatId));
        _gameFormatTitle->SetText(texts.GetTitle(_gameFormatId));
        _gameFormatSubTitle->SetText(texts.GetSubTitle(_gameFormatId));
        _gameFormatDescription->Reset();
        _gameFormatDescription->Init(texts.GetDescription(_gameFormatId));
        _gameFormatPlayers->SetText(texts.GetPlayersModeText(_gameFormatId));
        _gameFormatPlayers->GetNode()->Parent()->SetActive(GameFormatSettings::IsSet(_gameFormatId));
        _playersIcon->SetIcon(GameFormatSettings::IsTeamGame({_gameFormatId}) ? "group" : "person");
        ShowOrHide(*_adImage, GetSponsorUrl("GameFormatSettings_{0}_Background", _gameFormatId));
    }

    Task<> OnClick_Done()
    {
        if (!co_await ChangeFormat(_isPrimary, *_formatConfig))
            co_return;
        Router::History().RemoveLatest(); // So that going back passes the list.
        Router::PreviousOrDefault();
    }

    void OnClick_Previous() { Router::PreviousOrDefault(); }

    Handle<Stage::Label> _headerText;
    Handle<Stage::Label> _gameFormatTitle;
    Handle<Stage::Label> _gameFormatSubTitle;
    Handle<Stage::Label> _gameFormatPlayers;
    Handle<Stage::Label> _playersIcon;
    Handle<Controls::ExpandableTextFieldComponent> _gameFormatDescription;
    Handle<GameFormatIcon> _formatIcon;
    Handle<Media::MediaCacheImage> _adImage;
    Handle<GameFormatOptionList> _options;
    Handle<Stage::ScrollView> _scrollRect;
    Handle<Stage::Node> _selectButton;
    Handle<Stage::Node> _doneButton;
    GameFormatConfigPtr const _formatConfig = std::make_shared<GameFormatConfig>();
    int64_t _gameFormatId = 0;
    bool _isPrimary = true;
};

static auto const Registered = Stage::ComponentType::Add<GameFormatSettingsView>("GameFormatSettingsView");

}
