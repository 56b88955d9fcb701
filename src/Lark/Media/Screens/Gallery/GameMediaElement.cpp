#include "Lark/Media/Screens/Gallery/GameMediaElement.h"

#include "Core/Format.h"
#include "Lark/Api/Pager.h"
#include "Lark/Media/Screens/Gallery/MediaTiles.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Social/Services/UserMediaAPI.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Media {

Task<> GameMediaElement::Setup(int64_t roundId)
{
    _load.Cancel();
    if (std::exchange(_roundId, roundId) != roundId)
        GetNode()->SetActive(false);
    auto const pager = Social::UserMediaAPI::RoundMedia(roundId, /*forceRefresh=*/true);
    if (!pager)
        co_return;
    co_await _load.Only(pager->Next());

    auto const media = MediaTiles::WithMedia(pager->Data());
    GetNode()->SetActive(!media.empty());
    _tiles->Setup(media, std::size_t(_mediaLimit));
    _allMediaButton->SetActive(std::ssize(media) > _mediaLimit);
}

void GameMediaElement::OnClick_ShowAllMedia() { Shell::Router::Next(Format::Text("/round/{0}/media", _roundId)); }

MemberTable const& GameMediaElement::Members()
{
    static auto const table = MemberTable::Of<GameMediaElement>({
        Field<&GameMediaElement::_tiles>(),
        Field<&GameMediaElement::_allMediaButton>(),
        Field<&GameMediaElement::_mediaLimit>(),
        Handler<&GameMediaElement::OnClick_ShowAllMedia>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<GameMediaElement>("GameMediaElement");

}
