#pragma once

#include <string>
#include <vector>

#include "Core/ViewInterfaces.h"
#include "Lark/Account/Screens/Registration/RegistrationProgress.h"
#include "Lark/Controls/Motion/SlideAnimationComponent.h"
#include "Lark/Shell/Navigation/ViewBase.h"

namespace Lark::Account {

class RegistrationProgressOverlay;
class SignInBackdrop;

// The view before anybody is signed in: the welcome page, the login, and the steps of a registration. It shows one of
// its pages at a time. To add one, put its template into resources/UI/Account/Main.xml.
class MainViewController final : public Shell::ViewBase, public IAndroidBackButtonOverride {
public:
    class SubView;

    Account::RegistrationProgress RegistrationProgress; // The answers that the pages have collected so far.
    // Leaving the view and coming back changes nothing, until the next page opens.
    bool NoReload = false;

    template<std::derived_from<SubView> T>
    T* GetSubView() const;
    template<std::derived_from<SubView> T>
    void SwitchView(bool previous = false);
    void SwitchView(SubView* page, bool previous); // None closes all.
    void SwitchToPreviousView();
    // The page to show the next time the view opens.
    template<std::derived_from<SubView> T>
    void SetNextView();

    void OnClick_BackButton();
    void OnClick_Register(); // Creates the account from the collected answers.

    SignInBackdrop* Backdrop() const { return _backdrop.Get(); }

    // The phone's back key goes through the pages; on the first one it leaves the application.
    bool AllowClose() const override;
    void OnBackNavigationRequested() override;

    static MemberTable const& Members();

protected:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnClose(bool isRoutingBack) override;
    void OnLanguageChanged() override {} // Keeps the user's input.

private:
    Task<> Register();
    void FinishRegistration();

    std::vector<Handle<SubView>> _subViews;
    Handle<SignInBackdrop> _backdrop;

    Handle<SubView> _previousView;
    Handle<SubView> _currentView;
    Handle<SubView> _nextView;
};

// Base class of the pages. A closed page is neither drawn nor touchable, but its components keep running.
class MainViewController::SubView : public Stage::Component {
public:
    virtual void Open(MainViewController* parent, bool previous);
    virtual void Close();
    virtual void ToggleInput(bool state);
    virtual void OnPrevious(MainViewController* /*host*/) {}
    virtual void OnBackKey() { OnPrevious(_parent.Get()); }

    bool IsOpen() const { return _isOpen; }
    std::string const& GetAnalyticsKey() const { return _analyticsKey; }
    float ProgressBarProgressValue() const { return _progressBarProgressValue; }

    // Where the next page moves to as it comes in.
    static inline Controls::Direction SlideAnimationDirection = Controls::Direction::Left;

    static MemberTable const& Members();

protected:
    void OnCreate() override; // Derived pages call it first.

    MainViewController* Parent() const { return _parent.Get(); }
    template<std::derived_from<SubView> T>
    void TrySwitchView(bool previous = false)
    {
        if (_parent)
            _parent->SwitchView<T>(previous);
    }
    // The back button and the bar of the registration, with this page's progress.
    RegistrationProgressOverlay* DisplayProgress();

private:
    Handle<Controls::SlideAnimationComponent> _slider;
    std::string _analyticsKey; // Empty isn't reported.
    float _progressBarProgressValue = 0;
    float _sheetTop = 540; // See SignInBackdrop::MoveSheet.

    Handle<MainViewController> _parent;
    bool _isOpen = false;
};

template<std::derived_from<MainViewController::SubView> T>
T* MainViewController::GetSubView() const
{
    for (auto const& page : _subViews) {
        if (auto const found = dynamic_cast<T*>(page.Get()))
            return found;
    }
    return nullptr;
}

template<std::derived_from<MainViewController::SubView> T>
void MainViewController::SwitchView(bool previous)
{
    SwitchView(GetSubView<T>(), previous);
}

template<std::derived_from<MainViewController::SubView> T>
void MainViewController::SetNextView()
{
    _nextView = GetSubView<T>();
}

}
