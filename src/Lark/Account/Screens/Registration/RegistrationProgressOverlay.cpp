/*
 * Keeps a single overlay that the registration pages share: displaying it opens the view or sets
 * up the one already there, with the new page's progress and back action. From then on it listens
 * to the router, and a route change in a later frame gives it back to the pool. A press on back
 * runs the page's action with the slide direction reversed.
 */
#include "Lark/Account/Screens/Registration/RegistrationProgressOverlay.h"

#include "Lark/Account/Screens/SignIn/MainViewController.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Controls/Control.h"
#include "Stage/PoolingSystem.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

using namespace Stage;

RegistrationProgressOverlay* RegistrationProgressOverlay::Display(
    bool showProgressBar, float progressBarValue, std::function<void()> onBackButtonClicked)
{
    if (!_instance)
        _instance = Shell::AppCanvas::Instance()->OpenResourceToView<RegistrationProgressOverlay>(
            "UI/Overlays/RegistrationProgressOverlay", /*ignoreStatusBarAndSafeArea=*/true);
    _instance->Setup(showProgressBar, progressBarValue, std::move(onBackButtonClicked));
    return _instance.Get();
}

void RegistrationProgressOverlay::Close() { SceneNodeExtensions::SetActive(_instance, false); }

void RegistrationProgressOverlay::Setup(
    bool showProgressBar, float progressBarValue, std::function<void()> onBackButtonClicked)
{
    GetNode()->SetActive(true);
    _displayFlag = true;
    // The flag must be set before the routine starts, which takes it back in the next frame.
    StartRoutine(EndDisplay());
    // OnDisable ends the subscription, so it may have to be made again here. While it is active, a
    // further Display adds no second one.
    if (!_routing.IsActive())
        _routing = Shell::Router::History().OnHistoryUpdated.Add([this](auto&&...) { OnRouterHistoryUpdated(); });
    _backButton->SetActive(onBackButtonClicked != nullptr);
    _onBackButtonClicked = std::move(onBackButtonClicked);
    GetNode()->SetAsLastSibling();
    SceneNodeExtensions::SetActive(_progressBar, showProgressBar);
    _progressBar->SetValue(progressBarValue);
}

Routine RegistrationProgressOverlay::EndDisplay()
{
    co_await NextFrame();
    _displayFlag = false;
}

void RegistrationProgressOverlay::OnClick_Previous()
{
    auto& direction = MainViewController::SubView::SlideAnimationDirection;
    direction = Controls::Direction::Right;
    // Called through a copy, as the action may display the overlay for another page and so replace
    // the member while it runs. The back key arrives here even when the button is hidden; an empty
    // action then does nothing.
    if (auto const goBack = _onBackButtonClicked)
        goBack();
    direction = Controls::Direction::Left; // It may only have closed something.
}

void RegistrationProgressOverlay::OnRouterHistoryUpdated()
{
    // A page that displays the overlay while it opens may cause a history update in the same
    // frame. That update must not remove what was just shown.
    if (_displayFlag)
        return;
    // Forgotten before the release, so that the next Display opens a view instead of setting up
    // one that lies in the pool.
    _instance = nullptr;
    PoolingSystem::Release(this);
}

MemberTable const& RegistrationProgressOverlay::Members()
{
    static auto const table = MemberTable::Of<RegistrationProgressOverlay>({
        Field<&RegistrationProgressOverlay::_backButton>(),
        Field<&RegistrationProgressOverlay::_progressBar>(),
        Handler<&RegistrationProgressOverlay::OnClick_Previous>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<RegistrationProgressOverlay>("RegistrationProgressOverlay");

}
