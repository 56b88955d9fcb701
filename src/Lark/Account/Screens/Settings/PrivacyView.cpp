/*
 * Ties one toggle to the audience policy in the user's record. While the page is open, a refresh
 * of the record redraws the toggle; a tap goes the other way, into the record and then to the
 * server. The subscription lasts from opening to closing.
 */
#include "Core/TaskUtils.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

using Game::AddToGameAudiencePolicy;

// Who may add the user to a game: everyone, or friends only.
class PrivacyView final : public Shell::ViewBase {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<PrivacyView, ViewBase>({
            Field<&PrivacyView::_addToGroupSettingEveryoneToggle>(),
            Handler<&PrivacyView::OnEveryOneToggleValueChanged>(),
            Handler<&PrivacyView::OnClick_Previous>(),
        });
        return table;
    }

private:
    void OnOpen(Shell::ViewContext const&, bool /*isPrevious*/) override
    {
        _userRefresh = Services::Need<Shell::CurrentUser>().OnRefresh.Add([this](auto const&) { ShowPolicy(); });
        ShowPolicy();
    }

    void OnClose(bool /*isRoutingBack*/) override { _userRefresh.End(); }

    void ShowPolicy()
    {
        auto const user = Services::Need<Shell::CurrentUser>().User();
        // The handler of the toggle uses the record without a check, so the toggle has to stay
        // locked while there is no user.
        _addToGroupSettingEveryoneToggle->SetInteractable(user != nullptr);
        // Without notification, because showing the policy would otherwise count as an edit and
        // send a patch. A missing user shows as off.
        _addToGroupSettingEveryoneToggle->SetIsOnWithoutNotify(
            user && user->AddToGameAudiencePolicy == AddToGameAudiencePolicy::everyone);
    }

    void OnEveryOneToggleValueChanged(bool isOn)
    {
        auto& user = Services::Need<Shell::CurrentUser>();
        // The record is changed and marked first, then saved: on gives everyone, off gives
        // friends.
        user.User()->AddToGameAudiencePolicy =
            isOn ? AddToGameAudiencePolicy::everyone : AddToGameAudiencePolicy::friends;
        user.MarkAsDirty();
        TaskUtils::Forget(Save());
    }

    // Blocks input until the patch has ended. Its result is dropped, so nothing here turns the
    // toggle back after a failure.
    static Task<> Save()
    {
        Shell::LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
        (void)co_await Services::Need<Shell::CurrentUser>().TryPatchQuietly();
    }

    void OnClick_Previous() { Shell::Router::PreviousOrDefault(); }

    Handle<Stage::Toggle> _addToGroupSettingEveryoneToggle;
    Subscription _userRefresh;
};

static auto const Registered = Stage::ComponentType::Add<PrivacyView>("PrivacyView");

}
