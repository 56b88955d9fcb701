#include "Core/StringExtensions.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Media/Screens/Gallery/MediaTiles.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Social/Services/UserMediaAPI.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Media {

// All photos and videos of a round.
class RoundMediaView final : public Shell::ViewBase {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<RoundMediaView, ViewBase>({
            Field<&RoundMediaView::_list>(),
            Field<&RoundMediaView::_mediaRow>(),
            Handler<&RoundMediaView::Reload>(),
            Handler<&RoundMediaView::OnClick_Back>(),
        });
        return table;
    }

private:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override
    {
        auto const roundId = StringExtensions::AsLong(context.GetParamOrDefault("roundid"));
        if (isPrevious && roundId == _roundId)
            return _list->UpdateRows();
        _roundId = roundId;
        _list->ShowLoading();
        Reload();
    }

    void Reload()
    {
        auto const pager = Social::UserMediaAPI::RoundMedia(_roundId, /*forceRefresh=*/true);
        if (!pager)
            return _list->Show({});
        _list->ShowPages(pager,
            [this](Controls::RowList& rows, Posts const& posts) { MediaTiles::AddRows(rows, _mediaRow, posts); });
    }

    void OnClick_Back() { Shell::Router::PreviousOrDefault(); }

    Handle<Controls::ItemList> _list;
    Handle<MediaTiles> _mediaRow;

    int64_t _roundId = 0;
};

static auto const Registered = Stage::ComponentType::Add<RoundMediaView>("RoundMediaView");

}
