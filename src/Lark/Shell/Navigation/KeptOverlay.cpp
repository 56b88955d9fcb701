/*
 * Hides an overlay when its page is left, then follows the history to show it again or close it.
 */
#include "Lark/Shell/Navigation/KeptOverlay.h"

#include <utility>

#include "Lark/Shell/Navigation/Overlays.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Shell {

void KeptOverlay::SetAside(std::string page, int depth)
{
    _page = std::move(page);
    _depth = depth;
    _navigation = Router::History().OnHistoryUpdated.Add(
        [this](HistoryItem const& item, bool isPrevious) { OnNavigated(item.Uri, isPrevious); });
    GetNode()->SetActive(false);
}

void KeptOverlay::OnNavigated(std::string const& route, bool isPrevious)
{
    int const depth = Router::History().Count();
    // Set aside at depth 3, it ignores updates at 4 and above. At 3, only a step back to the same
    // route shows it; anything else at 3 or below closes it.
    if (depth > _depth)
        return;
    bool const isBack = isPrevious && depth == _depth && route == _page;
    // Ended before closing, as the overlay's own reaction may navigate and lead here again.
    _navigation.End();
    if (isBack) {
        GetNode()->SetActive(true);
        GetNode()->SetAsLastSibling();
        return;
    }
    Overlays::Close(GetNode());
    if (GetNode()->Parent()) // One that would slide out first.
        Stage::PoolingSystem::Release(this);
}

MemberTable const& KeptOverlay::Members()
{
    static auto const table = MemberTable::Of<KeptOverlay>({});
    return table;
}

static auto const Registered = Stage::ComponentType::Add<KeptOverlay>("KeptOverlay");

}
