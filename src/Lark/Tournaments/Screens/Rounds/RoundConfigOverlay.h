#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "Core/Event.h"
#include "Core/Task.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Setup/Screens/Round/CourseSetupBlocks.h"
#include "Lark/Tournaments/Screens/Rounds/RoundConfigPage.h"
#include "Lark/Tournaments/Screens/Rounds/RoundConfigPager.h"
#include "Stage/Component.h"

namespace Lark::Controls {
class SlideAnimationComponent;
}

namespace Lark::Setup {
class ContestHolePicker;
class RoundDateComponent;
}

namespace Lark::Shell {
class ViewBase;
}

namespace Lark::Tournaments {

class MultiroundRoundConfigSummary;
class MultiroundRoundCourseConfig;
class MultiroundRoundGameFormats;
class MultiroundRoundGameFormatSettings;

// Base class of the sheets in which a round of the current game is configured, one page at a time. It shows the pages and
// follows the game; the derived class decides their order and what is sent. The template is UI/Tournaments/Rounds/Sheet.
//
// It belongs to the view that it was opened on, and hides while another one, such as the course picker, lies over that.
class RoundConfigOverlay : public Stage::Component, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    bool AllowClose() const final { return false; }
    void OnBackNavigationRequested() final;

protected:
    struct Page {
        RoundConfigPage Type{};
        bool IsPrimary = true; // The slot that a page about formats is for.
        int64_t FormatId = 0; // The one to edit, or to mark in the list.
    };
    enum class Subject {
        Template, // Of the tournament's rounds.
        Round,
        NewRound,
        FirstRound, // New too, but it can't be discarded: an event has one at least.
    };
    struct Buttons {
        bool HasBack = false;
        bool HasCancel = false;
        bool HasNext = false;
        bool IsLastStep = false; // "Done" instead of "Next".
    };

    void Begin(Game::GameEventPtr game, Game::EventRoundPtr round, Subject subject, std::function<void()> onClose);
    void HoldBackEdits(); // Until it closes.
    void SlideIn(RoundConfigPage first, Buttons buttons, std::string const& subtitle);
    void ShowPage(Page page, Buttons buttons, PageMove move);
    Page const& CurrentPage() const { return _page; }
    bool IsNewRound() const { return _subject == Subject::NewRound || _subject == Subject::FirstRound; }
    bool IsFirstRound() const { return _subject == Subject::FirstRound; }
    void Close();
    bool HandleError(ErrorPtr const& error, std::string_view step) const; // Shows and reports it. False for none.

    virtual std::string_view Name() const = 0; // For logs.
    virtual std::string GetTitle(Page const& page) const;
    virtual Stage::Node& SetupPage(Page const& page);
    virtual bool CanReplaceFormats() const = 0; // Otherwise only their settings change.
    virtual void OpenConfigPage(Page page) = 0; // For the links on the pages.
    virtual Task<> Proceed() = 0;
    virtual void GoBack() = 0;
    virtual Task<> OnConfirmCancel() = 0;
    virtual void OnAbandoned() {} // The view below has gone.
    virtual void OnClosed() {}

    Task<> OnClick_Cancel();

    Handle<MultiroundRoundGameFormatSettings> _gameFormatSettings;
    Game::GameEventPtr _game;
    Game::EventRoundPtr _round; // Or the game's template.
    bool _canEdit = false;

private:
    enum class Cancel { None, Discards, Closes };

    void OnCreate() final;
    void OnDisable() final;
    void OnGameChanged(Game::GameEventPtr const& game, Game::EventRoundPtr const& currentRound);
    void OnRouteChanged();
    void OfferCancel(Cancel cancel);
    bool MayAct() const;
    Task<> Run(Task<> step);
    Task<> OnClick_Next();
    void OnClick_Previous();
    void OnClick_Dimmer() { OnBackNavigationRequested(); }
    void OnClick_OpenConfigPage(RoundConfigPage type);

    Handle<Controls::SlideAnimationComponent> _slideComponent;
    Handle<RoundConfigPager> _pagingComponent;
    Handle<Stage::Node> _cancelButton;
    Handle<Stage::Node> _backButton;
    Handle<Stage::Node> _nextButton;
    Handle<Stage::Label> _nextButtonLabel;
    Handle<Stage::Node> _datePage;
    Handle<Setup::RoundDateComponent> _date;
    Handle<MultiroundRoundCourseConfig> _course;
    Handle<Setup::ContestHolePicker> _contests;
    Handle<MultiroundRoundGameFormats> _gameFormats;
    Handle<MultiroundRoundConfigSummary> _summary;

    Setup::HolesOnCourse _holes;
    Page _page;
    std::function<void()> _onClose;
    Subscriptions _whileOpen;
    Handle<Shell::ViewBase> _hostView;
    int _hostDepth = 0; // In the history.
    Subject _subject = Subject::Round;
    Cancel _cancel = Cancel::None;
    bool _isCovered = false;
    bool _isActionRunning = false;
};

}
