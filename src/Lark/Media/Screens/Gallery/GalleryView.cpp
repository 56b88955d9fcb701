#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Device/Preferences.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Controls/Tabs/SlidingTabIndicator.h"
#include "Lark/Media/Screens/Gallery/GallerySubView.h"
#include "Lark/Media/Screens/MediaViewBridge.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/Feed.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/LatestLoad.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Media {

using namespace Stage;
using Social::PostSource;
using Texts::ScriptLocalization::Get;

namespace {

constexpr int MediaTab = 0;
constexpr int PostsTab = 2;

constexpr char FirstOpenKey[] = "gallery_first_open";
constexpr int PostUpdateCooldown = 200; // Milliseconds, within which changes count as one.
constexpr float ScrollUpDuration = 200; // Milliseconds.
constexpr float ScrollUpTweenLimit = 40000; // From further down, the list jumps.

}

// What a golfer has shared: as a grid, by round, and as posts.
class GalleryView final : public Shell::ViewBase {
public:
    static MemberTable const& Members();

private:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnClose(bool isRoutingBack) override;

    GallerySubView& ActivePage() const { return *_gallerySubViews.at(std::size_t(_activeTab)); }
    void SetActiveTab(int tab);
    void SelectTab(int tab);
    void ScrollUp();
    Task<> OnPostsChanged();
    void OnSubviewLoaded(GallerySubView const& page, bool isEmpty);
    Task<> CheckFirstOpenPopup();

    void OnClick_ShareMedia() { TaskUtils::Forget(MediaViewBridge::OpenWritePostViewWithMedia(PostSource::UserFeed)); }
    void OnClick_WritePost() { Shell::Router::Next("/writepost/UserFeed/False"); }
    void OnClick_Back() { Shell::Router::PreviousOrDefault(); }

    std::vector<Handle<GallerySubView>> _gallerySubViews;
    Handle<Controls::SlidingTabIndicator> _tabIndicator;
    Handle<Label> _galleryTabTitle;
    Handle<Node> _emptyView;
    Handle<Label> _emptyText;
    Handle<Node> _shareButton;
    Handle<Node> _writeButton;

    int64_t _userId = 0;
    bool _isOwnUser = false;
    int _activeTab = MediaTab;
    Subscriptions _whileOpen;
    LatestLoad _cooldown{this};
};

void GalleryView::OnOpen(Shell::ViewContext const& context, bool isPrevious)
{
    auto const userId = StringExtensions::AsLong(context.GetParamOrDefault("userid"));
    bool const isReturn = isPrevious && userId == _userId;
    _userId = userId;
    _isOwnUser = userId == Shell::SignedInUserId();
    _galleryTabTitle->SetText(Get(_isOwnUser ? "Gallery_MyMedia_Title" : "Gallery"));
    _emptyText->SetText(Get(_isOwnUser ? "Gallery_Empty_Description" : "Gallery_Empty_OtherUser_Description"));

    _whileOpen.Clear();
    for (auto const& page : _gallerySubViews) {
        page->Init(userId, _isOwnUser, /*reInitialize=*/!isReturn);
        _whileOpen += page->OnViewDataReady.Add([this, page](bool isEmpty) { OnSubviewLoaded(*page, isEmpty); });
    }
    for (auto const source : {PostSource::UserFeed, PostSource::RoundFeed})
        _whileOpen +=
            Social::Feed::GetInstance(source)->OnPostsChanged.Add([this] { TaskUtils::Forget(OnPostsChanged()); });

    SetActiveTab(isReturn ? _activeTab : MediaTab);
    _tabIndicator->Init(_activeTab, [this](int tab, int) { SelectTab(tab); });
}

void GalleryView::OnClose(bool /*isRoutingBack*/)
{
    _whileOpen.Clear();
    ActivePage().OnClose();
}

void GalleryView::SetActiveTab(int tab)
{
    _activeTab = tab;
    _emptyView->SetActive(false);
    for (auto const& page : _gallerySubViews)
        page->GetNode()->SetActive(page.Get() == &ActivePage());
    ActivePage().OnOpen();
}

void GalleryView::SelectTab(int tab)
{
    if (tab == _activeTab)
        return ScrollUp();
    ActivePage().ScrollRect().ResetToStart();
    ActivePage().OnClose();
    SetActiveTab(tab);
}

void GalleryView::ScrollUp()
{
    auto& list = ActivePage().ScrollRect();
    if (list.ViewportPosition() >= ScrollUpTweenLimit)
        list.ResetToStart();
    else if (list.ItemCount() > 0)
        list.ScrollToListItem(0, /*offset=*/0, ScrollUpDuration);
}

Task<> GalleryView::OnPostsChanged()
{
    if (_cooldown.IsWaiting())
        co_return;
    co_await _cooldown.Only(TaskUtils::SafeDelay(PostUpdateCooldown));
    ActivePage().Refresh();
}

void GalleryView::OnSubviewLoaded(GallerySubView const& page, bool isEmpty)
{
    if (&page != &ActivePage())
        return;
    _emptyView->SetActive(isEmpty);
    _shareButton->SetActive(_isOwnUser && _activeTab == MediaTab);
    _writeButton->SetActive(_isOwnUser && _activeTab == PostsTab);
    if (isEmpty && _activeTab == MediaTab)
        TaskUtils::Forget(CheckFirstOpenPopup());
}

// The first empty gallery on a phone invites its golfer to share something.
Task<> GalleryView::CheckFirstOpenPopup()
{
    auto& preferences = Device::Preferences::Get();
    if (preferences.HasKey(FirstOpenKey))
        co_return;
    preferences.SetInt(FirstOpenKey, 1);
    if (co_await Shell::PopupManager::Confirm(Get("GalleryOpenPopup_Title"), Get("GalleryOpenPopup_Text"),
            Get("Gallery_Round_Add"), Get("Social_NotNow")))
        OnClick_ShareMedia();
}

MemberTable const& GalleryView::Members()
{
    static auto const table = MemberTable::Of<GalleryView, ViewBase>({
        Field<&GalleryView::_gallerySubViews>(),
        Field<&GalleryView::_tabIndicator>(),
        Field<&GalleryView::_galleryTabTitle>(),
        Field<&GalleryView::_emptyView>(),
        Field<&GalleryView::_emptyText>(),
        Field<&GalleryView::_shareButton>(),
        Field<&GalleryView::_writeButton>(),
        Handler<&GalleryView::OnClick_ShareMedia>(),
        Handler<&GalleryView::OnClick_WritePost>(),
        Handler<&GalleryView::OnClick_Back>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<GalleryView>("GalleryView");

}
