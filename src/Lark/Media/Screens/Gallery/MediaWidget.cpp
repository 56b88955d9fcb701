#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/Pager.h"
#include "Lark/Controls/Layout/IHomeWidget.h"
#include "Lark/Controls/Layout/IProfileWidget.h"
#include "Lark/Controls/Layout/IWidget.h"
#include "Lark/Media/Screens/Gallery/MediaTiles.h"
#include "Lark/Media/Screens/MediaViewBridge.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/UserMediaAPI.h"
#include "Stage/LatestLoad.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Media {

using namespace Stage;

// A golfer's latest photos and videos, on the home page and in a profile.
class MediaWidget final : public Component,
                          public Controls::IWidget,
                          public Controls::IHomeWidget,
                          public Controls::IProfileWidget {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<MediaWidget>({
            Field<&MediaWidget::_tiles>(),
            Field<&MediaWidget::_noMediaElement>(),
            Field<&MediaWidget::_noMediaText>(),
            Field<&MediaWidget::_addButton>(),
            Field<&MediaWidget::_maxMediaCount>(),
            Field<&MediaWidget::_source>(),
            Handler<&MediaWidget::OnClick_PhotosAndVideos>(),
            Handler<&MediaWidget::OnClick_OpenWritePostView>(),
        });
        return table;
    }

    void Load(int64_t userId, bool /*forceRefresh*/) override { Follow(userId); }

    void ShowProfile(Controls::ShownProfile const& profile) override
    {
        GetNode()->SetActive(profile.User && profile.IsPublic);
        Follow(GetNode()->IsSelfActive() ? profile.User->UserId : 0);
    }

    void Reset() override { Follow(0); }

private:
    void Follow(int64_t userId)
    {
        if (std::exchange(_userId, userId) != userId)
            _pager = Social::UserMediaAPI::UserMedia(userId); // Shows until the answer has come.
        _addButton->SetActive(userId == Shell::SignedInUserId());
        TaskUtils::Forget(Reload());
        Show();
    }

    Task<> Reload()
    {
        auto const pager = Social::UserMediaAPI::UserMedia(_userId, /*forceRefresh=*/true);
        if (!pager)
            co_return _load.Cancel();
        co_await _load.Only(pager->Next());
        if (!pager->HasError() || _pager->FetchedCount() == 0) {
            _pager = pager;
            _updates = pager->OnDataUpdated.Add([this](auto const&) { Show(); });
        }
        Show();
    }

    void Show()
    {
        auto const media = _pager ? MediaTiles::WithMedia(_pager->Data()) : Posts();
        _tiles->Setup(media, std::size_t(_maxMediaCount));
        _tiles->GetNode()->SetActive(!media.empty());
        _noMediaElement->SetActive(media.empty() && _pager && !_pager->HasNext());
        _noMediaText->SetTerm(_pager && _pager->HasError() ? "Failure_Page" : "Gallery_NoMedia");
    }

    void OnClick_PhotosAndVideos() { Shell::Router::Next(Format::Text("/profile/{0}/media", _userId)); }
    void OnClick_OpenWritePostView() { TaskUtils::Forget(MediaViewBridge::OpenWritePostViewWithMedia(_source)); }

    Handle<MediaTiles> _tiles;
    Handle<Node> _noMediaElement;
    Handle<Label> _noMediaText;
    Handle<Node> _addButton;
    int _maxMediaCount = 9;
    Social::PostSource _source = Social::PostSource::UserFeed;

    int64_t _userId = 0;
    Social::PostPagerPtr _pager;
    Subscription _updates;
    LatestLoad _load{this, LatestLoad::Until::Released};
};

static auto const Registered = ComponentType::Add<MediaWidget>("MediaWidget");

}
