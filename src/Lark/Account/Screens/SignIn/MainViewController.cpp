/*
 * Keeps the pages of the sign-in and registration and shows one at a time. Each change goes
 * through SwitchView, which closes all pages, remembers the last one and opens the next; a page's
 * own Open and Close switch its canvas, input and slider. The direction of the slide is shared by
 * all pages: it is set to Right just before a step back and returns to Left once used. Register
 * and FinishRegistration end the flow and leave for the home page.
 */
#include "Lark/Account/Screens/SignIn/MainViewController.h"

#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Lark/Account/Screens/Registration/RegisterHCPEntryView.h"
#include "Lark/Account/Screens/Registration/RegisterView.h"
#include "Lark/Account/Screens/Registration/RegistrationProgressOverlay.h"
#include "Lark/Account/Screens/SignIn/ForgotPasswordView.h"
#include "Lark/Account/Screens/SignIn/MainView.h"
#include "Lark/Account/Screens/SignIn/SignInBackdrop.h"
#include "Lark/Account/Screens/SignIn/SocialSignIn.h"
#include "Lark/Account/Screens/SignIn/WelcomeScreen.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Session.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Input/Input.h"
#include "Stage/LatestLoad.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

using namespace Stage;
using Shell::PopupManager;

void MainViewController::OnOpen(Shell::ViewContext const&, bool)
{
    // A page asked for in advance wins over NoReload and over the first page. The exchange empties
    // _nextView, so it counts for one opening.
    if (auto const next = std::exchange(_nextView, {}))
        SwitchView(next.Get(), false);
    else if (!NoReload)
        SwitchView<MainView>();
}

void MainViewController::OnClose(bool)
{
    // With NoReload the current page stays open, and OnOpen will find it as it was.
    if (!NoReload)
        SwitchView(nullptr, false);
}

void MainViewController::SwitchView(SubView* page, bool previous)
{
    // Closes every page, not just the current one, so SubView::Close must cope with pages that
    // were never opened.
    for (auto const& other : _subViews)
        other->Close();
    // A null page closes the view without replacing another: _currentView and _previousView keep
    // their values.
    if (!page) {
        RegistrationProgressOverlay::Close();
        return;
    }
    // Whoever goes to another page doesn't wait for a sign-in any more, and may sign in as somebody else.
    if (auto& session = Services::Need<Api::ISession>(); !session.Data().IsValid())
        session.Clear();
    _previousView = _currentView;
    // The first page tells of itself once it shows more than the picture.
    if (!page->GetAnalyticsKey().empty() && page != GetSubView<MainView>())
        Analytics::Log("MainView_" + page->GetAnalyticsKey());
    // Set before Open. If Open switches on to another page, that inner call sets _currentView
    // last, and the assignment here can't overwrite it.
    _currentView = page;
    page->Open(this, previous); // It may lead on to another one at once.
}

void MainViewController::SwitchToPreviousView()
{
    if (!_previousView)
        return;
    // Prevents a circle. Going from the login to the forgotten password and back leaves that page
    // as the previous one; a further step back from the login would open it again, so it goes to
    // the first page instead.
    if (_previousView.Get() == GetSubView<ForgotPasswordView>())
        SwitchView<MainView>();
    else
        SwitchView(_previousView.Get(), true);
}

void MainViewController::OnClick_BackButton()
{
    if (_currentView)
        _currentView->OnPrevious(this);
}

// The view may close from the first page or before any page was shown. Elsewhere a step back
// belongs to the page.
bool MainViewController::AllowClose() const { return !_currentView || _currentView.Get() == GetSubView<MainView>(); }

void MainViewController::OnBackNavigationRequested()
{
    SubView::SlideAnimationDirection = Controls::Direction::Right;
    _currentView->OnBackKey();
    // Put back here too, as the page may not have switched at all, and the next step forward would
    // then slide the wrong way.
    SubView::SlideAnimationDirection = Controls::Direction::Left;
}

// ---- The end of a registration

void MainViewController::OnClick_Register() { TaskUtils::Forget(Register()); }

Task<> MainViewController::Register()
{
    auto const error = co_await RegistrationProgress.Register(
        GetSubView<RegisterHCPEntryView>()->GetHcpInput(), *GetSubView<RegisterView>());
    if (!error) {
        FinishRegistration();
        co_return;
    }
    Analytics::LogError(error, {{"event_action", "RegisterDetailsView"}});
    // Nothing that was entered is wrong: the same button tries again.
    if (SocialSignIn::TryShowRefusal(error, GetSubView<RegisterView>()->RegistrationData.SessionProvider))
        co_return;
    // Goes back first and shows the popup after, or the page that opens could cover it.
    OnClick_BackButton();
    PopupManager::Error(error); // Above what the page brings with it.
}

void MainViewController::FinishRegistration()
{
    auto const form = GetSubView<RegisterView>();
    auto const& provider = form->RegistrationData.SessionProvider;
    // Logged before ClearFields, because provider refers to data inside the form.
    Analytics::Log("RegisterCompleted",
        {{"RegistrationType", provider.IsValid() ? StringExtensions::UppercaseFirst(provider.Name) : "Email"}});
    RegistrationProgress.Clear();
    form->ClearFields();
    Shell::Router::Next("/landingpage", true);
    Account::WelcomeScreen::Open(RegistrationProgress.Gender, true); // Covers the bars of the home page too.
}

// ---- Pages

void MainViewController::SubView::OnCreate()
{
    // Both components are added if the template lacks them, and start disabled, so a page is
    // neither seen nor touched before its Open. Open and Close rely on the canvas being there.
    GetNode()->GetOrAddComponent<Canvas>()->SetEnabled(false);
    GetNode()->GetOrAddComponent<PointerReceiver>()->SetEnabled(false);
}

void MainViewController::SubView::Open(MainViewController* parent, bool)
{
    _parent = parent;
    _isOpen = true;
    GetNode()->GetComponent<Canvas>()->SetEnabled(true);
    ToggleInput(true);
    if (_slider)
        _slider->Open(false, SlideAnimationDirection);
    // A top of 0 leaves the sheet where it is. Otherwise it moves along with the slider's content,
    // if the page has a slider.
    if (_sheetTop != 0)
        parent->Backdrop()->MoveSheet(_sheetTop, _slider ? _slider->RectToTween() : nullptr);
    SlideAnimationDirection = Controls::Direction::Left;
}

void MainViewController::SubView::Close()
{
    // _parent is still null on a page that was never opened. On the others, a close ends NoReload,
    // so the next OnOpen starts afresh.
    if (_parent)
        _parent->NoReload = false;
    if (_isOpen)
        GetScene().GetInput().Select(nullptr); // Nobody types into a page that is gone.
    _isOpen = false;
    LatestLoad::NotifyClosed(GetNode());
    ToggleInput(false);
    GetNode()->GetComponent<Canvas>()->SetEnabled(false);
}

void MainViewController::SubView::ToggleInput(bool state)
{
    if (auto const receiver = GetNode()->GetComponent<PointerReceiver>())
        receiver->SetEnabled(state);
}

RegistrationProgressOverlay* MainViewController::SubView::DisplayProgress()
{
    // The back button of the progress bar takes the same way as OnPrevious of the page that shows
    // it.
    return RegistrationProgressOverlay::Display(true, _progressBarProgressValue, [this] { OnPrevious(Parent()); });
}

MemberTable const& MainViewController::SubView::Members()
{
    static auto const table = MemberTable::Of<SubView>({
        Field<&SubView::_slider>().Optional(),
        Field<&SubView::_analyticsKey>(),
        Field<&SubView::_progressBarProgressValue>(),
        Field<&SubView::_sheetTop>(),
    });
    return table;
}

MemberTable const& MainViewController::Members()
{
    static auto const table = MemberTable::Of<MainViewController, ViewBase>({
        Field<&MainViewController::_subViews>(),
        Field<&MainViewController::_backdrop>(),
        Handler<&MainViewController::OnClick_BackButton>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<MainViewController>("MainViewController");

}
