#include <algorithm>
#include <array>
#include <utility>
#include <vector>

#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Core/ViewInterfaces.h"
#include "Device/Clock.h"
#include "Lark/Account/Screens/Profile/ProfileRules.h"
#include "Lark/Account/Screens/Profile/ProfileViewExtraActions.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Controls/Layout/IProfileWidget.h"
#include "Lark/Controls/Layout/IWidget.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Controls/Tabs/TopBarWidget.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Statistics/Services/StatsAPI.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/FindAll.h"
#include "Stage/LatestLoad.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/TweenSlot.h"

namespace Lark::Account {

using namespace Stage;
using Shell::Router;
namespace CommunityAPI = Social::CommunityAPI;

namespace {

// All that the sections below the head (the IWidgets) take from a profile. The rest they fetch themselves.
struct SectionFacts {
    int64_t UserId = 0;
    bool IsPublic = false;
    bool IsBusiness = false;
    std::vector<int64_t> LinkedCourses;

    static SectionFacts Of(Controls::ShownProfile const& profile)
    {
        if (!profile.User)
            return {};
        return {profile.User->UserId, profile.IsPublic, profile.User->IsBusinessUser(), profile.Extras.LinkedCourses};
    }
    bool operator==(SectionFacts const&) const = default;
};

enum class Sections { Reload, KeepIfUnchanged };

}

// Anybody's profile: a column of IProfileWidgets, for which it loads the golfer and decides what the viewer may see.
class ProfileView final : public Shell::ViewBase,
                          public IRefreshable,
                          public IWidgetController,
                          public IScrollableView,
                          public IExtraSettings {
public:
    static MemberTable const& Members();

    void Refresh() override; // At most every five seconds.
    void Open() override;

    void OpenWidget(std::string_view widgetName) override;
    bool IsWidgetSupported(std::string_view widgetName) const override;

    bool ShouldUpdate() const override { return ViewBase::ShouldUpdate(); }
    float GetVerticalScroll(bool inViewports) const override;
    void SetVerticalScroll(float scroll) override { _scrollRect->SetVerticalPosition(scroll); }
    float GetHorizontalScroll(bool) const override { return _scrollRect->HorizontalPosition(); }
    void SetHorizontalScroll(float scroll) override { _scrollRect->SetHorizontalPosition(scroll); }

private:
    void OnCreate() override;
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnClose(bool /*isRoutingBack*/) override { _communityChanged.End(); }
    void OnLanguageChanged() override { ShowProfile(); }

    void ChangeProfile();
    Task<> RefreshProfile();
    void ForceRefresh();
    void ShowProfile(Sections sections = Sections::Reload);
    void FadeInContent();
    void ScrollTo(float target);
    void OnScroll();
    void OnClick_Previous() { Router::PreviousOrDefault(); }

    Handle<ScrollView> _scrollRect;
    Handle<Controls::TopBarWidget> _topBarWidget;
    Handle<Controls::PageState> _state;
    Handle<CanvasGroup> _stateGroup;
    Handle<Node> _privateNotice;
    Handle<ProfileViewExtraActions> _extraActionsComponent;
    float _contentFadeDuration = 0.24f;
    float _contentBGOffset = 240; // Scrolled further than this, the top bar has a background.

    int64_t _userId = 0;
    int64_t _viewerId = 0;
    Api::UserObjectPtr _user;
    SectionFacts _sectionFacts;
    bool _isLoaded = false;
    std::optional<double> _lastRefresh; // In device uptime.
    LatestLoad _load{this};
    TweenSlot _fade;
    TweenSlot _scrolling;
    Subscription _communityChanged;
    Subscription _recovered;
};

void ProfileView::OnCreate()
{
    ViewBase::OnCreate();
    ReloadAfter({Happening::Round, Happening::Relationship}, [this] { ForceRefresh(); });
    _recovered = Api::Connection::OnRecovered().Add([this] {
        if (_isLoaded)
            MarkOutdated();
    });
}

void ProfileView::OnOpen(Shell::ViewContext const& context, bool isPrevious)
{
    _communityChanged = CommunityAPI::OnUserCommunityChanged().Add([this](int64_t ownerId, auto const&) {
        if (_isLoaded && (ownerId == _userId || ownerId == _viewerId))
            ShowProfile();
    });
    auto const userId = StringExtensions::AsLong(context.GetParamOrDefault("userid"));
    bool const isSame = userId == _userId && _viewerId == Shell::SignedInUserId();
    if (isPrevious && isSame && _isLoaded)
        return;
    _topBarWidget->ResetScrollFader();
    _topBarWidget->Show();
    if (userId < 1) {
        Shell::PopupManager::Error(Error::UnknownError());
        Router::Default();
        return;
    }
    _userId = userId;
    _viewerId = Shell::SignedInUserId();
    ChangeProfile();
    if (!isSame) {
        _scrolling.Kill();
        _scrollRect->StopMovement();
        _scrollRect->Content->SetAnchoredY(0);
    } else if (context.IsRefresh) {
        ScrollTo(1);
    }
    OnScroll();
}

void ProfileView::ChangeProfile()
{
    _isLoaded = false;
    _fade.Kill();
    _stateGroup->SetAlpha(1);
    _state->ShowLoading();
    _user = Services::Need<Api::UserAPI>().GetByIDNoFetch(_userId);
    ShowProfile();
    TaskUtils::Forget(RefreshProfile());
}

// Without a network the cached profile stays.
Task<> ProfileView::RefreshProfile()
{
    auto& users = Services::Need<Api::UserAPI>();
    auto const known = users.GetExtrasByIDNoFetch(_userId);
    auto const extras = users.GetExtrasByID(_userId, /*forceRefresh=*/true);
    auto const community = CommunityAPI::UserCommunityByID(_viewerId);
    auto const user = co_await _load.Only(users.GetByID(_userId, /*forceRefresh=*/true));
    auto const fetchedExtras = co_await _load.Also(extras);
    (void)co_await _load.Also(community);

    if (user.Value())
        _user = user.Value();
    if (!_user) {
        _state->ShowFailed(fetchedExtras.HasError() ? fetchedExtras.Error() : Error::ApiError());
        co_return;
    }
    if (fetchedExtras.Value().IsFriend && !CommunityAPI::IsFriend(_userId)) // Accepted since the list was fetched.
        TaskUtils::Forget(CommunityAPI::UserCommunityByID(_viewerId, /*forceRefresh=*/true));
    bool const hasNewRounds =
        !known.HasError() && !fetchedExtras.HasError() && known.Value().RoundCount != fetchedExtras.Value().RoundCount;
    if (hasNewRounds) // Nothing else tells this phone of a friend's round.
        Statistics::StatsAPI::InvalidateUserStats(_userId);
    ShowProfile(_isLoaded ? Sections::Reload : Sections::KeepIfUnchanged); // On opening they have only just fetched.
    if (!std::exchange(_isLoaded, true))
        FadeInContent();
}

void ProfileView::Refresh()
{
    if (!_lastRefresh || Device::Clock::Get().Uptime() - *_lastRefresh > 5)
        ForceRefresh();
}

void ProfileView::ForceRefresh()
{
    _lastRefresh = Device::Clock::Get().Uptime();
    TaskUtils::Forget(RefreshProfile());
}

void ProfileView::ShowProfile(Sections sections)
{
    Controls::ShownProfile profile{.User = _user, .Page = this};
    if (_user) {
        profile.Extras = Services::Need<Api::UserAPI>().GetExtrasByIDNoFetch(_userId).Value();
        profile.IsPublic = ProfileRules::IsPublic(*_user, profile.Extras);
    }
    bool const isSomebodyElse = _user && !_user->IsDeleted() && _userId != _viewerId;
    _topBarWidget->Setup({.Back = true, .ExtraSettings = isSomebodyElse});
    _privateNotice->SetActive(isSomebodyElse && !profile.IsPublic && !_user->IsBlocked());

    auto const formerFacts = std::exchange(_sectionFacts, SectionFacts::Of(profile));
    bool const keepsSections = sections == Sections::KeepIfUnchanged && _sectionFacts == formerFacts;
    for (auto const widget : FindAll<Controls::IProfileWidget>(*GetNode())) {
        if (!keepsSections || !dynamic_cast<Controls::IWidget*>(widget))
            widget->ShowProfile(profile);
    }
}

void ProfileView::FadeInContent()
{
    _fade = Tweens::Fade(_stateGroup.Get(), 0, _contentFadeDuration)->SetEase(Ease::Linear)->OnComplete([this] {
        _state->ShowContent();
    });
}

void ProfileView::Open()
{
    _extraActionsComponent->Open(_user, [this] { ForceRefresh(); });
}

bool ProfileView::IsWidgetSupported(std::string_view widgetName) const
{
    static constexpr std::array<std::string_view, 7> Sections{
        "Events", "Details", "Posts", "RecentGames", "Statistics", "Reviews", "Media"};
    return std::ranges::count(Sections, widgetName) > 0;
}

void ProfileView::OpenWidget(std::string_view widgetName)
{
    auto const content = _scrollRect->Content.Get();
    float const range = content->Height() - _scrollRect->GetNode()->Height();
    if (!ShouldUpdate() || range <= 0)
        return;
    auto const section = IsWidgetSupported(widgetName) ? content->FindDeep(widgetName) : nullptr;
    float const depth = section ? -content->ToLocal(section->WorldCorners()[1]).Y : 0;
    _topBarWidget->Show();
    ScrollTo(1 - (depth - _topBarWidget->Depth()) / range);
}

void ProfileView::ScrollTo(float target)
{
    _scrolling =
        Tweens::Value(_scrollRect->VerticalPosition(), std::clamp(target, 0.0f, 1.0f), 0.625f, [this](float position) {
            _scrollRect->SetVerticalPosition(position);
        })->SetOwner(this);
}

void ProfileView::OnScroll()
{
    _topBarWidget->SetScrollFaderAlpha(_scrollRect->Content->AnchoredPosition().Y > _contentBGOffset);
}

float ProfileView::GetVerticalScroll(bool inViewports) const
{
    constexpr float ViewportHeight = 1920;
    return inViewports ? std::max(0.0f, _scrollRect->Content->AnchoredPosition().Y / ViewportHeight)
                       : _scrollRect->VerticalPosition();
}

MemberTable const& ProfileView::Members()
{
    static auto const table = MemberTable::Of<ProfileView, ViewBase>({
        Field<&ProfileView::_scrollRect>(),
        Field<&ProfileView::_topBarWidget>(),
        Field<&ProfileView::_state>(),
        Field<&ProfileView::_stateGroup>(),
        Field<&ProfileView::_privateNotice>(),
        Field<&ProfileView::_extraActionsComponent>(),
        Field<&ProfileView::_contentFadeDuration>(),
        Field<&ProfileView::_contentBGOffset>(),
        Handler<&ProfileView::ChangeProfile>(),
        Handler<&ProfileView::ForceRefresh>(),
        Handler<&ProfileView::OnScroll>(),
        Handler<&ProfileView::OnClick_Previous>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ProfileView>("ProfileView");

}
