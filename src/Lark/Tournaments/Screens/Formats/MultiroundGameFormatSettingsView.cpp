/*
 * Edits the settings of one format for a tournament's primary or side slot. Opening checks the
 * format and the template, then fills the page with the slot's config. Done hands the page's
 * config to ChangeTemplateFormat and goes on to the overview. In between, the edits live in the
 * page, and _isPrimary remembers the slot that they belong to.
 */
#include "Core/StringExtensions.h"
#include "Lark/Setup/Screens/Formats/GameFormatPage.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Tournaments/Screens/Formats/TemplateFormatChange.h"
#include "Lark/Tournaments/Screens/MultiroundViewLayer.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

using Shell::Router;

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
        // An id without known settings, or a game without a template, sends the user back before
        // the page is touched.
        if (!roundTemplate || !Game::GameFormatSettings::Get(formatId))
            return OnClick_Previous();
        // If the view doesn't begin anew, the page and the slot keep what they had, so edits under
        // way aren't overwritten.
        if (!BeginsAnew())
            return;
        _isPrimary = context.GetParamOrDefault("isprimary", "primary") == "primary";
        _page->Describe(formatId);
        _page->Edit(_isPrimary ? roundTemplate->PrimaryConfig : roundTemplate->SecondaryConfig, Setup::LivesFor::Both,
            /*isLocked=*/!CanEdit());
    }

    Task<> OnClick_Done()
    {
        // A user who can't edit has nothing to save, so Done works as Previous.
        if (!CanEdit()) {
            OnClick_Previous();
            co_return;
        }
        // False means that the template kept its format, for instance because the user declined
        // the losses. The page then stays open with the edits.
        if (!co_await ChangeTemplateFormat(_isPrimary, _page->Config()))
            co_return;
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
