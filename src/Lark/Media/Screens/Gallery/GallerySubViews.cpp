#include "Core/TaskUtils.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Media/Screens/Gallery/GallerySubView.h"
#include "Lark/Media/Screens/Gallery/MediaTiles.h"
#include "Lark/Social/Screens/Feeds/FeedContentFiller.h"
#include "Lark/Social/Screens/Posts/PostUtils.h"
#include "Lark/Social/Services/UserMediaAPI.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <set>

namespace Lark::Media {

using namespace Stage;
using Controls::RowList;
using Social::PostPagerPtr;
using Social::PostPtr;
namespace UserMediaAPI = Social::UserMediaAPI;

// A round with its photos and videos.
class GameMediaListRow final : public Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<GameMediaListRow>({
            Field<&GameMediaListRow::_gameName>(),
            Field<&GameMediaListRow::_date>(),
            Field<&GameMediaListRow::_tiles>(),
            Handler<&GameMediaListRow::OnClickGame>(),
        });
        return table;
    }

    void Setup(PostPtr const& post, Posts const& media)
    {
        _post = post;
        _gameName->SetText(Texts::Outside(post->Round.Name));
        _date->SetText(Texts::Globalization::ToLocalizedDate(post->Round.Date, "d"));
        _tiles->Setup(media);
    }

private:
    void OnClickGame() { Social::PostUtils::ViewGame(*_post); }

    Handle<Label> _gameName;
    Handle<Label> _date;
    Handle<MediaTiles> _tiles;

    PostPtr _post;
};

// A tab that shows one of the pagers of UserMediaAPI.
class PagedGallerySubView : public GallerySubView {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<PagedGallerySubView>({
            Field<&PagedGallerySubView::_list>(),
            Field<&PagedGallerySubView::_galleryHeader>(),
            Handler<&PagedGallerySubView::Reload>(),
        });
        return table;
    }

    void Init(int64_t userId, bool userOwnMedia, bool reInitialize) override
    {
        _userId = userId;
        _userOwnMedia = userOwnMedia;
        if (reInitialize)
            _list->ShowLoading();
        Follow(GetPager(userId, reInitialize));
    }

    void OnOpen() override { Refresh(); }

    void Refresh() override
    {
        if (_hasPager)
            _list->UpdateRows();
        else
            OnViewDataReady(/*isEmpty=*/true);
    }

    Controls::ListScrollRect& ScrollRect() override { return _list->Scroll(); }

private:
    virtual PostPagerPtr GetPager(int64_t userId, bool forceRefresh) const = 0;
    virtual void AddRows(RowList& rows, Posts const& posts) const = 0;

    void Reload() { Follow(GetPager(_userId, /*forceRefresh=*/true)); }

    void Follow(PostPagerPtr const& pager)
    {
        _hasPager = pager != nullptr;
        if (!pager)
            return;
        _list->ShowPages(pager, [this](RowList& rows, Posts const& posts) {
            if (_userOwnMedia && !posts.empty())
                rows.Add(_galleryHeader);
            AddRows(rows, posts);
            OnViewDataReady(posts.empty());
        });
    }

    Handle<Controls::ItemList> _list;
    Handle<Node> _galleryHeader; // Invites the owner to share more.

    int64_t _userId = 0;
    bool _userOwnMedia = false;
    bool _hasPager = false;
};

class MediaGallerySubview final : public PagedGallerySubView {
public:
    static MemberTable const& Members()
    {
        static auto const table =
            MemberTable::Of<MediaGallerySubview, PagedGallerySubView>({Field<&MediaGallerySubview::_mediaRow>()});
        return table;
    }

private:
    PostPagerPtr GetPager(int64_t userId, bool forceRefresh) const override
    {
        return UserMediaAPI::UserMedia(userId, forceRefresh);
    }

    void AddRows(RowList& rows, Posts const& posts) const override { MediaTiles::AddRows(rows, _mediaRow, posts); }

    Handle<MediaTiles> _mediaRow;
};

class GamesGallerySubview final : public PagedGallerySubView {
public:
    static MemberTable const& Members()
    {
        static auto const table =
            MemberTable::Of<GamesGallerySubview, PagedGallerySubView>({Field<&GamesGallerySubview::_roundRow>()});
        return table;
    }

private:
    PostPagerPtr GetPager(int64_t userId, bool forceRefresh) const override
    {
        return UserMediaAPI::UserRoundMedia(userId, forceRefresh);
    }

    void AddRows(RowList& rows, Posts const& posts) const override
    {
        std::set<std::string_view> seen;
        for (auto const& post : posts) {
            if (!post || !post->Round.IsValid() || !seen.insert(post->Id).second)
                continue;
            auto all = post->Media.Data;
            all.push_back(post); // One that was just shared stands for its round by itself.
            if (auto const media = MediaTiles::WithMedia(all); !media.empty())
                rows.Add(_roundRow, post, media);
        }
    }

    Handle<GameMediaListRow> _roundRow;
};

// The golfer's own feed.
class PostsGallerySubview final : public GallerySubView {
public:
    static MemberTable const& Members()
    {
        static auto const table =
            MemberTable::Of<PostsGallerySubview>({Field<&PostsGallerySubview::_feedContentFiller>()});
        return table;
    }

    void Init(int64_t userId, bool userOwnMedia, bool reInitialize) override
    {
        _userId = userId;
        _feedContentFiller->SetExtraElementCount(userOwnMedia ? 1 : 0);
        if (reInitialize)
            _feedContentFiller->GetFeed()->LoadWithRetry(userId);
    }

    void OnOpen() override
    {
        _feedContentFiller->Open(_userId);
        Refresh();
    }

    void OnClose() override { _feedContentFiller->Close(); }

    void Refresh() override
    {
        auto const feed = _feedContentFiller->GetFeed();
        auto const& pager = feed->Pager();
        if (pager && feed->TargetId() == _userId && !pager->IsFetching() && !pager->HasError())
            OnViewDataReady(feed->IsAllLoaded() && feed->PostCount() == 0);
    }

    Controls::ListScrollRect& ScrollRect() override { return _feedContentFiller->ScrollRect(); }

private:
    Handle<Social::FeedContentFiller> _feedContentFiller;

    int64_t _userId = 0;
};

static auto const RegisteredRow = ComponentType::Add<GameMediaListRow>("GameMediaListRow");
static auto const RegisteredMedia = ComponentType::Add<MediaGallerySubview>("MediaGallerySubview");
static auto const RegisteredGames = ComponentType::Add<GamesGallerySubview>("GamesGallerySubview");
static auto const RegisteredPosts = ComponentType::Add<PostsGallerySubview>("PostsGallerySubview");

}
