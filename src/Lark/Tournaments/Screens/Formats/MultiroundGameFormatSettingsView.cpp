#include "Core/StringExtensions.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Setup/Screens/Formats/GameFormatPage.h"
#include "Lark/Setup/Services/FormatChoice.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Screens/Formats/FormatLosses.h"
#include "Lark/Tournaments/Screens/MultiroundViewLayer.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

using Shell::Router;
using Texts::ScriptLocalization::Get;
using namespace UserTournamentUtils;

// The settings of a tournament's format. Its template gets them only with Select or Done, and a change of the game
// leaves them as they are being edited.
class MultiroundGameFormatSettingsView final : public MultiroundViewLayer {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<MultiroundGameFormatSettingsView, MultiroundViewLayer>({
            Field<&MultiroundGameFormatSettingsView::_page>(),
            Handler<&MultiroundGameFormatSettingsView::OnClick_Done>(),
        });
        return table;
    }

private:
    void OnTournamentOpen(Shell::ViewContext const& context, bool, Game::GameEventPtr const& game,
        Game::EventRoundPtr const&, Game::RoundGroupPtr const&) override
    {
        auto const formatId = StringExtensions::AsLong(context.GetParamOrDefault("formatid"));
        auto const& roundTemplate = game->RoundTemplate;
        if (!roundTemplate || !Game::GameFormatSettings::Get(formatId))
            return OnClick_Previous();
        if (!BeginsAnew())
            return;
        _isPrimary = context.GetParamOrDefault("isprimary", "primary") == "primary";
        _page->Describe(formatId);
        _page->Edit(_isPrimary ? roundTemplate->PrimaryConfig : roundTemplate->SecondaryConfig, Setup::LivesFor::Both,
            /*isLocked=*/!CanEdit());
    }

    Task<> OnClick_Done()
    {
        if (!CanEdit()) {
            OnClick_Previous();
            co_return;
        }
        auto const game = GameSession::GameManager::Current();
        auto const config = _page->Config();
        if (KeepsFormat(game, game->RoundTemplate, _isPrimary, config.Id)) {
            Shell::PopupManager::Ok(Get("Formats_PlayedTitle"), Get("Formats_PlayedText"));
            co_return;
        }
        FormatLosses const losses{.Groups = ShouldResetRoundGroups(game, game->RoundTemplate, _isPrimary, config.Id),
            .Scores = ShouldNotifyForScoreLoss(game, game->RoundTemplate, _isPrimary, config.Id)};
        if (!co_await Confirm(losses) || !game->RoundTemplate)
            co_return;
        ResetRounds(*game, losses.Groups, losses.Scores);
        SetRoundTemplateGameFormat(game, _isPrimary, config);
        auto const side = game->RoundTemplate->SecondaryGame();
        if (_isPrimary && (side == Game::GameFormat::Undefined || !Setup::FormatChoice::AllowsSide(config.Id, side)))
            SetRoundTemplateGameFormatWithDefaultOptions(game, /*isPrimary=*/false, Game::GameFormat::NoSide);
        Router::History().RemoveLatest();
        Router::Next("/multiround/gameformat/overview");
    }

    void OnClick_Previous() override { Router::PreviousOrDefault(); }

    Handle<Setup::GameFormatPage> _page;
    bool _isPrimary = true;
};

static auto const Registered =
    Stage::ComponentType::Add<MultiroundGameFormatSettingsView>("MultiroundGameFormatSettingsView");

}
