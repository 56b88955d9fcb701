#include "Lark/Media/Screens/Gallery/MediaTiles.h"

#include <algorithm>
#include <set>

#include "Lark/Controls/Lists/RowList.h"
#include "Lark/Social/Screens/Posts/PostMediaElement.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Media {

using namespace Stage;

void MediaTiles::Setup(Posts const& posts, std::size_t limit)
{
    PoolingSystem::ReleaseChildren(GetNode());
    for (std::size_t i = 0; i < std::min(posts.size(), limit); ++i) {
        PoolingExtensions::AddChildren(GetNode(), _tileTemplate->GetNode())
            ->GetComponent<Social::PostMediaElement>()
            ->SetPost(posts[i]);
    }
}

Posts MediaTiles::WithMedia(Posts const& posts)
{
    Posts media;
    std::set<std::string_view> seen;
    for (auto const& post : posts) {
        if (post && post->File.IsValid() && seen.insert(post->Id).second)
            media.push_back(post);
    }
    return media;
}

void MediaTiles::AddRows(Controls::RowList& rows, Handle<MediaTiles> const& rowTemplate, Posts const& posts)
{
    auto const media = WithMedia(posts);
    for (auto first = media.begin(); first != media.end();) {
        auto const end = first + std::min<std::ptrdiff_t>(Columns, media.end() - first);
        rows.Add(rowTemplate, Posts(first, end));
        first = end;
    }
}

MemberTable const& MediaTiles::Members()
{
    static auto const table = MemberTable::Of<MediaTiles>({Field<&MediaTiles::_tileTemplate>()});
    return table;
}

static auto const Registered = ComponentType::Add<MediaTiles>("MediaTiles");

}
