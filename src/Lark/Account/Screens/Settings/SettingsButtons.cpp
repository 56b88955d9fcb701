/*
 * Holds the settings rows that act on a tap instead of editing the user's record. What a row needs
 * from its entry it takes in Init; its template then calls the click handler. The text button is
 * the base for those that only add an action to a label, while clearing the cache and logging out
 * stand on their own.
 */
#include "Core/IOUtils.h"
#include "Lark/Shell/LogOut.h"
#include "Lark/Account/Screens/Settings/ISettingsRow.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Settings/UserSettingsConfig.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/WhileSignedIn.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

// The rows of the settings that hold no value.
namespace Lark::Account {

using namespace Stage;

// Shows the entry's label: a heading, or a button whose action is in its template.
class SettingsTextButton : public Component, public ISettingsRow {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<SettingsTextButton>({Field<&SettingsTextButton::_label>()});
        return table;
    }

    // Hands over the term and not a finished text, so the label does the lookup.
    void Init(Settings::SettingConfig const& config) override { _label->SetTerm(config.LabelTerm); }

private:
    Handle<Label> _label;
};

// Opens the route given by its entry. The route is taken anew in each Init, because a pooled row
// may have served another entry before.
class SettingsRouterButton final : public SettingsTextButton {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<SettingsRouterButton, SettingsTextButton>(
            {Handler<&SettingsRouterButton::OnClick_Route>()});
        return table;
    }

    void Init(Settings::SettingConfig const& config) override
    {
        SettingsTextButton::Init(config);
        _route = config.Route;
    }

private:
    void OnClick_Route() { Shell::Router::Next(std::string(_route)); } // The next page may use this row again.

    std::string _route;
};

// Only opens the view for deleting the account; the tap itself deletes nothing. Its label is set
// by the inherited Init.
class UISettingsDeleteAccount final : public SettingsTextButton {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<UISettingsDeleteAccount, SettingsTextButton>(
            {Handler<&UISettingsDeleteAccount::OnClick_Delete>()});
        return table;
    }

private:
    void OnClick_Delete() { Shell::AppCanvas::Instance()->OpenResourceToView("UI/Views/DeleteAccountView"); }
};

// Shows the size of the cache and empties it on a tap. The size is read in Init and after
// clearing, so the label does not follow what is cached in between.
class SettingsClearCacheButton final : public Component, public ISettingsRow {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<SettingsClearCacheButton>({
            Field<&SettingsClearCacheButton::_cacheSize>(),
            Handler<&SettingsClearCacheButton::OnClick_ClearCache>(),
        });
        return table;
    }

    void Init(Settings::SettingConfig const&) override { RefreshCacheSize(); }

private:
    void OnClick_ClearCache()
    {
        Services::Need<AppConfig>().CachingSettings.CacheClear();
        // Measured again rather than set to zero, so the label shows whatever is left.
        RefreshCacheSize();
    }

    void RefreshCacheSize()
    {
        _cacheSize->SetText(IOUtils::GetBytesReadable(Services::Need<AppConfig>().CachingSettings.CacheSize()));
    }

    Handle<Label> _cacheSize;
};

// Needs nothing from its entry and therefore has no Init.
class SettingsLogoutButton final : public Component {
public:
    static MemberTable const& Members()
    {
        static auto const table =
            MemberTable::Of<SettingsLogoutButton>({Handler<&SettingsLogoutButton::OnClick_Logout>()});
        return table;
    }

private:
    // The patch has to end before the logout, while there is still a user to save for. Its result
    // is dropped, so a failed save does not keep anybody signed in.
    Task<> OnClick_Logout()
    {
        // The last chance for this page's edits.
        (void)co_await Shell::WhileSignedIn(Services::Need<Shell::CurrentUser>().TryPatch());
        co_await Shell::LogOut();
    }
};

static ComponentType const Registered[] = {
    ComponentType::Add<SettingsTextButton>("SettingsTextButton"),
    ComponentType::Add<SettingsRouterButton>("SettingsRouterButton"),
    ComponentType::Add<UISettingsDeleteAccount>("UISettingsDeleteAccount"),
    ComponentType::Add<SettingsClearCacheButton>("SettingsClearCacheButton"),
    ComponentType::Add<SettingsLogoutButton>("SettingsLogoutButton"),
};

}
