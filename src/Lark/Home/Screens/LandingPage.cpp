/*
 * Decides when the home page's widgets are told of a visit, loaded and given the user, and how
 * fresh their data must be. Opening the page, regained focus, a recovered connection, midnight and
 * reported changes can all lead to Reload, which starts the loads without waiting for them. The
 * user's data reaches the widgets through OnUserRefresh and UpdateProfileProps. These paths share
 * the time of the last reload: within ten seconds of it, opening the page and Refresh load
 * nothing. Widgets are looked up anew on each call, so sections made later take part.
 */
#include "Lark/Home/Screens/LandingPage.h"

#include <algorithm>
#include <utility>

#include "Core/MainLoop.h"
#include "Core/TaskUtils.h"
#include "Device/Clock.h"
#include "Lark/Account/Screens/SignIn/WelcomeScreen.h"
#include "Lark/Analytics/AdjustManager.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Analytics/FirebaseAnalyticsService.h"
#include "Lark/Api/AppleService.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Session.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Base/TimeService.h"
#include "Lark/Controls/Overlays/RoutingOverlay.h"
#include "Lark/Controls/Tabs/TopBarWidget.h"
#include "Lark/GameSession/Screens/PostRoundNotifications.h"
#include "Lark/Home/Screens/HomeSections.h"
#include "Lark/Home/Screens/Tours/LandingPageOnboarding.h"
#include "Lark/Shell/AppManager.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/FocusManager.h"
#include "Lark/Shell/Navigation/WhilePageIsOpen.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/FindAll.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Terms.h"

namespace Lark::Home {

using namespace Stage;
using Shell::CurrentUser;
using Shell::SignedInUser;

namespace {

constexpr double ReloadLimit = 10; // Seconds.
constexpr int SectionsLoadTime = 1500; // Milliseconds after the first answer, by when the sections have theirs.
constexpr float ViewportHeight = 1920;

}

void LandingPage::OnCreate()
{
    ViewBase::OnCreate();
    _subscriptions += Services::Need<CurrentUser>().OnRefresh.Add(
        [this](Api::UserObjectPtr const& refreshed) { OnUserRefresh(refreshed); });
    _subscriptions += Services::Need<Shell::FocusManager>().OnFocus.Add([this](bool hasFocus) { OnFocus(hasFocus); });
    // The language is chosen on another page. The next visit then fills the widgets again, however soon it is.
    _subscriptions += Terms::OnLanguageChanged.Add([this] { _loaded->LastReload.reset(); });
    std::vector const all{
        Happening::Round, Happening::Relationship, Happening::Goal, Happening::Challenge, Happening::Achievement};
    // Refresh does nothing within ten seconds of a reload. Clearing the time lets a change through
    // that comes right after one.
    _subscriptions += Happenings::Listen(all, [this] { _loaded->LastReload.reset(); });
    ReloadAfter(all, [this] { Refresh(); });
    _subscriptions += Api::Connection::OnRecovered().Add([this] {
        // A hidden page only forgets its last reload, so that its next opening isn't taken for a
        // recent one.
        if (IsShown())
            Reload(/*forceRefresh=*/false); // Only what is missing is fetched.
        else
            _loaded->LastReload.reset();
    });
    _sections->OnLateSection.Add(this, &LandingPage::OnLateSection);
}

void LandingPage::OnOpen(Shell::ViewContext const& context, bool isPrevious)
{
    Services::Need<Analytics::AdjustManager>().LogHome();
    Services::Need<Analytics::FirebaseAnalyticsService>().LogHome();
    _topBar->Setup({.Notifications = true, .Community = true, .Conversations = true});
    TaskUtils::Forget(ShowMissedTour());

    // Both are read before anything below changes them: Reload sets IsInitialized and the time is
    // renewed further down, while the widgets must hear how things stood on arrival.
    bool const isRecent = IsRecentlyReloaded();
    bool const hasLoaded = _loaded->IsInitialized;
    // The first visit for this user. Begin goes before the widgets are told, so that the sections
    // it makes at once hear of the visit as well.
    if (!hasLoaded) {
        _sections->Begin();
        _scrollRect->StopMovement();
        _scrollRect->Content->SetAnchoredY(0); // The former golfer may have left it anywhere.
    }
    ForEachWidget([&](Controls::IHomeWidget& widget) {
        widget.OnHomeOpened({.IsPrevious = isPrevious,
            .IsRefresh = context.IsRefresh && hasLoaded,
            .IsRecentlyReloaded = isRecent,
            .HasLoaded = hasLoaded});
    });

    TaskUtils::Forget(ReloadAtMidnight());
    // Home was chosen again after a load: the page scrolls up and at most fetches the user anew.
    // The widgets get no Load here.
    if (context.IsRefresh && _loaded->IsInitialized) {
        ReturnToTop();
        GameSession::PostRoundUtils::ShowNotifications();
        if (isRecent)
            return;
        _loaded->LastReload = Device::Clock::Get().Uptime();
        TaskUtils::Forget(Services::Need<CurrentUser>().Refresh());
        return;
    }
    OnScroll();
    if (isRecent)
        return;
    // The exchange hands back the former time; none means that it was cleared or never set. Going
    // back with a time from 40 seconds ago gives Reload(false), while going back with none, or
    // coming forward, gives Reload(true).
    bool const isOutdated = !std::exchange(_loaded->LastReload, Device::Clock::Get().Uptime());
    Reload(!isPrevious || isOutdated);
    OnUserRefresh(SignedInUser());
}

void LandingPage::OnClose(bool /*isRoutingBack*/)
{
    // Without a load the heights say nothing of this user, so the stored ones stay.
    if (_loaded->IsInitialized)
        _sections->RememberHeights();
}

// Tells its widgets what the others were told when the page opened.
void LandingPage::OnLateSection(Node* section)
{
    auto const userId = Shell::SignedInUserId();
    if (userId == 0)
        return;
    auto const props = Services::Need<Api::UserAPI>().GetExtrasByIDNoFetch(userId);
    // Inactive widgets count too, since a section that hides itself still has to be loaded.
    for (auto const widget : section->GetComponentsInChildren<Controls::IHomeWidget>(/*includesInactive=*/true)) {
        widget->OnHomeOpened({});
        widget->Load(userId, /*forceRefresh=*/true);
        widget->Setup(SignedInUser());
        widget->SetExtraData(props.Value());
    }
}

void LandingPage::ReturnToTop()
{
    // Position 1 is the top. The way there takes a quarter of a second from wherever the page
    // stands.
    _scrolling = Tweens::Value(_scrollRect->VerticalPosition(), 1, 0.25f,
        [this](float position) { _scrollRect->SetVerticalPosition(position); })
                     ->SetEase(Ease::Linear)
                     ->SetOwner(this);
    OnScroll();
    _topBar->Show();
    ForEachWidget([](Controls::IHomeWidget& widget) { widget.ResetPosition(); });
}

bool LandingPage::IsRecentlyReloaded() const
{
    // With a reload at 100, an uptime of 105 is recent and 110 no longer is. Without a time
    // nothing is recent.
    return _loaded->LastReload && Device::Clock::Get().Uptime() - *_loaded->LastReload < ReloadLimit;
}

bool LandingPage::IsShown() const
{
    auto const canvas = GetComponent<Canvas>();
    // Both the canvas and the node must be on; a page without a canvas counts as hidden.
    return canvas && canvas->IsEnabled() && GetNode()->IsActiveInHierarchy();
}

void LandingPage::Reload(bool forceRefresh)
{
    auto& session = Services::Need<Api::ISession>();
    // Without a valid session there is no user to load for, and IsInitialized stays as it was.
    if (!session.Data().IsValid())
        return;
    auto const userId = session.Data().UserId;
    TaskUtils::Forget(UpdateProfileProps(userId, forceRefresh));
    ForEachWidget([&](Controls::IHomeWidget& widget) { widget.Load(userId, forceRefresh); });
    // Set when the loads have been started, not when they have answered.
    _loaded->IsInitialized = true;
    Services::Need<Shell::AppManager>().RefreshServices(userId, forceRefresh, /*fullRefresh=*/false);
    Services::Instance()->Refresh(forceRefresh);
    Services::Need<Api::AppleService>().Idfa.RequestATTAuthorization({});
    if (forceRefresh)
        TaskUtils::Forget(Social::CommunityAPI::UserCommunityByID(userId, /*forceRefresh=*/true));
}

Task<> LandingPage::UpdateProfileProps(int64_t userId, bool forceRefresh)
{
    auto& users = Services::Need<Api::UserAPI>();
    // A failed answer leaves the widgets with what they already show.
    auto const show = [this](Result<Api::UserExtraProperties> const& props) {
        if (!props.HasError())
            ForEachWidget([&](Controls::IHomeWidget& widget) { widget.SetExtraData(props.Value()); });
    };
    // What is known already is shown at once; the awaited answer then replaces it.
    show(users.GetExtrasByIDNoFetch(userId));
    auto const props = co_await _propsLoad.Only(users.GetExtrasByID(userId, forceRefresh));
    show(props);
    Analytics::LogError(props.Error());

    // The sections get 1.5 seconds more, counted from this answer, before their reserved room is
    // given up. StopReserving has to come first, as RememberHeights returns early until then.
    // After a failed fetch the heights aren't stored here, since the page may be lacking content.
    co_await _propsLoad.Also(TaskUtils::SafeDelay(SectionsLoadTime));
    _sections->StopReserving();
    if (!props.HasError())
        _sections->RememberHeights();
}

void LandingPage::OnLanguageChanged()
{
    // With nobody signed in there is nothing to load, and only the call below runs.
    if (auto const userId = Shell::SignedInUserId())
        ForEachWidget([&](Controls::IHomeWidget& widget) { widget.Load(userId, /*forceRefresh=*/false); });
    OnUserRefresh(SignedInUser());
}

void LandingPage::OnUserRefresh(Api::UserObjectPtr const& user)
{
    if (!user)
        return ForEachWidget([](Controls::IHomeWidget& widget) { widget.Setup(nullptr); });
    auto const props = Services::Need<Api::UserAPI>().GetExtrasByIDNoFetch(user->UserId);
    // Setup goes first: the profile card clears its friend count there when the user is new to it,
    // so extras given earlier would be lost.
    ForEachWidget([&](Controls::IHomeWidget& widget) {
        widget.Setup(user);
        if (!props.HasError())
            widget.SetExtraData(props.Value());
    });
}

void LandingPage::OnUserGone()
{
    ForEachWidget([](Controls::IHomeWidget& widget) { widget.Reset(); });
    // Otherwise an answer for the former user could still fill the widgets that were just emptied.
    _propsLoad.Cancel();
}

// After a while in the background the page loads anew.
Task<> LandingPage::OnFocus(bool hasFocus)
{
    constexpr double ShortAbsence = 15, LongAbsence = 60;
    auto const now = Device::Clock::Get().Uptime();
    // With 100 as the recorded time, focus at 110 does nothing, at 130 it reloads without force,
    // and at 170, after 70 seconds, it forces a fetch. No recorded time counts as 120 seconds, a
    // long absence.
    auto const away = _lastFocusEvent ? now - *_lastFocusEvent : 2 * LongAbsence;
    if (!IsShown() || away <= ShortAbsence)
        co_return;
    if (!hasFocus) {
        _lastFocusEvent = now;
        co_return;
    }
    (void)co_await Services::Need<CurrentUser>().Refresh();
    // Waits for the user to be fetched first but doesn't look at the result, so the widgets reload
    // even if that brought nothing.
    Reload(away > LongAbsence);
}

void LandingPage::Refresh()
{
    if (IsRecentlyReloaded())
        return;
    // Set before the loads start, so that further calls in the next ten seconds are dropped even
    // while answers are pending.
    _loaded->LastReload = Device::Clock::Get().Uptime();
    Reload(/*forceRefresh=*/true);
}

// On a phone that shows the page all night, today's rounds are others then.
Task<> LandingPage::ReloadAtMidnight()
{
    constexpr double SecondsPerDay = 86400;
    while (true) {
        // The clock is read anew in each round. At 23:00, 82800 seconds of the day have passed, so
        // the wait is 3601 seconds; the extra one puts the waking just after midnight, when the
        // date has changed.
        auto const now = TimezoneUtils::GetCurrentTimeInZone(TimezoneUtils::DeviceZone());
        co_await _midnight.Only(
            TaskUtils::SafeDelay(TimeSpan::FromSeconds(SecondsPerDay - now.TimeOfDay().TotalSeconds() + 1)));
        Refresh();
    }
}

void LandingPage::StartOnBoarding()
{
    _scrollRect->SetVerticalPosition(1);
    _topBar->Show();
    _onboarding->Show([this] { ForEachWidget([](Controls::IHomeWidget& widget) { widget.OnTourClosed(); }); });
}

// A newcomer may have come by a link, which has opened over the greeting.
Task<> LandingPage::ShowMissedTour()
{
    co_await Shell::WhilePageIsOpen(MainLoop::NextFrame());
    if (Account::WelcomeScreen::TakeMissedTour())
        StartOnBoarding();
}

void LandingPage::OnClick_OpenOwnProfile() { Controls::RoutingOverlay::Open("/ownprofile"); }

void LandingPage::OnScroll()
{
    _topBar->SetScrollFaderAlpha(_scrollRect->Content->AnchoredPosition().Y > _contentBGOffset);
}

// The two units run in opposite directions. In viewports the value grows on the way down, so an
// offset of 960 gives 0.5, and pulling beyond the top gives 0 instead of a negative number. The
// other is the scroll view's own position, which is 1 at the top.
float LandingPage::GetVerticalScroll(bool inViewports) const
{
    return inViewports ? std::max(0.0f, _scrollRect->Content->AnchoredPosition().Y / ViewportHeight)
                       : _scrollRect->VerticalPosition();
}
// Takes the scroll view's position, not viewports, so only a value read with inViewports false can
// be put back here.
void LandingPage::SetVerticalScroll(float scroll) { _scrollRect->SetVerticalPosition(scroll); }
float LandingPage::GetHorizontalScroll(bool) const { return _scrollRect->HorizontalPosition(); }
void LandingPage::SetHorizontalScroll(float scroll) { _scrollRect->SetHorizontalPosition(scroll); }

void LandingPage::ForEachWidget(std::function<void(Controls::IHomeWidget&)> const& action) const
{
    for (auto const widget : FindAll<Controls::IHomeWidget>(*GetNode()))
        action(*widget);
}

MemberTable const& LandingPage::Members()
{
    static auto const table = MemberTable::Of<LandingPage, ViewBase>({
        Field<&LandingPage::_topBar>(),
        Field<&LandingPage::_scrollRect>(),
        Field<&LandingPage::_sections>(),
        Field<&LandingPage::_onboarding>(),
        Field<&LandingPage::_contentBGOffset>(),
        Handler<&LandingPage::OnClick_OpenOwnProfile>(),
        Handler<&LandingPage::OnScroll>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<LandingPage>("LandingPage");

}
