/*
 * Looks up the page named in the route, shows its title and has the list build its rows. Both the
 * button and the phone's back key leave through the same coroutine, which waits for the edits to
 * be checked and saved before it routes back. The current page is kept to tell a return from a
 * change of page.
 */
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Account/Screens/Settings/SaveOnLeaving.h"
#include "Lark/Account/Screens/Settings/SettingsList.h"
#include "Lark/Settings/UserSettingsConfig.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Account {

using Settings::UserSettingsConfig;

// Shows any page of resources/UserSettingsConfig.json, and saves the edits when it is left.
class SettingsView final : public Shell::ViewBase, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<SettingsView, ViewBase>({
            Field<&SettingsView::_title>(),
            Field<&SettingsView::_contentRoot>(),
            Field<&SettingsView::_scrollRect>(),
            Handler<&SettingsView::OnClick_Previous>(),
        });
        return table;
    }

    // Refused, so that the back key goes through the request below and does not skip the save.
    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override { TaskUtils::Forget(OnClick_Previous()); }

private:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override
    {
        auto const page = UserSettingsConfig::GetPageConfig(context.GetParamOrDefault("page"));
        // An unknown page name leaves the title, the rows and the current page as they were.
        if (!page)
            return;
        auto const title = Texts::ScriptLocalization::Get(page->TitleTerm);
        // Looked up before the return below, so the title is renewed even when the rows are kept.
        _title->SetText(page->UpperCaseTitle ? Text::ToUpper(title) : title);
        // Coming back to the same page keeps its rows and scroll position. If the view showed a
        // different page in the meantime, the rows are built again.
        if (isPrevious && page == _page)
            return;
        _page = page;
        // Only the landing page fetches the user anew; the rows do not wait for it.
        if (page->Page == UserSettingsConfig::LandingPage)
            TaskUtils::Forget(Services::Need<Shell::CurrentUser>().Refresh());
        _contentRoot->Show(*page);
        // Stopped before the jump to the top, or a scroll still gliding could carry the new page
        // away from there.
        _scrollRect->StopMovement();
        _scrollRect->Content->SetAnchoredY(0);
    }

    Task<> OnClick_Previous()
    {
        // Remembered because the view may show another page during the wait. If page A is being
        // saved and B has opened by then, going back would leave B, so nothing happens.
        auto const page = _page;
        bool const mayLeave = co_await _save.MayLeave(*_contentRoot);
        if (mayLeave && ShouldUpdate() && page == _page)
            Shell::Router::PreviousOrDefault();
    }

    Handle<Stage::Label> _title;
    Handle<SettingsList> _contentRoot;
    Handle<Stage::ScrollView> _scrollRect;

    Settings::PageConfig const* _page = nullptr;
    SaveOnLeaving _save;
};

static auto const Registered = Stage::ComponentType::Add<SettingsView>("SettingsView");

}
