/*
 * Fills a scrolling grid with one pooled card per suggested player. Setup shows the loading state,
 * awaits the list, then empties the content node and ends in one of three page states: failed,
 * empty or content. Members lists Setup as a handler beside the three template fields.
 */
#include "Lark/Social/Screens/Stars/StarsSuggestionGridView.h"

#include "Lark/Analytics/Analytics.h"
#include "Lark/Base/Services.h"
#include "Lark/Social/Screens/Stars/StarsSuggestionProfileCardElement.h"
#include "Lark/Social/Services/SuggestionAPI.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Social {

using namespace Stage;

Task<> StarsSuggestionGridView::Setup()
{
    _state->ShowLoading();
    auto const stars = co_await _load.Only(
        Services::Need<SuggestionAPI>().GetStarSuggestions(SuggestionAPI::StarUserSuggestionType::ViewAll));
    auto const content = _scrollRect->Content.Get();
    // The old cards go only once the answer is here, and before the checks below, so a failed or
    // empty answer leaves no card of an earlier load behind.
    PoolingSystem::ReleaseChildren(content);
    content->SetAnchoredY(0);
    if (stars.HasError()) {
        Analytics::LogError(stars.Error());
        co_return _state->ShowFailed(stars.Error());
    }
    if (stars.Value().empty()) {
        Analytics::Log("STARS:: No stars found for view all. Maybe the user blocked all stars");
        co_return _state->ShowEmpty();
    }
    // No snapper and no ignore callback are passed, so these cards switch their ignore button off
    // and cannot be hidden.
    for (auto const& star : stars.Value())
        PoolingExtensions::AddChildren(content, _prefab.Get())
            ->GetComponent<StarsSuggestionProfileCardElement>()
            ->Setup(LayoutFormat::ExpandedClubAndHandicap, star);
    _state->ShowContent();
}

MemberTable const& StarsSuggestionGridView::Members()
{
    static auto const table = MemberTable::Of<StarsSuggestionGridView>({
        Field<&StarsSuggestionGridView::_state>(),
        Field<&StarsSuggestionGridView::_scrollRect>(),
        Field<&StarsSuggestionGridView::_prefab>(),
        Handler<&StarsSuggestionGridView::Setup>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StarsSuggestionGridView>("StarsSuggestionGridView");

}
