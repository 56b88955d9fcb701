/*
 * Shows the page of one format for a round and passes the edited copy on when the golfer confirms.
 * The route's parameters say which of the round's two formats is meant and which format to show;
 * the round then supplies the settings to start from. Until OnClick_Done hands them to
 * ChangeFormat, edits live only in the page.
 */
#include "Core/StringExtensions.h"
#include "Lark/GameSession/Screens/GameView.h"
#include "Lark/Setup/Screens/Formats/FormatChange.h"
#include "Lark/Setup/Screens/Formats/GameFormatPage.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Setup {

using Shell::Router;

// The settings of a single round's format. The round gets them only with Select or Done.
class GameFormatSettingsView final : public GameSession::GameView {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<GameFormatSettingsView, GameView>({
            Field<&GameFormatSettingsView::_page>(),
            Handler<&GameFormatSettingsView::OnClick_Done>(),
            Handler<&GameFormatSettingsView::OnClick_Previous>(),
        });
        return table;
    }

private:
    void OnGameViewOpen(Shell::ViewContext const& context, bool) override
    {
        // A missing parameter means the primary format, and a value other than "primary" means the
        // secondary one.
        _isPrimary = context.GetParamOrDefault("isprimary", "primary") == "primary";
        _gameFormatId = StringExtensions::AsInt(context.GetParamOrDefault("formatid"));
    }

    // What is edited stays, whatever partners change meanwhile.
    void OnOpen(Shell::ViewContext const&, bool, Game::GameEventPtr const&, Game::EventRoundPtr const& round,
        Game::RoundGroupPtr const&) override
    {
        // Goes back for an unknown format id too. Past this point the round can be dereferenced.
        if (!round || !Game::GameFormatSettings::Get(_gameFormatId))
            return OnClick_Previous();
        // Without this return, Describe would put the defaults back into the copy and the edits
        // would be lost.
        if (!BeginsAnew())
            return;
        _page->Describe(_gameFormatId);
        _page->Edit(_isPrimary ? round->PrimaryConfig : round->SecondaryConfig, LivesOf(*round), /*isLocked=*/false);
    }

    Task<> OnClick_Done()
    {
        // If the change does not go through, the page stays open with its edits.
        if (!co_await ChangeFormat(_isPrimary, _page->Config()))
            co_return;
        Router::History().RemoveLatest(); // So that going back passes the list.
        Router::PreviousOrDefault();
    }

    void OnClick_Previous() { Router::PreviousOrDefault(); }

    Handle<GameFormatPage> _page;
    int64_t _gameFormatId = 0;
    bool _isPrimary = true;
};

static auto const Registered = Stage::ComponentType::Add<GameFormatSettingsView>("GameFormatSettingsView");

}
